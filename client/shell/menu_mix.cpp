/*
 * Sets how loud the menu's music is for the place the player is in. Each call sets the main
 * playlist's level outright, so the latest one decides, whatever came before.
 */
#include "client/shell/menu_mix.h"

namespace Qor::Client {

void LowerMusic(Platform::Audio& audio) {
    audio.BlendTo(FortMix, 1);
    audio.Playlist(MainMusic).FadeTo(0.6f, 1);
}

void RaiseMusic(Platform::Audio& audio, float seconds) {
    audio.BlendTo(MenuMix, seconds);
    audio.Playlist(MainMusic).FadeTo(1, 1);
}

void EnterShop(Platform::Audio& audio, const std::string& maker) {
    audio.Play("MakerShop", {.Variation = "Enter"});
    // Silenced before it plays, so that the new maker's sound rises from nothing.
    audio.Fade("MakerAtmo", 0, 0);
    audio.Play("MakerAtmo", {.Variation = maker});
    audio.Fade("MakerAtmo", 1, maker == "Tinker" ? 1.4f : 1);
    audio.Playlist(MainMusic).FadeTo(0.4f, 1);
}

void LeaveShop(Platform::Audio& audio) {
    audio.Play("MakerShop", {.Variation = "Exit"});
    audio.Fade("MakerAtmo", 0, 0.8f, true);
    audio.Playlist(MainMusic).FadeTo(1, 2.4f);
}

}

#include "client/shell/menu_mix.h"

namespace Qor::Client {

void LowerMusic(Platform::Audio& audio) {
    audio.BlendTo(FortMix, 1);
    audio.Playlist("PlaylistController1").FadeTo(0.6f, 1);
}

void RaiseMusic(Platform::Audio& audio, float seconds) {
    audio.BlendTo(MenuMix, seconds);
    audio.Playlist("PlaylistController1").FadeTo(1, 1);
}

}

#pragma once

#include "platform/audio/audio.h"

namespace Qor::Client {

constexpr Platform::AudioMix MenuMix, BattleMix{.Music = 0.8f}, FortMix{.Music = 0.7f};

// The players of the music: one runs from the menus to the great moments of a battle, the other under it in a dungeon.
inline constexpr auto MainMusic = "PlaylistController1", SecondMusic = "PlaylistController2";

// The menu's music from behind thick walls, and as usual.
void LowerMusic(Platform::Audio& audio);
void RaiseMusic(Platform::Audio& audio, float seconds);

// In the shop of somebody at work, "Blacksmith" or "Tinker", and out of it.
void EnterShop(Platform::Audio& audio, const std::string& maker);
void LeaveShop(Platform::Audio& audio);

}

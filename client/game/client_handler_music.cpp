#include "client/shell/client_handler.h"
#include "client/shell/menu_mix.h"
#include "engine/game/game.h"
#include "engine/player/player.h"
#include "platform/audio/audio.h"
#include "platform/scene/world.h"

// The music of the menus, on the hub. Battles have their own.
namespace Qor::Client {

using namespace Engine;

static void PlayTitle(Platform::Audio& audio, float fade) {
    auto& music = audio.Playlist(MainMusic);
    music.Change("Title");
    music.Restart();
    music.FadeTo(1, fade);
    audio.Fade("UITinkle", 1, 0);
}

void ClientHandler::PlayMenuMusic() {
    auto& audio = World.The<Platform::Audio>();
    audio.BlendTo(MenuMix, 0.2f);
    audio.Playlist(SecondMusic).FadeTo(0, 0);
    PlayTitle(audio, 0);
}

static Routine FadeBackToTitle(ClientHandler& hub) {
    auto& audio = hub.World.The<Platform::Audio>();
    auto &music = audio.Playlist(MainMusic), &other = audio.Playlist(SecondMusic);
    audio.BlendTo(MenuMix, 0.2f);
    if (music.Volume() <= 0) music.Change("Title");                         // a shop entered meanwhile makes it heard, not the last boss's
    for (auto* player : {&music, &other}) player->FadeTo(0, 2);
    co_yield WaitSeconds(2.5f);
    if (hub.IsInBattle() || other.Volume() > 0) co_return;                  // somebody was quick, and a battle or victory has its own
    if (music.Current() == "Title" && music.Volume() > 0) co_return;        // somebody has asked for it at once
    PlayTitle(audio, 1);
}

void ClientHandler::ResumeMenuMusic() { Start("ResumeMenuMusic", FadeBackToTitle(*this)); }

void ClientHandler::FollowScreen(ScreenType screen) {
    auto last = std::exchange(shownScreen, screen);
    auto& audio = World.The<Platform::Audio>();
    if (screen == ScreenType::Loading && Game.IsLoggedIn() && Game.Player().GetTutorialStage() != TutorialStage::FirstDungeon)
        for (auto* player : {MainMusic, SecondMusic}) audio.Playlist(player).FadeTo(0, 0.2f);
    bool turnsBack = last == ScreenType::Reinforcements && screen != ScreenType::Loading && screen != ScreenType::DungeonReward;       // from a next run
    if (turnsBack && audio.Playlist(MainMusic).Volume() <= 0) ResumeMenuMusic();
}

}

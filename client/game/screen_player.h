#pragma once

#include "client/game/game_client.h"
#include "platform/ui/onlooker.h"

#include <functional>
#include <string>

namespace Qor::Client {

// What a careful player touches next in a battle: a chest, a card below 15, or the stand. Null while he isn't asked.
Platform::Object* NextTouch(const BattleClient& battle, const Platform::Onlooker& eyes);

// Plays the game as somebody would who sees it: taps what leads on, and tells in short lines what happens.
class ScreenPlayer {
public:
    ScreenPlayer(GameClient& client, std::function<void(const std::string&)> tell);
    void Look(double seconds);                                              // after each frame; throws when the server stays out of reach
    bool IsDone() const;                                                    // the tutorial lies behind him and a dungeon too
private:
    bool TryAgain();
    void TellBattle(BattleClient& battle);
    void TellScreen();
    void Act();
    bool GiveName();
    bool OpenFirstChest();
    bool TakeFriendAlong();
    bool FillParty();
    bool TurnCard();
    void Say(std::string& last, std::string line);                          // unless it was the last of its kind

    GameClient& client;
    std::function<void(const std::string&)> tell;
    Platform::Onlooker eyes;
    double sinceTouch = 0;
    std::string room, hand, health, place, trouble;
    bool wasInBattle = false;
    int32_t idleTouches = 0;                                                // since something led on
    int32_t tries = 0;                                                      // to get back to the server
    int32_t dungeons = 0;                                                   // that came to their end
};

}

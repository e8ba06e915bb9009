#pragma once

#include "client/battle/battle_client.h"
#include "engine/foundation/enums.h"
#include "platform/audio/audio.h"

#include <random>

namespace Qor::Client {

bool HasGreatMonster(Engine::RoomType room);                                 // with music of its own

// All music of a run. One player has that of the place; the other one has that of great monsters, and the menu's before and after.
class BattleMusic : public BattlePart {
public:
    explicit BattleMusic(BattleClient& battle);
    ~BattleMusic() override;

    void PlayIntro(Engine::RoomType first);                                 // on the way into the run, by its first room
    void SelectDungeonMusic(int32_t room, Engine::RoomType type);           // rooms count from 1
    void WarnOfGreatMonster();                                              // it comes next: the place falls silent
    void HandleRoomEnteredSoundEvents(int32_t room, Engine::RoomType type); // after the camera's arrival
    void Lower();                                                           // while a fallen party is asked whether it goes on
    void GoOn(Engine::RoomType room);                                       // it does
    void FadeOut(float seconds);
    void StopMusic(const Engine::BaseDungeonFinishedEvent& event);
private:
    bool EnterDungeon(Engine::RoomType type);                               // false: the music has begun on the way
    Platform::Audio& audio;
    Platform::Playlist &great, &place;
    std::minstd_rand chance{std::random_device{}()};                        // what is heard decides nothing
};

}

#pragma once

#include "client/battle/battle_client.h"
#include "engine/foundation/enums.h"
#include "platform/audio/audio.h"

#include <random>

namespace Qor::Client {

bool HasGreatMonster(Engine::RoomType room);                                 // with music of its own

// Playlists and cues of a run: one player has the music of the place, the other one that of great monsters.
class BattleMusic : public BattlePart {
public:
    explicit BattleMusic(BattleClient& battle);
    ~BattleMusic() override;

    void SelectDungeonMusic(int32_t room, Engine::RoomType type);           // rooms count from 1
    void HandleRoomEnteredSoundEvents(int32_t room, Engine::RoomType type); // after the camera's arrival
    void StopMusic(const Engine::BaseDungeonFinishedEvent& event);
private:
    bool EnterDungeon(Engine::RoomType type);                               // false: the music has begun on the way
    Platform::Audio& audio;
    Platform::Playlist &great, &place;
    std::minstd_rand chance{std::random_device{}()};                        // what is heard decides nothing
};

}

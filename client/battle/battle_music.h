#pragma once

#include "client/battle/battle_client.h"
#include "engine/foundation/enums.h"

namespace Qor::Client {

// Playlists and cues of a run.
class BattleMusic : public BattlePart {
public:
    explicit BattleMusic(BattleClient& battle);
    ~BattleMusic() override;

    void SelectDungeonMusic(int32_t room, Engine::RoomType type);           // rooms count from 1
    void HandleRoomEnteredSoundEvents(int32_t room, Engine::RoomType type); // after the camera's arrival
    void StopMusic(const Engine::BaseDungeonFinishedEvent& event);
};

}

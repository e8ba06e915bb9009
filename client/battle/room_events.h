#pragma once

#include "client/battle/battle_client.h"
#include "core/routine.h"
#include "engine/foundation/message_types.h"

namespace Qor::Client {

// From room to room.
class RoomEvents : public BattlePart {
public:
    explicit RoomEvents(BattleClient& battle);

    Routine HandleEvent(const Engine::PreRoomEnteredEvent& event);
    Routine HandleEvent(const Engine::RoomEnteredEvent& event);
    Routine HandleEvent(const Engine::RoomFinishedEvent& event);
};

}

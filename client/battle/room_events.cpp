#include "client/battle/room_events.h"

#include "client/missing.h"

namespace Qor::Client {

RoomEvents::RoomEvents(BattleClient& battle) : BattlePart(battle) {}
Routine RoomEvents::HandleEvent(const Engine::PreRoomEnteredEvent& event) { return Missing(); }
Routine RoomEvents::HandleEvent(const Engine::RoomEnteredEvent& event) { return Missing(); }
Routine RoomEvents::HandleEvent(const Engine::RoomFinishedEvent& event) { return Missing(); }

}

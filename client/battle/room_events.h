#pragma once

#include "client/battle/battle_client.h"
#include "core/routine.h"
#include "engine/messages/message_types.h"

namespace Qor::Client {

// From room to room.
class RoomEvents : public BattlePart {
public:
    explicit RoomEvents(BattleClient& battle);

    Routine HandleEvent(const Engine::PreRoomEnteredEvent& event);
    Routine HandleEvent(const Engine::RoomEnteredEvent& event);
    Routine HandleEvent(const Engine::RoomFinishedEvent& event);
    Hold AwaitedResult;                                                     // of a fight in the arena: the server reckons it
private:
    const Engine::RoomData& DataOf(int32_t room) const;                     // rooms count from 1
    void ClearTable(const Engine::PreRoomEnteredEvent& event);
    void ShowRecovery(const Engine::PreRoomEnteredEvent& event);
    Routine OpenScreen();
    Routine ShowSlide(Engine::TutorialSlideDataId slide);
    void WarnOf(Engine::RoomType room);

    // the ways into a room (room_arrival.cpp)
    Routine Walk(int32_t room);
    Routine EnterFort(int32_t room);
    Routine MeetGuildBoss(int32_t room);
    Routine LetMonstersAppear(int32_t room, bool tinted);
};

}

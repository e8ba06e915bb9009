/*
 * Declares the part of a battle that answers the events around a dungeon run, with one overload of
 * HandleEvent for each kind of event, each a routine that may wait for what it shows.
 */
#pragma once

#include "client/battle/battle_client.h"
#include "core/routine.h"
#include "engine/messages/message_types.h"

namespace Qor::Client {

// Entering a dungeon, continuing and ending.
class DungeonEvents : public BattlePart {
public:
    explicit DungeonEvents(BattleClient& battle);

    Routine HandleEvent(const Engine::BattleInfoEvent& event);
    Routine HandleEvent(const Engine::DungeonEnteredEvent& event);
    Routine HandleEvent(const Engine::HeroesRevivedEvent& event);
    Routine HandleEvent(const Engine::ContinueDungeonEvent& event);
    // Does nothing when the question isn't open.
    void CloseQuestion();                                                   // whether the party would rise again
private:
    void ResetCounters(int32_t health);
};

}

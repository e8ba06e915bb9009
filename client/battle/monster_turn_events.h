/*
 * Declares the handlers for the monsters' turn, from putting the controls away to the single turns
 * and the party's fall. The handlers hold no state between events, so all they need comes from the
 * event or from other parts of the battle.
 */
#pragma once

#include "client/battle/battle_client.h"
#include "core/routine.h"
#include "engine/messages/message_types.h"

namespace Qor::Client {

// The monsters' turn.
class MonsterTurnEvents : public BattlePart {
public:
    explicit MonsterTurnEvents(BattleClient& battle);

    Routine HandleEvent(const Engine::OpponentTurnEvent& event);
    Routine HandleEvent(const Engine::OpponentTurnUpdateActorStatusesEvent& event);
    Routine HandleEvent(const Engine::OpponentTurnUpdateShieldsEvent& event);
    Routine HandleEvent(const Engine::PostOpponentTurnEvent& event);
    Routine HandleEvent(const Engine::MonsterPlayTurnEvent& event);
    Routine HandleEvent(const Engine::MonsterPreTurnEvent& event);
    Routine HandleEvent(const Engine::MonsterUseAbilitiesAtSpawnEvent& event);
    Routine HandleEvent(const Engine::MonsterTurnsChangedEvent& event);
private:
    // Called only for a monster that did act; one that merely counts down skips it.
    Routine Act(const Engine::MonsterPlayTurnEvent& event);
    Routine MournParty();
};

}

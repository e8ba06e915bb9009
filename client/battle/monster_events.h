/*
 * Declares the handlers that show what happens to single monsters in a battle, such as healing,
 * shield changes, death and arrival. The type of the event picks the HandleEvent overload, and the
 * result is a Routine for the caller to run. The class adds no fields of its own, so whatever must
 * outlast an event has to be kept elsewhere.
 */
#pragma once

#include "client/battle/battle_client.h"
#include "core/routine.h"
#include "engine/messages/message_types.h"

namespace Qor::Client {

// What happens to monsters.
class MonsterEvents : public BattlePart {
public:
    explicit MonsterEvents(BattleClient& battle);

    // Events come in by reference. A suspended coroutine keeps just that reference, so an event
    // must live until the routine that shows it has finished.
    Routine HandleEvent(const Engine::MonsterTokensAddedEvent& event);
    Routine HandleEvent(const Engine::MonsterComboTokensAddedEvent& event);
    Routine HandleEvent(const Engine::MonsterShieldChangedEvent& event);
    Routine HandleEvent(const Engine::MonsterElementsChangedEvent& event);
    Routine HandleEvent(const Engine::MonsterHealedEvent& event);
    Routine HandleEvent(const Engine::MonsterHealthChangeEvent& event);
    Routine HandleEvent(const Engine::MonsterDiedEvent& event);
    Routine HandleEvent(const Engine::MonsterChildSpawnedEvent& event);
    Routine HandleEvent(const Engine::MonsterSummonedEvent& event);
    Routine HandleEvent(const Engine::MonsterStatusChangeEvent& event);
    Routine HandleEvent(const Engine::MonsterResistedDeathEvent& event);
    Routine HandleEvent(const Engine::MonsterResistedEvent& event);
    Routine HandleEvent(const Engine::DungeonRewardsChangeEvent& event);
private:
    struct ShieldChange { int32_t Before, Now, Most; };
    void ShowShield(BattleMonster& monster, ShieldBar& bar, ShieldChange change);
    void ShowArrival(const Engine::BattleMonsterId& monster, const std::string& effect);
    void Appear(const Engine::BattleMonsterId& id);
    Yielded Fall(const Engine::MonsterDiedEvent& event);                    // until it has gone; its loot drops on the way
    void EndFight(const Engine::BattleMonsterId& last);
};

}

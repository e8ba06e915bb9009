#include "client/battle/monster_events.h"

#include "client/battle/battle_monster.h"
#include "client/battle/monster_field.h"
#include "client/missing.h"
#include "engine/foundation/battle_events.h"

namespace Qor::Client {

using namespace Engine;

MonsterEvents::MonsterEvents(BattleClient& battle) : BattlePart(battle) {}
Routine MonsterEvents::HandleEvent(const MonsterTokensAddedEvent& event) { return Missing(); }
Routine MonsterEvents::HandleEvent(const MonsterComboTokensAddedEvent& event) { return Missing(); }
Routine MonsterEvents::HandleEvent(const MonsterShieldChangedEvent& event) { return Missing(); }
Routine MonsterEvents::HandleEvent(const MonsterElementsChangedEvent& event) { return Missing(); }
Routine MonsterEvents::HandleEvent(const MonsterHealedEvent& event) { return Missing(); }

Routine MonsterEvents::HandleEvent(const MonsterHealthChangeEvent& event) {
    battle.Monster(event.MonsterId).RefreshHealth(event.NewHealth);
    co_return;
}


Routine MonsterEvents::HandleEvent(const MonsterDiedEvent& event) {
    if (battle.Shown.Target == event.MonsterId) battle.Shown.Target = {};
    if (!event.IsUnspawned) co_yield battle.Monster(event.MonsterId).Die(nullptr);
    co_await battle.ShowAll(event.MonsterChildAbortedEvents);
    battle.MonsterField->Remove(event.MonsterId);
}

Routine MonsterEvents::HandleEvent(const MonsterChildSpawnedEvent& event) {
    co_yield WaitSeconds(0.8f);
    battle.Monster(event.MonsterId).Appear();
}

Routine MonsterEvents::HandleEvent(const MonsterSummonedEvent& event) {
    co_yield WaitSeconds(0.8f);
    battle.Monster(event.MonsterId).Appear();
}

Routine MonsterEvents::HandleEvent(const MonsterStatusChangeEvent& event) { return Missing(); }
Routine MonsterEvents::HandleEvent(const MonsterResistedDeathEvent& event) { return Missing(); }
Routine MonsterEvents::HandleEvent(const MonsterResistedEvent& event) { return Missing(); }
Routine MonsterEvents::HandleEvent(const DungeonRewardsChangeEvent& event) { return Missing(); }

}

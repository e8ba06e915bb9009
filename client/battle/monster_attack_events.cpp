#include "client/battle/monster_attack_events.h"

#include "client/battle/battle_monster.h"
#include "client/missing.h"
#include "engine/foundation/battle_events.h"

namespace Qor::Client {

using namespace Engine;

MonsterAttackEvents::MonsterAttackEvents(BattleClient& battle) : BattlePart(battle) {}
Routine MonsterAttackEvents::CounterAttack(std::shared_ptr<const MonsterAttackEvent> attack) { return Missing(); }

Routine MonsterAttackEvents::HandleEvent(const MonsterAttackEvent& event) {
    battle.Monster(event.MonsterId).Attack();
    co_yield WaitSeconds(0.8f);
}

Routine MonsterAttackEvents::HandleEvent(const MonsterUseAbilityDamage& event) { return Missing(); }
Routine MonsterAttackEvents::HandleEvent(const MonsterUseSpecialSkillEvent& event) { return Missing(); }
Routine MonsterAttackEvents::HandleEvent(const MonsterUseSpecialAbilityEvent& event) { return Missing(); }

}

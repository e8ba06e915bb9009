#include "client/battle/monster_attack_events.h"

#include "client/missing.h"

namespace Qor::Client {

MonsterAttackEvents::MonsterAttackEvents(BattleClient& battle) : BattlePart(battle) {}
Routine MonsterAttackEvents::CounterAttack(std::shared_ptr<const Engine::MonsterAttackEvent> attack) { return Missing(); }
Routine MonsterAttackEvents::HandleEvent(const Engine::MonsterAttackEvent& event) { return Missing(); }
Routine MonsterAttackEvents::HandleEvent(const Engine::MonsterUseAbilityDamage& event) { return Missing(); }
Routine MonsterAttackEvents::HandleEvent(const Engine::MonsterUseSpecialSkillEvent& event) { return Missing(); }
Routine MonsterAttackEvents::HandleEvent(const Engine::MonsterUseSpecialAbilityEvent& event) { return Missing(); }

}

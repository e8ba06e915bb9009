#include "client/battle/monster_damage_events.h"

#include "client/missing.h"

namespace Qor::Client {

MonsterDamageEvents::MonsterDamageEvents(BattleClient& battle) : BattlePart(battle) {}
Routine MonsterDamageEvents::HandleEvent(const Engine::MonsterDamagedEvent& event) { return Missing(); }

}

#include "client/battle/monster_events.h"

#include "client/missing.h"

namespace Qor::Client {

MonsterEvents::MonsterEvents(BattleClient& battle) : BattlePart(battle) {}
Routine MonsterEvents::HandleEvent(const Engine::MonsterTokensAddedEvent& event) { return Missing(); }
Routine MonsterEvents::HandleEvent(const Engine::MonsterComboTokensAddedEvent& event) { return Missing(); }
Routine MonsterEvents::HandleEvent(const Engine::MonsterShieldChangedEvent& event) { return Missing(); }
Routine MonsterEvents::HandleEvent(const Engine::MonsterElementsChangedEvent& event) { return Missing(); }
Routine MonsterEvents::HandleEvent(const Engine::MonsterHealedEvent& event) { return Missing(); }
Routine MonsterEvents::HandleEvent(const Engine::MonsterHealthChangeEvent& event) { return Missing(); }
Routine MonsterEvents::HandleEvent(const Engine::MonsterDiedEvent& event) { return Missing(); }
Routine MonsterEvents::HandleEvent(const Engine::MonsterChildSpawnedEvent& event) { return Missing(); }
Routine MonsterEvents::HandleEvent(const Engine::MonsterSummonedEvent& event) { return Missing(); }
Routine MonsterEvents::HandleEvent(const Engine::MonsterStatusChangeEvent& event) { return Missing(); }
Routine MonsterEvents::HandleEvent(const Engine::MonsterResistedDeathEvent& event) { return Missing(); }
Routine MonsterEvents::HandleEvent(const Engine::MonsterResistedEvent& event) { return Missing(); }
Routine MonsterEvents::HandleEvent(const Engine::DungeonRewardsChangeEvent& event) { return Missing(); }

}

#include "client/battle/monster_turn_events.h"

#include "client/missing.h"

namespace Qor::Client {

MonsterTurnEvents::MonsterTurnEvents(BattleClient& battle) : BattlePart(battle) {}
Routine MonsterTurnEvents::HandleEvent(const Engine::OpponentTurnEvent& event) { return Missing(); }
Routine MonsterTurnEvents::HandleEvent(const Engine::OpponentTurnUpdateActorStatusesEvent& event) { return Missing(); }
Routine MonsterTurnEvents::HandleEvent(const Engine::OpponentTurnUpdateShieldsEvent& event) { return Missing(); }
Routine MonsterTurnEvents::HandleEvent(const Engine::PostOpponentTurnEvent& event) { return Missing(); }
Routine MonsterTurnEvents::HandleEvent(const Engine::MonsterPlayTurnEvent& event) { return Missing(); }
Routine MonsterTurnEvents::HandleEvent(const Engine::MonsterPreTurnEvent& event) { return Missing(); }
Routine MonsterTurnEvents::HandleEvent(const Engine::MonsterUseAbilitiesAtSpawnEvent& event) { return Missing(); }
Routine MonsterTurnEvents::HandleEvent(const Engine::MonsterTurnsChangedEvent& event) { return Missing(); }

}

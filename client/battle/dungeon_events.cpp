#include "client/battle/dungeon_events.h"

#include "client/missing.h"

namespace Qor::Client {

DungeonEvents::DungeonEvents(BattleClient& battle) : BattlePart(battle) {}
Routine DungeonEvents::HandleEvent(const Engine::BattleInfoEvent& event) { return Missing(); }
Routine DungeonEvents::HandleEvent(const Engine::DungeonEnteredEvent& event) { return Missing(); }
Routine DungeonEvents::HandleEvent(const Engine::HeroesRevivedEvent& event) { return Missing(); }
Routine DungeonEvents::HandleEvent(const Engine::ContinueDungeonEvent& event) { return Missing(); }

}

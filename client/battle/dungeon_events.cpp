#include "client/battle/dungeon_events.h"

#include "client/battle/hero_field.h"
#include "client/battle/party_bars.h"
#include "client/missing.h"
#include "engine/battle/battle_engine.h"
#include "engine/foundation/battle_events.h"

namespace Qor::Client {

using namespace Engine;

DungeonEvents::DungeonEvents(BattleClient& battle) : BattlePart(battle) {}

Routine DungeonEvents::HandleEvent(const BattleInfoEvent& event) { return Missing(); }

Routine DungeonEvents::HandleEvent(const DungeonEnteredEvent& event) {
    auto polling = std::move(battle.Polling);                               // goes whatever happens here
    battle.PartyBars->RefreshHealth(event.CombinedHealth);
    co_yield battle.HeroField->Fill().Wait();
}

Routine DungeonEvents::HandleEvent(const HeroesRevivedEvent& event) { return Missing(); }
Routine DungeonEvents::HandleEvent(const ContinueDungeonEvent& event) { return Missing(); }

}

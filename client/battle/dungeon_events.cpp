#include "client/battle/dungeon_events.h"

#include "client/battle/hero_field.h"
#include "client/battle/party_bars.h"
#include "client/missing.h"
#include "client/shell/client_handler.h"
#include "client/shell/notification.h"
#include "client/shell/notification_handler.h"
#include "engine/battle/battle_engine.h"
#include "engine/foundation/battle_events.h"

namespace Qor::Client {

using namespace Engine;

DungeonEvents::DungeonEvents(BattleClient& battle) : BattlePart(battle) {}

// The party has fallen, for example. Without its dialog nobody could choose, and the run would never end.
Routine DungeonEvents::HandleEvent(const BattleInfoEvent& event) {
    Showing showing;
    showing.Variables = event.DescriptionVariables;
    showing.Calls = event.Calls;
    showing.Texts = event.AdditionalDescriptions;
    showing.HeroIds = event.Heroes;
    if (!hub.NotificationHandler->Send(event.NotificationId, std::move(showing)) && event.Calls.size() > 1) event.Calls[1]();
    co_return;
}

Routine DungeonEvents::HandleEvent(const DungeonEnteredEvent& event) {
    auto polling = std::move(battle.Polling);                               // goes whatever happens here
    battle.PartyBars->RefreshHealth(event.CombinedHealth);
    co_yield battle.HeroField->Fill().Wait();
}

Routine DungeonEvents::HandleEvent(const HeroesRevivedEvent& event) { return Missing(); }

Routine DungeonEvents::HandleEvent(const ContinueDungeonEvent& event) {
    NotificationDataId death(rules.IsGuildBossDungeon() ? "GuildBoss.Death" : "Dungeon.Death");
    if (auto dialog = hub.NotificationHandler->TryGetNotification(death)) dialog->Hide(false);
    co_return;
}

}

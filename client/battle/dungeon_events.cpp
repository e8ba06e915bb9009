/*
 * Answers the events that frame a run: entering a dungeon, the fall of the party, and its return.
 * Entering clears what the last run left on the screen, waits for the heroes and only then starts
 * the progression meter and the music. When the party falls, a dialog asks whether to go on and
 * the music is lowered; continuing closes that dialog and brings the music back. The revived
 * heroes' changes arrive in an event of their own.
 */
#include "client/battle/dungeon_events.h"

#include "client/battle/battle_controls.h"
#include "client/battle/battle_music.h"
#include "client/battle/board.h"
#include "client/battle/hero_field.h"
#include "client/battle/loot_counters.h"
#include "client/battle/monster_info.h"
#include "client/battle/party_bars.h"
#include "client/battle/progression_meter.h"
#include "client/screens/menu/dialogs.h"
#include "client/screens/meta_client.h"
#include "client/screens/options/settings_client.h"
#include "client/shell/client_handler.h"
#include "client/shell/notification.h"
#include "client/shell/notification_handler.h"
#include "engine/battle/battle_engine.h"
#include "engine/battle/room.h"
#include "engine/config/config.h"
#include "engine/config/dungeon_data.h"
#include "engine/messages/battle_events.h"
#include "platform/audio/audio.h"

namespace Qor::Client {

using namespace Engine;

DungeonEvents::DungeonEvents(BattleClient& battle) : BattlePart(battle) {}

// --- in -------------------------------------------------------------------------------------------------------------------

Routine DungeonEvents::HandleEvent(const DungeonEnteredEvent& event) {
    // Held by this routine until its end, so it is released on every way out, even if a later step
    // throws or the routine is dropped during the wait.
    auto polling = std::move(battle.Polling);                               // goes whatever happens here
    battle.Shown.Hand = {};
    battle.Shown.Hero = {};
    battle.MonsterInfo->RefreshNoTargetInfo(false);
    battle.MonsterInfo->HideMonsterInfo();
    // Before the wait, so that counters, health and mana of the last run aren't seen while the
    // field fills.
    ResetCounters(event.CombinedHealth);
    co_yield battle.HeroField->Fill().Wait();
    // A dungeon of one room has no progress to show, so its meter isn't initialised here.
    if (int32_t rooms = rules.NumRoomsInDungeon(); rooms > 1) battle.ProgressionMeter->Init(rooms);
    // The music depends on the type of the first room; at() throws if the dungeon has none.
    auto first = rules.Conf.rooms.At(rules.DungeonData.Rooms.at(0)).Type;
    battle.BattleMusic->SelectDungeonMusic(1, first);
    battle.BattleMusic->PlayIntro(first);
}

void DungeonEvents::ResetCounters(int32_t health) {
    auto& counters = *battle.LootCounters;
    counters.ResetTopMenuStatsPvE();
    counters.RefreshTopMenuStatsPvPProgress(0, true);
    counters.RefreshTopMenuStatsPvPPoints(0, true);
    auto kind = rules.DungeonData.PartyKind();
    // Each group is shown for its own kind of party only; a kind that is neither normal nor PvP
    // sees none of the two.
    counters.SetTopMenuStatsVisibilityPvE(kind == PartyType::Normal);
    counters.SetTopMenuStatsVisibilityPvP(kind == PartyType::PvP);
    battle.PartyBars->RefreshHealth(health);
    battle.PartyBars->ResetMana();
    battle.Board->ResetSupercharge();
}

// --- the party has fallen -------------------------------------------------------------------------------------------------

// Without its dialog nobody could choose, and the run would never end.
Routine DungeonEvents::HandleEvent(const BattleInfoEvent& event) {
    // Must come first: after giving up, neither the dialog nor the call that stands for declining
    // may follow.
    if (event.DeclineLoses && rules.Room()->GiveUp) co_return;              // who has left meanwhile has nothing to lose any more
    battle.BattleControls->DisableAutoPlay();                               // whoever rises decides on his next hand
    hub.MetaClient->SettingsClient->ClosePauseMenu();                       // nobody has to answer whether he would leave
    auto dialog = hub.MetaClient->Dialogs->ShowInfo(event);
    if (dialog) {
        // Rewards are shown for the plain death only; with another id, such as that of a guild
        // boss, the part is switched off if the dialog has one.
        if (auto rewards = dialog->Owner().Search("Rewards")) rewards->SetActive(event.NotificationId.StringValue() == "Dungeon.Death");
    } else if (!event.Calls.empty()) event.Calls.back()();                  // as if he had declined
    battle.BattleMusic->Lower();
    co_return;
}

void DungeonEvents::CloseQuestion() {
    // The same two ids under which the question can be open; if no such dialog is found, nothing
    // happens.
    NotificationDataId death(rules.IsGuildBossDungeon() ? "GuildBoss.Death" : "Dungeon.Death");
    if (auto dialog = hub.NotificationHandler->TryGetNotification(death)) dialog->Hide(false);
}

Routine DungeonEvents::HandleEvent(const ContinueDungeonEvent& event) {
    CloseQuestion();
    hub.RefreshPlayerStats();                                               // it has cost gems
    battle.BattleMusic->GoOn(rules.Room()->Data.Type);
    world.The<Platform::Audio>().Play("StatusEffect", {.Variation = "StatusHealLong"});
    // Nothing is awaited here, yet without a co_return this function would be no coroutine and
    // would have no Routine to give back.
    co_return;
}

Routine DungeonEvents::HandleEvent(const HeroesRevivedEvent& event) {
    // The four lists are started one after another but not awaited, so they play side by side and
    // this routine ends at once.
    battle.Start(battle.ShowAll(event.HeroStatusChangeEvents));
    battle.Start(battle.ShowAll(event.HeroHealedEvents));
    battle.Start(battle.ShowAll(event.HeroTokensAddedEvents));
    battle.Start(battle.ShowAll(event.HeroComboTokensAddedEvents));
    co_return;
}

}

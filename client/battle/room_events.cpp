/*
 * Leads the party through the rooms of a dungeon. Before a room the table is cleared, recovery is
 * shown, and the party travels there by one of the arrival routines of this class. Once it has
 * entered, the figures are brought up to date and a slide may open. When the room is finished, the
 * hand is cleared away and rewards are collected or dropped.
 */
#include "client/battle/room_events.h"

#include "client/battle/ability_menu.h"
#include "client/battle/battle_controls.h"
#include "client/battle/battle_hero.h"
#include "client/battle/battle_items.h"
#include "client/battle/battle_music.h"
#include "client/battle/board.h"
#include "client/battle/deck.h"
#include "client/battle/field_rewards.h"
#include "client/battle/hero_field.h"
#include "client/battle/loot_counters.h"
#include "client/battle/monster_field.h"
#include "client/battle/monster_info.h"
#include "client/battle/party_bars.h"
#include "client/screens/meta_client.h"
#include "client/screens/options/tutorial_client.h"
#include "client/shell/action_blocker.h"
#include "client/shell/client_handler.h"
#include "client/shell/client_signals.h"
#include "client/shell/screen_handler.h"
#include "engine/battle/battle_engine.h"
#include "engine/config/config.h"
#include "engine/config/dungeon_data.h"
#include "engine/game/game.h"
#include "engine/messages/battle_events.h"
#include "engine/player/player.h"

namespace Qor::Client {

using namespace Engine;

RoomEvents::RoomEvents(BattleClient& battle) : BattlePart(battle) {}

// Rooms count from 1, so room 1 is entry 0 of the dungeon's list. A number outside the list, 0
// included, throws.
const RoomData& RoomEvents::DataOf(int32_t room) const { return rules.Conf.rooms.At(rules.DungeonData.Rooms.at(size_t(room - 1))); }

Routine RoomEvents::HandleEvent(const PreRoomEnteredEvent& event) {
    auto& data = DataOf(event.RoomIndex);
    // Has to come first: it stores the number of rooms in battle.Shown, which the title of the
    // next room reads on the way.
    ClearTable(event);
    ShowRecovery(event);
    if (event.RoomIndex == 1) co_await OpenScreen();
    // Awaited until the slide is closed, so the party does not set out behind it.
    co_await ShowSlide(data.PreMoveSlideId);
    WarnOf(data.Type);
    if (rules.IsGuildBossDungeon()) co_await MeetGuildBoss(event.RoomIndex);
    else if (rules.IsPvPDungeon()) co_await EnterFort(event.RoomIndex);
    else co_await Walk(event.RoomIndex);
}

void RoomEvents::ClearTable(const PreRoomEnteredEvent& event) {
    battle.HeroField->RefreshAbilities(false);
    battle.Board->Clear();
    battle.AbilityMenu->DisableSkillUi();
    battle.HeroField->Deactivate();
    battle.MonsterInfo->HideMonsterInfo();
    battle.BattleItems->Hide();
    battle.FieldRewards->StartRoom();
    battle.Shown.RoomIndex = event.RoomIndex;
    battle.Shown.Rooms = event.MaxRooms;
    battle.Shown.Target = {};
    battle.Shown.Hand = {};
}

// Started without being awaited, so it may outlive the event. The health is therefore passed by
// value and lives on in the routine itself.
static Routine RefreshHealthLater(PartyBars& bars, int32_t health) {
    co_yield WaitSeconds(0.5f);                                             // when the crosses have risen
    bars.RefreshHealth(health);
}

void RoomEvents::ShowRecovery(const PreRoomEnteredEvent& event) {
    // Heals and tokens are only started, so that the party can move on while they are shown.
    // Without a heal the bar is not touched.
    if (!event.HeroHealedBetweenRoomsEvents.empty()) {
        battle.Start(battle.ShowAll(event.HeroHealedBetweenRoomsEvents));
        battle.Start(RefreshHealthLater(*battle.PartyBars, event.CombinedHealth));
    }
    battle.Start(battle.ShowAll(event.HeroTokensAddedEvents));
    battle.Start(battle.ShowAll(event.HeroComboTokensAddedEvents));
}

Routine RoomEvents::OpenScreen() {
    battle.PartyBars->ResetMana();
    // Done for the first room only; later rooms keep the tokens and indicators that the heroes
    // have.
    for (auto& id : rules.Heroes()) {
        auto& hero = battle.Hero(id);
        hero.SetAbilityIcons();
        hero.ResetTokens();
        hero.ResetAbilityBuffIndicators();
    }
    battle.BattleControls->Hide();
    ScreenHandler::Manner manner;
    manner.Force = true;
    manner.Instant = hub.Game.Player().GetTutorialStage() == TutorialStage::TutorialDungeon;
    // The change of screen is under way before the loading overlay is taken off, and only then is
    // it awaited.
    auto opening = hub.ScreenHandler->GoToScreen(ScreenType::Battle, manner);
    hub.ScreenHandler->DisableOverlay(OverlayTypes::Loading);
    co_yield opening.Wait();
}

// Returns at once if there is no slide or it does not open. Otherwise it looks again and again
// until no slide is current, so one that follows directly holds the party as well.
Routine RoomEvents::ShowSlide(TutorialSlideDataId slide) {
    auto& tutorial = *hub.MetaClient->TutorialClient;
    if (slide.IsEmpty() || !tutorial.OpenSlide(slide)) co_return;
    battle.BattleControls->DisableAutoPlay();
    while (!tutorial.CurrentTutorialSlideId().IsEmpty()) co_yield Nothing;
}

void RoomEvents::WarnOf(RoomType room) {
    if (!HasGreatMonster(room)) return;
    battle.Board->PlayBattleTransition(NameOf(room) + "Warning");
    battle.BattleMusic->WarnOfGreatMonster();
}

Routine RoomEvents::HandleEvent(const RoomEnteredEvent& event) {
    // Abilities used on appearing are played to their end before the figures take over the state
    // of the rules.
    co_await battle.ShowAll(event.MonsterUseAbilitiesAtSpawnEvents);
    battle.PartyBars->ResetMana();
    battle.ShowFigures();
    auto monsters = rules.LiveMonsters();
    bool isAlone = rules.IsGuildBossDungeon() && monsters.size() == 1;      // a quick finger may have aimed at it already
    // The size has been checked by isAlone, so the first entry exists. A boss that is already
    // shown is left as it is.
    if (isAlone && battle.MonsterInfo->Monster() != monsters[0]) battle.MonsterInfo->ShowMonsterInfo(monsters[0], true);
    auto& slide = event.TutorialSlideId;
    if (!slide.IsEmpty() && hub.MetaClient->TutorialClient->OpenSlide(slide)) battle.BattleControls->DisableAutoPlay();
}

Routine RoomEvents::HandleEvent(const RoomFinishedEvent& event) {
    world.The<ClientSignals>().RoomFinished(event.DungeonId.StringValue(), event.Won, event.Final);
    hub.MetaClient->TutorialClient->NextSlideOnAction("SkillReady");        // there is nobody left for it
    battle.MonsterInfo->RefreshEffectivenessInfo({});
    battle.MonsterInfo->RefreshNoTargetInfo(false);
    battle.Deck->StopDrawing();
    battle.Board->ClearAtOnce();
    battle.Board->EndSupercharge();
    battle.PartyBars->ResetMana();
    battle.MonsterInfo->RemoveTargetIndicator();
    battle.HeroField->Deactivate();
    if (event.Won) {
        // The counters are prepared before the rewards are collected and refreshed after it.
        // Rewards of the dungeon may be missing, so both steps ask for them.
        if (event.DungeonRewards) battle.LootCounters->PrepareTopMenuStatsPvE(*event.DungeonRewards);
        co_yield battle.FieldRewards->Collect().Wait();
    } else battle.FieldRewards->Clear();
    if (event.DungeonRewards) battle.LootCounters->RefreshTopMenuStatsPvE(*event.DungeonRewards);
    // After the last room, on giving up and on a restart the monsters stay in the field.
    if (!event.Final && !event.GiveUp && !event.Restart) battle.MonsterField->Clear();
    if (event.Final && event.Won && battle.FieldRewards->GotRewards()) co_yield WaitSeconds(1);        // until it has been counted
    // Held in a member, so that the block outlasts this routine.
    if (rules.IsPvPDungeon()) AwaitedResult = hub.ActionBlocker->Block();
}

}

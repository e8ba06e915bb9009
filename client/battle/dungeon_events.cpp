#include "client/battle/dungeon_events.h"

#include "client/battle/battle_music.h"
#include "client/battle/board.h"
#include "client/battle/hero_field.h"
#include "client/battle/loot_counters.h"
#include "client/battle/monster_info.h"
#include "client/battle/party_bars.h"
#include "client/battle/progression_meter.h"
#include "client/screens/menu/dialogs.h"
#include "client/screens/meta_client.h"
#include "client/shell/client_handler.h"
#include "client/shell/notification.h"
#include "client/shell/notification_handler.h"
#include "engine/battle/battle_engine.h"
#include "engine/battle/room.h"
#include "engine/config/config.h"
#include "engine/config/dungeon_data.h"
#include "engine/foundation/battle_events.h"
#include "platform/audio/audio.h"

namespace Qor::Client {

using namespace Engine;

DungeonEvents::DungeonEvents(BattleClient& battle) : BattlePart(battle) {}

// --- in -------------------------------------------------------------------------------------------------------------------

Routine DungeonEvents::HandleEvent(const DungeonEnteredEvent& event) {
    auto polling = std::move(battle.Polling);                               // goes whatever happens here
    battle.Shown.Hand = {};
    battle.Shown.Hero = {};
    battle.MonsterInfo->RefreshNoTargetInfo(false);
    battle.MonsterInfo->HideMonsterInfo();
    ResetCounters(event.CombinedHealth);
    co_yield battle.HeroField->Fill().Wait();
    if (int32_t rooms = rules.NumRoomsInDungeon(); rooms > 1) battle.ProgressionMeter->Init(rooms);
    auto first = rules.Conf.rooms.At(rules.DungeonData.Rooms.at(0)).Type;
    battle.BattleMusic->SelectDungeonMusic(1, first);
    PlayIntro(first);
}

void DungeonEvents::ResetCounters(int32_t health) {
    auto& counters = *battle.LootCounters;
    counters.ResetTopMenuStatsPvE();
    counters.RefreshTopMenuStatsPvPProgress(0, true);
    counters.RefreshTopMenuStatsPvPPoints(0, true);
    auto kind = rules.DungeonData.PartyKind();
    counters.SetTopMenuStatsVisibilityPvE(kind == PartyType::Normal);
    counters.SetTopMenuStatsVisibilityPvP(kind == PartyType::PvP);
    battle.PartyBars->RefreshHealth(health);
    battle.PartyBars->ResetMana();
    battle.Board->ResetSupercharge();
}

void DungeonEvents::PlayIntro(RoomType room) {
    auto& audio = world.The<Platform::Audio>();
    auto &first = audio.Playlist("PlaylistController1"), &second = audio.Playlist("PlaylistController2");
    switch (room) {
    case RoomType::TutorialDungeon1:
        if (second.Current() == "Area01") return;
        first.FadeTo(0, 2);
        second.Change("Area01", false);
        second.FadeTo(1, 0);
        second.Restart();
        return;
    case RoomType::GuildStart:
        second.Change("GuildBoss", true);
        second.FadeTo(0, 0);
        audio.Play("BattleIntro", {.Variation = "Guild"});
        second.Restart();
        second.FadeTo(1, 9);
        audio.Fade("GuildBossDamage", 1, 0);
        return;
    case RoomType::Area06Intro:
        second.Change("Area06 lower", true);
        second.PlayClip("Part1");
        second.FadeTo(1, 0.1f);
        return;
    case RoomType::Area12Intro:
        second.Change("Area12", true);
        second.Restart();
        second.FadeTo(1, 0);
        return;
    case RoomType::MazeStart: return first.FadeTo(0, 0.2f);
    default:
        audio.Play("BattleIntroHit");
        audio.Fade("BattleIntroRiser", 0, 0);
        audio.Play("BattleIntroRiser");
        audio.Fade("BattleIntroRiser", 1, 3);
        first.FadeTo(0, 0.2f);
    }
}

// --- the party has fallen -------------------------------------------------------------------------------------------------

// Without its dialog nobody could choose, and the run would never end.
Routine DungeonEvents::HandleEvent(const BattleInfoEvent& event) {
    auto dialog = hub.MetaClient->Dialogs->ShowInfo(event);
    if (dialog) {
        if (auto rewards = dialog->Owner().Search("Rewards")) rewards->SetActive(event.NotificationId.StringValue() == "Dungeon.Death");
    } else if (event.Calls.size() > 1) event.Calls[1]();
    for (auto* name : {"PlaylistController1", "PlaylistController2"}) {
        auto& player = world.The<Platform::Audio>().Playlist(name);
        if (player.Volume() > 0) player.FadeTo(0.4f, 0.6f);                 // the other one waits with the menu's music
    }
    co_return;
}

Routine DungeonEvents::HandleEvent(const ContinueDungeonEvent& event) {
    NotificationDataId death(rules.IsGuildBossDungeon() ? "GuildBoss.Death" : "Dungeon.Death");
    if (auto dialog = hub.NotificationHandler->TryGetNotification(death)) dialog->Hide(false);
    auto& audio = world.The<Platform::Audio>();
    bool great = HasGreatMonster(rules.Room()->Data.Type);
    audio.Playlist(great ? "PlaylistController1" : "PlaylistController2").FadeTo(1, 2);
    audio.Playlist(great ? "PlaylistController2" : "PlaylistController1").FadeTo(0, 0);
    audio.Play("StatusEffect", {.Variation = "StatusHealLong"});
    co_return;
}

Routine DungeonEvents::HandleEvent(const HeroesRevivedEvent& event) {
    battle.Start(battle.ShowAll(event.HeroStatusChangeEvents));
    battle.Start(battle.ShowAll(event.HeroHealedEvents));
    battle.Start(battle.ShowAll(event.HeroTokensAddedEvents));
    battle.Start(battle.ShowAll(event.HeroComboTokensAddedEvents));
    co_return;
}

}

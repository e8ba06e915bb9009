/*
 * Drives what depends on the clock: InitializeTickers builds timers from the player's stored
 * timestamps, UpdateTime checks them and the other timed rules at most once per clock second, and
 * SkipTime moves the timers ahead. InitializeTickers has to come first, as the boss's hide timer
 * is used without a check that it exists. Hiding the boss and giving a portal key take the
 * player's state before the change and hand it to SendChange, so that the request carries both
 * states.
 */
#include "engine/config/config.h"
#include "engine/config/dungeon_data.h"
#include "engine/config/event_data.h"
#include "engine/config/globals.h"
#include "engine/game/game.h"
#include "engine/game/game_flow.h"
#include "engine/game/metagame.h"
#include "engine/messages/game_events.h"
#include "engine/player/chest.h"
#include "engine/player/player.h"
#include "engine/player/records.h"
#include "engine/rules/arena/pvp_engine.h"
#include "engine/rules/chests/daily_reward_engine.h"
#include "engine/rules/chests/inventory_engine.h"
#include "engine/rules/events/achievement_engine.h"
#include "engine/rules/events/config_event_engine.h"
#include "engine/rules/events/daily_quest_engine.h"
#include "engine/rules/events/event_engine.h"
#include "engine/rules/events/liveops_event_engine.h"
#include "engine/rules/guild/friend_engine.h"
#include "engine/rules/guild/guild_boss_engine.h"
#include "engine/rules/guild/guild_fuse_engine.h"
#include "engine/rules/map/dungeon_engine.h"
#include "engine/rules/map/energy_engine.h"
#include "engine/rules/map/maze_shop_engine.h"
#include "engine/rules/options/video_ad_engine.h"
#include "engine/rules/shop/shop_engine.h"
#include "protocol/messages.h"

namespace Qor::Engine {

void GameFlow::InitializeTickers() {
    // Stored timestamps are divided by 1000 to get the seconds in which the timers are evaluated:
    // 5000 becomes 5. TimeOpen and Time are multiplied by 60 for the same reason: 90 gives 5400.
    game.GuildBossHideTimer.emplace(clock, player.GetGuildBossAppearTimestamp() / 1000, conf.globals->GuildBossHidingSeconds);
    for (auto& id : metagame.EventEngine->GetActivePortalKeyEvents()) {
        auto& event = conf.portalEvents.At(id);
        game.PortalEventTimers.Add(id, clock, player.GetPortalEventTimestamp(id) / 1000, event.TimeOpen * 60);
        // Events may share a key, and a key has one timer, so a second event with the same KeyId
        // adds none.
        if (!game.PortalKeyTimers.Contains(event.KeyId))
            game.PortalKeyTimers.Add(event.KeyId, clock, player.GetPortalKeyTimestamp(event.KeyId) / 1000,
                                     conf.portalKeys.At(event.KeyId).Time * 60);
    }
}

// Whatever fills, ends or begins with time. Looked at after every step, done once for each second of the clock.
Routine GameFlow::UpdateTime() {
    int64_t seconds = clock.SecondsSinceEpoch();
    if (seconds == prevSeconds) co_return;
    // Noted before the work, which can suspend: another call within the same second then returns
    // at once. After a jump of several seconds the work is done once, not once for each second
    // missed.
    prevSeconds = seconds;

    auto& energy = *metagame.EnergyEngine;
    energy.EnergyTick();
    energy.FreeChestTick();
    energy.GuildBossEnergyTick();
    energy.UpdatePvPEnergyTicker();
    RefreshFeatures();
    co_await UnlockTimerChests();
    UpdateGuildBossHiding();
    UpdateGuildBossEvent();
    FinishPvPSeason();
    GivePortalKeys();
    LockPortalEvents();
    metagame.FriendEngine->ForgetCollectedHonor();

    auto& dailyRewards = *metagame.DailyRewardEngine;
    // With prevDay 10, day 11 and a last claim one day ago, the event goes out and prevDay becomes
    // 11, so newDay is false until day 12. After a claim on the same day the count is 0 and newDay
    // is false as well.
    bool newDay = dailyRewards.CurrentDay() != prevDay && dailyRewards.DaysSinceLastDailyRewardClaimed() > 0;
    if (newDay || dailyRewards.DailyRewardMonthChanged()) {
        co_yield std::make_shared<DailyRewardAvailableEvent>();
        prevDay = dailyRewards.CurrentDay();
    }
}

void GameFlow::RefreshFeatures() {
    using enum AchievementType;
    for (auto kind : {Daily, Weekly, Monthly, Pvp}) metagame.AchievementEngine->TryRefresh(kind);
    metagame.LiveopsEventEngine->TryUpdateSummonHighlight();
    metagame.GuildFuseEngine->ResetGuildDonationCounts();
    metagame.VideoAdEngine->VideoAdResetCappedViewCounts();
    metagame.ShopEngine->TryResetRefillPrice();
    metagame.DailyQuestEngine->TryRefreshDailyQuests();
    metagame.EventEngine->TryRefreshEventEntries();
}

Routine GameFlow::UnlockTimerChests() {
    // The loop's id refers into this list across the co_await below, so the list is held in a
    // local variable of the routine.
    auto chests = player.TimerChests();
    for (auto& id : chests) {
        if (id.IsEmpty()) continue;
        auto& chest = metagame.InventoryEngine->GetChest(id);
        if (chest.ChestStatus() == ChestStatus::Unlocking && chest.Timer && chest.Timer->Evaluate(clock.SecondsSinceEpoch()))
            co_await metagame.InventoryEngine->UnlockChestRoutine(id);
    }
}

void GameFlow::SendGuildBossHiding(std::optional<std::string> before) {
    Pb::Messages::C2S_GuildBossHiding request;
    request.Hiding = player.GuildBossIsHiding();
    request.HpLeft = player.GuildBossHpLeft();
    request.HpMax = player.GuildBossHpMax();
    request.DungeonsBeaten = player.GuildBossHidingDungeonsBeaten();
    request.Time = CreateTimestamp(player.GetGuildBossAppearTimestamp());
    SendChange(std::move(before), std::move(request));
}

void GameFlow::UpdateGuildBossHiding() {
    auto& configEvents = *metagame.ConfigEventEngine;
    if (!configEvents.ConfigEventsReceived()) return;
    bool neverHides = configEvents.GetActiveTitanNeverHidesEvent() != nullptr, hiding = player.GuildBossIsHiding();
    // Whoever gets past this line needs his hiding flipped. With a never-hides event that is a
    // boss in hiding, who comes out at once; without one it is a visible boss whose timer has run
    // out. A hidden boss without such an event is left hidden here.
    if (neverHides ? !hiding : hiding || !game.GuildBossHideTimer->Evaluate(clock.SecondsSinceEpoch())) return;
    auto before = player.StateBefore();
    player.SetGuildBossIsHiding(!hiding);
    // hiding still has the old value, so this clears the counters of a boss who has just gone into
    // hiding, not of one who came out.
    if (!hiding) {
        player.SetGuildBossHidingDungeonsBeaten(0);
        player.SetGuildBossHpLeft(0);
        player.SetGuildBossHpMax(0);
    }
    SendGuildBossHiding(std::move(before));
}

bool GameFlow::IsFightingGuildBoss() const {
    auto* dungeon = conf.dungeons.Find(metagame.DungeonEngine->CurrentDungeonId);
    return inBattle && dungeon && dungeon->IsGuildBossDungeon;
}

// A boss that has been met counts for the event in which he was met.
void GameFlow::UpdateGuildBossEvent() {
    auto active = metagame.GuildBossEngine->GetActiveGuildBossEvent();
    // During a fight with the boss the new event is not noted either, so the change is still seen
    // in the first update after the fight.
    if (active == prevGuildBossEventId || IsFightingGuildBoss()) return;
    prevGuildBossEventId = active;
    if (active.IsEmpty()) return;
    metagame.GuildBossEngine->StartNewGuildBossEvent(active);
    callbacks.StartRoutine("WaitAndLoadGuildBossUnclaimedRewards", metagame.GuildBossEngine->WaitAndLoadGuildBossUnclaimedRewards(0, 5));
}

void GameFlow::FinishPvPSeason() {
    auto& pvp = *metagame.PvPEngine;
    if (!pvp.GetCurrentPvPSeasonData() || !pvp.HasReceivedPvPSeasonInfo() || pvp.FinishingPvpSeason()) return;
    auto season = pvp.PvPSeasonId();
    if (pvp.GetPvPSeasonRemainingTime(season) < 1) pvp.PvPFinishSeason(season.StringValue());
}

void GameFlow::GivePortalKeys() {
    for (auto& [key, timer] : game.PortalKeyTimers) {
        // A key that is still unclaimed holds back the next one, so this loop doesn't pile up keys
        // for a player who leaves them.
        if (player.GetPortalKeyUnclaimedCount(key) > 0 || !timer.Evaluate(clock.SecondsSinceEpoch())) continue;
        auto before = player.StateBefore();
        player.GiveUnclaimedPortalKey(key);
        // Timestamp and timer start anew together, because InitializeTickers builds the timer from
        // this timestamp.
        player.SetPortalKeyTimestamp(key);
        timer.Reset(false);
        timer.Pause();
        SendChange(std::move(before), Pb::Messages::C2S_PortalKeyGive{.PortalKeyId = key.StringValue(), .Time = Now()});
    }
}

void GameFlow::LockPortalEvents() {
    for (auto& [event, timer] : game.PortalEventTimers) {
        bool closes = metagame.EventEngine->IsPortalEventUnlocked(event) && conf.portalEvents.At(event).TimeOpen > 0;
        if (!closes || !timer.Evaluate(clock.SecondsSinceEpoch())) continue;
        metagame.EventEngine->LockPortalEvent(event);
        timer.Reset(false);
    }
}

// The clock itself isn't touched here: a portal key or boss timer that has run out takes effect
// when UpdateTime next does its work, in a new clock second at the earliest. The boss's timer must
// exist by now.
void QorGame::SkipTime(int64_t seconds) {
    metagame->EnergyEngine->SkipTime(seconds);
    for (auto& id : player->TimerChests())
        if (!id.IsEmpty())
            if (auto& timer = metagame->InventoryEngine->GetChest(id).Timer) timer->SkipTime(seconds);
    GuildBossHideTimer->SkipTime(seconds);
    for (auto& [key, timer] : PortalKeyTimers) timer.SkipTime(seconds);
    for (auto& [event, timer] : PortalEventTimers) timer.SkipTime(seconds);
    metagame->MazeShopEngine->SkipTime(seconds);
}

}

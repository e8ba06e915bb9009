/*
 * Plans the device's reminders from the state of the player's game. Candidates asks the engines
 * theme by theme how long something will take, and turns each answer into a reminder with the text
 * and priority of its configuration row. SchedulePriorityNotifications then thins the list by
 * priority and delay, and UpdateAll replaces whatever the device had planned with the rest. Delays
 * count from the moment of planning, so the plan has to be made anew when the state changes.
 */
#include "client/shell/local_notifications.h"

#include "client/shell/client_handler.h"
#include "client/shell/vx_plugin.h"
#include "core/log.h"
#include "engine/config/config.h"
#include "engine/config/globals.h"
#include "engine/config/tutorial_data.h"
#include "engine/foundation/clock.h"
#include "engine/game/game.h"
#include "engine/game/metagame.h"
#include "engine/player/chest.h"
#include "engine/player/player.h"
#include "engine/player/records.h"
#include "engine/rules/chests/daily_reward_engine.h"
#include "engine/rules/chests/inventory_engine.h"
#include "engine/rules/events/daily_quest_engine.h"
#include "engine/rules/guild/guild_boss_engine.h"
#include "engine/rules/map/energy_engine.h"

#include <algorithm>
#include <array>
#include <random>

namespace Qor::Client {

using namespace Engine;

namespace {

using Reminder = LocalNotifications::NotificationContent;

enum : int32_t {
    ID_ENERGY_FULL = 1, ID_ACTIVATION, ID_GEMS_FULL, ID_FREE_CHEST, ID_CHEST_OPEN, ID_FORGOT_CHEST, ID_DAILY_QUESTS, ID_BOSS_ENERGY_FULL,
    ID_BOSS_EVENT_COMPLETE, ID_DAILY_REWARD
};

// Collects what there is to remember, theme by theme.
class Candidates {
public:
    explicit Candidates(Engine::Metagame& metagame)
        : metagame(metagame), player(metagame.Player), now(metagame.Game.Clock.MillisecondsSinceEpoch()) {}

    void AddEnergy() {
        auto& energy = *metagame.EnergyEngine;
        if (auto left = energy.SecondsToEnergyFull(); left >= 1) Add(ID_ENERGY_FULL, "energyFull", left * SecondMs);
        if (auto left = energy.SecondsToGuildBossEnergyFull(); left >= 1) Add(ID_BOSS_ENERGY_FULL, "bossEnergyFull", left * SecondMs);
        // The end of an event matters only to a player who has killed at least one boss. The seed
        // contains the event, so the spread is drawn for each event separately.
        auto event = metagame.GuildBossEngine->GetActiveGuildBossEvent();
        if (event == GuildBossEventDataId() || player.GuildBossKillCount() < 1) return;
        if (auto left = metagame.GuildBossEngine->GetGuildBossRemainingTime(event); left >= 1)
            Add(ID_BOSS_EVENT_COMPLETE, "bossEventComplete", (left + Spread(Format("titan{0}", event))) * SecondMs);
    }
    void AddActivation() {                                                  // come back, in other words each time
        std::vector<LocalNotificationDataId> texts;
        for (auto& [id, row] : metagame.Conf.localNotifications)
            if (id.StringValue().starts_with("activation")) texts.push_back(id);
        // An empty list would make the modulo below divide by zero.
        if (texts.empty()) return;
        static std::mt19937 random{std::random_device()()};
        // Each time lies four hours short of 1, 2, 4, 7 and 10 whole days: planned at 18:00, they
        // come at 14:00. The last one, 236 hours, is beyond the week in which priorities compete.
        for (int64_t hours : {20, 44, 92, 164, 236}) Add(ID_ACTIVATION, texts[random() % texts.size()], hours * HourMs);
    }
    void AddChests() {
        auto& inventory = *metagame.InventoryEngine;
        if (player.FreeChestCount() < inventory.GetMaxFreeChestCount())
            Add(ID_FREE_CHEST, "freeChestAvailable", metagame.EnergyEngine->SecondsToNextFreeChest() * SecondMs);
        bool isAnyLocked = false;
        std::vector<int64_t> unlocking;
        for (auto& id : player.TimerChests()) {
            if (id == ChestId()) continue;
            auto status = inventory.GetChest(id).ChestStatus();
            isAnyLocked |= status == ChestStatus::Locked;
            if (status == ChestStatus::Unlocking) unlocking.push_back(inventory.GetTimeUntilChestUnlock(id));
        }
        // Only the first chest to open is announced: with 600 and 3600 seconds left, one reminder
        // comes after 600. A locked chest is called forgotten only while no other is unlocking.
        if (!unlocking.empty()) Add(ID_CHEST_OPEN, "chestUnlocked", std::ranges::min(unlocking) * SecondMs);
        else if (isAnyLocked) Add(ID_FORGOT_CHEST, "forgotChestUnlock", MinuteMs);
    }
    void AddDays() {
        // Quests and daily reward share one spread, so both move by the same number of seconds.
        auto spread = Spread(Format("day{0}", metagame.DailyRewardEngine->CurrentDay()));
        if (auto left = metagame.DailyQuestEngine->SecondsUntilDailyRefresh(); left > 0)
            Add(ID_DAILY_QUESTS, "dailyQuests", (left + spread) * SecondMs);
        for (auto& subscription : player.GetSubscriptions()) {
            // Whole days since the epoch are compared, not spans of 24 hours: redeemed at 23:00, a
            // subscription is at day 1 an hour later. With a Count of 30 it runs through days 0 to
            // 29. The reminder comes at the next change of day, cut to whole seconds.
            auto days = now / DayMs - TimeOf(subscription->DateRedeemed) / DayMs;
            if (days >= 0 && days < subscription->Count) Add(ID_GEMS_FULL, "gemsAvailable", (DayMs - now % DayMs) / SecondMs * SecondMs);
        }
        if (auto left = metagame.DailyRewardEngine->SecondsUntilNextDay(); left >= 1)
            Add(ID_DAILY_REWARD, "dailyRewardAvailable", (left + spread) * SecondMs);
    }
    std::vector<Reminder> All;
private:
    void Add(int32_t kind, const LocalNotificationDataId& text, int64_t delay) {
        auto* row = metagame.Conf.localNotifications.Find(text);
        // A missing row costs only this one reminder; the others are still planned.
        if (!row) return ClientLog.Warning("The configuration has no reminder {0}", text);
        All.push_back({kind, row->Title(), row->Body(), delay, row->Prio});
    }
    void Add(int32_t kind, const char* text, int64_t delay) { Add(kind, LocalNotificationDataId(text), delay); }
    // Seconds by which this player hears later, so that not everybody comes at once.
    int64_t Spread(const std::string& seed) const {
        int32_t longest = metagame.Conf.globals->LocalNotificationSpreadSeconds;
        // A setting below one turns the spreading off.
        return longest < 1 ? 0 : metagame.NewPlayerNoise()[seed].Below(longest);
    }
    Engine::Metagame& metagame;
    Engine::Player& player;
    int64_t now;
};

}

void LocalNotifications::UpdateAll() {
    // Leaves before the cancelling, so an earlier plan stays on the device until the game runs.
    if (!hub.IsRunning) return;
    auto& device = hub.World.The<VxPlugin>();
    device.CancelAllNotifications();
    for (auto& reminder : SchedulePriorityNotifications(UpdateNotifications(hub.Game.Metagame())))
        device.ScheduleNotification({reminder.DelayMs, reminder.Id, reminder.Title, reminder.Body});
}

std::vector<Reminder> LocalNotifications::UpdateNotifications(Engine::Metagame& metagame) {
    Candidates candidates(metagame);
    candidates.AddEnergy();
    candidates.AddActivation();
    candidates.AddChests();
    candidates.AddDays();
    // A member is not moved out by a plain return; without the move the list would be copied.
    return std::move(candidates.All);
}

// Those without a priority always come. Of the others one each is enough for the next hours, for the rest of the day and for the
// week: that with the lowest number.
std::vector<Reminder> LocalNotifications::SchedulePriorityNotifications(const std::vector<Reminder>& candidates) {
    std::vector<Reminder> chosen;
    // These point into the caller's list, which must not change until the winners are copied
    // below.
    std::array<const Reminder*, 3> windows{};
    for (auto& candidate : candidates) {
        if (candidate.Prio < 0) continue;
        if (candidate.Prio == 0 || candidate.DelayMs >= 7 * DayMs) {
            chosen.push_back(candidate);
            continue;
        }
        // The windows end at 3 hours, 24 hours and 7 days. Of two reminders after 1 and 2 hours
        // with priorities 5 and 2, the second wins; with equal priorities the one added first
        // stays.
        auto& window = windows[candidate.DelayMs < 3 * HourMs ? 0 : candidate.DelayMs < DayMs ? 1 : 2];
        if (!window || candidate.Prio < window->Prio) window = &candidate;
    }
    for (auto* first : windows)
        if (first) chosen.push_back(*first);
    return chosen;
}

}

/*
 * Checks which reminders the game plans for a player and how a crowded list is thinned out. The
 * first two tests change the player, the clock or the texts and have the reminders worked out
 * anew. The last one hands delays and priorities straight to SchedulePriorityNotifications and
 * needs no game.
 */
#include "client/shell/local_notifications.h"
#include "engine/config/globals.h"
#include "engine/config/tutorial_data.h"
#include "engine/rules/chests/inventory_engine.h"
#include "tests/support/log_lines.h"
#include "tests/support/player_fixture.h"

using namespace Qor;
using namespace Qor::Client;
using namespace Qor::Engine;
using testing::ElementsAre;

namespace {

constexpr int64_t Hour = 3'600'000;

struct Reminders : PlayerFixture {
    // The whole list is built anew for each call, so the answer fits the state of the moment.
    // Milliseconds are cut down to whole seconds.
    int32_t Delay(int32_t id) {                                             // seconds until the first of this kind; -1: there is none
        for (auto& reminder : LocalNotifications::UpdateNotifications(Game.Metagame()))
            if (reminder.Id == id) return int32_t(reminder.DelayMs / 1000);
        return -1;
    }
};

TEST_F(Reminders, FollowThePlayer) {
    constexpr int32_t Gems = 3, ChestOpen = 5, ForgotChest = 6, DailyReward = 10;
    Config.globals->LocalNotificationSpreadSeconds = 0;
    EXPECT_NEAR(Delay(DailyReward), 12 * 3600, 1);                          // it is noon
    EXPECT_EQ(Delay(Gems), -1);
    Own.UpdateSubscription(ProductId("gems30"), Game.Clock.Now, 30);
    EXPECT_EQ(Delay(Gems), 12 * 3600);
    Game.Clock.Pass(30 * 86400);
    EXPECT_EQ(Delay(Gems), -1) << "thirty days have been paid";

    auto& chests = *Game.Metagame().InventoryEngine;
    auto give = [&] {
        auto chest = chests.CreateChest(Own.IncrementAndGetRunningChestId(), KindOfChest(ChestUnlockType::Timer));
        Own.GiveTimerChest(chest, ChestSource::Dungeon, {});
        return chest;
    };
    EXPECT_EQ(Delay(ForgotChest), -1);
    auto chest = give();
    give();
    EXPECT_EQ(Delay(ForgotChest), 60);
    EXPECT_EQ(Delay(ChestOpen), -1);
    // Two waiting chests gave a reminder after 60 seconds. Once one of them is being opened it
    // goes, though the other is still shut, and the time until the unlock is reminded of instead.
    chests.OpenTimerChest(chest, ScreenType::MainMenuNavigation, 2, {});
    EXPECT_EQ(Delay(ForgotChest), -1);
    EXPECT_EQ(Delay(ChestOpen), chests.GetTimeUntilChestUnlock(chest));
}

TEST_F(Reminders, AMissingTextCostsOnlyItself) {
    LogLines log;
    auto& texts = Config.localNotifications;
    auto before = LocalNotifications::UpdateNotifications(Game.Metagame()).size();
    OrderedMap<LocalNotificationDataId, LocalNotificationData> others;
    for (auto& [id, row] : texts)
        if (id.StringValue() != "dailyRewardAvailable") others.Add(id, row);
    texts = others;
    EXPECT_EQ(LocalNotifications::UpdateNotifications(Game.Metagame()).size(), before - 1);
    EXPECT_THAT(log, ElementsAre("The configuration has no reminder dailyRewardAvailable"));
}

TEST(RemindersOfTheDevice, AreNotTooMany) {
    struct Case {
        const char* What;
        std::vector<std::pair<int64_t, int32_t>> Candidates;                // delay and priority
        std::vector<int32_t> Chosen;
    };
    // Chosen holds places in Candidates. In the first case all three lie in one window, where
    // priority 1 beats 2 and the earlier of two equals wins: place 1. In the second, 3 hours less
    // 1 ms belongs to the first window and 3 hours to the next, while a full week is past the last
    // one, so place 3 is kept without a contest and comes first. In the third, both zeros come
    // before the winner of the window, and -1 is dropped.
    const Case cases[] = {
        {"the most important one of a window", {{1, 2}, {2, 1}, {3, 1}}, {1}},
        {"windows end at 3 hours, a day and a week", {{3 * Hour - 1, 1}, {3 * Hour, 1}, {24 * Hour, 1}, {168 * Hour, 1}}, {3, 0, 1, 2}},
        {"without a priority always, below never", {{1, 1}, {1, 0}, {1, 0}, {1, -1}}, {1, 2, 0}},
    };
    for (auto& [what, given, expected] : cases) {
        std::vector<LocalNotifications::NotificationContent> candidates;
        for (auto [delay, priority] : given) candidates.push_back({int32_t(candidates.size()), "", "", delay, priority});
        std::vector<int32_t> chosen;
        for (auto& reminder : LocalNotifications::SchedulePriorityNotifications(candidates)) chosen.push_back(reminder.Id);
        EXPECT_EQ(chosen, expected) << what;
    }
}

}

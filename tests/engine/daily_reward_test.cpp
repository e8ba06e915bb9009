/*
 * Drives the daily reward engine through a month: one day is free, missed days are bought with
 * gems after a question, and a new month starts the count again. The tests set the clock by hand,
 * claim by day number and then compare the player's balance, the recorded requests and the events.
 * A claim that costs gems returns nothing at first. It goes through when the first call of the
 * InfoEvent is run, so those tests let the game settle before they read the question.
 */
#include "engine/config/config.h"
#include "engine/config/globals.h"
#include "engine/config/product_data.h"
#include "engine/config/reward_data.h"
#include "engine/config/tutorial_data.h"
#include "engine/foundation/clock.h"
#include "engine/messages/game_events.h"
#include "engine/rules/chests/daily_reward_engine.h"
#include "tests/support/replay.h"

#include <gmock/gmock.h>

using namespace Qor;
using namespace Qor::Engine;
using namespace Qor::Pb::Messages;
using testing::ElementsAre;

namespace {

struct DailyRewardTest : testing::Test {
    TestGame Game;
    // Bound through Game, so Game has to stay declared above it: members are built in the order of
    // their declaration.
    DailyRewardEngine& Rewards = *Game.Metagame().DailyRewardEngine;
    DailyRewardTest() { Game.Told(); }
    void GoTo(const char* time) { Game.Clock.Now = ParseDate(time); }
};

TEST_F(DailyRewardTest, OneIsFreeEachDay) {
    EXPECT_EQ(Rewards.DaysSinceLastDailyRewardClaimed(), 1);
    EXPECT_EQ(Rewards.TryClaimDailyReward(2), nullptr); // tomorrow's
    // Takes the game as a parameter, so that ExpectRepeatable can run the same claim on another
    // game.
    auto claim = [](TestGame& game) { game.Metagame().DailyRewardEngine->TryClaimDailyReward(1); };
    int32_t energy = Game.Player().Energy();
    auto reward = Rewards.TryClaimDailyReward(1);
    ASSERT_TRUE(reward);
    EXPECT_EQ(Game.Player().Energy(), energy + reward->Energy);
    EXPECT_EQ(Game.Requests.Last<C2S_DailyRewardClaim>().MonthId, "month1");
    ExpectRepeatable(Game, claim);
    EXPECT_EQ(Rewards.DaysSinceLastDailyRewardClaimed(), 0);
    // Day 1 is taken, and the refusal sends nothing: the count of requests stays at one.
    EXPECT_EQ(Rewards.TryClaimDailyReward(1), nullptr);
    EXPECT_EQ(Game.Requests.All.size(), 1u);
}

TEST_F(DailyRewardTest, MissedDaysCostGems) {
    GoTo("2026-01-04 12:00");
    Game.Player().MutableState().FreeGems = 1000;
    Game.Config().shop.At(ShopDataId("DailyReward")).GemCost = 70;
    for (int32_t day = 1; day <= 3; day++) {
        // Emptied for each day, so that Last below can find no request but the one this day's
        // answer has sent.
        Game.Requests.All.clear();
        if (day == 1) {
            EXPECT_TRUE(Rewards.TryClaimDailyReward(day));
            continue;
        }
        EXPECT_FALSE(Rewards.TryClaimDailyReward(day));
        Game.Settle();
        auto question = Game.Last<InfoEvent>();
        ASSERT_TRUE(question);
        EXPECT_EQ(question->NotificationId, NotificationDataId("DailyReward.ExtraConfirmation"));
        EXPECT_EQ(question->DescriptionVariables.at(0).ToString(), std::to_string(70 * (day - 1)));
        question->Calls.at(0)();
        Game.Settle();
        EXPECT_EQ(Game.Requests.Last<C2S_DailyRewardClaim>().GemsUsed, 70 * (day - 1)) << "as the question said";
    }
    EXPECT_THAT(Game.Requests.Last<C2S_DailyRewardClaim>().HeroDataIds, ElementsAre("hero5", "hero5")); // the month's element
    // Day 1 was free, day 2 cost 70 * 1 and day 3 cost 70 * 2, which makes the 210.
    EXPECT_EQ(Game.Player().Gems(), 1000 + 5000 - 210);
    EXPECT_EQ(Rewards.DailyRewardDaysPurchasedWithGems(), 2);
    EXPECT_TRUE(Rewards.IsDailyRewardClaimed(3));
    EXPECT_FALSE(Rewards.IsDailyRewardClaimed(4));
}

// The dialog was open over midnight: nothing is left to buy, so nothing is paid.
TEST_F(DailyRewardTest, ALateAnswerCostsNothing) {
    GoTo("2026-01-31 23:59:00");
    EXPECT_TRUE(Rewards.TryClaimDailyReward(30));
    EXPECT_FALSE(Rewards.TryClaimDailyReward(31));
    Game.Settle();
    auto question = Game.Last<InfoEvent>();
    // Read after the claim of day 30, whose reward may change the balance.
    int32_t gems = Game.Player().Gems();
    Game.Requests.All.clear();
    Game.Clock.Pass(60);
    question->Calls.at(0)();
    Game.Settle();
    EXPECT_EQ(Game.Player().Gems(), gems);
    EXPECT_EQ(Game.Requests.All.size(), 0u);
    EXPECT_FALSE(Game.Last<ShopBuyDailyRewardEvent>()->Success);
}

TEST_F(DailyRewardTest, MonthsBeginAtZero) {
    Game.Config().globals->UtcOffset = 8;
    GoTo("2026-01-31 12:00");
    EXPECT_TRUE(Rewards.TryClaimDailyReward(28));
    EXPECT_EQ(Game.Requests.Last<C2S_DailyRewardClaim>().HeroDataIds.size(), 1u);
    // With the offset of 8 hours a reward day runs from 08:00 to 08:00, so this is the last second
    // of day 31 and the countdown is already 0. One second later it starts again at 86,400 - 1.
    GoTo("2026-02-01 07:59:59");
    EXPECT_EQ(Rewards.CurrentDay(), 31);
    EXPECT_EQ(Rewards.SecondsUntilNextDay(), 0);
    EXPECT_FALSE(Rewards.DailyRewardMonthChanged());
    GoTo("2026-02-01 08:00");
    EXPECT_EQ(Rewards.CurrentDay(), 1);
    EXPECT_EQ(Rewards.SecondsUntilNextDay(), 86'399);
    EXPECT_TRUE(Rewards.DailyRewardMonthChanged());
    EXPECT_EQ(Rewards.DailyRewardDaysClaimed(), 0);
    EXPECT_EQ(Rewards.DaysSinceLastDailyRewardClaimed(), 0); // the last claim was on a later day of its month
    // Zero days since the last claim do not stop this one, since the month has changed. In the
    // first test the same zero went with a refusal.
    EXPECT_TRUE(Rewards.TryClaimDailyReward(1));
    EXPECT_EQ(Rewards.DailyRewardDaysClaimed(), 1);
    GoTo("2050-05-05");
    EXPECT_EQ(Rewards.GetCurrentDailyRewardMonthData()->Id, DailyRewardMonthDataId("month120")); // the last one stays
    Game.Config().dailyRewardMonths.Clear();
    EXPECT_FALSE(Rewards.TryClaimDailyReward(1));
}

}

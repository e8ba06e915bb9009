#include "engine/player/player.h"
#include "engine/rules/chests/daily_reward_engine.h"
#include "engine/rules/chests/voucher_engine.h"
#include "engine/rules/events/daily_quest_engine.h"
#include "protocol/messages.h"
#include "tests/support/played_battle.h"

#include <gmock/gmock.h>

using namespace Qor::Engine;
using namespace testing;

TEST_F(PlayedBattle, TodaysGiftIsTakenOnce) {
    Begin();
    auto& rules = *Game.Metagame().DailyRewardEngine;
    int32_t energy = Game.Player().Energy();
    Stage.Tap("DailyRewardNotification");
    Stage.Run(1);
    Stage.Tap("Rewards/ClaimButton");
    Stage.Run(1);
    EXPECT_EQ(rules.DailyRewardDaysClaimed(), 1);
    EXPECT_GT(Game.Player().Energy(), energy);
    EXPECT_FALSE(CanTap("Rewards/ClaimButton"));
}

TEST_F(PlayedBattle, AParcelIsOpenedAndThrownAway) {
    Begin();
    auto& vouchers = Game.Metagame().VoucherEngine->Vouchers();
    Stage.Tap("InboxButton");
    Stage.Run(1);
    Stage.Tap("MailList/ClaimButton");
    Stage.Run(2);
    EXPECT_EQ(vouchers.front()->State, Qor::Pb::Game::Voucher::Status::Claimed);
    Stage.PressBack();
    Stage.Run(0.5);
    EXPECT_FALSE(Hub->ScreenHandler->IsWindowOpen(ScreenType::Inbox));
}

TEST_F(PlayedBattle, ADoneQuestPays) {
    Begin();
    auto& rules = *Game.Metagame().DailyQuestEngine;
    auto quest = rules.GetFirstActiveQuestOrBoost().first;
    ASSERT_EQ(rules.GetDailyQuestStage(quest), DailyQuestStage::Completed);
    Stage.Tap("DailyQuestInfo");
    Stage.Run(1);
    Stage.Tap("Daily/ClaimButton");
    Stage.Run(2);
    EXPECT_EQ(rules.GetDailyQuestStage(quest), DailyQuestStage::Claimed);
}

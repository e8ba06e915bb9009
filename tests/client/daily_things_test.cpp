/*
 * Covers what comes round by the day or the week: the calendar of gifts, letters, quests, feats
 * and the boost. A test begins with a saved game, walks to a page by touches and compares the page
 * with the engine's state. Where the day or the server matters, the clock is set or a server
 * message is handed in as bytes. Several tests act in the middle of something that is still under
 * way, so their short waits must not be lengthened carelessly.
 */
#include "client/screens/chests/daily_rewards.h"
#include "client/screens/events/daily_quests_client.h"
#include "client/shell/notification.h"
#include "client/shell/notification_handler.h"
#include "client/ui/widgets/progress_bar.h"
#include "engine/config/config.h"
#include "engine/config/hero_data.h"
#include "engine/config/quest_data.h"
#include "engine/config/tutorial_data.h"
#include "engine/messages/game_events.h"
#include "engine/player/player.h"
#include "engine/player/records.h"
#include "engine/rules/chests/daily_reward_engine.h"
#include "engine/rules/chests/voucher_engine.h"
#include "engine/rules/events/achievement_engine.h"
#include "engine/rules/events/daily_quest_engine.h"
#include "engine/rules/guild/friend_engine.h"
#include "platform/ui/text.h"
#include "protocol/messages.h"
#include "tests/support/played_battle.h"

#include <gmock/gmock.h>

using namespace Qor::Engine;
using namespace Qor::Pb::Messages;
using namespace testing;

// Taking the gift counts one day, pays energy and puts the button out of reach, so it can't be
// taken twice.
TEST_F(PlayedBattle, TodaysGiftIsTakenOnce) {
    Begin();
    auto& rules = *Game.Metagame().DailyRewardEngine;
    int32_t energy = Game.Player().Energy();
    Stage.Run(0.5);
    EXPECT_TRUE(Stage.At("DailyRewardNotification").Search("Marker")->Active());
    Stage.Tap("DailyRewardNotification");
    Stage.Run(1);
    Stage.Tap("Rewards/ClaimButton");
    Stage.Run(1);
    EXPECT_EQ(rules.DailyRewardDaysClaimed(), 1);
    EXPECT_GT(Game.Player().Energy(), energy);
    EXPECT_FALSE(CanTap("Rewards/ClaimButton"));
    ASSERT_TRUE(Stage.RunUntil([&] { return !Hub->ScreenHandler->IsWindowOpen(ScreenType::DailyRewards); }));
    // The menu below stays out of reach for a moment after the window has closed. At half a second
    // a touch must still miss it, at one second it must be reachable.
    Stage.Run(0.5);
    EXPECT_FALSE(Stage.IsWithinReach(Stage.At("InboxButton"))) << "a touch was meant for the window";
    Stage.Run(0.5);
    EXPECT_TRUE(Stage.IsWithinReach(Stage.At("InboxButton")));
}

// The calendar stays open past midnight and has to offer the next day by itself.
TEST_F(PlayedBattle, WhoeverWaitsForMidnightFindsTheNextGift) {
    Begin();
    auto& rules = *Game.Metagame().DailyRewardEngine;
    Meta().DailyRewards->OpenDailyRewards(true, false);
    Stage.Run(1);
    Stage.Tap("Rewards/ClaimButton");
    // Goes one second beyond the end of the day. With an hour left that is 3601 seconds, or
    // 3,601,000 milliseconds.
    World.Clock.Now += (rules.SecondsUntilNextDay() + 1) * int64_t(1000);
    Stage.Run(2);
    Stage.Tap("Rewards/ClaimButton");
    Stage.Run(0.5);
    EXPECT_EQ(rules.DailyRewardDaysClaimed(), 2);
}

TEST_F(PlayedBattle, AParcelIsOpenedAndThrownAway) {
    Begin();
    auto& vouchers = Game.Metagame().VoucherEngine->Vouchers();
    Stage.Tap("InboxButton");
    Stage.Run(1);
    Stage.Tap("MailList/ClaimButton");
    Stage.Run(2);
    EXPECT_EQ(vouchers.front()->State, Qor::Pb::Game::Voucher::Status::Claimed);
    // One press must be enough to leave the inbox after a parcel has been opened.
    Stage.PressBack();
    Stage.Run(0.5);
    EXPECT_FALSE(Hub->ScreenHandler->IsWindowOpen(ScreenType::Inbox));
}

// When a letter is thrown away the next may take its place under the finger. The second touch of a
// double tap must not throw that one away too.
TEST_F(PlayedBattle, ADoubleTapThrowsAwayOneLetter) {
    Begin();
    Stage.Run(1);                                                           // the server's own have come
    S2C_Vouchers letters;
    for (auto* id : {"first", "second"}) letters.Vouchers.push_back(std::make_shared<Qor::Pb::Game::Voucher>(Qor::Pb::Game::Voucher{.Id = id, .Message = id}));
    // The letters go in as bytes through the dispatcher, the way a server's message does.
    Messages.OnMessage(letters.MessageId, Qor::Pb::Write(letters));
    Stage.Run(0.5);
    Stage.Tap("InboxButton");
    Stage.Run(1);
    Stage.TapTwice(*Stage.At("MailList/Content").Child(0).Search("DismissButton"));
    auto isDismissed = [](auto& letter) { return letter->State == Qor::Pb::Game::Voucher::Status::Dismissed; };
    EXPECT_EQ(std::ranges::count_if(Game.Metagame().VoucherEngine->Vouchers(), isDismissed), 1);
}

TEST_F(PlayedBattle, NewsLookNewUntilTheNextVisit) {
    Begin();
    Stage.Run(61);                                                          // they are chosen once a minute
    // One visit to the inbox, from opening to leaving, since a visit is what makes news old. The
    // first count is 3 and the second 0.
    auto countNew = [&] {
        Stage.Tap("InboxButton");
        Stage.Run(1);
        Stage.Tap("MailList/ClaimButton");                                  // builds the list anew
        Stage.Run(2);
        // A letter counts when its title is marked as new and it has no button for claiming, which
        // leaves out parcels. The list is searched by buttons, so those without such a title are
        // passed over.
        int count = 0;
        for (auto& letter : Stage.World.Root.Search("MailList")->AllInChildren<Qor::Platform::Button>())
            if (auto title = letter->Owner().Search("TitleNew"); title && title->Active() && !letter->Owner().Search("ClaimButton")->Active()) count++;
        Stage.PressBack();
        Stage.Run(1);
        return count;
    };
    EXPECT_EQ(countNew(), 3);
    EXPECT_EQ(countNew(), 0);
}

TEST_F(PlayedBattle, TheGreatFeatOfAWeekIsCollected) {
    Begin();
    auto& rules = *Game.Metagame().AchievementEngine;
    // Far more progress than needed, so the feat is complete whatever its goal this week.
    rules.ProcessProgression(rules.CurrentHighlight(AchievementType::Weekly), 1'000'000, TrackingSource::system, "test", {});
    // Noted after the progress and before the touch, so the gain is that of collecting. It is
    // compared without a wait, because the honor must be there at once.
    int32_t honor = Game.Player().Honor();
    Stage.Tap("DailyQuestInfo");
    Stage.Run(1);
    Stage.Tap("DailyQuests/TabManager/Achievements");
    Stage.Run(2);
    Stage.Tap("HighlightedAchievement/CollectButton");
    EXPECT_GT(Game.Player().Honor(), honor);
}

TEST_F(PlayedBattle, QuestsKeepTheirOrderHoweverOftenTheyAreShownAnew) {
    Begin();
    Stage.Tap("DailyQuestInfo");
    Stage.Run(1);
    // Reads the descriptions from top to bottom, as the list has them now.
    auto tasks = [&] {
        std::vector<std::string> found;
        for (auto& row : Stage.World.Root.Search("Daily/List")->AllInChildren<Qor::Platform::Text>())
            if (row->Owner().Name == "Description") found.push_back(row->GetText());
        return found;
    };
    auto before = tasks();
    // With more than three rows, none of the pauses of 2, 1 and 3 frames is long enough to fill
    // the list. Each new Refresh so meets one that is half done, and rows must neither double nor
    // change places.
    ASSERT_GT(before.size(), 3u);
    for (int frames : {2, 1, 3}) {                                          // a row comes in each frame
        Meta().DailyQuestsClient->Refresh();
        for (int i = 0; i < frames; i++) Stage.Frame();
    }
    Stage.Run(1);
    EXPECT_EQ(tasks(), before);
}

// The prizes of the chosen quest are shown below the list, so its own row must not name them
// again.
TEST_F(PlayedBattle, PrizesBelowTheQuestsAreThoseOfTheChosenOne) {
    Begin();
    Stage.Tap("DailyQuestInfo");
    Stage.Run(1);
    auto rows = Stage.At("Daily/List/Content").AllInChildren<Qor::Client::ProgressBar>();
    ASSERT_GT(rows.size(), 2u);
    size_t chosen = 2;
    // A row is found by its progress bar; the button to touch is further up among its parents.
    rows[chosen]->Owner().InParents<Qor::Platform::Button>()->Click();
    Stage.Frame();
    // Fetched anew, because a click may have built the rows again.
    rows = Stage.At("Daily/List/Content").AllInChildren<Qor::Client::ProgressBar>();
    for (size_t i = 0; i < 3; i++)                                          // the others name their own
        EXPECT_EQ(rows[i]->Owner().InParents<Qor::Platform::Button>()->Owner().Search("Reward")->Active(), i != chosen) << i;
}

// Gives each reward eight kinds of things, the widest row that is tested, and looks for its right
// edge.
TEST_F(PlayedBattle, APrizeOfManyThingsIsSeenWhole) {
    Begin();
    for (auto& [id, reward] : Game.Configs().rewards)
        reward.Gold = reward.Gems = reward.Energy = reward.Honor = reward.RareSummons = reward.LootTickets = reward.PvPPoints = reward.GuildPoints = 1000;
    Stage.Tap("DailyQuestInfo");
    Stage.Run(1);
    for (auto* place : {"MainReward/Items", "Daily/Content/Rewards"}) {
        auto& things = Stage.At(place);
        ASSERT_EQ(things.ChildCount(), 8u);
        // The right corner is brought into world coordinates, so the scale and place of the
        // parents count as well.
        for (auto& thing : things.Children()) EXPECT_LT(thing->ToWorld(thing->Rect().Max()).X, Display.X) << place;
    }
}

TEST_F(PlayedBattle, ADoneQuestPays) {
    Begin();
    auto& rules = *Game.Metagame().DailyQuestEngine;
    // The saved game must begin with a finished quest, which the ASSERT below makes sure of.
    auto quest = rules.GetFirstActiveQuestOrBoost().first;
    ASSERT_EQ(rules.GetDailyQuestStage(quest), DailyQuestStage::Completed);
    Stage.Tap("DailyQuestInfo");
    Stage.Run(1);
    auto& task = Game.Configs().dailyQuests.At(quest);
    EXPECT_THAT(Stage.TextOf("TopInfo/Speech"), AllOf(HasSubstr(task.Name()), Not(HasSubstr(rules.GetDailyQuestDescription(task))))) << "it is done";
    // Exactly one of the two places may show the reward; both or neither would make the values
    // equal.
    EXPECT_NE(Stage.At("DailyQuestListItem/Reward").Active(), Stage.At("Daily/Content/Rewards").Active()) << "its reward is named once";
    Stage.Tap("DailyQuestListItem/ClaimButton");
    Stage.Run(2);
    EXPECT_EQ(rules.GetDailyQuestStage(quest), DailyQuestStage::Claimed);
    // Read after the quest has paid, so that the rise below comes from the boost alone.
    int32_t energy = Game.Player().Energy();
    Stage.Tap("Daily/ClaimButton");                                         // the page's own, for what is next: a boost
    Stage.Run(2);
    EXPECT_GT(Game.Player().Energy(), energy);
}

TEST_F(PlayedBattle, StepsAreToldAlsoAfterTheClockWasSetBack) {
    Begin();
    // The clock is put back to the same moment again and again. Messages must come and go all the
    // same, so their time on the screen can't be measured by this clock.
    Stage.World.Poll.Add([this, now = World.Clock.Now] { World.Clock.Now = now; });     // it stands still until the device's has caught up
    auto isTold = [&] { return bool(Hub->NotificationHandler->TryGetNotification(NotificationDataId("DailyQuest.Progress"))); };
    auto& quests = Game.Metagame().DailyQuestEngine->GetCurrentDailyQuestBatch().QuestIds;
    // The second step is sent when the first message has gone, so it can't be mistaken for the
    // first.
    for (size_t i : {0, 1}) {
        DailyQuestProgressedEvent step;
        step.DailyQuestId = quests.at(i);
        Hub->Handle(step);
        ASSERT_TRUE(Stage.RunUntil(isTold, 10)) << i;
        ASSERT_TRUE(Stage.RunUntil([&] { return !isTold(); }, 10));
    }
}

struct ApprenticesDay : PlayedBattle {
    ApprenticesDay() : PlayedBattle("apprentice") {}
};

// Inviting a friend also completes a feat. The two messages share one place, so the second must
// wait until the first has left.
TEST_F(ApprenticesDay, AStepIsToldAfterWhatBroughtIt) {
    Begin();
    Game.Metagame().FriendEngine->InviteFriend(FriendId("petra"));
    auto isTold = [&](const char* id) { return bool(Hub->NotificationHandler->TryGetNotification(NotificationDataId(id))); };
    ASSERT_TRUE(Stage.RunUntil([&] { return isTold("Friends.Invite.Success"); }));
    ASSERT_TRUE(Stage.RunUntil([&] { return isTold("Achievement.Completed"); }));
    EXPECT_FALSE(isTold("Friends.Invite.Success")) << "Both lie in the same place.";
}

TEST_F(PlayedBattle, ANewDayBringsOpenQuestsAnew) {
    Begin();
    Stage.Tap("DailyQuestInfo");
    Stage.Run(1);
    ASSERT_TRUE(CanTap("Daily/ClaimButton"));
    // Says that quests were renewed and the boost was claimed just now, and names no finished
    // quest. The open page must give up its button without being opened again.
    S2C_DailyQuestsInit quests{.DailyQuestsLastRefreshed = CreateTimestamp(Game.Clock.Time()), .DailyBoostLastClaimed = CreateTimestamp(Game.Clock.Time())};
    Messages.OnMessage(quests.MessageId, Qor::Pb::Write(quests));
    Stage.Run(1);
    EXPECT_FALSE(CanTap("Daily/ClaimButton")) << "that was yesterday";
}

struct ChampionsDay : PlayedBattle {
    ChampionsDay() : PlayedBattle("champion") {}
};

// The boost becomes ready while the page of feats is open. That page must keep its own content,
// and its button must still claim a feat.
TEST_F(ChampionsDay, ABoostThatIsReadyLeavesTheOtherPageAlone) {
    Begin();
    S2C_DailyQuestsInit quests{.DailyQuestBatchIndex = 1, .DailyQuestsLastRefreshed = CreateTimestamp(Game.Clock.Time())};
    // Five seconds short of four hours, or 14,395,000 milliseconds. One second goes by on the page
    // of quests and six on that of feats, so the four hours are full while the feats are shown.
    constexpr int64_t almostFourHours = (4 * 3600 - 5) * 1000;
    quests.DailyBoostLastClaimed = CreateTimestamp(Game.Clock.Time() - almostFourHours);
    Messages.OnMessage(quests.MessageId, Qor::Pb::Write(quests));
    Stage.Tap("DailyQuestInfo");
    Stage.Run(1);
    Stage.Tap("DailyQuests/TabManager/Persistent");
    Stage.Run(6);
    auto& feats = *Game.Metagame().AchievementEngine;
    // A copy, to be compared with the list after the claim.
    auto claimable = feats.GetClaimablePersistentAchievements();
    ASSERT_FALSE(claimable.empty());
    Stage.Tap("PersistentPage/ClaimButton");
    EXPECT_NE(feats.GetClaimablePersistentAchievements(), claimable);
}

// A feat leads to the map, and the way back must end where it began: in the window of feats, with
// the list of dungeons still open.
TEST_F(ChampionsDay, AFeatLeadsToItsDungeonsAndBack) {
    Begin();
    Stage.Tap("DailyQuestInfo");
    Stage.Run(1);
    Stage.Tap("DailyQuests/TabManager/Achievements");
    Stage.Run(1);
    Stage.Tap("Achievements/TabManager/Persistent");
    Stage.Run(1);
    Stage.Tap("Feats/TravelButton");
    Stage.Run(1);
    Stage.Tap(Stage.At("Achievements/DungeonList/Content").Child(0));
    ASSERT_TRUE(Stage.RunUntil([&] { return Hub->ScreenHandler->CurrentScreen() == ScreenType::Map; }));
    Stage.Run(2);
    for (int layer = 0; layer < 2; layer++) {                               // the area, then the map
        Stage.PressBack();
        Stage.Run(2);
    }
    EXPECT_EQ(Hub->ScreenHandler->CurrentWindowScreen(), ScreenType::Achievements);
    EXPECT_TRUE(Stage.At("Achievements/DungeonPanel").Active());
}

TEST_F(ChampionsDay, AClaimedGiftClosesOnlyTheCalendarInWhichItWasClaimed) {
    Begin();
    Stage.Run(1);
    Stage.Tap("DailyRewardNotification");
    Stage.Run(1);
    Stage.Tap("Rewards/ClaimButton");
    EXPECT_FALSE(CanTap("DailyRewards/CloseButton")) << "It closes by itself, and another button lies below.";
    // Closes the calendar by hand before it closes by itself, and opens it again at once. The
    // closing that was due for the first must not hit the second, which is still open two seconds
    // later.
    Stage.PressBack();
    Stage.Run(0.2);
    Meta().DailyRewards->OpenDailyRewards(false, false);
    Stage.Run(2);
    EXPECT_TRUE(Hub->ScreenHandler->IsWindowOpen(ScreenType::DailyRewards));
}

// Another window is opened over the calendar while its closing is still due. The calendar must go
// from below, so that nothing remains once the hero's page is closed.
TEST_F(ChampionsDay, AClaimedGiftClosesTheCalendarAlsoBelowAHeroesPage) {
    Begin();
    Stage.Run(1);
    Stage.Tap("DailyRewardNotification");
    Stage.Run(1);
    Stage.Tap("Rewards/ClaimButton");
    Stage.Run(0.5);
    // Kept as a copy, so that the iterator found in it stays valid through the touches.
    auto days = Stage.At("DailyRewards/Rewards").Children();
    auto withHero = std::ranges::find_if(days, [](auto& day) { return day->Search("HeroCard")->Active(); });
    ASSERT_NE(withHero, days.end());
    Stage.Tap(*(*withHero)->Search("Reward"));
    Stage.Run(1);
    ASSERT_EQ(Hub->ScreenHandler->CurrentWindowScreen(), ScreenType::HeroInfo);
    // The closing below must not block the page that lies above.
    EXPECT_TRUE(Stage.IsWithinReach(Stage.At("HeroInfo/CloseButton")));
    Stage.Tap("HeroInfo/CloseButton");
    Stage.Run(1);
    EXPECT_EQ(Hub->ScreenHandler->CurrentWindowScreen(), ScreenType::None);
}

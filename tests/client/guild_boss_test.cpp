/*
 * Plays the guild's titan from the player's side: its page on the map, the fight, the milestone
 * prizes and the change from one season to the next. Both fixtures start with the same player. One
 * stops at the titan's open page, the other right after the game has begun, where seasons can be
 * ended and battles played out. The tests tap on Stage or change player, config and server news
 * directly, let game time pass with Stage.Run, and then compare the player's state with what the
 * screens show. That time is needed, as pages and rules react while the stage runs.
 */
#include "engine/config/config.h"
#include "engine/config/event_data.h"
#include "engine/config/monster_data.h"
#include "engine/player/player.h"
#include "engine/rules/guild/guild_boss_engine.h"
#include "client/screens/guild/milestone_list.h"
#include "client/screens/map/dungeon_client.h"
#include "client/screens/guild/guild_boss_milestones.h"
#include "platform/ui/text.h"
#include "tests/support/played_battle.h"

#include <gmock/gmock.h>

using namespace Qor::Client;
using namespace Qor::Engine;
using namespace testing;

TEST(Milestones, StandInTheMiddleOfEqualParts) {
    // Each milestone stands in the middle of its own equal part, so 5, 10 and 20 stand at 1/6, 3/6
    // and 5/6. The way between them is linear: 3 kills are 3/5 of the first 1/6, which is 0.1, and
    // 7 kills are 1/6 + 2/5 * 1/3 = 0.3. Beyond the last milestone the bar stays at 5/6. A single
    // milestone or none leaves no stretch to measure, and 0.5 is expected.
    struct { int32_t Kills; std::vector<int32_t> Levels; float Place; } cases[] = {
        {0, {5, 10, 20}, 0}, {3, {5, 10, 20}, 0.1f}, {5, {5, 10, 20}, 1 / 6.f}, {7, {5, 10, 20}, 0.3f}, {25, {5, 10, 20}, 5 / 6.f},
        {3, {10}, 0.5f}, {3, {}, 0.5f}};
    for (auto& [kills, levels, place] : cases) EXPECT_NEAR(MilestoneProgress(kills, levels), place, 1e-5f) << kills;
}

struct TitanScreen : PlayedBattle {
    TitanScreen() : PlayedBattle("champion") {}
    void SetUp() override {
        Begin();
        Stage.Tap("StoryButton");
        Stage.Run(2);
        Stage.Tap("GuildBoss");
        Stage.Run(1);
        if (CanTap("Tutorials/OKButton")) Stage.Tap("Tutorials/OKButton");
        Stage.Run(0.5);
        // A fatal failure in SetUp keeps googletest from running the test's body, so no test taps
        // about on a wrong page.
        ASSERT_TRUE(Hub->ScreenHandler->IsWindowOpen(ScreenType::GuildBossMenu));
    }
};

TEST_F(TitanScreen, APrizeIsCollectedOnce) {
    auto event = Game.Metagame().GuildBossEngine->GetActiveGuildBossEvent();
    Stage.Tap("GuildBossMenu/MilestoneRewards");
    Stage.Run(1.5);
    int32_t gems = Game.Player().Gems();
    Stage.Tap("MilestoneList/CollectButton");                               // of the third victory; the first one's is below
    Stage.Run(1);
    EXPECT_EQ(Game.Player().Gems(), gems + 3);
    // Tiers count from 0, so this is the second milestone.
    EXPECT_TRUE(Game.Player().IsGuildBossMilestoneRewardClaimed(event, 1));
    Stage.PressBack();
    Stage.Run(1);
    EXPECT_EQ(Hub->ScreenHandler->CurrentScreen(), ScreenType::Map);
}

TEST_F(TitanScreen, PrizesOfManyThingsStayInTheirRows) {
    // Eight kinds of prize at once, each with four digits, fill the rows. The config is changed
    // before either tab is tapped, so both lists are looked at with these amounts.
    for (auto& [id, prize] : Game.Configs().guildBossRewards)
        prize.Gold = prize.Gems = prize.Honor = prize.Energy = prize.RuneShards = prize.SoulShards = prize.HonorSummons = prize.RareSummons = 1000;
    for (auto [tab, name] : {std::pair("Tabs/MilestoneRewards", "GuildBossMilestoneRewardLayout"),
                             std::pair("Tabs/GuildRewards", "GuildBossGuildRewardLayout")}) {
        Stage.Tap(tab);
        Stage.Run(1);
        auto &row = Stage.At(name), &things = *row.Search("Items"), &last = things.Child(things.ChildCount() - 1);
        // The two rects are measured in different spaces, so the corner of the last thing goes
        // through world coordinates into those of the row before the edges are compared.
        EXPECT_GT(row.ToLocal(last.ToWorld(last.Rect().Min)).Y, row.Rect().Min.Y) << tab;
    }
}

TEST_F(TitanScreen, ItIsFoughtOnceAndTheWayGrows) {
    for (auto* titan : {"Titan1", "Titan2", "Titan3"}) Game.Configs().monsters.At(MonsterDataId(titan))->Health = 5000;        // else it wins now and then
    Stage.Tap("GuildBossMenu/MilestoneRewards");
    Stage.Run(1);
    Stage.Tap("GuildBossMenu/Summary");
    Stage.Run(0.5);
    Stage.Tap("FightButton");
    Stage.Run(2);
    Stage.Tap("QuestButton");
    bool hasBegun = false;
    // IsOver counts only after a battle has been seen, or the loop could end before the first
    // move. 600 rounds of half a second give the fight 300 seconds of game time at most.
    for (int taps = 0; taps < 600 && !(hasBegun && IsOver()); taps++) {
        hasBegun |= bool(Hub->BattleClient);
        if (CanTap("Notifications/YesButton")) Stage.Tap("Notifications/YesButton");
        else if (CanMove()) TapMove();
        Stage.Run(0.5);
    }
    Stage.Run(10);
    EXPECT_EQ(Hub->ScreenHandler->CurrentScreen(), ScreenType::DungeonReward) << State();
    Stage.Tap("MilestoneRewardsList/CollectButton");                        // first what has been won
    Stage.Run(1);
    Stage.PressBack();                                                      // the way on leads to the other prize, too
    Stage.Run(1);
    Stage.Tap("DungeonReward/HomeButton");                                  // the guilds' ranks
    Stage.Run(1);
    Stage.Tap("DungeonReward/HomeButton");
    EXPECT_TRUE(Stage.RunUntil([&] { return Hub->ScreenHandler->IsWindowOpen(ScreenType::GuildBossMenu); }));
    Stage.Run(1);
    Stage.Tap("GuildBossMenu/MilestoneRewards");
    Stage.Run(1);
    // Collect buttons may still be among the children, as long as they are not active.
    for (auto& prize : Stage.At("GuildBossMenu/MilestoneList").AllInChildren<Qor::Platform::Button>())
        EXPECT_FALSE(prize->Owner().Name == "CollectButton" && prize->Owner().Active()) << "collected already";
}

// Nobody may go on before all is collected, so whatever waits has to be seen.
TEST_F(TitanScreen, TheResultShowsThePrizeThatWaits) {
    auto event = Game.Metagame().GuildBossEngine->GetActiveGuildBossEvent();
    // This leaves tier 0 as the prize that waits.
    Game.Player().MarkGuildBossMilestoneRewardClaimed(event, 1);            // of the third victory
    auto& page = *Meta().GuildBossMilestones;
    page.Init(event);
    // No battle is played here, so the test prepares the result by hand: Init gives the page its
    // event, the other parts are switched off, and the filling of the bar is started as a
    // coroutine.
    Hub->ScreenHandler->GoToScreen(ScreenType::DungeonReward);
    Stage.Run(1);
    for (auto* other : {"Anywhere", "MainPage"}) Stage.At("DungeonReward").Search(other)->SetActive(false);
    Stage.At("Pages/MilestoneRewards").SetActive(true);
    page.Show();
    auto filling = Stage.World.Coroutines.Start("Fill", page.FillBar(event));
    Stage.Run(3);
    EXPECT_EQ(Stage.TextOf("DungeonReward/HomeButton/WayOn"), "Claim");
    Stage.Tap("MilestoneRewardsList/CollectButton");
    Stage.Run(0.5);
    EXPECT_TRUE(Game.Player().IsGuildBossMilestoneRewardClaimed(event, 0));
    // The handle is false once the coroutine has ended, so the filling must not linger after the
    // prize is collected.
    EXPECT_FALSE(filling);
}

TEST_F(TitanScreen, ItHidesWhileThePlayerLooks) {
    // Searches from the root at each call, so the text is read from whatever button stands there
    // at that moment.
    auto sign = [&] { return Stage.World.Root.Search("FightButton/Text")->Get<Qor::Platform::Text>()->GetText(); };
    auto before = sign();
    Game.Player().SetGuildBossIsHiding(true);
    Stage.Run(1.5);
    EXPECT_NE(sign(), before);
    Stage.Tap("FightButton");                                               // where it is looked for
    EXPECT_TRUE(Stage.RunUntil([&] { return Stage.At("EnergyGroup").Active(); }, 1.5)) << "which costs the usual energy";
    Stage.Tap("DungeonPanel/CloseButton");
    Stage.Run(0.5);
    Stage.Tap("GuildBossMenu/ScreenBackground");
    Stage.Run(1);
    EXPECT_FALSE(Hub->ScreenHandler->IsWindowOpen(ScreenType::GuildBossMenu));

    // The second visit begins with the map at another difficulty, and choosing from the list must
    // still lead to a dungeon that can be entered.
    Meta().DungeonClient->Difficulty = DungeonDifficulty::Nightmare;
    Stage.Tap("GuildBoss");
    Stage.Run(1);
    Stage.Tap("FightButton");
    Stage.Run(0.5);
    Stage.Tap("DungeonPanel/DungeonListItem");
    Stage.Run(1);
    EXPECT_TRUE(CanTap("Map/DungeonSelector/GoButton"));                    // chosen, and ready to be entered
}

TEST_F(TitanScreen, ClosesWhenHeHasGone) {
    // No tap follows: the page has to notice by itself, within a second and a half, that no event
    // is running.
    for (auto& [id, event] : Game.Configs().guildBossEvents) event.EndDate = "2026-01-01 00:00:00";
    Stage.Run(1.5);
    EXPECT_FALSE(Hub->ScreenHandler->IsWindowOpen(ScreenType::GuildBossMenu));
}

// Champion has beaten the titan four times, which has brought two prizes, and collected none.
struct TitanSeason : PlayedBattle {
    GuildBossEventDataId Old{"titan1"}, New{"titan202603"};
    explicit TitanSeason(const PlayerChange& change = {}) : PlayedBattle("champion", change) {}
    void SetUp() override { Begin(); }
    // One moment ends the old season and begins the new one, so there is neither a gap nor an
    // overlap between them. The config is changed under a running game, which has to find out by
    // itself.
    void EndSeason() {
        auto& events = Game.Configs().guildBossEvents;
        events.At(Old).EndDate = events.At(New).StartDate = "2026-01-01 00:00:00";
    }
    // The battle must have begun before this is called, since the loop stops as soon as IsOver
    // holds. Afterwards it waits up to 20 seconds for the button that leaves the result.
    void PlayOn() {                                                         // until the result can be left
        for (int moves = 0; moves < 600 && !IsOver(); moves++) {
            if (CanTap("Notifications/YesButton")) Stage.Tap("Notifications/YesButton");
            else if (CanMove()) TapMove();
            Stage.Run(0.5);
        }
        Stage.RunUntil([&] { return CanTap("DungeonReward/HomeButton"); }, 20);
    }
    bool OpensChest() const { return Hub->ScreenHandler->CurrentScreen() == ScreenType::ChestOpening; }
};

TEST_F(TitanSeason, PaysWhatWaitsAtItsEnd) {
    Game.Metagame().Random = RandomState(QorNoise("later"));            // when the guild's prize is asked for
    int32_t gems = Game.Player().Gems();
    EndSeason();
    Stage.Run(2);
    // The first tier brings 1 gem and the second 3, both paid without a tap on any collect button.
    EXPECT_EQ(Game.Player().Gems(), gems + 1 + 3);
    EXPECT_EQ(Game.Player().GuildBossKillCount(), 0);
    EXPECT_EQ(Game.Player().ActiveGuildBossEventId(), New);
    // The fixture's member Stage hides the class of that name, hence the leading colons.
    EXPECT_THAT(Stage.Texts(), Contains(Field(&::Stage::ReadText::Text, "The titan sleeps")));
    EXPECT_THAT(Stage.Texts(), Contains(Field(&::Stage::ReadText::Text, "800")));      // gold
    Stage.Tap("Notifications/OkButton");
    Stage.Run(1);
    EXPECT_FALSE(CanTap("Notifications/OkButton"));
}

struct LastTitanSeason : TitanSeason {                                      // which was over when the player came back
    // The change is made to the player's state before the game begins, so the season is already a
    // different one at login.
    LastTitanSeason() : TitanSeason([](auto& player) { player.ActiveGuildBossEventId = "titan202603"; }) {}
};

TEST_F(LastTitanSeason, PaysAtTheNextLogin) {
    Stage.Run(2);
    EXPECT_TRUE(Game.Player().IsGuildBossMilestoneRewardClaimed(New, 1));
    // Asked again and again by RunUntil, this also clears the way: a notification without the
    // looked-for words is closed, but only when EmptyChest has returned false.
    auto isTold = [&] {                                                     // after the guild's prize
        if (std::ranges::count(Stage.Texts(), "The titan sleeps", &::Stage::ReadText::Text)) return true;
        if (!EmptyChest() && CanTap("Notifications/OkButton")) Stage.Tap("Notifications/OkButton");
        return false;
    };
    EXPECT_TRUE(Stage.RunUntil(isTold, 60));
}

TEST_F(TitanSeason, EndsWithoutDisturbingABattle) {
    Enter("dung1");
    EndSeason();
    auto progress = std::make_shared<Qor::Pb::Game::GuildBossEventProgress>(Qor::Pb::Game::GuildBossEventProgress{.EventId = "titan1"});
    Qor::Pb::Messages::S2C_GuildBossUnclaimedRewards rewards{.Unclaimed = {progress}};
    // The server's news comes in the middle of the battle. Neither it nor the season's end may
    // take the player's move away, so both have to wait until the result has been left.
    Messages.OnMessage(rewards.MessageId, Qor::Pb::Write(rewards));
    Stage.Run(2);
    EXPECT_TRUE(CanMove()) << State();
    PlayOn();
    EXPECT_EQ(Hub->ScreenHandler->CurrentScreen(), ScreenType::DungeonReward);
    Stage.Tap("DungeonReward/HomeButton");
    Stage.Run(2);
    Stage.PressBack();
    auto comes = [&] {
        for (auto* button : {"Notifications/OkButton", "Tutorials/OKButton"})           // his own ones, and advice
            if (CanTap(button)) Stage.Tap(button);
        return OpensChest();
    };
    EXPECT_TRUE(Stage.RunUntil(comes)) << "the guild's prize";
}

// He counts for the season in which he was met, and its prizes are not lost.
TEST_F(TitanSeason, LastsUntilTheTitanIsBeaten) {
    // Set before the battle is entered: five victories make this one the sixth, and little health
    // is left so that it is soon won.
    Game.Player().SetGuildBossKillCount(5);
    Game.Player().SetGuildBossHpLeft(3000);
    // The order matters: the titan has to be met before its season ends.
    Enter("titan");
    EndSeason();
    Qor::Pb::Messages::S2C_GuildPresenceNotification news{.MembersOnline = 2};
    Messages.OnMessage(news.MessageId, Qor::Pb::Write(news));               // after which the rules look at the clock
    Stage.Run(2);
    EXPECT_EQ(Game.Player().ActiveGuildBossEventId(), Old);
    PlayOn();
    EXPECT_EQ(World.Requests.Last<Qor::Pb::Messages::C2S_GuildBossKilled>().EventId, "titan1");
    EXPECT_EQ(Stage.TextOf("SlayText"), "Victories: 6");
    // Six victories reach all three tiers, and they are paid for the old season although the new
    // one has begun by then.
    for (int32_t tier : {0, 1, 2}) EXPECT_TRUE(Game.Player().IsGuildBossMilestoneRewardClaimed(Old, tier));
    EXPECT_EQ(Game.Player().ActiveGuildBossEventId(), New);
    // The sixth victory belongs to the old season, so the new one starts from nothing.
    EXPECT_EQ(Game.Player().GuildBossKillCount(), 0);
    Stage.Tap("DungeonReward/HomeButton");
    Stage.Run(1);
    Stage.Tap("DungeonReward/HomeButton");
    Stage.Run(3);
    EXPECT_NE(Hub->ScreenHandler->CurrentScreen(), ScreenType::DungeonReward);
    EXPECT_FALSE(Stage.At("Map/DungeonSelector").Active()) << "he came from no area";
}

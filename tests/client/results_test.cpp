/*
 * Brings up the result screen after finished runs and checks what it shows, when it lets the
 * player go on and where that leads. A made-up finish event goes either straight to
 * ShowDungeonRewards or through the game's events; then the stage runs until the buttons can be
 * tapped. Two tests follow the menu's music, which is silent while the victory's own is heard and
 * has to come back afterwards.
 */
#include "client/screens/map/dungeon_reward.h"
#include "engine/battle/dungeon_rewards.h"
#include "engine/config/config.h"
#include "engine/config/dungeon_data.h"
#include "engine/config/event_data.h"
#include "engine/messages/game_events.h"
#include "engine/player/hero.h"
#include "engine/player/hero_collection.h"
#include "engine/player/player.h"
#include "engine/rules/guild/guild_boss_engine.h"
#include "engine/rules/heroes/fusion_engine.h"
#include "engine/rules/heroes/hero_engine.h"
#include "engine/rules/heroes/party_engine.h"
#include "engine/rules/map/maze_engine.h"
#include "tests/support/played_battle.h"

#include <gmock/gmock.h>

using namespace Qor::Client;
using namespace Qor::Engine;
using namespace testing;

struct Results : PlayedBattle {
    Results() : PlayedBattle("champion") {}
    // The whole text must match, so an amount of 1234 has to stand alone and without a separator.
    bool Shows(const std::string& text) const {
        return std::ranges::any_of(Stage.Texts(), [&](auto& shown) { return shown.Text == text; });
    }
    // The rewards start out with just the dungeon's name; a test adds heroes, currency or the boss
    // event before it shows the run.
    template<class Kind>
    static std::shared_ptr<Kind> Won(const std::string& dungeon) {
        auto run = std::make_shared<Kind>();
        run->DungeonId = DungeonId(dungeon);
        run->Won = true;
        run->DungeonRewards = std::make_shared<DungeonRewards>(dungeon);
        return run;
    }
};

TEST_F(Results, OneTakesThePlaceOfTheOther) {
    Begin();
    auto first = Won<NormalDungeonFinishedEvent>("dung3"), second = Won<NormalDungeonFinishedEvent>("dung2");
    // No question is posted in this test, so the first result keeps waiting and its button stays
    // shut. The second one has to replace it together with its wait, or the button would not open
    // either.
    first->WaitForFriendInvite = true;
    second->DungeonRewards->SetHeroes({HeroId()});                          // one who could not join
    Meta().DungeonReward->ShowDungeonRewards(first);
    Stage.Run(3);
    EXPECT_FALSE(CanTap("DungeonReward/HomeButton")) << "the question comes first";
    Meta().DungeonReward->ShowDungeonRewards(second);
    Stage.Run(0.6);
    EXPECT_FALSE(CanTap("DungeonReward/HomeButton")) << "then what was won";
    Stage.Run(2.4);
    EXPECT_TRUE(Shows("dung2"));
    Stage.Tap("DungeonReward/HomeButton");
    EXPECT_TRUE(Stage.RunUntil([&] { return Hub->ScreenHandler->CurrentScreen() != ScreenType::DungeonReward; }));
    EXPECT_THAT(Stage.Log.Take(), IsEmpty());
}

TEST_F(Results, WaitForNoAnswerWhereTheServerHasNoQuestion) {
    Begin();
    // The text goes before the question is posted, so no dialog comes up whose answer could end
    // the wait. The result has to go on by itself within 20 seconds.
    Game.Configs().notifications.Erase(NotificationDataId("friends.full"));
    auto question = std::make_shared<InfoEvent>();
    question->NotificationId = NotificationDataId("Friends.Full");
    auto run = Won<NormalDungeonFinishedEvent>("dung3");
    run->WaitForFriendInvite = true;
    Game.Events().Post(question);
    Game.Events().Post(run);
    EXPECT_TRUE(Stage.RunUntil([&] { return CanTap("DungeonReward/HomeButton"); }, 20));
}

TEST_F(Results, ATitanLeavesWhatHeroesNeed) {
    Begin();
    auto& dungeons = Game.Configs().dungeons;
    auto titan = std::ranges::find_if(dungeons, [](auto& dungeon) { return dungeon.second.IsGuildBossDungeon; });
    auto run = Won<GuildBossDungeonFinishedEvent>(titan->first.StringValue());
    run->GuildBossEventId = Game.Metagame().GuildBossEngine->GetActiveGuildBossEvent();
    run->DungeonRewards->EvolveCurrency = 1234;
    Meta().DungeonReward->ShowDungeonRewards(run);
    Stage.Run(2);
    EXPECT_TRUE(Shows("1234"));
}

// Its chest opens over the result.
TEST_F(Results, ATitansPrizeMayHoldAChest) {
    Begin();
    // The chest is put into the configuration before the result is shown, which makes the collect
    // button lead to another screen and back.
    Game.Configs().guildBossRewards.At(GuildBossRewardDataId("Personal3")).ChestId = ChestDataId("BattleEpic");
    auto run = Won<GuildBossDungeonFinishedEvent>("titan");
    run->GuildBossEventId = Game.Metagame().GuildBossEngine->GetActiveGuildBossEvent();
    Meta().DungeonReward->ShowDungeonRewards(run);
    Stage.Run(3);
    Stage.Tap("MilestoneRewardsList/CollectButton");                        // of the third victory; the first one's is below
    auto is = [this](ScreenType screen) { return Hub->ScreenHandler->CurrentScreen() == screen && !Hub->ScreenHandler->ScreenChangeInProgress(); };
    ASSERT_TRUE(Stage.RunUntil([&] { return is(ScreenType::ChestOpening); }));
    // The condition does work, too: each check calls EmptyChest, and the screen is looked at only
    // when that returns false.
    ASSERT_TRUE(Stage.RunUntil([&] { return !EmptyChest() && is(ScreenType::DungeonReward); }, 60));
    Stage.Run(1);
    Stage.Tap("MilestoneRewardsList/CollectButton");
    ASSERT_TRUE(Stage.RunUntil([&] { return CanTap("DungeonReward/HomeButton"); }));
    // The second of the two taps must not carry the player past the ranks.
    Stage.TapTwice("DungeonReward/HomeButton");
    Stage.Run(1);
    EXPECT_TRUE(Stage.At("DungeonReward/GuildLeaderboard").Active()) << "the ranks are not skipped";
}

TEST_F(Results, TheMazeShowsAllOfTheParty) {
    Begin();
    auto run = Won<MazeDungeonFinishedEvent>(Game.Metagame().MazeEngine->CurrentMazeDungeonId().StringValue());
    run->PartyHeroes = Game.Metagame().PartyEngine->GetCurrentParty(PartyType::Normal).Heroes();
    // Fills the party up with copies of its first hero until there are five, so that the fifth
    // card can be checked for reach.
    run->PartyHeroes.resize(5, run->PartyHeroes.front());
    Meta().DungeonReward->ShowDungeonRewards(run);
    Stage.Run(3);
    auto& heroes = Stage.At("MazePartyInfo/Heroes");
    ASSERT_EQ(heroes.ChildCount(), 5u);
    EXPECT_TRUE(Stage.IsWithinReach(heroes.Child(4)));
}

TEST_F(Results, TheMenuHasItsMusicBackWhoeverTurnsBack) {
    Begin();
    auto& song = Stage.World.The<Qor::Platform::Audio>().Playlist("PlaylistController1");
    for (auto& [way, screen] : {std::pair("BackButton", ScreenType::Map), std::pair("PartyEditButton", ScreenType::MainMenuNavigation)}) {
        SCOPED_TRACE(way);
        // Another song is set first, so that Title below proves a change and is not left over from
        // the round before.
        song.Change("MidBoss");
        Game.Events().Post(Won<NormalDungeonFinishedEvent>("dung3"));
        ASSERT_TRUE(Stage.RunUntil([&] { return CanTap("DungeonReward/NextDungeonButton"); }, 20));
        EXPECT_EQ(song.Volume(), 0) << "the victory's is heard";
        Stage.Tap("DungeonReward/NextDungeonButton");
        Stage.Run(1);
        Stage.Tap(Qor::Format("Reinforcements/{0}", way));
        Stage.Run(1);
        EXPECT_EQ(song.Current(), "Title") << "also for whoever enters a shop at once";
        Stage.Run(4);
        EXPECT_EQ(Hub->ScreenHandler->CurrentScreen(), screen);
        EXPECT_EQ(song.Volume(), 1);
    }
}

TEST_F(Results, ARunFromThePortalsLeadsBackToThem) {
    Begin();
    auto run = Won<NormalDungeonFinishedEvent>("dung3");
    run->Simulation = true;
    // With Events as the exit, the home button ends on the map with the events window open above
    // it.
    run->ExitScreen = ScreenType::Events;
    auto& song = Stage.World.The<Qor::Platform::Audio>().Playlist("PlaylistController1");
    for (int32_t times = 0; times < 2; times++) {                           // the second one comes before the song is back
        Game.Events().Post(run);
        Stage.Run(4);
        // In the second round the song may still be on its way back from the first. That must not
        // raise the volume while the new victory is heard.
        EXPECT_EQ(song.Volume(), 0) << "the victory's is heard";
        ASSERT_TRUE(Stage.RunUntil([&] { return CanTap("DungeonReward/HomeButton"); }, 20));
        Stage.Tap("DungeonReward/HomeButton");
        Stage.Run(1);
        EXPECT_TRUE(Hub->ScreenHandler->IsWindowOpen(ScreenType::Events));
        EXPECT_EQ(Hub->ScreenHandler->CurrentScreen(), ScreenType::Map);
    }
    Stage.Run(4);
    EXPECT_EQ(song.Volume(), 1);
}

TEST_F(Results, AFavouriteIsNotForSale) {
    Begin();
    // The list is kept for the end of the test, where it must be unchanged: nobody was sold.
    auto heroes = Game.Player().HeroCollection().CollectedHeroes();
    auto isFit = [&](auto& id) { return Game.Metagame().FusionEngine->CanSellHero(id) && Game.Metagame().HeroEngine->GetHero(id).Level > 1; };
    auto run = Won<NormalDungeonFinishedEvent>("dung3");
    run->DungeonRewards->AddHero(*std::ranges::find_if(heroes, isFit), 0);
    Meta().DungeonReward->ShowDungeonRewards(run);
    ASSERT_TRUE(Stage.RunUntil([&] { return CanTap("DungeonReward/SellButton"); }, 20));
    // Opens the hero from his card, switches the heart and presses back until his window is shut,
    // as one press need not be enough. Two calls undo each other.
    auto touchHeart = [&] {
        Stage.Tap("MainPage/Heroes/RewardCard");
        Stage.Run(1);
        Stage.Tap("HeroInfo/Favorite");
        Stage.Run(1);
        while (Hub->ScreenHandler->IsWindowOpen(ScreenType::HeroInfo)) {
            Stage.PressBack();
            Stage.Run(1);
        }
    };
    touchHeart();
    EXPECT_FALSE(CanTap("DungeonReward/SellButton"));
    touchHeart();
    EXPECT_TRUE(CanTap("DungeonReward/SellButton")) << "he is one no longer";
    Stage.TapTwice("DungeonReward/SellButton", 1);                          // what sells lies elsewhere
    Stage.Run(0.5);
    EXPECT_FALSE(Hub->NotificationHandler->IsAsking());
    EXPECT_EQ(Game.Player().HeroCollection().CollectedHeroes(), heroes);
}

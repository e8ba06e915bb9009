/*
 * Plays the maze screen by taps on a running game and reads the outcome from open windows, sent
 * messages, the log and the player's points. SetUp walks from the main screen into the maze, so a
 * test starts with that window open. Stage.Run follows a tap before its outcome is read, since
 * windows need time to come and go.
 */
#include "engine/config/product_data.h"
#include "engine/player/player.h"
#include "engine/rules/map/maze_shop_engine.h"
#include "protocol/messages.h"
#include "tests/support/played_battle.h"

#include <gmock/gmock.h>

using namespace Qor::Engine;
using namespace testing;

struct MazeScreen : PlayedBattle {
    void SetUp() override {
        Begin();
        Stage.Tap("StoryButton");
        Stage.Run(2);
        Stage.Tap("DarkMaze");
        Stage.Run(1);
        // The tutorial need not come up, so its button is tapped away if it can be, and otherwise
        // the walk goes on without it.
        if (CanTap("Tutorials/OKButton")) Stage.Tap("Tutorials/OKButton");
        Stage.Run(1);
        ASSERT_TRUE(Hub->ScreenHandler->IsWindowOpen(ScreenType::Maze));
    }
    void OpenTab(const std::string& name) {
        Stage.Tap("Maze/TabManager/" + name);
        Stage.Run(1);
    }
};

TEST_F(MazeScreen, OneDoorAfterTheOther) {
    Stage.Tap("Dungeons/Door");
    Stage.Run(1);
    EXPECT_EQ(Hub->ScreenHandler->CurrentScreen(), ScreenType::Reinforcements);
    Stage.PressBack();
    Stage.Run(2);
    EXPECT_TRUE(Hub->ScreenHandler->IsWindowOpen(ScreenType::Maze));
    Stage.PressBack();
    Stage.Run(1);
    EXPECT_FALSE(Hub->ScreenHandler->IsWindowOpen(ScreenType::Maze));
}

TEST_F(MazeScreen, AsksOnlyForWhatItShows) {
    OpenTab("Leaderboard");
    Stage.PressBack();
    Stage.Run(1);
    // The maze is entered again without a tap on the leaderboard's tab, and this second visit must
    // not add a request for it.
    Stage.Tap("DarkMaze");
    Stage.Run(1);
    EXPECT_EQ(Sent<Qor::Pb::Messages::C2S_MazeLeaderboard>(), "a");
}

TEST_F(MazeScreen, ClosesWithItsMazeThoughTheNextHasBegun) {
    World.Clock.Pass(70 * 24 * 3600);
    Stage.Run(2);
    EXPECT_FALSE(Hub->ScreenHandler->IsWindowOpen(ScreenType::Maze));
    EXPECT_TRUE(CanTap("Notifications/OkButton")) << "which says why";
}

TEST_F(MazeScreen, WhatNobodyKnowsIsNotSold) {
    // Changes the shop's own item in place, so it has to happen before the tab is opened and shows
    // it.
    const_cast<MazeShopData*>(Game.Metagame().MazeShopEngine->GetMazeShopItems().front())->HeroDataIds = {HeroDataId("nobody")};
    OpenTab("Shop");
    EXPECT_FALSE(Stage.At("ShopPage/Items").Child(0).ActiveSelf());
    EXPECT_THAT(Stage.Log.Take(), Each(HasSubstr("nobody")));
}

TEST_F(MazeScreen, GoodsAreBoughtOnce) {
    auto& rules = *Game.Metagame().MazeShopEngine;
    OpenTab("Shop");
    int32_t before = Game.Player().MazePoints(), price = rules.GetMazeShopItems().front()->Price;
    // Enough for two purchases, so that a double charge would show. With 0 points before and a
    // price of 50, the player holds 100, and must hold 50 after the one purchase.
    Game.Player().GiveMazePoints(2 * price, Econ());
    Stage.Tap("ShopPage/Items/MazeShopUILayout");                           // tells what it is
    Stage.Run(1);
    Stage.Tap("OkButton");
    Stage.Run(1);
    EXPECT_EQ(Game.Player().MazePoints(), before + 2 * price);
    Stage.Tap("ShopPage/Items/BuyButton");
    Stage.Run(1);
    Stage.Tap("OkButton");                                                  // what was bought
    Stage.Run(1);
    EXPECT_TRUE(Stage.At("ShopPage/Items/claimedOverlay").Active());
    EXPECT_TRUE(rules.IsMazeShopItemPurchased(0));
    EXPECT_EQ(Game.Player().MazePoints(), before + price);
}

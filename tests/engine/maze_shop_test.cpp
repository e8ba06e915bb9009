/*
 * Checks the shop that sells goods for maze points and renews them for free after a wait, or for
 * gems. The fixture cuts the config down to three goods, so that the drawn stock can be written as
 * a row of star counts. A test fills the shop with InitState, then refreshes or buys by place
 * number and compares what was paid, told and sent. A purchase is paid at once, but its callback
 * waits for the server's answer.
 */
#include "engine/rules/map/maze_shop_engine.h"

#include "engine/config/config.h"
#include "engine/config/globals.h"
#include "engine/config/product_data.h"
#include "engine/messages/actions.h"
#include "engine/player/hero_collection.h"
#include "tests/support/replay.h"

#include <gmock/gmock.h>

using namespace Qor;
using namespace Qor::Engine;
using namespace Qor::Pb::Messages;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

void Refresh(TestGame& game) { game.Metagame().MazeShopEngine->Refresh([] {}); }

// Three goods, drawn 50, 30 and 20 times of a hundred, into four places.
struct MazeShopTest : testing::Test {
    TestGame Game{"veteran", [](auto& state) { state.Id = "p7"; }};
    MazeShopEngine& Shop = *Game.Metagame().MazeShopEngine;
    MazeShopTest() {
        auto& items = Game.Config().mazeShopItems;
        // With these gone, the three chances set below add up to 100.
        for (auto* other : {"nyx", "pieces-universal3", "pieces-water4", "pieces-DarkNyx3"}) items.Erase(MazeShopDataId(other));
        items.At(MazeShopDataId("pieces3")).Chance = 50;
        items.At(MazeShopDataId("pieces4")).Chance = 30;
        items.At(MazeShopDataId("pieces5")).Chance = 20;
        Game.Config().globals->MazeShopItemCount = 4;
    }
    std::string Stock() const {
        std::string text;
        // One digit for each place; goods whose config entry is gone count 0 stars, as in "3000".
        for (auto* item : Shop.GetMazeShopItems()) text += Format("{0}", item->Stars);
        return text;
    }
};

TEST_F(MazeShopTest, GoodsAreNewAfterAWhileOrForGems) {
    EXPECT_THAT(Shop.GetMazeShopItems(), IsEmpty());
    Shop.InitState();
    EXPECT_EQ(Stock(), "3444");
    Shop.InitState();
    EXPECT_EQ(Game.Requests.All.size(), 1u);
    std::vector<int32_t> paid;
    auto refresh = [&] {
        // The price is read before the refresh, since the refresh itself can change it.
        int32_t gems = Game.Player().Gems(), price = Shop.GetRefreshPrice();
        Refresh(Game);
        paid.push_back(gems - Game.Player().Gems());
        EXPECT_EQ(paid.back(), price);
    };
    refresh();
    EXPECT_EQ(Stock(), "4443");
    EXPECT_EQ(Shop.GetMazeShopSecondsUntilFreeRefresh(), 28801);            // a second more than the wait
    for (int i = 0; i < 4; i++) refresh();
    Game.Clock.Pass(28800);
    refresh();
    refresh();
    // One is free, then the price goes 10, 20, 40 and stays there. After 28800 seconds one is free
    // again and the next starts over at 10.
    EXPECT_THAT(paid, ElementsAre(0, 10, 20, 40, 40, 0, 10));

    Game.Player().TryConsumeGems(Game.Player().Gems(), {});
    Game.Told();
    size_t sent = Game.Requests.All.size();
    Refresh(Game);
    EXPECT_THAT(Game.Told(), ElementsAre("Shop.PurchaseFailed"));                    // there is no store to get gems from
    EXPECT_EQ(Game.Requests.All.size(), sent);
}

TEST(MazeShop, IsRepeatable) {
    auto buy = [](TestGame& game) {
        // Set inside the lambda, so that another game handed to it by ExpectRepeatable gets the
        // same goods.
        game.Config().mazeShopItems.At(MazeShopDataId("pieces3")).HeroDataIds = {HeroDataId("hero5")};
        game.Metagame().MazeShopEngine->TryBuyItem(0, [](bool) {});
    };
    TestGame game;
    game.Metagame().MazeShopEngine->InitState();
    Refresh(game);
    Refresh(game);
    ExpectRepeatable(game, Refresh);
    buy(game);
    ExpectRepeatable(game, buy);
}

TEST_F(MazeShopTest, SellsEachPlaceOnce) {
    Shop.InitState();
    std::string answers;
    auto buy = [&](int32_t place) { return Shop.TryBuyItem(place, [&](bool success) { answers += success ? 'y' : 'n'; }); };
    Game.Told();
    int32_t points = Game.Player().MazePoints();
    EXPECT_TRUE(buy(1));
    EXPECT_EQ(Game.Player().MazePoints(), points - 400);
    EXPECT_EQ(Game.Told().at(0), "MazeShop.BoughtHeroPieces");
    EXPECT_EQ(answers, "");                                                 // until the server has answered
    Game.Do(MazeBuyItemResponse());
    // The second answer finds no purchase waiting and adds no second y.
    Game.Do(MazeBuyItemResponse());
    EXPECT_EQ(answers, "y");
    // Place 1 is sold, and -1 and 4 lie outside the places 0 to 3. These refusals call back at
    // once, without the server.
    for (int32_t place : {1, -1, 4}) EXPECT_FALSE(buy(place));
    EXPECT_EQ(answers, "ynnn");
    EXPECT_TRUE(buy(2));
    Game.Told();
    EXPECT_FALSE(buy(3));
    EXPECT_THAT(Game.Told(), ElementsAre("NotEnoughMazePoints"));
    EXPECT_EQ(Game.Requests.Of<C2S_MazeShopBuy>().size(), 2u);
}

// A place may be left over from goods that are no longer made.
TEST_F(MazeShopTest, HeroesNeedRoom) {
    auto& item = Game.Config().mazeShopItems.At(MazeShopDataId("pieces4"));
    item.HeroDataIds = {HeroDataId("hero5"), HeroDataId("hero2")};
    // Cheap enough that maze points don't get in the way of the check for room.
    item.Price = 1;
    Shop.InitState();
    auto& heroes = Game.Player().HeroCollection();
    int32_t free = heroes.CollectionLimit() - heroes.CollectedHeroCount();
    ASSERT_GT(free, 2);
    EXPECT_TRUE(Shop.TryBuyItem(1, [](bool) {}));
    EXPECT_EQ(heroes.CollectionLimit() - heroes.CollectedHeroCount(), free - 2);
    // One hero too many: with free at 10, the first purchase left room for 8 and this one would
    // bring 9.
    item.HeroDataIds.resize(size_t(free - 1), HeroDataId("hero5"));
    Game.Told();
    EXPECT_FALSE(Shop.TryBuyItem(2, [](bool) {}));
    EXPECT_THAT(Game.Told(), ElementsAre("Summon_MaximumHeroes"));

    Game.Config().mazeShopItems.Erase(MazeShopDataId("pieces4"));
    EXPECT_EQ(Stock(), "3000");
    // The purchase of place 2 was refused, but without its goods the place counts as purchased and
    // can't be bought.
    EXPECT_TRUE(Shop.IsMazeShopItemPurchased(2));
    EXPECT_FALSE(Shop.TryBuyItem(2, [](bool) {}));
}

}

/*
 * Buys from the guild shop and the PvP shop and upgrades the PvP fort in a fresh test game, then
 * checks what the purchase took, what it sent and what it told. Every purchase is written as a
 * function of a TestGame, so that ExpectRepeatable can take it as well. Between calls the tests
 * change game.Config() in place to lift a limit or take an offer away. A refusal has to be checked
 * in order: the messages and requests of the earlier success are cleared first, then the refused
 * call is made.
 */
#include "engine/config/config.h"
#include "engine/config/offer_data.h"
#include "engine/config/product_data.h"
#include "engine/config/pvp_data.h"
#include "engine/player/hero_collection.h"
#include "engine/rules/arena/pvp_shop_engine.h"
#include "engine/rules/guild/guild_shop_engine.h"
#include "tests/support/replay.h"

#include <gmock/gmock.h>

using namespace Qor;
using namespace Qor::Engine;
using namespace Qor::Pb::Messages;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

TEST(PointShops, GiveTheirGoodsForPoints) {
    struct Case {
        const char* Name;
        std::function<bool(TestGame&)> Buy;
        bool ForGuildPoints;
        int32_t Price;
    };
    // The engine is looked up in the game that is handed in and not captured, so one table entry
    // works on whichever game runs it. All entries ask for the offer at index 0.
    auto guild = [](auto buy) { return [=](TestGame& game) { return ((*game.Metagame().GuildShopEngine).*buy)(0); }; };
    auto pvp = [](auto buy) { return [=](TestGame& game) { return ((*game.Metagame().PvPShopEngine).*buy)(0); }; };
    const Case cases[] = {
        {"hero for guild points", guild(&GuildShopEngine::TryBuyGuildShopHero), true, 600},
        {"rune", guild(&GuildShopEngine::TryBuyGuildShopRune), true, 300},
        {"item for guild points", guild(&GuildShopEngine::TryBuyGuildShopItem), true, 20},
        {"pieces for guild points", guild(&GuildShopEngine::TryBuyGuildShopHeroPieces), true, 200},
        {"hero for PvP points", pvp(&PvPShopEngine::TryBuyPvPShopHero), false, 900},
        {"item for PvP points", pvp(&PvPShopEngine::TryBuyPvPShopItem), false, 40},
        {"rune stone", pvp(&PvPShopEngine::TryBuyPvPShopRuneStone), false, 100},
        {"portal key", pvp(&PvPShopEngine::TryBuyPvPShopPortalKey), false, 80},
        {"pieces for PvP points", pvp(&PvPShopEngine::TryBuyPvPShopHeroPieces), false, 400},
    };
    for (auto& test : cases) {
        SCOPED_TRACE(test.Name);
        TestGame game;
        // Reads the balance anew at each call, so the uses after the purchase see what is left and
        // not the starting amount.
        auto points = [&] { return test.ForGuildPoints ? game.Player().GuildPoints() : game.Player().PvpPoints(); };
        int32_t before = points();
        ASSERT_TRUE(test.Buy(game));
        EXPECT_EQ(points(), before - test.Price);
        EXPECT_EQ(game.Requests.All.size(), 1u);
        ExpectRepeatable(game, test.Buy);

        // Leaves one point less than the price. With 1000 points left and a price of 600 it takes
        // 401, which leaves 599.
        if (test.ForGuildPoints) game.Player().TryConsumeGuildPoints(points() - test.Price + 1, {});
        else game.Player().TryConsumePvpPoints(points() - test.Price + 1, {});
        // Zero stands for no limit. Without this a limit reached by the first purchase could
        // refuse the second one before the points do.
        game.Config().pvpShopData->HeroSeasonLimits = {0, 0};
        game.Told();
        game.Requests.All.clear();
        EXPECT_FALSE(test.Buy(game));
        EXPECT_THAT(game.Told(), ElementsAre(test.ForGuildPoints ? "NotEnoughGuildPoints" : "NotEnoughPvPPoints"));
        EXPECT_THAT(game.Requests.All, IsEmpty());
    }
}

// Without a summon of the element nothing is taken.
TEST(PointShops, SummonHeroesOfAnElement) {
    for (bool guild : {true, false}) {
        auto buy = [=](TestGame& game) {
            return guild ? game.Metagame().GuildShopEngine->TryBuyGuildShopElementSummon(1)
                         : game.Metagame().PvPShopEngine->TryBuyPvPShopElementSummon(1);
        };
        TestGame game;
        // The total of both balances lets one check serve either shop: it falls by 250 in the
        // guild round and by 300 in the PvP round.
        int32_t points = game.Player().GuildPoints() + game.Player().PvpPoints();
        size_t heroes = game.Player().HeroCollection().CollectedHeroes().size();
        ASSERT_TRUE(buy(game));
        EXPECT_EQ(game.Player().HeroCollection().CollectedHeroes().size(), heroes + 1);
        EXPECT_EQ(game.Player().GuildPoints() + game.Player().PvpPoints(), points - (guild ? 250 : 300));
        ExpectRepeatable(game, buy);
        // With no summons configured the second purchase has to fail. The balance is still
        // compared with one price paid, so a refusal that took points would show.
        game.Config().summon = {};
        game.Requests.All.clear();
        EXPECT_FALSE(buy(game));
        EXPECT_EQ(game.Player().GuildPoints() + game.Player().PvpPoints(), points - (guild ? 250 : 300));
        EXPECT_THAT(game.Requests.All, IsEmpty());
    }
}

TEST(PointShops, SellOnlySoMuchInASeason) {
    TestGame game;
    auto& shop = *game.Metagame().PvPShopEngine;
    game.Config().pvpShopData->ItemSeasonLimits = {2};
    EXPECT_TRUE(shop.TryBuyPvPShopItem(0));
    EXPECT_TRUE(shop.TryBuyPvPShopItem(0));
    game.Told();
    EXPECT_FALSE(shop.TryBuyPvPShopItem(0));
    EXPECT_THAT(game.Told(), ElementsAre("PvPShop.SeasonLimit.Item"));
    // Two have been bought by now, so a limit of zero taken literally would refuse this purchase.
    // It goes through because zero lifts the limit.
    game.Config().pvpShopData->ItemSeasonLimits = {0};
    EXPECT_TRUE(shop.TryBuyPvPShopItem(0));
    EXPECT_EQ(shop.PvPShopSeasonBoughtCount("EnergyLarge"), 2);             // what has no limit is not counted
}

TEST(PvPFort, GrowsForGoldAndRank) {
    auto upgrade = [](TestGame& game) { return game.Metagame().PvPShopEngine->TryUpgradePvPFort(); };
    TestGame game;
    auto& shop = *game.Metagame().PvPShopEngine;
    // Levels outside the table are drawn to its nearest end: -1 and 0 give row 1, and 6 gives row
    // 5.
    for (auto [level, row] : {std::pair(-1, 1), {0, 1}, {1, 1}, {5, 5}, {6, 5}}) EXPECT_EQ(shop.PvPGetFortData(level).Level, row);
    int32_t gold = game.Player().Gold();
    ASSERT_TRUE(upgrade(game));
    EXPECT_EQ(game.Player().PvPFortLevel(), 3);
    EXPECT_EQ(game.Player().Gold(), gold - 8000);
    ExpectRepeatable(game, upgrade);
    // Level 5 is the last row, so there is nothing left to upgrade to.
    game.Player().SetPvPFortLevel(5);
    EXPECT_FALSE(upgrade(game));
    game.Player().SetPvPFortLevel(1);
    // The rank has to refuse while the gold is still there. It is set back to 25 before the gold
    // is emptied, so that the refusal told at the end has the gold as its reason.
    game.Config().pvpFort[0].RankRequired = 26;
    EXPECT_FALSE(upgrade(game));
    game.Config().pvpFort[0].RankRequired = 25;
    game.Player().TryConsumeGold(game.Player().Gold(), {});
    game.Told();
    EXPECT_FALSE(upgrade(game));
    EXPECT_THAT(game.Told(), ElementsAre("NotEnoughGold"));
}

}

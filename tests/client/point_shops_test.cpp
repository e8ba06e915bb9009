/*
 * Spends guild and PvP points in the two shop tabs and compares the screen with the rules. Each
 * test first gives the player points, then Open starts the game and goes to the tab, so the shop
 * is shown with the purse already filled.
 */
#include "client/screens/runes/rune_pictures.h"
#include "engine/config/config.h"
#include "engine/config/product_data.h"
#include "engine/player/hero_collection.h"
#include "engine/player/player.h"
#include "engine/player/rune.h"
#include "engine/rules/arena/pvp_shop_engine.h"
#include "engine/rules/guild/guild_shop_engine.h"
#include "platform/ui/scroll_view.h"
#include "platform/ui/text.h"
#include "tests/support/played_battle.h"

#include <gmock/gmock.h>

#include <set>

using namespace Qor::Engine;
using namespace testing;

struct PointShops : PlayedBattle {
    PointShops() : PlayedBattle("champion") {}
    // Calls Begin itself, so a test must not call it again. The second after each tap lets the
    // screen change finish.
    void Open(const std::string& tab) {
        Begin();
        Stage.Tap("Navigation/Shop");
        Stage.Run(1);
        Stage.Tap("TabManager/" + tab);
        Stage.Run(1);
    }
};

TEST_F(PointShops, GuildPointsBuyAHero) {
    Game.Player().GiveGuildPoints(600, Econ());
    Open("GuildShop");
    size_t heroes = Game.Player().HeroCollection().CollectedHeroes().size();
    // Read instead of assumed, since the champion may own points beyond the 600 just given.
    int32_t points = Game.Player().GuildPoints();
    Stage.Tap("GuildShopTab/PointHero/BuyButton");
    Stage.Run(2);
    EXPECT_EQ(Game.Player().HeroCollection().CollectedHeroes().size(), heroes + 1);
    EXPECT_EQ(Game.Player().GuildPoints(), points - 600);
}

TEST_F(PointShops, ARuneBringsWhatItsRowSays) {
    Game.Player().GiveGuildPoints(5000, Econ());
    Open("GuildShop");
    // If no row mentions "Attack ·" this stays empty, and the comparison at the end fails.
    std::string said;
    for (auto& text : Stage.World.Root.AllInChildren<Qor::Platform::Text>())
        if (text->GetText().find("Attack ·") != std::string::npos) said = text->GetText();
    std::set<std::string> bonuses;                                          // the place that a rune is for decides
    for (int times = 0; times < 10; times++) {
        // Bought through the engine, as only the result matters here. The new rune is the last in
        // the list.
        ASSERT_TRUE(Game.Metagame().GuildShopEngine->TryBuyGuildShopRune(1));
        auto& rune = *Game.Player().Runes().back();
        // The added space keeps a short bonus from matching the beginning of a longer one, as 5
        // would in 50.
        bonuses.insert(Qor::Client::FormatBonus(rune.MainBonusValue(), rune.MainBonusType()) + " ");
    }
    // Ten runes must show exactly two different main bonuses, and the row has to name both.
    EXPECT_EQ(bonuses.size(), 2u);
    for (auto& bonus : bonuses) EXPECT_THAT(said, HasSubstr(bonus));
}

// There are points enough for a second hero, so it is the limit of the season that stops the
// second tap: the count stays at 1 and the price gives way to "Sold out".
TEST_F(PointShops, ASeasonAllowsOnlySoMany) {
    Game.Player().GivePvpPoints(5000, Econ());
    Open("PvPShop");
    auto& hero = Game.Metagame().Conf.pvpShopData->HeroDataIds.front();
    for (int times = 0; times < 2; times++) {
        Stage.Tap("PvPShopTab/PointHero/BuyButton");
        Stage.Run(3);
    }
    EXPECT_EQ(Game.Metagame().PvPShopEngine->PvPShopSeasonBoughtCount(hero.StringValue()), 1);
    EXPECT_EQ(Stage.At("PvPShopTab/PointHero/PriceText").Get<Qor::Platform::Text>()->GetText(), "Sold out");
}

TEST_F(PointShops, WhoeverSummonsComesBackForMore) {
    Game.Player().GivePvpPoints(5000, Econ());
    Open("PvPShop");
    // The list is scrolled first to bring the summon button within reach.
    Stage.At("PvPShopTab").Get<Qor::Platform::ScrollView>()->SetNormalizedPosition(1, 0.6f);
    Stage.Run(1);
    Stage.Tap("PvPShopTab/PointSummon/BuyButton");
    ASSERT_TRUE(Stage.RunUntil([&] { return Hub->ScreenHandler->CurrentScreen() == ScreenType::HeroSummon; }));
    Stage.Run(2);
    // A touch on the screen itself moves the summoning along; the back button may take up to 20 s
    // to appear.
    Stage.Tap(Stage.At("HeroSummon"));
    ASSERT_TRUE(Stage.RunUntil([&] { return CanTap("HeroSummon/BackButton"); }, 20));
    Stage.Tap("HeroSummon/BackButton");
    Stage.Run(1);
    // Holds only if the way back leads to the same tab, scrolled so that the button can be
    // reached.
    EXPECT_TRUE(CanTap("PvPShopTab/PointSummon/BuyButton"));
}

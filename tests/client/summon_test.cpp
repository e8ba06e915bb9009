/*
 * Plays the summoning of heroes, from the shop to the sale, on a whole client with its engine
 * behind it. The tests begin in one of two ways: through the shop's buttons, or by handing hero
 * ids to SummonClient directly. From there they tap, run time and read the state off the stage.
 * What they keep coming back to is that a touch at the wrong moment neither sells, skips nor opens
 * something, and that the next summon is served after this one.
 */
#include "client/screens/heroes/summon_client.h"
#include "client/shell/action_blocker.h"
#include "client/visuals/hero_layout.h"
#include "engine/player/hero_collection.h"
#include "engine/rules/heroes/hero_engine.h"
#include "platform/ui/text.h"
#include "tests/support/played_battle.h"

#include <gmock/gmock.h>

using namespace Qor::Engine;
using namespace testing;

namespace {

struct Summons : PlayedBattle {
    int32_t Heroes() { return Game.Player().HeroCollection().CollectedHeroCount(); }
    bool IsOpen(ScreenType window) { return Hub->ScreenHandler->IsWindowOpen(window); }
    bool IsRevealing() { return Stage.At("HeroSummon/Reveal").Active(); }
    bool HasEnded() { return Stage.At("HeroSummon/BackButton").Active(); }
};

}

TEST_F(Summons, TenHeroesAreTurnedOverLookedAtAndSold) {
    Begin();
    Stage.Tap("Navigation/Shop");
    Stage.Run(1);
    Stage.Tap("MainMenuNavigation/Screens/Shop/TabManager/Summon");
    Stage.Run(0.5);
    int32_t before = Heroes();
    Stage.Tap("Summon10RareButton");
    ASSERT_TRUE(Stage.RunUntil([&] { return Hub->ScreenHandler->CurrentScreen() == ScreenType::HeroSummon; }));
    Stage.Run(2);
    EXPECT_EQ(Heroes(), before + 10);
    std::vector<size_t> rows;
    for (int row = 0; row < 4; row++) {
        auto& place = Stage.At(Qor::Format("CardArea/Row{0}", row));
        rows.push_back(place.ChildCount());
        for (auto& card : place.Children()) {
            // Cards are told apart by row and place, so the second in row 0 becomes Card01; the
            // sale below relies on these names.
            card->Name = Qor::Format("Card{0}{1}", row, card->SiblingIndex());
            Stage.Tap(card->Name);
            ASSERT_TRUE(Stage.RunUntil([&] { return !IsRevealing() && card->Search("CardFront")->Shown(); })) << card->Name;
        }
    }
    EXPECT_THAT(rows, ElementsAre(3, 3, 3, 1));
    ASSERT_TRUE(Stage.RunUntil([&] { return HasEnded(); }));
    Stage.Run(0.5);
    Stage.Tap("Card00");                                                    // whoever is seen tells more about himself
    Stage.Run(0.5);
    ASSERT_TRUE(IsOpen(ScreenType::HeroInfo));
    Stage.PressBack();
    Stage.Run(0.5);
    Stage.Tap("HeroSummon/SellButton");
    Stage.Run(0.2);
    Stage.PressBack();                                                      // ends the choice, and nobody leaves
    EXPECT_EQ(Hub->ScreenHandler->CurrentScreen(), ScreenType::HeroSummon);
    for (auto* place : {"HeroSummon/SellButton", "HeroSummon/BackButton"}) {
        // Held before selling begins: the tap then lands where Sell or Back stood a moment ago,
        // and such a stray touch must neither sell a hero nor bring up the question.
        auto& touched = Stage.At(place);
        Stage.Tap("HeroSummon/SellButton");
        Stage.Run(1);
        Stage.Tap(touched);                                                 // where it was
        Stage.Run(0.5);
        EXPECT_EQ(Heroes(), before + 10);
        EXPECT_FALSE(Hub->NotificationHandler->IsAsking()) << place;
    }
    Stage.Tap("HeroSummon/SellButton");
    Stage.Run(0.5);
    // The choice begins with the ten cards marked, so a tap takes one out. Nine are sold, and
    // before + 10 - 9 leaves before + 1.
    Stage.Tap("Card00");                                                    // this one stays
    Stage.Run(0.2);
    Stage.Tap("HeroSummon/ConfirmSellButton");
    Stage.Run(0.5);
    Stage.Tap("Notifications/YesButton");                                   // some are of worth
    Stage.Run(1);
    EXPECT_EQ(Heroes(), before + 1);
    Stage.Tap("OkButton");
    Stage.Run(0.5);
    Stage.Tap("HeroSummon/BackButton");
    Stage.Run(1);
    EXPECT_FALSE(Meta().SummonClient->ongoingSummon);
    Stage.Tap("SummonHonorFreeButton");                                     // the tab is open again, and serves again
    Stage.Run(1);
    EXPECT_EQ(Heroes(), before + 2);
    EXPECT_THAT(Stage.Log.Take(), IsEmpty());
}

TEST_F(Summons, OneThatGemsWereBoughtForKeepsThePlayerWaitingToo) {
    Begin();
    OpenStore();
    // With no gems left the summon button leads to the offer to buy some, and the summon goes on
    // from that purchase.
    Game.Player().TryConsumeGems(Game.Player().Gems(), {});
    Stage.Tap("Navigation/Shop");
    Stage.Run(1);
    Stage.Tap("MainMenuNavigation/Screens/Shop/TabManager/Summon");
    Stage.Run(0.5);
    Stage.Tap("Summon10RareButton");
    Stage.Run(1);
    Stage.Tap("NotEnoughGems/ProductItem/WantedCard");
    // The line goes down before the purchase completes, so the summon cannot be answered; the
    // blocker has to hold the player for as long as that takes and let go once the screen has
    // opened.
    LineIsDown = true;
    World.Store.Complete(World.Store.Wanted.at(0));
    Stage.Run(1);
    EXPECT_TRUE(Hub->ActionBlocker->IsOn());                                // a second answer would find no summon
    LineIsDown = false;
    ASSERT_TRUE(Stage.RunUntil([&] { return Hub->ScreenHandler->CurrentScreen() == ScreenType::HeroSummon; }));
    EXPECT_FALSE(Hub->ActionBlocker->IsOn());
}

TEST_F(Summons, AHeroOfANewerGameIsNotFeatured) {
    Begin();
    Qor::Pb::Messages::S2C_HighlightedRareSummons news;
    auto& summon = *news.Summons.emplace_back(std::make_shared<Qor::Pb::Game::HighlightedRareSummon>());
    summon.Active = true;
    summon.StartTime = "2026-01-01 00:00:00";
    summon.EndTime = "2026-01-02 00:00:00";
    // The first id is not in this game's data, so the name shown has to come from the second.
    summon.HeroIds = {"hero of a newer game", "DarkNyx3"};
    Messages.OnMessage(news.MessageId, Qor::Pb::Write(news));
    Stage.Tap("Navigation/Shop");
    Stage.Run(1);
    Stage.Tap("MainMenuNavigation/Screens/Shop/TabManager/Summon");
    Stage.Run(0.5);
    EXPECT_EQ(Stage.At("HighlightHeroName").GetOrAdd<Qor::Platform::Text>().GetText(), "Nyx, Void Duchess");
}

TEST_F(Summons, WhoIsFeaturedAfterMidnightIsSeenAtOnce) {
    Begin();
    Qor::Pb::Messages::S2C_HighlightedRareSummons none;
    // An empty announcement comes first, so it gives the tab nobody to feature. The id is then set
    // on the player while the tab is open, and 1.1 seconds must be enough for the name to show.
    Messages.OnMessage(none.MessageId, Qor::Pb::Write(none));
    Stage.Tap("Navigation/Shop");
    Stage.Run(1);
    Stage.Tap("MainMenuNavigation/Screens/Shop/TabManager/Summon");
    Stage.Run(0.5);
    Game.Player().SetCurrentSummonHighlightId(HeroDataId("DarkNyx3"));
    Stage.Run(1.1);
    EXPECT_EQ(Stage.TextOf("HighlightHeroName"), "Nyx, Void Duchess");
}

TEST_F(Summons, NobodyHurriesPastALegend) {
    Begin();
    auto& rules = *Game.Metagame().HeroEngine;
    HeroId rare, legend;
    for (auto& [kind, found] : {std::pair("FireBrakka1", &rare), {"DarkVesper2", &legend}}) *found = rules.RewardHero(HeroDataId(kind), 1, HeroSource(), {});
    Meta().SummonClient->ShowSummon({rare, legend});
    Stage.Run(1);
    for (auto& card : Stage.At("CardArea/Row0").Children()) {
        // The order of the cards is not taken for granted: the hero id on the card decides which
        // name it gets.
        bool isLegend = card->InChildren<Qor::Client::HeroElement>(true)->HeroId() == legend;
        card->Name = isLegend ? "LegendCard" : "RareCard";
    }
    Stage.Tap("RareCard");
    Stage.Run(0.2);
    Stage.Tap("LegendCard");                                                // the first one's turn is over at once
    Stage.Run(0.3);
    EXPECT_TRUE(Stage.At("RareCard").Search("CardFront")->Shown());
    // A touch on a face-up card can open its hero's page; while the legend is on its way that must
    // not happen.
    Stage.Tap("RareCard");
    Stage.Run(0.2);
    EXPECT_FALSE(IsOpen(ScreenType::HeroInfo));
    ASSERT_TRUE(Stage.RunUntil([&] { return IsRevealing(); }));
    Stage.Run(1);
    // The touch that cuts a rare card's turn short must not end a legend's reveal: it is still
    // running 0.2 seconds later.
    Stage.Tap("LegendCard");
    Stage.Run(0.2);
    EXPECT_TRUE(IsRevealing());
    EXPECT_TRUE(Stage.RunUntil([&] { return HasEnded(); }));                // it ends by itself
}

TEST_F(Summons, AQuickSecondTouchOnlyHurries) {
    Begin();
    auto hero = Game.Metagame().HeroEngine->RewardHero(HeroDataId("FireBrakka1"), 1, HeroSource(), {});
    Meta().SummonClient->ShowSummon({hero});
    Stage.Run(1);
    // The touches are 0.1 seconds apart, so the second falls into the turning of the card. It may
    // shorten that, but must not count as a touch on a face-up card, which would open HeroInfo.
    for (int touch = 0; touch < 2; touch++) {
        Stage.Tap("SummonCard");
        Stage.Run(0.1);
    }
    Stage.Run(1);
    EXPECT_FALSE(IsOpen(ScreenType::HeroInfo));
    EXPECT_TRUE(HasEnded() && !IsRevealing());
}

TEST_F(Summons, TheNextSummonIsServedHoweverThePlayerLeftThisOne) {
    Begin();
    auto hero = Game.Metagame().HeroEngine->RewardHero(HeroDataId("FireBrakka1"), 1, HeroSource(), {});
    Meta().SummonClient->ShowSummon({hero});
    Stage.Run(1);
    // Leaves without the summon's own Back button, so the summon has to end with the change of
    // screen itself; otherwise ongoingSummon would stay set.
    Hub->ScreenHandler->GoToScreen(ScreenType::MainMenuNavigation, {.Force = true});       // as the way to where a hero can be found does
    Stage.Run(1);
    EXPECT_FALSE(Meta().SummonClient->ongoingSummon);

    Meta().SummonClient->ShowCard(hero);
    Stage.Run(1);
    // A change among the heroes while the card is face down must not take the way back from the
    // player.
    Meta().HeroesChanged();
    EXPECT_TRUE(CanTap("HeroSummon/BackButton")) << "he need not turn it over";
    Stage.Tap("SummonCard");
    Stage.Run(0.3);
    // Pressed 0.3 seconds after the tap: leaving has to end both the reveal and the summon.
    Stage.PressBack();                                                      // nobody must look at him
    Stage.Run(1);
    EXPECT_EQ(Hub->ScreenHandler->CurrentScreen(), ScreenType::MainMenuNavigation);
    EXPECT_FALSE(Meta().SummonClient->ongoingSummon);
    EXPECT_FALSE(IsRevealing());
}

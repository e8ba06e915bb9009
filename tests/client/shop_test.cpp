/*
 * Goes shopping as a player would: scrolls to a group, taps cards and answers the dialogs, then
 * compares gems, gold and energy. Goods for gems change the player directly, while goods for money
 * only appear in World.Store.Wanted until the test calls Complete for them. Shopping::Open brings
 * a test to the shop page; tests that need another starting point call Begin and OpenStore
 * themselves. Cards are found by the name they show. Offers that depend on time are tested by
 * moving World.Clock and letting the stage run afterwards.
 */
#include "client/screens/shop/shop_client.h"
#include "client/screens/shop/shop_offers.h"
#include "client/ui/lists/u_scroll_list.h"
#include "engine/config/product_data.h"
#include "engine/foundation/language.h"
#include "engine/messages/game_events.h"
#include "engine/player/player.h"
#include "engine/rules/shop/offer_engine.h"
#include "engine/rules/shop/shop_engine.h"
#include "platform/content/content.h"
#include "platform/ui/text.h"
#include "tests/support/played_battle.h"

#include <gmock/gmock.h>

using namespace Qor::Engine;
using namespace testing;

namespace {

struct InRussian {                                                          // from before the login
    InRussian() { TestCallbacks::SpokenLanguage = int32_t(SystemLanguage::Russian); }
    ~InRussian() { TestCallbacks::SpokenLanguage = -1; }
};

struct Shopping : PlayedBattle {
    // The wait of 1.5 seconds is longer than the second between two questions to the store, so the
    // products are known before the page is opened.
    void Open() {
        Begin();
        OpenStore();
        Stage.Run(1.5);                                                     // the store is asked once a second
        Stage.Tap("Navigation/Shop");
        Stage.Run(1);
    }
    void LookAt(const std::string& group) {
        Stage.At("ShopTab").GetOrAdd<Qor::Client::UScrollList>().CenterToGroup(group);
        Stage.Run(0.3);
    }
    // Returns the first card with that name and throws if there is none, so a missing product ends
    // the test with its name. The reference holds only as long as the card exists.
    const Qor::Platform::Object& Card(const std::string& name) {
        for (auto& card : Stage.At("ShopTab").AllInChildren<Qor::Client::ShopItem>(true))
            if (card->Owner().Search("Name")->GetOrAdd<Qor::Platform::Text>().GetText() == name) return card->Owner();
        throw std::runtime_error("The shop does not sell " + name);
    }
    // Keeps the order of the list and any duplicates, so comparing two results also shows cards
    // that were added twice.
    std::vector<std::string> Names() {                                      // of all cards in the list
        std::vector<std::string> names;
        for (auto& card : Stage.At("ShopTab").AllInChildren<Qor::Client::ShopItem>(true))
            names.push_back(card->Owner().Search("Name")->GetOrAdd<Qor::Platform::Text>().GetText());
        return names;
    }
};
// Bases are built from left to right and destroyed in reverse. The language is therefore set
// before the battle fixture exists and is reset only after it is gone.
struct RussianShopping : InRussian, Shopping {};

}

TEST_F(RussianShopping, AllWordsHaveRoom) {
    Open();
    for (auto& text : Stage.At("ShopTab").AllInChildren<Qor::Platform::Text>())
        for (auto& run : text->Block().Runs) EXPECT_THAT(run.Text, Not(EndsWith("…"))) << text->GetText();
}

TEST_F(Shopping, NobodyPaysAPriceBelowTheEdge) {
    Open();
    auto& list = Stage.At("ShopTab").GetOrAdd<Qor::Client::UScrollList>();
    auto& card = Card("Titan's Breath");
    for (int more = 0; more < 9; more++) Stage.World.The<Qor::Platform::Content>().Copy(card, *card.Parent());        // higher than the page
    // Moves down the list in steps of 0.01 and stops as soon as the card can be reached. At that
    // point only its edge is in view and the price still lies outside.
    for (float place = 1; place > 0 && !Stage.IsWithinReach(card); place -= 0.01f) {
        list.ResetPosition({0, place});
        Stage.Run(0.1);
    }
    int32_t gems = Game.Player().Gems();
    // Both rounds compare with the gems from before. The first double tap costs nothing, as it
    // only scrolls; the second buys once, so 40 are gone and not 80.
    for (int32_t paid : {0, 40}) {                                          // the first touch brings all of it into view
        Stage.TapTwice(card);
        Stage.Run(1);
        EXPECT_EQ(Game.Player().Gems(), gems - paid);
    }
}

TEST_F(Shopping, TheListHoldsWhatCanBeBought) {
    Open();
    auto names = Names();
    EXPECT_THAT(names, IsSupersetOf({"Handful of Gems", "Purse of Gold", "Merchant's Chest", "Gem Tree"}));
    LookAt("Gems");
    EXPECT_TRUE(Stage.At("ShopUILayoutGems/OneTimeOffer").Active());        // the first handful is twice as large
    Meta().ShopClient->RefreshProducts();
    // Equal lists mean that the refresh has neither doubled a card nor changed the order.
    EXPECT_EQ(Names(), names);                                              // each has one card
    LookAt("Boost");
    Stage.Tap("ShopTab/ShopUILayoutBoost");                                 // with a question
    Stage.Run(0.5);
    Stage.Tap("NoButton");
    Stage.Run(0.5);
    LookAt("Chests");
    Stage.Tap("ShopTab/ShopUILayoutChest");
    Stage.Run(0.5);
    EXPECT_TRUE(Hub->ScreenHandler->IsWindowOpen(ScreenType::ChestInfo));
    EXPECT_THAT(Stage.Log.Take(), IsEmpty());
}

TEST_F(Shopping, ALinkLeadsToGoodsInFullView) {
    // The shop page is not opened here, so the link itself has to lead there as well as to the
    // right group.
    Begin();
    OpenStore();
    Stage.Run(1.5);
    // The first element is written as a std::pair because the type of the list is deduced from it;
    // bare braces alone would give the compiler nothing to go by.
    for (auto& [group, name] : {std::pair("Chests", "Merchant's Chest"), {"Gems", "Bag of Gems"}, {"PvP Energy", "Arena Passes"}}) {
        GoToShopEvent link;
        link.TargetGroup = group;
        Hub->Handle(link);
        Stage.Run(1.5);
        // The price is checked and not just the card, because a card can be half in view while its
        // price is cut off.
        EXPECT_TRUE(Stage.IsWithinReach(*Card(name).Search("PriceText"))) << name;
    }
}

TEST_F(Shopping, WhatIsTouchedIsBoughtOnce) {
    Open();
    auto& own = Game.Player();
    int32_t gems = own.Gems(), energy = own.PvPEnergy(), gold = own.Gold();
    LookAt("PvP Energy");
    Stage.TapTwice(Card("Arena Passes"));
    Stage.Run(1);
    // A double tap costs 40 gems and brings 5 energy. Counted twice it would be 80 and 10.
    EXPECT_EQ(own.Gems(), gems - 40);
    EXPECT_EQ(own.PvPEnergy(), energy + 5);
    LookAt("Coins");
    Stage.TapTwice(Card("Purse of Gold"));
    Stage.Run(0.5);
    // Two taps may leave only one wish at the store. The gold comes with Complete, not with the
    // tap.
    ASSERT_THAT(World.Store.Wanted, ElementsAre("gold1"));
    World.Store.Complete("gold1");
    Stage.Run(1);
    EXPECT_EQ(own.Gold(), gold + 5000);
}

TEST_F(Shopping, AllGemsOfAFirstPurchaseFlyIn) {
    Open();
    LookAt("Gems");
    Stage.Tap("ShopTab/ShopUILayoutGems");
    Stage.Run(0.2);
    World.Store.Complete(World.Store.Wanted.at(0));
    // The number is shown only in passing, so the texts of all 60 frames are collected and
    // searched together. A single look at the end could miss it.
    std::set<std::string> seen;
    for (int frames = 0; frames < 60; frames++) {
        Stage.Frame();
        for (auto& text : Stage.Texts()) seen.insert(text.Key + ": " + text.Text);
    }
    EXPECT_THAT(seen, Contains(HasSubstr("160")));
}

TEST_F(Shopping, ThePurseTellsTheLastOfSeveralChanges) {
    Begin();
    auto& own = Game.Player();
    Stage.Run(1);
    auto gems = Stage.TextOf("GemsAmount");
    own.TryConsumeGems(10, {});
    Hub->RefreshPlayerStats();
    // One frame lets the display begin with the lower number before the gems come back. The first
    // refresh must not have the last word, or the purse would show 10 too few.
    Stage.Frame();
    own.GiveFreeGems(10, {});
    Hub->RefreshPlayerStats();
    Stage.Run(1);
    EXPECT_EQ(Stage.TextOf("GemsAmount"), gems);
}

TEST_F(Shopping, WhoHasTooFewGemsIsOfferedSome) {
    Open();
    // Leaves the shop first, so that tab 2 afterwards proves that declining has not led the player
    // there.
    Stage.Tap("Navigation/Main");
    Stage.Run(1);
    auto ask = [this] {
        // Asks for 300 more than the player owns, so the gems can't suffice whatever he starts
        // with.
        Game.Metagame().ShopEngine->AskForGems(Game.Player().Gems() + 300, [] {});
        Stage.Run(0.5);
    };
    ask();
    Stage.PressBack();
    Stage.Run(0.5);
    EXPECT_EQ(Hub->NotificationHandler->ActiveCount(), 0u);
    EXPECT_EQ(Hub->ScreenHandler->MenuTab, 2) << "who doesn't want them stays";
    ask();
    Stage.Tap("ProductItem/WantedCard");
    Stage.Run(0.2);
    EXPECT_TRUE(Hub->ScreenHandler->IsOverlayShown(Qor::Client::OverlayTypes::PurchaseInProgress));
}

TEST_F(Shopping, AnOfferIsBoughtInItsDialog) {
    Open();
    Stage.Tap("ShopTab/ShopUILayoutShopOffer/BuyButton");                   // tells what is in it
    Stage.Run(0.5);
    Stage.Tap("Shop.Offer.Info/OkButton");
    Stage.Run(0.5);
    auto offers = Game.Metagame().OfferEngine->GetActiveOffers();
    ASSERT_FALSE(offers.empty());
    bool isDismissed = false;
    // The same offer is passed twice and must give only one pack.
    Meta().ShopOffers->InstantiateNotificationOffer({offers[0], offers[0]}, [&] { isDismissed = true; });
    Stage.Run(0.5);
    EXPECT_EQ(Stage.At("Packs").ChildCount(), 1u);
    Stage.Tap("Packs/BuyButton");
    Stage.Run(0.5);
    EXPECT_TRUE(Hub->ScreenHandler->IsOverlayShown(Qor::Client::OverlayTypes::PurchaseInProgress));
    EXPECT_FALSE(Stage.IsWithinReach(Stage.At("Packs/BuyButton")));         // once is enough
    // Dismissing closes the dialog and calls its callback. The second call finds nothing to
    // dismiss and returns false.
    EXPECT_TRUE(Meta().ShopOffers->DismissOffer(offers[0]->Id));            // as after the purchase
    EXPECT_TRUE(isDismissed);
    EXPECT_FALSE(Meta().ShopOffers->DismissOffer(offers[0]->Id));
}

TEST_F(Shopping, ManyOffersCanBeDeclinedLikeOne) {
    Begin();
    std::vector<std::shared_ptr<const ProductData>> offers;
    for (int i = 0; i < 5; i++) {
        auto offer = std::make_shared<ProductData>(*Game.Configs().TryGetProduct(ProductId("starterpack")));
        // Each copy needs its own Id, since offers with the same one are shown only once.
        offer->Id = ProductId(Qor::Format("pack{0}", i));
        offers.push_back(std::move(offer));
    }
    Meta().ShopOffers->InstantiateNotificationOffer(offers);
    Stage.Run(0.5);
    auto &dialog = Stage.At("Shop.Offer.Info"), &decline = *dialog.Search("OkButton");
    // The rectangles are in each object's own coordinates, so the button's lower corner goes
    // through world space into those of the dialog. Y grows upwards: a value above Min.Y lies
    // inside.
    EXPECT_GT(dialog.ToLocal(decline.ToWorld(decline.Rect().Min)).Y, dialog.Rect().Min.Y) << "below the display";
}

TEST_F(Shopping, HeroesOfAnOfferStandBesideWhatItSays) {
    Begin();
    auto offer = std::make_shared<ProductData>(*Game.Configs().TryGetProduct(ProductId("starterpack")));
    for (auto* hero : {"WaterNerissa2", "NatureOakhart1", "LightWren2", "FireBrakka3"}) offer->RewardHeroes.emplace_back(hero);
    Meta().ShopOffers->InstantiateNotificationOffer({offer});
    Stage.Run(0.5);
    auto &card = Stage.At("Shop.Offer.Info/Packs").Child(0), &heroes = *card.Search("Heroes");
    for (auto& hero : heroes.Children()) {
        // The lower left corner of each hero is brought into the card's coordinates. It has to lie
        // right of the card's middle and above its lower edge.
        auto corner = card.ToLocal(hero->ToWorld(hero->Rect().Min));
        EXPECT_GT(corner.X, card.Rect().Center().X);
        EXPECT_GT(corner.Y, card.Rect().Min.Y);
    }
}

TEST_F(Shopping, OffersThatBelongTogetherShareAButtonWhileTheyLast) {
    Open();
    auto& offers = *Meta().ShopOffers;
    auto groups = offers.GetSortedGroups();
    ASSERT_EQ(groups.size(), 1u);
    auto& place = Stage.At("Navigation");
    // The same group is shown with its own time left, with 90 seconds and with 0. The last call
    // has to remove the button that the calls before it have made.
    for (int32_t secondsLeft : {groups[0].SecondsLeft, 90, 0}) {
        offers.ShowGroup(place, {secondsLeft, groups[0].Id, groups[0].Kind});
        Stage.Run(0.1);
        EXPECT_EQ(bool(place.Find(groups[0].Id)), secondsLeft > 0);
    }
}

TEST_F(Shopping, NothingIsLeftOfOffersThatAreOver) {
    Open();
    // Searches all shown texts for the heading, so it doesn't matter where on the display the
    // offers would stand.
    auto isThere = [this] { return std::ranges::any_of(Stage.Texts(), [](auto& shown) { return shown.Text == "Offers"; }); };
    EXPECT_TRUE(isThere());
    World.Clock.Pass(4 * 24 * 3600);
    Stage.Run(0.5);
    EXPECT_FALSE(isThere());
}

TEST_F(Shopping, AnOfferIsBackForItsNextWeek) {
    World.Clock.Pass(2 * 24 * 3600);                                        // to Saturday
    Open();
    EXPECT_THAT(Names(), Contains("Starter Pack"));
    Stage.Tap("Navigation/Main");
    Stage.Run(1);
    Stage.Tap("StoryButton");
    Stage.Run(2);
    // 36 hours and ten minutes pass while the player is on the map. The offer runs out and returns
    // without the shop page being in front, so the page has to catch up when it opens.
    World.Clock.Pass(36 * 3600 + 600);                                      // past Sunday's end
    Stage.Run(3);
    Hub->Handle(GoToShopEvent());                                           // straight from the map
    Stage.Run(2);
    EXPECT_THAT(Names(), Contains("Starter Pack"));
}

TEST_F(Shopping, ATreeBearsGemsEachDay) {
    Open();
    LookAt("Bundles");
    Stage.Tap(Card("Gem Tree"));
    Stage.Run(0.5);
    Stage.Tap("YesButton");
    Stage.Run(0.5);
    ASSERT_THAT(World.Store.Wanted, ElementsAre("gemtree"));
    World.Store.Complete("gemtree");
    Stage.Run(1);
    // The purchase may bring several messages. All are confirmed before the gems are counted, so
    // that what the purchase itself gives isn't taken for the daily gift.
    while (CanTap("Notifications/OkButton")) {
        Stage.Tap("Notifications/OkButton");
        Stage.Run(1);
    }
    int32_t gems = Game.Player().Gems();
    World.Clock.Pass(24 * 3600);
    Stage.Tap("Navigation/Main");
    Stage.Run(1);
    Stage.Tap("StoryButton");
    Stage.Run(2);
    // A press may close something else before it leaves the map, so up to five are tried, and no
    // more once the map is left.
    for (int presses = 0; presses < 5 && Hub->ScreenHandler->CurrentScreen() == ScreenType::Map; presses++) {
        Stage.PressBack();
        Stage.Run(1);
    }
    // The daily gift announces itself on its own after the return to the menu. The 40 gems are
    // counted only after it is confirmed.
    ASSERT_TRUE(Stage.RunUntil([&] { return CanTap("Notifications/OkButton"); }, 5));
    Stage.Run(0.5);
    Stage.Tap("Notifications/OkButton");
    Stage.Run(1);
    EXPECT_EQ(Game.Player().Gems(), gems + 40);
}

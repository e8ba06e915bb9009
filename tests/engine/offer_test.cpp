/*
 * Checks which offers a player sees in shop places, live events and hero cards, and for how long.
 * Configuration arrives as actions through Game.Do; UpdateOffers and RefreshLiveopsEvents then
 * rebuild the lists. An entry ties offers to a target group, which is matched by the player's
 * rank. The lists keep what the last update found, while GetOffer and SecondsUntilOfferEnd go by
 * the clock and the purchases of the moment.
 */
#include "engine/rules/shop/offer_engine.h"

#include "engine/config/config.h"
#include "engine/config/event_data.h"
#include "engine/config/product_data.h"
#include "engine/messages/actions.h"
#include "engine/player/records.h"
#include "tests/support/test_game.h"

#include <gmock/gmock.h>

using namespace Qor;
using namespace Qor::Engine;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

using Ids = std::vector<std::string>;

// A sticky entry stays chosen for its place once it has fitted, even when the player's rank leaves
// the group.
std::shared_ptr<Pb::Game::OfferEntry> Entry(const char* target, Ids offers, bool sticky = false) {
    auto entry = std::make_shared<Pb::Game::OfferEntry>();
    entry->TargetId = target;
    entry->OfferIds = std::move(offers);
    entry->IsStickyTarget = sticky;
    return entry;
}

// Offers a, b and c of three days each; groups of beginners, veterans and everybody.
struct OfferTest : testing::Test {
    TestGame Game;
    // Must stand after Game: members are initialized in the order of their declaration, and this
    // one is bound through it.
    OfferEngine& Offers = *Game.Metagame().OfferEngine;

    OfferTest() {
        UpdateProductsAction products;
        for (auto* id : {"a", "b", "c"}) {
            auto product = products.Products.emplace_back(std::make_shared<Pb::Config::Product>());
            product->Config = std::make_shared<Pb::Config::ProductConfig>();
            product->Config->Id = id;
            product->Config->Type = "Money";
            product->Config->Group = "Offer";
            product->Config->OfferDays = 3;
        }
        // Comes before the store is filled, because the loop below looks these products up in the
        // config.
        Game.Do(products);
        for (auto* id : {"a", "b", "c"})
            Game.Store.Products.push_back(std::make_shared<TestStore::Product>(Game.Config().GetProduct(ProductId(id))));
        TargetGroupsAction groups;
        // A RankMax of 0 sets no upper limit: veterans are rank 20 and above, and 0 to 0 takes
        // everybody.
        for (auto [id, from, to] : {std::tuple("beginners", 1, 10), {"veterans", 20, 0}, {"all", 0, 0}}) {
            auto& group = AddRecord(groups.TargetGroups, &Pb::Game::TargetGroup::Id, id);
            group.Enabled = true;
            group.RankMin = from;
            group.RankMax = to;
        }
        Game.Do(groups);
    }
    // Places of the shop, one for each list of entries.
    void SetShop(const std::vector<std::vector<std::shared_ptr<Pb::Game::OfferEntry>>>& places, const char* end = "") {
        ShopElementsAction elements;
        for (auto& entries : places) {
            // The size is read before the record is added, so names start at place0. A later call
            // uses the same names again, which is how a sticky group finds its place.
            auto& element = AddRecord(elements.ShopElements, &Pb::Game::ShopElement::Id, Format("place{0}", elements.ShopElements.size()));
            element.Enabled = true;
            element.Offers = entries;
            // A place without an end gets no start either and is not limited in time.
            if (*end) element.StartTime = "2017-01-01 00:00:00", element.EndTime = end;
        }
        Game.Do(elements);
        Offers.UpdateOffers();
    }
    static Ids IdsOf(const OfferEngine::Offers& offers) {
        // Keeps the engine's order, which the tests compare too.
        Ids ids;
        for (auto& offer : offers) ids.push_back(offer->Id.StringValue());
        return ids;
    }
};

TEST_F(OfferTest, APlaceShowsThoseOfTheFirstGroupThatFits) {
    // The unknown group is passed over and the player's rank is too high for beginners, so the
    // veterans' entry is taken and the one for all is not reached. "gone" is no product and drops
    // out; c and b keep their order.
    SetShop({{Entry("unknown", {"a"}), Entry("beginners", {"a"}), Entry("veterans", {"c", "gone", "b"}), Entry("all", {"a"})}});
    EXPECT_THAT(IdsOf(Offers.GetActiveShopOffers()), ElementsAre("c", "b"));
    SetShop({{Entry("all", {"a", "b"})}, {Entry("all", {"b", "c"})}});      // one offer in two places
    EXPECT_THAT(IdsOf(Offers.GetActiveOffers()), ElementsAre("a", "b", "c"));
    Game.Store.Products.erase(Game.Store.Products.begin());                 // not sold in this country
    // The store is looked at again only in an update, so the removed product would otherwise still
    // be listed.
    Offers.UpdateOffers();
    EXPECT_THAT(IdsOf(Offers.GetActiveOffers()), ElementsAre("b", "c"));
}

// Who was a beginner once keeps seeing the offers for beginners there.
TEST_F(OfferTest, AStickyGroupIsKept) {
    auto entries = {Entry("beginners", {"a"}, true), Entry("all", {"b"}, true)};
    Game.Player().MutableState().Rank = 5;
    SetShop({entries});
    EXPECT_THAT(IdsOf(Offers.GetActiveShopOffers()), ElementsAre("a"));
    Game.Player().MutableState().Rank = 25;
    // The first place saw the player at rank 5 and keeps the beginners' a. The second is new at
    // rank 25, where only the entry for all fits, and shows b. What sticks is kept for each place
    // by itself.
    SetShop({entries, entries});
    EXPECT_THAT(IdsOf(Offers.GetActiveShopOffers()), ElementsAre("a", "b"));
}

TEST_F(OfferTest, OffersEndAfterTheirDaysOrWithTheirPlace) {
    auto& lasting = *Game.Config().GetProduct(ProductId("c"));
    // With 0 days the offer has no time limit of its own and ends with its place.
    lasting.OfferDays = 0;
    SetShop({{Entry("all", {"c"})}}, "2099-12-31 00:00:00");                // more seconds than 32 bits hold
    EXPECT_EQ(Offers.NewShopOfferCount(), 1);
    SetShop({{Entry("all", {"a"})}});
    auto offer = Offers.GetOffer(ProductId("a"));
    ASSERT_TRUE(offer);
    // Three days of 86,400 seconds, 259,200 in all, counted from the update that first showed the
    // offer.
    EXPECT_EQ(Offers.SecondsUntilOfferEnd(*offer), 3 * 86'400);
    Game.Clock.Pass(3 * 86'400 - 1);
    Offers.UpdateOffers();                                                  // doesn't begin again
    EXPECT_EQ(Offers.SecondsUntilOfferEnd(*offer), 1);
    EXPECT_TRUE(Offers.GetOffer(ProductId("a")));
    Game.Clock.Pass(1);
    EXPECT_FALSE(Offers.GetOffer(ProductId("a")));                          // a link to it leads nowhere
    // The list was made by the last update and still holds the ended offer, though GetOffer
    // already refuses it.
    EXPECT_THAT(IdsOf(Offers.GetActiveShopOffers()), ElementsAre("a"));
    Offers.UpdateOffers();
    EXPECT_THAT(Offers.GetActiveShopOffers(), IsEmpty());
    // An offer that has not begun has no end to count to.
    EXPECT_EQ(Offers.SecondsUntilOfferEnd(*Game.Config().GetProduct(ProductId("b"))), -1);

    auto next = std::make_shared<ProductData>(*offer);
    next->Id = ProductId("b");
    next->EndDate = "2026-01-04 12:00:00";
    next->EndTimeMillis = Game.Clock.Now + 86'400'000;
    // Starts the three days for b without a place in the shop.
    Offers.MarkOfferStarted(next->Id);
    // Of two ends the earlier one counts: the end date is one day off, the offer's own days would
    // last three.
    EXPECT_EQ(Offers.SecondsUntilOfferEnd(*next), 86'400);
    next->OfferDays = 0;
    // Without days of its own, only the end date is left.
    EXPECT_EQ(Offers.SecondsUntilOfferEnd(*next), 86'400);
}

TEST_F(OfferTest, AnOfferCanBeUsedUp) {
    SetShop({{Entry("all", {"a", "b"})}});
    // Set after the shop was built, and still obeyed. One purchase of two leaves the offer open,
    // the second closes it for GetOffer at once and for the list with the next update.
    Game.Config().GetProduct(ProductId("a"))->ShopOfferLimit = 2;
    Game.Player().MarkOfferBought(ProductId("a"));
    EXPECT_TRUE(Offers.GetOffer(ProductId("a")));
    Game.Player().MarkOfferBought(ProductId("a"));
    EXPECT_FALSE(Offers.GetOffer(ProductId("a")));
    Offers.UpdateOffers();
    EXPECT_THAT(IdsOf(Offers.GetActiveShopOffers()), ElementsAre("b"));
}

TEST_F(OfferTest, EventsShareTheirOffers) {
    LiveopsEventsAction events;
    for (auto [id, type, offers] : {std::tuple("first", "Offer", Ids{"a", "b"}), {"second", "Offer", {"b"}}, {"news", "Event", {}},
                                    {"beach", "Offer", {"c"}}, {"over", "Event", {"c"}}}) {
        auto& event = AddRecord(events.Events, &Pb::Game::LiveopsEvent::Id, id);
        event.Active = true;
        event.Type = type;
        event.Offers = {Entry("all", offers)};
    }
    // The last one added is "over". Its time has passed, so it is not listed and does not take c
    // away from "beach".
    events.Events.back()->StartTime = "2025-01-01 00:00:00";
    events.Events.back()->EndTime = "2025-02-01 00:00:00";
    Game.Do(events);
    EXPECT_THAT(Offers.GetActiveLiveOpsEvents(), IsEmpty());                // until the client asks for an update
    // Writes each listed event with the number of its offers, so that order, presence and count
    // are compared in one go.
    auto active = [&] {
        std::string text;
        for (auto& event : Offers.GetActiveLiveOpsEvents())
            text += Format("{0}:{1} ", event->Id, Offers.GetActiveCarouselOffers(event->Id).size());
        return text;
    };
    Offers.RefreshLiveopsEvents();
    // "first" has taken b, which leaves "second" nothing, and an event of type Offer without
    // offers is not listed. "news" is of type Event and stays with 0.
    EXPECT_EQ(active(), "first:2 news:0 beach:1 ");                         // an offer belongs to the first event that has it
    EXPECT_FALSE(Offers.TryGetActiveDynamicEventOffers());

    DynamicEventInitAction dynamic;                                         // offers of a live event are shown with it
    dynamic.Events = {std::make_shared<Pb::Game::DynamicEvent>()};
    dynamic.Events[0]->Id = "beach";
    dynamic.Events[0]->Data = std::make_shared<Pb::Game::DynamicEventData>();
    Game.Do(dynamic);
    // The ids match, so "beach" leaves this list and comes back below together with its offer c.
    // No refresh is needed in between.
    EXPECT_EQ(active(), "first:2 news:0 ");
    auto own = Offers.TryGetActiveDynamicEventOffers();
    ASSERT_TRUE(own);
    EXPECT_EQ(own->first->Id, "beach");
    EXPECT_THAT(IdsOf(own->second), ElementsAre("c"));
}

TEST_F(OfferTest, HeroesBringOffers) {
    HeroCardOffersAction cards;
    auto& card = AddRecord(cards.HeroCardOffers, &Pb::Game::HeroCardOffer::Id, "card");
    card.Enabled = card.ForcePopup = true;
    card.LinkedHeroCards = {"hero5", "hero2"};
    card.Offers = {Entry("all", {"a"})};
    Game.Do(cards);
    Offers.UpdateOffers();
    auto offers = Offers.TryGetHeroOffers(HeroDataId("hero2"));
    ASSERT_EQ(offers.size(), 1u);
    EXPECT_TRUE(offers[0]->ForcePopup);
    // The constructor gave this product the group Offer; seen through a hero card it has the
    // card's group and popup flag.
    EXPECT_EQ(offers[0]->Group, ProductGroup::HeroCardOffer);
    EXPECT_THAT(Offers.TryGetHeroOffers(HeroDataId("hero8")), IsEmpty());
    EXPECT_EQ(Offers.GetActiveOffers().size(), 2u);                         // one for each hero
}

TEST_F(OfferTest, AValueMayBeAnotherPrice) {
    // A copy, so the values set below do not reach the config.
    auto offer = *Game.Config().GetProduct(ProductId("a"));
    offer.OfferValue = "b";
    // "b" is the id of a product, so the text is that product's price in the store. "300%" names
    // no product and is shown as it stands.
    EXPECT_EQ(Offers.GetOfferValue(offer).Text, "4,99 €");
    EXPECT_TRUE(Offers.GetOfferValue(offer).ProductComparison);
    offer.OfferValue = "300%";
    EXPECT_EQ(Offers.GetOfferValue(offer).Text, "300%");
    EXPECT_FALSE(Offers.GetOfferValue(offer).ProductComparison);
}

}

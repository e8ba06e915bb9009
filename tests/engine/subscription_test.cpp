/*
 * Follows subscriptions from purchase to expiry by moving the game's clock. Buy completes a
 * purchase in the test store, and Check does what opening the menu does and keeps the question
 * shown in it; tests answer by calling entry 0 for yes or entry 1 for no. An ended boost starts a
 * callback that waits for the store's products before it speaks. That is why tests first sell
 * something in the store and then run the callback.
 */
#include "engine/config/config.h"
#include "engine/config/hero_data.h"
#include "engine/config/product_data.h"
#include "engine/messages/actions.h"
#include "engine/messages/game_events.h"
#include "engine/player/hero_collection.h"
#include "engine/player/records.h"
#include "engine/rules/arena/pvp_engine.h"
#include "engine/rules/heroes/party_engine.h"
#include "tests/support/replay.h"

#include <gmock/gmock.h>

using namespace Qor;
using namespace Qor::Engine;
using namespace Qor::Pb::Messages;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

// In seconds, and 64 bits wide because 30 days in milliseconds, 2,592,000,000, would not fit an
// int32_t.
constexpr int64_t day = 86'400;
// A HeroId without a text stands for an empty place in a party.
const HeroId none, h1("h1"), h2("h2"), h3("h3"), h4("h4"), h5("h5");

struct SubscriptionTest : testing::Test {
    TestGame Game;

    void Buy(const char* product) {
        Game.Store.Complete(product);
        Game.Told();
    }
    std::vector<std::string> Check() {
        Game.Do(ShopCheckSubscriptionsAction());
        question = Game.Last<InfoEvent>();
        return Game.Told();
    }
    std::string Said() const {
        // Each variable ends with a bar, so an empty or missing one would show in the comparison.
        std::string said;
        for (auto& variable : question->DescriptionVariables) said += Format("{0}|", variable);
        return said;
    }
    int32_t DaysLeft(const char* product) {
        return ValueOf(FindRecord(Game.Player().State().SubscriptionStatus, &Pb::Game::SubscriptionStatus::ItemId, std::string(product)),
                       &Pb::Game::SubscriptionStatus::Count);
    }
    std::shared_ptr<InfoEvent> question;
};

TEST_F(SubscriptionTest, BearsGemsOnceADay) {
    Buy("gemtree");
    int32_t gems = Game.Player().Gems();
    EXPECT_THAT(Check(), IsEmpty()); // the first ones came with the purchase
    // Only 23 hours have passed, yet new gems are ripe: what counts is the date and not a full
    // day. At 11:00 it is 13 hours to the next midnight.
    Game.Clock.Pass(day - 3600);     // 11:00 on the next day
    EXPECT_THAT(Check(), ElementsAre("Shop.DailyGems"));
    EXPECT_EQ(Said(), "40|29|The next 40 are ripe in 13h.|");
    // The first question is copied before the second Check replaces it. Both can then be answered,
    // but only one may pay: the gems rise by 40 once and a single claim is sent.
    auto first = question, second = (Check(), question); // the menu was opened twice
    first->Calls.at(0)();
    EXPECT_THAT(Game.Told(), ElementsAre("ShopClaimSubscriptionEvent"));
    second->Calls.at(0)();
    EXPECT_EQ(Game.Player().Gems(), gems + 40);
    EXPECT_EQ(DaysLeft("gemtree"), 29);
    EXPECT_EQ(Game.Requests.Of<C2S_ShopClaimSubscription>().size(), 1u);
    ExpectRepeatable(Game, [](TestGame& server) {
        server.Do(ShopCheckSubscriptionsAction());
        server.Last<InfoEvent>()->Calls.at(0)();
    });

    Game.Clock.Pass(27 * day);
    EXPECT_THAT(Check(), ElementsAre("Shop.DailyGems"));
    question->Calls.at(0)();
    // The count follows the calendar and not the visits: 29 - 27 = 2, although this is only the
    // second claim.
    EXPECT_EQ(DaysLeft("gemtree"), 2);
    Game.Told();
    Game.Clock.Pass(3 * day);
    EXPECT_THAT(Check(), ElementsAre("Shop.DailyGems.Last")); // days without a visit are lost
    question->Calls.at(0)();
    EXPECT_EQ(Game.Player().Gems(), gems + 3 * 40);
    EXPECT_EQ(DaysLeft("gemtree"), 0);
    Game.Told();
    Game.Clock.Pass(day);
    EXPECT_THAT(Check(), IsEmpty());
}

TEST_F(SubscriptionTest, AnEndedBoostIsOfferedAgainWhileItIsSold) {
    Buy("chesttimer");
    // The clock runs in milliseconds. One before the end the boost still holds, and the next one
    // ends it.
    Game.Clock.Now += 30 * day * 1000 - 1;
    EXPECT_THAT(Check(), IsEmpty());
    Game.Clock.Now++;
    EXPECT_THAT(Check(), ElementsAre("ShopClaimSubscriptionEvent"));
    EXPECT_EQ(DaysLeft("chesttimer"), 0);
    ExpectRepeatable(Game, [](TestGame& server) { server.Do(ShopCheckSubscriptionsAction()); });

    auto& renewal = Game.Callbacks.Started.at(0);
    EXPECT_TRUE(renewal.Step()); // the store has not said yet what it sells
    // The store now answers, but with gems1 alone. The boost is not on sale, so the player only
    // hears of its end and gets no offer to renew.
    Game.Store.Sell(Game.Config().GetProduct(ProductId("gems1")));
    Game.Run(std::move(renewal));
    EXPECT_THAT(Game.Told(), ElementsAre("Shop.ChestTimer.End"));
}

TEST_F(SubscriptionTest, PartiesShrinkAndGrowAgain) {
    auto& parties = *Game.Metagame().PartyEngine;
    parties.LoadParties();
    Game.Metagame().PvPEngine->LoadPvpParty();
    auto heroes = [&] { return parties.Parties()[0].Heroes(); };
    auto defenders = [&] { return Game.Metagame().PvPEngine->PvpParty().Heroes(); };
    // A detached copy, so that taking heroes out leaves the real party whole. Its cost becomes the
    // limit below, which h1 to h3 just meet once the bonus is gone.
    Party smaller = parties.Parties()[0].DetachedCopy();
    smaller.Remove(h4);
    smaller.Remove(h5);
    // The purchase comes before the limit is lowered, so the bonus is already running when the
    // five heroes depend on it.
    Buy("partysize");
    auto& product = *Game.Config().GetProduct(ProductId("partysize"));
    product.RewardPartySize = 100;
    Game.Config().playerLevelProgression.At(25).MaxPartyCost = smaller.Cost();
    Game.Store.Sell(Game.Config().GetProduct(ProductId("partysize")));

    Game.Clock.Pass(30 * day);
    Check();
    EXPECT_THAT(heroes(), ElementsAre(h1, h2, h3, none, none));
    EXPECT_THAT(defenders(), ElementsAre(h1, h2, h3, none, none));
    EXPECT_EQ(Game.Requests.All.back().MessageId, C2S_ShopClaimSubscription::MessageId);

    // The hero is lost while he is out of the party. When the party grows again, h4 returns and
    // the place of h5 must stay empty.
    Game.Player().HeroCollection().RemoveHero(h5, {});
    Game.Run(std::move(Game.Callbacks.Started.at(0)));
    Game.Settle();
    question = Game.Last<InfoEvent>();
    EXPECT_EQ(question->NotificationId.StringValue(), "Shop.PartySize.Renew");
    EXPECT_THAT(question->AdditionalDescriptions, ElementsAre(std::pair("YesButton", "4,99 €")));
    question->Calls.at(0)();
    Game.Settle();
    EXPECT_THAT(Game.Store.Wanted, ElementsAre("partysize"));
    Game.Store.Complete("partysize");
    EXPECT_THAT(heroes(), ElementsAre(h1, h2, h3, h4, none));
    EXPECT_THAT(defenders(), ElementsAre(h1, h2, h3, h4, none));

    Game.Clock.Pass(30 * day);
    Check();
    // The second expiry has started a callback of its own, hence index 1.
    Game.Run(std::move(Game.Callbacks.Started.at(1)));
    Game.Settle();
    Game.Last<InfoEvent>()->Calls.at(1)(); // no, thank you
    // After a no the larger party is forgotten, so even a later purchase leaves the three heroes
    // as they are.
    Game.Store.Complete("partysize");
    EXPECT_THAT(heroes(), ElementsAre(h1, h2, h3, none, none));
}

TEST(Subscriptions, LeaveADefenceToWhoeverReachesTheArenaLater) {
    // Without a defence there is nothing to shrink when the boost ends. That must not leave the
    // player with an empty party once the arena opens.
    TestGame game("veteran", [](auto& player) { player.PvpUnlocked = false, player.PvpParty = nullptr; });
    auto& pvp = *game.Metagame().PvPEngine;
    game.Metagame().PartyEngine->LoadParties();
    pvp.LoadPvpParty();
    game.Store.Complete("partysize");
    game.Clock.Pass(30 * day);
    game.Do(ShopCheckSubscriptionsAction());
    pvp.UnlockPvP();
    EXPECT_FALSE(pvp.PvpParty().IsEmpty());
}

}

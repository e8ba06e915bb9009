/*
 * Checks the shop from the action a player sends to the dialog, the event and the server request
 * that follow, with a fake store in place of the real one. ShopTest starts with almost no gems, so
 * that purchases run into the prompt for missing ones; the tests outside it use a player with
 * 6000. A purchase for money has several steps: the store is asked, completes or fails, and the
 * game then grants the goods and goes on with what was wanted. Many tests end with
 * ExpectRepeatable, which has the same deed done again on the server's side.
 */
#include "engine/config/config.h"
#include "engine/config/event_data.h"
#include "engine/config/globals.h"
#include "engine/config/notification_data.h"
#include "engine/config/product_data.h"
#include "engine/game/game_flow.h"
#include "engine/messages/actions.h"
#include "engine/messages/battle_events.h"
#include "engine/messages/game_events.h"
#include "engine/player/hero_collection.h"
#include "engine/rules/arena/pvp_engine.h"
#include "engine/rules/chests/daily_reward_engine.h"
#include "engine/rules/heroes/awaken_engine.h"
#include "engine/rules/shop/shop_engine.h"
#include "tests/support/log_lines.h"
#include "tests/support/replay.h"

#include <gmock/gmock.h>

using namespace Qor;
using namespace Qor::Engine;
using namespace Qor::Pb::Messages;
using testing::Contains;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

// What a dialog says: its id and its values.
std::vector<std::string> TextsOf(const NotificationDataId& id, const std::vector<Value>& variables) {
    // The id comes first, so one ElementsAre covers both which dialog was shown and what it says.
    std::vector<std::string> texts = {id.StringValue()};
    for (auto& variable : variables) texts.push_back(Format("{0}", variable));
    return texts;
}

// For dialogs inside and outside a battle alike, which have different types but the same two
// fields.
template<class Info>
std::vector<std::string> TextsOf(const std::shared_ptr<Info>& info) {
    return TextsOf(info->NotificationId, info->DescriptionVariables);
}

// Serves the purchases for gems and those for money, as both kinds of action name their product in
// the same field.
template<class Action>
Action Buy(const char* product) {
    Action action;
    action.ProductId = ProductId(product);
    return action;
}

// A player with 5 gems, fewer than the prices used here. Game is declared before Shop, because
// Shop refers to an engine that Game owns.
struct ShopTest : testing::Test {
    TestGame Game;
    ShopEngine& Shop = *Game.Metagame().ShopEngine;
    ProductData& Product(const char* id) { return *Game.Config().GetProduct(ProductId(id)); }

    ShopTest()
        : Game("veteran", [](auto& state) {
              state.FreeGems = 5;
              state.PaidGems = 0;
          }) {}
    // Puts both gem packs on sale with the amounts given. The one-time offer is switched off
    // because it doubles the first purchase of a pack, which would spoil the sums.
    void SellGems(int32_t small, int32_t large) {
        int32_t amounts[] = {small, large};
        for (int i = 0; i < 2; i++) {
            auto product = Game.Config().GetProduct(ProductId(i ? "gems2" : "gems1"));
            product->RewardGems = amounts[i];
            product->HasOneTimeOffer = false;
            Game.Store.Sell(product);
        }
    }
    // What the client does once it has shown a purchase.
    void GoOn() {
        // Held here before the events are cleared, since its callbacks are needed afterwards.
        // Clearing makes sure that a later Last finds only what the completion brings.
        auto finished = Game.Last<InAppPurchaseFinishedEvent>();
        Game.Events.clear();
        InAppPurchaseCompleteAction complete;
        complete.OnSuccessRoutine = finished->OnSuccessRoutine;
        complete.OnSuccessAction = finished->OnSuccessAction;
        Game.Do(complete);
    }
};

// Another server's data may lack any of them.
TEST_F(ShopTest, MissingPricesEndNothing) {
    // With plenty of gems a refusal can only come from the missing price. The balance is read
    // after the gift, so that it also shows that nothing was taken.
    Game.Player().GiveFreeGems(1000, {});
    int32_t gems = Game.Player().Gems();
    Game.Config().shop.Clear();
    auto isSold = [&](auto action) {
        // Without this, Last could find the result of the purchase before.
        Game.Events.clear();
        Game.Do(action);
        return Game.Last<ShopResultEvent>()->Success;
    };
    EXPECT_FALSE(isSold(ShopBuyFullEnergyAction()));
    EXPECT_FALSE(isSold(ShopBuyLootTicketsAction()));
    EXPECT_FALSE(isSold(ShopBuyIncreaseHeroLimitAction()));
    EXPECT_FALSE(isSold(ShopBuyDailyRewardAction()));
    EXPECT_EQ(Game.Player().Gems(), gems);
    EXPECT_TRUE(Game.Game.Flow().EnergyRequired(DungeonId("dung3"), 5, 0, false));         // whoever is tired still hears why he can't go

    auto& globals = *Game.Config().globals;
    // Empty lists must not be read at their first entry: the costs become 0, and the speech falls
    // back to the first one.
    for (auto* list : {&globals.AwakenGoldCosts, &globals.PvpRefreshOpponentsGoldCost, &globals.TinkererSpeechCounts}) list->clear();
    EXPECT_EQ(Game.Metagame().AwakenEngine->GetAwakenGoldCost(2), 0);
    globals.AwakenGoldCosts = {10, 20};
    EXPECT_EQ(Game.Metagame().AwakenEngine->GetAwakenGoldCost(2), 20) << "the last price stays";
    EXPECT_EQ(Game.Metagame().PvPEngine->GetPvPRefreshOpponentsCost(false), 0);
    EXPECT_EQ(Game.Metagame().GetRandomTinkererSpeech(TinkererSpeechType::Open), Game.Metagame().GetLocalization("tinkerer.speech.Open1"));
}

TEST_F(ShopTest, APurchaseOfMissingGemsGoesOnWithWhatWasWanted) {
    SellGems(100, 300);
    Product("bossenergy").PriceGems = 30;
    int32_t energy = Game.Player().GuildBossEnergy();
    // He has 5 of 30 gems, so 25 are missing and the pack of 100 is offered. The purchase itself
    // is refused at once, and nothing goes to the server until the gems are there.
    Game.Do(Buy<ShopBuyGuildBossEnergyAction>("bossenergy"));
    auto prompt = Game.Last<InfoEvent>();
    EXPECT_THAT(TextsOf(prompt), ElementsAre("NotEnoughGems", "30", "5"));
    EXPECT_EQ(prompt->InAppProduct->Config().Id.StringValue(), "gems1");
    auto refused = Game.Last<ShopBuyGuildBossEnergyEvent>();
    EXPECT_FALSE(refused->Success);
    EXPECT_EQ(refused->ReasonId, "NotEnoughGems");
    EXPECT_THAT(Game.Requests.All, IsEmpty());

    // The second button leads to the shop, the first starts the purchase. Told gives only what was
    // posted since it was last asked, so each button is checked alone.
    prompt->Calls[1]();
    EXPECT_THAT(Game.Told(), Contains("GoToShopEvent"));
    prompt->Calls[0]();
    EXPECT_THAT(Game.Told(), ElementsAre("InAppNotEnoughGemsEvent"));
    EXPECT_THAT(Game.Store.Wanted, ElementsAre("gems1"));
    // While gems1 is waiting, a further prompt turns into a notice of failure instead of a second
    // order.
    EXPECT_THAT(TextsOf(Shop.UseGemsNotification({.GemCost = 9, .AvailableGems = 5, .OnSuccessAction = {}, .OnSuccessRoutine = {}})),
                ElementsAre("Shop.PurchaseFailed", "Another in-app purchase already active."));

    // Completing grants the gems, and only after GoOn has answered for the client is the boss
    // energy bought: 5 + 100 - 30 leaves 75. The server must see the claim before the purchase, or
    // it would find too few gems.
    Game.Store.Complete("gems1");
    Game.Settle();
    GoOn();
    EXPECT_TRUE(Game.Last<ShopBuyGuildBossEnergyEvent>()->Success);
    EXPECT_FALSE(refused->Success); // what was posted stays as it was
    EXPECT_EQ(Game.Player().Gems(), 75);
    EXPECT_EQ(Game.Player().GuildBossEnergy(), energy + 5);
    ASSERT_EQ(Game.Requests.All.size(), 2u);
    EXPECT_EQ(Game.Requests.All[0].MessageId, C2S_InAppPurchaseClaim::MessageId);
    EXPECT_EQ(Game.Requests.All[1].MessageId, C2S_ShopBuyGuildBossEnergy::MessageId);
    EXPECT_FALSE(Game.Requests.All[1].StateBefore.IsSet()); // nothing has changed since the claim
}

TEST_F(ShopTest, ThePromptOffersTheSmallestPackThatIsEnough) {
    SellGems(100, 300);
    // Also on sale, but never the answer, since only the gem packs count here.
    Game.Store.Sell(Game.Config().GetProduct(ProductId("gemtree")));
    // A pack that fits exactly is enough, so 100 still gives gems1 and 101 moves on to gems2. If
    // even the largest is too small, as for 301, it is offered all the same.
    for (auto [missing, pack] : {std::pair(1, "gems1"), {100, "gems1"}, {101, "gems2"}, {301, "gems2"}})
        EXPECT_EQ(Shop.FindBestInAppProductForMissingGems(missing)->Config().Id.StringValue(), pack) << missing;
    Game.Store.Products.clear();
    EXPECT_THAT(TextsOf(Shop.UseGemsNotification({.GemCost = 9, .AvailableGems = 5, .OnSuccessAction = {}, .OnSuccessRoutine = {}})),
                ElementsAre("Shop.PurchaseFailed", "In-app purchases not enabled."));

    // A copy under an id of its own, giving 20 where the first gives 5. So 6 missing needs the
    // larger one, and 21 is beyond both.
    auto large = std::make_shared<ProductData>(Product("bossenergy"));
    large->Id = ProductId("bossenergy2");
    large->RewardBossEnergy = 20;
    Game.Config().AddProduct(large);
    for (auto [missing, pack] : {std::pair(1, "bossenergy"), {6, "bossenergy2"}, {21, "bossenergy"}}) // the smallest of those too small
        EXPECT_EQ(Shop.FindBestProductForBossEnergy(missing)->Id.StringValue(), pack) << missing;
    EXPECT_EQ(Shop.FindBestProductForPvPEnergy(1)->Id.StringValue(), "pvpenergy");
}

TEST_F(ShopTest, APurchaseDuringABattleEndsThere) {
    SellGems(100, 300);
    int successes = 0;
    std::shared_ptr<BattleInfoEvent> failure;
    UseGemsBattleNotificationData data;
    data.GemCost = 50;
    data.AvailableGems = 5;
    // Counts only and spends nothing, which is why the gems are still whole at the end.
    data.OnSuccessAction = [&] { successes++; };
    data.OnFailureAction = [&](auto notice) { failure = notice; };
    auto prompt = Shop.UseGemsBattleNotification(data);
    EXPECT_THAT(TextsOf(prompt), ElementsAre("NotEnoughGemsBattle", "50", "5"));
    // Touching twice must not order twice.
    for (int touches = 0; touches < 2; touches++) prompt->Calls.at(0)();
    EXPECT_THAT(Game.Store.Wanted, ElementsAre("gems1"));
    Game.Store.Fail("gems2", PurchaseError::UserCanceled); // not the one that waits
    EXPECT_EQ(failure, nullptr);
    Game.Told();
    // The failure goes to the battle's own callback. Outside it only the end of the purchase is
    // posted, with no dialog of its own.
    Game.Store.Fail("gems1", PurchaseError::UserCanceled);
    EXPECT_THAT(TextsOf(failure), ElementsAre("Shop.PurchaseFailed", "You changed your mind."));
    EXPECT_THAT(Game.Told(), ElementsAre("InAppPurchaseFinishedEvent"));
    // The same prompt works again after a failure. This time 5 + 100 gems are there, and the
    // earlier failure has left no second success behind.
    prompt->Calls.at(0)();
    Game.Store.Complete("gems1");
    EXPECT_EQ(successes, 1);
    EXPECT_EQ(Game.Player().Gems(), 105);
}

TEST_F(ShopTest, GoldAndHonorAreToldWhenTheyAreShort) {
    auto& row = Game.Config().shop.At(ShopDataId("IncreaseHeroLimit"));
    // Emptied first, so that no gem price remains beside the two set below. This also wipes the
    // id, which is therefore set again.
    row = {};
    row.Id = ShopDataId("IncreaseHeroLimit");
    ShopBuyIncreaseHeroLimitAction action;
    action.Amount = 3;
    // The price is for one, so three cost 300000. Both are too dear, but gold is looked at first;
    // honor is named once gold costs nothing.
    row.GoldCost = row.HonorCost = 100'000; // he has 250000 and 5000
    Game.Do(action);
    EXPECT_THAT(TextsOf(Game.Last<InfoEvent>()), ElementsAre("NotEnoughGold", "300000", "250000"));
    row.GoldCost = 0;
    Game.Do(action);
    EXPECT_THAT(TextsOf(Game.Last<InfoEvent>()), ElementsAre("NotEnoughHonor", "300000", "5000"));
    EXPECT_EQ(Game.Last<ShopResultEvent>()->ReasonId, "NotEnoughHonor");
    EXPECT_THAT(Game.Requests.All, IsEmpty());
}

TEST_F(ShopTest, AnEventThatIsOverSellsNoEntries) {
    ShopBuyEventEntryAction entry;
    entry.EventId = EventDataId("GoldRush");                                // until Thursday
    // He has only 5 gems, yet he hears about the event and not about gems, so the event is checked
    // before the price.
    Game.Do(entry);
    EXPECT_THAT(TextsOf(Game.Last<InfoEvent>()), ElementsAre("Liveops.NoActiveEvents"));
    EXPECT_FALSE(Game.Last<ShopBuyExtraEntryEvent>()->Success);
    EXPECT_THAT(Game.Requests.All, IsEmpty());
}

// --- what is sold for gems ---

TEST(Shop, SellsForGemsAsTheServerRepeatsIt) {
    // Goods reads the amount that the purchase should raise, before and after, and Gained is the
    // difference expected.
    struct Case {
        const char* Name;
        std::function<void(TestGame&)> Buy;
        uint32_t Request;
        int32_t Price;
        std::function<int32_t(TestGame&)> Goods;
        int32_t Gained;
    };
    ShopBuyEventEntryAction entry;
    entry.EventId = EventDataId("Training");
    ShopBuyIncreaseHeroLimitAction slots;
    slots.Amount = 2;
    // The action is captured by value, because the function returned is called long after the
    // argument is gone.
    auto doing = [](auto action) { return [action](TestGame& game) { game.Do(action); }; };
    // Two lots of hero slots are bought, so 60 gems and 10 slots are for both together. What a
    // chest holds is drawn, so its row only asks whether there is more gold than the 250000 at the
    // start: 0 before, 1 after.
    const Case cases[] = {
        {"energy", doing(ShopBuyFullEnergyAction()), C2S_ShopBuyFullEnergy::MessageId, 50,
         [](auto& game) { return game.Player().Energy(); }, 50},
        {"loot tickets", doing(ShopBuyLootTicketsAction()), C2S_ShopBuyLootTickets::MessageId, 40,
         [](auto& game) { return game.Player().LootTickets(); }, 20},
        {"event entry", doing(entry), C2S_ShopBuyExtraEntry::MessageId, 20,
         [](auto& game) { return game.Player().EventEntriesBought(EventDataId("Training")); }, 1},
        {"hero slots", doing(slots), C2S_ShopBuyIncreaseHeroLimit::MessageId, 60,
         [](auto& game) { return game.Player().HeroCollection().CollectionLimit(); }, 10},
        {"boss energy", doing(Buy<ShopBuyGuildBossEnergyAction>("bossenergy")), C2S_ShopBuyGuildBossEnergy::MessageId, 40,
         [](auto& game) { return game.Player().GuildBossEnergy(); }, 5},
        {"PvP energy", doing(Buy<ShopBuyPvPEnergyAction>("pvpenergy")), C2S_ShopBuyPvPEnergy::MessageId, 40,
         [](auto& game) { return game.Player().PvPEnergy(); }, 5},
        {"chest", doing(Buy<ShopBuyChestAction>("chestsmall")), C2S_ShopBuyChest::MessageId, 90,
         [](auto& game) { return int32_t(game.Player().Gold() > 250'000); }, 1},
    };
    for (auto& test : cases) {
        SCOPED_TRACE(test.Name);
        // A new game for each row, so that prices and counts don't depend on the rows before.
        TestGame game;
        int32_t goods = test.Goods(game);
        test.Buy(game);
        EXPECT_EQ(game.Player().Gems(), 6000 - test.Price);
        EXPECT_EQ(test.Goods(game), goods + test.Gained);
        EXPECT_TRUE(game.Last<ShopResultEvent>()->Success);
        ASSERT_EQ(game.Requests.All.size(), 1u);
        EXPECT_EQ(game.Requests.All[0].MessageId, test.Request);
        ExpectRepeatable(game, test.Buy);
    }
}

TEST(Shop, NewOpponentsAreFoundForGold) {
    auto refresh = [](TestGame& game) { game.Do(ShopBuyPvPOpponentsRefreshAction()); };
    TestGame game, dear;
    refresh(game);                                                          // the first time nothing is asked for it
    EXPECT_EQ(game.Player().Gold(), 250'000);
    EXPECT_FALSE(game.Requests.Last<C2S_PvPRefreshOpponents>().WithGems);
    ExpectRepeatable(game, refresh);
    // The first entry is the price of the first refresh, so here even that one costs gold.
    dear.Config().globals->PvpRefreshOpponentsGoldCost = {500};
    refresh(dear);
    EXPECT_EQ(dear.Player().Gold(), 250'000 - 500);
}

TEST(Shop, RefillsCostMoreUntilTheNextGameDay) {
    TestGame game;
    auto& shop = *game.Metagame().ShopEngine;
    auto& prices = game.Config().shop;
    prices.At(ShopDataId("FullEnergy")).GemCost = 30;
    prices.At(ShopDataId("EnergyIncremental")).GemCost = 10;
    // The price is 30 plus 10 for each refill bought, counting three at most: 30, 40, 50, 60 and
    // then 60 again. The number of refills itself goes on to 5.
    game.Config().globals->EnergyRefillCap = 3;
    std::vector<int32_t> paid;
    for (int i = 0; i < 5; i++) {
        int32_t gems = game.Player().Gems();
        game.Do(ShopBuyFullEnergyAction());
        paid.push_back(gems - game.Player().Gems());
    }
    EXPECT_THAT(paid, ElementsAre(30, 40, 50, 60, 60));
    EXPECT_EQ(game.Player().RefillsBoughtRaw(), 5);

    // A game day now begins at 08:00 UTC. A last reset one minute before that is due again the
    // same morning, one a second after it only the next day.
    game.Config().globals->UtcOffset = 8;
    constexpr int64_t midnight = 1'767'225'600'000, hour = 3'600'000, day = 24 * hour; // 2026-01-01
    for (auto [last, next] :
         {std::pair(midnight + 8 * hour - 60'000, midnight + 8 * hour), {midnight + 8 * hour + 1000, midnight + day + 8 * hour}}) {
        game.Player().SetRefillPriceResetTimestamp(last);
        shop.UpdateRefreshTimes();
        EXPECT_EQ(shop.NextRefillPriceResetTime(), next);
    }
    // At the exact moment the reset is not due yet: one second is still shown and nothing is sent.
    // The requests of the five refills are cleared first, so that the check sees only this call.
    game.Clock.Now = shop.NextRefillPriceResetTime();
    game.Requests.All.clear();
    shop.TryResetRefillPrice();
    EXPECT_EQ(shop.SecondsUntilRefillPriceReset(), 1);
    EXPECT_THAT(game.Requests.All, IsEmpty());
    // It is now just past 08:00 on January 5. Days that were missed are passed over in one reset,
    // so the next is on January 6, five days and eight hours after the midnight above.
    game.Clock.Now += 3 * day + 1;
    shop.TryResetRefillPrice();
    EXPECT_EQ(shop.NextRefillPriceResetTime(), midnight + 5 * day + 8 * hour);
    EXPECT_EQ(shop.EnergyRefillPrice(), 30);
    // The request carries the time of the reset, so that the server works out the same day.
    EXPECT_EQ(game.Requests.Last<C2S_ShopResetRefillPrice>().Time->MillisecondsSinceEpoch, game.Clock.Now);
    ExpectRepeatable(game, [](TestGame& server) { server.Metagame().ShopEngine->TryResetRefillPrice(); });
}

TEST(Shop, ADayThatCantBeClaimedCostsNothing) {
    // Gives back the deed instead of doing it, since it is needed both for this game and for
    // ExpectRepeatable.
    auto buy = [](int32_t day) {
        ShopBuyDailyRewardAction action;
        action.Day = day;
        return [action](TestGame& game) { game.Do(action); };
    };
    TestGame game;
    game.Clock.Pass(5 * 86'400);
    auto& rewards = *game.Metagame().DailyRewardEngine;
    // Day 1 is claimed for nothing, which makes day 2 the next one that can be bought.
    ASSERT_TRUE(rewards.TryClaimDailyReward(1));
    buy(2)(game);
    EXPECT_EQ(rewards.DailyRewardDaysClaimed(), 2);
    EXPECT_EQ(game.Player().Gems(), 6000 - 50);
    ExpectRepeatable(game, buy(2));
    // Day 2 is claimed by now and day 20 lies far ahead. Both must be refused before gems are
    // taken or a request is made, so balance and count stay the same.
    size_t requests = game.Requests.All.size();
    buy(2)(game); // from a second dialog
    buy(20)(game);
    EXPECT_FALSE(game.Last<ShopBuyDailyRewardEvent>()->Success);
    EXPECT_EQ(game.Player().Gems(), 6000 - 50);
    EXPECT_EQ(game.Requests.All.size(), requests);
}

// --- what is sold for money ---

TEST(Shop, PurchasesForMoneyAreRepeatedByTheServer) {
    for (auto* product : {"gems1", "starterpack", "gemtree", "chesttimer", "partysize"}) {
        SCOPED_TRACE(product);
        TestGame game;
        // The store completes without having been asked, as it does with a purchase left over from
        // before. Each game is new, so its order is the first.
        game.Store.Complete(product);
        EXPECT_EQ(game.Requests.Last<C2S_InAppPurchaseClaim>().TransactionId.Get(), "order 1");
        ExpectRepeatable(game, [&](TestGame& server) { server.Store.Complete(product); });
    }
}

TEST(Shop, PurchasesOfAnEarlierRunAreGrantedAndTold) {
    TestGame game;
    // Drops what was posted at the start, so that the list further down holds the purchases alone.
    game.Told();
    game.Store.Complete("gems1");
    EXPECT_EQ(game.Player().Gems(), 6000 + 2 * 80); // the first of its kind is doubled
    game.Settle();
    auto notice = game.Last<InfoEvent>();
    EXPECT_EQ(FormatValues(game.Game.TryGetNotificationData(notice->NotificationId)->Description(), notice->DescriptionVariables),
              "Your purchase has arrived: 160 gems.");
    // The doubling is used up, so this pack brings 80: 240 in all. The money spent below is still
    // 99 for each, as the doubled one cost no more.
    game.Store.Complete("gems1");
    EXPECT_EQ(game.Player().Gems(), 6000 + 3 * 80);
    game.Store.Complete("starterpack");
    // Gems are told by their amount. The starter pack uses the second text, which names the
    // product, and its hero adds an event to the list.
    EXPECT_THAT(game.Told(), ElementsAre("Shop.UnclaimedPurchases", "InAppPurchaseFinishedEvent", "Shop.UnclaimedPurchases",
                                         "InAppPurchaseFinishedEvent", "HeroCollectionUpdatedEvent", "Shop.UnclaimedPurchases2",
                                         "InAppPurchaseFinishedEvent"));
    EXPECT_EQ(game.Player().State().DollarCentsSpent, 99 + 99 + 499);
    size_t requests = game.Requests.All.size();
    LogLines errors;
    // A product that the game doesn't know can't be granted. The answer is false and nothing is
    // claimed from the server.
    EXPECT_FALSE(game.Store.Complete("gone")); // kept by the store
    EXPECT_EQ(game.Requests.All.size(), requests);
}

TEST(Shop, AnOfferOfAnEarlierRunIsToldByTheNameThatItBrought) {
    TestGame game;
    auto offer = std::make_shared<Pb::Config::Product>();
    offer->Config = std::make_shared<Pb::Config::ProductConfig>();
    offer->Config->Id = "cart", offer->Config->Group = "Offer";
    // The locale must be the one that AddOffers is given below, as the name shown is taken from
    // this entry.
    auto& texts = *offer->Localizations.emplace_back(std::make_shared<Pb::Config::ProductLocalization>());
    texts.Locale = "EN", texts.Name = "Harvest Cart";
    game.Config().AddOffers({offer}, "EN");
    game.Store.Complete("cart");
    game.Settle();
    EXPECT_THAT(TextsOf(game.Last<InfoEvent>()), ElementsAre("Shop.UnclaimedPurchases2", "Harvest Cart"));
}

TEST(Shop, SellsOneThingForMoneyAtATime) {
    TestGame game;
    game.Do(Buy<InAppPurchaseProductAction>("gems1"));
    // Refused because gems1 is still waiting, and the store is never asked for it. Once the first
    // is canceled the way is free, and the same purchase gets through.
    game.Do(Buy<InAppPurchaseProductAction>("gems2"));
    EXPECT_THAT(TextsOf(game.Last<InfoEvent>()), ElementsAre("Shop.PurchaseFailed", "Another in-app purchases already in progress."));
    EXPECT_THAT(game.Store.Wanted, ElementsAre("gems1"));
    game.Store.Fail("gems1", PurchaseError::Canceled);
    game.Settle();
    EXPECT_EQ(game.Last<InAppPurchaseFinishedEvent>()->ReasonId, "Shop.PurchaseFailed");
    game.Do(Buy<InAppPurchaseProductAction>("gems2"));
    EXPECT_THAT(game.Store.Wanted, ElementsAre("gems1", "gems2"));
}

TEST(Shop, ForgetsTheStoreWithTheLogin) {
    // A weak pointer, so that the test itself doesn't keep the listener alive. It must be gone
    // when the game is, or a later purchase would reach a player who has left.
    std::weak_ptr<IPurchaseListener> rules;
    {
        TestGame game;
        rules = game.Store.Rules;
        EXPECT_FALSE(rules.expired());
    }
    EXPECT_TRUE(rules.expired());
}

}

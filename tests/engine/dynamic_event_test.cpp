/*
 * Tests events of limited time whose content comes from the server: quests fed by points, a shop
 * paid in points or gems, and a reward that is requested at intervals. The fixture builds an event
 * and the player's points, a test alters them, and Receive hands both to the game as an update.
 * The engine keeps the points object it is handed, so a later change to Points shows without
 * another Receive. Purchases go out as requests, and in the points shop the buyer's callback waits
 * for the response.
 */
#include "engine/rules/events/dynamic_event_engine.h"

#include "engine/messages/actions.h"
#include "engine/player/records.h"
#include "tests/support/replay.h"

#include <gmock/gmock.h>

using namespace Qor;
using namespace Qor::Engine;
using namespace Qor::Pb::Messages;
using testing::ElementsAre;
using testing::IsEmpty;
using EventPoints = Pb::Game::DynamicEventPoints;
using QuestPoints = Pb::Game::QuestPoints;
using EventType = Pb::Game::DynamicEventData::EventType;

namespace {

constexpr int64_t anHour = 3'600'000;

// An event of three days that began a day ago: two quests for shells, one for pearls, and a shop.
struct DynamicEventTest : testing::Test {
    TestGame Game;
    DynamicEventEngine& Engine = *Game.Metagame().DynamicEventEngine;
    std::shared_ptr<Pb::Game::DynamicEvent> Event = std::make_shared<Pb::Game::DynamicEvent>();
    std::shared_ptr<EventPoints> Points = std::make_shared<EventPoints>();

    DynamicEventTest() {
        Event->Id = Points->EventId = "beach";
        Event->Start = Game.Clock.Now - 24 * anHour;
        Event->End = Game.Clock.Now + 48 * anHour;
        Event->Data = std::make_shared<Pb::Game::DynamicEventData>();
        for (auto [id, points, cost] : {std::tuple("few", "shells", 10), {"many", "shells", 50}, {"rare", "pearls", 1}}) {
            auto& quest = AddRecord(Event->Data->Quests, &Pb::Game::DynamicEventQuest::QuestId, id);
            quest.PointsId = points;
            quest.CompletionCost = cost;
        }
        auto& item = AddRecord(Event->Data->ShopItems, &Pb::Game::DynamicEventShopItem::Id, "towel");
        item.PointsId = "shells";
        item.Cost = 15;
        item.Limit = 2;
    }
    void Give(const char* points, int64_t amount) { Engine.GiveEventPoints("beach", points, amount); }
    void Receive() {
        DynamicEventUpdateAction update;
        update.Events = {Event};
        update.PlayerEventPoints = {Points};
        Game.Do(update);
        // The events of the update are dropped, so that a later Told returns what the test itself
        // has caused.
        Game.Told();
    }
};

TEST_F(DynamicEventTest, PointsCompleteQuests) {
    Receive();
    auto quests = [&] {
        std::string text;
        for (auto* quest : {"few", "many", "rare", "bonus"})
            text += Format("{0}{1} ", Engine.GetQuestProgress("beach", quest), Engine.IsQuestCompleted("beach", quest) ? "!" : "");
        return text;
    };
    EXPECT_EQ(quests(), "0 0 0 0 ");
    Give("shells", 49);
    // The same 49 shells count for both few and many, as quests do not use points up. The bonus
    // counts the quests that are done, and it is complete when all three are.
    EXPECT_EQ(quests(), "49! 49 0 1 ");
    Points->ClaimedQuests = {"few", "rare"};                                // the server has rewarded them
    // A claimed quest reads as done at exactly its cost, whatever the points say: few falls from
    // 49 to 10, and rare shows 1 without a pearl and lifts the bonus to 2.
    EXPECT_EQ(quests(), "10! 49 1! 2 ");
    Give("shells", 1);
    EXPECT_EQ(quests(), "10! 50! 1! 3! ");
    EXPECT_FALSE(Engine.IsQuestCompleted("mountain", "few"));
}

TEST_F(DynamicEventTest, AQuestMayHaveTheNameOfTheBonus) {
    // The pearl quest takes the name. One pearl is its whole cost, yet the name still answers for
    // the bonus: 1 of 3 done, and complete once 50 shells have finished the two others.
    Event->Data->Quests.back()->QuestId = "bonus";
    Receive();
    Give("pearls", 1);
    EXPECT_EQ(Engine.GetQuestProgress("beach", "bonus"), 1);
    EXPECT_FALSE(Engine.IsQuestCompleted("beach", "bonus"));
    Give("shells", 50);
    EXPECT_TRUE(Engine.IsQuestCompleted("beach", "bonus"));
}

TEST_F(DynamicEventTest, ShopTakesPoints) {
    Event->Data->Type = EventType::Shop;
    Receive();
    std::string answers;
    auto buy = [&](const char* event, const char* item) {
        return Engine.TryBuyEventItem(event, item, [&](bool success) { answers += success ? 'y' : 'n'; });
    };
    Give("shells", 44);
    EXPECT_FALSE(buy("mountain", "towel"));
    EXPECT_FALSE(buy("beach", "umbrella"));
    // True means that the request is on its way. The callback waits for the response, while the
    // two refusals above called it at once with false.
    EXPECT_TRUE(buy("beach", "towel"));
    EXPECT_EQ(answers, "nn");
    Game.Do(DynamicEventBuyItemResponse());
    EXPECT_EQ(answers, "nny");
    EXPECT_TRUE(buy("beach", "towel"));
    // 44 - 2 * 15. The second purchase has no response yet, so the points are taken with the
    // request.
    EXPECT_EQ(Engine.GetAvailableEventPoints("beach", "shells"), 14);
    EXPECT_FALSE(buy("beach", "towel"));                                    // two are the limit
    EXPECT_THAT(Game.Told(), IsEmpty());
    Event->Data->ShopItems[0]->Limit = 1;                                   // lowered: none is left, rather than any number
    Receive();
    EXPECT_EQ(Engine.GetEventItemAvailableCount("beach", "towel"), 0);
    // A limit of 0 is no limit, so the purchase gets as far as the price and fails there: 14
    // shells against 15.
    Event->Data->ShopItems[0]->Limit = 0;
    Receive();
    EXPECT_FALSE(buy("beach", "towel"));
    EXPECT_THAT(Game.Told(), ElementsAre("NotEnoughEventPoints"));
    // An event is over at the very moment of its End, so this purchase is refused too and the
    // requests stay at two.
    Event->End = Game.Clock.Now;
    Receive();
    EXPECT_FALSE(buy("beach", "towel"));
    EXPECT_EQ(Game.Requests.Of<C2S_DynamicEventBuyItem>().size(), 2u);
}

TEST_F(DynamicEventTest, ShopTakesGems) {
    Event->Data->Type = EventType::GemShop;
    // In a gem shop the cost of 15 is taken in gems and the PointsId plays no part: no shells are
    // given in this test.
    Receive();
    auto buy = [](TestGame& game) { return game.Metagame().DynamicEventEngine->TryBuyEventItem("beach", "towel", [](bool) {}); };
    int32_t gems = Game.Player().Gems();
    EXPECT_TRUE(buy(Game));
    EXPECT_EQ(Game.Player().Gems(), gems - 15);
    // The other game has not received the event, so the update has to come before the purchase.
    ExpectRepeatable(Game, [&](TestGame& server) {
        DynamicEventUpdateAction update;
        update.Events = {Event};
        server.Do(update);
        buy(server);
    });
    Game.Player().TryConsumeGems(Game.Player().Gems(), {});
    EXPECT_FALSE(buy(Game));
    // A purchase that fails for want of gems leaves the stock alone: 2 - 1 = 1.
    EXPECT_EQ(Engine.GetEventItemAvailableCount("beach", "towel"), 1);
}

// One for every twelve hours since the event began.
TEST_F(DynamicEventTest, AsksForADailyReward) {
    auto& daily = *(Event->Data->DailyReward = std::make_shared<Pb::Game::DynamicEventDailyReward>());
    auto asks = [&](int64_t lastCreated, int32_t interval = 12) {
        Points->DailyRewardLastCreated = lastCreated;
        daily.IntervalHours = interval;
        // Cleared before Receive, because the update itself makes the engine ask.
        Game.Requests.All.clear();
        Receive();
        return Game.Requests.Of<C2S_DynamicEventCreateDailyReward>().size() == 1;
    };
    EXPECT_FALSE(asks(0));
    daily.Reward = std::make_shared<Pb::Game::Voucher>();
    EXPECT_TRUE(asks(0));
    // The event is 24 hours old, so a new stretch of 12 hours begins right now. A reward made a
    // millisecond ago belongs to the stretch before, one made now does not.
    EXPECT_TRUE(asks(Game.Clock.Now - 1));
    EXPECT_FALSE(asks(Game.Clock.Now));
    // Without an interval there is one reward for the whole event, asked for as long as none was
    // created.
    EXPECT_TRUE(asks(0, 0));
    EXPECT_FALSE(asks(1, 0));
    // The event has not begun yet, and that outweighs the missing reward, which made the engine
    // ask before.
    Event->Start = Game.Clock.Now + 1;
    EXPECT_FALSE(asks(0));
}

}

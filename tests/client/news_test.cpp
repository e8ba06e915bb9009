/*
 * Plays the news window, the offers and the live events by taps on a game that starts from the
 * "champion" state. Some tests change the game's own data in place to get a rare case, and do so
 * before the window concerned reads it. Offers depend on the store, so tests that need them call
 * OpenStore after Begin.
 */
#include "client/screens/events/dynamic_event_client.h"
#include "client/screens/menu/client_link_handler.h"
#include "client/screens/menu/liveops.h"
#include "client/screens/menu/liveops_event_list.h"
#include "client/visuals/marker_manager.h"
#include "engine/config/event_data.h"
#include "engine/config/product_data.h"
#include "engine/messages/game_events.h"
#include "engine/player/player.h"
#include "engine/rules/events/dynamic_event_engine.h"
#include "engine/rules/heroes/hero_search_engine.h"
#include "engine/rules/shop/offer_engine.h"
#include "platform/ui/text.h"
#include "protocol/messages.h"
#include "tests/support/played_battle.h"

#include <gmock/gmock.h>

using namespace Qor::Engine;
using namespace testing;

struct News : PlayedBattle {
    News() : PlayedBattle("champion") {}
};

TEST_F(News, OpensByItselfOnceADay) {
    // Has to be set before Begin, so that the game starts with news still unread.
    KnowsTheNews = false;
    Begin();
    auto isOpen = [&] { return Hub->ScreenHandler->IsWindowOpen(ScreenType::Liveops); };
    ASSERT_TRUE(Stage.RunUntil(isOpen, 5));
    Stage.Run(0.6);
    // Touches a point of the screen and not a named object, so the touch goes to whatever lies on
    // top there. The news has just come up over the button and must not take this touch as its
    // own.
    Stage.TapAt(Qor::Platform::Onlooker(Stage.World).MiddleOf(Stage.At("EventButton")));
    Stage.Run(1);
    EXPECT_TRUE(isOpen()) << "the touch was meant for what was there before";
    Stage.PressBack();
    // Long enough to see that the news does not come back by itself once it has been closed.
    Stage.Run(3);
    EXPECT_FALSE(isOpen());
    Stage.Tap("LiveopsButton");                                             // it can always be read again
    Stage.Run(1);
    EXPECT_TRUE(isOpen());
}

TEST_F(News, ThatOpenedByThemselvesGetTheirOffersWithTheStoresPrices) {
    KnowsTheNews = false;
    Begin();
    ASSERT_TRUE(Stage.RunUntil([&] { return Hub->ScreenHandler->IsWindowOpen(ScreenType::Liveops); }, 5));
    ASSERT_EQ(Stage.At("Liveops/TabButtons").ChildCount(), 1u);
    // The products get their prices while the window is already open, and the second tab has to
    // appear without opening it anew.
    for (auto& product : Game.Configs().Products)
        if (product->Type == ProductType::Money) World.Store.Sell(product);
    Stage.Run(2);
    EXPECT_EQ(Stage.At("Liveops/TabButtons").ChildCount(), 2u);
}

TEST_F(News, AFingerTurnsThePages) {
    Begin();
    Stage.Run(1);
    OpenStore();
    Stage.Tap("LiveopsButton");
    Stage.Run(1);
    EXPECT_EQ(Hub->MarkerManager->Count("LiveopsEvents"), 0) << "those that never open by themselves were seen, too";
    auto first = Meta().Liveops->ShownEvent();
    // The drag to the left must leave the first page and the one to the right must return to it,
    // so the shown event equals the first just when the way is positive.
    for (float way : {-300.0f, 300.0f}) {
        Stage.Drag("Liveops/TabScreens", {{way / 2, 0}, {way, 0}});
        Stage.Run(1);
        EXPECT_EQ(Meta().Liveops->ShownEvent() == first, way > 0);
    }
    for (auto& event : Game.Metagame().OfferEngine->GetActiveLiveOpsEvents()) EXPECT_NE(event->Id, "sale") << "is for beginners";
}

TEST_F(News, GiveAnOfferTheSameEndAsTheShop) {
    Begin();
    Stage.Run(1);
    OpenStore();
    auto& offers = *Game.Metagame().OfferEngine;
    ASSERT_THAT(offers.GetActiveCarouselOffers(), Not(IsEmpty()));
    // The same offer is reached by two ways, through the list and by its id, and both must give
    // one end, or the news and the shop would count down differently.
    for (auto& offer : offers.GetActiveOffers()) EXPECT_EQ(offer->EndDate, offers.GetOffer(offer->Id)->EndDate) << offer->Id.StringValue();
    auto ways = Game.Metagame().HeroSearchEngine->FindHeroSources(HeroDataId("LightWren2"));
    EXPECT_EQ(std::ranges::count_if(ways, [](auto& way) { return std::holds_alternative<HeroSourceInfo::Offer>(way.Kind); }), 1) << "wherever it is shown";
}

TEST_F(News, SayWhenTheLastOfThemHasEnded) {
    Begin();
    Stage.Run(1);
    Stage.Tap("LiveopsButton");
    Stage.Run(1);
    int64_t now = World.Clock.Time();
    // The events are still live when their range is cut and run out a moment later, so the last of
    // them ends in front of the player. The window then has to close and leave a notification.
    for (auto& event : Game.Metagame().OfferEngine->GetActiveLiveOpsEvents()) const_cast<LiveopsEventData&>(*event).Range = DateRange(now - 1000, now + 1000);
    EXPECT_TRUE(Stage.RunUntil([&] { return bool(Hub->NotificationHandler->TryGetNotification(NotificationDataId("Liveops.NoActiveEvents"))); }, 10));
    EXPECT_FALSE(Hub->ScreenHandler->IsWindowOpen(ScreenType::Liveops));
}

TEST_F(News, AreOpenedFromAList) {
    Begin();
    Stage.Run(1);                                                           // they come a little later
    auto& content = Stage.World.The<Qor::Platform::Content>();
    // Builds a small dialog around the list itself, so the list is tried outside the screens that
    // hold it. Init comes after Make, since the list has to exist first.
    content.AddFile("news.xml", R"(<content><box id="News"><longlist name="List" dock="top" h="400"><LiveopsEventList/></longlist></box></content>)");
    content.Make("News", Hub->DialogCanvas).Search("List")->Get<Qor::Client::LiveopsEventList>()->Init();
    Stage.Run(1);
    EXPECT_EQ(Stage.At("ListRow/Title").Get<Qor::Platform::Text>()->GetText(), "Chests for Gems");
    Stage.Tap("ListRow");
    Stage.Run(1);
    EXPECT_EQ(Meta().Liveops->ShownEvent(), "fair");
}

TEST_F(News, EachLiveEventTellsItsTimeFromTheStart) {
    Begin();
    Stage.Run(1);
    Stage.Tap("DynamicEventButton");
    ASSERT_TRUE(Stage.RunUntil([&] { return Hub->ScreenHandler->IsWindowOpen(ScreenType::DynamicEvents); }));
    for (int i = 0; i < 5; i++) Stage.Frame();                              // a row comes in each frame
    auto& rows = Stage.At("DynamicEvents/EventList/Content");
    ASSERT_GT(rows.ChildCount(), 2u);
    // Rows further down count too: none may wait for a later update to fill in its time.
    for (auto& row : rows.Children()) EXPECT_NE(row->Search("Timer/Timer")->Get<Qor::Platform::Text>()->GetText(), "");
}

TEST_F(News, TheBadgeCountsLiveEventsAsSoonAsTheyAreKnown) {
    Begin();
    Stage.Run(1);
    auto& badge = *Stage.At("DynamicEventButton").Get<Qor::Client::Marker>()->MarkerObject;
    badge.SetActive(false);                                                 // as after a login whose events come last
    Game.Events().Post(std::make_shared<DynamicEventsInitEvent>());
    Stage.Run(0.1);
    EXPECT_TRUE(badge.ActiveSelf());
    // An empty record is a valid message without any events, so the badge that the event before
    // had switched on must go off again.
    Messages.OnMessage(Qor::Pb::Messages::S2C_DynamicEventUpdate::MessageId, "");
    Stage.Run(0.1);
    EXPECT_FALSE(badge.ActiveSelf()) << "now there are none";
}

TEST_F(News, ALinkLeadsToTheOffersOfALiveEvent) {
    Begin();
    Stage.Run(1);
    auto follow = [&] {
        EXPECT_TRUE(Meta().ClientLinkHandler->TryHandle(Qor::Client::DynamicEventOffersLink()));
        Stage.Run(1);
    };
    // The same link is followed twice. Before the store is open it can lead no further than the
    // list of events, and afterwards it reaches the offers.
    follow();
    EXPECT_TRUE(CanTap("DynamicEventListItem")) << "the events, as long as there are no offers";
    EXPECT_FALSE(Stage.At("DynamicEvents/OfferPanel").Active());
    OpenStore();
    follow();
    EXPECT_TRUE(CanTap("OfferList/BuyButton"));
}

TEST_F(News, WhoHasTooFewGemsForAFairIsOfferedSome) {
    Begin();
    OpenStore();
    // Leaves exactly 39 gems, whatever the player had: of 500, 461 are taken.
    Game.Player().TryConsumeGems(Game.Player().Gems() - 39, {});
    Stage.Tap("DynamicEventButton");
    Stage.Run(1);
    Meta().DynamicEventClient->OpenQuestPanel("gemfair");
    Stage.Run(1);
    Stage.Tap("EventShopUILayout/BuyButton");
    Stage.Run(1);
    Stage.Tap("YesButton");
    Stage.Run(1);
    Stage.Tap("NotEnoughGems/ProductItem/WantedCard");
    // The store reports the wanted gems as paid. The purchase at the fair that was waiting for
    // them has to go on by itself, as nothing more is tapped before the message is looked for.
    World.Store.Complete(World.Store.Wanted.at(0));
    Stage.Run(1);
    EXPECT_EQ(Sent<Qor::Pb::Messages::C2S_DynamicEventBuyItem>(), "a");
}

TEST_F(News, AllThingsThatAreSoldTogetherAreSeenInTheQuestion) {
    Begin();
    Stage.Tap("DynamicEventButton");
    Stage.Run(1);
    auto& goods = *Game.Metagame().DynamicEventEngine->TryGetEvent("market")->ShopItems.at(0).Reward;
    // Five kinds are set here, and the sixth entry expected below comes from what the reward held
    // already. The panel is opened afterwards, so it shows the changed reward.
    goods.Gold = goods.Gems = goods.Energy = goods.PvpPoints = goods.RareSummons = 10;
    Meta().DynamicEventClient->OpenQuestPanel("market");
    Stage.Run(1);
    Stage.Tap("EventShopUILayout/BuyButton");
    Stage.Run(1);
    auto &dialog = Stage.At("DynamicEvent.Shop.Confirmation/Content"), &things = *dialog.Search("Rewards");
    ASSERT_EQ(things.ChildCount(), 6u);
    // The left edge of the first thing is carried over into the dialog's own coordinates. It must
    // lie inside the dialog, or a row of six would stick out at the side.
    EXPECT_GT(dialog.ToLocal(things.Child(0).ToWorld(things.Child(0).Rect().Min)).X, dialog.Rect().Min.X);
}

TEST_F(News, AQuestWithTheNameOfTheBonusIsListedOnce) {
    Begin();
    Stage.Tap("DynamicEventButton");
    Stage.Run(1);
    auto event = std::const_pointer_cast<DynamicEventData>(Game.Metagame().DynamicEventEngine->TryGetEvent("harvest"));
    // The event is the one the game holds, so the panel sees the new id. The quest now shares its
    // name with the bonus, and the number of rows must still equal the number of quests.
    event->Quests.back().Id = "bonus";
    Meta().DynamicEventClient->OpenQuestPanel("harvest");
    Stage.Run(1);
    EXPECT_EQ(Stage.At("QuestList/Content").ChildCount(), event->Quests.size());
}

TEST_F(News, GoodsOfALiveEventArePaidInItsTokens) {
    Begin();
    auto& rules = *Game.Metagame().DynamicEventEngine;
    Stage.Tap("DynamicEventButton");
    Stage.Run(1);
    int32_t tokens = rules.GetAvailableEventPoints("market", "tokens");
    Meta().DynamicEventClient->OpenQuestPanel("market");
    Stage.Run(1);
    Stage.Tap("EventShopUILayout/BuyButton");
    Stage.Run(1);
    Stage.Tap("YesButton");
    Stage.Run(1);
    // The price is 10 tokens, taken once.
    EXPECT_EQ(rules.GetAvailableEventPoints("market", "tokens"), tokens - 10);
    for (int layer = 0; layer < 2; layer++) {                               // the goods, then the list
        Stage.PressBack();
        Stage.Run(1);
    }
    EXPECT_FALSE(Hub->ScreenHandler->IsWindowOpen(ScreenType::DynamicEvents));
}

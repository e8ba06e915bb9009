/*
 * Checks the questions the game puts before a price or a loss by posting events, tapping and
 * pressing the back key in a played battle. Questions turns the calls behind the answers into a
 * counter and counts the requests that changed the player, so a declined question can be shown to
 * have had no effect. Lender follows the proposal of a friend, which comes out of a routine and is
 * posted by hand. Begin comes before the taps and the questions; the advert service alone is
 * replaced ahead of it.
 */
#include "client/screens/map/dungeon_entry.h"
#include "client/screens/meta_client.h"
#include "client/screens/shop/shop_purchases.h"
#include "client/shell/advert_service.h"
#include "client/shell/notification.h"
#include "engine/game/game_exts.h"
#include "engine/messages/game_events.h"
#include "engine/player/friend.h"
#include "engine/player/hero.h"
#include "engine/player/player.h"
#include "engine/player/rune.h"
#include "engine/rules/chests/inventory_engine.h"
#include "engine/rules/events/event_engine.h"
#include "engine/rules/guild/friend_engine.h"
#include "engine/rules/heroes/hero_engine.h"
#include "engine/rules/heroes/party_engine.h"
#include "tests/support/battle_kinds.h"
#include "tests/support/played_battle.h"

#include <gmock/gmock.h>

using namespace Qor::Client;
using namespace Qor::Engine;
using namespace testing;

namespace {

// What the game asks before something is spent or lost: the question names it, and whoever declines keeps it.
struct Questions : PlayedBattle {
    int32_t Led = 0;                                                        // somewhere, or to a price
    Questions() : PlayedBattle("champion") {}

    // Gives back a closure, so a question can stand in a table next to real calls of the rules and
    // is posted when its turn comes. The values are captured by copy, as the arguments are gone by
    // then. The first call adds 1 to Led; the second adds 1 if noLeads is true and 0 if not.
    auto Ask(const char* id, std::vector<Qor::Value> values = {}, bool noLeads = false) {          // as the rules do
        return [this, id, values, noLeads] {
            auto question = std::make_shared<InfoEvent>();
            question->NotificationId = NotificationDataId(id);
            question->DescriptionVariables = values;
            question->Calls = {[this] { Led++; }, [this, noLeads] { Led += noLeads; }};
            Game.Events().Post(question);
        };
    }
    bool IsAsked() const { return Hub->NotificationHandler->IsAsking(); }
    size_t Changes() const {                                                // requests that changed the player
        return size_t(std::ranges::count_if(World.Requests.All, [](auto& request) { return request.StateAfter.IsSet(); }));
    }
};

}

TEST_F(Questions, NameWhatTheyCostAndCanBeDeclined) {
    Begin();
    Stage.Run(1);
    auto& rules = Game.Metagame();
    // Looks for a rune that is not worn and whose slot on the hero is taken, since equipping that
    // one raises the question. The lambda has to return void because FAIL is a bare return; the
    // cast lets the loop leave along with the call.
    auto replaceRune = [&] {
        auto worn = rules.HeroEngine->GetHero(HeroId("h1")).Runes();
        for (auto* id : {"rune1", "rune4", "rune5", "rune6", "rune7", "rune8"}) {
            auto rune = Game.Player().GetCollectedRune(RuneId(id));
            if (!rune->IsEquipped() && worn.at(size_t(rune->Slot))) return void(rules.InventoryEngine->EquipRune(rune->Id(), HeroId("h1")));
        }
        FAIL() << "No rune fits a place that is taken.";
    };
    auto openPortal = [&] { rules.EventEngine->TryUnlockPortalEvent(PortalEventDataId("gold_portal"), [] {}); };
    struct { const char* About; std::function<void()> Ask; std::string Says; bool ClosesBeside = false; } questions[] = {
        {"a rune in the way", replaceRune, "costs 800 gold"},
        {"a portal", openPortal, "3 keys"},
        {"an evolution", Ask("Evolve.PartySizeLimitWarning"), "will leave it"},
        {"the way to the guild", Ask("Maze.RequestRevive.NotGuildMember"), "guild"},
        {"more breath for the titan", Ask("GuildBossEnergyRequired", {1, 3, 2}, true), "Get 3 more", true},
        {"more passes for the arena", Ask("PvPEnergyRequired", {0, 5, 1}, true), "Get 5 more", true},
        {"room for heroes", Ask("Dungeon.HeroesFull", {30, 5}, true), "30 gems"},
        {"gems", Ask("NotEnoughGems", {40, 39}, true), "40 gems", true},
        {"an opinion", Ask("AskForRating", {}, true), "like it", true}};
    auto screen = Hub->ScreenHandler->CurrentScreen();
    for (auto& question : questions) {
        SCOPED_TRACE(question.About);
        size_t changes = Changes();
        question.Ask();
        EXPECT_TRUE(Stage.RunUntil([&] { return IsAsked(); }, 2));
        Stage.Run(0.5);
        std::string said;
        for (auto& text : Stage.Texts()) said += text.Text + "\n";
        EXPECT_THAT(said, HasSubstr(question.Says));
        // The tap in the corner closes just the questions marked ClosesBeside, and the back key
        // then has to close the others. Where the corner was enough, the key is pressed with no
        // question open, and the screen must still stay the same.
        Stage.TapAt({8, 8});
        Stage.Run(0.7);
        EXPECT_EQ(IsAsked(), !question.ClosesBeside);
        Stage.PressBack();
        Stage.Run(0.7);
        EXPECT_FALSE(IsAsked());
        // The exchange sets Led back to 0, so a failure of one question is not counted again for
        // the next.
        EXPECT_EQ(std::exchange(Led, 0), 0);
        EXPECT_EQ(Changes(), changes);
        EXPECT_EQ(Hub->ScreenHandler->CurrentScreen(), screen);
    }
    EXPECT_THAT(Stage.Log.Take(), IsEmpty());
}

TEST_F(Questions, LieAboveEachOtherAndTheLatestIsAnsweredFirst) {
    Begin();
    Stage.Run(1);
    // Four posts give three dialogs: the second Events.Unlock lies on top and leaves none below.
    // The answers therefore go Events.Unlock, Guild.Join.Success, GuildBoss.Unlock, with one press
    // of the key for each.
    for (auto* news : {"Events.Unlock", "GuildBoss.Unlock", "Guild.Join.Success", "Events.Unlock"}) Ask(news)();           // one comes again
    Stage.Run(1);
    for (auto* latest : {"Events.Unlock", "Guild.Join.Success", "GuildBoss.Unlock"}) {
        auto dialog = Hub->NotificationHandler->TryGetNotification(NotificationDataId(latest));
        ASSERT_TRUE(dialog) << latest;
        EXPECT_TRUE(Stage.IsWithinReach(*dialog->Owner().Search("YesButton"))) << latest;
        Stage.PressBack();
        Stage.Run(1);
        EXPECT_FALSE(Hub->NotificationHandler->TryGetNotification(NotificationDataId(latest)));
    }
    EXPECT_FALSE(IsAsked());
}

TEST_F(Questions, AreReadBeforeTheBackKeyAnswersThem) {
    Begin();
    Stage.Run(1);
    Ask("Events.Unlock")();
    // The run stops as soon as the question is there, so the first press falls into its first
    // moments and is ignored. Half a second later the same key declines it.
    ASSERT_TRUE(Stage.RunUntil([&] { return IsAsked(); }, 1));
    Stage.PressBack();                                                      // he meant what was there before
    Stage.Run(0.5);
    EXPECT_TRUE(IsAsked());
    Stage.PressBack();
    Stage.Run(0.5);
    EXPECT_FALSE(IsAsked());
}

TEST_F(Questions, OfTheStoreAndAFilmAreDeclinedByTheBackKey) {
    Begin();
    Hub->ScreenHandler->EnableOverlay(OverlayTypes::PurchaseInProgress);
    std::string heard;
    AskInsteadOfAdverts(Stage.World);
    // The string stays empty until the film has answered, so the comparison fails for a wrong
    // result and also for no answer at all.
    Stage.World.The<AdvertService>().Show("", "", [&](AdvertResult result) { heard = Qor::Format("{0}", int32_t(result)); });
    Stage.Run(0.5);
    Stage.PressBack();
    Stage.Run(0.5);
    EXPECT_EQ(heard, Qor::Format("{0}", int32_t(AdvertResult::Skipped)));
}

TEST_F(Questions, ThatLeadToAScreenNobodyDrewStay) {
    Begin();
    NotificationData data{"Away", "Go?", NotificationPosition::Middle, NotificationType::YesNo, {}};
    data.NotificationHide = NotificationHideSetting::Both;
    data.YesScreen = ScreenType::World;
    Hub->NotificationHandler->Send(data);
    Stage.Run(0.5);
    Stage.Tap("YesButton");
    Stage.Run(1);
    // The yes opens no window; what remains of it is a single line in the log that names the
    // screen.
    EXPECT_EQ(Hub->ScreenHandler->CurrentWindowScreen(), ScreenType::None);
    EXPECT_THAT(Stage.Log.Take(), ElementsAre(HasSubstr("World")));
}

TEST_F(Questions, AboutGoodsOfAnEventThatHasEndedSayIt) {
    Begin();
    for (auto* way : {"DynamicEventButton", "EventList/DynamicEventListItem", "EventShopUILayout/BuyButton"}) {
        Stage.Tap(way);
        Stage.Run(1);
    }
    // The question is still open while 80,000 seconds, a little over 22 hours, go by. So it is the
    // yes that meets the end of the event and not the buy button, and the reply is a dialog with
    // an OK button.
    World.Clock.Pass(80'000);                                               // the market has closed
    Stage.Tap("Notifications/YesButton");
    Stage.Run(1);
    EXPECT_TRUE(CanTap("Notifications/OkButton"));
}

struct Lender : PlayedBattle {
    // FriendInvite is taken out of the tutorials already seen, so that its speech comes before the
    // proposal.
    Lender() : PlayedBattle("veteran", [](auto& state) { std::erase(state.TutorialsTriggered, "FriendInvite"); }) {}
    bool IsProposed() {                                                     // after a victory with his hero
        auto& rules = Game.Metagame();
        // The loop does not stop at the first match: with several reinforcements among the
        // friends, the last one gives the hero.
        for (auto& [id, lender] : rules.FriendEngine->Friends())
            if (lender->Status == FriendStatus::Reinforcement) rules.PartyEngine->PartyFriendHero = lender->HeroId;
        // Step returns false when there is nobody to propose. Otherwise the routine has yielded an
        // event, which is taken out and posted here.
        auto proposal = rules.PartyEngine->InviteReinforcementRoutine(true);
        if (!proposal.Step()) return false;
        Game.Events().Post(std::get<std::shared_ptr<GameEvent>>(proposal.Take()));
        Stage.Run(1);
        return true;
    }
};

TEST_F(Lender, IsProposedAsAFriendAfterTheSpeechAboutItAndNotAgainAfterANo) {
    Begin();
    FriendsRefreshedAction list;
    list.Reinforcements = {"di"};
    Game.SendAction(std::make_shared<FriendsRefreshedAction>(list));
    Stage.Run(1);
    ASSERT_TRUE(IsProposed());
    EXPECT_FALSE(Hub->NotificationHandler->IsAsking());
    Stage.Tap("Tutorials/OKButton");
    Stage.Run(1);
    Stage.Tap("NoButton");
    Stage.Run(1);
    EXPECT_FALSE(IsProposed());
}

// Another server's data may lack any dialog. Then what was earned counts, what costs is not bought, and the way leads on.
TEST_F(Questions, WithoutWordsHoldNobodyUp) {
    Stage.World.The<AdvertService>().Show = [](auto&, auto&, auto answer) { answer(AdvertResult::Finished); };
    Begin();
    Stage.Run(1.5);
    auto& player = Game.Player();
    auto& words = Game.Configs().notifications;
    auto watchFilm = [&] {
        Stage.Tap("VideoAd");
        Stage.Run(1);
        Stage.Tap("YesButton");
    };
    auto waitForTree = [&] {
        player.UpdateSubscription(ProductId("gemtree"), World.Clock.Now, 30);
        World.Clock.Pass(24 * 3600);
        GameExts::ShopCheckSubscriptions(Game);
    };
    auto readAboutBreath = [&] {
        auto product = Game.Configs().GetProduct(ProductId("bossenergy"));
        product->NotificationId = NotificationDataId("Shop.Buy");
        Meta().ShopPurchases->ShowInfo(product);
    };
    struct { const char* Missing; std::function<void()> Do; bool BringsGems; } cases[] = {
        {"videoad.reward", watchFilm, true}, {"shop.dailygems", waitForTree, true}, {"shop.buy", readAboutBreath, false}};
    for (auto& each : cases) {
        SCOPED_TRACE(each.Missing);
        words.Erase(NotificationDataId(each.Missing));
        int32_t gems = player.Gems();
        each.Do();
        Stage.Run(1);
        // This check alone would pass if gems were spent in the third case, where none may come
        // in. The next one catches that.
        EXPECT_EQ(player.Gems() > gems, each.BringsGems);
        EXPECT_GE(player.Gems(), gems);
    }
    // An item taken off makes dungeon.noitems due. With its text gone the game must go on to the
    // next question, about the party's lock, and once that text is gone as well, the maze is
    // entered unasked.
    player.UnequipItem(player.EquippedItems().at(0));
    words.Erase(NotificationDataId("dungeon.noitems"));
    BattleKinds::EnterMaze(Game);
    Stage.Run(1);
    ASSERT_TRUE(IsAsked()) << "The next question is left out, too, and the maze's party is locked unasked.";
    Stage.Tap("NoButton");
    Stage.Run(1);
    words.Erase(NotificationDataId("dungeon.mazepartylock"));
    EXPECT_TRUE(TryEnter(BattleKinds::EnterMaze));
}

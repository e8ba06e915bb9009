/*
 * Plays the whole game client against a sandbox server that runs beside it, tapping controls by
 * name and stepping frames as a player would. The fixture's server script carries faults, filed
 * under a message name; a matching message uses one up, and the tests place them just before the
 * taps that cause it. Drop loses the message together with the line, Omit loses it on a line that
 * goes on. After a restart the tests compare what the player owns with what was noted before.
 * Order matters throughout: a wait for the old session to be gone comes before a wait for the new
 * menu, and the server must know everything before a fault is placed or the program closed.
 */
#include "client/game/screen_player.h"
#include "client/shell/action_blocker.h"
#include "client/shell/deep_link.h"
#include "client/shell/menu_mix.h"
#include "client/shell/notification.h"
#include "client/shell/notification_handler.h"
#include "client/store/store.h"
#include "client/ui/lists/u_scroll_list.h"
#include "engine/game/metagame.h"
#include "engine/player/chest.h"
#include "engine/player/hero_collection.h"
#include "engine/rules/arena/pvp_engine.h"
#include "engine/rules/chests/daily_reward_engine.h"
#include "engine/rules/chests/inventory_engine.h"
#include "engine/rules/chests/voucher_engine.h"
#include "engine/rules/events/daily_quest_engine.h"
#include "engine/rules/events/dynamic_event_engine.h"
#include "platform/storage/files.h"
#include "protocol/config.h"
#include "protocol/messages.h"
#include "tests/support/log_lines.h"
#include "tests/support/started_program.h"

#include <random>

using testing::ElementsAre, testing::HasSubstr, testing::MatchesRegex;

namespace Qor::Client {
namespace {

// First the engine's callbacks are called directly and their effect is read from the hub's
// handlers. Then a disconnect arrives while the program runs: it has to log in once more by
// itself, with no tap.
TEST_F(StartedProgram, LogsInAndStartsAnewWhenTheServerAsks) {
    Start("veteran");
    ASSERT_TRUE(Until([&] { return IsInMenu(); }));

    auto& hub = Client->Hub();                                               // what the rules ask of the screens reaches them
    hub.Game.Callbacks.TriggerLevelUp(hub.Game.Player(), 1);
    EXPECT_TRUE(hub.NotificationHandler->TryGetNotification(Engine::NotificationDataId("LevelUp")));
    hub.Game.Callbacks.ShopClientEnableOverlay();
    EXPECT_TRUE(hub.ScreenHandler->IsOverlayShown(OverlayTypes::PurchaseInProgress));
    hub.Game.Callbacks.ShopClientDisableOverlay();
    EXPECT_FALSE(hub.ScreenHandler->IsOverlayShown(OverlayTypes::PurchaseInProgress));
    EXPECT_EQ(hub.Game.Callbacks.CleanName("  Mira "), "Mira");

    // This reference is used again after the restart below, so it relies on the device's world
    // keeping the same audio through a new login.
    auto& audio = Client->Device.World.The<Platform::Audio>();
    audio.Fade("UITinkle", 0, 0);                                           // he is summoning a hero
    Server->Push(Pb::Messages::S2C_Disconnect{.Message = "error.validation.message"});
    // The old menu still counts as a menu when the message is pushed. Waiting first until the meta
    // client is gone keeps the next wait from being met by the old session.
    ASSERT_TRUE(Until([&] { return !Client->Hub().MetaClient; }));          // everything is new
    ASSERT_TRUE(Until([&] { return IsInMenu(); }));
    EXPECT_EQ(audio.Volume("UITinkle"), 1);
    EXPECT_EQ(Server->Script().Logins.size(), 2u);
    EXPECT_EQ(Server->Script().Complaint, "");
}

// The program may have been open since yesterday.
TEST_F(StartedProgram, SellsAfterEachLoginWhatThereIsThen) {
    // The products must come from the second login, not from the first. So the list is emptied by
    // hand, and the test waits until it really is empty before it forces a new login.
    Start("veteran");
    auto& store = Client->Device.Store;
    auto sells = [&] { return !store.AvailableProducts().empty(); };
    ASSERT_TRUE(Until(sells));
    store.RequestProducts({});                                              // as if there had been nothing before
    ASSERT_TRUE(Until([&] { return !sells(); }));
    Server->Push(Pb::Messages::S2C_Disconnect{.Message = "error.validation.message"});
    ASSERT_TRUE(Until([&] { return !Client->Hub().MetaClient; }));
    EXPECT_TRUE(Until(sells));
}

TEST_F(StartedProgram, GoesOnWithoutScenesThatTheServerHasNot) {
    Start("veteran");
    ASSERT_TRUE(Until([&] { return IsInMenu(); }));
    // Step says whether the opening still has work to do. The test passes as soon as it says no;
    // an exception on the way would fail it, as would an opening that never ends.
    auto opening = Client->Hub().OpenBundle("nowhere-scenes");
    EXPECT_TRUE(Until([&] { return !opening.Step(); }));
}

TEST_F(StartedProgram, FetchesScenesAnewThatDoNotOpen) {
    Start("veteran");
    ASSERT_TRUE(Until([&] { return IsInMenu(); }));
    Platform::ReplaceFile(Folder / "winterforest-scenes", "damaged");
    // Each call begins with a newly started program on the same folder. An ASSERT in here leaves
    // just the lambda: a menu that never comes would then show as a missing exception in the first
    // call.
    auto open = [&] {
        StartAgain();
        ASSERT_TRUE(Until([&] { return IsInMenu(); }));
        for (auto opening = Client->Hub().OpenBundle("winterforest-scenes"); opening.Step();) Frame();
    };
    EXPECT_THROW(open(), std::runtime_error);
    // Nobody has repaired the file in between, so this succeeds only if the failed attempt led to
    // the scenes being fetched again.
    EXPECT_NO_THROW(open());
}

// Whoever waits for an answer may touch nothing, except what brings the line back.
TEST_F(StartedProgram, OpensAChestAlthoughTheLineBreaks) {
    Start("champion");
    Tap("Liveops/CloseButton");
    for (int frames = 0; frames < 60; frames++) Frame();                    // what the menu asks for by itself is on its way then
    // A fault takes the next message of its name. If an earlier request were still unacknowledged,
    // its acknowledgement would use up the fault, and the chest would be opened on an unbroken
    // line.
    ASSERT_TRUE(Until([&] { return Client->ServerKnows(); }));
    Server->Script().Faults.emplace("S2C_Acknowledge", Sandbox::Fault::Drop);
    Tap("FreeChestArea");
    Tap("Reconnect/OkButton");
    EXPECT_TRUE(Until([&] { return Client->Hub().ScreenHandler->CurrentScreen() == Engine::ScreenType::ChestOpening; }));
    EXPECT_EQ(Server->Script().Complaint, "");
}

// The line breaks when the chest's answer has come, but the server doesn't know it yet.
TEST_F(StartedProgram, GoesOnWhenAnAnswerComesTwice) {
    Start("champion");
    Tap("Liveops/CloseButton");
    ASSERT_TRUE(Until([&] { return Client->ServerKnows(); }));
    // One entry is used up by one message, so a single one would silence a single heartbeat. A
    // hundred cover the whole time until the reconnect; what is left is cleared after it, so that
    // the new connection gets its heartbeats.
    for (int i = 0; i < 100; i++) Server->Script().Faults.emplace("S2C_HeartBeat", Sandbox::Fault::Omit);
    Tap("FreeChestArea");
    ASSERT_TRUE(Until([&] { return Client->Hub().ScreenHandler->CurrentScreen() == Engine::ScreenType::ChestOpening; }));
    Server->Push(Pb::Messages::S2C_IdleDisconnect());
    const Engine::NotificationDataId id("Reconnect");
    Platform::Ref<Notification> notice;
    // The assignment is meant: it keeps the notice for the check of its texts and is at the same
    // time the condition, since an empty reference counts as false.
    ASSERT_TRUE(Until([&] { return notice = Client->Hub().NotificationHandler->TryGetNotification(id); }));
    EXPECT_THAT((std::vector{notice->Data().Title(), notice->Data().Description(), notice->Data().YesLabel()}),
                ElementsAre("The connection", "You were away for long.", "OK"));               // as the game words it
    Tap("Reconnect/OkButton");
    Server->Script().Faults.clear();
    ASSERT_TRUE(Until([&] { return Server->Script().Logins.size() == 2; }));
    // After the second login these frames give the repeated answer time to arrive. The program
    // must neither fail on it nor close.
    for (int frames = 0; frames < 30; frames++) Frame();
    EXPECT_FALSE(Client->Quits());
    // Quits is asked with no frame in between, so closing has to take effect at once.
    Client->Close();                                                        // here nothing can be lost
    EXPECT_TRUE(Client->Quits());
}

// The server has it, but its answer gets lost: the game begins anew, with what was won, and without what brought it.
TEST_F(StartedProgram, DoesNotWaitForeverForAnAnswer) {
    // Answer names the message to lose, Way lists the taps that lead to the request, and Waiting
    // reads from the rules how much is left, so that one successful claim lowers it by exactly
    // one.
    struct Case {
        const char* Answer;
        std::vector<const char*> Way;
        std::function<int32_t(Engine::Metagame&)> Waiting;                  // how many of them can still be claimed
    };
    using Voucher = Pb::Game::Voucher;
    // The quest counts as 1 while it is completed and unclaimed, otherwise 0. The event's points
    // are divided by ten to count purchases instead of tokens: 35 points give 3, and 25 after a
    // purchase give 2.
    const Case cases[] = {
        {"S2C_FreeChestClaimResponse", {"FreeChestArea"}, [](auto& rules) { return rules.Player.FreeChestCount(); }},
        {"S2C_VoucherClaimResponse", {"InboxButton", "MailList/ClaimButton"},
         [](auto& rules) { return int32_t(std::ranges::count(rules.VoucherEngine->Vouchers(), Voucher::Status::Unclaimed,
                                                             [](auto& letter) { return letter->State; })); }},
        {"S2C_DailyQuestClaimResponse", {"DailyQuestInfo", "Daily/ClaimButton"},
         [](auto& rules) {
             auto stage = rules.DailyQuestEngine->GetDailyQuestStage(Engine::DailyQuestDataId("EnterDungeon"));
             return int32_t(stage == Engine::DailyQuestStage::Completed);
         }},
        {"S2C_DynamicEventBuyItemResponse", {"DynamicEventButton", "EventList/DynamicEventListItem", "EventShopUILayout/BuyButton", "YesButton"},
         [](auto& rules) { return rules.DynamicEventEngine->GetAvailableEventPoints("market", "tokens") / 10; }},
    };
    Start("champion");
    Tap("Liveops/CloseButton");
    // A function rather than a reference: every pass restarts the game, and the rules have to be
    // looked up in the hub as it is then.
    auto rules = [this]() -> Engine::Metagame& { return Client->Hub().Game.Metagame(); };
    for (auto& [answer, way, waiting] : cases) {
        SCOPED_TRACE(answer);
        // There must be something to claim, or one less would mean nothing. At the start of a
        // later pass this also waits until the login before has been settled with the server.
        ASSERT_TRUE(Until([&] { return waiting(rules()) > 0 && Client->ServerKnows(); }));
        int32_t before = waiting(rules());
        Server->Script().Faults.emplace(answer, Sandbox::Fault::Omit);
        for (auto* tap : way) Tap(tap);
        // Read after the taps, so that whatever the client has already booked for them is
        // included. The account that the server sends at the next login has to show the same sums.
        int32_t gold = Player().Gold(), gems = Player().Gems();
        Tap("Reconnect/OkButton");
        ASSERT_TRUE(Until([&] { return !Client->Hub().MetaClient; }));
        // The menu can be there before the events are, and the last case reads its points from an
        // active event.
        ASSERT_TRUE(Until([&] { return IsInMenu() && !rules().DynamicEventEngine->GetActiveEvents().empty(); }));
        for (int frames = 0; frames < 10; frames++) Frame();                // the letters come last
        // Exactly one less: the server carried out the claim though its answer was lost, and the
        // new login neither brings the old offer back nor takes a second one.
        EXPECT_EQ(waiting(rules()), before - 1);
        EXPECT_EQ(std::pair(Player().Gold(), Player().Gems()), std::pair(gold, gems));
    }
    EXPECT_EQ(Server->Script().Complaint, "");
}

TEST_F(StartedProgram, GoesOnWhenAnAnswerComesVeryLate) {
    Start("veteran");
    ASSERT_TRUE(Until([&] { return IsInMenu(); }));
    // The block holds as long as this handle does, so it stands for a request whose answer is
    // outstanding. Held long enough, it brings up the question whether to reconnect.
    auto wait = Client->Hub().ActionBlocker->Block();
    Platform::Onlooker eyes(Client->Device.World);
    ASSERT_TRUE(Until([&] { return eyes.CanTap("Reconnect/OkButton"); }));
    // An empty handle releases the block, as the late answer would. Nobody taps the button, so the
    // notice has to vanish by itself and leave the player in the same menu.
    wait = {};
    EXPECT_TRUE(Until([&] { return Client->Hub().NotificationHandler->ActiveCount() == 0; }));
    EXPECT_TRUE(IsInMenu());
}

// Each time the request gets lost with the line, and the program is closed as soon as the server has it. What was paid for is there when he comes back.
TEST_F(StartedProgram, KeepsWhatWasPaidForAlthoughTheLineBreaks) {
    // Request is the message that gets lost, Taps the way to it, and Bought a count that has to
    // grow by one. The counts are functions because the program is started again in each pass.
    struct Payment { const char* Request; std::vector<const char*> Taps; std::function<int32_t()> Bought; };
    auto heroes = [&] { return Player().HeroCollection().CollectedHeroCount(); };
    // The chest's count is a truth value: 0 before, 1 once it is unlocking. Index 1 is the second
    // slot, the one tapped as TimerChestSlot02.
    Payment payments[]{
        {"C2S_SummonHonorFree", {"Navigation/Shop", "TabManager/Summon", "SummonHonorFreeButton"}, heroes},
        {"C2S_CraftHero", {"HeroCodexButton", "HeroCodex/TabManager/HeroCraft", "CraftButton"}, heroes},
        {"C2S_CraftScroll", {"TinkererButton", "Tinkerer/TabManager/Scrolls", "ScrollsList/CraftButton"},
         [&] { return Player().GetScrollCount(Engine::ScrollType::Royal, Engine::Elements::Fire); }},
        {"C2S_TimerChestUnlock", {"TimerChestSlot02", "ChestInfo/UnlockButton"}, [&] {
            auto& chests = *Client->Hub().Game.Metagame().InventoryEngine;
            return int32_t(chests.GetChest(Player().TimerChests()[1]).ChestStatus() == Engine::ChestStatus::Unlocking);
        }},
    };
    Start("champion");
    Tap("Liveops/CloseButton");
    for (auto& [request, taps, bought] : payments) {
        SCOPED_TRACE(request);
        ASSERT_TRUE(Until([&] { return Client->ServerKnows(); }));
        // Taken only when the server knows everything, so that no earlier request can add to the
        // count during this pass.
        int32_t before = bought();
        Server->Script().Faults.emplace(request, Sandbox::Fault::Drop);
        for (auto* tap : taps) Tap(tap);
        // An empty list of faults means that the request has been sent and lost. Only then is
        // there a broken line for the reconnect button to mend.
        ASSERT_TRUE(Until([&] { return Server->Script().Faults.empty(); }));
        Tap("Reconnect/OkButton");
        // This is the moment the test is about: the request has gone out again after the reconnect
        // and has reached the server. Closing before it would leave open whether the purchase was
        // ever made.
        ASSERT_TRUE(Until([&] { return Client->ServerKnows(); }));
        StartAgain();
        ASSERT_TRUE(Until([&] { return IsInMenu(); }));
        EXPECT_EQ(bought(), before + 1);
        // The client sent the request twice, but the server's record may hold it just once. A
        // second entry would mean that the player could pay twice for one tap.
        EXPECT_EQ(std::ranges::count(Server->Script().Requests, request, &Sandbox::Script::Request::Name), 1);
    }
    EXPECT_EQ(Server->Script().Complaint, "");
}

// The server has counted a fight, but its answer gets lost: on the way into the arena a message tells it, on the way out the game begins anew.
TEST_F(StartedProgram, LeavesTheArenaAlthoughNobodyAnswers) {
    Start("champion");
    Tap("Liveops/CloseButton");
    // Looked up anew at each call, because the game is restarted before the last comparison.
    auto trophies = [&] { return Client->Hub().Game.Metagame().PvPEngine->PvPTrophies(); };
    int32_t before = trophies();
    Tap("Navigation/PVP");
    Platform::Onlooker eyes(Client->Device.World);
    for (int frames = 0; frames < 90; frames++) {                           // a season has ended, another begins
        // The notice about the season may or may not show up, so it is tapped only if it can be,
        // instead of being waited for.
        if (eyes.CanTap("Notifications/OkButton")) eyes.Tap(*eyes.Find("Notifications/OkButton"));
        Frame();
    }
    // Both faults are placed at once, each under its own name. The one for the start is used up in
    // the first attempt, so the second attempt gets its answer and enters the arena; the one for
    // the result stays until the fight is forfeited.
    for (auto* answer : {"S2C_PvPBattleStartResponse", "S2C_PvPBattleResultResponse"}) Server->Script().Faults.emplace(answer, Sandbox::Fault::Omit);
    // The first five taps end with the message that the fight couldn't start. The next four repeat
    // the way and get in, and the last four forfeit, confirm and reconnect.
    for (auto* tap : {"RaidButton", "OpponentLayout", "GoButton", "Reinforcements/QuestButton", "Notifications/OkButton",
                      "RaidButton", "OpponentLayout", "GoButton", "Reinforcements/QuestButton", "MenuButton/Button",
                      "Settings/ForfeitButton", "Notifications/YesButton", "Reconnect/OkButton"}) {
        for (int frames = 0; frames < 15; frames++) Frame();                // a window takes no touch while it opens
        Tap(tap);
    }
    ASSERT_TRUE(Until([&] { return !Client->Hub().MetaClient; }));
    EXPECT_EQ(Client->Device.World.The<Platform::Audio>().Playlist(SecondMusic).Current(), "") << "where the arena's music was";
    // Trophies can still read 0 when the menu appears. Without the second condition a 0 would pass
    // the comparison below though nothing had been loaded yet.
    ASSERT_TRUE(Until([&] { return IsInMenu() && trophies() > 0; }));
    // The forfeited fight cost trophies on the server, and the new login shows it although its
    // answer never came.
    EXPECT_LT(trophies(), before);
    EXPECT_EQ(Server->Script().Complaint, "");
}

// A story, a name, the first battles and the first chest: somebody new gets through them, although his program is closed again and again, and the line
// breaks as well. What the server knew is there when he comes back.
TEST_F(StartedProgram, LeadsOnWhereverItWasClosed) {
    Start("new");
    // The fixed seed gives the same lengths of play on each run, so a failure can be repeated.
    std::minstd_rand random(3);
    std::vector<std::string> told;
    std::optional<ScreenPlayer> player;
    // Both are needed: the tutorial has moved on to the second dungeon, and the first chest slot
    // has been emptied. The list is checked for entries before its front is read.
    auto hasOpenedChest = [&] {
        auto& chests = Player().TimerChests();
        return Player().GetTutorialStage() == Engine::TutorialStage::SecondDungeon && !chests.empty() && chests.front().IsEmpty();
    };
    auto play = [&] {                                                       // for a while; true: he is through
        // The screen player works on one client, and a restart brings another. So it is built anew
        // for each stretch of play, while the lines it tells are collected across all of them.
        player.emplace(*Client, [&](const std::string& line) { told.push_back(line); });
        // Between 100 and 899 frames, which at the thirtieth of a second passed to Look is about 3
        // to 30 seconds of play.
        for (int frames = 100 + int(random() % 800); frames > 0; frames--) {
            Frame();
            player->Look(1.0 / 30);
            // The order of the conditions counts: the player's data is read only once there is a
            // meta client.
            if (Client->Hub().MetaClient && hasOpenedChest() && IsInMenu()) return true;
        }
        return false;
    };
    int closed = 0;
    for (; !play(); closed++) {
        // A limit for a player who is stuck at the same place after each start; otherwise the loop
        // would never end.
        ASSERT_LT(closed, 60) << told.back();
        // Only what the server has confirmed must survive. When something is still on its way, or
        // nobody is logged in, the comparison below is made with 0 and asks for nothing.
        bool isKnown = Client->Hub().MetaClient && Client->ServerKnows();
        int32_t experience = isKnown ? Player().TotalExperience() : 0, gold = isKnown ? Player().Gold() : 0;
        // For the closings counted 1, 4, 7 and so on. The fault is placed before the restart and
        // therefore breaks the line in the next stretch of play.
        if (closed % 3 == 1) Server->Script().Faults.emplace("S2C_Acknowledge", Sandbox::Fault::Drop);
        StartAgain();
        // Not the menu: a new player may come back into the story or a battle, where there is
        // none.
        ASSERT_TRUE(Until([&] { return bool(Client->Hub().MetaClient); }));
        EXPECT_GE(Player().TotalExperience(), experience);
        EXPECT_GE(Player().Gold(), gold);
    }
    // Proves that he was interrupted often enough for the test to mean something. With at least
    // four closings the broken line has had its turn as well.
    EXPECT_GT(closed, 3);
    EXPECT_EQ(Server->Script().Complaint, "");
}

TEST_F(StartedProgram, TellsWhyItCannotGoOnAndEnds) {
    Start("new");
    Server->Script().AuthReply = "?";                                       // whenever it is asked
    std::vector<std::string> told;
    ScreenPlayer player(*Client, [&](const std::string& line) { told.push_back(line); });
    // The condition is never true because the comma discards what Look returns, so only an
    // exception can end the wait in time. The player must have told its one line before that.
    EXPECT_THROW(Until([&] { return player.Look(1.0 / 30), false; }), std::runtime_error);
    EXPECT_THAT(told, ElementsAre(HasSubstr("Error while handling")));
}

// Somebody looks in every third day. Whatever has a time comes, runs out and comes again.
TEST_F(StartedProgram, LivesThroughMonths) {
    Start("champion");
    // For each event one sign is added per visit, plus when its name can be read in the list and
    // minus when not. After the loop the string is the event's history.
    std::map<std::string, std::string> seen{{"Harvest", ""}, {"Night Market", ""}, {"Gem Fair", ""}, {"First Snow", ""}};
    std::vector<int32_t> gifts;
    for (int visit = 0; visit < 14; visit++) {
        // Made anew for each visit, since the program that owns the world is started again at the
        // end of the loop.
        Platform::Onlooker eyes(Client->Device.World);
        ASSERT_TRUE(Until([&] { return IsInMenu() && eyes.CanTap("Liveops/CloseButton"); }));         // the news of the day
        Tap("Liveops/CloseButton");
        Tap("DailyRewardNotification");
        Tap("Rewards/ClaimButton");
        gifts.push_back(Client->Hub().Game.Metagame().DailyRewardEngine->DailyRewardDaysClaimed());
        if (eyes.CanTap("DailyRewards/CloseButton")) Tap("DailyRewards/CloseButton");         // others close by themselves
        Tap("DynamicEventButton");
        ASSERT_TRUE(Until([&] { return eyes.CanTap("EventList/DynamicEventListItem") && Client->ServerKnows(); }));
        for (int frames = 0; frames < 30; frames++) Frame();                 // they slide in
        for (auto& [event, visits] : seen) visits += std::ranges::count(eyes.Texts(), event, &Platform::Onlooker::ReadText::Text) > 0 ? '+' : '-';
        Tap("DynamicEvents/ScreenBackground");
        Tap("DailyQuestInfo");
        Tap("Daily/ClaimButton");                                           // there is always something new
        // The claim has to be with the server before the clock jumps and the program closes, or
        // the next visit would begin with unfinished business from this one.
        ASSERT_TRUE(Until([&] { return Client->ServerKnows(); }));
        Now += 3 * Engine::DayMs;
        StartAgain();
    }
    // The eleventh visit is 30 days after the first, the twelfth 33 days. There the count falls
    // back to 1, so days that were missed don't use up gifts.
    EXPECT_THAT(gifts, ElementsAre(1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11, 1, 2, 3));                 // a new month, a new calendar
    // Asks for a plus, at least one minus and a plus again: the event was there, went away and
    // came back. "--++--+" passes, "++---" doesn't.
    for (auto& [event, visits] : seen) EXPECT_THAT(visits, MatchesRegex(".*\\+-+\\+.*")) << event;
    EXPECT_EQ(Server->Script().Complaint, "");
}

// The message that begins a game gets lost on a line that lives.
TEST_F(StartedProgram, StartsAnewWhenTheGameDoesNotBegin) {
    Start("veteran");
    // Placed right after the start, without a wait for the menu, because the message is past once
    // the game has begun.
    Server->Script().Faults.emplace("S2C_GameStartedResponse", Sandbox::Fault::Omit);
    Frame();
    // The link arrives before a game has begun. What it asks for has to be kept through the new
    // start and carried out afterwards, which the last line checks.
    OnDeepLink(Client->Hub(), "qor://open?ref=friend");
    Tap("Reconnect/OkButton");
    EXPECT_TRUE(Until([&] { return IsInMenu(); }));
    for (int frames = 0; frames < 10; frames++) Frame();
    EXPECT_TRUE(Player().IsFollowingPlayer(Engine::PlayerId("friend")));
}

static void AskForGems(StartedProgram& program) {                           // until the device's store names its price
    // Opening the shop and moving its list take time, and a tap during it might miss the offer.
    auto wait = [&] { for (int frames = 0; frames < 60; frames++) program.Frame(); };
    program.Tap("Navigation/Shop");
    wait();
    // The tab is searched for only after the shop has been opened, since the result is used
    // without a check. Centring the group brings the gem offers within reach of the tap.
    program.Client->Device.World.Root.Search("ShopTab")->GetOrAdd<UScrollList>().CenterToGroup("Gems");
    wait();
    program.Tap("ShopTab/ShopUILayoutGems");
    Platform::Onlooker eyes(program.Client->Device.World);
    // Ends with the question open and unanswered; the callers decide what becomes of it. A failed
    // ASSERT here leaves just this function, and the test that called it goes on.
    ASSERT_TRUE(program.Until([&] { return eyes.CanTap("Middle_YesNo/YesButton"); }));
}

TEST_F(StartedProgram, FinishesAPurchaseAlthoughAnAnswerGetsLost) {
    Start("champion");
    Tap("Liveops/CloseButton");
    int32_t gems = Player().Gems(), next = 160;                             // the first time twice as many
    for (auto* answer : {"S2C_InAppValidatePurchaseResult", "S2C_InAppPurchaseClaimResult"}) {
        SCOPED_TRACE(answer);
        Server->Script().Faults.emplace(answer, Sandbox::Fault::Omit);
        AskForGems(*this);
        Tap("Middle_YesNo/YesButton");
        // Both must hold: the answer has really been lost, and the store has finished the purchase
        // in spite of it.
        ASSERT_TRUE(Until([&] { return Server->Script().Faults.empty() && !Client->Device.Store.PurchaseInProgress(); }));
        // The exchange hands out 160 in the first pass and 80 in the second, so 240 gems have been
        // added after both. The macro evaluates its arguments once, therefore adding inside it is
        // sound.
        EXPECT_EQ(Player().Gems(), gems += std::exchange(next, 80));
    }
    ASSERT_TRUE(Until([&] { return Client->ServerKnows(); }));
    StartAgain();
    ASSERT_TRUE(Until([&] { return IsInMenu(); }));
    // The same sum after a restart shows that neither purchase is granted again at the next login.
    EXPECT_EQ(Player().Gems(), gems);
    EXPECT_EQ(Server->Script().Complaint, "");
}

TEST_F(StartedProgram, SellsAfterALoginThatEndedWithAQuestion) {
    Start("champion");
    Tap("Liveops/CloseButton");
    AskForGems(*this);
    // The game is restarted while the question about the price is open. The dialog has to go with
    // the old session, and the store must be ready to ask again.
    Client->Hub().RestartGame();
    ASSERT_TRUE(Until([&] { return !Client->Hub().MetaClient; }));
    ASSERT_TRUE(Until([&] { return IsInMenu(); }));
    EXPECT_FALSE(Client->Device.Store.PurchaseDialogOpen()) << "else a dead line isn't noticed";
    int32_t gems = Player().Gems();
    AskForGems(*this);
    Tap("Middle_YesNo/YesButton");
    // 160 is the amount of a first purchase, so the question that was never answered did not count
    // as one.
    EXPECT_TRUE(Until([&] { return Player().Gems() == gems + 160; }));
}

// The revenue is reported with it.
TEST_F(StartedProgram, KnowsThePriceOfAPurchaseThatOutlastsItsLogin) {
    Start("champion");
    Tap("Liveops/CloseButton");
    AskForGems(*this);
    auto& store = Client->Device.Store;
    auto& faults = Server->Script().Faults;
    // Used twice: once for the login in which the purchase is made, and once for the next. The
    // second loss keeps the purchase unfinished well into the new login.
    auto loseWord = [&] { faults.emplace("S2C_InAppValidatePurchaseResult", Sandbox::Fault::Omit); };
    loseWord();
    Tap("Middle_YesNo/YesButton");
    ASSERT_TRUE(Until([&] { return faults.empty(); }));
    loseWord();
    Client->Hub().RestartGame();
    bool isKnown = true;
    // The condition looks at the products at each check, not just at the end. A single moment with
    // an empty list before the purchase is over turns isKnown false for good.
    EXPECT_TRUE(Until([&] {
        isKnown &= !store.AvailableProducts().empty();
        return !store.PurchaseInProgress();
    }));
    EXPECT_TRUE(isKnown);
    EXPECT_TRUE(Until([&] { return store.ProductsReceived(); }));
}

// Whatever the moment: what was paid for is granted once.
TEST_F(StartedProgram, GrantsAPurchaseOnceWhereverItWasClosed) {
    Start("champion");
    ASSERT_TRUE(Until([&] { return IsInMenu(); }));
    int32_t gems = Player().Gems(), next = 160;                             // the first time twice as many
    // The purchase is noted in this file from payment until it is settled. A missing file is read
    // like an empty list.
    auto isPaid = [&] { return Platform::ReadFile(Folder / "purchases").value_or("[]") != "[]"; };
    // Round by round the program is closed one frame later after the confirmation: at once, after
    // one frame, after two. The loop ends with the first round in which the purchase was over
    // before the closing.
    for (int frames = 0, isOver = 0; !isOver; frames++) {
        SCOPED_TRACE(frames);
        Platform::Onlooker eyes(Client->Device.World);
        ASSERT_TRUE(Until([&] {                                             // news, and word of a purchase that waited, come first
            for (auto* button : {"OkButton", "Liveops/CloseButton"})
                if (eyes.CanTap(button)) eyes.Tap(*eyes.Find(button));
            return eyes.CanTap("Navigation/Shop");
        }));
        AskForGems(*this);
        Tap("Middle_YesNo/YesButton");
        for (int left = frames; left > 0; left--) Frame();
        isOver = !Client->Device.Store.PurchaseInProgress();
        // Decided before the restart, because the next start settles the purchase and empties the
        // file. If the closing came before the payment, the sum stays as it was and the first
        // purchase's 160 are still to come.
        if (isPaid() || isOver) gems += std::exchange(next, 80);
        StartAgain();
        ASSERT_TRUE(Until([&] { return IsInMenu() && !isPaid() && !Client->Device.Store.PurchaseInProgress() && Client->ServerKnows(); }));
        // An ASSERT, as each later round builds on this sum and would only repeat the failure.
        ASSERT_EQ(Player().Gems(), gems);
    }
    EXPECT_EQ(Server->Script().Complaint, "");
}

// Needs a server of its own: the configuration has to be spoilt before the server is built with
// it. A hero gets an element that the rules don't know.
TEST(GameClientTest, TellsThePlayerWhyAConfigurationCannotBePlayed) {
    auto config = Pb::Read<Pb::Config::GameConfig>(Sandbox::GameConfigBytes());
    config.Heroes.at(0)->Elements = {"Chocolate"};
    boost::asio::io_context io;
    Sandbox::Server server(io, {.Config = Pb::Write(config), .Texts = Sandbox::TextsBytes(), .NewPlayer = Sandbox::PlayerBytes("new"),
                                .Bundles = Sandbox::Bundles()});
    // The address and the token are set before the client is created, so that it finds this
    // server.
    setenv("QOR_AUTH_API_URL", server.AuthApiUrl().c_str(), 1);
    setenv("QOR_SECURITY_TOKEN", Sandbox::Server::SecurityToken, 1);
    FreshFolder folder;
    LogLines log;
    GameClient client(folder);
    Patience patience;
    // Client and server take turns on one thread. The io context stops when it runs out of work
    // and would then do nothing more, so it is restarted before each poll.
    while (client.Failure().empty()) {
        ASSERT_FALSE(patience.IsOver());
        client.Frame(0.02);
        io.restart();
        io.poll();
    }
    // One more frame after the failure is known, so that the notice can be put up. Its text has to
    // name the very value that was wrong.
    client.Frame(0.02);
    auto notice = client.Hub().NotificationHandler->TryGetNotification(Engine::NotificationDataId("StopGame"));
    ASSERT_TRUE(notice);
    EXPECT_THAT(notice->Data().FormatedDescription, HasSubstr("Chocolate"));
}

}
}

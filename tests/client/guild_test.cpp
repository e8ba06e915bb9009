/*
 * Plays the guild page as a leader, as a player without a guild and as a member among others: chat
 * and feed, founding, joining and leaving, friends, gifts of heroes and the guild's share in the
 * titan. The fixtures differ in the player they load. Tests tap on Stage, and Push hands them news
 * as if the server had sent it. LineIsDown keeps answers waiting and OnTheWay can rewrite them,
 * which shows what the page does in between and after a refusal. Results are read from the rule
 * engines, from the visible texts and from the requests that were sent.
 */
#include "client/screens/guild/feed_list.h"
#include "client/screens/guild/friends_client.h"
#include "client/screens/guild/guild_creation.h"
#include "client/screens/guild/guild_feed_list.h"
#include "client/screens/menu/navigation.h"
#include "client/shell/event_pump.h"
#include "client/visuals/hero_layout.h"
#include "engine/config/config.h"
#include "engine/config/event_data.h"
#include "engine/config/hero_data.h"
#include "engine/game/game_exts.h"
#include "engine/messages/game_events.h"
#include "engine/player/friend.h"
#include "engine/player/hero.h"
#include "engine/player/player.h"
#include "engine/rules/guild/friend_engine.h"
#include "engine/rules/guild/guild_engine.h"
#include "engine/rules/guild/guild_fuse_engine.h"
#include "engine/rules/heroes/hero_engine.h"
#include "engine/rules/heroes/sacrifices.h"
#include "engine/rules/map/maze_engine.h"
#include "platform/ui/onlooker.h"
#include "platform/ui/text.h"
#include "protocol/messages.h"
#include "tests/support/played_battle.h"

#include <gmock/gmock.h>

using namespace Qor;
using namespace Qor::Engine;
using namespace testing;
using Pb::Game::GuildFeedEntry;
using Pb::Game::GuildFeedEntryType;

// On the guild page: champion leads a guild, veteran has none.
struct GuildPage : PlayedBattle {
    explicit GuildPage(const std::string& player = "champion") : PlayedBattle(player) {}
    // Not part of SetUp, so that a test can change the guild or its neighbours before the page is
    // first shown.
    void Open() {
        Begin();
        Stage.Tap("Navigation/Guild");
        Stage.Run(1);
    }
    // Writes the message and hands it straight to the receiving side, so it arrives even while
    // LineIsDown holds back the answers to requests. The half second lets the page take it in.
    template<class Message>
    void Push(const Message& message) {
        Messages.OnMessage(Message::MessageId, Pb::Write(message));
        Stage.Run(0.5);
    }
    // The tap gives the field the focus, and the typing then goes to the platform's input and not
    // to the field itself. Text that already stands there is kept, so a test may add to it.
    void Write(const std::string& field, const std::string& text) {
        Stage.Tap(field);
        Stage.Run(0.1);
        Stage.World.The<Platform::Input>().Type(text);
        Stage.Run(0.1);
    }
    // The call asks for 2000 experience, so a given value of 2000 makes it a fulfilled one.
    std::shared_ptr<Pb::Game::GuildFuseRequest> Call(const std::string& member, int32_t given = 0) {         // for help
        auto now = std::make_shared<Pb::Game::Timestamp>(Pb::Game::Timestamp{.MillisecondsSinceEpoch = Game.Clock.Time()});
        return std::make_shared<Pb::Game::GuildFuseRequest>(Pb::Game::GuildFuseRequest{
            .RequesterId = member, .CreatedAt = now, .HeroDataId = "FireBrakka3", .RequiredExperience = 2000, .DonatedExperience = given});
    }
    std::vector<std::string> Read() const {                                 // all that can be seen
        std::vector<std::string> texts;
        for (auto& text : Stage.Texts()) texts.push_back(text.Text);
        return texts;
    }
};

TEST_F(GuildPage, ShowsWhatIsWrittenAsItIs) {
    Open();
    // Tags could be taken for markup and {0} for a place to be filled by Format. Both have to
    // survive the way through the engine to the screen.
    Write("GuildChatInput", "<b>Stew</b> {0}");
    Stage.Tap("SendButton");
    Stage.Run(2);
    EXPECT_EQ(Game.Metagame().GuildEngine->GuildFeed().back()->Message, "<b>Stew</b> {0}");
    EXPECT_THAT(Read(), Contains("<b>Stew</b> {0}"));
    EXPECT_EQ(Stage.TextOf("GuildChatInput/Typed"), "");
}

// The feed by what each entry says: in its order, without requests that somebody has answered since.
TEST_F(GuildPage, FeedIsInTheOrderOfTime) {
    Open();
    constexpr int64_t hour = 3'600'000;
    Pb::Messages::S2C_GuildFeedInit feed{.GuildId = Neighbours.Guild->Id};
    // Times are offsets from the clock's present, negative ones in the past. For an answer, who is
    // the member that gave it and target is the player who had asked.
    auto add = [&](const char* words, GuildFeedEntryType type, int64_t time, const char* who = "aldis", const char* target = "") {
        feed.Entries.push_back(std::make_shared<GuildFeedEntry>(GuildFeedEntry{
            .PlayerId = who, .EntryType = type, .Timestamp = World.Clock.Now + time, .Message = words, .TargetPlayerId = target}));
    };
    using enum GuildFeedEntryType;
    add("tomorrow", chat, 25 * hour);
    add("soon", chat, 23 * hour);
    add("answered", join_request, -9 * hour, "edric");
    // Comes an hour after edric's request and names him as its target, so his request drops out of
    // the list while the denial itself stays.
    add("denial", join_request_denied, -8 * hour, "champion", "edric");
    add("open", join_request, -7 * hour, "fennel");
    // Bears the same time as fennel's request. An answer has to be later than what it answers, so
    // both rows stay.
    add("too early", join_request_expired, -7 * hour, "fennel", "fennel");
    // A number for which the test uses no name, as a newer server might send it. Such an entry
    // still takes its place by time.
    add("unheard of", GuildFeedEntryType(11), -6 * hour);
    Push(feed);
    std::vector<std::string> order;
    for (auto& element : Meta().FriendsClient->Feed().GetElements()) {
        // The pointer form of any_cast gives null for a row made from something else, where the
        // other form would throw. Such rows are told apart by their sortPriority.
        auto* entry = std::any_cast<std::shared_ptr<GuildFeedEntry>>(&element->source);
        std::string words = entry ? (*entry)->Message.Get() : element->sortPriority == 0 ? "whatever waits" : "a call for help";
        // Neighbouring rows with the same words count as one, so the number of waiting things or
        // calls does not matter here.
        if (order.empty() || order.back() != words) order.push_back(words);
    }
    // What waits is sorted as if it lay about a day ahead: behind the entry 23 hours from now and
    // before the one at 25 hours.
    EXPECT_THAT(order, ElementsAre("denial", "open", "too early", "unheard of", "a call for help", "soon", "whatever waits", "tomorrow"));
}

// What the leader writes is kept when others' news arrive, and only a real choice is told to the server.
TEST_F(GuildPage, LeadersRuleTheirGuild) {
    Neighbours.Guild->Icons = {3, 99};                                      // of a newer game, which has more signs
    Open();
    auto& rules = *Game.Metagame().GuildEngine;
    Stage.Tap("GuildHeader");
    Stage.Run(1);
    // Counts over all requests sent since the beginning, so the expected numbers are totals and
    // not differences.
    auto updates = [&] {
        return std::ranges::count_if(World.Requests.All,
                                     [](auto& request) { return request.MessageId == Pb::Messages::C2S_GuildUpdate::MessageId; });
    };
    // Opening the page fills its fields with the guild's present values, which must not pass for a
    // choice of the leader.
    EXPECT_EQ(updates(), 0);
    Stage.Tap("TypeDropdown");
    Stage.Run(0.3);
    Stage.Tap("DropdownList/Closed");
    Stage.Run(0.5);
    EXPECT_EQ(rules.GuildState()->Type, Pb::Game::GuildType::closed);
    EXPECT_EQ(updates(), 1);

    Stage.Tap("GuildInfo/Icon");
    Stage.Run(0.3);
    Stage.Tap("IconEditPanel/Slot2/LeftButton");
    // The step to the left starts at 99, for which there is no sign, and has to land on an
    // existing one.
    EXPECT_EQ(Stage.At("IconEditPanel/Slot2/Icon").Get<Platform::Image>()->Sprite, "GuildEmblemIcon_010");
    Stage.PressBack();
    Stage.Run(0.5);

    Write("DescriptionInput", " Everybody brings wood.");
    // The guild's unchanged state arrives while the description is being edited. Had the page
    // filled its fields anew, the added sentence would be gone.
    Push(Pb::Messages::S2C_GuildStateChanged{.GuildState = Neighbours.Guild});
    EXPECT_THAT(Read(), Contains(HasSubstr("We keep the fire. Everybody brings wood.")));

    size_t members = rules.Members().size();
    Stage.Tap("MemberList/KickButton");
    Stage.Run(0.5);
    Stage.Tap("YesButton");
    Stage.Run(0.5);
    EXPECT_EQ(rules.Members().size(), members - 1);
    Stage.PressBack();
    Stage.Run(0.5);
    EXPECT_FALSE(Hub->ScreenHandler->IsWindowOpen(ScreenType::GuildInfo));
    // One argument fills both places, so with two members left the text would be 2/2: everybody
    // who remains is online.
    EXPECT_EQ(Stage.TextOf("OnlineCount"), Format("{0}/{0}", members - 1));
}

// Sent away while its page is open.
TEST_F(GuildPage, WhereALetterIsAskedForNobodyJustComesBack) {
    // Set before the page opens, so the guild is already known as one that wants a letter when the
    // player is sent away.
    Neighbours.Guild->Type = Pb::Game::GuildType::request_only;
    Open();
    Stage.Tap("GuildHeader");
    Stage.Run(1);
    // The guild's page stays open and turns into that of a stranger. It has to offer the letter,
    // as joining directly is not open to anyone here.
    Push(Pb::Messages::S2C_GuildKickedFrom{.GuildId = Neighbours.Guild->Id});
    Stage.Run(1);
    EXPECT_FALSE(CanTap("JoinGuildButton"));
    EXPECT_TRUE(CanTap("GuildInfo/SendJoinRequestButton"));
}

struct NewToGuilds : GuildPage {
    NewToGuilds() : GuildPage("veteran") {}
};

TEST(GuildPages, TellWhyTheTitanIsOutOfReach) {
    // A fixture used as a plain object, because this test needs a player of its own. googletest
    // leaves TestBody pure virtual, so it must be overridden before an object can be made, and
    // Begin has to be called by hand.
    struct Apprentice : PlayedBattle {
        Apprentice() : PlayedBattle("apprentice", [](auto& state) { state.TutorialsTriggered = {"storyslide6", "Fuse1"}; }) {}
        void TestBody() override {}
    } player;
    player.Begin();
    player.Stage.Tap("Navigation/Guild");
    player.Stage.Run(1);
    for (auto* reason : {"You have to go further to meet the titan.", "The titan sleeps."}) {
        player.Stage.Tap("BossClosed");
        player.Stage.Run(0.5);
        EXPECT_EQ(player.Stage.TextOf("InfoPopup/Description"), reason);
        // The first round finds the event running, so the player's own progress is the reason.
        // After this change no event runs, and the second round has to give the other reason.
        for (auto& [id, event] : player.Game.Configs().guildBossEvents) event.EndDate = "2026-01-01 00:00:00";
        player.Stage.Run(1.5);
    }
}

TEST_F(NewToGuilds, AGuildIsFoundedAndLeft) {
    Open();
    auto& rules = *Game.Metagame().GuildEngine;
    int32_t gold = Game.Player().Gold();
    Stage.Tap("OpenCreateGuildButton");
    Stage.Run(0.5);
    Stage.Tap("GuildIconEditButton");
    Stage.Run(0.3);
    Stage.Tap("Slot1/LeftButton");                                          // from the first to the last
    Stage.Tap("Slot2/RightButton");
    Stage.Tap("ConfirmIconButton");
    Write("NameInput", "Night <owls>");
    // The answer is held back from here on, so the checks that follow see the page while the
    // founding is still undecided.
    LineIsDown = true;
    Stage.Tap("CreateGuildButton");
    Stage.Run(1);
    EXPECT_FALSE(CanTap("OpenCreateGuildButton"));                          // once is dear enough
    LineIsDown = false;
    Stage.Run(1);
    ASSERT_TRUE(rules.IsGuildLeader());
    // Both slots begin at 0. One step to the left wraps to the last sign, 9, and one to the right
    // gives 1.
    EXPECT_EQ(rules.GetGuildIcons(), std::vector({9, 1}));
    // Nothing was chosen for the place, so this is what a guild gets by default.
    EXPECT_EQ(rules.GuildState()->Location, "international");
    EXPECT_LT(Game.Player().Gold(), gold);
    EXPECT_THAT(Read(), Contains("Night <owls>"));

    Stage.Tap("GuildHeader");
    Stage.Run(0.5);
    Stage.Tap("LeaveGuildButton");
    Stage.Run(0.5);
    EXPECT_THAT(Read(), Contains(HasSubstr("You are its only leader.")));
    Stage.Tap("YesButton");
    Stage.Run(1);
    EXPECT_FALSE(rules.IsGuildMember());
    EXPECT_TRUE(CanTap("FeedList/JoinButton"));
}

TEST_F(NewToGuilds, ALinkLeadsAwayFromFoundingOne) {
    Open();
    Stage.Tap("OpenCreateGuildButton");
    Stage.Run(0.5);
    // The event goes directly to the hub, as a link would, while the panel for founding is still
    // open. If the panel stayed behind, it would cover the navigation for the next tap.
    Hub->Handle(GoToShopEvent());
    Stage.Run(1);
    Stage.Tap("Navigation/Heroes");
    Stage.Run(1);
    EXPECT_EQ(Meta().Navigation->CurrentTab(), 1);
}

TEST_F(NewToGuilds, OneIsAskedAtATimeAndMaySendThePlayerAwayAgain) {
    Open();
    LineIsDown = true;
    Stage.Tap("FeedList/JoinButton");
    // Called directly, since a second tap would come a frame later and find the page already
    // waiting.
    Meta().GuildCreation->OpenCreateGuildPanel();                           // touched in the same long frame
    Stage.Run(0.5);
    EXPECT_THAT(Read(), Not(Contains(HasSubstr("Connect anew"))));          // as if the answer were lost
    EXPECT_FALSE(CanTap("FeedList/JoinButton"));
    LineIsDown = false;
    Stage.Run(1);
    Stage.Tap("OkButton");
    ASSERT_TRUE(Game.Metagame().GuildEngine->IsGuildMember());
    // Being sent away shows whether the waiting ended with the successful answer. Otherwise the
    // join buttons would stay locked for a player who has no guild again.
    Push(Pb::Messages::S2C_GuildKickedFrom{.GuildId = Game.Metagame().GuildEngine->GetGuildId()});
    Stage.Run(1);
    EXPECT_TRUE(CanTap("FeedList/JoinButton"));
}

// A guild costs much, and its founder may be elsewhere when the answer comes.
TEST_F(NewToGuilds, WhoeverWaitsForAGuildFoundsNoOther) {
    Open();
    // Leaves the guild page and opens it again, so that whatever the page remembers only while it
    // is open would be lost.
    auto comeBack = [&] {
        for (auto* page : {"Navigation/Main", "Navigation/Guild"}) {
            Stage.Tap(page);
            Stage.Run(1);
        }
    };
    auto found = [&] {
        Stage.Tap("OpenCreateGuildButton");
        Stage.Run(0.5);
        Write("NameInput", "Owls");
        Stage.Tap("CreateGuildButton");
        Stage.Run(1);
    };
    // First round: a request to join is on its way. Even after the page has been left and opened
    // again, no guild may be founded until the answer is there.
    LineIsDown = true;
    Stage.Tap("FeedList/JoinButton");
    Stage.Run(0.5);
    comeBack();
    EXPECT_FALSE(CanTap("OpenCreateGuildButton"));
    // Returning true lets an answer pass. The one about joining is replaced by a refusal, so the
    // player is free again and can try to found a guild in the second round.
    OnTheWay = [](auto& answer) {
        if (answer.Id != Pb::Messages::S2C_GuildJoinResponse::MessageId) return true;
        answer.Record = Pb::Write(Pb::Messages::S2C_GuildJoinResponse{.Result = Pb::Messages::S2C_GuildJoinResponse::ResultCode::GuildFull});
        return true;
    };
    LineIsDown = false;
    Stage.Run(1);
    Stage.Tap("OkButton");
    Stage.Run(0.5);

    // Second round: now the founding itself is undecided while the player visits another page.
    LineIsDown = true;
    found();
    comeBack();
    EXPECT_FALSE(CanTap("OpenCreateGuildButton"));
    OnTheWay = [](auto& answer) {
        using enum Pb::Messages::S2C_GuildCreateResponse::ResultCode;
        if (answer.Id == Pb::Messages::S2C_GuildCreateResponse::MessageId)
            answer.Record = Pb::Write(Pb::Messages::S2C_GuildCreateResponse{.Result = AlreadyInGuild});
        return true;
    };
    LineIsDown = false;
    Stage.Run(1);
    EXPECT_THAT(Read(), Contains("You are in a guild already."));
    EXPECT_FALSE(CanTap("OpenCreateGuildButton")) << "there is one, though nothing is known of it";

    int32_t gold = Game.Player().Gold(), logins = 0;                        // which a new login will show
    // Takes the place of the real restart, which would end the game under test, and only counts
    // how often it is asked for.
    Hub->RestartGame = [&] { logins++; };
    Stage.Tap("OkButton");
    // The waiting is over after this time, but the button now leads to the question about a new
    // login and not to a second founding.
    Stage.Run(21);
    Stage.Tap("OpenCreateGuildButton");
    Stage.Run(0.5);
    EXPECT_THAT(Read(), Contains(HasSubstr("Connect anew")));
    Stage.Tap("YesButton");
    EXPECT_EQ(logins, 1);
    // Gold was noted after the refusal, so nothing may have been paid since then.
    EXPECT_EQ(Game.Player().Gold(), gold);
}

TEST_F(NewToGuilds, ALetterOpensTheWay) {
    Open();
    Stage.Drag("FeedList", {{0, 600}}, 0.5);
    Stage.Run(1);
    Stage.Tap("FeedList/RequestButton");
    Stage.Run(0.5);
    Write("IdInput", "nowhere");
    Stage.Tap("SendRequestButton");
    Stage.Run(0.5);
    EXPECT_THAT(Read(), Contains("There is no such guild"));
    Stage.PressBack();
    Stage.Run(0.5);
    EXPECT_FALSE(Hub->ScreenHandler->IsWindowOpen(ScreenType::SendGuildRequest));

    Stage.Drag("FeedList", {{0, -600}}, 0.5);
    Stage.Run(1);
    Stage.Tap("FeedList/SendJoinRequestButton");
    Stage.Run(0.5);
    Write("MessageInput", " I bring wood.");
    // News about a different guild than the one being written to. The window has to keep its
    // guild's name as well as the half-written letter.
    Push(Pb::Messages::S2C_GuildInfoResponse{.GuildId = "saltgate",
                                             .GuildState = std::make_shared<Pb::Game::GuildState>(Pb::Game::GuildState{.Id = "saltgate"})});
    EXPECT_THAT(Read(), AllOf(Contains("Name: Moonwell"), Contains(StartsWith("Is there a place at your fire? I bring wood."))));
    Stage.Tap("SendRequestButton");
    Stage.Run(0.5);
    EXPECT_FALSE(Hub->ScreenHandler->IsWindowOpen(ScreenType::SendGuildRequest));
    Stage.Tap("OkButton");
    // Long enough for the page to stop waiting for a reply to the letter, so that the button for
    // founding works again.
    Stage.Run(12);
    Stage.Tap("OpenCreateGuildButton");                                     // as nobody answers
    Stage.Run(0.5);
    // The neighbours take the player in while the panel for founding is open. It has to give way
    // to the page of a member, or a second guild could be paid for.
    LiveOn();                                                               // they have read it
    Stage.Run(1);
    EXPECT_EQ(Game.Metagame().GuildEngine->GetGuildId(), "moonwell");
    Stage.Tap("OkButton");
    Stage.Run(0.5);
    EXPECT_FALSE(CanTap("CreateGuildButton"));
    EXPECT_TRUE(CanTap("GuildFuseRequestButton"));
}

TEST_F(GuildPage, ARequestToJoinIsAnsweredOnce) {
    Open();
    Pb::Messages::S2C_GuildFeedInit feed{.GuildId = Neighbours.Guild->Id};
    feed.Entries.push_back(std::make_shared<GuildFeedEntry>(
        GuildFeedEntry{.PlayerId = "fennel", .EntryType = GuildFeedEntryType::join_request, .Timestamp = World.Clock.Now, .Message = "May I?"}));
    Push(feed);
    // Finds the row anew at each call, because a refresh of the lists may put another object in
    // its place.
    auto row = [&] { return Meta().FriendsClient->Feed().FindJoinRequest(PlayerId("fennel")); };
    auto& entry = Game.Metagame().GuildEngine->GuildFeed().back();
    Meta().FriendsClient->Feed().ScrollToItem(entry, true);
    Stage.Run(0.5);
    LineIsDown = true;
    // Clicked without a finger, so the refresh in the next line follows before a single frame has
    // passed.
    row()->Search("ApproveButton")->Get<Platform::Button>()->Click();
    Meta().FriendsClient->RefreshLists();                                   // somebody else's news
    Stage.Run(0.5);
    // The row may have been rebuilt, yet its buttons stay hidden, as the engine's memory of the
    // given answer counts and not the state of the row.
    EXPECT_FALSE(row()->Search("Buttons")->Active());
    OnTheWay = [](auto& answer) {
        using enum Pb::Messages::S2C_GuildJoinRequestApproveResponse::ResultCode;
        if (answer.Id != Pb::Messages::S2C_GuildJoinRequestApproveResponse::MessageId) return false;
        // A full guild is a refusal that can pass, so the request has to become answerable again.
        answer.Record = Pb::Write(Pb::Messages::S2C_GuildJoinRequestApproveResponse{.TargetPlayerId = "fennel", .Result = GuildFull});
        return true;
    };
    LineIsDown = false;
    Stage.Run(1);
    EXPECT_TRUE(row()->Search("Buttons")->Active()) << "once there is room";
}

TEST_F(GuildPage, NewsUnderAFingerAnswersNobodyElse) {
    Open();
    auto& rules = *Game.Metagame().GuildEngine;
    // Press and release happen at the same point of the screen, with the news in between. If the
    // rows have moved meanwhile, a different button lies under the finger at the release. The
    // single frame after the press lets the page notice it before anything changes.
    auto touch = [&](const Platform::Object& button, const auto& news) {    // which comes while the finger is down
        auto& input = Stage.World.The<Platform::Input>();
        auto place = Platform::Onlooker(Stage.World).MiddleOf(button);
        input.Press(place);
        Stage.Frame();
        Push(news);
        input.Release(place);
        Stage.Run(0.5);
    };
    auto entry = [&](const char* who, GuildFeedEntryType type, const char* target = "") {
        return std::make_shared<GuildFeedEntry>(
            GuildFeedEntry{.PlayerId = who, .EntryType = type, .Timestamp = World.Clock.Now, .TargetPlayerId = target});
    };
    using enum GuildFeedEntryType;
    auto& id = Neighbours.Guild->Id;
    LineIsDown = true;                                                      // what is answered stays so
    Push(Pb::Messages::S2C_GuildFeedInit{
        .GuildId = id, .Entries = {entry("edric", join_request), entry("fennel", join_request), entry("corvin", join_request)}});
    auto& feed = Meta().FriendsClient->Feed();
    // Looks the button up anew before each touch, since the news may have rebuilt the row. The
    // return type is spelled out as a reference, as a lambda would otherwise return the object by
    // value.
    auto approve = [&]() -> auto& {
        // Index 1 is fennel, who stands between edric and corvin, so a shift of the rows in either
        // direction would hit a neighbour.
        feed.ScrollToItem(rules.GuildFeed()[1], true);
        Stage.Run(0.5);
        return *feed.FindJoinRequest(PlayerId("fennel"))->Search("ApproveButton");
    };
    // Edric's row goes while the finger is on fennel's button. The touch then has to count for
    // nobody, neither for fennel nor for corvin, who may have slid under it.
    touch(approve(), Pb::Messages::S2C_GuildFeedUpdate{.GuildId = id, .NewEntries = {entry("edric", join_request_expired, "edric")}});
    for (auto* who : {"fennel", "corvin"}) EXPECT_FALSE(rules.HasAnsweredJoinRequest(who)) << who;
    // A new chat line leaves the touched request as it was, so here the release must still count.
    touch(approve(), Pb::Messages::S2C_GuildFeedUpdate{.GuildId = id, .NewEntries = {entry("aldis", chat)}});
    EXPECT_TRUE(rules.HasAnsweredJoinRequest("fennel")) << "nothing has changed there";

    Pb::Messages::S2C_GuildFuseRequestsInit calls{.GuildId = id, .Requests = {Call("corvin")}};
    Push(calls);
    feed.ScrollToItem(Game.Metagame().GuildFuseEngine->FindFuseRequest(PlayerId("corvin")), true);
    Stage.Run(0.5);
    // The list of calls is sent a second time with the same content. The touch belongs to the call
    // and not to the object of its row, so it must survive the renewal.
    touch(*feed.FindFuseRequest(PlayerId("corvin"))->Search("DonateButton"), calls);
    EXPECT_THAT(Read(), Contains("Help for Corvin")) << "the same call, told anew";
    Stage.PressBack();
    Stage.Run(0.5);

    Stage.Tap("GuildHeader");
    Stage.Run(1);
    touch(Stage.At("MemberList/KickButton"), Pb::Messages::S2C_GuildStateChanged{.GuildState = Neighbours.Guild});
    EXPECT_TRUE(CanTap("YesButton")) << "the same member, told anew";
}

TEST_F(GuildPage, FriendsComeAndGo) {
    Open();
    auto& rules = *Game.Metagame().FriendEngine;
    int32_t count = rules.GetFriendCount();
    // Noted before the request is accepted, because the marker must not move when a friend is
    // added.
    auto gifts = Stage.TextOf("FeedButton/MarkerCount");
    Stage.Tap("FriendsButton");
    Stage.Run(0.5);
    Stage.Tap("FriendList/AcceptButton");
    Stage.Run(0.5);
    EXPECT_EQ(rules.GetFriendCount(), count + 1);
    EXPECT_EQ(Stage.TextOf("FeedButton/MarkerCount"), gifts) << "The chat counts only what is there.";
    Stage.Tap("FriendList/RemoveButton");
    Stage.Run(0.5);
    Stage.Tap("YesButton");
    Stage.Run(0.5);
    EXPECT_EQ(rules.GetFriendCount(), count);
}

// A link names only his id.
TEST_F(GuildPage, WhoeverIsFollowedGetsHisNameWhenItIsKnown) {
    Open();
    // At this point the game knows the player's id and has no name for it.
    Game.Metagame().FriendEngine->TryFollowPlayer(PlayerId("orla"));
    Stage.Run(1);
    Stage.Tap("Notifications/OkButton");
    Stage.Run(0.5);
    Stage.Tap("FriendsButton");
    Stage.Run(0.5);
    Stage.Tap("FollowHeader");
    Stage.Run(0.5);
    auto info = std::make_shared<Pb::Game::PublicPlayerInfo>(Pb::Game::PublicPlayerInfo{.PlayerId = "orla", .Name = "Orla"});
    // The list is already open when the name arrives, so it has to be drawn again without a tap.
    Push(Pb::Messages::S2C_GetPlayerInfo{.Players = {info}});
    EXPECT_THAT(Read(), Contains("Orla"));
}

TEST_F(GuildPage, MembersHelpEachOther) {
    Open();
    auto& rules = *Game.Metagame().GuildFuseEngine;
    auto& feed = Meta().FriendsClient->Feed();
    // Scrolls first, then looks for the row, so that a row far down the list can be found as well.
    // A failed ASSERT leaves only this lambda and not the whole test, so the checks after the call
    // still run.
    auto press = [&](const PlayerId& requester, const char* button) {       // on the row of his request, wherever that stands
        feed.ScrollToItem(rules.FindFuseRequest(requester), true);
        Stage.Run(0.5);
        auto row = feed.FindFuseRequest(requester);
        ASSERT_TRUE(row);
        row->Search(button)->Get<Platform::Button>()->Click();
        Stage.Run(1);
    };
    Stage.Tap("GuildFuseRequestButton");
    Stage.Run(0.5);
    EXPECT_FALSE(CanTap("HeroSelection/SelectionReadyButton"));             // for whom?
    Stage.Tap("SelectionHeroes/MenuHeroUILayoutPrefab");
    Stage.Run(0.3);
    Stage.Tap("HeroSelection/SelectionReadyButton");
    Stage.Run(1);
    ASSERT_TRUE(rules.HasActiveFuseRequest());
    EXPECT_FALSE(CanTap("GuildFuseRequestButton"));
    // The neighbours give to the player's own call, which is what allows it to be collected at the
    // end.
    for (int i = 0; i < 3; i++) LiveOn();
    Stage.Run(0.5);

    auto aldis = PlayerId("aldis");
    int32_t points = Game.Player().GuildPoints(), given = rules.FindFuseRequest(aldis)->DonatedExperience;
    press(aldis, "DonateButton");
    auto cards = Stage.At("SelectionHeroes").AllInChildren<Platform::Button>();
    // A card's button knows nothing of its hero, so the way goes up to the HeroElement around it
    // and from its id to the engine.
    auto heroOn = [&](auto& card) { return Game.Metagame().HeroEngine->TryGetHero(card->Owner().template InParents<Client::HeroElement>()->HeroId()); };
    for (auto& card : cards)
        if (IsInAnyParty(Game.Metagame(), heroOn(card)->Id)) card->Click(); // nobody gives these away
    // Every card of a party member has been clicked by now, and none of them may have been
    // accepted as a gift.
    EXPECT_FALSE(CanTap("HeroSelection/SelectionReadyButton"));
    Hero* gift = nullptr;
    // Once the selection is ready no further card is looked at, so gift ends up as the hero whose
    // click made it ready. Kinds meant to be given away are skipped, as the warning further down
    // is for ordinary heroes.
    for (auto& card : cards)
        if (!CanTap("HeroSelection/SelectionReadyButton")) {
            gift = heroOn(card);
            auto& kind = gift->HeroData();
            if (!kind.IsExpMonster && !kind.IsEvolveMaterial && !kind.IsSacrifice) card->Click();              // they are made for it
        }
    ASSERT_TRUE(gift);
    // The hero is raised to the highest level and the call is left with 1 experience to go, so the
    // gift is surely too much. Both old values are kept, as they are put back for the real
    // donation.
    int32_t level = std::exchange(gift->Level, gift->GetMaxLevel());
    auto request = rules.FindFuseRequest(aldis);
    int32_t required = std::exchange(request->RequiredExperience, given + 1);
    Stage.Tap("HeroSelection/SelectionReadyButton");
    Stage.Run(0.5);
    EXPECT_THAT(Read(), Contains(AllOf(HasSubstr(gift->Name()), HasSubstr("more than was asked for"))));
    Stage.PressBack();
    Stage.Run(0.5);
    // Stepping back from the warning must cost nothing and bring nothing.
    EXPECT_EQ(Game.Player().GuildPoints(), points);
    request->RequiredExperience = required;
    gift->Level = level;
    for (auto& card : cards)
        if (heroOn(card) == gift) card->Click();
    Stage.Tap("HeroSelection/SelectionReadyButton");
    Stage.Run(0.5);
    EXPECT_THAT(Read(), Contains(HasSubstr("never comes back")));           // the best who may go
    Stage.Tap("Notifications/YesButton");
    Stage.Run(1);
    int32_t gems = Game.Player().Gems();
    Stage.TapAt({});                                                        // while the guild thanks him
    // A purchase in the middle of the thanks. It has to go through at once, which the falling
    // number of gems shows, and must not wait for the end of the show.
    GameExts::ShopBuyIncreaseHeroLimit(Game, 1, {});
    Stage.Run(0.1);
    EXPECT_LT(Game.Player().Gems(), gems);
    // Lets the rest of the thanks pass before points and donation are compared.
    Stage.Run(6);
    EXPECT_GT(Game.Player().GuildPoints(), points);
    EXPECT_GT(rules.FindFuseRequest(aldis)->DonatedExperience, given);
    EXPECT_FALSE(feed.FindFuseRequest(aldis));      // once is enough

    // Noted anew, so that the next comparison measures the draught alone and not the hero given
    // before.
    points = Game.Player().GuildPoints();
    Stage.Tap("FeedList/DonateButton");                                     // a draught for somebody who fell in the maze
    Stage.Run(0.5);
    Stage.At("ItemSelection").Search("Items")->AllInChildren<Platform::Button>().back()->Click();
    Stage.Run(0.3);
    Stage.Tap("ItemSelection/SelectionReadyButton");
    Stage.Run(0.5);
    EXPECT_GT(Game.Player().GuildPoints(), points);

    // The neighbours' gifts from the beginning are fetched here, which closes the call and shows
    // the stronger hero.
    press(Game.Player().Id(), "CollectButton");
    EXPECT_FALSE(rules.HasActiveFuseRequest());
    EXPECT_EQ(Hub->ScreenHandler->CurrentScreen(), ScreenType::HeroFusionResult);
}

TEST_F(GuildPage, ThanksForManyGiftsKeepNobodyWaiting) {
    Open();
    auto& rules = *Game.Metagame().GuildFuseEngine;
    for (int i = 0; i < 2; i++) {
        auto gift = Game.Metagame().HeroEngine->RewardHero(HeroDataId("Dream4"), 1, HeroSource::Voucher, Econ());
        // A member may give to a call only once. Forgetting the donors lets the second round give
        // to the same one.
        rules.FindFuseRequest(PlayerId("aldis"))->DonatorIds.clear();
        Stage.TapAt({});
        rules.GuildFuseRequestDonate(PlayerId("aldis"), {gift}, true);
        Stage.Run(1.8);
        // The shown number has to have caught up with the real one after 1.8 seconds, in the
        // second round just as in the first.
        EXPECT_EQ(Stage.TextOf("GuildPointsAmount"), Format("{0}", Game.Player().GuildPoints())) << "gift " << i;
    }
    // Five thanks at once, with no time between them to be shown one by one.
    for (int i = 0; i < 5; i++) Game.Events().Post(std::make_shared<GuildFuseDonateEvent>());
    Stage.Run(0.5);
    bool isAnswered = false;
    // The action runs when the hub finds the connection in order. It must do so within half a
    // second, although the thanks may still be going on.
    Hub->VerifyServerConnectionAndDoAction([&] { isAnswered = true; });
    Stage.Run(0.5);
    EXPECT_TRUE(isAnswered);
}

TEST_F(GuildPage, WhoeverIsThankedHelpsWhomHeTouches) {
    Open();
    auto ask = [&](const std::string& member, int32_t given) {
        Push(Pb::Messages::S2C_GuildFuseRequestUpdate{.GuildId = Neighbours.Guild->Id, .Request = Call(member, given)});
    };
    for (auto* member : {"sorrel", "corvin"}) ask(member, 0);
    auto& feed = Meta().FriendsClient->Feed();
    // Corvin's row is brought into view first, so that it moves when the one of sorrel disappears.
    feed.ScrollToItem(Game.Metagame().GuildFuseEngine->FindFuseRequest(PlayerId("corvin")), true);
    Game.Events().Post(std::make_shared<GuildFuseDonateEvent>());
    Stage.Run(0.5);
    // The full 2000 that were asked for, which completes her call.
    ask("sorrel", 2000);                                                    // others have helped her, and her row goes
    // A drag by nothing is a finger put down and lifted at the same place. It hits the button
    // where it stands at that moment, after the rows have closed up.
    Stage.Drag(*feed.FindFuseRequest(PlayerId("corvin"))->Search("DonateButton"), {{0, 0}});
    Stage.Run(0.5);
    EXPECT_THAT(Read(), Contains("Help for Corvin"));
}

TEST_F(GuildPage, NobodyIsHelpedBackIntoAMazeThatIsOver) {
    Open();
    auto& rules = *Game.Metagame().MazeEngine;
    // One second past the end of the maze, with the page still showing a call from before.
    World.Clock.Pass(rules.SecondsUntilMazeEnd(rules.GetCurrentMazeId()) + 1);
    // Clicked directly, so the answer does not depend on whether the button could still be reached
    // by a finger.
    Stage.At("GuildMazeReviveLayout/DonateButton").Get<Platform::Button>()->Click();
    Stage.Run(0.5);
    EXPECT_FALSE(CanTap("GuildMazeReviveLayout/DonateButton"));
}

TEST_F(GuildPage, TheChatLeadsNobodyOutOfABattle) {
    // Begins without the guild page, since the chat is opened from within the battle.
    Begin();
    Enter("dung1");
    Stage.Tap("ChatButton");
    Stage.Run(1);
    Stage.Tap("Chat/FeedList/GuildJoinRequestLayout/HeroCard");
    Stage.Run(1);
    // No window may have opened over the battle, although the card was touched.
    EXPECT_EQ(Hub->ScreenHandler->CurrentWindowScreen(), ScreenType::None);
}

TEST_F(GuildPage, AShortFeedNamesWhoSpeaksOnce) {
    auto& content = Stage.World.The<Platform::Content>();
    // The list is built by hand from its prefab, without a game around it, so its Content has to
    // be connected here too.
    auto& object = content.Make("scroll", Stage.Canvas);
    auto& list = object.Add<Client::FeedList>();
    list.Content = object.Search("Content");
    auto add = [&](const char* id, const char* player, int64_t time) {
        // The row is named after its time, which lets the result be read as a plain string.
        auto& row = Stage.World.Workshop.AddChild(Format("{0}", time));
        auto& element = row.Add<Client::FeedElement>();
        element.Id = id, element.PlayerId = player, element.TimeStamp = time;
        row.AddChild("Header");
        list.Add(row);
    };
    // Added as 4, 1, 3, 2, so that neither the order of adding nor its reverse gives the expected
    // result.
    add("ChatMessage", "aldis", 4);
    add("ChatMessage", "aldis", 1);
    add("JoinMessage", "aldis", 3);
    add("ChatMessage", "aldis", 2);
    list.Sort();
    std::string order;
    for (auto& row : list.GetItems()) order += row->Name + (row->Search("Header")->ActiveSelf() ? "! " : " ");
    // The exclamation mark stands for a visible header. 1 is the first to speak and has one, 2 is
    // the same player with the same kind of message and has none. 3 is of another kind, and 4
    // follows a row of another kind, so both show theirs again.
    EXPECT_EQ(order, "1! 2 3! 4! ");
}

// The chest among the prizes opens when it is known where it comes from.
TEST_F(GuildPage, AFallenTitanPaysEachMember) {
    Begin();
    using Progress = Pb::Game::GuildBossEventProgress;
    Pb::Messages::S2C_GuildBossUnclaimedRewards rewards;
    // Ranks count from 0, so the first of these is shown as place 1.
    for (int32_t rank : {0, 90'000})                                        // too far behind for a prize
        rewards.Unclaimed.push_back(std::make_shared<Progress>(Progress{.EventId = "titan1", .GuildRank = rank}));
    // Each look at this clock moves it on by a second, so to the pump every step seems to take
    // that long. Prizes and chest have to appear nevertheless.
    Hub->EventPump->Now = [now = std::chrono::steady_clock::now()]() mutable { return now += std::chrono::seconds(1); };    // a slow device
    Push(rewards);
    Stage.Run(1);
    EXPECT_EQ(Stage.At("GuildPosition").Get<Platform::Text>()->GetText(), "1");
    Stage.Tap("Notifications/OkButton");
    ASSERT_TRUE(Stage.RunUntil([&] { return CanTap("ChestOpening/Background"); }));
    // A tap brings the next find until the summary shows. The limit of 30 lets the test end with a
    // failure instead of running forever.
    for (int finds = 0; finds < 30 && !Stage.At("ChestOpening/Summary").Active(); finds++) {
        Stage.Tap("ChestOpening/Background");
        Stage.Run(0.5);
    }
    Stage.Run(2);
    Stage.Tap("Summary/ClaimButton");
    Stage.Run(3);
    // Two seasons were reported but only one brought a prize, so no second notification may be
    // waiting behind the chest.
    EXPECT_FALSE(CanTap("Notifications/OkButton"));
}

/*
 * Plays a client against a sandbox server, ends both, and checks what the next server makes of the
 * folder they leave. An Evening is one such pair; it keeps the last message of each name in Told,
 * and Begin logs in and returns them for comparison. The fixture holds the folder and the clock,
 * which stands still until a test moves Now. A folder is open to one server at a time, so an
 * Evening must end before the next one begins in it, or the next one works on a copy. Further
 * tests damage the files, fill the disk or take away the right to write.
 */
#include "core/bytes.h"
#include "engine/foundation/language.h"
#include "sandbox/database.h"
#include "sandbox/game_data.h"
#include "sandbox/requests.h"
#include "tests/support/log_lines.h"
#include "tests/support/session_client.h"

#include <gmock/gmock.h>

#include <barrier>
#include <fstream>
#include <future>
#include <utility>

#include <openssl/sha.h>
#include <sqlite3.h>

using namespace Qor;
using namespace Qor::Pb::Messages;
using Sandbox::Fault;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::StartsWith;
namespace fs = std::filesystem;

namespace {

// Reading makes every text present, so messages that say the same become the same.
template<class... Messages>
std::string Whole(uint32_t id, std::string_view body, TypeList<Messages...>) {
    // The fold compares the id with each message type of the list. An id that is in none of them
    // leaves the text empty.
    std::string whole;
    ((Messages::MessageId == id ? void(whole = Pb::Write(Pb::Read<Messages>(body))) : void()), ...);
    return whole;
}

// Somebody logs in with a device that nobody knows, to the server that keeps its world in this folder.
struct Evening : SessionClient {
    std::map<std::string, std::string> Told;                                // by the server: the last message of each name

    explicit Evening(const fs::path& world, const char* player = "champion") : SessionClient(DataOf(world, player)) {}
    static Sandbox::GameData DataOf(const fs::path& world, const char* player) {
        return {Sandbox::GameConfigBytes(), Sandbox::TextsBytes(), Sandbox::PlayerBytes(player), {{"heroes", ""}}, world, Sandbox::Messages(),
                Sandbox::Translations()};
    }
    bool OnMessage(uint32_t id, std::string_view body) override {
        // Noted before the client handles it, so the message is in Told even while the client's
        // own handling still runs.
        Told[Sandbox::MessageName(id)] = Whole(id, body, ServerMessages());
        return SessionClient::OnMessage(id, body);
    }
    // The lookup adds an empty entry for a message that never came. Told.contains is true for that
    // name from then on, so wait for a message before asking for it here.
    template<class Message>
    Message Last() { return Pb::Read<Message>(Told[Sandbox::MessageName(Message::MessageId)]); }

    // All that a login tells.
    std::map<std::string, std::string> Begin() {
        // What an earlier login told must go first, or a message that the server leaves out this
        // time would seem to have come again.
        Told.clear();
        NewGame();
        LogIn();
        Do(C2S_GameStarted());
        // These are left out of the comparison between two evenings. After Begin, Last finds
        // nothing for them until they come anew.
        for (auto* ofTheLine : {"S2C_Acknowledge", "S2C_Authenticated", "S2C_GameConfig", "S2C_HeartBeat", "S2C_L10N"}) Told.erase(ofTheLine);
        // The client's own view of player and guild is compared as well, under names that no
        // message has.
        Told["state"] = Pb::Write(*Player->State);
        Told["guild"] = Player->Guild ? Pb::Write(*Player->Guild) : "";
        return Told;
    }
    // Returns once the server has acknowledged what was sent, and lets the client run its frames
    // after that. Answers that the server gives later, after a beat, need an Until of their own.
    template<class Request>
    void Do(const Request& request) {
        Send(request);
        Until([&] { return Connection->HasAllAcknowledged(); });
        Frames();
    }
    // Changes the client's state first and returns the whole of it, written, as the StateAfter of
    // a request. Other changes a test has made to the state go along, so With(0) is a way to send
    // them.
    std::string With(int32_t gems) {                                        // the player's state
        Player->State->FreeGems += gems;
        return Pb::Write(*Player->State);
    }
};

struct Evenings : testing::Test {
    // The lambda reads Now when it is called, not when it is made, so a test moves the server's
    // clock by changing the member. The former function is kept here, because the lambda must not
    // outlive the fixture.
    std::function<int64_t()> RealTime = std::exchange(Sandbox::Now, [this] { return Now; });
    int64_t Now = 1'767'268'800'000;                                        // 2026-01-01 12:00
    FreshFolder World;
    ~Evenings() override {
        Sandbox::Now = RealTime;
        Engine::ConfigurationOverride::Load("");
    }
};

// What somebody does in an evening, one request after the other.
using Deed = std::function<void(Evening&)>;
template<class Request>
Deed Sends(Request request, int32_t gems = 0) {
    // The state is taken when the deed is done, not when the list is built, so it holds what the
    // deeds before it have changed. Without a StateAfter in the request the gems have no effect.
    // It doesn't wait for an acknowledgement; whoever runs the deeds does.
    return [=](Evening& evening) mutable {
        if constexpr (requires { request.StateAfter; }) request.StateAfter = evening.With(gems);
        evening.Send(request);
    };
}
// A new object at each call, but the same transaction, so the second validation in a world is of
// an order that was already claimed.
std::shared_ptr<Pb::Game::Purchase> Order() {
    return std::make_shared<Pb::Game::Purchase>(Pb::Game::Purchase{.TransactionId = "order", .ProductId = "harvestpack"});
}
// The order counts: the purchase is validated before it is claimed, and the old guild is left
// before a new one is founded. AServerMayBeKilledAtEveryStep names deeds by their index, counted
// from 0, such as 3 for the voucher and 14 for the new guild. Whoever inserts a deed must move
// those numbers too.
std::vector<Deed> AllDeeds() {
    auto donation = std::make_shared<Pb::Game::GuildFuseDonation>(Pb::Game::GuildFuseDonation{.DonatorId = "champion", .DonatedExperience = 500});
    return {
        Sends(C2S_GuildFuseDonate{.GuildId = "emberwatch", .RequesterId = "aldis", .Donation = donation}),
        Sends(C2S_GuildJoinRequestApprove{.GuildId = "emberwatch", .TargetPlayerId = "edric"}),
        Sends(C2S_MazeGuildRewardClaim{.MazeId = "maze1", .SectionId = "section1", .RewarderId = "corvin"}),
        Sends(C2S_VoucherClaim{.VoucherId = "thanks"}, 50),
        Sends(C2S_DailyQuestClaim{.DailyQuestId = "EnterDungeon"}, 5),
        Sends(C2S_DailyBoostClaim{.DailyBoostId = "Snack"}),
        Sends(C2S_PvPBattleStart{.OpponentId = "aldis"}),
        Sends(C2S_PvPBattleResult{.Winner = Pb::Game::PvPBattle::Winner::Attacker, .Time = Sandbox::At(Sandbox::Now())}),
        Sends(C2S_FriendsCollectHonor{.FriendIds = {"garrick"}}),
        Sends(C2S_FriendsUse{.FriendId = "garrick"}),
        Sends(C2S_InAppValidatePurchase{.Purchase = Order()}),
        Sends(C2S_InAppPurchaseClaim{.TransactionId = "order"}, 300),
        Sends(C2S_GuildChat{.GuildId = "emberwatch", .Message = "Farewell!"}),
        Sends(C2S_GuildLeave{.GuildId = "emberwatch"}),
        Sends(C2S_GuildCreate{.Name = "Night Owls"}, -100),
        Sends(C2S_GuildChat{.GuildId = "guild-champion", .Message = "Good evening"}),
    };
}

TEST_F(Evenings, TheNextOneGoesOnWhereTheLastOneEnded) {
    std::map<std::string, std::string> before;
    {
        Evening first(World);
        EXPECT_TRUE((first.Begin(), first.Player->NewPlayer));
        for (auto& deed : AllDeeds()) deed(first);
        first.Until([&] { return first.Connection->HasAllAcknowledged(); });
        // A second login at the same server gives the record to compare with. The block then ends,
        // which closes the world for the next Evening.
        before = first.Begin();
    }
    Evening second(World);
    auto after = second.Begin();
    EXPECT_FALSE(second.Player->NewPlayer);
    // A message that is missing in the second evening is an empty text here and differs from any
    // that said something. Hexadecimal keeps the binary records readable when they differ.
    for (auto& [name, record] : before) EXPECT_EQ(ToHexadecimal(after[name]), ToHexadecimal(record)) << name;

    EXPECT_EQ(second.Player->Guild->Name, "Night Owls");
    EXPECT_EQ(second.Last<S2C_GuildFeedInit>().Entries.back()->Message, "Good evening");
    EXPECT_GT(second.Last<S2C_PvPInfo>().Seasons.back()->Trophies, 380);
    std::vector<std::string> letters;
    for (auto& letter : second.Last<S2C_Vouchers>().Vouchers) letters.push_back(letter->Id);
    // The voucher "thanks" was claimed among the deeds, so it must not be in the list again.
    EXPECT_THAT(letters, ElementsAre("parcel", StartsWith("harvest cart")));             // a cart full of bought apples
    second.Do(C2S_InAppValidatePurchase{.Purchase = Order()});
    EXPECT_EQ(second.Last<S2C_InAppValidatePurchaseResult>().Result, S2C_InAppValidatePurchaseResult::ResultCode::Claimed);
}

// As the tests below expect it, the status is 0 while a season runs, 1 once it has ended and 2
// when its rewards are claimed.
std::vector<std::string> SeasonsOf(Evening& evening) {                      // each with its status and trophies
    std::vector<std::string> known;
    for (auto& season : evening.Last<S2C_PvPInfo>().Seasons)
        known.push_back(Format("{0} {1} {2}", season->SeasonId.Get(), int32_t(season->Status), season->Trophies));
    return known;
}

TEST_F(Evenings, DaysAndSeasonsEndBetweenThem) {
    {
        Evening first(World);
        first.Begin();
        EXPECT_THAT(SeasonsOf(first), ElementsAre("season0 1 450", "season1 0 380"));
        EXPECT_EQ(first.Last<S2C_DailyQuestsInit>().DailyQuestStates.size(), 4u);
        first.Do(C2S_PvPSeasonClaimRewards{.StateAfter = first.With(0), .SeasonId = "season0"});
        first.Do(C2S_DailyBoostClaim{.StateAfter = first.With(0), .DailyBoostId = "Snack"});
    }
    Now += 60 * Sandbox::Day;                                               // 2026-03-02
    // Both rounds are on the same day. The first finds season1 ended and claims it in its last
    // line, the second must find it claimed. The season0 that was claimed in January is no longer
    // listed in either.
    for (bool isClaimed : {false, true}) {
        Evening later(World);
        later.Begin();
        EXPECT_THAT(SeasonsOf(later), ElementsAre(isClaimed ? "season1 2 380" : "season1 1 380", "season202603 0 0"));
        EXPECT_TRUE(later.Last<S2C_DailyQuestsInit>().DailyQuestStates.empty());
        EXPECT_EQ(later.Last<S2C_DailyQuestsInit>().DailyBoostIndex, 0);
        // The second of March 2026 is a Monday, and the offer ends at the midnight that begins the
        // next one.
        EXPECT_EQ(later.Last<S2C_ShopElements>().Elements[0]->EndTime, "2026-03-09 00:00:00");
        EXPECT_EQ(later.Last<S2C_MazeReviveRequestsInit>().Requests.at(0)->MazeId, "maze202603");
        EXPECT_TRUE(later.Last<S2C_FriendsRefreshed>().FriendSentRequests.empty());
        later.Do(C2S_PvPSeasonClaimRewards{.StateAfter = later.With(0), .SeasonId = "season1"});
    }
}

TEST_F(Evenings, TheClockMayBeSetBackMeanwhile) {
    Evening evening(World);
    evening.Begin();
    // The client hears the later time first, so that the second beat has something to take back.
    // Now stands still in between, which is why the wait can ask for equality.
    evening.Server.Beat();
    Now -= 120 * Sandbox::Minute;
    evening.Server.Beat();
    evening.Until([&] { return evening.Clock.Now == Now; });
}

TEST_F(Evenings, TheClockMayBeSetBackBetweenThem) {
    // The friend has to be in the list, since the result of the search is used without a look at
    // the end.
    auto honorOf = [](Evening& evening, const std::string& friendId) {
        auto friends = evening.Last<S2C_FriendsRefreshed>().Friends;
        return (*std::ranges::find_if(friends, [&](auto& known) { return known->PlayerId == friendId; }))->CollectableHonor;
    };
    {
        Evening first(World);
        first.Begin();
        first.Do(C2S_FriendsCollectHonor{.FriendIds = {"edric"}});
        first.Do(C2S_GuildChat{.GuildId = "emberwatch", .Message = "Farewell!"});
    }
    // From 1 January back to 22 November. Honor that was collected in the "future" must not be
    // there a second time.
    Now -= 40 * Sandbox::Day;
    Evening later(World);
    later.Begin();
    EXPECT_EQ(honorOf(later, "edric"), 0);
    // Only 23 hours and 59 minutes pass, but the date changes from the 22nd to the 23rd. The new
    // honor must come with the date and not after 24 full hours.
    Now += Sandbox::Day - Sandbox::Minute;                                  // the next day, a little earlier
    later.Server.Beat();
    later.Until([&] { return later.Told.contains("S2C_GuildFeedUpdate"); });            // somebody has answered
    // The list in Told is still the one from the login; the refresh brings the present one.
    later.Do(C2S_FriendsRefresh());
    EXPECT_GT(honorOf(later, "edric"), 0);
}

TEST_F(Evenings, NobodyThanksWhoeverIsNew) {
    Evening first(World, "new");
    first.Begin();
    first.Do(C2S_FriendsInvite{.FriendId = "aldis"});
    auto friends = first.Last<S2C_FriendsRefreshed>().Friends;
    // Without this check a list that holds nobody but the invited one would pass too.
    EXPECT_GT(friends.size(), 1u);
    for (auto& known : friends) EXPECT_EQ(known->CollectableHonor, 0) << known->PlayerId.Get();
}

TEST_F(Evenings, TheOthersWriteInThePlayersLanguage) {
    Evening evening(World);
    // Set before the login, because the guild's feed that comes with it must already be in German.
    evening.Preferences.SetInt("Language", int32_t(Engine::SystemLanguage::German));
    evening.Begin();
    EXPECT_EQ(evening.Last<S2C_GuildFeedInit>().Entries.at(8)->Message, "Willkommen am Feuer!");
    Now += 10 * Sandbox::Minute;
    evening.Server.Beat();
    evening.Until([&] { return evening.Told.contains("S2C_GuildFeedUpdate"); });
    EXPECT_EQ(evening.Last<S2C_GuildFeedUpdate>().NewEntries.at(0)->Message, "Das Feuer brennt gut heute Abend.");
    evening.Do(C2S_GuildChat{.GuildId = "emberwatch", .Message = "On my way!"});
    // The German line was the last update until now, so this also fails when the chat brings no
    // update at all.
    EXPECT_EQ(evening.Last<S2C_GuildFeedUpdate>().NewEntries.at(0)->Message, "On my way!") << "his own words";
}

// For one evening it showed a day in March. Nothing stands still until then, and nothing begins anew.
TEST_F(Evenings, TheClockMayHaveBeenWrong) {
    constexpr int64_t refresh = 8 * 60 * Sandbox::Minute;                   // new goods in the maze's shop
    int64_t today = Now;
    // The temporary ends with this statement, which leaves the world made in January and closed
    // again.
    Evening(World).Begin();
    Now += 70 * Sandbox::Day;                                               // 2026-03-12
    {
        Evening wrong(World);
        wrong.Begin();
        auto& state = *wrong.Player->State;
        // The client's state gets the times that a wrong clock would have put there. This has to
        // come before the claims below, since their StateAfter carries it to the server.
        state.EnergyLastUpdated = Sandbox::At(Now);
        state.TimerChests.at(0)->TimerStart = Sandbox::At(Now);
        state.MazeShopState = std::make_shared<Pb::Game::MazeShopState>();
        state.MazeShopState->NextFreeRefreshAt = Sandbox::At(Now + refresh);
        state.DailyReward = std::make_shared<Pb::Game::DailyRewardState>(Pb::Game::DailyRewardState{.LastClaimedOnDay = 12});
        wrong.Do(C2S_PvPSeasonClaimRewards{.StateAfter = wrong.With(0), .SeasonId = "season1"});
        wrong.Do(C2S_DailyQuestClaim{.StateAfter = wrong.With(0), .DailyQuestId = "EnterDungeon"});
        // Time enough for somebody to attack the player, so that the world also keeps a defence
        // with a time in March.
        Now += 30 * Sandbox::Minute;
        wrong.Server.Beat();
        wrong.Until([&] { return wrong.Told.contains("S2C_PvPAttackedNotification"); });
    }
    // One minute after the first evening, so nearly everything noted in the second one lies in the
    // future.
    Now = today + Sandbox::Minute;
    Evening later(World);
    later.Begin();
    auto& state = *later.Player->State;
    // Claimed on day 12, but today is the 1st: the day is taken back to 1. Times that lie ahead
    // become Now in the same way, and the shop's refresh is at most its eight hours away.
    EXPECT_EQ(state.DailyReward->LastClaimedOnDay, 1) << "else there is no gift until the 12th";
    EXPECT_EQ(state.EnergyLastUpdated->MillisecondsSinceEpoch, Now);
    EXPECT_EQ(state.TimerChests.at(0)->TimerStart->MillisecondsSinceEpoch, Now);
    EXPECT_EQ(state.MazeShopState->NextFreeRefreshAt->MillisecondsSinceEpoch, Now + refresh);
    // The season of March has ended with its 22 trophies, and season1 runs again with its 380
    // although its rewards were claimed in the wrong evening.
    EXPECT_THAT(SeasonsOf(later), ElementsAre("season0 1 450", "season202603 1 22", "season1 0 380"));
    EXPECT_LE(later.Last<S2C_PvPInfo>().Defences.back()->EndTime->MillisecondsSinceEpoch, Now) << "else it is new until March";
    EXPECT_FALSE(later.Last<S2C_DailyQuestsInit>().DailyQuestStates.empty());
}

TEST_F(Evenings, AnEventBeginsAnewAlthoughTheClockWasWrong) {
    // Each call is an evening of its own at the given time. The apples are read before the chest
    // is claimed, so the chest's five show up in the next call: 30 in March, then 35 back in
    // January. A week later the event has begun anew and the count is 0.
    auto applesAt = [&](int64_t time) {
        Now = time;
        Evening evening(World);
        evening.Begin();
        auto apples = evening.Last<S2C_DynamicEventInit>().PlayerEventPoints.at(0)->Points;
        evening.Do(C2S_FreeChestClaim{.StateAfter = evening.With(0)});      // five more
        return apples.empty() ? 0 : apples[0]->Amount;
    };
    int64_t today = Now;
    EXPECT_EQ(applesAt(today + 70 * Sandbox::Day), 30);
    EXPECT_EQ(applesAt(today), 35);
    EXPECT_EQ(applesAt(today + 7 * Sandbox::Day), 0) << "else only in March";
}

// kill -9 leaves the folder as it is at that moment. The next server finds the client still there.
TEST_F(Evenings, AServerMayBeKilledAtEveryStep) {
    auto deeds = AllDeeds();
    // Sends the deeds from the first index up to, but not including, the second, without a pause
    // between them, and waits for the acknowledgements at the end.
    auto play = [&](Evening& evening, size_t from, size_t to) {
        while (from < to) deeds[from++](evening);
        evening.Until([&] { return evening.Connection->HasAllAcknowledged(); });
    };
    // What the same deeds lead to when nobody disturbs them. Each of the twelve runs below must
    // end with the same login.
    FreshFolder undisturbed;
    Evening whole(undisturbed);
    whole.Begin();
    play(whole, 0, deeds.size());
    auto expected = whole.Begin();

    const std::pair<size_t, const char*> answers[] = {
        {3, "S2C_VoucherClaimResponse"}, {10, "S2C_InAppValidatePurchaseResult"}, {11, "S2C_InAppPurchaseClaimResult"}, {14, "S2C_GuildCreateResponse"}};
    for (auto& [deed, answer] : answers)
        for (std::string last : {"", "S2C_Acknowledge", "S2C_HeartBeat"}) { // what the server doesn't get to say; or not even to hear anything
            SCOPED_TRACE(answer + last);
            FreshFolder world, left;
            Evening evening(world);
            evening.Begin();
            play(evening, 0, deed);
            // Set before the deed, so the server stalls at the first message of this name that it
            // comes to. The empty name sets no fault: the folder is copied right after the deed
            // was sent.
            if (!last.empty()) evening.Script.Faults.emplace(last, Fault::Stall);
            deeds[deed](evening);
            if (!last.empty()) evening.Until([&] { return evening.Script.Faults.empty(); });
            // The copy stands for the folder of a killed server. The first server still has the
            // original open, so the next one could not use that.
            fs::copy(world, left, fs::copy_options::recursive);

            Sandbox::Server next(evening.Io, Evening::DataOf(left, "champion"));
            // The client looks up its server here, so the address must be changed before the first
            // server says goodbye and the client searches anew.
            Engine::ConfigurationOverride::Load(R"({"ApiUrl": ")" + next.AuthApiUrl() + R"("})");
            evening.Server.SayGoodbye();
            evening.Frames();
            evening.Seconds += 20;
            // The answer may come from either server, but it has to come, and the client must have
            // logged in at the second one before the remaining deeds are sent.
            evening.Until([&] { return !next.Script().Logins.empty() && evening.Told.contains(answer); });
            play(evening, deed + 1, deeds.size());
            // The client has to take up its session again. A plain login would lose the deeds that
            // were not yet acknowledged.
            EXPECT_EQ(next.Script().Logins.back(), "C2S_Reconnect");
            EXPECT_EQ(next.Script().Complaint, "");
            EXPECT_TRUE(evening.Begin() == expected);
            // The override names a server that ends with this round, so it must be gone before the
            // next client starts.
            Engine::ConfigurationOverride::Load("");
        }
}

// Nobody has asked for these news, and the next ones build on them.
TEST_F(Evenings, NewsArriveAlthoughTheLineBreaks) {
    Evening evening(World, "new");
    evening.Begin();
    evening.Do(C2S_GuildJoinRequest{.GuildId = "moonwell"});
    Now += 20'000;
    // The fault waits for the acceptance, which the beat brings after the clock has moved on
    // twenty seconds. The message is dropped once and must reach the client all the same.
    evening.Script.Faults.emplace("S2C_GuildJoinResponse", Fault::Drop);
    evening.Server.Beat();
    evening.Until([&] { return evening.Told.contains("S2C_GuildJoinResponse"); });
    EXPECT_EQ(evening.Last<S2C_GuildJoinResponse>().GuildState->Members.back()->PlayerId, evening.Player->State->Id);
}

// --- what goes wrong with the disk ---

sqlite3* opened = nullptr;                                                  // last
// SQLite calls this for each connection that it opens while the function is registered. That is
// how the test gets hold of the connection the server uses.
int Remember(sqlite3* database, char**, const sqlite3_api_routines*) {
    opened = database;
    return SQLITE_OK;
}

TEST_F(Evenings, AFullDiskCostsNothing) {
    sqlite3_auto_extension(reinterpret_cast<void (*)()>(Remember));
    Evening evening(World);
    // Taken back at once, or the copy that is opened further down would replace the handle.
    sqlite3_reset_auto_extension();
    evening.Begin();
    evening.Do(C2S_VoucherClaim{.VoucherId = "thanks", .StateAfter = evening.With(50)});
    int32_t gems = evening.Player->State->FreeGems;

    // The limit belongs to a connection and not to the file, so it has to be set on the server's
    // own.
    sqlite3_exec(opened, "PRAGMA max_page_count = 1", nullptr, nullptr, nullptr);              // as many as there are
    // A record this long needs new pages, which the limit refuses. The write fails as it does on a
    // full disk.
    evening.Player->State->Name = std::string(100'000, 'x');
    evening.Send(C2S_VoucherClaim{.VoucherId = "parcel", .StateAfter = evening.With(50)});
    // Three notices show that the server goes on trying, and that the client is told each time.
    evening.Until([&] { return evening.Restarts.size() == 3; });
    EXPECT_THAT(evening.Restarts.back().Message, HasSubstr("The disk is full."));
    FreshFolder left;
    fs::copy(World, left, fs::copy_options::recursive);
    Evening another(left);
    another.Begin();
    // The copy must hold the last state that was acknowledged, without the gems of the second
    // voucher.
    EXPECT_EQ(another.Player->State->FreeGems, gems);

    sqlite3_exec(opened, "PRAGMA max_page_count = 10000", nullptr, nullptr, nullptr);
    // Nothing is sent again by the test: the waiting request must go through by itself once there
    // is room, and count once.
    evening.Until([&] { return evening.Connection->HasAllAcknowledged(); });
    evening.Begin();
    EXPECT_EQ(evening.Player->State->FreeGems, gems + 50);
}

void Overwrite(const fs::path& file, const std::string& bytes) { std::ofstream(file, std::ios::binary) << bytes; }

TEST_F(Evenings, WhatCannotBeReadIsKeptAndToldOf) {
    // Change damages a closed world in which somebody has just earned 100 gems. Gems is how many
    // of these the next evening must find, IsKept whether the unreadable file is put aside as
    // damaged-1.db, and Notice what the player reads, null for nothing.
    struct Case { const char* What; std::function<void(const fs::path& world)> Change; int32_t Gems; bool IsKept; const char* Notice; };
    const char* goesOn = "You go on from the last state that can be read.";
    const Case cases[] = {
        {"nothing", [](auto&) {}, 100, false, nullptr},
        {"cut", [](auto& world) { fs::resize_file(world / "world.db", 5000); }, 100, true, goesOn},
        {"emptied", [](auto& world) { fs::resize_file(world / "world.db", 0); }, 100, false, goesOn},
        {"no database", [](auto& world) { Overwrite(world / "world.db", std::string(5000, '?')); }, 100, true, goesOn},
        {"no record", [](auto& world) { Sandbox::Database(world / "world.db").Write("?"); }, 100, true, goesOn},
        {"one byte", [](auto& world) {
            Sandbox::Database database(world / "world.db");
            auto record = database.Read();
            // The first letter becomes an f, "fmberwatch". The record can still be read as one, so
            // only its checksum tells that it is wrong. If the name were not in it, at would
            // throw.
            record.at(record.find("emberwatch"))++;
            database.Write(record);
        }, 100, true, goesOn},
        {"of a former game, without a checksum", [](auto& world) {
            Sandbox::Database database(world / "world.db");
            auto record = Pb::Read<Pb::Kept::World>(database.Read());
            // A record without a checksum is accepted as it is, without a notice, while a wrong
            // checksum is not.
            record.Checksum.Clear();
            database.Write(Pb::Write(record));
        }, 100, false, nullptr},
        {"all", [](auto& world) {
            // With the spare file gone as well there is nothing to go back to, so the gems are
            // those of a new beginning.
            for (auto* file : {"world.db", "world-spare.db"}) Overwrite(world / file, std::string(5000, '?'));
        }, 0, true, "You begin anew."},
    };
    for (auto& [what, change, gems, isKept, notice] : cases) {
        SCOPED_TRACE(what);
        FreshFolder world;
        int32_t first = 0;
        {
            Evening evening(world);
            evening.Begin();
            first = evening.Player->State->FreeGems;
            evening.Do(C2S_SellHeroes{.StateAfter = evening.With(100)});
        }
        // The evening above has ended by now, so no server writes over the change.
        change(world);
        Evening next(world);
        next.Begin();
        EXPECT_EQ(next.Player->State->FreeGems, first + gems);
        EXPECT_EQ(fs::exists(world / "damaged-1.db"), isKept);
        // This must stop the test when the number is wrong, because the next line reads the first
        // notice.
        ASSERT_EQ(next.Restarts.size(), notice ? 1u : 0u);
        if (notice) EXPECT_THAT(next.Restarts[0].Message, HasSubstr(notice));
    }
}

TEST_F(Evenings, WhoCannotPlayReadsWhy) {
    {
        Evening first(World);
        // The first evening still has the world open, and a second server must not write to it.
        EXPECT_THROW(Evening second(World), Sandbox::DatabaseError);
    }
    sqlite3* ofTomorrow = nullptr;
    sqlite3_open((World / "world.db").c_str(), &ofTomorrow);
    // SQLite leaves this number in the file to the program, and the server takes it for the
    // version of its data. The server starts nevertheless and tells the client when it connects.
    sqlite3_exec(ofTomorrow, "PRAGMA user_version = 1000", nullptr, nullptr, nullptr);
    sqlite3_close(ofTomorrow);
    Evening tooEarly(World);
    tooEarly.Connection->Connect(tooEarly);
    tooEarly.Until([&] { return !tooEarly.Restarts.empty(); });
    EXPECT_THAT(tooEarly.Restarts[0].Message, HasSubstr("of a newer version"));

    FreshFolder folder;
    Overwrite(folder / "file", "");
    // A folder can't be made below an ordinary file. After the file is removed, the server must
    // make the folder and let the client in without another call of Connect.
    Evening evening(folder / "file" / "new");
    evening.Connection->Connect(evening);
    evening.Until([&] { return evening.Restarts.size() == 2; });
    EXPECT_THAT(evening.Restarts[0].Message, HasSubstr("can't be written"));
    fs::remove(folder / "file");
    evening.Until([&] { return bool(evening.Player); });
}

// Whoever starts the program, also root.
struct FilesMayOnlyBeRead : sqlite3_vfs {
    static inline decltype(sqlite3_vfs::xOpen) Open = nullptr;
    FilesMayOnlyBeRead() : sqlite3_vfs(*sqlite3_vfs_find(nullptr)) {
        // A copy of the default file system whose open asks for reading alone, whatever SQLite
        // wanted. File permissions would not do, since they don't hold root back. The lambda must
        // not capture anything to be a plain function pointer, so the former function is in a
        // static member.
        Open = std::exchange(xOpen, [](auto* files, auto* name, auto* file, int flags, int* granted) {
            return Open(files, name, file, (flags & ~(SQLITE_OPEN_READWRITE | SQLITE_OPEN_CREATE)) | SQLITE_OPEN_READONLY, granted);
        });
        zName = "read only";
        sqlite3_vfs_register(this, true);
    }
    ~FilesMayOnlyBeRead() { sqlite3_vfs_unregister(this); }
};

TEST(WorldDatabase, TellsWhenItMayOnlyBeRead) {
    FreshFolder folder;
    Sandbox::Database(folder / "world.db").Write("?");
    // Comes after the first database was written, because from here on no file can be created.
    FilesMayOnlyBeRead disk;
    try {
        Sandbox::Database database(folder / "world.db");
        FAIL();
    } catch (const Sandbox::DatabaseError& error) {
        EXPECT_THAT(error.what(), HasSubstr("can't be written"));
    }
}

// Two threads open the same file at the same moment, fifty times over. Both may succeed, one after
// the other, since each closes it on return. What must not happen is that each gives way to the
// other and nobody gets in.
TEST(WorldDatabase, OpensForOneOfTwoThatBeginAtOnce) {
    FreshFolder folder;
    Sandbox::Database(folder / "world.db").Write("?");
    for (int round = 0; round < 50; round++) {
        std::barrier start(2);
        auto begins = [&] {
            start.arrive_and_wait();
            try {
                Sandbox::Database database(folder / "world.db");
                return true;
            } catch (const Sandbox::DatabaseError&) {
                return false;
            }
        };
        auto other = std::async(std::launch::async, begins);
        // This thread has to reach the barrier before it asks for the other's result, or both
        // would wait forever.
        bool isOpen = begins();
        ASSERT_TRUE(other.get() || isOpen) << round;
    }
}

// The server once had a file for each device.
TEST_F(Evenings, FormerPlayersGoOn) {
    auto state = Pb::Read<Pb::Game::PlayerState>(Sandbox::PlayerBytes("champion"));
    state.FreeGems = 777;
    Overwrite(World / std::string(40, 'a'), Pb::Write(state));
    // An empty file of another device must neither hinder the move nor replace the player with 777
    // gems.
    Overwrite(World / std::string(40, 'b'), "");
    Overwrite(World / "claimed-orders", "order\n");
    // The first evening takes over the old files and adds a gem, so the second must find 778. It
    // would find 777 again if the old file were read a second time.
    for (int evenings = 0; evenings < 2; evenings++) {
        Evening evening(World);
        evening.Begin();
        EXPECT_EQ(evening.Player->State->FreeGems, 777 + evenings);
        evening.Do(C2S_InAppValidatePurchase{.Purchase = Order()});
        EXPECT_EQ(evening.Last<S2C_InAppValidatePurchaseResult>().Result, S2C_InAppValidatePurchaseResult::ResultCode::Claimed);
        evening.Do(C2S_SellHeroes{.StateAfter = evening.With(1)});
    }
}

}

/*
 * Plays whole dungeons with a headless client against a sandbox server and checks which requests
 * arrive, in what order, and what each side holds for the result. Play builds both ends,
 * alternates client frames with socket work in one loop until the client is finished, then copies
 * the outcome into the fixture for the tests to read. Whatever a test wants to go differently,
 * such as Faults, IsDoubted or a PlayStyle, has to be set before Play or handed to it.
 */
#include "engine/foundation/localization.h"
#include "engine/game/metagame.h"
#include "engine/messages/battle_actions.h"
#include "engine/rules/arena/pvp_engine.h"
#include "engine/rules/heroes/party_engine.h"
#include "engine/rules/map/maze_engine.h"
#include "protocol/messages.h"
#include "sandbox/game_data.h"
#include "sandbox/server.h"
#include "tests/support/fresh_folder.h"
#include "tests/support/headless_client.h"
#include "tests/support/patience.h"

#include <boost/asio/io_context.hpp>
#include <gmock/gmock.h>

#include <cstdlib>

using namespace Qor;
using namespace Qor::Engine;

// The whole way, over real sockets: connect, log in, enter a dungeon, play it, and tell the server.
struct HeadlessTest : testing::Test {
    FreshFolder Folder;
    boost::asio::io_context Io;
    // Grows over all Play calls of one test; its last line tells where a stalled run stopped.
    std::vector<std::string> Told;
    bool IsDoubted = false;                                                 // the server ends the first session
    size_t Logins = 0;
    bool Won = false, ServerKnows = false;
    // A multimap, so that one message name can carry many faults. Play copies it, so it stays set
    // for the next Play of the same test until it is cleared.
    std::multimap<std::string, Sandbox::Fault> Faults;

    // The requests that the server accepted, by name.
    std::vector<std::string> Play(const std::string& newPlayer, Client::PlayStyle style = {}) {
        Sandbox::Server server(Io, {.Config = Sandbox::GameConfigBytes(),
                                    .Texts = Sandbox::TextsBytes(),
                                    .NewPlayer = Sandbox::PlayerBytes(newPlayer),
                                    .Bundles = Sandbox::Bundles(),
                                    .Messages = Sandbox::Messages()});
        // The URL belongs to the server just made, so each Play overwrites both variables (the 1)
        // before it constructs the client.
        setenv("QOR_AUTH_API_URL", server.AuthApiUrl().c_str(), 1);
        setenv("QOR_SECURITY_TOKEN", Sandbox::Server::SecurityToken, 1);
        Client::HeadlessClient client(Folder, [&](const std::string& line) { Told.push_back(line); }, std::move(style));
        server.Script().Faults = Faults;
        Patience patience;
        while (client.Frame(0.01)) {
            // poll() leaves the context stopped once it runs out of work, and a stopped context
            // runs no handlers, so restart() has to come first. poll() doesn't wait either, so the
            // client gets its next frame at once.
            Io.restart();
            Io.poll();
            // Waits for a first request, so that a session is under way, and clears the flag after
            // one push; otherwise the next pass would push again.
            if (IsDoubted && !server.Script().Requests.empty()) {
                server.Push(Pb::Messages::S2C_Disconnect{.Message = GetLocalization("error.validation.message")});
                IsDoubted = false;
            }
            // A client waiting in vain would keep this loop going forever, so the run ends with
            // the last thing it told.
            if (patience.IsOver()) throw std::runtime_error("Nothing more happens after: " + (Told.empty() ? "nothing" : Told.back()));
        }
        EXPECT_EQ(server.Script().Complaint, "");
        EXPECT_TRUE(client.Won().has_value()) << Told.back();
        Logins = server.Script().Logins.size();
        // No result counts as false, but the check above has already failed such a run, so it
        // can't pass for a real defeat.
        Won = client.Won().value_or(false);
        ServerKnows = client.ServerKnows();
        std::vector<std::string> names;
        for (auto& request : server.Script().Requests) names.push_back(request.Name);
        return names;
    }
};

// Gives the first place of the name, or names.size() if it is missing: 2 for an unknown name among
// two. That is why a comparison with size() tests presence.
static size_t IndexOf(const std::vector<std::string>& names, const std::string& name) {
    return size_t(std::ranges::find(names, name) - names.begin());
}

TEST_F(HeadlessTest, SomebodyNewPlaysTheTutorial) {
    auto requests = Play("new");
    EXPECT_LT(IndexOf(requests, "C2S_GameStarted"), IndexOf(requests, "C2S_ChangeTutorialStage"));
    EXPECT_LT(IndexOf(requests, "C2S_ChangeTutorialStage"), IndexOf(requests, "C2S_DungeonFinished"));
    EXPECT_LT(IndexOf(requests, "C2S_DungeonFinished"), requests.size());
}

TEST_F(HeadlessTest, AVeteranPaysEntersAndFinishes) {
    auto requests = Play("veteran");
    EXPECT_LT(IndexOf(requests, "C2S_DungeonEnterPayment"), IndexOf(requests, "C2S_DungeonFinished"));
    EXPECT_LT(IndexOf(requests, "C2S_DungeonFinished"), requests.size());
    EXPECT_TRUE(ServerKnows);
}

TEST_F(HeadlessTest, NobodyClaimsWhatTheServerHasNotAcknowledged) {
    Faults = {{"C2S_DungeonFinished", Sandbox::Fault::Drop}};
    Play("veteran");
    EXPECT_FALSE(ServerKnows);

    Faults.clear();
    for (int i = 0; i < 100; i++) Faults.emplace("S2C_Acknowledge", Sandbox::Fault::Omit);
    Play("veteran");
    EXPECT_FALSE(ServerKnows);
}

TEST_F(HeadlessTest, WhomTheServerDoubtsStartsAnew) {
    IsDoubted = true;
    Play("veteran");
    EXPECT_EQ(Logins, 2u);
}

struct OtherRun {
    const char* Name;
    Client::PlayStyle Style;
    std::vector<std::string> Requests;                                      // in this order, the last one with the result
    bool Won;
};
static void PrintTo(const OtherRun& run, std::ostream* out) { *out << run.Name; }

// Asks for the usual move only to learn whether it is the player's turn and in which room; null
// stays null, so nobody gives up before there is a move to make.
static std::shared_ptr<BattleAction> GiveUp(const BattleEngine& battle, const GameEvent& event) {
    auto move = Client::NextMove(battle, event);
    if (!move) return nullptr;
    auto end = std::make_shared<GiveUpDungeonAction>();
    end->RoomIndex = move->RoomIndex;
    return end;
}
// Only a stand is turned into another hit; other moves, and null, pass through unchanged.
static std::shared_ptr<BattleAction> DrawTooMuch(const BattleEngine& battle, const GameEvent& event) {
    auto move = Client::NextMove(battle, event);
    if (!std::dynamic_pointer_cast<StandAction>(move)) return move;
    auto hit = std::make_shared<HitAction>();
    hit->RoomIndex = move->RoomIndex;
    return hit;
}
static void GoTooFar(QorGame& game) { game.TryEnterDungeon(DungeonId("dung15")); }
// The maze has to be running and have a party before its dungeon is entered, so the normal party
// is copied in first.
static void EnterMaze(QorGame& game) {
    auto& maze = *game.Metagame().MazeEngine;
    if (!maze.ValidateOrStartMaze()) return;
    maze.SetPartyInternal(0, game.Metagame().PartyEngine->GetCurrentParty(PartyType::Normal).Heroes(), true);
    game.TryEnterDungeon(maze.CurrentMazeDungeonId());
}
static void AttackGuildBoss(QorGame& game) { game.TryEnterDungeon(DungeonId("titan")); }
static void AttackOpponent(QorGame& game) {
    if (game.Metagame().PvPEngine->TrySelectPvPOpponent(0)) game.TryEnterDungeon(DungeonId("arena01"));
}

struct OtherRuns : HeadlessTest, testing::WithParamInterface<OtherRun> {};

// Each name must be found no earlier than the one before. A missing name yields requests.size(),
// which passes the first check but fails the second.
TEST_P(OtherRuns, ReachTheServer) {
    auto& run = GetParam();
    auto requests = Play("veteran", run.Style);
    size_t after = 0;
    for (auto& name : run.Requests) {
        size_t at = IndexOf(requests, name);
        EXPECT_GE(at, after) << name;
        EXPECT_LT(at, requests.size()) << name;
        after = at;
    }
    EXPECT_EQ(Won, run.Won);
}

// The last argument names the tests after Name, so names have to be unique and free of spaces or
// dashes.
INSTANTIATE_TEST_SUITE_P(Headless, OtherRuns, testing::Values(
    OtherRun{"GivenUp", {.Move = GiveUp}, {"C2S_DungeonEnterPayment", "C2S_DungeonFinished"}, false},
    OtherRun{"Lost", {.Depart = GoTooFar, .Move = DrawTooMuch}, {"C2S_DungeonEnterPayment", "C2S_DungeonFinished"}, false},
    OtherRun{"Maze", {.Depart = EnterMaze}, {"C2S_MazeDungeonEnter", "C2S_MazeDungeonWin"}, true},
    OtherRun{"GuildBoss", {.Depart = AttackGuildBoss}, {"C2S_GuildBossDungeonEnterPayment", "C2S_GuildBossKilled"}, true},
    OtherRun{"PvP", {.Depart = AttackOpponent}, {"C2S_PvPBattleStart", "C2S_PvPBattleResult"}, true}),
    [](auto& run) { return run.param.Name; });

/*
 * Runs client sessions against the sandbox server and checks that a player's state outlives his
 * session, that an unfit request ends the session with a fitting complaint, and that a handshake
 * with an Origin header is refused. Answers arrive later than the call that asks for them, so each
 * test first waits with Until for a condition and only then compares.
 */
#include "platform/net/web_socket.h"
#include "sandbox/game_data.h"
#include "tests/support/fresh_folder.h"
#include "tests/support/session_client.h"

#include <gtest/gtest.h>

using namespace Qor;
using namespace Qor::Pb::Messages;

namespace {

TEST(SandboxServer, ServesTheSmallGameAndKeepsItsPlayers) {
    Engine::ConfigurationOverride::Load(R"({"DeviceId": "a phone"})");
    FreshFolder players;
    // Both passes share one folder. The first must meet a new player and leaves him 777 gems; the
    // second must meet a known player who still has them.
    for (int32_t gems : {0, 777}) {
        SessionClient client({Sandbox::GameConfigBytes(), Sandbox::TextsBytes(), Sandbox::PlayerBytes("new"), {{"heroes", ""}}, players});
        client.LogIn();
        EXPECT_GT(std::stoi(client.Tables[1]), 100);
        EXPECT_EQ(client.Player->NewPlayer, gems == 0);
        EXPECT_TRUE(gems == 0 || client.Player->State->FreeGems == gems);
        client.Player->State->FreeGems = 777;
        C2S_SellHeroes request;
        // The gems reach the server inside this request, as the state the player claims to have
        // after it.
        request.StateAfter = Pb::Write(*client.Player->State);
        client.Send(request);
        client.Until([&] { return !client.Script.Requests.empty(); });
        EXPECT_EQ(client.Script.Complaint, "");
    }
    Engine::ConfigurationOverride::Load("");
}

TEST(SandboxServer, EndsTheSessionOfWhoeverSendsWhatItCannotRead) {
    struct Case { uint32_t Id; int32_t Number; std::string Record; const char* Complaint; };
    const Case cases[] = {
        {C2S_TuneRune::MessageId, 2, "", "Expected request 1, received 2"},
        {S2C_HeartBeat::MessageId, 1, "", "There is no request 660C4879"},
        {C2S_VerifyConnection::MessageId, 1, {"\x08\x01\x10\x02", 4}, "Qor.Pb.Messages.C2S_VerifyConnection holds more than it may"},
        {C2S_CraftRandomHero::MessageId, 1, Pb::Write(C2S_CraftRandomHero{.StateAfter = ""}), "Nobody was crafted"},
    };
    SessionClient client;
    for (auto& [id, number, record, complaint] : cases) {
        // Each case starts afresh, so its request is judged as number 1 whatever the case before
        // it sent.
        client.NewGame();
        client.LogIn();
        // Only a stop that comes after the login may count as the answer to the case.
        client.Stops.clear();
        // Goes through the connection itself, which lets a case pick an id and a number that don't
        // fit.
        client.Connection->Send({.Id = id, .SequenceId = number, .Data = record});
        client.Until([&] { return !client.Stops.empty(); });
        EXPECT_EQ(client.Stops[0].Message, complaint);
    }
}

TEST(SandboxServer, TalksToNoWebPage) {
    SessionClient client;
    auto connect = [&](auto... headers) {
        // Declared before the socket, and so destroyed after it, because the socket's callbacks
        // write to it by reference.
        std::string outcome;
        Platform::WebSocket socket(client.Network, {.Url = Format("ws://127.0.0.1:{0}", client.Server.Port()),
                                                    .Headers = {headers...},
                                                    .OnOpen = [&] { outcome = "open"; },
                                                    .OnError = [&](auto) { outcome = "refused"; }});
        client.Until([&] { return !outcome.empty(); });
        return outcome;
    };
    EXPECT_EQ(connect(), "open");
    // Browsers put an Origin header into the handshake of a page's socket, so this connection
    // looks like one.
    EXPECT_EQ(connect(std::pair<std::string, std::string>("Origin", "https://example.com")), "refused");
}

}

/*
 * Drives a game client's session through login, broken lines, pauses, refusals and lost requests
 * against a scripted server. A test plants faults by message name in Script.Faults, or pushes
 * something from Server, then runs frames until a condition holds. It compares what the script
 * recorded (Requests, Logins) with what the client collected (Tables, Answers, Restarts, Stops).
 * Timeouts are provoked by adding to Seconds by hand, so a minute of silence costs no real minute.
 * Faults have to be planted before the traffic they are meant to hit, and notices left by an
 * earlier login are cleared before the step under test.
 */
#include "engine/foundation/get_text.h"
#include "platform/storage/files.h"
#include "tests/support/log_lines.h"
#include "tests/support/session_client.h"

#include <boost/asio/ip/tcp.hpp>
#include <gmock/gmock.h>

#include <numeric>

using namespace Qor;
using namespace Qor::Network;
using namespace Qor::Pb::Messages;
namespace GetText = Qor::Engine::GetText;
using Sandbox::Fault;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

namespace {

struct SessionTest : testing::Test, SessionClient {};

// Sends 60 numbered requests across four breaks, so a lost, repeated or swapped one shows up as a
// difference from the plain row 1 to 60.
TEST_F(SessionTest, EveryRequestArrivesOnceAndInOrderHoweverOftenTheLineBreaks) {
    LogIn();
    EXPECT_EQ(Player->State->Id.Get(), "p1");
    EXPECT_THAT(Tables, ElementsAre("config 1", "300"));
    EXPECT_THAT(Downloader.Catalogue, ElementsAre(HasSubstr("/heroes_")));

    SendNumbered(1, 20);
    // The number is how many requests the server must have recorded before the break, and so also
    // where the next ten begin: 20 means that 21 to 30 are sent into the broken line. The names
    // are the messages at which the line drops.
    const std::pair<int, std::vector<const char*>> breaks[] = {
        {20, {"C2S_VerifyConnection"}},                                     // sent, but never received
        {30, {"S2C_Acknowledge", "S2C_Reconnected"}},                       // received but not acknowledged, then broken again
        {40, {"S2C_VerifyConnectionResponse", "S2C_HeartBeat"}},            // acknowledged, but its answer is lost
        {50, {"S2C_Acknowledge", "S2C_Reconnected", "C2S_VerifyConnection", "auth"}},
    };
    // Each round waits until its faults are used up. Otherwise one left over could strike in the
    // next round, at a point where that round does not want it.
    for (auto& [after, points] : breaks) {
        Until([&] { return Script.Requests.size() == size_t(after); });
        for (auto point : points) Script.Faults.emplace(point, Fault::Drop);
        SendNumbered(after + 1, after + 10);
        Until([&] { return Script.Faults.empty(); });
    }
    // The extra frames after the last answer give a repeated request or answer the chance to
    // arrive and spoil the comparison.
    Until([&] { return Answers.size() >= 60; });
    Frames();

    std::vector<int32_t> expected(60), received;
    std::iota(expected.begin(), expected.end(), 1);
    for (auto& request : Script.Requests) received.push_back(request.SequenceId);
    EXPECT_THAT(received, testing::ElementsAreArray(expected));
    EXPECT_THAT(Answers, testing::ElementsAreArray(expected));
    EXPECT_EQ(Script.Complaint, "");
    EXPECT_THAT(Stops, IsEmpty());
    // One authentication for the whole test shows that the breaks were mended by resuming the
    // session, not by logging in afresh.
    EXPECT_EQ(std::count(Script.Logins.begin(), Script.Logins.end(), "C2S_Authenticate"), 1);
}

TEST_F(SessionTest, TablesThatTheDeviceKeepsAreNotSentAgainUnlessTheyAreDamaged) {
    // Builds a change that runs later: it reads the stored file, lets the callback alter the bytes
    // and writes them back. The callback is captured by value because the temporary passed in is
    // gone by the time the case runs.
    auto overwrite = [&](auto change) {
        return [this, change] {
            auto file = Folder / "config_l10n";
            auto bytes = *Platform::ReadFile(file);
            change(bytes);
            Platform::ReplaceFile(file, bytes);
        };
    };
    struct Case { const char* What; std::function<void()> Change; int Retries; };
    // One retry is expected where the remembered hash still vouches for a file that is missing or
    // damaged. Where the hash itself is different or deleted, the texts come without a retry.
    const Case cases[] = {
        {"untouched", [] {}, 0},
        {"no file", [&] { std::filesystem::remove(Folder / "config_l10n"); }, 1},
        {"half a file", overwrite([](std::string& bytes) { bytes.resize(bytes.size() / 2); }), 1},
        {"only its checksum is wrong", overwrite([](std::string& bytes) { bytes.back() ^= 1; }), 1},
        {"of another version", [&] { Preferences.SetString("cfg_hash_l10n", "texts 0"); }, 0},
        {"no longer known", [&] { Preferences.Delete("cfg_hash_l10n"); }, 0},
    };
    LogLines log;
    LogIn();
    for (auto& [what, change, expected] : cases) {
        SCOPED_TRACE(what);
        // The damage is done before NewGame, so that the login after it is the first to meet it.
        change();
        Retries = 0;
        NewGame();
        LogIn();
        EXPECT_THAT(Tables, ElementsAre("config 1", "300"));
        EXPECT_EQ(Retries, expected);
        // The hash must be back at its usual value after each case, which also gives the next case
        // the same starting point.
        EXPECT_EQ(Preferences.GetString("cfg_hash_l10n"), "texts 1");
    }
    EXPECT_THAT(Restarts, IsEmpty());
}

TEST_F(SessionTest, TellsWhyThereIsNoWayToTheServer) {
    ConnectsAgain = false;
    auto url = Server.AuthApiUrl();
    // Port 0 lets the system choose a free port. Nothing ever accepts on this listener, so the
    // system completes the TCP connection but the TLS handshake gets no answer. It has to live
    // until the loop below is done.
    boost::asio::ip::tcp::acceptor listener(Io, {boost::asio::ip::address_v4::loopback(), 0});
    auto silent = Format("https://127.0.0.1:{0}", listener.local_endpoint().port());
    // Both helpers only build a step for later; the loop runs it after NewGame, so a reply or
    // fault belongs to its own case.
    auto reply = [&](std::string text) { return [this, text] { Script.AuthReply = text; }; };
    auto fails = [&](Fault fault) { return [this, fault] { Script.Faults.emplace("auth", fault); }; };
    // Members left out of a case become empty strings. An empty Button stands for the usual
    // "Retry", and an empty OpensUrl demands that the notice carries no address.
    struct Case { std::string Url; std::function<void()> Prepare; std::string Message, Button, OpensUrl; };
    // The replies walk through the checks one by one. A msgid may be written as the text "2" but
    // not as 1.5; 2 needs a button and 3 also a url. For 1, asset_url may be null but not absent,
    // and a port may be "7" but not "x". The 100,000 nested brackets must end in an ordinary error
    // instead of exhausting the stack. The last two pass all checks and fail only on opening the
    // connection.
    const Case cases[] = {
        {"", [] {}, GetText::ApiErrorGeneric},
        {url, fails(Fault::Drop), GetText::ApiErrorFailed},
        {url, fails(Fault::Cut), GetText::ApiErrorFailed},
        {url, fails(Fault::Stall), GetText::ApiErrorTimeout},
        {silent, [] {}, GetText::ApiErrorConnectTimeout},        // somebody listens, and says nothing
        {url + "uction", [] {}, GetText::ApiErrorNotAvailable},
        {url, reply("<html>"), GetText::ApiErrorParseException},
        {url, reply("[]"), GetText::ApiErrorInvalidMsgId},
        {url, reply(R"({"msgid":1.5})"), GetText::ApiErrorInvalidMsgId},
        {url, reply(R"({"msgid":"2","title":"T","message":"Back soon","button":"B","url":"u"})"), "Back soon", "B"},
        {url, reply(R"({"msgid":2,"title":"T","message":"Back soon"})"), GetText::ApiErrorInvalidMaintenance},
        {url, reply(R"({"msgid":3,"title":"T","message":"Too old","button":"B","url":"market://u"})"), "Too old", "B", "market://u"},
        {url, reply(R"({"msgid":3,"title":"T","message":"Too old","button":"B"})"), GetText::ApiErrorInvalidUpgrade},
        {url, reply(R"({"msgid":3,"title":"T","message":5,"button":"B","url":"u"})"), GetText::ApiErrorParseException},
        {url, reply(R"({"msgid":1,"host":"ws://h","ports":[1],"assets":[]})"), GetText::ApiErrorInvalidContent, "Reconnect"},
        {url, reply(R"({"msgid":1,"host":"ws://h","ports":[],"assets":[],"asset_url":null})"), GetText::ApiErrorInvalidHost},
        {url, reply(R"({"msgid":1,"host":null,"ports":[1],"assets":[],"asset_url":null})"), GetText::ApiErrorInvalidHost},
        {url, reply(R"({"msgid":1,"host":"ws://h","ports":["x"],"assets":[],"asset_url":null})"), GetText::ApiErrorParseException},
        {url, reply(R"({"msgid":4})"), GetText::ApiErrorInvalidData},
        {url, reply(R"({"msgid":)" + std::string(100'000, '[') + std::string(100'000, ']') + "}"), GetText::ApiErrorInvalidMsgId},
        {url, reply(R"({"msgid":1,"host":"h","ports":["7"],"assets":["a"],"asset_url":null})"), GetText::NetworkErrorOpen},
        {url, reply(R"({"msgid":1,"host":"ws://127.0.0.1","ports":[1],"assets":["a"],"asset_url":"u"})"), GetText::NetworkErrorOnError,
         "Reconnect"},
    };
    LogLines log;
    for (auto& [address, prepare, message, button, opensUrl] : cases) {
        SCOPED_TRACE(message);
        NewGame(address);
        Restarts.clear();
        prepare();
        Connection->Connect(*this);
        // The clock stands still for frames 0 to 300, so errors that come at once are seen before
        // a timeout can get in their way. After that each frame adds a second, which brings the
        // timeouts about quickly.
        for (int frame = 0; Restarts.empty(); frame++) {
            Frames(1);
            if (frame > 300) Seconds += 1;
        }
        ASSERT_EQ(Restarts.size(), 1u);
        EXPECT_EQ(Restarts[0].Message, message);
        EXPECT_EQ(Restarts[0].Button, button.empty() ? "Retry" : button);
        EXPECT_EQ(Restarts[0].Url, opensUrl);
        // Of all these failures, only an error on the opened connection leaves the dialog
        // unforced.
        EXPECT_EQ(Restarts[0].ForceDialog, message != GetText::NetworkErrorOnError);
        // A scripted reply stays until it is reset, and would otherwise answer the next case as
        // well.
        Script.AuthReply.reset();
    }
}

// Tries each of seven login messages with each of six faults, and wants every one of the 42 logins
// to succeed in the end without a final stop.
TEST_F(SessionTest, ALoginThatIsDamagedOnItsWayIsMadeAgain) {
    LogLines log;
    for (auto message : {"auth", "C2S_Authenticate", "S2C_ServerTime", "S2C_GameConfig", "S2C_L10N", "S2C_Authenticated", "S2C_HeartBeat"})
        for (auto fault : {Fault::Drop, Fault::Cut, Fault::Shorten, Fault::Garble, Fault::Stall, Fault::Omit}) {
            SCOPED_TRACE(Format("{0} {1}", message, fault));
            // Forgets the stored tables and their hashes. With them, the configuration and the
            // texts need not be sent again, and a fault planted on those messages would never be
            // met.
            std::filesystem::remove_all(Folder);
            Preferences.Delete("cfg_hash_cfg");
            Preferences.Delete("cfg_hash_l10n");
            NewGame();
            Script.Faults.emplace(message, fault);
            Connection->Connect(*this);
            // A player alone is not enough: the login counts as finished when the connection is
            // verified too, which takes the first heartbeat.
            for (int frame = 0; !Player || Connection->WasPausedAndConnectionNotVerified(); frame++) {
                // Bounds the wait, so that a login that is never repeated fails the test instead
                // of hanging it.
                ASSERT_LT(frame, 3000);
                Frames(1);
                // One second per 20 frames from frame 120 on makes 144 seconds up to the limit,
                // enough for several timeouts in a row. The beats below then come five seconds
                // apart, so the line is not silent while the login hangs.
                if (frame > 100 && frame % 20 == 0) Seconds += 1;
                if (frame % 100 == 0) Server.Beat();                        // goes on whether the login is answered or not
            }
            EXPECT_THAT(Tables, ElementsAre("config 1", "300"));
        }
    EXPECT_THAT(Stops, IsEmpty());
}

// The server takes the new connection but leaves out its answer to the resumption. Heartbeats go
// on, so the silence timeout cannot help; the missing answer itself must be noticed.
TEST_F(SessionTest, AResumptionThatIsNeverAnsweredIsMadeAgain) {
    LogIn();
    Script.Faults.emplace("S2C_Reconnected", Fault::Omit);
    Server.SayGoodbye();
    Until([&] { return Script.Faults.empty(); });
    SendNumbered(1, 1);
    // The count is checked at 0, 5, up to 60 seconds and must stay at the one notice from the
    // goodbye. The last step, to 65 seconds, may bring the second, which is the timeout read
    // below.
    for (int i = 0; i < 13; i++) {
        EXPECT_THAT(Restarts, testing::SizeIs(1));
        Seconds += 5;
        Server.Beat();
        Frames();
    }
    Until([&] { return Answers.size() == 1; });
    EXPECT_EQ(Restarts.at(1).Message, GetText::NetworkErrorTimeout);
}

// Four waits of 14 seconds make 56, far beyond the 15 seconds of silence that end a connection,
// yet each alone stays below. The login survives if the pieces of an unfinished message count as a
// sign of life.
TEST_F(SessionTest, ALongConfigurationArrivesOverASlowLine) {
    Script.Faults.emplace("S2C_GameConfig", Fault::Trickle);
    Connection->Connect(*this);
    Until([&] { return Script.Faults.empty(); });
    for (int piece = 0; piece < 4; piece++) {
        EXPECT_FALSE(Player);
        Frames();
        Seconds += 14;
        Server.Beat();                                                      // waits behind the configuration
    }
    Until([&] { return Player != nullptr; });
    EXPECT_THAT(Restarts, IsEmpty());
}

// A shortened message is logged and skipped. The login finishes on the same connection, which the
// empty list of restarts shows.
TEST_F(SessionTest, AMessageWithoutSenseDoesNotEndTheLogin) {
    LogLines log;
    Script.Faults.emplace("S2C_ServerTime", Fault::Shorten);
    LogIn();
    EXPECT_THAT(log, testing::Not(IsEmpty()));
    EXPECT_THAT(Restarts, IsEmpty());
}

TEST_F(SessionTest, TheServerEndsASessionWithItsOwnWords) {
    ConnectsAgain = false;
    LogLines log;
    // Logs in, lets the given step happen and checks the one notice that follows. The lists are
    // cleared after the login, so what is found comes from the step.
    auto expect = [&](auto push, const char* message, bool isForced, bool isFinal) {
        SCOPED_TRACE(message);
        NewGame();
        LogIn();
        Restarts.clear();
        Stops.clear();
        push();
        // Final notices are expected in Stops, others in Restarts. The sum of both at the end
        // proves that the other list stayed empty.
        auto& notices = isFinal ? Stops : Restarts;
        Until([&] { return !notices.empty(); });
        EXPECT_EQ(notices[0].Message, message);
        EXPECT_EQ(notices[0].ForceDialog, isForced);
        EXPECT_EQ(Restarts.size() + Stops.size(), 1u);
    };
    expect([&] { Server.Push(S2C_Disconnect{"T", "Enough for today", "B"}); }, "Enough for today", true, true);
    expect([&] { Server.Push(S2C_ReconnectFailed{"T", "Too late", "B"}); }, "Too late", true, true);
    expect([&] { Server.Push(S2C_IdleDisconnect()); },
           "You have been disconnect from server due to idle timeout. Click the button below to reconnect again.", true, false);
    // Four texts that are empty, no object or incomplete go ahead of a complete one. Had any of
    // them raised a notice, it would be first in the list and the total would exceed one.
    expect([&] {
        for (auto text : {"", "no object", "[1]", R"({"title":"T"})"}) Server.PushText(text);
        Server.PushText(R"({"title":"T","message":"Read this","button":"B"})");
    }, "Read this", true, false);
    // Just over the 15 seconds of silence that the client puts up with.
    expect([&] { Seconds += 15.1; }, GetText::NetworkErrorTimeout, false, false);
    expect([&] { Server.SayGoodbye(); }, GetText::NetworkErrorConnectionClosed, false, false);

    // This refusal comes during the login, so it cannot go through the helper above, which logs in
    // before its step.
    NewGame(Server.AuthApiUrl(), "wrong");
    Restarts.clear();
    Connection->Connect(*this);
    Until([&] { return !Restarts.empty(); });
    EXPECT_EQ(Restarts[0].Message, "This server does not know you.");
}

TEST_F(SessionTest, RequestsWaitUntilTheServerHasBeenHeardAfterAPause) {
    LogIn();
    PurchaseDialogOpen = true;
    Seconds += 60;                                                     // the shop's own dialog hides the server's silence
    Frames();
    PurchaseDialogOpen = false;
    // No frame runs between the closing of the dialog and the start of the pause, so each long
    // silence is met by a frame under one of the two.
    Connection->OnApplicationPause(true);
    Seconds += 60;
    Frames();
    Connection->OnApplicationPause(false);
    SendNumbered(1, 3);
    // Stays just below the 15 seconds after the return. The requests are still held and no notice
    // has come, although 60 + 60 + 14.9 = 134.9 seconds have passed since the last message.
    Seconds += 14.9;
    Frames();
    EXPECT_TRUE(Connection->WasPausedAndConnectionNotVerified());
    EXPECT_THAT(Script.Requests, IsEmpty());
    EXPECT_GT(Connection->MillisecondsSinceLastReceivedMessage(), 130'000);

    Server.Beat();
    Until([&] { return Answers.size() == 3; });
    // Exactly 0, since the test does not advance the clock after the beat.
    EXPECT_EQ(Connection->MillisecondsSinceLastReceivedMessage(), 0);
    EXPECT_THAT(Restarts, IsEmpty());
}

// In a long frame everything up to the end of the login may come at once.
TEST_F(SessionTest, RequestsWaitForTheFirstHeartbeat) {
    Script.Faults.emplace("S2C_HeartBeat", Fault::Omit);
    Connection->Connect(*this);
    Until([&] { return !Downloader.Catalogue.empty(); });
    // Polls without running frames, so that the rest of the login is handled as if within a single
    // one. The number of polls is bounded in case the login never ends.
    for (int polls = 0; polls < 10'000'000 && !Player; polls++) {
        Network.Poll();
        // An io_context that has run out of work stays stopped, and poll would return at once
        // without the restart.
        Io.restart();
        Io.poll();
    }
    ASSERT_TRUE(Player);
    SendNumbered(1, 1);
    Frames();
    EXPECT_THAT(Script.Requests, IsEmpty());
    Server.Beat();
    Until([&] { return Answers.size() == 1; });
}

// Whoever comes back to the game, does something and closes it, leaves before the next heartbeat.
TEST_F(SessionTest, WhatWaitsStillArrivesWhenThePlayerLeaves) {
    LogIn();
    // Regaining the focus holds requests back until the server is heard again, as the empty list
    // below confirms. Quitting must send them without waiting for that.
    Connection->OnApplicationFocus(true);
    SendNumbered(1, 3);
    Frames();
    EXPECT_THAT(Script.Requests, IsEmpty());
    Connection->OnApplicationQuit();
    Until([&] { return Connection->HasAllAcknowledged(); });
    EXPECT_EQ(Script.Requests.size(), 3u);
}

// The server claims to have more requests than the client ever numbered, so resuming cannot close
// the gap. Having nothing in hand and having only older requests in hand give different messages:
// with 3 sent and 5 claimed, the server wants number 6 next.
TEST_F(SessionTest, StopsWhenRequestsAreLostForGood) {
    LogLines log;
    struct Case { int Sent, ServerHas; const char* Message; };
    const Case cases[] = {
        {0, 1, "Messages to server were lost during reconnect, please quit the application and restart game."},
        {3, 5, "First message expected by server was lost during reconnect, please quit the application and restart game."},
    };
    for (auto& [sent, serverHas, message] : cases) {
        SCOPED_TRACE(message);
        NewGame();
        LogIn();
        Stops.clear();
        Connection->OnApplicationFocus(true);                               // holds what follows
        SendNumbered(1, sent);
        // Pushed without a break in the line; the client has to judge the number in it all the
        // same.
        Server.Push(S2C_Reconnected{.LastReceivedMessageSeq = serverHas});
        Until([&] { return !Stops.empty(); });
        EXPECT_EQ(Stops[0].Message, message);
    }

}

TEST_F(SessionTest, RequestsWaitForSlowAcknowledgementsAndNotForEver) {
    LogLines log;
    LogIn();
    // Plants one fault per request, as each left-out acknowledgement uses one up. The answers
    // themselves still arrive.
    auto unacknowledged = [&](int from, int to) {
        for (int i = from; i <= to; i++) Script.Faults.emplace("S2C_Acknowledge", Fault::Omit);
        SendNumbered(from, to);
    };
    unacknowledged(1, 51);
    SendNumbered(52, 60);
    // With 51 requests unacknowledged the client sends no more, so 52 to 60 stay behind however
    // many frames pass.
    Frames(200);
    EXPECT_EQ(Answers.size(), 51u);
    Seconds += 14;
    // Acknowledging number 51 covers all before it, and the nine that waited go out. The 14
    // seconds before it keep below the silence limit.
    Server.Push(S2C_Acknowledge{.MessageSeq = 51});
    Until([&] { return Answers.size() == 60; });

    unacknowledged(61, 120);
    // Nothing may stop at 0, 5, 10 and 15 seconds; after the step to 20 the client gives up. The
    // beats keep the line alive, so it is the missing acknowledgement that ends the session.
    for (int i = 0; i < 4; i++) {
        Frames(200);
        EXPECT_THAT(Stops, IsEmpty());
        Seconds += 5;
        Server.Beat();
    }
    Until([&] { return !Stops.empty(); });
    EXPECT_EQ(Stops[0].Message, "No acknowledge from server for sent messages, please quit the game and restart to try again");
}

TEST_F(SessionTest, NoSecretIsLogged) {
    LogLines log;
    NetworkLog.Enabled = true;
    LogIn();
    // Breaks the line once, so that the messages of a resumption are logged as well as those of a
    // login.
    Script.Faults.emplace("C2S_VerifyConnection", Fault::Drop);
    SendNumbered(1, 3);
    Until([&] { return Answers.size() == 3; });
    NetworkLog.Enabled = false;
    // An empty log would pass the check below without proving anything.
    EXPECT_GT(log.size(), 20u);
    for (auto& secret : {std::string(Sandbox::Server::SecurityToken), Connection->Device.DeviceId(), Player->SessionToken.Get()})
        EXPECT_THAT(log, testing::Each(testing::Not(HasSubstr(secret))));
}

}

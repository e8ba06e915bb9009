/*
 * Checks what a player sees when the connection is lost and what the buttons of those dialogs do.
 * The fixture itself plays the hub of the handler: whatever it is told to show is written into
 * Shown in order, and the action of the latest dialog is kept in Press. Tests move the clock by
 * hand, because the handler judges a loss by the time since the last pause.
 */
#include "client/shell/connection_handler.h"
#include "engine/foundation/get_text.h"
#include "engine/game/game.h"
#include "tests/support/log_lines.h"
#include "tests/support/session_client.h"

#include <gmock/gmock.h>

using namespace Qor;
using namespace Qor::Client;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

struct ConnectionHandlerTest : testing::Test, SessionClient, IConnectionHub {
    Platform::World World;
    Engine::IEngineCallbacks Callbacks;
    Engine::IStore Store;
    Engine::IAssets Assets;
    Network::MessageDispatcher Dispatcher{*Connection, Connection->Protocol, Clock};
    Engine::QorGame Game{{Callbacks, Clock, Store, Downloader, Assets, Dispatcher}};
    // Members are made from top to bottom, and this one takes those above it, so it has to stay
    // below them.
    ConnectionHandler Handler{World, *Connection, Game, *this, *this};

    std::vector<std::string> Shown;
    // What the button of the latest dialog would do; a new dialog replaces it.
    std::function<void()> Press;
    void SendReconnectNotification(const std::string&, const std::string& text, const std::string&, std::function<void()> call) override {
        Shown.push_back("reconnect: " + text);
        Press = std::move(call);
    }
    void SendStopNotification(const std::string&, const std::string& text, const std::string&, std::function<void()> call) override {
        Shown.push_back("stop: " + text);
        Press = std::move(call);
    }
    void ResetClient() override { Shown.push_back("reset"); }
    void UpdateLoadMessage(const std::string& message, float) override { Shown.push_back(message); }

    void Lose(bool forceDialog = false, std::string url = "") { Handler.RestartGame({"Title", "Lost", "Button", std::move(url), forceDialog}); }
};

// A loss soon after a return from a pause is mended without a word, once. A forced dialog comes
// all the same and does not use up that one time, so the loss after it is still silent.
TEST_F(ConnectionHandlerTest, ComesBackSilentlyOnceAfterAPause) {
    Lose();
    EXPECT_THAT(Shown, ElementsAre("reconnect: Lost"));                     // there was no pause
    Shown.clear();

    World.Paused(true);
    Seconds += 100;
    World.Paused(false);
    Seconds += 9.9;
    Lose(true);
    EXPECT_THAT(Shown, ElementsAre("reconnect: Lost"));
    Shown.clear();
    Lose();
    EXPECT_THAT(Shown, IsEmpty());
    Lose();
    EXPECT_THAT(Shown, ElementsAre("reconnect: Lost"));                     // the pause has been used up
    Shown.clear();

    World.Focused(false);
    World.Focused(true);
    // This bounds the time after a return: 9.9 seconds were soon enough, 10 are too late.
    Seconds += 10;
    Lose();
    EXPECT_THAT(Shown, ElementsAre("reconnect: Lost"));
}

// Its server may have slept with it.
TEST_F(ConnectionHandlerTest, AMachineMaySleep) {
    Handler.StartConnecting();
    // Moves the clock and then gives world and connection one frame each, so a leap of time is
    // seen within a single frame.
    auto pass = [&](double seconds) {
        Seconds += seconds;
        World.Frame(0.01);
        Frames(1);
    };
    // The comma runs a frame before each look. With pass(0) the clock stands still while the
    // connection is made, so no limit can run out.
    Until([&] { return pass(0), !Shown.empty() && !Connection->WasPausedAndConnectionNotVerified(); });
    Shown.clear();
    // An hour within one frame means that the machine slept, and must not be taken for a silent
    // server.
    pass(3600);
    EXPECT_THAT(Shown, IsEmpty());
    for (int i = 0; i < 16; i++) pass(1);                                   // now it has to speak
    EXPECT_THAT(Shown, ElementsAre("reconnect: " + std::string(Engine::GetText::NetworkErrorTimeout)));
}

// The button first opens the page that came with the message and then connects again, which the
// wait for "Server Authenticated" shows.
TEST_F(ConnectionHandlerTest, ItsButtonsConnectAgainOrStartAnew) {
    std::vector<std::string> opened;
    Handler.OpenUrl = [&](auto& url) { opened.push_back(url); };
    Lose(true, "https://example.org/update");
    Press();
    EXPECT_THAT(opened, ElementsAre("https://example.org/update"));
    Until([&] {
        World.Frame(0.01);
        return Shown.back() == "Server Authenticated";
    });
    Shown.clear();
    Handler.StopGame({"Title", "Over", "Button"}, false);
    Press();
    // With true the game starts anew without asking. Hence the list below has two resets and just
    // one dialog.
    Handler.StopGame({"Title", "Over", "Button"}, true);
    EXPECT_THAT(Shown, ElementsAre("stop: Over", "reset", "reset"));
}

TEST(OpenUrl, OpensNothingButPagesAndTheStore) {
    LogLines log;
    // None of these is a web page: nothing at all, other schemes, a sign before the scheme, and a
    // scheme without an address. Each refusal leaves one line in the log, five in all.
    for (auto url : {"", "file:///etc/passwd", "javascript:alert(1)", "-https://example.org", "HTTPS"}) EXPECT_FALSE(Platform::OpenUrl(url));
    EXPECT_EQ(log.size(), 5u);
}

}

/*
 * Runs the client and the sandbox server in one process, on a clock that moves only as frames pass
 * or a test changes it. Start keeps the player's data, starts the server, publishes its address in
 * the environment and then builds the client. Each Frame steps the client, then the clock, then
 * the server's beat and the network. Either side can be started again alone, since the folders
 * belong to the fixture.
 */
#pragma once

#include "client/game/game_client.h"
#include "client/screens/meta_client.h"
#include "client/shell/client_handler.h"
#include "client/shell/screen_handler.h"
#include "engine/game/game.h"
#include "engine/player/player.h"
#include "platform/ui/onlooker.h"
#include "sandbox/game_data.h"
#include "sandbox/neighbours.h"
#include "sandbox/server.h"
#include "tests/support/fresh_folder.h"
#include "tests/support/patience.h"

#include <boost/asio/io_context.hpp>
#include <gmock/gmock.h>

#include <cstdlib>
#include <optional>

// The program as a player starts it, with the sandbox server on the other end of a real line. Both may be killed at any moment: the
// device keeps its folder, and the server its own. Time goes on with the frames.
struct StartedProgram : testing::Test {
private:
    // Puts this fixture's clock in the place of the sandbox's global one and keeps the old. The
    // destructor must put it back, or the global would go on pointing to a dead fixture.
    std::function<int64_t()> realTime = std::exchange(Qor::Sandbox::Now, [this] { return Now; });
    // Zero lies far before Now, so the first frame both beats and exchanges.
    int64_t lastBeat = 0, lastExchange = 0;
    std::string newPlayer;
public:
    int64_t Now = 1'767'268'800'000;                                        // 2026-01-01 12:00, for the device and the server
    FreshFolder Folder, ServerFolder;
    // Declared before the server and the client, so it is destroyed after them.
    boost::asio::io_context Io;
    std::optional<Qor::Sandbox::Server> Server;
    std::optional<Qor::Client::GameClient> Client;
    int64_t Latency = 0;                                                    // milliseconds until the server hears and says anything

    ~StartedProgram() override { Qor::Sandbox::Now = realTime; }
    void Start(const std::string& player) {
        newPlayer = Qor::Sandbox::PlayerBytes(player);
        StartServerAgain();
        setenv("QOR_AUTH_API_URL", Server->AuthApiUrl().c_str(), 1);
        setenv("QOR_SECURITY_TOKEN", Qor::Sandbox::Server::SecurityToken, 1);
        setenv("QOR_BILLING_KEY", "key", 1);
        StartAgain();
    }
    void StartServerAgain() {                                               // where the last one was
        // Read before reset destroys the old server, so that a running client finds the new one at
        // the same port. The first start passes 0.
        uint16_t port = Server ? Server->Port() : 0;
        Server.reset();
        Server.emplace(Io, Qor::Sandbox::GameData{.Config = Qor::Sandbox::GameConfigBytes(),
                                                  .Texts = Qor::Sandbox::TextsBytes(),
                                                  .NewPlayer = newPlayer,
                                                  .Bundles = Qor::Sandbox::Bundles(),
                                                  .PlayersFolder = ServerFolder,
                                                  .Messages = Qor::Sandbox::Messages()}, port);
    }
    void StartAgain() {                                                     // killed: nobody says goodbye
        Client.reset();
        Client.emplace(Folder);
        // The clock belongs to the device inside the client, so every new client needs it set
        // again.
        Client->Device.Clock = Qor::Engine::EpochClock([this] { return Now; });
    }
    void Frame(double seconds = 1.0 / 30) {
        Client->Frame(seconds);
        if (!Client->Failure().empty()) throw std::runtime_error(Client->Failure());
        // Rounded to whole milliseconds: a frame of a thirtieth adds 33, so 30 frames make 990.
        Now += int64_t(seconds * 1000 + 0.5);
        if (Now - lastBeat >= 5000) {
            lastBeat = Now;
            Server->Beat();
        }
        // Holds back the traffic of both directions. With a latency of 200 and frames of 33 the
        // line is served every seventh frame. Whatever must happen in each frame belongs above
        // this return.
        if (Now - lastExchange < Latency) return;
        lastExchange = Now;
        // An io_context that has run out of work stays stopped, and poll would do nothing without
        // the restart. Poll runs what is ready and does not wait.
        Io.restart();
        Io.poll();
    }
    template<class Condition>
    bool Until(Condition isSo) {
        Patience patience;
        do {
            // A frame runs before the first check, and patience is asked before the condition, so
            // success in the very frame that ends it still gives false.
            Frame();
            if (patience.IsOver()) return false;
        } while (!isSo());
        return true;
    }
    bool IsInMenu() const {
        auto& screens = *Client->Hub().ScreenHandler;
        return screens.CurrentScreen() == Qor::Engine::ScreenType::MainMenuNavigation && !screens.ScreenChangeInProgress();
    }
    void Tap(std::string_view name) {                                       // once it is there
        // Made anew for each tap, because StartAgain replaces the client and its world.
        Qor::Platform::Onlooker eyes(Client->Device.World);
        // A failed assertion leaves only this method; the calling test goes on.
        ASSERT_TRUE(Until([&] { return eyes.CanTap(name); })) << name;
        eyes.Tap(*eyes.Find(name));
        Frame();
    }
    const Qor::Engine::Player& Player() const { return Client->Hub().Game.Player(); }
};

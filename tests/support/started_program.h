#pragma once

#include "client/screens/meta_client.h"
#include "client/shell/client_handler.h"
#include "client/shell/game_client.h"
#include "client/shell/screen_handler.h"
#include "engine/game/game.h"
#include "engine/player/player.h"
#include "platform/ui/onlooker.h"
#include "sandbox/game_data.h"
#include "sandbox/server.h"
#include "tests/support/fresh_folder.h"

#include <boost/asio/io_context.hpp>
#include <gmock/gmock.h>

#include <chrono>
#include <cstdlib>
#include <optional>

// The program as a player starts it, with the sandbox server on the other end of a real line. It may be closed at any moment: the
// device keeps its folder, and the server its player.
struct StartedProgram : testing::Test {
    FreshFolder Folder;
    boost::asio::io_context Io;
    std::optional<Qor::Sandbox::Server> Server;
    std::optional<Qor::Client::GameClient> Client;

    void Start(const std::string& player) {
        Server.emplace(Io, Qor::Sandbox::GameData{.Config = Qor::Sandbox::GameConfigBytes(),
                                                  .Texts = Qor::Sandbox::TextsBytes(),
                                                  .NewPlayer = Qor::Sandbox::PlayerBytes(player),
                                                  .Bundles = Qor::Sandbox::Bundles(),
                                                  .Messages = Qor::Sandbox::Messages()});
        setenv("QOR_AUTH_API_URL", Server->AuthApiUrl().c_str(), 1);
        setenv("QOR_SECURITY_TOKEN", Qor::Sandbox::Server::SecurityToken, 1);
        setenv("QOR_BILLING_KEY", "key", 1);
        Client.emplace(Folder);
    }
    void StartAgain() {                                                     // killed: nobody says goodbye
        Client.reset();
        Client.emplace(Folder);
    }
    void Frame(double seconds = 1.0 / 30) {
        Client->Frame(seconds);
        Io.restart();
        Io.poll();
    }
    template<class Condition>
    bool Until(Condition isSo) {
        auto patience = std::chrono::steady_clock::now() + std::chrono::seconds(60);
        do {
            Frame();
            if (std::chrono::steady_clock::now() > patience) return false;
        } while (!isSo());
        return true;
    }
    bool IsInMenu() const {
        auto& screens = *Client->Hub().ScreenHandler;
        return screens.CurrentScreen() == Qor::Engine::ScreenType::MainMenuNavigation && !screens.ScreenChangeInProgress();
    }
    void Tap(std::string_view name) {                                       // once it is there
        Qor::Platform::Onlooker eyes(Client->Device.World);
        ASSERT_TRUE(Until([&] { return eyes.CanTap(name); })) << name;
        eyes.Tap(*eyes.Find(name));
        Frame();
    }
    const Qor::Engine::Player& Player() const { return Client->Hub().Game.Player(); }
};

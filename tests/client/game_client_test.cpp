#include "client/screens/meta_client.h"
#include "client/shell/client_handler.h"
#include "client/shell/game_client.h"
#include "client/shell/notification.h"
#include "client/shell/notification_handler.h"
#include "client/shell/screen_handler.h"
#include "engine/game/game.h"
#include "protocol/messages.h"
#include "sandbox/game_data.h"
#include "sandbox/server.h"
#include "tests/support/fresh_folder.h"

#include <boost/asio/io_context.hpp>
#include <gtest/gtest.h>

#include <chrono>
#include <cstdlib>

namespace Qor::Client {
namespace {

// The program as it is started, with the sandbox server on the other end of a real line.
TEST(GameClient, LogsInAndStartsAnewWhenTheServerAsks) {
    boost::asio::io_context io;
    Sandbox::Server server(io, {.Config = Sandbox::GameConfigBytes(),
                                .Texts = Sandbox::TextsBytes(),
                                .NewPlayer = Sandbox::PlayerBytes("veteran"),
                                .Bundles = Sandbox::Bundles(),
                                .Messages = Sandbox::Messages()});
    setenv("QOR_AUTH_API_URL", server.AuthApiUrl().c_str(), 1);
    setenv("QOR_SECURITY_TOKEN", Sandbox::Server::SecurityToken, 1);
    FreshFolder folder;
    GameClient client(folder);
    auto playUntil = [&](auto isSo) {
        auto patience = std::chrono::steady_clock::now() + std::chrono::seconds(30);
        do {
            client.Frame(0.02);
            io.restart();
            io.poll();
            if (std::chrono::steady_clock::now() > patience) return false;
        } while (!isSo());
        return true;
    };
    auto isInMenu = [&] { return client.Hub().ScreenHandler->CurrentScreen() == Engine::ScreenType::MainMenuNavigation; };
    ASSERT_TRUE(playUntil(isInMenu));

    auto& hub = client.Hub();                                               // what the rules ask of the screens reaches them
    hub.Game.Callbacks.TriggerLevelUp(hub.Game.Player(), 1);
    EXPECT_TRUE(hub.NotificationHandler->TryGetNotification(Engine::NotificationDataId("LevelUp")));
    hub.Game.Callbacks.ShopClientEnableOverlay();
    EXPECT_TRUE(hub.ScreenHandler->IsOverlayShown(OverlayTypes::PurchaseInProgress));
    hub.Game.Callbacks.ShopClientDisableOverlay();
    EXPECT_FALSE(hub.ScreenHandler->IsOverlayShown(OverlayTypes::PurchaseInProgress));
    EXPECT_EQ(hub.Game.Callbacks.CleanName("  Mira "), "Mira");

    server.Push(Pb::Messages::S2C_Disconnect{.Message = "error.validation.message"});
    ASSERT_TRUE(playUntil([&] { return !client.Hub().MetaClient; }));      // everything is new
    ASSERT_TRUE(playUntil(isInMenu));
    EXPECT_EQ(server.Script().Logins.size(), 2u);
    EXPECT_EQ(server.Script().Complaint, "");
}

}
}

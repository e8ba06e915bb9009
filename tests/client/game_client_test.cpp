#include "client/shell/client_handler.h"
#include "client/shell/game_client.h"
#include "client/shell/notification.h"
#include "client/shell/notification_handler.h"
#include "protocol/config.h"
#include "sandbox/game_data.h"
#include "sandbox/server.h"
#include "tests/support/fresh_folder.h"
#include "tests/support/log_lines.h"

#include <boost/asio/io_context.hpp>
#include <gmock/gmock.h>

#include <chrono>
#include <cstdlib>

namespace Qor::Client {
namespace {

using ::testing::HasSubstr;

TEST(GameClientTest, TellsThePlayerWhyAConfigurationCannotBePlayed) {
    auto config = Pb::Read<Pb::Config::GameConfig>(Sandbox::GameConfigBytes());
    config.Heroes.at(0)->Elements = {"Chocolate"};
    boost::asio::io_context io;
    Sandbox::Server server(io, {.Config = Pb::Write(config), .Texts = Sandbox::TextsBytes(), .NewPlayer = Sandbox::PlayerBytes("new"),
                                .Bundles = Sandbox::Bundles()});
    setenv("QOR_AUTH_API_URL", server.AuthApiUrl().c_str(), 1);
    setenv("QOR_SECURITY_TOKEN", Sandbox::Server::SecurityToken, 1);
    FreshFolder folder;
    LogLines log;
    GameClient client(folder);
    auto patience = std::chrono::steady_clock::now() + std::chrono::seconds(60);
    while (client.Failure().empty()) {
        ASSERT_LT(std::chrono::steady_clock::now(), patience);
        client.Frame(0.02);
        io.restart();
        io.poll();
    }
    client.Frame(0.02);
    auto notice = client.Hub().NotificationHandler->TryGetNotification(Engine::NotificationDataId("StopGame"));
    ASSERT_TRUE(notice);
    EXPECT_THAT(notice->Data().FormatedDescription, HasSubstr("Chocolate"));
}

}
}

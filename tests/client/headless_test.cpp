#include "client/headless/headless_client.h"
#include "core/format.h"
#include "protocol/codec.h"
#include "protocol/game.h"
#include "sandbox/game_data.h"
#include "sandbox/server.h"

#include <boost/asio/io_context.hpp>
#include <gmock/gmock.h>

#include <chrono>
#include <cstdlib>

#include <unistd.h>

using namespace Qor;

// The whole way, over real sockets: connect, log in, enter a dungeon, play it, and tell the server.
struct HeadlessTest : testing::Test {
    std::filesystem::path Folder = std::filesystem::temp_directory_path() / Format("qor-headless-{0}", getpid());
    boost::asio::io_context Io;
    std::vector<std::string> Told;

    ~HeadlessTest() override { std::filesystem::remove_all(Folder); }
    // The requests that the server accepted, by name.
    std::vector<std::string> Play(const std::string& newPlayer) {
        Sandbox::Server server(Io, {.Config = Sandbox::GameConfigBytes(),
                                    .Texts = Sandbox::TextsBytes(),
                                    .NewPlayer = Sandbox::PlayerBytes(newPlayer),
                                    .Bundles = Sandbox::Bundles(),
                                    .Neighbours = Sandbox::NeighboursBytes()});
        setenv("QOR_AUTH_API_URL", server.AuthApiUrl().c_str(), 1);
        setenv("QOR_SECURITY_TOKEN", Sandbox::Server::SecurityToken, 1);
        Client::HeadlessClient client(Folder, [&](const std::string& line) { Told.push_back(line); });
        auto patience = std::chrono::steady_clock::now() + std::chrono::seconds(60);
        while (client.Frame(0.01)) {
            Io.restart();
            Io.poll();
            if (std::chrono::steady_clock::now() > patience) throw std::runtime_error("Nothing more happens after: " + (Told.empty() ? "nothing" : Told.back()));
        }
        EXPECT_EQ(server.Script().Complaint, "");
        EXPECT_TRUE(client.Won().has_value()) << Told.back();
        std::vector<std::string> names;
        for (auto& request : server.Script().Requests) names.push_back(request.Name);
        return names;
    }
};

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
}

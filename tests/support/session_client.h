/*
 * Drives a bare connection against the sandbox server in one thread and records what the
 * connection tells its handler. NewGame builds the connection, LogIn connects it and waits for the
 * player, and Frames moves the network, the server and the connection on by turns. Seconds is the
 * time of the network and the connection and changes only when a test sets it. What arrives ends
 * up in Player, Tables, Answers, Restarts, Stops and Retries for the test to compare.
 */
#pragma once

#include "network/session/server_connection.h"
#include "protocol/config.h"
#include "protocol/messages.h"
#include "sandbox/server.h"
#include "tests/support/fresh_folder.h"
#include "tests/support/patience.h"

#include <boost/asio/io_context.hpp>

#include <optional>
#include <vector>

// A client that can do nothing but connect, with the sandbox server on the other end of a real line. Its time stands still until
// somebody moves it.
class SessionClient : public Qor::Network::IConnectionHandler {
public:
    struct TestClock : Qor::Engine::IClock {
        int64_t Now = 0;
        int64_t MillisecondsSinceEpoch() const override { return Now; }
        void SetReferenceOffset(int64_t) override {}
    };
    struct TestDownloader : Qor::Engine::IAssetBundleDownloader {
        std::string Address;
        std::vector<std::string> Catalogue;
        // Nothing is fetched; the call is only remembered. A catalogue with at least one path then
        // counts as downloaded at once.
        void EnqueAssetBundleDownloads(const std::string& baseUrl, const std::vector<std::string>& paths) override {
            Address = baseUrl;
            Catalogue = paths;
        }
        bool PreloadBundlesDownloaded() const override { return !Catalogue.empty(); }
    };

    // Read anew at each question, also as milliseconds: 100 becomes 100,000. Clock is apart from
    // it and follows what OnServerTime is told.
    double Seconds = 100;
    // Declared before Server, which is built on it and has to be gone before it.
    boost::asio::io_context Io;
    Qor::Sandbox::Server Server;
    Qor::Sandbox::Script& Script = Server.Script();
    Qor::Platform::NetworkAccess Network{{.Seconds = [this] { return Seconds; }}};
    FreshFolder Folder;
    Qor::Platform::Preferences Preferences{Folder / "preferences"};
    TestClock Clock;
    bool PurchaseDialogOpen = false;
    TestDownloader Downloader;
    // Read when NewGame builds the connection, so a change has no effect on a connection that is
    // already there.
    Qor::Engine::IAssetBundleDownloader* Content = &Downloader;             // whom the next game asks
    std::optional<Qor::Network::ServerConnection> Connection;

    explicit SessionClient(Qor::Sandbox::GameData data = LeastData()) : Server(Io, std::move(data)) { NewGame(); }

    void NewGame() { NewGame(Server.AuthApiUrl()); }
    void NewGame(std::string url, std::string token = Qor::Sandbox::Server::SecurityToken) {
        // Replaces the earlier connection, but folder, preferences and server stay. The new one
        // therefore finds what the old one stored, as after a restart of the program.
        Connection.emplace(Qor::Network::ConnectionNeeds{.Settings = {std::move(url), std::move(token)},
                                                         .Network = Network,
                                                         .Preferences = Preferences,
                                                         .DataFolder = Folder,
                                                         .Clock = Clock,
                                                         .Downloader = *Content,
                                                         .PurchaseDialogOpen = [this] { return PurchaseDialogOpen; },
                                                         .Milliseconds = [this] { return int64_t(Seconds * 1000); }});
        // Without this LogIn could take the player of the earlier connection for its answer.
        Player.reset();
    }
    void Frames(int count = 30) {
        for (int i = 0; i < count; i++) {
            Network.Poll();
            // A context that has run out of work stays stopped, and poll would then do nothing.
            // Restarting it each time lets the server take up new work.
            Io.restart();
            Io.poll();
            Connection->Update();
        }
    }
    template<class Condition>
    void Until(Condition isSo) {
        // Seconds stands still during this wait. A condition that depends on a timeout comes true
        // only if the test moves the time.
        Patience patience;
        while (!isSo()) {
            if (patience.IsOver()) throw std::runtime_error("Nothing more happens.");
            Frames(1);
        }
    }
    void LogIn() {
        Connection->Connect(*this);
        Until([&] { return Player && !Connection->WasPausedAndConnectionNotVerified(); });
    }
    template<class Request>
    void Send(const Request& request) { Qor::Network::MessageDispatcher(*Connection, Connection->Protocol, Clock).Send(request); }
    // SendNumbered(3, 5) should fill Answers with 3, 4, 5, so a test can see what was lost,
    // doubled or out of order.
    void SendNumbered(int from, int to) {                                   // the server answers each with its number
        for (int i = from; i <= to; i++) Send(Qor::Pb::Messages::C2S_VerifyConnection{.Index = i});
    }

    // --- what the connection tells ---
    std::shared_ptr<Qor::Pb::Messages::S2C_Authenticated> Player;
    std::vector<std::string> Tables;                                        // the configuration's hash, and the number of texts
    std::vector<Qor::Network::ConnectionNotice> Restarts, Stops;
    std::vector<int32_t> Answers;
    int Retries = 0;
    // Set to false, a restart is only recorded, and the test decides when to connect again.
    bool ConnectsAgain = true;

    void OnServerTime(int64_t time) override { Clock.Now = time; }
    void OnAuthenticated(std::shared_ptr<Qor::Pb::Messages::S2C_Authenticated> reply, std::shared_ptr<Qor::Pb::Config::GameConfig> config,
                         std::shared_ptr<Qor::Pb::Config::L10N> texts) override {
        Player = reply;
        // With LeastData this gives "config 1" and "300", which shows that both tables arrived
        // whole.
        Tables = {config->Hash, std::to_string(texts->Data.size())};
    }
    void OnReconnected(std::shared_ptr<Qor::Pb::Messages::S2C_Reconnected>) override {}
    void RestartGame(const Qor::Network::ConnectionNotice& notice) override {
        Restarts.push_back(notice);
        if (ConnectsAgain) Connection->Connect(*this);
    }
    void StopGame(const Qor::Network::ConnectionNotice& notice, bool) override { Stops.push_back(notice); }
    void RetryConnection() override {
        Retries++;
        Connection->Connect(*this);
    }
    std::optional<Qor::Network::ConnectionNotice> TryGetNotice(const std::string&) const override { return std::nullopt; }
    // Each message counts as handled, but only the numbered answers are kept.
    bool OnMessage(uint32_t id, std::string_view body) override {
        if (id == Qor::Pb::Messages::S2C_VerifyConnectionResponse::MessageId)
            Answers.push_back(Qor::Pb::Read<Qor::Pb::Messages::S2C_VerifyConnectionResponse>(body).Index);
        return true;
    }

    static Qor::Sandbox::GameData LeastData() {                             // as much as the connection itself looks at
        using namespace Qor::Pb;
        Config::GameConfig config;
        config.Hash = "config 1";
        Config::L10N texts{.Locale = "EN", .Hash = "texts 1"};
        // The keys differ but have no texts, since only their number is looked at here.
        for (int i = 0; i < 300; i++) {
            texts.Data.push_back(std::make_shared<Config::L10NData>());
            texts.Data.back()->Key = Qor::Format("key{0}", i);
        }
        Game::PlayerState player;
        player.Id = "p1";
        return {Write(config), Write(texts), Write(player), {{"heroes", "pictures"}}};
    }
};

#include "sandbox/server.h"

#include "core/bytes.h"
#include "core/zlib_helper.h"
#include "protocol/config.h"
#include "protocol/messages.h"
#include "sandbox/line.h"

#include <boost/asio/co_spawn.hpp>
#include <boost/asio/detached.hpp>
#include <boost/asio/io_context.hpp>
#include <boost/asio/use_awaitable.hpp>
#include <nlohmann/json.hpp>
#include <openssl/sha.h>

#include <chrono>
#include <fstream>
#include <random>

namespace Qor::Sandbox {

using asio::ip::tcp;
using namespace Pb::Messages;

namespace {

std::string Sha1(std::string_view bytes) {
    unsigned char digest[SHA_DIGEST_LENGTH];
    SHA1(reinterpret_cast<const unsigned char*>(bytes.data()), bytes.size(), digest);
    return ToHexadecimal({reinterpret_cast<const char*>(digest), sizeof digest});
}

std::string NewToken() {
    std::random_device random;
    return Format("{0}-{1}-{2}", random(), random(), random());
}

template<class Message>
ServerMessage Of(const Message& message) { return {Message::MessageId, Pb::Write(message)}; }

struct Player {
    std::string State, SessionToken;
    int64_t InstalledAt = Now(), LastMessageAt = Now();
    int32_t LastReceived = 0, HeartBeats = 0;
    std::shared_ptr<Sandbox::Line> Line;
    std::unique_ptr<Sandbox::Neighbours> Neighbours;
    // Answers that the client may not have got yet: a heartbeat that it answers shows that all before it have arrived.
    struct Unconfirmed { ServerMessage Message; int32_t HeartBeat; bool WasSent; };
    std::vector<Unconfirmed> Answers;

    void Beat() { Line->Send(Of(S2C_HeartBeat{.Sequence = ++HeartBeats})); }
    void Confirm(int32_t heartBeat) {
        std::erase_if(Answers, [&](auto& answer) { return answer.HeartBeat <= heartBeat; });
    }
};

}

struct Server::Core : std::enable_shared_from_this<Core> {
    Core(asio::io_context& io, GameData given, uint16_t port)
        : acceptor(io, tcp::endpoint(asio::ip::address_v4::loopback(), port)), data(std::move(given)),
          config(Pb::Read<Pb::Config::GameConfig>(data.Config)), configHash(config.Hash), textsHash(Pb::Read<Pb::Config::L10N>(data.Texts).Hash) {
        for (auto& [name, bytes] : data.Bundles) bundles[Format("2.6.2/android/{0}_{1}_{2}", name, Sha1(bytes), bytes.size())] = name;
        if (data.PlayersFolder.empty()) return;
        std::ifstream orders(OrdersFile());
        for (std::string order; std::getline(orders, order);) claimedOrders.insert(order);
    }
    std::string Host(const char* scheme) const { return Format("{0}://127.0.0.1", scheme); }
    int32_t Port() const { return acceptor.local_endpoint().port(); }

    // --- HTTP ---

    static asio::awaitable<void> Listen(std::shared_ptr<Core> self) {
        try {
            while (true) {
                auto socket = co_await self->acceptor.async_accept(asio::use_awaitable);
                asio::co_spawn(self->acceptor.get_executor(), Serve(self, std::move(socket)), asio::detached);
            }
        } catch (const boost::system::system_error&) {}                     // the server ends
    }
    static asio::awaitable<void> Serve(std::shared_ptr<Core> self, tcp::socket socket) {
        try {
            boost::beast::flat_buffer buffer;
            http::request<http::string_body> request;
            co_await http::async_read(socket, buffer, request, asio::use_awaitable);
            if (boost::beast::websocket::is_upgrade(request)) {
                auto line = std::make_shared<Line>(std::move(socket), self->script);
                auto take = [self](Line& line, std::string_view frame) { self->TakeFrame(line, frame); };
                co_await Line::Run(line, std::move(request), take);
                co_return;
            }
            bool stays = false;
            auto answer = self->Answer(request, stays);
            co_await asio::async_write(socket, asio::buffer(answer), asio::use_awaitable);
            if (stays) co_await http::async_read(socket, buffer, request, asio::use_awaitable);
        } catch (const boost::system::system_error&) {}
    }

    std::string Answer(const http::request<http::string_body>& request, bool& stays) {
        std::string target(request.target()), point, body;
        auto bundle = target.starts_with("/assets/") ? bundles.find(target.substr(8)) : bundles.end();
        if (bundle != bundles.end()) {
            point = bundle->second;
            body = data.Bundles.at(point);
        } else if (target == "/auth/prod" && request.method() == http::verb::post) {
            point = "auth";
            body = script->AuthReply.value_or(Directions());
        } else if (target == "/metrics" && request.method() == http::verb::post) {
            point = "metrics";
            body = R"({"status":"success"})";
        }
        auto fault = script->Next(point);
        if (fault == Fault::Shorten) body.resize(body.size() / 2);
        if (fault == Fault::Swell) body += body;
        auto answer = Format("HTTP/1.1 {0}\r\nContent-Length: {1}\r\nConnection: close\r\n\r\n", point.empty() ? "404 Not Found" : "200 OK",
                             body.size());
        stays = fault == Fault::Stall;
        if (fault == Fault::Drop) return "";
        if (fault == Fault::Garble) body[body.size() / 2] ^= 0x5a;
        if (fault == Fault::Cut || fault == Fault::Stall) body.resize(body.size() / 2);
        return answer + body;
    }
    std::string Directions() const {
        nlohmann::json reply = {{"msgid", 1}, {"host", Host("ws")}, {"ports", {Port()}}, {"assets", nlohmann::json::array()},
                                {"asset_url", Format("{0}:{1}/assets", Host("http"), Port())}};
        for (auto& [path, name] : bundles) reply["assets"].push_back(path);
        return reply.dump();
    }

    // --- the game server ---

    void TakeFrame(Line& line, std::string_view frame) {
        try {
            ByteReader header(frame);
            auto id = header.BigEndian<uint32_t>();
            header.BigEndian<int64_t>();                                    // when it was made
            auto sequence = header.BigEndian<int32_t>();
            auto record = InflateWhole(header.Take(header.Left()));
            if (line.IsSilent()) return;
            if (auto fault = script->Next(MessageName(id))) return *fault == Fault::Drop ? line.Close() : void();
            if (id == C2S_Authenticate::MessageId) return Authenticate(line, Pb::Read<C2S_Authenticate>(record));
            if (id == C2S_Reconnect::MessageId) return Reconnect(line, Pb::Read<C2S_Reconnect>(record));
            auto* player = PlayerAt(line);
            if (!player) return;                                            // goes on with another line already
            if (id == C2S_HeartBeat::MessageId) player->Confirm(Pb::Read<C2S_HeartBeat>(record).Sequence);
            else TakeNumbered(*player, id, sequence, record);
        } catch (const std::exception& error) {
            End(line, error.what());
        }
    }

    void TakeNumbered(Player& player, uint32_t id, int32_t sequence, const std::string& record) {
        if (sequence != player.LastReceived + 1)
            throw std::runtime_error(Format("Expected request {0}, received {1}", player.LastReceived + 1, sequence));
        auto answers = TakeRequest(id, record, player.State, claimedOrders, *player.Neighbours);
        player.LastReceived = sequence;
        player.LastMessageAt = Now();
        script->Requests.push_back({MessageName(id), sequence});
        player.Line->Send(Of(S2C_Acknowledge{.MessageSeq = sequence}));
        for (auto& answer : answers) {
            bool wasSent = player.Line->Send(answer);
            player.Answers.push_back({std::move(answer), player.HeartBeats + 1, wasSent});
            player.Beat();
        }
    }

    void Authenticate(Line& line, const C2S_Authenticate& login) {
        script->Logins.push_back("C2S_Authenticate");
        if (login.SecurityToken.Get() != SecurityToken || login.DeviceId.Get().empty()) {
            line.Send(Of(S2C_AuthenticationFailed{"Who are you?", "This server does not know you.", "Retry"}));
            return line.Close();
        }
        auto& player = players[login.DeviceId.Get()];
        if (player.State.empty()) player.State = Load(login.DeviceId.Get());
        bool isNew = player.State.empty();
        if (isNew) player.State = data.NewPlayer;
        auto state = std::make_shared<Pb::Game::PlayerState>(Pb::Read<Pb::Game::PlayerState>(player.State));
        if (!player.Neighbours) player.Neighbours = std::make_unique<Neighbours>(data.Messages, config, state->Id.Get());
        player.SessionToken = NewToken();
        player.LastReceived = 0;
        player.Answers.clear();
        TakeOver(player, line);

        line.Send(Of(S2C_ServerTime{.ServerTime = Now()}));
        S2C_GameConfig rules{.Hash = configHash, .Result = S2C_GameConfig::ResultCode::Unchanged};
        if (login.ConfigVersion.Get() != configHash) {
            rules.CompressedCfg = ZlibHelper().Deflate(data.Config);
            rules.Result = S2C_GameConfig::ResultCode::NewData;
        }
        line.Send(Of(rules));
        S2C_L10N texts{.Locale = login.Locale, .Hash = textsHash, .Result = S2C_L10N::ResultCode::Unchanged};
        if (login.L10nVersion.Get() != textsHash) {
            texts.CompressedL10n = ZlibHelper().Deflate(data.Texts);
            texts.Result = S2C_L10N::ResultCode::NewData;
        }
        line.Send(Of(texts));
        line.Send(Of(S2C_Authenticated{.State = state,
                                       .Guild = player.Neighbours->Guild,
                                       .NewPlayer = isNew,
                                       .SessionToken = player.SessionToken,
                                       .LastMessageReceived = At(player.LastMessageAt),
                                       .InstalledAt = At(player.InstalledAt),
                                       .MetricsSdkEnabled = true,
                                       .MetricsApiEndpoint = Format("{0}:{1}/metrics", Host("http"), Port())}));
        for (auto& greeting : player.Neighbours->Greet()) line.Send(greeting);
        player.Beat();
    }

    void Reconnect(Line& line, const C2S_Reconnect& login) {
        script->Logins.push_back("C2S_Reconnect");
        auto entry = players.find(login.DeviceId.Get());
        if (entry == players.end() || entry->second.SessionToken != login.SessionToken.Get()) {
            line.Send(Of(S2C_ReconnectFailed{"Welcome back", "Your session has ended.", "Restart"}));
            return line.Close();
        }
        auto& player = entry->second;
        if (player.Line->IsSilent()) std::erase_if(player.Answers, [](auto& answer) { return answer.WasSent; });
        TakeOver(player, line);
        line.Send(Of(S2C_Reconnected{
            .ServerTime = Now(), .LastMessageReceived = At(player.LastMessageAt), .LastReceivedMessageSeq = player.LastReceived}));
        for (auto& answer : player.Answers) {
            answer.WasSent = line.Send(answer.Message);
            answer.HeartBeat = player.HeartBeats + 1;
        }
        player.Beat();
    }

    std::filesystem::path OrdersFile() const { return data.PlayersFolder / "claimed-orders"; }
    std::filesystem::path FileOf(const std::string& device) const { return data.PlayersFolder / Sha1(device); }
    std::string Load(const std::string& device) const {
        std::ifstream file(data.PlayersFolder.empty() ? "" : FileOf(device), std::ios::binary);
        return {std::istreambuf_iterator(file), {}};
    }
    void Save() const {
        if (data.PlayersFolder.empty()) return;
        std::filesystem::create_directories(data.PlayersFolder);
        for (auto& [device, player] : players) {
            auto unfinished = FileOf(device) += ".new";
            std::ofstream(unfinished, std::ios::binary) << player.State;
            std::filesystem::rename(unfinished, FileOf(device));
        }
        std::ofstream orders(OrdersFile());
        for (auto& order : claimedOrders) orders << order << "\n";
    }

    static void TakeOver(Player& player, Line& line) {
        if (player.Line) player.Line->Close();
        player.Line = line.shared_from_this();
    }
    std::vector<Player*> Connected() {
        std::vector<Player*> connected;
        for (auto& [device, player] : players)
            if (player.Line) connected.push_back(&player);
        return connected;
    }
    Player* PlayerAt(const Line& line) {
        for (auto& [device, player] : players)
            if (player.Line.get() == &line) return &player;
        return nullptr;
    }
    void End(Line& line, const std::string& why) {
        script->Complaint = why;
        line.Send(Of(S2C_Disconnect{"The server refuses this", why, "Restart"}));
        line.Close();
    }

    tcp::acceptor acceptor;
    GameData data;
    const Pb::Config::GameConfig config;
    std::string configHash, textsHash;
    std::map<std::string, std::string> bundles;                             // their names by path
    std::map<std::string, Player> players;                                  // by device
    std::set<std::string> claimedOrders;
    std::shared_ptr<Sandbox::Script> script = std::make_shared<Sandbox::Script>();
};

Server::Server(asio::io_context& io, GameData data, uint16_t port) : core(std::make_shared<Core>(io, std::move(data), port)) {
    asio::co_spawn(io, Core::Listen(core), asio::detached);
}

Server::~Server() {
    core->acceptor.close();
    SayGoodbye();
    core->Save();
}

std::string Server::AuthApiUrl() const { return Format("{0}:{1}/auth/prod", core->Host("http"), core->Port()); }

void Server::Beat() {
    for (auto* player : core->Connected()) {
        for (auto& news : player->Neighbours->LiveOn(Pb::Read<Pb::Game::PlayerState>(player->State))) player->Line->Send(news);
        player->Beat();
    }
    core->Save();
}

void Server::SayGoodbye() {
    for (auto* player : core->Connected()) player->Line->Close();
}

void Server::Push(uint32_t id, const std::string& record) {
    for (auto* player : core->Connected()) player->Line->Send({id, record});
}

void Server::PushText(const std::string& text) {
    for (auto* player : core->Connected()) player->Line->SendText(text);
}

Script& Server::Script() { return *core->script; }

}

/*
 * Plays the game's server on the local machine, with HTTP and the game on one port. Listen accepts
 * connections and Serve sorts them: a plain request gets its reply from Answer, a web socket
 * becomes a Line whose frames go to TakeFrame. A line becomes the player's through Authenticate or
 * Reconnect; from then on its numbered requests change the world, and the answers are kept until a
 * heartbeat confirms them. What the neighbours do in LiveOn takes the same way out. The script,
 * shared with the lines, can make things go wrong on purpose and notes what came in.
 */
#include "sandbox/server.h"

#include "core/bytes.h"
#include "core/log.h"
#include "core/zlib_helper.h"
#include "protocol/config.h"
#include "protocol/messages.h"
#include "sandbox/line.h"
#include "sandbox/world.h"

#include <boost/asio/co_spawn.hpp>
#include <boost/asio/detached.hpp>
#include <boost/asio/io_context.hpp>
#include <boost/asio/use_awaitable.hpp>
#include <nlohmann/json.hpp>
#include <openssl/sha.h>

#include <chrono>
#include <random>
#include <utility>

#include <fcntl.h>

namespace Qor::Sandbox {

using asio::ip::tcp;
using namespace Pb::Messages;

namespace {

std::string Sha1(std::string_view bytes) {
    unsigned char digest[SHA_DIGEST_LENGTH];
    SHA1(reinterpret_cast<const unsigned char*>(bytes.data()), bytes.size(), digest);
    return ToHexadecimal({reinterpret_cast<const char*>(digest), sizeof digest});
}

// Made anew at each login, so that Reconnect no longer accepts the session before it.
std::string NewToken() {
    std::random_device random;
    return Format("{0}-{1}-{2}", random(), random(), random());
}

template<class Message>
ServerMessage Of(const Message& message) { return {Message::MessageId, Pb::Write(message)}; }

// An answer that the client may not have got yet: a heartbeat that it answers shows that all before it have arrived.
struct Unconfirmed {
    ServerMessage Message;
    // The first heartbeat sent after it. It is 0 only until Send fills it in, which the call that
    // adds the answer also sees to.
    int32_t HeartBeat = 0;
    bool WasSent = false;
};

}

// Held by shared_ptr, since the coroutines for the port and the connections hold it too: it may
// outlast its Server until the last of them has ended.
struct Server::Core : std::enable_shared_from_this<Core> {
    Core(asio::io_context& io, GameData given, uint16_t port)
        : acceptor(io, tcp::endpoint(asio::ip::address_v4::loopback(), port)), data(std::move(given)),
          config(Pb::Read<Pb::Config::GameConfig>(data.Config)), configHash(config.Hash), world(data, config) {
        fcntl(acceptor.native_handle(), F_SETFD, FD_CLOEXEC);              // it closes with us, whatever programs we have started
        // The path holds the hash and the size, so changed bytes get another path. Directions
        // hands out these same strings and Answer looks them up, so they must match to the letter.
        for (auto& [name, bytes] : data.Bundles) bundles[Format("2.6.2/android/{0}_{1}_{2}", name, Sha1(bytes), bytes.size())] = name;
    }
    std::string Host(const char* scheme) const { return Format("{0}://127.0.0.1", scheme); }
    uint16_t Port() const { return acceptor.local_endpoint().port(); }

    // --- HTTP ---

    static asio::awaitable<void> Listen(std::shared_ptr<Core> self) {
        try {
            while (true) {
                auto socket = co_await self->acceptor.async_accept(asio::use_awaitable);
                // Every connection runs on its own, so a stalled one doesn't hold up the next.
                // Closing the acceptor makes the waiting accept throw, and that ends the loop.
                asio::co_spawn(self->acceptor.get_executor(), Serve(self, std::move(socket)), asio::detached);
            }
        } catch (const boost::system::system_error&) {}                     // the server ends
    }
    static asio::awaitable<void> Serve(std::shared_ptr<Core> self, tcp::socket socket) {
        try {
            boost::beast::flat_buffer buffer;
            http::request<http::string_body> request;
            co_await http::async_read(socket, buffer, request, asio::use_awaitable);
            if (request.count(http::field::origin)) co_return;              // a web page has found the port
            if (boost::beast::websocket::is_upgrade(request)) {
                auto line = std::make_shared<Line>(std::move(socket), self->script);
                // Holding self keeps the Core alive as long as the line runs.
                auto take = [self](Line& line, std::string_view frame) { self->TakeFrame(line, frame); };
                co_await Line::Run(line, std::move(request), take);
                co_return;
            }
            bool stays = false;
            auto answer = self->Answer(request, stays);
            co_await asio::async_write(socket, asio::buffer(answer), asio::use_awaitable);
            // Nothing more is written. The read only keeps the socket open until the client hangs
            // up or sends something, while it waits for the half that Content-Length has promised.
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
        // These two come before the header is made, so Content-Length fits the changed body: of
        // 100 bytes Shorten announces and sends 50, Swell 200. The faults below come after it: Cut
        // announces 100 and sends 50.
        if (fault == Fault::Shorten) body.resize(body.size() / 2);
        if (fault == Fault::Swell) body += body;
        auto answer = Format("HTTP/1.1 {0}\r\nContent-Length: {1}\r\nConnection: close\r\n\r\n", point.empty() ? "404 Not Found" : "200 OK",
                             body.size());
        stays = fault == Fault::Stall;
        // Not even a header is written, and then the connection closes.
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
            // A frame starts with 16 bytes, the highest byte of each number first: 4 for the id, 8
            // for the time, 4 for the sequence. The rest is the deflated record. The time isn't
            // used, but it must be read to get to the sequence.
            auto id = header.BigEndian<uint32_t>();
            header.BigEndian<int64_t>();                                    // when it was made
            auto sequence = header.BigEndian<int32_t>();
            auto record = InflateWhole(header.Take(header.Left()));
            if (line.IsSilent()) return;
            // A planned fault uses up the frame before anything is changed or noted. Drop closes
            // the line as well; with any other kind the request is just lost.
            if (auto fault = script->Next(MessageName(id))) return *fault == Fault::Drop ? line.Close() : void();
            if (id == C2S_Authenticate::MessageId) return Authenticate(line, Pb::Read<C2S_Authenticate>(record));
            if (id == C2S_Reconnect::MessageId) return Reconnect(line, Pb::Read<C2S_Reconnect>(record));
            // The two logins must stay above this, since it is through them that a line becomes
            // the player's.
            if (&line != player.get()) return;                             // the player goes on with another line already
            if (id == C2S_HeartBeat::MessageId) Confirm(Pb::Read<C2S_HeartBeat>(record).Sequence);
            else TakeNumbered(id, sequence, record);
        } catch (const DatabaseError& error) {
            // A request that could not be saved has not been acknowledged either, so the client
            // can tell that it is still open.
            Pause(line, "Nothing can be saved", error.what(), "Try again");
        } catch (const std::exception& error) {
            End(line, error.what());
        }
    }

    void TakeNumbered(uint32_t id, int32_t sequence, const std::string& record) {
        // Requests count from 1 after a login, without gaps. With LastReceived at 4 only 5 is
        // taken; another 4, or a 6, throws, and TakeFrame ends the session.
        if (sequence != world.Known.LastReceived + 1)
            throw std::runtime_error(Format("Expected request {0}, received {1}", world.Known.LastReceived + 1, sequence));
        // Change puts the new answers behind the old, so this count is the index of the first new
        // one. Those before it have had their turn.
        size_t told = answers.size();
        // The sequence, the player's state and the answers go into one change, so that they fit
        // together when a later server reads them: a request that counts as received has its
        // answers kept with it.
        Change([&] {
            world.Known.LastReceived = sequence;
            world.Known.LastMessageAt = Now();
            return TakeRequest(id, record, world.Known.Player.Change(), world.Neighbours);
        });
        script->Requests.push_back({MessageName(id), sequence});
        // Comes after the change, so nothing is acknowledged when that throws.
        player->Send(Of(S2C_Acknowledge{.MessageSeq = sequence}));
        Tell(told);
    }

    // What the world answers to the change is kept with it until the client has got it.
    void Change(const std::function<Answers()>& change) {
        // A copy, so that answers stays as it was if the change throws.
        auto unconfirmed = answers;
        world.Change([&] {
            for (auto& answer : change()) unconfirmed.push_back({std::move(answer)});
            Keep(unconfirmed);
        });
        answers = std::move(unconfirmed);
    }
    void Tell(size_t first) {
        for (; first < answers.size(); first++) {
            // Each new answer has its own heartbeat right behind it, so they can be confirmed one
            // by one.
            Send(answers[first]);
            Beat();
        }
    }

    void Beat() { player->Send(Of(S2C_HeartBeat{.Sequence = ++heartBeats})); }

    void Send(Unconfirmed& answer) {
        answer.WasSent = player->Send(Translated(answer.Message));
        // The number that the next Beat will use, so a Beat has to follow. With heartBeats at 7
        // the answer gets 8, Beat sends 8, and once the client returns 8, Confirm lets the answer
        // go.
        answer.HeartBeat = heartBeats + 1;
    }
    // The others write in the player's language: what they have said is a key of his texts.
    template<class Feed, class Entries>
    ServerMessage Translated(std::string_view record, Entries Feed::*entries) const {
        // Works on a parsed copy: the kept answer still holds the key, and only what goes out is
        // changed. The player's own words stay as he wrote them, even where they equal a key.
        auto feed = Pb::Read<Feed>(record);
        auto self = Pb::Read<Pb::Game::PlayerState>(world.Known.Player.Get()).Id;
        for (auto& entry : feed.*entries)
            for (auto& own : language.Data)
                if (own->Key == entry->Message && entry->PlayerId != self) entry->Message = own->Value;
        return Of(feed);
    }
    ServerMessage Translated(const ServerMessage& told) const {
        if (told.Id == S2C_GuildFeedInit::MessageId) return Translated(told.Record, &S2C_GuildFeedInit::Entries);
        if (told.Id == S2C_GuildFeedUpdate::MessageId) return Translated(told.Record, &S2C_GuildFeedUpdate::NewEntries);
        return told;
    }
    void Keep(const std::vector<Unconfirmed>& unconfirmed) {
        world.Known.Answers.clear();
        // Only the id and the record are kept. The heartbeat and WasSent belong to this run of the
        // server, and Reconnect starts them afresh after another.
        for (auto& [message, heartBeat, wasSent] : unconfirmed)
            world.Known.Answers.push_back(std::make_shared<Pb::Kept::Answer>(Pb::Kept::Answer{message.Id, message.Record}));
    }
    void Confirm(int32_t heartBeat) {
        // A heartbeat confirms everything up to its number: 8 also clears what waits for 6 or 7.
        // The world is changed only if something went, not at every heartbeat.
        if (std::erase_if(answers, [&](auto& answer) { return answer.HeartBeat <= heartBeat; })) world.Change([&] { Keep(answers); });
    }

    void Authenticate(Line& line, const C2S_Authenticate& login) {
        script->Logins.push_back("C2S_Authenticate");
        if (login.SecurityToken.Get() != SecurityToken || login.DeviceId.Get().empty()) {
            line.Send(Of(S2C_AuthenticationFailed{"Who are you?", "This server does not know you.", "Retry"}));
            return line.Close();
        }
        world.Open();
        // The exchange clears the warning, so it is told once and the next login gets past it.
        // This line closes without having become the player's.
        if (!world.Warning.empty()) return Pause(line, "Your saved game was damaged", std::exchange(world.Warning, ""), "Go on");
        auto& known = world.Known;
        // Must be asked before the change below, which gives the world its player;
        // S2C_Authenticated still needs to know.
        bool isNew = !world.HasPlayer();
        Answers greetings;
        world.Change([&] {
            if (isNew) known.Player = data.NewPlayer, known.InstalledAt = known.LastMessageAt = Now();
            // From here a new session begins: requests count from 1 again, and answers kept for
            // the old session are dropped with it.
            known.SessionToken = NewToken();
            known.LastReceived = 0;
            known.Answers.clear();
            auto state = Pb::Read<Pb::Game::PlayerState>(known.Player.Get());
            world.Neighbours.ForgetFuture(state);
            // The state is a parsed copy, so what ForgetFuture does to it lasts only if it is
            // written back.
            known.Player = Pb::Write(state);
            world.Neighbours.Meet(state);
            greetings = world.Neighbours.Greet(state);
        });
        // Only after the change: if that throws, the old session still has its answers and its
        // line.
        answers.clear();
        TakeOver(line);

        line.Send(Of(S2C_ServerTime{.ServerTime = Now()}));
        S2C_GameConfig rules{.Hash = configHash, .Result = S2C_GameConfig::ResultCode::Unchanged};
        // The data goes out only if the client holds another version; else Unchanged lets it use
        // its own. The texts below work alike.
        if (login.ConfigVersion.Get() != configHash) {
            rules.CompressedCfg = ZlibHelper().Deflate(data.Config);
            rules.Result = S2C_GameConfig::ResultCode::NewData;
        }
        line.Send(Of(rules));
        auto translated = data.Translations.find(login.Locale.Get());
        // A locale without a translation gets the default texts, but the reply still names the
        // locale that was asked for.
        auto& words = translated == data.Translations.end() ? data.Texts : translated->second;
        language = Pb::Read<Pb::Config::L10N>(words);
        S2C_L10N texts{.Locale = login.Locale, .Hash = language.Hash, .Result = S2C_L10N::ResultCode::Unchanged};
        if (login.L10nVersion.Get() != texts.Hash.Get()) {
            texts.CompressedL10n = ZlibHelper().Deflate(words);
            texts.Result = S2C_L10N::ResultCode::NewData;
        }
        line.Send(Of(texts));
        line.Send(Of(S2C_Authenticated{.State = std::make_shared<Pb::Game::PlayerState>(Pb::Read<Pb::Game::PlayerState>(known.Player.Get())),
                                       .Guild = world.Neighbours.Guild,
                                       .NewPlayer = isNew,
                                       .SessionToken = known.SessionToken,
                                       .LastMessageReceived = At(known.LastMessageAt),
                                       .InstalledAt = At(known.InstalledAt),
                                       .MetricsSdkEnabled = true,
                                       .MetricsApiEndpoint = Format("{0}:{1}/metrics", Host("http"), Port())}));
        // These go straight to the line and not into answers, so a reconnect doesn't repeat them.
        for (auto& greeting : greetings) line.Send(greeting);
        Beat();
    }

    void Reconnect(Line& line, const C2S_Reconnect& login) {
        script->Logins.push_back("C2S_Reconnect");
        world.Open();
        auto& known = world.Known;
        // The test for an empty token matters: a world without a session has one, and an empty
        // token from the client would match it.
        if (known.SessionToken.Get().empty() || known.SessionToken.Get() != login.SessionToken.Get()) {
            line.Send(Of(S2C_ReconnectFailed{"Welcome back", "Your session has ended.", "Restart"}));
            return line.Close();
        }
        // Settles what is sent again. Without an earlier line here, it is what the world has kept.
        // If the earlier line had gone silent, the answers it took are given up and only the
        // others remain. In any other case it is everything unconfirmed.
        if (!player)                                                        // his session is older than this server
            for (auto& answer : known.Answers) answers.push_back({{uint32_t(answer->Id), answer->Record}});
        else if (player->IsSilent()) std::erase_if(answers, [](auto& answer) { return answer.WasSent; });
        TakeOver(line);
        line.Send(Of(S2C_Reconnected{
            .ServerTime = Now(), .LastMessageReceived = At(known.LastMessageAt), .LastReceivedMessageSeq = known.LastReceived}));
        // All of them go out before a single Beat, so they share its number and are confirmed
        // together.
        for (auto& answer : answers) Send(answer);
        Beat();
    }

    void TakeOver(Line& line) {
        if (player) player->Close();
        // This works because Serve makes its lines with make_shared. From now on TakeFrame ignores
        // requests from the earlier line.
        player = line.shared_from_this();
    }

    // What the others do while the player is there. It can wait when it can't be kept.
    void LiveOn() {
        if (!player || !player->IsOpen()) return;
        int64_t now = Now();
        // The exchange stores the new time in any case, so a step back is told once: from 5000 to
        // 4000 it sends 4000, and the next call compares with 4000. At the first call lastTime is
        // 0 and nothing is sent.
        if (now < std::exchange(lastTime, now))                             // set back: the game's clock stands still until it is told
            player->Send(Of(S2C_ServerTime{.ServerTime = now}));
        try {
            size_t told = answers.size();
            Change([&] { return world.Neighbours.LiveOn(Pb::Read<Pb::Game::PlayerState>(world.Known.Player.Get())); });
            Tell(told);
        } catch (const std::exception& error) {
            // No request waits for this, so a failure is only logged and the session goes on.
            NetworkLog.Exception(error);
        }
        Beat();
    }

    // The client keeps what it hasn't got rid of, and goes on from there when the player wants to.
    static void Pause(Line& line, const char* title, const std::string& why, const char* button) {
        line.SendText(nlohmann::json{{"title", title}, {"message", why}, {"button", button}}.dump());
        line.Close();
    }
    void End(Line& line, const std::string& why) {
        // Unlike Pause, this leaves the reason in the script, where a test can read it.
        script->Complaint = why;
        line.Send(Of(S2C_Disconnect{"The server refuses this", why, "Restart"}));
        line.Close();
    }

    tcp::acceptor acceptor;
    // Members are set up in the order they stand here. The config is read from data, configHash
    // comes from config, and world is given both, so these must keep their order.
    GameData data;
    const Pb::Config::GameConfig config;
    std::string configHash;
    std::map<std::string, std::string> bundles;                             // their names by path
    Pb::Config::L10N language;                                              // the player's texts
    World world;
    std::shared_ptr<Line> player;                                           // his last one; null until he comes
    // Runs on across logins, so a number isn't given out again while this server lives.
    int32_t heartBeats = 0;
    int64_t lastTime = 0;                                                   // when the others last lived on
    // In the order they were made. Change and Confirm also write them to world.Known, for a server
    // that starts later.
    std::vector<Unconfirmed> answers;
    std::shared_ptr<Sandbox::Script> script = std::make_shared<Sandbox::Script>();
};

Server::Server(asio::io_context& io, GameData data, uint16_t port) : core(std::make_shared<Core>(io, std::move(data), port)) {
    asio::co_spawn(io, Core::Listen(core), asio::detached);
}

Server::~Server() {
    // The port goes first, so that nobody new comes in, then the player's line, and the world
    // last. It is closed here by hand because a coroutine may still hold the Core for a while.
    core->acceptor.close();
    SayGoodbye();
    core->world.Close();
}

std::string Server::AuthApiUrl() const { return Format("{0}:{1}/auth/prod", core->Host("http"), core->Port()); }

uint16_t Server::Port() const { return core->Port(); }

// Nothing here runs by a timer: the neighbours act, and heartbeats go out while all is quiet, only
// as often as the owner calls this.
void Server::Beat() { core->LiveOn(); }

void Server::SayGoodbye() {
    if (core->player) core->player->Close();
}

// Goes past answers: it is not kept, gets no heartbeat of its own and is not sent again after a
// reconnect. Before a player has come it does nothing.
void Server::Push(uint32_t id, const std::string& record) {
    if (core->player) core->player->Send({id, record});
}

void Server::PushText(const std::string& text) {
    if (core->player) core->player->SendText(text);
}

Script& Server::Script() { return *core->script; }

}

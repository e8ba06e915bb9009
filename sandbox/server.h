#pragma once

#include "protocol/codec.h"
#include "sandbox/script.h"

#include <cstdint>
#include <filesystem>
#include <map>
#include <memory>
#include <string>

namespace boost::asio { class io_context; }

namespace Qor::Sandbox {

// What the server gives its players: encoded records, and content bundles by name.
struct GameData {
    std::string Config, Texts, NewPlayer;
    std::map<std::string, std::string> Bundles;
    std::filesystem::path PlayersFolder = {};                               // keeps all that the server knows; it forgets it without
    std::map<std::string, std::string> Messages = {};                       // of the other players and of what is new; nobody without
};

// The servers that the client needs in order to run, on this machine only: the authentication service, the content bundles and
// the game server. It repeats no rules, but ends the session of whoever leaves out a request or sends one that does not read.
// It has one player: whichever device comes is his.
class Server {
public:
    static constexpr const char* SecurityToken = "sandbox";

    Server(boost::asio::io_context& io, GameData data, uint16_t port = 0);  // 0: any free one; DatabaseError when he plays already
    ~Server();
    std::string AuthApiUrl() const;
    uint16_t Port() const;
    void Beat();                                                            // every five seconds: shows the player that it is there
    void SayGoodbye();                                                      // to the player, who may come back

    template<class Message>
    void Push(const Message& message) { Push(Message::MessageId, Pb::Write(message)); }       // to the player
    void PushText(const std::string& text);                                 // a dialog, as JSON
    Sandbox::Script& Script();
private:
    struct Core;
    void Push(uint32_t id, const std::string& record);
    std::shared_ptr<Core> core;
};

}

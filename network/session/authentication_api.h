#pragma once

#include "platform/net/http.h"

#include <optional>
#include <string>
#include <string_view>
#include <variant>
#include <vector>

namespace Qor::Network {

// What the player is told about the connection. The button connects again, after opening the address when there is one.
struct ConnectionNotice {
    std::string Title, Message, Button, Url;
    bool ForceDialog = false;                                               // even when the game was just in the background
};

// Where the game server and the content bundles are.
struct ServerAddress {
    std::string Host;                                                       // with its scheme
    std::vector<int32_t> Ports;
    std::string AssetUrl;
    std::vector<std::string> Assets;
};

// What the authentication service answers: the way to the server, or why there is none today. Throws when it makes no sense.
std::variant<ServerAddress, ConnectionNotice> ReadApiReply(const Platform::HttpResponse& response);

// The game server may send a notice too; nothing when the text is none.
std::optional<ConnectionNotice> ReadTextFrame(std::string_view text);

ConnectionNotice ApiFailure(const char* message);
ConnectionNotice InvalidContent();                                          // nobody can start with what the service names

}

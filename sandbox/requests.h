#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

namespace Qor::Sandbox {

struct ServerMessage {
    uint32_t Id;
    std::string Record;
};

// Reads a request, keeps the player's state as it is after it, and gives the answers that the client waits for. What does not read
// back byte for byte is refused with a std::runtime_error.
std::vector<ServerMessage> TakeRequest(uint32_t id, std::string_view record, std::string& playerState);

std::string MessageName(uint32_t id);                                       // C2S_TuneRune

}

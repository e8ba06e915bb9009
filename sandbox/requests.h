#pragma once

#include "sandbox/neighbours.h"

#include <set>
#include <string>

namespace Qor::Sandbox {

// Reads a request, keeps the player's state as it is after it, and gives the answers that the client waits for. What does not read
// back byte for byte is refused with a std::runtime_error.
// Orders that have been claimed are remembered, since each brings its goods once.
Answers TakeRequest(uint32_t id, std::string_view record, std::string& playerState, std::set<std::string>& claimedOrders,
                    Neighbours& neighbours);

std::string MessageName(uint32_t id);                                       // C2S_TuneRune

}

#pragma once

#include "sandbox/neighbours.h"

#include <string>

namespace Qor::Sandbox {

// Reads a request, keeps the player's state as it is after it, and gives the answers that the client waits for. What does not read
// back byte for byte is refused with a std::runtime_error.
Answers TakeRequest(uint32_t id, std::string_view record, std::string& playerState, Neighbours& neighbours);

std::string MessageName(uint32_t id);                                       // C2S_TuneRune

}

#pragma once

#include "client/fwd.h"

#include <string_view>

namespace Qor::Client {

// What was won flies from the middle of the display to the counter that shows it.
void InstantiateFlight(ClientHandler& hub, std::string_view effect, std::string_view counter, int32_t count);
void InstantiateGemReward(ClientHandler& hub);

}

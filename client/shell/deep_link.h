#pragma once

#include "client/fwd.h"

#include <string>

namespace Qor::Client {

// A link that has opened the game may name who recommends it: qor://open?ref=PLAYER. The player follows them once the game runs.
void OnDeepLink(ClientHandler& hub, const std::string& link);
void FollowReferer(ClientHandler& hub);

}

#pragma once

#include <functional>
#include <utility>

namespace Qor::Engine {

// Tells whoever waits for the server's answer, if there is anybody. By then the place is free for the next request.
template<class... Parameters, class... Arguments>
void TellWaiting(std::function<void(Parameters...)>& waiting, const Arguments&... arguments) {
    if (auto callback = std::exchange(waiting, nullptr)) callback(arguments...);
}

}

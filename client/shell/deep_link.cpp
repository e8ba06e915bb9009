/*
 * Reads from an opened link who recommends the game and keeps that id on the hub. If the game runs
 * already, the follow action goes out at once; otherwise the id waits for a later call of
 * FollowReferer.
 */
#include "client/shell/deep_link.h"

#include "client/shell/client_handler.h"
#include "engine/foundation/str.h"
#include "engine/game/game_exts.h"

namespace Qor::Client {

using namespace Engine;

void OnDeepLink(ClientHandler& hub, const std::string& link) {
    if (link.empty()) return ClientLog.Debug("Received empty deep link");
    ClientLog.Debug("Decoding deep link {0}", link);
    if (link.find(':') == link.npos) return ClientLog.Warning("{0} is no address", link);
    auto parameters = Str::DecodeQueryParameters(link);
    auto* referer = parameters.Find("ref");
    if (!referer || referer->empty()) return;
    hub.RefererId = *referer;
    if (hub.IsRunning) FollowReferer(hub);
}

void FollowReferer(ClientHandler& hub) {
    // Taking the id empties it, so a second call sends nothing.
    auto id = std::exchange(hub.RefererId, "");
    if (!id.empty()) GameExts::Send<FollowPlayerAction>(hub.Game, [&](auto& action) { action.PlayerId = id; });
}

}

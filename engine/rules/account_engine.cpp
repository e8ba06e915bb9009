/*
 * Records the start of a session and forwards push notification tokens to the server. The session
 * start changes the player's state and sends that change along with the state from before; the two
 * handlers only pass a token on.
 */
#include "engine/rules/account_engine.h"

#include "core/log.h"
#include "engine/foundation/actions.h"
#include "engine/player/player.h"
#include "protocol/messages.h"

namespace Qor::Engine {

void AccountEngine::TrackSessionStart(const std::string& appleAdvertisingId, const std::string& googleAdvertisingId) {
    // Has to come before the first change, or the session count would already be raised in it.
    auto before = player.StateBefore();
    player.TrackSessionStart();
    // An empty id leaves the stored one alone, so the message below, filled from the state, may
    // carry an id from an earlier session.
    if (!appleAdvertisingId.empty()) player.SetIdfa(appleAdvertisingId);
    if (!googleAdvertisingId.empty()) player.SetGoogleAdId(googleAdvertisingId);
    auto& state = player.State();
    callbacks.Metrics().TrackSession(state.SessionCount, "resume");
    SendChange(std::move(before),
               Pb::Messages::C2S_SessionStart{.AppleIdfa = state.AppleIdfa, .GoogleAdvertisingId = state.GoogleAdvertisingId});
}

void AccountEngine::HandleAction(const RegisterForApplePushNotificationsAction& action) {
    EngineLog.Debug("RegisterForApplePushNotificationsAction");
    dispatcher.Send(Pb::Messages::C2S_PushNotificationsRegisterForApple{.DeviceToken = action.DeviceToken});
}

void AccountEngine::HandleAction(const RegisterForGooglePushNotificationsAction& action) {
    EngineLog.Debug("RegisterForGooglePushNotificationsAction");
    dispatcher.Send(Pb::Messages::C2S_PushNotificationsRegisterForGoogle{.DeviceToken = action.DeviceToken});
}

}

/*
 * Handles the player's session with the server: connection checks, sign-in with a games service,
 * session start and push registration. A connection check is stored under a number and sent; the
 * answer brings the number back and runs the stored callback, and a reconnect drops whatever still
 * waits. Sign-in first only reports the local identity, and the player's record changes once the
 * confirmation arrives. Plain messages go through the dispatcher, while changes to the player go
 * through SendChange with the state from before.
 */
#include "core/log.h"
#include "core/plain_text.h"
#include "engine/messages/actions.h"
#include "engine/messages/game_events.h"
#include "engine/player/player.h"
#include "engine/player/records.h"
#include "engine/rules/options/account_engine.h"
#include "protocol/messages.h"

// What the server has to know or to say about this player's session.
namespace Qor::Engine {

// --- is the server there? One question at a time ---

void AccountEngine::VerifyServerConnectionAndDoAction(std::function<void()> onVerified, std::function<void()> onDropped) {
    // A second question is ignored altogether: neither of its callbacks is kept or called.
    if (currentCheck != -1) return;
    // Counts up before use, so the first check is number 1 and no check gets the -1 that means
    // none waits.
    currentCheck = ++lastCheck;
    // Stored before the request goes out, so that the answer finds its callbacks.
    checks[currentCheck] = {std::move(onVerified), std::move(onDropped)};
    Pb::Messages::C2S_VerifyConnection request;
    request.Index = currentCheck;
    dispatcher.Send(request);
}

Routine AccountEngine::VerifyServerConnectionResponse(const Engine::VerifyServerConnectionResponse& action) {
    // Taking the entry out of the map first means its callback can't run twice. A number that is
    // no longer there, such as one dropped by a reconnect, gives an empty handle and runs nothing.
    if (auto check = checks.extract(action.Index)) check.mapped().OnVerified();
    currentCheck = -1;
    co_return;
}

// The answer to a question from before the connection broke never comes.
Routine AccountEngine::ServerReconnected(const ServerReconnectedAction& action) {
    player.LastMessageReceived = TimeOf(action.Msg->LastMessageReceived);
    // Cleared before the callbacks run, so that one of them may ask a new question at once.
    currentCheck = -1;
    // The loop runs over the old map, moved out of the member. A callback that adds a new check
    // therefore neither disturbs the loop nor has its check dropped along with the old ones.
    for (auto& [index, check] : std::exchange(checks, {}))
        if (check.OnDropped) check.OnDropped();
    co_return;
}

Routine AccountEngine::GameStartedResponseRoutine(const GameStartedResponseAction&) {
    co_yield std::make_shared<GameStartedResponseEvent>();
}

// --- signing in with a games service ---

static auto ToProto(ExternalAuthService service) { return ParseMember<Pb::Messages::ExternalAuthenticationService>(NameOf(service)); }

// Passes the identity on without storing it; that waits for ExternalAuthenticationConfirmed.
Routine AccountEngine::ExternalLocalAuthenticated(const ExternalLocalAuthenticatedAction& action) {
    EngineLog.Debug("Received external local authenticated action {0} {1} {2}", action.ExternalId, action.Service, action.ExternalName);
    Pb::Messages::C2S_ExternalAuthenticated request;
    request.ExternalId = action.ExternalId;
    request.ExternalName = action.ExternalName;
    request.Service = ToProto(action.Service);
    dispatcher.Send(request);
    co_yield Nothing;
}

Routine AccountEngine::ExternalAuthenticationConfirmed(const ExternalAuthenticationConfirmedAction& action) {
    EngineLog.Debug("Received external authentication confirmed action {0} {1} {2}", action.ExternalId, action.Service,
                    action.ExternalName);
    auto before = player.StateBefore();
    // Every service other than Google Play lands in the Game Center fields, so a new service needs
    // a branch of its own.
    if (action.Service == ExternalAuthService::GooglePlay) {
        player.SetGooglePlayId(action.ExternalId);
        player.SetGooglePlayName(action.ExternalName);
    } else {
        player.SetGameCenterId(action.ExternalId);
        player.SetGameCenterAlias(action.ExternalName);
    }
    Pb::Messages::C2S_ExternalInfoUpdated request;
    request.Service = ToProto(action.Service);
    request.ExternalId = action.ExternalId;
    request.ExternalName = action.ExternalName;
    SendChange(std::move(before), std::move(request));
    auto event = std::make_shared<ExternalAuthenticationConfirmedEvent>();
    event->ExternalName = action.ExternalName;
    co_yield event;
}

// Leaves the ids and names stored in the player as they were.
Routine AccountEngine::ExternalAuthenticationFailed(const ExternalAuthenticationFailedAction& action) {
    EngineLog.Debug("Received external authentication failed action {0} {1}", action.ExternalId, action.Service);
    co_yield Nothing;
}

// The player has another game under this name, and chooses between the two.
Routine AccountEngine::ExternalAuthenticationContinueExistingGame(const ExternalContinueExistingGameAction& action) {
    EngineLog.Debug("Received external authentication continue existing game action {0} {1} {2} {3}", action.ExternalId, action.Service,
                    action.PlayerName, action.PlayerRank);
    co_yield AskWhichGame(action);
}

std::shared_ptr<InfoEvent> AccountEngine::AskWhichGame(const ExternalContinueExistingGameAction& action) {
    // The action is captured by value because the player answers after the routine is done, when a
    // reference could be dead. The engine is captured as a bare pointer and has to outlive the
    // question.
    auto answer = [this, action]<class Request>(Request request) {
        request.ExternalId = action.ExternalId;
        request.Service = ToProto(action.Service);
        dispatcher.Send(request);
    };
    auto question = Info("ContinueExistingGame", {AsPlainText(action.PlayerName), action.PlayerRank});
    // The order matters: the first call confirms, the second dismisses. Only the dismissal also
    // posts an event to the client.
    question->Calls = {[answer] { answer(Pb::Messages::C2S_ExternalContinueConfirmed()); },
                       [this, answer] {
                           answer(Pb::Messages::C2S_ExternalContinueDismissed());
                           Post(std::make_shared<ExternalContinueExistingGameDismissedEvent>());
                       }};
    return question;
}

// Changes nothing in the player: the stored ids and names stay.
Routine AccountEngine::ExternalLogout(const ExternalLogoutAction&) {
    EngineLog.Debug("Received external logout action");
    co_return;
}

// --- the device ---

void AccountEngine::TrackSessionStart(const std::string& appleAdvertisingId, const std::string& googleAdvertisingId) {
    auto before = player.StateBefore();
    player.TrackSessionStart();
    // An empty id doesn't erase the one stored earlier. The message is filled from the state, so
    // with no Apple id and a new Google id it carries the old Apple id and the new Google one.
    if (!appleAdvertisingId.empty()) player.SetIdfa(appleAdvertisingId);
    if (!googleAdvertisingId.empty()) player.SetGoogleAdId(googleAdvertisingId);
    auto& state = player.State();
    // Read after player.TrackSessionStart, so the count is the one that follows that call.
    callbacks.Metrics().TrackSession(state.SessionCount, "resume");
    SendChange(std::move(before),
               Pb::Messages::C2S_SessionStart{.AppleIdfa = state.AppleIdfa, .GoogleAdvertisingId = state.GoogleAdvertisingId});
}

// The device token is only forwarded; it is neither stored in the player nor written to the log.
void AccountEngine::HandleAction(const RegisterForApplePushNotificationsAction& action) {
    EngineLog.Debug("RegisterForApplePushNotificationsAction");
    dispatcher.Send(Pb::Messages::C2S_PushNotificationsRegisterForApple{.DeviceToken = action.DeviceToken});
}

void AccountEngine::HandleAction(const RegisterForGooglePushNotificationsAction& action) {
    EngineLog.Debug("RegisterForGooglePushNotificationsAction");
    dispatcher.Send(Pb::Messages::C2S_PushNotificationsRegisterForGoogle{.DeviceToken = action.DeviceToken});
}

}

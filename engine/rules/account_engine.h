/*
 * Declares the account rules: routines that each take an action, and plain calls and questions for
 * other code to use directly. Beyond what RuleEngine holds, its only data are callbacks kept under
 * a number, with two counters beside them.
 */
#pragma once

#include "core/routine.h"
#include "engine/game/rule_engine.h"

#include <functional>
#include <unordered_map>

namespace Qor::Engine {

// The player's name, first hero and tutorial; signing in with a games service; asking whether the server is there.
class AccountEngine : public RuleEngine {
public:
    using RuleEngine::RuleEngine;

    // --- name, first hero, tutorial ---
    struct NameCheck { bool Valid = false; std::string Reason; };
    // A default NameCheck is a refusal without a reason, so Valid has to be set for a name to
    // pass.
    NameCheck IsNameValid(const std::string& name) const;
    void ChangePlayerName(const std::string& name);
    // A routine can pause and holds its action by reference, so the action must stay alive until
    // the routine is done.
    Routine CheckPlayerNameRoutine(const CheckPlayerNameAction& action);
    Routine ChangeNameRoutine(const CreatePlayerAction& action);
    Routine SelectInitialHeroRoutine(const SelectInitialHeroAction& action);
    Routine StartTutorialRoutine(const StartTutorialAction& action);
    void MarkTutorialAsTriggered(const TutorialSlideDataId& slide);
    void GiveFuseTutorialResources();
    void UnlockTinkerer();
    void UnlockRuneModification();
    bool RuneModificationTeasable() const;
    bool LiveopsEventsUnlocked() const;
    bool AdvancedSettingsUnlocked() const;
    bool HeroAlignmentUnlocked() const;

    // --- sign-in and connection (account_engine_server.cpp) ---
    void VerifyServerConnectionAndDoAction(std::function<void()> callback); // once the server has answered
    // The type needs its namespace here, because the method of the same name hides it inside the
    // class.
    Routine VerifyServerConnectionResponse(const Engine::VerifyServerConnectionResponse& action);
    Routine ServerReconnected(const ServerReconnectedAction& action);
    Routine GameStartedResponseRoutine(const GameStartedResponseAction& action);
    Routine ExternalLocalAuthenticated(const ExternalLocalAuthenticatedAction& action);
    Routine ExternalAuthenticationConfirmed(const ExternalAuthenticationConfirmedAction& action);
    Routine ExternalAuthenticationFailed(const ExternalAuthenticationFailedAction& action);
    Routine ExternalAuthenticationContinueExistingGame(const ExternalContinueExistingGameAction& action);
    Routine ExternalLogout(const ExternalLogoutAction& action);
    // The two ids are independent of each other, and an empty one does not erase what is stored.
    void TrackSessionStart(const std::string& appleAdvertisingId, const std::string& googleAdvertisingId);     // empty for none
    void HandleAction(const RegisterForApplePushNotificationsAction& action);
    void HandleAction(const RegisterForGooglePushNotificationsAction& action);
private:
    // The two start out unequal, so no check counts as both current and last before one is made.
    int32_t currentCheck = -1, lastCheck = 0;
    // One callback at most per number. Whatever a callback captures by reference has to outlive
    // its stay here.
    std::unordered_map<int32_t, std::function<void()>> checks;
};

}

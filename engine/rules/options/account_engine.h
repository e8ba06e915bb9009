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
    struct NameCheck {
        bool Valid = false;
        std::string Reason;
    };
    NameCheck IsNameValid(const std::string& name) const;
    void ChangePlayerName(const std::string& name);
    Routine CheckPlayerNameRoutine(const CheckPlayerNameAction& action);
    Routine ChangeNameRoutine(const CreatePlayerAction& action);
    Routine SelectInitialHeroRoutine(const SelectInitialHeroAction& action);
    Routine StartTutorialRoutine(const StartTutorialAction& action);
    std::string GetInitialHeroSelectionDescription(int32_t index) const; // 0 to 2
    void MarkTutorialAsTriggered(const TutorialSlideDataId& slide);
    void GiveFuseTutorialResources();
    void UnlockTinkerer();
    void UnlockRuneModification();
    bool RuneModificationTeasable() const;
    bool LiveopsEventsUnlocked() const;
    bool AdvancedSettingsUnlocked() const;
    bool HeroAlignmentUnlocked() const;
    void OpenAppStorePage() const; // QOR_APP_STORE_PAGE; nothing without it

    // --- sign-in and connection (account_engine_server.cpp) ---
    // Once the server has answered. While one question waits, further ones are dropped without a call; when the connection
    // breaks, the one that waits is dropped, so that its screen can go on.
    void VerifyServerConnectionAndDoAction(std::function<void()> onVerified, std::function<void()> onDropped = {});
    Routine VerifyServerConnectionResponse(const Engine::VerifyServerConnectionResponse& action);
    Routine ServerReconnected(const ServerReconnectedAction& action);
    Routine GameStartedResponseRoutine(const GameStartedResponseAction& action);
    Routine ExternalLocalAuthenticated(const ExternalLocalAuthenticatedAction& action);
    Routine ExternalAuthenticationConfirmed(const ExternalAuthenticationConfirmedAction& action);
    Routine ExternalAuthenticationFailed(const ExternalAuthenticationFailedAction& action);
    Routine ExternalAuthenticationContinueExistingGame(const ExternalContinueExistingGameAction& action);
    Routine ExternalLogout(const ExternalLogoutAction& action);
    void TrackSessionStart(const std::string& appleAdvertisingId, const std::string& googleAdvertisingId); // empty for none
    void HandleAction(const RegisterForApplePushNotificationsAction& action);
    void HandleAction(const RegisterForGooglePushNotificationsAction& action);
private:
    void ChangeTutorialStage(TutorialStage stage);
    HeroId SetInitialHero(const HeroDataId& kind);
    void GiveHeroTutorial(const HeroDataId& kind);
    std::shared_ptr<InfoEvent> AskWhichGame(const ExternalContinueExistingGameAction& action);

    struct ServerCheck {
        std::function<void()> OnVerified, OnDropped;
    };
    int32_t currentCheck = -1, lastCheck = 0; // -1 when none waits
    std::unordered_map<int32_t, ServerCheck> checks;
};

}

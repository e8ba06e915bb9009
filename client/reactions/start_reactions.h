/*
 * Declares the reactions to loading, reconnecting and the start of the game. GameStartedEvent
 * leads to StartGame, which calls OpenFirstScreen, which in turn falls back on OpenMainMenu.
 */
#pragma once

#include "client/fwd.h"
#include "core/routine.h"
#include "engine/foundation/enums.h"
#include "engine/messages/message_types.h"

namespace Qor::Client {

// From the login to the first screen.
class StartReactions {
public:
    explicit StartReactions(ClientHandler& hub) : hub(hub) {}
    void HandleEvent(const Engine::AssetDownloadProgressEvent& event);
    void HandleEvent(const Engine::AssetPreloadProgressEvent& event);
    void HandleEvent(const Engine::RetryConnectionEvent& event);
    void HandleEvent(const Engine::GameStartedEvent& event);
private:
    // Takes the stage by value, since the routine may outlive the event.
    Routine StartGame(Engine::TutorialStage stage);
    void OpenFirstScreen(Engine::TutorialStage stage);
    void OpenMainMenu();

    ClientHandler& hub;
};

}

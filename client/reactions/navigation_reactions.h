/*
 * Declares the handlers that move the player between screens, and the private steps they share.
 * The steps answer with a bool, so that a handler can tell whether the player has really moved.
 */
#pragma once

#include "client/fwd.h"
#include "engine/messages/message_types.h"

namespace Qor::Client {

// Where the rules lead the player.
class NavigationReactions {
public:
    explicit NavigationReactions(ClientHandler& hub) : hub(hub) {}
    void HandleEvent(const Engine::TutorialEvent& event);
    void HandleEvent(const Engine::GoToMainMenuEvent& event);
    void HandleEvent(const Engine::GoToShopEvent& event);
    void HandleEvent(const Engine::GoToArenaEvent& event);
    void HandleEvent(const Engine::GoToGuildEvent& event);
    void HandleEvent(const Engine::GoToMapEvent& event);
    void HandleEvent(const Engine::GoToGuildBossEvent& event);
    void HandleEvent(const Engine::GoToMazeEvent& event);
    void HandleEvent(const Engine::GoToPortalEvent& event);
    void HandleEvent(const Engine::GoToChestEvent& event);
private:
    // More than a question: when it returns true, the reinforcements have already been left. Call
    // it once for each move.
    bool MayLeave();
    bool GoToPage(int32_t page);                                            // false: the party that is being edited was refused
    bool GoToMap(bool openNextDungeon);
    ClientHandler& hub;
};

}

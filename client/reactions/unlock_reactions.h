/*
 * Declares one HandleEvent overload per event about unlocks, live events, daily rewards and the
 * maze, along with a way to queue the daily rewards window. The hub reference is the only state.
 */
#pragma once

#include "client/fwd.h"
#include "core/routine.h"
#include "engine/messages/message_types.h"

namespace Qor::Client {

// What has opened for the player, and events that come and go.
class UnlockReactions {
public:
    explicit UnlockReactions(ClientHandler& hub) : hub(hub) {}
    void HandleEvent(const Engine::AreaUnlockedEvent& event);
    void HandleEvent(const Engine::DungeonUnlockedEvent& event);
    void HandleEvent(const Engine::LiveopsEventsUpdatedEvent& event);
    void HandleEvent(const Engine::DynamicEventsInitEvent& event);
    void HandleEvent(const Engine::DynamicEventsUpdateEvent& event);
    // Refreshes the markers and no more; it doesn't open the window.
    void HandleEvent(const Engine::DailyRewardAvailableEvent& event);
    void HandleEvent(const Engine::PortalEventLockedEvent& event);
    void HandleEvent(const Engine::MazeLeaderboardUpdatedEvent& event);
    void HandleEvent(const Engine::MazeStatsUpdatedEvent& event);
    void OpenDailyRewards();                                                // when the main menu is free
private:
    // The routine that OpenDailyRewards puts in the menu queue.
    Routine ShowDailyRewards();
    ClientHandler& hub;
};

}

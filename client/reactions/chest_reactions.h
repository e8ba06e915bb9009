/*
 * Declares one overload for each chest event, so the static type of the event picks the handler.
 * The handlers share nothing but the hub, through which they reach the screens.
 */
#pragma once

#include "client/fwd.h"
#include "engine/messages/message_types.h"

#include <string_view>

namespace Qor::Client {

// What chests held.
class ChestReactions {
public:
    explicit ChestReactions(ClientHandler& hub) : hub(hub) {}
    void HandleEvent(const Engine::VideoAdRewardedEvent& event);
    void HandleEvent(const Engine::OpenChestEvent& event);
    void HandleEvent(const Engine::OpenFreeChestEvent& event);
    void HandleEvent(const Engine::OpenTimerChestEvent& event);
    void HandleEvent(const Engine::OpenStarChestEvent& event);
    void HandleEvent(const Engine::OpenGrandChestEvent& event);
    void HandleEvent(const Engine::OpenShopChestEvent& event);
    void HandleEvent(const Engine::OpenRewardChestEvent& event);
    void HandleEvent(const Engine::UnlockChestEvent& event);
    void HandleEvent(const Engine::UnlockTimerChestEvent& event);
    void HandleEvent(const Engine::UnlockFreeChestEvent& event);
private:
    // The unlock events for timer and free chests come here as their base, which holds the ChestId
    // that is logged.
    void Remind(std::string_view kind, const Engine::UnlockChestEvent& event);
    // Not owned: the hub has to outlive this object.
    ClientHandler& hub;
};

}

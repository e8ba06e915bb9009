/*
 * Declares a HandleEvent overload for each guild message, so the type of the event alone selects
 * the reaction at compile time. The object has no data of its own beyond a reference to the client
 * handler, through which it has to reach the screens and the game. Reactions that take longer than
 * one call are declared as Routine, a coroutine that can pause and go on later.
 */
#pragma once

#include "client/fwd.h"
#include "core/routine.h"
#include "engine/foundation/ids.h"
#include "engine/messages/message_types.h"
#include "platform/scene/ref.h"
#include "protocol/fwd.h"

#include <memory>
#include <vector>

namespace Qor::Client {

// What the guild, its feed and its boss change.
class GuildReactions {
public:
    // The handler is kept by reference and not owned, so it must outlive this object.
    explicit GuildReactions(ClientHandler& hub) : hub(hub) {}
    void HandleEvent(const Engine::GuildStateReceivedEvent& event);
    void HandleEvent(const Engine::GuildInfoReceivedEvent& event);
    void HandleEvent(const Engine::GuildPresenceEvent& event);
    void HandleEvent(const Engine::SuggestGuildsEvent& event);
    void HandleEvent(const Engine::GuildFeedInitEvent& event);
    void HandleEvent(const Engine::GuildFeedUpdatedEvent& event);
    void HandleEvent(const Engine::GuildFuseRequestsInitializedEvent& event);
    void HandleEvent(const Engine::GuildFuseRequestUpdatedEvent& event);
    void HandleEvent(const Engine::GuildJoinEvent& event);
    void HandleEvent(const Engine::GuildKickEvent& event);
    void HandleEvent(const Engine::GuildLeaveEvent& event);
    void HandleEvent(const Engine::GuildAnotherLeaveEvent& event);
    void HandleEvent(const Engine::GuildChatEvent& event);
    void HandleEvent(const Engine::GuildFuseRequestEvent& event);
    void HandleEvent(const Engine::GuildFuseDonateEvent& event);
    void HandleEvent(const Engine::GuildLeaderboardUpdatedEvent& event);
    void HandleEvent(const Engine::GuildPvPLeaderboardUpdatedEvent& event);
    void HandleEvent(const Engine::PlayerGuildBossEnergyChangedEvent& event);
    void HandleEvent(const Engine::GuildJoinResponseEvent& event);
    void HandleEvent(const Engine::GuildJoinRequestResponseEvent& event);
    void HandleEvent(const Engine::GuildJoinRequestApproveEvent& event);
    void HandleEvent(const Engine::GuildJoinRequestDenyEvent& event);
    void HandleEvent(const Engine::GuildBossInfoUpdatedEvent& event);
    void HandleEvent(const Engine::GuildBossUnclaimedRewardsUpdatedEvent& event);
private:
    bool RefreshFeed();
    void RefreshRequests();
    void RefreshRanking();
    Routine ThankForHelp(Engine::PlayerId requester, bool isPaid);
    // A plain call that returns at once, so a reference to the caller's list is enough here.
    // Whatever is to run later needs its own share of each chest.
    void OpenChestsLater(const std::vector<std::shared_ptr<Engine::OpenRewardChestEvent>>& chests);
    // Taken by value, so that the coroutine holds its own share of the event and the chest stays
    // alive through every pause.
    Routine OpenChest(std::shared_ptr<Engine::OpenRewardChestEvent> chest);
    // The list is a copy for the same reason: a reference could dangle once the caller has
    // returned.
    Routine ShowMilestones(Engine::GuildBossEventDataId event, std::vector<int32_t> milestones);
    Routine ShowGuildRewards(std::vector<std::shared_ptr<Pb::Game::GuildBossEventProgress>> finished);
    Platform::Ref<Notification> SendGuildBossGuildRewardsNotification(const Pb::Game::GuildBossEventProgress& progress);
    ClientHandler& hub;
};

}

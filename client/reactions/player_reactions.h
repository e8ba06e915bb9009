/*
 * Declares the reactions to the player's own news: energy, name, inbox, heroes, party and friends.
 * Apart from the reference to the client handler the object keeps no state, so each handler reads
 * the current game anew and can run in any number without leaving traces here.
 */
#pragma once

#include "client/fwd.h"
#include "core/routine.h"
#include "engine/foundation/enums.h"
#include "engine/foundation/ids.h"
#include "engine/messages/message_types.h"

#include <initializer_list>
#include <vector>

namespace Qor::Client {

// What the player's own state, name and friends change.
class PlayerReactions {
public:
    // Explicit, so that a client handler is never turned into this type by accident. It must
    // outlive this object.
    explicit PlayerReactions(ClientHandler& hub) : hub(hub) {}
    void HandleEvent(const Engine::AcceptFriendEvent& event);
    void HandleEvent(const Engine::PlayerEnergyChangedEvent& event);
    void HandleEvent(const Engine::HeroCollectionUpdatedEvent& event);
    void HandleEvent(const Engine::VouchersUpdatedEvent& event);
    void HandleEvent(const Engine::GlobalInboxUpdatedEvent& event);
    void HandleEvent(const Engine::PlayerInfoReceivedEvent& event);
    void HandleEvent(const Engine::FriendListUpdatedEvent& event);
    void HandleEvent(const Engine::FriendInviteSentEvent& event);
    void HandleEvent(const Engine::FriendRemovedEvent& event);
    void HandleEvent(const Engine::FriendInviteDeniedEvent& event);
    void HandleEvent(const Engine::FriendInviteDeclineCanceledEvent& event);
    void HandleEvent(const Engine::UnfollowPlayerEvent& event);
    void HandleEvent(const Engine::ExternalAuthenticationConfirmedEvent& event);
    void HandleEvent(const Engine::ExternalContinueExistingGameDismissedEvent& event);
    void HandleEvent(const Engine::ChangeNameEvent& event);
    void HandleEvent(const Engine::CheckPlayerNameEvent& event);
    void HandleEvent(const Engine::SelectInitialHeroEvent& event);
    void HandleEvent(const Engine::SellHeroesEvent& event);
    void HandleEvent(const Engine::AddToPartyEvent& event);
    void HandleEvent(const Engine::RemoveFromPartyEvent& event);
    void HandleEvent(const Engine::CreateNewPartyEvent& event);
    void HandleEvent(const Engine::FollowPlayerEvent& event);
private:
    // A member coroutine that uses the handler after its pauses, so this object must live until it
    // ends.
    Routine GoOnWithFirstHero(Engine::HeroId hero);
    void RefreshInbox();
    std::vector<Engine::HeroId> PartyOf(Engine::PartyType type) const;
    // The result tells whether the slot was one of the player's own, which decides if the tutorial
    // may go on.
    bool RefreshParty(int32_t slot);
    // The badges live only as long as the call, so they must be used at once and not stored.
    void RefreshFriends(bool feed, std::initializer_list<const char*> badges = {});
    ClientHandler& hub;
};

}

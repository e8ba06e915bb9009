#include "client/reactions/player_reactions.h"

#include "client/missing.h"

namespace Qor::Client {

using namespace Engine;

void PlayerReactions::HandleEvent(const AcceptFriendEvent& event) { Missing(); }
void PlayerReactions::HandleEvent(const PlayerEnergyChangedEvent& event) { Missing(); }
void PlayerReactions::HandleEvent(const HeroCollectionUpdatedEvent& event) { Missing(); }
void PlayerReactions::HandleEvent(const VouchersUpdatedEvent& event) { Missing(); }
void PlayerReactions::HandleEvent(const GlobalInboxUpdatedEvent& event) { Missing(); }
void PlayerReactions::HandleEvent(const PlayerInfoReceivedEvent& event) { Missing(); }
void PlayerReactions::HandleEvent(const FriendListUpdatedEvent& event) { Missing(); }
void PlayerReactions::HandleEvent(const FriendInviteSentEvent& event) { Missing(); }
void PlayerReactions::HandleEvent(const FriendRemovedEvent& event) { Missing(); }
void PlayerReactions::HandleEvent(const FriendInviteDeniedEvent& event) { Missing(); }
void PlayerReactions::HandleEvent(const FriendInviteDeclineCanceledEvent& event) { Missing(); }
void PlayerReactions::HandleEvent(const UnfollowPlayerEvent& event) { Missing(); }
void PlayerReactions::HandleEvent(const ExternalAuthenticationConfirmedEvent& event) { Missing(); }
void PlayerReactions::HandleEvent(const ExternalContinueExistingGameDismissedEvent& event) { Missing(); }
void PlayerReactions::HandleEvent(const ChangeNameEvent& event) { Missing(); }
void PlayerReactions::HandleEvent(const CheckPlayerNameEvent& event) { Missing(); }
void PlayerReactions::HandleEvent(const SelectInitialHeroEvent& event) { Missing(); }
void PlayerReactions::HandleEvent(const SellHeroesEvent& event) { Missing(); }
void PlayerReactions::HandleEvent(const AddToPartyEvent& event) { Missing(); }
void PlayerReactions::HandleEvent(const RemoveFromPartyEvent& event) { Missing(); }
void PlayerReactions::HandleEvent(const CreateNewPartyEvent& event) { Missing(); }
void PlayerReactions::HandleEvent(const FollowPlayerEvent& event) { Missing(); }

}

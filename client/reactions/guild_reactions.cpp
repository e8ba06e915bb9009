#include "client/reactions/guild_reactions.h"

#include "client/missing.h"

namespace Qor::Client {

using namespace Engine;

void GuildReactions::HandleEvent(const GuildStateReceivedEvent& event) { Missing(); }
void GuildReactions::HandleEvent(const GuildInfoReceivedEvent& event) { Missing(); }
void GuildReactions::HandleEvent(const GuildPresenceEvent& event) { Missing(); }
void GuildReactions::HandleEvent(const SuggestGuildsEvent& event) { Missing(); }
void GuildReactions::HandleEvent(const GuildFeedInitEvent& event) { Missing(); }
void GuildReactions::HandleEvent(const GuildFeedUpdatedEvent& event) { Missing(); }
void GuildReactions::HandleEvent(const GuildFuseRequestsInitializedEvent& event) { Missing(); }
void GuildReactions::HandleEvent(const GuildFuseRequestUpdatedEvent& event) { Missing(); }
void GuildReactions::HandleEvent(const GuildJoinEvent& event) { Missing(); }
void GuildReactions::HandleEvent(const GuildKickEvent& event) { Missing(); }
void GuildReactions::HandleEvent(const GuildLeaveEvent& event) { Missing(); }
void GuildReactions::HandleEvent(const GuildAnotherLeaveEvent& event) { Missing(); }
void GuildReactions::HandleEvent(const GuildChatEvent& event) { Missing(); }
void GuildReactions::HandleEvent(const GuildFuseRequestEvent& event) { Missing(); }
void GuildReactions::HandleEvent(const GuildFuseDonateEvent& event) { Missing(); }
void GuildReactions::HandleEvent(const GuildLeaderboardUpdatedEvent& event) { Missing(); }
void GuildReactions::HandleEvent(const GuildPvPLeaderboardUpdatedEvent& event) { Missing(); }
void GuildReactions::HandleEvent(const PlayerGuildBossEnergyChangedEvent& event) { Missing(); }
void GuildReactions::HandleEvent(const GuildJoinResponseEvent& event) { Missing(); }
void GuildReactions::HandleEvent(const GuildJoinRequestResponseEvent& event) { Missing(); }
void GuildReactions::HandleEvent(const GuildJoinRequestApproveEvent& event) { Missing(); }
void GuildReactions::HandleEvent(const GuildJoinRequestDenyEvent& event) { Missing(); }
void GuildReactions::HandleEvent(const GuildBossInfoUpdatedEvent& event) { Missing(); }
void GuildReactions::HandleEvent(const GuildBossUnclaimedRewardsUpdatedEvent& event) { Missing(); }

}

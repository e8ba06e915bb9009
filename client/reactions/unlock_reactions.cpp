#include "client/reactions/unlock_reactions.h"

#include "client/missing.h"

namespace Qor::Client {

using namespace Engine;

void UnlockReactions::HandleEvent(const AreaUnlockedEvent& event) { Missing(); }
void UnlockReactions::HandleEvent(const DungeonUnlockedEvent& event) { Missing(); }
void UnlockReactions::HandleEvent(const LiveopsEventsUpdatedEvent& event) { Missing(); }
void UnlockReactions::HandleEvent(const DynamicEventsInitEvent& event) { Missing(); }
void UnlockReactions::HandleEvent(const DynamicEventsUpdateEvent& event) { Missing(); }
void UnlockReactions::HandleEvent(const DailyRewardAvailableEvent& event) { Missing(); }
void UnlockReactions::HandleEvent(const PortalEventLockedEvent& event) { Missing(); }
void UnlockReactions::HandleEvent(const MazeLeaderboardUpdatedEvent& event) { Missing(); }
void UnlockReactions::HandleEvent(const MazeStatsUpdatedEvent& event) { Missing(); }

}

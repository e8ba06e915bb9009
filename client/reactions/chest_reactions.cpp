#include "client/reactions/chest_reactions.h"

#include "client/screens/chests/chest_opening.h"
#include "client/screens/menu/chest_slots.h"
#include "client/screens/meta_client.h"
#include "client/screens/options/video_ad_client.h"
#include "client/shell/client_handler.h"
#include "client/shell/local_notifications.h"
#include "client/visuals/marker_manager.h"
#include "engine/foundation/game_events.h"

namespace Qor::Client {

using namespace Engine;

// --- opened ---------------------------------------------------------------------------------------------------------------------

void ChestReactions::HandleEvent(const OpenChestEvent& event) {
    auto& meta = *hub.MetaClient;
    if (!event.Success || event.ChestId.IsEmpty()) return meta.ChestOpening->Cancel();
    meta.ChestOpening->Show(event.ChestId, event.BackScreen, event.TabIndex);
    Refresh();
}
void ChestReactions::HandleEvent(const OpenFreeChestEvent& event) { HandleEvent(static_cast<const OpenChestEvent&>(event)); }
void ChestReactions::HandleEvent(const OpenTimerChestEvent& event) { HandleEvent(static_cast<const OpenChestEvent&>(event)); }
void ChestReactions::HandleEvent(const OpenStarChestEvent& event) { HandleEvent(static_cast<const OpenChestEvent&>(event)); }
void ChestReactions::HandleEvent(const OpenGrandChestEvent& event) { HandleEvent(static_cast<const OpenChestEvent&>(event)); }
void ChestReactions::HandleEvent(const OpenShopChestEvent& event) { HandleEvent(static_cast<const OpenChestEvent&>(event)); }
void ChestReactions::HandleEvent(const OpenRewardChestEvent& event) { HandleEvent(static_cast<const OpenChestEvent&>(event)); }

// --- unlocked -------------------------------------------------------------------------------------------------------------------

void ChestReactions::Refresh() {
    hub.RefreshPlayerStats();
    hub.MetaClient->ChestSlots->ForceRefreshTimerChests();
    hub.LocalNotifications->UpdateAll();
}
void ChestReactions::HandleEvent(const UnlockChestEvent&) { Refresh(); }
void ChestReactions::HandleEvent(const UnlockTimerChestEvent&) { Refresh(); }
void ChestReactions::HandleEvent(const UnlockFreeChestEvent&) { Refresh(); }

void ChestReactions::HandleEvent(const VideoAdRewardedEvent& event) {
    hub.MetaClient->VideoAdClient->Finish(event);
    Refresh();
}

}

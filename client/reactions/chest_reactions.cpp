/*
 * Turns the outcomes of chest openings, unlocks and reward videos into changes on screen. Openings
 * of the various kinds end in the one handler for OpenChestEvent, which either shows the chest or
 * takes the attempt back; unlocks meet in Remind. The handlers keep no state of their own and work
 * on the clients that hub leads to.
 */
#include "client/reactions/chest_reactions.h"

#include "client/screens/chests/chest_opening.h"
#include "client/screens/menu/chest_slots.h"
#include "client/screens/meta_client.h"
#include "client/screens/options/video_ad_client.h"
#include "client/shell/client_handler.h"
#include "client/shell/local_notifications.h"
#include "client/shell/screen_handler.h"
#include "client/visuals/reward_flights.h"
#include "core/log.h"
#include "engine/messages/game_events.h"
#include "platform/audio/audio.h"

namespace Qor::Client {

using namespace Engine;

// --- opened ---------------------------------------------------------------------------------------------------------------------

void ChestReactions::HandleEvent(const OpenChestEvent& event) {
    auto& meta = *hub.MetaClient;
    meta.HeroesChanged();
    // A success is left wholly to the opening screen. What follows is the way back after a
    // failure: the info screen and the begun opening are closed, then stats, slots and reminders
    // are brought in line with the rules again.
    if (event.Success) return meta.ChestOpening->Show(event);
    hub.ScreenHandler->DisableScreen(ScreenType::ChestInfo);
    meta.ChestOpening->Cancel();
    hub.RefreshPlayerStats();
    meta.ChestSlots->ForceRefreshTimerChests();
    hub.LocalNotifications->UpdateAll();
}
// The cast picks the overload for the base event. Without it the call would find this same
// overload again and never end.
void ChestReactions::HandleEvent(const OpenFreeChestEvent& event) { HandleEvent(static_cast<const OpenChestEvent&>(event)); }
void ChestReactions::HandleEvent(const OpenTimerChestEvent& event) { HandleEvent(static_cast<const OpenChestEvent&>(event)); }
void ChestReactions::HandleEvent(const OpenStarChestEvent& event) { HandleEvent(static_cast<const OpenChestEvent&>(event)); }
void ChestReactions::HandleEvent(const OpenGrandChestEvent& event) { HandleEvent(static_cast<const OpenChestEvent&>(event)); }
void ChestReactions::HandleEvent(const OpenShopChestEvent& event) { HandleEvent(static_cast<const OpenChestEvent&>(event)); }
void ChestReactions::HandleEvent(const OpenRewardChestEvent& event) { HandleEvent(static_cast<const OpenChestEvent&>(event)); }

// --- unlocked -------------------------------------------------------------------------------------------------------------------

void ChestReactions::Remind(std::string_view kind, const UnlockChestEvent& event) {
    // The kind only goes into the log; the reminders are renewed in the same way for chests of any
    // kind.
    EngineLog.Debug("Unlock {0} {1}", kind, event.ChestId);
    hub.LocalNotifications->UpdateAll();
}
void ChestReactions::HandleEvent(const UnlockChestEvent& event) { Remind("chest", event); }
void ChestReactions::HandleEvent(const UnlockTimerChestEvent& event) { Remind("timer chest", event); }
void ChestReactions::HandleEvent(const UnlockFreeChestEvent& event) { Remind("free chest", event); }

// --- what a video has brought ---------------------------------------------------------------------------------------------------

void ChestReactions::HandleEvent(const VideoAdRewardedEvent& event) {
    constexpr float flight = 1.2f;                                          // seconds until the gems reach their counter
    if (event.GemsRewarded > 0) {
        // The counter gets the flight time, 1.2 seconds, while sound and gems start at once, so
        // the number changes when the gems arrive.
        hub.RefreshPlayerStats(flight);
        hub.World.The<Platform::Audio>().Play("UIReward", {.Variation = "Small"});
        InstantiateGemReward(hub);
    }
    // An empty id means that the video did not speed up a chest, so the slots can stay as they
    // are.
    if (!event.SpeedUpChestId.IsEmpty()) hub.MetaClient->ChestSlots->ForceRefreshTimerChests();
    hub.RefreshTimers();
    hub.MetaClient->VideoAdClient->Finish(event);                           // also when it was for something else: nobody waits any longer
}

}

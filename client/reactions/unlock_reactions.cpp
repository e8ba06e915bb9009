/*
 * Keeps markers, selections and open windows in step with what becomes available or changes for
 * the player. Handlers for dynamic events and the maze call a screen's controller only while its
 * window is open, whereas markers are refreshed regardless. The daily rewards window isn't opened
 * by its event but through OpenDailyRewards, which puts a routine in the menu queue.
 */
#include "client/reactions/unlock_reactions.h"

#include "client/screens/chests/daily_rewards.h"
#include "client/screens/events/dynamic_event_client.h"
#include "client/screens/events/event_client.h"
#include "client/screens/map/dungeon_client.h"
#include "client/screens/map/maze_client.h"
#include "client/screens/menu/liveops.h"
#include "client/screens/menu/menu_queue.h"
#include "client/screens/meta_client.h"
#include "client/shell/client_handler.h"
#include "client/shell/main_menu_page.h"
#include "client/shell/screen_handler.h"
#include "client/visuals/marker_manager.h"
#include "engine/messages/game_events.h"

namespace Qor::Client {

using namespace Engine;

void UnlockReactions::HandleEvent(const AreaUnlockedEvent& event) {
    // Drops the earlier selection, so the map isn't held to the area chosen before the unlock.
    hub.MetaClient->DungeonClient->SelectedAreaId = {};
    hub.MetaClient->SaveLocalString("area_pending_unlock", event.AreaId.StringValue());             // the map plays it when it is next seen
}
void UnlockReactions::HandleEvent(const DungeonUnlockedEvent&) { hub.MetaClient->DungeonClient->ResetSelectedDungeon(); }
void UnlockReactions::HandleEvent(const PortalEventLockedEvent&) {
    hub.MarkerManager->RefreshAllMarkers();
    hub.MetaClient->EventClient->RefreshEventList();
}
void UnlockReactions::HandleEvent(const DailyRewardAvailableEvent&) { hub.MarkerManager->RefreshAllMarkers("DailyRewards"); }
void UnlockReactions::OpenDailyRewards() {
    hub.MetaClient->MenuQueue->Add(MainMenuPage::Main, "DailyRewards", ShowDailyRewards());
}
Routine UnlockReactions::ShowDailyRewards() {
    hub.MetaClient->DailyRewards->OpenDailyRewards(true, true);
    // There is nothing to wait for; this statement is what makes the function a coroutine, which
    // the menu queue takes.
    co_return;
}
void UnlockReactions::HandleEvent(const LiveopsEventsUpdatedEvent&) {
    hub.MetaClient->Liveops->Restart();
    hub.RefreshTimers(true);                                               // the news move the buttons below: not under a finger
}
void UnlockReactions::HandleEvent(const DynamicEventsInitEvent&) {
    hub.MarkerManager->RefreshAllMarkers("DynamicEvents");
    // A new set of events restarts the whole client of that window, while an update, below,
    // refreshes just its quest panel.
    if (hub.ScreenHandler->IsWindowOpen(ScreenType::DynamicEvents)) hub.MetaClient->DynamicEventClient->Restart();
}
void UnlockReactions::HandleEvent(const DynamicEventsUpdateEvent&) {
    hub.MarkerManager->RefreshAllMarkers("DynamicEvents");
    if (hub.ScreenHandler->IsWindowOpen(ScreenType::DynamicEvents)) hub.MetaClient->DynamicEventClient->RefreshQuestPanel();
}
void UnlockReactions::HandleEvent(const MazeLeaderboardUpdatedEvent&) {
    // The leaderboard and the stats arrive as separate events, so each refreshes only its own tab.
    if (hub.ScreenHandler->IsWindowOpen(ScreenType::Maze)) hub.MetaClient->MazeClient->RefreshLeaderboardTab();
}
void UnlockReactions::HandleEvent(const MazeStatsUpdatedEvent&) {
    if (hub.ScreenHandler->IsWindowOpen(ScreenType::Maze)) hub.MetaClient->MazeClient->RefreshStatsTab();
}

}

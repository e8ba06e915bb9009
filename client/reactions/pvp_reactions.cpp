/*
 * Keeps the arena, the defending party and the season up to date, and covers the way into a
 * battle. Entering puts up the loading overlay and prepares its bar; a failure takes the overlay
 * down again and leads back to the arena page. Changes of the defending party meet in
 * RefreshDefence, while a refusal shows either the cost or nothing. The handlers keep no state
 * between events.
 */
#include "client/reactions/pvp_reactions.h"

#include "client/screens/arena/battle_log.h"
#include "client/screens/arena/fort.h"
#include "client/screens/arena/pvp_opponents.h"
#include "client/screens/arena/pvp_season.h"
#include "client/screens/heroes/hero_collection.h"
#include "client/screens/heroes/reinforcements.h"
#include "client/screens/map/dungeon_client.h"
#include "client/screens/menu/dialogs.h"
#include "client/screens/menu/navigation.h"
#include "client/screens/meta_client.h"
#include "client/shell/client_handler.h"
#include "client/shell/loading_bar.h"
#include "client/shell/local_notifications.h"
#include "client/shell/main_menu_page.h"
#include "client/shell/notification_handler.h"
#include "client/shell/screen_handler.h"
#include "client/visuals/marker_manager.h"
#include "engine/game/game.h"
#include "engine/game/metagame.h"
#include "engine/messages/game_events.h"
#include "engine/rules/heroes/party_engine.h"

namespace Qor::Client {

using namespace Engine;

void PvPReactions::HandleEvent(const PlayerPvPEnergyChangedEvent& event) {
    hub.RefreshPlayerStats();
    // The stats are refreshed on every change, the local notifications only if energy was given. A
    // change with EnergyGiven 0 therefore ends with the line above.
    if (event.EnergyGiven != 0) hub.LocalNotifications->UpdateAll();
}

void PvPReactions::HandleEvent(const PvPSeasonInfoUpdatedEvent&) {
    // No name is given, so all markers are refreshed, not just those of the arena.
    hub.MarkerManager->RefreshAllMarkers();
    hub.MetaClient->BattleLog->RefreshActiveBattleLogTab();                 // results wait until its window is closed
    hub.MetaClient->PvPOpponents->FollowSeason();
    hub.MetaClient->Reinforcements->RefreshReinforcements();                // which tells of the trophies
    hub.MetaClient->PvPSeason->QueueResults();
}

void PvPReactions::HandleEvent(const PvPRefreshOpponentsEvent&) {
    hub.MetaClient->PvPOpponents->RefreshOpponentsMenu();
    // This event refreshes the stats as well, while the update below concerns only the list of
    // opponents.
    hub.RefreshPlayerStats();
}
void PvPReactions::HandleEvent(const PvPOpponentsUpdatedEvent&) { hub.MetaClient->PvPOpponents->RefreshOpponentsMenu(); }

void PvPReactions::HandleEvent(const PvPEnteringBattleEvent&) {
    hub.ScreenHandler->EnableOverlay(OverlayTypes::Loading);
    // The maximum is set before the first message, so that the bar already has its scale when
    // messages arrive.
    hub.LoadingBar->SetMaximum(6);                                          // the room's messages follow
    hub.LoadingBar->Message(hub.Game.Metagame().GetLocalization("loading.validatingbattle"));
    hub.RefreshPlayerStats();
}
void PvPReactions::HandleEvent(const PvPFailedToEnterBattleEvent&) {
    // Undoes the overlay that PvPEnteringBattleEvent has put up; without this it would stay over
    // the arena page.
    hub.ScreenHandler->DisableOverlay(OverlayTypes::Loading);
    hub.NotificationHandler->Send(NotificationDataId("PvP.BattleEnterFailed.Timeout"));
    // Goes there directly, not through NavigationReactions, so no party is asked to confirm.
    hub.MetaClient->Navigation->OpenTab(MainMenuPage::Arena);
    hub.ScreenHandler->GoToScreen(ScreenType::MainMenuNavigation);
}

void PvPReactions::HandleEvent(const AddToPvPPartyEvent& event) {
    // RefreshDefence returns nothing, so this return merely ends the handler; everything below
    // deals with refusals.
    if (event.Success) return RefreshDefence(event.Index);
    if (event.ReasonId != "ExceedPartyCost") return;
    // Mirrors the player's own party: a cost that is too high is shown in the fort and explained
    // in a dialog, other reasons are passed over.
    hub.MetaClient->Fort->ShowPartyCost(true);
    hub.MetaClient->Dialogs->TellPartyCost(event.HeroId);
}
void PvPReactions::HandleEvent(const RemoveFromPvPPartyEvent& event) {
    if (event.Success) RefreshDefence(event.Index);
}
void PvPReactions::RefreshDefence(int32_t slot) {
    hub.MetaClient->Fort->RefreshParty();
    // The slot at the maximum index leaves the cost display as it is. With a maximum of 4, a
    // change in slot 2 calls ShowPartyCost and one in slot 4 does not.
    if (slot != hub.Game.Metagame().PartyEngine->MaxPartyHeroCount()) hub.MetaClient->Fort->ShowPartyCost(false);
}

}

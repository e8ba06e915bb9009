/*
 * Turns requests to go somewhere into changes of tab, screen and window. Every GoTo handler passes
 * through MayLeave, directly or by way of GoToPage or GoToMap, and stops where it is when the
 * party being edited is refused. Those two helpers report the refusal as false, so a handler with
 * a further step, such as a shop tab or the maze, takes it only after arriving. Tutorial slides go
 * another way: they wait in a routine until the client runs.
 */
#include "client/reactions/navigation_reactions.h"

#include "client/screens/guild/guild_boss_menu.h"
#include "client/screens/heroes/party_editor.h"
#include "client/screens/heroes/reinforcements.h"
#include "client/screens/map/dungeon_client.h"
#include "client/screens/map/maze_client.h"
#include "client/screens/menu/navigation.h"
#include "client/screens/meta_client.h"
#include "client/screens/options/tutorial_client.h"
#include "client/screens/shop/shop_client.h"
#include "client/shell/client_handler.h"
#include "client/shell/main_menu_page.h"
#include "client/shell/screen_handler.h"
#include "engine/game/game.h"
#include "engine/messages/game_events.h"
#include "engine/player/player.h"

namespace Qor::Client {

using namespace Engine;

static Routine OpenSlideWhenRunning(ClientHandler& hub, TutorialSlideDataId slide) {
    while (!hub.IsRunning) co_yield Nothing;                                // the login itself may bring it
    // The tutorial client is looked up only after the wait, not when the event arrives.
    hub.MetaClient->TutorialClient->OpenWhenFree(slide);
}
void NavigationReactions::HandleEvent(const TutorialEvent& event) { hub.Start("OpenSlide", OpenSlideWhenRunning(hub, event.TutorialId)); }

// A party that is being edited must be confirmed before the player leaves it.
bool NavigationReactions::MayLeave() {
    auto& meta = *hub.MetaClient;
    // The party is asked first: after a refusal the player stays, and so the reinforcements must
    // not be left.
    if (!meta.PartyEditor->ConfirmParty()) return false;
    meta.Reinforcements->Leave();
    return true;
}

bool NavigationReactions::GoToPage(int32_t page) {
    if (!MayLeave()) return false;
    // The tab is chosen and the windows are closed before the change of screen is asked for.
    hub.MetaClient->Navigation->OpenTab(page);
    hub.ScreenHandler->DisableWindows();
    hub.ScreenHandler->GoToScreen(ScreenType::MainMenuNavigation);
    return true;
}

bool NavigationReactions::GoToMap(bool openNextDungeon) {
    if (!MayLeave()) return false;
    // The dungeon is selected before the map opens, and only after the party has let the player
    // go, so a refusal leaves the selection alone.
    if (openNextDungeon) hub.MetaClient->DungeonClient->SelectNextDungeon();
    hub.MetaClient->DungeonClient->OpenMap();
    return true;
}

void NavigationReactions::HandleEvent(const GoToMainMenuEvent& event) { GoToPage(event.TabIndex); }
void NavigationReactions::HandleEvent(const GoToArenaEvent&) { GoToPage(MainMenuPage::Arena); }
void NavigationReactions::HandleEvent(const GoToGuildEvent&) { GoToPage(MainMenuPage::Guild); }
void NavigationReactions::HandleEvent(const GoToMapEvent& event) { GoToMap(event.OpenNextDungeon); }

void NavigationReactions::HandleEvent(const GoToShopEvent& event) {
    // After a refusal the shop's tab stays as it was.
    if (GoToPage(MainMenuPage::Shop)) hub.MetaClient->ShopClient->OpenTab(event.ShopTab, event.TargetGroup);
}

void NavigationReactions::HandleEvent(const GoToGuildBossEvent&) {
    if (!MayLeave()) return;
    hub.ScreenHandler->DisableWindows();
    hub.MetaClient->GuildBossMenu->OpenGuildBossMenu();
}

void NavigationReactions::HandleEvent(const GoToMazeEvent&) {
    // GoToMap has already asked MayLeave, so it is not asked again. False keeps the dungeon that
    // is selected now.
    if (GoToMap(false)) hub.MetaClient->MazeClient->OpenMazeScreen();
}

void NavigationReactions::HandleEvent(const GoToPortalEvent&) {
    if (!MayLeave()) return;
    hub.ScreenHandler->DisableWindows();
    hub.ScreenHandler->GoToScreen(ScreenType::Events);
    hub.MetaClient->SetActivityUI("events_hub");
}

void NavigationReactions::HandleEvent(const GoToChestEvent&) {
    // One filled chest is enough: with two empty slots and one filled the player goes to the main
    // page. If all are empty, or there are none, any_of is false and the map opens at the next
    // dungeon.
    bool hasChest = std::ranges::any_of(hub.Game.Player().TimerChests(), [](auto& chest) { return !chest.IsEmpty(); });
    if (hasChest) GoToPage(MainMenuPage::Main);
    else GoToMap(true);
}

}

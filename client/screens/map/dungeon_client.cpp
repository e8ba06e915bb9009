/*
 * Keeps what is selected on the map and leads into and out of it. Other screens write the
 * selection and then call OpenMap. The back button runs the action given to SetBackAction, or
 * MapBackButton when there is none, and leaving the map drops that action. The class also finds a
 * dungeon by the hash of its id and holds back a change of screen while the map's tutorial plays.
 */
#include "client/screens/map/dungeon_client.h"

#include "client/screens/map/world_map.h"
#include "client/screens/menu/player_bar.h"
#include "client/screens/meta_client.h"
#include "client/shell/ui_screen.h"
#include "client/ui/tap.h"
#include "engine/config/config.h"
#include "engine/config/dungeon_data.h"
#include "engine/config/globals.h"
#include "engine/game/metagame.h"
#include "engine/player/player.h"
#include "engine/rules/map/dungeon_engine.h"
#include "platform/scene/view.h"
#include "platform/ui/button.h"

namespace Qor::Client {

using namespace Engine;
using namespace Platform;

struct DungeonClient::Parts : ViewOf<DungeonClient::Parts> {
    static inline const Strings Of{"Screens/Map"};
    Link<Button> BackButton{*this, "BackButton"}, MapOverlay{*this, "MapOverlay"}, WorldButton{*this, "WorldButton"},
        CloseButton{*this, "CloseButton/Button"};
};

DungeonClient::DungeonClient(MetaClient& client) : ClientBase(client, ScreenType::Map), parts(Bound<Parts>()) {
    auto backToWorld = [this] {
        ResetSelectedDungeon();
        meta.WorldMap->OpenMapDefaults();
    };
    OnBack(*parts->BackButton, 100, [this] {
        if (auto call = back) call();                                       // a copy: leaving the map forgets it
        else MapBackButton();
    });
    OnBack(*parts->CloseButton, 200, [this] { screens.GoToScreen(ScreenType::MainMenuNavigation); });
    OnBack(*parts->MapOverlay, 250, backToWorld);
    OnTap(*parts->WorldButton, backToWorld);
    screen->Enabled.Add(*this, [this] {
        // Tickets show for players who can simulate or own at least one, and only if a run costs
        // some: at a cost of 0 they stay hidden.
        bool canSimulate = player.SimulationUnlocked() || player.LootTickets() >= 1;
        meta.PlayerBar->LootTicketsSetActive(canSimulate && conf.globals->DungeonLootTicketCost >= 1);
    });
    screen->Disabled.Add(*this, [this] {
        back = {};
        meta.PlayerBar->LootTicketsSetActive(false);
    });
}
DungeonClient::~DungeonClient() = default;

void DungeonClient::SetBackAction(Action action) { back = std::move(action); }

void DungeonClient::OpenMap() {
    screens.DisableWindows();                                               // a change of the screen closes only the front one
    if (screens.CurrentScreen() == ScreenType::Map) meta.WorldMap->OpenMapDefaults();
    else screens.GoToScreen(ScreenType::Map);
}

void DungeonClient::MapBackButton() {
    screens.GoToScreen(ScreenType::MainMenuNavigation);
    meta.SetActivityUI("hub");
}

void DungeonClient::ShowPanel(bool isOpen) {
    // The back button and the overlay take turns. GoToScreenAfterMapTutorial reads the overlay as
    // the sign of an open panel, so the two have to be switched together.
    parts->BackButton->Owner().SetActive(!isOpen);
    parts->MapOverlay->Owner().SetActive(isOpen);
}

void DungeonClient::ResetSelectedDungeon() {
    SelectedDungeonId = {};
    SelectedAreaId = {};
}

void DungeonClient::SelectNextDungeon() {
    SelectedAreaId = metagame.DungeonEngine->GetCurrentAreaId();
    SelectedDungeonId = metagame.DungeonEngine->GetCurrentDungeonId();
}

void DungeonClient::SelectNextDungeon(const DungeonId& finished) {
    // Emptied first, so that an unknown dungeon or one without a successor leaves nothing
    // selected.
    ResetSelectedDungeon();
    auto* before = metagame.DungeonEngine->TryGetDungeon(finished);
    auto* next = before && before->Data ? metagame.DungeonEngine->TryGetDungeon(before->Data->NextDungeonId) : nullptr;
    if (!next) return;
    SelectedDungeonId = next->Id;
    SelectedAreaId = next->AreaId;
}

void DungeonClient::OpenLastSelected() {
    ResetSelectedDungeon();
    auto& areas = conf.worlds.At(conf.globals->InitialWorldId).AreaIds;
    // The size check also makes sure that areas[1] exists. With areas A and B and B still locked,
    // the first call selects A and remembers it; the next one stops here with nothing selected.
    if (!LastSelectedAreaId.IsEmpty() || areas.size() < 2) return;
    auto* second = metagame.DungeonEngine->GetArea(areas[1]);
    if (second && second->GetAreaState() == DungeonState::Locked) SelectedAreaId = LastSelectedAreaId = areas[0];
}

static int32_t HashOf(std::string_view id) {
    // Unsigned, so that a long id wraps around instead of overflowing. "ab" gives 97, then 97 * 33
    // ^ 98 = 3299.
    uint32_t hash = 0;
    for (unsigned char letter : id) hash = hash * 33 ^ letter;
    return int32_t(hash);
}
DungeonId DungeonClient::GetDungeonIdFromHash(int32_t hash) const {
    // Hashes the ids one by one; if two shared a hash, the first in the config would be returned.
    for (auto& [id, data] : conf.dungeons)
        if (HashOf(id.StringValue()) == hash) return id;
    return {};
}

Routine DungeonClient::GoToScreenAfterMapTutorial(ScreenType target) {
    auto isSeen = [this] { return !parts->MapOverlay->Owner().ActiveSelf() && screens.CurrentWindowScreen() == ScreenType::None; };
    // Noted before the wait, as the flag is off once the tutorial has ended. If none was running,
    // the change of screen happens from wherever the player is.
    bool isTelling = ShowingMapTutorial;
    while (ShowingMapTutorial && isSeen()) co_yield Nothing;                // else it waits itself
    if (isTelling && screens.CurrentScreen() != ScreenType::Map) co_return; // the player has gone on
    screens.GoToScreen(target, {.Force = true});
}

}

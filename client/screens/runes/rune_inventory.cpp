/*
 * Shows the player's runes in a list, one of them in full on a card, and lets several be picked
 * for dismantling. Opening gives the list its callbacks; a touched rune then comes back to
 * TouchRune, which toggles it for dismantling, hands it to the tune callback or opens it on the
 * card. The id in shown ties the card together: its buttons read it when tapped, and FollowRune
 * uses it after a rune has changed to redraw or close the card. An empty id means that no card is
 * open.
 */
#include "client/screens/runes/rune_inventory.h"

#include "client/screens/meta_client.h"
#include "client/screens/runes/rune_details.h"
#include "client/screens/runes/rune_dismantling.h"
#include "client/screens/runes/rune_element.h"
#include "client/screens/runes/rune_filter.h"
#include "client/screens/runes/rune_list.h"
#include "client/screens/runes/rune_upgrade.h"
#include "client/shell/client_handler.h"
#include "client/ui/tap.h"
#include "client/ui/widgets/panel.h"
#include "client/visuals/info_client.h"
#include "client/visuals/marker_manager.h"
#include "engine/config/rune_data.h"
#include "engine/game/metagame.h"
#include "engine/player/player.h"
#include "engine/player/rune.h"
#include "engine/rules/runes/rune_engine.h"

namespace Qor::Client {

using namespace Engine;
using namespace Platform;

struct RuneInventory::Parts : ViewOf<RuneInventory::Parts> {
    static inline const Strings Of{"Screens/Tinkerer"};
    Link<Panel> Inventory{*this, "RunesInventory"}, Card{*this, "RuneCard"};
    Link<Object> Bar{*this, "RunesInventory/RuneDismantling"};
    Link<Button> Background{*this, "RunesInventory/InventoryBG"};
    Link<Text> RuneShards{*this, "RuneShardCount"}, SoulShards{*this, "SoulShardCount"};
    Link<RuneList> List{*this, "RunesInventory/InventoryList"};
    Link<RuneFilter> Filter{*this, "RunesInventory/RuneFilterPanel"};
    Link<Button> OpenFilter{*this, "RunesInventory/RuneFilterButton"};
    std::unique_ptr<RuneDismantling> Dismantling;

    Link<Object> ShardDrop{*this, "DismantleDrops/RuneShards"}, SoulDrop{*this, "DismantleDrops/SoulShards"},
        SymbolDrop{*this, "DismantleDrops/RuneSymbols"};
    Links<Object> EssenceDrops{*this, "DismantleDrops/Essence*"};
    Link<Text> Level{*this, "RuneCard/Level"};
    Link<Button> CardBackground{*this, "RuneCard/RunePanelBackground"}, CardClose{*this, "RuneCard/CloseButton"},
        Upgrade{*this, "RuneCard/UpgradeButton"}, Dismantle{*this, "RuneCard/DisenchantButton"};
    RuneCard Rune;
};

RuneInventory::RuneInventory(MetaClient& client, std::function<void(const RuneId&)> tune)
    : ClientBase(client, ScreenType::Tinkerer), parts(Bound<Parts>()), tune(std::move(tune)) {
    parts->Rune.Bind(parts->Card->Owner());
    RuneDismantling::Manner manner{.BackPriority = 115, .EndsWithRequest = true};
    parts->Dismantling = std::make_unique<RuneDismantling>(meta, *parts->Bar, std::move(manner));
    // Rows ask Has for their highlight only when they are filled, so a changed selection needs a
    // refresh to be seen.
    parts->Dismantling->Changed.Add(*this, [this] { parts->List->Refresh(); });
    OnBack(*parts->Background, 110, [this] { Close(); });
    parts->Filter->OpenWith(*parts->OpenFilter, 120);
    OnBack(*parts->CardClose, 120, [this] { CloseCard(); });
    OnTap(*parts->CardBackground, [this] { CloseCard(); });
    OnTap(*parts->Upgrade, [this] { meta.RuneUpgrade->OpenRuneUpgradeScreen(shown); });
    // The card stays open here; FollowRune closes it when it finds that the player no longer has
    // the rune.
    OnTap(*parts->Dismantle, [this] { metagame.RuneEngine->TryDismantleRunes({shown}, {}); });
    meta.RuneChanged.Add(*this, [this](const RuneId&) { FollowRune(); });
    hub.MarkerManager->Add("Runes", [this] { return int32_t(std::ranges::count_if(player.Runes(), [](auto& rune) { return rune->IsNew; })); });
}
RuneInventory::~RuneInventory() = default;

void RuneInventory::Open() {
    parts->Inventory->Show();
    parts->List->Init([this](RuneElement& rune) { TouchRune(rune); }, [this](const RuneId& id) { return parts->Dismantling->Has(id); });
    parts->List->SetRuneSetStat(RuneSetStat::All);
    RefreshPlayer();
}

void RuneInventory::Close() {
    parts->Dismantling->End();
    // Close may run while the panel is hidden; the marks of new runes must then survive, since the
    // player hasn't seen them here. Otherwise all owned runes lose them, even those the filter
    // left out.
    if (parts->Inventory->IsShown())
        for (auto& rune : player.Runes()) rune->IsNew = false;
    parts->Inventory->Hide();
    hub.MarkerManager->RefreshAllMarkers("Runes");
}

void RuneInventory::RefreshPlayer() {
    ShowOwnedShards(player, *parts->RuneShards, *parts->SoulShards);
}

void RuneInventory::FollowRune() {
    parts->List->Refresh();
    if (shown.IsEmpty()) return;
    // RefreshCard uses the rune without a null check, so it is looked up here first.
    if (player.GetCollectedRune(shown)) RefreshCard();
    else CloseCard();
}

void RuneInventory::TouchRune(RuneElement& element) {
    auto rune = player.GetCollectedRune(element.Id);
    if (!rune) return;
    // Dismantling goes first, so a touch during it never opens or tunes a rune. Both early returns
    // leave IsNew set; here it falls only when the card is opened.
    if (parts->Dismantling->IsOn()) return parts->Dismantling->Toggle(rune->Id());
    if (player.GetRuneCraftingState(rune->Id())) return tune(rune->Id());
    OpenCard(rune->Id());
    rune->IsNew = false;
    parts->List->Refresh();
}

// --- one rune in full ---

void RuneInventory::OpenCard(const RuneId& rune) {
    shown = rune;
    RefreshCard();
    parts->Card->Show();
}

void RuneInventory::CloseCard() {
    shown = {};
    parts->Card->Hide();
}

void RuneInventory::RefreshCard() {
    auto rune = player.GetCollectedRune(shown);
    parts->Rune.Show(meta, *rune);
    parts->Level->SetText(rune->Level);
    ShowDrops(*rune);
}

// What taking it apart may leave.
void RuneInventory::ShowDrops(const Rune& rune) {
    auto& rarity = rune.RuneRarityGlobals();
    auto& quality = rune.RuneQualityGlobals();
    // DisenchantShardType holds one type, so at most one of the two places is shown, and neither
    // if the minimum gain is 0.
    for (auto [type, place] : {std::pair(RuneShardType::Rune, &*parts->ShardDrop), {RuneShardType::Soul, &*parts->SoulDrop}}) {
        place->SetActive(rarity.DisenchantShardType == type && rarity.MinDisenchantShardGain > 0);
        ShowRuneShard(*place, type);
    }
    parts->SymbolDrop->SetActive(!quality.SymbolDrops.empty() && quality.SymbolDrops.front() > 0);
    ShowRuneSymbol(*parts->SymbolDrop, metagame, rune.RuneSetStat);
    auto& essences = rune.RuneSet().DismantleEssences;
    // The index joins three lists that may differ in length: places, the set's essences and the
    // quality's chances. With three places, two essences and chances of 50, 0 and 10, only the
    // first place shows: the second has no chance, the third no essence.
    for (size_t i = 0; i < parts->EssenceDrops.size(); i++) {
        bool mayDrop = i < essences.size() && i < quality.EssenceChances.size() && quality.EssenceChances[i] > 0;
        parts->EssenceDrops[i].SetActive(mayDrop);
        if (mayDrop) ShowRuneEssence(parts->EssenceDrops[i], metagame, essences[i]);
    }
}

}

/*
 * Runs the crafting of runes: the player picks a grade and a rune set, sees chances, costs and a
 * preview, and crafts. What is shown follows from craftType and chosenSet, which Choose stores
 * together before Refresh redraws everything. The rune engine supplies costs and the lowest
 * rarity, and decides what can be crafted. Craft passes the pair to the engine, and a successful
 * answer hands the new rune's id to onCrafted. OpenTab fills the list of sets and then refreshes.
 */
#include "client/screens/runes/rune_crafting.h"

#include "client/screens/meta_client.h"
#include "client/screens/runes/rune_details.h"
#include "client/screens/runes/rune_pictures.h"
#include "client/shell/action_blocker.h"
#include "client/shell/client_handler.h"
#include "client/shell/scene_tools.h"
#include "client/ui/lists/rows.h"
#include "client/ui/tap.h"
#include "client/visuals/colors.h"
#include "client/visuals/info_client.h"
#include "client/visuals/marker_manager.h"
#include "client/visuals/texts.h"
#include "engine/config/config.h"
#include "engine/config/globals.h"
#include "engine/config/rune_data.h"
#include "engine/foundation/str.h"
#include "engine/game/metagame.h"
#include "engine/player/player.h"
#include "engine/player/rune.h"
#include "engine/rules/runes/rune_engine.h"

namespace Qor::Client {

using namespace Engine;
using namespace Platform;

struct RuneCrafting::SetRow : ViewOf<RuneCrafting::SetRow> {
    static inline const Strings Of{"Items/Runes/RuneCraftCategoryPrefab"};
    Link<Button> Choose{*this, ""};
    Link<Image> Icon{*this, "IconImage"};
    Link<Text> Name{*this, "SetName"};
    Link<Object> Highlighted{*this, "Highlighted"};
    Link<Marker> CanCraft{*this, ""};
};

struct RuneCrafting::Parts : ViewOf<RuneCrafting::Parts> {
    static inline const Strings Of{"Screens/Tinkerer"};
    Link<Text> Title{*this, "RunesTab/Title"}, Description{*this, "RunesTab/Description"}, SetName{*this, "SelectedRuneSet/Name"},
        Cost{*this, "RunesTab/Cost"};
    Link<InfoButton> Chances{*this, "RunesTab/Info"}, Set{*this, "SelectedRuneSet"};
    Link<Image> SetIcon{*this, "SelectedRuneSet/Icon"};
    Link<Object> Preview{*this, "RunesTab/Preview"};
    Link<Button> Low{*this, "LowCraftButton"}, Mid{*this, "MidCraftButton"}, High{*this, "HighCraftButton"},
        Craft{*this, "CraftRuneButton"};
    Links<Object> Resources{*this, "Resources/Resource*"};
    Link<UScrollList> SetList{*this, "RunesTab/RuneSetList"};
    // Keyed by set, so that Refresh can move the highlight without building the rows again.
    Rows<RuneSetStat, SetRow> Sets;
};

RuneCrafting::RuneCrafting(MetaClient& client, std::function<void(const RuneId&)> onCrafted)
    : ClientBase(client, ScreenType::Tinkerer), parts(Bound<Parts>()), onCrafted(std::move(onCrafted)) {
    OnTap(*parts->Low, [this] { Choose(RuneCraftType::Low, chosenSet); });
    OnTap(*parts->Mid, [this] { Choose(RuneCraftType::Mid, chosenSet); });
    OnTap(*parts->High, [this] { Choose(RuneCraftType::High, chosenSet); });
    OnTap(*parts->Craft, [this] { Craft(); });
    // Counts pairs of grade and set, so a set that can be made in all three grades adds 3. Two
    // sets at Low, one at Mid and none at High also give 3. While the Tinkerer is locked the count
    // is 0.
    hub.MarkerManager->Add("Tinkerer", [this] {
        return player.TinkererUnlocked()
                   ? CountCraftable(RuneCraftType::Low) + CountCraftable(RuneCraftType::Mid) + CountCraftable(RuneCraftType::High)
                   : 0;
    });
}
RuneCrafting::~RuneCrafting() = default;

int32_t RuneCrafting::CountCraftable(RuneCraftType type) const {
    return int32_t(std::ranges::count_if(conf.globals->AvailableRuneSets,
                                         [&](RuneSetStat set) { return metagame.RuneEngine->CanCraftRune(type, set); }));
}

void RuneCrafting::OpenTab() {
    // Must come first, since Refresh walks the rows to highlight the chosen one.
    FillSets();
    Refresh();
}

// Callers that change one of the two pass the other as it stands, so a new grade keeps the set and
// a new set keeps the grade.
void RuneCrafting::Choose(RuneCraftType type, RuneSetStat set) {
    craftType = type;
    chosenSet = set;
    world.The<Input>().Renew(parts->Craft->Owner());
    Refresh();
}

void RuneCrafting::FillSets() {
    // The rows are built once and kept. On later openings nothing happens here, and Refresh alone
    // brings highlights and markers up to date.
    if (parts->Sets.begin() != parts->Sets.end()) return;
    parts->Sets.Fill(*parts->SetList, conf.globals->AvailableRuneSets, [this](RuneSetStat set, SetRow& row) {
        auto& data = conf.runeSets.At(set);
        row.Icon->Sprite = Format("RuneIcon{0}", set);
        row.Icon->Color = ToColor(data.ColorValues);
        row.Name->SetText(data.Name());
        row.Highlighted->SetActive(set == chosenSet);
        // Counts one or none. The set is copied, but craftType is read through this when the count
        // is asked for, so the marker follows the grade chosen at that moment.
        row.CanCraft->SetCount([this, set] { return metagame.RuneEngine->CanCraftRune(craftType, set); });
        OnTap(*row.Choose, [this, set] { Choose(craftType, set); });
    });
}

// --- what it shows ---

void RuneCrafting::Refresh() {
    ShowChances();
    ShowSet();
    ShowPreview();
    for (auto& [set, row] : parts->Sets) row.Highlighted->SetActive(set == chosenSet);
    for (auto [type, button] :
         {std::pair(RuneCraftType::Low, &*parts->Low), {RuneCraftType::Mid, &*parts->Mid}, {RuneCraftType::High, &*parts->High}})
        button->Owner().Search("Highlighted")->SetActive(type == craftType);
    // Needed after a change of grade, because the markers of the set rows depend on craftType.
    hub.MarkerManager->RefreshAllMarkers();
}

std::string RuneCrafting::Colored(RuneRarity rarity) const {
    // The placeholders stand in reverse order: the colour is the second argument but comes first
    // in the text.
    return Format("<color={1}>{0}</color>", Localized(Format("rarity.{0}", rarity)), ConvertToHexString(GetRuneRarityColor(rarity)));
}

void RuneCrafting::ShowChances() {
    parts->Title->SetText(Localized(Format("rune.crafttitle.{0}", craftType)));
    parts->Description->SetText(
        Format(Localized("rune.craft.description"), Colored(metagame.RuneEngine->RuneMinimumCraftRarity(craftType))));
    std::string lines;
    auto& chances = RuneCraftChances(conf, craftType);
    // Entry i belongs to the rarity with value i + 1, and entries of zero are left out. Chances of
    // 0, 70 and 30 give two lines, 70% for rarity 2 and 30% for rarity 3. The line break goes
    // before each line but the first.
    for (size_t i = 0; i < chances.size(); i++)
        if (chances[i] > 0) lines += Format("{0}{1}: {2}%", lines.empty() ? "" : "\n", Colored(RuneRarity(i + 1)), chances[i]);
    parts->Chances->SetInfoId(Format("Rune.CraftChances.{0}", craftType));
    parts->Chances->DescriptionVariables = {lines};
}

void RuneCrafting::ShowSet() {
    // Null as long as no set with a config entry is chosen. Then the icon and the craft button are
    // hidden, and name and info show a tip instead.
    auto* set = conf.runeSets.Find(chosenSet);
    parts->SetIcon->Owner().SetActive(set);
    parts->Craft->Owner().SetActive(set);
    parts->Set->SetInfoId(set ? Format("Rune.RuneSet.{0}", chosenSet) : "SelectRuneSetTip");
    parts->SetName->SetText(set ? Format(Localized("tinkerer.runes.selectedset"), set->Name()) : Localized("tinkerer.runes.selectsettip"));
    // Runs before the early return, so that without a set the resource places are switched off
    // too.
    ShowResources();
    if (!set) return;
    parts->SetIcon->Sprite = Format("RuneIcon{0}", chosenSet);
    parts->SetIcon->Color = ToColor(set->ColorValues);
    int32_t gold = metagame.RuneEngine->RuneCraftingGoldCost(craftType);
    parts->Cost->SetText(PriceText(gold, player.Gold()));
}

void RuneCrafting::ShowResources() {
    // The next unused place. Each cost takes one in turn, so they close up without gaps: a Rune
    // shard cost, none for Soul, a symbol and two essences fill places 0 to 3. The screen needs at
    // least as many places as one craft has kinds of cost.
    size_t next = 0;
    auto add = [&](int32_t held, int32_t cost) -> Object& {
        auto& place = parts->Resources[next++];
        place.SetActive(true);
        auto& amount = place.Search("Amount")->GetOrAdd<Text>();
        amount.SetText(Format("{0}/{1}", Str::FormatAbbreviateNumber(held, metagame), cost));
        // Compares the real numbers, as the abbreviated text may hide a small shortfall.
        amount.Color = AmountColor(held >= cost);
        return place;
    };
    // Without a valid set nothing is added, next stays 0, and the loop at the end hides every
    // place.
    if (conf.runeSets.Contains(chosenSet)) {
        auto& rules = *metagame.RuneEngine;
        for (auto shard : {RuneShardType::Rune, RuneShardType::Soul})
            if (int32_t cost = rules.RuneCraftingShardCost(craftType, shard); cost > 0)
                ShowRuneShard(add(player.GetRuneShardCount(shard), cost), shard);
        if (int32_t cost = rules.RuneCraftingSymbolCost(craftType); cost > 0)
            ShowRuneSymbol(add(player.RuneSymbolCount(chosenSet), cost), metagame, chosenSet);
        for (auto& [essence, cost] : rules.RuneCraftingEssences(craftType, chosenSet))
            ShowRuneEssence(add(player.RuneEssenceCount(essence), cost), metagame, essence);
    }
    // Switches off the places that an earlier choice may have filled and this one doesn't need.
    for (; next < parts->Resources.size(); next++) parts->Resources[next].SetActive(false);
}

// The least that it may become.
void RuneCrafting::ShowPreview() {
    // Refresh comes here on every choice, so without this the pictures would pile up.
    DespawnChildren(*parts->Preview);
    // Also runs while no set is chosen, so InstantiateRune has to accept Unknown as a set.
    auto& picture =
        meta.RunePictures->InstantiateRune(metagame.RuneEngine->RuneMinimumCraftRarity(craftType), RuneQuality::Normal, chosenSet);
    // The parent is set first, because the scaling that follows goes by it.
    picture.SetParent(*parts->Preview);
    ScaleToParent(picture);
}

// --- making one ---

void RuneCrafting::Craft() {
    if (chosenSet == RuneSetStat::Unknown) return;
    // The stats are refreshed on failure too, while onCrafted hears of success alone and is called
    // before them. The callback holds this, so the object must still exist when the answer comes.
    auto answered = hub.ActionBlocker->Until([this](bool success, const RuneId& rune) {
        if (success) onCrafted(rune);
        hub.RefreshPlayerStats();
    });
    metagame.RuneEngine->TryCraftRune(craftType, chosenSet, std::move(answered));          // or the rules say why not
}

}

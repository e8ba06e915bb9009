/*
 * Runs the altar screen, where the player picks a recipe for a hero and gives up others to make
 * it. A tab sets element, which rebuilds the list and shows its first recipe; Show stores that in
 * current, and the costs, the progress and the sacrifice panel follow from it. The chosen heroes
 * live in the panel, not here, so the bars and Craft read them from there. IsValidSacrifice is the
 * common filter behind the panel, the counts and the markers. Craft asks first, then hands the
 * choice to the engine together with a callback that starts the result.
 */
#include "client/screens/heroes/superior_heroes.h"

#include "client/screens/heroes/fusion_client.h"
#include "client/screens/heroes/hero_data_list.h"
#include "client/screens/heroes/hero_info.h"
#include "client/screens/heroes/hero_material.h"
#include "client/screens/heroes/sacrifice_panel.h"
#include "client/screens/meta_client.h"
#include "client/shell/action_blocker.h"
#include "client/shell/client_handler.h"
#include "client/shell/scene_tools.h"
#include "client/shell/ui_screen.h"
#include "client/ui/tap.h"
#include "client/ui/widgets/progress_bar.h"
#include "client/ui/widgets/tabs.h"
#include "client/visuals/colors.h"
#include "client/visuals/hero_handler.h"
#include "client/visuals/hero_layout_callbacks.h"
#include "client/visuals/hero_stars.h"
#include "client/visuals/icons.h"
#include "client/visuals/info_client.h"
#include "client/visuals/marker_manager.h"
#include "engine/config/config.h"
#include "engine/config/hero_data.h"
#include "engine/foundation/str.h"
#include "engine/foundation/unit_flags.h"
#include "engine/game/metagame.h"
#include "engine/player/hero.h"
#include "engine/player/player.h"
#include "engine/rules/guild/guild_fuse_engine.h"
#include "engine/rules/heroes/craft_engine.h"
#include "engine/rules/heroes/hero_engine.h"
#include "engine/rules/heroes/party_engine.h"
#include "platform/scene/view.h"

#include <set>

namespace Qor::Client {

using namespace Engine;
using namespace Platform;

struct SuperiorHeroes::Parts : ViewOf<SuperiorHeroes::Parts> {
    static inline const Strings Of{"Screens/SuperiorHeroes"};
    Link<Button> ScreenBackground{*this, "ScreenBackground"}, HeroInfo{*this, "HeroInfo"}, CraftButton{*this, "CraftButton"};
    Link<TabManager> ElementTabs{*this, "ElementTabs"};
    Link<HeroDataList> List{*this, "SuperiorHeroList"};
    Link<Object> Recipe{*this, "Recipe"}, Offering{*this, "Offering"}, NoRecipe{*this, "NoRecipe"}, HeroView{*this, "HeroView"},
        HeroStars{*this, "HeroStars"}, MaterialSlots{*this, "MaterialSlots"}, SacrificePanel{*this, "SacrificePanel"},
        Costs{*this, "EvolveCurrencyCosts"}, Cost{*this, "EvolveCurrencyCost"}, PremiumCost{*this, "PremiumEvolveCurrencyCost"},
        Owned{*this, "EvolveCurrencies"};
    Link<Image> HeroElement{*this, "HeroElement"};
    Link<Text> HeroName{*this, "HeroName"}, CraftCost{*this, "CraftCost"}, CostAmount{*this, "EvolveCurrencyCost/Amount"},
        PremiumCostAmount{*this, "PremiumEvolveCurrencyCost/Amount"}, Basic{*this, "EvolveCurrencies/Basic"}, Premium{*this, "EvolveCurrencies/Premium"},
        ProgressText{*this, "HeroesSelectedProgressBar/Text"};
    Link<ProgressBar> Available{*this, "HeroesAvailableProgressBar"}, Selected{*this, "HeroesSelectedProgressBar"};
    Cue NewHero{*this, "NewHero"};
};

void SuperiorHeroes::RegisterTypes(Types& types) {
    HeroDataList::RegisterTypes(types);
}

// The panel is built from places in parts, so parts has to stay declared before sacrifices in the
// class. The panel passes its own inUseIsValid to the filter, while the counts of this class pass
// true.
SuperiorHeroes::SuperiorHeroes(MetaClient& client)
    : ClientBase(client, ScreenType::SuperiorHeroes), parts(Bound<Parts>()),
      sacrifices(std::make_unique<SacrificePanel>(meta, *parts->SacrificePanel, *parts->MaterialSlots, SacrificeUse::Altar,
                                                  [this](auto& hero, auto&, bool inUseIsValid) { return IsValidSacrifice(hero, inUseIsValid); })),
      result(meta) {
    OnBack(*parts->ScreenBackground, 275, [this] {
        screens.DisableScreen(screen->ScreenType);
        meta.SetActivityUI("pvp_hub");
    });
    OnTap(*parts->CraftButton, [this] { Craft(); });
    OnTap(*parts->HeroInfo, [this] { meta.HeroInfo->OpenHeroInfo(current, {.ShowAvailability = true}); });
    // Tabs and badges are matched to MainElements by position: the third tab stands for its third
    // element. A new order of the one needs the same new order of the other.
    parts->ElementTabs->OnTabChange.Add(*this, [this](Tab&) { SetElementFilter(MainElements[size_t(parts->ElementTabs->CurrentTabIndex())]); });
    for (size_t i = 0; i < MainElements.size(); i++)
        if (auto badge = parts->ElementTabs->Owner().Child(i).Get<Marker>())
            badge->SetCount([this, element = MainElements[i]] { return CountWithinReach(element); });
    hub.MarkerManager->Add("SuperiorHeroes", [this] { return CountWithinReach(Elements::All); }, true);

    // A changed choice moves the big bars alone. The cards in the list, whose bars show the chosen
    // ones too, catch up when the panel closes.
    sacrifices->Changed.Add(*this, [this] { ShowProgress(); });
    sacrifices->Closed.Add(*this, [this] {
        ShowProgress();
        parts->List->Refresh();
    });
    screen->Disabled.Add(*this, [this] {                                    // whatever led away from here: who was chosen may be gone by then
        // Emptied before the materials, so that ShowProgress returns at once should the panel
        // report the change. It also makes the next Show of the same recipe do its full work
        // instead of taking the early return.
        current = {};
        sacrifices->SetMaterials({});
        hub.MarkerManager->RefreshAllMarkers("SuperiorHeroes");
    });
}
SuperiorHeroes::~SuperiorHeroes() = default;

void SuperiorHeroes::OpenSuperiorHeroScreen() { screens.GoToScreen(screen->ScreenType, {.Force = true}); }     // its tabs then open the first element

void SuperiorHeroes::RefreshPlayer() {
    // ShowCosts looks up the recipe of current, so there has to be one.
    if (!current.IsEmpty()) ShowCosts();
}

// --- the recipes ---

std::vector<HeroDataId> SuperiorHeroes::OfElement(std::vector<HeroDataId> heroes) const {
    // Works on the parameter's own copy; with Elements::All nothing is erased.
    std::erase_if(heroes, [&](auto& id) { return element != Elements::All && conf.heroes.At(id).Elements != element; });
    return heroes;
}

void SuperiorHeroes::SetElementFilter(Elements newElement) {
    // Set first, since OfElement reads it, both for the list and for the recipes below.
    element = newElement;
    InitList();
    auto recipes = OfElement(metagame.CraftEngine->GetAvailableSuperiorHeroes());
    // The lowest priority value comes first, and equal ones keep the engine's order. When the
    // element has no recipe, Show gets an empty id and switches to the view for none.
    std::ranges::stable_sort(recipes, {}, [&](auto& id) { return HeroDataList::GetDefaultSortPriority(conf.heroes.At(id)); });
    Show(recipes.empty() ? HeroDataId() : recipes.front());
}

// Available and mystery recipes get callbacks of their own: the former can be selected and show
// stars, bars and markers, while a tap on a mystery card brings up an info. The callbacks look at
// current and at the panel when they are called, so after a change a Refresh of the list is
// enough.
void SuperiorHeroes::InitList() {
    auto callbacks = std::make_shared<HeroLayoutCallbacks_herodata>(metagame), mystery = std::make_shared<HeroLayoutCallbacks_herodata>(metagame);
    callbacks->IsElementActive = callbacks->IsStarsActive = callbacks->ShowProgressBar = callbacks->ShowMarkerCount = [](auto&) { return true; };
    callbacks->GetElementState = [this](auto& id) { return AsKind(id) == current ? ElementStates::Selected : ElementStates::Normal; };
    callbacks->MarkerCount = [this](auto& id) { return IsWithinReach(AsKind(id)); };
    callbacks->GetProgressBarFills = [this](auto& id) {
        auto progress = ProgressOf(AsKind(id));
        // At least 1, since a recipe without materials would divide by zero. With 5 required, 3
        // available and 2 chosen the fills are 0.6 and 0.4.
        auto required = float(std::max(progress.Required, 1));
        return std::pair(float(progress.Available) / required, float(progress.Chosen) / required);
    };
    callbacks->OnClick = [this](auto& id, auto&) { Show(AsKind(id)); };
    mystery->OnClick = [this](auto&, Object& card) { hub.InfoClient->InstantiateInfo(InfoDataId("SuperiorHero.ComingSoon"), card); };
    parts->List->Init([this] { return OfElement(metagame.CraftEngine->GetAvailableSuperiorHeroes()); },
                      [this] { return OfElement(metagame.CraftEngine->GetMysterySuperiorHeroes()); }, callbacks, mystery);
}

void SuperiorHeroes::Show(const HeroDataId& hero) {
    // Done before the early return, so that the right view is up also when current was empty and
    // stays so.
    parts->Recipe->SetActive(!hero.IsEmpty());
    parts->Offering->SetActive(!hero.IsEmpty());
    parts->NoRecipe->SetActive(hero.IsEmpty());
    if (hero == current) return;                                            // the chosen ones stay
    // Set before the list refreshes, because its cards compare themselves with current. The panel
    // then gets the new recipe's materials, or none for an empty id.
    current = hero;
    sacrifices->SetMaterials(hero.IsEmpty() ? std::vector<HeroSacrificeData>() : conf.superiorHeroDatas.At(hero).Materials);
    parts->List->Refresh();
    if (hero.IsEmpty()) return;
    ShowHero();
    ShowCosts();
    sacrifices->RefreshSlots();
    ShowProgress();
}

void SuperiorHeroes::ShowHero() {
    auto& hero = conf.heroes.At(current);
    parts->HeroName->SetText(hero.Name());
    parts->HeroElement->Sprite = ElementIcon(hero.Elements);
    RefreshStars(*parts->HeroStars, hero.Stars, hero.Stars);
    hub.HeroHandler->ShowOnStage(*parts->HeroView, current);
    parts->NewHero.Go();
}

void SuperiorHeroes::ShowCosts() {
    auto& recipe = conf.superiorHeroDatas.At(current);
    // A cost of zero hides the whole group, not just its number.
    auto show = [this](Object& group, Text& amount, int32_t cost) {
        group.SetActive(cost > 0);
        amount.SetText(Str::FormatAbbreviateNumber(cost, metagame));
    };
    parts->CraftCost->SetText(Str::FormatAbbreviateNumber(recipe.GoldCost, metagame));
    // Exactly enough will do: 500 gold for a price of 500 keeps the plain colour.
    parts->CraftCost->Color = player.Gold() < recipe.GoldCost ? AmountColor(false) : Color{};
    parts->Costs->SetActive(recipe.EvolveCurrencyCost > 0 || recipe.PremiumEvolveCurrencyCost > 0);
    show(*parts->Cost, *parts->CostAmount, recipe.EvolveCurrencyCost);
    show(*parts->PremiumCost, *parts->PremiumCostAmount, recipe.PremiumEvolveCurrencyCost);
    // What the player owns is shown by the feature, even if this recipe costs none of it.
    parts->Owned->SetActive(metagame.IsFeatureEnabled("EvolveCurrency"));
    parts->Basic->SetText(Str::FormatAbbreviateNumber(player.EvolveCurrency(), metagame));
    parts->Premium->SetText(Str::FormatAbbreviateNumber(player.PremiumEvolveCurrency(), metagame));
}

// --- who can be given up ---

bool SuperiorHeroes::IsValidSacrifice(const HeroId& id, bool inUseIsValid) const {
    auto& hero = metagame.HeroEngine->GetHero(id);
    auto& parties = *metagame.PartyEngine;
    // Heroes promised to a guild request or picked for a fusion are out in either case. Those in a
    // party or marked as favourite are out only while inUseIsValid is false. Evolve material,
    // experience monsters and heroes who are reviving or in a locked party are again out in either
    // case.
    if (metagame.GuildFuseEngine->GuildFuseRequestHeroId() == id || meta.FusionClient->IsFusionSacrifice(id)) return false;
    if (!inUseIsValid && (IsInAnyParty(metagame, id) || hero.IsFavorite)) return false;
    return !hero.HeroData().IsEvolveMaterial && !hero.HeroData().IsExpMonster && !parties.IsInLockedParty(id) && !parties.IsReviving(id);
}

std::vector<HeroId> SuperiorHeroes::AvailableFor(const HeroSacrificeData& material) const {
    // Passes true, so party members and favourites count as available, too.
    return GetHeroAvailableSacrifices(metagame, material, [&](auto& hero) { return IsValidSacrifice(hero, true); });
}

bool SuperiorHeroes::IsWithinReach(const HeroDataId& id) const {            // as far as gold and heroes go
    auto& recipe = conf.superiorHeroDatas.At(id);
    // Looks at one material at a time, so a hero who fits two of them counts for both; CountTaken
    // is where nobody counts twice.
    auto isThere = [&](auto& material) { return int32_t(AvailableFor(material).size()) >= material.Count; };
    return player.Gold() >= recipe.GoldCost && std::ranges::all_of(recipe.Materials, isThere);
}

int32_t SuperiorHeroes::CountWithinReach(Elements wanted) const {
    int32_t count = 0;
    // IsWithinReach searches the player's heroes for the materials, so the cheap test of the
    // element comes first. Its bool adds 1 or 0.
    for (auto& id : metagame.CraftEngine->GetAvailableSuperiorHeroes())
        if (wanted == Elements::All || conf.heroes.At(id).Elements == wanted) count += IsWithinReach(id);
    return count;
}

SuperiorHeroes::Progress SuperiorHeroes::ProgressOf(const HeroDataId& id) const {
    Progress progress;
    for (auto& material : conf.superiorHeroDatas.At(id).Materials) {
        progress.Required += material.Count;
        // Capped per material, so that a surplus of one does not cover the lack of another: with 3
        // and 2 needed and 10 and 1 there, Available is 3 + 1 = 4 of 5.
        progress.Available += std::min(int32_t(AvailableFor(material).size()), material.Count);
    }
    // The panel holds the choice for current alone; other recipes keep 0 chosen.
    if (id == current)
        for (auto& group : sacrifices->Chosen()) progress.Chosen += int32_t(group.size());
    return progress;
}

// How many the recipe could take, nobody twice: first for the materials that fewest fit, who fit the wider ones, too.
int32_t SuperiorHeroes::CountTaken() const {
    std::vector<std::pair<std::vector<HeroId>, int32_t>> places;
    for (auto& material : conf.superiorHeroDatas.At(current).Materials) places.emplace_back(AvailableFor(material), material.Count);
    // Say hero A fits both materials, hero B only the second, and each needs one. The first has
    // fewer candidates and takes A, the second then takes B: 2. The other way round the second
    // could take A and leave the first with nobody: 1.
    std::ranges::sort(places, {}, [](auto& place) { return place.first.size(); });
    std::set<HeroId> taken;
    // free refers into places and counts down. It is tested before the insert, since a hero put
    // into the set for a full place would be counted without being needed.
    for (auto& [heroes, free] : places)
        for (auto& hero : heroes)
            if (free > 0 && taken.insert(hero).second) free--;
    return int32_t(taken.size());
}

void SuperiorHeroes::ShowProgress() {
    if (current.IsEmpty()) return;
    auto progress = ProgressOf(current);
    parts->Available->SetInstant(float(progress.Available), float(progress.Required), 0);
    parts->Selected->SetInstant(float(progress.Chosen), float(progress.Required), 0);
    // The last number can be lower than the Available bar, which counts a hero once for each
    // material he fits.
    parts->ProgressText->SetText(Format(Localized("altar.progress"), progress.Chosen, progress.Required, CountTaken()));
    parts->CraftButton->Owner().GetOrAdd<VisibilityGroup>().Gray = progress.Chosen < progress.Required;
}

// --- making one ---

void SuperiorHeroes::Craft() {
    // While a result is still running, no second one is begun.
    if (current.IsEmpty() || result.IsRunning()) return;
    sacrifices->AskToGiveUp([this, hero = current] {
        if (hero != current) return;                                        // he was led away from the question
        // The choice is copied into the callback here, so the result keeps it even when the panel
        // changes afterwards. The player's stats are refreshed only if the engine returns true.
        auto made = hub.ActionBlocker->Until([this, hero, given = sacrifices->Chosen()] { result.Start(hero, given); });
        if (metagame.CraftEngine->TryCraftSuperiorHero(current, sacrifices->Chosen(), made)) hub.RefreshPlayerStats();
    });
}

}

/*
 * Lists heroes as sorted and filtered cards, with rows behind them for filtered heroes, empty
 * places and more room. Init takes the source and, the first time, also builds the row kinds and
 * wires the sorting and filter controls. Populate then asks the source for ids and gives each row
 * a priority, where lower comes first. Hero priorities are remembered by id, so a plain refresh
 * keeps everyone in place even after a level-up; ClearAndRefresh forgets them when the order or
 * the filter changes.
 */
#include "client/screens/heroes/hero_collection_list.h"

#include "client/screens/heroes/hero_filter.h"
#include "client/screens/meta_client.h"
#include "client/screens/options/settings_client.h"
#include "client/shell/back_keys.h"
#include "client/shell/client_handler.h"
#include "client/shell/notification_handler.h"
#include "client/shell/scene_tools.h"
#include "client/ui/tap.h"
#include "client/visuals/hero_handler.h"
#include "engine/config/hero_data.h"
#include "engine/game/game.h"
#include "engine/game/metagame.h"
#include "engine/player/hero.h"
#include "engine/player/hero_collection.h"
#include "engine/player/player.h"
#include "engine/rules/heroes/hero_engine.h"
#include "platform/content/content.h"
#include "platform/ui/dropdown.h"

#include <limits>

namespace Qor::Client {

using namespace Engine;
using namespace Platform;

// The dropdown's index is cast to this enum and its options are made from the members in turn, so
// both follow the order here. The names are also part of the localization keys.
ENUM(HeroOrder, int32_t, Stars, Level, Element, Favorites, Size)

struct HeroCollectionList::Kinds {
    struct None {
        bool operator==(const None&) const = default;
    };
    ItemClass<HeroId, HeroLayout> Heroes;
    ItemClass<int32_t, Object> Filtered;                                    // how many the filter hides
    ItemClass<None, Object> Empties, LimitIncrease;
};

void HeroCollectionList::RegisterTypes(Types& types) {
    types.Add<HeroCollectionList>("HeroCollectionList")
        .Field("SortingDropdown", &HeroCollectionList::SortingDropdown)
        .Field("FilterButton", &HeroCollectionList::FilterButton)
        .Field("FilterPanel", &HeroCollectionList::FilterPanel)
        .Field("EmptyComponent", &HeroCollectionList::EmptyComponent);
}

HeroCollectionList::HeroCollectionList() = default;
HeroCollectionList::~HeroCollectionList() = default;
ClientHandler& HeroCollectionList::Hub() const { return *ClientHandler::Of(World()); }

void HeroCollectionList::Init(HeroListSource newSource) {
    source = std::move(newSource);
    // Init is called again for later openings, and wiring twice would run each handler twice.
    if (!kinds) {
        MakeKinds();
        WireTools();
    }
    // Loaded before the list is populated, so that its first rows already obey the filters.
    if (FilterPanel) FilterPanel->LoadFilters();
    ClearAndRefresh();
    if (auto view = Get<WexlScrollRect>()) view->ResetPosition();
}

// --- the rows ------------------------------------------------------------------------------------------------------------

void HeroCollectionList::MakeKinds() {
    kinds = std::make_unique<Kinds>();
    kinds->Heroes.Instantiate = [this] { return Hub().HeroHandler->InstantiateMenuHeroLayoutSmall(); };
    kinds->Heroes.Configure = [this](HeroLayout& card, const HeroId& id, int32_t index) {
        auto& kind = Hub().Game.Metagame().HeroEngine->GetHero(id).HeroDataId;
        card.ResetHeroLayoutSmall(id, kind, true, source.Callbacks, index, filteredCount);
    };
    // Hero cards go back to their pool, while the plain rows below are destroyed.
    kinds->Heroes.Destroy = [](HeroLayout& card) { card.Owner().GetOrAdd<PooledInstance>().Despawn(); };

    // The id is captured as a bare pointer, so it has to be a string literal or something else
    // that lives as long as the list.
    auto set = [this](auto& kind, const char* id, std::function<void()> call) {
        kind.Instantiate = [this, id, call] {
            auto& row = World().The<Platform::Content>().Make(Format("Heroes/{0}", id), World().Workshop);
            row.Name = id;
            row.template GetOrAdd<HeroElement>().InitElement(id, HeroElementFunctions::Other);
            if (auto button = row.template Get<Button>()) OnTap(*button, call);
            return Ref<Object>(row);
        };
        kind.Configure = [](Object&, auto&, int32_t) {};
        kind.Destroy = [](Object& row) { row.Destroy(); };
    };
    set(kinds->Empties, "Empty", {});
    set(kinds->LimitIncrease, "IncreaseLimit", [this] { source.OnLimitIncrease(); });
    set(kinds->Filtered, "FilteredCount", [this] {
        Hub().NotificationHandler->Send(NotificationDataId("ResetHeroFilters"), {.Calls = {[panel = FilterPanel] { if (panel) panel->SelectDefaults(); }}});
    });
    // Must follow the call of set above, which would overwrite it with the empty Configure.
    kinds->Filtered.Configure = [this](Object& row, int32_t count, int32_t) {
        row.Search("Text")->GetOrAdd<Text>().SetText(Format(Hub().Game.Metagame().GetLocalization("herocollection.filter.count"), count));
    };
}

bool HeroCollectionList::Populate() {
    if (!kinds) return false;
    auto heroes = source.GetHeroes();
    filteredCount = 0;
    for (auto& id : heroes) {
        if (FilterPanel && !FilterPanel->NoFilter() && !FilterPanel->HeroPassesFilter(id)) filteredCount++;
        else AddItem(kinds->Heroes, id, GetSortPriority(id));
    }
    constexpr int64_t last = std::numeric_limits<int64_t>::max();           // behind all heroes, in this order
    if (filteredCount > 0) AddItem(kinds->Filtered, filteredCount, last - 2);
    // Counts all heroes, hidden ones included, so a filter does not seem to free places. With a
    // limit of 100, 90 heroes and 30 of them hidden, there are 60 cards, one row saying 30, and 10
    // empty places.
    for (int32_t i = EmptyCount(heroes.size()); i > 0; i--) AddItem(kinds->Empties, {}, last - 1);
    if (source.ShowLimitIncrease && source.ShowLimitIncrease()) AddItem(kinds->LimitIncrease, {}, last);
    return true;
}

int32_t HeroCollectionList::EmptyCount(size_t heroes) const {
    if (!source.AddEmpties) return 0;
    auto& player = Hub().Game.Player();
    constexpr int32_t whileLearning = 10;
    int32_t limit = player.GetTutorialStage() == TutorialStage::Finished ? player.HeroCollection().CollectionLimit() : whileLearning;
    // A collection over its limit gives no empties: 103 heroes of 100 would be -3. During the
    // tutorial, 3 heroes leave 7 of the 10 places.
    return std::max(limit - int32_t(heroes), 0);
}

// --- their order ---------------------------------------------------------------------------------------------------------

void HeroCollectionList::ClearAndRefresh() {
    sortPriorities.clear();
    Refresh();
}

// Reverse has an effect only while some filter is on.
bool HeroCollectionList::ReverseSorting() const { return FilterPanel && !FilterPanel->NoFilter() && FilterPanel->FilterData().Reverse; }

int64_t HeroCollectionList::GetSortPriority(const HeroId& id) {
    // A known hero returns the remembered priority; a new one gets a 0 that is replaced at the
    // end.
    auto [known, isNew] = sortPriorities.try_emplace(id, 0);
    if (!isNew) return known->second;
    auto& rules = *Hub().Game.Metagame().HeroEngine;
    auto& hero = std::as_const(rules).GetHero(id);
    auto& data = hero.HeroData();
    // Each value has its own decimal digits: 5 stars, index 42 and level 30 give 50,042,030. That
    // holds while levels stay below 1,000 and indexes below 10,000.
    int64_t stars = data.Stars, index = data.Index, level = hero.Level, rest = stars * 10'000'000 + index * 1'000 + level;
    int64_t rank;
    switch (HeroOrder(SortingDropdown ? SortingDropdown->Value() : 0)) {
        case HeroOrder::Level: rank = level * 10'000'000 + stars * 1'000 + index; break;
        // Subtracting from 100 puts lower element values first: a value of 3 gives 97 billion plus
        // the rest, a value of 4 only 96 billion.
        case HeroOrder::Element: rank = (100 - int64_t(data.Elements)) * 1'000'000'000 + rest; break;
        case HeroOrder::Favorites: rank = (hero.IsFavorite ? 1'000'000'000 : 0) + rest; break;
        case HeroOrder::Size: rank = int64_t(hero.Cost()) * 1'000'000'000 + rest; break;
        // Here power breaks ties between heroes of one kind; from 100,000 on it would reach into
        // the digits of the index.
        default: rank = stars * 1'000'000'000 + index * 100'000 + rules.GetHeroPower(id); break;
    }
    // Rows sort upwards, so the rank is negated to bring the highest to the front; reversed
    // sorting leaves it positive.
    return known->second = ReverseSorting() ? rank : -rank;
}

// --- the player's tools --------------------------------------------------------------------------------------------------

void HeroCollectionList::WireTools() {
    if (SortingDropdown) {
        std::vector<Dropdown::Option> options;
        for (auto& order : MembersOf<HeroOrder>())
            options.push_back({.Text = Hub().Game.Metagame().GetLocalization(Format("heroes.sort.{0}", order.Name))});
        SortingDropdown->SetOptions(std::move(options));
        SortingDropdown->OnChange.Add(*this, [this](int32_t) { ClearAndRefresh(); });
    }
    if (!FilterPanel) return;
    FilterPanel->onChange.Add(*this, [this] { ClearAndRefresh(); });
    FilterPanel->onChangeFilter.Add(*this, [this](Filter&) { ShowFilterButton(); });
    auto& settings = *Hub().MetaClient->SettingsClient;
    // The filters are reset along with the setting, because the button that opens the panel may
    // now disappear and would leave heroes hidden with no way to the panel.
    settings.AdvancedFilteringChanged.Add(*this, [this] {
        FilterPanel->SelectDefaults();
        FilterPanel->Owner().SetActive(false);
        ShowFilterButton();
    });
    auto& panel = FilterPanel->Owner();
    // The capture refers to the panel's object itself and not to a local copy, so it still holds
    // after this function has returned.
    if (FilterButton) OnTap(*FilterButton, [&panel] { panel.SetActive(true); }, "");
    if (auto ground = panel.Search("HeroFilterBackground")) {
        auto& button = ground->GetOrAdd<Button>();
        OnTap(button, [&panel] { panel.SetActive(false); }, "");
        Hub().BackKeys->Add(button, 310);                                   // before the window or panel that it lies over
    }
}

// Called only from handlers wired once FilterPanel is known to exist, and it relies on that below;
// the button itself may be missing.
void HeroCollectionList::ShowFilterButton() {
    if (!FilterButton) return;
    auto& button = FilterButton->Owner();
    button.SetActive(Hub().MetaClient->SettingsClient->AdvancedFiltering);
    if (auto clips = button.Get<Animator>()) SetBoolWhenActive(*clips, "FilterOn", !FilterPanel->NoFilter());
}

}

/*
 * Fills a scrolling list with the runes that nobody wears, filtered and sorted, plus runes already
 * given up that still await their animation. Populate hands over each rune as an id with a
 * priority and a row class by slot; MakeRow builds a row and FillRow fills it, looking the rune up
 * again by its id. Init has to come first, since the list stays unfilled without a tap callback.
 * Sacrifices stay in the list's data until the delay of TriggerSacrifices is over, or until they
 * are cleared or replaced.
 */
#include "client/screens/runes/rune_list.h"

#include "client/screens/meta_client.h"
#include "client/screens/runes/rune_element.h"
#include "client/screens/runes/rune_filter.h"
#include "client/screens/runes/rune_pictures.h"
#include "client/shell/client_handler.h"
#include "client/shell/scene_tools.h"
#include "client/ui/tap.h"
#include "client/visuals/marker_manager.h"
#include "engine/game/game.h"
#include "engine/game/metagame.h"
#include "engine/player/player.h"
#include "engine/player/rune.h"
#include "platform/content/content.h"

#include <algorithm>

namespace Qor::Client {

using namespace Engine;
using namespace Platform;

// The dropdown's value is read as one of these and its options are made from them in turn, so
// their order matters; the names are part of the text keys.
ENUM(RuneOrder, int32_t, Rarity, Level, Slot, Stat, Set)

int64_t RuneList::SortPriority(const Rune& rune, int32_t order) {
    // Each criterion gets a decimal weight, and the sum is negated because the least comes first.
    // By rarity, a rune of rarity 3, quality 2, level 5, slot 1 and stat 4 makes 3,000,000 +
    // 200,000 + 5,000 + 900 + 96, so -3,205,996; the same rune with rarity 4 lies lower and comes
    // before it.
    int64_t rarity = int64_t(rune.Rarity), quality = int64_t(rune.Quality), level = rune.Level;
    int64_t slot = 10 - rune.Slot, stat = 100 - int64_t(rune.MainBonusStat), set = 100 - int64_t(rune.RuneSetStat);     // the lowest first
    switch (RuneOrder(order)) {
        case RuneOrder::Level: return -(level * 100'000 + quality * 10'000 + rarity * 1'000 + slot * 100 + stat);
        case RuneOrder::Slot: return -(slot * 1'000'000 + rarity * 100'000 + quality * 10'000 + level * 100 + stat);
        case RuneOrder::Stat: return -(stat * 100'000 + rarity * 10'000 + quality * 1'000 + level * 10 + slot);
        // The set outweighs the order by rarity, which sorts within it: one step of set is
        // 10,000,000, while rarity 5 adds only 5,000,000.
        case RuneOrder::Set: return SortPriority(rune, {}) - set * 10'000'000;
        default: return -(rarity * 1'000'000 + quality * 100'000 + level * 1'000 + slot * 100 + stat);
    }
}

void RuneList::Awake() {
    DynamicScrollList::Awake();
    for (int32_t slot = 0; auto& kind : rows) {
        kind.Instantiate = [this, slot] { return MakeRow(slot); };
        kind.Configure = [this](Object& row, const RuneId& id, int32_t) { FillRow(row, id); };
        kind.Destroy = [](Object& row) { row.Destroy(); };
        slot++;
    }
    if (!SortingDropdown) return;
    std::vector<Dropdown::Option> orders;
    auto& texts = ClientHandler::Of(World())->Game.Metagame();
    for (auto& order : MembersOf<RuneOrder>()) orders.push_back({texts.GetLocalization(Format("runelist.order.{0}", order.Name))});
    SortingDropdown->SetOptions(std::move(orders));
    SortingDropdown->OnChange.Add(*this, [this](int32_t) { Refresh(); });
}

void RuneList::Init(std::function<void(RuneElement&)> newOnClick, std::function<bool(const RuneId&)> newIsMarked) {
    onClick = std::move(newOnClick);
    isMarked = std::move(newIsMarked);
    if (filter) {
        // Init may be called again. Removing the listener first keeps it from being added twice
        // and from refreshing while the settings load; one Refresh follows at the end.
        filter->onChange.Remove<&RuneList::Refresh>(*this);
        filter->LoadFilters();
        filter->onChange.Add<&RuneList::Refresh>(*this);
    }
    if (auto view = Get<WexlScrollRect>()) view->ResetPosition({0, 1});
    Refresh();
}

// --- which runes ---

bool RuneList::Shows(const Rune& rune) const {
    return !rune.IsEquipped() && std::ranges::find(excluded, rune.Id()) == excluded.end() &&
           (wanted.Set == RuneSetStat::All || wanted.Set == rune.RuneSetStat) &&
           (wanted.Rarity == RuneRarity::None || wanted.Rarity == rune.Rarity) &&
           (wanted.Quality == RuneQuality::InvalidQuality || wanted.Quality == rune.Quality) &&
           (wanted.Level == 0 || wanted.Level == rune.Level) && (!filter || filter->Passes(rune));
}

bool RuneList::Populate() {
    if (!onClick) return false;
    int32_t order = SortingDropdown ? SortingDropdown->Value() : 0;
    auto add = [&](const Rune& rune) {
        if (!Shows(rune)) return;
        int64_t priority = SortPriority(rune, order);
        AddItem(rows[size_t(rune.Slot)], rune.Id(), ReverseSorting ? -priority : priority);
    };
    for (auto& rune : ClientHandler::Of(World())->Game.Player().Runes()) add(*rune);
    for (auto& rune : sacrifices) add(*rune);
    return true;
}

std::shared_ptr<const Rune> RuneList::FindRune(const RuneId& id) const {
    if (auto owned = ClientHandler::Of(World())->Game.Player().GetCollectedRune(id)) return owned;
    auto gone = std::ranges::find_if(sacrifices, [&](auto& rune) { return rune->Id() == id; });
    return gone == sacrifices.end() ? nullptr : *gone;
}

// --- rows ---

Ref<Object> RuneList::MakeRow(int32_t slot) {
    auto& row = World().The<Platform::Content>().Make("RunePrefabSlot", World().Workshop);
    auto& picture = ClientHandler::Of(World())->MetaClient->RunePictures->InstantiateRune(slot);
    picture.Owner().SetParent(*row.Search("Rune"));
    ScaleToParent(picture.Owner());
    picture.ElementFunction = RuneElementFunction::Collection;
    // The callback gets the picture and not a fixed id, because FillRow may later give the row
    // another rune and updates the picture's Id.
    OnTap(*row.Get<Button>(), [this, &picture] { onClick(picture); });
    return row;
}

void RuneList::FillRow(Object& row, const RuneId& id) {
    auto rune = FindRune(id);
    if (!rune) return;                                                      // gone since the list was filled; it is about to be filled anew
    auto& player = ClientHandler::Of(World())->Game.Player();
    // Set either way, since the row may have shown a sacrificed rune before.
    row.Get<Animator>()->SetBool("Sacrificed", !player.GetCollectedRune(id));
    auto& picture = *row.InChildren<RuneElement>(true);
    picture.Id = id;
    picture.SetState(isMarked && isMarked(id) ? RuneState::Highlighted : RuneState::Normal);
    if (auto badge = picture.Get<Marker>()) badge->SetCount([rune] { return rune->IsNew; });
    ClientHandler::Of(World())->MetaClient->RunePictures->RefreshRune(*rune, picture, true, true);
}

// --- runes that are gone ---

void RuneList::TriggerSacrifices(float delay) {
    if (sacrifices.empty()) return;
    // Only rows that exist now can be animated here; FillRow sets the same flag for those filled
    // later.
    for (auto& rune : sacrifices)
        if (auto* element = TryGetItemElement(rune->Id()); element && element->instance)
            element->instance->Get<Animator>()->SetBool("Sacrificed", true);
    // A timer still running from an earlier call would forget these runes too soon.
    forgetting.Stop();
    forgetting = Coroutines().Start("Forget sacrifices", ForgetSacrifices(delay));
}

Routine RuneList::ForgetSacrifices(float delay) {
    WaitSeconds wait{delay};
    co_yield wait;
    sacrifices.clear();
    Refresh();
}

// Rows already shown stay until the next refresh, as none is started here.
void RuneList::ClearTriggeredSacrifices() {
    forgetting.Stop();
    sacrifices.clear();
}

}

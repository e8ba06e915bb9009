/*
 * Decides which runes pass by slot, stars and quality, and remembers that choice for the player.
 * For each of these kinds it holds a list of allowed values, and a flag that lets everything pass
 * until a choice is made. A changed toggle goes through Choose, which replaces one list, drops the
 * flag and reports the change. RefreshInternal carries the lists back to the toggles.
 */
#include "client/screens/runes/rune_filter.h"

#include "client/screens/meta_client.h"
#include "client/shell/back_keys.h"
#include "client/shell/client_handler.h"
#include "client/ui/tap.h"
#include "engine/player/rune.h"
#include "platform/content/animator.h"
#include "platform/ui/button.h"

#include <algorithm>
#include <numeric>

namespace Qor::Client {

using namespace Engine;
using namespace Platform;

namespace {
// The values run from First to First + Count - 1, so Slot has 0 to 4 and Star has 1 to 6.
struct RuneTrait {
    std::string_view Name;
    int32_t First, Count;                                                   // its values
};
// The order is that of the lists in chosen, and Passes relies on it. The names are part of both
// the toggles' names and the save keys, so changing one loses what was saved under it.
constexpr RuneTrait RuneTraits[] = {{"Slot", 0, 5}, {"Star", 1, 6}, {"Quality", 1, 6}};

bool Includes(const std::vector<int32_t>& values, int32_t value) { return std::ranges::find(values, value) != values.end(); }
}

// A rune must match in all three kinds; a kind with an empty list lets none through.
bool RuneFilter::Passes(const Rune& rune) const {
    return noFilter || (Includes(chosen[0], rune.Slot) && Includes(chosen[1], int32_t(rune.Rarity)) &&
                        Includes(chosen[2], int32_t(rune.Quality)));
}

bool RuneFilter::LeavesOut() const {
    for (size_t kind = 0; kind < chosen.size(); kind++)
        if (chosen[kind].size() < size_t(RuneTraits[kind].Count)) return true;
    return false;
}

void RuneFilter::ResetFilterData() {
    for (size_t kind = 0; kind < chosen.size(); kind++) {
        chosen[kind].resize(size_t(RuneTraits[kind].Count));
        std::iota(chosen[kind].begin(), chosen[kind].end(), RuneTraits[kind].First);
    }
    noFilter = true;
}

void RuneFilter::Choose(size_t kind, std::vector<int32_t> values) {
    chosen[kind] = std::move(values);
    // Stays off even if the lists become full again; LeavesOut then still returns false.
    noFilter = false;
    OnFilterDataChange();
}

// --- what this player has chosen ---

std::string RuneFilter::CreateSaveKey(std::string_view key) const { return Format("RuneFilter-{0}-{1}", FilterDataSaveKey, key); }

void RuneFilter::SaveFilters() {
    Meta().SaveLocalBool(CreateSaveKey("Filter"), !noFilter);
    // The single values keep their old entries, which loading ignores while this flag is off.
    if (noFilter) return;
    for (size_t kind = 0; kind < chosen.size(); kind++) {
        auto& [name, first, count] = RuneTraits[kind];
        for (int32_t value = first; value < first + count; value++)
            Meta().SaveLocalBool(CreateSaveKey(Format("{0}{1}", name, value)), Includes(chosen[kind], value));
    }
}

void RuneFilter::LoadFilterData() {
    // Begins with full lists, from which the values not saved as chosen are then removed.
    ResetFilterData();
    if (!Meta().LoadLocalBool(CreateSaveKey("Filter"))) return;
    noFilter = false;
    for (size_t kind = 0; kind < chosen.size(); kind++)
        std::erase_if(chosen[kind], [&](int32_t value) {
            return !Meta().LoadLocalBool(CreateSaveKey(Format("{0}{1}", RuneTraits[kind].Name, value)));
        });
}

// --- the panel ---

template<class Call>
static void ForEachToggle(const Object& panel, Call call) {                 // a panel may lack any of them
    for (size_t kind = 0; kind < std::size(RuneTraits); kind++)
        for (int32_t i = 0; i < RuneTraits[kind].Count; i++)
            if (auto found = panel.Search(Format("{0}{1}", RuneTraits[kind].Name, i + 1)))
                if (auto toggle = found->Get<Platform::Toggle>()) call(*toggle, kind, RuneTraits[kind].First + i);
}

void RuneFilter::Awake() {
    ForEachToggle(Owner(), [this](Platform::Toggle& toggle, size_t kind, int32_t value) {
        toggle.OnChange.Add(*this, [this, kind, value](bool isOn) {
            auto values = chosen[kind];
            // Nothing is reported when the list already agrees with the toggle, which also keeps
            // duplicates out.
            if (isOn == Includes(values, value)) return;
            if (isOn) values.push_back(value);
            else std::erase(values, value);
            Choose(kind, std::move(values));
        });
    });
}

// The panel needs its background button, and the given button needs an Animator, since neither is
// checked.
void RuneFilter::OpenWith(Button& button, int32_t backPriority) {
    auto& ground = *Owner().Search("RuneFilterPanelBackground")->Get<Button>();
    OnTap(button, [this] { Owner().SetActive(true); }, "");
    OnTap(ground, [this] { Owner().SetActive(false); }, "");
    ClientHandler::Of(World())->BackKeys->Add(ground, backPriority);
    // The mark on the button follows LeavesOut, so it goes out when the player has chosen every
    // value again.
    onChange.Add(*this, [this, clips = button.Get<Animator>()] { clips->SetBool("FilterOn", LeavesOut()); });
}

void RuneFilter::RefreshInternal() {
    ForEachToggle(Owner(), [this](Platform::Toggle& toggle, size_t kind, int32_t value) {
        // The toggle takes its value from the list, so the handler from Awake would find both
        // equal and return.
        toggle.SetOn(Includes(chosen[kind], value), false);
    });
}

}

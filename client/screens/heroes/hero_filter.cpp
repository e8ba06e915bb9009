/*
 * Keeps the filter settings for heroes in step with the panel and the local store, and answers
 * whether a hero passes. Input goes from a control through its handler into data and on to
 * OnFilterDataChange; RefreshInternal takes the way back from data to the controls. The search is
 * kept as typed text, and only its parsed form takes part in the filter. Limits on level and size
 * exist twice, as the player's own and as those of the search, and the panel shows the two
 * combined.
 */
#include "client/screens/heroes/hero_filter.h"

#include "client/screens/meta_client.h"
#include "client/shell/client_handler.h"
#include "client/ui/widgets/min_max_slider.h"
#include "engine/config/config.h"
#include "engine/foundation/str.h"
#include "engine/game/game.h"
#include "engine/game/metagame.h"
#include "engine/rules/heroes/hero_engine.h"
#include "platform/scene/view.h"
#include "platform/ui/dropdown.h"
#include "platform/ui/input_field.h"

namespace Qor::Client {

using namespace Engine;
using namespace Platform;

// The dropdown shows these as 1 to 3, while CurrentFilterIndex and the save keys count from 0 to
// 2.
static constexpr int32_t KeptFilters = 3;

// Two handles on one slider, and a field for each to write the number.
struct HeroFilter::Limits {
    // The member pointers let one struct serve level and size alike. From the name "Level" come
    // the objects "LevelSlider", "LevelMin" and "LevelMax".
    Limits(View& view, const std::string& name, HeroRange HeroFilterData::*own, HeroRange HeroSearch::*searched)
        : Slider(view, name + "Slider", Optional), Least(view, name + "Min", Optional), Most(view, name + "Max", Optional), Own(own), Searched(searched) {}
    Link<MinMaxSlider> Slider;
    Link<InputField> Least, Most;
    HeroRange HeroFilterData::*const Own;
    HeroRange HeroSearch::*const Searched;

    // The range as the panel shows it, with the search taken into account; the member behind Own
    // alone is what the player has set.
    HeroRange In(const HeroFilterData& data) const { return data.Narrowed(Own, Searched); }
};

// A panel may lack any of them.
struct HeroFilter::Parts : ViewOf<HeroFilter::Parts> {
    static inline const Strings Of{"Heroes/FilterPanel"};
    Links<Platform::Toggle> Toggles{*this, "*", Optional};                            // named after what they switch
    Limits Level{*this, "Level", &HeroFilterData::Level, &HeroSearch::Level}, Size{*this, "Size", &HeroFilterData::Size, &HeroSearch::Size};
    Link<InputField> Search{*this, "Search", Optional};
    Link<Object> InvalidSearch{*this, "InvalidSearch", Optional};
    Link<Dropdown> FilterSelection{*this, "FilterSelectionDropdown", Optional};
};

void HeroFilter::RegisterTypes(Types& types) {
    types.Add<HeroFilter>("HeroFilter")
        .Field("ResetButton", &HeroFilter::ResetButton)
        .Field("FilterDataSaveKey", &HeroFilter::FilterDataSaveKey)
        .Field("CurrentFilterIndex", &HeroFilter::CurrentFilterIndex);
}

HeroFilter::HeroFilter() : parts(std::make_unique<Parts>()) {}
HeroFilter::~HeroFilter() = default;

Engine::Metagame& HeroFilter::Metagame() const { return Meta().Hub.Game.Metagame(); }
int32_t HeroFilter::MaxLevel() const { return Metagame().Conf.GetMaxLevelForHero(6); }
int32_t HeroFilter::MaxSize() const { return Metagame().HeroEngine->GetMaxHeroCost(); }

// --- the settings --------------------------------------------------------------------------------------------------------

HeroFilterData HeroFilter::Defaults() const {
    // The upper ends come from the configuration, so they are filled in on each call. NoFilter
    // compares data with this result.
    HeroFilterData defaults;
    defaults.Level.Most = MaxLevel();
    defaults.Size.Most = MaxSize();
    return defaults;
}

bool HeroFilter::HeroPassesFilter(const HeroId& hero) const { return data.Passes(Metagame(), hero); }

void HeroFilter::ResetFilterData() {
    data = Defaults();
    search.clear();
    isSearchValid = true;
}

void HeroFilter::SelectDefaults() {
    // The index goes first, since the save keys are built from it.
    CurrentFilterIndex = 0;
    // The parts exist from the constructor on, but get their links only in Awake, so both are
    // tested.
    if (*parts && parts->FilterSelection) parts->FilterSelection->SetValue(0, false);
    Filter::SelectDefaults();
}

// For example "HeroFilter-Heroes-1-MinLevel" for the second of the kept settings. Lists with the
// same FilterDataSaveKey share what is stored.
std::string HeroFilter::CreateSaveKey(std::string_view key) const { return Format("HeroFilter-{0}-{1}-{2}", FilterDataSaveKey, CurrentFilterIndex, key); }

void HeroFilter::SaveFilters() {
    auto& store = Meta();
    // Without a filter only this flag is written. Older values may stay in the store, but
    // LoadFilterData stops at the flag and never reads them. Both methods must use the same keys.
    store.SaveLocalBool(CreateSaveKey("Filter"), !NoFilter());
    if (NoFilter()) return;
    store.SaveLocalString(CreateSaveKey("Search"), search);
    for (auto& [key, value] : data.Switches()) store.SaveLocalBool(CreateSaveKey(key), *value);
    store.SaveLocalInt(CreateSaveKey("MinLevel"), data.Level.Least);
    store.SaveLocalInt(CreateSaveKey("MaxLevel"), data.Level.Most);
    store.SaveLocalInt(CreateSaveKey("MinSize"), data.Size.Least);
    store.SaveLocalInt(CreateSaveKey("MaxSize"), data.Size.Most);
}

void HeroFilter::LoadFilterData() {
    // The reset comes first because the method may end at the next test, and because a stored
    // search that can't be read must not leave the one of the former settings at work.
    ResetFilterData();
    auto& store = Meta();
    if (!store.LoadLocalBool(CreateSaveKey("Filter"))) return;
    for (auto& [key, value] : data.Switches()) *value = store.LoadLocalBool(CreateSaveKey(key));
    data.Level = {store.LoadLocalInt(CreateSaveKey("MinLevel")), store.LoadLocalInt(CreateSaveKey("MaxLevel"))};
    data.Size = {store.LoadLocalInt(CreateSaveKey("MinSize")), store.LoadLocalInt(CreateSaveKey("MaxSize"))};
    TrySearch(store.LoadLocalString(CreateSaveKey("Search")));
}

// What can't be understood is marked, and the last good search goes on.
bool HeroFilter::TrySearch(const std::string& text) {
    // Blank text parses well, but Search is then emptied and not filled with a search for nothing,
    // so that data can equal the defaults again.
    bool isBlank = Str::RemoveWhitespace(text).empty();
    search = isBlank ? "" : text;
    auto found = HeroSearch::Parse(search, MaxLevel(), MaxSize());
    isSearchValid = found.has_value();
    if (isBlank) data.Search.reset();
    else if (found) data.Search = std::move(found);
    return isSearchValid;
}

// --- the panel -----------------------------------------------------------------------------------------------------------

void HeroFilter::Awake() {
    parts->Bind(Owner());
    // A toggle is tied to the setting whose key equals the name of its object; others stay without
    // a handler. The captured pointer leads into data, which is only ever assigned to, so it stays
    // good after a reset or a load.
    for (auto& toggle : parts->Toggles)
        for (auto& [key, value] : data.Switches())
            if (key == toggle->Owner().Name)
                toggle->OnChange.Add(*this, [this, value](bool isOn) {
                    *value = isOn;
                    OnFilterDataChange();
                });
    Wire(parts->Level, MaxLevel());
    Wire(parts->Size, MaxSize());
    if (parts->Search)
        parts->Search->OnEndEdit.Add(*this, [this](auto& text) {
            if (TrySearch(text)) return OnFilterDataChange();
            SaveFilters();                                                  // nothing changes for the list
            RefreshInternal();
        });
    // The dropdown has to stay the last step, since a panel without one leaves here.
    if (!parts->FilterSelection) return;
    std::vector<Dropdown::Option> options;
    for (int32_t i = 1; i <= KeptFilters; i++) options.push_back({.Text = Format(Metagame().GetLocalization("heroes.filter.kept"), i)});
    parts->FilterSelection->SetOptions(std::move(options));
    parts->FilterSelection->SetValue(CurrentFilterIndex, false);
    parts->FilterSelection->OnChange.Add(*this, [this](int32_t index) {
        // LoadFilters needs the new index, as the keys it reads depend on it.
        CurrentFilterIndex = index;
        LoadFilters();
    });
}

// The limits never pass each other.
void HeroFilter::Wire(Limits& limits, int32_t most) {
    // The value is compared with what is shown, not with the player's own limit. If the own range
    // is 1 to 60 and a search shows 20 to 40, leaving the field at 20 must not turn the own 1 into
    // 20. The refresh also puts the proper number back when the typed one was clamped.
    auto change = [this](int32_t& own, int32_t shown, int32_t value) {
        if (value == shown) return RefreshInternal();                       // it may be that of the search
        own = value;
        OnFilterDataChange();
    };
    auto setLeast = [this, &limits, change](int32_t value) {
        auto shown = limits.In(data);
        // With 10 to 40 shown, 90 becomes 40. The inner max keeps the upper bound from falling
        // below 1, as std::clamp needs its bounds in order; the min in setMost does the same for
        // the other end.
        change((data.*limits.Own).Least, shown.Least, std::clamp(value, 1, std::max(shown.Most, 1)));
    };
    auto setMost = [this, &limits, change, most](int32_t value) {
        auto shown = limits.In(data);
        change((data.*limits.Own).Most, shown.Most, std::clamp(value, std::min(shown.Least, most), most));
    };
    auto bind = [this](Link<InputField>& field, int32_t widest, auto set) {
        if (!field) return;
        if (field->Placeholder) field->Placeholder->GetOrAdd<Text>().SetText(widest);
        field->OnEndEdit.Add(*this, [this, set](auto& text) {
            // Text that isn't a number is replaced by the limit in force.
            if (auto value = TryParseNumber<int32_t>(text)) set(*value);
            else RefreshInternal();
        });
    };
    bind(limits.Least, 1, setLeast);
    bind(limits.Most, most, setMost);
    if (!limits.Slider) return;
    auto &low = *limits.Slider->MinSlider, &high = *limits.Slider->MaxSlider;
    // The ranges are set before the handlers are added, so a handle moved by its new range isn't
    // taken for a choice of the player.
    low.SetRange(1, float(most));
    high.SetRange(1, float(most));
    low.OnChange.Add(*this, [setLeast](float value) { setLeast(int32_t(value)); });
    high.OnChange.Add(*this, [setMost](float value) { setMost(int32_t(value)); });
}

void HeroFilter::Show(Limits& limits, int32_t most) {
    auto range = limits.In(data);
    if (limits.Least) limits.Least->SetText(Format("{0}", range.Least), false);
    // The upper end may lie beyond what the game offers, so the field shows at most the highest
    // value.
    if (limits.Most) limits.Most->SetText(Format("{0}", std::min(range.Most, most)), false);
    if (!limits.Slider) return;
    limits.Slider->MinSlider->Set(1, false);                                // makes room for the other
    limits.Slider->MaxSlider->Set(float(range.Most), false);
    limits.Slider->MinSlider->Set(float(range.Least), false);
}

// Handlers also call this to undo input they refuse, so it writes the controls whether or not
// their setting has changed. The dropdown of kept settings isn't among them; Awake and
// SelectDefaults set it.
void HeroFilter::RefreshInternal() {
    for (auto& toggle : parts->Toggles)
        for (auto& [key, value] : data.Switches())
            if (toggle && key == toggle->Owner().Name) toggle->SetOn(*value, false);
    Show(parts->Level, MaxLevel());
    Show(parts->Size, MaxSize());
    if (parts->Search) parts->Search->SetText(search, false);
    if (parts->InvalidSearch) parts->InvalidSearch->SetActive(!isSearchValid);
}

}

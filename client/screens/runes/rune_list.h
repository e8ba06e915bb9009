#pragma once

#include "client/fwd.h"
#include "client/ui/lists/dynamic_scroll_list.h"
#include "engine/foundation/enums.h"
#include "engine/foundation/ids.h"
#include "platform/scene/routines.h"
#include "platform/ui/dropdown.h"

namespace Qor::Client {

// The runes that nobody wears, however many. It stands on a <runelist>.
class RuneList : public DynamicScrollList {
public:
    Ref<Platform::Dropdown> SortingDropdown;                                // its options are the orders
    bool ReverseSorting = false;
    void SetRuneFilter(Ref<Client::RuneFilter> panel) { filter = panel; }

    // Taps, and which rows are highlighted.
    void Init(std::function<void(RuneElement&)> onClick, std::function<bool(const Engine::RuneId&)> isMarked);
    Client::RuneFilter* RuneFilter() const { return filter.Get(); }         // its filter panel, if it has one
    // Which runes are shown.
    void SetRuneSetStat(Engine::RuneSetStat set) { Want(wanted.Set, set); }
    void SetRuneRarity(Engine::RuneRarity rarity) { Want(wanted.Rarity, rarity); }
    void SetRuneQuality(Engine::RuneQuality quality) { Want(wanted.Quality, quality); }
    void SetRuneLevel(int32_t level) { Want(wanted.Level, level); }
    void AddExcludeId(const Engine::RuneId& rune) { excluded.push_back(rune); }
    void ClearExcludeIds() { excluded.clear(); }
    // Runes that are gone stay visible until their animation.
    void AddSacrifices(std::vector<std::shared_ptr<const Engine::Rune>> runes) { sacrifices = std::move(runes); }
    void TriggerSacrifices(float delay);
    void ClearTriggeredSacrifices();

    static int64_t SortPriority(const Engine::Rune& rune, int32_t order);   // the least comes first
    void Awake() override;
    bool Populate() override;
private:
    template<class T>
    void Want(T& own, T value) {
        own = value;
        Refresh();
    }
    bool Shows(const Engine::Rune& rune) const;
    std::shared_ptr<const Engine::Rune> FindRune(const Engine::RuneId& id) const;
    Ref<Object> MakeRow(int32_t slot);
    void FillRow(Object& row, const Engine::RuneId& id);
    Routine ForgetSacrifices(float delay);

    struct {
        Engine::RuneSetStat Set = Engine::RuneSetStat::All;
        Engine::RuneRarity Rarity = Engine::RuneRarity::None;               // any, as the next two
        Engine::RuneQuality Quality = Engine::RuneQuality::InvalidQuality;
        int32_t Level = 0;
    } wanted;
    std::vector<Engine::RuneId> excluded;
    std::vector<std::shared_ptr<const Engine::Rune>> sacrifices;
    std::function<void(RuneElement&)> onClick;
    std::function<bool(const Engine::RuneId&)> isMarked;
    std::array<ItemClass<Engine::RuneId, Object>, 5> rows;                  // by the rune's slot
    Ref<Client::RuneFilter> filter;
    Platform::Running forgetting;                                           // the sacrifices
};

}

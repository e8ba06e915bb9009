#pragma once

#include "client/fwd.h"
#include "client/ui/lists/dynamic_scroll_list.h"
#include "engine/foundation/ids.h"

#include <unordered_map>

namespace Qor::Platform { class Dropdown; }

namespace Qor::Client {

struct HeroListSource {
    std::function<std::vector<Engine::HeroId>()> GetHeroes;
    std::shared_ptr<HeroLayoutCallbacks> Callbacks;
    bool AddEmpties = false;                                                // free places up to the collection's limit
    std::function<bool()> ShowLimitIncrease;                                // a last card that offers more room
    Action OnLimitIncrease;
};

// A long list of owned heroes, in the order and with the filter that the player has chosen with the screen's own tools.
class HeroCollectionList : public DynamicScrollList {
public:
    HeroCollectionList();
    ~HeroCollectionList() override;
    static void RegisterTypes(Platform::Types& types);

    // any of them may be missing
    Ref<Platform::Dropdown> SortingDropdown;
    Ref<Platform::Button> FilterButton;                                     // opens the panel
    Ref<Client::HeroFilter> FilterPanel;

    void Init(HeroListSource source);                                       // again and again: fills anew
    Client::HeroFilter* HeroFilter() const { return FilterPanel.Get(); }
    void ClearAndRefresh();                                                 // sorts anew; Refresh leaves known heroes where they are
    bool Populate() override;
private:
    struct Kinds;
    void MakeKinds();
    void WireTools();
    void ShowFilterButton();
    bool ReverseSorting() const;
    int32_t EmptyCount(size_t heroes) const;
    int64_t GetSortPriority(const Engine::HeroId& hero);
    ClientHandler& Hub() const;

    std::unique_ptr<Kinds> kinds;                                           // of rows; from the first Init on
    HeroListSource source;
    int32_t filteredCount = 0;
    std::unordered_map<Engine::HeroId, int64_t> sortPriorities;
};

}

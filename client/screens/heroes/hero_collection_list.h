#pragma once

#include "client/fwd.h"
#include "client/ui/lists/dynamic_scroll_list.h"
#include "engine/foundation/ids.h"

namespace Qor::Client {

struct HeroListSource {
    std::function<std::vector<Engine::HeroId>()> GetHeroes;
    std::shared_ptr<HeroLayoutCallbacks> Callbacks;
    bool AddEmpties = false;
    std::function<bool()> ShowLimitIncrease;
    Action OnSpecialRow;
};

// A long list of owned heroes, with its filter panel if it has one.
class HeroCollectionList : public DynamicScrollList {
public:
    void Init(HeroListSource source);                                       // again and again: fills anew
    Client::HeroFilter* HeroFilter() const;
    bool Populate() override;
};

}

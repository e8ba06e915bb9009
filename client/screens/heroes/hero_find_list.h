#pragma once

#include "client/screens/heroes/hero_search.h"
#include "client/ui/lists/dynamic_scroll_list.h"

namespace Qor::Client {

// Rows that the screen fills.
class HeroFindList : public DynamicScrollList {
public:
    void Init(std::vector<ClientHeroSearchResult> results, std::function<void(Platform::Object&,
              const ClientHeroSearchResult&)> configureItem);
    bool Populate() override;
};

}

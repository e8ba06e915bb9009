#pragma once

#include "client/screens/heroes/hero_search.h"
#include "client/ui/lists/dynamic_scroll_list.h"

namespace Qor::Client {

// Places where a hero can be found. The screen fills their rows.
class HeroFindList : public DynamicScrollList {
public:
    using Configure = std::function<void(Platform::Object& row, const ClientHeroSearchResult& result)>;
    HeroFindList();
    void Init(std::vector<ClientHeroSearchResult> results, Configure configureItem);
    bool Populate() override;
private:
    ItemClass<size_t, Platform::Object> rows;                               // by the place in the results
    std::vector<ClientHeroSearchResult> results;
    Configure configure;
};

}

#pragma once

#include "client/fwd.h"
#include "client/ui/lists/dynamic_scroll_list.h"
#include "engine/foundation/ids.h"

namespace Qor::Client {

// Kinds of heroes: recipes, active and not.
class HeroDataList : public DynamicScrollList {
public:
    using Source = std::function<std::vector<Engine::HeroDataId>()>;
    void Init(Source getHeroes, Source getMysteryHeroes, std::shared_ptr<HeroLayoutCallbacks> callbacks,
              std::shared_ptr<HeroLayoutCallbacks> mysteryCallbacks);
    static int64_t GetDefaultSortPriority(const Engine::HeroData& hero);    // stars, then index
    bool Populate() override;
};

}

#pragma once

#include "client/fwd.h"
#include "client/ui/lists/dynamic_scroll_list.h"
#include "engine/foundation/ids.h"
#include "platform/ui/dropdown.h"

namespace Qor::Client {

// Kinds of heroes: recipes, active and not. The announced ones, face down, come first.
class HeroDataList : public DynamicScrollList {
public:
    using Source = std::function<std::vector<Engine::HeroDataId>()>;
    Ref<Platform::Dropdown> SortingDropdown;                                // may be missing: by stars

    bool KeepsOrder = false;                                                // as the source has them

    HeroDataList();
    ~HeroDataList() override;
    static void RegisterTypes(Platform::Types& types);
    void Init(Source getHeroes, Source getMysteryHeroes, std::shared_ptr<HeroLayoutCallbacks> callbacks,
              std::shared_ptr<HeroLayoutCallbacks> mysteryCallbacks);
    static int64_t GetDefaultSortPriority(const Engine::HeroData& hero);    // stars, then index
    bool Populate() override;
    void Awake() override;
private:
    struct Cards;
    int64_t GetSortPriority(const Engine::HeroDataId& hero) const;
    Source getHeroes, getMysteryHeroes;
    const std::unique_ptr<Cards> heroes, mysteryHeroes;
};

}

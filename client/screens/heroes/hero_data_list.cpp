#include "client/screens/heroes/hero_data_list.h"

#include "client/missing.h"

namespace Qor::Client {

void HeroDataList::Init(Source getHeroes, Source getMysteryHeroes, std::shared_ptr<HeroLayoutCallbacks> callbacks,
                        std::shared_ptr<HeroLayoutCallbacks> mysteryCallbacks) { Missing(); }
int64_t HeroDataList::GetDefaultSortPriority(const Engine::HeroData& hero) { return Missing(); }
bool HeroDataList::Populate() { return Missing(); }

}

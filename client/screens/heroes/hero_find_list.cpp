#include "client/screens/heroes/hero_find_list.h"

#include "client/missing.h"

namespace Qor::Client {

void HeroFindList::Init(std::vector<ClientHeroSearchResult> results, std::function<void(Platform::Object&,
                        const ClientHeroSearchResult&)> configureItem) { Missing(); }
bool HeroFindList::Populate() { return Missing(); }

}

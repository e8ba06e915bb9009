#include "client/screens/heroes/hero_collection_list.h"

#include "client/missing.h"

namespace Qor::Client {

void HeroCollectionList::Init(HeroListSource source) { Missing(); }
Client::HeroFilter* HeroCollectionList::HeroFilter() const { return Missing(); }
bool HeroCollectionList::Populate() { return Missing(); }

}

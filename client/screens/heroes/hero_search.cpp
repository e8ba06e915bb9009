#include "client/screens/heroes/hero_search.h"

#include "client/missing.h"

namespace Qor::Client {

std::vector<ClientHeroSearchResult> SearchHero(Engine::QorGame& game, const Engine::HeroDataId& hero) { return Missing(); }

}

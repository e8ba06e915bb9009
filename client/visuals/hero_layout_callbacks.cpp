#include "client/visuals/hero_layout_callbacks.h"

#include "client/missing.h"

namespace Qor::Client {

HeroLayoutCallbacks::HeroLayoutCallbacks(Engine::Metagame& metagame) { Missing(); }
HeroLayoutCallbacks_hero::HeroLayoutCallbacks_hero(Engine::Metagame& metagame) : HeroLayoutCallbacks(metagame) {}
HeroLayoutCallbacks_herodata::HeroLayoutCallbacks_herodata(Engine::Metagame& metagame) : HeroLayoutCallbacks(metagame) {}
HeroLayoutCallbacks_monster::HeroLayoutCallbacks_monster(Engine::Metagame& metagame) : HeroLayoutCallbacks(metagame) {}

}

#pragma once

#include "engine/foundation/hero_source.h"
#include "engine/game/rule_engine.h"

namespace Qor::Engine {

// Where a hero can be found: dungeons, summons, shops, events, crafting.
class HeroSearchEngine : public RuleEngine {
public:
    using RuleEngine::RuleEngine;

    std::vector<HeroSourceInfo> FindHeroSources(const HeroDataId& hero);
};

}

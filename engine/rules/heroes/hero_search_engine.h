#pragma once

#include "engine/game/rule_engine.h"
#include "engine/rules/heroes/hero_source.h"

namespace Qor::Engine {

// Where a hero can be found: dungeons, summons, shops, events, crafting.
class HeroSearchEngine : public RuleEngine {
public:
    using RuleEngine::RuleEngine;

    std::vector<HeroSourceInfo> FindHeroSources(const HeroDataId& hero);
};

}

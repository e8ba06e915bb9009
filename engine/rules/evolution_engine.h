#pragma once

#include "engine/game/rule_engine.h"

#include <functional>

namespace Qor::Engine {

// A hero of the highest level becomes its next form by giving up other heroes.
class EvolutionEngine : public RuleEngine {
public:
    using RuleEngine::RuleEngine;

    // False when it stopped at a warning about the party; true also when it stopped for another reason, which it has told.
    bool TryEvolve(const HeroId& hero, const std::vector<std::vector<HeroId>>& sacrifices, std::function<void()> callback,
                   bool forcePartyRemove = false);
};

}

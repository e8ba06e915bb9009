#pragma once

#include "engine/game/rule_engine.h"

#include <functional>

namespace Qor::Engine {

// A hero of the highest level becomes its next form by giving up other heroes: for each material a group of them.
class EvolutionEngine : public RuleEngine {
public:
    using RuleEngine::RuleEngine;

    // False when it stopped at a warning about the party; true also when it stopped for another reason, which it has told.
    bool TryEvolve(const HeroId& hero, const std::vector<std::vector<HeroId>>& sacrifices, std::function<void()> callback,
                   bool forcePartyRemove = false);
private:
    std::shared_ptr<InfoEvent> WhyNotEvolve(const Hero& hero, const std::vector<std::vector<HeroId>>& sacrifices) const;
    std::shared_ptr<InfoEvent> WhatIsMissing(const Hero& hero) const;
    std::vector<Party> OverloadedParties(const Hero& hero, const std::vector<Party>& parties) const;       // once it has evolved
    void LeaveParties(const Hero& hero);
    void EvolveHero(Hero& hero, const std::vector<std::vector<HeroId>>& sacrifices, const Econ& econ);
};

}

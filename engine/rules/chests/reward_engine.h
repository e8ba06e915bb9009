#pragma once

#include "engine/game/rule_engine.h"

namespace Qor::Engine {

// Gives everything that a reward of the configuration holds, in a fixed order.
class RewardEngine : public RuleEngine {
public:
    using RuleEngine::RuleEngine;

    struct Claim {
        std::vector<Elements> ScrollElements;                               // taken in turn; the reward's own when it is empty
        Engine::HeroSource HeroSource = Engine::HeroSource::Unknown;
        Engine::Econ Econ;
        std::shared_ptr<OpenRewardChestEvent>* ChestEvent = nullptr; // receives the opening of the reward's chest, for the caller to post
    };
    ClaimRewardResult ClaimRewards(const RewardData& reward, const Claim& claim);
    HeroDataId GetExpMaterialId(Rarity rarity, Elements element) const;
    HeroDataId GetEvolveMaterialId(Rarity rarity, Elements element) const;
private:
    void GiveScrolls(const RewardData& reward, const std::vector<Elements>& elements, const Econ& econ);
    void GiveRunes(const RewardData& reward, const Econ& econ);
};

}

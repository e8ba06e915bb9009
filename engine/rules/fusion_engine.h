#pragma once

#include "engine/foundation/noise.h"
#include "engine/game/rule_engine.h"

namespace Qor::Engine {

// What a fusion did to the hero.
struct HeroFuseData {
    Engine::HeroId HeroId;
    int32_t PreviousLevel = 0, Level = 0;
    int32_t PreviousExperience = 0, Experience = 0;
    int32_t ExperienceGained = 0;
    int32_t Multiplier = 0;                                                 // the luck of the draw
};

// Heroes fed to a hero give it experience; selling heroes and upgrading their skills.
class FusionEngine : public RuleEngine {
public:
    explicit FusionEngine(Engine::Metagame& metagame);

    struct Judgement {                                                      // why something is not allowed
        bool Allowed = true;
        std::string ReasonId, Reason;
        std::shared_ptr<InfoEvent> Notification;
        explicit operator bool() const { return Allowed; }
    };
    int32_t GetFuseCost(const HeroId& target, const std::vector<HeroId>& sacrifices) const;
    Judgement IsValidFuseTarget(const HeroId& target) const;
    Judgement IsValidFuseSacrifice(const HeroId& sacrifice) const;
    Judgement CanFuse(const HeroId& target, const std::vector<HeroId>& sacrifices) const;
    std::optional<HeroFuseData> TryFusion(const HeroId& target, const std::vector<HeroId>& sacrifices);

    bool CanSellHero(const HeroId& hero) const;
    std::optional<int32_t> TrySellHeroes(const std::vector<HeroId>& heroes);        // the gold gained
    int32_t SellHero(const HeroId& hero);
    bool UpgradeSkill(const HeroId& hero, bool combo);
private:
    RandomState random;
};

}

#pragma once

#include "engine/game/rule_engine.h"

namespace Qor::Engine {

// What heroes fed to a hero did to it, and where the screen that shows it goes back to.
struct HeroFuseData {
    Engine::HeroId HeroId;
    std::vector<Engine::HeroId> ConsumeHeroIds;                             // empty for heroes that others donated
    std::vector<HeroDataId> ConsumeHeroDataIds;                             // those, with their levels
    std::vector<int32_t> ConsumeHeroLevels;
    int32_t InitialExperience = 0, ExperienceGained = 0, LevelsGained = 0;
    float SuccessMultiplier = 1;                                            // the luck of the draw
    bool ResultsOnly = false;
    ScreenType ReturnScreen = ScreenType::HeroCollection;
    int32_t ReturnScreenTab = 1;
};

// Heroes fed to a hero give it experience; selling heroes and upgrading their skills.
class FusionEngine : public RuleEngine {
public:
    using RuleEngine::RuleEngine;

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
    bool CanFuse(const HeroId& target, const std::vector<HeroId>& sacrifices, bool notifyWhyNot) const;      // tells the player, if asked to
    float GetRandomSuccessMultiplier(const HeroId& target) const;           // the same until its level or experience changes
    std::optional<HeroFuseData> TryFusion(const HeroId& target, const std::vector<HeroId>& sacrifices);

    bool CanSellHero(const HeroId& hero) const;
    std::optional<int32_t> TrySellHeroes(const std::vector<HeroId>& heroes);        // the gold gained
    int32_t SellHero(const HeroId& hero);
    bool UpgradeSkill(const HeroId& hero, bool combo);
};

}

/*
 * Answers what a hero's awaken slots can take, and carries out the awakening, its revert and its
 * acceptance. The queries change nothing; TryAwakenHeroSkill and TryRevertAwakenHeroSkill alter
 * the hero and send a request, so either can change what the queries say. A revert or acceptance
 * makes sense only after an awakening. The class adds no data members: the skills and the one old
 * skill that can come back live on the hero, and the waiting callback lives in the metagame.
 */
#pragma once

#include "core/routine.h"
#include "engine/foundation/noise.h"
#include "engine/game/rule_engine.h"

#include <functional>

namespace Qor::Engine {

// Sacrifices that are listed although they don't fit.
struct AwakenAllowances {
    // Rarity lets through a material for another star level, Status a reinforcing or converting
    // hero for a slot without a skill, and Rank a reinforcing one for a skill that is already high
    // enough. With the defaults all three are turned down.
    bool Rarity = false, Rank = false, Status = false;
};

// Awakening: skills that a hero draws from pools by giving up other heroes.
class AwakenEngine : public RuleEngine {
public:
    using RuleEngine::RuleEngine;

    static int32_t AwakenSkillStarRequirement(int32_t slot);
    int32_t GetAwakenGoldCost(int32_t slot) const;
    AwakenStatus HeroAwakenStatus(const HeroId& hero, int32_t slot) const;
    std::string GetHeroAwakenSkillPool(const HeroId& hero, int32_t slot) const;                       // empty when none is open
    const std::vector<AwakenSkillDataId>* GetAwakenSkillPool(const std::string& pool) const;           // null for an unknown one
    static std::string GetAwakenSkillPoolName(const std::string& pool);
    static std::string GetAwakenSkillPoolDescription(const std::string& pool);
    struct AwakenSkill { AwakenSkillDataId Id; AwakenRank Rank; };
    std::optional<AwakenSkill> TryGetHeroAwakenPreviousSkill(const HeroId& hero, int32_t slot) const;
    AwakenSacrificeType GetAwakenSacrificeType(const HeroDataId& target, int32_t slot, const HeroDataId& sacrifice,
                                               bool allowInvalidRarity = false) const;
    bool IsHeroValidAwakenSacrifice(const HeroId& target, int32_t slot, const HeroId& sacrifice, AwakenAllowances invalid = {}) const;
    std::pair<HeroDataId, AwakenSacrificeType> FirstValidAwakenSacrificeType(const HeroId& target, int32_t slot) const;
    std::optional<HeroDataId> TryGetAwakenMaterialId(int32_t stars) const;
    std::optional<HeroDataId> TryGetAwakenConvertId(int32_t stars) const;
    std::optional<HeroDataId> TryGetAwakenReinforceId(int32_t stars) const;
    std::optional<HeroDataId> TryGetAwakenReinforceId(int32_t stars, AwakenRank rank) const;
    std::optional<HeroDataId> TryGetAwakenSelfSacrificeId(const HeroDataId& kind, int32_t stars) const;
    int32_t AwakenMaterialsOwned(const HeroId& hero, const HeroDataId& material) const;
    int32_t GetHeroAvailableAwakenSkillCount(const HeroId& hero) const;
    int32_t GetHeroAvailableAwakenSkillCount(const HeroId& hero, int32_t slot) const;
    int32_t CountAwakenSkills(const AwakenSkillDataId& skill, AwakenRank rank) const;

    // The callback may be empty. It gets false during the call when the awakening is refused, and
    // otherwise true once the server has answered.
    bool TryAwakenHeroSkill(const HeroId& hero, int32_t slot, const HeroId& sacrifice, int32_t trackingInstance,
                            std::function<void(bool)> callback);
    bool TryRevertAwakenHeroSkill(const HeroId& hero, int32_t trackingInstance);
    bool TryAcceptAwakenHeroSkill(const HeroId& hero, int32_t slot, int32_t trackingInstance);
    Routine AwakenHeroResponse(const Engine::AwakenHeroResponse& action);
private:
    std::vector<AwakenSkillDataId> Candidates(const Hero& hero, int32_t slot) const;                   // without the skill that it has
    std::string_view WhyNotAwaken(const Hero& hero, int32_t slot, const HeroId& sacrifice) const;      // a notification; empty when it can
    // Relies on WhyNotAwaken having found no objection. It takes neither the gold nor the
    // sacrifice; the caller does that.
    void ApplySacrifice(Hero& hero, int32_t slot, AwakenSacrificeType type, const QorNoise& noise);
};

}

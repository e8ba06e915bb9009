#pragma once

#include "core/ordered_map.h"
#include "engine/game/rule_engine.h"

#include <functional>

namespace Qor::Engine {

// Every hero that the rules know, by id: the player's, rewards not yet claimed, friends', opponents'. Stays to the end of the
// login; a sold hero too, since dialogs may still show it.
class HeroEngine : public RuleEngine {
public:
    explicit HeroEngine(Engine::Metagame& metagame);
    ~HeroEngine();

    Hero& GetHero(const HeroId& hero);                                      // throws for an id it does not know
    const Hero& GetHero(const HeroId& hero) const;
    Hero* TryGetHero(const HeroId& hero);                                   // null for an id it does not know
    bool HasHero(const HeroId& hero) const;
    Hero& Add(Hero hero);                                                   // in place of an older one of the same id

    // --- new heroes ---
    HeroId CreateHero(const HeroDataId& kind, int32_t level);               // the player's next one, not yet collected
    HeroId CreateRewardHero(const HeroDataId& kind, int32_t level);
    HeroId RewardHero(const HeroDataId& kind, int32_t level, HeroSource source, const Econ& econ);     // created and collected
    HeroId ClaimRewardedHero(const HeroId& reward, HeroSource source, const Econ& econ);               // its id in the collection

    // --- kinds, forms, costs ---
    int32_t GetHeroCost(const HeroId& hero) const;
    int32_t GetMaxHeroCost();
    int32_t GetHeroMaxLevel(const HeroId& hero) const;
    int32_t GetHeroMaxLevel(const HeroDataId& kind, int32_t stars) const;
    std::vector<HeroDataId> GetHeroAllForms(const HeroDataId& kind, bool sort) const;
    HeroDataId GetMaxFormHeroDataId(const HeroDataId& kind) const;
    int32_t GetHeroMaxStars(const HeroDataId& kind) const;
    std::string GetHeroCardType(const HeroDataId& kind) const;
    bool HeroIsAwakenMaterial(const HeroDataId& kind) const;
    bool HeroIsAwakenNormalMaterial(const HeroDataId& kind) const;
    bool HeroIsAwakenReinforceMaterial(const HeroDataId& kind) const;
    bool HeroIsAwakenConvertMaterial(const HeroDataId& kind) const;
    bool HeroIsSummonOnly(const HeroDataId& kind) const;
    HeroDataId GetDummyHeroDataId() const;

    // --- power (hero_engine_power.cpp) ---
    int32_t GetHeroPower(const HeroId& hero) const;
    int32_t GetPartyPower(const std::vector<HeroId>& heroes, bool guildBossEvent) const;
    int32_t GetTotalHealth(PartyType party, bool isPvP) const;
    int32_t GetTotalDefense(PartyType party, bool isPvP) const;
    int32_t GetTotalRecovery(PartyType party, bool isPvP) const;
    int32_t GetTotalAttack(PartyType party, Elements element, bool isPvP) const;

    // --- abilities, scrolls, badges (hero_engine_skills.cpp) ---
    const AbilityData* GetHeroComboAbility(const HeroId& hero) const;       // null when it has none
    ScrollType GetHeroAbilityScrollType(const HeroId& hero) const;
    int32_t GetHeroAbilityUpgradeScrollRequirement(const HeroId& hero) const;
    int32_t GetHeroAvailableSkillUpgradeCount(const HeroId& hero) const;
    int32_t GetHeroAvailableComboSkillUpgradeCount(const HeroId& hero) const;
    using SacrificeTest = std::function<bool(const HeroId& hero, HeroSacrificeType type)>;
    bool HeroEvolveAvailable(const HeroId& hero, const SacrificeTest& isValidSacrifice) const;
    int32_t HeroMarkerCount(const HeroId& hero, const SacrificeTest& isValidSacrifice) const;
    int32_t GetHeroAvailableRuneSlotCount(const HeroId& hero, int32_t slot = -1) const;

    void SetHeroSeen(const HeroId& hero);
    void SetAllHeroesSeen();
    void SetHeroFavorite(const HeroId& hero);
private:
    OrderedMap<HeroId, Hero> heroes;
    int32_t maxHeroCost = -1;
};

}

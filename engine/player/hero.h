#pragma once

#include "engine/foundation/enums.h"
#include "engine/foundation/ids.h"
#include "engine/fwd.h"

#include <array>
#include <memory>
#include <optional>
#include <string>
#include <vector>

namespace Qor::Engine {

class QorNoise;

// One hero: the player's, a reward, a friend's or an opponent's. Its stats are worked out at each call from its kind, level,
// alignment and runes.
class Hero {
public:
    static constexpr int32_t RuneSlots = 5;
    static constexpr int32_t AwakenSlots = 3;
    static inline const HeroAlignmentDataId NeutralAlignment{"ha1"};
    using RuneSet = std::array<std::shared_ptr<Rune>, RuneSlots>;           // null where a slot is empty

    Hero(const QorConfig& conf, const HeroId& id, const HeroDataId& kind, int32_t level);

    static HeroId CreateId(int32_t runningId);
    static QorNoise CreateNoise(const PlayerId& player, const HeroId& hero);
    static HeroAlignmentDataId PickAlignment(const HeroDataId& kind, const QorConfig& conf, const QorNoise& noise);
    static HeroAlignmentDataId PickRandomAlignment(const HeroDataId& kind, const QorConfig& conf, const QorNoise& noise);
    static Hero CreatePlayerHero(const QorConfig& conf, const HeroId& id, const HeroDataId& kind, int32_t level, const QorNoise& noise);
    static Hero CreatePlayerHero(const QorConfig& conf, const HeroId& id, const Hero& source);                  // a claimed reward
    static Hero LoadPlayerHero(const QorConfig& conf, const Pb::Game::CollectedHeroState& state);
    static Hero CreateRewardHero(const QorConfig& conf, const HeroId& id, const HeroDataId& kind, int32_t level, const QorNoise& noise);
    static Hero LoadRewardHero(const QorConfig& conf, const Pb::Game::CollectedHeroState& state);
    // Heroes of other players have ids that never come again.
    static Hero CreateFriendHero(Engine::Metagame& metagame, const Pb::Game::PvPHero& hero);
    static Hero CreatePvPHero(Engine::Metagame& metagame, const Pb::Game::PvPHero& hero);
    static Hero CreatePvPHero(const QorConfig& conf, const HeroDataId& kind, int32_t level, int32_t abilityLevel, int32_t comboAbilityLevel);

    HeroId Id;
    Engine::HeroDataId HeroDataId;
    bool IsNew = false;
    bool IsFavorite = false;
    bool CanBeCollected = false;
    bool IsReward = false;                                                  // won and not claimed yet
    int32_t Level;
    int32_t Experience = 0;                                                 // towards the next level
    HeroAlignmentDataId AlignmentDataId;
    std::shared_ptr<Pb::Game::AwakenState> AwakenState;                     // shared with the record it came from; null when never awakened

    const Engine::HeroData& HeroData() const;
    std::string Name() const;
    std::string Description() const;
    Engine::Rarity Rarity() const;
    Engine::Elements Elements() const;
    Engine::AttackType AttackType() const;
    const HeroAlignmentData& AlignmentData() const;                         // the neutral one for those that only a later game knows
    const HeroLevelProgressionData& GetHeroLevelProgressionData(int32_t level) const;
    const HeroLevelProgressionData& CurrentHeroProgressionData() const { return GetHeroLevelProgressionData(Level); }

    // --- levels ---
    int32_t GetMaxLevel() const;
    int32_t GetMaxLevel(int32_t stars) const;
    bool IsMaxLevel() const;
    bool TryGainLevel(int32_t currentMaxLevel);
    int32_t TryGainLevels(int32_t currentMaxLevel);                         // the levels gained
    int32_t GiveExp(int32_t experience, int32_t currentMaxLevel);           // the levels gained

    // --- stats (hero_stats.cpp) ---
    int32_t BaseHealth() const;                                             // at the hero's level, without runes
    int32_t BaseAttack() const;
    int32_t BaseDefence() const;
    int32_t BaseRecovery() const;
    int32_t HealthAtLevel(int32_t level) const;
    int32_t AttackAtLevel(int32_t level) const;
    int32_t DefenceAtLevel(int32_t level) const;
    int32_t RecoveryAtLevel(int32_t level) const;
    int32_t Health() const;                                                 // with runes
    int32_t Attack() const;
    int32_t Defence() const;
    int32_t Recovery() const;
    int32_t ArmorPenetration() const;
    int32_t BaseCriticalChance() const;
    int32_t CriticalChance() const;
    int32_t BaseCriticalDamage() const;
    int32_t CriticalMult() const;
    int32_t BaseDodge() const;
    int32_t DodgeChance() const;
    int32_t BaseAccuracy() const;
    int32_t Accuracy() const;
    int32_t BaseReflect() const;
    int32_t ReflectChance() const;
    int32_t BaseDestroy() const;
    int32_t DestroyChance() const;
    int32_t BaseLeech() const;
    int32_t LeechChance() const;
    int32_t CalculateCurrentStat(int32_t min, int32_t max) const;
    int32_t CalculateStat(int32_t min, int32_t max, int32_t level) const;

    // --- runes ---
    RuneSet Runes() const { return runes; }                                 // a copy: runes may come and go while it is walked
    void EquipRune(std::shared_ptr<Rune> rune, int32_t slot);
    void UnequipRune(int32_t slot);
    void UnequipRune(const RuneId& rune);
    std::shared_ptr<Rune> GetRuneInSlot(int32_t slot) const;

    // --- skills (hero_skills.cpp) ---
    AbilityDataId AbilityId() const;                                        // empty for a hero without one
    AbilityDataId GetComboAbilityId() const;
    const AbilityData& Ability() const;                                     // one without effect where there is none
    const AbilityData& ComboAbility() const;
    int32_t AbilityLevel() const { return abilityLevel; }
    void SetAbilityLevel(int32_t level);                                    // kept within what the ability has
    int32_t ComboAbilityLevel() const { return comboAbilityLevel; }
    void SetComboAbilityLevel(int32_t level);
    bool TryUpgradeAbility();
    bool TryUpgradeComboAbility();
    int32_t GetAbilityUpgradeScrollRequirement() const;
    int32_t GetComboAbilityUpgradeScrollRequirement() const;
    int32_t GetAbilityTokenRequirement() const;
    int32_t GetComboAbilityTokenRequirement() const;
    int32_t GetAbilityNextLevelTokenRequirement() const;
    int32_t GetComboAbilityNextLevelTokenRequirement() const;
    std::optional<ScrollType> GetAbilityOverrideScrollType() const;
    int32_t GetAbilityDamagePct() const { return GetAbilityDamagePct(abilityLevel); }
    int32_t GetAbilityDamagePct(int32_t level) const;
    int32_t GetAbilityHeal() const { return GetAbilityHeal(abilityLevel); }
    int32_t GetAbilityHeal(int32_t level) const;
    int32_t GetAbilityShieldPct() const { return GetAbilityShieldPct(abilityLevel); }
    int32_t GetAbilityShieldPct(int32_t level) const;
    int32_t GetComboAbilityDamagePct() const { return GetComboAbilityDamagePct(comboAbilityLevel); }
    int32_t GetComboAbilityDamagePct(int32_t level) const;
    int32_t GetComboAbilityHeal() const { return GetComboAbilityHeal(comboAbilityLevel); }
    int32_t GetComboAbilityHeal(int32_t level) const;
    int32_t GetComboAbilityShieldPct() const { return GetComboAbilityShieldPct(comboAbilityLevel); }
    int32_t GetComboAbilityShieldPct(int32_t level) const;

    // --- awakening and evolution (hero_skills.cpp) ---
    const Pb::Game::AwakenSkillState* GetAwakenSkillState(int32_t slot) const;      // slots 0 to 2; null when it is empty
    AwakenSkillDataId GetAwakenSkillId(int32_t slot) const;
    AwakenRank GetAwakenSkillRank(int32_t slot) const;
    std::shared_ptr<const AwakenSkillData> GetAwakenSkillData(int32_t slot) const;  // null when it is empty
    std::vector<std::shared_ptr<const AwakenSkillData>> GetAllAwakenSkillDatas() const;
    int32_t Cost() const;                                                   // in a party
    std::optional<Engine::HeroDataId> TryGetNextFormData() const;
    std::optional<Engine::HeroDataId> TryGetPreviousFormData() const;
    int32_t EvolveCost() const;
    int32_t EvolveCurrencyCost() const;
    int32_t PremiumEvolveCurrencyCost() const;
    void Evolve(const Engine::HeroDataId& newKind);

    // --- what others get for it ---
    int32_t SellPrice() const;
    int32_t GetFusionExp() const;
    std::string ToString() const;
private:
    const QorConfig* conf;
    RuneSet runes;
    int32_t abilityLevel = 1, comboAbilityLevel = 1;

    int32_t WithRunes(RuneStat stat, int32_t base) const;
};

}

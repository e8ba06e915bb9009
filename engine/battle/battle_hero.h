#pragma once

#include "engine/config/ability_data.h"
#include "engine/foundation/enums.h"
#include "engine/foundation/hand.h"
#include "engine/foundation/ids.h"
#include "engine/foundation/noise.h"
#include "engine/fwd.h"

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <vector>

namespace Qor::Engine {

class BattleState;
struct StandBlows;
enum class Stat;

// An ability as a unit has it at its level.
struct LeveledAbility {
    AbilityDataId Id;
    const AbilityData* Data = nullptr;                                      // null when the unit has none
    int32_t Level = 0, TokenRequirement = 0;
    int32_t DamagePct = 0, Heal = 0, ShieldPct = 0;
};

// The stats that a unit has at the start of a battle.
struct BaseStats {
    int32_t Health = 0, Attack = 0, Defence = 0, Recovery = 0;
    int32_t Dodge = 0, Accuracy = 0, CriticalChance = 0, CriticalDamage = 0, Reflect = 0, Destroy = 0, Leech = 0;
    int32_t ArmorPenetration = 0;
};

// A stat as it is now, and how far that lies from the usual one, in per cent.
struct BoostedStat { int32_t Value, ActiveBoost; };

// How long a status lasts, what it is worth, and after how many turns that begins to count.
struct StatusTerms { int32_t Turns = 0, Value = 0, SkipTurns = 0; };

// What strikes a hero.
struct Injury {
    int32_t Amount = 0;
    Engine::Hand Hand;
    bool AllowDefence = true;
    Traits MonsterTraits = Traits::None;
    int32_t MonsterStars = 0;
    int32_t ArmorPenetration = 0;
    Elements DamageElements = Elements::None;
    bool IgnoreTraits = false, IgnoreElements = false;
};

// A hero of the party in one run. Operations that return an event leave posting it to the caller, unless they say otherwise.
class BattleHero {
public:
    BattleHero(BattleEngine& battle, const Hero& hero, const QorNoise& noise);
    static BattleHeroId GenId(const HeroId& hero);

    const BattleHeroId Id;
    const HeroId BaseHeroId;
    const Engine::HeroData& HeroData;
    const int32_t Level;
    BaseStats Base;
    LeveledAbility Ability, ComboAbility;
    std::vector<std::shared_ptr<const AwakenSkillData>> AwakenSkills;
    int32_t AwakenInitialSkillEnergy = 0;

    Engine::Elements Elements() const;
    Engine::AttackType AttackType() const;
    int32_t GetMaxHealth() const;
    std::vector<std::shared_ptr<const AwakenSkillData>> AffectingPassiveAwakenSkills() const;
    std::vector<std::shared_ptr<const AwakenSkillData>> AffectingActiveAwakenSkills() const;
    void ApplyInitialAwakenSkills();
    void PostInit();                                                        // posts that it has entered, once
    void SetActiveLeaderSkill(const SkillDataId& skill, int32_t expiryTurn);
    void SetActiveFriendSkill(const SkillDataId& skill, int32_t expiryTurn);
    void Activate();
    void Inactivate();
    void BeforeTurn();
    std::shared_ptr<HeroHealedEvent> HealHeroBeforeRoom();                  // null when nothing is healed
    struct TokensAdded {
        std::shared_ptr<HeroTokensAddedEvent> Tokens;
        std::shared_ptr<HeroComboTokensAddedEvent> ComboTokens;
    };
    TokensAdded GiveTokensBeforeRoom();
    TokensAdded AddTokens(int32_t count, bool byOthers = false);            // posted silently; some abilities can't be charged by others

    // --- stats with boosts (hero_stats.cpp) ---
    int32_t Dodge() const;
    int32_t Accuracy() const;
    int32_t CriticalChance() const;
    int32_t CriticalDamage() const;
    int32_t Reflect() const;
    int32_t Destroy() const;
    int32_t Leech() const;
    int32_t GetDefence(const Hand& hand) const;
    int32_t GetRecovery(const Hand& hand) const;
    BoostedStat GetDefenceAndBoost(const BattleState& state, const Hand& hand) const;
    BoostedStat GetRecoveryAndBoost(const BattleState& state, const Hand& hand) const;

    int32_t GetSpecialAbilityStrength(const Hand& hand) const;
    BoostedStat GetSpecialAbilityStrengthAndBoost(const BattleState& state, const Hand& hand) const;

    // --- melee (hero_melee.cpp) ---
    bool CanMeleeAttack(const Hand& hand) const { return CanMeleeAttack(State(), hand); }
    bool CanMeleeAttack(const BattleState& state, const Hand& hand) const;
    bool CanDoAreaAttack(const Hand& hand) const;
    int32_t GetMeleeAttackStrength(const Hand& hand) const { return GetMeleeAttackStrength(State(), hand); }
    int32_t GetMeleeAttackStrength(const BattleState& state, const Hand& hand) const;                  // 0 without cards
    int32_t GetShownStrength(const Hand& hand) const;                       // against nobody in particular, as the player reads it
    int32_t GetPlainMeleeAttackStrength(const Hand& hand) const;            // without what combos and elements add
    int32_t GetMeleeComboMultiplier(const Hand& hand) const;                // per cent
    int32_t GetMeleeComboBonus(const Hand& hand) const;
    int32_t GetMeleeElementMultiplier(const Hand& hand) const;              // per cent
    int32_t GetMeleeElementBonus(const Hand& hand) const;
    static int32_t GetManaMultiplier(int32_t handTotal);                    // per cent
    std::shared_ptr<UseMeleeEvent> MeleeAttack(const Hand& hand, BattleMonster& target, StandBlows& blows);
    Blow NewBlow(const BattleMonster& target, int32_t strength, const Hand& hand) const;       // also for abilities

    // --- tokens, statuses, items, damage taken (hero_statuses.cpp) ---
    bool HasEnoughTokens() const;
    bool HasEnoughComboTokens() const;
    bool GainsTokens() const;                                               // if somebody gives him some
    std::shared_ptr<HeroTokensAddedEvent> AddToken(int32_t count);          // null for the cursed; a loss may go below 0
    std::shared_ptr<HeroComboTokensAddedEvent> AddComboToken(int32_t count);
    std::shared_ptr<HeroStatusChangeEvent> AddStatus(ActorStatus statuses, StatusTerms terms, const Hand& hand);
    std::shared_ptr<HeroStatusChangeEvent> ApplyStatusWithTrait(ActorStatus statuses, StatusTerms terms, const Hand& hand);   // null when resisted
    std::shared_ptr<HeroStatusChangeEvent> RemoveStatus(ActorStatus statuses, const Hand& hand);
    std::shared_ptr<HeroStatusChangeEvent> ResetStatuses(const Hand& hand); // null without any
    bool CanApplyItem(const ItemData& item) const;
    std::shared_ptr<ItemAppliedToHeroEvent> ApplyItem(const ItemData& item);
    int32_t BoostStrength(const BattleState& state, const BattleMonsterId& target, int32_t strength, Engine::Elements damage) const;
    int32_t ApplyReceivedDamageReduction(int32_t damage, Engine::Elements damageElements) const;
    int32_t Hurt(const Injury& injury);                                     // the damage done to the party

    // --- abilities (hero_readiness.cpp, hero_cast.cpp) ---
    std::string GetAbilityStringIdentifier() const;
    std::string GetComboAbilityStringIdentifier() const;
    bool CanUseSpecialAbility(const Hand& hand) const;
    bool CanUseComboAbility(const Hand& hand) const;                        // its own part of a combo
    AbilityUseState GetSpecialAbilityUseState(const Hand& hand) const;
    AbilityUseState GetComboAbilityUseState(const Hand& hand) const;
    bool HasUsableCombo() const;
    bool CanUseCombo(const Hand& hand) const;
    struct Targets {
        std::vector<BattleMonster*> Monsters, SecondaryMonsters;
        std::vector<BattleHero*> Heroes, SecondaryHeroes;
    };
    void UseSingleSpecialAbility(const Hand& hand, Targets targets, const QorNoise& noise);            // posts what happens
    std::vector<BattleHeroId> UseComboAbility(const Hand& hand, Targets targets, const QorNoise& noise);       // the casters

private:
    const BattleState& State() const;
    bool Has(ActorStatus status) const;
    SkillData::Moment MomentOf(const BattleState& state, const Hand* hand) const;
    int32_t CalcStat(Stat stat) const;
    struct Percentage { int32_t Passive, Now; };                            // of a base stat
    struct States { const BattleState &Now, &Stacks, &Lowering; };          // where skill stacks and decreases are read
    Percentage GetPercentage(Stat stat, const Hand& hand, const States& states) const;
    int32_t BurntDefence(int32_t percentage, const BattleState& state) const;
    int32_t StrengthOfBattle(int32_t strength) const;
    int32_t GetPlainMeleeAttackStrength(const BattleState& state, const Hand& hand) const;
    std::shared_ptr<HeroStatusChangeEvent> StatusChange(ActorStatus before, const Hand& hand) const;
    bool CanUse(const std::string& identifier, const Hand& hand) const;
    std::optional<AbilityUseState> CardHindrance(const AbilityData* ability, const std::string& identifier, const Hand& hand) const;
    template<class Test>
    bool TestComboHeroes(Test&& test) const;
    BattleHeroId FindComboCasterId(const std::vector<HeroDataId>& group) const;
    std::vector<BattleHeroId> FindComboCasters() const;

    BattleEngine& battle;
    const BaseStats levelValues;                                            // at the hero's level, without runes
    RandomState random;
    bool postInited = false;
};

}

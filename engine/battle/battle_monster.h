#pragma once

#include "engine/battle/battle_hero.h"
#include "engine/foundation/enums.h"
#include "engine/foundation/ids.h"
#include "engine/foundation/noise.h"
#include "engine/fwd.h"

#include <map>
#include <memory>
#include <optional>
#include <string>
#include <vector>

namespace Qor::Engine {

struct OverrideMonsterData;
struct StatParts;
struct TraitDamage;

// One blow on a monster.
struct Blow {
    int32_t Strength = 0, HealAmount = 0;
    int32_t ArmorPenetration = 0, CriticalChance = 0, CriticalMult = 0, Accuracy = 0, DestroyChance = 0;
    AttackEffectiveness Effectiveness = AttackEffectiveness::Neutral;
    Elements Element = Elements::None;
    Traits HeroTraits = Traits::None;
    int32_t HeroStars = 0;
    bool IgnoreElementsAndDefence = false;
    bool WasSkillAttack = false;
    StandBlows* Blows = nullptr;                                            // during a stand
    bool IsCovered = false;                                                 // by a PvP shield that was there when the stand began
    bool AllowEnrage = true, AllowCritical = true, AllowDodge = true, AllowDefence = true;
    bool ForceCritical = false;
    bool DidAttemptDamage = true;
    Traits BlockedTraits = Traits::None;
    Elements AffectingElements = Elements::None;
};

// A status that an ability took from somebody and passes on: what is left of it.
struct PassedStatus { int32_t Value, TurnsLeft, TurnsElapsed; };
using StatusOverride = std::map<ActorStatus, PassedStatus>;

// A monster of a room, or a hero of the opponent's party in a PvP battle.
class BattleMonster {
public:
    struct Place {
        BattleMonsterId Id;
        int32_t Index = 0;                                                  // in its room
        bool SpawnImmediately = true;
        std::shared_ptr<const OverrideMonsterData> Override;
    };
    BattleMonster(BattleEngine& battle, const MonsterDataId& kind, std::shared_ptr<const Engine::MonsterData> data, const QorNoise& noise, Place place);

    const BattleMonsterId Id;
    const int32_t Index;
    const Engine::MonsterDataId MonsterDataId;
    const std::shared_ptr<const Engine::MonsterData> MonsterData;
    BaseStats Base;                                                         // Attack is its area strength
    std::vector<std::shared_ptr<const AwakenSkillData>> AwakenSkills;
    int32_t AwakenInitialSkillEnergy = 0;
    int32_t DeathSorting;                                                   // the order of deaths; the largest number while it lives
    bool HasDied = false;                                                   // its death has taken its course

    std::vector<std::shared_ptr<const AwakenSkillData>> AffectingPassiveAwakenSkills() const;
    std::vector<std::shared_ptr<const AwakenSkillData>> AffectingActiveAwakenSkills() const;
    void ApplyInitialAwakenSkills();
    void PostInit();
    int32_t Health() const;
    int32_t HealthAfter(int32_t heal) const;                                // no more than the maximum, unless there was more before
    bool IsAlive() const;
    bool HasSpawned() const;
    bool WasKilledWithStateDamage() const;

    // --- stats with boosts (monster_stats.cpp) ---
    int32_t Dodge() const;
    int32_t Accuracy() const;
    int32_t CriticalChance() const;
    int32_t CriticalDamage() const;
    int32_t Reflect() const;
    int32_t Destroy() const;
    int32_t Leech() const;
    int32_t AreaStrength() const;
    int32_t Defence() const;
    int32_t Recovery() const;
    BoostedStat GetAreaStrength(const BattleState& state) const;
    BoostedStat GetDefence(const BattleState& state) const;
    BoostedStat GetRecovery(const BattleState& state) const;

    // --- tokens and statuses (monster_statuses.cpp); token events are posted silently and returned ---
    std::shared_ptr<MonsterTokensAddedEvent> AddToken(int32_t count);
    std::shared_ptr<MonsterComboTokensAddedEvent> AddComboToken(int32_t count);
    std::shared_ptr<MonsterStatusChangeEvent> AddStatus(ActorStatus statuses, StatusTerms terms);
    std::shared_ptr<MonsterStatusChangeEvent> RemoveStatus(ActorStatus statuses);
    int32_t BoostStrength(const BattleHeroId& target, int32_t strength, Elements damage) const;
    int32_t ApplyReceivedDamageReduction(int32_t damage, Elements damageElements) const;
    struct ActiveAbility {
        BattleHeroId Hero;                                                  // empty for a monster's ability
        AbilityDataId Ability;
        int32_t Duration = 0, Delay = 0;
        ActorStatus StateAdd = ActorStatus::None;
        int32_t StateDamage = 0;
        float StateDamageMultiplier = 1, StateHealMultiplier = 1;
        const StatusOverride* Passed = nullptr;
    };
    std::vector<std::shared_ptr<MonsterStatusChangeEvent>> AddActiveAbility(const ActiveAbility& ability);
    void ApplyActiveAbilities();                                            // poison, fire, healing; posts its events

    // --- abilities (monster_abilities.cpp, monster_cast.cpp) ---
    const AbilityData* GetPvPAbilityData() const;                           // null when it has none
    const AbilityData* GetPvPComboAbilityData() const;
    int32_t GetPvPAbilityTokenRequirement() const;
    int32_t GetPvPComboAbilityTokenRequirement() const;
    bool HasAllMonstersForPvpComboAbility() const;
    bool WillDoAbilityOnNextTurn() const;
    bool WillAttack() const;                                                // in this turn
    bool IsBlockedByParty(const AbilityData& ability) const;
    // Null when it isn't used: the party wards it off, or it finds nobody.
    std::shared_ptr<MonsterUseSpecialAbilityEvent> ActivateAbility(const AbilityData& ability, const std::vector<BattleMonsterId>* comboMonsters = nullptr);
    std::shared_ptr<MonsterUseAbilitiesAtSpawnEvent> UseAbilitiesAtSpawn();
    std::shared_ptr<MonsterSummonedEvent> TrySummonMonster();               // null when none can come

    // --- blows, turn, death (monster_blows.cpp, monster_damage.cpp, monster_turn.cpp, monster_death.cpp) ---
    struct Shields { int32_t PvpShield, Shield; };
    struct Impact {                                                         // of a blow; named as in MonsterDamagedEvent
        Shields Left;
        int32_t Undefended = 0;                                             // what would be taken without armour and what else helps
        int32_t ShieldedDamage = 0, BaseDamage = 0, TraitInflictedDamage = 0;
        bool DidBlocking = false;
        std::vector<TraitDamage> TraitDamages;
        int32_t Damage() const { return BaseDamage + TraitInflictedDamage; }
    };
    std::shared_ptr<MonsterDamagedEvent> ReceiveBlow(const Blow& blow);
    Impact ForecastStand(const Hand& hand) const;                           // of all its blows together, if chance had no part in them
    struct PartyAttack {
        int32_t Damage = 0;                                                 // shared among the targets
        bool AllowCritical = true, AllowDodge = true, AllowDefence = true, ForceCritical = false;
        std::vector<BattleHeroId> Targets;
    };
    struct PartyDamage {
        std::shared_ptr<MonsterAttackEvent> Attack;                         // with all that each target took
        int32_t Total = 0;
    };
    PartyDamage InflictDamageToHeroes(const PartyAttack& attack);
    std::shared_ptr<MonsterDiedEvent> CheckDeath();                         // null while it lives, or when it has died before
    std::shared_ptr<MonsterPlayTurnEvent> PlayTurn(const QorNoise& noise, const BattleMonsterId& previous);    // previous: who played before it

    // --- the state of this monster, changed silently ---
    const BattleState& State() const;
    bool Has(ActorStatus status) const;
    void SetHealth(int32_t health);
    void SetTurnsUntilAttack(int32_t turns);
    void SetSpawned();
    std::shared_ptr<MonsterShieldChangedEvent> ShieldChange() const;        // as both shields are, for the caller to enter what changes
    std::shared_ptr<MonsterDamagedEvent> Damaged(MonsterDamageSource source, int32_t damage, int32_t newHealth) const;
private:
    BaseStats LevelValues() const;
    std::vector<BattleMonster*> Side() const;                               // all monsters of the room
    int32_t LeaderBoost(const BattleState& state, const StatParts& stat) const;
    int32_t CalcStat(Stat stat) const;
    BoostedStat GetBoosted(Stat stat, const BattleState& state) const;
    int32_t BurntDefence(int32_t percentage, const BattleState& state) const;
    std::shared_ptr<MonsterStatusChangeEvent> StatusChange(ActorStatus before) const;
    void SufferStatusDamage(int32_t damage);
    void AddPvPProgress(MonsterDamagedEvent& damaged) const;
    std::optional<std::vector<BattleMonsterId>> ReadyComboMonsters() const;

    int32_t DodgeOrTake(const Blow& blow, MonsterDamagedEvent& damaged);
    int32_t ResistDeath(int32_t healthBefore, int32_t maxHealth, MonsterDamagedEvent& damaged);
    void SetDamageFlag(bool flag);
    Impact ImpactOf(const Blow& blow, int32_t strength, Shields shields) const;
    void WeakenShields(Shields left, MonsterDamagedEvent& damaged);
    void UseDivineShield(const Blow& blow, MonsterDamagedEvent& damaged);
    void Enrage(MonsterDamagedEvent& damaged);

    void CountKill() const;
    bool HasAbility(MonsterAbilityFlags flags) const;                       // one with all of them
    const AbilityData* ChooseDeathAbility();
    void LeaveChild(bool wasCursed, MonsterDiedEvent& died);
    std::shared_ptr<MonsterChildSpawnedEvent> SpawnChildMonster(const BattleMonsterId& child) const;
    std::shared_ptr<MonsterDiedEvent> AbortChildMonster(const BattleMonsterId& child);

    void ReflectDamage(const PartyAttack& attack, int32_t share, MonsterAttackEvent& event);
    std::shared_ptr<MonsterHealedEvent> LeechHealth(const MonsterAttackEvent& event);
    std::shared_ptr<MonsterDamagedEvent> StrikeBack(MonsterDamageSource source, int32_t strength, Elements elements);

    friend class MonsterTurn;                                               // monster_turn.cpp
    friend class MonsterCast;                                               // monster_cast.cpp

    BattleEngine& battle;
    QorNoise noise;                                                         // for what its death leaves
    RandomState random;
    bool spawnImmediately;
};

}

#pragma once

#include "engine/battle/battle_hero.h"
#include "engine/foundation/enums.h"
#include "engine/foundation/ids.h"
#include "engine/foundation/noise.h"
#include "engine/fwd.h"

#include <map>
#include <memory>
#include <string>
#include <vector>

namespace Qor::Engine {

struct OverrideMonsterData;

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
    bool AllowEnrage = true, AllowCritical = true, AllowDodge = true, AllowDefence = true;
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
    Elements GetElementsForHealth(int32_t health, int32_t maxHealth) const;
    int32_t Health() const;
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
    BattleHero::Boosted GetAreaStrength(const BattleState& state) const;
    BattleHero::Boosted GetDefence(const BattleState& state) const;
    BattleHero::Boosted GetRecovery(const BattleState& state) const;

    // --- tokens and statuses (monster_statuses.cpp); token events are posted silently and returned ---
    std::shared_ptr<MonsterTokensAddedEvent> AddToken(int32_t count);
    std::shared_ptr<MonsterComboTokensAddedEvent> AddComboToken(int32_t count);
    std::shared_ptr<MonsterStatusChangeEvent> AddStatus(ActorStatus statuses, BattleHero::StatusTerms terms);
    std::shared_ptr<MonsterStatusChangeEvent> RemoveStatus(ActorStatus statuses);
    int32_t BoostStrength(const BattleHeroId& target, int32_t strength, Elements damage) const;
    int32_t ApplyReceivedDamageReduction(int32_t damage, Elements damageElements) const;

    // --- abilities (monster_abilities.cpp) ---
    const AbilityData* GetPvPAbilityData() const;
    const AbilityData* GetPvPComboAbilityData() const;
    int32_t GetPvPAbilityTokenRequirement() const;
    int32_t GetPvPComboAbilityTokenRequirement() const;
    bool HasAllMonstersForPvpComboAbility() const;
    bool WillDoAbilityOnNextTurn() const;
    std::shared_ptr<MonsterUseSpecialAbilityEvent> ActivateAbility(AbilityData& ability, const std::vector<BattleMonsterId>* comboMonsters = nullptr);
    std::shared_ptr<MonsterUseAbilitiesAtSpawnEvent> UseAbilitiesAtSpawn();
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

    // --- summons (monster_summons.cpp) ---
    std::shared_ptr<MonsterSummonedEvent> TrySummonMonster();               // null when none can come
    std::shared_ptr<MonsterChildSpawnedEvent> SpawnChildMonster(const BattleMonsterId& child);
    std::shared_ptr<MonsterDiedEvent> AbortChildMonster(const BattleMonsterId& child);

    // --- blows, turn, death (monster_blows.cpp, monster_turn.cpp, monster_damage.cpp) ---
    std::shared_ptr<MonsterDamagedEvent> ReceiveBlow(const Blow& blow);
    std::shared_ptr<MonsterDiedEvent> CheckDeath();                         // null while it lives, or when it has died before
    bool WillAttack() const;
    std::shared_ptr<MonsterPlayTurnEvent> PlayTurn(const QorNoise& noise, const BattleMonsterId& previous);    // previous: who played before it
private:
    BattleEngine& battle;
    QorNoise noise;
    mutable RandomState random;
    bool spawnImmediately;
};

}

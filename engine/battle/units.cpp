/*
 * Works out what statuses, party skills and awakened skills are worth to a unit in battle.
 * AllStats is the table that the rest shares: status lookups, awakening sums and the adding of
 * stats go through it, so that every stat in it is handled alike. Random draws come from the
 * caller's RandomState, so the order in which skills are visited decides which draw each one gets.
 * SavePartyFromDeath posts an event to the battle; the other functions calculate and leave the
 * battle as it is.
 */
#include "engine/battle/units.h"

#include "engine/battle/battle_engine.h"
#include "engine/battle/battle_monster.h"
#include "engine/foundation/arithmetic.h"
#include "engine/player/hero.h"

#include <algorithm>
#include <cstdlib>

namespace Qor::Engine {

using enum ActorStatus;

// Pointers to members let one loop serve all these stats. PartsOf picks a row by its position, so
// a row can only be moved or inserted together with its enumerator. Health has no row, which is
// why InitialAwakening and Add treat it separately. In the critical rows, CritMod and CritBoost
// belong to the damage, not to the chance.
const std::array<StatParts, 10> AllStats = {{
    {&BaseStats::Attack, nullptr, AtkBoosted, AtkDecreased, &AbilityData::AtkMod, &SkillData::AtkBoost, &AwakenSkillData::AtkBoost},
    {&BaseStats::Defence, nullptr, DefBoosted, DefDecreased, &AbilityData::DefMod, &SkillData::DefBoost, &AwakenSkillData::DefBoost},
    {&BaseStats::Recovery, nullptr, RecBoosted, RecDecreased, &AbilityData::RecMod, &SkillData::RecBoost, &AwakenSkillData::RecBoost},
    {&BaseStats::Dodge, &Globals::DodgeStatMaxValue, DodgeBoosted, DodgeDecreased, &AbilityData::DodgeMod, &SkillData::DodgeBoost,
     &AwakenSkillData::DodgeBoost},
    {&BaseStats::Accuracy, &Globals::AccuracyStatMaxValue, AccuracyBoosted, AccuracyDecreased, &AbilityData::AccuracyMod, &SkillData::AccuracyBoost,
     &AwakenSkillData::AccuracyBoost},
    {&BaseStats::CriticalChance, &Globals::CriticalChanceStatMaxValue, CriticalChanceBoosted, CriticalChanceDecreased, &AbilityData::CritChanceMod,
     &SkillData::CritChanceBoost, &AwakenSkillData::CriticalChanceBoost},
    {&BaseStats::CriticalDamage, &Globals::CriticalDamageStatMaxValue, CriticalBoosted, CriticalDecreased, &AbilityData::CritMod, &SkillData::CritBoost,
     &AwakenSkillData::CriticalMultBoost},
    {&BaseStats::Reflect, &Globals::ReflectStatMaxValue, ReflectBoosted, ReflectDecreased, &AbilityData::ReflectMod, &SkillData::ReflectBoost,
     &AwakenSkillData::ReflectChanceBoost},
    {&BaseStats::Destroy, &Globals::DestroyStatMaxValue, DestroyBoosted, DestroyDecreased, &AbilityData::DestroyMod, &SkillData::DestroyBoost,
     &AwakenSkillData::DestroyChanceBoost},
    {&BaseStats::Leech, &Globals::LeechStatMaxValue, LeechBoosted, LeechDecreased, &AbilityData::LeechMod, &SkillData::LeechBoost,
     &AwakenSkillData::LeechChanceBoost},
}};

// Compares for equality, so a value that combines several statuses finds no stat.
const StatParts* FindStat(ActorStatus status) {
    for (auto& stat : AllStats)
        if (status == stat.Boosted || status == stat.Decreased) return &stat;
    return nullptr;
}

// Mod is signed, so a decrease comes out positive: an AtkMod of -20 is worth 20 as AtkDecreased
// and -20 as AtkBoosted.
int32_t StatusValue(const AbilityData& ability, ActorStatus status) {
    if (status == Healing) return ability.StateHeal;
    if (status == Protected) return ability.Barrier;
    auto* stat = FindStat(status);
    if (!stat) return 0;
    return status == stat->Boosted ? ability.*stat->Mod : -(ability.*stat->Mod);
}

int32_t StatusValue(const SkillData& skill, ActorStatus status, float health, int32_t stacks) {
    auto* stat = FindStat(status);
    if (!stat) return 0;
    int32_t boost = (skill.*stat->SkillBoost)(health, stacks);
    return status == stat->Boosted ? boost : -boost;
}

int32_t ActiveBoost(int32_t now, int32_t usual) {
    // There is no percentage of 0, and the division below must not meet it.
    if (usual == 0) return 0;
    // With 75 now and 100 usually this is 25 * 100 / 100, which the next line turns into -25. The
    // product is taken in 64 bits because a large difference times 100 would not fit into 32.
    int32_t change = int32_t(CeilDivide(std::abs(int64_t(now) - usual) * 100, int64_t(usual)));
    return now < usual ? -change : change;
}

// Turn indexes become turns left and turns passed, which no longer depend on the current turn. At
// turn 7, a status that began at 5 and expires at 10 gives 3 and 2.
PassedStatus WhatIsLeft(const BattleState& state, const BattleActorId& actor, ActorStatus status) {
    int32_t turn = state.GetTurnIndex();
    return {state.GetActorStatusValue(actor, status), state.GetActorStatusExpiration(actor, status) - turn,
            turn - state.GetActorStatusBeginning(actor, status)};
}

bool IsPermafrost(const SkillDataId& skill) {
    return skill.StringValue() == SkillData::Permafrost1 || skill.StringValue() == SkillData::Permafrost2;
}
bool FeedsFire(const SkillDataId& skill) {
    return skill.StringValue() == SkillData::FireToFire1 || skill.StringValue() == SkillData::FireToFire2;
}

// --- awakened skills ---

bool PassesChance(int32_t chance, RandomState& random) { return chance < 1 || chance > 99 || random.Next().WithPercentage(chance); }

// For an amount of 250, a boost of 10 gives 25 as Pct and plain 10 otherwise.
int32_t Share(const AwakenSkillData& skill, int32_t boost, int32_t amount) {
    return skill.BoostType == AwakenBoostType::Pct ? CeilPercentage(amount, boost) : boost;
}

BaseStats LevelValuesOf(const Hero& hero) {
    return {.Health = hero.BaseHealth(), .Attack = hero.BaseAttack(), .Defence = hero.BaseDefence(), .Recovery = hero.BaseRecovery(),
            .Dodge = hero.BaseDodge(), .Accuracy = hero.BaseAccuracy(), .CriticalChance = hero.BaseCriticalChance(),
            .CriticalDamage = hero.BaseCriticalDamage(), .Reflect = hero.BaseReflect(), .Destroy = hero.BaseDestroy(), .Leech = hero.BaseLeech()};
}

// One roll decides about everything a skill gives here. Percentages are taken from levelValues and
// not from the growing sum, so skills don't compound: two of 10 per cent on an attack of 200 add
// 40, not 42.
Awakening InitialAwakening(const AwakenSkills& affecting, const BaseStats& levelValues, RandomState& random) {
    Awakening sum;
    for (auto& skill : affecting) {
        if (!PassesChance(skill->Chance, random)) continue;
        sum.Stats.Health += Share(*skill, skill->HealthBoost, levelValues.Health);
        for (auto& stat : AllStats) sum.Stats.*stat.Base += Share(*skill, (*skill).*stat.AwakenBoost, levelValues.*stat.Base);
        if (skill->SkillEnergyType == AwakenSkillEnergyType::Initial) sum.SkillEnergy += skill->SkillEnergy;
    }
    return sum;
}

void Add(BaseStats& stats, const BaseStats& more) {
    stats.Health += more.Health;
    for (auto& stat : AllStats) stats.*stat.Base += more.*stat.Base;
}

// Each share is taken from the strength passed in, whatever other skills have added. The skill's
// Chance plays no part here.
int32_t StrengthBoost(const AwakenSkills& passive, int32_t strength, Elements damage, Traits target) {
    int32_t extra = 0;
    for (auto& skill : passive) {
        if (skill->StrengthBoost < 1) continue;
        if (skill->TargetTraits != Traits::None && !HasAny(skill->TargetTraits, target)) continue;
        if (skill->Elements != Elements::None && !HasAny(skill->Elements, damage)) continue;
        extra += Share(*skill, skill->StrengthBoost, strength);
    }
    return extra;
}

// The sum has no limit: flat reductions of 60 and 70 give 130 even for a damage of 100.
int32_t DamageReduction(const AwakenSkills& passive, int32_t damage, Elements damageElements) {
    int32_t total = 0;
    for (auto& skill : passive)
        if (skill->DamageReduction > 0 && (skill->Elements == Elements::None || HasAny(skill->Elements, damageElements)))
            total += Share(*skill, skill->DamageReduction, damage);
    return total;
}

// Picks evenly without knowing beforehand how many skills qualify: the n-th to qualify replaces
// the earlier choice with a chance of 1 in n. With three, the first stays with 1/2 * 2/3 = 1/3,
// like the others. So one object has to see all candidates of one death, and the last call that
// returned true names the winner.
bool DeathResistance::Try(const AwakenSkillData& skill, RandomState& random) {
    if (skill.ResistDeathAmount < 1 || !PassesChance(skill.Chance, random)) return false;
    // Both bounds include their own value, and 0 means no bound. The roll above comes first, so a
    // skill that fails here may already have used up a draw.
    if ((skill.HpAbove > 0 && percentage < float(skill.HpAbove)) || (skill.HpBelow > 0 && percentage > float(skill.HpBelow))) return false;
    if (!random.Next().WithChanceOf(1, ++count)) return false;
    Health = skill.ResistDeathType == AwakenBoostType::Absolute ? std::min(maxHealth, skill.ResistDeathAmount)
                                                                : CeilPercentage(maxHealth, skill.ResistDeathAmount);
    return true;
}

std::shared_ptr<HeroResistedDeathEvent> SavePartyFromDeath(BattleEngine& battle, float healthBefore, RandomState& random) {
    DeathResistance resistance(healthBefore, battle.Events.LiveState.GetCombinedMaxHealth());
    BattleHeroId saver;
    // A later success overwrites the saver, just as Try overwrites Health, so the two stay in
    // step.
    for (auto* hero : battle.HeroObjects())
        for (auto& skill : hero->AwakenSkills)
            if (resistance.Try(*skill, random)) saver = hero->Id;
    if (resistance.Health < 1) return nullptr;
    auto saved = std::make_shared<SetCombinedHealthEvent>();
    saved->CombinedHealth = resistance.Health;
    // The new health is posted here, whereas the event that names the saver is only returned, for
    // the caller to deal with.
    battle.Events.SilentPost(std::move(saved));
    auto resisted = About<HeroResistedDeathEvent>(saver);
    resisted->CombinedHealth = resistance.Health;
    return resisted;
}

SpellTest TestOf(SpellCondition condition) {
    using enum SpellTest::Scope;
    // Indexed by the number of the SpellCondition, so the rows must keep the order of that enum.
    // Rows 1 to 8 want the statuses absent, 9 to 16 want them present.
    static constexpr SpellTest tests[] = {
        {},
        {Enemy, StatusStates, false}, {EnemyParty, StatusStates, false}, {Self, StatusStates, false}, {Party, StatusStates, false},
        {Self, StatMods, false}, {Party, StatMods, false}, {Enemy, StatMods, false}, {EnemyParty, StatMods, false},
        {Enemy, StatusStates, true}, {EnemyParty, StatusStates, true}, {Self, StatusStates, true}, {Party, StatusStates, true},
        {Self, StatMods, true}, {Party, StatMods, true}, {Enemy, StatMods, true}, {EnemyParty, StatMods, true},
    };
    // A negative value becomes a huge size_t and so also ends in the default test.
    return size_t(condition) < std::size(tests) ? tests[size_t(condition)] : SpellTest();
}

// A StateDamage of 50 is 150 for PctAtk with an attack of 300, and plain 50 for a type not listed.
int32_t GetStateDamageForAbility(const AbilityData& ability, const AbilityStrengths& strengths) {
    switch (ability.StateDamageType) {
    case AbilityDamageType::PctAtk: return CeilPercentage(strengths.Attack, ability.StateDamage);
    case AbilityDamageType::PctDef: return CeilPercentage(strengths.Defence, ability.StateDamage);
    case AbilityDamageType::PctRec: return CeilPercentage(strengths.Recovery, ability.StateDamage);
    default: return ability.StateDamage;
    }
}

}

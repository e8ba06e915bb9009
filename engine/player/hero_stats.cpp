/*
 * Works out a hero's combat stats in layers. A leveled stat is placed between the configured
 * minimum and maximum for the level and then scaled by the alignment's percentage, while critical,
 * dodge, accuracy, reflect, destroy and leech values come straight from the hero data at any
 * level. The getters without Base in their name pass that base through WithRunes, and those other
 * than health, attack, defence and recovery are then held to a maximum from the globals. Nothing
 * is cached here, so a call follows the current level and runes.
 */
#include "engine/config/config.h"
#include "engine/config/globals.h"
#include "engine/config/hero_data.h"
#include "engine/foundation/arithmetic.h"
#include "engine/player/hero.h"
#include "engine/player/rune.h"

namespace Qor::Engine {

// The helper takes the maximum before the minimum, the reverse of this method's order. Both are
// int32_t, so a swap would compile without complaint.
int32_t Hero::CalculateStat(int32_t min, int32_t max, int32_t level) const { return CalculateLeveledValue(max, min, level, GetMaxLevel()); }
int32_t Hero::CalculateCurrentStat(int32_t min, int32_t max) const { return CalculateStat(min, max, Level); }

// The cast drops the fraction: 301 at 50 percent gives 150.5 and returns 150.
static int32_t Aligned(int32_t value, float percentage) { return int32_t(float(value) * (percentage / 100)); }

int32_t Hero::HealthAtLevel(int32_t level) const {
    return Aligned(CalculateStat(HeroData().HealthMin, HeroData().HealthMax, level), AlignmentData().Health);
}
int32_t Hero::AttackAtLevel(int32_t level) const {
    return Aligned(CalculateStat(HeroData().AttackMin, HeroData().AttackMax, level), AlignmentData().Attack);
}
int32_t Hero::DefenceAtLevel(int32_t level) const {
    return Aligned(CalculateStat(HeroData().DefenceMin, HeroData().DefenceMax, level), AlignmentData().Defence);
}
int32_t Hero::RecoveryAtLevel(int32_t level) const {
    return Aligned(CalculateStat(HeroData().RecoveryMin, HeroData().RecoveryMax, level), AlignmentData().Recovery);
}

int32_t Hero::BaseHealth() const { return HealthAtLevel(Level); }
int32_t Hero::BaseAttack() const { return AttackAtLevel(Level); }
int32_t Hero::BaseDefence() const { return DefenceAtLevel(Level); }
int32_t Hero::BaseRecovery() const { return RecoveryAtLevel(Level); }
int32_t Hero::BaseCriticalChance() const { return HeroData().CriticalChance; }
int32_t Hero::BaseCriticalDamage() const { return HeroData().CriticalMult; }
int32_t Hero::BaseDodge() const { return HeroData().DodgeChance; }
int32_t Hero::BaseAccuracy() const { return HeroData().Accuracy; }
int32_t Hero::BaseReflect() const { return HeroData().ReflectChance; }
int32_t Hero::BaseDestroy() const { return HeroData().DestroyChance; }
int32_t Hero::BaseLeech() const { return HeroData().LeechChance; }

// Runes work on the finished base, after level and alignment, and the alignment is not applied
// again to their result.
int32_t Hero::WithRunes(RuneStat stat, int32_t base) const { return RuneUtils::CalculateTrueStat(runes, stat, base); }

int32_t Hero::Health() const { return WithRunes(RuneStat::Health, BaseHealth()); }
int32_t Hero::Attack() const { return WithRunes(RuneStat::Attack, BaseAttack()); }
int32_t Hero::Defence() const { return WithRunes(RuneStat::Defence, BaseDefence()); }
int32_t Hero::Recovery() const { return WithRunes(RuneStat::Recovery, BaseRecovery()); }
// No hero data feeds this stat: the base is 0, so whatever it has comes from the runes. The cap
// applies last; with a cap of 50, a total of 65 returns 50.
int32_t Hero::ArmorPenetration() const { return std::min(WithRunes(RuneStat::Piercing, 0), conf->globals->PiercingStatMaxValue); }
int32_t Hero::CriticalChance() const {
    return std::min(WithRunes(RuneStat::CriticalChance, BaseCriticalChance()), conf->globals->CriticalChanceStatMaxValue);
}
int32_t Hero::CriticalMult() const {
    return std::min(WithRunes(RuneStat::CriticalDamage, BaseCriticalDamage()), conf->globals->CriticalDamageStatMaxValue);
}
int32_t Hero::DodgeChance() const { return std::min(WithRunes(RuneStat::Dodge, BaseDodge()), conf->globals->DodgeStatMaxValue); }
int32_t Hero::Accuracy() const { return std::min(WithRunes(RuneStat::Accuracy, BaseAccuracy()), conf->globals->AccuracyStatMaxValue); }
int32_t Hero::ReflectChance() const { return std::min(WithRunes(RuneStat::Reflect, BaseReflect()), conf->globals->ReflectStatMaxValue); }
int32_t Hero::DestroyChance() const { return std::min(WithRunes(RuneStat::Destroy, BaseDestroy()), conf->globals->DestroyStatMaxValue); }
int32_t Hero::LeechChance() const { return std::min(WithRunes(RuneStat::Leech, BaseLeech()), conf->globals->LeechStatMaxValue); }

}

#pragma once

#include "engine/battle/battle_hero.h"
#include "engine/config/ability_data.h"
#include "engine/config/globals.h"
#include "engine/messages/battle_events.h"

#include <array>
#include <concepts>
#include <memory>
#include <span>
#include <type_traits>
#include <vector>

// What heroes and monsters do alike.
namespace Qor::Engine {

struct PassedStatus;

// --- stats that statuses and skills change ---

enum class Stat : int { Attack, Defence, Recovery, Dodge, Accuracy, CriticalChance, CriticalDamage, Reflect, Destroy, Leech };

// Everything that has a part in a stat.
struct StatParts {
    int32_t BaseStats::*Base;
    int32_t Globals::*Cap;                                                  // null for the first three
    ActorStatus Boosted, Decreased;
    int32_t AbilityData::*Mod;                                              // signed, as the value of either status
    int32_t (SkillData::*SkillBoost)(float health, int32_t stacks) const;
    int32_t AwakenSkillData::*AwakenBoost;
};
extern const std::array<StatParts, 10> AllStats;                            // in the order of Stat
inline const StatParts& PartsOf(Stat stat) { return AllStats[size_t(stat)]; }
const StatParts* FindStat(ActorStatus status);                              // that the status boosts or decreases; null for other statuses

// What an ability or a party skill makes a status worth: 0 for one that has no amount. What hurts is reckoned where it is cast.
int32_t StatusValue(const AbilityData& ability, ActorStatus status);
int32_t StatusValue(const SkillData& skill, ActorStatus status, float health, int32_t stacks);

// How far the share now lies from the usual one, in per cent of that.
int32_t ActiveBoost(int32_t now, int32_t usual);

// --- statuses ---

inline constexpr int32_t WholeBattle = 10000;                               // turns: no battle lasts so long
inline constexpr ActorStatus HurtingStatuses = ActorStatus::Poisoned | ActorStatus::Corrupted | ActorStatus::Burning | ActorStatus::Suicide;
PassedStatus WhatIsLeft(const BattleState& state, const BattleActorId& actor, ActorStatus status);     // for somebody who takes it over

// --- skills and abilities by name ---

bool IsPermafrost(const SkillDataId& skill);                                // strikes harder at whoever is frozen
bool FeedsFire(const SkillDataId& skill);                                   // eats into the defence of those who burn
inline bool IsNoAbility(const AbilityDataId& ability) { return ability.IsEmpty() || ability.StringValue() == "None"; }     // rows have either

// --- awakened skills ---

using AwakenSkills = std::vector<std::shared_ptr<const AwakenSkillData>>;

// Those of all units of a side that reach one of them: without a condition for the hand, or with one.
template<class Unit>
AwakenSkills AffectingAwakenSkills(const std::vector<Unit*>& side, const Unit& self, bool needHand) {
    AwakenSkills affecting;
    for (auto* unit : side)
        for (auto& skill : unit->AwakenSkills)
            if ((skill->HandCond != AwakenSkillHandCondition::None) == needHand && (unit == &self || skill->Range == AwakenSkillRange::Party))
                affecting.push_back(skill);
    return affecting;
}
bool PassesChance(int32_t chance, RandomState& random);                     // draws only where the chance leaves something open
struct Awakening {
    BaseStats Stats;                                                        // to be added
    int32_t SkillEnergy = 0;
};
BaseStats LevelValuesOf(const Hero& hero);                                  // of its level alone, without runes
Awakening InitialAwakening(const AwakenSkills& affecting, const BaseStats& levelValues, RandomState& random);
void Add(BaseStats& stats, const BaseStats& more);
int32_t Share(const AwakenSkillData& skill, int32_t boost, int32_t amount); // a boost in per cent of the amount, or as it is

// What passive skills add to a strike with these elements against somebody with these traits, and take from one that is received.
int32_t StrengthBoost(const AwakenSkills& passive, int32_t strength, Elements damage, Traits target);
int32_t DamageReduction(const AwakenSkills& passive, int32_t damage, Elements damageElements);

// Skills that keep a unit, or the whole party, from dying: the health that the one chosen leaves, 0 when none does. Each that could
// is chosen with the same chance.
class DeathResistance {
public:
    DeathResistance(float healthBefore, int32_t maxHealth) : percentage(healthBefore * 100), maxHealth(maxHealth) {}
    bool Try(const AwakenSkillData& skill, RandomState& random);            // whether it is the one now
    int32_t Health = 0;
private:
    float percentage;
    int32_t maxHealth, count = 0;
};
std::shared_ptr<HeroResistedDeathEvent> SavePartyFromDeath(BattleEngine& battle, float healthBefore, RandomState& random);     // null when nobody does

// --- conditions of abilities ---

// Whether statuses of a kind must be there, or must not.
struct SpellTest {
    enum class Scope { Anybody, Enemy, EnemyParty, Self, Party } Where = Scope::Anybody;
    ActorStatus Mask = ActorStatus::None;
    bool Wanted = false;
    bool Passes(ActorStatus statuses) const { return HasAny(statuses, Mask) == Wanted; }
};
SpellTest TestOf(SpellCondition condition);

inline bool MayBeCharged(const AbilityData* ability) { return !ability || !ability->BlockSkillCharge; }        // by others

// --- damage of a status that hurts ---

struct AbilityStrengths { int32_t Attack, Defence, Recovery; };
int32_t GetStateDamageForAbility(const AbilityData& ability, const AbilityStrengths& strengths);

// --- lists of units ---

template<class Unit>
auto IdsOf(const std::vector<Unit*>& units) {
    std::vector<std::remove_const_t<decltype(Unit::Id)>> ids;
    for (auto* unit : units) ids.push_back(unit->Id);
    return ids;
}

// --- events ---

template<std::derived_from<BattleHeroEvent> Event>
std::shared_ptr<Event> About(const BattleHeroId& hero) {
    auto event = std::make_shared<Event>();
    event->HeroId = hero;
    return event;
}
template<std::derived_from<BattleMonsterEvent> Event>
std::shared_ptr<Event> About(const BattleMonsterId& monster) {
    auto event = std::make_shared<Event>();
    event->MonsterId = monster;
    return event;
}
template<class Event>
void AddIfAny(SharedList<Event>& list, std::shared_ptr<Event> event) {
    if (event) list.push_back(std::move(event));
}

}

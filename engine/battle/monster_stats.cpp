/*
 * Computes a monster's current stats from its base values, the enemy leader's skill and its
 * statuses. PartsOf names the fields that belong to a stat, so two formulas serve them all:
 * CalcStat adds points, while GetBoosted works in percent of the base. Nothing is stored, so each
 * call reflects the state it reads.
 */
#include "engine/battle/battle_engine.h"
#include "engine/battle/battle_monster.h"
#include "engine/battle/units.h"
#include "engine/config/config.h"
#include "engine/config/monster_data.h"
#include "engine/foundation/arithmetic.h"
#include "engine/foundation/unit_flags.h"

#include <algorithm>

namespace Qor::Engine {

// What the leader of an opponent's party gives to this monster.
int32_t BattleMonster::LeaderBoost(const BattleState& state, const StatParts& stat) const {
    if (!battle.IsPvPDungeon()) return 0;
    auto& skill = battle.GetSkill(battle.EnemyLeaderSkill);
    SkillData::Moment moment;
    // Health and elements come from the given state, but the party sizes below come from the
    // battle as it is now.
    moment.Health = state.GetMonsterHealthPct(Id);
    // Seen from the monsters' side, so their number comes first.
    moment.PartySize = PartySizesToRelative(int32_t(battle.LiveMonsters().size()), int32_t(battle.Heroes().size()));
    return skill.AppliesTo(state.GetMonsterElements(Id), MonsterData->Traits, moment) ? (skill.*stat.SkillBoost)(moment.Health, 0) : 0;
}

int32_t BattleMonster::CalcStat(Stat kind) const {
    auto& stat = PartsOf(kind);
    // The cap binds only base and leader; statuses come on top. Base 40, leader 20 and cap 50 give
    // 50, and Boosted 15 with Decreased 5 makes it 60.
    int32_t value = std::min(Base.*stat.Base + LeaderBoost(State(), stat), (*battle.Conf.globals).*stat.Cap);
    return std::max(0, value + State().GetActorStatusValue(Id, stat.Boosted) - State().GetActorStatusValue(Id, stat.Decreased));
}

int32_t BattleMonster::Dodge() const { return CalcStat(Stat::Dodge); }
int32_t BattleMonster::Accuracy() const { return CalcStat(Stat::Accuracy); }
int32_t BattleMonster::CriticalChance() const { return CalcStat(Stat::CriticalChance); }
int32_t BattleMonster::CriticalDamage() const { return CalcStat(Stat::CriticalDamage); }
int32_t BattleMonster::Reflect() const { return CalcStat(Stat::Reflect); }
int32_t BattleMonster::Destroy() const { return CalcStat(Stat::Destroy); }
int32_t BattleMonster::Leech() const { return CalcStat(Stat::Leech); }

// Fire that the party's leader or friend feeds eats into the defence of monsters that burn.
int32_t BattleMonster::BurntDefence(int32_t percentage, const BattleState& state) const {
    if (!HasAny(state.GetActorStatus(Id), ActorStatus::Burning)) return percentage;
    // The first skill that feeds fire decides, so two of them do not add up. At 120 percent an
    // ExtraValue of 25 takes 30 and leaves 90.
    for (auto& id : {battle.Setup.LeaderSkill, battle.Setup.ReinforcementSkill})
        if (FeedsFire(id)) return percentage - CeilPercentage(percentage, battle.GetSkill(id).ExtraValue);
    return percentage;
}

// Boosts add up, but a decrease takes its share of the boosted sum. Leader 20 and Boosted 30 give
// 150, Decreased 20 takes 30 of it, and a base of 200 becomes 240. ActiveBoost is given the usual
// percentage, which already contains the leader's part.
BoostedStat BattleMonster::GetBoosted(Stat kind, const BattleState& state) const {
    auto& stat = PartsOf(kind);
    int32_t usual = 100 + LeaderBoost(state, stat);
    int32_t now = usual + state.GetActorStatusValue(Id, stat.Boosted);
    now -= CeilPercentage(now, state.GetActorStatusValue(Id, stat.Decreased));
    if (kind == Stat::Defence) now = BurntDefence(now, state);
    return {CeilPercentage(Base.*stat.Base, now), ActiveBoost(now, usual)};
}

// Only attack is held at 0 or more; defence and recovery pass on what GetBoosted returns.
BoostedStat BattleMonster::GetAreaStrength(const BattleState& state) const {
    auto strength = GetBoosted(Stat::Attack, state);
    return {std::max(0, strength.Value), strength.ActiveBoost};
}
BoostedStat BattleMonster::GetDefence(const BattleState& state) const { return GetBoosted(Stat::Defence, state); }
BoostedStat BattleMonster::GetRecovery(const BattleState& state) const { return GetBoosted(Stat::Recovery, state); }
// Shortcuts for the current state; use the versions above to ask about another one.
int32_t BattleMonster::AreaStrength() const { return GetAreaStrength(State()).Value; }
int32_t BattleMonster::Defence() const { return GetDefence(State()).Value; }
int32_t BattleMonster::Recovery() const { return GetRecovery(State()).Value; }

}

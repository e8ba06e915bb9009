/*
 * Turns a hero's base numbers into the values that battle works with. Secondary stats are plain
 * sums of points: the base, party skills up to a cap, then active skills and statuses. Attack,
 * defence and recovery are percentages of a base instead, built by one shared routine that looks
 * at the hand and returns both the lasting share and the share of the moment, from which the
 * active boost follows. Nothing is written to the battle state here; callers may pass a state
 * other than the live one, though attack still takes its reductions from the live state.
 */
#include "engine/battle/battle_engine.h"
#include "engine/battle/units.h"
#include "engine/config/config.h"
#include "engine/config/hero_data.h"
#include "engine/foundation/arithmetic.h"
#include "engine/foundation/unit_flags.h"
#include "engine/game/metagame.h"
#include "engine/rules/arena/pvp_engine.h"

#include <algorithm>
#include <cmath>

namespace Qor::Engine {

// --- secondary stats ---

int32_t BattleHero::CalcStat(Stat kind) const {
    // The parts are pointers to members and the statuses that go with them, so one formula serves
    // all seven secondary stats. No hand is known at this point, so skills are tested with a null
    // Cards pointer.
    auto& stat = PartsOf(kind);
    auto& state = battle.Events.LiveState;
    auto moment = MomentOf(state, nullptr);
    int32_t value = Base.*stat.Base;
    for (auto& id : {battle.Setup.LeaderSkill, battle.Setup.ReinforcementSkill}) {
        auto& skill = battle.GetSkill(id);
        if (skill.AppliesTo(HeroData.Elements, HeroData.Traits, moment)) value += (skill.*stat.SkillBoost)(moment.Health, 0);
    }
    // The cap comes before active skills and statuses, so these can lift the stat above it. With a
    // base of 40, party skills worth 30 and a cap of 60 the value is 60, and a status of 20 then
    // makes it 80.
    value = std::min(value, (*battle.Conf.globals).*stat.Cap);
    for (auto& id : {state.GetActiveLeaderSkill(Id), state.GetActiveFriendSkill(Id)})
        if (!id.IsEmpty()) value += (battle.GetSkill(id).*stat.SkillBoost)(moment.Health, state.GetSkillStackCount(id));
    return std::max(0, value + state.GetActorStatusValue(Id, stat.Boosted) - state.GetActorStatusValue(Id, stat.Decreased));
}

int32_t BattleHero::Dodge() const { return CalcStat(Stat::Dodge); }
int32_t BattleHero::Accuracy() const { return CalcStat(Stat::Accuracy); }
int32_t BattleHero::CriticalChance() const { return CalcStat(Stat::CriticalChance); }
int32_t BattleHero::CriticalDamage() const { return CalcStat(Stat::CriticalDamage); }
int32_t BattleHero::Reflect() const { return CalcStat(Stat::Reflect); }
int32_t BattleHero::Destroy() const { return CalcStat(Stat::Destroy); }
int32_t BattleHero::Leech() const { return CalcStat(Stat::Leech); }

// --- attack, defence and recovery with a hand ---

SkillData::Moment BattleHero::MomentOf(const BattleState& state, const Hand* hand) const {
    // Health is read from the given state, but the party sizes come from the battle itself,
    // whichever state is passed.
    SkillData::Moment moment;
    moment.Cards = hand;
    moment.Health = state.GetCombinedHealthPct();
    moment.PartySize = PartySizesToRelative(int32_t(battle.Heroes().size()), int32_t(battle.LiveMonsters().size()));
    return moment;
}

// Party skills that always hold add up. Of what holds for a time only the largest counts, then come the skills that the hand has
// woken, and last what is taken away.
BattleHero::Percentage BattleHero::GetPercentage(Stat kind, const Hand& hand, const States& states) const {
    auto& stat = PartsOf(kind);
    auto moment = MomentOf(states.Now, &hand);
    // 100 stands for the bare base value. With party skills of 20 and 30 the passive share is 150;
    // a status of 40 and an active skill of 50 add 50; an awakened skill adds 20, which makes 220;
    // a reduction of 25 percent takes 55 and leaves 165.
    int32_t passive = 100;
    for (auto& id : {battle.Setup.LeaderSkill, battle.Setup.ReinforcementSkill}) {
        auto& skill = battle.GetSkill(id);
        if (skill.AppliesTo(HeroData.Elements, HeroData.Traits, moment)) passive += (skill.*stat.SkillBoost)(moment.Health, 0);
    }
    int32_t temporary = states.Now.GetActorStatusValue(Id, stat.Boosted);
    for (auto& id : {states.Now.GetActiveLeaderSkill(Id), states.Now.GetActiveFriendSkill(Id)})
        if (!id.IsEmpty()) temporary = std::max(temporary, (battle.GetSkill(id).*stat.SkillBoost)(moment.Health, states.Stacks.GetSkillStackCount(id)));
    int32_t now = passive + temporary;
    for (auto& skill : AffectingActiveAwakenSkills())
        if ((*skill).*stat.AwakenBoost > 0 && BattleEngine::TestAwakenSkillHandCond(*skill, hand)) now += (*skill).*stat.AwakenBoost;
    // The reduction is a share of the sum reached so far, so it also eats into what skills and
    // statuses have added.
    now -= CeilPercentage(now, states.Lowering.GetActorStatusValue(Id, stat.Decreased));
    return {passive, now};
}

// Fire that the opponent's leader feeds eats into the defence of those who burn.
int32_t BattleHero::BurntDefence(int32_t percentage, const BattleState& state) const {
    auto& skill = battle.EnemyLeaderSkill;
    if (!battle.IsPvPDungeon() || !FeedsFire(skill) || !HasAny(state.GetActorStatus(Id), ActorStatus::Burning)) return percentage;
    // The loss is a share of the percentage, not points off it: 150 with an ExtraValue of 20
    // becomes 120.
    return percentage - CeilPercentage(percentage, battle.GetSkill(skill).ExtraValue);
}

BoostedStat BattleHero::GetDefenceAndBoost(const BattleState& state, const Hand& hand) const {
    auto share = GetPercentage(Stat::Defence, hand, {state, state, state});
    // Passive stays as it was, so the boost computed below counts the burn as a loss of the
    // moment.
    share.Now = BurntDefence(share.Now, state);
    return {CeilPercentage(Base.Defence, share.Now), ActiveBoost(share.Now, share.Passive)};
}

BoostedStat BattleHero::GetRecoveryAndBoost(const BattleState& state, const Hand& hand) const {
    auto share = GetPercentage(Stat::Recovery, hand, {state, state, state});
    return {CeilPercentage(Base.Recovery, share.Now), ActiveBoost(share.Now, share.Passive)};
}

int32_t BattleHero::GetDefence(const Hand& hand) const { return GetDefenceAndBoost(battle.Events.LiveState, hand).Value; }
int32_t BattleHero::GetRecovery(const Hand& hand) const { return GetRecoveryAndBoost(battle.Events.LiveState, hand).Value; }

// What the kind of battle adds to a strike.
int32_t BattleHero::StrengthOfBattle(int32_t strength) const {
    // The two additions build on each other in this order, and the PvP product is rounded to a
    // whole number.
    if (battle.IsGuildBossDungeon() && !battle.Setup.ReinforcementHero.IsEmpty())
        strength += CeilPercentage(strength, battle.Conf.globals->GuildBossReinforcementAtkBoost);
    if (battle.IsPvPDungeon()) strength = int32_t(std::lrintf(float(strength) * battle.Metagame.PvPEngine->PvPCurrentWinStreakAttackMultiplier()));
    return std::max(0, strength);
}

BoostedStat BattleHero::GetSpecialAbilityStrengthAndBoost(const BattleState& state, const Hand& hand) const {
    // The third state decides the reduction. It is the live one even when the caller asks about
    // another state, so a fresh attack reduction counts at once.
    auto share = GetPercentage(Stat::Attack, hand, {state, state, battle.Events.LiveState});
    return {StrengthOfBattle(CeilPercentage(Base.Attack, share.Now)), ActiveBoost(share.Now, share.Passive)};
}

int32_t BattleHero::GetSpecialAbilityStrength(const Hand& hand) const {
    return GetSpecialAbilityStrengthAndBoost(battle.Events.LiveState, hand).Value;
}

}

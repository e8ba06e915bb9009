/*
 * Applies a cast to the monsters: statuses to the secondary targets, then a blow to each primary
 * target, then healing for the hero out of the total damage. InflictAbilityDamage drives the three
 * steps and collects the events in the order in which things happen. Statuses come first and so
 * already count when the blows fall; the monsters cursed on the way are remembered in a member
 * that Strike reads.
 */
#include "engine/battle/battle_engine.h"
#include "engine/battle/hero_cast.h"
#include "engine/config/config.h"
#include "engine/config/hero_data.h"
#include "engine/config/monster_data.h"
#include "engine/foundation/arithmetic.h"

#include <algorithm>

namespace Qor::Engine {

void HeroCast::InflictAbilityDamage(int32_t damage, SpellCastEvent& cast) {
    // The list is built once before the loop, so statuses given to one monster don't change who
    // else is treated.
    for (auto* monster : SecondaryMonsters()) ChangeMonsterStatuses(*monster, cast.MonsterAffectedEvents);
    int32_t total = 0;
    for (auto* monster : targets.Monsters)
        if (auto damaged = Strike(*monster, damage)) {
            total += damaged->TotalDamage;
            cast.MonsterAffectedEvents.push_back(damaged);
            battle.Events.SilentPost(std::move(damaged));
        }
    cast.DrainLifeHealEvent = DrainLife(total);
}

// --- statuses ---

ActorStatus HeroCast::ImmunityOf(const BattleMonster& monster) {
    auto immunity = monster.MonsterData->StatusResistance;
    if (battle.IsPvPDungeon()) {
        auto& skill = battle.GetSkill(battle.EnemyLeaderSkill);
        // The draw advances the hero's random state, so asking twice about one monster could give
        // two answers. Nothing is drawn when the skill blocks no status.
        if (skill.BlockStates != ActorStatus::None && random.Next().WithPercentage(skill.BlockChance)) immunity |= skill.BlockStates;
    }
    for (Traits trait : Enumerate(monster.MonsterData->Traits)) immunity |= battle.Conf.traits.At(trait).BlockStates;
    auto statuses = battle.Events.LiveState.GetActorStatus(monster.Id);
    // A monster that is already delayed can't be delayed again.
    if (HasAny(statuses, ActorStatus::Delayed)) immunity |= ActorStatus::Delayed;
    if (HasAny(statuses, ActorStatus::StunResistant)) immunity |= ActorStatus::Stunned;
    if (HasAny(statuses, ActorStatus::FreezeResistant)) immunity |= ActorStatus::Frozen;
    return immunity;
}

void HeroCast::ChangeMonsterStatuses(BattleMonster& monster, SharedList<BattleMonsterEvent>& affected) {
    auto& state = battle.Events.LiveState;
    auto added = onMonsters.Add, removed = onMonsters.Remove, resisted = ActorStatus::None;
    if (!HasAny(ability.TargetElements, state.GetMonsterElements(monster.Id))) added &= ~ActorStatus::StatMods;
    if (added != ActorStatus::None) {
        // Asked before the chance below, so in PvP the random draw may happen even if the cast
        // then fails on this monster.
        resisted = added & ImmunityOf(monster);
        added &= ~resisted;
    }
    // A failed chance drops removals, additions and notices of resistance alike.
    if (!IsAffected(monster.Id.StringValue())) return;
    if (HasAny(added, ActorStatus::Cursed)) cursed.push_back(monster.Id);

    if (HasAny(removed, ActorStatus::Shielded)) {                           // takes the shield itself
        // Taken out of the mask because the shield goes through a change event that sets it to 0,
        // not through RemoveStatus.
        removed &= ~ActorStatus::Shielded;
        if (state.GetMonsterShield(monster.Id) > 0) {
            auto changed = monster.ShieldChange();
            changed->Shield = changed->ShieldExpiration = 0;
            battle.Events.SilentPost(changed);
            affected.push_back(std::move(changed));
        }
    }
    if (removed != ActorStatus::None) affected.push_back(monster.RemoveStatus(removed));
    if (added != ActorStatus::None) {
        // Remembered because adding statuses can move the attack: from 2 turns to 4, the event
        // below carries both numbers.
        int32_t turnsBefore = state.GetMonsterTurnsUntilAttack(monster.Id);
        int32_t damage = GetStateDamageForAbility(ability, {hero.GetSpecialAbilityStrength(hand), hero.GetDefence(hand), hero.GetRecovery(hand)});
        BattleMonster::ActiveAbility active{.Hero = hero.Id, .Ability = ability.Id, .Duration = ability.StateDuration, .Delay = ability.Delay,
                                            .StateAdd = added};
        // Boosted without an element, unlike the blow in Strike, which passes the hero's own.
        active.StateDamage = hero.BoostStrength(state, monster.Id, damage, Elements::None);
        if (battle.IsPvPDungeon()) active.StateDamageMultiplier = battle.Conf.globals->PvpAttackingPartySkillDamageMultiplier;
        // Points into this cast, which is a temporary, so it must not be used after the cast ends.
        // Without a transfer the map is empty.
        active.Passed = &transfer.ToMonsters;
        for (auto& change : monster.AddActiveAbility(active)) affected.push_back(change);
        if (int32_t turns = state.GetMonsterTurnsUntilAttack(monster.Id); turns != turnsBefore) {
            auto changed = About<MonsterTurnsChangedEvent>(monster.Id);
            changed->TurnsUntilAttack = turns;
            changed->PrevTurnsUntilAttack = turnsBefore;
            affected.push_back(std::move(changed));
        }
    }
    // A monster that is dead by now reports no resistance.
    if (state.GetMonsterHealth(monster.Id) > 0)
        for (ActorStatus status : Enumerate(resisted)) {
            auto event = About<MonsterResistedEvent>(monster.Id);
            event->ResistedStatus = status;
            affected.push_back(std::move(event));
        }
}

// --- blows ---

std::shared_ptr<MonsterDamagedEvent> HeroCast::Strike(BattleMonster& monster, int32_t damage) {
    auto& state = battle.Events.LiveState;
    bool isShareOfHealth = ability.DamageType == AbilityDamageType::PctHealth;
    // Here damage is a percentage of current health: 30 on a monster with 200 gives 60, with no
    // boost from the hero.
    int32_t strength = isShareOfHealth ? CeilPercentage(state.GetMonsterHealth(monster.Id), damage)
                                       : hero.BoostStrength(state, monster.Id, damage, hero.HeroData.Elements);
    Blow blow = hero.NewBlow(monster, strength, hand);
    blow.IgnoreElementsAndDefence = isShareOfHealth;
    blow.WasSkillAttack = true;
    // A monster cursed by this very cast can't be enraged by its blow.
    blow.AllowEnrage = !std::ranges::count(cursed, monster.Id);
    blow.AllowCritical = ability.DamageType == AbilityDamageType::PctAtk;
    blow.AllowDodge = ability.DamageType != AbilityDamageType::PctDef &&
                      LacksAll(state.GetActorStatus(monster.Id), ActorStatus::Frozen | ActorStatus::Stunned);
    blow.AllowDefence = ability.DamageType != AbilityDamageType::PctRec;
    blow.DidAttemptDamage = strength > 0;
    // Set apart from AllowCritical, which only attack-based damage turns on.
    blow.ForceCritical = forceCritical;
    return monster.ReceiveBlow(blow);
}

std::shared_ptr<HeroHealedEvent> HeroCast::DrainLife(int32_t totalDamage) {
    if (totalDamage < 1 || battle.Events.LiveState.GetCombinedHealth() < 1) return nullptr;
    int32_t leech = hero.Leech();
    // Without any leech the random state is left alone.
    bool isLeech = leech > 0 && random.Next().WithPercentage(leech);
    int32_t amount = isLeech ? CeilPercentage(totalDamage, battle.LeechStatHealPercentagePlayer) : 0;
    // Adds to the leech, not in place of it: for 200 damage, rates of 10 and 50 percent give 20 +
    // 100 = 120.
    if (ability.Type == SpellType::TransferringSingle) amount += CeilPercentage(totalDamage, battle.Conf.globals->DrainLifeConversionMH);
    return amount > 0 ? battle.HealHero(hero.Id, amount, true, isLeech) : nullptr;
}

}

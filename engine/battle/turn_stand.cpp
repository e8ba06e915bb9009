/*
 * Plays the two moves that carry a hand on or end it. A hit draws one card and ends the turn if it
 * goes above 21. A stand lets the heroes strike, then gives tokens, lets monsters strike back and
 * last looks for deaths, with the results gathered in a single StandEvent. The order matters:
 * StrikeAll fills the list of blows, and the token step and both counter-attacks read it. The
 * event is posted once it is complete.
 */
#include "engine/battle/battle_engine.h"
#include "engine/battle/battle_monster.h"
#include "engine/battle/player_turn.h"
#include "engine/battle/room.h"
#include "engine/battle/units.h"
#include "engine/config/config.h"
#include "engine/config/hero_data.h"
#include "engine/foundation/arithmetic.h"

#include <algorithm>
#include <cmath>

namespace Qor::Engine {

void PlayerTurn::HandleAction(const HitAction&) {
    if (!IsHandOpen()) return;
    auto hit = std::make_shared<HitCardEvent>();
    hit->CardDrawnEvent = PickCard(true);
    // From here on the hand is lost: nobody strikes, and the turn is over.
    if (Hand.BestValue() > Hand::Limit) {
        finished = true;
        battle.TurnsTaken++;
        battle.TurnsAbove21++;
        // Sums up by how much hands went over: a 24 adds 3.
        battle.TotalValueAbove21 += Hand.BestValue() - Hand::Limit;
        hit->OverchargeEvent = std::make_shared<OverchargeEvent>();
        // False means no attack took place, so only heroes with a skill that pays on an overdraw
        // get tokens.
        std::tie(hit->OverchargeEvent->HeroTokensAddedEvents, hit->OverchargeEvent->HeroComboTokensAddedEvents) = IncrementTokens(false);
        hit->OverchargeEvent->PrerequisiteEvents = {typeid(CardDrawnEvent)};
        // Going above 21 breaks the run of both skills.
        ResetSkillStack(battle.Setup.LeaderSkill);
        ResetSkillStack(battle.Setup.ReinforcementSkill);
    }
    // Posted for a good card too; then it simply has no OverchargeEvent.
    battle.Events.Post(std::move(hit));
}

void PlayerTurn::HandleAction(const StandAction& action) {
    if (!IsHandOpen()) return;
    battle.TurnsTaken++;
    if (Hand.BestValue() == Hand::Limit) battle.Turns21++;
    else {
        battle.TurnsBelow21++;
        // The counterpart for hands that fell short: standing on 17 adds 4.
        battle.TotalValueBelow21 += Hand::Limit - Hand.BestValue();
    }
    auto stand = std::make_shared<StandEvent>();
    StrikeAll(action.MonsterId, *stand);
    // A stand in which nobody could strike is treated like a lost hand for the tokens, and draws
    // no counter-attack.
    bool attacked = !stand->UseMeleeEvents.empty();
    std::tie(stand->HeroTokensAddedEvents, stand->HeroComboTokensAddedEvents) = IncrementTokens(attacked);
    if (attacked) {
        // Has to follow StrikeAll, because the counters are worked out from its blows. Only
        // monsters that survived them are asked.
        for (auto* monster : room.LiveMonsterObjects()) AddIfAny(stand->CounterAttackEvents, ReflectCounter(*monster, *stand));
        AddIfAny(stand->CounterAttackEvents, PvPLeaderCounter(*stand));
    }

    std::vector<BattleMonster*> fallen;                                     // the chosen one first, then in the order of their deaths
    for (auto& id : room.MonsterIds()) fallen.push_back(room.TryGetMonster(id));
    // False sorts before true, so the chosen monster's pair comes first. Equal pairs keep the
    // order of the room, as the sort is stable.
    std::ranges::stable_sort(fallen, {}, [&](auto* monster) { return std::pair(monster->Id != action.MonsterId, monster->DeathSorting); });
    // Asked of the living as well; a monster that gives no event adds nothing to the list.
    for (auto* monster : fallen) AddIfAny(stand->MonsterDiedEvents, monster->CheckDeath());

    // The hand is stored with the trigger, since ActivateDelayedSkills tests its conditions
    // against this hand and not a later one.
    battle.DelayedSkills.push_back({TriggerCondition::MeleeWithElement, Hand});
    battle.Events.Post(std::move(stand));
    finished = true;
}

// Whoever hurts the target most strikes first; the next one may find another target.
void PlayerTurn::StrikeAll(const BattleMonsterId& asked, StandEvent& stand) {
    auto attackers = battle.HeroObjects();
    // These heroes are only reported here and stay among the attackers; the loop below passes over
    // them and stops when nobody else is left.
    for (auto* hero : attackers)
        if (!hero->CanMeleeAttack(Hand)) stand.DeactivateEvents.push_back(About<DeactivateEvent>(hero->Id));
    blows = {};
    // Noted before the first blow, so a monster whose shield breaks halfway still counts as one
    // that began with a shield.
    for (auto* monster : room.LiveMonsterObjects())
        if (battle.Events.LiveState.GetMonsterPvpShield(monster->Id) > 0) blows.ShieldedMonsters.push_back(monster->Id);

    BattleMonsterId target;
    while (!attackers.empty()) {
        // Chosen anew for each blow, so a death or a new taunter turns the next hero to somebody
        // else.
        if (auto next = GetTargetMonsterId(asked); !next.IsEmpty()) target = next;      // after the last death the rest hits on
        // No monster was live from the start, so there isn't even a last target to go on hitting.
        if (target.IsEmpty()) return;
        auto strongest = attackers.end();
        int32_t mostDamage = 0;
        for (auto hero = attackers.begin(); hero != attackers.end(); ++hero) {
            if (!(*hero)->CanMeleeAttack(Hand)) continue;
            // Reckoned against the current target, so the order may change with it: a hero who is
            // weak against the first monster can be the strongest against the next.
            int32_t damage = GetDamage((*hero)->GetMeleeAttackStrength(Hand), battle.GetHeroAttackEffectiveness((*hero)->Id, target));
            // On a tie the earlier hero stays. Damages of 120, 90 and 120 against one target send
            // the first hero, then the third, then the second.
            if (strongest != attackers.end() && damage <= mostDamage) continue;
            strongest = hero;
            mostDamage = damage;
        }
        if (strongest == attackers.end()) return;
        auto* hero = *strongest;
        // Taken out before the blow, so each hero strikes once at most and the loop comes to an
        // end.
        attackers.erase(strongest);
        stand.UseMeleeEvents.push_back(hero->MeleeAttack(Hand, *room.TryGetMonster(target), blows));
    }
}

// --- tokens at the end of a hand ---

std::pair<SharedList<HeroTokensAddedEvent>, SharedList<HeroComboTokensAddedEvent>> PlayerTurn::IncrementTokens(bool success) {
    // In a PvP dungeon the config sets the amount; elsewhere it is one token a turn.
    int32_t amount = battle.IsPvPDungeon() ? battle.Conf.globals->PvpAttackingPartyTokensPerTurn : 1;
    auto givesWhenOverdrawn = [&](const SkillDataId& id, const BattleHero& hero) {
        auto& skill = battle.GetSkill(id);
        return HasAny(skill.SpecialFlags, SpecialFlags::OverdrawTokens) && skill.AppliesTo(hero.HeroData.Elements, hero.HeroData.Traits);
    };
    std::pair<SharedList<HeroTokensAddedEvent>, SharedList<HeroComboTokensAddedEvent>> added;
    for (auto* hero : battle.HeroObjects()) {
        // After a success everybody gets tokens. Otherwise the leader's or the friend's skill must
        // carry the flag and fit the hero; both together still pay only once.
        if (!success && !givesWhenOverdrawn(battle.Setup.LeaderSkill, *hero) && !givesWhenOverdrawn(battle.Setup.ReinforcementSkill, *hero)) continue;
        auto [tokens, comboTokens] = hero->AddTokens(amount);
        AddIfAny(added.first, std::move(tokens));
        AddIfAny(added.second, std::move(comboTokens));
    }
    return added;
}

// --- counter-attacks ---

static void AddHit(MonsterAttackEvent& attack, const BattleHeroId& hero, int32_t damage, AttackEffectiveness effectiveness) {
    // The lists run in parallel, so a hit has to add to each of them. A counter is entered as
    // neither critical nor dodged.
    attack.HeroIds.push_back(hero);
    attack.Damages.push_back(damage);
    attack.Effectivenesses.push_back(effectiveness);
    attack.WasCritical.push_back(false);
    attack.WasDodged.push_back(false);
    attack.DestroyDamages.push_back(0);
}

std::shared_ptr<MonsterAttackEvent> PlayerTurn::ReflectCounter(BattleMonster& monster, const StandEvent& stand) {
    auto& state = battle.Events.LiveState;
    // A percentage, rolled for each blow on its own: three blows on this monster give three rolls.
    int32_t chance = monster.Reflect(), total = 0;
    if (chance < 1 || state.GetMonsterHealth(monster.Id) < 1) return nullptr;
    auto counter = About<MonsterAttackEvent>(monster.Id);
    counter->AttackElements = state.GetMonsterElements(monster.Id);
    // Must be read before ReduceHealth, as the event shows the health on both sides of the attack.
    counter->PrevCombinedHealth = state.GetCombinedHealth();
    counter->IsReflect = true;
    for (auto& melee : stand.UseMeleeEvents)
        for (auto& blow : melee->MonsterDamagedEvents) {
            // The roll stands last on purpose: blows on other monsters and those without strength
            // use up no random number.
            if (blow->MonsterId != monster.Id || blow->AttackStrength < 1 || !random.Next().WithPercentage(chance)) continue;
            auto& hero = battle.GetHero(melee->HeroId);
            auto effectiveness = battle.GetMonsterAttackEffectiveness(counter->AttackElements, hero.Elements());
            // A blow of 200 with a percentage of 50 comes back as 100, before effectiveness and
            // the hero's own reduction are reckoned in.
            int32_t damage = GetDamage(CeilPercentage(blow->AttackStrength, battle.ReflectStatDamagePercentageEnemy), effectiveness);
            damage = hero.ApplyReceivedDamageReduction(damage, counter->AttackElements);
            if (damage < 1) continue;
            AddHit(*counter, hero.Id, damage, effectiveness);
            total += damage;
        }
    if (counter->HeroIds.empty()) return nullptr;
    // The sum is taken off in one go: hits of 20 and 35 cost 55 health.
    battle.ReduceHealth(total);
    counter->NewCombinedHealth = state.GetCombinedHealth();
    return counter;
}

// At most one counter for the whole stand, and only while a monster is live. Unlike ReflectCounter
// it leaves IsReflect alone.
std::shared_ptr<MonsterAttackEvent> PlayerTurn::PvPLeaderCounter(const StandEvent& stand) {
    if (!battle.IsPvPDungeon() || room.LiveMonsters().empty()) return nullptr;
    auto& state = battle.Events.LiveState;
    auto& skill = battle.GetSkill(battle.EnemyLeaderSkill);
    // One roll decides whether there is a counter at all; the rolls below only pick the blow. A
    // skill without an amount rolls nothing.
    if (skill.CounterAmount < 1 || !random.Next().WithPercentage(skill.CounterChance)) return nullptr;

    const BattleHero* hero = nullptr;                                       // each blow that fits is chosen with the same chance
    const MonsterDamagedEvent* chosen = nullptr;
    int32_t count = 0;
    for (auto& melee : stand.UseMeleeEvents) {
        auto& attacker = battle.GetHero(melee->HeroId);
        if (!HasAny(attacker.Elements(), skill.CounterTargetElements)) continue;
        for (auto& blow : melee->MonsterDamagedEvents) {
            if (state.GetMonsterHealth(blow->MonsterId) < 1 || blow->AttackStrength < 1) continue;
            // The n-th fitting blow replaces the choice with a chance of 1 in n. With three, the
            // first is taken for sure and stays with 1/2 * 2/3 = 1/3, the same as for the others.
            // The count may rise only for blows that fit, so this test has to come last.
            if (!random.Next().WithChanceOf(1, ++count)) continue;
            hero = &attacker;
            chosen = blow.get();
        }
    }
    if (!hero) return nullptr;
    auto effectiveness = battle.GetMonsterAttackEffectiveness(skill.CounterHitElement, hero->Elements());
    auto& globals = *battle.Conf.globals;
    // A blow of 200 with an amount of 50 gives 100; multipliers of 1.5 and 2 make it 300. It stays
    // a float until both are in, and is then rounded to the nearest whole number.
    float strength = float(CeilPercentage(chosen->AttackStrength, skill.CounterAmount)) * globals.PvpDefendingPartySkillDamageMultiplier *
                     globals.PvpDefendingPartyLeaderSkillCounterMultiplier;
    int32_t damage = hero->ApplyReceivedDamageReduction(GetDamage(int32_t(std::lrintf(strength)), effectiveness), skill.CounterHitElement);
    if (damage < 1) return nullptr;
    // The counter comes from the monster that took the chosen blow, but it carries the skill's
    // element, not the monster's own.
    auto counter = About<MonsterAttackEvent>(chosen->MonsterId);
    counter->AttackElements = skill.CounterHitElement;
    // Read before the damage is taken off, and NewCombinedHealth after it; swapping the steps
    // would make the two equal.
    counter->PrevCombinedHealth = state.GetCombinedHealth();
    AddHit(*counter, hero->Id, damage, effectiveness);
    battle.ReduceHealth(damage);
    counter->NewCombinedHealth = state.GetCombinedHealth();
    return counter;
}

}

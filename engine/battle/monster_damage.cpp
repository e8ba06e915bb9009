/*
 * Resolves a monster's blow against the heroes and what the monster gets back from it. One
 * MonsterAttackEvent is filled step by step: the party shield first, then one hit per target, then
 * a last attempt to keep the party alive. Only if the party still has health do the heroes reflect
 * and the monster leech. The rolls here draw on the same random, so their order and short circuits
 * affect the later ones.
 */
#include "engine/battle/battle_engine.h"
#include "engine/battle/battle_monster.h"
#include "engine/battle/trait_effects.h"
#include "engine/battle/units.h"
#include "engine/config/monster_data.h"
#include "engine/foundation/arithmetic.h"

#include <algorithm>

namespace Qor::Engine {

// The party's shield takes its part, then the targets share the rest.
BattleMonster::PartyDamage BattleMonster::InflictDamageToHeroes(const PartyAttack& attack) {
    PartyDamage result{About<MonsterAttackEvent>(Id)};
    auto& event = *result.Attack;
    event.HeroIds = attack.Targets;
    event.PrevCombinedHealth = State().GetCombinedHealth();
    auto [passed, shieldChange] = battle.ApplyPlayerShield(attack.Damage);
    // Must come before the move below, which leaves shieldChange empty.
    if (shieldChange) battle.Events.SilentPost(shieldChange);
    event.PlayerShieldChangedEvent = std::move(shieldChange);

    // Taken after the shield but before the first hit, so SavePartyFromDeath is told what the
    // party had before the blow landed.
    float health = State().GetCombinedHealthPct();
    int32_t criticalChance = CriticalChance(), criticalDamage = CriticalDamage(), accuracy = Accuracy(), destroy = Destroy();
    auto elements = State().GetMonsterElements(Id);
    // Rounds up: 100 among 3 targets is 34 each, 102 in all. Without targets the share is 0, which
    // avoids a division by zero.
    int32_t share = attack.Targets.empty() ? 0 : CeilDivide(passed, int32_t(attack.Targets.size()));
    for (auto& id : attack.Targets) {
        auto& hero = battle.GetHero(id);
        int32_t strength = BoostStrength(id, share, elements), dodge = std::max(0, hero.Dodge() - accuracy);
        // The roll comes before the status test, so a frozen or stunned hero uses up a number as
        // well, though the dodge then fails.
        bool dodged = attack.AllowDodge && dodge > 0 && random.Next().WithPercentage(dodge) &&
                      LacksAll(State().GetActorStatus(id), ActorStatus::Frozen | ActorStatus::Stunned);
        if (dodged) strength = 0;
        // A forced critical makes no roll, and a blow without strength is never critical.
        bool critical = strength > 0 && (attack.ForceCritical || (attack.AllowCritical && criticalChance > 0 && random.Next().WithPercentage(criticalChance)));
        if (critical) strength += CeilPercentage(strength, criticalDamage);
        bool destroys = !dodged && destroy > 0 && random.Next().WithPercentage(destroy);
        // Protected 30 leaves 70 percent; beyond 100 the floor of 0 keeps the strength from
        // turning negative.
        strength = CeilPercentage(strength, std::max(0, 100 - State().GetActorStatusValue(id, ActorStatus::Protected)));
        auto effectiveness = battle.GetMonsterAttackEffectiveness(Id, id);

        // Read anew before each hit, so the fifth shrinks as the party loses health. At 1000
        // health it is 200: a destroying hit of 150 leaves a gap of 50, and the configured
        // percentage of that gap is taken on top. A hit of 200 or more adds nothing.
        int32_t fifth = State().GetCombinedHealth() / 5;
        Injury injury{.Amount = GetDamage(strength, effectiveness), .AllowDefence = attack.AllowDefence, .MonsterTraits = MonsterData->Traits,
                      .MonsterStars = MonsterData->Stars, .ArmorPenetration = Base.ArmorPenetration, .DamageElements = elements};
        int32_t damage = hero.Hurt(injury), destroyed = 0;
        if (destroys && damage > 0 && damage < fifth) {
            destroyed = CeilPercentage(fifth - damage, battle.DestroyStatDamagePercentageEnemy);
            battle.ReduceHealth(destroyed);
        }
        // Total leaves out the destroyed health, which is reported in DestroyDamages alone.
        result.Total += damage;
        // These lists run parallel to HeroIds: a target adds one entry to each of them, even if it
        // dodged.
        event.Damages.push_back(damage);
        event.Effectivenesses.push_back(effectiveness);
        event.WasCritical.push_back(critical);
        event.WasDodged.push_back(dodged);
        event.DestroyDamages.push_back(destroyed);
    }
    if (State().GetCombinedHealth() < 1) event.HeroResistedDeathEvent = SavePartyFromDeath(battle, health, random);
    if (State().GetCombinedHealth() > 0) {
        ReflectDamage(attack, share, event);
        event.LeechHealEvent = LeechHealth(event);
    }
    return result;
}

void BattleMonster::ReflectDamage(const PartyAttack& attack, int32_t share, MonsterAttackEvent& event) {
    for (auto& id : attack.Targets) {
        auto& hero = battle.GetHero(id);
        int32_t chance = hero.Reflect();
        if (chance <= 0 || !random.Next().WithPercentage(chance)) continue;
        // Starts from the plain share, so a dodge, critical or protection of the hit does not
        // change what is reflected.
        int32_t strength = CeilPercentage(share, battle.ReflectStatDamagePercentagePlayer);
        AddIfAny(event.CounterDamageEvents, StrikeBack(MonsterDamageSource::Reflect, strength, hero.Elements()));
    }
}

// What comes back to the attacker never kills.
std::shared_ptr<MonsterDamagedEvent> BattleMonster::StrikeBack(MonsterDamageSource source, int32_t strength, Elements elements) {
    auto effectiveness = Engine::GetHeroAttackEffectiveness(battle.Conf, elements, State().GetMonsterElements(Id));
    // With 10 health left, a damage of 25 is cut to 9; with 1 left the cap is 0 and no event is
    // made.
    int32_t damage = std::min(ApplyReceivedDamageReduction(GetDamage(strength, effectiveness), elements), Health() - 1);
    if (damage < 1) return nullptr;
    auto damaged = Damaged(source, damage, Health() - damage);
    damaged->Effectiveness = effectiveness;
    damaged->Elements = elements;
    // The event travels inside the attack event, so the health is set here, after Damaged has read
    // the old value.
    SetHealth(damaged->NewHealth);
    return damaged;
}

std::shared_ptr<MonsterHealedEvent> BattleMonster::LeechHealth(const MonsterAttackEvent& event) {
    int32_t leech = IsAlive() ? Leech() : 0, heal = 0;
    if (leech < 1 || !random.Next().WithPercentage(leech)) return nullptr;
    // Each hit is rounded up by itself: two hits of 5 at 10 percent heal 1 + 1.
    for (int32_t damage : event.Damages) heal += CeilPercentage(damage, battle.LeechStatHealPercentageEnemy);
    if (heal < 1) return nullptr;
    auto healed = About<MonsterHealedEvent>(Id);
    healed->Amount = heal;
    healed->NewHealth = HealthAfter(heal);
    healed->IsLeech = true;
    SetHealth(healed->NewHealth);
    return healed;
}

}

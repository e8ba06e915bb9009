#include "engine/battle/battle_engine.h"
#include "engine/battle/battle_monster.h"
#include "engine/battle/player_turn.h"
#include "engine/battle/room.h"
#include "engine/battle/units.h"
#include "engine/config/config.h"
#include "engine/config/monster_data.h"
#include "engine/foundation/arithmetic.h"

#include <algorithm>

namespace Qor::Engine {

// What a monster makes of a blow.
std::shared_ptr<MonsterDamagedEvent> BattleMonster::ReceiveBlow(const Blow& blow) {
    auto damaged = About<MonsterDamagedEvent>(Id);
    damaged->EventId = Format("{0}.Damaged", Id);
    damaged->PrerequisiteEvents = {typeid(SuperCastEvent), typeid(ComboCastEvent), typeid(SpellCastEvent)};
    damaged->DidAttemptDamage = blow.DidAttemptDamage;
    damaged->Source = blow.WasSkillAttack ? MonsterDamageSource::PlayerAbility : MonsterDamageSource::PlayerMeleeAttack;
    damaged->AttackStrength = blow.Strength;
    damaged->Effectiveness = blow.Effectiveness;
    damaged->Elements = blow.Element;
    damaged->BlockedTraits = blow.BlockedTraits;
    damaged->AffectingElements = blow.AffectingElements;

    int32_t strength = DodgeOrTake(blow, *damaged);
    bool destroys = !damaged->WasDodged && blow.DestroyChance > 0 && random.Next().WithPercentage(blow.DestroyChance);
    if (!blow.IgnoreElementsAndDefence) {
        strength = PassShields(strength, blow, *damaged);
        if (strength > 0) strength = GetDamage(strength, blow.Effectiveness);
    }
    PassDefence(strength, blow, *damaged);
    if (!blow.IgnoreElementsAndDefence && Has(ActorStatus::DivineShield)) {
        damaged->BaseDamage = damaged->TraitInflictedDamage = 0;
        damaged->TraitDamages.clear();
    }

    int32_t health = Health(), maxHealth = State().GetMonsterMaxHealth(Id);
    int32_t damage = damaged->BaseDamage + damaged->TraitInflictedDamage;
    if (destroys && damage > 0 && damage < health) damaged->DestroyInflictedDamage = CeilPercentage(health - damage, battle.DestroyStatDamagePercentagePlayer);
    if (blow.Blows) {
        auto* count = blow.Blows->Counts.Find(Id);
        damaged->BlowIndex = count ? *count : 0;
        blow.Blows->Counts.Set(Id, damaged->BlowIndex + 1);
    }
    damaged->TotalDamage = damage + damaged->DestroyInflictedDamage;
    int32_t left = std::max(health - damaged->TotalDamage, 0);
    if (left == 0) left = ResistDeath(health, maxHealth, *damaged);
    if (left != health) SetHealth(left);
    if (left < health) SetDamageFlag(true);
    UseDivineShield(blow, *damaged);
    if (left < health && blow.AllowEnrage) Enrage(*damaged);
    if (blow.HealAmount > 0 && left > 0) {
        left = HealthAfter(blow.HealAmount);
        damaged->MonsterHealedEvent = About<MonsterHealedEvent>(Id);
        damaged->MonsterHealedEvent->NewHealth = left;
        damaged->MonsterHealedEvent->Amount = blow.HealAmount;
        SetHealth(left);
    }
    if (left < 1) DeathSorting = battle.Room()->DeathCount++;
    damaged->PrevHealth = health;
    damaged->NewHealth = left;
    AddPvPProgress(*damaged);
    return damaged;
}

// The strength that is left of a blow: nothing when it is dodged, more when it is critical.
int32_t BattleMonster::DodgeOrTake(const Blow& blow, MonsterDamagedEvent& damaged) {
    int32_t dodge = std::max(0, Dodge() - blow.Accuracy);
    damaged.WasDodged = dodge > 0 && blow.AllowDodge && random.Next().WithPercentage(dodge);
    if (damaged.WasDodged) return 0;
    damaged.WasCritical = blow.ForceCritical || (blow.CriticalChance > 0 && blow.AllowCritical && random.Next().WithPercentage(blow.CriticalChance));
    return damaged.WasCritical ? blow.Strength + CeilPercentage(blow.Strength, blow.CriticalMult) : blow.Strength;
}

// The health after a deadly blow: 0, unless an awakened skill keeps the monster alive.
int32_t BattleMonster::ResistDeath(int32_t healthBefore, int32_t maxHealth, MonsterDamagedEvent& damaged) {
    DeathResistance resistance(float(healthBefore) / float(maxHealth), maxHealth);
    for (auto& skill : AffectingPassiveAwakenSkills()) resistance.Try(*skill, random);
    if (resistance.Health < 1) return 0;
    damaged.MonsterResistedDeathEvent = About<MonsterResistedDeathEvent>(Id);
    damaged.MonsterResistedDeathEvent->NewHealth = resistance.Health;
    return resistance.Health;
}

void BattleMonster::SetDamageFlag(bool flag) {
    auto event = About<MonsterSetDamageFlagEvent>(Id);
    event->DamageFlag = flag;
    battle.Events.SilentPost(std::move(event));
}

// What protection and both kinds of shields let through. A PvP shield takes a whole blow, and all others of the same stand.
int32_t BattleMonster::PassShields(int32_t strength, const Blow& blow, MonsterDamagedEvent& damaged) {
    if (strength < 1) return strength;
    strength = CeilPercentage(strength, std::max(0, 100 - State().GetActorStatusValue(Id, ActorStatus::Protected)));
    if (strength < 1) return strength;
    auto change = ShieldChange();
    auto report = [&](bool weakened) {
        battle.Events.SilentPost(change);
        damaged.MonsterShieldChangedEvent = change;
        if (weakened) SetDamageFlag(true);
    };
    if (change->PrevPvpShield > 0) {
        change->PvpShield = std::max(0, change->PrevPvpShield - strength);
        damaged.ShieldedDamage = strength;
        report(change->PvpShield < change->PrevPvpShield);
        return 0;
    }
    if (blow.Blows && std::ranges::count(blow.Blows->ShieldedMonsters, Id)) {
        damaged.ShieldedDamage = strength;
        return 0;
    }
    if (change->PrevShield < 1) return strength;
    auto [passed, newShield] = ApplyMonsterShield(strength, change->PrevShield, true);
    change->Shield = newShield;
    damaged.ShieldedDamage = strength - passed;
    report(change->Shield < change->PrevShield);
    return passed;
}

// Traits add their own damages, then armour and skills take from each.
void BattleMonster::PassDefence(int32_t strength, const Blow& blow, MonsterDamagedEvent& damaged) {
    damaged.BaseDamage = strength;
    if (strength < 1 || blow.IgnoreElementsAndDefence) return;
    float armor = 1;
    for (Traits trait : Enumerate(MonsterData->Traits)) armor *= battle.Conf.traits.At(trait).ArmorBonus;
    int32_t defence = int32_t(armor * float(Defence()));
    auto passes = [&](int32_t damage) { return blow.AllowDefence ? battle.ApplyMonsterDefence(damage, defence, blow.ArmorPenetration) : damage; };

    auto effects = battle.ApplyTraits(strength, MonsterData->Traits, blow.HeroTraits, blow.HeroStars);
    int32_t main = std::max(0, strength - effects.Blocked), passed = main > 0 ? passes(main) : main;
    damaged.DidBlocking = passed < main;
    damaged.BaseDamage = ApplyReceivedDamageReduction(passed, blow.Element);
    damaged.TraitDamages = std::move(effects.Damages);
    for (auto& extra : damaged.TraitDamages) {
        extra.Damage = ApplyReceivedDamageReduction(passes(extra.Damage), blow.Element);
        damaged.TraitInflictedDamage += extra.Damage;
    }
}

// An ability breaks the shield; melee blows of this turn all bounce off.
void BattleMonster::UseDivineShield(const Blow& blow, MonsterDamagedEvent& damaged) {
    if (!Has(ActorStatus::DivineShield)) return;
    auto removed = RemoveStatus(ActorStatus::DivineShield);
    if (blow.WasSkillAttack) damaged.MonsterStatusChangeEvents.push_back(std::move(removed));
    else AddStatus(ActorStatus::DivineShield, {.Turns = 1});
}

void BattleMonster::Enrage(MonsterDamagedEvent& damaged) {
    if (!IsAlive() || Has(ActorStatus::Cursed) || !HasAny(MonsterData->SpecialSkills, SpecialSkills::Enrage)) return;
    for (auto& skill : {battle.Setup.LeaderSkill, battle.Setup.ReinforcementSkill})
        if (HasAny(battle.GetSkill(skill).BlockEnemyStates, ActorStatus::Enraged)) return;
    auto turns = About<MonsterTurnsChangedEvent>(Id);
    turns->TurnsUntilAttack = 1;
    turns->PrevTurnsUntilAttack = State().GetMonsterTurnsUntilAttack(Id);
    battle.Events.SilentPost(turns);
    damaged.MonsterTurnsChangedEvent = std::move(turns);
    damaged.MonsterStatusChangeEvents.push_back(AddStatus(ActorStatus::Enraged, {.Turns = WholeBattle}));
}

}

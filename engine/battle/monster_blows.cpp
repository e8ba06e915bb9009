/*
 * Carries a blow against a monster from its strength to the health that is left. Chance comes
 * first with dodge, critical hit and destroy; then a calculation without chance or side effects
 * deals with protection, shields, traits and armour; after it the shields, health, flags and
 * statuses are written to the live state. The same calculation serves the forecast for a whole
 * hand, where it runs hero after hero and the shields are carried along instead of stored. The
 * steps read what earlier ones wrote, so their order must be kept.
 */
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
    // This roll follows those for dodge and critical hit, and a dodged blow or a chance of 0 draws
    // nothing.
    bool destroys = !damaged->WasDodged && blow.DestroyChance > 0 && random.Next().WithPercentage(blow.DestroyChance);
    // The calculation gets the shields as plain values and hands back what is left of them;
    // WeakenShields then stores that.
    auto impact = ImpactOf(blow, strength, {State().GetMonsterPvpShield(Id), State().GetMonsterShield(Id)});
    WeakenShields(impact.Left, *damaged);
    damaged->ShieldedDamage = impact.ShieldedDamage;
    damaged->DidBlocking = impact.DidBlocking;
    damaged->BaseDamage = impact.BaseDamage;
    damaged->TraitInflictedDamage = impact.TraitInflictedDamage;
    damaged->TraitDamages = std::move(impact.TraitDamages);

    int32_t health = Health(), maxHealth = State().GetMonsterMaxHealth(Id);
    int32_t damage = impact.Damage();
    // Destroy takes a share of the health that would remain, and only from a monster that was hurt
    // and would survive. With 1000 health, 400 damage and 10 percent it adds 60, so the total is
    // 460.
    if (destroys && damage > 0 && damage < health) damaged->DestroyInflictedDamage = CeilPercentage(health - damage, battle.DestroyStatDamagePercentagePlayer);
    // Blows on the same monster are numbered from 0 in the order they land, as long as the caller
    // supplies the counter.
    if (blow.Blows) {
        auto* count = blow.Blows->Counts.Find(Id);
        damaged->BlowIndex = count ? *count : 0;
        blow.Blows->Counts.Set(Id, damaged->BlowIndex + 1);
    }
    damaged->TotalDamage = damage + damaged->DestroyInflictedDamage;
    int32_t left = std::max(health - damaged->TotalDamage, 0);
    if (left == 0) left = ResistDeath(health, maxHealth, *damaged);
    // Health must be stored before the steps below, because Enrage asks whether the monster lives
    // and the heal starts from the stored health.
    if (left != health) SetHealth(left);
    if (left < health) SetDamageFlag(true);
    // ImpactOf has to see the divine shield still in place, so it is used up only after the damage
    // is settled.
    UseDivineShield(blow, *damaged);
    if (left < health && blow.AllowEnrage) Enrage(*damaged);
    if (blow.HealAmount > 0 && left > 0) {
        left = HealthAfter(blow.HealAmount);
        damaged->MonsterHealedEvent = About<MonsterHealedEvent>(Id);
        damaged->MonsterHealedEvent->NewHealth = left;
        damaged->MonsterHealedEvent->Amount = blow.HealAmount;
        SetHealth(left);
    }
    // The room's counter gives the dead their order, the first one getting the value the counter
    // had before.
    if (left < 1) DeathSorting = battle.Room()->DeathCount++;
    damaged->PrevHealth = health;
    damaged->NewHealth = left;
    AddPvPProgress(*damaged);
    return damaged;
}

// The strength that is left of a blow: nothing when it is dodged, more when it is critical.
int32_t BattleMonster::DodgeOrTake(const Blow& blow, MonsterDamagedEvent& damaged) {
    // Accuracy takes points off the dodge chance: 30 against an accuracy of 20 leaves 10. At 0 or
    // below no random number is drawn.
    int32_t dodge = std::max(0, Dodge() - blow.Accuracy);
    damaged.WasDodged = dodge > 0 && blow.AllowDodge && random.Next().WithPercentage(dodge);
    if (damaged.WasDodged) return 0;
    damaged.WasCritical = blow.ForceCritical || (blow.CriticalChance > 0 && blow.AllowCritical && random.Next().WithPercentage(blow.CriticalChance));
    // The multiplier is an addition to the full strength, so 200 with 50 becomes 300.
    return damaged.WasCritical ? blow.Strength + CeilPercentage(blow.Strength, blow.CriticalMult) : blow.Strength;
}

// The health after a deadly blow: 0, unless an awakened skill keeps the monster alive.
int32_t BattleMonster::ResistDeath(int32_t healthBefore, int32_t maxHealth, MonsterDamagedEvent& damaged) {
    // The skills get the share of health from before the blow, so one that asks for a certain
    // health is judged by how the monster stood then.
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

// All that a blow meets but chance, so that it can be foretold. Protection takes a part, then a shield: one of PvP takes the whole blow,
// and all others of the same stand. Traits add their own damages; armour and skills take from each, a divine shield takes all.
BattleMonster::Impact BattleMonster::ImpactOf(const Blow& blow, int32_t strength, Shields shields) const {
    Impact impact{.Left = shields};
    // Such a blow goes through whole: protection, shields, traits and armour are skipped and the
    // shields come back unchanged.
    if (blow.IgnoreElementsAndDefence) {
        impact.Undefended = impact.BaseDamage = strength;
        return impact;
    }
    // Protection works in percent and cannot turn damage into healing: 30 leaves 70 percent, 100
    // or more leaves nothing.
    strength = CeilPercentage(strength, std::max(0, 100 - State().GetActorStatusValue(Id, ActorStatus::Protected)));
    // Nothing spills over from a PvP shield. A shield of 50 hit by 80 drops to 0, reports 80 as
    // shielded and lets no damage through. A covered blow is stopped the same way after the shield
    // has reached 0.
    if (shields.PvpShield > 0 || blow.IsCovered) {
        impact.Left.PvpShield = std::max(0, shields.PvpShield - strength);
        impact.ShieldedDamage = strength;
        return impact;
    }
    auto [unshielded, shield] = ApplyMonsterShield(strength, shields.Shield, true);
    impact.Left.Shield = shield;
    impact.ShieldedDamage = strength - unshielded;
    // Effectiveness comes after the shield, so the shield wears down by the strength before
    // elements are weighed.
    strength = GetDamage(unshielded, blow.Effectiveness);

    float armor = 1;
    for (Traits trait : Enumerate(MonsterData->Traits)) armor *= battle.Conf.traits.At(trait).ArmorBonus;
    // The bonuses multiply: two traits of 1.5 on a defence of 100 give 225. Fractions are cut off.
    int32_t defence = int32_t(armor * float(Defence()));
    auto passes = [&](int32_t damage) { return blow.AllowDefence ? battle.ApplyMonsterDefence(damage, defence, blow.ArmorPenetration) : damage; };
    auto effects = battle.ApplyTraits(strength, MonsterData->Traits, blow.HeroTraits, blow.HeroStars);
    int32_t main = std::max(0, strength - effects.Blocked), passed = main > 0 ? passes(main) : main;
    // This figure leaves out armour and skills, and it is set before the divine shield ends the
    // calculation, so it is known even when no damage follows.
    impact.Undefended = main + effects.Inflicted;
    impact.DidBlocking = passed < main;
    if (Has(ActorStatus::DivineShield)) return impact;
    impact.BaseDamage = ApplyReceivedDamageReduction(passed, blow.Element);
    impact.TraitDamages = std::move(effects.Damages);
    // Armour and reduction apply to each trait damage by itself, so several small ones lose more
    // to a fixed reduction than a single large one would.
    for (auto& extra : impact.TraitDamages) {
        extra.Damage = ApplyReceivedDamageReduction(passes(extra.Damage), blow.Element);
        impact.TraitInflictedDamage += extra.Damage;
    }
    return impact;
}

BattleMonster::Impact BattleMonster::ForecastStand(const Hand& hand) const {
    Impact all{.Left = {State().GetMonsterPvpShield(Id), State().GetMonsterShield(Id)}};
    // Decided once for the whole hand: a PvP shield that stands at the start stops the blows of
    // later heroes too, even after an earlier one has worn it down.
    bool isCovered = all.Left.PvpShield > 0;
    for (auto* hero : battle.HeroObjects()) {
        if (!hero->CanMeleeAttack(hand)) continue;
        auto blow = hero->NewBlow(*this, hero->BoostStrength(State(), Id, hero->GetMeleeAttackStrength(hand), hero->Elements()), hand);
        blow.IsCovered = isCovered;
        // The strength goes in directly, without the rolls for dodge, critical hit or destroy.
        auto impact = ImpactOf(blow, blow.Strength, all.Left);
        // Heals are taken off the sum, so it holds the net loss. With 100 health, two blows of 60
        // that heal 10 each make a net 100, and a third one heals nothing.
        int32_t heal = all.Damage() < Health() ? blow.HealAmount : 0;       // the dead heal no more
        all.Left = impact.Left;
        all.Undefended += impact.Undefended - heal;
        all.BaseDamage += impact.Damage() - heal;
    }
    return all;
}

void BattleMonster::WeakenShields(Shields left, MonsterDamagedEvent& damaged) {
    auto change = ShieldChange();
    change->PvpShield = left.PvpShield;
    change->Shield = left.Shield;
    // Without a change there is no event and no damage flag; a blow that merely wears down a
    // shield does set the flag.
    if (change->PvpShield == change->PrevPvpShield && change->Shield == change->PrevShield) return;
    battle.Events.SilentPost(change);
    damaged.MonsterShieldChangedEvent = std::move(change);
    SetDamageFlag(true);
}

// An ability breaks the shield; melee blows of this turn all bounce off.
void BattleMonster::UseDivineShield(const Blow& blow, MonsterDamagedEvent& damaged) {
    // For melee the status is put back for one turn after its removal, which shortens whatever
    // time it had. The removal is then not reported, as the monster still has its shield.
    if (!Has(ActorStatus::DivineShield)) return;
    auto removed = RemoveStatus(ActorStatus::DivineShield);
    if (blow.WasSkillAttack) damaged.MonsterStatusChangeEvents.push_back(std::move(removed));
    else AddStatus(ActorStatus::DivineShield, {.Turns = 1});
}

void BattleMonster::Enrage(MonsterDamagedEvent& damaged) {
    if (!IsAlive() || Has(ActorStatus::Cursed) || !HasAny(MonsterData->SpecialSkills, SpecialSkills::Enrage)) return;
    // A single party skill that wards off Enraged is enough to stop the rage and the early attack
    // with it.
    for (auto& skill : {battle.Setup.LeaderSkill, battle.Setup.ReinforcementSkill})
        if (HasAny(battle.GetSkill(skill).BlockEnemyStates, ActorStatus::Enraged)) return;
    auto turns = About<MonsterTurnsChangedEvent>(Id);
    turns->TurnsUntilAttack = 1;
    // The old countdown has to be read before the event is posted, since posting sets it to 1.
    turns->PrevTurnsUntilAttack = State().GetMonsterTurnsUntilAttack(Id);
    battle.Events.SilentPost(turns);
    damaged.MonsterTurnsChangedEvent = std::move(turns);
    damaged.MonsterStatusChangeEvents.push_back(AddStatus(ActorStatus::Enraged, {.Turns = WholeBattle}));
}

}

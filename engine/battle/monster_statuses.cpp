/*
 * Keeps a monster's tokens, statuses and shields and applies what the statuses do to it over time.
 * Changes go through events: the silent ones update the battle state, and a change event describes
 * the result for the caller to post or to put into a larger event. AddActiveAbility decides which
 * statuses an ability may give and with what value, and ApplyActiveAbilities later reads those
 * values back as damage or healing. The helpers at the end fill the events that several operations
 * share, here and in the attack code.
 */
#include "engine/battle/battle_engine.h"
#include "engine/battle/battle_monster.h"
#include "engine/battle/room.h"
#include "engine/battle/trait_effects.h"
#include "engine/battle/units.h"
#include "engine/config/config.h"
#include "engine/config/hero_data.h"
#include "engine/config/monster_data.h"
#include "engine/foundation/arithmetic.h"

#include <algorithm>
#include <cmath>

namespace Qor::Engine {

// --- tokens ---

std::shared_ptr<MonsterTokensAddedEvent> BattleMonster::AddToken(int32_t count) {
    // A monster without such an ability, or a cursed one, collects nothing, and the caller gets
    // null.
    if (IsNoAbility(MonsterData->PvpAbility) || Has(ActorStatus::Cursed)) return nullptr;
    int32_t before = State().GetMonsterTokenCount(Id);
    auto added = About<MonsterTokensAddedEvent>(Id);
    // Tokens stop at the requirement: with 8 of 10, adding 5 gives 10 and reports 2 as added. A
    // full monster still posts an event, with 0 added.
    added->NewTokenCount = std::min(before + count, GetPvPAbilityTokenRequirement());
    added->AddedTokens = added->NewTokenCount - before;
    battle.Events.SilentPost(added);
    return added;
}

// Works like AddToken, but with an ability, a count and a limit of its own, so the two kinds fill
// up independently.
std::shared_ptr<MonsterComboTokensAddedEvent> BattleMonster::AddComboToken(int32_t count) {
    if (IsNoAbility(MonsterData->PvpComboAbility) || Has(ActorStatus::Cursed)) return nullptr;
    int32_t before = State().GetMonsterComboTokenCount(Id);
    auto added = About<MonsterComboTokensAddedEvent>(Id);
    added->NewComboTokenCount = std::min(before + count, GetPvPComboAbilityTokenRequirement());
    added->AddedTokens = added->NewComboTokenCount - before;
    battle.Events.SilentPost(added);
    return added;
}

// --- statuses: the state knows them at once, the event tells the client ---

std::shared_ptr<MonsterStatusChangeEvent> BattleMonster::StatusChange(ActorStatus before) const {
    auto change = About<MonsterStatusChangeEvent>(Id);
    change->Status = State().GetActorStatus(Id);
    // Call this after the state has changed, with the statuses from before. If Poisoned and Frozen
    // became Poisoned and Burning, then Added is Burning and Removed is Frozen.
    change->Added = change->Status & ~before;
    change->Removed = before & ~change->Status;
    change->PrerequisiteEvents = {typeid(PreRoomEnteredEvent), typeid(RoomEnteredEvent), typeid(SuperCastEvent), typeid(ComboCastEvent),
                                  typeid(SpellCastEvent)};
    return change;
}

std::shared_ptr<MonsterStatusChangeEvent> BattleMonster::AddStatus(ActorStatus statuses, StatusTerms terms) {
    auto before = State().GetActorStatus(Id);
    int32_t turn = State().GetTurnIndex();
    // Terms count from the current turn: at turn 7, SkipTurns 1 and Turns 3 give 8 and 10. All
    // statuses in one call share this entry.
    StatusEntry entry{terms.Value, turn + terms.SkipTurns, turn + terms.Turns};
    for (ActorStatus status : Enumerate(statuses))
        battle.Events.SilentPost(std::make_shared<BattleStateAddActorStatusEvent>(Id, status, entry, turn));
    return StatusChange(before);
}

// The returned change is not posted here. CheckDeath puts it into the death event, and
// ApplyActiveAbilities posts it.
std::shared_ptr<MonsterStatusChangeEvent> BattleMonster::RemoveStatus(ActorStatus statuses) {
    auto before = State().GetActorStatus(Id);
    for (ActorStatus status : Enumerate(statuses)) battle.Events.SilentPost(std::make_shared<BattleStateRemoveActorStatusEvent>(Id, status));
    return StatusChange(before);
}

// --- strength and damage ---

int32_t BattleMonster::BoostStrength(const BattleHeroId& target, int32_t strength, Elements damage) const {
    if (!battle.IsPvPDungeon()) return strength;
    int32_t extra = 0;
    auto& skill = battle.EnemyLeaderSkill;
    if (IsPermafrost(skill) && !target.IsEmpty() && HasAny(State().GetActorStatus(target), ActorStatus::Frozen))
        extra = CeilPercentage(strength, battle.GetSkill(skill).ExtraValue);
    // Without a target there are no traits to match, and the bonus against frozen heroes is out as
    // well.
    auto traits = target.IsEmpty() ? Traits::None : battle.GetHero(target).HeroData.Traits;
    // Both extras are taken from the original strength, so they add and do not multiply. With
    // strength 200, an ExtraValue of 25 gives 50, and a StrengthBoost of 30 makes 280.
    return strength + extra + StrengthBoost(AffectingPassiveAwakenSkills(), strength, damage, traits);
}

// Shared by status damage and by what strikes back at an attacker. Immune wins over any reduction,
// and the result is never negative.
int32_t BattleMonster::ApplyReceivedDamageReduction(int32_t damage, Elements damageElements) const {
    if (Has(ActorStatus::Immune)) return 0;
    return std::max(0, damage - DamageReduction(AffectingPassiveAwakenSkills(), damage, damageElements));
}

// --- statuses that abilities give ---

std::vector<std::shared_ptr<MonsterStatusChangeEvent>> BattleMonster::AddActiveAbility(const ActiveAbility& active) {
    auto& globals = *battle.Conf.globals;
    // Starts from all the ability would add; each step below can only take statuses away.
    auto allowed = active.StateAdd;
    for (auto& skill : {battle.Setup.LeaderSkill, battle.Setup.ReinforcementSkill}) allowed &= ~battle.GetSkill(skill).BlockEnemyStates;
    if (Has(ActorStatus::BuffPrevented)) allowed &= ~globals.CursePreventStatuses;
    if (Has(ActorStatus::DebuffPrevented)) allowed &= ~globals.BlessingPreventStatuses;
    // The wait grows by the delay, from 2 turns to 5 with a delay of 3. This happens even if no
    // duration is given.
    if (active.Delay > 0 && HasAny(allowed, ActorStatus::Delayed)) SetTurnsUntilAttack(State().GetMonsterTurnsUntilAttack(Id) + active.Delay);

    std::vector<std::shared_ptr<MonsterStatusChangeEvent>> changes;
    if (active.Duration <= 0 && active.Delay <= 0) return changes;
    auto& ability = battle.Conf.abilities.At(active.Ability);
    for (ActorStatus status : Enumerate(allowed)) {
        // Only a default: the switch and the passed terms below may replace it.
        StatusTerms terms{.Turns = active.Duration, .Value = StatusValue(ability, status)};
        switch (status) {
        case ActorStatus::Poisoned:
        case ActorStatus::Suicide: terms.Value = active.StateDamage; break;
        case ActorStatus::Corrupted:
        // Rounds to the nearest whole number, with halves going to the even one in the default
        // rounding mode: 25 * 1.5 becomes 38, but 15 * 1.5 becomes 22.
        case ActorStatus::Burning: terms.Value = int32_t(std::lrintf(float(active.StateDamage) * active.StateDamageMultiplier)); break;
        case ActorStatus::Healing: terms.Value = int32_t(std::lrintf(float(terms.Value) * active.StateHealMultiplier)); break;
        case ActorStatus::Delayed: terms.Turns = WholeBattle; break;
        default: break;
        }
        if (HasAny(status, HurtingStatuses)) {
            // Must stand before the traits are applied, because they may turn the value negative
            // on purpose.
            if (terms.Value < 1) continue;
            if (!active.Hero.IsEmpty()) {                                   // some monsters feed on what should hurt them
                auto block = ApplyTraitsToDamage(battle.Conf, battle.GetHero(active.Hero).HeroData, terms.Value, MonsterData->Traits,
                                                 State().GetMonsterElements(Id));
                // A negative value marks healing. A Burning value of -40 reaches
                // ApplyActiveAbilities as damage -40 and gives 40 health.
                terms.Value = block.Heal > 0 ? -block.Heal : block.Damage;
            }
        }
        // A status passed on keeps its value and its remaining time, so this comes after the
        // switch and the traits. With 2 turns left and 1 elapsed, at turn 7 the entry gets 6 and
        // 9, as if it had begun earlier.
        if (active.Passed)
            if (auto passed = active.Passed->find(status); passed != active.Passed->end())
                terms = {.Turns = passed->second.TurnsLeft, .Value = passed->second.Value, .SkipTurns = -passed->second.TurnsElapsed};
        changes.push_back(AddStatus(status, terms));
        // The resistance lasts for the whole battle and so outlives the freeze that brought it; a
        // stun does the same below.
        if (status == ActorStatus::Frozen) changes.push_back(AddStatus(ActorStatus::FreezeResistant, {.Turns = WholeBattle}));
        if (status == ActorStatus::Stunned) changes.push_back(AddStatus(ActorStatus::StunResistant, {.Turns = WholeBattle}));
    }
    return changes;
}

// Poison, fire and healing work each time; corruption and a death sentence once, as they run out.
void BattleMonster::ApplyActiveAbilities() {
    int32_t healthBefore = Health();
    ActorStatus expired = ActorStatus::None;
    for (ActorStatus status : Enumerate(State().GetActorStatus(Id))) {
        // Once the monster is dead, the remaining statuses neither act nor get marked as expired.
        if (Health() < 1) break;
        // At turn 7, whatever expires at turn 9 or earlier counts as running out now; 10 goes on.
        bool expires = State().GetActorStatusExpiration(Id, status) <= State().GetTurnIndex() + 2;
        int32_t value = State().GetActorStatusValue(Id, status), damage = 0;
        switch (status) {
        case ActorStatus::Suicide:
        case ActorStatus::Corrupted: damage = expires ? value : 0; break;
        // Healing is negative damage from here on, and the floor of 0 keeps it from ever hurting.
        case ActorStatus::Healing: damage = -std::max(0, battle.ApplyRec(Recovery(), value)); break;
        // A share of the current health, so poison weakens as it works: at 10 percent, 200 health
        // loses 20, then 180 loses 18.
        case ActorStatus::Poisoned: damage = CeilPercentage(Health(), value); break;
        case ActorStatus::Burning: damage = value; break;
        // Other statuses skip the expiry mark too, so this method does not remove them.
        default: continue;
        }
        if (expires) expired |= status;
        // Healing enters as 0 and so bypasses the reduction. An immune monster suffers nothing,
        // yet its status still runs out.
        if (int32_t suffered = ApplyReceivedDamageReduction(std::max(0, damage), Elements::None); suffered > 0) SufferStatusDamage(suffered);
        if (damage < 0 && Health() > 0) {
            auto healed = About<MonsterHealedEvent>(Id);
            healed->Amount = -damage;
            healed->NewHealth = HealthAfter(-damage);
            battle.Events.Post(std::move(healed));
        }
    }
    // Only a monster that was alive at the start is marked. The mark must be set before
    // CheckDeath, which uses it to hold back certain abilities and children.
    if (healthBefore > 0 && Health() < 1) {
        auto killed = About<MonsterSetWasKilledWithStateDamageEvent>(Id);
        killed->WasKilledWithStateDamage = true;
        battle.Events.SilentPost(std::move(killed));
    }
    // Removed only after the loop, which still reads their values and expirations from the state.
    for (ActorStatus status : Enumerate(expired)) battle.Events.Post(RemoveStatus(status));
}

void BattleMonster::SufferStatusDamage(int32_t damage) {
    auto shield = ShieldChange();
    // Only the PvP shield takes part; the ordinary one stays as ShieldChange filled it. If 20 of
    // 50 get through, 20 is inflicted and 30 is reported as shielded.
    auto [inflicted, newShield] = ApplyMonsterShield(damage, shield->PrevPvpShield, false);
    shield->PvpShield = newShield;
    // Posted before the shield is moved into the damage event, which leaves the pointer empty.
    battle.Events.SilentPost(shield);
    auto damaged = Damaged(MonsterDamageSource::Status, inflicted, std::max(Health() - inflicted, 0));
    // Numbers the deaths in a room in the order they happen: the first takes the count as it
    // stands, the next one more.
    if (damaged->NewHealth < 1) DeathSorting = battle.Room()->DeathCount++;
    damaged->ShieldedDamage = damage - inflicted;
    damaged->MonsterShieldChangedEvent = std::move(shield);
    damaged->PrerequisiteEvents = {typeid(StandEvent)};
    battle.Events.Post(std::move(damaged));
}

// --- events that several operations make ---

// Both shields as they are: the caller enters what changes.
std::shared_ptr<MonsterShieldChangedEvent> BattleMonster::ShieldChange() const {
    auto change = About<MonsterShieldChangedEvent>(Id);
    // Old and new start out equal, so a shield the caller leaves alone shows no change.
    change->Shield = change->PrevShield = State().GetMonsterShield(Id);
    change->MaxShield = State().GetMonsterMaxShield(Id);
    change->ShieldExpiration = State().GetMonsterShieldExpiration(Id);
    change->PvpShield = change->PrevPvpShield = State().GetMonsterPvpShield(Id);
    change->MaxPvpShield = State().GetMonsterMaxPvpShield(Id);
    return change;
}

// Damage that is no blow. The health changes when the event is posted.
std::shared_ptr<MonsterDamagedEvent> BattleMonster::Damaged(MonsterDamageSource source, int32_t damage, int32_t newHealth) const {
    auto damaged = About<MonsterDamagedEvent>(Id);
    // CheckDeath names this same id as a prerequisite, so the two formats must stay alike.
    damaged->EventId = Format("{0}.Damaged", Id);
    damaged->Source = source;
    damaged->DidAttemptDamage = true;
    damaged->AttackStrength = damaged->BaseDamage = damaged->TotalDamage = damage;
    damaged->PrevHealth = Health();
    damaged->NewHealth = newHealth;
    // Needs both health values set above. It also reports the loss to the battle, so build this
    // event only for damage that will take effect.
    AddPvPProgress(*damaged);
    return damaged;
}

void BattleMonster::AddPvPProgress(MonsterDamagedEvent& damaged) const {
    // Counts the health really lost, not the strength: 50 damage against 30 health counts as 30.
    damaged.TotalPvPProgressDidPassThreshold = battle.MonsterHealthDepleted(damaged.PrevHealth - damaged.NewHealth);
    damaged.TotalPvPProgress = battle.TotalMonsterHealthDepletedPercentage();
    damaged.TotalPvPPoints = battle.DungeonRewards->PvPPoints;
}

// Takes the final number of turns, not a difference; the old one must be read before the event is
// posted.
void BattleMonster::SetTurnsUntilAttack(int32_t turns) {
    auto changed = About<MonsterTurnsChangedEvent>(Id);
    changed->PrevTurnsUntilAttack = State().GetMonsterTurnsUntilAttack(Id);
    changed->TurnsUntilAttack = turns;
    battle.Events.SilentPost(std::move(changed));
}

}

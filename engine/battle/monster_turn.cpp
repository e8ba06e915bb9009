/*
 * Plays one monster's turn and gathers what happened in the single event that Play returns. Play
 * counts down, lets shield and health grow back, and hands over to Act unless the monster is
 * frozen or stunned. Act settles on an ability or a special skill before Attack runs, and the two
 * share that choice through the fields ability, specialSkill and statusSkills. Numbers are read
 * from the live battle state, while changes go out as posted events or through the monster itself.
 * The choices belong to one turn, so PlayTurn makes a new MonsterTurn for each call.
 */
#include "core/log.h"
#include "engine/battle/battle_engine.h"
#include "engine/battle/battle_monster.h"
#include "engine/battle/units.h"
#include "engine/config/config.h"
#include "engine/config/monster_data.h"
#include "engine/foundation/arithmetic.h"
#include "engine/foundation/unit_flags.h"

#include <algorithm>
#include <cmath>

namespace Qor::Engine {

using enum MonsterAbilityFlags;

// One turn of a monster: it counts down, recovers, perhaps uses an ability, and strikes when its time has come.
class MonsterTurn {
public:
    // The monster's data is dereferenced here, so it must be set before a turn is played.
    MonsterTurn(BattleEngine& battle, BattleMonster& monster, const QorNoise& noise)
        : battle(battle), monster(monster), data(*monster.MonsterData), state(battle.Events.LiveState), globals(*battle.Conf.globals), random(noise) {}

    std::shared_ptr<MonsterPlayTurnEvent> Play(const BattleMonsterId& previous) {
        event->MonsterPreTurnEvent = About<MonsterPreTurnEvent>(monster.Id);
        event->MonsterPreTurnEvent->PreviousMonsterId = previous;
        event->MonsterPreTurnEvent->PrevTurnsUntilAttack = state.GetMonsterTurnsUntilAttack(monster.Id);
        // A held monster keeps its countdown where it was, regrows no shield and doesn't act. Its
        // elements, its health and its tokens are still looked after below.
        bool isHeld = monster.Has(ActorStatus::Frozen | ActorStatus::Stunned);
        if (!isHeld) {
            monster.SetTurnsUntilAttack(std::max(state.GetMonsterTurnsUntilAttack(monster.Id) - 1, 0));
            // The damage flag must be read before it is cleared below: a shield grows back only if
            // the flag wasn't raised since the monster's last turn.
            if (battle.IsPvPDungeon() && !state.GetMonsterDamageFlag(monster.Id)) RegenerateShield();
        }
        monster.SetDamageFlag(false);
        UpdateElements();
        // Kept in a local because Act sets the countdown anew. With 1 turn left before and a
        // TurnDelay of 3, turns is 0 here, and the closing read of the state gives 3.
        int32_t turns = state.GetMonsterTurnsUntilAttack(monster.Id);
        event->MonsterPreTurnEvent->TurnsUntilAttack = event->PrevTurnsUntilAttack = turns;
        event->MonsterPreTurnEvent->EventId = Format("{0}.PreTurnEvent", monster.Id);
        event->MonsterPreTurnEvent->PrerequisiteEvents = {typeid(OpponentTurnEvent)};
        Regenerate();

        if (!isHeld) {
            Act(turns);
            constexpr auto ending = ActorStatus::Delayed | ActorStatus::StunResistant | ActorStatus::FreezeResistant;
            // These statuses go only when the monster's time had come and it wasn't held, so they
            // last through the turns in which it merely counts down.
            if (turns <= 0 && monster.Has(ending)) LoseStatuses(ending);
        }
        // Held monsters earn tokens too. They are added after Act, so they can't pay for an
        // ability before the next turn.
        if (globals.PvpDefendingPartyTokensPerTurn > 0) {
            event->MonsterTokensAddedEvent = monster.AddToken(globals.PvpDefendingPartyTokensPerTurn);
            event->MonsterComboTokensAddedEvent = monster.AddComboToken(globals.PvpDefendingPartyTokensPerTurn);
        }
        event->TurnsUntilAttack = state.GetMonsterTurnsUntilAttack(monster.Id);
        event->PrerequisiteEvents = {typeid(MonsterDamagedEvent)};
        return event;
    }
private:
    // --- before it acts ---

    void RegenerateShield() {
        auto change = monster.ShieldChange();
        change->MaxPvpShield = int32_t(std::lrintf(float(state.GetMonsterMaxHealth(monster.Id)) * globals.PvpDefendingPartyInitialShieldMultiplier));
        // With a maximum of 200, a regeneration of 10 percent and 190 left, the gain is 20 and the
        // sum 210 is cut to 200. A shield that is already full gives no event.
        int32_t gain = CeilPercentage(change->MaxPvpShield, globals.PvpDefendingPartyShieldRegenerationPctPerTurn);
        change->PvpShield = std::max(0, std::min(change->MaxPvpShield, change->PrevPvpShield + gain));
        if (change->PvpShield > change->PrevPvpShield) Tell(std::move(change));
    }

    void UpdateElements() {
        auto before = state.GetMonsterElements(monster.Id);
        // The elements depend on health, and this runs before Regenerate, so they follow the
        // health the monster had before healing.
        auto now = monster.MonsterData->GetElementsForHealth(monster.Health(), state.GetMonsterMaxHealth(monster.Id));
        if (now == before) return;
        auto changed = About<MonsterElementsChangedEvent>(monster.Id);
        changed->IntElements = int32_t(now);
        changed->Elements = now;
        changed->PrevElements = before;
        battle.Events.SilentPost(changed);
        event->MonsterElementsChangedEvent = std::move(changed);
    }

    void Regenerate() {
        int32_t health = monster.Health(), maxHealth = state.GetMonsterMaxHealth(monster.Id);
        if (data.Regeneration < 1 || health >= maxHealth || monster.Has(ActorStatus::Cursed)) return;
        int32_t heal = battle.ApplyRec(monster.Recovery(), data.Regeneration);
        if (heal < 1) return;
        auto healed = About<MonsterHealedEvent>(monster.Id);
        healed->Amount = heal;
        // Only the new health is capped. With 95 of 100 and a heal of 10, Amount stays 10 while
        // NewHealth is 100.
        healed->NewHealth = std::min(health + heal, maxHealth);
        Tell(std::move(healed));
    }

    // What was done to it before is seen first.
    void Tell(std::shared_ptr<BattleEvent> change) {
        change->PrerequisiteEvents = {typeid(OpponentTurnEvent), typeid(MonsterDamagedEvent)};
        battle.Events.Post(std::move(change));
    }

    // Can run twice in a turn, once for Hidden after an attack and once for the ending statuses,
    // so the changes are collected in a list.
    void LoseStatuses(ActorStatus statuses) {
        auto change = monster.RemoveStatus(statuses);
        battle.Events.SilentPost(change);
        event->MonsterStatusChangeEvents.push_back(std::move(change));
    }

    // --- what it does ---

    void Act(int32_t turns) {
        // Asked whatever the countdown says: a PvP ability may be used between attacks, while the
        // strike itself still waits for turns to fall below 1.
        bool isReady = FindReadyPvPAbility();
        if (turns < 1) {
            // Reads the outcome drawn at the previous attack. It must come before the new draw
            // below is posted, which decides about the next attack.
            isReady = isReady || (!battle.IsPvPDungeon() && state.GetMonsterAttemptAbilityOnNextAttack(monster.Id));
            // An enraged monster is due again in its very next turn, whatever its normal delay.
            monster.SetTurnsUntilAttack(monster.Has(ActorStatus::Enraged) ? 1 : data.TurnDelay);
            auto attempt = About<MonsterAttemptAbilityOnNextAttackEvent>(monster.Id);
            attempt->AttemptAbilityOnNextAttack = random.Next().WithPercentage(data.SpecialProb);
            battle.Events.SilentPost(std::move(attempt));
            event->MonsterDidAct = true;
        }
        SplitSpecialSkills();
        if (isReady && !battle.IsPvPDungeon() && !monster.Has(ActorStatus::Cursed)) ChooseAbility();
        bool attacks = turns < 1;
        // Multiattack abilities are left to Attack, which turns them into extra strikes.
        if (ability && !HasAny(ability->MonsterFlags, Multiattack)) {
            event->MonsterUseSpecialAbilityEvent = monster.ActivateAbility(*ability, isCombo ? &comboMonsters : nullptr);
            // An ability replaces the strike only if its activation yielded an event; otherwise
            // the monster attacks as usual.
            if (event->MonsterUseSpecialAbilityEvent && HasAny(ability->MonsterFlags, NoAttack)) attacks = false;
            SpendTokens();
            event->MonsterDidAct = true;
        }
        if (attacks) Attack();
    }

    bool FindReadyPvPAbility() {
        if (!battle.IsPvPDungeon() || monster.Has(ActorStatus::Cursed)) return false;
        // The monster's own ability goes first, and a combo is looked at only when that one isn't
        // ready. If 5 tokens are needed, 5 are enough, and with 4 the combo gets its chance. A
        // requirement of 0 means that there is nothing to wait for, and the ability is passed
        // over.
        if (int32_t needed = monster.GetPvPAbilityTokenRequirement(); needed > 0 && state.GetMonsterTokenCount(monster.Id) >= needed)
            ability = monster.GetPvPAbilityData();
        else if (monster.GetPvPComboAbilityTokenRequirement() > 0)
            if (auto ready = monster.ReadyComboMonsters()) {
                ability = monster.GetPvPComboAbilityData();
                comboMonsters = std::move(*ready);
                isCombo = true;
            }
        return ability != nullptr;
    }

    void SpendTokens() {
        if (!battle.IsPvPDungeon()) return;
        if (!isCombo) return battle.Events.SilentPost(About<MonsterTokensAddedEvent>(monster.Id));
        // A combo is paid for by the monsters that ReadyComboMonsters named, with one event for
        // each.
        for (auto& partner : comboMonsters) battle.Events.SilentPost(About<MonsterComboTokensAddedEvent>(partner));
    }

    // Those that cause no status are used like abilities, the others come with an attack.
    void SplitSpecialSkills() {
        for (SpecialSkills skill : Enumerate(data.SpecialSkills)) {
            auto status = CorrespondingActorStatus(skill);
            auto hasIt = [&](const BattleHeroId& hero) { return HasAll(state.GetActorStatus(hero), status); };
            if (status == ActorStatus::None) plainSkills.push_back(skill);
            else if (!AffectsAllHeroesAtOnce(skill) || std::ranges::none_of(battle.Heroes(), hasIt)) statusSkills.push_back(skill);
        }
    }

    // Plain skills and abilities share the chance; the plain ones count as a group.
    void ChooseAbility() {
        if (!plainSkills.empty()) specialSkill = random.Next().PickOne(plainSkills);
        int32_t candidates = int32_t(plainSkills.size());
        for (auto& id : data.Ability) {
            auto* candidate = battle.Conf.abilities.Find(id);
            // An unknown id is skipped before it is counted, so it doesn't lower the chances of
            // the others.
            if (!candidate) {
                EngineLog.Error("Invalid ability {0} (monster={1})", id, data.Id);
                continue;
            }
            if (HasAny(candidate->MonsterFlags, ActivateAtSpawn | ActivateAtDeath) && !HasAny(candidate->MonsterFlags, Multiattack)) continue;
            if (!random.Next().WithChanceOf(1, ++candidates)) continue;
            ability = candidate;
            // Ability and special skill exclude each other, so the plain skill drawn above gives
            // way.
            specialSkill = SpecialSkills::None;
        }
    }

    // --- the attack ---

    void Attack() {
        // A status skill gets its chance only if nothing was chosen before. The draw stands last,
        // so it isn't made when another condition already fails.
        if (!monster.Has(ActorStatus::Cursed) && !statusSkills.empty() && specialSkill == SpecialSkills::None && !ability &&
            random.Next().WithPercentage(data.SpecialProb))
            specialSkill = random.Next().PickOne(statusSkills);
        // Chosen before the strike, so the heroes' statuses count as they were before the attack.
        auto targets = ChooseStatusTargets();

        bool drains = specialSkill == SpecialSkills::DrainLife;
        int32_t strength = monster.AreaStrength(), total = 0;
        std::shared_ptr<MonsterAttackEvent> attack;
        if (strength > 0) {
            // A draining strike uses its own strength, but still needs an area strength above 0 to
            // happen. Its event travels inside the special skill's event instead of the turn's.
            attack = Strike(drains ? data.DrainStrength : strength, total, true);
            if (!drains) event->MonsterAttackEvent = attack;
            if (ability && HasAny(ability->MonsterFlags, Multiattack) && !drains)
                for (int32_t i = 0; i < ability->Repeat; i++)
                    event->MonsterMultiattackEvents.push_back(Strike(CeilPercentage(strength, ability->DamageMax), total, false));
        }
        if (specialSkill != SpecialSkills::None) UseSpecialSkill(std::move(targets), drains ? attack : nullptr, total);
        if (monster.Has(ActorStatus::Hidden)) LoseStatuses(ActorStatus::Hidden);
        event->MonsterDidAct = true;
    }

    std::shared_ptr<MonsterAttackEvent> Strike(int32_t damage, int32_t& total, bool countered) {
        auto inflicted = monster.InflictDamageToHeroes({.Damage = damage, .Targets = battle.Heroes()});
        total += inflicted.Total;
        if (countered) Counter(damage, *inflicted.Attack);
        inflicted.Attack->AttackElements = state.GetMonsterElements(monster.Id);
        // Read after the damage was inflicted and the counter was tried, so the event carries the
        // resulting health.
        inflicted.Attack->NewCombinedHealth = state.GetCombinedHealth();
        return inflicted.Attack;
    }

    // The leader's skill strikes back, or the friend's; where both could, the stronger one is tried last.
    void Counter(int32_t damage, MonsterAttackEvent& attack) {
        auto& leader = battle.GetSkill(battle.Setup.LeaderSkill);
        auto& reinforcement = battle.GetSkill(battle.Setup.ReinforcementSkill);
        if (leader.CounterAmount <= 0 && reinforcement.CounterAmount <= 0) return;
        auto succeeds = [&](const SkillData& skill) {
            return HasAny(skill.CounterTargetElements, state.GetMonsterElements(monster.Id)) && random.Next().WithPercentage(skill.CounterChance);
        };
        const SkillData* counter = succeeds(leader) ? &leader : nullptr;
        // With a leader at 50 and a friend at 100, the friend is tried even after the leader
        // succeeded, and the leader's counter stands if the friend fails. With the amounts
        // swapped, the friend is tried only after the leader failed.
        if ((!counter || reinforcement.CounterAmount > leader.CounterAmount) && succeeds(reinforcement)) counter = &reinforcement;
        if (!counter) return;
        // Measured by the strength of the strike, not by the total it inflicted: 50 percent of a
        // strike of 200 gives 100.
        int32_t strength = CeilPercentage(damage, counter->CounterAmount);
        AddIfAny(attack.CounterDamageEvents, monster.StrikeBack(MonsterDamageSource::CounterAttack, strength, counter->CounterHitElement));
    }

    // --- special skills ---

    std::vector<BattleHeroId> ChooseStatusTargets() {
        // An empty result doesn't stop the skill. It is still reported as used, just without a
        // target.
        if (CorrespondingActorStatus(specialSkill) == ActorStatus::None || specialSkill == SpecialSkills::Enrage) return {};
        constexpr auto taken = ActorStatus::Frozen | ActorStatus::Stunned | ActorStatus::Poisoned | ActorStatus::Cursed | ActorStatus::Corrupted |
                               ActorStatus::Burning | ActorStatus::Suicide;
        auto free = battle.Heroes();
        std::erase_if(free, [&](auto& hero) { return HasAny(state.GetActorStatus(hero), taken); });
        if (free.empty()) return {};
        return {random.Next().PickOne(free)};
    }

    void UseSpecialSkill(std::vector<BattleHeroId> targets, std::shared_ptr<MonsterAttackEvent> drain, int32_t totalDamage) {
        auto used = About<MonsterUseSpecialSkillEvent>(monster.Id);
        used->SpecialSkill = specialSkill;
        used->MonsterAttackEvent = std::move(drain);
        // Only draining heals, by a share of what the strike inflicted: a total of 300 at 20
        // percent gives 60. A strike without damage gives no healing event.
        if (int32_t heal = specialSkill == SpecialSkills::DrainLife ? CeilPercentage(totalDamage, globals.DrainLifeConversionHM) : 0; heal > 0) {
            auto healed = About<MonsterHealedEvent>(monster.Id);
            healed->Amount = heal;
            healed->NewHealth = monster.HealthAfter(heal);
            monster.SetHealth(healed->NewHealth);
            used->MonsterHealedEvents.push_back(std::move(healed));
        }
        if (auto* skill = battle.Conf.specialSkills.Find(specialSkill); skill && skill->ActorStatus != ActorStatus::None && skill->Duration > 0)
            for (auto& target : targets)
                AddIfAny(event->HeroStatusChangeEvents,
                         battle.GetHero(target).ApplyStatusWithTrait(skill->ActorStatus, TermsOf(*skill), Hand()));
        // The targets may be moved away only now, after the loop above has gone through them.
        used->TargetHeroIds = std::move(targets);
        event->MonsterUseSpecialSkillEvent = std::move(used);
    }

    // Damaging statuses run longer by the turns they skip: a Duration of 3 gives Turns 5 and
    // SkipTurns 2. Poisoned and Suicide carry the percentage itself, rounded. Corrupted and
    // Burning carry an amount taken from the monster's base attack and rounded up, so 15 percent
    // of 130 is 19.5 and becomes 20.
    StatusTerms TermsOf(const SpecialSkillData& skill) const {
        constexpr int32_t Later = 2;                                        // what hurts begins with the next turn
        if (skill.ActorStatus == ActorStatus::Poisoned || skill.ActorStatus == ActorStatus::Suicide)
            return {.Turns = skill.Duration + Later, .Value = int32_t(std::lrintf(skill.DamagePct)), .SkipTurns = Later};
        if (skill.ActorStatus == ActorStatus::Corrupted || skill.ActorStatus == ActorStatus::Burning)
            return {.Turns = skill.Duration + Later, .Value = int32_t(std::ceil(skill.DamagePct * float(monster.Base.Attack) * 0.01f)), .SkipTurns = Later};
        return {.Turns = skill.Duration};
    }

    BattleEngine& battle;
    BattleMonster& monster;
    const MonsterData& data;
    // A reference and not a snapshot, because later steps must see what earlier ones changed, such
    // as the countdown.
    const BattleState& state;
    const Globals& globals;
    RandomState random;                                                     // of this turn; abilities and damage draw from the monster's own
    std::vector<SpecialSkills> plainSkills, statusSkills;
    const AbilityData* ability = nullptr;                                   // chosen for this turn
    bool isCombo = false;
    std::vector<BattleMonsterId> comboMonsters;
    SpecialSkills specialSkill = SpecialSkills::None;
    // Built from monster.Id, so it has to stay declared after monster: members are initialized in
    // the order of declaration.
    std::shared_ptr<MonsterPlayTurnEvent> event = About<MonsterPlayTurnEvent>(monster.Id);
};

std::shared_ptr<MonsterPlayTurnEvent> BattleMonster::PlayTurn(const QorNoise& turnNoise, const BattleMonsterId& previous) {
    return MonsterTurn(battle, *this, turnNoise).Play(previous);
}

}

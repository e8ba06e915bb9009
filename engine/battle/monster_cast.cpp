/*
 * Carries out a monster's ability, from choosing targets to one event that tells all that
 * happened. The casting object lives for a single run: it settles targets, conditions and statuses
 * to hand over, then computes the amounts, then changes monsters and after them heroes in the live
 * state while the results gather in the event. Primary targets take damage, healing and shields,
 * secondary ones take statuses, and the two lists may differ. A null result means that the ability
 * was not used. Random draws and reads of the live state make the order of steps part of the
 * result.
 */
#include "core/log.h"
#include "engine/battle/battle_engine.h"
#include "engine/battle/battle_monster.h"
#include "engine/battle/room.h"
#include "engine/battle/units.h"
#include "engine/config/config.h"
#include "engine/config/monster_data.h"
#include "engine/foundation/arithmetic.h"
#include "engine/foundation/unit_flags.h"
#include "engine/game/metagame.h"
#include "engine/rules/arena/pvp_engine.h"
#include "engine/rules/arena/pvp_shop_engine.h"

#include <algorithm>
#include <cmath>

namespace Qor::Engine {

// 5 at a factor of 0.5 becomes 2, while 7 becomes 4.
static int32_t Scale(int32_t amount, float factor) { return int32_t(std::lrintf(float(amount) * factor)); }        // halves to even

// One use of an ability by a monster, alone or with the partners of a combo.
class MonsterCast {
public:
    // Members are set up in the order of their declaration. onMonsters copies onHeroes and the
    // event reads monster, so those two must stay declared before their users.
    MonsterCast(BattleEngine& battle, BattleMonster& monster, const AbilityData& ability, const std::vector<BattleMonsterId>* partners)
        : battle(battle), monster(monster), ability(ability), partners(partners), state(battle.Events.LiveState), globals(*battle.Conf.globals),
          onHeroes{ability.StateAdd, ability.StateRemove}, onMonsters(onHeroes), isPvP(battle.IsPvPDungeon()) {}

    std::shared_ptr<MonsterUseSpecialAbilityEvent> Run() {
        // Asked before anything is chosen, so a warded-off ability draws no random numbers.
        if (monster.IsBlockedByParty(ability)) return nullptr;
        ChooseTargets();
        // The transfer must come before the condition, because a failed condition empties the
        // secondary targets that it collects from.
        if (HasAny(ability.ExtraFlags, SpellFlags::StateTransfer)) PrepareTransfer();
        // CheckCondition has to stand on the left: it also drops the secondary targets, and behind
        // the flag test it would be skipped for most abilities.
        bool critical = CheckCondition() && HasAny(ability.ExtraFlags, SpellFlags::CriticalOnCondition);
        if (ability.Type != SpellType::Support && primary.Heroes.empty() && primary.Monsters.empty()) return nullptr;
        // Last of the refusals, since a successful summon has already marked the newcomer as
        // spawned. A refusal after this point would leave that mark without an event.
        if (HasAny(ability.MonsterFlags, MonsterAbilityFlags::SpawnAlly) && !(event->MonsterSummonedEvent = monster.TrySummonMonster())) return nullptr;

        // The amounts are fixed before any status changes, so a boost that this ability gives does
        // not raise its own damage or shield. The heal is still only a rate here and meets the
        // target's recovery later, after the statuses.
        int32_t heal = LevelValue(&AbilityData::HealMin, &AbilityData::HealMax), shield = ShieldAmount(), damage = DamageAmount();
        for (auto* target : secondary.Monsters) ChangeStatuses(*target);
        for (auto* target : primary.Monsters) HealDamageAndShield(*target, heal, damage, shield);
        if (!primary.Heroes.empty()) AffectHeroes(damage, critical);
        GiveTokensToAllies();

        event->AbilityId = ability.Id;
        if (partners) event->ComboMonsters = *partners;
        for (auto* target : primary.Monsters) event->TargetMonsterIds.push_back(target->Id);
        event->TargetHeroIds = IdsOf(primary.Heroes);
        event->PrerequisiteEvents = {typeid(PreRoomEnteredEvent)};
        return event;
    }
private:
    // Used twice: the primary targets are those whose health or shield changes, the secondary ones
    // those whose statuses change.
    struct Targets {
        std::vector<BattleHero*> Heroes;
        std::vector<BattleMonster*> Monsters;
    };
    struct Masks { ActorStatus Add, Remove; };

    // --- targets ---

    void ChooseTargets() {
        Elements filter = Elements::None;
        if (HasAny(ability.MonsterFlags, MonsterAbilityFlags::TargetRandomElement)) {
            // The element is picked from those that the heroes have, so at least one hero can
            // match. The same pick serves the secondary type.
            Elements all = Elements::None;
            for (auto* hero : battle.HeroObjects()) all |= hero->Elements();
            if (all != Elements::None) filter = monster.random.Next().PickOne(Enumerate(all));
        }
        primary = TargetsFor(ability.Type, filter);
        // Without a different secondary type the list is copied rather than chosen anew, so a
        // random single target gets both the damage and the status. With one, a second draw may
        // land on another hero.
        bool hasOthers = ability.SecondaryType != SpellType::None && ability.SecondaryType != ability.Type;
        secondary = hasOthers ? TargetsFor(ability.SecondaryType, filter) : primary;
    }

    Targets TargetsFor(SpellType type, Elements filter) {
        return {IsOffensive(type) ? HeroesFor(type, filter) : std::vector<BattleHero*>(), MonstersFor(type, filter)};
    }

    std::vector<BattleHero*> HeroesFor(SpellType type, Elements filter) {
        auto heroes = battle.HeroObjects();
        // Returning here keeps the draw below from being made over an empty range.
        if (heroes.empty()) return heroes;
        // A single target is taken whatever its elements are; the element test below concerns
        // areas.
        if (!IsArea(type)) return {heroes[size_t(monster.random.Next().Below(int32_t(heroes.size())))]};
        if (filter == Elements::None && isPvP && heroes.size() > 3) {       // an opponent's hero reaches three who stand side by side
            // With five heroes the draw gives 0 to 2, so the three always fit in the row. The
            // element test comes afterwards and may leave fewer than three.
            auto first = heroes.begin() + monster.random.Next().Below(int32_t(heroes.size()) - 2);
            heroes = {first, first + 3};
        }
        std::erase_if(heroes, [&](auto* hero) { return !HasAny(hero->Elements(), filter == Elements::None ? ability.TargetElements : filter); });
        return heroes;
    }

    std::vector<BattleMonster*> MonstersFor(SpellType type, Elements filter) const {
        bool dying = HasAny(ability.MonsterFlags, MonsterAbilityFlags::ActivateAtDeath);
        // Offensive types leave monsters alone, except OffDefArea, which reaches both sides.
        if (type == SpellType::Support || (IsOffensive(type) && type != SpellType::OffDefArea)) return {};
        // A supporting ability for one target falls on the caster itself, and on nobody if it
        // works at the caster's death.
        if (!IsArea(type)) return dying ? std::vector<BattleMonster*>() : std::vector{&monster};
        auto monsters = battle.Room()->LiveMonsterObjects();
        std::erase_if(monsters, [&](auto* other) {
            auto elements = state.GetMonsterElements(other->Id);
            // The two tests differ. Without a random element a monster with no element fits, and
            // otherwise one shared element is enough; with a random element all of the monster's
            // elements must lie within the pick.
            bool fits = filter == Elements::None ? elements == Elements::None || HasAny(elements, ability.TargetElements) : HasAll(filter, elements);
            return !fits || (dying && other == &monster);
        });
        return monsters;
    }

    // --- statuses that change sides: heroes lose what monsters gain, and the other way round ---

    template<class Units>
    ActorStatus Collect(const Units& units, ActorStatus mask, StatusOverride& left) const {
        ActorStatus found = ActorStatus::None;
        for (auto* unit : units) found |= state.GetActorStatus(unit->Id) & mask;
        for (ActorStatus status : Enumerate(found))
            for (auto* unit : units) {
                // Of several bearers of a status the one with the most turns left sets the terms:
                // with 2 and 4 turns the 4 are kept, and on a tie the first stays.
                auto passed = WhatIsLeft(state, unit->Id, status);
                auto [entry, isNew] = left.emplace(status, passed);
                if (!isNew && entry->second.TurnsLeft < passed.TurnsLeft) entry->second = passed;
            }
        return found;
    }

    void PrepareTransfer() {
        // From here both sides use one list for amounts and statuses, so those who lose a status
        // are those who were searched for it.
        secondary.Heroes = primary.Heroes;
        primary.Monsters = secondary.Monsters;
        // Both sides are searched before the masks are set and before any status moves. If
        // StateAdd names AtkBoosted and a hero has it, the mask makes the targeted heroes lose it
        // and the targeted monsters gain it.
        auto fromHeroes = Collect(primary.Heroes, ability.StateAdd, toMonsters);
        auto fromMonsters = Collect(secondary.Monsters, ability.StateRemove, toHeroes);
        onMonsters = {.Add = fromHeroes, .Remove = fromMonsters};
        onHeroes = {.Add = fromMonsters, .Remove = fromHeroes};
    }

    // One hero who passes lets every other target through.
    bool CheckCondition() {
        auto test = TestOf(ability.SecondaryCondition);
        auto passes = [&](const BattleActorId& actor) { return test.Passes(state.GetActorStatus(actor)); };
        bool holds = true;
        switch (test.Where) {
        // The test looks at the targeted heroes, and with no targets it fails. The two party
        // scopes ask everyone on that side instead, targeted or not.
        case SpellTest::Scope::Enemy: holds = std::ranges::any_of(secondary.Heroes, [&](auto* hero) { return passes(hero->Id); }); break;
        case SpellTest::Scope::EnemyParty: holds = std::ranges::all_of(battle.Heroes(), passes); break;
        case SpellTest::Scope::Self: holds = passes(monster.Id); break;
        case SpellTest::Scope::Party: holds = std::ranges::all_of(battle.LiveMonsters(), passes); break;
        default: break;
        }
        // A failed condition costs the ability its status changes alone; damage, healing and
        // shields go to the primary targets as before.
        if (!holds) secondary = {};
        return holds;
    }

    // --- amounts ---

    static int32_t ValueAt(const AbilityData& data, int32_t AbilityData::*min, int32_t AbilityData::*max, int32_t level) {
        // Data without levels uses the maximum, which also keeps a MaxLevel of 0 out of the
        // interpolation.
        return data.MaxLevel < 1 ? data.*max : CalculateLeveledValue(data.*max, data.*min, level, data.MaxLevel);
    }
    int32_t LevelValue(int32_t AbilityData::*min, int32_t AbilityData::*max) const {
        return ValueAt(ability, min, max, monster.MonsterData->PvpAbilityLevel);
    }

    int32_t ShieldAmount() const {
        auto shieldOf = [&](const BattleMonster& caster, const AbilityData& own, int32_t amount) {
            // A PctDef shield is a share of its caster's defence, so in a combo the partners
            // contribute by their own strength.
            return own.ShieldType == AbilityShieldType::PctDef ? CeilPercentage(caster.Defence(), amount) : amount;
        };
        int32_t shield = 0;
        if (partners)
            ForEachPartner([&](const BattleMonster& caster, const AbilityData& own, int32_t level) {
                shield += shieldOf(caster, own, ValueAt(own, &AbilityData::ShieldMin, &AbilityData::ShieldMax, level));
            });
        else shield = shieldOf(monster, ability, LevelValue(&AbilityData::ShieldMin, &AbilityData::ShieldMax));
        if (isPvP) shield = Scale(shield, globals.PvpDefendingPartySkillShieldMultiplier);
        // The whole shield is split among the targets and rounded up: 100 for three monsters gives
        // 34 each. The test for an empty list avoids a division by zero.
        return primary.Monsters.empty() ? shield : CeilDivide(shield, int32_t(primary.Monsters.size()));
    }

    int32_t DamageOf(const BattleMonster& caster, const AbilityData& own, int32_t amount) const {
        auto scaled = [&](int32_t damage, bool always = false) {
            return isPvP || always ? Scale(damage, globals.PvpDefendingPartySkillDamageMultiplier) : damage;
        };
        switch (own.DamageType) {
        case AbilityDamageType::PctAtk: return scaled(CeilPercentage(caster.AreaStrength(), amount));
        case AbilityDamageType::PctDef: return scaled(CeilPercentage(caster.Defence(), amount));
        case AbilityDamageType::PctRec: return scaled(CeilPercentage(caster.Recovery(), amount));
        case AbilityDamageType::PctHealth: {
            // The share of the party's health is divided among the heroes: 30 percent of 1000 for
            // three heroes is 100 each. The product is formed in 64 bits because health times
            // percent can outgrow 32. No PvP factor is applied to this type.
            int64_t targets = int64_t(primary.Heroes.size());
            return targets == 0 ? 0 : int32_t(CeilDivide(int64_t(amount) * state.GetCombinedHealth(), targets * 100));
        }
        default: return scaled(amount, partners != nullptr);                // combos are scaled in every kind of dungeon
        }
    }

    int32_t DamageAmount() const {
        if (!partners) return DamageOf(monster, ability, LevelValue(&AbilityData::DamageMin, &AbilityData::DamageMax));
        int32_t damage = 0;
        // A combo adds up what the partners' own abilities would do at their own levels, so the
        // caster's data alone does not set its damage.
        ForEachPartner([&](const BattleMonster& caster, const AbilityData& own, int32_t level) {
            damage += DamageOf(caster, own, ValueAt(own, &AbilityData::DamageMin, &AbilityData::DamageMax, level));
        });
        return damage;
    }

    template<class Action>
    void ForEachPartner(Action&& action) const {
        // The list must not be null, and its monsters must exist and have a combo ability in the
        // configuration, since neither lookup is tested.
        for (auto& id : *partners) {
            auto& partner = *battle.GetMonster(id);
            action(partner, battle.Conf.abilities.At(partner.MonsterData->PvpComboAbility), partner.MonsterData->PvpComboAbilityLevel);
        }
    }

    float HealFactor() const {
        // The neutral factor lets callers multiply without asking for the kind of dungeon.
        if (!isPvP) return 1;
        auto& fort = *battle.Metagame.PvPShopEngine;
        return globals.PvpDefendingPartySkillHealMultiplier * fort.PvPGetFortHealthMultiplier(battle.Metagame.PvPEngine->PvPGetOpponentFortLevel());
    }

    int32_t StateDamage() const { return GetStateDamageForAbility(ability, {monster.AreaStrength(), monster.Defence(), monster.Recovery()}); }

    ActorStatus Allowed(ActorStatus statuses, Elements target) const {      // stats change only where the elements fit
        return HasAny(ability.TargetElements, target) ? statuses : statuses & ~ActorStatus::StatMods;
    }

    // --- on monsters ---

    int32_t LastingDuration(int32_t duration) const {
        using enum MonsterAbilityFlags;
        // An ability with one of these flags and no duration lasts for the whole battle; for
        // others a duration of 0 stays 0.
        return duration < 1 && HasAny(ability.MonsterFlags, ActivateAtSpawn | RemoveOnDefend | RemoveOnAttack) ? WholeBattle : duration;
    }

    void ChangeStatuses(BattleMonster& target) {
        // Removal before addition means that a status in both masks ends up on the target.
        if (onMonsters.Remove != ActorStatus::None) event->MonsterStatusChangeEvents.push_back(target.RemoveStatus(onMonsters.Remove));
        auto added = Allowed(onMonsters.Add, state.GetMonsterElements(target.Id));
        if (added == ActorStatus::None) return;
        BattleMonster::ActiveAbility active{.Ability = ability.Id, .Duration = LastingDuration(ability.StateDuration), .Delay = ability.Delay,
                                            .StateAdd = added};
        active.StateDamage = StateDamage();
        active.StateHealMultiplier = HealFactor();
        // The pointer leads into this casting object, so it is good for this run and must not be
        // kept longer. Outside a transfer the map is empty.
        active.Passed = &toMonsters;
        for (auto& change : target.AddActiveAbility(active)) event->MonsterStatusChangeEvents.push_back(change);
    }

    void HealDamageAndShield(BattleMonster& target, int32_t heal, int32_t damage, int32_t shield) {
        if (heal > 0) {
            // The target's recovery is read after its statuses have changed, so a recovery boost
            // from this same ability already helps.
            int32_t amount = std::max(0, battle.ApplyRec(target.Recovery(), heal));
            if (isPvP) amount = Scale(amount, HealFactor());
            if (amount > 0) event->MonsterHealedEvents.push_back(Heal(target, amount));
        }
        // Damage to monsters follows the heal, skips defence and dodging, and cannot kill: 80
        // damage to a monster with 50 health leaves 1.
        if (int32_t suffered = target.ApplyReceivedDamageReduction(damage, Elements::None); suffered > 0) {
            event->MonsterDamagedEvents.push_back(target.Damaged(MonsterDamageSource::MonsterAbility, suffered, std::max(target.Health() - suffered, 1)));
            target.SetHealth(event->MonsterDamagedEvents.back()->NewHealth);
        }
        if (shield > 0) {
            auto change = target.ShieldChange();
            // The new shield replaces the old one instead of adding to it, so the change starts
            // from 0. Cast on turn 6 with a duration of 3 it expires at 12 minus 3, that is 9;
            // without a duration it lasts for the battle.
            change->PrevShield = 0;
            change->Shield = change->MaxShield = shield;
            change->ShieldExpiration = state.GetTurnIndex() + (ability.StateDuration > 0 ? ability.StateDuration : WholeBattle);
            battle.Events.SilentPost(change);
            event->MonsterShieldChangedEvents.push_back(std::move(change));
        }
    }

    std::shared_ptr<MonsterHealedEvent> Heal(BattleMonster& target, int32_t amount) const {
        auto healed = About<MonsterHealedEvent>(target.Id);
        // The new health is worked out from the stored one, so this must come before SetHealth.
        // Amount keeps the full heal that was asked for.
        healed->NewHealth = target.HealthAfter(amount);
        healed->Amount = amount;
        target.SetHealth(healed->NewHealth);
        return healed;
    }

    // --- on heroes ---

    void AffectHeroes(int32_t damage, bool critical) {
        // The party's shield falls before the damage is dealt, so the same ability strikes an
        // unshielded party.
        if (HasAny(onHeroes.Remove, ActorStatus::Shielded) && state.GetShield() > 0) {
            auto removed = std::make_shared<PlayerShieldChangedEvent>();
            removed->PrevShield = state.GetShield();
            removed->MaxShield = state.GetMaxShield();
            battle.Events.SilentPost(removed);
            event->PlayerShieldRemovedEvent = std::move(removed);
        }
        // Stays empty when there is no damage. The statuses below are still changed, and the
        // method then ends without a damage report.
        BattleMonster::PartyDamage inflicted;
        // The amount is per hero and goes in multiplied by the number of targets: 100 for three
        // heroes is passed as 300. The damage type sets the rules: just PctAtk allows ordinary
        // critical hits, PctDef cannot be dodged, and PctRec ignores defence.
        if (damage > 0)
            inflicted = monster.InflictDamageToHeroes({.Damage = damage * int32_t(primary.Heroes.size()),
                                                       .AllowCritical = ability.DamageType == AbilityDamageType::PctAtk,
                                                       .AllowDodge = ability.DamageType != AbilityDamageType::PctDef,
                                                       .AllowDefence = ability.DamageType != AbilityDamageType::PctRec,
                                                       .ForceCritical = critical, .Targets = IdsOf(primary.Heroes)});
        // Statuses come after the damage, so a weakened defence does not add to this ability's own
        // hit.
        for (auto* hero : secondary.Heroes) ChangeStatuses(*hero);
        if (!inflicted.Attack) return;
        ReportDamage(*inflicted.Attack, inflicted.Total);
        if (ability.Type != SpellType::TransferringSingle || !monster.IsAlive()) return;          // it may be its last ability
        // The drain is measured by the total inflicted on the heroes, which in PvP is scaled like
        // any other heal.
        int32_t drained = isPvP ? Scale(inflicted.Total, HealFactor()) : inflicted.Total;
        if (drained > 0) event->DrainLifeHealEvent = Heal(monster, drained);
    }

    void ReportDamage(MonsterAttackEvent& attack, int32_t total) {
        // The lists are moved out of the attack, which must not be read afterwards. The combined
        // health is read now, after the damage and the status changes.
        auto report = std::make_shared<MonsterUseAbilityDamage>();
        report->HeroIds = std::move(attack.HeroIds);
        report->Damages = std::move(attack.Damages);
        report->WasCritical = std::move(attack.WasCritical);
        report->WasDodged = std::move(attack.WasDodged);
        report->DestroyDamages = std::move(attack.DestroyDamages);
        report->HeroResistedDeathEvent = std::move(attack.HeroResistedDeathEvent);
        report->LeechHealEvent = std::move(attack.LeechHealEvent);
        report->CounterDamageEvents = std::move(attack.CounterDamageEvents);
        report->PlayerShieldChangedEvent = std::move(attack.PlayerShieldChangedEvent);
        report->TotalDamage = total;
        report->NewCombinedHealth = state.GetCombinedHealth();
        event->HeroesDamagedEvent = std::move(report);
    }

    void ChangeStatuses(BattleHero& hero) {
        // One roll decides for all of this hero's changes, removals included. From 100 on no
        // random number is drawn.
        if (ability.StateProb <= 99 && !monster.random.Next().WithPercentage(ability.StateProb)) return;
        if (onHeroes.Remove != ActorStatus::None) event->HeroStatusChangeEvents.push_back(hero.RemoveStatus(onHeroes.Remove, Hand()));
        // Statuses are added one by one because their terms differ, and each may change the stats
        // that the next is computed from.
        for (ActorStatus status : Enumerate(Allowed(onHeroes.Add, hero.Elements()))) {
            StatusTerms terms{.Turns = ability.StateDuration, .Value = StatusValue(ability, status)};
            if (HasAny(status, HurtingStatuses)) {
                int32_t damage = monster.BoostStrength(hero.Id, StateDamage(), Elements::None); // the status before may have changed it
                bool scales = isPvP && HasAny(status, ActorStatus::Corrupted | ActorStatus::Burning);
                if (scales) damage = Scale(damage, globals.PvpDefendingPartySkillDamageMultiplier);
                // These statuses start two turns later, and the two skipped turns are added to the
                // length as well. A duration of 3 on turn 10 runs from 12 to 15.
                terms = {.Turns = ability.StateDuration + 2, .Value = damage, .SkipTurns = 2};
                if (terms.Value < 1) continue;
            } else if (status == ActorStatus::Healing && isPvP) terms.Value = Scale(terms.Value, HealFactor());
            // A status taken over from a monster keeps the value and time it had left. The
            // negative skip sets its start back: with 3 turns elapsed on turn 10 it counts as
            // begun on turn 7.
            if (auto passed = toHeroes.find(status); passed != toHeroes.end())
                terms = {.Turns = passed->second.TurnsLeft, .Value = passed->second.Value, .SkipTurns = -passed->second.TurnsElapsed};
            // The hero's traits and the party's skills may still ward the status off, and then no
            // event is added.
            AddIfAny(event->HeroStatusChangeEvents, hero.ApplyStatusWithTrait(status, terms, Hand()));
        }
    }

    void GiveTokensToAllies() {
        if (ability.TokenAmountForAllies < 1) return;
        // All living allies are considered, whether or not the ability targeted them. Ability and
        // combo are charged separately, so one ally can gain both kinds of tokens.
        for (auto* ally : battle.Room()->LiveMonsterObjects()) {
            if (ally == &monster) continue;
            if (MayBeCharged(ally->GetPvPAbilityData()))
                AddIfAny(event->MonsterTokensAddedEvents, ally->AddToken(ability.TokenAmountForAllies));
            if (MayBeCharged(ally->GetPvPComboAbilityData()))
                AddIfAny(event->MonsterComboTokensAddedEvents, ally->AddComboToken(ability.TokenAmountForAllies));
        }
    }

    BattleEngine& battle;
    BattleMonster& monster;
    const AbilityData& ability;
    const std::vector<BattleMonsterId>* partners;                           // null outside combos
    // This refers to the live state and is no snapshot, so a read after a step sees what that step
    // changed.
    const BattleState& state;
    const Globals& globals;
    Targets primary, secondary;
    Masks onHeroes, onMonsters;
    // Filled by a transfer alone. When empty, statuses take their terms from the ability.
    StatusOverride toHeroes, toMonsters;
    const bool isPvP;
    std::shared_ptr<MonsterUseSpecialAbilityEvent> event = About<MonsterUseSpecialAbilityEvent>(monster.Id);
};

// The partner list is held by pointer, so it must last until the run is over; null means a cast
// without partners.
std::shared_ptr<MonsterUseSpecialAbilityEvent> BattleMonster::ActivateAbility(const AbilityData& ability, const std::vector<BattleMonsterId>* comboMonsters) {
    return MonsterCast(battle, *this, ability, comboMonsters).Run();
}

std::shared_ptr<MonsterUseAbilitiesAtSpawnEvent> BattleMonster::UseAbilitiesAtSpawn() {
    auto used = About<MonsterUseAbilitiesAtSpawnEvent>(Id);
    for (auto& id : MonsterData->Ability) {
        // An unknown id is logged and passed over, and the other abilities still get their turn.
        // Those that return null leave no trace in the event, which is returned even when it is
        // empty.
        auto* ability = battle.Conf.abilities.Find(id);
        if (!ability) EngineLog.Error("Invalid ability {0} (monster={1})", id, MonsterData->Id);
        else if (HasAny(ability->MonsterFlags, MonsterAbilityFlags::ActivateAtSpawn)) AddIfAny(used->UseAbilityAtSpawnEvents, ActivateAbility(*ability));
    }
    return used;
}

}

/*
 * Carries out one use of a hero's special ability or of a combo, from the token check to the
 * posted events. The two BattleHero methods check the tokens and hand over to a HeroCast that
 * lives for a single Run. Run settles the targets and the secondary condition, works out the
 * amounts, then applies damage, healing, shield, card and status changes, which fill parts of one
 * SpellCastEvent. The target lists, status masks and transfer record are members that early steps
 * set or narrow and later ones read, so the order of calls in Run matters.
 */
#include "engine/battle/hero_cast.h"

#include "core/log.h"
#include "engine/battle/battle_engine.h"
#include "engine/battle/player_turn.h"
#include "engine/battle/room.h"
#include "engine/config/config.h"
#include "engine/foundation/arithmetic.h"

#include <algorithm>
#include <cmath>
#include <stdexcept>

namespace Qor::Engine {

void BattleHero::UseSingleSpecialAbility(const Hand& hand, Targets targets, const QorNoise& noise) {
    // Checked up front because Run subtracts the requirement from the live token count without a
    // floor of its own.
    if (!HasEnoughTokens()) throw std::logic_error("not enough tokens for supercast");
    HeroCast(battle, *this, false, {Id}, hand, std::move(targets), noise, random).Run();
}

std::vector<BattleHeroId> BattleHero::UseComboAbility(const Hand& hand, Targets targets, const QorNoise& noise) {
    if (!HasEnoughComboTokens()) throw std::logic_error("not enough tokens for combocast");
    auto casters = FindComboCasters();
    // The casters are copied into the cast, not moved, since the same list is returned below.
    HeroCast(battle, *this, true, casters, hand, std::move(targets), noise, random).Run();
    return casters;
}

// Members are initialised in the header's order, so ability is bound before condition and the
// masks read it, and onHeroes is filled before onMonsters copies it. Unless a transfer replaces
// them, both sides share the same masks: StateAdd to add, StateRemove to remove.
HeroCast::HeroCast(BattleEngine& battle, BattleHero& hero, bool isCombo, std::vector<BattleHeroId> casters, Hand hand, BattleHero::Targets targets,
                   const QorNoise& noise, RandomState& random)
    : battle(battle), hero(hero), isCombo(isCombo), casters(std::move(casters)), hand(std::move(hand)), targets(std::move(targets)), noise(noise),
      random(random), ability(battle.Conf.abilities.At(isCombo ? hero.ComboAbility.Id : hero.Ability.Id)), condition(TestOf(ability.SecondaryCondition)),
      onHeroes{ability.StateAdd, ability.StateRemove}, onMonsters(onHeroes) {}

void HeroCast::Run() {
    // Has to precede CheckCondition, which may empty the SecondaryHeroes that the transfer reads.
    if (HasAny(ability.ExtraFlags, SpellFlags::StateTransfer)) PrepareTransfer();
    // Leaves before any token is spent or event posted, as there are no cards to swap.
    if (hand.CardCount() <= 0 && ability.IsCardSwapSkill()) return;
    // CheckCondition stands on the left so that it runs on each cast that gets here: it also sets
    // the secondary targets, which testing the flag first could skip.
    forceCritical = CheckCondition() && HasAny(ability.ExtraFlags, SpellFlags::CriticalOnCondition);

    auto cast = std::make_shared<SpellCastEvent>();
    if (isCombo) {
        cast->ComboCastEvent = std::make_shared<ComboCastEvent>();
        cast->ComboCastEvent->CasterIds = casters;
        cast->ComboCastEvent->AbilityId = ability.Id;
        battle.Events.SilentPost(cast->ComboCastEvent);
    } else {
        cast->SuperCastEvent = About<SuperCastEvent>(hero.Id);
        cast->SuperCastEvent->AbilityId = ability.Id;
        // With 7 tokens held and a requirement of 5, the event carries 2.
        cast->SuperCastEvent->NewTokenCount = battle.Events.LiveState.GetHeroTokenCount(hero.Id) - hero.Ability.TokenRequirement;
        battle.Events.SilentPost(cast->SuperCastEvent);
    }
    GiveTokensToAllies();

    auto& room = *battle.Room();
    // The amounts and the number of live monsters are taken before the first blow, so that the
    // cast's own effects don't alter them and RechargeForKills has a count to compare with.
    int32_t damage = DamageAmount(), heal = HealAmount(), monstersBefore = int32_t(room.LiveMonsters().size());
    auto shield = ShieldAmount();
    InflictAbilityDamage(std::max(0, damage), *cast);
    RechargeForKills(monstersBefore);
    if (heal > 0) cast->HeroHealedEvents = Heal(heal);
    // ShieldAmount gives 0, not an empty value, when no caster has a share, so it takes
    // GivesShield to keep such a cast from touching the party's shield.
    if (shield && GivesShield()) cast->PlayerShieldChangedEvent = ShieldParty(std::max(0, *shield));
    ChangeCards(*cast);
    ChangeHeroStatuses(*cast);
    // Deaths are gathered after damage and status changes, and before the test for a finished
    // room.
    for (auto& id : room.MonsterIds()) AddIfAny(cast->MonsterDiedEvents, room.TryGetMonster(id)->CheckDeath());

    // The room ends either way: no monster is left to fight or to come, or the party's combined
    // health is gone.
    cast->DidFinishRoom = battle.LiveAndUnspawnedMonsters().empty() || battle.Events.LiveState.GetCombinedHealth() < 1;
    cast->CasterIds = casters;
    cast->HeroIds = IdsOf(targets.Heroes);
    cast->MonsterIds = IdsOf(targets.Monsters);
    cast->SecondaryHeroIds = IdsOf(targets.SecondaryHeroes);
    cast->SecondaryMonsterIds = IdsOf(SecondaryMonsters());
    cast->AbilityId = ability.Id;
    cast->PrerequisiteEvents = {typeid(SuperCastEvent), typeid(ComboCastEvent)};
    battle.Events.Post(std::move(cast));
    if (ability.NewHand) room.PlayerTurn()->NewHand = true;
}

// --- status transfer ---

void HeroCast::PrepareTransfer() {
    // Emptied first, so that the early return below leaves a transfer with nothing to take or
    // give.
    onHeroes = onMonsters = {};
    // Heal goes by targets.Heroes, so healing reaches the same heroes whose statuses are taken.
    targets.Heroes = targets.SecondaryHeroes;
    if (targets.Monsters.empty() || targets.SecondaryHeroes.empty()) return;           // what is taken needs somebody to go to

    auto& state = battle.Events.LiveState;
    ActorStatus fromHeroes = ActorStatus::None;
    for (auto* other : targets.SecondaryHeroes) fromHeroes |= state.GetActorStatus(other->Id) & ability.StateRemove;
    for (ActorStatus status : Enumerate(fromHeroes))
        for (auto* other : targets.SecondaryHeroes) {                       // the one whom it would stay with the longest
            if (!HasAny(state.GetActorStatus(other->Id), status)) continue;
            auto left = WhatIsLeft(state, other->Id, status);
            // The first holder makes the entry and only a strictly longer one replaces it: with 2
            // turns left on one hero and 4 on the next, the entry with 4 is passed on. On a tie
            // the earlier hero's stays.
            auto [entry, isNew] = transfer.ToMonsters.emplace(status, left);
            if (!isNew && left.TurnsLeft > entry->second.TurnsLeft) entry->second = left;
        }
    // Only the first monster gives statuses away, whereas the heroes' statuses may go to each
    // secondary monster.
    auto& monster = targets.Monsters[0]->Id;
    ActorStatus fromMonster = state.GetActorStatus(monster) & ability.StateAdd;
    for (ActorStatus status : Enumerate(fromMonster)) transfer.ToHeroes.emplace(status, WhatIsLeft(state, monster, status));
    // The masks cross over: what leaves the heroes is what the monsters get, and the reverse.
    // StateRemove limits what is taken from heroes, StateAdd what is taken from the monster.
    onHeroes = {.Add = fromMonster, .Remove = fromHeroes};
    onMonsters = {.Add = fromHeroes, .Remove = fromMonster};
    transfer.Key = targets.SecondaryHeroes[0]->Id.StringValue();
}

// --- the condition of the secondary effects ---

bool HeroCast::CheckCondition() {
    // A failed condition clears only the secondary targets; damage and healing still reach the
    // primary ones. For the scope Enemy one passing monster is enough, and SecondaryMonsters
    // leaves out the rest. The two party scopes need everyone to pass, and an empty list counts as
    // passing.
    auto& state = battle.Events.LiveState;
    auto passes = [&](const BattleActorId& actor) { return condition.Passes(state.GetActorStatus(actor)); };
    bool holds = true;
    // Set before the switch, because SecondaryMonsters filters this very list.
    targets.SecondaryMonsters = targets.Monsters;
    switch (condition.Where) {
    case SpellTest::Scope::Enemy: holds = !SecondaryMonsters().empty(); break;
    case SpellTest::Scope::EnemyParty: holds = std::ranges::all_of(battle.LiveMonsters(), passes); break;
    case SpellTest::Scope::Self: holds = passes(hero.Id); break;
    case SpellTest::Scope::Party: holds = std::ranges::all_of(battle.Heroes(), passes); break;
    default: break;
    }
    if (holds) return true;
    targets.SecondaryMonsters.clear();
    targets.SecondaryHeroes.clear();
    return false;
}

std::vector<BattleMonster*> HeroCast::SecondaryMonsters() const {
    // Works on a copy and tests statuses as they stand at the time of the call, so a call after
    // the statuses have changed can give another list than one before.
    auto monsters = targets.SecondaryMonsters;
    if (condition.Where == SpellTest::Scope::Enemy)
        std::erase_if(monsters, [&](auto* monster) { return !condition.Passes(battle.Events.LiveState.GetActorStatus(monster->Id)); });
    return monsters;
}

bool HeroCast::IsAffected(const std::string& target) const {
    if (ability.StateProb > 99) return true;
    // In a transfer all targets share one key and so one noise entry, which ties taking and giving
    // to the same chance. Otherwise each target goes by its own id.
    return ability.StateProb > 0 && noise[transfer.Key.empty() ? target : transfer.Key].WithPercentage(ability.StateProb);
}

// --- tokens ---

void HeroCast::GiveTokensToAllies() {
    if (ability.TokenAmountForAllies < 1) return;
    for (auto* ally : battle.HeroObjects()) {
        // Only the hero who casts is passed over; in a combo, the other casters count as allies
        // here.
        if (ally == &hero) continue;
        if (MayBeCharged(ally->Ability.Data))
            if (auto added = ally->AddToken(ability.TokenAmountForAllies)) battle.Events.Post(std::move(added));
        if (MayBeCharged(ally->ComboAbility.Data))
            if (auto added = ally->AddComboToken(ability.TokenAmountForAllies)) battle.Events.Post(std::move(added));
    }
}

// Some tokens for each monster that fell; all of them when it was the last.
void HeroCast::RechargeForKills(int32_t before) {
    int32_t left = int32_t(battle.Room()->LiveMonsters().size());
    if (before <= left || ability.RechargeOnKill < 1) return;
    // With RechargeOnKill 2, three monsters before and one left, this gives 2 * 2 = 4. If none is
    // left, the full requirement is given instead.
    int32_t tokens = ability.RechargeOnKill * (before - left);
    if (!isCombo) {
        if (auto added = hero.AddToken(left > 0 ? tokens : hero.Ability.TokenRequirement)) battle.Events.Post(std::move(added));
        return;
    }
    for (auto& id : casters) {
        auto& caster = battle.GetHero(id);
        if (auto added = caster.AddComboToken(left > 0 ? tokens : caster.ComboAbility.TokenRequirement)) battle.Events.Post(std::move(added));
    }
}

// --- amounts: what each caster's level gives, taken together ---

template<class Amount>
int32_t HeroCast::SumOverCasters(int32_t LeveledAbility::*percentage, Amount&& amount) const {
    // A fold, not necessarily a sum: amount gets the running value and returns the next. Each
    // share comes from the caster's own levelled ability, and shares of 0 or less are skipped.
    int32_t sum = 0;
    for (auto& id : casters) {
        auto& caster = battle.GetHero(id);
        int32_t share = (isCombo ? caster.ComboAbility : caster.Ability).*percentage;
        if (share > 0) sum = amount(sum, caster, share);
    }
    return sum;
}

int32_t HeroCast::DamageAmount() const {
    auto sumOf = [&](auto stat) {
        int32_t damage = SumOverCasters(&LeveledAbility::DamagePct, [&](int32_t sum, const BattleHero& caster, int32_t share) {
            return sum + CeilPercentage((caster.*stat)(hand), share);
        });
        // The PvP factor is applied once to the whole sum and rounded to the nearest integer. It
        // does not touch PctHealth or Absolute, which bypass sumOf.
        return battle.IsPvPDungeon() ? int32_t(std::lrintf(float(damage) * battle.Conf.globals->PvpAttackingPartySkillDamageMultiplier)) : damage;
    };
    switch (ability.DamageType) {
    // The cast picks the overload that takes only a hand; the auto parameter could not choose one
    // by itself.
    case AbilityDamageType::PctAtk: return sumOf(static_cast<int32_t (BattleHero::*)(const Hand&) const>(&BattleHero::GetSpecialAbilityStrength));
    case AbilityDamageType::PctDef: return sumOf(&BattleHero::GetDefence);
    case AbilityDamageType::PctRec: return sumOf(&BattleHero::GetRecovery);
    case AbilityDamageType::PctHealth:
        // Yields a percentage, not points, which Strike applies to each monster's health. The
        // largest share wins: 20 and 30 give 30, not 50.
        return SumOverCasters(&LeveledAbility::DamagePct, [](int32_t largest, auto&, int32_t share) { return std::max(largest, share); });
    case AbilityDamageType::Absolute:
        return SumOverCasters(&LeveledAbility::DamagePct, [](int32_t sum, auto&, int32_t share) { return sum + share; });
    }
    EngineLog.Error("unhandled damagetype {0}", int32_t(ability.DamageType));
    return 0;
}

int32_t HeroCast::HealAmount() const {
    // Both kinds are summed alike; the recovery of each healed hero comes in later, in Heal.
    if (ability.HealType == AbilityHealType::PctRec || ability.HealType == AbilityHealType::Absolute)
        return SumOverCasters(&LeveledAbility::Heal, [](int32_t sum, auto&, int32_t share) { return sum + share; });
    EngineLog.Error("unhandled healtype {0}", int32_t(ability.HealType));
    return 0;
}

// Even one of nothing takes the place of the party's old shield.
bool HeroCast::GivesShield() const {
    return std::ranges::any_of(casters, [&](auto& id) { return (isCombo ? battle.GetHero(id).ComboAbility : battle.GetHero(id).Ability).ShieldPct > 0; });
}

std::optional<int32_t> HeroCast::ShieldAmount() const {
    switch (ability.ShieldType) {
    case AbilityShieldType::Absolute:
        return SumOverCasters(&LeveledAbility::ShieldPct, [](int32_t sum, auto&, int32_t share) { return sum + share; });
    case AbilityShieldType::PctDef:
        return SumOverCasters(&LeveledAbility::ShieldPct, [&](int32_t sum, const BattleHero& caster, int32_t share) {
            return sum + CeilPercentage(caster.GetDefence(hand), share);
        });
    }
    EngineLog.Error("unhandled shieldtype {0}", int32_t(ability.ShieldType));
    return std::nullopt;
}

// --- on the party ---

SharedList<HeroHealedEvent> HeroCast::Heal(int32_t amount) {
    auto healed = targets.Heroes;
    // Cursed heroes are dropped before the loop, so that the flag for the last heal falls on a
    // hero who is really healed.
    std::erase_if(healed, [&](auto* target) { return HasAny(battle.Events.LiveState.GetActorStatus(target->Id), ActorStatus::Cursed); });
    SharedList<HeroHealedEvent> heals;
    for (auto* target : healed)
        heals.push_back(battle.HealHero(target->Id, battle.ApplyRec(target->GetRecovery(hand), amount), target == healed.back(), false));
    return heals;
}

std::shared_ptr<PlayerShieldChangedEvent> HeroCast::ShieldParty(int32_t shield) {
    auto changed = std::make_shared<PlayerShieldChangedEvent>();
    changed->Shield = changed->MaxShield = shield;
    // Cast on turn 4 with a duration of 3, the shield expires at 7; without a duration,
    // WholeBattle is added instead.
    changed->ShieldExpiration = battle.Events.LiveState.GetTurnIndex() + (ability.StateDuration > 0 ? ability.StateDuration : WholeBattle);
    changed->IsReplenishment = true;
    changed->PrerequisiteEvents = {typeid(SuperCastEvent), typeid(ComboCastEvent), typeid(SpellCastEvent)};
    battle.Events.SilentPost(changed);
    return changed;
}

void HeroCast::ChangeCards(SpellCastEvent& cast) {
    auto& turn = *battle.Room()->PlayerTurn();
    // At most one change of cards per cast: a swap goes before Blackjack, and that before an ace.
    if (ability.ElementSwapFrom != Elements::None)
        cast.HandChangedEvent = turn.ElementSwap(ability.ElementSwapPosition, ability.ElementSwapFrom, ability.ElementSwapTo);
    else if (ability.Blackjack) cast.CardDrawnEvent = turn.PickCard(false, true);
    else if (ability.Ace != Elements::None) cast.CardDrawnEvent = turn.PickCard(false, false, ability.Ace);
}

void HeroCast::ChangeHeroStatuses(SpellCastEvent& cast) {
    for (auto* target : targets.SecondaryHeroes) {
        // One failed chance spares the hero both the removal and the additions.
        if (!IsAffected(target->Id.StringValue())) continue;
        if (onHeroes.Remove != ActorStatus::None) {
            cast.HeroStatusChangeEvents.push_back(target->RemoveStatus(onHeroes.Remove, hand));
            battle.Events.SilentPost(cast.HeroStatusChangeEvents.back());
        }
        auto added = onHeroes.Add;
        // Stat changes are only for heroes of the ability's target elements; other statuses are
        // still added.
        if (!HasAny(ability.TargetElements, target->Elements())) added &= ~ActorStatus::StatMods;
        for (ActorStatus status : Enumerate(added)) {
            int32_t value = status == ActorStatus::Suicide ? ability.StateDamage : StatusValue(ability, status);
            StatusTerms terms{.Turns = ability.StateDuration, .Value = value};
            // A status passed on keeps its old value and remaining time in place of the ability's.
            // With 3 turns left and 2 elapsed, Turns is 3 and SkipTurns is -2.
            if (auto passed = transfer.ToHeroes.find(status); passed != transfer.ToHeroes.end())
                terms = {.Turns = passed->second.TurnsLeft, .Value = passed->second.Value, .SkipTurns = -passed->second.TurnsElapsed};
            AddIfAny(cast.HeroStatusChangeEvents, target->ApplyStatusWithTrait(status, terms, hand));
        }
        if (ability.AtkMod > 0) cast.RefreshStats = true;
    }
}

}

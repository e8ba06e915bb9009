/*
 * Decides what a hero gains and loses during battle: ability tokens, statuses, the effects of
 * items, and damage. Token methods just build an event with the new count, while status methods
 * first change the live state silently and then return an event that describes the difference.
 * Applying an item uses both kinds and therefore posts the token event itself. Damage runs through
 * traits, defence and awakened skills in that order before it reaches the health that the party
 * shares.
 */
#include "engine/battle/battle_engine.h"
#include "engine/battle/units.h"
#include "engine/config/config.h"
#include "engine/config/hero_data.h"
#include "engine/config/monster_data.h"
#include "engine/config/rune_data.h"
#include "engine/foundation/arithmetic.h"

#include <algorithm>

namespace Qor::Engine {

// --- tokens: the count changes when the caller posts the event ---

bool BattleHero::HasEnoughTokens() const {
    // The first test matters for heroes without an ability, since a requirement of 0 would be met
    // by 0 tokens.
    return !IsNoAbility(Ability.Id) && battle.Events.LiveState.GetHeroTokenCount(Id) >= Ability.TokenRequirement;
}

bool BattleHero::GainsTokens() const { return !IsNoAbility(Ability.Id) && !HasEnoughTokens() && !Has(ActorStatus::Cursed); }

bool BattleHero::HasEnoughComboTokens() const {
    return !ComboAbility.Id.IsEmpty() && battle.Events.LiveState.GetHeroComboTokenCount(Id) >= ComboAbility.TokenRequirement;
}

bool BattleHero::Has(ActorStatus status) const { return HasAny(battle.Events.LiveState.GetActorStatus(Id), status); }

// The gain is cut at the requirement: 7 tokens plus 5 with a requirement of 10 gives a new count
// of 10 and 3 added. Until the event is posted, a second call starts from the same old count. A
// curse gives null.
std::shared_ptr<HeroTokensAddedEvent> BattleHero::AddToken(int32_t count) {
    if (Has(ActorStatus::Cursed)) return nullptr;
    int32_t before = battle.Events.LiveState.GetHeroTokenCount(Id);
    auto added = About<HeroTokensAddedEvent>(Id);
    added->NewTokenCount = std::min(before + count, Ability.TokenRequirement);
    added->AddedTokens = added->NewTokenCount - before;
    return added;
}

std::shared_ptr<HeroComboTokensAddedEvent> BattleHero::AddComboToken(int32_t count) {
    if (ComboAbility.Id.IsEmpty() || Has(ActorStatus::Cursed)) return nullptr;
    int32_t before = battle.Events.LiveState.GetHeroComboTokenCount(Id);
    auto added = About<HeroComboTokensAddedEvent>(Id);
    added->NewComboTokenCount = std::min(before + count, ComboAbility.TokenRequirement);
    added->AddedComboTokens = added->NewComboTokenCount - before;
    return added;
}

// --- statuses: the state knows them at once, the event tells the client ---

std::shared_ptr<HeroStatusChangeEvent> BattleHero::StatusChange(ActorStatus before, const Hand& hand) const {
    // The caller must read the old statuses before posting its changes, because the new ones are
    // taken from the live state here. If Burning and Frozen become Frozen and Healing, Healing is
    // added and Burning removed; a status that was merely renewed shows up in neither mask.
    auto change = About<HeroStatusChangeEvent>(Id);
    change->Status = battle.Events.LiveState.GetActorStatus(Id);
    change->Added = change->Status & ~before;
    change->Removed = before & ~change->Status;
    change->CombinedHeroStatuses = battle.GetCombinedHeroStatuses();
    change->Hand = hand;
    return change;
}

std::shared_ptr<HeroStatusChangeEvent> BattleHero::AddStatus(ActorStatus statuses, StatusTerms terms, const Hand& hand) {
    auto& state = battle.Events.LiveState;
    int32_t turn = state.GetTurnIndex();
    auto before = state.GetActorStatus(Id);
    // The shift by a turn happens only when Suicide comes alone; in a mask with other statuses the
    // comparison fails and nothing moves.
    int32_t later = statuses == ActorStatus::Suicide ? 1 : 0;
    // Start and end both count from the current turn. On turn 5 with SkipTurns 2 and Turns 4 the
    // status starts at 7 and ends at 9, so Turns includes the skipped ones. A negative SkipTurns
    // puts the start in the past, which handed-over statuses use.
    StatusEntry entry{terms.Value, turn + terms.SkipTurns + later, turn + terms.Turns + later};
    for (ActorStatus status : Enumerate(statuses))
        battle.Events.SilentPost(std::make_shared<BattleStateAddActorStatusEvent>(Id, status, entry, turn));
    return StatusChange(before, hand);
}

// The mask may name statuses that the hero lacks; the returned event lists as removed just those
// that were there before.
std::shared_ptr<HeroStatusChangeEvent> BattleHero::RemoveStatus(ActorStatus statuses, const Hand& hand) {
    auto before = battle.Events.LiveState.GetActorStatus(Id);
    for (ActorStatus status : Enumerate(statuses)) battle.Events.SilentPost(std::make_shared<BattleStateRemoveActorStatusEvent>(Id, status));
    return StatusChange(before, hand);
}

std::shared_ptr<HeroStatusChangeEvent> BattleHero::ResetStatuses(const Hand& hand) {
    auto statuses = battle.Events.LiveState.GetActorStatus(Id);
    return statuses == ActorStatus::None ? nullptr : RemoveStatus(statuses, hand);
}

// Filters the wanted statuses before adding what is left: traits and the two preventing statuses
// block for certain, party skills by chance. Callers must accept null, which means that nothing
// got through.
std::shared_ptr<HeroStatusChangeEvent> BattleHero::ApplyStatusWithTrait(ActorStatus statuses, StatusTerms terms, const Hand& hand) {
    for (Traits trait : Enumerate(HeroData.Traits)) statuses &= ~battle.Conf.traits.At(trait).BlockStates;
    if (Has(ActorStatus::BuffPrevented)) statuses &= ~battle.Conf.globals->CursePreventStatuses;
    if (Has(ActorStatus::DebuffPrevented)) statuses &= ~battle.Conf.globals->BlessingPreventStatuses;
    for (auto& id : {battle.Setup.LeaderSkill, battle.Setup.ReinforcementSkill}) {
        auto& skill = battle.GetSkill(id);
        // A skill that blocks nothing draws no random number, so the order of these two tests
        // shapes the random sequence.
        if (skill.BlockStates != ActorStatus::None && random.Next().WithPercentage(skill.BlockChance)) statuses &= ~skill.BlockStates;
    }
    return statuses == ActorStatus::None ? nullptr : AddStatus(statuses, terms, hand);
}

// --- items ---

bool BattleHero::CanApplyItem(const ItemData& item) const {
    // Status and boost items count as usable without asking whether the hero's traits would ward
    // the boost off.
    if (item.SetStatus != ActorStatus::None || item.AtkBoost > 0 || item.DefBoost > 0 || item.RecBoost > 0) return true;
    if (Has(item.ResetStatus)) return true;
    if (item.TokenAmount > 0 && GainsTokens()) return true;
    // A heal needs both a positive amount for this hero's recovery and a party that is below full
    // health.
    if (item.HealAmount <= 0 || battle.ApplyRec(GetRecovery(Hand()), item.HealAmount) <= 0) return false;
    return battle.Events.LiveState.GetCombinedHealth() < battle.Events.LiveState.GetCombinedMaxHealth();
}

std::shared_ptr<ItemAppliedToHeroEvent> BattleHero::ApplyItem(const ItemData& item) {
    auto applied = About<ItemAppliedToHeroEvent>(Id);
    // Removal goes first, so an item that cures and sets the same status leaves it set, and a
    // lifted curse no longer stops the tokens below.
    if (item.ResetStatus != ActorStatus::None) applied->HeroRemoveStatusEvent = RemoveStatus(item.ResetStatus, Hand());
    // SetStatus skips the filter of traits and skills, while the boosts below pass through it and
    // may come to nothing.
    if (item.SetStatus != ActorStatus::None) applied->HeroAddStatusEvents.push_back(AddStatus(item.SetStatus, {.Turns = item.Duration}, Hand()));
    for (auto [status, boost] : {std::pair(ActorStatus::AtkBoosted, item.AtkBoost), {ActorStatus::DefBoosted, item.DefBoost},
                                 {ActorStatus::RecBoosted, item.RecBoost}})
        if (boost > 0) AddIfAny(applied->HeroAddStatusEvents, ApplyStatusWithTrait(status, {.Turns = item.Duration, .Value = boost}, Hand()));
    // Recovery is read after the boosts were applied, so an item that raises recovery also
    // improves its own heal.
    if (item.HealAmount > 0) applied->HeroHealedEvent = battle.HealHero(Id, battle.ApplyRec(GetRecovery(Hand()), item.HealAmount), true, false);
    if (item.TokenAmount > 0 && (applied->HeroTokensAddedEvent = AddToken(item.TokenAmount))) battle.Events.SilentPost(applied->HeroTokensAddedEvent);
    return applied;
}

// --- traits and damage ---

int32_t BattleHero::BoostStrength(const BattleState& state, const BattleMonsterId& target, int32_t strength, Engine::Elements damage) const {
    // Both additions are measured on the original strength and do not compound. With strength 200
    // and a permafrost value of 25 the extra is 50, taken once even if both party skills qualify.
    int32_t extra = 0;
    if (!target.IsEmpty() && HasAny(state.GetActorStatus(target), ActorStatus::Frozen))
        for (auto& id : {battle.Setup.LeaderSkill, battle.Setup.ReinforcementSkill})
            if (IsPermafrost(id)) {
                extra = CeilPercentage(strength, battle.GetSkill(id).ExtraValue);
                break;
            }
    auto traits = target.IsEmpty() ? Traits::None : battle.GetMonsterData(target).Traits;
    return strength + extra + StrengthBoost(AffectingPassiveAwakenSkills(), strength, damage, traits);
}

int32_t BattleHero::ApplyReceivedDamageReduction(int32_t damage, Engine::Elements damageElements) const {
    return std::max(0, damage - DamageReduction(AffectingPassiveAwakenSkills(), damage, damageElements));
}

int32_t BattleHero::Hurt(const Injury& injury) {
    // With 100 damage, 30 inflicted and 50 blocked by traits, 80 goes on to the defence. The
    // returned number is the computed damage, which can be more than the health that was left.
    int32_t damage = injury.Amount;
    if (!injury.IgnoreTraits) {
        auto effects = battle.ApplyTraits(damage, HeroData.Traits, injury.MonsterTraits, injury.MonsterStars);
        damage = std::max(0, damage + effects.Inflicted - effects.Blocked);
    }
    if (injury.AllowDefence) damage = ApplyPlayerDefence(damage, GetDefence(injury.Hand), battle.Conf.playerDefenceDatas, injury.ArmorPenetration);
    if (!injury.IgnoreElements) damage = ApplyReceivedDamageReduction(damage, injury.DamageElements);
    battle.ReduceHealth(damage);
    return damage;
}

}

/*
 * Works out healing, shields, trait effects, status changes and the use of items for a battle. The
 * methods read Events.LiveState and alter it by posting events, so a value read after a post
 * already includes it. Some results are only returned and leave the posting to the caller, while
 * others are posted silently first and returned as well. The status updates compare the live state
 * with a snapshot, which has to be copied before the change they are to report.
 */
#include "engine/battle/battle_engine.h"
#include "engine/battle/battle_hero.h"
#include "engine/battle/battle_monster.h"
#include "engine/battle/room.h"
#include "engine/battle/units.h"
#include "engine/config/ability_data.h"
#include "engine/config/config.h"
#include "engine/config/monster_data.h"
#include "engine/config/rune_data.h"
#include "engine/config/tutorial_data.h"
#include "engine/foundation/arithmetic.h"
#include "engine/messages/battle_events.h"

#include <algorithm>

namespace Qor::Engine {

// --- the party's health and shield ---

static std::shared_ptr<SetCombinedHealthEvent> SetCombinedHealth(int32_t health) {
    auto event = std::make_shared<SetCombinedHealthEvent>();
    event->CombinedHealth = health;
    return event;
}

// The live health rises within this call, through the silent post; the returned event isn't posted
// here. With 90 of 100 health and an amount of 25, Amount is 25, CombinedHealth 100 and
// ActualAmount 10. A negative amount counts as 0.
std::shared_ptr<HeroHealedEvent> BattleEngine::HealHero(const BattleHeroId& hero, int32_t amount, bool refreshCombinedHealth, bool isLeech) {
    auto& state = Events.LiveState;
    // Has to be read before the post below, which changes the live value.
    int32_t before = state.GetCombinedHealth();
    auto healed = About<HeroHealedEvent>(hero);
    healed->Amount = std::max(0, amount);
    healed->CombinedHealth = std::min(before + healed->Amount, state.GetCombinedMaxHealth());
    healed->ActualAmount = healed->CombinedHealth - before;
    healed->RefreshCombinedHealth = refreshCombinedHealth;
    healed->IsLeech = isLeech;
    healed->PrerequisiteEvents = {typeid(SuperCastEvent), typeid(ComboCastEvent), typeid(SpellCastEvent)};
    Events.SilentPost(SetCombinedHealth(healed->CombinedHealth));
    return healed;
}

// Stops at 0 and takes no account of the shield: what a shield leaves of a damage comes from
// ApplyPlayerShield.
void BattleEngine::ReduceHealth(int32_t amount) {
    Events.SilentPost(SetCombinedHealth(std::max(Events.LiveState.GetCombinedHealth() - amount, 0)));
}

// Changes nothing itself: it returns the damage that gets through and the event with the new
// shield. A shield of 30 against 50 damage leaves 20 damage and a shield of 0; against 20 damage
// it leaves no damage and a shield of 10.
BattleEngine::AbsorbedDamage BattleEngine::ApplyPlayerShield(int32_t damage) const {
    auto& state = Events.LiveState;
    int32_t shield = state.GetShield();
    // Without damage or shield there is no event, so callers have to expect null.
    if (damage < 1 || shield < 1) return {damage, nullptr};
    auto changed = std::make_shared<PlayerShieldChangedEvent>();
    changed->Shield = std::max(0, shield - damage);
    changed->PrevShield = shield;
    changed->MaxShield = state.GetMaxShield();
    changed->ShieldExpiration = state.GetShieldExpiration();
    return {std::max(0, damage - shield), changed};
}

// --- damage ---

int32_t BattleEngine::ApplyRec(int32_t recovery, int32_t amount) const { return Engine::ApplyRec(recovery, amount, Conf.recDatas); }

int32_t BattleEngine::ApplyMonsterDefence(int32_t strength, int32_t defence, int32_t armorPenetration) const {
    // In a PvP dungeon the defence of a monster follows the player's formula and its table. The
    // prefix Engine:: reaches the free function, which the member of the same name would otherwise
    // hide.
    return IsPvPDungeon() ? ApplyPlayerDefence(strength, defence, Conf.playerDefenceDatas, armorPenetration)
                          : Engine::ApplyMonsterDefence(strength, defence, armorPenetration);
}

// What the traits of the attacker add to a damage, and those of the target take away.
BattleEngine::TraitEffects BattleEngine::ApplyTraits(int32_t damage, Traits target, Traits source, int32_t attackerStars) const {
    // The product is formed in 64 bits, since 30,000,000 times 150 would exceed int32_t. Each
    // share is taken from the original damage, so bonuses add up and don't compound: 50 and 20
    // percent of 200 give 100 + 40. Fractions are cut off.
    auto share = [&](int32_t percentage) { return int32_t(int64_t(damage) * percentage / 100); };
    TraitEffects effects;
    for (Traits trait : Enumerate(source)) {
        auto& row = Conf.traits.At(trait);
        int32_t extra = HasAny(target, ParseFlags<Traits>(row.TargetTrait)) ? share(row.TargetDamageBonus) : 0;
        // A trait that adds less than one point, also through the cut-off fraction, is left out of
        // both the list and the sum.
        if (extra < 1) continue;
        effects.Damages.push_back({trait, extra});
        effects.Inflicted += extra;
    }
    for (Traits trait : Enumerate(target)) {
        auto& row = Conf.traits.At(trait);
        // This part holds against every attacker; the two below depend on the attacker's traits.
        effects.Blocked += share(row.DefenceBonus);
        // The additional defence needs a list of countering traits and an attacker who has none of
        // them.
        if (row.DefenceCounteredWith.empty() || HasAny(source, ParseFlags<Traits>(row.DefenceCounteredWith))) continue;
        effects.Blocked += share(row.TraitDefenceBonus);
        auto& byStars = row.StarDefenseBonus;
        // Stars count from 1 and the table from 0. Stars outside the table use its nearest end:
        // with five entries, 7 stars read index 4 and 0 stars read index 0.
        if (!byStars.empty()) effects.Blocked += share(byStars[size_t(std::max(0, std::min(attackerStars, int32_t(byStars.size())) - 1))]);
    }
    return effects;
}

// --- statuses and shields of a turn ---

// Null where nothing has changed.
template<class Change>
static std::shared_ptr<Change> CompareStatuses(const BattleState& before, const BattleState& after, const BattleActorId& actor) {
    // Each state judges by its own turn index, so a status that has merely run out between the two
    // shows up as removed.
    auto old = before.GetActorStatus(actor), now = after.GetActorStatus(actor);
    // Compares only which statuses are active: a new strength or a later end for an active status
    // isn't a change here.
    if (old == now) return nullptr;
    auto change = std::make_shared<Change>();
    change->Status = now;
    // With the bits 011 before and 110 now, Added is 100 and Removed is 001.
    change->Added = now & ~old;
    change->Removed = old & ~now;
    return change;
}

SharedList<MonsterStatusChangeEvent> BattleEngine::UpdateMonsterStatuses(const BattleState& before, std::type_index prerequisite) const {
    SharedList<MonsterStatusChangeEvent> changes;
    // Goes by the monsters alive now; one that has died since the snapshot gets no event.
    for (auto& monster : LiveMonsters()) {
        auto change = CompareStatuses<MonsterStatusChangeEvent>(before, Events.LiveState, monster);
        if (!change) continue;
        change->MonsterId = monster;
        change->PrerequisiteEvents = {typeid(PreRoomEnteredEvent), typeid(RoomEnteredEvent), prerequisite};
        changes.push_back(std::move(change));
    }
    return changes;
}

SharedList<HeroStatusChangeEvent> BattleEngine::UpdateHeroStatuses(const BattleState& before, const Hand& hand, std::type_index prerequisite) const {
    SharedList<HeroStatusChangeEvent> changes;
    for (auto& hero : heroIds) {
        auto change = CompareStatuses<HeroStatusChangeEvent>(before, Events.LiveState, hero);
        if (!change) continue;
        change->HeroId = hero;
        // Taken from the live state, so each event already carries the statuses of the whole party
        // after the change, not only those of its own hero.
        change->CombinedHeroStatuses = GetCombinedHeroStatuses();
        change->Hand = hand;
        change->PrerequisiteEvents = {prerequisite};
        changes.push_back(std::move(change));
    }
    return changes;
}

SharedList<BattleActorEvent> BattleEngine::UpdateActorStatuses(const BattleState& before, const Hand& hand, std::type_index prerequisite) const {
    SharedList<BattleActorEvent> changes;
    for (auto& change : UpdateMonsterStatuses(before, prerequisite)) changes.push_back(change);
    for (auto& change : UpdateHeroStatuses(before, hand, prerequisite)) changes.push_back(change);
    return changes;
}

// Ends the shields whose time is over, the party's first and then those of the live monsters. The
// events have already been posted silently when they are returned, so the live state is up to date
// by then.
SharedList<BattleEvent> BattleEngine::UpdateShields(std::type_index prerequisite) {
    auto& state = Events.LiveState;
    SharedList<BattleEvent> ended;
    auto add = [&](std::shared_ptr<BattleEvent> event) {
        event->PrerequisiteEvents = {prerequisite};
        // Has to precede the move below, which empties the pointer.
        Events.SilentPost(event);
        ended.push_back(std::move(event));
    };
    int32_t turn = state.GetTurnIndex();
    // Same bound as for statuses: a shield with the expiration 8 still holds in turn 7 and ends in
    // turn 8.
    if (state.GetShield() >= 1 && turn >= state.GetShieldExpiration()) {
        auto event = std::make_shared<PlayerShieldChangedEvent>();
        event->PrevShield = state.GetShield();
        event->MaxShield = state.GetMaxShield();
        add(std::move(event));
    }
    for (auto* monster : room->LiveMonsterObjects()) {
        auto event = monster->ShieldChange();
        // Skips monsters without a shield and those whose shield still lasts.
        if (event->PrevShield < 1 || turn < event->ShieldExpiration) continue;
        event->Shield = event->ShieldExpiration = 0;
        add(std::move(event));
    }
    return ended;
}

// Monsters with the trait are immune as long as somebody without it stands beside them.
void BattleEngine::CheckMonsterImmunities() {
    auto hasTrait = [](BattleMonster* monster) { return HasAny(monster->MonsterData->Traits, Traits::Immune); };
    auto monsters = room->LiveMonsterObjects();
    // False once only monsters with the trait are left. For an empty room all_of is true, and the
    // loop has nothing to do.
    bool isProtected = !std::ranges::all_of(monsters, hasTrait);
    for (auto* monster : monsters) {
        bool isImmune = HasAny(Events.LiveState.GetActorStatus(monster->Id), ActorStatus::Immune);
        // Equal flags mean that the monster is already as it should be, so repeated calls post
        // nothing new.
        if (!hasTrait(monster) || isImmune == isProtected) continue;
        auto change = isProtected ? monster->AddStatus(ActorStatus::Immune, {.Turns = WholeBattle}) : monster->RemoveStatus(ActorStatus::Immune);
        // Adding or removing may yield null, which must not be posted.
        if (change) Events.Post(std::move(change));
    }
}

// A flag is set as soon as one hero has the status; how many have it can't be told from the
// result.
ActorStatus BattleEngine::GetCombinedHeroStatuses() const {
    ActorStatus combined = ActorStatus::None;
    for (auto& hero : heroIds) combined |= Events.LiveState.GetActorStatus(hero);
    return combined;
}

// --- how long statuses last: a turn of the player is two of the index ---

BattleEngine::StatusTime BattleEngine::GetMaxStatusLeft(ActorStatus status) const {
    auto& state = Events.LiveState;
    int32_t turn = state.GetTurnIndex();
    // Takes one turn of the player off the time left. In turn 10 a status that ends in 15 has (15
    // - 10 + 1) / 2 = 3 turns left, a hurting one (15 - 12 + 1) / 2 = 2.
    if (HasAny(status, HurtingStatuses)) turn += 2;
    StatusTime longest;
    for (auto& hero : heroIds) {
        if (!HasAll(state.GetActorStatus(hero), status)) continue;
        int32_t begin = state.GetActorStatusBeginning(hero, status), end = state.GetActorStatusExpiration(hero, status);
        int32_t left = (end - turn + 1) / 2;
        // The added 1 rounds half turns up. A hero with no turns left isn't taken, and among
        // equals the first hero stays.
        if (left > longest.TurnsLeft) longest = {left, (end - begin + 1) / 2, state.GetActorStatusValue(hero, status)};
    }
    return longest;
}

// For one actor, and without the deduction that GetMaxStatusLeft makes for hurting statuses. In
// turn 10, a status from 8 to 15 gives 6 / 2 = 3 turns left of 8 / 2 = 4.
BattleEngine::StatusTime BattleEngine::GetStatusLeft(const BattleActorId& actor, ActorStatus status) const {
    constexpr int32_t Endless = 2002;                                       // from here on the total says nothing
    auto& state = Events.LiveState;
    if (!HasAll(state.GetActorStatus(actor), status)) return {};
    int32_t begin = state.GetActorStatusBeginning(actor, status), end = state.GetActorStatusExpiration(actor, status);
    int32_t remaining = end - state.GetTurnIndex() + 1;
    // Still in steps of the index, as Endless is; the halving follows afterwards. For an endless
    // status the total equals what remains.
    int32_t total = remaining < Endless ? end - begin + 1 : remaining;
    return {remaining / 2, total / 2, state.GetActorStatusValue(actor, status)};
}

// --- battle items and tokens ---

static bool HelpsAlways(const ItemData& item) {
    // Such items are allowed without asking whether the hero already has the status or boost.
    return item.SetStatus != ActorStatus::None || item.AtkBoost > 0 || item.DefBoost > 0 || item.RecBoost > 0;
}

// The tests run from general to particular, and a later one may replace the reason of an earlier
// one. Reason and MissingStatus may remain set when Allowed becomes true, so they count only if it
// is false.
BattleEngine::ItemUse BattleEngine::CanUseSingleItem(const ItemDataId& itemId, const BattleHeroId& heroId) const {
    auto& item = Conf.items.At(itemId);
    auto& hero = GetHero(heroId);
    auto& state = Events.LiveState;
    if (!HasAny(hero.Elements(), item.Elements)) return {.Reason = ItemUseProhibitedReason::NoElementMatch};
    if (HelpsAlways(item)) return {.Allowed = true};
    ItemUse use;
    if (item.ResetStatus != ActorStatus::None) {
        if (HasAny(state.GetActorStatus(heroId), item.ResetStatus)) return {.Allowed = true};
        // Not final yet: the item may still be of use through its tokens or healing.
        use = {.Reason = ItemUseProhibitedReason::StatusNotSet, .MissingStatus = First(item.ResetStatus)};
    }
    // Tokens take precedence: an item that also heals is judged here by its tokens alone.
    if (item.TokenAmount > 0) {
        if (hero.HasEnoughTokens()) use.Reason = ItemUseProhibitedReason::TokensFull;
        else if (hero.GainsTokens()) use.Allowed = true;
        else use.Reason = ItemUseProhibitedReason::NoSkill;
    } else if (item.HealAmount > 0) {
        // The party shares one health, so it decides here, not the hero's own.
        if (state.GetCombinedHealth() >= state.GetCombinedMaxHealth()) use.Reason = ItemUseProhibitedReason::HealthFull;
        else if (ApplyRec(hero.GetRecovery(Hand()), item.HealAmount) > 0) use.Allowed = true;
        else use.Reason = ItemUseProhibitedReason::DecreasedRec;
    }
    return use;
}

BattleEngine::ItemUse BattleEngine::CanUseAreaItem(const ItemDataId& itemId) const {
    auto& item = Conf.items.At(itemId);
    auto& state = Events.LiveState;
    auto candidates = HeroObjects();
    // From here on only heroes of a matching element count, and one who benefits is enough.
    std::erase_if(candidates, [&](auto* hero) { return !HasAny(hero->Elements(), item.Elements); });
    if (candidates.empty()) return {.Reason = ItemUseProhibitedReason::NoElementMatch};
    if (HelpsAlways(item)) return {.Allowed = true};
    ItemUse use;
    if (item.ResetStatus != ActorStatus::None) {
        auto isAffected = [&](auto* hero) { return HasAny(state.GetActorStatus(hero->Id), item.ResetStatus); };
        if (std::ranges::any_of(candidates, isAffected)) return {.Allowed = true};
        use = {.Reason = ItemUseProhibitedReason::StatusNotSet, .MissingStatus = First(item.ResetStatus)};
    }
    if (item.TokenAmount > 0) {
        if (std::ranges::any_of(candidates, [](auto* hero) { return hero->GainsTokens(); })) return {.Allowed = true};
        use.Reason = ItemUseProhibitedReason::TokensFull;
    }
    // A test of its own, not an alternative to the tokens as for a single hero: an item whose
    // tokens help nobody may still be allowed for its healing.
    if (item.HealAmount > 0) {
        auto isHealed = [&](auto* hero) { return ApplyRec(hero->GetRecovery(Hand()), item.HealAmount) > 0; };
        if (state.GetCombinedHealth() >= state.GetCombinedMaxHealth()) use.Reason = ItemUseProhibitedReason::HealthFull;
        else if (std::ranges::any_of(candidates, isHealed)) use.Allowed = true;
        else use.Reason = ItemUseProhibitedReason::DecreasedRec;
    }
    return use;
}

void BattleEngine::AddHeroToken(const BattleHeroId& hero, int32_t amount) {
    // No event is posted when AddToken returns null.
    if (auto added = GetHero(hero).AddToken(amount)) Events.Post(std::move(added));
}

void BattleEngine::FillSkillEnergy() {
    for (auto& hero : heroIds) AddHeroToken(hero, 50);
}

}

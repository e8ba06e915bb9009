/*
 * Applies the skills of leader and friend to one hero at a time, counts their stacks, and lets
 * statuses hurt or heal the party. ActivateSkill serves both the skills fired by a draw and the
 * delayed ones. Stack counts are kept in the battle state, where ActivateSkill reads them and two
 * small methods raise or remove them through silent events. ActivateDelayedSkills therefore has to
 * raise a stack before it activates the skill. At the start of the turn damage comes before
 * healing, so healing can't prevent a death by poison.
 */
#include "engine/battle/battle_engine.h"
#include "engine/battle/player_turn.h"
#include "engine/battle/units.h"
#include "engine/config/hero_data.h"
#include "engine/foundation/arithmetic.h"

#include <algorithm>

namespace Qor::Engine {

// --- skills of the leader and the friend ---

void PlayerTurn::ActivateSkill(const SkillDataId& id, BattleHero& hero, bool leader, Prerequisite prerequisite) {
    auto& skill = battle.GetSkill(id);
    auto& state = battle.Events.LiveState;
    // Tokens, heals and statuses may yield no event, so null is dropped here once for all of them.
    // A prerequisite, when given, goes with each event of the skill.
    auto post = [&](std::shared_ptr<GameEvent> event) {
        if (!event) return;
        if (prerequisite) battle.Events.Post(std::move(event), *prerequisite);
        else battle.Events.Post(std::move(event));
    };
    if (skill.TokenAmount > 0) {
        post(hero.AddToken(skill.TokenAmount));
        post(hero.AddComboToken(skill.TokenAmount));
    }
    // Read once, so the heal and the statuses of one activation use the same count.
    int32_t stacks = state.GetSkillStackCount(id);
    if (int32_t heal = skill.HealAmount(state.GetCombinedHealthPct(), stacks); heal > 0)
        post(battle.HealHero(hero.Id, battle.ApplyRec(hero.GetRecovery(Hand), heal), true, false));
    // A skill without a duration ends here: it sets no status and isn't noted as active on the
    // hero.
    if (skill.Duration <= 0) return;
    // Read anew, since the heal above may have changed it and the status values depend on it.
    float health = state.GetCombinedHealthPct();
    for (ActorStatus status : Enumerate(skill.StateAdd))
        if (int32_t value = StatusValue(skill, status, health, stacks); value != 0)
            post(hero.ApplyStatusWithTrait(status, {.Turns = skill.Duration, .Value = value}, Hand));
    // Activated in turn 4 with a duration of 2, the skill gets 6 as its expiry.
    int32_t expiry = state.GetTurnIndex() + skill.Duration;
    if (leader) hero.SetActiveLeaderSkill(id, expiry);
    else hero.SetActiveFriendSkill(id, expiry);
}

// One filled list is enough. For a skill with neither, raising and resetting both do nothing.
static bool Stacks(const SkillData& skill) { return !skill.StackBoosts.empty() || !skill.StackBoosts2.empty(); }
// Raising and resetting must name the same path, or a reset would leave the old count behind.
static std::string StackKey(const SkillDataId& skill) { return Format("Skills={0}=Stack", skill); }

void PlayerTurn::ActivateSkillStack(const SkillDataId& skill) {
    if (skill.IsEmpty() || !Stacks(battle.GetSkill(skill))) return;
    // The new value is written whole, not as a difference: a count of 2 is read and 3 is posted.
    battle.Events.SilentPost(std::make_shared<BattleStateSetValueEvent>(StackKey(skill), battle.Events.LiveState.GetSkillStackCount(skill) + 1));
}

void PlayerTurn::ResetSkillStack(const SkillDataId& skill) {
    if (skill.IsEmpty() || !Stacks(battle.GetSkill(skill))) return;
    // The key is removed rather than set to 0.
    battle.Events.SilentPost(std::make_shared<BattleStateRemoveKeyEvent>(StackKey(skill)));
}

// A skill that fires for anybody raises its stack by one, before the first hero reads it; one that fires for nobody loses it.
void PlayerTurn::ActivateDelayedSkills(const DelayedSkillActivation& activation) {
    // The conditions are tested against the hand stored with the activation, not against the
    // turn's current one. The moment only points to it, so the activation has to outlive the loop.
    SkillData::Moment moment{.Activating = activation.TriggerCondition, .Cards = &activation.Hand, .Health = battle.Events.LiveState.GetCombinedHealthPct()};
    std::vector<SkillDataId> raised, missed;
    for (auto* hero : battle.HeroObjects()) {
        moment.PartySize = PartySize();
        for (bool leader : {true, false}) {
            auto& id = leader ? battle.Setup.LeaderSkill : battle.Setup.ReinforcementSkill;
            auto& skill = battle.GetSkill(id);
            if (skill.AppliesTo(hero->Elements(), hero->HeroData.Traits, moment)) {
                // With a count of 2 and three heroes who fit, the first raises it to 3 and all
                // three are served at 3. The list also keeps a skill that is both leader's and
                // friend's from rising twice.
                if (!std::ranges::count(raised, id)) {
                    ActivateSkillStack(id);
                    raised.push_back(id);
                }
                ActivateSkill(id, *hero, leader, typeid(PostOpponentTurnEvent));
            } else if (skill.TriggerCondition == activation.TriggerCondition && !std::ranges::count(missed, id)) missed.push_back(id);
        }
    }
    // Only skills of this very trigger get into the missed list, so others keep their stacks. One
    // hero who fits is enough to save the stack, however many don't.
    for (auto& id : missed)
        if (!std::ranges::count(raised, id)) ResetSkillStack(id);
}

// --- statuses that hurt or heal at the start of the turn ---

void PlayerTurn::DoSpecialSkillDamages() {
    auto& state = battle.Events.LiveState;
    auto effects = std::make_shared<PlayerStatusEffectsEvent>();
    // Runs first and fills HeroStatusChangeEvents on the way, even when it returns null because
    // nobody was hurt.
    effects->PeriodicDamageEvent = SufferStatuses(effects->HeroStatusChangeEvents);
    for (auto* hero : battle.HeroObjects()) {
        if (!HasAny(state.GetActorStatus(hero->Id), ActorStatus::Healing)) continue;
        // The recovery is taken with an empty hand, so no cards add to it.
        int32_t amount = battle.ApplyRec(hero->GetRecovery({}), state.GetActorStatusValue(hero->Id, ActorStatus::Healing));
        effects->HeroHealedEvents.push_back(battle.HealHero(hero->Id, amount, false, false));
    }
    // Read after both damage and healing. The event is posted even if neither took place.
    effects->CombinedHealth = state.GetCombinedHealth();
    effects->PrerequisiteEvents = {typeid(RoomEnteredEvent), typeid(PostOpponentTurnEvent)};
    battle.Events.Post(std::move(effects));
}

// Each hero suffers from one status a turn: the first that does damage.
std::shared_ptr<PeriodicDamageEvent> PlayerTurn::SufferStatuses(SharedList<HeroStatusChangeEvent>& changes) {
    constexpr auto hurtingAtTheEnd = ActorStatus::Corrupted | ActorStatus::Suicide;
    auto& state = battle.Events.LiveState;
    auto suffered = std::make_shared<PeriodicDamageEvent>();
    for (auto* hero : battle.HeroObjects())
        for (ActorStatus status : Enumerate(state.GetActorStatus(hero->Id) & HurtingStatuses)) {
            // In turn 5 a status that expires in turn 7 or earlier counts as expiring.
            bool expires = state.GetActorStatusExpiration(hero->Id, status) <= state.GetTurnIndex() + 2;
            int32_t value = state.GetActorStatusValue(hero->Id, status);
            // For poison the value is a percentage of the current health: 5 at 1000 health gives
            // 50. Heroes later in the party reckon with what the earlier ones left.
            if (status == ActorStatus::Poisoned) value = CeilPercentage(state.GetCombinedHealth(), value);
            // Corrupted and Suicide strike only when they expire. Until then the value is 0, and
            // the loop goes on to the hero's next status.
            if (HasAny(status, hurtingAtTheEnd) && !expires) value = 0;
            // The removal is listed before the damage is known, so a status that ends without
            // hurting is still taken off.
            if (expires) changes.push_back(hero->RemoveStatus(status, {}));
            int32_t damage = hero->ApplyReceivedDamageReduction(value, Elements::None);
            if (damage < 1) continue;

            // The health before this loss; SavePartyFromDeath needs it, and after the next line it
            // can't be read any more.
            float health = state.GetCombinedHealthPct();
            battle.ReduceHealth(damage);
            suffered->HeroIds.push_back(hero->Id);
            suffered->Damages.push_back(damage);
            suffered->TotalDamage += damage;
            if (state.GetCombinedHealth() <= 0)
                if (auto resisted = SavePartyFromDeath(battle, health, random)) suffered->HeroResistedDeathEvent = std::move(resisted);
            break;
        }
    // Removals already added to the caller's list stay there even when null is returned.
    if (suffered->HeroIds.empty()) return nullptr;
    suffered->NewCombinedHealth = state.GetCombinedHealth();
    suffered->PrerequisiteEvents = {typeid(RoomEnteredEvent), typeid(PostOpponentTurnEvent)};
    return suffered;
}

}

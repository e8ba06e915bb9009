/*
 * Turns self-play on and off and picks its next step. Each call of ExecuteAutoPlay takes at most
 * one step, in the order deal, hit, cast, stand, and does nothing while the player can't act.
 * FindAutomaticCast and DrawsByItself only decide, by the rules' state and the hand they are
 * given; the methods of BattleControls act on the answer.
 */
#include "client/battle/auto_play.h"

#include "client/battle/battle_controls.h"
#include "client/battle/battle_screen_view.h"
#include "client/shell/power_manager.h"
#include "engine/battle/battle_engine.h"
#include "engine/battle/battle_hero.h"

namespace Qor::Client {

using namespace Engine;

void BattleControls::EnableAutoPlay() {
    // Acts at once only when autoplay was off, so that a repeated call doesn't take a second step.
    if (!battle.Shown.AutoPlay) ExecuteAutoPlay();
    battle.Shown.AutoPlay = true;
    awake = world.The<PowerManager>().SustainState(WakeState::Active);
    screen.AutoPlayButton->Owner().SetActive(false);
    screen.AutoPlayDisableButton->Owner().SetActive(true);
}

void BattleControls::DisableAutoPlay() {
    battle.Shown.AutoPlay = false;
    // Lets go of the wake state that EnableAutoPlay took.
    awake = {};
    screen.AutoPlayButton->Owner().SetActive(true);
    screen.AutoPlayDisableButton->Owner().SetActive(false);
}

// Switches the parent, so the button's own active flag, which tells whether autoplay is on, is
// kept.
void BattleControls::AllowAutoPlay(bool allow) { screen.AutoPlayButton->Owner().Parent()->SetActive(allow); }

void BattleControls::ExecuteAutoPlay() {
    auto& hand = battle.Shown.Hand;
    if (!canAct) return;
    if (canDeal) Deal();
    else if (canHit && DrawsByItself(hand)) Hit();
    else if (auto cast = FindAutomaticCast(rules, hand); !cast || !Cast(cast->Hero, cast->IsCombo)) Stand();
}

bool DrawsByItself(const Hand& hand) {
    static constexpr int32_t drawLimit = 14;                                // of the hand's lowest value
    // A lowest value of 14 still draws, 15 doesn't. A hand that counts as 8 or 18 draws too if 18
    // is below the limit, since only the 8 is held against drawLimit.
    return hand.BestValue() < Hand::Limit && hand.LowestValue() <= drawLimit;
}

// Would it help a party with these statuses?
static bool IsUseful(const AbilityData& ability, ActorStatus party, bool isHurt, bool healsOnlyTheHurt) {
    // A barrier, shield or lasting heal is held back while the party already has the like.
    if (ability.Barrier != 0 && HasAny(party, ActorStatus::Protected)) return false;
    if (ability.ShieldMax != 0 && HasAny(party, ActorStatus::Shielded | ActorStatus::DivineShield)) return false;
    if (ability.StateHeal != 0 && (HasAny(party, ActorStatus::Healing) || (healsOnlyTheHurt && !isHurt))) return false;
    // An ability with any direct healing waits until someone is hurt, even if it does other things
    // as well.
    return ability.HealMax == 0 || isHurt;
}

std::optional<AutomaticCast> FindAutomaticCast(const BattleEngine& battle, const Hand& hand) {
    auto state = battle.State();
    auto party = battle.GetCombinedHeroStatuses();
    bool isHurt = state.GetCombinedHealth() < state.GetCombinedMaxHealth();
    // The first match in party order wins, and a hero's own ability goes before the combo. Frozen,
    // stunned and cursed heroes are passed over.
    for (auto& id : battle.Heroes()) {
        if (HasAny(state.GetActorStatus(id), ActorStatus::Frozen | ActorStatus::Stunned | ActorStatus::Cursed)) continue;
        auto& hero = battle.GetHero(id);
        auto *ability = hero.Ability.Data, *combo = hero.ComboAbility.Data;
        constexpr auto ready = AbilityUseState::ReadyToUse;
        if (ability && ability->Autoplay && hero.HasEnoughTokens() && hero.GetSpecialAbilityUseState(hand) == ready &&
            IsUseful(*ability, party, isHurt, false))
            return AutomaticCast{id, false};
        // The last argument is true only for combos: their lasting heal waits for a hurt party,
        // while that of a single ability may be cast at full health.
        if (combo && combo->Autoplay && hero.HasEnoughComboTokens() && hero.GetComboAbilityUseState(hand) == ready &&
            IsUseful(*combo, party, isHurt, true))
            return AutomaticCast{id, true};
    }
    return std::nullopt;
}

}

#include "client/battle/battle_controls.h"
#include "client/battle/battle_screen_view.h"
#include "client/shell/power_manager.h"
#include "engine/battle/battle_engine.h"
#include "engine/battle/battle_hero.h"

// The battle plays itself by a fixed rule.
namespace Qor::Client {

using namespace Engine;

void BattleControls::EnableAutoPlay() {
    if (!battle.Shown.AutoPlay) ExecuteAutoPlay();
    battle.Shown.AutoPlay = true;
    awake = world.The<PowerManager>().SustainState(WakeState::Active);
    screen.AutoPlayButton->Owner().SetActive(false);
    screen.AutoPlayDisableButton->Owner().SetActive(true);
}

void BattleControls::DisableAutoPlay() {
    battle.Shown.AutoPlay = false;
    awake = {};
    screen.AutoPlayButton->Owner().SetActive(true);
    screen.AutoPlayDisableButton->Owner().SetActive(false);
}

void BattleControls::AllowAutoPlay(bool allow) { screen.AutoPlayButton->Interactable = allow; }

void BattleControls::ExecuteAutoPlay() {
    static constexpr int32_t drawLimit = 14;                                // of the hand's lowest value
    auto& hand = battle.Shown.Hand;
    if (!canAct) return;
    if (canDeal) Deal();
    else if (canHit && hand.BestValue() < Hand::Limit && hand.LowestValue() <= drawLimit) Hit();
    else if (!CastByItself()) Stand();
}

// Would it help a party with these statuses?
static bool IsUseful(const AbilityData& ability, ActorStatus party, bool isHurt, bool healsOnlyTheHurt) {
    if (ability.Barrier != 0 && HasAny(party, ActorStatus::Protected)) return false;
    if (ability.ShieldMax != 0 && HasAny(party, ActorStatus::Shielded | ActorStatus::DivineShield)) return false;
    if (ability.StateHeal != 0 && (HasAny(party, ActorStatus::Healing) || (healsOnlyTheHurt && !isHurt))) return false;
    return ability.HealMax == 0 || isHurt;
}

bool BattleControls::CastByItself() {
    auto state = rules.State();
    auto party = rules.GetCombinedHeroStatuses();
    bool isHurt = state.GetCombinedHealth() < state.GetCombinedMaxHealth();
    auto& hand = battle.Shown.Hand;
    for (auto& id : rules.Heroes()) {
        if (HasAny(state.GetActorStatus(id), ActorStatus::Frozen | ActorStatus::Stunned | ActorStatus::Cursed)) continue;
        auto& hero = rules.GetHero(id);
        auto *ability = hero.Ability.Data, *combo = hero.ComboAbility.Data;
        if (ability && ability->Autoplay && hero.HasEnoughTokens() && hero.GetSpecialAbilityUseState(hand) == AbilityUseState::ReadyToUse &&
            IsUseful(*ability, party, isHurt, false))
            return Cast(id, false);
        if (combo && combo->Autoplay && hero.HasEnoughComboTokens() && hero.GetComboAbilityUseState(hand) == AbilityUseState::ReadyToUse &&
            IsUseful(*combo, party, isHurt, true))
            return Cast(id, true);
    }
    return false;
}

}

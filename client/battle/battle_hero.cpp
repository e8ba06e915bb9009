#include "client/battle/battle_hero.h"

#include "client/battle/battle_client.h"
#include "client/shell/client_handler.h"
#include "client/visuals/effect_handler.h"
#include "client/visuals/icons.h"
#include "client/visuals/tinters.h"
#include "engine/battle/battle_engine.h"
#include "engine/battle/battle_hero.h"
#include "engine/config/ability_data.h"
#include "engine/config/hero_data.h"
#include "engine/foundation/str.h"
#include "engine/foundation/unit_flags.h"
#include "platform/audio/audio.h"

namespace Qor::Client {

void BattleHero::Init(BattleClient& run, const Engine::BattleHeroId& hero) {
    battle = &run;
    id = hero;
    auto& unit = *Unit();
    auto element = First(unit.Elements());
    View.Portrait->Sprite = unit.HeroData.PortraitId.StringValue() + "_Portrait";
    View.Element->Sprite = ElementIcon(unit.Elements());
    for (auto& state : View.States) state->SetActive(state->Name == NameOf(element));
    TintParts(Owner(), element);
    View.Button->OnClick.Add(*this, [this] { Touched(); });
    SetActivated(false);
}

const Engine::BattleHero* BattleHero::Unit() const { return battle ? &battle->Rules().GetHero(id) : nullptr; }

void BattleHero::Refresh() {
    if (!battle) return;
    auto& rules = battle->Rules();
    auto& hand = battle->Shown.Hand;
    auto state = rules.State();
    RefreshTokens(state.GetHeroTokenCount(id));
    RefreshComboTokens(state.GetHeroComboTokenCount(id));
    RefreshAbilityBuffIndicator(rules.GetHeroAbilityBuff(id, hand));
    RefreshComboAbilityBuffIndicator(rules.GetHeroComboAbilityBuff(id, hand));
    RefreshStatuses(state.GetActorStatus(id));
    RefreshStrength();
}

// --- the hand -------------------------------------------------------------------------------------------------------------

void BattleHero::RefreshStrength() {
    auto& hand = battle->Shown.Hand;
    int32_t strength = Unit()->GetShownStrength(hand);
    bool isAwake = View.Clips->GetBool("HasMana");
    if (isAwake != (strength > 0)) SetActivated(strength > 0);
    if (strength > 0) GatherStrength(strength);
    else SetNonActive(hand.CardCount() > 0);
    View.AreaAttack->SetActive(strength > 0 && Unit()->CanDoAreaAttack(hand));
}

void BattleHero::SetActivated(bool value) {
    View.Clips->SetBool("HasMana", value);
    if (value) {
        View.Clips->SetBool("NotActive", false);                            // a later card of the hand called it after all
        return View.ManaBounce.Go();
    }
    HasBeenActivated = false;
    View.Clips->SetBool("Boosted", false);
    View.Clips->SetBool("ElementBoost", false);
    View.Strength->Reset(0);
    View.Strength->Hide();
    View.AreaAttack->SetActive(false);
}

void BattleHero::SetNonActive(bool value) {
    View.Clips->SetBool("NotActive", value);
    View.Clips->SetBool("ElementBoost", false);
}

void BattleHero::SetStrengthMultiplier(int32_t hundredths) {
    View.Multiplier->SetText(Engine::Str::FormatDecimal(float(hundredths) / 100, "x {0:0.#}"));
    View.Clips->SetBool("Boosted", true);
    View.PositiveBounce.Go();
}

Platform::Running BattleHero::GatherStrength(int32_t strength, int32_t steps) {
    static constexpr float counting = 0.3f, least = 0.1f;                   // seconds for all steps together; for one of them
    View.Strength->RollTime = std::max(counting / float(steps), least);
    return View.Strength->Roll(strength);
}

void BattleHero::ActivateAreaAttack() {
    View.AreaAttack->SetActive(true);
    World().The<Platform::Audio>().Play("StatusEffect", {.Variation = "StatusMultiAttack"});
}

void BattleHero::MeleeAttack() {
    if (Owner().Active()) Run(Striking());
}

// A quick player stands before the lights of the last card have arrived: whoever strikes is awake all the same.
Routine BattleHero::Striking() {
    HasBeenActivated = true;
    View.Clips->SetBool("HasMana", true);
    View.Clips->SetBool("NotActive", false);
    co_yield View.Melee.Play();
    SetActivated(false);
    SetNonActive(false);
}

// --- abilities ------------------------------------------------------------------------------------------------------------

void BattleHero::SetAbilityIcons() {
    auto* unit = Unit();
    if (!unit) return;
    View.Ability->SetIcon(unit->Ability.Data ? unit->Ability.Data->IconId : "");
    View.Combo->SetIcon(unit->HasUsableCombo() && unit->ComboAbility.Data ? unit->ComboAbility.Data->IconId : "");
}

void BattleHero::RefreshTokens(int32_t count) {
    if (auto* unit = Unit()) View.Ability->Set(count, unit->Ability.TokenRequirement, unit->HasEnoughTokens());
}

void BattleHero::RefreshComboTokens(int32_t count) {
    if (auto* unit = Unit()) View.Combo->Set(count, unit->ComboAbility.TokenRequirement, unit->CanUseCombo(battle->Shown.Hand));
}

void BattleHero::ResetTokens() {
    auto* unit = Unit();
    if (!unit) return;
    View.Ability->Set(0, unit->Ability.TokenRequirement, false);
    View.Combo->Set(0, unit->ComboAbility.TokenRequirement, false);
}

void BattleHero::AnimateTokens(int32_t from, int32_t to) {
    auto* unit = Unit();
    if (!unit) return;
    View.Ability->Animate(from, to, unit->Ability.TokenRequirement, unit->HasEnoughTokens());
    View.Ability->Flash();
}

void BattleHero::AnimateComboTokens(int32_t from, int32_t to) {
    auto* unit = Unit();
    if (!unit) return;
    View.Combo->Animate(from, to, unit->ComboAbility.TokenRequirement, unit->CanUseCombo(battle->Shown.Hand));
    View.Combo->Flash();
}

void BattleHero::RefreshAbilityInfo(bool allowReady) {
    auto* unit = Unit();
    View.Clips->SetBool("SkillReady", allowReady && unit && (unit->HasEnoughTokens() || unit->CanUseCombo(battle->Shown.Hand)));
}

void BattleHero::ResetAbilityBuffIndicators() {
    RefreshAbilityBuffIndicator(0);
    RefreshComboAbilityBuffIndicator(0);
}

// What befalls the party as a whole stands at its health bar.
void BattleHero::RefreshStatuses(Engine::ActorStatus statuses) {
    for (auto status : Enumerate(statuses))
        if (AffectsAllHeroesAtOnce(status)) statuses &= ~status;
    if (battle) View.Statuses->Show(battle->Rules(), id, statuses);
}

// --- marks ----------------------------------------------------------------------------------------------------------------

void BattleHero::RefreshEffectiveness(const Engine::BattleMonsterId& monster) {
    using Engine::AttackEffectiveness;
    bool known = battle && !monster.IsEmpty();
    auto effect = known ? battle->Rules().GetHeroAttackEffectiveness(id, monster) : AttackEffectiveness::Neutral;
    View.Stronger->SetActive(effect == AttackEffectiveness::Good);
    View.Weaker->SetActive(effect == AttackEffectiveness::Bad);
}

void BattleHero::SetDecorated(bool value) {
    View.Abilities->SetShown(value);
    View.Statuses->Owner().SetShown(value);
    View.AreaAttack->SetShown(value);
    if (!battle) return;
    auto& effects = *battle->Hub().EffectHandler;
    value ? effects.ShowEffects(Owner()) : effects.HideEffects(Owner());
}

}

#include "client/battle/battle_hero.h"

#include "client/battle/battle_client.h"
#include "client/missing.h"
#include "engine/battle/battle_engine.h"
#include "engine/battle/battle_hero.h"
#include "engine/config/hero_data.h"

namespace Qor::Client {

void BattleHero::Init(BattleClient& run, const Engine::BattleHeroId& hero) {
    battle = &run;
    id = hero;
    auto& unit = run.Rules().GetHero(hero);
    auto element = NameOf(unit.Elements());
    element = element.substr(0, element.find(','));                         // the first of several
    View.Portrait->Sprite = unit.HeroData.PortraitId.StringValue() + "_Portrait";
    View.Element->Sprite = element;
    for (auto& state : View.States) state->SetActive(state->Name == element);
    View.Button->OnClick.Add(*this, [this] { Touched(); });
    SetActivated(false);
}

void BattleHero::SetActivated(bool value) {
    View.Clips->SetBool("HasMana", value);
    if (value) return View.ManaBounce.Go();
    HasBeenActivated = false;
    View.Clips->SetBool("Boosted", false);
    View.Strength->SetText("");
}

void BattleHero::SetNonActive(bool value) { View.Clips->SetBool("NotActive", value); }
void BattleHero::SetElementBoost() { Missing(); }

// In tenths, rounded.
void BattleHero::SetStrengthMultiplier(int32_t hundredths) {
    int32_t tenths = (hundredths + 5) / 10;
    View.Multiplier->SetText(tenths % 10 ? Format("x {0}.{1}", tenths / 10, tenths % 10) : Format("x {0}", tenths / 10));
    View.Clips->SetBool("Boosted", true);
    View.PositiveBounce.Go();
}

Platform::Running BattleHero::GatherStrength(int32_t strength) {
    View.Strength->SetText(Format("{0}", strength));
    return {};
}

void BattleHero::ActivateAreaAttack() { Missing(); }
Platform::Running BattleHero::MeleeAttack(Platform::Vec3 target, bool dodged) {
    if (!Owner().Active()) return {};
    return Run(Striking());
}

Routine BattleHero::Striking() {
    co_yield View.Melee.Play();
    SetActivated(false);
    SetNonActive(false);
}

void BattleHero::Damage() { View.TakeDamage.Go(); }
void BattleHero::RefreshTokens(int32_t count) { Missing(); }
void BattleHero::RefreshComboTokens(int32_t count) { Missing(); }
void BattleHero::ResetTokens() { Missing(); }
void BattleHero::AnimateTokens(int32_t from, int32_t to) { Missing(); }
void BattleHero::AnimateComboTokens(int32_t from, int32_t to) { Missing(); }
void BattleHero::SetAbilityIcons() { Missing(); }
void BattleHero::RefreshAbilityInfo(bool allowReady) { Missing(); }
void BattleHero::RefreshAbilityBuffIndicator(int32_t boost) { Missing(); }
void BattleHero::RefreshComboAbilityBuffIndicator(int32_t boost) { Missing(); }
void BattleHero::ResetAbilityBuffIndicators() { Missing(); }
void BattleHero::RefreshEffectiveness(const Engine::BattleMonsterId& monster) { Missing(); }
void BattleHero::HideDecorations() { Missing(); }
void BattleHero::ShowDecorations() { Missing(); }
Platform::Vec3 BattleHero::SpeechBubbleMount(std::string_view bubble) const { return Missing(); }

}

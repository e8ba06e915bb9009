#include "client/battle/battle_hero.h"

#include "client/missing.h"

namespace Qor::Client {

void BattleHero::Init(BattleClient& battle, const Engine::BattleHeroId& hero) { Missing(); }
void BattleHero::SetActivated(bool value) { Missing(); }
void BattleHero::SetNonActive(bool value) { Missing(); }
void BattleHero::SetElementBoost() { Missing(); }
void BattleHero::SetStrengthMultiplier(int32_t hundredths) { Missing(); }
Platform::Running BattleHero::GatherStrength(int32_t strength) { return Missing(); }
void BattleHero::ActivateAreaAttack() { Missing(); }
Platform::Running BattleHero::MeleeAttack(Platform::Vec3 target, bool dodged) { return Missing(); }
void BattleHero::Damage() { Missing(); }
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

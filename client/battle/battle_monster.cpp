#include "client/battle/battle_monster.h"

#include "client/battle/effect_scripts.h"
#include "client/missing.h"
#include "client/ui/widgets/progress_bar.h"
#include "platform/content/animator.h"

namespace Qor::Client {

void BattleMonster::Init(BattleClient& battle, const Engine::BattleMonsterId& monster) { Missing(); }
void BattleMonster::Appear() { Missing(); }
void BattleMonster::RefreshHealth(int32_t health) { Missing(); }
void BattleMonster::RefreshTurnsUntilAttack(int32_t turns, int32_t previous) { Missing(); }
void BattleMonster::RefreshElements(Engine::Elements elements, bool effect) { Missing(); }
void BattleMonster::RefreshShield(int32_t pvpShield, int32_t maxPvpShield, int32_t shield, int32_t maxShield) { Missing(); }
void BattleMonster::HideShieldPreview() { Missing(); }
ProgressBar& BattleMonster::Health() { return Missing().In(World()); }
ShieldBar& BattleMonster::Shield() { return Missing().In(World()); }
ShieldBar& BattleMonster::PvpShield() { return Missing().In(World()); }
Platform::Animator& BattleMonster::DefenceBar() { return Missing().In(World()); }
void BattleMonster::SetTokensVisible(bool visible) { Missing(); }
void BattleMonster::SetTokens(int32_t count, int32_t needed) { Missing(); }
void BattleMonster::SetComboTokens(int32_t count, int32_t needed) { Missing(); }
void BattleMonster::AnimateTokens(int32_t from, int32_t to, int32_t needed) { Missing(); }
void BattleMonster::AnimateComboTokens(int32_t from, int32_t to, int32_t needed) { Missing(); }
void BattleMonster::SetAttackType(Engine::AttackType type) { Missing(); }
void BattleMonster::SetPvpAbilityIcons(const Engine::AbilityDataId& ability, const Engine::AbilityDataId& combo) { Missing(); }
void BattleMonster::RefreshAbilityBuffIndicator(int32_t boost) { Missing(); }
void BattleMonster::RefreshComboAbilityBuffIndicator(int32_t boost) { Missing(); }
void BattleMonster::RefreshMonsterStatusIcons() { Missing(); }
void BattleMonster::RefreshStatusProgression() { Missing(); }
void BattleMonster::RefreshWillDoAbilityOnNextTurn(bool will) { Missing(); }
void BattleMonster::InstantiateChargeEffect() { Missing(); }
void BattleMonster::Dodge() { Missing(); }
void BattleMonster::Damage() { Missing(); }
void BattleMonster::Attack() { Missing(); }
Yielded BattleMonster::Die(Action whenItFalls) { return Missing(); }
void BattleMonster::TriggerDeath() { Missing(); }

}

#include "client/battle/battle_monster.h"

#include "client/battle/battle_client.h"
#include "client/battle/effect_scripts.h"
#include "client/missing.h"
#include "engine/battle/battle_engine.h"
#include "engine/config/monster_data.h"
#include "platform/content/content.h"

namespace Qor::Client {

void BattleMonster::Init(BattleClient& run, const Engine::BattleMonsterId& monster) {
    battle = &run;
    id = monster;
    auto& kind = run.Rules().GetMonsterData(monster);
    auto& content = World().The<Platform::Content>();
    content.Make(Format("HeroLargePortraits/{0}_LargePortrait", kind.LargePortraitId), View.Portrait);
    bool isGreat = kind.Type != Engine::MonsterType::Normal && kind.Type != Engine::MonsterType::PvP;
    Bar.Bind(content.Make(HealthBarView::Of[isGreat], Owner()));
    auto state = run.Rules().State();
    maxHealth = state.GetMonsterMaxHealth(monster);
    RefreshHealth(state.GetMonsterHealth(monster));
    RefreshElements(state.GetMonsterElements(monster));
    RefreshTurnsUntilAttack(state.GetMonsterTurnsUntilAttack(monster), 0);
    View.TouchArea->OnClick.Add(*this, [this] { Touched(); });
}
void BattleMonster::Appear() {
    Owner().SetActive(true);
    View.Appear.Go();
}
void BattleMonster::RefreshHealth(int32_t health) { Bar.Health->SetFillAmount(float(health), float(maxHealth), true); }
void BattleMonster::RefreshTurnsUntilAttack(int32_t turns, int32_t previous) {
    Bar.Turns->SetInt("Turns", turns);
    Bar.TurnsUntilAttack->SetText(Format("{0}", turns));
}
void BattleMonster::RefreshElements(Engine::Elements elements, bool effect) {
    for (auto& sign : Bar.Elements) sign->SetActive(HasAny(elements, ParseMember<Engine::Elements>(sign->Name)));
}
void BattleMonster::RefreshShield(int32_t pvpShield, int32_t maxPvpShield, int32_t shield, int32_t maxShield) { Missing(); }
void BattleMonster::HideShieldPreview() { Missing(); }
ProgressBar& BattleMonster::Health() { return Bar.Health; }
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
void BattleMonster::Dodge() { View.Dodge.Go(); }
void BattleMonster::Damage() { View.TakeDamage.Go(); }
void BattleMonster::Attack() { View.Attack.Go(); }
Yielded BattleMonster::Die(Action whenItFalls) {
    falls = std::move(whenItFalls);
    return View.Die.Play();
}
void BattleMonster::TriggerDeath() {
    if (auto call = std::exchange(falls, nullptr)) call();
}

}

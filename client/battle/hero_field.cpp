#include "client/battle/hero_field.h"

#include "client/battle/battle_hero.h"
#include "client/missing.h"

namespace Qor::Client {

HeroField::HeroField(BattleClient& battle) : BattlePart(battle) {}
HeroField::~HeroField() = default;
Platform::Running HeroField::Fill() { return Missing(); }
BattleHero& HeroField::Find(const Engine::BattleHeroId& hero) const { return Missing().In(world); }
void HeroField::Deactivate() { Missing(); }
void HeroField::RefreshAbilities(bool allowReady) { Missing(); }
void HeroField::RefreshHeroTokens() { Missing(); }
void HeroField::RefreshHeroAbilityBuffIndicators(const Engine::Hand& hand) { Missing(); }
void HeroField::SetBattleHeroState(const Engine::BattleHeroId& hero, ElementStates state) { Missing(); }

}

#include "client/battle/ability_menu.h"

#include "client/missing.h"

namespace Qor::Client {

AbilityMenu::AbilityMenu(BattleClient& battle) : BattlePart(battle) {}
AbilityMenu::~AbilityMenu() = default;
void AbilityMenu::Toggle(const Engine::BattleHeroId& hero) { Missing(); }
void AbilityMenu::Hide() { Missing(); }
void AbilityMenu::EnableSkillUi() { Missing(); }
void AbilityMenu::DisableSkillUi() { Missing(); }

}

#include "client/battle/pause_menu.h"

#include "client/missing.h"

namespace Qor::Client {

PauseMenu::PauseMenu(BattleClient& battle) : BattlePart(battle) {}
PauseMenu::~PauseMenu() = default;
void PauseMenu::Show() { Missing(); }

}

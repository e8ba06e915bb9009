/*
 * Opens the pause window over the battle, by a tap on the menu button, which is also registered
 * with the back keys.
 */
#include "client/battle/pause_menu.h"

#include "client/battle/battle_controls.h"
#include "client/battle/battle_screen_view.h"
#include "client/screens/meta_client.h"
#include "client/screens/options/settings_client.h"
#include "client/shell/back_keys.h"
#include "client/shell/client_handler.h"
#include "client/ui/tap.h"
#include "core/format.h"
#include "engine/battle/battle_engine.h"
#include "engine/foundation/localization.h"

namespace Qor::Client {

PauseMenu::PauseMenu(BattleClient& battle) : BattlePart(battle) {
    OnTap(*screen.MenuButton, [this] { Show(); });
    hub.BackKeys->Add(*screen.MenuButton, 75);
}
PauseMenu::~PauseMenu() = default;

void PauseMenu::Show() {
    // Otherwise moves could go on being made behind the window.
    battle.BattleControls->DisableAutoPlay();
    // In the second of five rooms this gives the word for battle followed by 2/5.
    auto room = Format("{0} {1}/{2}", Engine::GetLocalization("word.battle"), battle.Shown.RoomIndex, battle.Shown.Rooms);
    hub.MetaClient->SettingsClient->OpenPauseMenu(rules.DungeonData, room);
}

}

/*
 * Constructs its controller under ScreenType::MainMenuNavigation, the type it hands to ClientBase,
 * and brings no component types of its own; the view it declares links no parts.
 */
#include "client/screens/menu/pvp_menu.h"

#include "client/missing.h"
#include "platform/scene/view.h"

namespace Qor::Client {

struct PvPMenu::Parts : Platform::View {};
void PvPMenu::RegisterTypes(Platform::Types&) {}
PvPMenu::PvPMenu(MetaClient& meta) : ClientBase(meta, Engine::ScreenType::MainMenuNavigation) {}
PvPMenu::~PvPMenu() = default;
void PvPMenu::RefreshMainMenuLeaderboards(bool canAnimate) { Missing(); }
void PvPMenu::MarkPvPHistoryApplied() { Missing(); }
bool PvPMenu::RefreshPvPBattlePreparation() { return Missing(); }

}

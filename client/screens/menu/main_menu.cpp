#include "client/screens/menu/main_menu.h"

#include "client/missing.h"
#include "platform/scene/view.h"

namespace Qor::Client {

struct MainMenu::Parts : Platform::View {};
void MainMenu::RegisterTypes(Platform::Types&) {}
MainMenu::MainMenu(MetaClient& meta) : ClientBase(meta, Engine::ScreenType::MainMenu) {}
MainMenu::~MainMenu() = default;
void MainMenu::RefreshDynamicEventButton() { Missing(); }
void MainMenu::TrySendGuildBossAppearNotification() { Missing(); }

}

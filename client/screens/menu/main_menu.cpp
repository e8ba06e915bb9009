#include "client/screens/menu/main_menu.h"

#include "client/missing.h"
#include "client/screens/events/portal_key_menu.h"
#include "client/screens/meta_client.h"
#include "client/ui/tap.h"
#include "platform/scene/view.h"
#include "platform/ui/button.h"

namespace Qor::Client {

using namespace Platform;

struct MainMenu::Parts : View {
    static inline const Strings Of{"Pages/MainMenu"};
    Link<Button> PortalKeysButton{*this, "PortalKeysButton"};
};

void MainMenu::RegisterTypes(Types& types) { types.AddView<Parts>(); }

MainMenu::MainMenu(MetaClient& meta) : ClientBase(meta, Engine::ScreenType::MainMenu), parts(Bound<Parts>()) {
    OnTap(*parts->PortalKeysButton, [this] { this->meta.PortalKeyMenu->Open(); });
}
MainMenu::~MainMenu() = default;
void MainMenu::RefreshDynamicEventButton() { Missing(); }
void MainMenu::TrySendGuildBossAppearNotification() { Missing(); }

}

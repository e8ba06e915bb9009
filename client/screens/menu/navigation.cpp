#include "client/screens/menu/navigation.h"

#include "client/missing.h"
#include "platform/scene/view.h"

namespace Qor::Client {

struct Navigation::Parts : Platform::View {};
void Navigation::RegisterTypes(Platform::Types&) {}
Navigation::Navigation(MetaClient& meta) : ClientBase(meta,
                       Engine::ScreenType::MainMenuNavigation) {}
Navigation::~Navigation() = default;
void Navigation::OpenTab(int32_t tab) { Missing(); }
int32_t Navigation::CurrentTab() const { return Missing(); }
bool Navigation::Shows(int32_t tab) const { return Missing(); }
Hold Navigation::KeepPage(bool buttonsToo) { return Missing(); }
void Navigation::ShowNavigation(bool main) { Missing(); }

}

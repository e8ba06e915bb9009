#include "client/ui/widgets/tabs.h"

#include "client/missing.h"

namespace Qor::Client {

void TabManager::SetTabs(std::vector<Platform::Ref<Tab>> pages) { Missing(); }
Platform::Ref<Tab> TabManager::CurrentTab() const { return Missing(); }
int32_t TabManager::CurrentTabIndex() const { return Missing(); }
void TabManager::OpenTab(int32_t index) { Missing(); }

}

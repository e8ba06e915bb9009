#include "client/screens/menu/menu_queue.h"

#include "client/missing.h"
#include "platform/scene/view.h"

namespace Qor::Client {

struct MenuQueue::Parts : Platform::View {};
void MenuQueue::RegisterTypes(Platform::Types&) {}
MenuQueue::MenuQueue(MetaClient& meta) : ClientBase(meta) {}
MenuQueue::~MenuQueue() = default;
void MenuQueue::Add(int32_t tab, std::string name, Routine show) { Missing(); }

}

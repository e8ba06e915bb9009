#include "client/ui/lists/dynamic_scroll_list.h"

#include "client/missing.h"

namespace Qor::Client {

void DynamicScrollList::ScrollToItem(std::any item, bool instant) { Missing(); }

}

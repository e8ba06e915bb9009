#pragma once

#include "client/ui/lists/dynamic_ui_list.h"

namespace Qor::Client {

// Base of the long lists: most override Populate only.
class DynamicScrollList : public DynamicUiListBase2 {
public:
    void ScrollToItem(std::any item, bool instant);                         // once the layout has placed it
};

}

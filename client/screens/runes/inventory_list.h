#pragma once

#include "client/ui/lists/dynamic_scroll_list.h"
#include "engine/foundation/ids.h"

namespace Qor::Client {

// Battle items.
class InventoryList : public DynamicScrollList {
public:
    // no taps without onPick
    void Init(std::function<void(const Engine::ItemDataId&)> onPick, std::function<bool(const Engine::ItemDataId&)> isMarked = {});
    bool Populate() override;
};

}

#pragma once

#include "client/ui/lists/dynamic_scroll_list.h"

namespace Qor::Client {

// A list without ends: it has its items four times, and jumps by one round when an end comes into view.
class DynamicCarouselList : public DynamicScrollList {
public:
    void RawAddItem(IItemClass& itemClass, std::any item, int64_t sortPriority, Value sortKey) override;
    void ScrollToIndex(int32_t index, bool instant) override;
    void Update() override;
};

}

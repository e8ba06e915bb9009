#pragma once

#include "client/ui/lists/u_scroll_list.h"

namespace Qor::Client {

// Items in rows and columns. Whenever it is shown, it returns to the last position that code has asked for.
class GridList : public UScrollList {
public:
    int32_t ColumnCount = 5;
    Vec2 Spacing{10, 10};
    Vec2 ItemSize;                                                          // of all items that are added; 0 0: their own
    bool UseScaleResize = false;                                            // they keep their proportions and are shown as wide as that
    void Add(Object& item) override;
    using UScrollList::ResetPosition;
    void ResetPosition(Vec2 target) override;
    void Awake() override;
};

}

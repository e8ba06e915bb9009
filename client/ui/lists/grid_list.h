#pragma once

#include "client/ui/lists/u_scroll_list.h"

namespace Qor::Client {

// Items in rows and columns. Whenever it is shown, it returns to the last position that code has asked for.
class GridList : public UScrollList {
public:
    int32_t ColumnCount = 5;
    int32_t RowCount = 0;                                                   // what comes after the last one is not shown; 0: no end
    bool FixedContentWidth = false;                                         // a few items begin at the left, too, not in the middle
    Vec2 Spacing{10, 10};
    Vec2 ItemSize;                                                          // of all items that are added; 0 0: their own
    bool UseScaleResize = false;                                            // they keep their proportions and are shown as wide as that
    bool MaintainRatio = true;                                              // off: also as high
    void Add(Object& item) override;
    using UScrollList::ResetPosition;
    void ResetPosition(Vec2 target) override;
    void Awake() override;
    void OnEnable() override;
    void Update() override;
private:
    void CenterFewItems(Platform::Container& grid);
    void HideItemsWithoutPlace();
    Platform::Edges padding;                                                // as content has it
    size_t left = 0;                                                        // items without a place
};

}

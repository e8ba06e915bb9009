#pragma once

#include "platform/scene/object.h"

namespace Qor::Platform {

ENUM(ScrollListDirection, int32_t, HORIZONTAL, VERTICAL)

// Stacks items of any size in the content of a scroll view, and keeps the content as long as they are.
class ScrollList : public Component {
public:
    ScrollListDirection ScrollOrientation = ScrollListDirection::HORIZONTAL;
    Ref<Object> ScrollContent;
    float Margin = 10;                                                      // before the first item and after the last
    float Spacing = 10;

    void AddItem(Object& item);
    void Reset();                                                           // destroys the items
    void SetScrollContentAnchors();
    void SetScrollAreaSize();

    void OnEnable() override { resetSize = true; }
    void Start() override;
    void Update() override;
private:
    int Axis() const;
    Vec2 PositionFor(const Object& item, int axis) const;
    bool resetSize = false;                                                 // in the next frame, however many items have come
    std::vector<Ref<Object>> addedItems;
};

}

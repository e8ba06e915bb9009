#pragma once

#include "platform/scene/types.h"
#include "platform/ui/layout.h"

namespace Qor::Client {

ENUM(PositionAlignment, int32_t, Left, Middle, Right)

// A row that closes up when there is not enough room: its children overlap then.
class HorizontalLayoutPosition : public Platform::Component, public Platform::ILayout {
public:
    PositionAlignment Alignment = PositionAlignment::Left;                  // Middle: in slots of equal width; Right: the first one stands there
    bool Resize = false;                                                    // they are as high as the row, in their proportions
    Platform::Strings IgnoreStrings;                                        // names of children that stand free

    Platform::Extent Measure(int axis) override;
    bool Arrange(int axis) override;
    void OnRectChanged() override;
private:
    std::vector<Platform::Object*> Row() const;
    Platform::Vec2 SizeIn(Platform::Object& child) const;
};

}

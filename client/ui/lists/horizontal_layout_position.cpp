/*
 * Lays children out in a row and lets them overlap when their widths exceed the room. Measure
 * reports what the row needs, and Arrange places it one axis at a time. Both take their children
 * from Row, which leaves out inactive and ignored ones; Arrange hands those to PlaceFree instead.
 */
#include "client/ui/lists/horizontal_layout_position.h"

#include "platform/scene/world.h"

namespace Qor::Client {

using namespace Platform;

std::vector<Object*> HorizontalLayoutPosition::Row() const {
    std::vector<Object*> row;
    for (auto& child : Owner().Children())
        if (child->ActiveSelf() && !std::ranges::count(IgnoreStrings, child->Name)) row.push_back(child.Get());
    return row;
}

Vec2 HorizontalLayoutPosition::SizeIn(Object& child) const {
    Vec2 own{SizeOf(child, 0).Natural, SizeOf(child, 1).Natural};
    float height = Owner().Size().Y;
    // A child of 50 by 100 in a row 200 high becomes 100 by 200. Without a height on either side
    // there is no ratio, and it keeps its own size.
    return Resize && own.Y > 0 && height > 0 ? own * (height / own.Y) : own;
}

Extent HorizontalLayoutPosition::Measure(int axis) {
    Extent size;
    for (auto* child : Row()) {
        Extent own = SizeOf(*child, axis);
        size = {std::max(size.Min, own.Min), axis == 0 ? size.Natural + own.Natural : std::max(size.Natural, own.Natural)};
    }
    return size;
}

bool HorizontalLayoutPosition::Arrange(int axis) {
    auto row = Row();
    Vec2 room = Owner().Size();
    for (auto& child : Owner().Children())
        if (!std::ranges::count(row, child.Get())) PlaceFree(*child, axis, room[axis]);
    float slot = room.X / std::max(float(row.size()), 1.0f);
    for (size_t i = 0; i < row.size(); i++) {
        Vec2 size = SizeIn(*row[i]);
        // Starts are at most a slot apart: four children of width 100 in 300 begin at 0, 75, 150
        // and 225. Right mirrors these starts, so it needs the value computed here.
        float start = float(i) * std::min(size.X, slot);
        if (Alignment == PositionAlignment::Middle) start = (float(i) + 0.5f) * slot - size.X / 2;
        if (Alignment == PositionAlignment::Right) start = room.X - start - size.X;
        SetInset(*row[i], axis, axis == 0 ? start : (room.Y - size.Y) / 2, size[axis]);
    }
    return true;
}

void HorizontalLayoutPosition::OnRectChanged() {
    if (Resize) World().The<Layout>().Changed(Owner());                     // widths follow the height
}

}

/*
 * Places each new item behind the end of the last one that still exists, along one axis. Adding
 * only marks the content's length as outdated; the next update measures it once from the last
 * item. References to items destroyed elsewhere are dropped before the list is used for measuring,
 * without moving the others up.
 */
#include "platform/ui/scroll_list.h"

namespace Qor::Platform {

int ScrollList::Axis() const {
    if (ScrollOrientation == ScrollListDirection::HORIZONTAL) return 0;
    if (ScrollOrientation == ScrollListDirection::VERTICAL) return 1;
    throw std::logic_error(Format("Unknown/unimplemented ScrollOrientation {0}", ScrollOrientation));
}

// From the start of the content to the end of an item.
static float EndOf(const Object& item, int axis) {
    // Anchored positions go negative downwards: an item 50 high at -10 ends at 60, so with a
    // spacing of 10 the next starts at 70, placed at -70.
    Vec2 position = item.AnchoredPosition(), size = item.Size() * item.ShownScale().XY();
    return axis ? size.Y - position.Y : size.X + position.X;
}

static void DropDestroyed(std::vector<Ref<Object>>& items) {
    std::erase_if(items, [](auto& item) { return !item; });
}

void ScrollList::AddItem(Object& item) {
    DropDestroyed(addedItems);
    item.SetParent(*ScrollContent);
    item.SetAnchoredPosition(PositionFor(item, Axis()));
    addedItems.push_back(item);
    resetSize = true;
}

Vec2 ScrollList::PositionFor(const Object& item, int axis) const {
    Vec2 content = ScrollContent->Size(), size = item.Size(), pivot = item.Pivot();
    float start = addedItems.empty() ? Margin : Spacing + EndOf(*addedItems.back(), axis);
    if (axis == 0) return {start, size.Y * 0.5f - content.Y * 0.5f + (1 - pivot.Y) * size.Y};
    float stretched = item.AnchorMax().X - item.AnchorMin().X;              // what spans the content needs no offset
    return {(content.X * 0.5f - size.X * 0.5f + pivot.X * size.X) * (1 - stretched), -start};
}

void ScrollList::Reset() {
    for (auto& item : std::exchange(addedItems, {}))
        if (item) item->Destroy();
    resetSize = true;
}

void ScrollList::SetScrollContentAnchors() {
    if (!ScrollContent) return;
    // Stretched across the scrolling axis only, so that the size delta is the length along it and
    // 0 keeps the parent's breadth.
    ScrollContent->SetAnchors({0, 0}, Axis() ? Vec2(1, 0) : Vec2(0, 1));
    ScrollContent->SetSizeDelta({0, 0});
}

void ScrollList::SetScrollAreaSize() {
    DropDestroyed(addedItems);
    Vec2 size;
    if (!addedItems.empty()) size[Axis()] = Margin + EndOf(*addedItems.back(), Axis());
    ScrollContent->SetSizeDelta(size);
}

void ScrollList::Start() {
    SetScrollContentAnchors();
    if (!addedItems.empty()) SetScrollAreaSize();
}

void ScrollList::Update() {
    if (std::exchange(resetSize, false)) SetScrollAreaSize();
}

}

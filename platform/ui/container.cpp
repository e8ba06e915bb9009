/*
 * Measures the children of an object and places them in a row, a column, wrapped rows or a grid,
 * one axis at a time: 0 is horizontal, 1 vertical. Items gathers the children that take part,
 * Measure adds up what they need, and Arrange shares out the owner's size and has Put write the
 * rectangles. Wrapped rows and grids read the owner's width in their vertical pass too, so the
 * width has to be settled before heights are measured or arranged.
 */
#include "platform/ui/layout.h"

#include "platform/scene/world.h"

#include <algorithm>
#include <cmath>

namespace Qor::Platform {

// One child while one axis is worked on. Wanted is its least and natural size along that axis;
// Size stays 0 until Distribute fills it.
struct Container::Item {
    Object* Child;
    Extent Wanted;
    float Grow;
    float Size;
};

void Container::MarkDirty() {
    if (IsAttached() && ActiveAndEnabled()) World().The<Layout>().Changed(Owner());
}

// The children in their order. In the direction of the line, what has no size is left out, so it takes no gap either.
std::vector<Container::Item> Container::Items(int axis) const {
    std::vector<Item> items;
    for (size_t i = 0; i < Owner().ChildCount(); i++) {
        auto& child = Owner().Child(i);
        if (!child.ActiveSelf() || !child.Shown() || child.Place().Dock != Dock::None) continue;
        Item item{&child, SizeOf(child, axis), child.Place().Grow, 0};
        // A wrapped container judges by the width on both axes. Both passes then hold the same
        // children, and WrappedLines breaks them at the same places.
        bool empty = item.Grow <= 0 && (Wraps() ? SizeOf(child, 0) : item.Wanted).Natural <= 0;
        if (!empty || !(Wraps() || RunsAlong(axis))) items.push_back(item);
    }
    return items;
}

static float Gaps(size_t count, float spacing) { return count > 1 ? float(count - 1) * spacing : 0; }

// --- rows that go on below themselves -----------------------------------------------------------------------------------

struct Container::WrappedLine {
    std::span<Item> Items;
    float Height = 0;                                                       // when they are measured along that axis
};

// Fills lines greedily; a child wider than the room gets a line to itself. With room 100, spacing
// 10 and widths 40, 40 and 30, the first two use 90, the third would need 130 and opens a second
// line. The spans point into items, so that vector must outlive the lines and not be resized.
std::vector<Container::WrappedLine> Container::WrappedLines(std::vector<Item>& items) const {
    std::vector<WrappedLine> lines;
    float room = Owner().Size().X - PaddingOf(0), used = 0;
    for (size_t i = 0, first = 0; i < items.size(); i++) {
        Length wanted = items[i].Child->Place().W;
        // Percentages are worked out here because Wanted may hold heights at this point.
        float width = wanted.Unit == Length::Unit::Percent ? room * wanted.Value / 100 : SizeOf(*items[i].Child, 0).Natural;
        if (i == first || used + spacing.X + width > room + 0.01f) lines.push_back({{}, 0}), first = i, used = width;
        else used += spacing.X + width;
        lines.back() = {std::span(items).subspan(first, i - first + 1), std::max(lines.back().Height, items[i].Wanted.Natural)};
    }
    return lines;
}

// Horizontally each line is distributed by itself, so growing children share what their own line
// has left. Vertically the alignment works inside a line, not on the stack of lines.
void Container::ArrangeWrapped(int axis, std::vector<Item>& items, float room) {
    auto lines = WrappedLines(items);
    if (axis == 0) {
        for (auto& line : lines) ArrangeAlong(0, line.Items, room);
        return;
    }
    float distance = PaddingBefore(1), position = AlignmentOf(align, 1, 0.5f);
    for (auto& line : lines) {
        for (auto& item : line.Items) PutInto(*item.Child, 1, distance, line.Height, item.Wanted, position);
        distance += line.Height + spacing.Y;
    }
}

// --- how large --------------------------------------------------------------------------------------------------------

Extent Container::Measure(int axis) {
    auto items = Items(axis);
    if (Kind == ContainerKind::Grid) return MeasureGrid(axis, items);
    // The height follows from where the lines break at the present width, so nothing can shrink:
    // least and natural are the same.
    if (axis == 1 && Wraps()) {
        auto lines = WrappedLines(items);
        float height = PaddingOf(1) + Gaps(lines.size(), spacing.Y);
        for (auto& line : lines) height += line.Height;
        return {height, height};
    }
    Extent size;
    float shares = 0, share = 0;                                            // growing children get sizes in proportion to their shares
    for (auto& item : items) {
        if (!RunsAlong(axis)) {
            size = {std::max(size.Min, item.Wanted.Min), std::max(size.Natural, item.Wanted.Natural)};
            continue;
        }
        // Wrapped children can each take a line of their own, so the one with the largest least
        // size decides and no gaps count towards it.
        size.Min = Wraps() ? std::max(size.Min, item.Wanted.Min) : size.Min + item.Wanted.Min;
        // The share is the largest natural size per unit of Grow, so no growing child falls below
        // its natural size. Naturals 50 and 60 with Grow 1 and 2 give a share of 50 and 3 * 50 =
        // 150 in total.
        if (item.Grow <= 0) size.Natural += item.Wanted.Natural;
        else shares += item.Grow, share = std::max(share, item.Wanted.Natural / item.Grow);
    }
    float gaps = RunsAlong(axis) ? Gaps(items.size(), spacing[axis]) : 0;
    return {size.Min + PaddingOf(axis) + (Wraps() ? 0 : gaps), size.Natural + shares * share + PaddingOf(axis) + gaps};
}

// A set number of columns wins. Otherwise the widest child decides: room 320, spacing 10 and a
// widest of 100 give 330 / 110 = 3. Starting at 1 keeps the divisor above 0 where there is neither
// width nor spacing.
int32_t Container::ColumnsIn(float room, const std::vector<Item>& items) const {
    if (columns > 0) return columns;
    float widest = 1;
    for (auto& item : items) widest = std::max(widest, SizeOf(*item.Child, 0).Natural);
    return std::max(1, int32_t((room + spacing.X + 0.01f) / (widest + spacing.X)));
}

static float Tallest(const auto& items, size_t from, size_t count) {
    float tallest = 0;
    for (size_t i = from; i < std::min(from + count, items.size()); i++) tallest = std::max(tallest, items[i].Wanted.Natural);
    return tallest;
}

Extent Container::MeasureGrid(int axis, const std::vector<Item>& items) const {
    if (items.empty()) return {};
    if (axis == 0) {
        Extent cell;
        for (auto& item : items) cell = {std::max(cell.Min, item.Wanted.Min), std::max(cell.Natural, item.Wanted.Natural)};
        // Without a set number of columns the grid can shrink to a single one, and its natural
        // width has all children in one row.
        size_t most = columns > 0 ? size_t(columns) : items.size(), least = columns > 0 ? size_t(columns) : 1;
        return {cell.Min * float(least) + Gaps(least, spacing.X) + PaddingOf(0),
                cell.Natural * float(most) + Gaps(most, spacing.X) + PaddingOf(0)};
    }
    auto perRow = size_t(ColumnsIn(Owner().Size().X - PaddingOf(0), items));
    // Rows are rounded up: 7 children at 3 a row make (7 + 2) / 3 = 3.
    float height = PaddingOf(1) + Gaps((items.size() + perRow - 1) / perRow, spacing.Y);
    for (size_t i = 0; i < items.size(); i += perRow) height += Tallest(items, i, perRow);
    return {height, height};
}

// --- who gets what ----------------------------------------------------------------------------------------------------

// What does not grow gets what it wants, the others share the rest. When there is too little, the growing ones go down to
// their least first, then all others alike.
static void Distribute(auto& items, float room) {
    float least = 0, fixedLeast = 0, fixed = 0, shares = 0;
    for (auto& item : items) {
        least += item.Wanted.Min;
        if (item.Grow > 0) shares += item.Grow;
        else fixedLeast += item.Wanted.Min, fixed += item.Wanted.Natural;
    }
    float growingLeast = least - fixedLeast;
    // How far the fixed children stay between their least and natural size. With room 100, a
    // growing least of 40 and a fixed child of 20 to 80 it is 40 / 60, so that child gets 60 and
    // 40 is left.
    float kept = fixed > fixedLeast ? std::clamp((room - growingLeast - fixedLeast) / (fixed - fixedLeast), 0.0f, 1.0f) : 1;
    for (auto& item : items) {
        if (item.Grow <= 0) item.Size = std::lerp(item.Wanted.Min, item.Wanted.Natural, kept);
        else item.Size = 0;
    }
    float left = room - std::lerp(fixedLeast, fixed, kept);
    for (bool settled = false; !settled && shares > 0;) {                   // a share below someone's least leaves less for the rest
        settled = true;
        float share = std::max(left, 0.0f) / shares;
        // A Size of 0 marks a growing child that is still open. Take room 100 and two children
        // with Grow 1 and leasts of 10 and 70: the share of 50 is too small for the second, which
        // takes 70, and the next pass gives the first 30.
        for (auto& item : items) {
            if (item.Grow <= 0 || item.Size > 0 || share * item.Grow >= item.Wanted.Min) continue;
            item.Size = item.Wanted.Min;
            left -= item.Size;
            shares -= item.Grow;
            settled = false;
        }
        if (!settled) continue;
        for (auto& item : items)
            if (item.Grow > 0 && item.Size <= 0) item.Size = share * item.Grow;
    }
}

// --- placing ----------------------------------------------------------------------------------------------------------

// The distance is that from the left or from the top.
void Container::Put(Object& child, int axis, float distance, float size) {
    Vec2 anchor{0, 1}, pivot{0.5f, 0.5f}, position = child.AnchoredPosition(), delta = child.SizeDelta();
    // The anchor is the upper left corner and the pivot the middle, so distance 10 and size 40
    // give 30 across or -30 down. The other axis keeps its position and size.
    position[axis] = (axis ? -1.0f : 1.0f) * (distance + size / 2);
    delta[axis] = size / child.Place().Scale;
    child.SetRectangle(anchor, anchor, pivot, position, delta);
}

bool Container::Arrange(int axis) {
    auto items = Items(axis);
    float room = Owner().Size()[axis] - PaddingOf(axis);
    for (auto& item : items) {
        Length wanted = axis ? item.Child->Place().H : item.Child->Place().W;
        // With least and natural equal, Distribute does not squeeze a percentage.
        if (wanted.Unit == Length::Unit::Percent) item.Wanted.Min = item.Wanted.Natural = std::max(room, 0.0f) * wanted.Value / 100;
    }
    if (Kind == ContainerKind::Grid) ArrangeGrid(axis, items, room);
    else if (Wraps()) ArrangeWrapped(axis, items, room);
    else if (RunsAlong(axis)) ArrangeAlong(axis, items, room);
    else ArrangeAcross(axis, items, room);
    // The items are still in the order of the children, so one index running alongside finds those
    // that were left out.
    for (size_t i = 0, placed = 0; i < Owner().ChildCount(); i++) {
        auto& child = Owner().Child(i);
        if (child.Place().Dock != Dock::None) PlaceFree(child, axis, Owner().Size()[axis]);
        else if (placed < items.size() && items[placed].Child == &child) placed++;
        else if (child.ActiveSelf() && child.Shown()) Put(child, axis, PaddingBefore(axis), 0);         // it has lost its content
    }
    return true;
}

void Container::ArrangeAlong(int axis, std::span<Item> items, float room) {
    float gaps = Gaps(items.size(), spacing[axis]), used = gaps;
    Distribute(items, room - gaps);
    for (auto& item : items) used += item.Size;
    // When the children need more than the room, the line starts at the padding and runs over at
    // its end.
    float distance = PaddingBefore(axis) + std::max(room - used, 0.0f) * AlignmentOf(align, axis);
    for (auto& item : items) {
        Put(*item.Child, axis, distance, item.Size);
        distance += item.Size + spacing[axis];
    }
}

// Across the line a row centres its children and a column stretches them, unless it is told otherwise.
void Container::ArrangeAcross(int axis, std::vector<Item>& items, float room) {
    static constexpr float stretched = -1;
    float position = AlignmentOf(align, axis, axis == 0 || HasAny(align, Dock::Fill) ? stretched : 0.5f);
    for (auto& item : items) PutInto(*item.Child, axis, PaddingBefore(axis), room, item.Wanted, position);
}

// A negative position stretches a child whose length is natural; one with a set length is centred
// instead. Without stretching, a child shrinks to the room but not below its least: 20 to 80 gets
// 50 in a room of 50, and in a room of 10 it gets 20 and, centred, sticks out by 5 on both sides.
void Container::PutInto(Object& child, int axis, float distance, float room, Extent wanted, float position) {
    Length length = axis ? child.Place().H : child.Place().W;
    bool stretch = position < 0 && length.Unit == Length::Unit::Natural;
    float size = stretch ? std::max(room, 0.0f) : std::min(wanted.Natural, std::max(wanted.Min, room));
    if (position < 0) position = 0.5f;
    Put(child, axis, distance + (room - size) * position, size);
}

void Container::ArrangeGrid(int axis, std::vector<Item>& items, float room) {
    if (items.empty()) return;
    // Taken from the width on both axes: in the vertical pass room is a height, and the columns
    // must come out as in MeasureGrid.
    auto perRow = size_t(ColumnsIn(Owner().Size().X - PaddingOf(0), items));
    float position = AlignmentOf(align, axis, -1);
    float distance = PaddingBefore(axis);
    float width = (room - Gaps(perRow, spacing.X)) / float(perRow);
    for (size_t i = 0; i < items.size(); i++) {
        size_t column = i % perRow;
        if (axis == 0) {
            PutInto(*items[i].Child, 0, distance + float(column) * (width + spacing.X), width, items[i].Wanted, position);
            continue;
        }
        float height = Tallest(items, i - column, perRow);
        PutInto(*items[i].Child, 1, distance, height, items[i].Wanted, position);
        if (column + 1 == perRow) distance += height + spacing.Y;
    }
}

}

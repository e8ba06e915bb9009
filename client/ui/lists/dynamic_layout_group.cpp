/*
 * Turns the sizes that data children report into places, one axis at a time, for lines and for
 * grids. Measure yields the totals and Arrange the places, and both run CalculateInput first.
 * Offsets and alignment count from the left and the top, but children are told their distance from
 * the left and the bottom, so the vertical axis is mirrored whenever a place is written. A line
 * that fits itself to its children also moves itself, to keep the pivoting child where it was on
 * the screen.
 */
#include "client/ui/lists/dynamic_layout_group.h"

#include "platform/ui/scroll_view.h"

#include <cmath>
#include <limits>

namespace Qor::Client {

using namespace Platform;

// Only the pointers are kept: the caller owns the children and must keep them alive until it sets
// others.
void DynamicLayoutGroup::SetChildren(std::span<IDynamicLayoutElement* const> newChildren) {
    children.assign(newChildren.begin(), newChildren.end());
    World().The<Layout>().Changed(Owner());
}

Extent DynamicLayoutGroup::Measure(int axis) {
    CalculateInput(axis);
    return {totalMin[axis], totalPreferred[axis]};
}

bool DynamicLayoutGroup::Arrange(int axis) {
    // Measured again, because a line keeps the sizes of its children for one axis only, and the
    // other axis may have been the last.
    CalculateInput(axis);
    PlaceChildren(axis);
    return true;
}

void DynamicLayoutGroup::SetLayoutInputForAxis(float min, float preferred, float flexible, int axis) {
    totalMin[axis] = min;
    totalPreferred[axis] = preferred;
    totalFlexible[axis] = flexible;
}

float DynamicLayoutGroup::GetStartOffset(int axis, float requiredSpaceWithoutPadding) const {
    // With a size of 300, paddings of 10 and 10 and 200 required, 80 are free; centred, that gives
    // 40 + 10 = 50. If the children need more than there is, the free space is negative and they
    // stick out according to the alignment.
    float free = Owner().Size()[axis] - (requiredSpaceWithoutPadding + PaddingOf(axis));
    return free * AlignmentOf(Align(), axis) + PaddingBefore(axis);
}

// --- lines ------------------------------------------------------------------------------------------------------------

void DynamicHorizontalOrVerticalLayoutGroup::CalculateInput(int axis) {
    float padding = PaddingOf(axis), spacing = Spacing()[axis];
    float totalMin = padding, totalPreferred = padding, totalFlexible = 0;
    sizes.clear();
    for (auto* child : children) {
        Sizes own{child->GetMinSize(axis), child->GetPreferredSize(axis), child->GetFlexibleSize(axis)};
        // A forced child counts as flexible with at least 1, so it takes a share of what is left
        // over even if it asked for none.
        if (forceExpand[size_t(axis)]) own.Flexible = std::max(own.Flexible, 1.0f);
        sizes.push_back(own);
        if (IsAlong(axis)) {
            totalMin += own.Min + spacing;
            totalPreferred += own.Preferred + spacing;
            totalFlexible += own.Flexible;
        } else {
            // Across the line the children don't add up: the largest one decides.
            totalMin = std::max(own.Min + padding, totalMin);
            totalPreferred = std::max(own.Preferred + padding, totalPreferred);
            totalFlexible = std::max(own.Flexible, totalFlexible);
        }
    }
    // The loop added a gap after each child, but the last one has none behind it. Three children
    // of 50 with spacing 10 and padding 20 come to 20 + 180 - 10 = 190. Without children there is
    // no gap to take back.
    if (IsAlong(axis) && !children.empty()) {
        totalMin -= spacing;
        totalPreferred -= spacing;
    }
    SetLayoutInputForAxis(totalMin, std::max(totalMin, totalPreferred), totalFlexible, axis);
}

void DynamicHorizontalOrVerticalLayoutGroup::PlaceChildren(int axis) {
    if (IsAlong(axis)) PlaceAlong(axis);
    else PlaceAcross(axis);
}

void DynamicHorizontalOrVerticalLayoutGroup::PlaceAcross(int axis) {
    float size = Owner().Size()[axis], inner = size - PaddingOf(axis);
    for (size_t i = 0; i < children.size(); i++) {
        auto& own = sizes[i];
        // A flexible child fills the inner size, another one gets what it prefers up to that, and
        // the minimum wins over both. In a size of 200 with padding 20, a child that prefers 120
        // gets 120, or 180 if it is flexible.
        float required = std::max(own.Min, std::min(inner, own.Flexible > 0 ? size : own.Preferred));
        float offset = GetStartOffset(axis, required);
        children[i]->SetPositionAndSize(axis, axis ? size - required - offset : offset, required);
    }
}

static float CentreOf(const IDynamicLayoutElement& child, int axis) {
    return child.GetCurrentPosition(axis) + child.GetCurrentSize(axis) * 0.5f;
}

void DynamicHorizontalOrVerticalLayoutGroup::PlaceAlong(int axis) {
    float totalMin = GetTotalMinSize(axis), totalPreferred = GetTotalPreferredSize(axis), totalFlexible = GetTotalFlexibleSize(axis);
    bool keepsPlace = FitToSize && axis == 1 && PivotingChild >= 0 && PivotingChild < ChildCount() &&
                      GetChildObject(PivotingChild).GetCurrentSize(axis) > 0;   // else it had none yet
    float shift = 0;
    if (FitToSize) shift = Resize(axis, totalPreferred);
    // The old centre has to be read before the loop below overwrites the places. From here on
    // shift holds the move of the corner less the old centre.
    if (keepsPlace) shift -= CentreOf(GetChildObject(PivotingChild), axis);

    float size = Owner().Size()[axis];
    float pos = PaddingBefore(axis);
    // Alignment matters only when space is left and no child is flexible; otherwise the children
    // use it up and start at the padding.
    if (totalFlexible == 0 && size > totalPreferred) pos = GetStartOffset(axis, totalPreferred - PaddingOf(axis));
    // How far the children get from their minimum to their preferred size: with totals of 100 and
    // 200, a size of 150 gives 0.5. Equal totals would divide by zero.
    float stretch = totalMin == totalPreferred ? 0 : std::clamp((size - totalMin) / (totalPreferred - totalMin), 0.0f, 1.0f);
    // The surplus for one unit of flexibility: 100 left over and a total of 2 make 50 for each
    // unit.
    float extra = size > totalPreferred && totalFlexible > 0 ? (size - totalPreferred) / totalFlexible : 0;
    for (size_t i = 0; i < children.size(); i++) {
        float childSize = std::lerp(sizes[i].Min, sizes[i].Preferred, stretch) + extra * sizes[i].Flexible;
        children[i]->SetPositionAndSize(axis, axis ? size - childSize - pos : pos, childSize);
        pos += childSize + Spacing()[axis];
    }
    // Corner move plus new centre less old centre is how far the child went, and the group goes
    // back by that. If it grows from 400 to 500 with its pivot at the top, the corner drops by
    // 100; a centre that went from 300 to 380 has sunk by 20, so the group rises by 20.
    if (keepsPlace) MoveBy(-(shift + CentreOf(GetChildObject(PivotingChild), axis)));
}

// How far its lower left corner moves against its pivot.
float DynamicHorizontalOrVerticalLayoutGroup::Resize(int axis, float size) {
    Vec2 wanted = Owner().Size();
    float before = wanted[axis];
    wanted[axis] = size;
    Owner().SetSize(wanted);
    return (before - size) * Owner().Pivot()[axis];
}

void DynamicHorizontalOrVerticalLayoutGroup::MoveBy(float shift) {
    Owner().Slide(Owner().AnchoredPosition() + Vec2(0, shift));
    if (auto* view = Owner().Parent()->TryGet<ScrollView>()) view->ShiftDrag({0, shift});       // a drag goes on from there
}

// --- grids ------------------------------------------------------------------------------------------------------------

static int32_t Lines(int32_t children, int32_t perLine) { return (children + perLine - 1) / perLine; }

// How many cells find room beside each other.
int32_t DynamicGridLayoutGroup::CellsIn(int axis) const {
    float step = cellSize[axis] + Spacing()[axis];
    if (step <= 0) return std::numeric_limits<int32_t>::max();
    // One spacing is added because the last cell needs none behind it: 320 with cells of 100 and
    // spacing 10 gives 330 / 110 = 3. The small addend keeps a rounding error from costing a cell.
    float cells = std::floor((Owner().Size()[axis] - PaddingOf(axis) + Spacing()[axis] + 0.001f) / step);
    // At least one cell, even if it doesn't fit, and few enough for the conversion to int32_t.
    return int32_t(std::clamp(cells, 1.0f, 1e9f));
}

void DynamicGridLayoutGroup::CalculateInput(int axis) {
    int32_t count = ChildCount(), least, preferred;
    // A constraint on this axis gives the number directly, one on the other axis gives it through
    // the number of lines: 7 children by 3 make 3. Without a constraint the height follows from
    // the columns that fit the width, and the width prefers a square: 10 children ask for 4
    // columns.
    bool fixed = constraint == (axis ? GridConstraint::FixedRowCount : GridConstraint::FixedColumnCount);
    if (fixed) least = preferred = constraintCount;
    else if (constraint != GridConstraint::Flexible) least = preferred = Lines(count, constraintCount);
    else if (axis == 1) least = preferred = Lines(count, std::min(CellsIn(0), std::max(count, 1)));
    else least = 1, preferred = int32_t(std::ceil(std::sqrt(float(count))));
    SetLayoutInputForAxis(PaddingOf(axis) + CellsLength(axis, least), PaddingOf(axis) + CellsLength(axis, preferred), -1, axis);
}

void DynamicGridLayoutGroup::PlaceChildren(int axis) {
    if (axis == 0) {                                                        // places need the height, which comes later
        for (auto* child : children)
            for (int own : {0, 1}) child->SetPositionAndSize(own, child->GetCurrentPosition(own), cellSize[own]);
        return;
    }
    int32_t count = ChildCount();
    // Without children perLine would be 0, and Lines would divide by it.
    if (count == 0) return;
    int32_t cellsX = CellsIn(0), cellsY = CellsIn(1);
    if (constraint == GridConstraint::FixedColumnCount) cellsX = constraintCount, cellsY = Lines(count, constraintCount);
    if (constraint == GridConstraint::FixedRowCount) cellsY = constraintCount, cellsX = Lines(count, constraintCount);
    bool rowsFirst = startAxis == GridAxis::Horizontal;
    int32_t perLine = std::min(rowsFirst ? cellsX : cellsY, count);         // what is beyond the children makes no difference
    // Only cells that are in use count for the alignment: with room for 8 columns and 5 children
    // in rows, the block is 5 wide and 1 high.
    int32_t columns = std::clamp(cellsX, 1, rowsFirst ? count : Lines(count, perLine));
    int32_t rows = std::clamp(cellsY, 1, rowsFirst ? Lines(count, perLine) : count);
    float left = GetStartOffset(0, CellsLength(0, columns)), top = GetStartOffset(1, CellsLength(1, rows));
    float height = Owner().Size().Y;
    // Relies on the order of GridCorner: the odd values lie on the right, the last two at the
    // bottom.
    bool fromRight = int32_t(startCorner) % 2 == 1, fromBottom = int32_t(startCorner) / 2 == 1;
    for (int32_t i = 0; i < count; i++) {
        int32_t column = rowsFirst ? i % perLine : i / perLine, row = rowsFirst ? i / perLine : i % perLine;
        if (fromRight) column = columns - 1 - column;
        if (fromBottom) row = rows - 1 - row;
        auto& child = *children[size_t(i)];
        child.SetPositionAndSize(0, left + (cellSize.X + Spacing().X) * float(column), cellSize.X);
        // Rows count from the top. With a height of 300, cells of 100, spacing 10 and top 10, row
        // 1 lands at 300 - 100 - 120 = 80.
        child.SetPositionAndSize(1, height - cellSize.Y - (top + (cellSize.Y + Spacing().Y) * float(row)), cellSize.Y);
    }
}

}

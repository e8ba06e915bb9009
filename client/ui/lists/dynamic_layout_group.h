#pragma once

#include "platform/ui/layout.h"

#include <array>
#include <span>
#include <vector>

namespace Qor::Client {

using Platform::Vec2;

// A child of a dynamic layout group: data, which may have an object on the screen or not.
struct IDynamicLayoutElement {
    virtual ~IDynamicLayoutElement() = default;
    virtual float GetMinSize(int axis) = 0;
    virtual float GetPreferredSize(int axis) = 0;
    virtual float GetFlexibleSize(int axis) = 0;
    virtual float GetCurrentPosition(int axis) const = 0;
    virtual float GetCurrentSize(int axis) const = 0;
    virtual void SetPositionAndSize(int axis, float pos, float size) = 0;   // from the group's left or bottom edge
};

// Lays out children that come from code, so a long list needs no object for what is out of view.
class DynamicLayoutGroup : public Platform::Container {
public:
    int32_t PivotingChild = 0;                                              // keeps its place on the screen when the group resizes itself
    void SetChildren(std::span<IDynamicLayoutElement* const> children);
    int32_t ChildCount() const { return int32_t(children.size()); }
    IDynamicLayoutElement& GetChildObject(int32_t index) const { return *children.at(size_t(index)); }
    float GetTotalMinSize(int axis) const { return totalMin[axis]; }
    float GetTotalPreferredSize(int axis) const { return totalPreferred[axis]; }
    float GetTotalFlexibleSize(int axis) const { return totalFlexible[axis]; }

    void OnEnable() override { MarkDirty(); }
    Platform::Extent Measure(int axis) final;
    bool Arrange(int axis) final;
protected:
    virtual void CalculateInput(int axis) = 0;                              // the three totals
    virtual void PlaceChildren(int axis) = 0;
    float GetStartOffset(int axis, float requiredSpaceWithoutPadding) const;         // from the left or the top
    void SetLayoutInputForAxis(float min, float preferred, float flexible, int axis);
    std::vector<IDynamicLayoutElement*> children;
private:
    Vec2 totalMin, totalPreferred, totalFlexible;
};

class DynamicHorizontalOrVerticalLayoutGroup : public DynamicLayoutGroup {
public:
    void SetChildForceExpandWidth(bool value) { Set(forceExpand[0], value); }
    void SetChildForceExpandHeight(bool value) { Set(forceExpand[1], value); }
    bool FitToSize = true;                                                  // along the line it is as long as its children
    bool SizesItself(int axis) const override { return FitToSize && IsAlong(axis); }
    bool HeightFollowsWidth() const override { return true; }
protected:
    explicit DynamicHorizontalOrVerticalLayoutGroup(bool isVertical) : isVertical(isVertical) {}
    void CalculateInput(int axis) override;
    void PlaceChildren(int axis) override;
private:
    struct Sizes { float Min, Preferred, Flexible; };
    bool IsAlong(int axis) const { return isVertical == (axis == 1); }
    void PlaceAcross(int axis);
    void PlaceAlong(int axis);
    float Resize(int axis, float size);
    void MoveBy(float shift);
    bool isVertical;
    std::array<bool, 2> forceExpand{true, true};
    std::vector<Sizes> sizes;                                               // of the children, on the axis that was measured last
};

class DynamicHorizontalLayoutGroup : public DynamicHorizontalOrVerticalLayoutGroup {
public:
    DynamicHorizontalLayoutGroup() : DynamicHorizontalOrVerticalLayoutGroup(false) {}
};

class DynamicVerticalLayoutGroup : public DynamicHorizontalOrVerticalLayoutGroup {
public:
    DynamicVerticalLayoutGroup() : DynamicHorizontalOrVerticalLayoutGroup(true) {}
};

ENUM(GridCorner, int32_t, UpperLeft, UpperRight, LowerLeft, LowerRight)
ENUM(GridAxis, int32_t, Horizontal, Vertical)
ENUM(GridConstraint, int32_t, Flexible, FixedColumnCount, FixedRowCount)

// All cells have one size.
class DynamicGridLayoutGroup : public DynamicLayoutGroup {
public:
    void SetStartCorner(GridCorner value) { Set(startCorner, value); }      // of the first cell
    void SetStartAxis(GridAxis value) { Set(startAxis, value); }            // filled first
    void SetCellSize(Vec2 value) { Set(cellSize, value); }
    void SetConstraint(GridConstraint value) { Set(constraint, value); }
    void SetConstraintCount(int32_t value) { Set(constraintCount, std::max(1, value)); }
    int32_t ConstraintCount() const { return constraintCount; }
    bool HeightFollowsWidth() const override { return true; }
protected:
    void CalculateInput(int axis) override;
    void PlaceChildren(int axis) override;
private:
    int32_t CellsIn(int axis) const;
    float CellsLength(int axis, int32_t count) const { return (cellSize[axis] + Spacing()[axis]) * float(count) - Spacing()[axis]; }
    GridCorner startCorner = GridCorner::UpperLeft;
    GridAxis startAxis = GridAxis::Horizontal;
    Vec2 cellSize{100, 100};
    GridConstraint constraint = GridConstraint::Flexible;
    int32_t constraintCount = 2;
};

}

#pragma once

#include "platform/scene/object.h"

#include <span>

namespace Qor::Platform {

// How much room something wants along an axis, and the least that it can do with.
struct Extent {
    float Min = 0, Natural = 0;
};

// A component with a say in layout: it has a size of its own, or it places the children of its object. Axis 0 is horizontal,
// 1 vertical; heights are asked for when the widths are settled. Switched off, it leaves the children where they are.
struct ILayout {
    virtual ~ILayout() = default;
    virtual Extent Measure(int axis) = 0;
    virtual bool Arrange(int) { return false; }                             // false: the children stand free
    virtual bool HeightFollowsWidth() const { return false; }
    virtual bool SizesItself(int) const { return false; }                   // as the content of a scroll view
};

ENUM(ContainerKind, int32_t, Row, Column, Grid)

// Puts the children of its object side by side, one below the other, or in cells of equal width.
class Container : public Component, public ILayout {
public:
    ContainerKind Kind = ContainerKind::Column;
    const Edges& Padding() const { return padding; }
    Vec2 Spacing() const { return spacing; }
    Dock Align() const { return align; }                                    // no word for an axis: a row centres, a column stretches
    int32_t Columns() const { return columns; }                             // 0: as many as fit
    bool Wraps() const { return wraps && Kind == ContainerKind::Row; }      // a full row goes on below itself
    void SetPadding(const Edges& value) { Set(padding, value); }
    void SetSpacing(Vec2 value) { Set(spacing, value); }
    void SetAlign(Dock value) { Set(align, value); }
    void SetColumns(int32_t value) { Set(columns, value); }
    void SetWraps(bool value) { Set(wraps, value); }

    Extent Measure(int axis) override;
    bool Arrange(int axis) override;
    bool HeightFollowsWidth() const override { return Kind == ContainerKind::Grid || Wraps(); }
protected:
    template<class T>
    void Set(T& own, const T& value) {
        if (own == value) return;
        own = value;
        MarkDirty();
    }
    void MarkDirty();                                                       // while it is active
    float PaddingBefore(int axis) const { return axis ? padding.Top : padding.Left; }
    float PaddingOf(int axis) const { return axis ? padding.Top + padding.Bottom : padding.Left + padding.Right; }
private:
    Edges padding;
    Vec2 spacing;
    Dock align = Dock::None;
    int32_t columns = 0;
    bool wraps = false;

    struct Item;
    std::vector<Item> Items(int axis) const;
    bool RunsAlong(int axis) const { return Kind != ContainerKind::Grid && (Kind == ContainerKind::Row) == (axis == 0); }
    Extent MeasureGrid(int axis, const std::vector<Item>& items) const;
    int32_t ColumnsIn(float room, const std::vector<Item>& items) const;
    struct WrappedLine;
    std::vector<WrappedLine> WrappedLines(std::vector<Item>& items) const;
    void ArrangeWrapped(int axis, std::vector<Item>& items, float room);
    void ArrangeAlong(int axis, std::span<Item> items, float room);
    void ArrangeAcross(int axis, std::vector<Item>& items, float room);
    void ArrangeGrid(int axis, std::vector<Item>& items, float room);
    static void Put(Object& child, int axis, float distance, float size);
    static void PutInto(Object& child, int axis, float distance, float room, Extent wanted, float position);
};

// Lays out what has changed, whenever somebody reads a rectangle and at the end of a frame.
class Layout {
public:
    explicit Layout(World& world);
    void Changed(Object& object);                                           // what it wants, or how its children must stand
private:
    void Mark(Object& object, int axis);
    void Descend(Object& object, int axis);
    World& world;
};

// What the object takes in a container, by its own sizes or its content.
Extent SizeOf(Object& object, int axis);

// Gives the children that stand free their rectangles.
void ArrangeFree(Object& object, int axis);
void PlaceFree(Object& child, int axis, float room);

// Moves a child along one axis: the distance from the left or bottom edge of its parent, and its size.
void SetInset(Object& object, int axis, float inset, float size);

// While it is held, an object keeps the size that it wants, although its content is switched off.
void HoldSize(Object& object, bool hold);

// 0 for the left, 0.5 for the middle, 1 for the right; from the top alike.
float AlignmentOf(Dock align, int axis, float otherwise = 0);

}

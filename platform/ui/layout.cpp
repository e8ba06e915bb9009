/*
 * Sizes and places the objects of a world, one axis at a time. Changes are marked upwards from
 * where they happen; a round then goes down from the root and enters only marked or resized
 * branches. Sizes are measured from the content when somebody asks and kept in the object's
 * LayoutMemory until a mark drops them. Children that no layout component arranges get their
 * rectangles from their own docks, insets and lengths.
 */
#include "platform/ui/layout.h"

#include "platform/scene/world.h"
#include "platform/ui/graphic.h"

#include <algorithm>

namespace Qor::Platform {

static bool TakesPart(const Object& object) { return object.ActiveSelf() && object.Shown(); }
static Length WantedSize(const Object& object, int axis) { return axis ? object.Place().H : object.Place().W; }

// Vertically 0 is the top here, while FreeSpan counts from the bottom.
float AlignmentOf(Dock align, int axis, float otherwise) {
    if (HasAny(align, axis ? Dock::Top : Dock::Left)) return 0;
    if (HasAny(align, axis ? Dock::Middle : Dock::Center)) return 0.5f;
    if (HasAny(align, axis ? Dock::Bottom : Dock::Right)) return 1;
    return otherwise;
}

// An object without a layout gives null, which counts as not switched off, so its children are
// still arranged freely.
static bool IsSwitchedOff(ILayout* layout) {
    auto* component = dynamic_cast<Component*>(layout);
    return component && !component->Enabled();
}

// --- rounds -----------------------------------------------------------------------------------------------------------

Layout::Layout(World& world) : world(world) {
    world.LayoutChanged = [this](Object& object) { Changed(object); };
    world.Layout.Add([this, &world] {
        // All widths come before any height, since heights may depend on where lines break.
        for (int axis : {0, 1}) Descend(world.Root, axis);
    });
}

void Layout::Changed(Object& object) {
    for (int axis : {0, 1}) Mark(object, axis);
    if (object.Active()) world.LayoutPending = true;
}

// Up to the first object whose own size does not depend on its content, everything is measured and arranged anew.
void Layout::Mark(Object& object, int axis) {
    // For a label in a column, both sized by content, in a panel 300 units wide, all three become
    // dirty. The panel's width can't change, so from its parent up only Below is set, which shows
    // Descend the way.
    bool contentCounts = true;
    for (auto* own = &object; own; own = own->Parent()) {
        auto& memory = own->LayoutMemory[axis];
        // A held size must not be dropped, so changes beneath it go no further until HoldSize lets
        // go.
        if (memory.Held) return;
        if (contentCounts) {
            // Whoever set these marks has already marked the objects above.
            if (memory.Dirty && !memory.Measured) return;
            memory.Dirty = true;
            memory.Measured = false;
            contentCounts = WantedSize(*own, axis).Unit != Length::Unit::Units;
        } else {
            if (memory.Below) return;
            memory.Below = true;
        }
    }
}

void Layout::Descend(Object& object, int axis) {
    auto& memory = object.LayoutMemory[axis];
    bool resized = object.Size()[axis] != memory.ArrangedFor;
    // Both marks are cleared before the children are arranged, so that one set meanwhile isn't
    // lost.
    bool arrange = resized || memory.Dirty, below = std::exchange(memory.Below, false);
    memory.Dirty = false;
    if (arrange) {
        auto* layout = object.TryGet<ILayout>();
        if (!IsSwitchedOff(layout) && (!layout || !layout->Arrange(axis))) ArrangeFree(object, axis);
        // The vertical pass follows in the same round and finds this mark.
        if (axis == 0 && layout && layout->HeightFollowsWidth()) Mark(object, 1);         // its lines may break elsewhere now
        memory.ArrangedFor = object.Size()[axis];
    }
    if (!arrange && !below) return;
    for (size_t i = 0; i < object.ChildCount(); i++) {
        auto& child = object.Child(i);
        auto& own = child.LayoutMemory[axis];
        // A child that takes no part keeps its marks.
        if (TakesPart(child) && (own.Dirty || own.Below || child.Size()[axis] != own.ArrangedFor)) Descend(child, axis);
    }
}

// --- sizes ------------------------------------------------------------------------------------------------------------

static float InsetBefore(const Place& place, int axis) { return axis ? place.Inset.Bottom : place.Inset.Left; }
static float InsetAfter(const Place& place, int axis) { return axis ? place.Inset.Top : place.Inset.Right; }

// An object with free children is as large as the largest of them; a picture has a size of its own.
static Extent MeasureFree(const Object& object, int axis) {
    static constexpr Extent picture{40, 40};
    Extent largest = object.TryGet<Image>() ? picture : Extent();
    for (size_t i = 0; i < object.ChildCount(); i++) {
        auto& child = object.Child(i);
        // A percentage is taken of this very object, so it can't help to decide its size.
        if (!TakesPart(child) || child.PlacedByCode() || WantedSize(child, axis).Unit == Length::Unit::Percent) continue;
        float insets = InsetBefore(child.Place(), axis) + InsetAfter(child.Place(), axis);
        Extent own = SizeOf(child, axis);
        // An empty child doesn't claim room for its insets either. One 100 wide with insets of 10
        // and 5 asks for 115.
        if (own.Natural == 0) continue;
        largest = {std::max(largest.Min, own.Min + insets), std::max(largest.Natural, own.Natural + insets)};
    }
    return largest;
}

Extent SizeOf(Object& object, int axis) {
    Length wanted = WantedSize(object, axis);
    float scale = object.Place().Scale;
    if (wanted.Unit == Length::Unit::Units) return {wanted.Value * scale, wanted.Value * scale};
    auto& memory = object.LayoutMemory[axis];
    if (!memory.Measured) {
        auto* layout = object.TryGet<ILayout>();
        Extent size = layout ? layout->Measure(axis) : MeasureFree(object, axis);
        memory.Min = size.Min;
        memory.Natural = size.Natural;
        memory.Measured = true;
    }
    // Memory holds the size before scaling: a measured 50 to 120 at a scale of 0.5 is returned as
    // 25 to 60.
    return {memory.Min * scale, memory.Natural * scale};
}

void HoldSize(Object& object, bool hold) {
    for (int axis : {0, 1}) {
        // Measured while the content is still there, so this must be called before it is switched
        // off. From then on SizeOf answers from memory.
        if (hold) SizeOf(object, axis);
        object.LayoutMemory[axis].Held = hold;
    }
    if (!hold) object.World().The<Layout>().Changed(object);
}

// For a size of 50 to 120, a room of 80 gives 80, one of 30 gives 50 and one of 200 gives 120. The
// minimum may thus exceed the room.
static float Limited(Extent size, float room) { return std::min(size.Natural, std::max(size.Min, room)); }

// --- free children ----------------------------------------------------------------------------------------------------

struct Span { float AnchorMin, AnchorMax, Position, Size; };                // size: beside what the anchors span

static void Write(Object& object, int axis, Span span) {
    float scale = object.Place().Scale, middle = (span.AnchorMin + span.AnchorMax) / 2;
    // Scaling also shrinks what the anchors span, so they are spread to make up for it: 0 to 1 at
    // a scale of 0.5 becomes -0.5 to 1.5. The pivot in the middle keeps both sides even.
    float half = (span.AnchorMax - span.AnchorMin) / 2 / scale;
    Vec2 anchorMin = object.AnchorMin(), anchorMax = object.AnchorMax(), pivot = object.Pivot();
    Vec2 position = object.AnchoredPosition(), size = object.SizeDelta();
    anchorMin[axis] = middle - half;
    anchorMax[axis] = middle + half;
    pivot[axis] = 0.5f;
    position[axis] = span.Position;
    size[axis] = span.Size / scale;
    object.SetRectangle(anchorMin, anchorMax, pivot, position, size);
}

static Span FreeSpan(Object& child, int axis, float room) {
    auto& place = child.Place();
    float before = InsetBefore(place, axis), after = InsetAfter(place, axis);
    bool atStart = HasAny(place.Dock, axis ? Dock::Bottom : Dock::Left), atEnd = HasAny(place.Dock, axis ? Dock::Top : Dock::Right);
    bool inMiddle = HasAny(place.Dock, axis ? Dock::Middle : Dock::Center);
    Length wanted = WantedSize(child, axis);
    // With no dock on this axis it fills the parent between its insets. In a room of 200 with
    // insets of 10 and 30, the centre moves by -10 and the size shrinks by 40, which leaves 10 to
    // 170.
    if (wanted.Unit == Length::Unit::Natural && !atStart && !atEnd && !inMiddle) return {0, 1, (before - after) / 2, -(before + after)};
    // Insets shift a percentage but don't shrink it: 30 percent at the end spans 0.7 to 1, moved
    // back by the inset.
    if (wanted.Unit == Length::Unit::Percent) {
        float part = wanted.Value / 100;
        if (atStart) return {0, part, before, 0};
        if (atEnd) return {1 - part, 1, -after, 0};
        return {0.5f - part / 2, 0.5f + part / 2, (before - after) / 2, 0};
    }
    float size = Limited(SizeOf(child, axis), room - before - after);
    // Positions are those of the centre, as Write sets the pivot there: an inset of 10 and a size
    // of 80 give 50.
    if (atStart) return {0, 0, before + size / 2, size};
    if (atEnd) return {1, 1, -(after + size / 2), size};
    return {0.5f, 0.5f, (before - after) / 2, size};
}

void PlaceFree(Object& child, int axis, float room) {
    if (TakesPart(child) && !child.PlacedByCode()) Write(child, axis, FreeSpan(child, axis, room));
}

void ArrangeFree(Object& object, int axis) {
    float room = object.Size()[axis];
    for (size_t i = 0; i < object.ChildCount(); i++) PlaceFree(object.Child(i), axis, room);
}

void SetInset(Object& object, int axis, float inset, float size) {
    Vec2 anchorMin = object.AnchorMin(), anchorMax = object.AnchorMax();
    Vec2 position = object.AnchoredPosition(), delta = object.SizeDelta();
    anchorMin[axis] = anchorMax[axis] = 0;
    // The pivot is kept, unlike in Write. An inset of 20 and a size of 100 with the pivot at 0.5
    // give a position of 70; at a scale of 0.5 the unscaled size becomes 200.
    position[axis] = inset + size * object.Pivot()[axis];
    delta[axis] = size / object.Place().Scale;
    object.SetRectangle(anchorMin, anchorMax, object.Pivot(), position, delta);
}

}

/*
 * Moves content under a finger, and by itself once the finger is gone. A drag notes where finger
 * and content began and places the content from there, while the late update derives a speed from
 * the distance it covered. After the release that speed runs on and fades, or a spring takes over
 * past an end. Dragging and running on ask the same function how far the content is out of bounds.
 * The layout part pins the content to the edge where it starts.
 */
#include "platform/ui/scroll_view.h"

#include <cmath>

namespace Qor::Platform {

static constexpr float slowdown = 0.135f;                                   // what is left of the speed after a second
static constexpr float springTime = 0.1f;                                   // in which an overshoot is mostly gone
static constexpr float rubber = 0.55f;                                      // how far content follows a finger past its end
static constexpr float nothing = 0.01f;

// --- where the content is -----------------------------------------------------------------------------------------------

Rect ScrollView::ContentInView() const {
    // Goes through world space, so scaled content is compared with the view in the view's own
    // units.
    Rect rect = Content->Rect();
    Vec2 from = Owner().ToLocal(Content->ToWorld(rect.Min)).XY(), to = Owner().ToLocal(Content->ToWorld(rect.Max())).XY();
    return {from, to - from};
}

Vec2 ScrollView::Overshoot(Vec2 move) const {
    Rect view = Owner().Rect(), content = ContentInView();
    content.Min += move;
    Vec2 back;
    for (int axis : {0, 1}) {
        if (!Scrolls(axis)) continue;
        // With a view from 0 to 100, content from 20 to 320 gives start = -20 and is moved back by
        // that; content from -250 to 50 gives end = 50. Smaller content goes where its pivot says,
        // 0 to the lower edge and 1 to the upper.
        float start = view.Min[axis] - content.Min[axis], end = view.Max()[axis] - content.Max()[axis];
        if (content.Size[axis] <= view.Size[axis]) back[axis] = std::lerp(start, end, Content->Pivot()[axis]);
        else if (start < 0) back[axis] = start;
        else if (end > 0) back[axis] = end;
        if (std::abs(back[axis]) < nothing) back[axis] = 0;
    }
    return back;
}

float ScrollView::NormalizedPosition(int axis) const {
    if (!Content) return 0;
    Rect view = Owner().Rect(), content = ContentInView();
    float hidden = content.Size[axis] - view.Size[axis];
    return hidden > nothing ? (view.Min[axis] - content.Min[axis]) / hidden : Content->Pivot()[axis];
}

void ScrollView::SetNormalizedPosition(int axis, float value) {
    if (!Content) return;
    Rect view = Owner().Rect(), content = ContentInView();
    float hidden = content.Size[axis] - view.Size[axis];
    if (hidden <= nothing) return;
    float move = view.Min[axis] - value * hidden - content.Min[axis];
    if (std::abs(move) < nothing) return;
    Vec2 position = Content->AnchoredPosition();
    position[axis] += move;
    // The previous position is not recorded here, so the next late update sees the jump and tells
    // OnChange.
    Content->Slide(position);
    Velocity[axis] = 0;
}

// --- by finger ------------------------------------------------------------------------------------------------------------

void ScrollView::OnPotentialDrag(PointerEvent&) { StopMovement(); }

void ScrollView::OnBeginDrag(PointerEvent& event) {
    if (!Content) return;
    dragging = true;
    dragStartCursor = event.In(Owner());
    dragStartContent = Content->AnchoredPosition();
}

static float Stretched(float overshoot, float viewSize) {
    // 100 past the end of a view of 100 shows as about 35, and however far the finger goes, it
    // stays below the view's size.
    return std::copysign((1 - 1 / (std::abs(overshoot) * rubber / viewSize + 1)) * viewSize, overshoot);
}

void ScrollView::OnDrag(PointerEvent& event) {
    if (!dragging || !Content) return;
    movedByFinger = Time().Unscaled;
    Vec2 position = dragStartContent + event.In(Owner()) - dragStartCursor;
    // The finger's full way is taken first; what lies past an end is then replaced by its
    // stretched share.
    Vec2 back = Overshoot(position - Content->AnchoredPosition());
    for (int axis : {0, 1})
        if (back[axis] != 0) position[axis] += back[axis] - Stretched(back[axis], std::max(Owner().Size()[axis], 1.0f));
    MoveContent(position);
}

void ScrollView::OnEndDrag(PointerEvent&) { dragging = false; }

void ScrollView::OnScroll(PointerEvent& event) {
    if (!Content) return;
    movedByFinger = Time().Unscaled;
    // A view that scrolls only sideways also follows an ordinary wheel.
    Vec2 move = Vertical ? -event.Scroll : Vec2(event.Scroll.X != 0 ? event.Scroll.X : event.Scroll.Y, 0);
    MoveContent(Content->AnchoredPosition() + move + Overshoot(move));
}

void ScrollView::MoveContent(Vec2 position) {
    Vec2 present = Content->AnchoredPosition();
    Content->Slide({Horizontal ? position.X : present.X, Vertical ? position.Y : present.Y});
}

void ScrollView::OnDisable() {
    dragging = false;
    StopMovement();
}

// --- by itself ------------------------------------------------------------------------------------------------------------

void ScrollView::LateUpdate() {
    float seconds = Time().UnscaledDelta;
    if (!Content || seconds <= 0) return;
    if (!dragging) RunOn(seconds);
    else if (Inertia) {
        // At 60 frames a second a sixth of the difference is taken over, so one jerky frame counts
        // little, and a finger that rests before letting go lets the speed fade.
        Vec2 speed = (Content->AnchoredPosition() - previousContent) * (1 / seconds);
        Velocity += (speed - Velocity) * std::min(seconds * 10, 1.0f);
    }
    if (Content->AnchoredPosition() == previousContent) return;
    // Before the signal, so that content moved by a listener counts as a new move in the next
    // frame.
    RecordPrevious();
    OnChange({NormalizedPosition(0), NormalizedPosition(1)});
}

void ScrollView::RunOn(float seconds) {
    Vec2 position = Content->AnchoredPosition(), back = Overshoot({});
    for (int axis : {0, 1}) {
        float& speed = Velocity[axis];
        if (back[axis] != 0) {                                              // a spring without swinging
            float strength = 2 / springTime, fading = std::exp(-strength * seconds);
            float distance = -back[axis], drive = speed + strength * distance;
            // The exact solution for a critically damped spring, stable for long frames too: 100
            // units out and at rest, 0.1 seconds leave (100 + 2000 * 0.1) * exp(-2), about 41.
            float left = (distance + drive * seconds) * fading;
            speed = (speed - strength * drive * seconds) * fading;
            if (std::abs(left) < 0.1f && std::abs(speed) < 1) left = speed = 0;
            position[axis] += left - distance;
        } else if (speed != 0) {
            movedByFinger = Time().Unscaled;
            // 1000 units a second become 135 after one second, whatever the frame rate.
            speed = Inertia ? speed * std::pow(slowdown, seconds) : 0;
            if (std::abs(speed) < 1) speed = 0;
            position[axis] += speed * seconds;
        }
    }
    MoveContent(position);
}

void ScrollView::RecordPrevious() {
    if (Content) previousContent = Content->AnchoredPosition();
}

// --- layout ---------------------------------------------------------------------------------------------------------------

Extent ScrollView::Measure(int axis) {
    if (!Content) return {};
    Extent content = SizeOf(*Content, axis);
    // The least size is 0 where it scrolls, as what has no room can be scrolled to.
    return Scrolls(axis) ? Extent{0, content.Natural} : content;
}

bool ScrollView::Arrange(int axis) {
    for (size_t i = 0; i < Owner().ChildCount(); i++) {
        auto& child = Owner().Child(i);
        if (&child == Content.Get() && Scrolls(axis)) PlaceContent(child, axis);
        else PlaceFree(child, axis, Owner().Size()[axis]);
    }
    return true;
}

// Pinned to the end where it starts, so it grows at the other.
void ScrollView::PlaceContent(Object& content, int axis) {
    if (content.PlacedByCode() || !content.ActiveSelf()) return;
    bool fromEnd = axis ? !HasAny(content.Place().Dock, Dock::Bottom) : HasAny(content.Place().Dock, Dock::Right);
    float side = fromEnd ? 1 : 0;
    Vec2 anchorMin = content.AnchorMin(), anchorMax = content.AnchorMax(), pivot = content.Pivot();
    Vec2 position = content.AnchoredPosition(), size = content.SizeDelta();
    // Only when the pivot changes sides: later passes must leave scrolled content where it is.
    if (pivot[axis] != side) position[axis] = 0;
    anchorMin[axis] = anchorMax[axis] = pivot[axis] = side;
    auto* layout = content.TryGet<ILayout>();
    if (!layout || !layout->SizesItself(axis)) size[axis] = SizeOf(content, axis).Natural / content.Place().Scale;
    content.SetRectangle(anchorMin, anchorMax, pivot, position, size);
}

}

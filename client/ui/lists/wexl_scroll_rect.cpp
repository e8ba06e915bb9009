/*
 * Adds to the platform's scroll view a hand-over of crosswise drags, a held position, a glide and
 * sticky edges. Touch handlers pass an event to the base class, to the scroll view around this
 * one, or to both; isDragging and parentsDrag remember where a drag went. Update then moves the
 * content: a held target goes before a glide, and the edges are looked at only when nothing is
 * held and the content rests. Start has to find the parent view before a drag can be handed over.
 */
#include "client/ui/lists/wexl_scroll_rect.h"

#include "client/shell/client_signals.h"
#include "core/log.h"

#include <cmath>

namespace Qor::Client {

using namespace Platform;

static constexpr float edge = 0.0001f;                                      // closer is at the edge
// Compared with a squared length, so it stands for a speed of 0.1.
static constexpr float restingSpeed = 0.01f;                                // squared
static constexpr float glideEnd = 0.001f;

// Between -1 and 1 the tolerance is a fixed 0.000001; beyond that it grows with the larger value.
static bool Approximately(float a, float b) { return std::abs(a - b) < std::max(1e-6f * std::max(std::abs(a), std::abs(b)), 1e-6f); }
static float SquaredLength(Vec2 v) { return v.X * v.X + v.Y * v.Y; }

// --- life -----------------------------------------------------------------------------------------------------------------

void WexlScrollRect::Start() {
    if (auto* parent = Owner().Parent()) parentScrollRect = parent->InParents<WexlScrollRect>(true);
    if (!Content) ClientLog.Warning("Tried to access null content in WexlScrollRect: {0}", Owner().Name);
}

void WexlScrollRect::OnEnable() {
    if (ResetPositionOnEnable) ResetPosition();
}

void WexlScrollRect::OnDisable() {
    PositionOnDisable = {NormalizedPosition(0), NormalizedPosition(1)};
    isDragging = false;
    // Ends a handed-over drag now. This empties parentsDrag, so a later OnEndDrag doesn't tell the
    // parent twice.
    EndParentsDrag();
    ScrollView::OnDisable();
}

Container* WexlScrollRect::ContentLayout(ContainerKind kind) const {
    auto* container = Content ? Content->TryGet<Container>() : nullptr;
    return container && container->Kind == kind ? container : nullptr;
}

// --- touches ----------------------------------------------------------------------------------------------------------------

bool WexlScrollRect::GoesToParent(Vec2 delta) const {
    // With both axes on, or neither, no drag counts as crosswise. In a horizontal view a move of
    // (3, -8) goes to the parent, while a tie such as (5, 5) stays here.
    if (!ForwardToParent || Horizontal == Vertical) return false;
    return Horizontal ? std::abs(delta.X) < std::abs(delta.Y) : std::abs(delta.X) > std::abs(delta.Y);
}

void WexlScrollRect::OnPotentialDrag(PointerEvent& event) {
    if (!CanScroll) return;
    ScrollView::OnPotentialDrag(event);
    pointerStartLocalCursorOnPotentialDrag = event.In(Owner());
    RecordPrevious();
    resetPosition = false;
    SendMessageToParent<IPotentialDrag>(event);
}

void WexlScrollRect::OnBeginDrag(PointerEvent& event) {
    if (!CanScroll) return;
    if (GoesToParent(event.Delta)) {
        // A copy is kept because OnDisable has to end the drag without an event of its own.
        parentsDrag = event;
        return SendMessageToParent<IBeginDrag>(event);
    }
    isDragging = true;
    centeringPosition = false;
    resetPosition = false;
    ScrollView::OnBeginDrag(event);
    dragStartCursor = pointerStartLocalCursorOnPotentialDrag;               // the content catches up with the finger
    World().The<ClientSignals>().CloseCurrentInfo();
}

void WexlScrollRect::OnDrag(PointerEvent& event) {
    if (!CanScroll) return;
    if (!isDragging) {
        if (parentsDrag) parentsDrag = event;
        return SendMessageToParent<IDrag>(event);
    }
    ScrollView::OnDrag(event);
    float seconds = Time().UnscaledDelta;
    if (Content && Inertia && Velocity == Vec2() && seconds > 0) Velocity = (Content->AnchoredPosition() - previousContent) * (1 / seconds);
}

void WexlScrollRect::OnEndDrag(PointerEvent& event) {                       // also when it was forbidden to scroll in between
    if (std::exchange(isDragging, false)) ScrollView::OnEndDrag(event);
    if (parentsDrag) parentsDrag = event;
    EndParentsDrag();
}

void WexlScrollRect::EndParentsDrag() {
    if (auto last = std::exchange(parentsDrag, std::nullopt)) SendMessageToParent<IEndDrag>(*last);
}

void WexlScrollRect::OnScroll(PointerEvent& event) {
    if (!CanScroll) return;
    LetGo();                                                                // else it would go back at once
    ScrollView::OnScroll(event);
    SendMessageToParent<IScrollWheel>(event);
}

// --- positions --------------------------------------------------------------------------------------------------------------

void WexlScrollRect::SetNormalizedPosition(int axis, float value) {
    if (!Content) return;
    Vec2 before = Content->AnchoredPosition();
    ScrollView::SetNormalizedPosition(axis, value);
    if (!isDragging) return;
    Vec2 moved = Content->AnchoredPosition() - before;
    // The start of the drag shifts by what the content really moved: from 100 to 130 adds 30.
    dragStartContent[axis] += moved[axis];
}

void WexlScrollRect::ResetPosition(Vec2 target) {
    if (!isDragging) HoldAt(target);
}

void WexlScrollRect::HoldAt(Vec2 target) {
    resetPosition = true;
    resetTarget = target;
}

void WexlScrollRect::ResetPositionInstant(Vec2 target) {
    Vec2 velocity = Velocity;
    int axis = Vertical ? 1 : 0;
    SetNormalizedPosition(axis, target[axis]);
    Velocity = velocity;
}

void WexlScrollRect::CenterToPosition(float position) {
    if (NormalizedPosition() == position) return;
    // A position of 1.2 becomes 1. The hold is dropped below because Update doesn't glide while a
    // position is held.
    centerPositionTarget = std::clamp(position, 0.0f, 1.0f);
    centeringProgress = 0;
    centeringDirection = centerPositionTarget < NormalizedPosition();
    centeringPosition = true;
    resetPosition = false;
}

// --- each frame ---------------------------------------------------------------------------------------------------------------

void WexlScrollRect::Update() {
    // A hold lasts over frames: if the content is off the target, for instance after its size has
    // changed, it is put back here until the hold is cleared.
    if (resetPosition) {
        float target = resetTarget[MainAxis()];
        if (!Approximately(NormalizedPosition(), target)) SetNormalizedPosition(MainAxis(), target);
    } else {
        Glide();
        if (SquaredLength(Velocity) < restingSpeed) StickToEdges();
    }
    if (SquaredLength(Velocity) > restingSpeed) World().The<ClientSignals>().Ping("scrollrect", WakeState::Scrolling);
}

void WexlScrollRect::Glide() {
    if (!centeringPosition) return;
    centeringProgress += CenteringSpeed * Time().Delta;
    // Each step starts from where the content is now and takes a growing share of the rest. From 0
    // to 1, shares of 0.1 and 0.2 lead to 0.1 and then 0.28. At the default CenteringSpeed the
    // share is full after two seconds.
    float position = std::lerp(NormalizedPosition(), centerPositionTarget, std::min(centeringProgress, 1.0f));
    float left = centeringDirection ? position - centerPositionTarget : centerPositionTarget - position;
    if (centeringProgress >= 1 || left < glideEnd) {
        position = centerPositionTarget;
        centeringPosition = false;
    }
    SetNormalizedPosition(MainAxis(), position);
}

// What is in view as a whole lies at all its edges.
void WexlScrollRect::StickToEdges() {
    auto isAt = [this](int axis, int end) {
        if (Content && Content->Size()[axis] <= Owner().Size()[axis]) return true;
        float position = NormalizedPosition(axis);
        return end ? position >= 1 - edge : position <= edge;
    };
    // The other axis keeps its target. Content that fits is at both ends, and then the later line
    // wins: with BottomGlue and TopGlue, Y becomes 1.
    if (BottomGlue && isAt(1, 0)) HoldAt({resetTarget.X, 0});
    if (TopGlue && isAt(1, 1)) HoldAt({resetTarget.X, 1});
    if (LeftGlue && isAt(0, 0)) HoldAt({0, resetTarget.Y});
    if (RightGlue && isAt(0, 1)) HoldAt({1, resetTarget.Y});
}

}

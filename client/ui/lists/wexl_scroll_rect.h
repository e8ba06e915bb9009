#pragma once

#include "platform/ui/scroll_view.h"

#include <optional>

namespace Qor::Client {

using Platform::PointerEvent;
using Platform::Ref;
using Platform::Vec2;

// A scroll view within scroll views: a drag across its only axis goes to the one around it. It can be held at a position,
// glide to one, and stick to an edge.
class WexlScrollRect : public Platform::ScrollView {
public:
    bool ResetPositionOnEnable = false;
    Vec2 DefaultResetPosition;
    bool ForwardToParent = true;
    bool CanScroll = true;                                                  // off: neither it nor its parent hears of touches
    bool BottomGlue = false, TopGlue = false, LeftGlue = false, RightGlue = false;
    float CenteringSpeed = 0.5f;
    Vec2 PositionOnDisable;

    virtual void ResetPosition(Vec2 target);                                // goes there and stays until it is touched; not during a drag
    void ResetPosition() { ResetPosition(DefaultResetPosition); }
    virtual void ResetPositionInstant(Vec2 target);                         // goes there once and keeps its speed
    void ResetPositionInstant() { ResetPositionInstant(DefaultResetPosition); }
    void CenterToPosition(float position);                                  // glides
    void LetGo() { resetPosition = centeringPosition = false; }             // neither held nor gliding any more
    float NormalizedPosition() const { return ScrollView::NormalizedPosition(MainAxis()); }
    using ScrollView::NormalizedPosition;
    void SetNormalizedPosition(int axis, float value) override;             // the finger keeps its grip
    bool IsDragged() const { return isDragging; }                           // by a finger that moves along it
    int MainAxis() const { return Horizontal ? 0 : 1; }
    Platform::Container* ContentLayout(Platform::ContainerKind kind) const; // the row or column on the content, or null

    template<class Handler>
    void SendMessageToParent(PointerEvent& event) {
        if (parentScrollRect) Platform::Input::Tell<Handler>(parentScrollRect->Owner(), event);
    }

    void Start() override;
    void OnEnable() override;
    void OnDisable() override;
    void Update() override;
    void OnPotentialDrag(PointerEvent& event) override;
    void OnBeginDrag(PointerEvent& event) override;
    void OnDrag(PointerEvent& event) override;
    void OnEndDrag(PointerEvent& event) override;
    void OnScroll(PointerEvent& event) override;
private:
    bool GoesToParent(Vec2 delta) const;
    void EndParentsDrag();
    void Glide();
    void StickToEdges();
    void HoldAt(Vec2 target);
    Vec2 pointerStartLocalCursorOnPotentialDrag;
    Ref<WexlScrollRect> parentScrollRect;
    bool resetPosition = false;                                             // held at the target
    Vec2 resetTarget{-1, -1};
    bool isDragging = false;
    std::optional<PointerEvent> parentsDrag;                                // as it was last; the parent must hear of its end
    bool centeringPosition = false, centeringDirection = false;             // direction: towards smaller positions
    float centerPositionTarget = 0, centeringProgress = 0;
};

}

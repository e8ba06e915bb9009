#pragma once

#include "platform/ui/input.h"
#include "platform/ui/layout.h"

namespace Qor::Platform {

// Moves its content by finger, lets it run on and springs back at the ends. Content smaller than the view stays at its start.
// Normalised positions run from 0 at the left or bottom end to 1 at the right or top end.
class ScrollView : public Component,
                   public ILayout,
                   public IPotentialDrag,
                   public IBeginDrag,
                   public IDrag,
                   public IEndDrag,
                   public IScrollWheel {
public:
    Ref<Object> Content;                                                    // below its object
    bool Horizontal = false, Vertical = true;
    bool Inertia = true;
    Vec2 Velocity;                                                          // of the content, in units a second
    Signal<Vec2> OnChange;                                                  // told where it is, whenever it has moved
    bool Scrolls(int axis) const { return axis ? Vertical : Horizontal; }
    float NormalizedPosition(int axis) const;
    virtual void SetNormalizedPosition(int axis, float value);              // takes the speed along that axis away
    void StopMovement() { Velocity = {}; }
    double MovedByFinger() const { return movedByFinger; }                  // when it last did, or still ran on
    void ShiftDrag(Vec2 shift) { dragStartContent += shift; }               // the content was moved under the finger

    void LateUpdate() override;
    void OnDisable() override;
    void OnPotentialDrag(PointerEvent& event) override;
    void OnBeginDrag(PointerEvent& event) override;
    void OnDrag(PointerEvent& event) override;
    void OnEndDrag(PointerEvent& event) override;
    void OnScroll(PointerEvent& event) override;

    Extent Measure(int axis) override;
    bool Arrange(int axis) override;
protected:
    void RecordPrevious();                                                  // the next speed is measured from here
    Vec2 dragStartCursor;                                                   // in the view, from where a drag is measured
    Vec2 dragStartContent, previousContent;                                 // anchored positions
private:
    Rect ContentInView() const;
    Vec2 Overshoot(Vec2 move) const;                                        // what would bring the moved content back to its ends
    void MoveContent(Vec2 position);
    void PlaceContent(Object& content, int axis);
    void RunOn(float seconds);
    bool dragging = false;
    double movedByFinger = -1;
};

}

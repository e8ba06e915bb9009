#pragma once

#include "platform/scene/types.h"
#include "platform/ui/input.h"

namespace Qor::Platform {

// What a finger can use: buttons, sliders, fields.
class Selectable : public Component, public IPointerDown, public IPointerUp, public IPointerEnter, public IPointerExit {
public:
    bool Interactable = true;
    bool IsAwaited = false;                                                 // the player waits for it: it may be touched as soon as it can be used
    bool IsInteractable() const;                                            // it and all groups above say so
    bool IsPressed() const { return pressed && over; }                      // to be drawn so
    void OnPointerDown(PointerEvent&) override { pressed = IsInteractable(); }
    void OnPointerUp(PointerEvent&) override { pressed = false; }
    void OnPointerEnter(PointerEvent&) override { over = true; }
    void OnPointerExit(PointerEvent&) override { over = false; }
    void OnDisable() override { pressed = over = false; }
    bool Affect(Visible& visible) const override;                           // gray and paler when it does not react, darker while pressed
private:
    bool pressed = false, over = false;
};

class Button : public Selectable, public IPointerClick {
public:
    std::vector<BoundCall> Calls;                                           // made by content, before the listeners
    Signal<> OnClick;                                                       // added by code
    void Click();                                                           // as a finger does
    void OnPointerClick(PointerEvent&) override { Click(); }
};

class Toggle : public Selectable, public IPointerClick {
public:
    Ref<Object> Mark;                                                       // seen while it is on
    Signal<bool> OnChange;
    bool IsOn() const { return on; }
    void SetOn(bool value, bool notify = true);
    void Awake() override { Refresh(); }
    void OnPointerClick(PointerEvent&) override;
private:
    void Refresh();
    bool on = false;
};

class Slider : public Selectable, public IDrag {
public:
    Ref<Object> Fill, Handle;                                               // reaches up to the value; stands at it
    bool WholeNumbers = false;
    Signal<float> OnChange;
    float Min() const { return min; }
    float Max() const { return max; }
    float Value() const { return value; }
    float Normalized() const { return max > min ? (value - min) / (max - min) : 0; }
    void SetMin(float newMin) { SetRange(newMin, max); }
    void SetMax(float newMax) { SetRange(min, newMax); }
    void SetRange(float newMin, float newMax);
    virtual void Set(float input, bool notify = true);                      // every change of the value goes through it
    void Awake() override { Refresh(); }
    void OnPointerDown(PointerEvent& event) override;
    void OnDrag(PointerEvent& event) override { Follow(event); }
private:
    void Follow(const PointerEvent& event);
    void Refresh();
    float min = 0, max = 1, value = 0;
};

}

#pragma once

#include "platform/ui/button.h"

namespace Qor::Client {

class MinMaxSlider;

// One end of a range: it may meet the other, but never passes it. They lie upon each other, so a touch moves the nearer one.
class RangeSlider : public Platform::Slider {
public:
    void Set(float input, bool notify = true) override;
    void OnPointerDown(Platform::PointerEvent& event) override;
    void OnDrag(Platform::PointerEvent& event) override;
private:
    friend class MinMaxSlider;
    Platform::Ref<RangeSlider> held;
    Platform::Ref<MinMaxSlider> range;
};

// A range with two handles.
class MinMaxSlider : public Platform::Component {
public:
    Platform::Ref<RangeSlider> MinSlider, MaxSlider;
    Platform::Ref<Platform::Object> Fill;                                   // spans what is chosen
    void Awake() override;
    void Refresh();
};

}

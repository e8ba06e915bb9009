#pragma once

#include "platform/ui/button.h"

namespace Qor::Client {

class MinMaxSlider;

// One end of a range: it may meet the other, but never passes it.
class RangeSlider : public Platform::Slider {
public:
    void Set(float input, bool notify = true) override;
private:
    friend class MinMaxSlider;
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

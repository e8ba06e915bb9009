/*
 * Keeps two sliders in order and the bar between them in step. Awake ties both to their range;
 * from then on Set refuses values beyond the other end.
 */
#include "client/ui/widgets/min_max_slider.h"

#include "platform/scene/object.h"

#include <cmath>

namespace Qor::Client {

void RangeSlider::Set(float input, bool notify) {
    // Rounded only for the comparison: with whole numbers and the upper end at 5, 5.3 counts as 5
    // and passes. A refused value changes nothing.
    float wanted = WholeNumbers ? std::nearbyint(input) : input;
    if (range && range->MinSlider && range->MaxSlider) {
        if (range->MinSlider == this && wanted > range->MaxSlider->Value()) return;
        if (range->MaxSlider == this && wanted < range->MinSlider->Value()) return;
    }
    Slider::Set(input, notify);
    if (range) range->Refresh();
}

void RangeSlider::OnPointerDown(Platform::PointerEvent& event) {
    held = *this;
    if (range && range->MinSlider && range->MaxSlider) {
        auto rect = Owner().Rect();
        float touched = (event.In(Owner()).X - rect.Min.X) / std::max(rect.Size.X, 1.0f);
        float middle = (range->MinSlider->Normalized() + range->MaxSlider->Normalized()) / 2;
        // Handles at 0.2 and 0.6 have their middle at 0.4, so a touch at 0.3 takes the lower one.
        held = touched < middle ? range->MinSlider : range->MaxSlider;
    }
    // Names the base class, since the override would choose a handle again.
    held->Slider::OnPointerDown(event);
}

void RangeSlider::OnDrag(Platform::PointerEvent& event) {
    if (held) held->Slider::OnDrag(event);
}

void MinMaxSlider::Awake() {
    if (MinSlider) MinSlider->range = *this;
    if (MaxSlider) MaxSlider->range = *this;
    Refresh();
}

void MinMaxSlider::Refresh() {
    if (!Fill || !MinSlider || !MaxSlider) return;
    Fill->SetRectangle({MinSlider->Normalized(), 0}, {MaxSlider->Normalized(), 1}, {0.5f, 0.5f}, {}, {});
}

}

/*
 * Answers touches on buttons, toggles and sliders. A toggle or slider stores and shows its new
 * state first and only then signals it, so listeners find it in place.
 */
#include "platform/ui/button.h"

#include "platform/ui/screen.h"

#include <cmath>

namespace Qor::Platform {

bool Selectable::IsInteractable() const { return Interactable && ActiveAndEnabled() && Platform::IsInteractable(Owner()); }

bool Selectable::Affect(Visible& visible) const {
    if (!Interactable) visible.Alpha *= 0.6f, visible.Gray = true;
    if (IsPressed()) visible.Light *= 0.82f;
    return true;
}

void Button::Click() {
    if (!IsInteractable()) return;
    Ref<Button> self = this;                                                // a call may destroy it
    // A copy, as a call may change the list.
    for (auto& call : std::vector(Calls)) {
        if (!self) return;
        try {
            call(Owner());
        } catch (...) { LogCaught(call.Text); }
    }
    if (self) OnClick();
}

void Toggle::SetOn(bool value, bool notify) {
    if (on == value) return;
    on = value;
    Refresh();
    if (notify) OnChange(on);
}

void Toggle::OnPointerClick(PointerEvent&) {
    if (IsInteractable()) SetOn(!on);
}

void Toggle::Refresh() {
    if (Mark) Mark->SetActive(on);
}

void Slider::SetRange(float newMin, float newMax) {
    min = newMin;
    max = newMax;
    Set(value);
    // Set does nothing when the value stays, yet its place may have moved: 1 is at the end of 0 to
    // 1, but at 0.25 of 0 to 4.
    Refresh();
}

void Slider::Set(float input, bool notify) {
    // std::clamp needs an upper bound no lower than the lower one, so a reversed range gives min.
    float wanted = std::clamp(WholeNumbers ? std::nearbyint(input) : input, min, std::max(min, max));
    if (wanted == value) return;
    value = wanted;
    Refresh();
    if (notify) OnChange(value);
}

void Slider::OnPointerDown(PointerEvent& event) {
    Selectable::OnPointerDown(event);
    Follow(event);
}

void Slider::Follow(const PointerEvent& event) {
    Rect rect = Owner().Rect();
    // A width of 0 would be divided by below.
    if (!IsInteractable() || rect.Size.X <= 0) return;
    // A touch 30 from the left edge of a width of 120 gives 0.25.
    float part = std::clamp((event.In(Owner()).X - rect.Min.X) / rect.Size.X, 0.0f, 1.0f);
    Set(std::lerp(min, max, part));
}

void Slider::Refresh() {
    float part = Normalized();
    if (Fill) Fill->SetAnchors(Fill->AnchorMin(), {part, Fill->AnchorMax().Y});
    if (Handle) Handle->SetAnchors({part, Handle->AnchorMin().Y}, {part, Handle->AnchorMax().Y});
}

}

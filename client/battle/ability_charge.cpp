/*
 * Shows an ability's charge as a partly filled picture, set at once or filled over time by a
 * coroutine. Set and Animate share goal and isReady with Filling, which reads them as it runs.
 * Parts binds the view on first use.
 */
#include "client/battle/ability_charge.h"

#include <cmath>

namespace Qor::Client {

AbilityChargeView& AbilityCharge::Parts() {
    if (!view) view.Bind(Owner());
    return view;
}

void AbilityCharge::SetIcon(const std::string& icon) {
    Owner().SetActive(!icon.empty());
    Parts().Icon->Sprite = icon;
}

// A need below 1 counts as fully charged, which also avoids dividing by zero.
static float PartOf(int32_t count, int32_t needed) { return needed < 1 ? 1 : std::clamp(float(count) / float(needed), 0.0f, 1.0f); }

void AbilityCharge::Set(int32_t count, int32_t needed, bool ready) {
    isReady = ready;
    // The running fill ends at this value anyway, and then shows the isReady stored above.
    if (filling && PartOf(count, needed) == goal) return;
    filling.Stop();
    Parts().Charge->SetFill(PartOf(count, needed));
    Parts().Ready->SetActive(ready);
}

void AbilityCharge::Animate(int32_t from, int32_t to, int32_t needed, bool ready) {
    if (!Owner().Active()) return Set(to, needed, ready);
    filling.Stop();
    Parts().Ready->SetActive(false);
    isReady = ready;
    goal = PartOf(to, needed);
    filling = Coroutines().Start("Charge", Filling(PartOf(from, needed)));
}

Routine AbilityCharge::Filling(float from) {
    // From 0.25 to 0.75 takes 1 s; with no change the duration is 0 and the loop is skipped.
    float duration = std::abs(goal - from) * 2;
    for (float passed = Time().Delta; passed < duration; passed += Time().Delta) {
        Parts().Charge->SetFill(from + (goal - from) * passed / duration);
        co_yield Nothing;
    }
    Parts().Charge->SetFill(goal);
    Parts().Ready->SetActive(isReady);
}

void AbilityCharge::SetBoost(int32_t boost) {
    Parts().Better->SetActive(boost > 0);
    Parts().Worse->SetActive(boost < 0);
}

}

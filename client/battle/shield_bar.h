#pragma once

#include "platform/scene/component.h"
#include "platform/scene/routines.h"

namespace Qor::Client {

// A shield: its part "Left", and behind that "Lost", which is being lost. Without a shield it isn't seen.
class ShieldBar : public Platform::Component {
public:
    static float RatioOf(int32_t shield, int32_t most);                     // 0 when there can be none
    float FillAmount() const { return fillAmount; }
    void SetFillAmount(float ratio);                                        // at once, unless it shows it already or is on its way there
    void Preview(float after, float before);
    void HidePreview();
    Platform::Running Animate(float from, float to, float rate = 0);        // 0: at its own pace
    Platform::Running Change() const { return moving; }                     // the one that is being seen
private:
    Routine Moving(float from, float to, float rate);
    void Put(float ratio);
    void Show(float left, float lost);
    float fillAmount = 0, goal = 0;                                         // now; when nothing moves any more
    Platform::Running moving;
};

}

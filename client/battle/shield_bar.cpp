/*
 * Draws a shield as two fills, what is left and what is being lost, at once or over several
 * frames. Put and Preview stop a running change before they set fillAmount and goal. Animate goes
 * through Put as well, so a new change replaces the old one.
 */
#include "client/battle/shield_bar.h"

#include "platform/scene/object.h"
#include "platform/scene/world.h"
#include "platform/ui/graphic.h"

#include <algorithm>
#include <cmath>

namespace Qor::Client {

using Platform::Image;

float ShieldBar::RatioOf(int32_t shield, int32_t most) { return most < 1 ? 0 : std::clamp(float(shield) / float(most), 0.0f, 1.0f); }

void ShieldBar::Show(float left, float lost) {
    if (auto image = Owner().Search("Left")) image->GetOrAdd<Image>().SetFill(left);
    if (auto image = Owner().Search("Lost")) {
        image->GetOrAdd<Image>().SetFill(lost);
        image->SetActive(lost > left);
    }
}

void ShieldBar::SetFillAmount(float ratio) {
    if (ratio != goal) Put(ratio);
}

void ShieldBar::Put(float ratio) {
    moving.Stop();
    fillAmount = goal = ratio;
    Show(ratio, 0);
    Owner().SetActive(ratio > 0);
}

void ShieldBar::Preview(float after, float before) {
    moving.Stop();
    fillAmount = goal = before;
    Show(after, before);
}

void ShieldBar::HidePreview() {
    // A running change is left alone, as its next frame sets both fills anyway.
    if (!moving) Show(fillAmount, 0);
}

Platform::Running ShieldBar::Animate(float from, float to, float rate) {
    static constexpr float ownPace = 2;                                     // whole bars in a second
    // Put(0) hides the object, so the next line has to show it again while a shield runs out.
    Put(to);
    if (from > 0) Owner().SetActive(true);
    if (std::abs(from - to) < 0.001f || !Owner().Active()) return {};
    return moving = Coroutines().Start("Shield", Moving(from, to, rate > 0 ? rate : ownPace));
}

Routine ShieldBar::Moving(float from, float to, float rate) {
    float way = std::abs(from - to);
    // From 1 to 0.5 at a rate of 2 the way is 0.5, which takes a quarter of a second.
    for (float done = 0; done < way; done += Time().Delta * rate) {
        float now = fillAmount = from + (to - from) * done / way;          // the next change begins from here
        if (to > from) Show(now, 0);
        else Show(to, now);
        co_yield Nothing;
    }
    fillAmount = to;
    Show(to, 0);
    Owner().SetActive(to > 0);
}

}

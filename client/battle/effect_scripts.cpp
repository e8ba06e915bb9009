#include "client/battle/effect_scripts.h"

#include "client/missing.h"

namespace Qor::Client {

float ShieldBar::FillAmount() const { return Missing(); }
void ShieldBar::SetFillAmount(float ratio) { Missing(); }
void ShieldBar::Preview(float after, float before) { Missing(); }
Platform::Running ShieldBar::Animate(float from, float to, float rate) { return Missing(); }

void AnimationDelay::Go(float delay) { Missing(); }

}

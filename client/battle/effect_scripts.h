#pragma once

#include "client/fwd.h"
#include "platform/scene/component.h"
#include "platform/scene/routines.h"

namespace Qor::Client {

// A shield: what is left of it, and behind that what is being lost.
class ShieldBar : public Platform::Component {
public:
    float FillAmount() const;
    void SetFillAmount(float ratio);
    void Preview(float after, float before);
    Platform::Running Animate(float from, float to, float rate = 0);        // 0: at its own pace
};

// Starts the clips of its object later.
class AnimationDelay : public Platform::Component {
public:
    void Go(float delay);
};

}

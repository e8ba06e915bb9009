#pragma once

#include "platform/scene/component.h"
#include "platform/scene/signal.h"

namespace Qor::Client {

// Pages that a finger turns.
class HorizontalScrollSnap : public Platform::Component {
public:
    Platform::Signal<int32_t, int32_t> OnStartSnap;
    Platform::Signal<int32_t> OnSnap;
    void OpenScreen(int32_t page, bool instant, bool force);
};

}

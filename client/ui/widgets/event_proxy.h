#pragma once

#include "platform/scene/component.h"
#include "platform/scene/signal.h"
#include "platform/ui/input.h"

namespace Qor::Client {

// A screen's touches, for a controller.
class EventProxy : public Platform::Component, public Platform::IPointerDown, public Platform::IPointerClick {
public:
    Platform::Signal<Platform::PointerEvent&> PointerDown, PointerClick;
    void OnPointerDown(Platform::PointerEvent& event) override { PointerDown(event); }
    void OnPointerClick(Platform::PointerEvent& event) override { PointerClick(event); }
};

}

#pragma once

#include "platform/scene/component.h"
#include "platform/scene/signal.h"
#include "platform/ui/input.h"

namespace Qor::Client {

// A screen's touches, for a controller or another object.
class EventProxy : public Platform::Component, public Platform::IPointerDown, public Platform::IPointerClick {
public:
    Platform::Signal<Platform::PointerEvent&> PointerDown, PointerClick;
    Platform::Ref<Platform::Object> TargetObject;
    float ClickPositionThreshold = -1, ClickDurationThreshold = -1;         // pixels and seconds from which on it is no click; -1: never
    void OnPointerDown(Platform::PointerEvent& event) override {
        pressed = World().Time.Now;
        PointerDown(event);
        if (TargetObject) Platform::Input::Tell<Platform::IPointerDown>(*TargetObject, event);
    }
    void OnPointerClick(Platform::PointerEvent& event) override {
        bool isFar = ClickPositionThreshold >= 0 && (event.Position - event.PressPosition).Length() >= ClickPositionThreshold;
        bool isLong = ClickDurationThreshold >= 0 && World().Time.Now - pressed >= double(ClickDurationThreshold);
        if (isFar || isLong) return;
        PointerClick(event);
        if (TargetObject) Platform::Input::Tell<Platform::IPointerClick>(*TargetObject, event);
    }
private:
    double pressed = 0;                                                     // when
};

}

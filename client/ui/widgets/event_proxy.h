#pragma once

#include "client/shell/scene_tools.h"
#include "platform/scene/component.h"
#include "platform/scene/signal.h"
#include "platform/scene/types.h"
#include "platform/ui/input.h"

#include <string>

namespace Qor::Client {

// Whoever gets the events: an object, also one that comes after the proxy.
class ProxyTarget {
public:
    Platform::Ref<Platform::Object> TargetObject;
    std::string TargetParentName;                                           // without a target: the nearest object of that name above
    std::string TargetSiblingName;                                          // not the target itself, but this one beside it
protected:
    void FindTarget(Platform::Object& proxy) {
        if (!TargetObject && !TargetParentName.empty()) TargetObject = FindParent(proxy, TargetParentName);
        auto* around = TargetObject && !TargetSiblingName.empty() ? TargetObject->Parent() : nullptr;
        if (auto sibling = around ? around->Find(TargetSiblingName) : nullptr) TargetObject = sibling;
    }
};

// An object's touches, for a controller or another object.
class EventProxy : public Platform::Component,
                   public ProxyTarget,
                   public Platform::IPointerDown,
                   public Platform::IPointerUp,
                   public Platform::IPointerClick,
                   public Platform::IPointerEnter,
                   public Platform::IPointerExit {
public:
    Platform::Signal<Platform::PointerEvent&> PointerDown, PointerClick;
    std::string TargetComponentName;                                        // the only one there that gets them; empty: all
    bool PointerDownEvent = true, PointerUpEvent = true, ClickEvent = true, PointerEnterEvent = true, PointerExitEvent = true;
    float ClickPositionThreshold = -1, ClickDurationThreshold = -1;         // pixels and seconds from which on it is no click; -1: never

    void OnPointerDown(Platform::PointerEvent& event) override {
        pressed = World().Time.Now;
        if (!PointerDownEvent) return;
        PointerDown(event);
        Forward<Platform::IPointerDown>(event);
    }
    void OnPointerUp(Platform::PointerEvent& event) override {
        if (PointerUpEvent) Forward<Platform::IPointerUp>(event);
    }
    void OnPointerEnter(Platform::PointerEvent& event) override {
        if (PointerEnterEvent) Forward<Platform::IPointerEnter>(event);
    }
    void OnPointerExit(Platform::PointerEvent& event) override {
        if (PointerExitEvent) Forward<Platform::IPointerExit>(event);
    }
    void OnPointerClick(Platform::PointerEvent& event) override {
        bool isFar = ClickPositionThreshold >= 0 && (event.Position - event.PressPosition).Length() >= ClickPositionThreshold;
        bool isLong = ClickDurationThreshold >= 0 && World().Time.Now - pressed >= double(ClickDurationThreshold);
        if (!ClickEvent || isFar || isLong) return;
        PointerClick(event);
        Forward<Platform::IPointerClick>(event);
    }
private:
    template<class Handler>
    void Forward(Platform::PointerEvent& event) {
        FindTarget(Owner());
        if (!TargetObject) return;
        if (TargetComponentName.empty()) return Platform::Input::Tell<Handler>(*TargetObject, event);
        auto* type = World().Types.Find(TargetComponentName);
        if (auto* only = type ? dynamic_cast<Handler*>(type->On(*TargetObject)) : nullptr) only->Handle(event);
    }
    double pressed = 0;                                                     // when
};

// The same for drags. It stands alone, because whoever takes drags takes them from the lists around.
class DragProxy : public Platform::Component,
                  public ProxyTarget,
                  public Platform::IPotentialDrag,
                  public Platform::IBeginDrag,
                  public Platform::IDrag,
                  public Platform::IEndDrag {
public:
    void OnPotentialDrag(Platform::PointerEvent& event) override { Forward<Platform::IPotentialDrag>(event); }
    void OnBeginDrag(Platform::PointerEvent& event) override { Forward<Platform::IBeginDrag>(event); }
    void OnDrag(Platform::PointerEvent& event) override { Forward<Platform::IDrag>(event); }
    void OnEndDrag(Platform::PointerEvent& event) override { Forward<Platform::IEndDrag>(event); }
private:
    template<class Handler>
    void Forward(Platform::PointerEvent& event) {
        FindTarget(Owner());
        if (TargetObject) Platform::Input::Tell<Handler>(*TargetObject, event);
    }
};

}

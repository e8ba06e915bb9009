#pragma once

#include "platform/ui/input.h"

#include <string>

namespace Qor::Client {

// What a touch can be resolved to: a hero, a rune slot, a row of a list, a chest.
struct IInteractableElement {
    virtual ~IInteractableElement() = default;
    virtual std::string Id() const = 0;
};

// The front one under the pointer; what was hit may lie below it.
template<class T>
Platform::Ref<T> TryGetElementAtPosition(Platform::World& world, const Platform::PointerEvent& pointerEvent) {
    for (auto& hit : world.The<Platform::Input>().HitsAt(pointerEvent.Position))
        for (auto* object = hit.Get(); object; object = object->Parent())
            for (auto& element : object->GetAll<IInteractableElement>())
                if (auto* own = dynamic_cast<T*>(element.Get()); own && object->Active()) return own;
    return {};
}

// The front one that was hit itself.
template<class T>
Platform::Ref<T> TryGetObjectAtPosition(Platform::World& world, const Platform::PointerEvent& pointerEvent) {
    for (auto& hit : world.The<Platform::Input>().HitsAt(pointerEvent.Position))
        if (auto found = hit->template Get<T>()) return found;
    return {};
}

}

#pragma once

#include "platform/content/animator.h"
#include "platform/scene/pools.h"
#include "platform/ui/graphic.h"
#include "platform/ui/input.h"

#include <array>
#include <span>
#include <string>
#include <string_view>
#include <vector>

// The client's toolbox for scene objects, beside what an Object does itself: GetOrAdd, InParents, SetLayer.
namespace Qor::Client {

using Platform::Object;
using Platform::Ref;

// --- by name ----------------------------------------------------------------------------------------------------------
Ref<Object> TryFindRecursive(const Object& object, std::string_view name);              // all children first, then below each of them
Object& FindRecursive(const Object& object, std::string_view name);                     // std::invalid_argument when there is none
Ref<Object> FindRecursiveBreadthFirst(Ref<Object> start, std::string_view path);        // the start itself when only that has the name
Ref<Object> FindChildRecursively(Object& tf, std::string_view name);                    // the start itself first, then depth first
Ref<Object> FindParent(Ref<Object> start, std::string_view name);
bool IsNamedOneOf(const Object& object, std::span<const std::string_view> names);

template<class T>
Ref<T> TryFindComponentInChildren(Ref<Object> parent, std::string_view name) {
    auto found = parent ? TryFindRecursive(*parent, name) : nullptr;
    return found ? found->Get<T>() : nullptr;
}

template<class T>
T& FindComponentInChildren(Ref<Object> parent, std::string_view name) {
    if (auto found = TryFindComponentInChildren<T>(parent, name)) return *found;
    throw std::invalid_argument(Format("Component {0} {1} not found under {2}", TypeName(typeid(T)), name, parent ? parent->Name : ""));
}

// --- by touch ---------------------------------------------------------------------------------------------------------
// What a touch can be resolved to: a hero, a rune slot, a row of a list, a chest.
struct IInteractableElement {
    virtual ~IInteractableElement() = default;
};

// The front one under the pointer; what was hit may lie below it.
template<class T>
Ref<T> TryGetElementAtPosition(Platform::World& world, const Platform::PointerEvent& pointerEvent) {
    for (auto& hit : world.The<Platform::Input>().HitsAt(pointerEvent.Position))
        for (auto* object = hit.Get(); object; object = object->Parent())
            for (auto& element : object->GetAll<IInteractableElement>())
                if (auto* own = dynamic_cast<T*>(element.Get()); own && object->Active()) return own;
    return {};
}

// The front one that was hit itself.
template<class T>
Ref<T> TryGetObjectAtPosition(Platform::World& world, const Platform::PointerEvent& pointerEvent) {
    for (auto& hit : world.The<Platform::Input>().HitsAt(pointerEvent.Position))
        if (auto found = hit->template Get<T>()) return found;
    return {};
}

// --- by component -----------------------------------------------------------------------------------------------------
template<class T>
Ref<T> GetComponentInChildren(Ref<Object> object, bool includeInactive) {               // else inactive ones only where no active one is
    if (!object) throw std::invalid_argument("transform is null");
    if (!includeInactive)
        if (auto found = object->InChildren<T>()) return found;
    std::vector<const Object*> queue{object.Get()};
    for (size_t i = 0; i < queue.size(); i++) {
        if (auto* found = queue[i]->TryGet<T>()) return found;
        for (size_t k = 0; k < queue[i]->ChildCount(); k++) queue.push_back(&queue[i]->Child(k));
    }
    return {};
}

template<class T>
std::vector<Ref<T>> GetComponentsInChildren(const Object& object, std::span<const std::string_view> ignoreStrings) {    // not below a child without one
    std::vector<Ref<T>> all;
    for (auto& child : object.Children()) {
        auto found = child->template Get<T>();
        if (!found || IsNamedOneOf(*child, ignoreStrings)) continue;
        all.push_back(found);
        for (auto& below : GetComponentsInChildren<T>(*child, ignoreStrings)) all.push_back(below);
    }
    return all;
}

// --- visibility -------------------------------------------------------------------------------------------------------
void Enable(Ref<Platform::VisibilityGroup> group, bool enable);
void Enable(Ref<Platform::VisibilityGroup> group, bool enable, bool interactable, bool affectGameObject);
bool Toggle(Platform::VisibilityGroup& group);                                          // to the opposite of its interactable flag, which it returns

// --- animators --------------------------------------------------------------------------------------------------------
void SetBoolWhenActive(Platform::Animator& animator, std::string_view id, bool value);
void SetTriggerWhenActive(Platform::Animator& animator, std::string id);                // at the latest in the frame after it is active

// --- rectangles -------------------------------------------------------------------------------------------------------
Platform::Vec2 GetTrueSize(const Object& object);                                       // with its own scale
Object& InstantiateEmptyRect(Object& parent, std::string name, Platform::Vec2 anchorMin = {0, 0}, Platform::Vec2 anchorMax = {1, 1});
void ScaleToParent(Object& object);
float ShrinkToFit(Object& object, size_t count, float across, float down);              // which has room for so many beside and below each other

// --- pools ------------------------------------------------------------------------------------------------------------
void DespawnChildren(Object& object, bool destroy = true, std::span<const std::string_view> excludeNames = {});
void DespawnAll(std::span<const Ref<Object>> objects);

// --- colours ----------------------------------------------------------------------------------------------------------
Platform::Color ToColor(std::span<const float> values);                                 // red, green and blue to 255; white when fewer
std::string ConvertToHexString(Platform::Color color);                                  // "#FF7F00"

// --- angles -----------------------------------------------------------------------------------------------------------
Platform::Vec3 AngleLerp(Platform::Vec3 start, Platform::Vec3 target, float t);         // turns the shorter way

// --- movement: one frame's step of an easing that never overshoots -----------------------------------------------------
void MoveTowards(Ref<Object> object, Platform::Vec3 targetPosition, Platform::Vec3 targetRotation, float targetScale, float speed, bool constantSpeed);
void MoveTowardsAnchored(Ref<Object> object, Platform::Vec2 targetPosition, Platform::Vec3 targetRotation, float targetScale, float speed);
void MoveTowardsLocal(Ref<Object> object, Platform::Vec3 targetPosition, Platform::Vec3 targetRotation, float targetScale, float speed);

}

#pragma once

#include "platform/scene/component.h"
#include "platform/scene/geometry.h"

#include <array>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace Qor::Platform {

class ComponentType;
struct PlannedPart;
// What layout remembers of an object along one axis.
struct LayoutMemory {
    float Min = 0, Natural = 0;                                             // its size, while it is measured
    float ArrangedFor = -1;                                                 // its size when its children were last placed
    bool Measured = false, Dirty = true, Below = false;                     // dirty: its children must be placed; below: those of some child
    bool Held = false;                                                      // its size stays as measured
};

enum class Keep { Local, World };                                           // which placement stays when the parent changes

// A node of the scene: a place in space, a rectangle, components, and ordered children that it owns. Made by its parent's
// AddChild. Destroyed means gone at once: references are false, callbacks end; the memory lasts until the end of the frame.
class Object final : public Living {
public:
    std::string Name, Tag;
    std::optional<Platform::Layer> OwnLayer;                                // else that of its parent
    const PlannedPart* Lines = nullptr;                                     // of the content files that it was made from

    Platform::World& World() const { return world; }
    int32_t Id() const { return id; }                                       // never used again in this world
    std::string Path() const;                                               // "/Screens/Map/Title"
    bool IsNamed(std::string_view name) const;                              // the whole name, or what follows its last dot
    void Destroy();

    // the tree
    Object* Parent() const { return parent; }
    Object& AddChild(std::string name);
    std::vector<Ref<Object>> Children() const;                              // a copy, so the loop may destroy and move them
    size_t ChildCount() const { return children.size(); }
    Object& Child(size_t index) const { return *children.at(index); }
    void SetParent(Object& newParent, Keep keep = Keep::Local);             // as its last child
    size_t SiblingIndex() const;
    void SetSiblingIndex(size_t index);                                     // one too large means last
    bool IsBelow(const Object& ancestor) const;                             // an object is below itself
    Ref<Object> Find(std::string_view path) const;                          // "Child" or "Child/Grandchild", each a direct child
    Ref<Object> Search(std::string_view path) const;                        // each step may lie deeper: nearest level first
    Ref<Object> Nearest(std::string_view path);                             // itself, below it, below its parent, and so on up

    // switches
    bool ActiveSelf() const { return activeSelf; }
    bool Active() const { return active; }                                  // it and all above it are switched on
    void SetActive(bool value);
    bool Shown() const { return shown; }                                    // off: components go on, but it takes no room, is not drawn, not hit
    void SetShown(bool value);
    Platform::Layer Layer() const;                                          // which camera draws it
    void SetLayer(Platform::Layer value);                                   // for it and all below it

    // components; T may be a base or an interface
    template<class T> T& Add();                                             // with those that it needs
    Component& AddByName(std::string_view type);                            // a registered one; std::invalid_argument
    template<class T> T* TryGet() const;
    template<class T> Ref<T> Get() const { return TryGet<T>(); }
    template<class T> T& GetOrAdd();
    template<class T> std::vector<Ref<T>> GetAll() const;
    template<class T> Ref<T> InParents(bool inactive = false) const;        // itself included, as below
    template<class T> Ref<T> InChildren(bool inactive = false) const;       // depth first
    template<class T> std::vector<Ref<T>> AllInChildren(bool inactive = false) const;
    Component& Attach(std::unique_ptr<Component> component);                // alone, without those that it needs
    const std::vector<std::unique_ptr<Component>>& Components() const { return components; }

    // the rectangle: anchors are parts of the parent's rectangle, Y grows upwards. Reading lays out first what has changed.
    Vec2 AnchorMin() const { return anchorMin; }
    Vec2 AnchorMax() const { return anchorMax; }
    Vec2 Pivot() const { return pivot; }
    Vec2 AnchoredPosition() const;                                          // of the pivot, from the anchors
    Vec2 SizeDelta() const;                                                 // size without what the anchors span
    Vec2 Size() const;
    Platform::Rect Rect() const;                                            // relative to the pivot
    void SetAnchors(Vec2 min, Vec2 max);
    void SetPivot(Vec2 value);
    void SetAnchoredPosition(Vec2 value);
    void Slide(Vec2 newPosition);                                           // the same, but layout goes on giving its size
    void SetSizeDelta(Vec2 value);
    void SetSize(Vec2 value);                                               // whatever the anchors are
    void SetRectangle(Vec2 newAnchorMin, Vec2 newAnchorMax, Vec2 newPivot, Vec2 newPosition, Vec2 newSizeDelta);
    bool PlacedByCode() const { return placedByCode; }                      // layout leaves a free child alone then

    // where layout shall put it; setting any of these gives a free child back to layout
    const Platform::Place& Place() const { return place; }
    void SetPlace(const Platform::Place& value);
    void SetW(Length value);
    void SetH(Length value);
    std::array<Platform::LayoutMemory, 2> LayoutMemory;

    // space; the position is that of the pivot
    Vec3 LocalPosition() const;                                             // from the parent's pivot
    Quat LocalRotation() const { return rotation; }
    Vec3 LocalScale() const { return scale; }
    Vec3 ShownScale() const { return scale * place.Scale; }                 // with that of its place
    void SetLocalPosition(Vec3 value);
    void SetDepth(float value) { depth = value; }                           // its Z, and nothing else
    void SetLocalRotation(Quat value) { rotation = value; }
    void SetLocalScale(Vec3 value) { scale = value; }
    Vec3 Position() const { return ToWorld({}); }
    Quat Rotation() const;
    Vec3 WorldScale() const;                                                // product of all shown scales above
    void SetPosition(Vec3 value);
    void SetRotation(Quat value);
    Vec3 ToWorld(Vec3 local) const;
    Vec3 ToLocal(Vec3 point) const;                                         // an axis scaled to 0 gives 0
    std::unique_ptr<Platform::Pose> Pose;                                   // null: as it stands
    Vec3 Forward() const { return Rotation() * Vec3(0, 0, 1); }
    void LookAt(Vec3 point) { SetRotation(Quat::Looking(point - Position())); }

    ~Object();
private:
    friend class Component;
    friend class Platform::World;
    Object(Platform::World& world, std::string name, Object* parent);
    void AddNeeded(const std::type_info& type);
    void Detach();
    void RefreshActive();
    void CollectChanges(bool value, std::vector<Component*>& changed);
    std::vector<Object*> Subtree();                                         // itself first, parents before children
    void ChildrenChanged();
    Vec2 AnchorPoint() const;                                               // where position (0, 0) lies, from the parent's pivot
    void RefreshSize();
    void TakeRectangle();

    Platform::World& world;
    Object* parent;
    std::vector<Object*> children;
    std::vector<std::unique_ptr<Component>> components;
    int32_t id;
    bool activeSelf = true, active = false, shown = true, placedByCode = false;
    Vec2 anchorMin{0.5f, 0.5f}, anchorMax{0.5f, 0.5f}, pivot{0.5f, 0.5f}, position, sizeDelta, size;
    float depth = 0;
    Vec3 scale{1, 1, 1};
    Quat rotation;
    Platform::Place place;
};

template<class T>
T& Object::Add() {
    auto component = std::make_unique<T>();
    T& added = *component;
    AddNeeded(typeid(T));
    Attach(std::move(component));
    return added;
}

template<class T>
T* Object::TryGet() const {
    for (auto& component : components) {
        if constexpr (std::derived_from<T, Component>)
            if (typeid(*component) == typeid(T)) return static_cast<T*>(component.get());
        if (auto* found = dynamic_cast<T*>(component.get())) return found;
    }
    return nullptr;
}

template<class T>
T& Object::GetOrAdd() {
    T* found = TryGet<T>();
    return found ? *found : Add<T>();
}

template<class T>
std::vector<Ref<T>> Object::GetAll() const {
    std::vector<Ref<T>> all;
    for (auto& component : components)
        if (auto* found = dynamic_cast<T*>(component.get())) all.push_back(found);
    return all;
}

template<class T>
Ref<T> Object::InParents(bool inactive) const {
    for (auto* object = this; object; object = object->parent)
        if (inactive || object->active)
            if (auto* found = object->TryGet<T>()) return found;
    return {};
}

template<class T>
Ref<T> Object::InChildren(bool inactive) const {
    if (!inactive && !active) return {};
    if (auto* found = TryGet<T>()) return found;
    for (auto* child : children)
        if (auto found = child->InChildren<T>(inactive)) return found;
    return {};
}

template<class T>
std::vector<Ref<T>> Object::AllInChildren(bool inactive) const {
    if (!inactive && !active) return {};
    auto all = GetAll<T>();
    for (auto* child : children)
        for (auto& found : child->AllInChildren<T>(inactive)) all.push_back(std::move(found));
    return all;
}

template<class T>
Ref<T> Component::Get() const { return Owner().Get<T>(); }

}

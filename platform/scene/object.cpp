/*
 * Keeps the tree of objects and carries changes in it to layout and components. A parent owns its
 * children through plain pointers. An object's active state combines its own switch with its
 * parent's state; when that changes, the whole subtree is marked and its components collected
 * before the first callback runs. Callbacks may change the tree themselves, so loops go by index
 * or over collected lists, and Destroy looks again after them. Destroyed objects leave the tree
 * but are handed to the world, not deleted on the spot.
 */
#include "platform/scene/object.h"

#include "platform/scene/world.h"

#include <algorithm>

namespace Qor::Platform {

Object::Object(Platform::World& world, std::string name, Object* parent)
    : Name(std::move(name)), world(world), parent(parent), id(++world.lastId) {}

Object::~Object() {
    // A child does not take itself off this list when deleted, so the loop is not disturbed.
    for (auto* child : children) delete child;
    components.clear();
}

std::string Object::Path() const { return parent ? parent->Path() + "/" + Name : Name; }

bool Object::IsNamed(std::string_view name) const {
    if (Name == name) return true;
    // The last part of a dotted name is enough: "Title" finds "Panel.Title", where the character
    // at 11 - 5 - 1 = 5 is the dot. A sought name with a dot of its own must match in full.
    return Name.size() > name.size() && Name.ends_with(name) && Name[Name.size() - name.size() - 1] == '.' && name.find('.') == name.npos;
}

// --- the tree ---------------------------------------------------------------------------------------------------------

Object& Object::AddChild(std::string name) {
    auto* child = new Object(world, std::move(name), this);
    children.push_back(child);
    child->size = child->sizeDelta;
    child->active = active;                                                 // has no components yet
    ChildrenChanged();
    // The parent may be destroyed already, or by a callback just now; no living child may stay
    // below it.
    if (IsDestroyed()) child->Destroy();
    return *child;
}

std::vector<Ref<Object>> Object::Children() const { return {children.begin(), children.end()}; }

size_t Object::SiblingIndex() const { return parent ? size_t(std::ranges::find(parent->children, this) - parent->children.begin()) : 0; }

void Object::SetSiblingIndex(size_t index) {
    if (!parent) return;
    auto& siblings = parent->children;
    size_t old = SiblingIndex();
    // The index counts after the object is taken out: in A, B, C, D, moving A to 2 gives B, C, A,
    // D. Too large an index means the end.
    index = std::min(index, siblings.size() - 1);
    if (index == old) return;
    siblings.erase(siblings.begin() + ptrdiff_t(old));
    siblings.insert(siblings.begin() + ptrdiff_t(index), this);
    parent->ChildrenChanged();
}

// An object counts as below itself, which is how SetParent also refuses an object as its own
// parent.
bool Object::IsBelow(const Object& ancestor) const {
    for (auto* object = this; object; object = object->parent)
        if (object == &ancestor) return true;
    return false;
}

void Object::SetParent(Object& newParent, Keep keep) {
    if (!parent || IsDestroyed()) throw std::logic_error(Format("'{0}' cannot move.", Name));
    if (newParent.IsBelow(*this)) throw std::invalid_argument(Format("'{0}' cannot move below itself.", Name));
    if (newParent.IsDestroyed()) return Destroy();                          // goes with it
    Vec3 oldPosition, oldScale;
    Quat oldRotation;
    // Read before the move, as these values depend on the old ancestors.
    if (keep == Keep::World) oldPosition = Position(), oldRotation = Rotation(), oldScale = WorldScale();
    Detach();
    parent = &newParent;
    newParent.children.push_back(this);
    RefreshSize();
    world.ReportResized();
    if (keep == Keep::World) {
        // The scale shown is the product of the parent's, the place's and its own. To stay at 2
        // below a parent at 4 with a place scale of 1, its own becomes 2 / 4 = 0.5. A factor of 0
        // gives 0, not a division by zero.
        Vec3 above = newParent.WorldScale() * place.Scale;
        auto ratio = [](float wanted, float given) { return given != 0 ? wanted / given : 0; };
        scale = {ratio(oldScale.X, above.X), ratio(oldScale.Y, above.Y), ratio(oldScale.Z, above.Z)};
        SetPosition(oldPosition);
        SetRotation(oldRotation);
    }
    newParent.ChildrenChanged();
    // Comes last, so that callbacks of a changed active state find the object in its new place.
    RefreshActive();
}

void Object::Detach() {
    auto& old = *parent;
    // Leaves parent itself pointing to the old one; SetParent replaces it afterwards.
    std::erase(old.children, this);
    old.ChildrenChanged();
}

void Object::ChildrenChanged() {
    if (world.LayoutChanged) world.LayoutChanged(*this);
    // Goes by index and reads the size anew, because a callback may add components and so move the
    // vector's storage.
    for (size_t i = 0; i < components.size(); i++) {
        auto& component = *components[i];
        if (component.running) component.Call(&Component::OnChildrenChanged);
    }
}

void Object::Destroy() {
    // An object without a parent cannot be destroyed this way.
    if (IsDestroyed() || !parent) return;
    std::vector<Component*> changed;
    activeSelf = false;
    CollectChanges(false, changed);
    for (auto* component : changed) component->Settle();                    // everything is still in its place
    for (auto* object : Subtree())
        for (size_t i = 0; i < object->components.size(); i++) object->components[i]->End();
    if (IsDestroyed()) return;                                              // a callback did the same
    for (auto* object : Subtree()) {                                        // callbacks may have saved parts of it
        for (auto& component : object->components) component->Die();
        object->Die();
    }
    Detach();
    // Not deleted here, since the call may come from a component of this very object.
    world.destroyed.emplace_back(this);
}

std::vector<Object*> Object::Subtree() {
    std::vector<Object*> all{this};
    // The list grows while it is walked, level by level, so parents stand before their children.
    for (size_t i = 0; i < all.size(); i++) all.insert(all.end(), all[i]->children.begin(), all[i]->children.end());
    return all;
}

// --- search -----------------------------------------------------------------------------------------------------------

static std::pair<std::string_view, std::string_view> FirstStep(std::string_view path) {
    // "Menu/Ok/Label" becomes "Menu" and "Ok/Label"; without a slash the rest is empty.
    auto slash = path.find('/');
    return {path.substr(0, slash), slash == path.npos ? std::string_view() : path.substr(slash + 1)};
}

// Each step looks among direct children and settles on the first that fits. If the rest is not
// below that one, the result is empty, even when a later sibling has the same name.
Ref<Object> Object::Find(std::string_view path) const {
    auto [name, rest] = FirstStep(path);
    for (auto* child : children)
        if (child->IsNamed(name)) return rest.empty() ? Ref<Object>(child) : child->Find(rest);
    return {};
}

Ref<Object> Object::Search(std::string_view path) const {
    auto [name, rest] = FirstStep(path);
    // Goes level by level, so the match closest to this object wins. The rest of the path is then
    // sought at any depth below that match.
    std::vector<const Object*> level{this};
    for (size_t i = 0; i < level.size(); i++)
        for (auto* child : level[i]->children) {
            if (child->IsNamed(name)) return rest.empty() ? Ref<Object>(child) : child->Search(rest);
            level.push_back(child);
        }
    return {};
}

Ref<Object> Object::Nearest(std::string_view path) {
    auto [name, rest] = FirstStep(path);
    // Works outwards: at each ancestor, first the object itself as the start of the path, then
    // everything below it. A miss leads on to the next ancestor, so near matches go before far
    // ones.
    for (auto* object = this; object; object = object->parent) {
        if (object->IsNamed(name)) {
            auto found = rest.empty() ? Ref<Object>(object) : object->Search(rest);
            if (found) return found;
        }
        if (auto found = object->Search(path)) return found;
    }
    return {};
}

// --- switches ---------------------------------------------------------------------------------------------------------

void Object::SetActive(bool value) {
    if (activeSelf == value || IsDestroyed()) return;
    activeSelf = value;
    if (parent && world.LayoutChanged) world.LayoutChanged(*parent);
    // Below an inactive parent this finds no difference: the switch is remembered, and no
    // component hears of it.
    RefreshActive();
}

void Object::SetShown(bool value) {
    // Unlike SetActive, this calls no component; only layout is told.
    if (shown == value) return;
    shown = value;
    if (parent && world.LayoutChanged) world.LayoutChanged(*parent);
}

Layer Object::Layer() const {
    for (auto* object = this; object; object = object->parent)
        if (object->OwnLayer) return *object->OwnLayer;
    return Platform::Layer::UI;
}

void Object::SetLayer(Platform::Layer value) {
    // Clears every layer set further down, so that the whole subtree takes the new one through
    // Layer().
    for (auto* object : Subtree()) object->OwnLayer.reset();
    OwnLayer = value;
}

void Object::RefreshActive() {
    bool value = activeSelf && (!parent || parent->active);
    if (value == active) return;
    std::vector<Component*> changed;
    CollectChanges(value, changed);
    if (value)
        for (auto* component : changed) component->Wake();                  // all wake before the first is enabled
    for (auto* component : changed) component->Settle();
}

void Object::CollectChanges(bool value, std::vector<Component*>& changed) {
    active = value;
    for (auto& component : components) changed.push_back(component.get());
    for (auto* child : children)
        if (child->activeSelf) child->CollectChanges(value, changed);
}

// --- components -------------------------------------------------------------------------------------------------------

Component& Object::Attach(std::unique_ptr<Component> component) {
    auto& added = *component;
    // Must be set before Wake and Settle, which ask the owner whether it is active. If it is not,
    // both do nothing, and RefreshActive wakes the component later.
    added.owner = this;
    components.push_back(std::move(component));
    if (world.LayoutChanged) world.LayoutChanged(*this);
    added.Wake();
    added.Settle();
    return added;
}

Component& Object::AddByName(std::string_view type) {
    auto* own = world.Types.Find(type);
    if (!own) throw std::invalid_argument(Format("There is no component '{0}'.", type));
    // What it needs is attached first and so, on an active object, has been awake before its own
    // Awake.
    AddNeeded(*own->Type);
    return Attach(own->Make());
}

void Object::AddNeeded(const std::type_info& type) {
    // Needs of base types count too, and AddByName adds in turn what the needed ones need.
    for (auto* own = world.Types.Find(type); own; own = own->Base)
        for (auto& name : own->Needed) {
            auto* needed = world.Types.Find(name);
            if (!needed) throw std::logic_error(Format("{0} needs {1}, which is not registered.", own->Name, name));
            if (needed->On(*this)) continue;
            AddByName(name);
        }
}

}

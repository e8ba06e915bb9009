/*
 * Fits interfaces to the display and flattens an object tree into a list in drawing order. A
 * change of size is stored first and then signalled, so the canvas and backdrop components, which
 * subscribe when they awake, fit themselves to the new values. The list is built once, in the
 * constructor: a walk down the tree hands each object a copy of what holds above it, then a sort
 * by layer, rank and order settles what lies on top.
 */
#include "platform/ui/screen.h"

#include "platform/ui/graphic.h"

#include <tuple>

namespace Qor::Platform {

void Screen::Resize(Vec2 value) {
    if (value.X <= 0 || value.Y <= 0 || value == pixels) return;            // a minimised window
    pixels = value;
    Resized();
}

void Canvas::Awake() {
    World().The<Screen>().Resized.Add<&Canvas::Fit>(*this);
    Fit();
}

void Canvas::Fit() {
    auto& screen = World().The<Screen>();
    // A display of 1770 by 885 pixels gives min(3, 1) = 1 and a canvas of 590 by 885, so 590 units
    // stay free on either side.
    float scale = screen.Scale();
    Owner().SetRectangle({0.5f, 0.5f}, {0.5f, 0.5f}, {0.5f, 0.5f}, {}, screen.CanvasSize());
    Owner().SetLocalScale({scale, scale, scale});
    Owner().SetPosition(screen.Pixels() * 0.5f);
}

void Backdrop::Awake() {
    World().The<Screen>().Resized.Add<&Backdrop::Fit>(*this);
    Fit();
}

void Backdrop::Fit() {
    auto& screen = World().The<Screen>();
    Vec2 size = screen.Pixels() * (1 / screen.Scale());
    if (Sides) Owner().SetRectangle({0.5f, 0}, {0.5f, 1}, {0.5f, 0.5f}, {}, {size.X, 0});
    else Owner().SetRectangle({0.5f, 0.5f}, {0.5f, 0.5f}, {0.5f, 0.5f}, {}, size);
}

VisibleObjects::VisibleObjects(Object& root) {
    Collect(root, {nullptr, nullptr, root.Layer(), 1, 0, 1, 1, {}, 1, true, true, false, false, 0, false});
    // Pointers into a deque stay valid while it grows at its end, which the mask pointers rely on
    // too.
    for (auto& visible : all) inOrder.push_back(&visible);
    auto place = [](const Visible* visible) { return std::tuple(visible->Layer, visible->Rank, visible->Order); };
    // Stable, so objects of equal place keep the order of the walk, parents before their children.
    if (!std::ranges::is_sorted(inOrder, {}, place)) std::ranges::stable_sort(inOrder, {}, place);
}

const Visible* VisibleObjects::Of(const Object& object) const {
    auto found = std::ranges::find(inOrder, &object, &Visible::Object);
    return found == inOrder.end() ? nullptr : *found;
}

static Basis PlaceOf(const Object& object, const Basis& parent) {
    static constexpr Pose plain;
    const Pose& pose = object.Pose ? *object.Pose : plain;
    Vec3 scale = object.ShownScale() * pose.Scale;
    Quat turn = object.LocalRotation();
    if (pose.Turn != 0) turn = turn * Quat::Euler({0, 0, -pose.Turn});
    Basis place{parent.At(object.LocalPosition() + pose.Offset), parent.Right * scale.X, parent.Up * scale.Y, parent.Away * scale.Z};
    if (turn == Quat()) return place;
    place.Right = parent.Along(turn * Vec3(scale.X, 0, 0));
    place.Up = parent.Along(turn * Vec3(0, scale.Y, 0));
    place.Away = parent.Along(turn * Vec3(0, 0, scale.Z));
    return place;
}

static std::vector<Object*> FarthestFirst(Object& parent) {
    std::vector<Object*> children;
    for (size_t i = 0; i < parent.ChildCount(); i++) children.push_back(&parent.Child(i));
    std::ranges::stable_sort(children, std::greater(), [](Object* child) { return child->LocalPosition().Z; });
    return children;
}

void VisibleObjects::Collect(Object& object, Visible above) {
    if (!object.ActiveSelf() || !object.Shown()) return;
    above.Object = &object;
    above.Masks = false;
    above.Fade = 0;
    above.ByDepth = false;
    above.Place = PlaceOf(object, above.Place);
    above.Scale *= object.LocalScale().Y;
    if (object.Pose) above.Alpha *= object.Pose->Alpha;
    if (object.OwnLayer) above.Layer = *object.OwnLayer;
    // A component that returns false takes the object and all below it out of the list.
    for (auto& component : object.Components())
        if (!component->Affect(above)) return;
    auto* own = &all.emplace_back(above);
    // Set only after the object was stored, so a mask cuts its children and not itself.
    if (own->Masks) above.Mask = own;
    if (own->ByDepth) {
        for (auto* child : FarthestFirst(object)) Collect(*child, above);
        return;
    }
    for (size_t i = 0; i < object.ChildCount(); i++) Collect(object.Child(i), above);
}

bool IsInteractable(const Object& object) {
    // A single enabled group suffices, also one on the object itself.
    for (auto* own = &object; own; own = own->Parent())
        if (auto* group = own->TryGet<VisibilityGroup>(); group && group->Enabled() && !group->Interactable) return false;
    return true;
}

}

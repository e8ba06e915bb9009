// The rectangle of an object and its place in space.
#include "platform/scene/world.h"

namespace Qor::Platform {

void Object::SetRectangle(Vec2 newAnchorMin, Vec2 newAnchorMax, Vec2 newPivot, Vec2 newPosition, Vec2 newSizeDelta) {
    anchorMin = newAnchorMin;
    anchorMax = newAnchorMax;
    pivot = newPivot;
    position = newPosition;
    sizeDelta = newSizeDelta;
    TakeRectangle();
}

// Marks the rectangle as set by code unless layout is writing it. SetPlace reads that mark, so
// even an unchanged place is then taken again.
void Object::TakeRectangle() {
    if (!world.layingOut) placedByCode = true;
    RefreshSize();
    world.ReportResized();
}

// Whoever changes one value keeps the others as layout gives them.
void Object::SetAnchors(Vec2 min, Vec2 max) { world.SettleLayout(), SetRectangle(min, max, pivot, position, sizeDelta); }
void Object::SetPivot(Vec2 value) { world.SettleLayout(), SetRectangle(anchorMin, anchorMax, value, position, sizeDelta); }
void Object::SetAnchoredPosition(Vec2 value) { world.SettleLayout(), SetRectangle(anchorMin, anchorMax, pivot, value, sizeDelta); }
void Object::SetSizeDelta(Vec2 value) { world.SettleLayout(), SetRectangle(anchorMin, anchorMax, pivot, position, value); }
// Moves without going through TakeRectangle, so the object is not marked as placed by code and no
// size is refreshed.
void Object::Slide(Vec2 newPosition) { world.SettleLayout(), position = newPosition; }
void Object::SetSize(Vec2 value) {
    world.SettleLayout();
    // The size delta is what the size has beyond the span of the anchors: under a parent 200 wide,
    // anchors 0 and 1 span 200, so a width of 150 needs a delta of -50.
    Vec2 spanned = parent ? parent->Size() * (anchorMax - anchorMin) : Vec2();
    SetSizeDelta(value - spanned);
}

void Object::RefreshSize() {
    Vec2 before = size;
    size = sizeDelta + (parent ? parent->size * (anchorMax - anchorMin) : Vec2());
    if (size == before) return;
    // A child whose anchors coincide spans nothing of its parent, so its size does not follow. The
    // others refresh first and so come before their parent in world.resized.
    for (auto* child : children)
        if (child->anchorMin != child->anchorMax) child->RefreshSize();
    if (!world.layingOut && world.LayoutChanged) world.LayoutChanged(*this);
    if (!components.empty()) world.resized.push_back(this);
}

Vec2 Object::AnchoredPosition() const {
    world.SettleLayout();
    return position;
}

Vec2 Object::SizeDelta() const {
    world.SettleLayout();
    return sizeDelta;
}

Vec2 Object::Size() const {
    world.SettleLayout();
    return size;
}

Rect Object::Rect() const {
    Vec2 own = Size();
    return {-(pivot * own), own};
}

void Object::SetPlace(const Platform::Place& value) {
    if (place == value && !placedByCode) return;
    place = value;
    placedByCode = false;
    if (world.LayoutChanged) world.LayoutChanged(parent ? *parent : *this);
}

void Object::SetW(Length value) {
    auto changed = place;
    changed.W = value;
    SetPlace(changed);
}

void Object::SetH(Length value) {
    auto changed = place;
    changed.H = value;
    SetPlace(changed);
}

// Where position zero lies, measured from the parent's pivot. With a parent 200 wide and pivot
// 0.5, anchors 0 and 1 and an own pivot of 0.25 give 200 * (0.25 - 0.5) = -50. It reads sizes as
// they are, so its callers settle layout first.
Vec2 Object::AnchorPoint() const {
    if (!parent) return {};
    return parent->size * (anchorMin + (anchorMax - anchorMin) * pivot - parent->pivot);
}

Vec3 Object::LocalPosition() const {
    world.SettleLayout();
    return {position + AnchorPoint(), depth};
}

void Object::SetLocalPosition(Vec3 value) {
    world.SettleLayout();
    depth = value.Z;
    SetAnchoredPosition(value.XY() - AnchorPoint());
}

void Object::SetPosition(Vec3 value) { SetLocalPosition(parent ? parent->ToLocal(value) : value); }

Quat Object::Rotation() const { return parent ? parent->Rotation() * rotation : rotation; }
// Taking off the parent's rotation on the left makes Rotation() give back the value.
void Object::SetRotation(Quat value) { rotation = parent ? parent->Rotation().Inverse() * value : value; }
Vec3 Object::WorldScale() const { return parent ? parent->WorldScale() * ShownScale() : ShownScale(); }

Vec3 Object::ToWorld(Vec3 local) const {
    Vec3 above = LocalPosition() + rotation * (local * ShownScale());
    return parent ? parent->ToWorld(above) : above;
}

// Undoes ToWorld in reverse order, from the topmost parent down: move, turn, then scale.
Vec3 Object::ToLocal(Vec3 point) const {
    Vec3 turned = rotation.Inverse() * ((parent ? parent->ToLocal(point) : point) - LocalPosition());
    // A scale of 0 cannot be undone, so that axis gives 0 instead of a division by zero.
    auto unscaled = [](float value, float factor) { return factor != 0 ? value / factor : 0; };
    Vec3 own = ShownScale();
    return {unscaled(turned.X, own.X), unscaled(turned.Y, own.Y), unscaled(turned.Z, own.Z)};
}

}

/*
 * Free functions that search the object tree, show and hide groups, lay out rectangles, clear out
 * children and ease objects towards a target. They keep no state between calls: the movement
 * functions take one step from where the object stands now, scaled by the frame's time, so the
 * caller repeats them each frame. The one thing that outlives its call is the coroutine that waits
 * for an animator to become active.
 */
#include "client/shell/scene_tools.h"

#include <algorithm>
#include <cmath>

namespace Qor::Client {

using Platform::Animator;
using Platform::Color;
using Platform::PooledInstance;
using Platform::Quat;
using Platform::Vec2;
using Platform::Vec3;
using Platform::VisibilityGroup;

// --- by name ----------------------------------------------------------------------------------------------------------

Ref<Object> TryFindRecursive(const Object& object, std::string_view name) {
    // Direct children go first, then the branches in order. A match deep in the first branch
    // therefore wins over a shallower one in the second, unless that one is a direct child.
    for (size_t i = 0; i < object.ChildCount(); i++)
        if (object.Child(i).IsNamed(name)) return object.Child(i);
    for (size_t i = 0; i < object.ChildCount(); i++)
        if (auto found = TryFindRecursive(object.Child(i), name)) return found;
    return {};
}

bool IsNamedOneOf(const Object& object, std::span<const std::string_view> names) {
    return std::ranges::any_of(names, [&](auto name) { return object.IsNamed(name); });
}

// For names that must exist: the result is a reference, so a miss throws instead of returning
// null.
Object& FindRecursive(const Object& object, std::string_view name) {
    if (auto found = TryFindRecursive(object, name)) return *found;
    throw std::invalid_argument(Format("transform {0} not found under {1}", name, object.Name));
}

Ref<Object> FindRecursiveBreadthFirst(Ref<Object> start, std::string_view path) {
    if (!start) throw std::invalid_argument("start");
    std::vector<Object*> queue{start.Get()};
    // The queue grows while it is walked, so the loop goes by index; push_back may move the
    // elements and would break iterators.
    for (size_t i = 0; i < queue.size(); i++) {
        if (auto found = queue[i]->Find(path)) return found;
        for (size_t k = 0; k < queue[i]->ChildCount(); k++) queue.push_back(&queue[i]->Child(k));
    }
    return start->IsNamed(path) ? start : nullptr;
}

Ref<Object> FindChildRecursively(Object& tf, std::string_view name) {
    if (tf.IsNamed(name)) return tf;
    for (size_t i = 0; i < tf.ChildCount(); i++)
        if (auto found = FindChildRecursively(tf.Child(i), name)) return found;
    return {};
}

Ref<Object> FindParent(Ref<Object> start, std::string_view name) {
    if (!start) throw std::invalid_argument("start");
    // Begins at the parent, so the start itself is never the result even if it has the name.
    for (auto* object = start->Parent(); object; object = object->Parent())
        if (object->IsNamed(name)) return object;
    return {};
}

// --- visibility -------------------------------------------------------------------------------------------------------

void Enable(Ref<VisibilityGroup> group, bool enable) { Enable(group, enable, enable, true); }

void Enable(Ref<VisibilityGroup> group, bool enable, bool interactable, bool affectGameObject) {
    if (!group) return;
    // Without affectGameObject the object's active flag stays as it is, and only opacity and touch
    // handling change.
    if (affectGameObject) group->Owner().SetActive(enable);
    group->Alpha = enable ? 1 : 0;
    group->Interactable = group->BlocksTouches = interactable;
}

bool Toggle(VisibilityGroup& group) {
    // Goes by Interactable and not by Alpha, so a group that is visible but not interactable is
    // enabled by the first toggle.
    bool shown = !group.Interactable;
    Enable(group, shown);
    return shown;
}

// --- animators --------------------------------------------------------------------------------------------------------

void SetBoolWhenActive(Animator& animator, std::string_view id, bool value) { animator.SetBool(id, value); }     // which a hidden one keeps

// The id is taken by value because the coroutine outlives its caller. The animator is tested again
// after each wait, since it may be gone by then; in that case the routine ends without a trigger.
static Routine SetTriggerWhenActiveRoutine(Ref<Animator> animator, std::string id) {
    while (animator && !animator->ActiveAndEnabled()) co_yield Nothing;
    if (animator) animator->SetTrigger(id);
}

void SetTriggerWhenActive(Animator& animator, std::string id) {
    animator.World().Coroutines.Start("SetTriggerWhenActiveRoutine", SetTriggerWhenActiveRoutine(animator, std::move(id)));
}

// --- rectangles -------------------------------------------------------------------------------------------------------

Vec2 GetTrueSize(const Object& object) { return object.Size() * object.ShownScale().XY(); }

Object& InstantiateEmptyRect(Object& parent, std::string name, Vec2 anchorMin, Vec2 anchorMax) {
    auto& object = parent.AddChild(std::move(name));
    object.SetRectangle(anchorMin, anchorMax, object.Pivot(), {}, {});
    return object;
}

void ScaleToParent(Object& object) {
    object.SetLocalPosition({});
    object.SetRectangle({0, 0}, {1, 1}, object.Pivot(), {}, {});
    object.SetLocalScale({1, 1, 1});
}

float ShrinkToFit(Object& object, size_t count, float across, float down) {
    auto place = object.Place();
    place.Scale = 0;
    // Tries every number of lines and keeps the largest scale, at most 1. With count 5, across 2
    // and down 1, one line gives 2/5 = 0.4, two lines hold up to 3 each and give min(2/3, 1/2) =
    // 0.5, three give 1/3, so the result is 0.5. A count of 0 still runs once; longest is then 0,
    // and with a positive across only down limits the scale.
    for (size_t lines = 1; lines <= std::max(count, size_t(1)); lines++) {
        // Whole-number division rounded up: the length of the fullest line.
        auto longest = float((count + lines - 1) / lines);
        place.Scale = std::max(place.Scale, std::min({1.0f, across / longest, down / float(lines)}));
    }
    object.SetPlace(place);
    return place.Scale;
}

// --- pools ------------------------------------------------------------------------------------------------------------

void DespawnChildren(Object& object, bool destroy, std::span<const std::string_view> excludeNames) {
    for (auto& child : object.Children()) {
        // The excluded names are not handed down to the recursive call, so they protect direct
        // children only; an excluded child keeps everything below it as well.
        if (!child || IsNamedOneOf(*child, excludeNames)) continue;
        // A pooled child goes back as a whole, without a look at what is below it.
        if (auto pooled = child->Get<PooledInstance>()) {
            pooled->Despawn();
            continue;
        }
        // Sends pooled objects further down back to their pools before this child is destroyed.
        // With destroy false, objects that are not pooled stay where they are.
        DespawnChildren(*child, false);
        if (destroy) child->Destroy();
    }
}

void DespawnAll(std::span<const Ref<Object>> objects) {
    for (auto& object : objects) {
        if (!object) continue;
        if (auto pooled = object->Get<PooledInstance>()) pooled->Despawn();
        else object->Destroy();
    }
}

// --- colours ----------------------------------------------------------------------------------------------------------

static float ByteChannel(float value) {                                     // only the low byte of the whole number counts
    // Fits into int32_t; converting a float beyond that range would be undefined.
    static constexpr float largest = 1e9f;
    // NaN passes through clamp unchanged, so it needs its own test. Values wrap instead of
    // saturating: 300 becomes 44, about 0.17, and -1 becomes 255, which is 1.
    return std::isnan(value) ? 0 : float(uint8_t(int32_t(std::clamp(value, -largest, largest)))) / 255;
}

Color ToColor(std::span<const float> values) {
    if (values.size() < 3) return {};
    return {ByteChannel(values[0]), ByteChannel(values[1]), ByteChannel(values[2]), 1};
}

// Cuts off fractions, so 0.5 gives 127, or 7F. Alpha is dropped, and each channel must lie between
// 0 and 1 to fill exactly two digits.
std::string ConvertToHexString(Color color) { return Format("#{0:X2}{1:X2}{2:X2}", int(color.R * 255), int(color.G * 255), int(color.B * 255)); }

// --- angles -----------------------------------------------------------------------------------------------------------

Vec3 AngleLerp(Vec3 start, Vec3 target, float t) {
    auto turn = [t](float from, float to) {
        // The remainder lies between -180 and 180. From 350 to 10 the difference of -340 becomes
        // 20, so t = 0.5 yields 360; the result is not wrapped back to 0.
        float way = std::remainder(to - from, 360.0f);
        return from + way * std::clamp(t, 0.0f, 1.0f);
    };
    return {turn(start.X, target.X), turn(start.Y, target.Y), turn(start.Z, target.Z)};
}

// --- movement ---------------------------------------------------------------------------------------------------------

static constexpr float approachRate = 10;                                   // per second, of the distance that is left

static Vec2 Approach(Vec2 from, Vec2 to, float step) {
    float distance = (to - from).Length();
    // Lands exactly on the target when the step reaches it. For steps of 0 or more this also
    // covers a distance of 0, which would otherwise be a divisor.
    return distance <= step ? to : from + (to - from) * (step / distance);
}

static Vec2 EaseTowards(const Object& object, Vec2 from, Vec2 to, float speed) {
    // The step is a share of the remaining distance: at speed 1 and 0.016 s per frame, 16 percent.
    // From 0.1 s per frame on, the share is 1 or more and Approach stops at the target.
    return Approach(from, to, approachRate * (to - from).Length() * speed * object.World().Time.Delta);
}

static void ShrinkTowards(Object& object, float targetScale, float speed) {
    float scale = object.LocalScale().X, delta = object.World().Time.Delta;
    // Only ever shrinks: an object at or below the target scale is left alone. X stands for all
    // three axes.
    if (scale <= targetScale) return;
    // The part that does not depend on scale lets it reach the target instead of only nearing it.
    // At scale 1, speed 1 and 0.02 s, it loses 0.06 + 0.04 and becomes 0.9, unless the target is
    // larger.
    scale = std::max(targetScale, scale - 3 * speed * delta - 2 * scale * delta);
    object.SetLocalScale({scale, scale, scale});
}

void MoveTowards(Ref<Object> object, Vec3 targetPosition, Vec3 targetRotation, float targetScale, float speed, bool constantSpeed) {
    if (!object) return;
    // Rotation is set at once; only position and scale take time.
    object->SetRotation(Quat::Euler(targetRotation));
    Vec2 from = object->Position().XY(), to = targetPosition.XY();
    // At constant speed the step is 10 * speed units per second, however far the target is.
    object->SetPosition(constantSpeed ? Approach(from, to, approachRate * speed * object->World().Time.Delta) : EaseTowards(*object, from, to, speed));
    object->SetLocalPosition(object->LocalPosition().XY());
    ShrinkTowards(*object, targetScale, speed);
}

void MoveTowardsAnchored(Ref<Object> object, Vec2 targetPosition, Vec3 targetRotation, float targetScale, float speed) {
    if (!object) return;
    object->SetRotation(Quat::Euler(targetRotation.XY()));
    object->SetAnchoredPosition(EaseTowards(*object, object->AnchoredPosition(), targetPosition, speed));
    ShrinkTowards(*object, targetScale, speed);
}

void MoveTowardsLocal(Ref<Object> object, Vec3 targetPosition, Vec3 targetRotation, float targetScale, float speed) {
    if (!object) return;
    object->SetRotation(Quat::Euler(targetRotation.XY()));
    object->SetLocalPosition(EaseTowards(*object, object->LocalPosition().XY(), targetPosition.XY(), speed));
    ShrinkTowards(*object, targetScale, speed);
}

}

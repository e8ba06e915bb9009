/*
 * Takes a snapshot of what can be touched and answers questions about points on it. The
 * constructor walks the visible objects once and records one place, with its corners in pixels,
 * for each that stops touches; the areas of masks and holes go into a separate list and are
 * referred to by index. The queries read only these two lists, so they describe the moment of
 * construction, however the world has changed since.
 */
#include "platform/ui/touch_map.h"

#include "platform/ui/button.h"
#include "platform/ui/graphic.h"
#include "platform/ui/input.h"
#include "platform/ui/screen.h"

#include <algorithm>
#include <ranges>
#include <unordered_map>

namespace Qor::Platform {

// Answers starts out true, so an object without an enabled Selectable counts as answering.
struct Effect { bool Stops = false, IsSeen = false, Answers = true; };

static Effect EffectOf(const Object& object) {                              // on touches, and on what lies below it
    Effect effect;
    for (auto& component : object.Components()) {
        if (!component->Enabled()) continue;
        if (auto* button = dynamic_cast<const Selectable*>(component.get())) effect.Answers = button->Interactable;
        // An exact Panel stops touches even when fully clear; its colours decide only whether it
        // is seen. Another graphic makes the object seen but doesn't stop touches by itself, for
        // which a pointer handler among the other components is needed.
        if (typeid(*component) == typeid(Panel)) {
            auto& panel = static_cast<const Panel&>(*component);
            effect.Stops = true;
            effect.IsSeen |= panel.Top.A > 0 || panel.Bottom.A > 0;
        } else if (auto* graphic = dynamic_cast<const Graphic*>(component.get())) effect.IsSeen |= graphic->Color.A > 0;
        else if (!effect.Stops) effect.Stops = dynamic_cast<const IPointerHandler*>(component.get());
    }
    return effect;
}

static std::array<Vec2, 4> CornersOf(const Screen& screen, const Visible& visible) {
    Rect rect = visible.Object->Rect();
    // The corners go round the rectangle, so that neighbours share a side and 0 and 2 lie opposite
    // each other. Covers and MiddleOf both rely on this.
    Vec3 first = visible.Place.At(rect.Min), right = visible.Place.Right * rect.Size.X, up = visible.Place.Up * rect.Size.Y;
    std::array<Vec2, 4> corners;
    size_t count = 0;
    for (Vec3 corner : {first, first + right, first + right + up, first + up}) corners[count++] = screen.PixelsOf(visible.Layer, corner);
    return corners;
}

TouchMap::TouchMap(World& world, std::optional<Vec2> only) {
    auto& screen = world.The<Screen>();
    VisibleObjects objects(world.Root);
    std::unordered_map<const Visible*, int32_t> masks;
    auto areaOf = [&](auto& self, const Visible& visible) -> Area {
        Area area{CornersOf(screen, visible)};
        if (!visible.Mask) return area;
        if (!masks.contains(visible.Mask)) {
            // The call returns before its result is appended, so outer masks come first and the
            // last index is this mask's own. Each mask is stored once, however many objects it
            // cuts.
            areas.push_back(self(self, *visible.Mask));
            masks[visible.Mask] = int32_t(areas.size()) - 1;
        }
        area.Mask = masks[visible.Mask];
        return area;
    };
    for (auto* visible : objects) {
        if (!visible->Touchable || visible->Layer == Layer::Offscreen) continue;
        auto effect = EffectOf(*visible->Object);
        Vec2 size = visible->Object->Size();
        if (!effect.Stops || size.X <= 0 || size.Y <= 0) continue;
        auto area = areaOf(areaOf, *visible);
        if (only && !area.Covers(*only)) continue;
        bool hides = effect.IsSeen && visible->Alpha > 0 && visible->Interactable;
        // The reference stays valid below, where only areas grows.
        auto& place = places.emplace_back(area, std::vector<int32_t>(), Spot{visible->Object, hides, effect.Answers});
        auto* hole = visible->Object->TryGet<Hole>();
        if (!hole) continue;
        for (auto* around : hole->Seen(objects)) {
            areas.push_back(areaOf(areaOf, *around));
            place.Holes.push_back(int32_t(areas.size()) - 1);
        }
    }
}

// Twice the area of the triangle: positive when the point lies to the left of the way from a to b.
static float SideOf(Vec2 a, Vec2 b, Vec2 point) { return (b.X - a.X) * (point.Y - a.Y) - (b.Y - a.Y) * (point.X - a.X); }

bool TouchMap::Area::Covers(Vec2 point) const {
    // Multiplying by turn makes the test work for both directions of turning. With corners (0,0),
    // (4,0), (4,2), (0,2) turn is 8; for (5,1) the second side gives -2, so the point is outside.
    // Points on a side count as inside, and a flat area covers nothing.
    float turn = SideOf(Corners[0], Corners[1], Corners[2]);                // negative for what is seen from behind
    for (size_t i = 0; i < Corners.size(); i++)
        if (SideOf(Corners[i], Corners[(i + 1) % Corners.size()], point) * turn < 0) return false;
    return turn != 0;
}

bool TouchMap::Covers(const Area& area, Vec2 point) const {
    // Follows the chain of masks until one has the index -1; the point must lie in each.
    return area.Covers(point) && (area.Mask < 0 || Covers(areas[size_t(area.Mask)], point));
}

bool TouchMap::IsOpen(const Place& place, Vec2 point) const {
    return std::ranges::any_of(place.Holes, [&](int32_t hole) { return areas[size_t(hole)].Covers(point); });
}

// The list doesn't end at a spot that hides what is below: the caller has to look at Hides.
std::vector<const TouchMap::Spot*> TouchMap::At(Vec2 point) const& {
    std::vector<const Spot*> spots;
    for (auto& place : std::views::reverse(places))
        if (Covers(place.Whole, point) && !IsOpen(place, point)) spots.push_back(&place.What);
    return spots;
}

// Also true for an object that has no place in the map.
bool TouchMap::Answered(const Object& button) const {
    return std::ranges::none_of(places, [&](auto& place) { return place.What.Object == &button && !place.What.Answers; });
}

std::optional<Vec2> TouchMap::MiddleOf(const Object& object) const {
    for (auto& place : places)
        if (place.What.Object == &object) return (place.Whole.Corners[0] + place.Whole.Corners[2]) * 0.5f;
    return {};
}

}

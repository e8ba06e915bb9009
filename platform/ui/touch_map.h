#pragma once

#include "platform/scene/object.h"

#include <array>
#include <optional>
#include <vector>

namespace Qor::Platform {

// What a finger would meet at each point of the display at one moment. Kept for a while, it tells what lay there then.
class TouchMap {
public:
    explicit TouchMap(World& world, std::optional<Vec2> only = {});         // one point is enough
    struct Spot {
        Ref<Platform::Object> Object;
        bool Hides;                                                         // what lies below it; not what is clear, nor what is closing
        bool Answers;                                                       // false for a button that can't be used
    };
    std::vector<const Spot*> At(Vec2 point) const&;                         // in pixels; front first
    std::vector<const Spot*> At(Vec2 point) const&& = delete;               // they would be gone with the map
    bool Answered(const Platform::Object& button) const;
    std::optional<Vec2> MiddleOf(const Platform::Object& object) const;     // nothing when it wasn't there
private:
    struct Area {
        std::array<Vec2, 4> Corners;
        int32_t Mask = -1;                                                  // the area that cuts this one
        bool Covers(Vec2 point) const;
    };
    struct Place {
        Area Whole;
        std::vector<int32_t> Holes;                                         // the areas that it leaves open
        Spot What;
    };
    bool Covers(const Area& area, Vec2 point) const;                        // also where it is cut
    bool IsOpen(const Place& place, Vec2 point) const;
    std::vector<Area> areas;                                                // of masks and holes
    std::vector<Place> places;                                              // back to front
};

}

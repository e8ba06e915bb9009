#pragma once

#include "platform/scene/geometry.h"

#include <cstdint>
#include <vector>

namespace Qor::Client {

// A point of a path, and how far it bends on both sides.
struct BezierNode {
    Platform::Vec3 Position, ForwardTangent, BackwardTangent;
};

// A path of cubic curves from node to node. Places along it are parts from 0 to 1, in which every segment counts the same.
class Bezier {
public:
    Bezier() = default;
    explicit Bezier(std::vector<BezierNode> nodes);
    Platform::Vec3 GetPoint(float part) const;
    size_t GetNodeIndexAtPoint(float part) const;                           // of the segment's first node
    float Length() const { return length; }
    float PartAt(float distance) const;                                     // so that a steady walk along it is steady
private:
    static constexpr int32_t resolution = 1000;                             // samples of the path, and parts of a unit
    std::vector<BezierNode> nodes;
    std::vector<int32_t> lengths;                                           // up to each sample
    float length = 0;
};

}

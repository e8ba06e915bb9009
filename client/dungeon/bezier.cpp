/*
 * Computes points on a chain of cubic curves and turns a walked distance into a part of the path,
 * by a table of lengths that the constructor fills once.
 */
#include "client/dungeon/bezier.h"

#include <algorithm>

namespace Qor::Client {

using Platform::Vec3;

Bezier::Bezier(std::vector<BezierNode> points) : nodes(std::move(points)) {
    Vec3 before = GetPoint(0);
    for (int32_t i = 0; i <= resolution; i++) {
        Vec3 point = GetPoint(float(i) / resolution);
        length += (point - before).Length();
        // Kept in thousandths as whole numbers that do not fall, which the binary search in PartAt
        // needs.
        lengths.push_back(int32_t(length * resolution));
        before = point;
    }
}

size_t Bezier::GetNodeIndexAtPoint(float part) const {
    if (nodes.size() < 2) return 0;
    size_t segments = nodes.size() - 1;
    // Part 1 would name a segment behind the last one; with three nodes it gives 2, which is cut
    // to 1.
    return std::min(size_t(std::clamp(part, 0.0f, 1.0f) * float(segments)), segments - 1);
}

Vec3 Bezier::GetPoint(float part) const {
    if (nodes.size() < 2) return {};
    size_t index = GetNodeIndexAtPoint(part);
    auto &from = nodes[index], &to = nodes[index + 1];
    float u = std::clamp(part, 0.0f, 1.0f) * float(nodes.size() - 1) - float(index), v = 1 - u;
    return from.Position * (v * v * v) + (from.Position + from.ForwardTangent) * (3 * u * v * v) +
           (to.Position + to.BackwardTangent) * (3 * u * u * v) + to.Position * (u * u * u);
}

float Bezier::PartAt(float distance) const {
    auto sample = std::ranges::lower_bound(lengths, int32_t(distance * resolution));
    // Beyond the end, and on a path without samples, the answer is the end itself.
    if (sample == lengths.end()) return 1;
    auto last = std::ranges::upper_bound(lengths, *sample) - 1;             // of those at the same place
    return float(last - lengths.begin()) / resolution;
}

}

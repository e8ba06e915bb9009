#pragma once

#include "platform/scene/geometry.h"

#include <cstdint>
#include <span>
#include <string_view>
#include <vector>

namespace Qor::Platform {

// Outlines of lines and curves, to be filled or drawn along. Y grows downwards here, as in any picture.
class Path {
public:
    Path() = default;
    // The letters of vector pictures: M L C Q Z, absolute, and "O x y r" for a circle. Texts are the program's own.
    explicit Path(std::string_view text);
    static Path Box(Rect rect, float radius = 0);
    static Path Ellipse(Vec2 center, Vec2 radii);
    static Path Polygon(std::span<const Vec2> corners);
    static Path Star(Vec2 center, float outer, float inner, int points);

    Path& Move(Vec2 to);
    Path& Line(Vec2 to);
    Path& Curve(Vec2 control1, Vec2 control2, Vec2 to);
    Path& Curve(Vec2 control, Vec2 to);
    Path& Close();                                                          // only matters when drawn along
    Path& Add(const Path& other);

    Path Moved(Vec2 by) const;
    Path Scaled(Vec2 by) const;                                             // negative mirrors
    Path Turned(float degrees, Vec2 around = {}) const;                     // clockwise
    Path Mirrored(float x) const;                                           // across the upright line at x
    Rect Bounds() const;
    bool Empty() const { return points.empty(); }

    enum class Kind : uint8_t { Control, On, CubicControl };                // as the font library counts them
    const std::vector<Vec2>& Points() const { return points; }
    const std::vector<Kind>& Kinds() const { return kinds; }
    const std::vector<int>& Ends() const { return ends; }                   // the last point of each outline
    bool Closed() const { return closed; }
private:
    friend class Face;
    void Append(Vec2 point, Kind kind);
    template<class Change>
    Path Changed(Change change) const;
    std::vector<Vec2> points;
    std::vector<Kind> kinds;
    std::vector<int> ends;
    bool closed = false;
};

}

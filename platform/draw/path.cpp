/*
 * Builds outlines point by point and makes moved, scaled, mirrored or turned copies of them.
 * Points and kinds run side by side, one kind for each point, and ends holds the index of the last
 * point of each contour. Move opens a contour and Append extends the last one; the ready shapes
 * and the text form are built from these same steps. One closed flag serves the whole path.
 */
#include "platform/draw/path.h"

#include "core/format.h"

#include <algorithm>
#include <numbers>

namespace Qor::Platform {

static constexpr float arc = 0.5522847f;                                    // how far a curve's controls reach for a quarter circle
static constexpr float radian = std::numbers::pi_v<float> / 180;

// Moves the end of the last contour along with each new point, so the three vectors agree after
// every call. Without a Move there is no contour to extend, and it throws before anything changes.
void Path::Append(Vec2 point, Kind kind) {
    if (points.empty()) throw std::logic_error("A path starts with a move.");
    points.push_back(point);
    kinds.push_back(kind);
    ends.back() = int(points.size()) - 1;
}

Path& Path::Move(Vec2 to) {
    points.push_back(to);
    kinds.push_back(Kind::On);
    ends.push_back(int(points.size()) - 1);
    return *this;
}

Path& Path::Line(Vec2 to) {
    Append(to, Kind::On);
    return *this;
}

Path& Path::Curve(Vec2 control1, Vec2 control2, Vec2 to) {
    // FreeType expects cubic controls in pairs between two points on the outline, so the three are
    // added together.
    Append(control1, Kind::CubicControl);
    Append(control2, Kind::CubicControl);
    Append(to, Kind::On);
    return *this;
}

Path& Path::Curve(Vec2 control, Vec2 to) {
    Append(control, Kind::Control);
    Append(to, Kind::On);
    return *this;
}

Path& Path::Close() {
    // This adds no point and holds for every contour of the path, not just the last.
    closed = true;
    return *this;
}

Path& Path::Add(const Path& other) {
    int before = int(points.size());
    points.insert(points.end(), other.points.begin(), other.points.end());
    kinds.insert(kinds.end(), other.kinds.begin(), other.kinds.end());
    // Indices shift by the points already here: after a contour of 4 points, an end of 3 becomes
    // 7.
    for (int end : other.ends) ends.push_back(end + before);
    // One closed part makes the whole path closed when it is drawn along.
    closed |= other.closed;
    return *this;
}

Path Path::Box(Rect rect, float radius) {
    // The radius is held to half the shorter side: 30 in a box of 100 x 40 becomes 20, and the
    // short sides turn into half circles. c is the distance of the controls from the corner.
    float r = std::max(std::min({radius, rect.Size.X / 2, rect.Size.Y / 2}), 0.0f), c = r * (1 - arc);
    auto [left, top] = rect.Min;
    auto [right, bottom] = rect.Max();
    Path path;
    path.Move({left + r, top}).Line({right - r, top});
    if (r > 0) path.Curve({right - c, top}, {right, top + c}, {right, top + r});
    path.Line({right, bottom - r});
    if (r > 0) path.Curve({right, bottom - c}, {right - c, bottom}, {right - r, bottom});
    path.Line({left + r, bottom});
    if (r > 0) path.Curve({left + c, bottom}, {left, bottom - c}, {left, bottom - r});
    path.Line({left, top + r});
    if (r > 0) path.Curve({left, top + c}, {left + c, top}, {left + r, top});
    return path.Close();
}

Path Path::Ellipse(Vec2 center, Vec2 radii) {
    Vec2 c = radii * arc;
    auto at = [&](float x, float y) { return center + Vec2{x, y}; };
    Path path;
    // Four quarter curves, clockwise on the screen from the top and back to it.
    path.Move(at(0, -radii.Y)).Curve(at(c.X, -radii.Y), at(radii.X, -c.Y), at(radii.X, 0));
    path.Curve(at(radii.X, c.Y), at(c.X, radii.Y), at(0, radii.Y)).Curve(at(-c.X, radii.Y), at(-radii.X, c.Y), at(-radii.X, 0));
    return path.Curve(at(-radii.X, -c.Y), at(-c.X, -radii.Y), at(0, -radii.Y)).Close();
}

Path Path::Polygon(std::span<const Vec2> corners) {
    Path path;
    for (Vec2 corner : corners) path.Empty() ? path.Move(corner) : path.Line(corner);
    return path.Close();
}

Path Path::Star(Vec2 center, float outer, float inner, int points) {
    std::vector<Vec2> corners;
    for (int i = 0; i < points * 2; i++) {
        // Angle 0 points up, because Y grows downwards. Five points give ten corners 36 degrees
        // apart, the first an outer one; a count below 1 gives an empty path.
        float angle = float(i) * std::numbers::pi_v<float> / float(points), radius = i % 2 ? inner : outer;
        corners.push_back(center + Vec2{std::sin(angle), -std::cos(angle)} * radius);
    }
    return Polygon(corners);
}

Path::Path(std::string_view text) {
    char letter = 0;
    size_t next = 0;
    auto skip = [&] { next = std::min(text.find_first_not_of(" ,", next), text.size()); };
    auto number = [&] {
        skip();
        // A minus sign does not end a number, so a negative one needs a blank or comma before it
        // unless a letter stands there.
        size_t end = std::min(text.find_first_of(" ,MLCQZO", next), text.size());
        float value = ParseNumber<float>(text.substr(next, end - next));
        next = end;
        return value;
    };
    auto point = [&] {
        float x = number();
        return Vec2{x, number()};
    };
    for (skip(); next < text.size(); skip()) {
        // Without a new letter the last one goes on, and M goes on as L: "M0 0 10 0 10 10" is a
        // move and two lines. Text that starts with a number has no letter yet and is refused.
        if (std::string_view("MLCQZO").find(text[next]) != text.npos) letter = text[next++];
        if (letter == 'Z')
            Close();
        else if (letter == 'M')
            Move(point()), letter = 'L';
        else if (letter == 'L')
            Line(point());
        else if (letter == 'Q') {
            // Read in a statement of its own, because C++ does not fix the order in which
            // arguments are evaluated.
            Vec2 control = point();
            Curve(control, point());
        } else if (letter == 'C') {
            Vec2 control1 = point(), control2 = point();
            Curve(control1, control2, point());
        } else if (letter == 'O') {
            // The circle comes closed, so Add closes the whole path with it.
            Vec2 center = point();
            float radius = number();
            Add(Ellipse(center, {radius, radius}));
        } else
            throw std::invalid_argument(Format("'{0}' is no path.", text));
    }
}

template<class Change>
Path Path::Changed(Change change) const {
    Path path = *this;
    for (Vec2& point : path.points) point = change(point);
    return path;
}

Path Path::Moved(Vec2 by) const {
    return Changed([&](Vec2 point) { return point + by; });
}

Path Path::Scaled(Vec2 by) const {
    return Changed([&](Vec2 point) { return point * by; });
}

Path Path::Mirrored(float x) const {
    return Changed([&](Vec2 point) { return Vec2{2 * x - point.X, point.Y}; });
}

Path Path::Turned(float degrees, Vec2 around) const {
    float sine = std::sin(degrees * radian), cosine = std::cos(degrees * radian);
    return Changed([&](Vec2 point) {
        Vec2 arm = point - around;
        // With Y downwards this turns clockwise: an arm of (1, 0) turned by 90 degrees becomes (0,
        // 1), which points down.
        return around + Vec2{arm.X * cosine - arm.Y * sine, arm.X * sine + arm.Y * cosine};
    });
}

Rect Path::Bounds() const {
    if (points.empty()) return {};
    Vec2 min = points[0], max = min;
    // Controls count too, so the result can be larger than the curve: from (0, 0) by (5, 10) to
    // (10, 0) the curve goes down to 5, but the bounds to 10.
    for (Vec2 point : points) {
        min = {std::min(min.X, point.X), std::min(min.Y, point.Y)};
        max = {std::max(max.X, point.X), std::max(max.Y, point.Y)};
    }
    return {min, max - min};
}

}

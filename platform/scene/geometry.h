#pragma once

#include "core/enumeration.h"

#include <cmath>
#include <string_view>

namespace Qor::Platform {

struct Vec2 {
    float X = 0, Y = 0;
    Vec2 operator+(Vec2 o) const { return {X + o.X, Y + o.Y}; }
    Vec2 operator-(Vec2 o) const { return {X - o.X, Y - o.Y}; }
    Vec2 operator*(Vec2 o) const { return {X * o.X, Y * o.Y}; }
    Vec2 operator*(float s) const { return {X * s, Y * s}; }
    Vec2 operator-() const { return {-X, -Y}; }
    Vec2& operator+=(Vec2 o) { return *this = *this + o; }
    Vec2& operator-=(Vec2 o) { return *this = *this - o; }
    float Length() const { return std::hypot(X, Y); }
    float& operator[](int axis) { return axis ? Y : X; }                    // axis 0 is horizontal, 1 vertical
    float operator[](int axis) const { return axis ? Y : X; }
    bool operator==(const Vec2&) const = default;
};

struct Vec3 {
    float X = 0, Y = 0, Z = 0;
    Vec3() = default;
    Vec3(float x, float y, float z = 0) : X(x), Y(y), Z(z) {}
    Vec3(Vec2 v, float z = 0) : X(v.X), Y(v.Y), Z(z) {}
    Vec2 XY() const { return {X, Y}; }
    Vec3 operator+(Vec3 o) const { return {X + o.X, Y + o.Y, Z + o.Z}; }
    Vec3 operator-(Vec3 o) const { return {X - o.X, Y - o.Y, Z - o.Z}; }
    Vec3 operator*(Vec3 o) const { return {X * o.X, Y * o.Y, Z * o.Z}; }
    Vec3 operator*(float s) const { return {X * s, Y * s, Z * s}; }
    Vec3 operator-() const { return {-X, -Y, -Z}; }
    Vec3& operator+=(Vec3 o) { return *this = *this + o; }
    Vec3& operator-=(Vec3 o) { return *this = *this - o; }
    float Length() const { return std::hypot(X, Y, Z); }
    bool operator==(const Vec3&) const = default;
};
float Dot(Vec3 a, Vec3 b);
Vec3 Cross(Vec3 a, Vec3 b);
Vec3 Normalized(Vec3 v);                                                    // (0, 0, 0) stays as it is

// A rotation. X points right, Y up and Z away from the viewer; angles are degrees and turn about Z, then X, then Y,
// so (10, 0, 0) looks down by 10 degrees and (0, 10, 0) to the right.
struct Quat {
    float X = 0, Y = 0, Z = 0, W = 1;
    static Quat Euler(Vec3 degrees);
    static Quat Looking(Vec3 forward, Vec3 up = {0, 1, 0});
    Vec3 ToEuler() const;                                                   // each from 0 to 360
    Quat Inverse() const { return {-X, -Y, -Z, W}; }
    Quat operator*(Quat o) const;                                           // turns by o first
    Vec3 operator*(Vec3 v) const;
    bool operator==(const Quat&) const = default;
};

struct Rect {
    Vec2 Min, Size;
    Vec2 Max() const { return Min + Size; }
    Vec2 Center() const { return Min + Size * 0.5f; }
    bool Contains(Vec2 p) const { return p.X >= Min.X && p.Y >= Min.Y && p.X < Max().X && p.Y < Max().Y; }
    bool operator==(const Rect&) const = default;
};

// How clips show an object, beside its place, which belongs to layout and code.
struct Pose {
    Vec2 Offset;
    float Scale = 1, Alpha = 1, Turn = 0;                                   // turn: degrees, clockwise
    bool operator==(const Pose&) const = default;
};

// A plane in space: its origin, and what one unit to the right, upwards and away from the viewer comes to.
struct Basis {
    Vec3 Origin, Right{1, 0, 0}, Up{0, 1, 0}, Away{0, 0, 1};
    Vec3 At(Vec3 p) const { return Origin + Right * p.X + Up * p.Y + Away * p.Z; }
    Vec3 Along(Vec3 p) const { return At(p) - Origin; }
};

struct Color {
    float R = 1, G = 1, B = 1, A = 1;
    static Color Parse(std::string_view text);                              // #rgb, #rgba, #rrggbb or #rrggbbaa; else std::invalid_argument
    bool operator==(const Color&) const = default;
};

// Which camera draws an object, in the order of drawing. No camera draws Offscreen.
ENUM(Layer, uint8_t, Skybox, World, FortTrees, Maze, WorldParticle, Heroes, Distort, WorldUI, UI, UIDistort, UIDialog, Offscreen)

// Where an object wants to be; layout turns it into the object's rectangle.
struct Length {
    enum class Unit : uint8_t { Natural, Units, Percent };
    float Value = 0;
    Unit Unit = Unit::Natural;                                              // Natural: as large as the content
    Length() = default;
    Length(float units) : Value(units), Unit(Unit::Units) {}
    static Length Percent(float value) { Length length(value); length.Unit = Unit::Percent; return length; }
    bool operator==(const Length&) const = default;
};
FLAGS(Dock, uint8_t, None, Left = 1, Right = 2, Top = 4, Bottom = 8, Center = 16, Middle = 32, Fill = 64)
struct Edges {
    float Left = 0, Top = 0, Right = 0, Bottom = 0;
    bool operator==(const Edges&) const = default;
};
struct Place {
    Length W, H;
    float Grow = 0;                                                         // shares of what is left in a row or column
    Platform::Dock Dock = Platform::Dock::None;                             // any: stands free also in a container
    Edges Inset;
    float Scale = 1;                                                        // how large it is shown; W and H stay its own units
    bool operator==(const Place&) const = default;
};

}

/*
 * Does the scene's arithmetic for directions, rotations and colours. Euler, ToEuler and Looking
 * share one order of turns and one sense of each angle, so a change to one needs the same in the
 * others.
 */
#include "platform/scene/geometry.h"

#include <algorithm>
#include <charconv>
#include <numbers>

namespace Qor::Platform {

static constexpr float degree = std::numbers::pi_v<float> / 180;

float Dot(Vec3 a, Vec3 b) { return a.X * b.X + a.Y * b.Y + a.Z * b.Z; }
Vec3 Cross(Vec3 a, Vec3 b) { return {a.Y * b.Z - a.Z * b.Y, a.Z * b.X - a.X * b.Z, a.X * b.Y - a.Y * b.X}; }

Vec3 Normalized(Vec3 v) {
    float length = v.Length();
    return length > 0 ? v * (1 / length) : Vec3();
}

Quat Quat::operator*(Quat o) const {
    return {W * o.X + X * o.W + Y * o.Z - Z * o.Y, W * o.Y - X * o.Z + Y * o.W + Z * o.X, W * o.Z + X * o.Y - Y * o.X + Z * o.W,
            W * o.W - X * o.X - Y * o.Y - Z * o.Z};
}

// Holds for quaternions of length 1. With Y and W both 0.7071, a quarter turn, (0, 0, 1) gives
// twice = (1.414, 0, 0) and the sum (0, 0, 1) + (1, 0, 0) + (0, 0, -1) = (1, 0, 0).
Vec3 Quat::operator*(Vec3 v) const {
    Vec3 axis(X, Y, Z), twice = Cross(axis, v) * 2;
    return v + twice * W + Cross(axis, twice);
}

Quat Quat::Euler(Vec3 degrees) {
    auto half = degrees * (degree / 2);
    Quat x{std::sin(half.X), 0, 0, std::cos(half.X)}, y{0, std::sin(half.Y), 0, std::cos(half.Y)}, z{0, 0, std::sin(half.Z), std::cos(half.Z)};
    return y * x * z;
}

Vec3 Quat::ToEuler() const {
    auto turn = [](float radians) {
        // fmod keeps the sign, so -30 stays -30 here and becomes 330 below.
        float degrees = std::fmod(radians / degree, 360.0f);
        return degrees < 0 ? degrees + 360 : degrees;
    };
    // Rounding can pass 1 slightly, for which asin would give NaN.
    float pitch = std::clamp(2 * (W * X - Y * Z), -1.0f, 1.0f);
    // Here the turns about Y and Z have the same effect, so all of it goes to Y.
    if (std::abs(pitch) > 0.99999f) return {pitch > 0 ? 90.0f : 270.0f, turn(2 * std::atan2(Y, W)), 0};        // straight down or up
    return {turn(std::asin(pitch)), turn(std::atan2(2 * (W * Y + X * Z), 1 - 2 * (X * X + Y * Y))),
            turn(std::atan2(2 * (W * Z + X * Y), 1 - 2 * (X * X + Z * Z)))};
}

Quat Quat::Looking(Vec3 forward, Vec3 up) {
    Vec3 f = Normalized(forward);
    if (f == Vec3()) return {};
    // Positive pitch looks down, hence the minus for a forward that points up.
    float yaw = std::atan2(f.X, f.Z), pitch = -std::asin(std::clamp(f.Y, -1.0f, 1.0f));
    Quat level = Euler({pitch / degree, yaw / degree, 0});
    Vec3 wanted = level.Inverse() * up;                                     // what is left is a turn about the view
    // An up already at (0, 1, 0) needs no turn; one at (-1, 0, 0) gives atan2(1, 0), 90 degrees.
    return level * Euler({0, 0, std::atan2(-wanted.X, wanted.Y) / degree});
}

Color Color::Parse(std::string_view text) {
    auto digits = text.starts_with('#') ? text.substr(1) : "";
    bool brief = digits.size() == 3 || digits.size() == 4;
    if (!brief && digits.size() != 6 && digits.size() != 8) throw std::invalid_argument(Format("'{0}' is no colour.", text));
    size_t width = brief ? 1 : 2;
    // Alpha stays 1 without a fourth channel: "#f80" gives 15/15, 8/15, 0 and 1.
    float channels[4] = {0, 0, 0, 1};
    for (size_t i = 0; i * width < digits.size(); i++) {
        auto digit = digits.substr(i * width, width);
        int value = 0;
        auto [end, error] = std::from_chars(digit.data(), digit.data() + width, value, 16);
        // from_chars accepts a minus and stops at the first character that does not fit, so "-1"
        // and "1g" need the further tests.
        if (error != std::errc() || end != digit.data() + width || value < 0) throw std::invalid_argument(Format("'{0}' is no colour.", text));
        channels[i] = float(value) / (brief ? 15 : 255);
    }
    return {channels[0], channels[1], channels[2], channels[3]};
}

}

/*
 * Picks the kind of place from the theme's words, builds it into one mesh and works out the light
 * of each corner while building. The builders put their places together from Block and Spire,
 * which end in Quad, or from Quad directly; Quad finds the normal and asks Lit for the colours.
 * Choices, shine and the mesh are shared by all of them, so the order of building decides what
 * each random draw gives, and shine counts for whatever is built while it is set.
 */
#include "art/mason.h"

#include <algorithm>
#include <cmath>
#include <numbers>

namespace Qor::Art {

using namespace Platform;

static const Vec3 sky = Normalized({-0.35f, 0.8f, -0.5f});                  // from where its light comes

static Color Times(Color a, Color b, float part = 1) { return {a.R * b.R * part, a.G * b.G * part, a.B * b.B * part, 1}; }
static Color Sum(Color a, Color b) { return {a.R + b.R, a.G + b.G, a.B + b.B, 1}; }

Mason::Mason(const PictureName& theme, const SceneLight& light)
    : theme(theme), light(light), choices(theme.Hash), stone(Mix(Lighter(theme.Tint, -0.15f), {0.52f, 0.5f, 0.55f, 1}, 0.62f)),
      cloth(Lighter(theme.Tint, -0.12f)) {}

// The first row whose word the theme has wins, so a theme with both "forest" and "cave" becomes a
// forest; without a match it is a hall. The mesh is moved out, so a Mason is good for one call.
Mesh Mason::Build() {
    static constexpr std::pair<std::string_view, void (Mason::*)()> places[] = {
        {"forest", &Mason::BuildForest}, {"cave", &Mason::BuildCave}, {"bridge", &Mason::BuildBridge}};
    auto place = std::ranges::find_if(places, [&](auto& known) { return theme.Has(known.first); });
    auto build = place == std::end(places) ? &Mason::BuildHall : place->second;
    (this->*build)();
    return std::move(mesh);
}

// A little light from everywhere and from the sky, the rest from the lamps.
Mesh::Corner Mason::Lit(Vec3 at, Vec3 normal, Color color) const {
    float lamps = 0, strongest = 0, fire = 0;
    // The loop goes one lamp beyond both ends, so corners at a seam also get light from the
    // neighbouring stretch and match it.
    for (float z = firstLamp - lampDistance; z < Corridor::Length + lampDistance; z += lampDistance)
        for (float side : {-1.0f, 1.0f}) {
            Vec3 way = Vec3(side * lampAside, lampHeight + 0.4f, z) - at;
            // Faces turned away still get 0.3, as if by light thrown back. The lower bound of the
            // distance prevents a division by zero at the lamp itself.
            float distance = way.Length(), own = std::max(0.3f, Dot(way, normal) / std::max(distance, 0.1f));
            own /= 1 + distance * distance * 0.09f;
            lamps += own;
            // Remembers which lamp is the strongest here. Its place is wrapped into the stretch,
            // so the lamp at -5 has the same number as the one 5 before the end; adding the side
            // keeps left and right apart.
            if (own > strongest) strongest = own, fire = std::fmod(z + Corridor::Length, Corridor::Length) + side;
        }
    Color steady = Sum(Times(color, light.AmbientLight), Times(color, light.DirectionalColor, std::max(Dot(normal, sky), 0.0f)));
    // Lamp light is kept apart from the steady light, together with the number of its lamp. The
    // cap of 1.3 keeps places near several lamps from growing too bright.
    return {at, Sum(steady, Times(color, {1, 1, 1, 1}, shine)), Times(color, light.LampColor, std::min(lamps, 1.3f)), fire};
}

void Mason::Quad(Vec3 a, Vec3 b, Vec3 c, Vec3 d, Color color, float lift, float shade) {
    // The diagonals give a normal even when a and b coincide, as at the tip of a Spire.
    Vec3 normal = Normalized(Cross(c - a, d - b));
    Vec3 inwards = Vec3(0, 3, a.Z - 6) - a;                                 // towards somebody who comes along
    // The normal is turned towards a point 6 before the first corner and 3 high, so callers
    // needn't care which way round they list the corners.
    if (Dot(normal, inwards) < 0) normal = -normal;
    Color dark = Lighter(color, -shade);
    mesh.Add({Lit(a, normal, color), Lit(b, normal, color), Lit(c, normal, dark), Lit(d, normal, dark)}, lift);
}

// The faces of a block at a wall that are seen from the corridor.
void Mason::Block(float side, float inner, float outer, float low, float high, float z, float length, Color color, float lift) {
    // Multiplying by the side mirrors the block; inner and outer are distances from the middle of
    // the corridor.
    float x = side * inner, wall = side * outer, end = z + length;
    Quad({wall, high, z}, {x, high, z}, {x, low, z}, {wall, low, z}, color, lift, 0.1f);
    Quad({x, high, z}, {x, high, end}, {x, low, end}, {x, low, z}, Lighter(color, -0.08f), lift, 0.1f);
}

void Mason::Spire(Vec3 foot, Vec3 top, float thick, float thin, Color color, float lift) {
    static constexpr int sides = 5;
    static constexpr float part = 2 * std::numbers::pi_v<float> / sides;
    auto at = [](Vec3 center, float radius, int i) {
        float angle = float(i) * part + 0.3f;
        return center + Vec3(radius * std::cos(angle), 0, radius * std::sin(angle));
    };
    for (int i = 0; i < sides; i++) {
        // With five sides this leaves out the first two, whose middles point to about 53 and 125
        // degrees, and draws the other three.
        if (std::sin((float(i) + 0.5f) * part + 0.3f) > 0.5f) continue;     // turned away from whoever comes
        Color own = Lighter(color, i % 2 ? -0.1f : 0.04f);
        Quad(at(top, thin, i), at(top, thin, i + 1), at(foot, thick, i + 1), at(foot, thick, i), own, lift, 0.12f);
    }
}

void Mason::BuildTorchHolder(float side, float z) {
    static constexpr Color iron{0.2f, 0.18f, 0.2f, 1};
    // The wider bowl has a higher lift than the stem it overlaps.
    Block(side, lampAside - 0.12f, lampAside + 0.12f, lampHeight - 0.9f, lampHeight, z - 0.12f, 0.24f, iron, 1.5f);
    Block(side, lampAside - 0.22f, lampAside + 0.22f, lampHeight - 0.15f, lampHeight + 0.05f, z - 0.22f, 0.44f, iron, 1.7f);
}

}

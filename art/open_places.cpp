/*
 * Builds three of the places that Mason::Build can choose: a wood, a cave and a bridge. Each first
 * lays out what lies behind with very low lifts and then sets trees, stones or columns on it along
 * the stretch. All of them put something at the lamp places that Lit uses, so the light seems to
 * come from it. Crystals and clouds raise the shared shine while they are built and must set it
 * back to 0, or whatever comes next would glow too.
 */
#include "art/mason.h"

#include <array>
#include <cmath>
#include <numbers>

// Woods, caves, and bridges above the clouds.
namespace Qor::Art {

using namespace Platform;

// --- a wood ---------------------------------------------------------------------------------------------------------------

void Mason::BuildForest() {
    static constexpr float wide = 18, step = 4, path = 1.7f, rowDistance = 2.7f;
    static constexpr Color soil{0.23f, 0.27f, 0.24f, 1};
    Color earth = Mix(soil, cloth, 0.08f);
    for (float z = 0; z < Corridor::Length; z += step) {
        auto strip = [&](float left, float right, Color color, float lift) {
            // Soil and path lie at the same height, so the lift has to order them: -1000 for the
            // soil, -900 for the path over it.
            Quad({left, 0, z}, {right, 0, z}, {right, 0, z + step}, {left, 0, z + step}, color, behindAll + lift);
        };
        // Each square is weathered on its own, which makes the ground patchy.
        for (float x = -wide; x < wide; x += step) strip(x, x + step, Weathered(earth, 0.2f), 0);
        strip(-path, path, Weathered(Lighter(earth, 0.25f), 0.1f), 100);
    }
    for (float side : {-1.0f, 1.0f}) {
        for (int row = 0; row < 4; row++)
            for (float z = 2.5f; z < Corridor::Length; z += 5) {
                // Four rows, from about 4.6 to 12.7 aside and moved by up to half a unit. The rows
                // behind get taller trees, so they show above the front ones.
                float aside = 4.6f + float(row) * rowDistance + choices.Between(-0.5f, 0.5f);
                BuildTree({side * aside, 0, z + choices.Between(-1, 1)}, choices.Between(6.5f, 9.5f) + float(row) * 0.6f);
            }
        for (float z = firstLamp; z < Corridor::Length; z += lampDistance) {
            // The post ends 0.1 above the lower end of the holder, so the two overlap.
            Spire({side * lampAside, 0, z}, {side * lampAside, lampHeight - 0.8f, z}, 0.16f, 0.1f, {0.34f, 0.24f, 0.18f, 1});
            BuildTorchHolder(side, z);
        }
    }
}

void Mason::BuildTree(Vec3 foot, float height) {
    static constexpr Color bark{0.27f, 0.21f, 0.2f, 1}, shadow{0.16f, 0.23f, 0.25f, 1};
    Color leaves = Weathered(cloth, 0.2f);
    Spire(foot, foot + Vec3(0, height * 0.6f, 0), 0.42f, 0.2f, Weathered(bark, 0.15f));
    for (int i = 0; i < 3; i++) {                                           // from the lowest branches up
        // Crowns overlap: a tree of height 10 has them at 3 to 6.4, 5 to 8.4 and 7 to 10.4, while
        // the trunk ends at 6 inside the second. Higher ones are narrower, lighter and have a
        // greater lift.
        float higher = float(i), low = height * (0.3f + 0.2f * higher);
        Color own = Mix(shadow, leaves, 0.2f + 0.25f * higher);
        Spire(foot + Vec3(0, low, 0), foot + Vec3(0, low + height * 0.34f, 0), 1.9f - 0.45f * higher, 0, own, 0.6f + 0.3f * higher);
    }
}

// --- a cave ---------------------------------------------------------------------------------------------------------------

// Its wall is a net of points, each a little out of line. It ends as it began, so that stretches join.
void Mason::BuildCave() {
    static constexpr int around = 11, rings = 16;
    static constexpr float ringDistance = Corridor::Length / rings, wide = 5, high = 8.2f;
    // One offset for each point of the net, drawn beforehand because neighbouring faces share
    // their points; drawing them per face would tear the wall open.
    std::array<std::array<float, around + 1>, rings> rough;
    for (auto& ring : rough)
        for (auto& own : ring) own = choices.Between(0.84f, 1.12f);
    auto at = [&](int ring, int i) {
        // The ring after the last takes the offsets of ring 0, which closes the seam between
        // stretches. The angle runs over half a circle, from the left foot over the roof to the
        // right one.
        float angle = float(i) / around * std::numbers::pi_v<float>, out = rough[size_t(ring % rings)][size_t(i)];
        return Vec3(-wide * out * std::cos(angle), high * out * std::sin(angle), float(ring) * ringDistance);
    };
    Color ice = Mix(stone, theme.Tint, 0.2f);
    for (int ring = 0; ring < rings; ring++) {
        float z = float(ring) * ringDistance;
        for (int i = 0; i < around; i++)
            Quad(at(ring, i), at(ring, i + 1), at(ring + 1, i + 1), at(ring + 1, i), Weathered(ice, 0.22f), behindAll, 0.05f);
        // The floor reaches 6 to each side, beyond the widest wall at 5 * 1.12 = 5.6, so no gap
        // opens at the foot of the wall. Its lift puts it over the wall.
        for (float x = -6; x < 6; x += 2) {
            Color floor = Weathered(Lighter(ice, 0.12f), 0.12f);
            Quad({x, 0, z}, {x + 2, 0, z}, {x + 2, 0, z + ringDistance}, {x, 0, z + ringDistance}, floor, behindAll + 10);
        }
        float x = choices.Between(-2.6f, 2.6f), top = high * 0.95f;
        // An icicle is a Spire upside down: its thick foot is at the roof and its tip hangs 0.8 to
        // 2.4 lower.
        Spire({x, top, z}, {x, top - choices.Between(0.8f, 2.4f), z}, 0.4f, 0, Lighter(ice, 0.3f));
    }
    for (float side : {-1.0f, 1.0f})
        for (float z = firstLamp; z < Corridor::Length; z += lampDistance) {
            BuildCrystals(side, z);
            // Stones fill the way between one lamp and the next, 10 further on. They lean slightly
            // towards the middle.
            for (float more : {3.0f, 5.5f, 7.5f}) {
                Vec3 foot(side * 3.9f, 0, z + more), top(side * 3.7f, choices.Between(0.8f, 2.6f), z + more);
                Spire(foot, top, 0.5f, 0, Weathered(Lighter(ice, 0.2f), 0.1f));
            }
        }
}

// They shine in the place of a lamp.
void Mason::BuildCrystals(float side, float z) {
    Color crystal = Lighter(theme.Tint, 0.25f);
    // Lit adds this part of the colour to each corner, so the crystals look bright from within.
    shine = 0.45f;
    for (auto [aside, ahead, height, width] :
         {std::array{0.5f, 0.4f, 2.4f, 0.34f}, {-0.4f, 0.1f, 1.7f, 0.28f}, {0, -0.1f, lampHeight, 0.42f}}) {
        // The tops are set further from the middle stone than the feet, so the outer two spread
        // away from it. The middle one reaches exactly lampHeight.
        Vec3 foot(side * (lampAside + aside * 0.6f), 0, z + ahead), top(side * (lampAside + aside), height, z + ahead);
        // Two spires make one crystal: it widens up to three quarters of its length and then runs
        // to a point.
        Vec3 waist = foot + (top - foot) * 0.75f;
        Spire(foot, waist, width * 0.7f, width, crystal);
        Spire(waist, top, width, 0, Lighter(crystal, 0.25f));
    }
    shine = 0;
}

// --- a bridge -------------------------------------------------------------------------------------------------------------

void Mason::BuildBridge() {
    static constexpr float edge = 4;
    for (float z = 2; z < Corridor::Length; z += 5)
        for (float side : {-1.0f, 1.0f}) {
            // At least 9 aside, clouds keep well clear of the parapets at 4, and they float both
            // above and below the floor.
            Vec3 at{side * choices.Between(9, 24), choices.Between(-5, 5), z};
            BuildCloud(at, choices.Between(1.6f, 3.2f));
        }
    // The floor is given a lift 100 above that of the clouds, so it comes over them.
    BuildFloor(behindAll + 100);
    Color marble = Lighter(stone, 0.35f);
    for (float side : {-1.0f, 1.0f}) {
        for (float z = 0; z < Corridor::Length; z += 2.5f) Block(side, edge - 0.35f, edge, 0, 0.7f, z, 2.5f, Weathered(marble, 0.08f));
        for (float z = firstLamp; z < Corridor::Length; z += lampDistance) {
            // Base, shaft and capital, each with a higher lift than the part below. The capital's
            // foot is the thin end, so it flares upwards to just above lampHeight.
            Spire({side * lampAside, 0, z}, {side * lampAside, 0.5f, z}, 0.55f, 0.45f, marble, 0.5f);
            Spire({side * lampAside, 0.5f, z}, {side * lampAside, lampHeight - 0.2f, z}, 0.3f, 0.24f, Lighter(marble, 0.1f), 0.8f);
            Spire({side * lampAside, lampHeight - 0.2f, z}, {side * lampAside, lampHeight + 0.1f, z}, 0.25f, 0.5f, marble, 1);
        }
    }
    // Both arches stand midway between lamps, 5 from the nearest.
    for (float z : {10.0f, 30.0f}) BuildArch(z);
}

void Mason::BuildArch(float z) {
    static constexpr int parts = 10;
    static constexpr float inner = 3.7f, outer = 4.5f, springing = 3.2f;
    Color marble = Lighter(stone, 0.35f);
    auto ring = [&](int i, float radius, float at) {
        float angle = float(i) / parts * std::numbers::pi_v<float>;
        return Vec3(-radius * std::cos(angle), springing + radius * std::sin(angle), at);
    };
    // Each part has a front face between the two radii and a darker underside that goes 0.8 deep.
    // The half circle starts at the springing, so its crown is 3.2 + 4.5 = 7.7 high.
    for (int i = 0; i < parts; i++) {
        Quad(ring(i, outer, z), ring(i + 1, outer, z), ring(i + 1, inner, z), ring(i, inner, z), Weathered(marble, 0.1f), 0.3f);
        Quad(ring(i, inner, z), ring(i + 1, inner, z), ring(i + 1, inner, z + 0.8f), ring(i, inner, z + 0.8f), Lighter(marble, -0.2f));
    }
    for (float side : {-1.0f, 1.0f})
        for (float low = 0; low < springing; low += 0.8f)
            Block(side, inner, outer, low, low + 0.8f, z, 0.8f, Weathered(marble, 0.1f), 0.3f);
}

// Flat puffs, one before the other.
void Mason::BuildCloud(Vec3 at, float size) {
    static constexpr std::array<float, 3> puffs[] = {{-1.3f, -0.1f, 0.7f}, {1.4f, -0.15f, 0.65f}, {0.5f, 0.25f, 0.9f}, {-0.4f, 0, 1}};
    shine = 0.3f;
    float ahead = 0;
    for (auto [x, y, radius] : puffs) {
        // The step is taken before it is used, so each puff is nearer to the viewer than the last,
        // by 0.1 of the size.
        Vec3 center = at + Vec3(x, y, ahead -= 0.1f) * size;
        auto rim = [&](float part) {
            float angle = part * std::numbers::pi_v<float> / 4;
            return center + Vec3(std::cos(angle), std::sin(angle) * 0.7f, 0) * (radius * size);
        };
        // Eight points make a flattened octagon out of three quads: 0 to 3, 3 to 6, and a darker
        // one over 0, 3, 6 and 7 that closes the rest.
        for (float i : {0.0f, 3.0f}) Quad(rim(i), rim(i + 1), rim(i + 2), rim(i + 3), {0.85f, 0.87f, 0.95f, 1}, behindAll);
        Quad(rim(0), rim(3), rim(6), rim(7), {0.75f, 0.78f, 0.9f, 1}, behindAll);
    }
    shine = 0;
}

}

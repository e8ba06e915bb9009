/*
 * Builds one stretch of corridor as a single mesh, with the torchlight already worked into its
 * corners, and sets it up when a Corridor awakes. Awake looks for the mesh by theme and lets a
 * Mason build it only when there is none yet, then puts the torch objects in front of the pillars.
 * Inside Mason the Build steps cut their surfaces into quads, and Quad asks Lit for the light at
 * each corner. The steps share the measures at the top, so one changed number moves stones, light
 * and torches alike.
 */
#include "platform/draw/corridor.h"

#include "platform/draw/pictures.h"
#include "platform/scene/pools.h"

#include <algorithm>
#include <map>
#include <numbers>

namespace Qor::Platform {

// Right and left are mirrored; heights count from the floor.
static constexpr float halfWidth = 4, wallHeight = 6, vaultHeight = 2.2f;
static constexpr int vaultParts = 8;
static constexpr float brickLength = 2, brickHeight = 0.75f;
// Pillars stand at 5, 15, 25 and 35 of a length of 40, so from the last one to the first of the
// next stretch it is 10 again. A length that is no multiple of the distance would break this
// rhythm at the seam.
static constexpr float pillarDistance = 10, firstPillar = 5, pillarDepth = 0.7f, pillarWidth = 1.1f;
static constexpr float torchHeight = 3.6f;

class Mason {
public:
    explicit Mason(const PictureName& theme)
        : choices(theme.Hash), stone(Mix(Lighter(theme.Tint, -0.15f), {0.52f, 0.5f, 0.55f, 1}, 0.62f)), cloth(Lighter(theme.Tint, -0.12f)) {
    }
    Mesh Build() {
        BuildMortar();
        BuildWalls();
        BuildVault();
        BuildFloor();
        for (float z = firstPillar; z < Corridor::Length; z += pillarDistance)
            for (float side : {-1.0f, 1.0f}) BuildPillar(side, z);
        // Banners hang midway between pillars, at 10, 20 and 30.
        for (float side : {-1.0f, 1.0f})
            for (float z = firstPillar + pillarDistance / 2; z < Corridor::Length; z += pillarDistance) BuildBanner(side, z);
        BuildGate();
        // The mesh is moved out, so a Mason builds only once.
        return std::move(mesh);
    }
private:
    // Daylight does not come here: a little light from everywhere, the rest from the torches.
    Mesh::Corner Lit(Vec3 at, Vec3 normal, Color color) const {
        float light = 0, strongest = 0, fire = 0;
        // Counts from -5 to 45, one pair of torches beyond either end. Without the neighbours'
        // torches the light would jump where two stretches meet.
        for (float z = firstPillar - pillarDistance; z < Corridor::Length + pillarDistance; z += pillarDistance)
            for (float side : {-1.0f, 1.0f}) {
                Vec3 way = Vec3(side * (halfWidth - pillarDepth - 0.5f), torchHeight + 0.4f, z) - at;
                // A corner that faces a torch from 10/3 away gets 1 / (1 + 1), a half, and from 10
                // away a tenth. Corners turned away still count with 0.3, and the lower bound of
                // 0.1 avoids dividing by zero.
                float distance = way.Length(),
                      own = std::max(0.3f, Dot(way, normal) / std::max(distance, 0.1f)) / (1 + distance * distance * 0.09f);
                light += own;
                // Names the torch that lights this corner most. The remainder gives a neighbour's
                // torch the number it has in its own stretch: -5 becomes 35 and 45 becomes 5, plus
                // or minus 1 for the side.
                if (own > strongest) strongest = own, fire = std::fmod(z + Corridor::Length, Corridor::Length) + side;
            }
        static constexpr Color ambient{0.30f, 0.31f, 0.40f, 1}, flame{0.95f, 0.6f, 0.3f, 1};
        auto times = [](Color a, Color b, float part) { return Color{a.R * b.R * part, a.G * b.G * part, a.B * b.B * part, 1}; };
        // The two colours stay apart, the even light and the torches' share, which is capped at
        // 1.3 so that corners near a flame keep their colour.
        return {at, times(color, ambient, 1), times(color, flame, std::min(light, 1.3f)), fire};
    }
    void Quad(Vec3 a, Vec3 b, Vec3 c, Vec3 d, Color color, float lift = 0, float shade = 0) { // the shade falls on c and d
        // The diagonals give a normal even where two neighbouring corners coincide, as at the
        // gate, where edge(2) and edge(3) are both (-4, 8.3).
        Vec3 normal = Normalized(Cross(c - a, d - b));
        Vec3 inwards = Vec3(0, 3, a.Z - 6) - a;                             // towards somebody who comes along
        // Callers need not care which way round they list the corners, because the normal is
        // turned into the corridor here.
        if (Dot(normal, inwards) < 0) normal = -normal;
        Color dark = Lighter(color, -shade);
        mesh.Add({Lit(a, normal, color), Lit(b, normal, color), Lit(c, normal, dark), Lit(d, normal, dark)}, lift);
    }
    // The faces of a block at a wall that are seen from the corridor.
    void Block(float side, float inner, float outer, float low, float high, float z, float length, Color color, float lift = 0) {
        float x = side * inner, wall = side * outer, end = z + length;
        // Only the face towards the comer and the one towards the middle are made; back, top and
        // bottom are left out.
        Quad({wall, high, z}, {x, high, z}, {x, low, z}, {wall, low, z}, color, lift, 0.1f);
        Quad({x, high, z}, {x, high, end}, {x, low, end}, {x, low, z}, Lighter(color, -0.08f), lift, 0.1f);
    }
    // Leans to the dark side: 0.16 gives anything from -0.16 to 0.096.
    Color Weathered(Color color, float most) { return Lighter(color, choices.Between(-most, most * 0.6f)); }

    // Behind all stones, so that nothing shines through between them.
    void BuildMortar() {
        static constexpr float first = -1000, step = 5, more = 0.3f;        // drawn before anything else; reaching over each other
        Color color = Lighter(stone, -0.35f);
        for (float z = 0; z < Corridor::Length; z += step) {
            float from = z - more, to = z + step + more;
            auto strip = [&](Vec2 a, Vec2 b) { Quad({a.X, a.Y, from}, {b.X, b.Y, from}, {b.X, b.Y, to}, {a.X, a.Y, to}, color, first); };
            strip({-halfWidth - more, 0}, {halfWidth + more, 0});
            for (float side : {-halfWidth, halfWidth}) strip({side, -more}, {side, wallHeight + more});
            for (int i = 0; i < vaultParts; i++) strip(VaultAt(float(i) - 0.1f), VaultAt(float(i) + 1.1f));
        }
    }
    // Half an ellipse: part 0 is (-4, 6), part 4 the top at (0, 8.2) and part 8 is (4, 6).
    static Vec2 VaultAt(float part) {                                       // from the left wall to the right one
        float angle = part / vaultParts * std::numbers::pi_v<float>;
        return {-halfWidth * std::cos(angle), wallHeight + vaultHeight * std::sin(angle)};
    }

    void BuildWalls() {
        for (float side : {-1.0f, 1.0f})
            for (int row = 0; float(row) * brickHeight < wallHeight; row++) {
                float low = float(row) * brickHeight, high = low + brickHeight, x = side * halfWidth;
                // Odd rows start half a brick early and are cut at both ends, so they begin and
                // end with a brick of length 1. Two such halves meet at a seam and look like one
                // whole brick.
                for (float z = row % 2 ? -brickLength / 2 : 0; z < Corridor::Length; z += brickLength) {
                    float from = std::max(z, 0.0f), to = std::min(z + brickLength, Corridor::Length);
                    Quad({x, high, from}, {x, high, to}, {x, low, to}, {x, low, from}, Weathered(stone, 0.16f), 0, 0.14f);
                }
            }
    }
    void BuildVault() {
        for (int i = 0; i < vaultParts; i++)
            for (float z = 0; z < Corridor::Length; z += 2.5f) {
                Vec2 a = VaultAt(float(i)), b = VaultAt(float(i + 1));
                Quad({a, z}, {b, z}, {b, z + 2.5f}, {a, z + 2.5f}, Weathered(Lighter(stone, -0.3f), 0.1f));
            }
    }
    void BuildFloor() {
        for (float z = 0; z < Corridor::Length; z += 2) {
            // Five slabs of 1.6 fill the width of 8 exactly.
            for (float x = -halfWidth; x < halfWidth; x += 1.6f)
                Quad({x, 0, z}, {x + 1.6f, 0, z}, {x + 1.6f, 0, z + 2}, {x, 0, z + 2}, Weathered(Lighter(stone, -0.12f), 0.15f));
            auto strip = [&](float left, float right, Color color, float lift) {
                Quad({left, 0, z}, {right, 0, z}, {right, 0, z + 2}, {left, 0, z + 2}, color, lift);
            };
            Color thread{0.86f, 0.68f, 0.36f, 1};
            // The thread lies under the cloth and shows 0.2 wide on both sides. The greater lift
            // belongs to the upper layer, as both are at height 0.
            strip(-1.5f, 1.5f, thread, 1.5f);
            strip(-1.3f, 1.3f, Lighter(cloth, int(z / 2) % 2 ? -0.2f : -0.26f), 2);
        }
    }
    void BuildPillar(float side, float z) {
        float inner = halfWidth - pillarDepth, start = z - pillarWidth / 2;
        Color color = Lighter(stone, 0.12f);
        for (float low = 0; low < wallHeight; low += 1.5f)
            Block(side, inner, halfWidth, low, low + 1.5f, start, pillarWidth, Weathered(color, 0.08f), 0.5f);
        Block(side, inner - 0.2f, halfWidth, 0, 0.8f, start - 0.2f, pillarWidth + 0.4f, Lighter(color, 0.08f), 1);
        Block(side, inner - 0.2f, halfWidth, wallHeight - 0.6f, wallHeight, start - 0.2f, pillarWidth + 0.4f, Lighter(color, 0.08f), 1);
        Color iron{0.2f, 0.18f, 0.2f, 1};
        // The holder and its bowl are centred 0.5 before the pillar, at 2.8 from the middle. Lit
        // and Awake use the same sum for the light and the torch, so all three must move together.
        Block(side, inner - 0.62f, inner - 0.38f, torchHeight - 0.9f, torchHeight, z - 0.12f, 0.24f, iron, 1.5f);
        Block(side, inner - 0.72f, inner - 0.28f, torchHeight - 0.15f, torchHeight + 0.05f, z - 0.22f, 0.44f, iron, 1.7f);
    }
    void BuildBanner(float side, float z) {
        float x = side * (halfWidth - 0.05f), half = 1.05f;
        Quad({x, 5, z - half}, {x, 5, z + half}, {x, 2.1f, z + half}, {x, 2.1f, z - half}, {0.86f, 0.68f, 0.36f, 1}, 1.2f);
        // The cloth leaves a golden hem of 0.12 at the sides and 0.15 below, and none at the top.
        Quad({x, 5, z - half + 0.12f}, {x, 5, z + half - 0.12f}, {x, 2.25f, z + half - 0.12f}, {x, 2.25f, z - half + 0.12f}, cloth, 1.5f,
             0.3f);
        Quad({x, 4.4f, z}, {x, 3.7f, z + 0.5f}, {x, 3, z}, {x, 3.7f, z - 0.5f}, {0.95f, 0.82f, 0.52f, 1}, 1.8f);
    }
    // A wall across, with a round opening.
    void BuildGate() {
        static constexpr float opening = 2.5f, springing = 3.6f, depth = 1.2f;
        Color color = Lighter(stone, 0.06f), trim = Lighter(stone, 0.2f);
        for (float side : {-1.0f, 1.0f})
            for (float low = 0; low < springing; low += 1.2f)
                Block(side, opening, halfWidth, low, low + 1.2f, 0, depth, Weathered(color, 0.08f), 0.5f);
        static constexpr int parts = 10;
        auto ring = [](int i, float radius, float z) {
            float angle = float(i) / parts * std::numbers::pi_v<float>;
            return Vec3(-radius * std::cos(angle), springing + radius * std::sin(angle), z);
        };
        auto edge = [](int i) {                                             // of the corridor, as seen from the middle of the opening
            float angle = float(i) / parts * std::numbers::pi_v<float>;
            // Clamping bends the arc into the corridor's outline: edge(0) is (-4, 3.6), edge(5) is
            // (0, 8.3), just above the vault's top, so no gap stays open over the gate.
            return Vec3(std::clamp(-7 * std::cos(angle), -halfWidth, halfWidth),
                        std::min(springing + 9 * std::sin(angle), wallHeight + vaultHeight + 0.1f), 0);
        };
        for (int i = 0; i < parts; i++) {
            Quad(edge(i), edge(i + 1), ring(i + 1, opening, 0), ring(i, opening, 0), Weathered(color, 0.08f), 0.5f);
            Quad(ring(i, opening + 0.45f, 0), ring(i + 1, opening + 0.45f, 0), ring(i + 1, opening, 0), ring(i, opening, 0),
                 Weathered(trim, 0.1f), 1);
            // The inside of the arch, as deep as the blocks below it.
            Quad(ring(i, opening, 0), ring(i + 1, opening, 0), ring(i + 1, opening, depth), ring(i, opening, depth), Lighter(color, -0.15f),
                 0.5f);
        }
    }

    Choices choices;
    Color stone, cloth;
    Mesh mesh;
};

Color Corridor::Fog() const { return Lighter(PictureName(Theme).Tint, -0.86f); }

// Stretches of a theme are all alike, and much work.
struct BuiltStretches {
    explicit BuiltStretches(World&) {}
    std::map<std::string, std::shared_ptr<const Mesh>> Meshes;
};

void Corridor::Awake() {
    auto& built = World().The<BuiltStretches>().Meshes[Theme];
    // The entry is a reference into the map, so the new mesh is stored for the next corridor with
    // this theme. Theme and Torch must be set before the object awakes.
    if (!built) built = std::make_shared<Platform::Mesh>(Mason(PictureName(Theme)).Build());
    Mesh = built;
    if (Torch.empty()) return;
    for (float z = firstPillar; z < Length; z += pillarDistance)
        for (float side : {-1.0f, 1.0f}) {
            auto& torch = World().The<Templates>().Make(Torch, Owner());
            torch.SetLocalScale(Vec3(1, 1, 1) * CanvasUnit);
            torch.SetLocalPosition({side * (halfWidth - pillarDepth - 0.5f), torchHeight + 0.35f, z});
        }
}

}

/*
 * Builds the inside of a stone corridor from flat quads, blocks and spires. BuildHall leads the
 * work: a plain backing first, then walls, vault and floor, then pillars at the lamps on both
 * sides with a themed piece after each, and last the gate at z = 0. The pieces share the colours
 * stone and cloth and the field shine, which a method raises before the quads it is meant for and
 * sets back to 0 before it returns. Where surfaces nearly coincide, their lifts rise from back to
 * front.
 */
#include "art/mason.h"

#include <algorithm>
#include <numbers>

// Halls of stone.
namespace Qor::Art {

using namespace Platform;

// X runs across from -4 to 4, Y up from the floor at 0, Z along the corridor. The walls end at 6
// and the vault rises 2.2 more, so its highest line is at 8.2.
static constexpr float halfWidth = 4, wallHeight = 6, vaultHeight = 2.2f;
static constexpr int vaultParts = 8;
static constexpr float brickLength = 2, brickHeight = 0.75f;
static constexpr float pillarDepth = 0.7f, pillarWidth = 1.1f;

void Mason::BuildHall() {
    BuildMortar();
    BuildWalls();
    BuildVault();
    BuildFloor();
    static constexpr std::pair<std::string_view, void (Mason::*)(float, float)> kinds[] = {
        {"tower", &Mason::BuildWindow}, {"mirror", &Mason::BuildMirror}, {"treasure", &Mason::BuildTreasure}};
    // The first entry the theme has wins, so the order of kinds matters for a theme with several
    // of these words; a theme with none gets banners.
    auto kind = std::ranges::find_if(kinds, [&](auto& known) { return theme.Has(known.first); });
    auto buildBetween = kind == std::end(kinds) ? &Mason::BuildBanner : kind->second;
    for (float side : {-1.0f, 1.0f})
        for (float z = firstLamp; z < Corridor::Length; z += lampDistance) {
            BuildPillar(side, z);
            (this->*buildBetween)(side, z + lampDistance / 2);
        }
    BuildGate();
}

// Points on half an ellipse: part 0 gives (-4, 6), part 4 the top (0, 8.2) and part 8 (4, 6).
// Fractions and values slightly outside 0 to 8 work too; BuildMortar uses both.
static Vec2 VaultAt(float part) {                                       // from the left wall to the right one
    float angle = part / vaultParts * std::numbers::pi_v<float>;
    return {-halfWidth * std::cos(angle), wallHeight + vaultHeight * std::sin(angle)};
}

// Behind all stones, so that nothing shines through between them.
void Mason::BuildMortar() {
    static constexpr float step = 5, more = 0.3f;                           // reaching over each other
    Color color = Lighter(stone, -0.35f);
    for (float z = 0; z < Corridor::Length; z += step) {
        // The first piece runs from -0.3 to 5.3, the next from 4.7 to 10.3, so that no gap opens
        // where they meet.
        float from = z - more, to = z + step + more;
        auto strip = [&](Vec2 a, Vec2 b) { Quad({a.X, a.Y, from}, {b.X, b.Y, from}, {b.X, b.Y, to}, {a.X, a.Y, to}, color, behindAll); };
        strip({-halfWidth - more, 0}, {halfWidth + more, 0});
        for (float side : {-halfWidth, halfWidth}) strip({side, -more}, {side, wallHeight + more});
        for (int i = 0; i < vaultParts; i++) strip(VaultAt(float(i) - 0.1f), VaultAt(float(i) + 1.1f));
    }
}

void Mason::BuildWalls() {
    for (float side : {-1.0f, 1.0f})
        for (int row = 0; float(row) * brickHeight < wallHeight; row++) {
            float low = float(row) * brickHeight, high = low + brickHeight, x = side * halfWidth;
            // Odd rows start half a brick early, which shifts their joints against the rows above
            // and below. In row 1 the first brick would run from -1 to 1 and is cut to 0 to 1; the
            // last is cut at the corridor's end.
            for (float z = row % 2 ? -brickLength / 2 : 0; z < Corridor::Length; z += brickLength) {
                float from = std::max(z, 0.0f), to = std::min(z + brickLength, Corridor::Length);
                Quad({x, high, from}, {x, high, to}, {x, low, to}, {x, low, from}, Weathered(stone, 0.16f), 0, 0.14f);
            }
        }
}

void Mason::BuildVault() {
    for (int i = 0; i < vaultParts; i++)
        for (float z = 0; z < Corridor::Length; z += 2.5f) {
            Vec2 a = VaultAt(float(i)), b = VaultAt(float(i + 1));
            Quad({a, z}, {b, z}, {b, z + 2.5f}, {a, z + 2.5f}, Weathered(Lighter(stone, -0.3f), 0.1f));
        }
}

void Mason::BuildFloor(float lift) {
    static constexpr Color thread{0.86f, 0.68f, 0.36f, 1};
    bool isCheckered = theme.Has("mirror");
    for (int row = 0; row < int(Corridor::Length) / 2; row++) {
        float z = float(row) * 2;
        auto strip = [&](float left, float right, Color color, float above) {
            Quad({left, 0, z}, {right, 0, z}, {right, 0, z + 2}, {left, 0, z + 2}, color, lift + above);
        };
        for (int i = 0; i < 5; i++) {
            // Five tiles of 1.6 make up the width of 8. On a checkered floor row + i decides
            // between dark (-0.6) and light (0.45), so tiles sharing an edge differ.
            float x = -halfWidth + float(i) * 1.6f, shade = !isCheckered ? -0.12f : (row + i) % 2 ? -0.6f : 0.45f;
            strip(x, x + 1.6f, Weathered(Lighter(stone, shade), isCheckered ? 0.05f : 0.15f), 0);
        }
        if (isCheckered) continue;
        // The carpet has the same height as the tiles, so only its lifts of 1.5 and 2 put it above
        // them. The cloth is 0.2 narrower on each side, which leaves the thread as a border.
        strip(-1.5f, 1.5f, thread, 1.5f);
        strip(-1.3f, 1.3f, Lighter(cloth, row % 2 ? -0.2f : -0.26f), 2);
    }
}

void Mason::BuildPillar(float side, float z) {
    float inner = halfWidth - pillarDepth, start = z - pillarWidth / 2;
    Color color = Lighter(stone, 0.12f);
    for (float low = 0; low < wallHeight; low += 1.5f)
        Block(side, inner, halfWidth, low, low + 1.5f, start, pillarWidth, Weathered(color, 0.08f), 0.5f);
    // Foot and head stick out 0.2 beyond the shaft: it begins at x = 3.3 and is 1.1 wide, they
    // begin at 3.1 and are 1.5 wide.
    Block(side, inner - 0.2f, halfWidth, 0, 0.8f, start - 0.2f, pillarWidth + 0.4f, Lighter(color, 0.08f), 1);
    Block(side, inner - 0.2f, halfWidth, wallHeight - 0.6f, wallHeight, start - 0.2f, pillarWidth + 0.4f, Lighter(color, 0.08f), 1);
    BuildTorchHolder(side, z);
}

// A wall across, with a round opening.
void Mason::BuildGate() {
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
    // An arc wider than the corridor, clamped to the corridor's outline. Point 0 becomes (-4,
    // 3.6), points 2 and 3 both land in the corner (-4, 8.3), and point 5 is (0, 8.3), just above
    // the vault's top.
    auto edge = [](int i) {                                                 // of the corridor, as seen from the middle of the opening
        float angle = float(i) / parts * std::numbers::pi_v<float>;
        return Vec3(std::clamp(-7 * std::cos(angle), -halfWidth, halfWidth),
                    std::min(springing + 9 * std::sin(angle), wallHeight + vaultHeight + 0.1f), 0);
    };
    for (int i = 0; i < parts; i++) {
        Quad(edge(i), edge(i + 1), ring(i + 1, opening, 0), ring(i, opening, 0), Weathered(color, 0.08f), 0.5f);
        Quad(ring(i, opening + 0.45f, 0), ring(i + 1, opening + 0.45f, 0), ring(i + 1, opening, 0), ring(i, opening, 0),
             Weathered(trim, 0.1f), 1);
        Quad(ring(i, opening, 0), ring(i + 1, opening, 0), ring(i + 1, opening, depth), ring(i, opening, depth), Lighter(color, -0.15f),
             0.5f);
    }
}

void Mason::BuildBanner(float side, float z) {
    float x = side * (halfWidth - 0.05f), half = 1.05f;
    Quad({x, 5, z - half}, {x, 5, z + half}, {x, 2.1f, z + half}, {x, 2.1f, z - half}, {0.86f, 0.68f, 0.36f, 1}, 1.2f);
    Quad({x, 5, z - half + 0.12f}, {x, 5, z + half - 0.12f}, {x, 2.25f, z + half - 0.12f}, {x, 2.25f, z - half + 0.12f}, cloth, 1.5f,
         0.3f);
    Quad({x, 4.4f, z}, {x, 3.7f, z + 0.5f}, {x, 3, z}, {x, 3.7f, z - 0.5f}, {0.95f, 0.82f, 0.52f, 1}, 1.8f);
}

// Flat on a wall, between these places along it.
void Mason::Hang(float side, float from, float to, float low, float high, Color color, float lift, float slant) {
    float x = side * (halfWidth - 0.05f);
    Quad({x, high, from + slant}, {x, high, to + slant}, {x, low, to}, {x, low, from}, color, lift);
}

// Through it the sky is seen.
void Mason::BuildWindow(float side, float z) {
    static constexpr float half = 1.1f, low = 1.8f, high = 4.2f, top = 5.5f, frame = 0.22f, bar = 0.06f;
    auto pane = [&](float wider, Color color, float lift) {
        float x = side * (halfWidth - 0.05f), reach = half + wider;
        Hang(side, z - reach, z + reach, low - wider, high, color, lift);
        // The first two corners coincide, so this is a triangle standing on the rectangle's upper
        // edge. That is why Hang gets high without wider: both shapes have to meet at the same
        // height.
        Quad({x, top + wider, z}, {x, top + wider, z}, {x, high, z + reach}, {x, high, z - reach}, color, lift);
    };
    pane(frame, Lighter(stone, 0.2f), 1.2f);
    shine = 0.8f;
    pane(0, Mix(cloth, {0.9f, 0.85f, 1, 1}, 0.45f), 1.5f);
    shine = 0;
    Color lead = Lighter(stone, -0.5f);
    Hang(side, z - bar, z + bar, low, top, lead, 1.8f);
    for (float y : {2.5f, 3.3f, 4.1f}) Hang(side, z - half, z + half, y, y + 2 * bar, lead, 1.8f);
}

void Mason::BuildMirror(float side, float z) {
    static constexpr float half = 2.6f, low = 0.5f, high = 5.4f, frame = 0.25f, slant = 1.4f;
    static constexpr float lift = half + 0.6f;                              // also above the stones at its near end
    static constexpr Color gold{0.95f, 0.76f, 0.4f, 1};
    Hang(side, z - half - frame, z + half + frame, low - frame, high + frame, gold, lift);
    Color glass = Mix(cloth, {0.75f, 0.9f, 1, 1}, 0.5f);
    shine = 0.3f;
    Hang(side, z - half, z + half, low, high, glass, lift + 0.3f);
    shine = 0.6f;
    Hang(side, z - 1.9f, z - 0.9f, low, high, Lighter(glass, 0.3f), lift + 0.6f, slant);
    Hang(side, z - 0.5f, z - 0.2f, low, high, Lighter(glass, 0.3f), lift + 0.6f, slant);
    shine = 0;
}

void Mason::BuildTreasure(float side, float z) {
    static constexpr Color gold{1, 0.76f, 0.26f, 1};
    BuildBanner(side, z);
    shine = 0.15f;
    for (auto [aside, ahead, height, width] : {std::array{3.0f, 0.9f, 1.2f, 0.98f}, {3.0f, -1.1f, 0.8f, 0.95f}, {2.2f, 0, 0.45f, 0.6f}}) {
        Vec3 foot(side * aside, 0, z + ahead);
        Color coins = Weathered(gold, 0.1f);
        // The lower spire ends where the upper begins: for a height of 1.2 and a width of 0.98
        // they join at 0.72 high and 0.686 wide.
        Spire(foot, foot + Vec3(0, height * 0.6f, 0), width, width * 0.7f, coins, 2.5f);
        Spire(foot + Vec3(0, height * 0.6f, 0), foot + Vec3(0, height, 0), width * 0.7f, 0.1f, Lighter(coins, 0.2f), 2.8f);
    }
    shine = 0;
}

}

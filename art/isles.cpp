// Places as the world map shows them: an isle with a landmark, and small things around it.
#include "art/pictures.h"

#include <algorithm>
#include <numbers>

namespace Qor::Art {

using namespace Platform;

// Draws one isle. Paint lays the land, then the things from ThingsAround, and both go through Fill
// and Draw, which turn the fixed coordinates of room into those of the painter. A thing's method
// draws upwards from ground, the middle of its foot, with measures as parts of its size.
class Isle {
public:
    Isle(Painter& painter, const PictureName& name) : painter(painter), tint(name.Tint), choices(name.Hash), sight(SightOf(name)) {
        // The smaller ratio makes the whole room fit, and the rest is shared out on both sides:
        // 540 by 400 gives min(2, 2.3) = 2, and the picture of 540 by 348 starts at (0, 26).
        scale = std::min(painter.Size().X / room.X, painter.Size().Y / room.Y);
        at = (painter.Size() - room * scale) * 0.5f;
    }
    void Paint();
private:
    struct Thing {
        void (Isle::*Paint)(Vec2 ground, float size);                       // stands there, so high
        Vec2 Ground;
        float Size;
    };
    void Fill(const Path& path, const Ink& ink) { painter.Fill(path.Scaled({scale, scale}).Moved(at), ink); }
    void Draw(const Path& path, float pen, const Ink& ink) { painter.Draw(path.Scaled({scale, scale}).Moved(at), pen * scale, ink); }
    Path Coast();
    void PaintLand();
    std::vector<Thing> ThingsAround();

    void PaintCastle(Vec2 ground, float size);
    void PaintMountain(Vec2 ground, float size);
    void PaintVolcano(Vec2 ground, float size);
    void PaintTemple(Vec2 ground, float size);
    void PaintColumn(Vec2 ground, float size);
    void PaintCrystal(Vec2 ground, float size);
    void PaintHut(Vec2 ground, float size);
    void PaintTree(Vec2 ground, float size);

    Color Rock() const { return Mix({0.31f, 0.35f, 0.41f, 1}, tint, 0.3f); }
    static constexpr Vec2 room{270, 174}, middle{135, 86}, reach{99, 52};   // of the picture; the coast lies around its middle
    static constexpr Color lamp{0.94f, 0.77f, 0.35f, 1}, lava{1, 0.76f, 0.32f, 1}, stone{0.93f, 0.89f, 0.80f, 1};
    Painter& painter;
    Color tint;
    // Seeded by the name's hash, so one name gives the same isle each time. Coast draws from it
    // first, then ThingsAround; one draw more or fewer in Coast changes what stands on the isle.
    Choices choices;
    Art::Sight sight;
    float scale;
    Vec2 at;
};

// --- land -----------------------------------------------------------------------------------------------------------------

// A smooth line through points that lie unevenly far from the middle.
Path Isle::Coast() {
    static constexpr int count = 10;
    Vec2 points[count];
    float start = choices.Between(0, 1);
    for (int i = 0; i < count; i++) {
        float angle = (float(i) + start) * 2 * std::numbers::pi_v<float> / count;
        points[i] = middle + Vec2{std::cos(angle), std::sin(angle)} * reach * choices.Between(0.8f, 1.12f);
    }
    Path path;
    path.Move(points[0]);
    for (int i = 0; i < count; i++) {
        auto point = [&](int step) { return points[(i + step + count) % count]; };
        // Each control point is offset by a sixth of the line between the neighbours on both
        // sides, so the curve leaves a point in the direction in which it arrived and shows no
        // corner. The index wraps: for i = 0 the point before is 9, and the last curve ends at
        // point 0.
        path.Curve(point(0) + (point(1) - point(-1)) * (1 / 6.0f), point(1) - (point(2) - point(0)) * (1 / 6.0f), point(1));
    }
    return path.Close();
}

void Isle::PaintLand() {
    static constexpr float cliff = 11;
    static constexpr Color shallow{0.47f, 0.75f, 0.9f, 0.18f};
    Path coast = Coast();
    Color land = Mix(tint, {0.59f, 0.59f, 0.55f, 1}, 0.4f);
    // Half of each pen lies outside the coast, so the water reaches 20 and 10 beyond it. The
    // layers add up: opacity 0.18 in the outer ring, about 0.33 nearer the land.
    for (float rim : {20.0f, 10.0f}) {
        Draw(coast, 2 * rim, shallow);
        Fill(coast, shallow);
    }
    // Copies of the coast one unit apart stack up to a solid cliff 11 high. The land comes after
    // them and covers all but their lower rim.
    for (float down = cliff; down >= 1; down--) Fill(coast.Moved({0, down}), {Lighter(land, -0.58f), Lighter(land, -0.68f)});
    Fill(coast, {land, Lighter(land, -0.2f)});
    Draw(coast, 4.5f, Lighter(land, 0.45f));
}

// --- what stands on it ----------------------------------------------------------------------------------------------------

void Isle::PaintCastle(Vec2 ground, float size) {
    Color wall = Lighter(Rock(), 0.1f);
    auto tower = [&](float left, float width, float height, float light) {
        Rect body{{ground.X + left * size, ground.Y - height * size}, {width * size, height * size}};
        Path path = Path::Box(body);
        float tooth = body.Size.X / 5;
        // Five equal parts across: teeth at 0, 2 and 4, gaps at 1 and 3. They reach 0.5 down into
        // the body so that no seam shows between.
        for (int i = 0; i < 3; i++)
            path.Add(Path::Box({{body.Min.X + float(2 * i) * tooth, body.Min.Y - tooth}, {tooth, tooth + 0.5f}}));
        Fill(path, {Lighter(wall, light), Lighter(wall, light - 0.3f)});
        Fill(Path::Box({{body.Center().X - size * 0.04f, body.Min.Y + size * 0.14f}, {size * 0.08f, size * 0.13f}}, size * 0.04f), lamp);
    };
    // The low middle part goes first, so that the side towers overlap it. The left one with its
    // teeth takes 0.88 + 0.08 = 0.96 of the size, so the castle stays within its height.
    tower(-0.36f, 0.74f, 0.56f, 0.02f);
    tower(-0.72f, 0.4f, 0.88f, 0.22f);
    tower(0.34f, 0.38f, 0.74f, 0.16f);
    Fill(Path::Box({{ground.X - size * 0.09f, ground.Y - size * 0.22f}, {size * 0.18f, size * 0.22f}}, size * 0.03f), Lighter(wall, -0.6f));
}

void Isle::PaintMountain(Vec2 ground, float size) {
    auto place = [&](std::string_view path) { return Path(path).Scaled({size, size}).Moved(ground); };
    Color rock = Rock();
    Fill(place("M-0.62 0 L0 -1 L0.62 0 Z"), {Lighter(rock, 0.14f), Lighter(rock, -0.12f)});
    Fill(place("M0 0 L0 -1 L0.62 0 Z"), Lighter(rock, -0.36f));
    Fill(place("M0 -1 L0.18 -0.71 L0.07 -0.77 L0 -0.68 L-0.08 -0.77 L-0.18 -0.71 Z"), Color{0.93f, 0.89f, 0.86f, 1});
}

void Isle::PaintVolcano(Vec2 ground, float size) {
    auto place = [&](std::string_view path) { return Path(path).Scaled({size, size}).Moved(ground); };
    Color rock = Rock();
    Vec2 mouth = ground - Vec2{0, size};
    // The glow goes first, so the cone hides its lower part. The cone's top and the mouth both
    // reach 0.25 to each side and have to change together.
    Fill(Path::Ellipse(mouth, {size * 0.64f, size * 0.64f}), Ink::Glow(Faded(lava, 0.85f), Faded(lava, 0)));
    Fill(place("M-1 0 C-0.5 -0.24 -0.3 -0.6 -0.25 -1 L0.25 -1 C0.3 -0.6 0.5 -0.24 1 0 Z"), {Lighter(rock, 0.16f), Lighter(rock, -0.28f)});
    Fill(Path::Ellipse(mouth, {size * 0.25f, size * 0.055f}), lava);
    Fill(place("M-0.11 -1 C-0.11 -0.7 -0.06 -0.44 0.03 -0.2 C0.08 -0.44 0.09 -0.7 0.08 -1 Z"), {lava, {0.94f, 0.38f, 0.2f, 1}});
}

void Isle::PaintTemple(Vec2 ground, float size) {
    Ink marble{stone, Lighter(stone, -0.16f)};
    auto box = [&](float left, float top, float width, float height) {
        Fill(Path::Box({ground + Vec2{left, -top} * size, Vec2{width, height} * size}), marble);
    };
    // The columns run from 0.08 to 0.66 above the ground, a little into the base, which ends at
    // 0.11, and into the roof, which starts at 0.62. Both are painted later and cover the ends.
    for (float x : {-0.56f, -0.21f, 0.07f, 0.42f}) box(x, 0.66f, 0.14f, 0.58f);
    box(-0.68f, 0.11f, 1.36f, 0.11f);
    Fill(Path("M-0.7 -0.62 L0 -1 L0.7 -0.62 Z").Scaled({size, size}).Moved(ground), Lighter(stone, 0.3f));
}

void Isle::PaintColumn(Vec2 ground, float size) {
    Fill(Path::Box({ground + Vec2{-0.15f, -1} * size, Vec2{0.3f, 1} * size}), {stone, Lighter(stone, -0.2f)});
    Fill(Path::Box({ground + Vec2{-0.23f, -1.06f} * size, Vec2{0.46f, 0.14f} * size}), Lighter(stone, 0.3f));
}

void Isle::PaintCrystal(Vec2 ground, float size) {
    auto crystal = [&](float x, float height, float lean) {
        auto place = [&](std::string_view path) {
            // Turned before it is moved, while the foot is still at the origin, so the crystal
            // leans about its foot.
            return Path(path).Scaled(Vec2{height, height} * size).Turned(lean).Moved(ground + Vec2{x * size, 0});
        };
        Fill(place("M-0.15 0 L-0.2 -0.72 L0 -1 L0.2 -0.72 L0.15 0 Z"), {Lighter(tint, 0.65f), Lighter(tint, 0.05f)});
        Fill(place("M0 0 L0 -1 L0.2 -0.72 L0.15 0 Z"), Faded(Lighter(tint, -0.6f), 0.45f));
    };
    crystal(-0.2f, 0.7f, -20);
    crystal(0.22f, 0.6f, 22);
    crystal(0, 1, 0);
}

void Isle::PaintHut(Vec2 ground, float size) {
    Fill(Path::Box({ground + Vec2{-0.39f, -0.46f} * size, Vec2{0.78f, 0.46f} * size}), Color{0.93f, 0.85f, 0.72f, 1});
    Fill(Path("M-0.55 -0.44 L0 -1 L0.55 -0.44 Z").Scaled({size, size}).Moved(ground), Lighter(tint, -0.45f));
    Fill(Path::Box({ground + Vec2{-0.12f, -0.31f} * size, Vec2{0.24f, 0.31f} * size}), lamp);
}

void Isle::PaintTree(Vec2 ground, float size) {
    Color green = Mix({0.16f, 0.36f, 0.25f, 1}, tint, 0.25f);
    // From the top down, each triangle is wider and lies over the one above. The last has its tip
    // at 0.46 of the size and is 0.46 high, so it ends on the ground.
    for (float part : {0.0f, 0.27f, 0.54f}) {
        float half = size * (0.18f + part * 0.36f), top = ground.Y - size * (1 - part);
        std::vector<Vec2> branch{{ground.X, top}, {ground.X + half, top + size * 0.46f}, {ground.X - half, top + size * 0.46f}};
        Fill(Path::Polygon(branch), {Lighter(green, 0.18f), green});
    }
}

std::vector<Isle::Thing> Isle::ThingsAround() {
    struct Land {
        Thing Landmark;
        void (Isle::*Around[2])(Vec2 ground, float size);
    };
    const Vec2 ground = middle + Vec2{0, 13};
    const Land lands[] = {                                           // in the order of the sights
        {{&Isle::PaintCastle, ground, 56}, {&Isle::PaintMountain, &Isle::PaintTree}},
        {{&Isle::PaintMountain, ground, 54}, {&Isle::PaintTree, &Isle::PaintTree}},
        {{&Isle::PaintVolcano, ground, 55}, {&Isle::PaintMountain, &Isle::PaintMountain}},
        {{&Isle::PaintTemple, ground, 64}, {&Isle::PaintColumn, &Isle::PaintTree}},
        {{&Isle::PaintCrystal, ground, 62}, {&Isle::PaintCrystal, &Isle::PaintMountain}},
        {{&Isle::PaintHut, ground, 46}, {&Isle::PaintHut, &Isle::PaintTree}},
    };
    // The sight serves as the index, so a new sight needs a row at the same place.
    auto& land = lands[size_t(sight)];
    std::vector<Thing> things{land.Landmark};
    // Y points down, so 90 degrees is the front, and the gap from 204 round to -24 is the back.
    // Neighbours are at least 30 apart, so turning each by up to 7 never swaps them.
    static constexpr float degrees[] = {-24, 10, 42, 76, 108, 142, 172, 204}; // not behind the landmark
    for (float degree : degrees) {
        float angle = (degree + choices.Between(-7, 7)) * std::numbers::pi_v<float> / 180;
        Vec2 spot = middle + Vec2{0, 7} + Vec2{std::cos(angle), std::sin(angle)} * reach * choices.Between(0.6f, 0.7f);
        // Braces are evaluated from left to right, which keeps the order of the draws fixed: kind,
        // then size.
        things.push_back({choices.Of(land.Around), spot, choices.Between(17, 22)});
    }
    // A smaller Y is further back and is painted first, so that nearer things cover it. The
    // landmark is sorted with the rest: at 99 it stands before some and behind others.
    std::ranges::stable_sort(things, {}, [](auto& thing) { return thing.Ground.Y; });
    return things;
}

void Isle::Paint() {
    PaintLand();
    for (auto& thing : ThingsAround()) (this->*thing.Paint)(thing.Ground, thing.Size);
}

void PaintIsle(Painter& painter, const PictureName& name) { Isle(painter, name).Paint(); }

}

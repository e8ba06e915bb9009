// Places: a sky, hills in the haze, and something on them to remember the place by. The land fills a height of 100; upright
// formats have more sky above it.
#include "art/drawings.h"
#include "art/pictures.h"

#include <algorithm>
#include <numbers>

namespace Qor::Art {

using namespace Platform;

// A place's word always decides. An element leans to a sight, for about half of the names; else the name chooses one by chance.
Sight SightOf(const PictureName& name) {
    // The index into this table is cast to Sight, and Paint uses the same number to pick a
    // painter, so the rows must keep the order of the enum.
    static constexpr std::pair<std::string_view, std::string_view> wordsAndElements[] = {
        {"castle fort tower keep gate", "dark"},  {"forest wood grove", "nature"},       {"volcano ember lava", "fire"},
        {"ruins temple tomb chapel", "light"},    {"crystal cave mine ice", "chaos"},    {"village town harbor", "water"},
    };
    // The seed is made from the words and not from name.Hash. "illustration" and "isle" are left
    // out of it, so both pictures of a place arrive at the same sight.
    uint32_t seed = 0;
    for (size_t i = name.Words.size(); i-- > 0;) {                          // "EmberTower" is a tower
        auto& word = name.Words[i];
        for (size_t sight = 0; sight < std::size(wordsAndElements); sight++)
            if (HasWord(wordsAndElements[sight].first, word)) return Sight(sight);
        if (!HasWord("illustration isle", word)) seed = seed * 31 + HashOf(word);
    }
    Choices choices(seed);
    // The fallback is drawn before the tosses below, so it doesn't depend on which elements the
    // name has.
    int chance = choices.Below(int(std::size(wordsAndElements)));
    // Each element in the name gets one toss, in the order of the table, until one wins. If all
    // lose, the chance drawn above decides.
    for (size_t sight = 0; sight < std::size(wordsAndElements); sight++)
        if (name.Has(wordsAndElements[sight].second) && choices.OneIn(2)) return Sight(sight);
    return Sight(chance);
}


// Paints one landscape from back to front in units of its own, where y grows downwards, 0 is the
// top of the land and 100 its lower edge. The sky sets the horizon colour that Haze needs, and
// each ridge leaves its wave behind for Height, so the order of calls in Paint matters. All draws
// come from one row of choices, so one more draw changes what follows it.
class Scenery {
public:
    Scenery(Painter& painter, const PictureName& name) : painter(painter), tint(name.Tint), choices(name.Hash) {
        // The smaller scale wins, so the land is at least 84 units wide and the rest of the height
        // becomes sky. A canvas of 84 by 200 gets scale 1, width 84 and 100 units above the land;
        // one of 300 by 100 gets scale 1, width 300 and nothing above.
        scale = std::min(painter.Size().Y / 100, painter.Size().X / leastWidth);
        width = painter.Size().X / scale;
        above = painter.Size().Y / scale - 100;
    }
    void Paint(const PictureName& name);
private:
    // The move comes before the scaling because above is in land units: y = -above lands on the
    // upper edge of the canvas.
    void Fill(const Path& path, const Ink& ink) { painter.Fill(path.Moved({0, above}).Scaled({scale, scale}), ink); }
    Path Ridge(float level, float roughness, float length);
    float Height(float x) const;                                            // of the last ridge
    // Nearness 0 is the colour of the horizon and 1 the darkest tint. PaintSky must have set the
    // horizon before.
    Color Haze(float nearness) const { return Mix(horizon, Lighter(tint, -0.78f), nearness); }
    void PaintSky();
    void PaintCastle(Color color);
    void PaintForest(Color color);
    void PaintVolcano(Color color);
    void PaintRuins(Color color);
    void PaintCrystals(Color color);
    void PaintVillage(Color color);
    void PaintWater();

    Painter& painter;
    Color tint, horizon;
    Choices choices;
    static constexpr float leastWidth = 84;
    float scale, width, above;
    // The curve of the latest ridge. Its Length is 0 until Ridge has run, and Height divides by
    // it.
    struct Wave {
        float Level, Size, Length, Phase;
    } wave{};
};

float Scenery::Height(float x) const {
    float way = x / wave.Length * 2 * std::numbers::pi_v<float> + wave.Phase;
    // The three weights add up to 1, so the result stays within Size of Level. Since y grows
    // downwards, the minus makes positive sums into hilltops.
    return wave.Level - wave.Size * (std::sin(way) * 0.6f + std::sin(way * 2.3f + 1) * 0.3f + std::sin(way * 5.1f) * 0.1f);
}

// Makes a filled outline and, as a side effect, replaces the wave. Whatever calls Height
// afterwards stands on this ridge and no longer on the one before.
Path Scenery::Ridge(float level, float roughness, float length) {
    wave = {level, roughness, length, choices.Between(0, 6.28f)};
    Path path;
    // The outline goes one unit below the land and up to two beyond the right edge, so no gap
    // shows at the borders.
    path.Move({0, 101});
    for (float x = 0; x <= width + 2; x += 2) path.Line({x, Height(x)});
    return path.Line({width + 2, 101}).Close();
}

void Scenery::PaintSky() {
    bool night = choices.OneIn(2);
    // Night darkens both ends of the sky, and the horizon chosen here then tones all hills and
    // sights through Haze.
    Color high = Lighter(tint, night ? -0.72f : -0.42f);
    horizon = Lighter(tint, night ? 0.05f : 0.38f);
    Fill(Path::Box({{0, -above}, {width, 100 + above}}), {high, horizon});
    // The number of stars grows with the sky: 12 at width 84 with nothing above the land, 36 with
    // 100 units above it.
    if (night)
        for (int i = int(width * (1 + above / 50) / 7); i > 0; i--) {
            float size = choices.Between(0.2f, 0.6f);
            Fill(Path::Ellipse({choices.Between(0, width), choices.Between(-above, 45)}, {size, size}),
                 Faded(white, choices.Between(0.3f, 0.9f)));
        }
    // In upright formats the disc moves up by 0.4 of the extra sky, so it doesn't cling to the
    // hills.
    Vec2 sun{choices.Between(0.3f, 0.7f) * width, choices.Between(22, 38) - above * 0.4f};
    Color disc = Mix({1, 0.95f, 0.78f, 1}, tint, 0.08f);
    Fill(Path::Ellipse(sun, {34, 34}), Ink::Glow(Faded(disc, 0.4f), Faded(disc, 0)));
    Fill(Path::Ellipse(sun, {12, 12}), disc);
    // A faint spot makes the disc a moon at night.
    if (night) Fill(Path::Ellipse(sun + Vec2{4, -2}, {2.4f, 2}), Faded(Lighter(tint, -0.3f), 0.2f));
    for (int i = 0; i < 3; i++) {
        Vec2 cloud{choices.Between(0, width), choices.Between(10 - above * 0.6f, 46)};
        float length = choices.Between(14, 30);
        Fill(Path::Box({cloud, {length, 3}}, 1.5f), Faded(white, 0.16f));
        Fill(Path::Box({cloud + Vec2{length * 0.2f, -2.4f}, {length * 0.5f, 4}}, 2), Faded(white, 0.12f));
    }
}

// All three towers share one ground, 14 units below the ridge at x, so their feet don't follow the
// slope. The front ridge is painted over them later.
void Scenery::PaintCastle(Color color) {
    float x = choices.Between(0.45f, 0.75f) * width, ground = Height(x) + 14;
    auto tower = [&](float left, float top, float size) {
        Path path = Path::Box({{left, top}, {size, ground - top}});
        // Three teeth of 0.2 of the size with two gaps as wide fill the tower's breadth exactly.
        // They reach half a unit into the wall, which leaves no seam.
        for (float tooth = 0; tooth < 3; tooth++) path.Add(Path::Box({{left + tooth * size * 0.4f, top - 4}, {size * 0.2f, 4.5f}}));
        Fill(path, color);
        Fill(Path::Box({{left + size * 0.4f, top + 7}, {size * 0.2f, 5}}, 1), Color{1, 0.85f, 0.45f, 0.85f});
    };
    // The side towers overlap the middle one by 3 units, so the castle is one mass.
    tower(x, ground - 30, 22);
    tower(x - 10, ground - 46, 13);
    tower(x + 19, ground - 38, 11);
    std::vector<Vec2> flag{{x - 3.5f, ground - 60}, {x + 6, ground - 57}, {x - 3.5f, ground - 54}};
    Fill(Path::Polygon(flag), Lighter(tint, 0.35f));
    // The pole comes after the flag and covers its straight edge. It ends inside the middle tooth
    // of the left tower.
    Fill(Path::Box({{x - 4.2f, ground - 61}, {0.9f, 12}}), color);
}

void Scenery::PaintForest(Color color) {
    // Starts and ends beyond the borders, so that trees are cut by the edge instead of leaving it
    // bare.
    for (float x = choices.Between(-4, 4); x < width + 6; x += choices.Between(5, 11)) {
        float size = choices.Between(12, 26), ground = Height(x) + 3;
        // Three triangles from the tip down, each wider and starting inside the one before. With
        // size 20 they span 20 to 10.8, 14.8 to 5.6 and 10 to 0.8 above the ground; the upper ones
        // take a little more haze.
        for (float part : {0.0f, 0.26f, 0.5f}) {
            float half = size * (0.16f + part * 0.34f), top = ground - size * (1 - part);
            std::vector<Vec2> branch{{x, top}, {x + half, top + size * 0.46f}, {x - half, top + size * 0.46f}};
            Fill(Path::Polygon(branch), Mix(color, horizon, 0.12f * (0.6f - part)));
        }
    }
}

void Scenery::PaintVolcano(Color color) {
    // The mountain doesn't ask Height. Its foot at 92 is lower than the front ridge ever dips,
    // which is 80 + 5 = 85, so that ridge covers it.
    float x = choices.Between(0.4f, 0.7f) * width, top = choices.Between(34, 42);
    Path mountain;
    mountain.Move({x - 50, 92})
        .Curve({x - 22, 78}, {x - 9, top})
        .Line({x + 9, top})
        .Curve({x + 20, 76}, {x + 54, 92})
        .Line({x + 54, 101})
        .Line({x - 50, 101});
    Color lava{1, 0.72f, 0.3f, 1};
    // The glow is filled before the mountain, which hides its lower part and leaves light above
    // the crater.
    Fill(Path::Ellipse({x, top - 4}, {24, 22}), Ink::Glow(Faded(lava, 0.55f), Faded(lava, 0)));
    Fill(mountain.Close(), {color, Lighter(color, -0.25f)});
    Fill(Path::Ellipse({x, top}, {9, 1.8f}), lava);
    Path flow;
    // The stream goes down along its left edge and back up along its right one, from 6 units wide
    // at the crater to 5 at its end.
    flow.Move({x - 3, top}).Curve({x - 7, top + 12}, {x - 2, top + 22}).Curve({x + 2, top + 32}, {x - 4, top + 40}).Line({x + 1, top + 40});
    Fill(flow.Curve({x + 8, top + 30}, {x + 3, top + 20}).Curve({x - 1, top + 10}, {x + 3, top}).Close(), {lava, {0.93f, 0.35f, 0.2f, 1}});
}

void Scenery::PaintRuins(Color color) {
    float x = choices.Between(0.2f, 0.45f) * width;
    // Columns stand 12 apart, each on its own ground and broken at its own height.
    for (int i = 0; i < 5; i++, x += 12) {
        float height = choices.Between(22, 42), ground = Height(x) + 18;
        Fill(Path::Box({{x, ground - height}, {5, height}}), color);
        Fill(Path::Box({{x - 1.4f, ground - height - 2}, {7.8f, 2.8f}}, 0.6f), Lighter(color, 0.08f));
        if (i == 2)                                                         // an arch still stands
            for (Rect part :
                 {Rect{{x - 13.5f, ground - 52}, {20, 4}}, Rect{{x - 12, ground - 50}, {5, 50}}, Rect{{x, ground - 50}, {5, 50}}})
                Fill(Path::Box(part), color);
    }
}

void Scenery::PaintCrystals(Color color) {
    for (int i = 0; i < 7; i++) {
        float x = choices.Between(0.08f, 0.92f) * width, size = choices.Between(14, 34), lean = choices.Between(-16, 16),
              ground = Height(x) + 6;
        // Drawn at size 1 with the foot at the origin and the tip at y = -1. Scaling and turning
        // therefore keep the foot in place, and the move has to come last.
        Path crystal("M-0.16 0 L-0.2 -0.72 L0 -1 L0.2 -0.72 L0.16 0 Z"), face("M0 0 L0 -1 L0.2 -0.72 L0.16 0 Z");
        auto place = [&](const Path& path) { return path.Scaled({size, size}).Turned(lean).Moved({x, ground}); };
        Fill(place(crystal), {Lighter(tint, 0.45f), Mix(color, tint, 0.35f)});
        Fill(place(face), Faded(color, 0.4f));
    }
}

void Scenery::PaintVillage(Color color) {
    float x = choices.Between(0.15f, 0.4f) * width;
    for (int i = 0; i < 5; i++, x += choices.Between(10, 16)) {
        // For size 10 the eaves are 8 above the ground. The house starts half a unit above them,
        // under the roof, and ends 1.5 below the ground.
        float size = choices.Between(8, 12), ground = Height(x) + 4, wall = ground - size * 0.8f;
        std::vector<Vec2> roof{{x - size * 0.65f, wall}, {x, wall - size * 0.8f}, {x + size * 0.65f, wall}};
        Fill(Path::Box({{x - size / 2, wall - 0.5f}, {size, size}}), Lighter(color, 0.08f));
        Fill(Path::Polygon(roof), Mix(color, tint, 0.35f));
        Fill(Path::Box({{x - 1.2f, wall + size * 0.2f}, {2.4f, 3}}), Color{1, 0.85f, 0.45f, 0.95f});
    }
}

void Scenery::PaintWater() {
    // The water begins in nearly the colour of the horizon, like a reflected sky. Paint lays the
    // nearest ridge over its lower part as a shore.
    Fill(Path::Box({{0, 82}, {width, 19}}), {Mix(horizon, white, 0.12f), Lighter(tint, -0.5f)});
    for (int i = 0; i < int(width / 5); i++) {
        float length = choices.Between(4, 16);
        Fill(Path::Box({{choices.Between(-4, width), choices.Between(84, 99)}, {length, 0.8f}}, 0.4f),
             Faded(white, choices.Between(0.1f, 0.35f)));
    }
}

void Scenery::Paint(const PictureName& name) {
    PaintSky();
    Fill(Ridge(choices.Between(52, 60), choices.Between(8, 15), choices.Between(70, 130)), {Haze(0.3f), Haze(0.15f)});
    Fill(Ridge(choices.Between(66, 72), choices.Between(5, 10), choices.Between(60, 120)), {Haze(0.52f), Haze(0.36f)});
    // The sight stands on the second ridge, because that one set the wave last. Its haze of 0.76
    // is darker than the ridges on both sides of it, which sets it off.
    static constexpr void (Scenery::*sights[])(Color color) = {             // in the order of the names
        &Scenery::PaintCastle, &Scenery::PaintForest,   &Scenery::PaintVolcano,
        &Scenery::PaintRuins,  &Scenery::PaintCrystals, &Scenery::PaintVillage,
    };
    (this->*sights[size_t(SightOf(name))])(Haze(0.76f));
    Fill(Ridge(choices.Between(77, 80), choices.Between(3, 5), choices.Between(70, 140)),
         {Haze(0.66f), Haze(0.56f)});                                       // hides what it stands on
    // A name with "water" skips the draw, so the choices for the last ridge then start one step
    // earlier.
    if (name.Has("water") || choices.OneIn(4)) PaintWater();
    Fill(Ridge(choices.Between(88, 92), 4, choices.Between(80, 150)), {Haze(0.9f), Haze(1)});
}

void PaintLandscape(Painter& painter, const PictureName& name) { Scenery(painter, name).Paint(name); }

}

// Small signs: elements, currencies, buttons, runes, emblems, lights.
#include "art/drawings.h"
#include "platform/draw/face.h"
#include "art/pictures.h"

#include <algorithm>
#include <cmath>
#include <numbers>
#include <optional>

namespace Qor::Art {

using namespace Platform;

static constexpr float side = 100;                                          // of the square on which the art lies

// Where an icon lies: the largest square in the middle, less room for its dark edge.
struct Spot {
    // A picture of 100 by 60 has a room of 60, so Edge is clamped to 2, Scale is (60 - 4) / 100 =
    // 0.56, and the square of 56 starts at (22, 2). Without taking off both edges first, the dark
    // line would run over the border.
    explicit Spot(const Painter& painter) {
        Vec2 size = painter.Size();
        float room = std::min(size.X, size.Y);
        Edge = std::clamp(room / 20, 1.0f, 2.0f);
        Scale = (room - 2 * Edge) / side;
        At = (size - Vec2{side, side} * Scale) * 0.5f;
    }
    Path Place(const Path& path) const { return path.Scaled({Scale, Scale}).Moved(At); }
    Vec2 At;
    float Scale, Edge;
};

static constexpr Color rim{0.06f, 0.07f, 0.14f, 0.85f};

// Expects an outline already placed on the painter, since spot gives only the width of the edge
// here. The line goes first: half of it lies inside the shape and is covered by the fill, which
// leaves one Edge showing around it.
static void PaintShape(Painter& painter, const Spot& spot, const Path& outline, Color tint) {
    Path own = outline;
    painter.Draw(own.Close(), 2 * spot.Edge, rim);
    painter.Fill(own, {Lighter(tint, 0.25f), Lighter(tint, -0.18f)});
}

// --- things and signs ---------------------------------------------------------------------------------------------------

static void PaintDrawing(Painter& painter, const Drawing& drawing, Color tint) {
    Spot spot(painter);
    for (auto& part : drawing.Parts) {
        Path path = spot.Place(Path(part.Path));
        // The first part is the silhouette and gets the dark edge; its own Pen and Tone are
        // ignored. It is known by its address, so the loop has to go by reference.
        if (&part == &drawing.Parts.front()) PaintShape(painter, spot, path, tint);
        else if (part.Pen > 0) painter.Draw(path, part.Pen * spot.Scale, Lighter(tint, part.Tone));
        else painter.Fill(path, Lighter(tint, part.Tone));
    }
}

static void PaintSign(Painter& painter, char32_t character, Color tint) {
    Spot spot(painter);
    auto& face = Face::Signs(true);
    Path sign = face.Outline(face.Find(character), 200);
    Rect bounds = sign.Bounds();
    // Makes the longer side of the character 100 and keeps its proportions: bounds of 80 by 160
    // give 0.625 and thus 50 by 100.
    float fit = side / std::max(bounds.Size.X, bounds.Size.Y);
    PaintShape(painter, spot, spot.Place(sign.Moved(-bounds.Center()).Scaled({fit, fit}).Moved({side / 2, side / 2})), tint);
}

// Drawings win over signs, and within each list the first entry with the word wins. False means
// that nothing was painted, which lets PaintIcon try another word.
static bool PaintWord(Painter& painter, std::string_view word, Color tint) {
    for (auto& drawing : Drawings())
        if (HasWord(drawing.Words, word)) return PaintDrawing(painter, drawing, tint), true;
    for (auto& sign : Signs())
        if (HasWord(sign.Words, word)) return PaintSign(painter, sign.Character, tint), true;
    return false;
}

// "3StarsIcon": so many.
static void PaintStars(Painter& painter, int count, Color tint) {
    static constexpr Vec2 middle{50, 52};
    float radius = count == 2 ? 26 : 28;
    Spot spot(painter);
    for (int i = 0; i < count; i++) {
        // Y points down, so a quarter turn back puts the first star at the top: three stars stand
        // at -90, 30 and 150 degrees. Two start at 0 degrees instead and stand side by side.
        float angle = 2 * std::numbers::pi_v<float> * (float(i) / float(count) - (count == 2 ? 0 : 0.25f));
        Vec2 at = middle + Vec2{std::cos(angle), std::sin(angle)} * 25;
        PaintShape(painter, spot, spot.Place(Path::Star(at, radius, radius * 0.45f, 5)), tint);
    }
}

// --- runes: stone, sign, quality ------------------------------------------------------------------------------------------

// The sign belongs to the set, which is the last word: it is the same on stones of all colours.
static Path RuneSignOf(const PictureName& name) {
    std::string_view set;
    for (auto& word : name.Words)
        if (!HasWord("rune icon", word)) set = word;
    // The hash gives the same set the same sign again; changing the number of signs can give sets
    // other ones.
    return Path(RuneSigns()[size_t(Choices(HashOf(set)).Below(int(RuneSigns().size())))]);
}

// Its outline tells the place for which it is.
static void PaintStone(Painter& painter, const Spot& spot, size_t place, Color tint) {
    // A place past the last stone falls back to the first outline.
    Path stone(RuneStones()[place < RuneStones().size() ? place : 0]);
    Vec2 middle{side / 2, side / 2};
    PaintShape(painter, spot, spot.Place(stone), tint);
    painter.Draw(spot.Place(stone.Moved(-middle).Scaled({0.8f, 0.8f}).Moved(middle)), 3 * spot.Scale, Lighter(tint, 0.45f));
}

static void PaintQuality(Painter& painter, const PictureName& name) {
    static constexpr std::string_view qualities[] = {"poor", "good", "superior", "excellent", "masterwork"};
    static constexpr Color gold{1, 212 / 255.0f, 107 / 255.0f, 1};
    auto found = std::ranges::find_if(qualities, [&](auto word) { return name.Has(word); });
    // The position in the list gives the number of points, so the order of qualities matters;
    // without one of these words it is one point.
    int points = found == std::end(qualities) ? 1 : int(found - qualities) + 1;
    Vec2 size = painter.Size();
    float step = std::min(size.X / float(std::size(qualities)), size.Y), radius = step * 0.36f;
    for (int i = 0; i < points; i++) {
        // Centres the row: three points on a picture of 100 by 30 have a step of 20 and lie at x =
        // 30, 50 and 70. Radius and half the edge line make 0.46 of a step, so neighbours don't
        // touch.
        Path point = Path::Ellipse({size.X / 2 + (float(i) - float(points - 1) / 2) * step, size.Y / 2}, {radius, radius});
        painter.Draw(point, step * 0.2f, rim);
        painter.Fill(point, gold);
    }
}

static void PaintRune(Painter& painter, const PictureName& name) {
    if (name.Has("quality")) return PaintQuality(painter, name);
    Spot spot(painter);
    bool signOnly = name.Words.size() > 2 && name.Words[0] == "rune" && name.Words[1] == "icon";
    std::optional<size_t> place;                                            // of the bare stone
    for (auto& word : name.Words)
        if (auto number = TryParseNumber<size_t>(word)) place = number;
    if (!signOnly) PaintStone(painter, spot, place.value_or(0), name.Tint);
    // A number asks for the bare stone of that place, so no sign follows. Without a number the
    // stone has the first outline and carries the sign.
    if (place) return;
    Path sign = spot.Place(RuneSignOf(name));
    if (signOnly) painter.Draw(sign, 8 * spot.Scale + 2 * spot.Edge, rim);
    painter.Draw(sign, 8 * spot.Scale, signOnly ? white : Lighter(name.Tint, -0.72f));
}

// --- what a name shows ----------------------------------------------------------------------------------------------------

bool PaintIcon(Painter& painter, const PictureName& name) {
    // Elements and currencies tell only the colour where another word names the thing: "FireRune", "Gold_Key", "ChaosEnergy".
    static constexpr std::string_view elements = "fire water nature light dark chaos", currencies = "gold gem energy honor";
    if (name.Has("rune") && !name.Has("shard")) return PaintRune(painter, name), true;
    if (name.Has("result")) return PaintWord(painter, name.Has("loss") ? "death" : name.Has("defence") ? "shield" : "battle", name.Tint);
    // One star, or a name without a leading number, falls through to the search by words.
    if (name.Has("stars"))
        if (int count = TryParseNumber<int>(name.Words.front()).value_or(1); count > 1) return PaintStars(painter, count, name.Tint), true;
    if (name.Has("background")) return PaintWord(painter, "medal", name.Tint);      // behind a rank
    if (name.Has("small")) return PaintWord(painter, "vial", name.Tint);
    if (name.Has("large")) return PaintWord(painter, "potion", name.Tint);
    auto rank = [](const std::string& word) { return HasWord(elements, word) ? 2 : HasWord(currencies, word) ? 1 : 0; };
    // Three passes: words that are neither element nor currency, then currencies, then elements.
    // For "Gold_Key" the key is tried first, and gold only if no picture has that word.
    for (int wanted : {0, 1, 2})
        for (auto& word : name.Words)
            if (rank(word) == wanted && PaintWord(painter, word, name.Tint)) return true;
    return false;
}

// Guilds choose a cloth and a sign by their numbers.
void PaintEmblem(Painter& painter, const PictureName& name) {
    static constexpr uint32_t thread = 0xfae6ad, seam = 0xf5cc6b;
    int number = 1;
    for (auto& word : name.Words) number = TryParseNumber<int>(word).value_or(number);
    // The last number in the name counts. Numbers start at 1 and go round: with ten emblems, 11
    // would give the first again. Zero and negative numbers also give the first.
    auto& emblem = Emblems()[size_t(std::max(number - 1, 0)) % Emblems().size()];
    if (name.Has("icon")) {
        PaintWord(painter, emblem.Sign, FromRgb(thread));
        return;
    }
    Spot spot(painter);
    Path cloth(emblem.Cloth);
    Vec2 middle{side / 2, side / 2};
    PaintShape(painter, spot, spot.Place(cloth), FromRgb(emblem.Dye));
    painter.Draw(spot.Place(cloth.Moved(-middle).Scaled({0.86f, 0.86f}).Moved(middle)), 3.5f * spot.Scale, FromRgb(seam));
}

// --- lights ---------------------------------------------------------------------------------------------------------------

static void PaintFlame(Painter& painter, Color tint) {
    Path tongue("M50 14 C53 28 66 40 66 58 C66 72 59 80 50 80 C41 80 34 72 34 58 "
                "C34 48 40 44 43 34 C46 38 48 40 49 44 C52 34 52 24 50 14 Z");
    Vec2 size = painter.Size() * (1 / side);
    // Scaled about the foot at (50, 80), so all three tongues rise from one point: at 0.42 the tip
    // moves from y = 14 to about 52. The last scaling stretches them to the picture's own format,
    // unlike Spot.
    auto place = [&](float part) { return tongue.Moved({-50, -80}).Scaled({part, part}).Moved({50, 80}).Scaled(size); };
    painter.Fill(place(1), {Mix(tint, {1, 0.62f, 0.2f, 1}, 0.5f), {1, 0.66f, 0.25f, 1}});
    painter.Fill(place(0.72f), {{1, 0.75f, 0.3f, 1}, {1, 0.9f, 0.5f, 1}});
    painter.Fill(place(0.42f), Color{1, 0.98f, 0.82f, 1});
}

// Light shapes fill their place, whatever its format, and shine a little beyond themselves.
static void PaintLight(Painter& painter, const LightShape& shape, Color tint) {
    static constexpr float part = 0.84f, reach = 0.08f;
    Vec2 size = painter.Size();
    // Leaves 0.08 of the size free on each side for the shadow: on 200 by 50 the shape is scaled
    // to a square of art 168 by 42, and the shadow's reach of 4 equals the margin above and below.
    Path path = Path(shape.Path).Moved({-side / 2, -side / 2}).Scaled(size * (part / side)).Moved(size * 0.5f);
    Color bright = Lighter(tint, 0.7f);
    bool fades = shape.Word == "rays";                                      // from their middle outwards
    auto ink = [&](Color color) { return fades ? Ink::Glow(color, Faded(tint, 0)) : Ink(color); };
    painter.Shadow(path, std::min(size.X, size.Y) * reach, ink(tint));
    painter.Fill(path, ink(bright));
}

void PaintGlow(Painter& painter, const PictureName& name) {
    // The first shape named wins and ends the method, so the round glow and the flame are left for
    // names without one.
    for (auto& shape : LightShapes())
        if (name.Has(shape.Word)) return PaintLight(painter, shape, name.Tint);
    Vec2 middle = painter.Size() * 0.5f;
    painter.Fill(Path::Ellipse(middle, middle), Ink::Glow(Faded(Lighter(name.Tint, 0.3f), 0.8f), Faded(name.Tint, 0)));
    if (name.Has("flame")) PaintFlame(painter, name.Tint);
}

// --- what has no picture --------------------------------------------------------------------------------------------------

void PaintInitials(Painter& painter, const PictureName& name) {
    Vec2 size = painter.Size();
    float side = std::min(size.X, size.Y), pen = std::clamp(side / 24, 1.0f, 2.0f);
    // Moved in by half the pen, so that the outer half of the line stays in the picture.
    Rect tile{{pen / 2, pen / 2}, size - Vec2{pen, pen}};
    Path outline = Path::Box(tile, side / 6);
    painter.Fill(outline, {Lighter(name.Tint, -0.25f), Lighter(name.Tint, -0.55f)});
    painter.Draw(outline, pen, Lighter(name.Tint, 0.15f));
    std::string initials;
    for (size_t i = 0; i < name.Words.size() && i < 2; i++) {
        std::string_view word = name.Words[i];
        size_t length = word.size();
        // Taking a character shortens the view, and the difference in length is the number of its
        // bytes, so a character of several bytes is kept whole.
        TakeCharacter(word);
        initials += name.Words[i].substr(0, length - word.size());
    }
    for (char& c : initials)
        if (c >= 'a' && c <= 'z') c = char(c - 32);
    Font font{side * 0.44f, true};
    painter.Write(initials, font, {(size.X - TextWidth(initials, font)) / 2, size.Y / 2 + font.Size * 0.365f}, Color{1, 1, 1, 1}, pen / 2);
}

}

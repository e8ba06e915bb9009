// Small signs: elements, currencies, buttons.
#include "platform/draw/face.h"
#include "platform/draw/pictures.h"

#include <algorithm>

namespace Qor::Platform {

static constexpr float side = 100;                                          // the outlines below are drawn on a square of this size

// For the first part of a drawing neither Tone nor Pen has an effect, because PaintDrawing hands
// its path to PaintShape with the plain tint.
struct Part {
    std::string_view Path;
    float Tone;                                                             // of the icon's colour: above 0 towards white, below towards black
    float Pen = 0;                                                          // drawn along the path with this thickness instead of filled
};
// Parts are painted in their order, later ones over earlier ones. There must be at least one,
// since PaintDrawing takes the front without asking.
struct Drawing {
    std::string_view Word;
    std::vector<Part> Parts;                                                // the first one is the whole outline
};

// Made at the first call and kept. Two pictures are listed under two words each: "fire" and "dark"
// are among the colourful words and give way to other words in a name, while "flame" and "moon"
// have the same outlines and do not give way.
static const std::vector<Drawing>& Drawings() {
    static const std::vector<Drawing> drawings{
        {"water", {{"M50 5 C50 5 82 44 82 65 C82 83 68 95 50 95 C32 95 18 83 18 65 C18 44 50 5 50 5 Z", 0},
                   {"M32 63 C32 73 38 81 47 83", 0.6f, 7}}},
        {"fire", {{"M54 3 C57 24 84 38 84 65 C84 83 69 96 50 96 C31 96 16 83 16 65 C16 50 26 43 30 28 C37 34 41 41 42 48 C51 38 56 22 54 3 Z", 0},
                  {"M52 50 C56 62 68 66 68 78 C68 87 60 92 50 92 C40 92 32 87 32 78 C32 68 47 64 52 50 Z", 0.55f}}},
        {"nature", {{"M14 82 C4 44 34 12 92 8 C96 64 62 96 26 84 L14 94 Z", 0}, {"M20 86 C34 66 50 48 70 32", -0.35f, 5},
                    {"M44 56 L44 38 M56 45 L72 46", -0.35f, 4}}},
        {"energy", {{"M60 3 L17 56 L45 56 L36 97 L83 39 L54 39 Z", 0}, {"M54 15 L28 50", 0.6f, 5}}},
        {"gold", {{"O50 50 44", 0}, {"O50 50 33", -0.28f}, {"O50 50 28", 0.12f}, {"M50 33 L55 45 L67 50 L55 55 L50 67 L45 55 L33 50 L45 45 Z", 0.65f}}},
        {"gem", {{"M26 12 L74 12 L96 39 L50 92 L4 39 Z", 0}, {"M26 12 L74 12 L66 39 L34 39 Z", 0.5f}, {"M4 39 L34 39 L50 92 Z", -0.12f},
                 {"M66 39 L96 39 L50 92 Z", -0.3f}, {"M34 39 L66 39 L50 92 Z", 0.22f}}},
        {"chest", {{"M8 48 C8 24 20 15 34 15 L66 15 C80 15 92 24 92 48 L92 86 L8 86 Z", 0}, {"M8 50 L92 50 L92 86 L8 86 Z", -0.22f},
                   {"M8 49 L92 49", -0.6f, 5}, {"M24 17 L24 85 M76 17 L76 85", 0.42f, 7}, {"M41 41 L59 41 L59 61 L50 68 L41 61 Z", 0.7f}, {"O50 53 4", -0.7f}}},
        {"ticket", {{"M5 26 L95 26 L95 41 C84 41 84 59 95 59 L95 74 L5 74 L5 59 C16 59 16 41 5 41 Z", 0},
                    {"M33 33 L33 35 M33 44 L33 46 M33 54 L33 56 M33 65 L33 67", -0.55f, 5},
                    {"M63 35 L67 45 L77 50 L67 55 L63 65 L59 55 L49 50 L59 45 Z", 0.6f}}},
        {"lock", {{"M28 46 L28 30 C28 15 38 8 50 8 C62 8 72 15 72 30 L72 46 L84 46 L84 94 L16 94 L16 46 Z M41 46 L59 46 L59 31 C59 24 56 20 50 20 C44 20 41 24 41 31 Z", 0},
                  {"O50 66 7", -0.7f}, {"M50 68 L50 80", -0.7f, 7}}},
        {"shield", {{"M50 4 C62 14 76 17 90 17 C90 56 79 83 50 96 C21 83 10 56 10 17 C24 17 38 14 50 4 Z", 0},
                    {"M50 15 C60 22 70 25 80 26 C79 55 71 74 50 85 Z", -0.22f}, {"M50 15 C40 22 30 25 20 26 C21 55 29 74 50 85 Z", 0.3f}}},
        {"shard", {{"M56 4 L82 34 L68 92 L36 96 L18 58 Z", 0}, {"M56 4 L82 34 L54 44 Z", 0.5f}, {"M56 4 L54 44 L18 58 Z", 0.25f}, {"M54 44 L82 34 L68 92 Z", -0.3f}}},
        {"key", {{"M30 8 C48 8 56 22 52 36 L90 74 L90 92 L72 92 L72 80 L60 80 L60 68 L48 68 L38 56 C20 60 6 48 6 32 C6 18 16 8 30 8 Z M28 24 C24 24 21 27 21 31 C21 35 24 38 28 38 C32 38 35 35 35 31 C35 27 32 24 28 24 Z", 0},
                 {"M48 44 L82 78", 0.5f, 4}}},
        {"scroll", {{"M22 10 L84 10 C94 10 94 28 84 28 L78 28 L78 90 L16 90 C6 90 6 72 16 72 L22 72 Z", 0}, {"M16 72 L70 72 C62 76 62 88 70 90 L16 90 C6 90 6 72 16 72 Z", -0.25f},
                    {"M34 28 L66 28 M34 41 L66 41 M34 54 L56 54", -0.5f, 5}}},
        {"trophy", {{"M24 8 L76 8 L76 18 L94 18 C94 40 84 50 70 52 C66 60 60 64 56 65 L56 78 L72 80 L72 94 L28 94 L28 80 L44 78 L44 65 C40 64 34 60 30 52 C16 50 6 40 6 18 L24 18 Z M15 26 C16 34 20 40 26 42 L24 26 Z M85 26 L76 26 L74 42 C80 40 84 34 85 26 Z", 0},
                    {"M36 16 L36 36 C37 44 39 50 43 54", 0.65f, 6}}},
        {"dark", {{"M62 5 C36 6 16 26 16 51 C16 76 36 96 61 96 C74 96 85 90 92 81 C68 84 48 70 46 48 C45 30 52 14 62 5 Z", 0}, {"M30 40 C27 52 31 66 40 75", 0.5f, 5}}},
        {"potion", {{"M36 5 L64 5 L64 15 L60 15 L60 34 C76 40 87 54 87 68 C87 85 73 96 50 96 C27 96 13 85 13 68 C13 54 24 40 40 34 L40 15 L36 15 Z", 0},
                    {"M40 15 L60 15 L60 34 C70 38 77 45 81 53 L19 53 C23 45 30 38 40 34 Z", 0.62f}, {"M28 66 C28 76 34 83 42 86", 0.6f, 5}, {"O60 68 4", 0.5f}, {"O68 78 3", 0.5f}}},
        {"clock", {{"O50 50 44", 0}, {"O50 50 34", 0.75f}, {"M50 28 L50 50 L64 60", -0.65f, 7}}},
        {"search", {{"M42 8 C61 8 76 23 76 42 C76 49 74 55 71 60 L94 83 L83 94 L60 71 C55 74 49 76 42 76 C23 76 8 61 8 42 C8 23 23 8 42 8 Z M42 23 C31 23 23 31 23 42 C23 53 31 61 42 61 C53 61 61 53 61 42 C61 31 53 23 42 23 Z", 0}}},
        {"flame", {{"M54 3 C57 24 84 38 84 65 C84 83 69 96 50 96 C31 96 16 83 16 65 C16 50 26 43 30 28 C37 34 41 41 42 48 C51 38 56 22 54 3 Z", 0},
                   {"M52 50 C56 62 68 66 68 78 C68 87 60 92 50 92 C40 92 32 87 32 78 C32 68 47 64 52 50 Z", 0.55f}}},
        {"moon", {{"M62 5 C36 6 16 26 16 51 C16 76 36 96 61 96 C74 96 85 90 92 81 C68 84 48 70 46 48 C45 30 52 14 62 5 Z", 0}, {"M30 40 C27 52 31 66 40 75", 0.5f, 5}}},
        {"sun", {{"M50 2 L59 22 L77 10 L75 32 L97 34 L82 50 L97 66 L75 68 L77 90 L59 78 L50 98 L41 78 L23 90 L25 68 L3 66 L18 50 L3 34 L25 32 L23 10 L41 22 Z", 0},
                 {"O50 50 20", 0.55f}}},
        {"flying", {{"M6 20 C34 22 60 12 94 6 C92 24 86 34 74 40 C76 50 68 58 56 60 C56 70 44 78 30 76 C26 86 16 92 8 94 C14 74 10 44 6 20 Z", 0},
                    {"M20 74 C34 54 50 38 76 24", -0.4f, 4}, {"M36 56 L56 58 M50 42 L72 40", -0.4f, 4}}},
        {"piece", {{"M10 28 L36 28 C32 8 62 8 58 28 L84 28 L84 50 C64 46 64 76 84 72 L84 92 L10 92 Z", 0}, {"M18 36 L44 36", 0.5f, 5}}},
        {"slash", {{"M2 88 C30 66 66 40 98 6 C80 50 40 82 2 88 Z", 0}, {"M20 80 C46 66 70 46 88 22", 0.8f, 3}}},
        {"plus", {{"M40 10 L60 10 L60 40 L90 40 L90 60 L60 60 L60 90 L40 90 L40 60 L10 60 L10 40 L40 40 Z", 0}}},
        {"minus", {{"M10 40 L90 40 L90 60 L10 60 Z", 0}}},
    };
    return drawings;
}

struct SignOf {
    std::string_view Word;
    char32_t Character;
};
// PaintSign looks these characters up in the bold face of Face::Signs alone, without the search
// through other faces that Writing does. A new entry therefore needs a character which that very
// font has.
static constexpr SignOf signs[] = {
    {"star", 0x2605}, {"heart", 0x2665}, {"health", 0x2665}, {"melee", 0x2694}, {"settings", 0x2699}, {"check", 0x2714},
    {"close", 0x2716}, {"boss", 0x2620}, {"left", 0x25C0}, {"right", 0x25B6}, {"up", 0x25B2}, {"down", 0x25BC}, {"menu", 0x2630},
    {"mail", 0x2709}, {"guild", 0x2691}, {"light", 0x2600}, {"chaos", 0x2748}, {"spell", 0x2726}, 
    {"replay", 0x21BB}, {"info", 0x2139}, {"ranged", 0x27B3}, {"poison", 0x2623}, {"hero", 0x265E}, {"frost", 0x2744},
};


// Where an icon lies: the largest square in the middle, less room for its dark edge.
struct Spot {
    // For a painter of 48 by 40 the room is 40, the edge 2 and the scale 0.36. The square is then
    // 36 wide and begins at (6, 2), which leaves just the edge free above and below.
    explicit Spot(const Painter& painter) {
        Vec2 size = painter.Size();
        float room = std::min(size.X, size.Y);
        Edge = std::clamp(room / 20, 1.0f, 2.0f);
        Scale = (room - 2 * Edge) / side;
        At = (size - Vec2{side, side} * Scale) * 0.5f;
    }
    // Scaling comes first, as At is already in the painter's units.
    Path Place(const Path& path) const { return path.Scaled({Scale, Scale}).Moved(At); }
    Vec2 At;
    float Scale, Edge;
};

static constexpr Color rim{0.06f, 0.07f, 0.14f, 0.85f};

static void PaintShape(Painter& painter, const Spot& spot, const Path& outline, Color tint) {
    // Works on a copy, as the caller's outline is constant and Close is called on it.
    Path own = outline;
    // The line runs along the middle of the outline, so half of its width, one Edge, lies outside,
    // which is the room that Spot has left. The fill comes afterwards and covers the inner half.
    painter.Draw(own.Close(), 2 * spot.Edge, rim);
    painter.Fill(own, {Lighter(tint, 0.25f), Lighter(tint, -0.18f)});
}

static void PaintDrawing(Painter& painter, const Drawing& drawing, Color tint) {
    Spot spot(painter);
    for (auto& part : drawing.Parts) {
        Path path = spot.Place(Path(part.Path));
        // The first part is recognised by its address, so the loop has to go by reference; a copy
        // would never be equal to the front.
        if (&part == &drawing.Parts.front()) PaintShape(painter, spot, path, tint);
        else if (part.Pen > 0) painter.Draw(path, part.Pen * spot.Scale, Lighter(tint, part.Tone));
        else painter.Fill(path, Lighter(tint, part.Tone));
    }
}

static void PaintSign(Painter& painter, char32_t character, Color tint) {
    Spot spot(painter);
    auto& face = Face::Signs(true);
    // 200 is only a working size, because the fit below takes it out again. As it is the same for
    // each sign, the face rarely has to change its size.
    Path sign = face.Outline(face.Find(character), 200);
    Rect bounds = sign.Bounds();
    // The longer side is stretched to 100 and the other keeps its proportion: 150 by 120 becomes
    // 100 by 80.
    float fit = side / std::max(bounds.Size.X, bounds.Size.Y);
    // The centre is moved to the origin before scaling, so that it stays in place, and then to the
    // middle of the square.
    PaintShape(painter, spot, spot.Place(sign.Moved(-bounds.Center()).Scaled({fit, fit}).Moved({side / 2, side / 2})), tint);
}

// A stone with one of many signs, so that runes are told apart.
static void PaintRune(Painter& painter, const PictureName& name) {
    // All of them keep between 32 and 68 across and between 26 and 76 down, which leaves them
    // clear of the ring that PaintRune draws further out. A new carving should stay within that
    // space.
    static constexpr std::string_view carvings[] = {
        "M42 26 L42 76 M42 32 L62 26 M42 48 L60 42", "M38 76 L38 26 L62 42 L62 76",   "M42 26 L42 76 M42 38 L60 50 L42 62",     "M42 26 L42 76 M42 28 L62 42 M42 44 L62 58",
        "M40 76 L40 26 L62 36 L42 50 L64 76",        "M62 30 L38 51 L62 72",          "M34 28 L66 74 M66 28 L34 74",            "M40 26 L40 62 L62 46 M40 62 L40 76",
        "M36 26 L36 76 M64 26 L64 76 M36 42 L64 58", "M50 26 L50 76 M36 42 L64 58",   "M50 26 L50 76 M32 42 L50 26 L68 42",     "M38 30 L62 46 L38 58 L62 74",
    };
    Spot spot(painter);
    PaintShape(painter, spot, spot.Place(Path("M50 3 L91 26 L91 74 L50 97 L9 74 L9 26 Z")), name.Tint);
    painter.Draw(spot.Place(Path("M50 13 L82 31 L82 69 L50 87 L18 69 L18 31 Z")), 3 * spot.Scale, Lighter(name.Tint, 0.45f));
    // The name's hash chooses the carving, so a rune looks the same each time it is painted. With
    // twelve carvings, different names can still share one; the tint may then tell them apart.
    painter.Draw(spot.Place(Path(Choices(name.Hash).Of(carvings))), 8 * spot.Scale, Lighter(name.Tint, -0.72f));
}

// Other words for the same things.
static constexpr std::pair<std::string_view, std::string_view> aliases[] = {
    {"strike", "melee"}, {"fury", "melee"}, {"might", "melee"}, {"attack", "melee"}, {"battle", "melee"}, {"volley", "ranged"}, {"focus", "ranged"},
    {"piercing", "ranged"}, {"guard", "shield"}, {"armored", "shield"}, {"armour", "shield"}, {"defence", "shield"}, {"blocking", "shield"},
    {"immune", "shield"}, {"resistance", "shield"}, {"mend", "heart"}, {"heal", "heart"}, {"healer", "heart"}, {"healing", "heart"},
    {"grace", "heart"}, {"vigour", "heart"}, {"regeneration", "heart"}, {"recovery", "heart"}, {"curse", "boss"}, {"cursed", "boss"}, {"cursing", "boss"},
    {"undead", "boss"}, {"death", "boss"}, {"freeze", "frost"}, {"frozen", "frost"}, {"ice", "frost"}, {"burning", "flame"}, {"poisoned", "poison"},
    {"acid", "poison"}, {"magical", "spell"}, {"caster", "spell"}, {"ability", "spell"}, {"shadow", "moon"}, {"night", "moon"}, {"divine", "sun"},
    {"fortune", "star"}, {"skill", "star"}, {"league", "trophy"}, {"honor", "trophy"}, {"milestone", "trophy"}, {"event", "clock"}, {"timer", "clock"},
    {"mechanical", "settings"}, {"party", "hero"}, {"player", "hero"}, {"friend", "hero"}, {"wing", "flying"}, {"feather", "flying"},
};
// Elements and currencies tell only the colour where another word names the thing: "FireRune", "Gold_Key".
static constexpr std::string_view colourful[] = {"fire", "water", "nature", "light", "dark", "chaos", "gold", "gem", "energy"};

// Paints the picture for one word, if there is one, and says whether it did. Nothing is painted
// before a match is found, so after false the next word starts on an untouched painter.
static bool PaintWord(Painter& painter, const PictureName& name, std::string_view word) {
    // The loop goes on after a replacement, with the new word. That does no harm as long as no
    // word on the right of the table also stands on its left. "ice" becomes "frost", which is then
    // found among the signs.
    for (auto& [alias, known] : aliases)
        if (IsWord(word, alias)) word = known;
    // Runes need the whole name and not just the word, as its hash chooses the carving.
    if (IsWord(word, "rune")) return PaintRune(painter, name), true;
    for (auto& drawing : Drawings())
        if (IsWord(word, drawing.Word)) return PaintDrawing(painter, drawing, name.Tint), true;
    for (auto& sign : signs)
        if (IsWord(word, sign.Word)) return PaintSign(painter, sign.Character, name.Tint), true;
    return false;
}

// Returns false without having painted when no word of the name is known, which leaves the caller
// free to paint something else, such as the initials.
bool PaintIcon(Painter& painter, const PictureName& name) {
    auto isColourful = [](std::string_view word) {
        return std::ranges::any_of(colourful, [&](std::string_view known) { return IsWord(word, known); });
    };
    // The first round tries the words that name things, the second those that mostly give a
    // colour. "FireRune" skips "fire" and paints the rune at once. With an unknown word beside
    // "fire", the first round finds nothing and the second paints the fire.
    for (bool things : {true, false})
        for (auto& word : name.Words)
            if (isColourful(word) != things && PaintWord(painter, name, word)) return true;
    return false;
}

void PaintGlow(Painter& painter, const PictureName& name) {
    Vec2 middle = painter.Size() * 0.5f;
    // The ellipse touches all four sides, and the colour has faded to nothing there, so no border
    // is seen.
    painter.Fill(Path::Ellipse(middle, middle), Ink::Glow(Faded(Lighter(name.Tint, 0.3f), 0.8f), Faded(name.Tint, 0)));
    if (!name.Has("flame")) return;
    Path tongue("M50 14 C53 28 66 40 66 58 C66 72 59 80 50 80 C41 80 34 72 34 58 C34 48 40 44 43 34 C46 38 48 40 49 44 C52 34 52 24 50 14 Z");
    Vec2 size = painter.Size() * (1 / side);
    // The flame shrinks towards its foot at (50, 80), so that the three tongues share one base.
    // With 0.42 the tip moves from 14 down to 80 - 66 * 0.42, about 52. The last step stretches
    // the square of 100 to the painter's width and height separately.
    auto place = [&](float part) { return tongue.Moved({-50, -80}).Scaled({part, part}).Moved({50, 80}).Scaled(size); };
    // From the largest to the smallest, since each covers the middle of the one before. Only the
    // outermost takes on some of the name's tint.
    painter.Fill(place(1), {Mix(name.Tint, {1, 0.62f, 0.2f, 1}, 0.5f), {1, 0.66f, 0.25f, 1}});
    painter.Fill(place(0.72f), {{1, 0.75f, 0.3f, 1}, {1, 0.9f, 0.5f, 1}});
    painter.Fill(place(0.42f), Color{1, 0.98f, 0.82f, 1});
}

void PaintInitials(Painter& painter, const PictureName& name) {
    Vec2 size = painter.Size();
    // This side is the painter's shorter one and hides the constant of the same name, so the sums
    // below are in the painter's units and not on the square of 100.
    float side = std::min(size.X, size.Y), pen = std::clamp(side / 24, 1.0f, 2.0f);
    // Moved in by half the pen, so that the line around the tile is not cut off: at 48 the pen is
    // 2 and the tile reaches from 1 to 47.
    Rect tile{{pen / 2, pen / 2}, size - Vec2{pen, pen}};
    Path outline = Path::Box(tile, side / 6);
    painter.Fill(outline, {Lighter(name.Tint, -0.25f), Lighter(name.Tint, -0.55f)});
    painter.Draw(outline, pen, Lighter(name.Tint, 0.15f));
    std::string initials;
    for (size_t i = 0; i < name.Words.size() && i < 2; i++) {
        std::string_view word = name.Words[i];
        size_t length = word.size();
        // Shortens only the local view; the difference in length tells how many bytes the first
        // character has. In "été" that is 2 of 5, so a character is never cut in half. An empty
        // word adds nothing.
        TakeCharacter(word);
        initials += name.Words[i].substr(0, length - word.size());
    }
    for (char& c : initials)
        if (c >= 'a' && c <= 'z') c = char(c - 32);
    Font font{side * 0.44f, true};
    // Centred by the measured width. The baseline lies half a capital's height below the middle,
    // as 0.365 is about half of CapitalHeight: at a side of 48 the font size is 21.12 and the
    // baseline 7.7 below the middle.
    painter.Write(initials, font, {(size.X - TextWidth(initials, font)) / 2, size.Y / 2 + font.Size * 0.365f}, Color{1, 1, 1, 1}, pen / 2);
}

}

// Heroes and monsters: portraits from the chest up, and whole figures. All outlines lie on a square of 100, and the
// figure stands on the lower edge.
#include "art/pictures.h"

#include <algorithm>

namespace Qor::Art {

using namespace Platform;

static constexpr Color edge{0.07f, 0.07f, 0.15f, 1};

// Paints shapes with a dark edge, all in the figure's own units.
class Sketch {
public:
    // The scale follows the shorter side; spare width is halved left and right, spare height goes
    // wholly above, so the figure stands on the lower edge. A painter of 200 by 300 gives scale 2
    // and at {0, 100}: y 100 lands on 300. The pen would be 3.2 there and is held to 2.2, while
    // tiny pictures keep at least 0.8.
    explicit Sketch(Painter& painter) : painter(painter) {
        Vec2 size = painter.Size();
        scale = std::min(size.X, size.Y) / 100;
        at = {(size.X - 100 * scale) / 2, size.Y - 100 * scale};
        pen = std::clamp(1.6f * scale, 0.8f, 2.2f);
    }
    // What follows is so much smaller, and still hangs from the upper edge: a head on a body.
    void Shrink(float part) { shrunk = part; }
    // The edge goes first and the fill over it, so whatever part of the line lies inside the
    // outline is covered; the other way round it would eat into the shape. The pen is not
    // multiplied by shrunk, so a small head keeps as strong an edge as the body under it.
    void Shape(const Path& path, const Ink& ink) {
        Path own = Place(path);
        painter.Draw(own.Close(), pen, edge);
        painter.Fill(own, ink);
    }
    void Shape(std::string_view path, const Ink& ink) { Shape(Path(path), ink); }
    void Pair(std::string_view path, const Ink& ink) {                      // the left one is given, the right one mirrored
        Shape(Path(path), ink);
        Shape(Path(path).Mirrored(50), ink);
    }
    void Patch(const Path& path, const Ink& ink) { painter.Fill(Place(path), ink); }
    void Patch(std::string_view path, const Ink& ink) { Patch(Path(path), ink); }
    void PatchPair(std::string_view path, const Ink& ink) {
        Patch(Path(path), ink);
        Patch(Path(path).Mirrored(50), ink);
    }
    // Unlike the pen of Shape, this thickness is in the figure's units and shrinks with the rest.
    // There is no dark edge, so a line that needs one is drawn twice, wide and dark first.
    void Line(std::string_view path, float thickness, const Ink& ink) { painter.Draw(Place(Path(path)), thickness * scale * shrunk, ink); }
    void LinePair(std::string_view path, float thickness, const Ink& ink) {
        Line(path, thickness, ink);
        painter.Draw(Place(Path(path).Mirrored(50)), thickness * scale * shrunk, ink);
    }
private:
    // Shrinking pulls towards the middle of the upper edge: the added 50 * (1 - shrunk) keeps x 50
    // where it was, and y 0 stays at the top. At 0.68 a chin at {50, 66} goes to {34 + 16, 44.88}
    // in the units of the square.
    Path Place(const Path& path) const { return path.Scaled(Vec2{scale, scale} * shrunk).Moved(at + Vec2{50 * (1 - shrunk) * scale, 0}); }
    Painter& painter;
    Vec2 at;
    // shrunk stays in force for whatever follows until Shrink is called again, so painters that
    // mix sizes have to set it back.
    float scale, pen, shrunk = 1;
};

static Ink Shaded(Color color) { return {Lighter(color, 0.14f), Lighter(color, -0.3f)}; }

// --- heroes -------------------------------------------------------------------------------------------------------------

static constexpr Color skins[] = {
    {0.96f, 0.83f, 0.72f, 1}, {0.90f, 0.73f, 0.58f, 1}, {0.78f, 0.58f, 0.42f, 1}, {0.56f, 0.38f, 0.27f, 1}, {0.93f, 0.80f, 0.74f, 1}};
// Also the palette of the irises, so a colour added for hair turns up in eyes too.
static constexpr Color hairs[] = {{0.25f, 0.17f, 0.13f, 1}, {0.55f, 0.32f, 0.16f, 1}, {0.86f, 0.66f, 0.32f, 1},
                                  {0.75f, 0.33f, 0.18f, 1}, {0.82f, 0.84f, 0.90f, 1}, {0.16f, 0.17f, 0.24f, 1}};
static constexpr Color metals[] = {{0.70f, 0.75f, 0.84f, 1}, {0.86f, 0.70f, 0.36f, 1}, {0.55f, 0.58f, 0.68f, 1}};
// PaintHero turns a number below 8 into one of these, so a ninth needs that 8 raised as well, and
// a new order gives known heroes other heads.
enum class Head { Hood, LongHair, ShortHair, Helmet, Hat, Crown, Elf, Braids };

// A word in the name of a picture that changes the face: "LightMara1_happy_Figure".
struct Expression {
    std::string_view Word;
    float Brows, Mouth;                                                     // the inner ends of the brows and the corners of the mouth: up
    Vec2 Gaze;
    bool ClosedEyes[2];
};
static constexpr Expression expressions[] = {
    {"grim", -2.4f, -3.2f, {}, {}},       {"happy", 1, 4, {}, {}},           {"worried", 2.6f, -1.8f, {}, {}}, {"joy", 1.4f, 6, {}, {true, true}},
    {"sad", 3, -4, {0, 1}, {}},           {"nuts", -2, 7, {0, -1.2f}, {}},   {"wink", 1, 4, {}, {false, true}}, {"eyeroll", 1.6f, -0.8f, {0.4f, -1.8f}, {}},
    {"hmph", -2, -2, {1.3f, 0}, {}}};

// The pointer leads into the constant table, so it may be kept for good. Null means the word is no
// expression; NumberedHero then takes it into the seed.
static const Expression* ExpressionOf(std::string_view word) {
    auto found = std::ranges::find(expressions, word, &Expression::Word);
    return found == std::end(expressions) ? nullptr : found;
}

struct Person {
    Color Cloth, Skin, Hair, Metal;
    Art::Head Head;
    bool Beard, Armour;
    // Weapon is 0 staff, 1 sword, 2 bow, 3 axe; Rank is 0 for a hero without a number, else 1 to
    // 3.
    int Weapon, Rank;
    const Art::Expression* Expression;                                      // none: his own
};

// For portraits, painted before hair and chest so that these cover its lower part. An axe, 3, has
// no branch and leaves the portrait without a weapon; PaintHeldWeapon does show it.
static void PaintWeapon(Sketch& sketch, const Person& person) {
    Color wood{0.45f, 0.30f, 0.20f, 1};
    if (person.Weapon == 0) {                                               // a staff with a glowing stone
        sketch.Shape("M83 22 L88 22 L92 100 L85 100 Z", Shaded(wood));
        sketch.Shape(Path::Ellipse({85.5f, 16}, {8, 9}), Ink::Glow(white, Lighter(person.Cloth, 0.15f)));
    } else if (person.Weapon == 1) {                                        // the hilt of a sword on the back
        sketch.Shape("M20 14 L26 11 L36 34 L29 37 Z", Shaded(wood));
        sketch.Shape("M18 38 L42 27 L45 33 L21 44 Z", Shaded(person.Metal));
        sketch.Shape("O22 11 4.5", Shaded(person.Metal));
    } else if (person.Weapon == 2) {                                        // arrows in a quiver
        for (float x : {68.0f, 75.0f, 82.0f}) {
            sketch.Shape(Path("M-2 0 L2 0 L2 30 L-2 30 Z").Turned(14).Moved({x, 22}), Shaded(wood));
            sketch.Shape(Path("M-5 -4 L0 -9 L5 -4 L5 8 L0 4 L-5 8 Z").Turned(14).Moved({x, 22}), Shaded(Lighter(person.Cloth, 0.35f)));
        }
    }
}

// Has to come before chest or body and before the face, which cover it, and at the head's size.
// Short hair, helmet and hat have nothing here.
static void PaintHairBehind(Sketch& sketch, const Person& person) {
    if (person.Head == Head::LongHair || person.Head == Head::Elf)
        sketch.Shape("M28 44 C26 18 38 12 50 12 C62 12 74 18 72 44 C73 62 78 72 76 84 L24 84 C22 72 27 62 28 44 Z",
                     Shaded(Lighter(person.Hair, -0.12f)));
    if (person.Head == Head::Crown)
        sketch.Shape("M30 42 C28 20 40 14 50 14 C60 14 72 20 70 42 L71 70 L29 70 Z", Shaded(Lighter(person.Hair, -0.12f)));
    if (person.Head == Head::Hood)
        sketch.Shape("M50 6 C70 8 79 26 78 48 C78 64 82 72 86 82 L14 82 C18 72 22 64 22 48 C21 26 32 10 50 6 Z", Shaded(person.Cloth));
    if (person.Head == Head::Braids)
        sketch.Pair("M33 40 C22 50 30 58 24 66 C20 76 28 80 25 92 L36 92 C38 80 34 76 37 66 C40 58 36 50 38 44 Z",
                    Shaded(Lighter(person.Hair, -0.08f)));
}

// The shoulders run to y 101, which puts their dark edge there below the square. The neck lies
// over them, and its upper end, from y 58, vanishes under the face, whose chin is at 66.
static void PaintChest(Sketch& sketch, const Person& person) {
    sketch.Shape("M6 101 C7 84 20 76 38 72 L62 72 C80 76 93 84 94 101 Z", Shaded(Lighter(person.Cloth, -0.18f)));
    sketch.Shape("M42 58 L58 58 L59 74 C56 81 44 81 41 74 Z", {Lighter(person.Skin, -0.28f), Lighter(person.Skin, -0.08f)});
    if (person.Armour) {
        sketch.Pair("M4 96 C2 78 16 72 30 76 C34 84 32 94 26 101 L5 101 Z", Shaded(person.Metal));
        sketch.LinePair("M8 90 C12 82 20 80 28 83", 1.8f, Lighter(person.Metal, 0.5f));
        sketch.Patch("M36 82 C44 88 56 88 64 82 L66 100 L34 100 Z", Shaded(Lighter(person.Metal, -0.15f)));
    } else {
        sketch.Patch("M38 73 L50 92 L62 73 L68 75 L53 101 L47 101 L32 75 Z", Lighter(person.Cloth, 0.3f));
        sketch.LinePair("M24 82 C22 88 22 94 22 100", 1.4f, Lighter(person.Cloth, -0.45f));
    }
    sketch.Shape("O50 90 4.6", Ink::Glow(white, {0.98f, 0.72f, 0.24f, 1}));
}

static void PaintFace(Sketch& sketch, const Person& person, Choices& choices) {
    sketch.Shape("M33 38 C33 24 40 20 50 20 C60 20 67 24 67 38 C67 54 60 65 50 66 C40 65 33 54 33 38 Z",
                 {Lighter(person.Skin, 0.1f), Lighter(person.Skin, -0.1f)});
    if (person.Head == Head::Elf) sketch.Pair("M34 38 C28 34 22 28 17 27 C20 36 26 46 34 47 Z", Shaded(person.Skin));
    sketch.PatchPair("O40 52 4", Color{0.95f, 0.42f, 0.38f, 0.22f});
    Color iris = choices.Of(hairs);
    float temper = choices.Between(-1.8f, 1.2f);                            // stern to friendly
    // Without an expression the temper sets brows and mouth together: at -1.8 the brows frown and
    // the mouth is nearly straight at -0.2, at 1.2 the mouth reaches 2.8. An expression replaces
    // brows, mouth, gaze and lids as a whole.
    Expression look{"", temper, 1.6f + temper, {}, {}};
    if (person.Expression) look = *person.Expression;
    for (int side : {0, 1}) {
        float x = side ? 57.5f : 42.5f;
        if (look.ClosedEyes[side]) {
            sketch.Line(Format("M{0} 44.5 Q{1} 41 {2} 44.5", x - 3.4f, x, x + 3.4f), 1.6f, edge);
            continue;
        }
        // Gaze shifts iris, pupil and glint together over a white that stays put. Nothing here
        // clips them to the white, so large values would push them out onto the skin.
        Vec2 pupil = Vec2(x, 44) + look.Gaze;
        sketch.Patch(Path::Ellipse({x, 43.5f}, {3.5f, 4.2f}), white);
        sketch.Patch(Path::Ellipse(pupil, {2.5f, 3.5f}), Lighter(iris, -0.25f));
        sketch.Patch(Path::Ellipse(pupil + Vec2(0, 0.3f), {1.5f, 2.3f}), edge);
        sketch.Patch(Path::Ellipse(pupil + Vec2(-0.8f, -1.4f), {0.9f, 0.9f}), white);
    }
    // y runs downwards, so Brows is added at the outer end and taken away at the inner one.
    // "worried", 2.6, goes from y 39.6 outside over a control point at 36.3 up to 34.8 inside;
    // "grim", -2.4, falls from 34.6 to 39.8 at the nose.
    sketch.LinePair(Format("M38 {0} Q42 {1} 46.5 {2}", 37 + look.Brows, 35 + look.Brows / 2, 37.4f - look.Brows), 1.9f, Lighter(person.Hair, -0.3f));
    sketch.Line("M50 46 L48.8 51 L51 51.4", 1.1f, Lighter(person.Skin, -0.3f));
    // The corners stay at y 57 and only the control point moves, so a smile is a middle that
    // sinks: 4 puts that point at 61 and the curve's lowest at 59, while -4 arches the curve up to
    // 55.
    sketch.Line(Format("M45 57 Q50 {0} 55 57", 57 + look.Mouth), 1.6f, Color{0.55f, 0.22f, 0.2f, 1});
    // The beard covers the mouth just drawn, so lips of one fixed shape go on top. On a bearded
    // hero an expression therefore shows in brows and eyes alone.
    if (person.Beard) {
        sketch.Shape("M33.5 44 C36 52 40 53 44 54 C48 51.5 52 51.5 56 54 C60 53 64 52 66.5 44 C68 62 62 76 50 80 C38 76 32 62 33.5 44 Z",
                     Shaded(person.Hair));
        sketch.Patch("M45 57.5 Q50 56 55 57.5 Q50 61.5 45 57.5 Z", Color{0.5f, 0.2f, 0.2f, 1});
    }
}

// Comes last, as it lies over the face. Under a hood, hat or crown the hair is painted first; a
// helmet shows no hair, and its single outline leaves the eyes free.
static void PaintHeadwear(Sketch& sketch, const Person& person) {
    Ink hair = Shaded(person.Hair), cloth = Shaded(person.Cloth), metal = Shaded(person.Metal);
    switch (person.Head) {
    case Head::Hood:
        sketch.Patch("M33 38 C33 22 41 19 50 19 C59 19 67 22 67 38 C60 30 54 28 50 28 C46 28 40 30 33 38 Z", hair);
        sketch.Shape("M50 6 C70 8 79 26 78 48 C78 60 74 70 66 75 C70 62 70 50 68 38 C66 25 58 21 50 21 C42 21 34 25 32 38 C30 50 30 62 34 "
                     "75 C26 70 22 60 22 48 C21 26 32 10 50 6 Z",
                     cloth);
        sketch.Line("M34 72 C30 60 31 48 33 38 C35 26 43 22.5 50 22.5 C57 22.5 65 26 67 38 C69 48 70 60 66 72", 1.8f,
                    Lighter(person.Cloth, 0.45f));
        break;
    case Head::LongHair:
    case Head::Elf:
        sketch.Shape("M30 46 C26 20 38 12 50 12 C62 12 74 20 70 46 C68 36 64 30 56 27 C50 32 38 32 34 36 C32 38 31 42 30 46 Z", hair);
        if (person.Head == Head::Elf) sketch.Line("M33 30 Q50 24 67 30", 2.2f, person.Metal);
        break;
    case Head::Braids:
        sketch.Shape("M31 44 C27 20 38 13 50 13 C62 13 73 20 69 44 C66 34 58 28 50 25 C42 28 34 34 31 44 Z", hair);
        sketch.Line("M50 14 L50 25", 1.2f, Lighter(person.Hair, -0.4f));
        // Ties around the braids that PaintHairBehind hangs near x 24 to 37 at this height, so the
        // two have to be changed together.
        sketch.LinePair("M24 68 L37 68", 3, Lighter(person.Cloth, 0.3f));
        break;
    case Head::ShortHair:
        sketch.Shape("M31 42 C25 26 32 16 42 14 C48 8 58 10 62 14 C74 16 74 32 69 42 C68 36 66 33 62 31 L56 33 L54 28 L46 33 L42 29 L36 33 "
                     "C33 35 32 38 31 42 Z",
                     hair);
        break;
    case Head::Helmet:
        sketch.Shape("M29 50 C26 22 38 11 50 11 C62 11 74 22 71 50 L64 56 L64 40 L54 34 L52 48 L48 48 L46 34 L36 40 L36 56 Z", metal);
        sketch.Shape("M47 11 C44 0 58 -2 72 5 C66 8 58 10 54 12 Z", Shaded(Lighter(person.Cloth, 0.12f)));
        sketch.Line("M36 24 C39 19 43 17 47 16", 2, Lighter(person.Metal, 0.6f));
        break;
    case Head::Hat:
        sketch.Patch("M32 46 C31 34 34 28 40 26 L60 26 C66 28 69 34 68 46 C66 38 62 33 50 33 C38 33 34 38 32 46 Z", hair);
        sketch.Shape("M30 28 C36 14 44 6 62 1 C60 8 66 16 70 28 C60 32 40 32 30 28 Z", cloth);
        sketch.Shape("M14 31 C24 24 34 25 50 25 C66 25 76 24 86 31 C76 37 62 35 50 35 C38 35 24 37 14 31 Z",
                     Shaded(Lighter(person.Cloth, -0.12f)));
        sketch.Line("M31 25 C42 28.5 58 28.5 69 25", 3, Color{0.98f, 0.78f, 0.34f, 1});
        break;
    case Head::Crown:
        sketch.Shape("M30 46 C27 24 38 17 50 17 C62 17 73 24 70 46 C67 35 60 30 50 30 C40 30 33 35 30 46 Z", hair);
        sketch.Shape("M31 27 L28 8 L38 17 L50 4 L62 17 L72 8 L69 27 C58 31 42 31 31 27 Z", Shaded({0.98f, 0.78f, 0.32f, 1}));
        sketch.Patch("O50 20 3", Lighter(person.Cloth, 0.1f));
        sketch.PatchPair("O38 21 1.8", white);
        break;
    }
}

// The whole figure's counterpart of PaintWeapon. Staff, sword and axe have their handles between x
// 80 and 86, so that the hand PaintHeroBody paints later at {82, 74} closes over them.
static void PaintHeldWeapon(Sketch& sketch, const Person& person) {
    Ink wood = Shaded({0.45f, 0.30f, 0.20f, 1}), metal = Shaded(person.Metal);
    switch (person.Weapon) {
    case 0:                                                                 // a staff
        sketch.Shape("M81 26 L85 26 L86 100 L80 100 Z", wood);
        sketch.Shape("O83 19 8", Ink::Glow(white, Lighter(person.Cloth, 0.15f)));
        break;
    case 1:                                                                 // a sword
        sketch.Shape("M80 26 L83.5 16 L87 26 L86.5 66 L80.5 66 Z", {Lighter(person.Metal, 0.5f), person.Metal});
        sketch.Shape("M74 65 L93 65 L93 69 L74 69 Z", metal);
        sketch.Shape("M81.5 69 L85.5 69 L85.5 81 L81.5 81 Z", wood);
        break;
    case 2:                                                                 // a bow
        sketch.Line("M78 34 L78 94", 0.9f, white);
        // Line has no edge of its own, so the curve is drawn 5 wide in the dark and then 3 wide in
        // wood, which leaves 1 unit of edge on both sides.
        sketch.Line("M78 34 C93 46 93 82 78 94", 5, edge);
        sketch.Line("M78 34 C93 46 93 82 78 94", 3, wood);
        break;
    default:                                                                // an axe
        sketch.Shape("M81 28 L85 28 L86 94 L80 94 Z", wood);
        sketch.Shape("M84 30 C92 26 98 32 98 42 C98 50 92 55 84 50 Z", metal);
    }
}

// Paints from back to front, and needs Shrink set back to 1. The hands come after the weapon, to
// grip it, and before the sleeves, which hide the wrists; shoulder plates go over the sleeves.
static void PaintHeroBody(Sketch& sketch, const Person& person) {
    Ink cloth = Shaded(person.Cloth), metal = Shaded(person.Metal), leather = Shaded({0.42f, 0.28f, 0.2f, 1});
    // Only rank 1 goes without a cape; a hero without a number has one like ranks 2 and 3.
    if (person.Rank != 1)
        sketch.Shape("M34 46 C24 62 20 82 17 97 C34 93 66 93 83 97 C80 82 76 62 66 46 Z", Shaded(Lighter(person.Cloth, -0.4f)));
    sketch.Pair("M37 78 L36 94 L48 94 L49 80 Z", Shaded(Lighter(person.Cloth, -0.5f)));
    sketch.Pair("M35.5 88 L35 95 C31 96 29 98 29 101 L48 101 L48.5 88 Z", person.Armour ? metal : leather);
    sketch.Shape("M50 42 C60 42 66 47 67 56 L71 83 C62 88 38 88 29 83 L33 56 C34 47 40 42 50 42 Z", cloth);
    if (person.Armour) {
        sketch.Patch("M37 48 C44 52 56 52 63 48 L65 66 C58 71 42 71 35 66 Z", metal);
        sketch.Line("M50 52 L50 68", 1.2f, Lighter(person.Metal, -0.3f));
    } else
        sketch.Patch("M42 45 L50 60 L58 45 L62 47 L51.5 70 L48.5 70 L38 47 Z", Lighter(person.Cloth, 0.3f));
    sketch.Patch("M31 69 C40 73 60 73 69 69 L69.7 73.5 C60 78 40 78 30.3 73.5 Z", leather);
    sketch.Shape("O50 74 3.2", Ink::Glow(white, {0.98f, 0.72f, 0.24f, 1}));
    PaintHeldWeapon(sketch, person);
    Ink skin = Shaded(person.Skin);
    sketch.Shape("O23 77 4.2", skin);
    sketch.Shape("O82 74 4.4", skin);
    sketch.Shape("M35 47 C26 52 20 62 18 74 L27 76 C30 69 34 64 38 60 Z", cloth);
    sketch.Shape("M65 47 C73 51 80 60 86 69 L79 75 C72 70 66 65 62 60 Z", cloth);
    if (person.Armour) sketch.Pair("M27 58 C25 48 32 42 40 45 C42 52 38 58 32 61 Z", metal);
}

// A hero who is numbered grows: from plain clothes through armour to gold and a halo, with the same face.
struct NumberedHero {
    // Parts the words that make the hero from those that only change how he is shown. Number, view
    // and expression stay out of the seed, so one name keeps its seed across all of them. The
    // members have their initial values before this body runs, though they are declared below it.
    explicit NumberedHero(const PictureName& name) {
        for (auto& word : name.Words) {
            if (word[0] >= '0' && word[0] <= '9') {
                // Only the first digit counts: 0 becomes 1, 7 becomes 3, and a word "12" gives 1.
                // With several numbers the last one stands.
                Rank = std::clamp(word[0] - '0', 1, 3);
                continue;
            }
            if (word == "portrait" || word == "figure") continue;
            if (auto* own = ExpressionOf(word)) {
                Face = own;
                continue;
            }
            // FNV-1a over the letters; the arithmetic is unsigned, so overflow simply wraps. No
            // mark is put between words, so "ab" "c" and "abc" give the same seed.
            for (char c : word) Seed = (Seed ^ uint8_t(c)) * 16777619u;
            // Assigned anew for each word that gets here, so the last one decides: "light" and
            // then "mara" ends as true.
            Gentle = word.ends_with('a') || word.ends_with('e') || word.ends_with("sin");
        }
        // In the product a low bit depends only on bits at or below it; folding the upper bits
        // down lets them count in the low ones too.
        Seed ^= Seed >> 15;
    }
    uint32_t Seed = 2166136261u;
    int Rank = 0;                                                           // 0: not numbered
    bool Gentle = false;                                                    // a name that asks for no beard: Fenna, Ysolde, Tamsin
    const Expression* Face = nullptr;
};

// A hero's looks are a row of draws from one seed, so a draw added, dropped or moved can change
// whatever is drawn after it. The braces of Person guarantee the order from left to right: skin,
// hair, metal, head, armour, weapon. Then comes perhaps the beard, and in PaintFace iris and
// temper.
static void PaintHero(Sketch& sketch, const PictureName& name) {
    NumberedHero hero(name);
    Choices choices(hero.Seed);
    Person person{name.Tint, choices.Of(skins), choices.Of(hairs), choices.Of(metals), Head(choices.Below(8)),
                  false,     choices.OneIn(2),  choices.Below(4),  hero.Rank,          hero.Face};
    bool mayHaveBeard = !hero.Gentle && person.Head != Head::LongHair && person.Head != Head::Elf && person.Head != Head::Braids;
    // The draw is skipped when no beard is possible. That shifts the draws in PaintFace, but it
    // depends on the name's words alone, so a hero's rank makes no difference.
    person.Beard = mayHaveBeard && choices.OneIn(3);
    // Rank overrides the armour only after it was drawn, so later draws agree for all ranks: 1 has
    // none, 2 and 3 have it, 0 keeps what was drawn.
    if (hero.Rank > 0) person.Armour = hero.Rank > 1;
    // Below rank 2, unnumbered heroes included, a crown gives way to hair.
    if (hero.Rank < 2 && person.Head == Head::Crown) person.Head = hero.Gentle ? Head::LongHair : Head::ShortHair;
    if (hero.Rank == 3) {
        person.Metal = {0.95f, 0.74f, 0.34f, 1};
        // The halo goes down before anything else, or it would cover the hero.
        sketch.Patch("O50 43 42", Ink::Glow(Faded(Lighter(name.Tint, 0.5f), 0.9f), Faded(name.Tint, 0)));
    }
    bool whole = name.Has("figure");
    if (!whole) PaintWeapon(sketch, person);
    // A whole figure switches the size: 0.68 for the hair behind, 1 for the body over it, 0.68
    // again for face and headwear. The chin then lies at y 44.9, just over the trunk, which begins
    // at 42.
    sketch.Shrink(whole ? 0.68f : 1);
    PaintHairBehind(sketch, person);
    if (whole) {
        sketch.Shrink(1);
        PaintHeroBody(sketch, person);
        sketch.Shrink(0.68f);
    } else
        PaintChest(sketch, person);
    PaintFace(sketch, person, choices);
    PaintHeadwear(sketch, person);
}

// --- monsters -----------------------------------------------------------------------------------------------------------

static constexpr Color bone{0.93f, 0.90f, 0.80f, 1}, glow{1, 0.93f, 0.55f, 1}, gullet{0.16f, 0.06f, 0.10f, 1};

// Both eyes share one kind of pupil, slit or round. The line is a brow that falls towards the
// nose: with y 44, apart 13 and size 6 it runs from {31, 36.4} to {43, 40.2} and is mirrored for
// the right eye.
static void PaintEyes(Sketch& sketch, float y, float apart, float size, Choices& choices) {
    bool slit = choices.OneIn(2);
    for (float x : {50 - apart, 50 + apart}) {
        sketch.Shape(Path::Ellipse({x, y}, {size, size}), Ink::Glow(white, glow));
        sketch.Patch(Path::Ellipse({x, y + 0.6f}, {size * (slit ? 0.26f : 0.42f), size * (slit ? 0.72f : 0.42f)}), edge);
    }
    sketch.LinePair(Format("M{0} {1} L{2} {3}", 50 - apart - size, y - size - 1.6f, 50 - apart + size, y - size + 2.2f), 2.6f, edge);
}

static void PaintMouth(Sketch& sketch, float y, float half, Choices& choices) {
    sketch.Shape(Format("M{0} {1} Q50 {2} {3} {1} Q50 {4} {0} {1} Z", 50 - half, y, y + half * 0.25f, 50 + half, y + half), gullet);
    // Two at least, since the spacing divides by teeth - 1. With half 13 and three teeth they
    // stand at x 42.2, 50 and 57.8, within the middle 60 percent of the mouth.
    int teeth = 2 + choices.Below(3);
    for (int i = 0; i < teeth; i++) {
        float x = 50 - half * 0.6f + half * 1.2f * float(i) / float(teeth - 1);
        sketch.Patch(Format("M{0} {1} L{2} {1} L{3} {4} Z", x - 2, y + half * 0.1f, x + 2, x, y + half * 0.1f + 5), bone);
    }
}

static void PaintHorns(Sketch& sketch, Color body, Choices& choices) {
    static constexpr std::string_view horns[] = {
        "M32 32 C22 28 16 18 18 4 C26 14 34 18 42 22 Z",                    // curved
        "M36 26 L28 2 L46 20 Z",                                            // straight
        "M28 40 C12 42 4 30 6 18 C12 26 20 26 34 28 Z",                     // a bull's
    };
    static constexpr std::string_view ears[] = {"M30 34 L14 10 L42 22 Z", "M26 42 C12 40 4 32 2 24 C14 22 26 26 32 32 Z"};
    if (choices.OneIn(3)) {
        auto ear = choices.Of(ears);
        sketch.Pair(ear, Shaded(body));
        // The pink inside belongs to one particular ear, found by comparing the texts. A third ear
        // would need a case of its own here, or it would get the inside of the second.
        sketch.PatchPair(ear == ears[0] ? "M29 30 L20 17 L36 24 Z" : "M24 37 C16 36 10 32 7 27 C15 27 22 29 27 33 Z",
                         Color{0.95f, 0.6f, 0.6f, 0.6f});
    } else
        sketch.Pair(choices.Of(horns), {bone, Lighter(bone, -0.4f)});
}

static void PaintImpBody(Sketch& sketch, Color body) {
    Ink dark = Shaded(Lighter(body, -0.22f));
    sketch.Shape("M64 90 C82 98 98 88 94 70 L100 68 C98 60 94 55 89 52 C85 57 83 63 83 70 L88 71 C90 82 80 86 68 80 Z", dark);
    sketch.Pair("M32 78 C24 86 20 92 17 99 C26 101 38 101 45 99 C47 92 47 86 46 80 Z", dark);
    sketch.Shape("M50 50 C68 50 77 66 75 79 C73 91 63 95 50 95 C37 95 27 91 25 79 C23 66 32 50 50 50 Z", Shaded(Lighter(body, -0.1f)));
    sketch.Patch("M50 62 C60 62 65 71 64 80 C63 88 57 91 50 91 C43 91 37 88 36 80 C35 71 40 62 50 62 Z", Color{1, 1, 1, 0.2f});
    sketch.Pair("M31 58 C17 60 7 70 8 82 L4 90 L10 88 L12 94 L16 88 L22 91 L20 84 C20 78 26 74 33 72 Z", Shaded(body));
}

static void PaintImp(Sketch& sketch, Color body, Choices& choices, bool whole) {
    if (whole) {
        PaintImpBody(sketch, body);
        // Stays on for all that follows: horns, head, eyes and mouth. The chin, y 76, comes to lie
        // at 59.3 and overlaps the trunk, which begins at 50.
        sketch.Shrink(0.78f);
    } else {
        sketch.Shape("M8 101 C8 78 24 66 50 66 C76 66 92 78 92 101 Z", Shaded(Lighter(body, -0.25f)));
        sketch.Patch("M34 101 C32 84 40 76 50 76 C60 76 68 84 66 101 Z", Color{1, 1, 1, 0.14f});
    }
    PaintHorns(sketch, body, choices);
    sketch.Shape("M50 18 C70 18 79 32 78 47 C77 66 66 76 50 76 C34 76 23 66 22 47 C21 32 30 18 50 18 Z", Shaded(body));
    PaintEyes(sketch, 44, 13, choices.Between(6, 8), choices);
    sketch.PatchPair("O46.6 55.5 1.4", edge);
    PaintMouth(sketch, 61, 13, choices);
}

// The last parameter goes unused, here as in PaintWraith and PaintWatcher, but has to stay to fit
// PaintBody; portrait and whole figure are painted alike.
static void PaintSlime(Sketch& sketch, Color body, Choices& choices, bool) {
    sketch.Shape("M12 96 C-4 90 8 80 15 66 C20 40 33 24 50 24 C67 24 80 40 85 66 C92 80 104 90 88 96 C72 101 28 101 12 96 Z",
                 {Faded(Lighter(body, 0.3f), 0.94f), Lighter(body, -0.25f)});
    sketch.Patch("M28 56 C30 42 36 34 44 32 C40 40 36 46 34 58 C32 64 27 62 28 56 Z", Color{1, 1, 1, 0.5f});
    for (int i = 0; i < 4; i++) {
        // Drawn once and kept, as it serves for both radii: two draws would give ovals.
        float size = choices.Between(2, 4.5f);
        sketch.Patch(Path::Ellipse({choices.Between(24, 76), choices.Between(80, 94)}, {size, size}), Color{1, 1, 1, 0.25f});
    }
    PaintEyes(sketch, 58, 13, 7.5f, choices);
    PaintMouth(sketch, 72, 10, choices);
}

static void PaintWraith(Sketch& sketch, Color body, Choices& choices, bool) {
    sketch.Shape("M50 6 C74 8 82 30 82 52 C84 70 90 84 96 100 L84 94 L76 101 L64 94 L50 101 L36 94 L24 101 L16 94 L4 100 C10 84 16 70 18 "
                 "52 C18 30 26 8 50 6 Z",
                 {Lighter(body, -0.1f), Faded(Lighter(body, -0.55f), 0.85f)});
    sketch.Shape("M50 20 C64 20 70 32 69 46 C68 62 60 70 50 74 C40 70 32 62 31 46 C30 32 36 20 50 20 Z",
                 {{0.05f, 0.04f, 0.1f, 1}, Lighter(body, -0.75f)});
    for (float x : {41.5f, 58.5f}) {
        sketch.Patch(Path::Ellipse({x, 46}, {8.5f, 8.5f}), Ink::Glow(Faded(glow, 0.7f), Faded(glow, 0)));
        // The height is drawn anew for the second eye, so the two can differ.
        sketch.Patch(Path::Ellipse({x, 46}, {4, choices.Between(2, 3.6f)}), white);
    }
    sketch.LinePair("M30 22 C24 34 24 52 22 70", 1.8f, Lighter(body, 0.3f));
}

static void PaintGolemBody(Sketch& sketch, Color stone, Color body) {
    sketch.Pair("M30 74 L25 86 L22 100 L46 100 L48 76 Z", Shaded(Lighter(stone, -0.15f)));
    sketch.Shape("M22 42 L78 42 L74 70 L64 84 L36 84 L26 70 Z", Shaded(Lighter(stone, -0.08f)));
    sketch.Line("M44 54 L50 61 L46 67 L52 76 M50 61 L58 58", 2.4f, Ink(white, Lighter(body, 0.1f)));
    sketch.Pair("M24 38 L10 42 L2 56 L5 70 L1 84 L9 95 L22 92 L25 80 L20 69 L29 56 Z", Shaded(stone));
    sketch.PatchPair("M24 38 L10 42 L5 52 L19 48 Z", Color{1, 1, 1, 0.18f});
}

static void PaintGolem(Sketch& sketch, Color body, Choices& choices, bool whole) {
    Color stone = Mix(body, {0.5f, 0.52f, 0.58f, 1}, 0.55f);
    if (whole) {
        PaintGolemBody(sketch, stone, body);
        sketch.Shrink(0.7f);
    } else {
        sketch.Pair("M2 100 L4 70 L20 60 L36 72 L36 100 Z", Shaded(stone));
        sketch.Shape("M26 100 L30 68 L70 68 L74 100 Z", Shaded(Lighter(stone, -0.2f)));
    }
    sketch.Shape("M28 26 L40 14 L62 12 L74 28 L76 56 L64 70 L36 70 L24 54 Z", Shaded(stone));
    sketch.Patch("M28 26 L40 14 L62 12 L50 30 L34 38 Z", Color{1, 1, 1, 0.2f});
    sketch.Shape("M26 36 L50 42 L74 36 L72 46 L50 48 L28 46 Z", Lighter(stone, -0.5f));
    for (float x : {39.0f, 61.0f}) sketch.Patch(Path::Ellipse({x, 44}, {5, 3}), Ink::Glow(white, Lighter(body, 0.2f)));
    sketch.Line("M38 59 L44 57 L50 60 L56 57 L62 59", 2.4f, edge);
    // The crack below is for the portrait's chest; PaintGolemBody has its own. With crack 50 it
    // zigzags over x 50, 56, 50 and 53, and with 40 to 60 it stays inside the chest.
    if (whole) return;
    float crack = choices.Between(40, 60);
    sketch.Line(Format("M{0} 74 L{1} 82 L{0} 88 L{2} 99", crack, crack + 6, crack + 3), 2.2f, Ink(white, Lighter(body, 0.1f)));
}

static void PaintDragonBody(Sketch& sketch, Color body) {
    Ink dark = Shaded(Lighter(body, -0.18f));
    sketch.Pair("M34 66 C20 64 8 50 0 14 C10 16 16 20 20 26 C24 24 30 28 32 36 C38 40 40 50 40 58 Z", Shaded(Lighter(body, -0.38f)));
    sketch.LinePair("M32 60 C22 50 14 36 8 22 M33 60 C28 50 26 40 22 30", 1.4f, Lighter(body, -0.55f));
    sketch.Shape("M64 94 C84 100 98 92 94 76 L99 72 L91 66 L85 75 L90 79 C90 86 80 86 70 82 Z", dark);
    sketch.Shape("M50 44 C66 44 74 62 74 77 C74 91 64 96 50 96 C36 96 26 91 26 77 C26 62 34 44 50 44 Z", Shaded(Lighter(body, -0.08f)));
    sketch.Patch("M50 52 C59 56 62 68 62 78 C62 88 57 93 50 93 C43 93 38 88 38 78 C38 68 41 56 50 52 Z", Color{1, 0.9f, 0.7f, 0.55f});
    // The folds sag a little: at y 66 the ends stay there, while the control point at 69 pulls the
    // middle down to 67.5.
    for (float y : {66.0f, 74.0f, 82.0f, 89.0f})
        sketch.Line(Format("M40 {0} Q50 {1} 60 {0}", y, y + 3), 1.3f, Faded(Lighter(body, -0.4f), 0.6f));
    sketch.Pair("M34 78 C22 80 17 90 16 99 L22 97 L26 101 L31 97 L37 101 L41 97 C45 90 44 82 40 78 Z", dark);
    sketch.Pair("M32 58 C26 62 26 70 32 74 L30 80 L35 77 L38 81 L41 75 C42 68 38 60 32 58 Z", Shaded(body));
}

static void PaintDragon(Sketch& sketch, Color body, Choices& choices, bool whole) {
    if (whole) {
        PaintDragonBody(sketch, body);
        // The jaw, y 77, comes to lie at 57, over the trunk that begins at 44.
        sketch.Shrink(0.74f);
    } else {
        sketch.Pair("M28 78 C14 60 6 40 2 18 C14 26 24 30 34 44 L38 70 Z", Shaded(Lighter(body, -0.35f)));
        sketch.Shape("M24 101 C22 78 34 66 50 66 C66 66 78 78 76 101 Z", Shaded(Lighter(body, -0.15f)));
        for (float y : {80.0f, 88.0f, 96.0f}) sketch.Line(Format("M38 {0} Q50 {1} 62 {0}", y, y + 4), 2, Lighter(body, 0.4f));
    }
    sketch.Pair("M36 28 C30 20 28 10 32 2 C36 12 42 16 48 20 Z", {bone, Lighter(bone, -0.4f)});
    sketch.Shape(
        "M50 16 C64 16 72 26 72 38 C72 46 66 50 65 60 C64 72 58 77 50 77 C42 77 36 72 35 60 C34 50 28 46 28 38 C28 26 36 16 50 16 Z",
        Shaded(body));
    PaintEyes(sketch, 38, 12, 5.5f, choices);
    sketch.PatchPair("M42 60 C44 57 47 58 47 61 C45 62 43 62 42 60 Z", edge);
    sketch.Line("M37 68 C42 73 58 73 63 68", 2, edge);
    sketch.PatchPair("M40 70 L44 71 L42 76 Z", bone);
    sketch.LinePair("M50 22 L50 30 M45 24 L46 30", 1.6f, Lighter(body, -0.4f));
}

static void PaintSkeletonBody(Sketch& sketch, Color body) {
    Ink bones{bone, Lighter(bone, -0.25f)};
    // A path's dark strokes all go down before its bone ones, so where strokes meet, as four do at
    // {18, 78}, no dark line cuts across the joint. The edge shows (6.4 - 3.6) / 2 = 1.4 units on
    // both sides.
    auto limb = [&](std::string_view path) {
        sketch.LinePair(path, 6.4f, edge);
        sketch.LinePair(path, 3.6f, bones);
    };
    sketch.Shape("M26 54 C18 68 16 82 10 97 L22 92 L34 99 L46 93 L58 99 L70 92 L90 97 C84 82 82 68 74 54 Z", Shaded(Lighter(body, -0.45f)));
    limb("M44 80 L40 90 L38 97 L31 98");
    limb("M34 57 L22 66 L18 78 M18 78 L13 83 M18 78 L18 85 M18 78 L23 84");
    sketch.Shape("M36 76 C42 72 58 72 64 76 L60 84 L50 81 L40 84 Z", bones);
    sketch.Line("M50 52 L50 78", 4.5f, bones);
    for (float y : {58.0f, 64.0f, 70.0f}) sketch.LinePair(Format("M49 {0} C42 {1} 36 {1} 34 {2}", y, y - 3, y + 3), 3, bones);
}

static void PaintSkeleton(Sketch& sketch, Color body, Choices& choices, bool whole) {
    if (whole) {
        PaintSkeletonBody(sketch, body);
        sketch.Shrink(0.68f);
    } else {
        sketch.Shape("M10 101 C10 84 26 76 50 76 C74 76 90 84 90 101 Z", Shaded(Lighter(body, -0.4f)));
        for (float y : {84.0f, 91.0f, 98.0f}) sketch.LinePair(Format("M49 {0} C40 {1} 32 {1} 28 {2}", y, y - 3, y + 3), 3, bone);
    }
    sketch.Shape("M50 12 C70 12 80 26 78 44 C77 54 70 56 69 62 L68 74 C60 79 40 79 32 74 L31 62 C30 56 23 54 22 44 C20 26 30 12 50 12 Z",
                 {bone, Lighter(bone, -0.25f)});
    sketch.PatchPair("M30 44 C30 36 38 34 44 38 C48 42 46 52 40 54 C34 54 30 50 30 44 Z", gullet);
    for (float x : {38.5f, 61.5f}) sketch.Patch(Path::Ellipse({x, 45}, {4, 4}), Ink::Glow(white, Lighter(body, 0.1f)));
    sketch.Patch("M50 52 L54 61 L50 59 L46 61 Z", gullet);
    sketch.Line("M38 68 L62 68 M42 65 L42 73 M47 65 L47 74 M53 65 L53 74 M58 65 L58 73", 1.5f, gullet);
    // The one draw that a skeleton takes, made for portrait and whole figure alike.
    if (choices.OneIn(2))
        sketch.Shape("M24 28 L24 8 L36 18 L50 4 L64 18 L76 8 L76 28 C60 22 40 22 24 28 Z", Shaded({0.85f, 0.66f, 0.3f, 1}));
}

static void PaintWatcher(Sketch& sketch, Color body, Choices& choices, bool) {
    for (int i = 0; i < 5; i++) {                                           // stalks
        // The stalks stand at x 22, 36, 50, 64 and 78 and are all rooted at {50, 46}, where the
        // body painted next hides them. A stalk ends at tip + 4, the lower rim of its ball of
        // radius 4.
        float x = 22 + 14 * float(i), tip = choices.Between(4, 14);
        sketch.Line(Format("M50 46 Q{0} 30 {1} {2}", x, x, tip + 4), 5.5f, edge);
        sketch.Line(Format("M50 46 Q{0} 30 {1} {2}", x, x, tip + 4), 3.5f, Lighter(body, -0.1f));
        sketch.Shape(Path::Ellipse({x, tip}, {4, 4}), Ink::Glow(white, glow));
    }
    sketch.Shape("M50 20 C74 20 88 38 88 60 C88 82 72 98 50 98 C28 98 12 82 12 60 C12 38 26 20 50 20 Z", Shaded(body));
    sketch.Shape("O50 52 19", Ink::Glow(white, {0.93f, 0.86f, 0.84f, 1}));
    sketch.Patch("O50 53 11", Ink::Glow(Lighter(body, 0.2f), Lighter(body, -0.4f)));
    sketch.Patch(Path::Ellipse({50, 53}, {choices.Between(3, 6), 7}), edge);
    sketch.Patch("O46 48 2.6", white);
    PaintMouth(sketch, 78, 18, choices);
}

using PaintBody = void (*)(Sketch& sketch, Color body, Choices& choices, bool whole);
struct Kind {
    PaintBody Paint;
    std::vector<std::string_view> Words;
};
// The first kind with a matching word wins, so the order decides for names that fit several: with
// both "stone" and "dragon" it is a golem. A name that matches none becomes a hero, so a new
// monster's word has to be added here.
static const Kind kinds[] = {
    {PaintImp, {"monster", "goblin", "imp", "demon", "devil", "orc", "ogre", "troll", "beast", "boss", "minotaur", "wolf", "bat", "rat"}},
    {PaintSlime, {"slime", "jelly", "ooze", "blob", "mushroom"}},
    {PaintWraith, {"wraith", "ghost", "spirit", "shade", "phantom", "spectre", "reaper"}},
    {PaintGolem, {"golem", "titan", "giant", "stone", "rock", "elemental", "colossus"}},
    {PaintDragon, {"dragon", "drake", "wyrm", "lizard", "serpent", "hydra", "basilisk", "wyvern"}},
    {PaintSkeleton, {"skeleton", "bone", "lich", "undead", "zombie", "skull", "mummy"}},
    {PaintWatcher, {"watcher", "eye", "beholder", "spider", "crawler"}},
};

// Monsters take their chances straight from name.Hash, heroes from the seed of NumberedHero. The
// return ends the search, so only one figure is painted.
void PaintFigure(Painter& painter, const PictureName& name) {
    Sketch sketch(painter);
    for (auto& kind : kinds)
        if (std::ranges::any_of(kind.Words, [&](auto word) { return name.Has(word); })) {
            Choices choices(name.Hash);
            return kind.Paint(sketch, name.Tint, choices, name.Has("figure"));
        }
    PaintHero(sketch, name);
}

}

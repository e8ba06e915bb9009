/*
 * Paints smooth shapes into pixels in memory and leaves the geometry to FreeType. A path is scaled
 * from the painter's units to pixels, copied into an Outline, widened by PenLine if it is to be a
 * line, and cut by Rasterize into runs of covered pixels. Cover blends those runs into the
 * picture, with the colour from a Shade and the strength lowered by the clip. Clip, Cut and the
 * shadows collect the runs in a Plane first. Pixels stay multiplied by their opacity until Finish
 * divides it out again.
 */
#include "platform/draw/painter.h"

#include "core/format.h"
#include "platform/draw/face.h"

#include <SDL_image.h>
#include <ft2build.h>
#include FT_FREETYPE_H
#include FT_OUTLINE_H
#include FT_STROKER_H

#include <algorithm>
#include <memory>
#include <utility>

namespace Qor::Platform {

// --- colours ----------------------------------------------------------------------------------------------------------

Color Mix(Color a, Color b, float part) {
    auto mixed = [&](float x, float y) { return x + (y - x) * part; };
    return {mixed(a.R, b.R), mixed(a.G, b.G), mixed(a.B, b.B), mixed(a.A, b.A)};
}

Color Faded(Color color, float alpha) {
    color.A *= alpha;
    return color;
}

Color Lighter(Color color, float part) {
    // The far end keeps the colour's own opacity, so only the light changes: -0.25 goes a quarter
    // of the way to black.
    float end = part < 0 ? 0 : 1;
    return Mix(color, {end, end, end, color.A}, std::abs(part));
}

Color Gray(Color color) {
    float light = 0.3f * color.R + 0.59f * color.G + 0.11f * color.B;
    return {light, light, light, color.A};
}

Bitmap Gray(Bitmap picture) {
    // The weights add up to 256, so white stays 255. The loop ends only at the exact end, so the
    // bytes must come in fours.
    for (uint8_t* own = picture.Pixels.data(); own != picture.Pixels.data() + picture.Pixels.size(); own += 4)
        own[0] = own[1] = own[2] = uint8_t((77 * own[0] + 151 * own[1] + 28 * own[2] + 128) >> 8);
    return picture;
}

// --- shapes into pixels -----------------------------------------------------------------------------------------------

// A path as the font library keeps it, in pixels.
struct Outline {
    std::vector<FT_Vector> Points;
    std::vector<char> Kinds;
    std::vector<short> Ends;

    Outline() = default;
    explicit Outline(const Path& path) : Kinds(path.Kinds().size()), Ends(path.Ends().begin(), path.Ends().end()) {
        // The count has to fit the short that Get hands over.
        if (path.Points().size() > 32767) throw std::length_error("A path has too many points.");
        for (Vec2 point : path.Points()) Points.push_back({std::lround(point.X * 64), std::lround(point.Y * 64)});
        // This holds only while Path::Kind has FreeType's own tag values: 0 for a quadratic
        // control, 1 for a point on the outline, 2 for a cubic control.
        std::ranges::transform(path.Kinds(), Kinds.begin(), [](Path::Kind kind) { return char(kind); });
    }
    // The result points into this Outline's vectors, so it must not outlive them or a resize.
    // PenLine also lets the stroker write through it, into an Outline that is not const.
    FT_Outline Get() const {
        auto& own = const_cast<Outline&>(*this);                            // the library only reads it
        return {short(Ends.size()), short(Points.size()), own.Points.data(), own.Kinds.data(), own.Ends.data(), FT_OUTLINE_NONE};
    }
};

// Calls span(row, first, count, coverage) for all pixels that the outline touches.
template<class Span>
static void Rasterize(const Outline& shape, int width, int height, Span span) {
    // Direct mode hands over runs instead of filling a bitmap. The clip box keeps them inside the
    // picture, which Cover and Coverage rely on, since they index without a check. A row is the
    // outline's Y, which already grows downwards, so nothing is flipped.
    FT_Raster_Params params{};
    params.flags = FT_RASTER_FLAG_AA | FT_RASTER_FLAG_DIRECT | FT_RASTER_FLAG_CLIP;
    params.clip_box = {0, 0, width, height};
    params.user = &span;
    params.gray_spans = [](int row, int count, const FT_Span* spans, void* user) {
        for (int i = 0; i < count; i++) (*static_cast<Span*>(user))(row, spans[i].x, spans[i].len, spans[i].coverage);
    };
    FT_Outline outline = shape.Get();
    if (!shape.Ends.empty()) FT_Outline_Render(FontLibrary(), &outline, &params);
}

// What a round pen leaves along a path.
static Outline PenLine(const Path& path, float thickness) {
    FT_Stroker made = nullptr;
    if (FT_Stroker_New(FontLibrary(), &made)) throw std::bad_alloc();
    std::unique_ptr<FT_StrokerRec_, decltype(&FT_Stroker_Done)> stroker(made, &FT_Stroker_Done);
    // The stroker takes a radius in 64ths of a pixel, hence 32: a thickness of 3 gives 96, which
    // is 1.5 pixels to either side.
    FT_Stroker_Set(made, std::lround(thickness * 32), FT_STROKER_LINECAP_ROUND, FT_STROKER_LINEJOIN_ROUND, 0);
    Outline source(path), line;
    FT_Outline outline = source.Get();
    FT_UInt points = 0, contours = 0;
    // An open path gets round ends, a closed one a border on either side. If the stroker fails,
    // the empty outline draws nothing.
    if (FT_Stroker_ParseOutline(made, &outline, !path.Closed()) || FT_Stroker_GetCounts(made, &points, &contours)) return line;
    line.Points.resize(points);
    line.Kinds.resize(points);
    line.Ends.resize(contours);
    FT_Outline result = line.Get();
    result.n_points = result.n_contours = 0;                                // the export appends
    FT_Stroker_Export(made, &result);
    return line;
}

// --- pixels -------------------------------------------------------------------------------------------------------------

static int Times(int a, int b) { return (a * b + 127) / 255; }

void Painter::Pixel::Cover(Pixel over, int part) {
    // Only 255 times 255 gives 255 here, so the ink is opaque, the pixel is fully covered and
    // nothing beneath shows.
    if (Times(over.A, part) == 255) {                                       // most of a large picture
        *this = over;
        return;
    }
    // What lies beneath keeps the rest. Opaque white at part 128 over opaque black gives 128 + 0
    // for a colour and 128 + 127 = 255 for the opacity.
    int left = 255 - Times(over.A, part);
    auto mixed = [&](int own, int other) { return uint8_t(std::min(Times(other, part) + Times(own, left), 255)); };
    *this = {mixed(R, over.R), mixed(G, over.G), mixed(B, over.B), mixed(A, over.A)};
}

Painter::Pixel Painter::Pixel::Part(int part) const {
    return {uint8_t(Times(R, part)), uint8_t(Times(G, part)), uint8_t(Times(B, part)), uint8_t(Times(A, part))};
}

// The ink at each pixel. Where two colours run into each other, neighbours are rounded apart, so that no bands appear.
class Painter::Shade {
public:
    Shade(const Ink& ink, Rect bounds) : ink(ink), bounds(bounds), plain(ink.From == ink.To), color(ToPixel(ink.From, 0.5f)) {}
    bool Plain() const { return plain; }
    Pixel Own() const { return color; }
    Pixel At(int x, int y) const {
        // Sixteen rounding steps take the place of the usual 0.5. A value of 100.5 becomes 101 at
        // the eight places that hold 8 or more, and 100 at the other eight, which looks like the
        // shade between.
        static constexpr float thresholds[4][4] = {{0, 8, 2, 10}, {12, 4, 14, 6}, {3, 11, 1, 9}, {15, 7, 13, 5}};
        return ToPixel(ColorAt({float(x) + 0.5f, float(y) + 0.5f}), (thresholds[y & 3][x & 3] + 0.5f) / 16);
    }
    // Without Outwards the colour depends on the row alone, and the thresholds repeat every four
    // columns, so Cover needs just four pixels for a whole run.
    bool SameAlongRows() const { return !ink.Outwards; }
private:
    Color ColorAt(Vec2 point) const {
        Vec2 part = point - (ink.Outwards ? bounds.Center() : bounds.Min);
        // Outwards, this reaches 1 on the ellipse that touches the bounds: in bounds of 100 x 40,
        // 25 to the right of the centre gives 0.5. The corners lie beyond 1 and are clamped.
        float way = ink.Outwards ? std::hypot(part.X / bounds.Size.X, part.Y / bounds.Size.Y) * 2 : part.Y / bounds.Size.Y;
        return Mix(ink.From, ink.To, std::clamp(way, 0.0f, 1.0f));
    }
    static Pixel ToPixel(Color color, float rounding) {
        // The opacity is rounded with the same number as the colours, so a colour of at most 1
        // never ends up above it.
        auto byte = [&](float value) { return uint8_t(std::clamp(value * 255 + rounding, 0.0f, 255.0f)); };
        return {byte(color.R * color.A), byte(color.G * color.A), byte(color.B * color.A), byte(color.A)};
    }
    Ink ink;
    Rect bounds;
    bool plain;
    Pixel color;
};

// Negative sizes count as 0. The parameters hide the members, so this->width is the corrected one;
// it is ready because it is declared before pixels.
Painter::Painter(int width, int height, float pixelsPerUnit)
    : width(std::max(width, 0)), height(std::max(height, 0)), scale(pixelsPerUnit), pixels(size_t(this->width) * size_t(this->height)) {}

void Painter::Cover(int row, int first, int count, int part, const Shade& shade) {
    size_t start = size_t(row) * size_t(width);
    Pixel own[4];
    for (int x = 0; x < 4; x++) own[x] = shade.Plain() ? shade.Own() : shade.At(x, row);
    for (int x = first; x < first + count; x++) {
        size_t at = start + size_t(x);
        pixels[at].Cover(shade.SameAlongRows() ? own[x & 3] : shade.At(x, row), clip.empty() ? part : Times(part, clip[at]));
    }
}

// The bounds are those of the path, not of the outline. A pen line sticks out of them by half its
// thickness and shows the end colours there.
void Painter::Paint(const Outline& outline, const Ink& ink, Rect bounds) {
    Shade shade(ink, bounds);
    Rasterize(outline, width, height, [&](int row, int first, int count, int part) { Cover(row, first, count, part, shade); });
}

void Painter::Fill(const Path& path, const Ink& ink) {
    Path own = ToPixels(path);
    Paint(Outline(own), ink, own.Bounds());
}

void Painter::Draw(const Path& path, float thickness, const Ink& ink) {
    Path own = ToPixels(path);
    Paint(PenLine(own, thickness * scale), ink, own.Bounds());
}

// Pixels that the outline does not touch stay 0. The clip plays no part here.
Painter::Plane Painter::Coverage(const Outline& outline) const {
    Plane plane(pixels.size());
    Rasterize(outline, width, height, [&](int row, int first, int count, int part) {
        std::fill_n(plane.begin() + ptrdiff_t(row) * width + first, count, uint8_t(part));
    });
    return plane;
}

// Replaces an earlier clip instead of narrowing it. An empty path gives a plane of zeros, which
// hides everything, unlike the empty plane that Unclip leaves.
void Painter::Clip(const Path& path) { clip = Coverage(Outline(ToPixels(path))); }

void Painter::Cut(const Path& path) {
    Plane left = Coverage(Outline(ToPixels(path)));
    for (size_t i = 0; i < pixels.size(); i++) pixels[i] = pixels[i].Part(left[i]);
}

void Painter::Fade(float alpha) {
    int left = int(std::lround(std::clamp(alpha, 0.0f, 1.0f) * 255));
    for (Pixel& pixel : pixels) pixel = pixel.Part(left);
}

// --- soft shadows -------------------------------------------------------------------------------------------------------

// Each number becomes the mean of those up to reach steps away.
static void Smear(std::vector<uint8_t>& plane, size_t start, size_t step, int count, int reach) {
    // The copy is needed because plane is overwritten on the way. The zeros at both ends stand for
    // empty surroundings, so a shadow also fades towards the edges of the picture.
    std::vector<uint8_t> line(size_t(count + 2 * reach + 1));
    for (int i = 0; i < count; i++) line[size_t(i + reach)] = plane[start + size_t(i) * step];
    int sum = 0, window = 2 * reach + 1;
    for (int i = 0; i < 2 * reach; i++) sum += line[size_t(i)];
    for (int i = 0; i < count; i++) {
        // The sum takes in the newest number and below gives up the oldest, so the work for each
        // number does not grow with reach. With reach 1, 0 0 255 0 0 becomes 0 85 85 85 0.
        sum += line[size_t(i + 2 * reach)];
        plane[start + size_t(i) * step] = uint8_t((sum + window / 2) / window);
        sum -= line[size_t(i)];
    }
}

void Painter::Shadow(const Path& path, float reach, const Ink& ink) {
    Path own = ToPixels(path);
    Shadow(Outline(own), reach, ink, own.Bounds());
}

void Painter::Shadow(const Outline& outline, float reach, const Ink& ink, Rect bounds) {
    Plane plane = Coverage(outline);
    for (int round = 0; round < 3; round++) {                               // three times square is nearly round
        // Each round spreads by this many pixels, so three make about the whole reach: 6 units at
        // scale 2 give 4 steps a round and 12 pixels together.
        int steps = int(std::lround(reach * scale / 3));
        for (int row = 0; row < height; row++) Smear(plane, size_t(row) * size_t(width), 1, width, steps);
        for (int column = 0; column < width; column++) Smear(plane, size_t(column), size_t(width), height, steps);
    }
    Shade shade(ink, bounds);
    // The clip comes in only here, after the blur, so its edge stays sharp.
    for (int row = 0; row < height; row++)
        for (int x = 0; x < width; x++)
            if (int part = plane[size_t(row) * size_t(width) + size_t(x)]) Cover(row, x, 1, part, shade);
}

// --- words --------------------------------------------------------------------------------------------------------------

void Painter::Write(std::string_view text, const Font& font, Vec2 at, const Ink& ink, float outline) {
    static constexpr Color dark{10 / 255.0f, 13 / 255.0f, 31 / 255.0f, 0.85f};
    Path letters;
    Vec2 pen = {at.X * scale, std::round(at.Y * scale)};
    float size = font.Size * scale;
    Writing writing(font.Bold);
    // The letters join one path, so two colours of ink run over the line as a whole and letters
    // that touch are not blended twice.
    while (!text.empty()) {
        auto step = writing.Next(TakeCharacter(text));
        letters.Add(step.From->Outline(step.Glyph, size).Moved({pen.X + step.Kerning * size, pen.Y}));
        pen.X += step.Advance * size;
    }
    if (letters.Empty()) return;
    if (outline > 0) {
        // The letters are in pixels already, hence the Shadow that does not scale its shape; its
        // reach is still in units. The shadow comes first, then the dark line, then the letters,
        // each on top of the last.
        Shadow(Outline(letters.Moved({0, outline * scale})), outline * OutlineShadow, dark, letters.Bounds());
        // The pen runs along the middle of the letters' edges, so it is twice as thick as the
        // outline; the letters are painted over its inner half.
        Paint(PenLine(letters, outline * 2 * scale), dark, letters.Bounds());
    }
    Paint(Outline(letters), ink, letters.Bounds());
}

// --- the result ---------------------------------------------------------------------------------------------------------

Bitmap Painter::Finish() const {
    Bitmap bitmap{width, height, std::vector<uint8_t>(pixels.size() * 4)};
    uint8_t* to = bitmap.Pixels.data();
    for (Pixel pixel : pixels) {
        auto alone = [&](int value) { return uint8_t(std::min((value * 255 + pixel.A / 2) / pixel.A, 255)); };
        // Opacity 0 would divide by zero, and 255 leaves nothing to change. A colour of 64 at
        // opacity 128 becomes (64 * 255 + 64) / 128 = 128.
        if (pixel.A > 0 && pixel.A < 255) pixel = {alone(pixel.R), alone(pixel.G), alone(pixel.B), pixel.A};
        *to++ = pixel.R, *to++ = pixel.G, *to++ = pixel.B, *to++ = pixel.A;
    }
    return bitmap;
}

Bitmap Rounded(Bitmap picture, float radius) {
    Painter left(picture.Width, picture.Height);
    left.Fill(Path::Box({{}, left.Size()}, radius), Color{1, 1, 1, 1});
    Bitmap mask = left.Finish();
    // Only the opacity is scaled, since the colours of a Bitmap are not multiplied by it.
    for (size_t i = 3; i < mask.Pixels.size(); i += 4) picture.Pixels[i] = uint8_t(Times(picture.Pixels[i], mask.Pixels[i]));
    return picture;
}

Color Bitmap::At(int x, int y) const {
    if (x < 0 || y < 0 || x >= Width || y >= Height) throw std::out_of_range(Format("There is no pixel ({0}, {1}).", x, y));
    const uint8_t* own = &Pixels[(size_t(y) * size_t(Width) + size_t(x)) * 4];
    return {float(own[0]) / 255, float(own[1]) / 255, float(own[2]) / 255, float(own[3]) / 255};
}

std::string Bitmap::ToPng() const {
    std::string png(Pixels.size() + Pixels.size() / 8 + 4096, 0);           // more than packed pixels can take
    auto* surface =
        SDL_CreateRGBSurfaceWithFormatFrom(const_cast<uint8_t*>(Pixels.data()), Width, Height, 32, Width * 4, SDL_PIXELFORMAT_RGBA32);
    auto* target = SDL_RWFromMem(png.data(), int(png.size()));
    // The 0 leaves target open, so that its position can still tell the length of the file below.
    bool saved = surface && target && IMG_SavePNG_RW(surface, target, 0) == 0;
    if (target) png.resize(size_t(SDL_RWtell(target))), SDL_RWclose(target);
    // The surface only borrows Pixels, so they stay. Everything is released before the throw.
    SDL_FreeSurface(surface);
    if (!saved) throw std::runtime_error(Format("The picture cannot be packed: {0}", SDL_GetError()));
    return png;
}

}

/*
 * Opens font files with FreeType and turns characters into glyph numbers, measures and outlines. A
 * Writing asks FaceWith for the first face that has a character, then adds advance and kerning
 * from that face. Measures are parts of the font size and hold for every size, while outlines are
 * made for one size in pixels. The shared faces are opened at first use and stay open until the
 * program ends.
 */
#include "platform/draw/face.h"

#include "core/format.h"

#include <ft2build.h>
#include FT_FREETYPE_H
#include FT_ADVANCES_H

#include <cmath>
#include <utility>

namespace Qor::Platform {

// Each Face calls this while it is constructed, so the library is finished before any static face
// and is destroyed after it. The faces need that order, since closing one still uses the library.
FT_LibraryRec_* FontLibrary() {
    static const std::unique_ptr<FT_LibraryRec_, decltype(&FT_Done_FreeType)> library = [] {
        FT_Library made = nullptr;
        if (FT_Init_FreeType(&made)) throw std::runtime_error("The font library does not start.");
        return std::unique_ptr<FT_LibraryRec_, decltype(&FT_Done_FreeType)>(made, &FT_Done_FreeType);
    }();
    return library.get();
}

void Face::Close::operator()(FT_FaceRec_* face) const { FT_Done_Face(face); }

Face::Face(const std::string& file) {
    std::string path = "/usr/share/fonts/" + file;
    FT_Face opened = nullptr;
    if (FT_New_Face(FontLibrary(), path.c_str(), 0, &opened))
        throw std::runtime_error(Format("The font {0} is missing: install the packages of packages.txt.", path));
    face.reset(opened);
}

Face& Face::Text(bool bold) {
    static Face regular("truetype/dejavu/DejaVuSansCondensed.ttf"), strong("truetype/dejavu/DejaVuSansCondensed-Bold.ttf");
    return bold ? strong : regular;
}

Face& Face::Signs(bool bold) {
    static Face regular("truetype/dejavu/DejaVuSans.ttf"), strong("truetype/dejavu/DejaVuSans-Bold.ttf");
    return bold ? strong : regular;
}

std::span<Face> Face::Foreign() {
    static Face faces[]{Face("truetype/droid/DroidSansFallbackFull.ttf"), Face("truetype/ancient-scripts/Symbola_hint.ttf")};
    return faces;
}

uint32_t Face::Find(char32_t character) {
    auto [known, isNew] = glyphs.try_emplace(character);
    // A missing character is remembered as 0 too, so the font is asked only once for each.
    if (isNew) known->second = FT_Get_Char_Index(face.get(), character);
    return known->second;
}

float Face::Advance(uint32_t glyph) {
    auto [known, isNew] = advances.try_emplace(glyph);
    FT_Fixed units = 0;
    // Unscaled advances come in font units: 1024 of 2048 to the em give 0.5. If FreeType reports
    // an error, the width stays 0 and is kept.
    if (isNew && !FT_Get_Advance(face.get(), glyph, FT_LOAD_NO_SCALE, &units)) known->second = float(units) / float(face->units_per_EM);
    return known->second;
}

float Face::Kerning(uint32_t left, uint32_t right) {
    FT_Vector units{};
    FT_Get_Kerning(face.get(), left, right, FT_KERNING_UNSCALED, &units);
    return float(units.x) / float(face->units_per_EM);
}

Path Face::Outline(uint32_t glyph, float pixels) {
    // FreeType counts in 64ths, and at 72 dots per inch a point is a pixel: 20 pixels are passed
    // as 1280. The face keeps its size between calls, so it is set only when it changes.
    if (size != pixels) FT_Set_Char_Size(face.get(), 0, FT_F26Dot6(std::lround(pixels * 64)), 72, 72);
    size = pixels;
    Path path;
    if (FT_Load_Glyph(face.get(), glyph, FT_LOAD_TARGET_LIGHT | FT_LOAD_NO_BITMAP)) return path;
    const FT_Outline& outline = face->glyph->outline;
    for (int i = 0; i < outline.n_points; i++) {
        // Font heights grow upwards and those of the path downwards, hence the minus.
        path.points.push_back({float(outline.points[i].x) / 64, -float(outline.points[i].y) / 64});
        path.kinds.push_back(Path::Kind(FT_CURVE_TAG(outline.tags[i])));
    }
    path.ends.assign(outline.contours, outline.contours + outline.n_contours);
    return path.Close();
}

static std::pair<Face*, uint32_t> FaceWith(char32_t character, bool bold) {
    auto& usual = Face::Text(bold);
    if (uint32_t glyph = usual.Find(character)) return {&usual, glyph};
    auto& signs = Face::Signs(bold);
    if (uint32_t glyph = signs.Find(character)) return {&signs, glyph};
    for (auto& face : Face::Foreign())
        if (uint32_t glyph = face.Find(character)) return {&face, glyph};
    // Nobody has it: glyph 0 of the usual face is its mark for missing characters, and
    // HasCharacter relies on that 0.
    return {&usual, 0};
}

Writing::Step Writing::Next(char32_t character) {
    auto [own, glyph] = FaceWith(character, bold);
    // Glyph numbers mean something only within their own face, so there is no kerning across a
    // change of face, at the start or after a missing glyph.
    float kerning = own == face && previous ? own->Kerning(previous, glyph) : 0;
    face = own;
    previous = glyph;
    return {own, glyph, kerning, own->Advance(glyph) + kerning};
}

}

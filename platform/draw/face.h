#pragma once

#include "platform/draw/path.h"

#include <cstdint>
#include <memory>
#include <span>
#include <string>
#include <unordered_map>

struct FT_FaceRec_;
struct FT_LibraryRec_;

namespace Qor::Platform {

FT_LibraryRec_* FontLibrary();

// One font file. Sizes are parts of the font size.
class Face {
public:
    static Face& Text(bool bold);                                           // DejaVu Sans Condensed
    static Face& Signs(bool bold);                                          // DejaVu Sans, which has more of them
    static std::span<Face> Foreign();                                       // for what players write: other scripts, small pictures

    explicit Face(const std::string& file);
    uint32_t Find(char32_t character);                                      // the glyph's number; 0 when it has none
    float Advance(uint32_t glyph);
    float Kerning(uint32_t left, uint32_t right);
    Path Outline(uint32_t glyph, float pixels);                             // in pixels, fitted to their rows; the baseline is at 0
private:
    struct Close {
        void operator()(FT_FaceRec_* face) const;
    };
    std::unique_ptr<FT_FaceRec_, Close> face;
    std::unordered_map<char32_t, uint32_t> glyphs;
    std::unordered_map<uint32_t, float> advances;
    float size = 0;
};

// Walks along a line, character by character.
class Writing {
public:
    explicit Writing(bool bold) : bold(bold) {}
    struct Step {
        Face* From;
        uint32_t Glyph;
        float Kerning;                                                      // moves this glyph towards the one before
        float Advance;                                                      // with the kerning
    };
    Step Next(char32_t character);
private:
    bool bold;
    Face* face = nullptr;
    uint32_t previous = 0;
};

}

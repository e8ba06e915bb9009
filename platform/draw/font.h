#pragma once

#include <string_view>

namespace Qor::Platform {

// How a text is written: DejaVu Sans Condensed in a size of canvas units.
struct Font {
    float Size = 20;
    bool Bold = false;
    bool operator==(const Font&) const = default;
};
void ReadText(std::string_view text, Font& value);                          // "20" or "bold 22"; else std::invalid_argument

inline constexpr float LineHeight = 1.22f;                                  // from one line to the next, in font sizes

inline constexpr float CapitalHeight = 0.729f;                              // in font sizes

// As wide as one line is drawn, in canvas units: the same on every display, so texts break alike everywhere.
float TextWidth(std::string_view text, const Font& font);
size_t LengthThatFits(std::string_view text, const Font& font, float room);              // bytes of its beginning

char32_t TakeCharacter(std::string_view& text);                             // the first one of a UTF-8 text; U+FFFD for stray bytes
bool HasCharacter(char32_t character);                                      // the font can write it

}

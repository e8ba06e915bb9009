/*
 * Reads font settings, takes UTF-8 texts apart and measures them. Both measuring functions walk
 * through the text with TakeCharacter and a Writing, so they agree on kerning and on substitute
 * faces.
 */
#include "platform/draw/font.h"

#include "core/format.h"
#include "platform/draw/face.h"

#include <unicode/utf8.h>

namespace Qor::Platform {

void ReadText(std::string_view text, Font& value) {
    auto size = TrimBlanks(text);
    bool bold = size.starts_with("bold ");
    if (bold) size.remove_prefix(5);
    auto number = TryParseNumber<float>(size);
    // Written as a negation so that NaN is refused as well. The value is assigned only after this
    // check and stays as it was when this throws.
    if (!number || !(*number >= 1 && *number <= 400)) throw std::invalid_argument(Format("'{0}' is no font: \"20\" or \"bold 22\".", text));
    value = {*number, bold};
}

char32_t TakeCharacter(std::string_view& text) {
    static constexpr char32_t replacement = 0xFFFD;
    if (text.empty()) return replacement;
    int32_t read = 0, length = int32_t(std::min<size_t>(text.size(), 4));
    UChar32 character = 0;
    // Moves on by at least one byte even when the bytes are malformed, so loops that take
    // characters come to an end.
    U8_NEXT(text.data(), read, length, character);
    text.remove_prefix(size_t(read));
    return character < 0 ? replacement : char32_t(character);
}

bool HasCharacter(char32_t character) { return Writing(false).Next(character).Glyph != 0; }

float TextWidth(std::string_view text, const Font& font) {
    float width = 0;
    Writing writing(font.Bold);
    while (!text.empty()) width += writing.Next(TakeCharacter(text)).Advance;
    return width * font.Size;
}

size_t LengthThatFits(std::string_view text, const Font& font, float room) {
    float width = 0;
    Writing writing(font.Bold);
    for (auto rest = text; !rest.empty();) {
        size_t length = text.size() - rest.size();
        width += writing.Next(TakeCharacter(rest)).Advance;
        // The character that goes too far is left out whole: with 12 units each and room for 30,
        // the third one reaches 36 and the answer is the length of two. It is 0 when not even the
        // first fits.
        if (width * font.Size > room) return length;
    }
    return text.size();
}

}

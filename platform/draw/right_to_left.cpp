/*
 * Prepares text for a drawer that sets characters one after another from left to right. A quick
 * scan returns texts without right-to-left characters as they came; the others pass through ICU as
 * UTF-16 and come back as UTF-8. Letters have to be joined before a line is reordered, because the
 * shaping reads them in logical order.
 */
#include "platform/draw/right_to_left.h"

#include "platform/draw/font.h"

#include <unicode/ubidi.h>
#include <unicode/unistr.h>
#include <unicode/ushape.h>

#include <memory>

namespace Qor::Platform {

static bool HasSuch(std::string_view text) {
    while (!text.empty()) {
        // U+0590 starts with the byte 0xD6 in UTF-8, so no lower lead byte can begin a character
        // looked for here.
        if (static_cast<unsigned char>(text.front()) < 0xD6) {              // all that most texts are made of
            text.remove_prefix(1);
            continue;
        }
        char32_t character = TakeCharacter(text);
        // The second range holds the joined forms that JoinLetters puts out, so InDrawingOrder
        // still recognises its result.
        if ((character >= 0x590 && character < 0x900) || (character >= 0xFB1D && character < 0xFF00)) return true;
    }
    return false;
}

template<class Write>
static std::string Rewritten(std::string_view text, Write write) {
    auto source = icu::UnicodeString::fromUTF8({text.data(), int32_t(text.size())});
    icu::UnicodeString target;
    UErrorCode error = U_ZERO_ERROR;
    // Five units get room for eleven. If ICU reports an error, the text comes back unchanged.
    int32_t room = source.length() * 2 + 1, length = write(source, target.getBuffer(room), room, error);
    target.releaseBuffer(U_SUCCESS(error) ? length : 0);
    std::string result;
    return U_SUCCESS(error) ? target.toUTF8String(result) : std::string(text);
}

std::string JoinLetters(std::string_view text) {
    if (!HasSuch(text)) return std::string(text);
    return Rewritten(text, [](auto& source, char16_t* target, int32_t room, UErrorCode& error) {
        constexpr uint32_t options = U_SHAPE_LETTERS_SHAPE | U_SHAPE_LENGTH_GROW_SHRINK | U_SHAPE_TEXT_DIRECTION_LOGICAL;
        return u_shapeArabic(source.getBuffer(), source.length(), target, room, options, &error);
    });
}

std::string InDrawingOrder(std::string_view line) {
    if (!HasSuch(line)) return std::string(line);
    return Rewritten(line, [](auto& source, char16_t* target, int32_t room, UErrorCode& error) {
        std::unique_ptr<UBiDi, decltype(&ubidi_close)> order(ubidi_open(), &ubidi_close);
        // The first character with a direction of its own decides that of the line; without one it
        // runs left to right.
        ubidi_setPara(order.get(), source.getBuffer(), source.length(), UBIDI_DEFAULT_LTR, nullptr, &error);
        return ubidi_writeReordered(order.get(), target, room, UBIDI_DO_MIRRORING, &error);
    });
}

}

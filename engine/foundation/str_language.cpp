/*
 * Changes letter case, compares texts and removes blanks with the help of ICU. ToUpper,
 * ToTitleCase, ToSentenceCase and Compare read TextLocale on each call, so they follow the latest
 * CountIn; ToLowerInvariant and RemoveWhitespace do not use it. The case mappings share Mapped,
 * which turns ICU's error codes into exceptions.
 */
#include "engine/foundation/str.h"

#include "engine/foundation/language.h"

#include <unicode/casemap.h>
#include <unicode/coll.h>
#include <unicode/locid.h>
#include <unicode/uchar.h>

#include <algorithm>
#include <memory>
#include <stdexcept>

// What depends on letters and on the player's language.
namespace Qor::Engine::Str {
namespace {

void Check(UErrorCode error) {
    if (U_FAILURE(error)) throw std::runtime_error(u_errorName(error));
}

template<class Map>
std::string Mapped(std::string_view text, Map map) {
    std::string mapped;
    // The size is only a hint for the first allocation; the result may be longer than the source.
    icu::StringByteSink<std::string> sink(&mapped, int32_t(text.size()));
    auto error = U_ZERO_ERROR;
    map(icu::StringPiece(text.data(), int32_t(text.size())), sink, error);
    Check(error);
    return mapped;
}

std::string Titled(std::string_view text, uint32_t options) {
    return Mapped(text, [&](auto source, auto& sink, auto& error) {
        icu::CaseMap::utf8ToTitle(TextLocale.c_str(), options, nullptr, source, sink, nullptr, error);
    });
}

}

std::string ToLowerInvariant(std::string_view text) {
    // Bytes from 0x80 on belong to letters beyond ASCII, which need ICU's tables. For the rest,
    // the loop below makes "ID" into "id" even when the player's language is Turkish.
    if (std::any_of(text.begin(), text.end(), [](char c) { return uint8_t(c) >= 0x80; }))
        return Mapped(text, [](auto source, auto& sink, auto& error) { icu::CaseMap::utf8ToLower("", 0, source, sink, nullptr, error); });
    std::string lower(text);                                                // nearly all are plain, and there are many
    for (char& c : lower)
        if (c >= 'A' && c <= 'Z') c = char(c - 'A' + 'a');
    return lower;
}

// In Turkish, "i" becomes a dotted capital, so the result is for display and unfit for keys.
std::string ToUpper(std::string_view text) {
    return Mapped(text, [](auto source, auto& sink, auto& error) {
        icu::CaseMap::utf8ToUpper(TextLocale.c_str(), 0, source, sink, nullptr, error);
    });
}

std::string ToTitleCase(std::string_view text) { return Titled(text, 0); }
// The whole text counts as one word, so "hello WORLD" becomes "Hello world". Without the
// adjustment the very first character is the one raised, even if it is a digit: "3 Apples" becomes
// "3 apples".
std::string ToSentenceCase(std::string_view text) { return Titled(text, U_TITLECASE_WHOLE_STRING | U_TITLECASE_NO_BREAK_ADJUSTMENT); }

int32_t Compare(std::string_view a, std::string_view b) {
    auto error = U_ZERO_ERROR;
    icu::Locale language(TextLocale.c_str());
    std::unique_ptr<icu::Collator> order(icu::Collator::createInstance(language, error));      // from a cache of the library
    // Must come before the collator is used, as there may be none after a failure.
    Check(error);
    return order->compareUTF8({a.data(), int32_t(a.size())}, {b.data(), int32_t(b.size())}, error);
}

std::string RemoveWhitespace(std::string_view text) {
    std::string kept;
    for (int32_t start = 0, next = 0, size = int32_t(text.size()); start < size; start = next) {
        UChar32 letter;
        // Moves next past one whole character, so blanks of several bytes, such as the no-break
        // space, go as a unit. Malformed bytes give a negative letter and are kept.
        U8_NEXT(text.data(), next, size, letter);
        if (letter < 0 || !u_isUWhiteSpace(letter)) kept += text.substr(size_t(start), size_t(next - start));
    }
    return kept;
}

}

#pragma once

#include "core/enumeration.h"
#include "core/format.h"
#include "core/ordered_map.h"
#include "engine/foundation/localization.h"

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

// Texts beyond core/format.h: numbers and durations for players, letter case, and small repairs.
namespace Qor::Engine::Str {

// Strict, and the same on every device. The FormatError names the text.
int32_t ToInt(std::string_view text);
int64_t ToLong(std::string_view text);
float ToFloat(std::string_view text);
bool ToBool(std::string_view text);

// --- letter case and order ---

std::string ToLowerInvariant(std::string_view text);                        // for ids and keys: the same on every device
std::string ToUpper(std::string_view text);                                 // this and the rest by the player's language
std::string ToTitleCase(std::string_view text);                             // Each Word Starts Large
std::string ToSentenceCase(std::string_view text);
int32_t Compare(std::string_view a, std::string_view b);                    // below, at or above 0, as a dictionary has them

// --- durations ---

ENUM(TimeFormat, int32_t, Short, TwoSignificant, Full)      // two units without zeros and seconds; two units; all of them

// 2d 5h or, long, 2 days 5 hours, in the player's language. Less than a minute is < 1m where seconds are not to be shown.
std::string& AppendFormatToTime(std::string& text, const ILocalization& localization, int32_t seconds, bool showSeconds,
                                bool longDescription, TimeFormat timeFormat);
void FormatToClockTime(std::string& text, int32_t seconds, bool showFull, bool showZeroes);    // 1:02:05 or, with zeroes, 01:02:05

// --- numbers ---

std::string FormatDecimal(float number, std::string_view format = "{0}");   // as the player writes it: 1.5 or 1,5
void AppendFormatToRoman(std::string& text, int32_t number);               // the last four digits
std::string ToRomanNumeral(int32_t number);
std::string ExtraZeroString(int32_t number, int32_t decimals = 1);          // filled to decimals + 1 digits
std::string FormatToMonth(const ILocalization& localization, int32_t month, bool fullName);
std::string& AppendFormatAbbreviateNumber(std::string& text, int32_t number, const ILocalization& localization);      // 100k, 10M
std::string FormatAbbreviateNumber(int32_t number, const ILocalization& localization);

// --- lists ---

template<class List>
std::string Join(const List& list, std::string_view separator = ", ") {
    std::string joined;
    for (auto& item : list) joined += (joined.empty() ? "" : std::string(separator)) + Value(item).ToString();
    return joined;
}

// --- repairs ---

std::string& Trim(std::string& text);                                       // at the end
std::string RemoveWhitespace(std::string_view text);
std::string ReplaceKey(std::string_view text, std::string_view key, int32_t value);
std::string ReplaceKey(std::string_view text, std::string_view key, float value);      // two decimals at most, the sign by language

std::string PercentDecoded(std::string_view text);                          // "%21" is "!"; a percent sign without two digits stays as it is

// The query of a link by name; a name given twice has both values, joined by a comma.
OrderedMap<std::string, std::string> DecodeQueryParameters(std::string_view uri);

}

// Durations in English, where no texts have arrived yet.
namespace Qor::Engine::TimerFormat {
std::string Format(int64_t seconds, bool longFormat, bool includeSeconds);
}

/*
 * Parses numbers, writes numbers and durations for players, and repairs texts and links. Functions
 * that need words build a key and look it up in the ILocalization they are given, while
 * FormatDecimal takes its sign from the shared DecimalSign. Those named Append, and
 * FormatToClockTime, add to the caller's text and leave what it already holds. TimerFormat has its
 * English words built in and needs no localization.
 */
#include "engine/foundation/str.h"

#include "core/format.h"

#include <algorithm>
#include <array>
#include <charconv>

namespace Qor::Engine {
namespace Str {

template<class Number>
static Number Parse(std::string_view text) {
    // The error is thrown anew with the text added, since the message alone would not tell which
    // input failed.
    try {
        return ParseNumber<Number>(text);
    } catch (const FormatError& error) {
        throw FormatError(Format("{0} s='{1}'", error.what(), text));
    }
}

int32_t ToInt(std::string_view text) { return Parse<int32_t>(text); }
int64_t ToLong(std::string_view text) { return Parse<int64_t>(text); }
float ToFloat(std::string_view text) { return Parse<float>(text); }

bool ToBool(std::string_view text) {
    // Letter case and surrounding blanks do not count, but "1" or an empty text throws.
    auto word = ToLowerInvariant(TrimBlanks(text));
    if (word != "true" && word != "false") throw FormatError(Format("String was not recognized as a valid Boolean. s='{0}'", text));
    return word == "true";
}

// --- durations ---

struct TimeUnit {
    int32_t Seconds;
    std::string_view Name;
};
// Must run from the longest to the shortest: the loops divide by each unit and pass the remainder
// on to the next.
static constexpr std::array<TimeUnit, 4> TimeUnits = {{{86400, "days"}, {3600, "hours"}, {60, "minutes"}, {1, "seconds"}}};

std::string& AppendFormatToTime(std::string& text, const ILocalization& localization, int32_t seconds, bool showSeconds,
                                bool longDescription, TimeFormat timeFormat) {
    auto append = [&](std::string_view amount, std::string_view unit) {
        text += amount;
        if (longDescription) text += ' ';
        // The unit completes the key: "word.days" for long texts, "abbreviation.days" for short
        // ones.
        text += localization.GetLocalization(Format("{0}.{1}", longDescription ? "word" : "abbreviation", unit));
    };
    // Zero and negative durations end here too. What goes on is at least a minute, so the search
    // for the first unit stops at minutes at the latest.
    if (seconds < 60) {
        if (showSeconds) append(std::to_string(seconds), "seconds");
        else append(" < 1", "minutes");
        return text;
    }
    size_t first = 0;
    while (seconds < TimeUnits[first].Seconds) first++;
    // Short never reaches the seconds: 90 seconds are 1 minute there, but 1 minute 30 seconds with
    // TwoSignificant. Full runs from the first unit to the seconds.
    size_t end = std::min<size_t>(first + (timeFormat == TimeFormat::Full ? 4 : 2), timeFormat == TimeFormat::Short ? 3 : 4);
    for (size_t i = first; i < end; i++) {
        auto [length, unit] = TimeUnits[i];
        int32_t amount = seconds / length;
        seconds %= length;
        // A skipped zero is not made up for by a smaller unit: 86460 seconds, a day and a minute,
        // are just 1 day in Short and 1 day 0 hours in TwoSignificant.
        if (amount == 0 && timeFormat == TimeFormat::Short) continue;
        if (i > first) text += ' ';
        append(std::to_string(amount), unit);
    }
    return text;
}

void FormatToClockTime(std::string& text, int32_t seconds, bool showFull, bool showZeroes) {
    bool started = showFull;
    for (auto [length, unit] : TimeUnits) {
        int32_t amount = seconds / length;
        seconds %= length;
        bool last = length == 1;
        // The first unit above zero starts the clock, and from there on zeros are written as well.
        // The seconds are there in any case, so 0 gives "00".
        started = started || amount > 0 || last;
        if (!started) continue;
        text += showZeroes || last ? ExtraZeroString(amount) : std::to_string(amount);
        if (!last) text += ':';
    }
}

// --- numbers ---

std::string ToRomanNumeral(int32_t number) {
    // Descending, with the subtractive pairs in their places, so that taking the largest value
    // that fits is enough: 1994 becomes M, CM, XC, IV. Zero and negative numbers give an empty
    // text.
    static constexpr std::pair<int32_t, std::string_view> numerals[] = {
        {1000, "M"}, {900, "CM"}, {500, "D"}, {400, "CD"}, {100, "C"}, {90, "XC"}, {50, "L"},
        {40, "XL"},  {10, "X"},   {9, "IX"},  {5, "V"},    {4, "IV"},  {1, "I"},
    };
    std::string text;
    for (auto& [value, numeral] : numerals)
        for (; number >= value; number -= value) text += numeral;
    return text;
}

// 12024 is written as 2024, MMXXIV; 10000 adds nothing.
void AppendFormatToRoman(std::string& text, int32_t number) { text += ToRomanNumeral(number % 10000); }

std::string ExtraZeroString(int32_t number, int32_t decimals) {
    auto digits = std::to_string(number);
    // Negative numbers and those already long enough stay as they are. With 2 decimals, 7 becomes
    // "007" and 123 stays "123".
    if (number < 0 || decimals < int32_t(digits.size())) return digits;
    return std::string(size_t(decimals) + 1 - digits.size(), '0') + digits;
}

std::string FormatToMonth(const ILocalization& localization, int32_t month, bool fullName) {
    static constexpr std::string_view months[] = {"january", "february", "march",     "april",   "may",      "june",
                                                  "july",    "august",   "september", "october", "november", "december"};
    // Keeps the index into the names in range; month 13 is shown as "13".
    if (month < 1 || month > 12) return std::to_string(month);
    return localization.GetLocalization(Format("{0}{1}", fullName ? "month." : "month.abbreviation.", months[month - 1]));
}

std::string& AppendFormatAbbreviateNumber(std::string& text, int32_t number, const ILocalization& localization) {
    if (number < 100'000) return text += std::to_string(number);
    // Thousands go on up to 9,999,999, which is shown as 9999 thousand; 10,000,000 is 10 million.
    // The division cuts off and never rounds up.
    bool millions = number > 9'999'999;
    text += std::to_string(number / (millions ? 1'000'000 : 1'000));
    return text += localization.GetLocalization(millions ? "abbreviation.million" : "abbreviation.thousand");
}

std::string FormatAbbreviateNumber(int32_t number, const ILocalization& localization) {
    std::string text;
    return AppendFormatAbbreviateNumber(text, number, localization);
}

// --- repairs ---

std::string& Trim(std::string& text) {
    // For a text of nothing but blanks the search gives npos, and adding 1 wraps it to 0, so
    // everything is erased.
    text.erase(text.find_last_not_of(" \t\n\r\v\f") + 1);
    return text;
}

static std::string ReplaceAll(std::string_view text, std::string_view key, std::string_view replacement) {
    std::string replaced;
    // Only what follows a match is searched again, so a key within the replacement is left alone.
    // An empty key would match forever and is ruled out.
    for (auto found = text.find(key); found != text.npos && !key.empty(); found = text.find(key)) {
        replaced.append(text.substr(0, found)).append(replacement);
        text.remove_prefix(found + key.size());
    }
    return replaced.append(text);
}

std::string ReplaceKey(std::string_view text, std::string_view key, int32_t value) { return ReplaceAll(text, key, std::to_string(value)); }

std::string ReplaceKey(std::string_view text, std::string_view key, float value) {
    return ReplaceAll(text, key, FormatDecimal(value, "{0:0.##}"));
}
std::string FormatDecimal(float number, std::string_view format) {
    const Value value = number;
    return FormatValues(format, {&value, 1}, DecimalSign);
}

std::string PercentDecoded(std::string_view text) {
    std::string decoded;
    for (size_t i = 0; i < text.size(); i++) {
        uint8_t byte = 0;
        // At the end of the text this is shorter than two characters instead of throwing, as i + 1
        // is at most the size.
        auto digits = text.substr(i + 1, 2);
        auto end = digits.data() + digits.size();
        // Both characters must be read as hexadecimal digits: "%4G" stops after the 4 and stays as
        // it is.
        if (text[i] == '%' && digits.size() == 2 && std::from_chars(digits.data(), end, byte, 16).ptr == end) {
            decoded += char(byte);
            i += 2;
        } else decoded += text[i];
    }
    return decoded;
}

OrderedMap<std::string, std::string> DecodeQueryParameters(std::string_view uri) {
    OrderedMap<std::string, std::string> parameters;
    // The fragment goes first, so that a question mark behind the # does not start a query.
    uri = uri.substr(0, uri.find('#'));
    auto rest = uri.substr(std::min(uri.find('?'), uri.size()));
    while (!rest.empty()) {
        rest.remove_prefix(1);                                              // the question mark, then each ampersand
        auto piece = rest.substr(0, rest.find('&'));
        rest.remove_prefix(piece.size());
        if (piece.empty()) continue;
        auto equals = piece.find('=');
        // Decoded only after splitting, so an encoded "%26" or "%3D" becomes part of the name or
        // value and does not separate anything.
        auto name = PercentDecoded(piece.substr(0, equals));
        auto value = equals == piece.npos ? "" : PercentDecoded(piece.substr(equals + 1));
        auto known = parameters.Find(name);
        // "a=1&a=2" gives a the value "1,2".
        if (known && equals != piece.npos) value = *known + "," + value;
        parameters.Set(name, value);
    }
    return parameters;
}

}

// --- durations in English ---

std::string TimerFormat::Format(int64_t seconds, bool longFormat, bool includeSeconds) {
    static constexpr struct {
        int64_t Seconds;
        std::string_view Name, End;
    } units[] = {{86400, "day", " "}, {3600, "hour", " "}, {60, "minute", " "}, {1, "second", ""}};
    std::string text;
    int32_t shown = 0;
    for (auto& [length, name, end] : units) {
        int64_t amount = seconds / length;
        seconds %= length;
        if (amount < 1 && shown == 0) continue;
        // Counts places from the first unit above zero, and a zero in the second place uses it up:
        // 3605 seconds show the hour alone, not the 5 seconds.
        if (++shown > 2 || (length == 1 && !includeSeconds)) break;
        if (amount < 1) continue;
        text += std::to_string(amount);
        if (longFormat) text.append(" ").append(name);
        else text += name[0];
        text += longFormat && amount > 1 ? "s " : end;
    }
    return text;
}

}

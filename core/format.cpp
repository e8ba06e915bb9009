/*
 * Fills composite templates with typed values and reads numbers back from text, using to_chars and
 * from_chars so that the locale plays no part. AppendFormat copies plain characters and hands what
 * stands between braces to AppendItem, which picks the argument, lets Formatted apply the format
 * and pads the result. Number formats pass through Decimal, so that Fixed rounds decimal digits
 * instead of binary fractions. Errors rise as FormatError: FormatValues catches and logs them,
 * while direct callers of AppendFormat receive them. WordFor and AppendItem read their own numbers
 * with the parsing functions below.
 */
#include "core/format.h"

#include "core/log.h"

#include <algorithm>
#include <charconv>
#include <cmath>

namespace Qor {
namespace {

// A finite number as decimal digits: 0.Digits times ten to the power Point.
struct Decimal {
    bool Negative = false;
    // Empty only in a default Decimal, by which Formatted marks NaN and infinity.
    std::string Digits;
    // 12.5 has the digits 125 and Point 2; 0.05 has the digit 5 and Point -1.
    int Point = 0;
};

// The scientific form lists the same count of digits at any magnitude: 1234.5 with 7 digits is
// 1.234500e+03, which gives Digits 1234500 and Point 4.
Decimal ToDecimal(double value, int digits) {
    char buffer[64];
    auto end = std::to_chars(buffer, buffer + sizeof buffer, value, std::chars_format::scientific, digits - 1).ptr;
    std::string_view text(buffer, size_t(end - buffer));
    Decimal decimal;
    decimal.Negative = text.starts_with('-');
    if (decimal.Negative) text.remove_prefix(1);
    auto exponent = text.find('e');
    for (char c : text.substr(0, exponent))
        if (c != '.') decimal.Digits += c;
    auto power = text.substr(exponent + 1);
    // from_chars accepts a minus but no plus; with the plus left in, Point would stay 0.
    if (power.starts_with('+')) power.remove_prefix(1);
    std::from_chars(power.data(), power.data() + power.size(), decimal.Point);
    // The scientific form has one digit before its point and Decimal has none, so the power is one
    // higher.
    decimal.Point++;
    return decimal;
}

// Integers do not pass through double, which cannot hold every 64-bit value. -250 gives the digits
// 250 and Point 3.
Decimal ToDecimal(std::string_view integer) {
    Decimal decimal;
    decimal.Negative = integer.starts_with('-');
    decimal.Digits = integer.substr(decimal.Negative);
    decimal.Point = int(decimal.Digits.size());
    return decimal;
}

// Rounds halves away from zero to `most` decimals and drops zeros at the end down to `least`.
std::string Fixed(Decimal decimal, int least, int most, bool groups) {
    auto& [negative, digits, point] = decimal;
    // Point serves as an index below, so it must not be negative: 0.05 becomes the digits 05 with
    // Point 0.
    if (point < 0) digits.insert(0, size_t(-point), '0'), point = 0;
    auto keep = size_t(point + most);
    bool up = digits.size() > keep && digits[keep] >= '5';
    // Cuts what is too much, but also pads what is too short: 7 at two decimals becomes 700.
    digits.resize(keep, '0');
    // Carries through the nines. 9.96 at one decimal keeps 99, which turns into 00; the carry left
    // over goes in front as 1, and 100 with Point 2 reads 10.0.
    for (size_t i = keep; up && i-- > 0;) {
        up = digits[i] == '9';
        digits[i] = up ? '0' : char(digits[i] + 1);
    }
    if (up) digits.insert(0, 1, '1'), point++;
    std::string whole = digits.substr(0, size_t(point)), part = digits.substr(size_t(point));
    while (int(part.size()) > least && part.back() == '0') part.pop_back();
    // When the whole part is all zeros, the search returns npos and the minimum erases everything;
    // the next line puts a single 0 back.
    whole.erase(0, std::min(whole.find_first_not_of('0'), whole.size()));
    if (whole.empty()) whole = "0";
    if (groups)
        for (int i = int(whole.size()) - 3; i > 0; i -= 3) whole.insert(size_t(i), 1, ',');
    // Tested after rounding, so that -0.4 without decimals shows as 0 and not as -0.
    bool zero = whole == "0" && part.find_first_not_of('0') == part.npos;
    return (negative && !zero ? "-" : "") + whole + (part.empty() ? "" : "." + part);
}

// The limit on digits hides the binary remainder: 0.1 + 0.2 as a double shows as 0.3 with 15
// digits.
std::string ShortestText(double value, int digits) {
    if (std::isnan(value)) return "NaN";
    if (std::isinf(value)) return value > 0 ? "Infinity" : "-Infinity";
    char buffer[64];
    auto end = std::to_chars(buffer, buffer + sizeof buffer, value, std::chars_format::general, digits).ptr;
    std::string text(buffer, end);
    std::replace(text.begin(), text.end(), 'e', 'E');
    return text;
}

std::string WordFor(const Value& value, std::string_view words) {
    auto forms = Split(words, '|');
    auto number = TryParseNumber<double>(value.ToString());                 // half a day takes the form of many
    // The bound keeps the cast to int64_t below in range; NaN and infinity fail it as well.
    bool isWhole = number && std::abs(*number) < 1e18 && *number == std::floor(*number);
    // forms.size() lies one past the end, and the minimum below turns it into the last form. The
    // same limit holds when PluralForm asks for more forms than the template gives.
    size_t form = isWhole ? PluralForm(int64_t(*number)) : forms.size();
    return std::string(forms[std::min(form, forms.size() - 1)]);
}

// Word forms are tried before texts are let through, so a number held as a text still chooses its
// form. Other texts, booleans and absent values ignore the format.
std::string Formatted(const Value& value, std::string_view spec) {
    if (spec.empty()) return value.ToString();
    if (spec.find('|') != spec.npos) return WordFor(value, spec);
    if (value.As<std::string>() || value.As<bool>() || !value.IsSet()) return value.ToString();
    if (spec == "X2") {
        uint64_t bits = 0;
        // A negative number shows the bits of its own width: -1 gives eight F as int32_t and
        // sixteen as int64_t.
        if (auto number = value.As<int32_t>()) bits = uint32_t(*number);
        else if (auto number = value.As<int64_t>()) bits = uint64_t(*number);
        else if (auto number = value.As<uint64_t>()) bits = *number;
        else throw FormatError("Format specifier was invalid.");
        char buffer[16];
        std::string text(buffer, std::to_chars(buffer, buffer + sizeof buffer, bits, 16).ptr);
        std::transform(text.begin(), text.end(), text.begin(), [](char c) { return c >= 'a' ? char(c - 'a' + 'A') : c; });
        return text.size() < 2 ? "0" + text : text;
    }
    Decimal decimal;
    if (auto number = value.As<float>()) decimal = std::isfinite(*number) ? ToDecimal(*number, 7) : Decimal();
    else if (auto number = value.As<double>()) decimal = std::isfinite(*number) ? ToDecimal(*number, 15) : Decimal();
    else decimal = ToDecimal(value.ToString());
    if (decimal.Digits.empty()) return value.ToString();
    if (spec == "P0" || spec == "P2") {
        // Multiplies by 100 without arithmetic: 0.125 goes from Point 0 to Point 2, and P0 shows
        // it as 13 %.
        decimal.Point += 2;
        int decimals = spec[1] - '0';
        return Fixed(std::move(decimal), decimals, decimals, true) + " %";
    }
    if (!spec.starts_with('0') || (spec.size() > 1 && spec[1] != '.')) throw FormatError("Format specifier was invalid.");
    auto places = spec.size() > 1 ? spec.substr(2) : std::string_view();
    // Zeros are decimals that stay, each # after them one that may go: with 0.0# the number 2
    // shows as 2.0 and 2.25 in full.
    auto least = std::min(places.find('#'), places.size());
    if (places.find_first_not_of('0') != places.npos && places.find_first_not_of('#', least) != places.npos)
        throw FormatError("Format specifier was invalid.");
    return Fixed(std::move(decimal), int(least), int(places.size()), false);
}

[[noreturn]] void Malformed() { throw FormatError("Input string was not in a correct format."); }

// What stands between the braces: index, alignment, format.
void AppendItem(std::string& text, std::string_view item, std::span<const Value> values, std::string_view decimalSign) {
    auto colon = item.find(':');
    auto spec = colon == item.npos ? std::string_view() : item.substr(colon + 1);
    auto place = item.substr(0, colon);
    auto comma = place.find(',');
    auto index = TryParseNumber<uint32_t>(place.substr(0, comma));
    // TryParseNumber would allow blanks and a plus in front, so the first character is tested too:
    // "{ 0}" is malformed, "{0 }" is not.
    if (!index || place.empty() || place[0] < '0' || place[0] > '9') Malformed();
    if (*index >= values.size())
        throw FormatError("Index (zero based) must be greater than or equal to zero and less than the size of the argument list.");
    int32_t width = 0;
    if (comma != place.npos) {
        auto alignment = TryParseNumber<int32_t>(place.substr(comma + 1));
        if (!alignment || *alignment < -1000 || *alignment > 1000) Malformed();
        width = *alignment;
    }
    auto& value = values[*index];
    auto shown = Formatted(value, spec);
    // A point inside a text or a word form is no decimal sign and stays as it is.
    bool isDecimal = (value.As<float>() || value.As<double>()) && spec.find('|') == spec.npos;
    if (auto point = shown.find('.'); isDecimal && point != shown.npos) shown.replace(point, 1, decimalSign);
    // Measured once the decimal sign is in. Width 8 puts four blanks before 12.5, width -8 puts
    // them after it; a longer text is not cut.
    auto fill = std::string(size_t(std::max(0, std::abs(width) - int(shown.size()))), ' ');
    text += width > 0 ? fill + shown : shown + fill;
}

template<class Number>
std::errc Parse(std::string_view text, Number& number) {
    text = TrimBlanks(text);
    // from_chars knows no plus. "+-5" keeps its plus and so fails, instead of reading as -5.
    if (text.starts_with('+') && text.size() > 1 && text[1] != '-') text.remove_prefix(1);
    auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
    // Comes before the test for leftover characters, so a number that does not fit is reported as
    // such even with letters behind it.
    if (error == std::errc::result_out_of_range) return error;
    return error != std::errc() || end != text.data() + text.size() ? std::errc::invalid_argument : std::errc();
}

}

std::string Value::ToString() const {
    return std::visit(
        [](const auto& value) -> std::string {
            using T = std::decay_t<decltype(value)>;
            if constexpr (std::same_as<T, std::monostate>) return "";
            else if constexpr (std::same_as<T, bool>) return value ? "True" : "False";
            else if constexpr (std::same_as<T, std::string>) return value;
            else if constexpr (std::same_as<T, float>) return ShortestText(value, 7);
            else if constexpr (std::same_as<T, double>) return ShortestText(value, 15);
            else return std::to_string(value);
        },
        data);
}

// Doubled braces are looked for first: "{{0}}" gives "{0}" and uses no argument. An item ends at
// the first closing brace, so its format cannot contain one. When this throws, text keeps what was
// appended before the error.
void AppendFormat(std::string& text, std::string_view format, std::span<const Value> values, std::string_view decimalSign) {
    for (size_t i = 0; i < format.size(); i++) {
        char c = format[i];
        if (c != '{' && c != '}') {
            text += c;
        } else if (i + 1 < format.size() && format[i + 1] == c) {
            text += c;
            i++;
        } else {
            auto end = format.find('}', i);
            if (c == '}' || end == format.npos) Malformed();
            AppendItem(text, format.substr(i + 1, end - i - 1), values, decimalSign);
            i = end;
        }
    }
}

std::string FormatValues(std::string_view format, std::span<const Value> values, std::string_view decimalSign) {
    try {
        std::string text;
        AppendFormat(text, format, values, decimalSign);
        return text;
    } catch (const FormatError& error) {
        // Joined by hand, so that the braces of the failed template are not read as a template
        // again.
        WriteLog(LogLevel::Warning, "Format", "Formatting failed, returning original string. " + std::string(error.what()) + " " + std::string(format));
        return std::string(format);
    }
}

std::string_view TrimBlanks(std::string_view text) {
    constexpr std::string_view blanks = " \t\n\r\v\f";
    auto start = text.find_first_not_of(blanks);
    return start == text.npos ? std::string_view() : text.substr(start, text.find_last_not_of(blanks) - start + 1);
}

// The pieces are views into the caller's text and must not outlive it. There is at least one: an
// empty text gives one empty piece.
std::vector<std::string_view> Split(std::string_view text, char separator) {
    std::vector<std::string_view> pieces;
    for (auto end = text.find(separator); end != text.npos; end = text.find(separator)) {
        pieces.push_back(text.substr(0, end));
        text.remove_prefix(end + 1);
    }
    pieces.push_back(text);
    return pieces;
}

template<class Number>
Number ParseNumber(std::string_view text) {
    Number number{};
    auto error = Parse(text, number);
    if (error == std::errc::result_out_of_range) throw std::overflow_error("Value was either too large or too small.");
    if (error != std::errc()) throw FormatError("Input string was not in a correct format.");
    return number;
}

template<class Number>
std::optional<Number> TryParseNumber(std::string_view text) {
    Number number{};
    return Parse(text, number) == std::errc() ? std::optional(number) : std::nullopt;
}

// The templates are defined here and not in the header, so a number type can be used elsewhere
// only if it has a line below.
#define QOR_PARSE(Number)                                                                                                                  \
    template Number ParseNumber<Number>(std::string_view);                                                                                 \
    template std::optional<Number> TryParseNumber<Number>(std::string_view);
QOR_PARSE(int32_t)
QOR_PARSE(uint32_t)
QOR_PARSE(int64_t)
QOR_PARSE(uint64_t)
QOR_PARSE(float)
QOR_PARSE(double)

}

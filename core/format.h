#pragma once

#include <concepts>
#include <cstdint>
#include <initializer_list>
#include <optional>
#include <span>
#include <stdexcept>
#include <string>
#include <string_view>
#include <type_traits>
#include <variant>
#include <vector>

namespace Qor {

// A number, date or template that does not read.
struct FormatError : std::runtime_error {
    using std::runtime_error::runtime_error;
};

template<class E>
concept NamedEnum = std::is_enum_v<E> && requires(E e) { MembersText(e); };     // made with ENUM or FLAGS, core/enumeration.h
template<NamedEnum E>
std::string NameOf(E value);

// An argument that keeps its type: what is formatted, and what a dialog's description is filled with.
class Value {
public:
    using Data = std::variant<std::monostate, bool, int32_t, int64_t, uint64_t, float, double, std::string>;

    Value() = default;                                                      // absent: shown as nothing
    Value(bool value) : data(value) {}
    Value(float value) : data(value) {}
    Value(double value) : data(value) {}
    template<std::integral T>
    Value(T value) {
        if constexpr (sizeof(T) < 4 || std::same_as<T, int32_t>) data = int32_t(value);
        else if constexpr (std::is_unsigned_v<T> && sizeof(T) == 8) data = uint64_t(value);
        else data = int64_t(value);
    }
    Value(std::string value) : data(std::move(value)) {}
    Value(std::string_view value) : data(std::string(value)) {}
    Value(const char* value) : data(std::string(value)) {}
    template<NamedEnum T>
    Value(T value) : data(NameOf(value)) {}
    template<class T>
        requires(requires(const T& value) { { value.ToString() } -> std::convertible_to<std::string>; })
    Value(const T& value) : data(std::string(value.ToString())) {}
    template<class T>
        requires(requires(const T& value) { { value.Get() } -> std::convertible_to<const std::string&>; })
    Value(const T& value) : data(std::string(value.Get())) {}

    template<class T>
    const T* As() const { return std::get_if<T>(&data); }                   // null when it is of another type
    bool IsSet() const { return data.index() != 0; }
    std::string ToString() const;
    const Data& Get() const { return data; }
    bool operator==(const Value&) const = default;
private:
    Data data;
};

// Composite formatting, the same on every device: "{0}", "{0,8}" and "{0,-8}" for alignment, "{{" and "}}" for braces,
// and after a colon one of the formats P0, P2, X2, 0, 0.0, 0.00, 0.#, 0.##, 0.###, or the forms of a word that goes with the
// number: "{0} {0:victory|victories}", as many as the player's language has.
void AppendFormat(std::string& text, std::string_view format, std::span<const Value> values,
                  std::string_view decimalSign = ".");                      // FormatError when malformed

// Which of the forms goes with a number; the game sets it with the player's language.
inline size_t (*PluralForm)(int64_t number) = [](int64_t number) { return size_t(number != 1); };
inline std::string DecimalSign = ".";                                       // likewise, for whoever passes it on: else a point is a point

// A malformed format is logged and returned as it is.
std::string FormatValues(std::string_view format, std::span<const Value> values, std::string_view decimalSign = ".");

template<class... Values>
std::string Format(std::string_view format, const Values&... values) {
    if constexpr (sizeof...(Values) == 0) return FormatValues(format, {});
    else {
        const Value list[] = {Value(values)...};
        return FormatValues(format, list);
    }
}

std::string_view TrimBlanks(std::string_view text);
std::vector<std::string_view> Split(std::string_view text, char separator);        // with the empty pieces

// Whole texts only, with blanks around them allowed; the decimal point is a point everywhere.
// FormatError when the text is no number, std::overflow_error when it does not fit.
template<class Number>
Number ParseNumber(std::string_view text);
template<class Number>
std::optional<Number> TryParseNumber(std::string_view text);

}

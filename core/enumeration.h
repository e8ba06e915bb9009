#pragma once

#include "core/format.h"

#include <algorithm>
#include <concepts>
#include <cstdint>
#include <iterator>
#include <stdexcept>
#include <string>
#include <string_view>
#include <vector>

// An enumeration whose members are known by name at run time. Values are literals: A, B = 5, C = 0x400.
#define ENUM(Name, Type, ...)                                                                                                              \
    enum class Name : Type { __VA_ARGS__ };                                                                                                \
    [[maybe_unused]] constexpr std::string_view MembersText(Name) { return #__VA_ARGS__; }

// The same for a set of flags, with its operators.
#define FLAGS(Name, Type, ...)                                                                                                             \
    ENUM(Name, Type, __VA_ARGS__)                                                                                                          \
    [[maybe_unused]] constexpr bool IsFlags(Name) { return true; }                                                                         \
    [[maybe_unused]] constexpr Name operator|(Name a, Name b) { return Name(Type(a) | Type(b)); }                                          \
    [[maybe_unused]] constexpr Name operator&(Name a, Name b) { return Name(Type(a) & Type(b)); }                                          \
    [[maybe_unused]] constexpr Name operator~(Name a) { return Name(~Type(a)); }                                                           \
    [[maybe_unused]] constexpr Name& operator|=(Name& a, Name b) { return a = a | b; }                                                     \
    [[maybe_unused]] constexpr Name& operator&=(Name& a, Name b) { return a = a & b; }

namespace Qor {

template<class E>
concept FlagsEnum = NamedEnum<E> && requires(E e) { IsFlags(e); };

struct EnumMember {
    std::string_view Name;
    int64_t Value;
};
std::vector<EnumMember> ReadMembers(std::string_view text);
std::string NameOfValue(const std::vector<EnumMember>& members, int64_t value, bool flags, bool isUnsigned);
int64_t ParseMemberValue(const std::vector<EnumMember>& members, std::string_view text);

// The members in the order in which they are declared.
template<NamedEnum E>
const std::vector<EnumMember>& MembersOf() {
    static const std::vector<EnumMember> members = ReadMembers(MembersText(E()));
    return members;
}

// The member's name; for flags the names joined by ", "; the number when no member fits.
template<NamedEnum E>
std::string NameOf(E value) {
    return NameOfValue(MembersOf<E>(), int64_t(value), FlagsEnum<E>, std::is_unsigned_v<std::underlying_type_t<E>>);
}

// Exact member names, several joined by commas, or a decimal number; std::invalid_argument for anything else.
template<NamedEnum E>
E ParseMember(std::string_view text) {
    auto value = ParseMemberValue(MembersOf<E>(), text);
    if (int64_t(E(value)) != value) throw std::invalid_argument(Format("{0} is too large", text));
    return E(value);
}

// The same, but an empty text is 0, even where no member has that value.
template<NamedEnum E>
E ParseEnum(std::string_view text) {
    return text.empty() ? E() : ParseMember<E>(text);
}

template<FlagsEnum E, class Texts>
E ParseFlags(const Texts& texts) {
    E flags{};
    for (const std::string& text : texts) flags |= ParseMember<E>(text);
    return flags;
}

// Whether a set shares a flag with another, holds all of it, misses some of it or all of it.
template<FlagsEnum E>
constexpr bool HasAny(E value, E flags) { return (value & flags) != E(); }
template<FlagsEnum E>
constexpr bool HasAll(E value, E flags) { return (value & flags) == flags; }
template<FlagsEnum E>
constexpr bool LacksAny(E value, E flags) { return !HasAll(value, flags); }
template<FlagsEnum E>
constexpr bool LacksAll(E value, E flags) { return !HasAny(value, flags); }

// The lowest flag of a set; 0 when it is empty.
template<FlagsEnum E>
constexpr E First(E value) {
    auto bits = uint64_t(value);
    return E(bits & -bits);
}
template<FlagsEnum E>
constexpr bool HasOne(E value) { return value != E() && value == First(value); }

// The single flags of a set, the lowest first.
template<FlagsEnum E>
std::vector<E> Enumerate(E value) {
    std::vector<E> flags;
    for (; value != E(); value &= ~First(value)) flags.push_back(First(value));
    return flags;
}

template<class Flags>
auto CombineFlags(const Flags& flags) {
    std::iter_value_t<decltype(std::begin(flags))> combined{};
    for (auto flag : flags) combined |= flag;
    return combined;
}

// Every member that shares a bit with the value, the lowest first: an All is among them, a None never is.
template<FlagsEnum E>
std::vector<E> GetFlags(E value) {
    std::vector<E> flags;
    for (auto& member : MembersOf<E>())
        if (HasAny(value, E(member.Value))) flags.push_back(E(member.Value));
    std::sort(flags.begin(), flags.end(), [](E a, E b) { return uint64_t(a) < uint64_t(b); });
    return flags;
}

}

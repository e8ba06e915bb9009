/*
 * Turns the written member list of an enumeration into names and values, and converts between the
 * two, flags included. ReadMembers makes the list that NameOfValue and ParseMemberValue search.
 */
#include "core/enumeration.h"

#include <algorithm>
#include <charconv>

namespace Qor {

std::vector<EnumMember> ReadMembers(std::string_view text) {
    std::vector<EnumMember> members;
    // Members without a value count on from the one before: "A, B = 5, C" gives 0, 5 and 6.
    int64_t next = 0;
    for (auto member : Split(text, ',')) {
        auto assign = member.find('=');
        if (assign != member.npos) {
            auto literal = TrimBlanks(member.substr(assign + 1));
            bool negative = literal.starts_with('-');
            // The sign is taken off before the prefix, so -0x10 can be read, and the unsigned
            // value has room for all 64 bits.
            if (negative) literal.remove_prefix(1);
            bool hex = literal.starts_with("0x") || literal.starts_with("0X");
            if (hex) literal.remove_prefix(2);
            uint64_t value = 0;
            auto [end, error] = std::from_chars(literal.data(), literal.data() + literal.size(), value, hex ? 16 : 10);
            // The whole literal must be used up: "1 << 2" would stop after the 1 and therefore
            // throws.
            if (error != std::errc() || end != literal.data() + literal.size())
                throw std::logic_error("An enumeration's values must be literals: " + std::string(member));
            next = negative ? -int64_t(value) : int64_t(value);
            member = member.substr(0, assign);
        }
        auto name = TrimBlanks(member);
        if (!name.empty()) members.push_back({name, next++});
    }
    return members;
}

std::string NameOfValue(const std::vector<EnumMember>& members, int64_t value, bool flags, bool isUnsigned) {
    // When several members share a value, the first one listed gives the name.
    for (auto& member : members)
        if (member.Value == value) return std::string(member.Name);
    auto number = isUnsigned ? std::to_string(uint64_t(value)) : std::to_string(value);
    if (!flags || value == 0) return number;
    auto byValue = members;
    // Larger values go first, so a combined member wins over its parts. With A = 1, B = 2, AB = 3
    // and C = 4, the value 7 becomes "AB, C": C is found first and AB put before it.
    std::stable_sort(byValue.begin(), byValue.end(), [](auto& a, auto& b) { return uint64_t(a.Value) > uint64_t(b.Value); });
    std::string names;
    auto left = uint64_t(value);
    for (auto& member : byValue) {
        auto bits = uint64_t(member.Value);
        if (bits == 0 || (left & bits) != bits) continue;
        left &= ~bits;
        names = names.empty() ? std::string(member.Name) : std::string(member.Name) + ", " + names;
    }
    // If a bit belongs to no member, the whole value is shown as a number.
    return left ? number : names;
}

int64_t ParseMemberValue(const std::vector<EnumMember>& members, std::string_view text) {
    auto find = [&](std::string_view name) {
        return std::find_if(members.begin(), members.end(), [&](auto& member) { return member.Name == name; });
    };
    auto trimmed = TrimBlanks(text);
    if (auto member = find(trimmed); member != members.end()) return member->Value;
    // A number is accepted even if no member has that value.
    if (auto number = TryParseNumber<int64_t>(trimmed)) return *number;
    int64_t value = 0;
    for (auto name : Split(trimmed, ',')) {
        auto member = find(TrimBlanks(name));
        if (member == members.end()) throw std::invalid_argument(Format("Requested value '{0}' was not found.", text));
        // Listed names are joined bit by bit; a single unknown one makes the whole text fail.
        value |= member->Value;
    }
    return value;
}

}

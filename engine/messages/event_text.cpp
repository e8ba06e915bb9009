/*
 * Turns an event into one line of log text. ToString picks the list of known classes, TextOfFields
 * tries the event against each of them and collects its fields, and TextOf renders the values,
 * coming back to ToString for events held inside.
 */
#include "core/enumeration.h"
#include "core/type_name.h"
#include "engine/messages/battle_events.h"
#include "engine/messages/game_events.h"

#include <algorithm>
#include <ranges>

namespace Qor::Engine {

// The order of the tests matters. An optional can be dereferenced like a pointer, so it is tested
// first; a string is also a range, so after a range test it would be listed letter by letter.
template<class T>
static std::string TextOf(const T& value) {
    constexpr std::string_view hidden = "...";                              // records, callbacks and the battle itself say nothing in a log
    if constexpr (std::is_same_v<T, std::type_index>) return TypeName(value);
    else if constexpr (requires { value.has_value(); }) return value ? TextOf(*value) : "";
    else if constexpr (requires { *value; value == nullptr; }) {
        if (value == nullptr) return "";
        if constexpr (requires { value->ToString(); }) return value->ToString();
        else return std::string(hidden);
    } else if constexpr (std::is_constructible_v<Value, const T&>) return Value(value).ToString();
    else if constexpr (std::ranges::range<T>) {
        std::string texts;
        // Names the value type so that proxies, as some vector<bool> iterators give, become real
        // values. The numbers 1 and 2 give [1, 2].
        for (auto&& element : value) texts += (texts.empty() ? "" : ", ") + TextOf<std::ranges::range_value_t<T>>(element);
        return "[" + texts + "]";
    } else return std::string(hidden);
}

// The fields of the event's own class first, then those of each base.
template<class... T>
static std::string TextOfFields(TypeList<T...>, const GameEvent& event) {
    std::string text;
    std::vector<const void*> seen;                                          // a class without fields shows those of its base
    auto add = [&]<class Class>(std::type_identity<Class>) {
        auto* own = dynamic_cast<const Class*>(&event);
        if (!own) return;
        std::string fields;
        own->Visit([&](std::string_view name, const auto& value) {
            if (std::ranges::find(seen, &value) != seen.end()) return;
            seen.push_back(&value);
            fields += Format(", {0}={1}", name, TextOf(value));
        });
        // Later classes go in front, so the list must name bases before derived classes.
        text.insert(0, fields);
    };
    add(std::type_identity<GameEvent>());
    (add(std::type_identity<T>()), ...);
    return text;
}

std::string GameEvent::ToString() const {
    // A class missing from its list still gets its name, but just the fields of its listed bases.
    bool isBattleEvent = dynamic_cast<const BattleEvent*>(this);
    return TypeName(typeid(*this)) + (isBattleEvent ? TextOfFields(AllBattleEvents(), *this) : TextOfFields(AllGameEvents(), *this));
}

}

#pragma once

#include "core/enumeration.h"
#include "core/fields.h"
#include "core/ordered_map.h"
#include "engine/config/fwd.h"
#include "engine/foundation/enums.h"
#include "engine/foundation/ids.h"

#include <concepts>
#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

// How a field of a configuration row becomes a field of its record: by the record's type. A text that names no member of an
// enumeration ends the building of the record with std::invalid_argument.
namespace Qor::Engine {

template<class Number, class Value>
    requires(std::is_arithmetic_v<Number> && std::same_as<std::common_type_t<Number, Value>, Number>)
void Read(Number& field, Value value) { field = value; }                    // a narrower number fits as well

inline void Read(std::string& field, const std::string& text) { field = text; }

template<std::derived_from<QorId> Id>
void Read(Id& field, const std::string& text) { field = Id(text); }

template<NamedEnum E>
void Read(E& field, const std::string& text) { field = ParseEnum<E>(text); }

template<NamedEnum E, class RowEnum>
    requires(std::is_enum_v<RowEnum> && !std::same_as<E, RowEnum>)
void Read(E& field, RowEnum value) { field = E(value); }                    // the row's enumeration has the same numbers

template<FlagsEnum E>
void Read(E& field, const std::vector<std::string>& names) { field = ParseFlags<E>(names); }

template<class Record>
void Read(std::shared_ptr<Record>& field, const std::shared_ptr<Record>& record) { field = record; }

template<class T, class Value>
void Read(std::vector<T>& field, const std::vector<Value>& values) {
    if constexpr (std::same_as<T, Value>) field = values;
    else {
        field.resize(values.size());
        for (size_t i = 0; i < values.size(); i++) Read(field[i], values[i]);
    }
}

// Keys and amounts at the same places of two lists. A key given twice and a missing amount are errors.
template<class Key>
OrderedMap<Key, int32_t> ReadAmounts(const std::vector<std::string>& keys, const std::vector<int32_t>& amounts) {
    OrderedMap<Key, int32_t> read;
    for (size_t i = 0; i < keys.size(); i++) {
        Key key;
        Read(key, keys[i]);
        read.Add(key, amounts.at(i));
    }
    return read;
}

// Texts such as fire4_10: what, and how many. One that does not read is skipped with a warning that names the record and field.
struct CountedText {
    std::string_view Text;
    int32_t Count;
};
std::vector<CountedText> ReadCountedTexts(std::string_view record, std::string_view field, const std::vector<std::string>& texts);

// Texts such as fire4: any hero of an element and star count.
struct ElementStars {
    Engine::Elements Element;
    int32_t Stars;
};
std::optional<ElementStars> TryReadElementStars(std::string_view text);         // FormatError when no number follows the element
std::optional<int32_t> TryReadStars(std::string_view text, std::string_view word);      // the same after another word, as in random4

// Adds to the count of the first entry of the same kind, or at the end. Kinds are told apart by the named fields.
template<class T, class... Fields>
void AddMerged(std::vector<T>& list, std::type_identity_t<T> item, Fields T::*... kind) {
    for (T& own : list)
        if (bool isSame = ((own.*kind == item.*kind) && ...)) {
            own.Count += item.Count;
            return;
        }
    list.push_back(std::move(item));
}

}

#pragma once

#include "core/enumeration.h"

#include <cstdint>
#include <memory>
#include <span>
#include <string>
#include <string_view>
#include <vector>

// What generated records are made of.
namespace Qor::Pb {

// A text, or bytes, that know whether they are set: empty ones are written, absent ones are not. Absent ones read as empty.
class Text {
public:
    Text() = default;
    template<class T>
    requires std::constructible_from<std::string, const T&> Text(const T& value) : value(value), set(true) {}
    Text(std::string&& value) : value(std::move(value)), set(true) {}

    const std::string& Get() const { return value; }
    operator const std::string&() const { return value; }
    bool IsSet() const { return set; }
    void Clear() { *this = Text(); }
    std::string& Change() {                                                 // sets it
        set = true;
        return value;
    }
    bool operator==(const Text&) const = default;                           // an absent one is not an empty one
    template<std::convertible_to<std::string_view> T>
    bool operator==(const T& text) const {
        return value == std::string_view(text);
    }
private:
    std::string value;
    bool set = false;
};
using Bytes = Text;

enum class Kind : uint8_t { Int32, Int64, Bool, Float, Text, Bytes, Enum, Record };
enum class WireType : uint8_t { Varint = 0, Fixed64 = 1, Delimited = 2, Fixed32 = 5 };

struct RecordInfo;

// How the records in a field are reached by those who do not know their type.
struct RecordAccess {
    const RecordInfo& (*Info)();
    size_t (*Size)(const void* field);
    const void* (*At)(const void* field, size_t index);
    void* (*Add)(void* field);                                              // a field for one record keeps the one that it has
};

template<class R>
inline constexpr RecordAccess OneRecord{
    &R::RecordTable,
    [](const void* field) -> size_t { return *static_cast<const std::shared_ptr<R>*>(field) != nullptr; },
    [](const void* field, size_t) -> const void* { return static_cast<const std::shared_ptr<R>*>(field)->get(); },
    [](void* field) -> void* {
        auto& record = *static_cast<std::shared_ptr<R>*>(field);
        if (!record) record = std::make_shared<R>();
        return record.get();
    },
};
template<class R>
inline constexpr RecordAccess RecordList{
    &R::RecordTable,
    [](const void* field) { return static_cast<const std::vector<std::shared_ptr<R>>*>(field)->size(); },
    [](const void* field, size_t index) -> const void* {
        return (*static_cast<const std::vector<std::shared_ptr<R>>*>(field))[index].get();
    },
    [](void* field) -> void* {
        auto& list = *static_cast<std::vector<std::shared_ptr<R>>*>(field);
        list.push_back(std::make_shared<R>());
        return list.back().get();
    },
};

template<class E>
std::string EnumName(int32_t value) {
    return NameOf(E(value));
}

struct FieldInfo {
    const char* Name;
    const RecordAccess* Record;                                             // of a field that holds records
    std::string (*EnumName)(int32_t value);                                 // of a field that holds enumerations
    uint32_t Offset;
    uint16_t Key;                                                           // number and way of writing, as on the wire
    char KeyBytes[2];
    uint8_t KeySize;
    Pb::Kind Kind;
    bool Repeated;
    bool Packed;                                                            // its elements travel as one block

    constexpr FieldInfo(const char* name, uint32_t number, Pb::Kind kind, uint32_t offset, bool repeated = false, bool packed = false,
                        const RecordAccess* record = nullptr, std::string (*enumName)(int32_t) = nullptr)
        : Name(name), Record(record), EnumName(enumName), Offset(offset),
          Key(uint16_t(number << 3 | uint32_t(WireTypeOf(kind, packed)))), KeyBytes{char(Key < 0x80 ? Key : Key | 0x80), char(Key >> 7)},
          KeySize(Key < 0x80 ? 1 : 2), Kind(kind), Repeated(repeated), Packed(packed) {}

    static constexpr WireType WireTypeOf(Pb::Kind kind, bool packed) {
        if (packed || kind == Kind::Text || kind == Kind::Bytes || kind == Kind::Record) return WireType::Delimited;
        return kind == Kind::Float ? WireType::Fixed32 : WireType::Varint;
    }
};

inline const void* ValueIn(const void* record, const FieldInfo& field) { return static_cast<const char*>(record) + field.Offset; }
inline void* ValueIn(void* record, const FieldInfo& field) { return static_cast<char*>(record) + field.Offset; }

// A record's fields in the order in which they are written.
struct RecordInfo {
    std::string_view FullName;
    std::span<const FieldInfo> Fields;
    uint32_t MessageId = 0;                                                 // 0 for what is no message
};

}

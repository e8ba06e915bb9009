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

// A text that knows whether it is set: an empty one is written, an absent one is not. Reads as an empty text when absent.
template<class Tag>
class Optional {
public:
    Optional() = default;
    template<class T>
        requires std::constructible_from<std::string, const T&>
    Optional(const T& value) : value(value), set(true) {}
    template<class T>
        requires std::constructible_from<std::string, const T&>
    Optional& operator=(const T& text) {
        value = std::string(text);
        set = true;
        return *this;
    }
    Optional& operator=(std::string&& text) {
        value = std::move(text);
        set = true;
        return *this;
    }
    const std::string& Get() const { return value; }
    operator const std::string&() const { return value; }
    bool IsSet() const { return set; }
    void Clear() {
        value.clear();
        set = false;
    }
    std::string& Change() {                                                 // sets it
        set = true;
        return value;
    }
    bool operator==(const Optional&) const = default;
    friend bool operator==(const Optional& a, std::string_view b) { return a.value == b; }
private:
    std::string value;
    bool set = false;
};
using Text = Optional<struct TextTag>;
using Bytes = Optional<struct BytesTag>;

enum class Kind : uint8_t { Int32, Int64, Bool, Float, Text, Bytes, Enum, Record };

struct RecordInfo;

// How the codec reaches records inside of a record without knowing their type.
struct RecordAccess {
    const RecordInfo& (*Info)();
    const void* (*Get)(const void* field);                                  // null when there is none
    void* (*GetOrMake)(void* field);
    size_t (*Size)(const void* list);
    const void* (*At)(const void* list, size_t index);
    void* (*Add)(void* list);
};

template<class R>
inline constexpr RecordAccess RecordOps{
    &R::RecordTable,
    [](const void* field) -> const void* { return static_cast<const std::shared_ptr<R>*>(field)->get(); },
    [](void* field) -> void* {
        auto& record = *static_cast<std::shared_ptr<R>*>(field);
        if (!record) record = std::make_shared<R>();
        return record.get();
    },
    [](const void* list) { return static_cast<const std::vector<std::shared_ptr<R>>*>(list)->size(); },
    [](const void* list, size_t index) -> const void* { return (*static_cast<const std::vector<std::shared_ptr<R>>*>(list))[index].get(); },
    [](void* list) -> void* { return static_cast<std::vector<std::shared_ptr<R>>*>(list)->emplace_back(std::make_shared<R>()).get(); },
};

struct FieldInfo {
    const char* Name;
    uint32_t Number;
    Pb::Kind Kind;
    bool Repeated, Packed;
    size_t Offset;
    const RecordAccess* Record;                                             // of a field that holds records
};

// A record's fields in the order in which they are written.
struct RecordInfo {
    std::string_view FullName;
    std::span<const FieldInfo> Fields;
    uint32_t MessageId;                                                     // 0 for what is no message
};

// Every record of a file of the schema.
extern const std::span<const RecordInfo* const> gameRecordList, configRecordList, messagesRecordList;

}

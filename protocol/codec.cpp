#include "protocol/codec.h"

#include "core/bytes.h"

#include <cstring>
#include <stdexcept>
#include <unordered_map>

namespace Qor::Pb {
namespace {

enum WireType : uint32_t { Varint = 0, Fixed64 = 1, Delimited = 2, Fixed32 = 5 };

template<class T>
const T& In(const void* record, const FieldInfo& field) {
    return *reinterpret_cast<const T*>(static_cast<const char*>(record) + field.Offset);
}
template<class T>
T& In(void* record, const FieldInfo& field) {
    return *reinterpret_cast<T*>(static_cast<char*>(record) + field.Offset);
}

// --- writing ---

void AppendVarint(std::string& bytes, uint64_t value) {
    for (; value >= 0x80; value >>= 7) bytes += char(value | 0x80);
    bytes += char(value);
}
void AppendKey(std::string& bytes, const FieldInfo& field, WireType type) { AppendVarint(bytes, field.Number << 3 | type); }

void AppendFloat(std::string& bytes, float value) {
    char raw[4];
    std::memcpy(raw, &value, 4);
    bytes.append(raw, 4);
}

void AppendDelimited(std::string& bytes, std::string_view text) {
    AppendVarint(bytes, text.size());
    bytes += text;
}

// The body first, then its length in front of it.
template<class Body>
void AppendWithLength(std::string& bytes, Body body) {
    size_t start = bytes.size();
    body();
    std::string length;
    AppendVarint(length, bytes.size() - start);
    bytes.insert(start, length);
}

template<class T, class Append>
void WriteNumbers(const void* record, const FieldInfo& field, std::string& bytes, WireType type, Append append) {
    if (!field.Repeated) {
        AppendKey(bytes, field, type);
        append(In<T>(record, field));
    } else if (field.Packed) {
        AppendKey(bytes, field, Delimited);
        AppendWithLength(bytes, [&] { for (T value : In<std::vector<T>>(record, field)) append(value); });
    } else {
        for (T value : In<std::vector<T>>(record, field)) AppendKey(bytes, field, type), append(value);
    }
}

void WriteField(const void* record, const FieldInfo& field, std::string& bytes) {
    auto varint = [&](auto value) { AppendVarint(bytes, uint64_t(int64_t(value))); };
    switch (field.Kind) {
    case Kind::Int32:
    case Kind::Enum: return WriteNumbers<int32_t>(record, field, bytes, Varint, varint);
    case Kind::Int64: return WriteNumbers<int64_t>(record, field, bytes, Varint, varint);
    case Kind::Bool: return WriteNumbers<bool>(record, field, bytes, Varint, varint);
    case Kind::Float: return WriteNumbers<float>(record, field, bytes, Fixed32, [&](float value) { AppendFloat(bytes, value); });
    case Kind::Text:
    case Kind::Bytes:
        if (field.Repeated) {
            for (auto& text : In<std::vector<std::string>>(record, field)) AppendKey(bytes, field, Delimited), AppendDelimited(bytes, text);
        } else if (auto& text = In<Text>(record, field); text.IsSet()) {
            AppendKey(bytes, field, Delimited);
            AppendDelimited(bytes, text.Get());
        }
        return;
    case Kind::Record: {
        auto write = [&](const void* child) {
            AppendKey(bytes, field, Delimited);
            AppendWithLength(bytes, [&] { WriteRecord(child, field.Record->Info(), bytes); });
        };
        auto* place = &In<char>(record, field);
        if (!field.Repeated) {
            if (auto* child = field.Record->Get(place)) write(child);
        } else {
            for (size_t i = 0; i < field.Record->Size(place); i++) write(field.Record->At(place, i));
        }
    }
    }
}

// --- reading ---

uint64_t ReadVarint(ByteReader& reader) {
    uint64_t value = 0;
    for (int shift = 0; shift < 64; shift += 7) {
        auto byte = uint8_t(reader.Take(1)[0]);
        value |= uint64_t(byte & 0x7f) << shift;
        if (byte < 0x80) return value;
    }
    throw std::runtime_error("A number is too long");
}

float ReadFloat(ByteReader& reader) {
    float value;
    std::memcpy(&value, reader.Take(4).data(), 4);
    return value;
}

template<class T, class Take>
void ReadNumbers(void* record, const FieldInfo& field, ByteReader& reader, Take take) {
    if (!field.Repeated) In<T>(record, field) = T(take(reader));
    else if (!field.Packed) In<std::vector<T>>(record, field).push_back(T(take(reader)));
    else
        for (ByteReader block(reader.Take(ReadVarint(reader))); block.Left();) In<std::vector<T>>(record, field).push_back(T(take(block)));
}

void ReadField(void* record, const FieldInfo& field, ByteReader& reader) {
    switch (field.Kind) {
    case Kind::Int32:
    case Kind::Enum: return ReadNumbers<int32_t>(record, field, reader, ReadVarint);
    case Kind::Int64: return ReadNumbers<int64_t>(record, field, reader, ReadVarint);
    case Kind::Bool: return ReadNumbers<bool>(record, field, reader, ReadVarint);
    case Kind::Float: return ReadNumbers<float>(record, field, reader, ReadFloat);
    case Kind::Text:
    case Kind::Bytes: {
        auto text = reader.Take(ReadVarint(reader));
        if (field.Repeated) In<std::vector<std::string>>(record, field).emplace_back(text);
        else In<Text>(record, field) = text;
        return;
    }
    case Kind::Record: {
        auto body = reader.Take(ReadVarint(reader));
        auto* place = &In<char>(record, field);
        ReadRecord(field.Repeated ? field.Record->Add(place) : field.Record->GetOrMake(place), field.Record->Info(), body);
    }
    }
}

WireType WireTypeOf(const FieldInfo& field) {
    if (field.Packed || field.Kind == Kind::Text || field.Kind == Kind::Bytes || field.Kind == Kind::Record) return Delimited;
    return field.Kind == Kind::Float ? Fixed32 : Varint;
}

void Skip(ByteReader& reader, uint32_t type) {
    switch (type) {
    case Varint: ReadVarint(reader); return;
    case Fixed64: reader.Take(8); return;
    case Delimited: reader.Take(ReadVarint(reader)); return;
    case Fixed32: reader.Take(4); return;
    default: throw std::runtime_error("Unknown wire type");
    }
}

}

void WriteRecord(const void* record, const RecordInfo& info, std::string& bytes) {
    for (auto& field : info.Fields) WriteField(record, field, bytes);
}

void ReadRecord(void* record, const RecordInfo& info, std::string_view bytes) {
    for (auto& field : info.Fields) {
        if (field.Repeated) continue;
        if (field.Kind == Kind::Text) In<Text>(record, field) = "";
        if (field.Kind == Kind::Enum) In<int32_t>(record, field) = 0;
    }
    for (ByteReader reader(bytes); reader.Left();) {
        auto key = ReadVarint(reader);
        auto field = info.Fields.begin();
        while (field != info.Fields.end() && (field->Number != key >> 3 || WireTypeOf(*field) != (key & 7))) ++field;
        if (field == info.Fields.end()) Skip(reader, key & 7);
        else ReadField(record, *field, reader);
    }
}

const RecordInfo* FindMessage(uint32_t messageId) {
    static const auto messages = [] {
        std::unordered_map<uint32_t, const RecordInfo*> byId;
        for (auto* record : messagesRecordList)
            if (record->MessageId) byId.emplace(record->MessageId, record);
        return byId;
    }();
    auto found = messages.find(messageId);
    return found == messages.end() ? nullptr : found->second;
}

}

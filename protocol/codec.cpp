/*
 * Turns records into protobuf bytes and back, guided by tables of fields instead of code for each
 * message. Writing goes through Encoder, which fills a string by pointer and asks the size
 * functions for the total only when the string's capacity is too small. Reading goes through
 * Decoder, which moves one position through the input, looks each key up in the table and throws
 * on malformed data. Nested records recurse in both directions. The size functions must count
 * exactly what Encoder writes, so a change to one needs the same change in the other.
 */
#include "protocol/codec.h"

#include "protocol/messages.h"

#include <bit>
#include <cstring>
#include <stdexcept>
#include <unordered_map>

namespace Qor::Pb {
namespace {

// A list may hold a null record, for which there is no way of writing: it throws, both when sizes
// are counted and when bytes are written.
const void* RecordAt(const void* value, const FieldInfo& field, size_t index) {
    auto* record = field.Record->At(value, index);
    return record ? record : throw std::invalid_argument(Format("{0} holds no record at {1}", field.Name, index));
}

// --- how much there is to write ---

size_t VarintSize(uint64_t value) { return value < 0x80 ? 1 : size_t(std::bit_width(value) + 6) / 7; }
// With the length in front: 300 has 9 bits, (9 + 6) / 7 is 2, so a block of 300 bytes takes 302.
size_t BlockSize(size_t size) { return VarintSize(size) + size; }
size_t NumberSize(float) { return sizeof(float); }
// Widened with its sign first, so a negative int32 takes ten bytes: -1 becomes 64 set bits, and
// (64 + 6) / 7 is 10.
size_t NumberSize(std::integral auto value) { return VarintSize(uint64_t(int64_t(value))); }

template<class T>
size_t NumbersSize(const void* value, const FieldInfo& field) {
    // A single number is counted even when it is zero, since Encoder writes it then too.
    if (!field.Repeated) return field.KeySize + NumberSize(*static_cast<const T*>(value));
    auto& list = *static_cast<const std::vector<T>*>(value);
    size_t size = 0;
    // By value, because a vector<bool> has no bool elements to refer to.
    for (T number : list) size += NumberSize(number);
    // Packed numbers share one key and one length, the others have a key each. With a key of one
    // byte, 1, 2 and 300 take 1 + 1 + 4 = 6 bytes packed and 4 + 3 = 7 otherwise. An empty packed
    // list still costs its key and a zero length.
    return field.Packed ? field.KeySize + BlockSize(size) : size + field.KeySize * list.size();
}

size_t RecordSize(const void* record, const RecordInfo& info);

// An unset text takes no bytes, but one that is set and empty takes its key and a zero length.
size_t FieldSize(const void* value, const FieldInfo& field) {
    switch (field.Kind) {
    case Kind::Int32:
    case Kind::Enum: return NumbersSize<int32_t>(value, field);
    case Kind::Int64: return NumbersSize<int64_t>(value, field);
    case Kind::Bool: return NumbersSize<bool>(value, field);
    case Kind::Float: return NumbersSize<float>(value, field);
    case Kind::Text:
    case Kind::Bytes: {
        size_t size = 0;
        if (field.Repeated)
            for (auto& text : *static_cast<const std::vector<std::string>*>(value)) size += field.KeySize + BlockSize(text.size());
        else if (auto& text = *static_cast<const Text*>(value); text.IsSet())
            size = field.KeySize + BlockSize(text.Get().size());
        return size;
    }
    case Kind::Record: {
        size_t size = 0, count = field.Record->Size(value);
        for (size_t i = 0; i < count; i++) size += field.KeySize + BlockSize(RecordSize(RecordAt(value, field, i), field.Record->Info()));
        return size;
    }
    }
    return 0;
}

size_t RecordSize(const void* record, const RecordInfo& info) {
    size_t size = 0;
    for (auto& field : info.Fields) size += FieldSize(ValueIn(record, field), field);
    return size;
}

// --- writing ---

char* PutVarint(char* at, uint64_t value) {
    // Seven bits at a time, lowest first, with the top bit set while more follow: 300 becomes 0xAC
    // 0x02.
    for (; value >= 0x80; value >>= 7) *at++ = char(value | 0x80);
    *at++ = char(value);
    return at;
}
// Widened just as in NumberSize, or the counted size would be too small for negative numbers.
char* PutNumber(char* at, std::integral auto value) { return PutVarint(at, uint64_t(int64_t(value))); }
char* PutNumber(char* at, float value) {
    std::memcpy(at, &value, sizeof value);
    return at + sizeof value;
}
char* PutKey(char* at, const FieldInfo& field) {
    // Copies the whole array, which has a fixed size, and steps on by the used part only. What was
    // copied too much is overwritten next, but there must be room for it.
    std::memcpy(at, field.KeyBytes, sizeof field.KeyBytes);
    return at + field.KeySize;
}

// Appends a record to a text whose memory it uses beyond its end until it is done. The place to write at is handed from step
// to step: kept in the object it would be read again after every byte.
class Encoder {
public:
    // At first end is also the place to write at, so the first field that writes something goes
    // through Grow.
    Encoder(std::string& bytes, const void* record, const RecordInfo& info)
        : bytes(bytes), record(record), info(info), start(bytes.size()), end(bytes.data() + start) {}

    void Write() { bytes.resize(size_t(Record(end, record, info) - bytes.data())); }
private:
    // A number takes ten bytes at most, which leaves six for the key.
    static constexpr size_t numberRoom = 16;                                // for a key and a number, or a key and a length

    [[gnu::noinline]] char* Record(char* at, const void* record, const RecordInfo& info) {
        // The order of the table is the order in the bytes, which makes the search in
        // Decoder::Find short.
        for (auto& field : info.Fields) at = Field(at, ValueIn(record, field), field);
        return at;
    }
    [[gnu::always_inline]] char* Field(char* at, const void* value, const FieldInfo& field) {
        switch (field.Kind) {
        case Kind::Int32:
        case Kind::Enum: return Numbers<int32_t>(at, value, field);
        case Kind::Int64: return Numbers<int64_t>(at, value, field);
        case Kind::Bool: return Numbers<bool>(at, value, field);
        case Kind::Float: return Numbers<float>(at, value, field);
        case Kind::Text:
        case Kind::Bytes:
            if (field.Repeated)
                for (auto& text : *static_cast<const std::vector<std::string>*>(value)) at = Block(at, field, text);
            else if (auto& text = *static_cast<const Text*>(value); text.IsSet())
                at = Block(at, field, text.Get());
            return at;
        case Kind::Record:
            for (size_t i = 0, count = field.Record->Size(value); i < count; i++)
                at = WithLength(at, field, [&](char* at) { return Record(at, RecordAt(value, field, i), field.Record->Info()); });
        }
        return at;
    }

    template<class T>
    char* Numbers(char* at, const void* value, const FieldInfo& field) {
        // From the inside out: make room, then key, then number. WithRoom may move the buffer, so
        // only the pointer it returns may be used afterwards.
        if (!field.Repeated) return PutNumber(PutKey(WithRoom(at, numberRoom), field), *static_cast<const T*>(value));
        auto& list = *static_cast<const std::vector<T>*>(value);
        if (field.Packed)
            return WithLength(at, field, [&](char* at) {
                for (T number : list) at = PutNumber(WithRoom(at, numberRoom), number);
                return at;
            });
        for (T number : list) at = PutNumber(PutKey(WithRoom(at, numberRoom), field), number);
        return at;
    }
    // The text must not lie in the buffer being written, as growing could move it away.
    char* Block(char* at, const FieldInfo& field, std::string_view text) {
        at = PutVarint(PutKey(WithRoom(at, numberRoom + text.size()), field), text.size());
        std::memcpy(at, text.data(), text.size());
        return at + text.size();
    }

    // Most bodies are short: they get one byte for their length, and a longer one moves to make room for more.
    template<class Body>
    char* WithLength(char* at, const FieldInfo& field, Body body) {
        at = PutKey(WithRoom(at, numberRoom), field) + 1;
        // Kept as an offset, since the body may move the buffer and a pointer would then be stale.
        ptrdiff_t before = at - bytes.data();
        at = body(at);
        // A body of 300 bytes needs a length of two bytes, so more is 1: the body moves up by one,
        // and the length starts at the byte that was left free. Up to 127 bytes nothing moves.
        size_t length = size_t(at - bytes.data() - before), more = VarintSize(length) - 1;
        if (more) {
            at = WithRoom(at, more);
            std::memmove(at - length + more, at - length, length);
        }
        PutVarint(at - length - 1, length);
        return at + more;
    }

    char* WithRoom(char* at, size_t count) { return size_t(end - at) >= count ? at : Grow(at, count); }
    // A buffer that is used again has room for the next record. One that is too small takes just what the record needs.
    [[gnu::noinline]] char* Grow(char* at, size_t count) {
        size_t used = size_t(at - bytes.data());
        // RecordSize walks the whole record, so it is called only when capacity runs out. The
        // extra numberRoom is for the last checks, which ask for 16 bytes even when fewer remain
        // to be written.
        if (used + count > bytes.capacity()) bytes.reserve(std::max(start + RecordSize(record, info) + numberRoom, used + count));
        // The string must really have the size up to end, as bytes are stored by pointer; Write
        // cuts off the rest.
        bytes.resize(bytes.capacity());
        end = bytes.data() + bytes.size();
        return bytes.data() + used;
    }

    std::string& bytes;
    const void* record;
    const RecordInfo& info;
    // Must stay declared before end, which is computed from it.
    size_t start;
    char* end;
};

// --- reading ---

// A value may reach behind the end of the record or block that it belongs to: it is read whole before that is noticed.
class Decoder {
public:
    explicit Decoder(std::string_view bytes) : bytes(bytes) {}

    void Record(void* record, const RecordInfo& info) { Record(record, info, bytes.size()); }
private:
    // The end is a position in the whole input, not a length. The loop below resets texts and
    // enumerations, which the data may leave out; bytes, numbers and single records keep their
    // content until the data brings them.
    void Record(void* record, const RecordInfo& info, uint64_t end) {
        for (auto& field : info.Fields) {
            if (field.Repeated) continue;
            if (field.Kind == Kind::Text) static_cast<Text*>(ValueIn(record, field))->Change().clear();
            if (field.Kind == Kind::Enum) *static_cast<int32_t*>(ValueIn(record, field)) = 0;
        }
        size_t last = 0;
        while (position < end) {
            uint32_t key = Key();
            // The whole key is compared, wire type included. A known field number with another
            // wire type is therefore skipped like an unknown field.
            if (auto* field = Find(info.Fields, key, last))
                Field(ValueIn(record, *field), *field);
            else
                Skip(key & 7);
        }
        // With an end at 10, a value that reaches to 12 stops the loop and throws here.
        if (position != end) throw std::runtime_error("Read past max limit");
    }

    // Fields mostly come in the order of the table, so the search goes on behind the last one.
    static const FieldInfo* Find(std::span<const FieldInfo> fields, uint32_t key, size_t& last) {
        // Starts at the last hit itself, so further entries of an unpacked list are found at once.
        // After field 2 of 5 the order is 2, 3, 4, 0, 1.
        for (size_t i = last; i < fields.size(); i++)
            if (fields[i].Key == key) return &fields[last = i];
        for (size_t i = 0; i < last; i++)
            if (fields[i].Key == key) return &fields[last = i];
        return nullptr;
    }

    void Field(void* value, const FieldInfo& field) {
        switch (field.Kind) {
        case Kind::Int32:
        case Kind::Enum: return Numbers<int32_t>(value, field);
        case Kind::Int64: return Numbers<int64_t>(value, field);
        case Kind::Bool: return Numbers<bool>(value, field);
        case Kind::Float: return Numbers<float>(value, field);
        case Kind::Text:
        case Kind::Bytes:
            if (field.Repeated)
                static_cast<std::vector<std::string>*>(value)->emplace_back(Block());
            else
                static_cast<Text*>(value)->Change() = Block();
            return;
        case Kind::Record: {
            // Read before Add, so that a broken length adds no record.
            uint64_t end = End();
            return Record(field.Record->Add(value), field.Record->Info(), end);
        }
        }
    }

    template<class T>
    void Numbers(void* value, const FieldInfo& field) {
        if (!field.Repeated) {
            *static_cast<T*>(value) = Number<T>();
            return;
        }
        auto& list = *static_cast<std::vector<T>*>(value);
        if (!field.Packed) return list.push_back(Number<T>());
        uint64_t end = End();
        while (position < end) list.push_back(Number<T>());
        if (position != end) throw std::runtime_error("Read too many bytes in packed data");
    }
    // Integers keep the low bits of the 64 that were read. An int32 of -1, written as ten bytes,
    // comes back as -1 that way.
    template<class T>
    T Number() {
        if constexpr (std::is_same_v<T, float>) {
            T value;
            std::memcpy(&value, Take(sizeof value), sizeof value);
            return value;
        } else if constexpr (std::is_same_v<T, bool>) {
            uint8_t value = Byte();
            if (value > 1) throw std::runtime_error("Invalid boolean value");
            return value;
        } else
            return T(Varint());
    }

    uint8_t Byte() {
        if (position == bytes.size()) throw std::runtime_error("Stream ended too early");
        return uint8_t(bytes[position++]);
    }
    uint64_t Varint() {
        uint64_t value = 0;
        for (int shift = 0;; shift += 7) {
            uint8_t byte = Byte();
            // The tenth byte has room for one bit only. A byte that announces another is above 1
            // too, so the shift never passes 63.
            if (shift == 63 && byte > 1) throw std::runtime_error("Got larger VarInt than 64 bit unsigned");
            value |= uint64_t(byte & 0x7f) << shift;
            if (byte < 0x80) return value;
        }
    }
    uint32_t Varint32(uint8_t byte) {                                       // the rest of it; its first byte has been read
        uint32_t value = byte & 0x7f;
        for (int shift = 7; byte >= 0x80; shift += 7) {
            byte = Byte();
            // The fifth byte may fill only the four bits left of 32, so more than 15 is refused,
            // and with it a sixth byte.
            if (shift == 28 && byte > 15) throw std::runtime_error("Got larger VarInt than 32bit unsigned");
            value |= uint32_t(byte & 0x7f) << shift;
        }
        return value;
    }
    // Added in 64 bits, so a length of up to 32 bits can't wrap round. One that reaches beyond the
    // data is noticed when the bytes run out.
    uint64_t End() {                                                        // of what begins with its length here
        uint64_t length = Varint32(Byte());
        return position + length;
    }

    // Fields 1 to 15 are known by their single byte. Longer spellings of it belong to no field: only their way of writing is left.
    uint32_t Key() {
        uint8_t byte = uint8_t(*Take(1));
        uint32_t key = Varint32(byte);
        if (key < 8) throw std::runtime_error("Invalid field id: 0, something went wrong in the stream");
        // The bytes 0x8A 0x00 spell 10 in two bytes; what is returned is 2, which matches no field
        // as keys start at 8, and Skip passes over a delimited block.
        return byte >= 0x80 && key < 0x80 ? key & 7 : key;
    }

    const char* Take(size_t count) {
        // Compared with what is left, as position + count could overflow; position never exceeds
        // the size.
        if (count > bytes.size() - position) throw std::runtime_error("Unexpected end of the data");
        position += count;
        return bytes.data() + position - count;
    }
    // The result points into the input, so callers copy it into the record.
    std::string_view Block() {
        size_t length = Varint32(Byte()), left = bytes.size() - position;
        if (length > left) throw std::runtime_error(Format("Expected {0} got {1}", length - left, left));
        return {Take(length), length};
    }
    // Wire types without a case here can't be skipped, as their length isn't known, and end the
    // reading.
    void Skip(uint32_t wireType) {
        switch (WireType(wireType)) {
        case WireType::Varint:
            while (Byte() >= 0x80) {}
            return;
        case WireType::Fixed64: Take(8); return;
        case WireType::Delimited: Block(); return;
        case WireType::Fixed32: Take(4); return;
        }
        throw std::runtime_error(Format("Unknown wire type: {0}", wireType));
    }

    std::string_view bytes;
    size_t position = 0;
};

}

void WriteRecord(const void* record, const RecordInfo& info, std::string& bytes) { Encoder(bytes, record, info).Write(); }

// When this throws, the record keeps what had been read up to then.
void ReadRecord(void* record, const RecordInfo& info, std::string_view bytes) { Decoder(bytes).Record(record, info); }

const RecordInfo* FindMessage(uint32_t messageId) {
    // Built on the first call and kept. emplace leaves an existing entry alone, so for an id in
    // both lists the request wins.
    static const auto messages = [] {
        std::unordered_map<uint32_t, const RecordInfo*> byId;
        auto add = [&]<class... Message>(TypeList<Message...>) { (byId.emplace(Message::MessageId, &Message::RecordTable()), ...); };
        add(Messages::Requests());
        add(Messages::ServerMessages());
        return byId;
    }();
    auto found = messages.find(messageId);
    return found == messages.end() ? nullptr : found->second;
}

}

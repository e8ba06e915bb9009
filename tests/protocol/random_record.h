/*
 * Fills a record by walking its table of fields and writing through each field's address, and
 * damages written bytes for tests of reading. Fill picks the type by the field's kind and calls
 * itself for nested records. Numbers, texts, list sizes and damage draw from one generator, so a
 * result depends on the seed and on the draws made before it.
 */
#pragma once

#include "protocol/codec.h"

#include <random>

namespace Qor::Pb {

// Fills records of any kind with values that are the same for the same seed. Every single text is set, so a record that was
// written and read is the same again.
class RandomRecord {
public:
    explicit RandomRecord(uint32_t seed) : random(seed) {}
    size_t MaxListSize = 3;

    template<class R>
    R Make() {
        R record;
        Fill(&record, R::RecordTable());
        return record;
    }
    void Fill(void* record, const RecordInfo& info) {
        for (auto& field : info.Fields) {
            auto* place = ValueIn(record, field);
            switch (field.Kind) {
            case Kind::Int32:
            case Kind::Enum: Numbers<int32_t>(place, field); break;
            case Kind::Int64: Numbers<int64_t>(place, field); break;
            case Kind::Bool: Numbers<bool>(place, field); break;
            case Kind::Float: Numbers<float>(place, field); break;
            case Kind::Text:
            case Kind::Bytes:
                if (field.Repeated)
                    *static_cast<std::vector<std::string>*>(place) = List<std::string>([&] { return Text(); });
                else
                    *static_cast<Pb::Text*>(place) = Text();
                break;
            case Kind::Record:
                // A single record is made once, a list gets 0 to MaxListSize of them. The depth
                // has no limit, so a type that holds itself in a single field would never end.
                for (size_t i = field.Repeated ? Below(MaxListSize + 1) : 1; i > 0; i--)
                    Fill(field.Record->Add(place), field.Record->Info());
            }
        }
    }
    // The limit must be at least 1, since a remainder by zero is undefined.
    size_t Below(size_t limit) { return random() % limit; }

    // What a broken line, disk or server may make of it.
    std::string Damage(std::string bytes) {
        for (size_t i = 1 + Below(4); i > 0 && !bytes.empty(); i--) {
            size_t at = Below(bytes.size());
            switch (Below(5)) {
            case 0: bytes[at] = char(random()); break;
            // The shift binds tighter than the xor, so exactly one bit flips.
            case 1: bytes[at] = char(bytes[at] ^ 1 << Below(8)); break;
            case 2: bytes.erase(at, 1 + Below(9)); break;
            case 3: bytes.insert(at, bytes.substr(Below(bytes.size()), Below(20))); break;
            // Leaving out 0 to 3 bytes at the front keeps 5 to 2 of them. Read as a varint, the
            // longest is 4294967295 and the shortest, ff 0f, is 2047.
            default: bytes.replace(at, 1, std::string("\xff\xff\xff\xff\x0f").substr(Below(4)));      // a huge length
            }
        }
        if (!Below(4)) bytes.resize(Below(bytes.size() + 1));
        return bytes;
    }
private:
    template<class T>
    void Numbers(void* place, const FieldInfo& field) {
        if (field.Repeated)
            *static_cast<std::vector<T>*>(place) = List<T>([&] { return Number<T>(); });
        else
            *static_cast<T*>(place) = Number<T>();
    }
    template<class T>
    T Number() {
        // Eighths below 12500 fit a float exactly, so nothing is rounded.
        if constexpr (std::is_same_v<T, bool>)
            return Below(2);
        else if constexpr (std::is_same_v<T, float>)
            return float(Below(100000)) / 8;
        else {
            auto bits = T(uint64_t(random()) << 32 | random());
            // The shift keeps the sign: an int32_t moved by 31 ends as 0 or -1.
            return Below(16) ? T(Below(200)) : T(bits >> Below(8 * sizeof(T)));  // mostly small ones, some negative
        }
    }
    std::string Text() {
        static constexpr std::string_view letters[] = {"a", "e", "hero", "rune", "_", ".", "7", "ä", "龍", "\"", "\\", "\n"};
        std::string text;
        for (size_t i = Below(8); i > 0; i--) text += letters[Below(std::size(letters))];
        return text;
    }
    template<class T, class Make>
    std::vector<T> List(Make make) {
        std::vector<T> list;
        for (size_t i = Below(MaxListSize + 1); i > 0; i--) list.push_back(make());
        return list;
    }

    std::mt19937 random;
};

}

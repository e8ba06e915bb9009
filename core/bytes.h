/*
 * Reads and writes raw bytes. ByteReader moves forward through a view, AppendBigEndian writes
 * numbers in the order BigEndian reads them, and ToHexadecimal spells bytes out.
 */
#pragma once

#include "core/format.h"

#include <concepts>
#include <cstdint>
#include <stdexcept>
#include <string>
#include <string_view>
#include <type_traits>

namespace Qor {

// Reads bytes from outside; every length is checked before anything is taken.
class ByteReader {
public:
    // Only a view is kept, so the bytes must outlive the reader and whatever Take returns.
    explicit ByteReader(std::string_view bytes) : bytes(bytes) {}

    size_t Position() const { return position; }
    size_t Left() const { return bytes.size() - position; }
    std::string_view Take(size_t count) {                                   // std::out_of_range when fewer are left
        // Comparing with Left avoids a sum that could overflow for a huge count. On failure the
        // position stays unchanged.
        if (count > Left()) throw std::out_of_range(Format("Expected {0} bytes, {1} are left", count, Left()));
        position += count;
        return bytes.substr(position - count, count);
    }
    template<std::integral T>
    T BigEndian() {
        std::make_unsigned_t<T> value = 0;
        // The bytes 1 and 2 give 258. Without the cast to uint8_t, a byte from 0x80 up could count
        // as negative.
        for (char byte : Take(sizeof(T))) value = std::make_unsigned_t<T>(uint64_t(value) << 8 | uint8_t(byte));
        return T(value);
    }
private:
    std::string_view bytes;
    size_t position = 0;
};

template<std::integral T>
void AppendBigEndian(std::string& bytes, T value) {
    for (int shift = int(sizeof(T)) * 8 - 8; shift >= 0; shift -= 8) bytes += char(uint64_t(value) >> shift);
}

// Two lower-case digits for each byte.
inline std::string ToHexadecimal(std::string_view bytes) {
    std::string digits;
    for (uint8_t byte : bytes)
        for (int digit : {byte >> 4, byte & 15}) digits += "0123456789abcdef"[digit];
    return digits;
}

}

/*
 * Derives repeatable random numbers from seed texts. Value hashes the seed, the index operators
 * append to it to make child nodes, and the draws reduce the hash to a range. Drawing changes
 * nothing in a node, so the same node gives the same number again; a fresh number needs another
 * child.
 */
#include "engine/foundation/noise.h"

#include "core/format.h"

#include <openssl/evp.h>

#include <charconv>
#include <stdexcept>

namespace Qor::Engine {

uint32_t QorNoise::Value() const {
    static const EVP_MD* const sha1 = EVP_MD_fetch(nullptr, "SHA1", nullptr);       // looking it up costs more than hashing
    unsigned char digest[EVP_MAX_MD_SIZE];
    if (EVP_Digest(seed.data(), seed.size(), digest, nullptr, sha1, nullptr) != 1) throw std::runtime_error("SHA-1 is not available");
    // Put together with the highest byte first, so the number does not depend on the processor's
    // byte order.
    return uint32_t(digest[0]) << 24 | uint32_t(digest[1]) << 16 | uint32_t(digest[2]) << 8 | digest[3];
}

QorNoise QorNoise::operator[](std::string_view name) const {
    std::string child;
    child.reserve(seed.size() + 1 + name.size());
    return QorNoise(std::move(child.append(seed).append(1, '.').append(name)));
}

QorNoise QorNoise::operator[](int32_t index) const {
    // Enough for the longest index, -2147483648, with its 11 characters.
    char digits[12];
    auto end = std::to_chars(std::begin(digits), std::end(digits), index).ptr;
    std::string child;
    child.reserve(seed.size() + 2 + size_t(end - digits));
    return QorNoise(std::move(child.append(seed).append(1, '[').append(digits, end).append(1, ']')));
}

std::string QorNoise::ToString() const { return Format("QorNoise: seed={0}, value={1}]", seed, Value()); }

int32_t QorNoise::Below(int32_t max) const {
    if (max < 1) throw std::logic_error(Format("can't generate values below {0}", max));
    // The values of the last bucket are rejected: it is cut short by the end of the 32 bits, and the server rejects it also
    // where it is complete.
    auto width = uint32_t(max);
    auto value = Value();
    for (int32_t i = 0; i < 1000; i++) {
        auto drawn = value % width;
        // The sum is where the next bucket starts, and it wraps around in the last one. With a
        // width of 100, the value 4294967295 draws 95; adding 5 wraps to 4, so it is rejected.
        if (value + (width - drawn) >= value) return int32_t(drawn);
        // Retries use this node's own children [0], [1] and so on, not a chain of grandchildren.
        value = (*this)[i].Value();
    }
    throw std::logic_error("rng value got rejected 1000 times in a row. pretty awesome, huh?");
}

// Equal bounds must not reach Below, which throws for 0.
int32_t QorNoise::Between(int32_t min, int32_t max) const { return min == max ? max : min + Below(max - min); }

int32_t QorNoise::GetBucket(int32_t max, std::span<const int32_t> counts) const {
    int64_t drawn = Below(max), sum = 0;
    int32_t bucket = 0;
    for (auto count : counts) {
        sum += count;
        // With counts of 20 and 30, a drawn 19 gives bucket 0, 20 gives 1, and 50 or more gives 2.
        if (drawn < sum) break;
        bucket++;
    }
    return bucket;
}

int32_t QorNoise::PickIndex(size_t count) const {
    if (count == 0) throw std::logic_error("can't pick random item from an empty list");
    return Below(int32_t(count));
}

}

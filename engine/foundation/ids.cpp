/*
 * Makes new ids and orders hero data ids. CreateUnique takes its text from random bytes, while
 * CreateFromInt gives equal ids for equal numbers.
 */
#include "engine/foundation/ids.h"

#include "core/bytes.h"
#include "engine/foundation/str.h"
#include "engine/foundation/uuid.h"

#include <openssl/rand.h>

#include <array>

namespace Qor::Engine {

std::string QorId::StringValueToLower() const { return Str::ToLowerInvariant(text); }

std::string RandomUuid() {
    std::array<unsigned char, 16> bytes;
    if (RAND_bytes(bytes.data(), int(bytes.size())) != 1) throw std::runtime_error("no random numbers on this device");
    // Version 4 goes into the high half of byte 6, the variant into the top two bits of byte 8;
    // 122 bits stay random.
    bytes[6] = (bytes[6] & 0x0f) | 0x40;                                    // marks it as random
    bytes[8] = (bytes[8] & 0x3f) | 0x80;
    auto text = ToHexadecimal({reinterpret_cast<const char*>(bytes.data()), bytes.size()});
    // Each place counts the hyphens already inserted, so the order must stay ascending.
    for (size_t place : {8, 13, 18, 23}) text.insert(place, 1, '-');
    return text;
}

HeroId HeroId::CreateUnique(std::string_view prefix) { return HeroId(Format("{0}-{1}", prefix, RandomUuid())); }

ChestId ChestId::CreateFromInt(int32_t number) { return ChestId(Format("chest{0}", number)); }

bool HeroDataIdComparer::operator()(const HeroDataId& a, const HeroDataId& b) const {
    auto &first = a.StringValue(), &second = b.StringValue();
    // Puts "a9" before "a10".
    return first.size() == second.size() ? Str::Compare(first, second) < 0 : first.size() < second.size();
}

}

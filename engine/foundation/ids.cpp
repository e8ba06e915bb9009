#include "engine/foundation/ids.h"

#include "core/format.h"
#include "engine/foundation/str.h"
#include "engine/foundation/uuid.h"

#include <openssl/rand.h>

#include <array>

namespace Qor::Engine {

std::string QorId::StringValueToLower() const { return Str::ToLowerInvariant(text); }

std::string RandomUuid() {
    std::array<unsigned char, 16> bytes;
    if (RAND_bytes(bytes.data(), int(bytes.size())) != 1) throw std::runtime_error("no random numbers on this device");
    bytes[6] = (bytes[6] & 0x0f) | 0x40;                                    // marks it as random
    bytes[8] = (bytes[8] & 0x3f) | 0x80;
    std::string text;
    for (size_t i = 0; i < bytes.size(); i++) {
        if (i == 4 || i == 6 || i == 8 || i == 10) text += '-';
        for (int digit : {bytes[i] >> 4, bytes[i] & 15}) text += "0123456789abcdef"[digit];
    }
    return text;
}

HeroId HeroId::CreateUnique(std::string_view prefix) { return HeroId(Format("{0}-{1}", prefix, RandomUuid())); }

ChestId ChestId::CreateFromInt(int32_t number) { return ChestId(Format("chest{0}", number)); }

bool HeroDataIdComparer::operator()(const HeroDataId& a, const HeroDataId& b) const {
    auto &first = a.StringValue(), &second = b.StringValue();
    return first.size() == second.size() ? Str::Compare(first, second) < 0 : first.size() < second.size();
}

}

#include "protocol/codec.h"
#include "protocol/game.h"

#include <gtest/gtest.h>

using namespace Qor::Pb;

static std::string FromHex(std::string_view hex) {
    std::string bytes;
    for (size_t i = 0; i + 1 < hex.size(); i += 2) bytes += char(std::stoi(std::string(hex.substr(i, 2)), nullptr, 16));
    return bytes;
}

TEST(Codec, EmptyPlayerStateHasItsFixedBytes) {
    auto expected = FromHex(
        "0a001200180020002800300038004000500058004800600068009202009a0200a20200aa02008a0100900100e80300f00300f80300f00500f80500980500fa0f00"
        "8210008a10009210009a1000d00d00d20200da0200e81200f01200f81200801300881300901300981300a01300a81300980a00f00900c00200e80200c00c00e00c"
        "00f00c00800d00900d00980d00aa0d00c00d00c80d00f20600ca0700d207009208009a0800a20b00800a00900a00a00a00d20a00da0a00d00400e00400f0040080"
        "1900981c00a01f00b01f00");
    EXPECT_EQ(Write(Read<Game::PlayerState>("")), expected);
}

/*
 * Pins the packed form of a rune byte by byte, along with the limits of what fits in it. MakeRune
 * builds the wide message, RuneEncode packs it into Data and RuneDecode unpacks it again; the
 * written messages are compared, so whole runes are checked at once. The packed form takes five
 * bytes and two more for each bonus, as the cases with two, one and no bonuses show: 9, 7 and 5
 * bytes.
 */
#include "engine/player/rune_codec.h"

#include "protocol/codec.h"
#include "protocol/game.h"

#include <gmock/gmock.h>

using namespace Qor::Engine;
using Qor::Pb::Game::RuneCompressedState, Qor::Pb::Game::RuneEnum, Qor::Pb::Game::RuneSetEnum, Qor::Pb::Game::RuneState;

namespace {

struct Bonus {
    RuneEnum::RuneStat Stat;
    int32_t HiddenRank, Value;
};

RuneState MakeRune(int32_t level, RuneEnum::RuneRarity rarity, int32_t slot, RuneEnum::RuneQuality quality, RuneSetEnum::RuneSetStat set,
                   int32_t runningId, int32_t modifications, RuneEnum::RuneStat stat, std::vector<Bonus> bonuses) {
    RuneState rune;
    rune.Id = "rid0";
    rune.Level = level;
    rune.Rarity = rarity;
    rune.Slot = slot;
    rune.Quality = quality;
    rune.SetId = set;
    rune.RunningId = runningId;
    rune.Modifications = modifications;
    rune.MainBonusStat = stat;
    for (auto& bonus : bonuses) {
        auto& saved = *rune.SecondaryBonuses.emplace_back(std::make_shared<RuneState::SecondaryBonus>());
        saved.BonusStat = bonus.Stat;
        saved.HiddenRank = bonus.HiddenRank;
        saved.Value = bonus.Value;
    }
    return rune;
}

// Level, RunningId, Modifications, hidden rank and bonus value stand at the highest number the
// encoder takes. The refusal test goes one above each of them, such as 512 after 511.
RuneState Largest() {
    return MakeRune(10, RuneEnum::RuneRarity::Deity, 5, RuneEnum::RuneQuality::Masterwork, RuneSetEnum::RuneSetStat::Leech, 255, 10,
                    RuneEnum::RuneStat::Leech, {{RuneEnum::RuneStat::Leech, 5, 511}});
}

TEST(RuneCodec, BytesAndBack) {
    struct Case {
        RuneState Rune;
        std::string Bytes;
    };
    using std::string_literals::operator""s;
    // The s suffix keeps the full length of the bytes; a plain literal turned into a string would
    // end at its first zero byte.
    const Case cases[] = {
        {MakeRune(5, RuneEnum::RuneRarity::Epic, 2, RuneEnum::RuneQuality::Good, RuneSetEnum::RuneSetStat::Attack, 7, 1,
                  RuneEnum::RuneStat::Attack, {{RuneEnum::RuneStat::Defence, 1, 25}, {RuneEnum::RuneStat::CriticalChance, 0, 4}}),
         "\x58\x99\x03\x89\x00\x32\x19\x60\x04"s},
        {Largest(), "\xad\x76\x7f\xd6\x00\xcb\xff"s},
        {MakeRune(0, RuneEnum::RuneRarity::Common, 0, RuneEnum::RuneQuality::Poor, RuneSetEnum::RuneSetStat::Health, 0, 0,
                  RuneEnum::RuneStat::Health, {}),
         "\x02\x08\x80\x00\x80"s},
    };
    for (auto& [original, bytes] : cases) {
        // RuneEncode may write into the rune it is given, so it gets a copy and the original stays
        // as it was for the comparison.
        auto rune = original;
        auto compressed = RuneEncode(rune);
        EXPECT_EQ(compressed->Data.Get(), bytes);
        EXPECT_EQ(Qor::Pb::Write(RuneDecode(*compressed)), Qor::Pb::Write(original));
    }
}

TEST(RuneCodec, RefusesWhatDoesNotFit) {
    struct Case {
        void (*Change)(RuneState& rune);
        std::string Failure;
    };
    const Case cases[] = {
        {[](RuneState& rune) { rune.Level = 11; }, "Invalid rune level 11"},
        {[](RuneState& rune) { rune.Slot = -1; }, "Invalid rune slot -1"},
        {[](RuneState& rune) { rune.RunningId = 256; }, "Invalid rune RunningId 256"},
        {[](RuneState& rune) { rune.Modifications = 11; }, "Invalid rune modifications 11"},
        {[](RuneState& rune) { rune.SecondaryBonuses[0]->HiddenRank = 6; }, "Invalid hidden rank 6"},
        {[](RuneState& rune) { rune.SecondaryBonuses[0]->Value = 512; },
         "Invalid secondary bonus value 512. Type: Leech, HiddenRank: 5. Rarity: Deity, Quality: Masterwork, Level: 10"},
    };
    for (auto& [change, failure] : cases) {
        // Built anew for each case: a copy would still share its bonuses by pointer, and the
        // hidden rank of 6 would carry over into the case after it.
        auto rune = Largest();
        change(rune);
        EXPECT_THAT([&] { RuneEncode(rune); }, testing::ThrowsMessage<std::runtime_error>(failure));
    }
    RuneCompressedState damaged;
    // Four bytes are one short of the fixed part, and six leave only half a bonus behind it. Both
    // must throw instead of giving a rune with made-up fields.
    for (const char* bytes : {"", "1234", "123456"}) {
        damaged.Data = bytes;
        EXPECT_THROW(RuneDecode(damaged), std::out_of_range) << bytes;
    }
}

TEST(RuneCodec, WhatIsMissingGetsADefault) {
    RuneState rune;
    auto compressed = RuneEncode(rune);
    // The defaults are written into the rune itself and not just into the packed bytes. Quality
    // falls back to Normal, not to Poor.
    EXPECT_EQ(rune.Rarity, RuneEnum::RuneRarity::Common);
    EXPECT_EQ(rune.Quality, RuneEnum::RuneQuality::Normal);
    EXPECT_EQ(rune.SetId, RuneSetEnum::RuneSetStat::Health);
    EXPECT_EQ(rune.MainBonusStat, RuneEnum::RuneStat::Health);
    EXPECT_EQ(Qor::Pb::Write(RuneDecode(*compressed)), Qor::Pb::Write(rune));
}

}

/*
 * Checks runes against numbers worked out by hand: how they are drawn, strengthened, cut to their
 * range, stored, and added up into a hero's stats. RuneTest replaces the rules that the draws read
 * with small round ones. A test then either draws a rune through a craft or purchase constructor
 * or builds one from a stored state with Make, and sets a single rule just before the call that
 * reads it. Two tests need no fixture: one loads a player with unreadable runes and looks at what
 * is written back, the other handles amounts of shards alone.
 */
#include "engine/player/rune.h"

#include "engine/config/chest_data.h"
#include "engine/config/config.h"
#include "engine/config/rune_data.h"
#include "engine/player/hero.h"
#include "engine/player/rune_codec.h"
#include "protocol/game.h"
#include "tests/support/log_lines.h"
#include "tests/support/test_game.h"

#include <gmock/gmock.h>

using namespace Qor::Engine;
using testing::ElementsAre;

namespace {

const std::vector<RuneStat> fourStats = {RuneStat::Health, RuneStat::Attack, RuneStat::Defence, RuneStat::Recovery};

// Player p1 with no runes so far, and rules of round numbers.
struct RuneTest : testing::Test {
    // Declared first, because the references below reach into it and members are set up in the
    // order of declaration. The running number starts at 0, which gives the first new rune the id
    // rid0 and the next one rid1.
    TestGame Game{"veteran", [](auto& player) {
                      player.Id = "p1";
                      player.RunesCompressed.clear();
                      player.RuneRunningId = 0;
                  }};
    Metagame& Rules = Game.Metagame();
    QorConfig& Config = Game.Config();
    RuneGlobalData& Globals = *Config.runeGlobals;

    RuneTest() {
        // Read by slot: slot 0 adds a flat amount, slots 1 to 4 a percentage. Tests below pick a
        // slot for the kind of main bonus that it brings.
        Globals.MainBonusTypes = {RuneType::Absolute, RuneType::Percentage, RuneType::Percentage, RuneType::Percentage,
                                  RuneType::Percentage};
        // Read by position in SecondaryBonuses: the first and third are flat amounts, the second
        // and fourth percentages. So one stat can stand twice in a rune and count in two ways.
        Globals.SecondaryBonusTypes = {RuneType::Absolute, RuneType::Percentage, RuneType::Absolute, RuneType::Percentage};
        Globals.MainBonusesSlot4 = fourStats;
        Globals.SecondaryBonuses1 = Globals.SecondaryBonuses2 = Globals.SecondaryBonuses3 = Globals.SecondaryBonuses4 = fourStats;
        // Both rows add up to 100, so a draw out of 100 always ends at one of the entries. The
        // four entries here are for ranks 1 to 4; rank 5 is reached by an upgrade.
        Globals.HiddenRankChances = {40, 30, 20, 10};
        Globals.LowCraftChances = {50, 30, 15, 5};
        // Four secondary bonuses from the start, whatever quality is drawn, so that a new rune can
        // be compared in full.
        for (auto& [quality, row] : Config.runeQualityGlobals) row.InitialSecondaryBonuses = 4;
        for (auto stat : fourStats)
            for (auto type : {RuneType::Absolute, RuneType::Percentage})
                for (int32_t rank = 1; rank <= 5; rank++) SetRange(stat, type, rank, {5, 20});
    }
    // Normal and Good share the range, so the quality of a rune doesn't move its bonuses. Setting
    // the same stat, type and rank again replaces the row, which is how a test narrows one range
    // after the constructor has filled them all.
    void SetRange(RuneStat stat, RuneType type, int32_t rank, std::vector<int32_t> range) {
        RuneSecondaryBonusData row;
        row.Normal = row.Good = std::move(range);
        Config.runeSecondaryBonuses.Set(RuneSecondaryBonusDataId(Qor::Format("{0}{1}{2}", stat, type, rank)), row);
    }
    // One value is enough here, as the runes from Make are of level 1.
    void SetMainBonus(RuneStat stat, RuneType type, int32_t value) {
        RuneMainBonusData row;
        row.Star1 = {value};
        Config.runeMainBonuses.Set(RuneMainBonusDataId(Qor::Format("{0}{1}", stat, type)), row);
    }
    // Builds a rune from a stored state instead of drawing it, so no noise is involved. The
    // default set is Leech because no test asks for that stat, which keeps set bonuses out of the
    // sums.
    std::shared_ptr<Rune> Make(int32_t slot, RuneStat stat, RuneSetStat set = RuneSetStat::Leech) {
        Qor::Pb::Game::RuneState state;
        state.Level = 1;
        state.Slot = slot;
        state.Rarity = Qor::Pb::Game::RuneEnum::RuneRarity::Common;
        state.Quality = Qor::Pb::Game::RuneEnum::RuneQuality::Normal;
        state.MainBonusStat = Qor::Pb::Game::RuneEnum::RuneStat(stat);
        state.SetId = Qor::Pb::Game::RuneSetEnum::RuneSetStat(set);
        return std::make_shared<Rune>(Rules, state, nullptr, false);
    }
};

// Worked out from the seeds apart from this program.
TEST_F(RuneTest, TheServerDrawsTheSameRune) {
    // The expected values hang on the player's id, the running number and the fixture's tables
    // together; changing one of them, or drawing another rune before this one, gives a different
    // rune.
    Rune rune(Rules, RuneCraftType::Low, RuneSetStat::Attack);
    EXPECT_EQ(rune.Id(), RuneId("rid0"));
    EXPECT_EQ(rune.Slot, 3);
    EXPECT_EQ(rune.MainBonusStat, RuneStat::Recovery);
    EXPECT_EQ(rune.Rarity, RuneRarity::Uncommon);
    EXPECT_EQ(rune.Quality, RuneQuality::Normal);
    EXPECT_EQ(rune.RunningId(), 1);
    EXPECT_TRUE(rune.IsNew);
    EXPECT_THAT(rune.SecondaryBonuses,
                ElementsAre(SecondaryRuneBonus{RuneStat::Defence, 14, 2}, SecondaryRuneBonus{RuneStat::Attack, 11, 3},
                            SecondaryRuneBonus{RuneStat::Health, 8, 1}, SecondaryRuneBonus{RuneStat::Defence, 7, 2}));
    // a reset: other noise, and no position keeps its stat
    EXPECT_THAT(rune.RandomSecondaryBonuses(),
                ElementsAre(SecondaryRuneBonus{RuneStat::Health, 20, 3}, SecondaryRuneBonus{RuneStat::Health, 13, 3},
                            SecondaryRuneBonus{RuneStat::Attack, 14, 2}, SecondaryRuneBonus{RuneStat::Recovery, 11, 1}));

    // Here rarity, quality, set and main stat are given instead of drawn. The id shows that the
    // first rune has moved the player's running number on.
    Rune bought(Rules, RuneRarity::Epic, RuneQuality::Good, RuneSetStat::Leech, RuneStat::Health);
    EXPECT_EQ(bought.Id(), RuneId("rid1"));
    EXPECT_EQ(bought.MainBonusStat, RuneStat::Health);
    EXPECT_EQ(bought.Rarity, RuneRarity::Epic);
}

TEST_F(RuneTest, NoBonusRanksAboveTheHighest) {                             // where the chances leave something over
    // No entry can be hit, so the draw runs past all five. Counting on from there would give rank
    // 6, for which there is no range; the rank has to stop at the highest.
    Globals.HiddenRankChances = {0, 0, 0, 0, 0};
    Rune rune(Rules, RuneCraftType::Low, RuneSetStat::Attack);
    for (auto& bonus : rune.SecondaryBonuses) EXPECT_EQ(bonus.HiddenRank, Rune::MaxHiddenRank);
}

TEST_F(RuneTest, BonusesAreBoostedThenRankedUp) {
    Rune rune(Rules, RuneCraftType::Low, RuneSetStat::Attack);              // its change 1 tries the bonuses 3, 0, 2, 1
    SetRange(RuneStat::Health, RuneType::Absolute, 1, {30, 52});
    SetRange(RuneStat::Defence, RuneType::Absolute, 2, {5, 11});
    // Each bonus is value and rank after the stat. Bonuses 1 and 3 are already at 20, the top of
    // their range, and at rank 5, so both kinds of change must pass over them. Bonus 0 may grow to
    // 11 and bonus 2 to 52.
    rune.SecondaryBonuses = {{RuneStat::Defence, 9, 2}, {RuneStat::Attack, 20, 5}, {RuneStat::Health, 50, 1}, {RuneStat::Defence, 20, 5}};
    struct Step { int32_t Index, BaseValue; };
    // Bonus 3 is tried first but is full, so bonus 0 goes from 9 to 10 to 11. Then it is full as
    // well, and bonus 2 goes from 50 to 52, where its range ends.
    for (auto [index, value] : {Step{0, 10}, {0, 11}, {2, 52}}) {
        ASSERT_EQ(rune.SelectSecondaryBonusToBoost(), index);
        rune.BoostSecondaryBonus(index);
        EXPECT_EQ(rune.SecondaryBonuses[size_t(index)].BaseValue, value);
    }
    EXPECT_EQ(rune.SelectSecondaryBonusToBoost(), -1);
    // An upgrade goes straight to the highest rank, from 2 to 5 and from 1 to 5. Selection follows
    // the same order as for boosts and gives -1 once nothing is left to raise.
    for (int32_t index : {0, 2}) {
        ASSERT_EQ(rune.SelectSecondaryBonusToUpgrade(), index);
        rune.UpgradeSecondaryBonus(index);
        EXPECT_EQ(rune.SecondaryBonuses[size_t(index)].HiddenRank, 5);
    }
    EXPECT_EQ(rune.SelectSecondaryBonusToUpgrade(), -1);
}

TEST_F(RuneTest, NumbersByLevelAndRarity) {
    auto rune = Make(0, RuneStat::Health);
    auto& quality = Config.runeQualityGlobals.At(RuneQuality::Normal);
    quality.InitialSecondaryBonuses = 0;
    quality.SecondaryBonusCounts = {1, 2, 3, 4};
    std::vector<int32_t> counts;
    // With nothing at the start, a bonus is added at levels 2, 4, 6 and 8, and the levels after
    // that add no more. Levels count from 1, so 0 is an error and not an empty rune.
    for (int32_t level = 1; level <= Rune::MaxLevel; level++) counts.push_back(rune->SecondaryBonusCount(level));
    EXPECT_THAT(counts, ElementsAre(0, 1, 1, 2, 2, 3, 3, 4, 4, 4));
    EXPECT_THROW(rune->SecondaryBonusCount(0), std::out_of_range);

    struct Case { int32_t Modifier, BaseValue, Value; };
    // The modifier is a percentage of the base value: 150 of 7 is 10.5 and gives 11, 50 of 1 is
    // 0.5 and gives 1. A modifier of 0 still leaves a bonus of 1.
    for (auto [modifier, baseValue, value] : {Case{50, 1, 1}, {150, 7, 11}, {100, 7, 7}, {0, 7, 1}}) {
        Config.runeRarityGlobals.At(RuneRarity::Common).SecondaryBonusValueModifier = modifier;
        rune->SecondaryBonuses = {{RuneStat::Attack, baseValue, 1}};
        EXPECT_EQ(rune->SecondaryBonusValue(0), value);
    }
    // The number wraps within 0 to 254, so 255 starts again at 0.
    rune->SetRunningId(254);
    EXPECT_EQ(rune->RunningId(), 254);
    rune->SetRunningId(255);
    EXPECT_EQ(rune->RunningId(), 0);
}

// The stored form can hold more than a rune may have; such a rune could never be stored again.
TEST_F(RuneTest, StoredValuesOutOfRangeAreCut) {
    Qor::Pb::Game::RuneState state;
    state.Level = 15;
    state.Slot = 7;
    state.Modifications = 15;
    state.Rarity = Qor::Pb::Game::RuneEnum::RuneRarity::Common;
    state.MainBonusStat = Qor::Pb::Game::RuneEnum::RuneStat::Health;
    state.SetId = Qor::Pb::Game::RuneSetEnum::RuneSetStat::Health;
    state.SecondaryBonuses.push_back(std::make_shared<Qor::Pb::Game::RuneState::SecondaryBonus>());
    state.SecondaryBonuses[0]->HiddenRank = 7;
    Rune rune(Rules, state, nullptr, true);
    EXPECT_EQ(rune.Level, 10);
    EXPECT_EQ(rune.Slot, 4);
    EXPECT_EQ(rune.Modifications, 10);
    EXPECT_EQ(rune.SecondaryBonuses[0].HiddenRank, 5);
}

TEST(StoredRunes, WhatCannotBeReadIsKeptAsItIs) {
    namespace Pb = Qor::Pb::Game;
    // Has to exist before the game, because the complaints are logged while the player is loaded.
    LogLines log;
    TestGame game("veteran", [](auto& player) {
        player.RunesCompressed.clear();
        Pb::RuneState rune;
        // Only rid2 is good. The others each fail for a reason of their own: rid3 by its stat,
        // rid4 by its set, rid5 by its quality, and rid1 by the data that replaces its encoded
        // form below.
        for (const char* id : {"rid1", "rid2", "rid3", "rid4", "rid5"}) {
            rune.Id = id;
            rune.MainBonusStat = Pb::RuneEnum::RuneStat(rune.Id == "rid3" ? 15 : 1);         // of a later game
            rune.SetId = Pb::RuneSetEnum::RuneSetStat(rune.Id == "rid4" ? 15 : 1);
            rune.Quality = Pb::RuneEnum::RuneQuality(rune.Id == "rid5" ? 7 : 1);
            auto& entry = *player.RunesCompressed.emplace_back(std::make_shared<Pb::RuneMapEntry>());
            entry.Key = id;
            entry.Value = RuneEncode(rune);
        }
        player.RunesCompressed[0]->Value->Data = "1234";
    });
    for (auto* id : {"rid1", "rid3", "rid4", "rid5"})
        EXPECT_THAT(log, testing::Contains(testing::StartsWith(Qor::Format("Couldn't read rune {0}: ", id))));
    ASSERT_EQ(game.Player().Runes().size(), 1u);
    EXPECT_EQ(game.Player().Runes()[0]->Id(), RuneId("rid2"));
    // Saved twice, since the kept entries must be neither lost nor doubled by a save. Readable
    // runes come first, then the kept ones in the order in which they were loaded.
    for (int snapshot = 0; snapshot < 2; snapshot++) {
        auto& stored = game.Player().Serialize().RunesCompressed;
        ASSERT_EQ(stored.size(), 5u);
        EXPECT_EQ(stored[0]->Key, "rid2");
        EXPECT_EQ(stored[1]->Key, "rid1");
        EXPECT_EQ(stored[1]->Value->Data, "1234");
        EXPECT_EQ(RuneDecode(*stored[2]->Value).MainBonusStat, Pb::RuneEnum::RuneStat(15));
        EXPECT_EQ(RuneDecode(*stored[3]->Value).SetId, Pb::RuneSetEnum::RuneSetStat(15));
        EXPECT_EQ(RuneDecode(*stored[4]->Value).Quality, Pb::RuneEnum::RuneQuality(7));
    }
}

TEST_F(RuneTest, LootRarity) {
    LootChanceData loot;
    // The chance is cut to 38, and a draw of 38 is not below that, so it misses Common. An Epic
    // chance of 1 then covers exactly 38, and a Common chance of 39 takes it back.
    loot.CommonRuneChance = 38.9f;                                          // the noise "abc" draws 38 of 100
    EXPECT_EQ(Rune::GetRandomRarity(loot, QorNoise("abc")), RuneRarity::Uncommon);     // beyond them all
    loot.EpicRuneChance = 1;
    EXPECT_EQ(Rune::GetRandomRarity(loot, QorNoise("abc")), RuneRarity::Epic);
    loot.CommonRuneChance = 39;
    EXPECT_EQ(Rune::GetRandomRarity(loot, QorNoise("abc")), RuneRarity::Common);
}

// --- what runes add to a hero ---

TEST_F(RuneTest, BonusesOfAStat) {
    SetMainBonus(RuneStat::Health, RuneType::Absolute, 200);
    SetMainBonus(RuneStat::Health, RuneType::Percentage, 15);
    SetMainBonus(RuneStat::Attack, RuneType::Percentage, 53);
    SetMainBonus(RuneStat::Dodge, RuneType::Absolute, 30);
    SetMainBonus(RuneStat::Dodge, RuneType::Percentage, 5);
    auto secondary = Make(3, RuneStat::Defence);
    SetMainBonus(RuneStat::Defence, RuneType::Percentage, 1);
    // At 100 percent the secondary values count as they are written in the next line.
    Config.runeRarityGlobals.At(RuneRarity::Common).SecondaryBonusValueModifier = 100;
    secondary->SecondaryBonuses = {{RuneStat::Health, 7, 1}, {RuneStat::Health, 10, 1}, {RuneStat::Dodge, 9, 1}, {RuneStat::Dodge, 4, 1}};
    struct Case {
        RuneStat Stat;
        int32_t Base;
        Hero::RuneSet Runes;
        int32_t Value;
    };
    auto health = Make(0, RuneStat::Health), healthPercent = Make(1, RuneStat::Health);
    // Percentages are taken from the base alone: 1000 + 200 + 15% of 1000 is 1350, not 15% of
    // 1200. The rune in slot 3 gives Health 7 flat and 10 percent, so 1107. For Dodge a percentage
    // adds that many points and a flat bonus nothing, so of 9 and 4 only the 4 counts. A null is
    // an empty slot.
    const Case cases[] = {
        {RuneStat::Health, 1000, {}, 1000},
        {RuneStat::Health, 1000, {health, healthPercent}, 1350},
        {RuneStat::Attack, 100, {nullptr, Make(1, RuneStat::Attack)}, 152},             // 52.999996, cut
        {RuneStat::Dodge, 10, {Make(0, RuneStat::Dodge)}, 10},                          // points come from percentages alone
        {RuneStat::Dodge, 10, {nullptr, Make(1, RuneStat::Dodge)}, 15},
        {RuneStat::Health, 1000, {nullptr, nullptr, nullptr, secondary}, 1107},
        {RuneStat::Dodge, 10, {nullptr, nullptr, nullptr, secondary}, 14},
    };
    for (auto& [stat, base, runes, value] : cases) EXPECT_EQ(RuneUtils::CalculateTrueStat(runes, stat, base), value) << Qor::NameOf(stat);
}

TEST_F(RuneTest, SetsCountOnce) {
    for (auto set : {RuneSetStat::Attack, RuneSetStat::Dodge}) {
        auto& row = Config.runeSets.At(set);
        row.RunesRequired = 2;
        row.Bonus = 12.5f;
    }
    // Both kinds are needed, because slot 0 looks for the flat row and the other slots for the
    // percentage. They raise Health, which is not asked for below.
    SetMainBonus(RuneStat::Health, RuneType::Absolute, 1);
    SetMainBonus(RuneStat::Health, RuneType::Percentage, 1);
    auto worn = [&](int32_t count, RuneSetStat set) {
        Hero::RuneSet runes;
        for (int32_t slot = 0; slot < count; slot++) runes[size_t(slot)] = Make(slot, RuneStat::Health, set);
        return runes;
    };
    EXPECT_EQ(RuneUtils::CalculateTrueStat(worn(1, RuneSetStat::Attack), RuneStat::Attack, 200), 200);
    // Four runes make two pairs, yet the bonus counts once; twice would give nearly 250. The 12.5
    // percent of 200 end just under 25 and are cut to 24. For Dodge they are 12.5 points, cut to
    // 12.
    EXPECT_EQ(RuneUtils::CalculateTrueStat(worn(4, RuneSetStat::Attack), RuneStat::Attack, 200), 224);
    EXPECT_EQ(RuneUtils::CalculateTrueStat(worn(4, RuneSetStat::Dodge), RuneStat::Dodge, 200), 212);
    EXPECT_EQ(RuneUtils::CalculateTrueStat(worn(4, RuneSetStat::Dodge), RuneStat::Attack, 200), 200);
    EXPECT_EQ(RuneUtils::RuneStatToSetStat(RuneStat::All), RuneSetStat::Unknown);
}

TEST(RuneShards, AreNeverNegative) {
    // The first number is runes, the second souls. Contains compares them one by one, so four
    // souls can't make up for a missing rune.
    EXPECT_EQ(RuneShards(RuneShardType::Soul, 3) + RuneShards(2, 1), RuneShards(2, 4));
    EXPECT_TRUE(RuneShards(2, 4).Contains({2, 3}));
    EXPECT_FALSE(RuneShards(2, 4).Contains({3, 0}));
    EXPECT_THAT([] { RuneShards(RuneShardType::Soul, -1); },
                testing::ThrowsMessage<std::logic_error>("negative amount of runeshards: 0 runes / -1 souls"));
    EXPECT_THAT([] { RuneShards(RuneShardType(7), 1); },
                testing::ThrowsMessage<std::logic_error>("trying to create shards of unsupported rune type 7"));
}

}

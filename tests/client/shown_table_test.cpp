#include "tests/support/watched_battle.h"

#include <gmock/gmock.h>

// The table tells the truth: in battles of all kinds, as they are and wilder than the small game's. bench/table.cpp plays thousands.
struct EveryTable : testing::TestWithParam<BattleKind> {};

TEST_P(EveryTable, ShowsWhatTheRulesHave) {
    int looks = 0;
    for (uint32_t seed : {0, 1}) {
        WatchedBattle battle(seed, GetParam());
        EXPECT_THAT(battle.Wrong, testing::IsEmpty()) << "seed " << seed;
        looks += battle.Looks;
    }
    EXPECT_GT(looks, 3);
}

INSTANTIATE_TEST_SUITE_P(OfTheGame, EveryTable, testing::ValuesIn(BattleKinds::All),
                         [](auto& kind) { return std::string(kind.param.Name); });

#include "tests/support/watched_battle.h"

#include <gmock/gmock.h>

// The table tells the truth: in battles of all kinds, half of them wilder than the small game's.
struct EveryTable : testing::TestWithParam<BattleKind> {};

TEST_P(EveryTable, ShowsWhatTheRulesHave) {
    int looks = 0;
    for (uint32_t seed = 0; seed < 6; seed += Slowness) {
        WatchedBattle battle(seed, GetParam());
        EXPECT_THAT(battle.Wrong, testing::IsEmpty()) << "seed " << seed;
        looks += battle.Looks;
    }
    EXPECT_GT(looks, 10 / Slowness);
}

INSTANTIATE_TEST_SUITE_P(OfTheGame, EveryTable, testing::ValuesIn(BattleKinds::All),
                         [](auto& kind) { return std::string(kind.param.Name); });

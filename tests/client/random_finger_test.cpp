#include "tests/support/random_finger.h"

// One for each player. For a long evening there is the program bench/finger.cpp.
struct AFingerByChance : testing::TestWithParam<uint32_t> {};

TEST_P(AFingerByChance, NeverGetsStuck) {
    constexpr int steps = 60;
    RandomFinger finger(GetParam());
    auto failure = finger.Play(steps);
    EXPECT_FALSE(failure) << failure->What << failure->History;
}
INSTANTIATE_TEST_SUITE_P(OfTheGame, AFingerByChance, testing::Range(0u, 4u));

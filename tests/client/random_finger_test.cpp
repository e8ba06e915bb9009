#include "tests/support/random_finger.h"

// For a long evening there is the program bench/finger.cpp.
TEST(AFingerByChance, NeverGetsStuck) {
    constexpr uint32_t seeds = 4;                                           // one for each player
    constexpr int steps = 60;
    for (uint32_t seed = 0; seed < seeds; seed++) {
        RandomFinger finger(seed);
        if (auto failure = finger.Play(steps)) ADD_FAILURE() << "seed " << seed << ": " << failure->What << failure->History;
    }
}

#include "tests/support/random_finger.h"

#include <iostream>

static int Setting(const char* name, int usual) { return std::getenv(name) ? std::atoi(std::getenv(name)) : usual; }

// FINGER_SEEDS=20 FINGER_STEPS=3000 lets it play for a long evening.
TEST(AFingerByChance, NeverGetsStuck) {
    int first = Setting("FINGER_FIRST", 1), seeds = Setting("FINGER_SEEDS", 3), steps = Setting("FINGER_STEPS", 60);
    std::set<std::string> seen;
    for (int seed = first; seed < first + seeds; seed++) {
        constexpr const char* players[] = {"champion", "veteran", "apprentice", "new"};
        RandomFinger finger(uint32_t(seed), players[seed % 4]);
        auto failure = finger.Play(steps);
        if (failure) ADD_FAILURE() << "seed " << seed << ": " << failure->What << failure->History;
        seen.merge(finger.Seen);
    }
    if (seeds > 10)
        for (auto& place : seen) std::cout << place << " ";
}

/*
 * Checks what the callbacks keep beyond a restart and what they must let go. Marks made through
 * one device have to be found by a second one on the same folder, and a routine started through
 * the callbacks must stop once they are destroyed, even though the device lives on.
 */
#include "client/shell/engine_callbacks.h"
#include "tests/support/fresh_folder.h"

#include <gmock/gmock.h>

using namespace Qor;
using namespace Qor::Client;

namespace {

struct EngineCallbacksTest : testing::Test {
    FreshFolder Folder;
};

// Never ends by itself, so only its owner can stop it; the counter must outlive it.
Routine CountSteps(int& steps) {
    while (true) {
        steps++;
        co_yield Nothing;
    }
}

TEST_F(EngineCallbacksTest, ADeviceRemembersTheOffersItHasShown) {
    ClientDevice killed(Folder);                                            // its end comes after the next one's start
    EngineCallbacks before(killed);
    EXPECT_EQ(before.TryGetOfferStartTime("a"), std::nullopt);
    EXPECT_TRUE(before.MarkOfferStarted("a", 5'000'000'000));
    before.MarkStickyTarget("p", "t");
    before.MarkOfferViewed("a");
    killed.World.Frame(0);
    ClientDevice device(Folder);
    EngineCallbacks callbacks(device);
    // A second start is refused and the first time stays. That time is too large for 32 bits, so
    // it also shows that nothing is cut off.
    EXPECT_FALSE(callbacks.MarkOfferStarted("a", 9));
    EXPECT_EQ(callbacks.TryGetOfferStartTime("a"), 5'000'000'000);
    EXPECT_TRUE(callbacks.IsStickyTarget("p", "t"));
    EXPECT_FALSE(callbacks.IsStickyTarget("p", "u"));
    EXPECT_TRUE(callbacks.IsOfferViewed("a"));
    EXPECT_FALSE(callbacks.IsOfferViewed("b"));
}

TEST_F(EngineCallbacksTest, WhatTheRulesHaveStartedEndsWithTheLogin) {
    ClientDevice device(Folder);
    // Held in an optional so that the callbacks can end before the device does.
    std::optional<EngineCallbacks> callbacks(std::in_place, device);
    int steps = 0;
    callbacks->StartRoutine("Counting", CountSteps(steps));
    device.World.Frame(0.5);
    EXPECT_EQ(callbacks->FrameSeconds(), 0.5f);
    EXPECT_EQ(steps, 2);
    callbacks.reset();
    device.World.Frame(0.5);
    EXPECT_EQ(steps, 2);
}

}

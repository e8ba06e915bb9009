/*
 * Drives small coroutines by hand with Step and checks when a waiting parent goes on, when
 * clean-up runs and where exceptions come out. Scope and the routine bodies write to the shared
 * `seen` list, whose order is the evidence, so the fixture empties it before each test.
 */
#include "core/routine.h"

#include <gtest/gtest.h>

#include <stdexcept>
#include <string>
#include <vector>

using namespace Qor;

namespace {

std::vector<std::string> seen;

struct Scope {
    std::string Name;
    ~Scope() { seen.push_back(Name + " closed"); }
};

Routine Wait(int steps) {
    Scope scope{"wait"};
    for (int i = 0; i < steps; i++) co_yield Nothing;
}

Routine Failing() {
    co_yield Nothing;
    throw std::runtime_error("broken");
}

Routine Parent() {
    co_await Wait(2);
    seen.push_back("went on");
    co_yield Progress(0.5f);
}

Routine Catching() {
    std::string caught;
    try {
        co_await Failing();
    } catch (const std::exception& error) {
        caught = error.what();
    }
    seen.push_back(caught);
    co_yield Nothing;
}

Routine Many(int count) {
    for (int i = 0; i < count; i++) co_await Wait(0);
    co_yield Nothing;
}

struct RoutineTest : testing::Test {
    RoutineTest() { seen.clear(); }
};

TEST_F(RoutineTest, ParentGoesOnInTheStepInWhichItsChildEnds) {
    auto routine = Parent();
    // Wait(2) yields twice, so two steps stop inside the child. The third ends it, closes its
    // Scope and carries the parent on to its own yield, which is why Take then holds the Progress.
    EXPECT_TRUE(routine.Step() && routine.Step());
    EXPECT_TRUE(seen.empty());
    EXPECT_TRUE(routine.Step());
    EXPECT_EQ(seen, (std::vector<std::string>{"wait closed", "went on"}));
    EXPECT_EQ(std::get<Progress>(routine.Take()).Part, 0.5f);
    EXPECT_FALSE(routine.Step());
    EXPECT_FALSE(routine);
}

TEST_F(RoutineTest, DestroyingAWaitingRoutineRunsItsCleanUp) {
    {
        auto routine = Parent();
        EXPECT_TRUE(routine.Step());
    }
    EXPECT_EQ(seen, (std::vector<std::string>{"wait closed"}));
}

TEST_F(RoutineTest, ExceptionsLeaveThroughTheParent) {
    auto caught = Catching();
    EXPECT_TRUE(caught.Step() && caught.Step());
    EXPECT_EQ(seen, std::vector<std::string>{"broken"});

    auto open = Failing();
    EXPECT_TRUE(open.Step());
    EXPECT_THROW(open.Step(), std::runtime_error);
    EXPECT_FALSE(open.Step());
}

TEST_F(RoutineTest, ManyChildrenEndingInOneStepNeedNoStack) {
    // Wait(0) ends without yielding, so a single Step has to pass 100,000 children; resuming each
    // one inside the last would pile up stack frames.
    auto routine = Many(100'000);
    EXPECT_TRUE(routine.Step());
}

}

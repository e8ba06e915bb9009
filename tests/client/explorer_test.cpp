#include "tests/support/explorer.h"

// Where a hasty tap once cost what nobody had read. For all screens and battles there is the program bench/explorer.cpp.
TEST(HastyFingers, LoseNothingUnnamed) {
    Explorer explorer("champion");
    explorer.Begin();
    explorer.Go({"TimerChestSlot02"});
    explorer.Explore("a chest", 1);
    EXPECT_GT(AllExplored.Gestures, 10);
    EXPECT_EQ(AllExplored.Complaints, 0);
}

#include "tests/support/played_battle.h"

#include <gmock/gmock.h>

namespace Qor::Client {
namespace {

using ::testing::IsEmpty;

TEST_F(PlayedBattle, AFightIsShownFromTheEntryToTheEnd) {
    Begin();
    Enter("dung1");
    Stage.SavePicture("/tmp/battle_dir/first.png");
    for (int moves = 0; !IsOver() && moves < 300; moves++) {
        TapMove();
        if (moves == 1) Stage.SavePicture("/tmp/battle_dir/second.png");
        ASSERT_TRUE(Stage.RunUntil([&] { return CanMove() || IsOver(); }, 30)) << State();
    }
    EXPECT_TRUE(IsOver());
    EXPECT_THAT(Stage.Log.Take(), IsEmpty());
}

}
}

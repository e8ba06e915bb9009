#include "client/screens/chests/chest_opening.h"
#include "tests/support/played_battle.h"

#include <gmock/gmock.h>

using namespace Qor::Engine;
using namespace testing;

TEST_F(PlayedBattle, AFreeChestShowsItsFindsAndLeadsBack) {
    Begin();
    Stage.Run(0.5);
    Stage.Tap("FreeChestArea");
    ASSERT_TRUE(Stage.RunUntil([&] { return Hub->ScreenHandler->IsWindowOpen(ScreenType::ChestOpening); }));
    Stage.Run(1);
    for (int finds = 0; finds < 30 && !CanTap("Summary/ClaimButton"); finds++) {
        Stage.Tap("ChestOpening/Background");
        Stage.Run(0.4);
    }
    Stage.Tap("Summary/ClaimButton");
    Stage.Run(1);
    EXPECT_FALSE(Hub->ScreenHandler->IsWindowOpen(ScreenType::ChestOpening));
    EXPECT_TRUE(Meta().ChestOpening->Begin());                              // nothing is left under way
    EXPECT_THAT(Stage.Log.Take(), IsEmpty());
}

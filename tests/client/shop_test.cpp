#include "tests/support/played_battle.h"

#include <gmock/gmock.h>

using namespace Qor::Engine;
using namespace testing;

TEST_F(PlayedBattle, TheShopOffersWhatCanBeBought) {
    Begin();
    Stage.Run(0.5);
    Stage.Tap("Navigation/Shop");
    Stage.Run(1);
    EXPECT_GT(Stage.At("ShopTab/Items").ChildCount(), 0u);
    Stage.Tap("ShopTab/ProductCard");
    Stage.Run(0.5);
    EXPECT_THAT(Stage.Log.Take(), IsEmpty());
}

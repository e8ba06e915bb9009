#include "engine/player/player.h"
#include "tests/support/screen_run.h"

#include <gmock/gmock.h>

namespace Qor::Client {
namespace {

using namespace Engine;
using ::testing::IsEmpty;

TEST_F(ScreenRun, PortalKeysAreCollected) {
    Begin();
    Game.Player().GiveUnclaimedPortalKey(PortalKeyDataId("GoldKey"));
    Stage.Tap("PortalKeysButton");
    Stage.Run(0.5);
    Stage.Tap("PortalKeyList/CollectButton");
    EXPECT_EQ(Game.Player().GetPortalKeyCount(PortalKeyDataId("GoldKey")), 1);
    Stage.PressBack();                                                      // clicks the window's own back button
    EXPECT_EQ(Hub->ScreenHandler->CurrentWindowScreen(), ScreenType::None);
    EXPECT_THAT(Stage.Log.Take(), IsEmpty());
}

}
}

/*
 * Follows portal keys from being given to being collected, and checks the number on the button
 * that leads to them. Keys are given as unclaimed and enter the player's count when the list's
 * button is tapped.
 */
#include "engine/player/player.h"
#include "platform/ui/text.h"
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

TEST_F(ScreenRun, PortalKeysAreCountedByKind) {
    Begin();
    for (int i = 0; i < 2; i++) Game.Player().GiveUnclaimedPortalKey(PortalKeyDataId("GoldKey"));
    // The keys were given behind the screen's back, so it is told to read them again. Two keys of
    // one kind must show 1, not 2.
    Hub->RefreshPlayerStats();
    Stage.Run(0.1);
    EXPECT_EQ(Stage.World.Root.Search("PortalKeysButton/MarkerCount")->Get<Platform::Text>()->GetText(), "1");
}

}
}

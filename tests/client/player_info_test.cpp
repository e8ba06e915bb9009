#include "client/screens/menu/dialogs.h"
#include "client/screens/menu/player_info.h"
#include "engine/player/player.h"
#include "tests/support/played_battle.h"

#include <gmock/gmock.h>

using namespace Qor::Engine;
using namespace testing;

TEST_F(PlayedBattle, ThePlayersCardShowsWhoLeads) {
    Begin();
    Stage.Run(0.5);
    Stage.Tap("Overlays/Player");
    Stage.Run(1);
    EXPECT_TRUE(Hub->ScreenHandler->IsWindowOpen(ScreenType::PlayerInfo));
    Stage.PressBack();
    Stage.Run(0.5);
    EXPECT_FALSE(Hub->ScreenHandler->IsWindowOpen(ScreenType::PlayerInfo));

    Meta().Dialogs->TriggerLevelUp(Game.Player(), 1);
    Stage.Run(0.5);
    Stage.Tap("Notifications/OkButton");
    Stage.Run(0.5);
    EXPECT_EQ(Hub->NotificationHandler->ActiveCount(), 0u);
    EXPECT_THAT(Stage.Log.Take(), IsEmpty());
}

TEST_F(PlayedBattle, AnotherPlayerIsFollowed) {
    Begin();
    PlayerId other("aldis");
    Meta().PlayerInfo->OpenPlayerInfo(other);
    Stage.Run(1);
    Stage.Tap("PlayerInfo/Follow");
    Stage.Run(0.5);
    EXPECT_TRUE(Game.Player().IsFollowingPlayer(other));
    if (CanTap("Notifications/OkButton")) Stage.Tap("Notifications/OkButton");          // the rules tell that it is so
    Stage.Run(0.5);
    Stage.Tap("PlayerInfo/Follow");
    Stage.Run(0.5);
    EXPECT_FALSE(Game.Player().IsFollowingPlayer(other));
}

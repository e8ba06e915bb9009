#include "client/screens/menu/navigation.h"
#include "engine/player/player.h"
#include "engine/rules/guild/pvp_engine.h"
#include "tests/support/played_battle.h"

#include <gmock/gmock.h>

using namespace Qor;
using namespace Qor::Client;
using namespace Qor::Engine;

struct ArenaTest : PlayedBattle {
    PvPEngine& PvP = *Game.Metagame().PvPEngine;
    ArenaTest() : PlayedBattle("champion") {}
    void GoToArena() {                                                      // until all its news have been read
        Begin();
        Stage.Tap("Navigation/PVP");
        Stage.Run(1);
        while (CanTap("Notifications/OkButton")) {
            Stage.Tap("Notifications/OkButton");
            Stage.Run(1);
        }
    }
};

TEST_F(ArenaTest, ARivalIsChosenAndFought) {
    GoToArena();
    Stage.Tap("RaidButton");
    Stage.Run(1);
    EXPECT_FALSE(CanTap("PvpOpponents/GoButton")) << "whom?";
    Stage.Tap("OpponentList/OpponentLayout");
    Stage.Run(0.5);
    Stage.Tap("GoButton");
    Stage.Run(1);
    Stage.PressBack();
    Stage.Run(1);
    EXPECT_TRUE(Hub->ScreenHandler->IsWindowOpen(ScreenType::PvpOpponents));
    Stage.Tap("GoButton");
    Stage.Run(1);
    int32_t passes = Game.Player().PvPEnergy();
    Stage.Tap("Reinforcements/QuestButton");
    ASSERT_TRUE(Stage.RunUntil([&] { return CanMove(); }, 30)) << State();
    EXPECT_EQ(Game.Player().PvPEnergy(), passes - 1);
}

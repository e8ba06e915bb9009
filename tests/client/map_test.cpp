#include "client/screens/map/dungeon_client.h"
#include "engine/config/dungeon_data.h"
#include "engine/rules/map/dungeon_engine.h"
#include "tests/support/screen_run.h"

using namespace Qor::Engine;
using namespace testing;

namespace {

struct MapRun : ScreenRun {
    void OpenMap() {
        Begin();
        Stage.Tap("StoryButton");
        ASSERT_TRUE(Stage.RunUntil([&] { return Hub->ScreenHandler->CurrentScreen() == ScreenType::Map && !Hub->ScreenHandler->ScreenChangeInProgress(); }));
        Stage.Run(0.3);
    }
};

}

TEST_F(MapRun, ADungeonIsFoundOnTheMap) {
    OpenMap();                                                              // with the area where the player stands
    auto& area = *Game.Metagame().DungeonEngine->GetArea(AreaDataId("area1"))->Data;
    EXPECT_EQ(Stage.TextOf("AreaName"), area.Name());
    Stage.Tap("Map/DungeonSelector/DungeonListItem");
    Stage.Run(0.5);
    EXPECT_EQ(Meta().DungeonClient->SelectedDungeonId, area.DungeonIds.front());
    EXPECT_GT(Stage.At("Enemies").ChildCount(), 0u);

    Stage.PressBack();                                                      // first the panel, then the map
    Stage.Run(0.5);
    EXPECT_TRUE(Meta().DungeonClient->SelectedAreaId.IsEmpty());
    Stage.PressBack();
    EXPECT_TRUE(Stage.RunUntil([&] { return Hub->ScreenHandler->CurrentScreen() == ScreenType::MainMenuNavigation; }));
    EXPECT_THAT(Stage.Log.Take(), IsEmpty());
}

TEST_F(MapRun, ALockedAreaTellsWhatComesFirst) {
    OpenMap();
    Stage.PressBack();
    Stage.Run(0.5);
    Stage.Tap("area3");
    Stage.Run(0.3);
    EXPECT_THAT(Stage.TextOf("Description"), Not(IsEmpty()));
    EXPECT_TRUE(Meta().DungeonClient->SelectedAreaId.IsEmpty());
}

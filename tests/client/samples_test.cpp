#include "client/types.h"
#include "platform/content/content.h"
#include "platform/ui/button.h"
#include "tests/support/stage.h"
#include "tools/samples/samples.h"

#include <gmock/gmock.h>

namespace Qor::Client {
namespace {

// From the loading screen through a whole battle and back, with nothing but a finger. A tap fails when something lies over the button.
TEST(SampleScreens, CanBePlayedThrough) {
    Stage stage;
    RegisterClientTypes(stage.World.Types);
    stage.World.The<Platform::Content>().AddFolder("content");
    Samples::AddSamples(stage.World);
    Samples::Show(stage.World, "Loading");
    auto shows = [&](std::string_view name) { return [&stage, name] { return bool(stage.World.Root.Search(name)); }; };

    ASSERT_TRUE(stage.RunUntil(shows("DungeonSelector"), 5));
    stage.Run(0.5);
    stage.Tap("Cinder Hollow");
    stage.Tap("Cinder Hollow/GoButton");
    ASSERT_TRUE(stage.RunUntil(shows("BattleScreen"), 5));
    bool over = false;
    for (int turn = 0; turn < 100 && !over; turn++) {
        auto& choices = *stage.At("HitButton").Get<Platform::Button>();
        stage.RunUntil([&] { return choices.Interactable || shows("Middle_Ok")(); }, 30);
        over = shows("Middle_Ok")();
        if (!over) stage.Tap(turn % 2 ? "StandButton" : "HitButton");
    }
    ASSERT_TRUE(over);
    stage.Run(0.5);
    stage.Tap("OkButton");
    EXPECT_TRUE(stage.RunUntil(shows("DungeonSelector"), 5));
    EXPECT_THAT(stage.Log.Take(), testing::IsEmpty());
}

}
}

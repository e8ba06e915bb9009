/*
 * Builds all content of the sample and bundle folders and checks that every registered component
 * type turns up in it, or is listed as one that code places. Samples also run for a second, so
 * that errors which appear only in motion reach the log. A second test taps two doors of a sample
 * and checks which of them changes the screen.
 */
#include "client/shell/ui_screen.h"
#include "tests/support/content_stage.h"
#include "tests/support/screen_run.h"

#include <set>
#include <typeindex>

using namespace Qor::Platform;
using testing::IsEmpty;

// What content can place is seen somewhere: on a screen, in a dungeon, or in tools/samples/. The rest is placed by code, which gives it
// what it needs.
TEST_F(ContentStage, SamplesShowWhatNoScreenUses) {
    // A new component type fails the test until some content uses it or its name is added here.
    static const std::set<std::string> placedByCode{
        "AssetReferenceContainer", "BackgroundBlur", "BattleItem", "FeedElement", "HeroElement", "Notification", "PooledInstance",
        "ScrollView", "Selectable",
        "BezierCamera", "Billboard", "Camera", "CameraShake", "MatchCameraSize", "SpaceCamera",             // of scenes in space
        "CaptureGif", "VideoCapture",                                                                       // they write files
        "DynamicHorizontalLayoutGroup", "ElementField", "ObjectPool", "StackedList", "UiListContainer",     // nothing to see without rows
        "FeedList", "HeroDragList", "HeroScrollList", "LiveopsEventList", "TournamentRewardsList"};         // of the game's own rows
    auto& content = Stage.World.The<Content>();
    for (auto* folder : {"tools/samples", "sandbox/data/bundles"}) content.AddFolder(folder);
    std::set<std::type_index> seen;
    for (auto& id : content.Ids()) {
        bool isSample = id.starts_with("Samples/");
        auto& made = content.Make(id, isSample ? Stage.Canvas : Stage.World.Workshop);
        // typeid of the object behind the reference gives its real type, which is what the
        // registry is compared with below.
        for (auto& component : made.AllInChildren<Component>(true)) seen.insert(typeid(*component));
        // Other content is only built, in the workshop, and does not run here.
        if (isSample) Stage.Run(1);
        made.Destroy();
    }
    EXPECT_THAT(content.Errors(), IsEmpty());
    EXPECT_THAT(Stage.Log.Take(), IsEmpty());
    // Names are collected instead of checked one by one, so a failure lists all that are missing.
    std::set<std::string> unseen;
    for (auto& [name, type] : Stage.World.Types.All())
        if (!seen.contains(*type.Type) && !placedByCode.contains(name)) unseen.insert(name);
    EXPECT_THAT(unseen, IsEmpty());
}

TEST_F(ScreenRun, TheDoorInTheMiddleLeadsToItsScreen) {
    Begin();
    auto& content = Stage.World.The<Content>();
    content.AddFolder("tools/samples");
    auto& doors = content.Make("Samples/Doors", Hub->DialogCanvas);
    Stage.Run(0.5);
    auto isOpen = [&](Qor::Engine::ScreenType type) {
        // A change of screen takes time, so the answer is read a second after the tap.
        Stage.Run(1);
        return Hub->ScreenHandler->CurrentScreen() == type;
    };
    Stage.Tap(*doors.Search("Shop"));
    EXPECT_FALSE(isOpen(Qor::Engine::ScreenType::Shop));
    Stage.Tap(*doors.Search("Map"));
    EXPECT_TRUE(isOpen(Qor::Engine::ScreenType::Map));
}

/*
 * Checks the Stage helper that other tests can play an interface with: finding objects by name,
 * reading texts, tapping, dragging and saving a picture. Each test builds its objects under
 * stage.Canvas and runs once for every display size at the end, so positions are given in canvas
 * units and must hold on all of them.
 */
#include "core/bytes.h"
#include "platform/storage/files.h"
#include "platform/ui/button.h"
#include "platform/ui/text.h"
#include "tests/support/fresh_folder.h"
#include "tests/support/stage.h"

#include <gtest/gtest.h>

using namespace Qor::Platform;

namespace {

struct Follower : Component, IBeginDrag, IDrag {
    void OnBeginDrag(PointerEvent&) override {}
    // Puts the object itself under the pointer, so where it ends up tells where the drag ended.
    void OnDrag(PointerEvent& event) override { Owner().SetPosition(event.Position); }
};

struct StageTest : testing::TestWithParam<Vec2> {
    Stage stage{GetParam()};
    Object& Add(Object& parent, const char* name, Vec2 position, Vec2 size, const char* text = "") {
        auto& object = parent.AddChild(name);
        object.SetAnchoredPosition(position);
        object.SetSize(size);
        if (*text) object.Add<Text>().SetText(text);
        return object;
    }
};

TEST_P(StageTest, AFingerReachesWhatAPlayerSees) {
    auto& window = Add(stage.Canvas, "Map.Window", {0, 100}, {300, 300});
    window.Add<Image>();
    auto& title = Add(window, "Title", {0, 100}, {200, 30}, "<color=#ff0000>Winter</color> forest");
    auto& button = Add(window, "Map.CloseButton", {0, -100}, {60, 60});
    button.Add<Image>();
    int closed = 0;
    button.Add<Button>().OnClick.Add([&] {
        // The handler destroys the window that holds its own button, so the button goes while its
        // click is still being handled.
        closed++;
        window.Destroy();
    });
    EXPECT_EQ(stage.Texts(), (std::vector<Stage::ReadText>{{"Map.Window/Title", "Winter forest"}}));
    // Added after the window, the curtain lies over it. Its Image alone stops no touch, but a
    // Panel does.
    auto& curtain = Add(stage.Canvas, "Curtain", {0, 0}, {590, 885});
    curtain.Add<Image>();
    EXPECT_TRUE(stage.IsWithinReach(button)) << "a picture lets touches through";
    curtain.Add<Panel>();
    EXPECT_THROW(stage.Tap("Map.CloseButton"), std::logic_error);
    curtain.SetActive(false);
    title.SetShown(false);
    EXPECT_EQ(stage.TextOf("Map.Window/Title"), "");
    // The part of a name after its last dot is enough to find "Map.CloseButton".
    stage.Tap("CloseButton");
    EXPECT_EQ(closed, 1);
    EXPECT_THROW(stage.Tap("CloseButton"), std::invalid_argument);
}

TEST_P(StageTest, ADragFollowsItsPath) {
    auto& card = Add(stage.Canvas, "Card", {0, 0}, {100, 100});
    card.Add<Image>();
    card.Add<Follower>();
    // The points are places and not steps: added up, they would end at 160 instead of 80.
    stage.Drag("Card", {{80, 0}, {80, -120}});
    EXPECT_NEAR(card.AnchoredPosition().X, 80, 0.1);
    EXPECT_NEAR(card.AnchoredPosition().Y, -120, 0.1);
    EXPECT_EQ(stage.Log.size(), 0u);
}

TEST_P(StageTest, AnyFrameIsAPicture) {
    Add(stage.Canvas, "Card", {0, 0}, {100, 100}).Add<Panel>().Top = {1, 0, 0, 1};
    FreshFolder folder;
    auto file = folder / "stage.png";
    stage.SavePicture(file);
    auto picture = ReadFile(file).value();
    // A PNG starts with 8 bytes of signature, then 4 of length and 4 of chunk type, so the width
    // begins at byte 16. The reader moves on with each read, so width must be read before height.
    Qor::ByteReader size(std::string_view(picture).substr(16, 8));          // the header's width and height
    EXPECT_EQ(picture.substr(1, 3), "PNG");
    EXPECT_EQ(size.BigEndian<int32_t>(), int32_t(GetParam().X));
    EXPECT_EQ(size.BigEndian<int32_t>(), int32_t(GetParam().Y));
}

INSTANTIATE_TEST_SUITE_P(Displays, StageTest, testing::Values(Vec2{590, 885}, Vec2{1080, 2400}, Vec2{2000, 900}));

}

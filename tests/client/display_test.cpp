/*
 * Puts widgets and display helpers on a Stage and checks what they make of layout, text, colour,
 * camera size and blur. Most tests build small objects under the canvas, add the component in
 * question and run frames, as the widgets do their work there. Button switching acts at once and
 * needs no frame. Taking the log empties it, so each check sees only the lines written since the
 * last one.
 */
#include "client/ui/widget_types.h"
#include "client/ui/widgets/display_helpers.h"
#include "client/visuals/background_blur.h"
#include "platform/draw/focus.h"
#include "platform/ui/scroll_list.h"
#include "platform/ui/scroll_view.h"
#include "tests/support/stage.h"

#include <gmock/gmock.h>

using namespace Qor;
using namespace Qor::Client;
using namespace Qor::Platform;

namespace {

TEST(DisplayTest, EveryWidgetCanBeNamedAndStandAlone) {
    Stage stage;
    RegisterListTypes(stage.World.Types);
    RegisterWidgetTypes(stage.World.Types);
    for (auto& [name, type] : stage.World.Types.All()) {
        if (name == "StackedList") continue;                                // must have its content
        stage.Canvas.AddChild(name).AddByName(type.Name);
        stage.Run(0.1);
        bool saysWhatIsMissing = name.starts_with("Localization");
        // Each also accepts an empty log: a widget may stay silent when its parts are missing, but
        // if it complains, it has to be in the expected words. Earlier widgets stay on the canvas
        // and keep running beside the new one.
        EXPECT_THAT(stage.Log.Take(), testing::Each(testing::HasSubstr(saysWhatIsMissing ? " has " : "Tried to access null content"))) << name;
    }
}

TEST(DisplayTest, AStackedListIsAsLongAsItsItems) {
    struct Case { ScrollListDirection Direction; Vec2 First, Second, Content; };
    // There is a margin of 10 at both ends and a gap of 10 between items. Vertically, with heights
    // of 100, the second starts at 10 + 100 + 10 = 120 and the content ends at 120 + 100 + 10 =
    // 230. Horizontally, with widths of 50, that makes 70 and 130.
    const Case cases[] = {
        {ScrollListDirection::VERTICAL, {0, -10}, {0, -120}, {300, 230}},
        {ScrollListDirection::HORIZONTAL, {10, 0}, {70, 0}, {130, 200}},
    };
    for (auto& [direction, first, second, length] : cases) {
        Stage stage;
        auto& window = stage.Canvas.AddChild("Window");
        window.SetSize({300, 200});
        auto& content = window.AddChild("Content");
        window.Add<ScrollView>().Content = content;
        auto& list = window.Add<ScrollList>();
        list.ScrollContent = content;
        list.ScrollOrientation = direction;
        stage.Run(0.05);
        std::vector<Object*> items;
        for (int i = 0; i < 2; i++) {
            auto& item = *items.emplace_back(&stage.World.Workshop.AddChild("Item"));
            bool vertical = direction == ScrollListDirection::VERTICAL;
            item.SetRectangle({0, 1}, {vertical ? 1.0f : 0.0f, 1}, {0, 1}, {}, vertical ? Vec2(0, 100) : Vec2(50, 100));
            list.AddItem(item);
        }
        // The direction's number serves as the index of the coordinate, so one axis of each
        // position is compared.
        EXPECT_EQ(items[0]->AnchoredPosition()[int(direction)], first[int(direction)]);
        EXPECT_EQ(items[1]->AnchoredPosition()[int(direction)], second[int(direction)]);
        stage.Run(0.05);
        EXPECT_EQ(content.Size(), length);
        list.Reset();
        stage.Run(0.05);
        EXPECT_EQ(content.SizeDelta(), Vec2());
        // 7 is no direction; the list must throw instead of laying out along a guessed axis.
        list.ScrollOrientation = ScrollListDirection(7);
        EXPECT_THROW(list.SetScrollContentAnchors(), std::logic_error);
    }
}

TEST(DisplayTest, TheFrameRateHasItsColour) {
    Stage stage;
    auto& counter = stage.Canvas.AddChild("Counter").Add<FPSCounter>();
    for (auto* text : {&counter.fpsText, &counter.averageText, &counter.minText}) *text = stage.Canvas.AddChild("Text").Add<Text>();
    // Powers of two keep the frame times exact: 1000 / 64 is 15.625 ms without rounding.
    stage.Frame(1.0 / 64);
    EXPECT_EQ(counter.fpsText->GetText(), "FPS: 64, ms: 15.625");
    EXPECT_EQ(counter.averageText->GetText(), "Average: 64");
    Color good = counter.minText->Color;
    stage.Frame(1.0 / 16);
    EXPECT_EQ(counter.minText->GetText(), "Min: 16") << "at once, as it is lower";
    EXPECT_EQ(counter.averageText->GetText(), "Average: 64") << "only every second";
    EXPECT_NE(counter.minText->Color, good);
}

TEST(DisplayTest, ACameraFollowsTheMainOne) {
    Stage stage;
    auto& main = stage.World.Root.AddChild("Eye");
    // The main camera is found by this tag, not by its name.
    main.Tag = "MainCamera";
    main.Add<Camera>().OrthographicSize = 7;
    auto& own = stage.World.Root.AddChild("Distortion").Add<Camera>();
    own.Owner().Add<MatchCameraSize>();
    stage.Frame();
    EXPECT_EQ(own.OrthographicSize, 7);
}

TEST(DisplayTest, TheBlurStaysAsLongAsADialogWantsIt) {
    Stage stage;
    auto &first = stage.Canvas.AddChild("First"), &second = stage.Canvas.AddChild("Second");
    first.Add<BackgroundBlur>();
    second.Add<BackgroundBlur>();
    auto& blur = stage.World.The<Focus>().Blur;
    stage.Run(0.1);
    // The blur takes about 0.2 seconds to fade in, so half of it is there after 0.1. Both dialogs
    // share this one value: it stays at 1 when the first is destroyed and falls only when the last
    // is gone, for which being inactive is enough.
    EXPECT_NEAR(blur, 0.5f, 0.1f);
    stage.Run(0.2);
    first.Destroy();
    stage.Run(0.3);
    EXPECT_EQ(blur, 1);
    second.SetActive(false);
    stage.Run(0.3);
    EXPECT_EQ(blur, 0);
}

TEST(DisplayTest, AButtonIsSwitchedWithItsTexts) {
    Stage stage;
    auto& button = stage.Canvas.AddChild("Edit").Add<Button>();
    auto& text = button.Owner().AddChild("Text").Add<Text>();
    auto& style = text.Owner().Add<TextStyleComponent>();
    style.textDisabledColor = {0.5f, 0.5f, 0.5f, 1};
    button.Owner().AddChild("Plain").Add<Text>();
    SetInteractable(button, false);
    EXPECT_EQ(text.Color, style.textDisabledColor);
    // A text without a style is reported by name and doesn't keep the styled one from changing.
    EXPECT_THAT(stage.Log.Take(), testing::ElementsAre("Text component Plain doesn't contain style container."));
    // Red marks the text: were the second switch to apply the disabled colour again, the mark
    // would be lost.
    text.Color = {1, 0, 0, 1};
    SetInteractable(button, false);
    EXPECT_EQ(text.Color, (Color{1, 0, 0, 1})) << "already switched off";
    SetInteractable({}, true);
    EXPECT_THAT(stage.Log.Take(), testing::ElementsAre("SetInteractable called for null button."));
}

}

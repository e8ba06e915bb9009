/*
 * Plays touches and keys on a Stage and checks which widgets react, in which order and with what
 * result. A test builds objects below the canvas, asks At for a point on one of them, passes it to
 * the Input and runs frames so that it takes effect; listeners write what they get into a shared
 * list of strings. Time matters as well: a touch on something that has only just come into view is
 * dropped, which is why many tests let the stage run for a while before they touch again.
 */
#include "platform/ui/dropdown.h"
#include "platform/ui/input_field.h"
#include "tests/support/stage.h"

#include <gmock/gmock.h>

using namespace Qor::Platform;
using testing::ElementsAre;

namespace {

struct WidgetsTest : testing::Test {
    Stage stage{{1180, 1770}};
    std::vector<std::string> told;

    Object& Add(Object& parent, std::string name, Place place = {}) {
        auto& object = parent.AddChild(std::move(name));
        object.SetPlace(place);
        return object;
    }
    template<class T>
    T& Add(std::string name, Place place) { return Add(stage.Canvas, std::move(name), place).Add<T>(); }
    // The part is a fraction of the object's rectangle, counted from its Min: {0.5, 0.5} is the
    // middle, and a Y near 1 is close to the upper edge. The result holds only until the object
    // moves.
    Vec2 At(std::string_view name, Vec2 part) {
        auto& object = stage.At(name);
        return object.ToWorld(object.Rect().Min + object.Rect().Size * part).XY();
    }
    void Type(std::string text) {
        stage.World.The<Input>().Type(std::move(text));
        stage.Frame();
    }
    // Press and release both come before the one frame, so a widget has to notice a key that is
    // already up again.
    void Press(Key key) {
        stage.World.The<Input>().PressKey(key);
        stage.World.The<Input>().ReleaseKey(key);
        stage.Frame();
    }
};

// Writes down every event that reaches it.
struct Listener : Component, IPointerDown, IPointerUp, IPointerClick, IPointerEnter, IPointerExit {
    // Has no default and must be set right after the component is added, before an event can
    // arrive.
    std::vector<std::string>* Told;
    void Tell(std::string_view what) { Told->push_back(Owner().Name + " " + std::string(what)); }
    void OnPointerDown(PointerEvent&) override { Tell("down"); }
    void OnPointerUp(PointerEvent&) override { Tell("up"); }
    void OnPointerClick(PointerEvent&) override { Tell("click"); }
    void OnPointerEnter(PointerEvent&) override { Tell("enter"); }
    void OnPointerExit(PointerEvent&) override { Tell("exit"); }
};

TEST_F(WidgetsTest, ATouchGoesToTheNearestThatHandlesIt) {
    auto& window = Add(stage.Canvas, "Window", {.W = 300, .H = 300});
    window.Add<Listener>().Told = &told;
    auto& plain = Add(window, "Plain", {.W = 100, .H = 100});
    plain.Add<Panel>();
    auto& inner = Add(plain, "Inner", {.W = 40, .H = 40});
    inner.Add<Listener>().Told = &told;
    // Plain handles nothing and is passed over. Entering and leaving are told to both listeners
    // under the finger, but down, up and click only to the nearest one.
    stage.Tap("Inner");
    EXPECT_THAT(std::exchange(told, {}),
                ElementsAre("Inner enter", "Window enter", "Inner down", "Inner up", "Inner click", "Inner exit", "Window exit"));
    // A disabled listener does not count as a handler, so the same touch now goes to Window.
    inner.Get<Listener>()->SetEnabled(false);
    stage.Run(0.4);
    stage.Tap("Inner");
    EXPECT_THAT(std::exchange(told, {}), ElementsAre("Window enter", "Window down", "Window up", "Window click", "Window exit"));

    auto& input = stage.World.The<Input>();
    inner.Get<Listener>()->SetEnabled(true);
    stage.Run(0.5);
    input.Press(At("Inner", {0.5f, 0.5f}));
    input.Move(At("Plain", {0.1f, 0.5f}));                                  // slips off the small button
    input.Release(At("Plain", {0.1f, 0.5f}));
    stage.Frame();
    // The release is still told to Inner, where the press began, but it is no click. Window is not
    // left before the finger lifts, because Plain lies within it.
    EXPECT_THAT(std::exchange(told, {}), ElementsAre("Inner enter", "Window enter", "Inner down", "Inner exit", "Inner up", "Window exit"));
}

TEST_F(WidgetsTest, TouchesReachWhatHasBeenSeen) {
    auto& input = stage.World.The<Input>();
    auto& window = Add(stage.Canvas, "Window", {.W = 300, .H = 300, .Dock = Dock::Top});
    auto& dialog = Add(stage.Canvas, "Dialog", {.W = 300, .H = 300, .Dock = Dock::Top});
    for (auto* button : {&window, &dialog}) {
        // These panels get a colour, unlike the one of the object Clear further down, which does
        // not count as hiding what is behind it.
        button->Add<Panel>().Top = Color::Parse("#fff");
        button->Add<Button>().OnClick.Add([this, button] { told.push_back(button->Name); });
    }
    Vec2 left = At("Window", {0.2f, 0.5f}), right = At("Window", {0.8f, 0.5f});
    // Takes two frames and empties the list, so each expectation sees the clicks of its own touch
    // only.
    auto touch = [&](Vec2 place) {
        input.Press(place);
        stage.Frame();
        input.Release(place);
        stage.Frame();
        return std::exchange(told, {});
    };
    stage.Run(0.5);
    for (int touches = 0; touches < 10; touches++) EXPECT_THAT(touch(left), ElementsAre("Dialog")) << "a quick finger on one and the same button";

    // Window now lies open at both points, but it was covered until this moment. Touches that were
    // aimed at Dialog must not press it.
    dialog.SetActive(false);
    EXPECT_THAT(touch(left), ElementsAre()) << "a double tap";
    EXPECT_THAT(touch(right), ElementsAre()) << "two thumbs";
    // After this wait the left touch is still refused, and the right one gets through. Between
    // them lie only the two frames of the first touch, so the wait sits close to the limit.
    stage.Run(0.32);
    EXPECT_THAT(touch(left), ElementsAre()) << "a slow double tap";
    EXPECT_THAT(touch(right), ElementsAre("Window"));
    stage.Run(0.5);
    dialog.SetActive(true);
    stage.Frame(0.5);                                                       // what takes long to come isn't seen before it is there
    EXPECT_THAT(touch(left), ElementsAre());
    dialog.SetActive(false);
    stage.Run(0.5);
    // Window hangs from the top, so the growth from 300 to 400 adds the lowest quarter. A Y of 0.1
    // falls into that new strip, while 0.9 lies where the window was before.
    window.SetPlace({.W = 300, .H = 400, .Dock = Dock::Top});
    stage.Frame();
    EXPECT_THAT(touch(At("Window", {0.2f, 0.1f})), ElementsAre()) << "it has just come there";
    EXPECT_THAT(touch(At("Window", {0.2f, 0.9f})), ElementsAre("Window")) << "where it has been before";

    stage.Run(0.5);
    auto& curtain = Add(stage.Canvas, "Clear");                             // takes touches while an answer is awaited
    curtain.Add<Panel>();
    stage.Run(0.2);
    curtain.SetActive(false);
    EXPECT_THAT(touch(At("Window", {0.2f, 0.9f})), ElementsAre("Window")) << "it was seen all the time";

    auto& button = *window.Get<Button>();
    button.Interactable = false;
    stage.Run(0.5);
    button.Interactable = true;
    EXPECT_THAT(touch(At("Window", {0.2f, 0.9f})), ElementsAre()) << "it can only be used now";
    stage.Run(0.5);
    // Makes what is below the canvas count as new, although nothing has moved.
    input.Renew(stage.Canvas);
    EXPECT_THAT(touch(At("Window", {0.2f, 0.9f})), ElementsAre()) << "nobody can have read what it costs now";
    stage.Run(0.5);
    input.Press(At("Window", {0.2f, 0.9f}));
    stage.Frame();
    // This time the renewal falls between press and release. The press stays void even though half
    // a second passes before the finger lifts, while the next complete touch counts again.
    input.Renew(stage.Canvas);
    stage.Run(0.5);
    input.Release(At("Window", {0.2f, 0.9f}));
    stage.Frame();
    EXPECT_THAT(std::exchange(told, {}), ElementsAre()) << "it was meant for what was there";
    EXPECT_THAT(touch(At("Window", {0.2f, 0.9f})), ElementsAre("Window"));
}

TEST_F(WidgetsTest, WhatMovesAwayUnderARestingFingerWasMeant) {
    Place above{.W = 100, .H = 100, .Dock = Dock::Top}, below{.W = 100, .H = 100, .Dock = Dock::Bottom};
    auto& meant = Add(stage.Canvas, "Meant", above);
    auto& other = Add(stage.Canvas, "Other", below);
    for (auto* button : {&meant, &other}) button->Add<Button>().OnClick.Add([this, button] { told.push_back(button->Name); });
    auto touch = [&](auto meanwhile) {
        stage.Run(0.5);
        // Asked anew for each touch, because Meant lies at the bottom once the first one is over.
        Vec2 finger = At("Meant", {0.5f, 0.5f});
        stage.World.The<Input>().Press(finger);
        stage.Frame();
        // No frame runs between this change and the release, so the release is the first to meet
        // the new state.
        meanwhile();
        stage.World.The<Input>().Release(finger);
        stage.Frame();
    };
    // The finger lifts over Other, but the click belongs to Meant, which was under it at the
    // press.
    touch([&] {
        meant.SetPlace(below);
        other.SetPlace(above);
    });
    EXPECT_THAT(std::exchange(told, {}), ElementsAre("Meant"));
    touch([&] { Add(stage.Canvas, "Curtain").Add<Panel>(); });
    EXPECT_THAT(told, ElementsAre()) << "what has been covered meanwhile";
}

TEST_F(WidgetsTest, GroupsSayWhatReactsAndWhatIsInTheWay) {
    int clicks = 0;
    auto& page = Add(stage.Canvas, "Page");
    auto& below = Add(page, "Below", {.W = 100, .H = 100}).Add<Button>();
    below.OnClick.Add([&] { clicks++; });
    // Added after Page, so it lies in front of it.
    auto& curtain = Add(stage.Canvas, "Curtain").Add<Panel>().Owner().Add<VisibilityGroup>();
    curtain.Alpha = 0;
    EXPECT_THROW(stage.Tap("Below"), std::logic_error) << "what cannot be seen still stops touches";
    curtain.BlocksTouches = false;
    stage.Tap("Below");
    EXPECT_EQ(clicks, 1);
    // The button is still hit, so Tap does not throw, but it does not react.
    page.Add<VisibilityGroup>().Interactable = false;
    stage.Tap("Below");
    EXPECT_EQ(clicks, 1);
    page.Get<VisibilityGroup>()->Interactable = true;
    curtain.BlocksTouches = true;
    // The order of the layer outweighs the order of the children: Page comes before Curtain, which
    // blocks touches again.
    page.Add<DrawingLayer>().Order = 1;                                     // now in front
    stage.Tap("Below");
    EXPECT_EQ(clicks, 2);
    // Without its hit tester Page cannot be hit at all, so Tap throws, unlike with a group that is
    // merely not interactable.
    page.Add<HitTester>().SetEnabled(false);
    EXPECT_THROW(stage.Tap("Below"), std::logic_error);
}

TEST_F(WidgetsTest, ButtonsMayDestroyThemselvesAndOthers) {
    auto& first = Add<Button>("First", {.W = 80, .H = 80, .Dock = Dock::Top});
    first.OnClick.Add([&] {
        // Destroys the button's own parent, and with it the button, while its click is still being
        // delivered. The Input is then reset from within the same delivery.
        stage.Canvas.Destroy();
        told.push_back("gone");
        stage.World.The<Input>().Reset();
    });
    first.OnClick.Add([&] { told.push_back("second listener"); });
    stage.Tap("First");
    // Only the first entry is checked, so it is left open whether the second listener still runs.
    EXPECT_EQ(told[0], "gone");
    EXPECT_EQ(stage.Log.size(), 0u);
}

TEST_F(WidgetsTest, ASliderFollowsTheFinger) {
    auto& slider = Add<Slider>("Level", {.W = 200, .H = 30});
    auto& handle = Add(slider.Owner(), "Handle", {.W = 30, .H = 30});
    slider.Handle = handle;
    slider.WholeNumbers = true;
    slider.SetRange(1, 9);
    std::vector<float> values;
    slider.OnChange.Add([&](float value) { values.push_back(value); });
    stage.Drag("Level", {{60, 0}, {500, 0}}, 0.05);
    // The range from 1 to 9 has its middle at 5, which is the first value told. The drag then goes
    // far beyond the right end, where the value stops at 9 and the handle at half the width, 100
    // from the middle.
    EXPECT_EQ(values.front(), 5);
    EXPECT_EQ(values.back(), 9);
    EXPECT_TRUE(std::ranges::is_sorted(values));
    EXPECT_NEAR(handle.LocalPosition().X, 100, 0.1);
}

TEST_F(WidgetsTest, AFieldIsEditedAndEditingCanBeTakenBack) {
    auto& field = Add<InputField>("Name", {.W = 300, .H = 40});
    auto& other = Add<Panel>("Other", {.W = 100, .H = 40, .Dock = Dock::Top}).Owner();
    field.TextPart = Add(field.Owner(), "Text").Add<Text>();
    field.Placeholder = Add(field.Owner(), "Hint");
    std::vector<std::string> ended;
    field.OnEndEdit.Add([&](const std::string& text) { ended.push_back(text); });
    field.SetText("Zoë");
    stage.Tap("Name");
    // Has to remove the whole letter, which takes two bytes in UTF-8, and leaves "Zo".
    Press(Key::Backspace);
    Type("a<color=red>\n");
    // The tag shows as it was typed instead of colouring the text, the line break is dropped, and
    // the bar is the caret.
    EXPECT_EQ(stage.TextOf("Text"), "Zoa<color=red>|");
    Press(Key::Enter);
    EXPECT_EQ(field.KeyboardState(), InputField::Keyboard::Done);

    stage.Tap("Name");
    Type("!");
    // Takes back the "!" as well. OnEndEdit is not called for this, so the list of ended edits
    // further down has two entries for three rounds of editing.
    Press(Key::Back);
    EXPECT_FALSE(stage.World.The<Input>().WasReleased(Key::Back)) << "the back key only ended the editing";
    EXPECT_EQ(field.GetText(), "Zoa<color=red>");

    stage.Tap("Name");
    Press(Key::Home);
    Press(Key::Delete);
    // A touch elsewhere ends the editing but keeps the change. What is typed afterwards has no
    // field to go to.
    stage.Tap(other.Name);
    EXPECT_THAT(ended, ElementsAre("Zoa<color=red>", "oa<color=red>"));
    Type("lost");
    EXPECT_EQ(field.GetText(), "oa<color=red>");
}

TEST_F(WidgetsTest, WhatIsBeingWrittenStaysInView) {
    auto& field = Add<InputField>("Message", {.W = 300, .H = 40});
    field.TextPart = Add(field.Owner(), "Text", {.W = 300, .H = 40}).Add<Text>();
    stage.Tap("Message");
    Type("Once upon a time there was a very long message that nobody could read to its end");
    // The text part holds only the stretch that fits around the caret, so it cannot be used to
    // read the whole message.
    EXPECT_THAT(stage.TextOf("Text"), testing::EndsWith("to its end|"));
    EXPECT_FALSE(stage.TextOf("Text").starts_with("Once"));
    Press(Key::Home);
    EXPECT_TRUE(stage.TextOf("Text").starts_with("|Once upon"));
}

TEST_F(WidgetsTest, ADropdownShowsItsListAndTakesAChoice) {
    auto& dropdown = Add<Dropdown>("Language", {.W = 200, .H = 50, .Dock = Dock::Bottom, .Inset = {0, 0, 0, 60}});
    Add(dropdown.Owner(), "Text").Add<Text>().SetStyle({.Lines = 1});
    std::vector<Dropdown::Option> options;
    for (int i = 0; i < 30; i++) options.push_back({Qor::Format("Option {0}", i), ""});
    options.push_back({"An option with many words to its name", ""});
    dropdown.SetOptions(options);
    std::vector<int32_t> chosen;
    dropdown.OnChange.Add([&](int32_t index) { chosen.push_back(index); });
    stage.Tap("Language");
    Rect list = stage.At("DropdownList/List").Rect();
    // The canvas is 885 units high, half of the stage's 1770. The dropdown's upper edge is at 60 +
    // 50 = 110, and the list gets what remains above it, 775.
    EXPECT_NEAR(list.Size.Y, 885 - 110, 0.1) << "above, where there is room";
    // Child 30 is the option with the long name. It may wrap in the list, though the label of the
    // closed dropdown is held to one line.
    EXPECT_GT(stage.At("DropdownList/Content").Child(30).Find("Text")->Get<Text>()->Block().Lines, 1) << "read to its end";
    // Dragging scrolls the list. It must neither choose the option under the finger nor close the
    // list, also after the movement has had time to run out.
    stage.Drag("Option 10", {{0, 300}}, 0.3);
    stage.Run(6);
    EXPECT_TRUE(dropdown.IsOpen());
    stage.Tap("Option 20");
    EXPECT_THAT(chosen, ElementsAre(20));
    EXPECT_EQ(stage.TextOf("Text"), "Option 20");
    EXPECT_FALSE(dropdown.IsOpen());
    stage.Tap("Language");
    auto& input = stage.World.The<Input>();
    stage.Run(0.5);
    input.Press(At("DropdownList", {0.05f, 0.5f}));                         // beside the list
    input.Release(At("DropdownList", {0.05f, 0.5f}));
    stage.Frame();
    EXPECT_FALSE(dropdown.IsOpen());
    stage.Tap("Language");
    stage.Drag("Option 20", {{0, 300}});                                    // the list opens there
    stage.PressBack();
    EXPECT_FALSE(dropdown.IsOpen()) << "also when the list was touched";
    // Closing the list without a choice tells OnChange nothing.
    EXPECT_EQ(chosen.size(), 1u);
}

TEST_F(WidgetsTest, FiguresAreTouchedWhereTheirCameraShowsThem) {
    // Stands in for a camera with perspective. The figure at {30, 40, 10} gets the factor 100 / 10
    // = 10, so its middle is at {300, 400} and its size of 2 covers 20 pixels: {305, 395} lies
    // within, {320, 400} beside it.
    stage.World.The<Screen>().ToPixels = [](Layer, Vec3 point) { return Vec2(point.X, point.Y) * (100 / point.Z); };
    auto& figure = stage.World.Root.AddChild("Monster");
    figure.SetLayer(Layer::Heroes);
    figure.SetSize({2, 2});
    figure.SetPosition({30, 40, 10});
    figure.Add<Listener>().Told = &told;
    auto hits = stage.World.The<Input>().HitsAt({305, 395});
    ASSERT_EQ(hits.size(), 1u);
    EXPECT_EQ(hits[0], &figure);
    EXPECT_TRUE(stage.World.The<Input>().HitsAt({320, 400}).empty());
}

}

/*
 * Tries out tabs, a rolling number, an input field, proxies, a grid and a slider with two ends,
 * each built from markup and driven by taps, drags and passing time. The tests find the parts by
 * name, call their components directly where a touch is not the point, and compare the values with
 * what can be seen. Some also look into the stage's log, where a widget complains about content it
 * can't place.
 */
#include "client/ui/lists/grid_list.h"
#include "client/ui/widgets/min_max_slider.h"
#include "client/ui/widgets/rolling_number.h"
#include "client/ui/widgets/submit_input_field.h"
#include "client/ui/widgets/tabs.h"
#include "tests/support/content_stage.h"

using namespace Qor;
using namespace Qor::Client;
using namespace Qor::Platform;
using testing::ElementsAre;

using Widgets = ContentStage;

TEST_F(Widgets, OneTabIsOpenAndTellsWhenItIsTapped) {
    auto& root = Make(R"(<col id="Test"><tabs name="Tabs">
        <tab name="First" text="1"><Tab Page="PageOne"/></tab><tab name="Second" text="2"><Tab Page="PageTwo"/></tab></tabs>
        <box name="PageOne" h="100"/><box name="PageTwo" h="100"/></col>)");
    auto tabs = root.Search("Tabs")->Get<TabManager>();
    std::vector<std::string> told;
    tabs->OnTabChange.Add([&](Tab& tab) { told.push_back(tab.Id); });
    auto isSeen = [&](std::string_view page) { return root.Search(page)->Active(); };
    EXPECT_TRUE(isSeen("PageOne") && !isSeen("PageTwo"));

    Stage.Tap("Second");
    // The second tap falls on the tab that is already open. The page stays, but the listeners are
    // told again.
    Stage.Tap("Second");
    EXPECT_TRUE(!isSeen("PageOne") && isSeen("PageTwo"));
    EXPECT_THAT(told, ElementsAre("Second", "Second"));

    root.SetActive(false);
    tabs->OpenTab(0);                                                       // waits until it can be seen
    // The index still names the old tab while the object is hidden, so whoever opens a tab there
    // can't rely on it until the tabs are seen again.
    EXPECT_EQ(tabs->CurrentTabIndex(), 1);
    root.SetActive(true);
    EXPECT_TRUE(isSeen("PageOne") && !isSeen("PageTwo"));
    EXPECT_EQ(Stage.Log.size(), 0u);
}

TEST_F(Widgets, ATabMayBeChosenBeforeItsScreenWasEverSeen) {
    auto& screen = *Make(R"(<box id="Test"><tabs name="Tabs" active="0"><tab name="First" text="1"/><tab name="Second" text="2"/></tabs></box>)").Find("Tabs");
    auto tabs = screen.Get<TabManager>();
    // Asked for while the tabs have not yet been active. The first activation has to keep this
    // choice and not open the first tab.
    tabs->OpenTab(1);
    screen.SetActive(true);
    EXPECT_EQ(tabs->CurrentTabIndex(), 1);
}

TEST_F(Widgets, ANumberCountsToOneTargetAfterTheOther) {
    auto& number = Make(R"(<text id="Test"><RollingNumber Suffix=" XP" HideLimit="-1"/></text>)").GetOrAdd<RollingNumber>();
    auto reads = [&] { return number.Owner().Get<Text>()->GetText(); };
    number.Reset(0);
    number.Roll(7);
    // The handle is true as long as its roll waits or runs, so it tells when this one target is
    // reached and not just when the number stands still.
    auto second = number.Roll(-3);
    Stage.Run(0.25);
    // Between 0 and 7: the roll to -3 is waiting its turn. Had it replaced the first one, the
    // number would be below zero.
    EXPECT_THAT(number.Number(), testing::AllOf(testing::Gt(0), testing::Lt(7)));
    Stage.Run(0.35);
    EXPECT_TRUE(bool(second));
    EXPECT_TRUE(Stage.RunUntil([&] { return !second; }));
    EXPECT_EQ(reads(), "-3 XP");

    number.HideLimit = 4;
    number.Roll(4);
    // The first roll reaches the limit of 4 but has another behind it, so the text stays visible.
    // Only the last roll ends there and hides it.
    number.Roll(9);
    auto third = number.Roll(4);
    Stage.Run(0.7);
    EXPECT_TRUE(number.Owner().ActiveSelf()) << "it goes on from there";
    EXPECT_TRUE(Stage.RunUntil([&] { return !third; }));
    EXPECT_FALSE(number.Owner().ActiveSelf());
    number.Roll(70);
    number.Roll(80);
    Stage.Run(0.1);
    // Drops the roll that runs and the one that waits. Otherwise the text would read 80 after the
    // pause.
    number.Reset(1);
    Stage.Run(1.2);
    EXPECT_EQ(reads(), "1 XP") << "nothing goes on after a reset";

    number.Roll(50);
    number.Roll(2'000'000'000, true);                                       // nothing waits any more
    // The time is enough for one roll only, so the one to 50 can't have been played to its end
    // first. The target is near the top of a signed 32-bit number, 2,147,483,647.
    EXPECT_TRUE(Stage.RunUntil([&] { return number.Number() == 2'000'000'000; }, 0.7));
    number.Owner().SetActive(false);
    number.Owner().Parent()->SetActive(false);
    // No frame follows, and still the text is right: a roll that nobody can see goes straight to
    // its target.
    number.Roll(5);
    EXPECT_EQ(reads(), "5 XP");
    number.Roll(number.HideLimit);
    EXPECT_FALSE(number.Owner().ActiveSelf());
}

TEST_F(Widgets, AFieldTellsOfATouchWhileSomebodyWritesInIt) {
    auto& root = Make(R"(<col id="Test"><box name="Field" h="60" back="#000"><SubmitInputField/></box><button name="Other" text="1"/></col>)");
    auto& field = *root.Search("Field")->Get<SubmitInputField>();
    std::string told;
    field.OnClick.Add([&] { told += "1"; });
    field.OnClickDone.Add([&] { told += "2"; });
    for (auto touched : {"Field", "Field", "Other", "Field"}) Stage.Tap(touched);
    // Two touches on the field give 1 and 1, the touch on the other button ends the writing and
    // gives 2, and the last one on the field gives 1 again.
    EXPECT_EQ(told, "1121");
}

TEST_F(Widgets, AProxyHandsOnTouchesAndDrags) {
    // Cover fills the whole box and catches what is meant for the list and the button below. One
    // proxy hands its drags to List, the other its clicks to Receiver.
    auto& root = Make(R"(<box id="Test" w="300" h="400"><list name="List"><box h="900"/></list><button name="Receiver" text="1" h="60"/>
        <box name="Cover" dock="fill" back="#000"><DragProxy TargetObject="List"/>
        <EventProxy TargetObject="Receiver" TargetComponentName="Button" ClickPositionThreshold="10"/></box></box>)");
    int clicks = 0;
    root.Search("Receiver")->Get<Button>()->OnClick.Add([&] { clicks++; });
    Stage.Tap("Cover");
    EXPECT_EQ(clicks, 1);
    auto place = [&] { return root.Search("List")->Get<ScrollView>()->NormalizedPosition(1); };
    // A vertical list starts at 1 and goes towards 0 as it is scrolled.
    EXPECT_EQ(place(), 1);
    // A way of 150 units is far beyond the threshold of 10, so it scrolls the list and the release
    // doesn't count as a click.
    Stage.Drag("Cover", {{0, 150}});
    EXPECT_LT(place(), 0.9f);
    EXPECT_EQ(clicks, 1) << "that was too far for a click";
}

TEST_F(Widgets, AProxyFindsItsTargetByNames) {
    // The target is looked for beside the named parent: Cover lies in Group, and Receiver and List
    // are siblings of Group, not of Cover.
    auto& root = Make(R"(<col id="Test" w="300"><button name="Receiver" text="1"/><col name="Group">
        <box name="Cover" h="60" back="#000"><EventProxy TargetParentName="Group" TargetSiblingName="Receiver"/>
        <DragProxy TargetParentName="Group" TargetSiblingName="List"/></box></col><list name="List" h="100"><box h="900"/></list></col>)");
    int clicks = 0;
    root.Search("Receiver")->Get<Button>()->OnClick.Add([&] { clicks++; });
    for (int i = 0; i < 2; i++) Stage.Tap("Cover");
    EXPECT_EQ(clicks, 2);
    Stage.Drag("Cover", {{0, 50}});
    EXPECT_LT(root.Search("List")->Get<ScrollView>()->NormalizedPosition(1), 1);
}

TEST_F(Widgets, AGridHasItsRowsAndSaysWhatIsLeftOver) {
    auto& root = Make(R"(<scroll id="Test" w="300" h="300"><GridList ColumnCount="2" RowCount="1"/>
        <box name="A" h="50"/><box name="B" h="50"/><box name="C" h="50"/></scroll>)");
    Stage.Run(0.1);
    // Two columns and one row hold two items, so C is hidden and the log gets one line about it.
    EXPECT_TRUE(root.Search("B")->Shown() && !root.Search("C")->Shown());
    // Take also empties the log, so the check further down counts only what was written after
    // this.
    EXPECT_EQ(Stage.Log.Take().size(), 1u);
    root.Search("A")->Destroy();
    Stage.Run(0.1);
    // With A gone there is room, and the item left over moves up without being added again.
    EXPECT_TRUE(root.Search("C")->Shown());
    root.Search("B")->Destroy();
    Stage.Run(0.1);
    EXPECT_NEAR(root.Search("C")->Position().X, root.Position().X, 1) << "alone it stands in the middle";
    EXPECT_EQ(Stage.Log.Take().size(), 0u);

    auto& grid = *root.Get<GridList>();
    auto& item = Stage.Canvas.AddChild("D");
    grid.UseScaleResize = true;
    grid.Add(item);
    EXPECT_EQ(item.Place().Scale, 1) << "no size is named, so it keeps its own";
}

TEST_F(Widgets, TheEndsOfARangeMeetButNeverPass) {
    auto& root = Make(R"(<box id="Test" w="300" h="40"><MinMaxSlider MinSlider="Low" MaxSlider="High" Fill="Fill"/><box name="Fill"/>
        <box name="Low"><RangeSlider WholeNumbers="1"/></box><box name="High"><RangeSlider WholeNumbers="1"/></box></box>)");
    auto& range = *root.Get<MinMaxSlider>();
    for (auto end : {range.MinSlider, range.MaxSlider}) end->SetRange(0, 10);
    // The upper end comes first, so that 3 lies below it when the lower end is set.
    range.MaxSlider->Set(5);
    range.MinSlider->Set(3);
    // Rounded to a whole number this is 6, above the upper end of 5. The value is refused and
    // stays at 3; it is not cut down to 5.
    range.MinSlider->Set(5.6f);
    EXPECT_EQ(range.MinSlider->Value(), 3);
    // This rounds to 5, which is equal to the upper end and therefore allowed.
    range.MinSlider->Set(5.4f);
    EXPECT_EQ(range.MinSlider->Value(), 5);
    // The same rule from the other side: 4 is below the lower end of 5, so the upper end stays
    // where it is.
    range.MaxSlider->Set(4);
    EXPECT_EQ(range.MaxSlider->Value(), 5);
}

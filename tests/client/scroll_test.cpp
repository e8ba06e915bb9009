/*
 * Drags, taps and turns the wheel on a scrolling list that lies inside a sideways pager, and
 * checks where both come to rest. The fixture builds the two views by hand and lets the layout run
 * once, so every test starts at the top with ten rows. Down and Aside read how far the contents
 * have moved. The numbers follow from the sizes: ten rows of 100 in a view of 600 leave 400 to
 * scroll. Each test runs on two display sizes and expects the same layout units on both.
 */
#include "client/shell/client_signals.h"
#include "client/ui/lists/u_scroll_list.h"
#include "platform/ui/button.h"
#include "platform/ui/text.h"
#include "tests/support/stage.h"

#include <gmock/gmock.h>

using namespace Qor;
using namespace Qor::Client;
using namespace Qor::Platform;

namespace {

Object& Add(Object& parent, std::string name, Place place) {
    auto& object = parent.AddChild(std::move(name));
    object.SetPlace(place);
    return object;
}

// Two pages beside each other, each 400 wide; the first has a list of ten rows, each with a button.
struct ScrollTest : testing::TestWithParam<Vec2> {
    // Made first and with the size of the display, since the constructor hangs its views into this
    // stage.
    Stage stage{GetParam()};
    WexlScrollRect* pager = nullptr;
    UScrollList* list = nullptr;
    int clicks = 0;

    ScrollTest() {
        auto& pages = Add(stage.Canvas, "Pages", {.W = 400, .H = 600});
        pages.Add<Mask>();
        auto& strip = pages.AddChild("Strip");
        strip.Add<Container>().Kind = ContainerKind::Row;
        auto& page = Add(strip, "Page", {.W = 400, .H = Length::Percent(100)});
        Add(strip, "NextPage", {.W = 400, .H = Length::Percent(100)});
        pager = &pages.Add<WexlScrollRect>();
        pager->Content = strip;
        pager->Horizontal = true;
        pager->Vertical = false;

        auto& rows = page.AddChild("Rows");
        rows.Add<Container>();
        list = &page.Add<UScrollList>();
        list->Content = rows;
        for (int i = 0; i < 10; i++) AddRow(i);
        // Sizes and scroll range exist only after the layout has run.
        stage.Run(0.1);
    }
    // The row is built in the workshop and then handed to the list. Its label is child 0, which
    // the test of culled rows relies on.
    void AddRow(int number) {
        auto& row = Add(stage.World.Workshop, Format("Row{0}", number), {.H = 100});
        row.Add<Button>().OnClick.Add([this] { clicks++; });
        row.AddChild("Label").Add<Text>().SetText(Format("{0}", number));
        list->Add(row);
    }
    // 0 is the top, and the value grows towards the last row.
    float Down() const { return list->Content->AnchoredPosition().Y; }
    // Runs the other way: negative values lead to the next page.
    float Aside() const { return pager->Content->AnchoredPosition().X; }
};

TEST_P(ScrollTest, AListInAPagerTakesOnlyDragsAlongIt) {
    stage.Drag("Row1", {{10, 120}}, 0.3);
    EXPECT_NEAR(Down(), 120, 20);
    EXPECT_EQ(Aside(), 0);
    // Without this the list would glide on, and the exact comparison below would not hold.
    list->StopMovement();
    float down = Down();
    // Mostly sideways, so the list hands the drag to the pager and doesn't move at all.
    stage.Drag("Row3", {{-150, 20}}, 0.3);
    EXPECT_EQ(Down(), down);
    EXPECT_NEAR(Aside(), -150, 30);
    EXPECT_EQ(clicks, 0) << "a drag is no click";

    pager->ForwardToParent = list->CanScroll = false;
    pager->StopMovement();
    float aside = Aside();
    stage.Drag("Row3", {{-150, 20}}, 0.1);
    EXPECT_EQ(Aside(), aside) << "a view that cannot scroll keeps its drags to itself";
    stage.Tap("Row3");
    // One click in all: none of the three drags has counted as one.
    EXPECT_EQ(clicks, 1);
}

TEST_P(ScrollTest, AListThatGoesAwayEndsThePagersDrag) {
    auto& input = stage.World.The<Input>();
    Vec2 middle = GetParam() * 0.5f;
    // Switching the list off comes last, because the loop gives back only CanScroll.
    const std::function<void()> ways[] = {[&] { list->CanScroll = false; }, [&] { list->Owner().SetActive(false); }};
    for (auto& goAway : ways) {
        input.Press(middle);
        stage.Frame();
        // Input counts in pixels of the display, so 100 layout units are multiplied by its scale.
        input.Move(middle + Vec2(100 * stage.World.The<Screen>().Scale(), 0));     // past the first page
        stage.Frame();
        EXPECT_GT(Aside(), 20);
        goAway();
        input.Release(middle);
        stage.Run(2);
        // The release no longer reaches the pager through the list. It has to notice the end of
        // the drag itself, or it would stay pulled aside.
        EXPECT_NEAR(Aside(), 0, 0.1);
        list->CanScroll = true;
    }
}

TEST_P(ScrollTest, PastTheEndItFollowsLessAndSpringsBack) {
    stage.Drag("Row1", {{0, -200}}, 0.3);
    // Pulled by 200, the list follows by only 50 to 150.
    EXPECT_LT(Down(), -50);
    EXPECT_GT(Down(), -150);
    stage.Run(1);
    EXPECT_NEAR(Down(), 0, 0.01);
    stage.Drag("Row3", {{0, 300}}, 0.1);                                    // runs on into the other end
    stage.Run(4);
    EXPECT_NEAR(Down(), 400, 0.1);
    // 0 is the bottom and 1 the top, the same as in ResetPosition.
    EXPECT_NEAR(list->NormalizedPosition(), 0, 0.001);
}

TEST_P(ScrollTest, AHeldPositionStaysUntilTheListIsTouched) {
    list->ResetPosition({0, 0});
    stage.Run(0.1);
    EXPECT_NEAR(Down(), 400, 0.1);
    for (int i = 10; i < 15; i++) AddRow(i);
    stage.Run(0.1);
    // Fifteen rows make 1500, less the view of 600. The list went along to the new end because the
    // position was held.
    EXPECT_NEAR(Down(), 900, 0.1);
    stage.Drag("Row12", {{0, -100}}, 0.3);
    stage.Run(3);
    EXPECT_LT(Down(), 850);

    list->BottomGlue = true;
    list->CenterToPosition(-1);
    stage.Run(2.1);
    AddRow(15);
    stage.Run(0.1);
    // The sixteenth row moves the end to 1600 - 600.
    EXPECT_NEAR(Down(), 1000, 0.1) << "glued to the bottom";
    stage.World.The<Input>().Wheel(GetParam() * 0.5f, {0, 100});
    stage.Run(0.1);
    EXPECT_NEAR(Down(), 900, 0.1) << "a wheel leads away, too";
}

TEST_P(ScrollTest, AGluedListIsFollowedFromItsFirstRowsOn) {
    list->Clear();
    list->BottomGlue = true;
    for (int i = 0; i < 3; i++) AddRow(i);                                  // all in view
    // A tap scrolls nothing, so it must not loosen the glue, even while there is nothing to
    // scroll.
    stage.Tap("Row1");
    for (int i = 3; i < 10; i++) AddRow(i);
    stage.Run(0.1);
    EXPECT_NEAR(Down(), 400, 0.1);
}

TEST_P(ScrollTest, RowsCanBeCentred) {
    struct Case { int32_t Row; float Down; };
    // The middle of row 4 is at 450, and less half the view, 300, that gives 150. Row 2 would give
    // -50 and stops at 0. Row 99 counts as the last one, would give 650 and stops at 400.
    for (auto [row, down] : {Case{-3, 0}, Case{2, 0}, Case{4, 150}, Case{99, 400}}) {
        list->CenterToItemInstant(row);
        stage.Run(0.05);
        EXPECT_NEAR(Down(), down, 0.1) << row;
    }
    // Four rows of 100 remain in a view of 600, so nothing can scroll.
    for (int i = 4; i < 10; i++) list->Remove(list->GetItems().back(), true);
    EXPECT_EQ(list->GetItemPosition(3), 1) << "all in view";
}

TEST_P(ScrollTest, RowsBesideEachOtherCanBeCentredToo) {
    auto& view = Add(stage.Canvas, "Shelf", {.W = 400, .H = 100});
    auto& strip = view.AddChild("Strip");
    strip.Add<Container>().Kind = ContainerKind::Row;
    auto& shelf = view.Add<UScrollList>();
    shelf.Content = strip;
    shelf.Horizontal = true;
    shelf.Vertical = false;
    for (int i = 0; i < 10; i++) shelf.Add(Add(stage.World.Workshop, "Book", {.W = 100, .H = 100}));
    stage.Run(0.1);
    struct Case { int32_t Row; float Aside; };
    // The same sum with half of 400: row 4 gives 450 - 200, with the sign turned. Row 9 would give
    // 750 and stops at 1000 - 400.
    for (auto [row, aside] : {Case{0, 0}, Case{4, -250}, Case{9, -600}}) {
        shelf.CenterToItemInstant(row);
        stage.Run(0.05);
        EXPECT_NEAR(strip.AnchoredPosition().X, aside, 0.1) << row;
    }
}

TEST_P(ScrollTest, RowsOutOfViewKeepTheirPlaceAndNothingElse) {
    auto& rows = *list->Content;
    // A second child, after the label, that the row has switched off itself. Culling must not
    // switch it on when the row comes back into view.
    rows.Child(9).AddChild("Lock").SetActive(false);
    list->CullItems = true;
    stage.Run(0.1);
    auto shown = [&](int row) { return rows.Child(size_t(row)).Child(0).Active(); };
    // Row 6 begins just where the view ends and is still shown; row 9 is far enough away.
    EXPECT_TRUE(shown(6));
    EXPECT_FALSE(shown(9));
    // Culled rows keep their height, or the scroll range would shrink.
    EXPECT_EQ(rows.Size().Y, 1000);
    list->ResetPosition({0, 0});
    stage.Run(0.1);
    EXPECT_TRUE(shown(9));
    EXPECT_FALSE(rows.Child(9).Child(1).ActiveSelf()) << "what the row hides itself";
    EXPECT_FALSE(shown(0));

    list->HideItems();
    stage.Run(0.1);
    EXPECT_FALSE(rows.Child(9).Active());
    list->ShowItems();
    // No frame runs in between: the rows are back at once.
    EXPECT_TRUE(shown(9));
}

TEST_P(ScrollTest, GroupsHaveAHeaderAndTwoContainers) {
    auto& templates = stage.World.The<Templates>();
    // Copies only the name and adds a title, which is all that the headers need here.
    templates.Copy = [](const Object& original, Object& parent) -> Object& {
        auto& copy = parent.AddChild(original.Name);
        copy.AddChild("Title").Add<Text>();
        return copy;
    };
    auto& container = stage.World.Workshop.AddChild("Group");
    auto& header = stage.World.Workshop.AddChild("Header");
    auto& offer = stage.World.Workshop.AddChild("Offer");
    list->Clear();
    list->AddWithGroupAndHeader(offer, "Runes", "Runes of today", container, header, 1);
    list->AddGroupIfNew("Runes", container, header);
    std::vector<std::string> names;
    for (auto& item : list->GetItems()) names.push_back(item->Name);
    // Both calls use the same group, so there is one header, followed by two containers.
    EXPECT_THAT(names, testing::ElementsAre("Header", "Group", "Group"));
    EXPECT_EQ(stage.TextOf("Title"), "Runes of today");
    EXPECT_EQ(offer.Parent(), list->GetItems()[1]);
    for (int i = 0; i < 12; i++) AddRow(i);
    list->AddGroupIfNew("Offers", "Offers", container, header, 1);
    for (int i = 0; i < 12; i++) AddRow(i);
    list->AddGroupIfNew("Offers", container, header);                       // far below its header
    stage.Run(0.1);
    list->CenterToGroup("Offers");
    stage.Run(0.1);
    // The twelve rows before the header take 1200, and half the view is 300. The 60 leave room for
    // the header and the first group. The goal is the header, not the second container twelve rows
    // further down.
    EXPECT_NEAR(Down(), 1200 - 300, 60);
    list->DisableGroup("Runes");
    EXPECT_FALSE(list->GetItems()[0]->ActiveSelf());
    // The group still holds the offer, so it is not empty and its header is shown again.
    list->HideShowEmptyGroup("Runes");
    EXPECT_TRUE(list->GetItems()[0]->ActiveSelf());
    EXPECT_EQ(stage.Log.size(), 0u);
}

TEST_P(ScrollTest, AScreenChangeDuringADragLeavesNoTrace) {
    auto& input = stage.World.The<Input>();
    Vec2 middle = GetParam() * 0.5f;
    int pings = 0;
    stage.World.The<ClientSignals>().Ping.Add([&](std::string_view, WakeState) { pings++; });
    input.Press(middle);
    stage.Frame();
    input.Move(middle + Vec2(0, 100 * stage.World.The<Screen>().Scale()));
    stage.Frame();
    EXPECT_NEAR(Down(), 100, 0.1);
    list->Owner().SetActive(false);
    // Takes the place of the release, which doesn't come in this test.
    input.Reset();
    stage.Frame();
    list->Owner().SetActive(true);
    list->ResetPosition({0, 1});
    stage.Run(0.1);
    // The old drag must not pull the list away from the top once it is active again.
    EXPECT_EQ(Down(), 0);
    EXPECT_LT(pings, 3);
}

INSTANTIATE_TEST_SUITE_P(Displays, ScrollTest, testing::Values(Vec2{295, 500}, Vec2{1180, 1770}));

}

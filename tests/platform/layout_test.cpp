/*
 * Builds small trees of objects below a screen of 400 x 300 units and checks the boxes that the
 * layout gives them, as left, top, width and height in the parent. Boxes are read right after a
 * change, with no frame between, so reading one must already give the new arrangement. The
 * WrittenTextTest tests need no world: they fit marked-up text into a size and look at the runs,
 * lines and font size that come out.
 */
#include "core/plain_text.h"
#include "platform/scene/world.h"
#include "platform/ui/layout.h"
#include "platform/ui/text.h"

#include <gmock/gmock.h>

using namespace Qor;
using namespace Qor::Platform;

namespace {

// Scene owns the objects; the helpers return references into its tree. AddContainer returns the
// container and not its object, so children are added to its Owner().
struct LayoutTest : testing::Test {
    World Scene;
    Object* Screen = nullptr;

    LayoutTest() {
        Scene.The<Layout>();
        Screen = &Scene.Root.AddChild("Screen");
        Screen->SetSize({400, 300});
    }
    Object& Add(Object& parent, Place place = {}) {
        auto& child = parent.AddChild("Child");
        child.SetPlace(place);
        return child;
    }
    Object& AddText(Object& parent, std::string text, Place place = {}, TextStyle style = {}) {
        auto& child = Add(parent, place);
        auto& own = child.Add<Text>();
        own.SetStyle(style);
        own.SetText(std::move(text));
        return child;
    }
    Container& AddContainer(Object& parent, ContainerKind kind, Place place = {}) {
        auto& container = Add(parent, place).Add<Container>();
        container.Kind = kind;
        return container;
    }
};

// Left, top, width and height in the parent.
std::array<float, 4> Box(const Object& object) {
    // LocalPosition counts from the parent's pivot with y upwards. Adding parent * pivot counts
    // from the lower left corner instead, and the last term goes from the object's pivot to its
    // middle. A box of 100 x 50 in the middle of 400 x 300 has its center at (200, 150), so top is
    // 300 - 150 - 25 = 125. The object's scale is left out.
    Vec2 size = object.Size(), parent = object.Parent()->Size();
    Vec2 center = object.LocalPosition().XY() + parent * object.Parent()->Pivot() + size * (Vec2{0.5f, 0.5f} - object.Pivot());
    return {center.X - size.X / 2, parent.Y - center.Y - size.Y / 2, size.X, size.Y};
}

// The tolerance lets the tests write thirds with two decimals, such as 96.67 for 290 / 3.
MATCHER_P4(Covers, left, top, width, height, "") {
    auto box = Box(arg);
    float wanted[] = {float(left), float(top), float(width), float(height)};
    *result_listener << "covers " << testing::PrintToString(box);
    return std::ranges::equal(box, wanted, [](float a, float b) { return std::abs(a - b) < 0.02f; });
}

// A scaled child keeps its own units inside, and takes as much less room; what stands below a wrapped row moves down.
TEST_F(LayoutTest, RowsWrapAndChildrenAreScaled) {
    auto& column = AddContainer(*Screen, ContainerKind::Column, {.W = 200, .Dock = Dock::Left | Dock::Top});
    auto& row = AddContainer(column.Owner(), ContainerKind::Row);
    row.SetWraps(true);
    row.SetSpacing({10, 5});
    auto& first = Add(row.Owner(), {.W = 120, .H = 30});
    // At half its size it takes 70 x 40, and 120 + 10 + 70 just fills the 200 of the line. So last
    // goes to a second line at 40 + 5 = 45, and the row ends at 65.
    auto& small = Add(row.Owner(), {.W = 140, .H = 80, .Scale = 0.5f});
    auto& last = Add(row.Owner(), {.W = 60, .H = 20});
    auto& inside = Add(small, {.W = Length::Percent(100), .H = 40, .Dock = Dock::Left | Dock::Top});
    auto& below = Add(column.Owner(), {.H = 25});
    EXPECT_THAT(first, Covers(0, 5, 120, 30));                              // in the middle of its line
    // Box() puts the unscaled size around the same middle: (165, 20) less half of 140 x 80 gives
    // 95 and -20.
    EXPECT_THAT(small, Covers(130 - 35, 0 - 20, 140, 80));                  // seen from 130 to 200, and 40 high
    EXPECT_THAT(inside, Covers(0, 0, 140, 40));
    EXPECT_EQ(inside.WorldScale().X, 0.5f);
    EXPECT_THAT(last, Covers(0, 45, 60, 20));
    EXPECT_THAT(below, Covers(0, 65, 200, 25));
    small.SetActive(false);
    EXPECT_THAT(last, Covers(130, 5, 60, 20));
    EXPECT_THAT(below, Covers(0, 30, 200, 25));

    auto& free = Add(*Screen, {.Inset = {10, 0, 10, 0}, .Scale = 2});       // fills its parent all the same
    EXPECT_EQ(free.Size(), Vec2(190, 150));
    EXPECT_EQ(free.ToWorld({-95, 0, 0}).X - Screen->ToWorld({-200, 0, 0}).X, 10);
}

TEST_F(LayoutTest, ALineBreaksWhenWhatStandsInItGrows) {
    auto& row = AddContainer(*Screen, ContainerKind::Row, {.W = 200, .Dock = Dock::Left | Dock::Top});
    row.SetWraps(true);
    auto& first = AddContainer(row.Owner(), ContainerKind::Row, {.H = 20}).Owner();
    auto& second = AddContainer(row.Owner(), ContainerKind::Row, {.H = 20}).Owner();
    Add(first, {.W = 80, .H = 20});
    auto& label = Add(second, {.W = 80, .H = 20});
    EXPECT_THAT(second, Covers(80, 0, 80, 20));
    // The change is two levels below the wrapped row: second grows to 150 with its content, and 80
    // + 150 is more than 200.
    label.SetPlace({.W = 150, .H = 20});
    EXPECT_THAT(second, Covers(0, 20, 150, 20));
}

TEST_F(LayoutTest, FreeChildrenStandWhereTheirDockSays) {
    struct Case {
        Place Wanted;
        std::array<float, 4> Box;
    };
    // An axis without a length is filled between its insets, which are left, top, right and
    // bottom. With a length but no dock on that axis the child stands in the middle. In the fourth
    // case the right inset counts: 400 - 8 - 100 = 292.
    const Case cases[] = {
        {{}, {0, 0, 400, 300}},
        {{.Inset = {10, 20, 30, 40}}, {10, 20, 360, 240}},
        {{.W = 100, .H = 50}, {150, 125, 100, 50}},
        {{.W = 100, .H = 50, .Dock = Dock::Right | Dock::Top, .Inset = {0, 6, 8, 0}}, {292, 6, 100, 50}},
        {{.W = 100, .Dock = Dock::Left, .Inset = {8, 6, 0, 4}}, {8, 6, 100, 290}},
        {{.W = Length::Percent(50), .H = Length::Percent(10), .Dock = Dock::Bottom}, {100, 270, 200, 30}},
        {{.W = Length::Percent(25), .Dock = Dock::Right}, {300, 0, 100, 300}},
    };
    for (auto& [wanted, box] : cases) EXPECT_THAT(Box(Add(*Screen, wanted)), testing::Pointwise(testing::FloatNear(0.01f), box));
}

TEST_F(LayoutTest, RowGivesWhatIsLeftToTheOnesThatGrow) {
    auto& row = AddContainer(*Screen, ContainerKind::Row, {.H = 100, .Dock = Dock::Top});
    row.SetPadding({10, 5, 20, 5});
    row.SetSpacing({10, 10});
    auto& fixed = Add(row.Owner(), {.W = 60, .H = 40});
    auto& one = Add(row.Owner(), {.H = 40, .Grow = 1});
    Add(row.Owner());                                                       // empty: no gap
    auto& two = Add(row.Owner(), {.H = Length::Percent(100), .Grow = 2});
    // Padding leaves 400 - 10 - 20 = 370. Less 60 for fixed and two gaps of 10, 290 are shared 1 :
    // 2, which gives 96.67 and 193.33.
    EXPECT_THAT(fixed, Covers(10, 30, 60, 40));
    EXPECT_THAT(one, Covers(80, 30, 96.67, 40));
    EXPECT_THAT(two, Covers(186.67, 5, 193.33, 90));

    fixed.SetActive(false);                                                 // what is hidden takes no room
    EXPECT_THAT(one, Covers(10, 30, 120, 40));
    two.SetShown(false);
    EXPECT_THAT(one, Covers(10, 30, 370, 40));

    auto& inner = AddContainer(row.Owner(), ContainerKind::Row).Owner();
    auto& content = Add(inner, {.W = 50, .H = 40});
    EXPECT_THAT(one, Covers(10, 30, 310, 40));
    // inner has no size of its own and shrinks to nothing with its content. Its gap goes as well,
    // so one gets back 50 + 10.
    content.SetActive(false);
    EXPECT_EQ(inner.Size().X, 0) << "nor is it seen where it was";
    EXPECT_THAT(one, Covers(10, 30, 370, 40));
}

TEST_F(LayoutTest, ColumnIsAsHighAsItsWrappedTexts) {
    auto& column = AddContainer(*Screen, ContainerKind::Column, {.Dock = Dock::Top});
    column.SetSpacing({6, 6});
    auto& words = AddText(column.Owner(), "one two three four five six seven eight nine ten eleven twelve thirteen");
    auto& below = Add(column.Owner(), {.H = 30});
    float line = 20 * LineHeight;
    EXPECT_THAT(column.Owner(), Covers(0, 0, 400, 2 * line + 36));
    EXPECT_THAT(below, Covers(0, 2 * line + 6, 400, 30));

    Screen->SetSize({200, 300});                                            // narrower: more lines, and what is below moves down
    int lines = words.Get<Text>()->Block().Lines;
    EXPECT_GT(lines, 3);
    EXPECT_THAT(below, Covers(0, float(lines) * line + 6, 200, 30));
}

TEST_F(LayoutTest, LongTitleMakesRoomForTheButtonBesideIt) {
    auto& row = AddContainer(*Screen, ContainerKind::Row, {.H = 60, .Dock = Dock::Top});
    auto& title = AddText(row.Owner(), "The Drowned Chapel of Saint Maren in the far north", {.Grow = 1}, {.Font = {32, true}, .Lines = 1});
    auto& close = Add(row.Owner(), {.W = 56, .H = 56});
    // The title gets the other 344. Its text first shrinks, down to 0.7 of its size, and what
    // still sticks out is cut and ends in an ellipsis.
    EXPECT_THAT(close, Covers(344, 2, 56, 56));
    auto& block = title.Get<Text>()->Block();
    EXPECT_FLOAT_EQ(block.Font.Size, 32 * 0.7f);
    ASSERT_EQ(block.Runs.size(), 1u);
    EXPECT_TRUE(block.Runs[0].Text.ends_with("…"));
    EXPECT_LE(block.Runs[0].Width, title.Size().X + 0.1f);
    title.Get<Text>()->SetText(std::string(100'000, 'W'));                  // one that somebody else chose is cut at once
    EXPECT_LE(title.Get<Text>()->Block().Runs.at(0).Width, title.Size().X + 0.1f);
}

TEST_F(LayoutTest, CodeMovesAFreeChildForGood) {
    auto& child = Add(*Screen, {.W = 100, .H = 50});
    ASSERT_THAT(child, Covers(150, 125, 100, 50));
    child.SetAnchoredPosition({20, 0});
    Screen->SetSize({600, 300});
    // The shift by code is kept on top of the new middle: (600 - 100) / 2 + 20 = 270.
    EXPECT_THAT(child, Covers(270, 125, 100, 50));
    auto& fresh = Add(*Screen, {.W = 60, .H = 40});
    fresh.SetAnchoredPosition({0, 10});                                     // before the first layout
    EXPECT_THAT(fresh, Covers(270, 120, 60, 40));
}

TEST_F(LayoutTest, GridCellsAreEquallyWideAndItsRowsAsHighAsTheHighest) {
    auto& grid = AddContainer(*Screen, ContainerKind::Grid, {.Dock = Dock::Top});
    grid.SetColumns(3);
    // Two gaps of 20 leave 360 for three cells of 120. The heights are 40, 50, 60 and then 70, 80,
    // so the rows are 60 and 80 high, and cell 0 stands (60 - 40) / 2 = 10 below the top.
    grid.SetSpacing({20, 10});
    Object* cells[5];
    for (int i = 0; i < 5; i++) cells[i] = &Add(grid.Owner(), {.H = float(40 + 10 * i)});
    EXPECT_THAT(grid.Owner(), Covers(0, 0, 400, 60 + 10 + 80));
    EXPECT_THAT(*cells[0], Covers(0, 10, 120, 40));
    EXPECT_THAT(*cells[4], Covers(140, 70, 120, 80));
}

TEST(WrittenTextTest, BreaksLinesAndKeepsColours) {
    TextStyle style;
    float wide = TextWidth("Rune sets: Fury,", style.Font);
    // The width ends exactly after the comma, so Tide starts a new line. The empty line has no run
    // but counts, which makes 4 lines for 5 runs. The b tag isn't known here and stays as text.
    auto block = WrittenText("Rune sets: <color=#ff8866>Fury</color>, Tide <b>\n\nend", style).Fit({wide, 200});
    std::vector<std::string> runs;
    for (auto& run : block.Runs) runs.push_back(run.Text);
    EXPECT_THAT(runs, testing::ElementsAre("Rune sets: ", "Fury", ",", "Tide <b>", "end"));
    EXPECT_EQ(block.Runs[1].Color, Color::Parse("#ff8866"));
    EXPECT_EQ(block.Runs[3].Color, std::nullopt);
    EXPECT_EQ(block.Lines, 4);
    EXPECT_EQ(WithoutTags("a <color=red>b</color> <i>"), "a b <i>");
    EXPECT_EQ(WithoutTags(AsPlainText("<color=red>mine</color>")), "<color=red>mine</color>");
    EXPECT_EQ(WrittenText(AsPlainText("<color=red>x"), style).Fit({500, 100}).Runs.at(0).Text, "<color=red>x");
}

TEST(WrittenTextTest, FollowsTheScript) {
    auto drawn = [](const char* written) { return WrittenText(written, {}).Fit({500, 100}).Runs.at(0).Text; };
    EXPECT_EQ(drawn("Ada (שלום)"), "Ada (םולש)");
    EXPECT_EQ(drawn("سلام"), "ﻡﻼﺳ");                                         // joined letters, the first on the right
    // The escape takes exactly four hex digits, so this is the mark U+202E and then Eve. The mark
    // would turn round the order of what follows; it is gone from the result, and the sentence
    // keeps its order.
    auto name = AsPlainText("\u202EEve \u05D0");                            // leaves alone what stands behind it
    EXPECT_EQ(drawn(("Remove " + name + " for 100 gems?").c_str()), "Remove Eve \u05D0 for 100 gems?");
}

TEST(WrittenTextTest, ShrinksBeforeItBreaksAWordOrSticksOut) {
    TextStyle style;
    float word = TextWidth("Grandmaster", style.Font);
    // The default size is 20, so 0.8 of the width gives 16. Half the width would take size 10; the
    // word is broken into two lines instead.
    EXPECT_FLOAT_EQ(WrittenText("Grandmaster", style).Fit({word * 0.8f, 100}).Font.Size, 16);
    EXPECT_EQ(WrittenText("Grandmaster", style).Fit({word * 0.5f, 100}).Lines, 2);
    EXPECT_LT(WrittenText("a b c d e f g h i j k l m n", style).Fit({60, 70}).Font.Size, 20);
}

}

/*
 * Checks where layout groups put their children, with plain boxes standing in for real list
 * entries. A test fills boxes, and Show hands pointers to them to a group and runs a frame; the
 * group asks each box for its sizes and writes back a place, which the test compares. The group
 * works on the boxes themselves, so the vector must not grow or shrink between SetChildren and the
 * last check. Positions count from the lower left corner, with Y growing upwards.
 */
#include "client/ui/lists/dynamic_layout_group.h"
#include "platform/ui/scroll_view.h"
#include "tests/support/stage.h"

#include <gmock/gmock.h>

using namespace Qor::Client;
using namespace Qor::Platform;

namespace {

struct Box : IDynamicLayoutElement {
    float Min, Preferred;
    std::array<float, 2> Pos{}, Size{};
    Box(float min, float preferred) : Min(min), Preferred(preferred) {}
    float GetMinSize(int) override { return Min; }
    float GetPreferredSize(int) override { return Preferred; }
    // No box asks for a share of spare room, so its minimum and preferred size alone speak for it.
    float GetFlexibleSize(int) override { return 0; }
    float GetCurrentPosition(int axis) const override { return Pos[size_t(axis)]; }
    float GetCurrentSize(int axis) const override { return Size[size_t(axis)]; }
    void SetPositionAndSize(int axis, float pos, float size) override { Pos[size_t(axis)] = pos, Size[size_t(axis)] = size; }
    std::array<float, 4> Place() const { return {Pos[0], Pos[1], Size[0], Size[1]}; }
};

struct DynamicLayoutTest : testing::Test {
    Stage stage;
    Object& view = stage.Canvas.AddChild("View");
    Object& content = view.AddChild("Content");
    std::vector<Box> boxes;

    DynamicLayoutTest() { view.SetPlace({.W = 200, .H = 300}); }
    void Show(DynamicLayoutGroup& group) {
        std::vector<IDynamicLayoutElement*> children;
        for (auto& box : boxes) children.push_back(&box);
        group.SetChildren(children);
        stage.Frame();
    }
};

TEST_F(DynamicLayoutTest, AColumnFitsItsChildrenAndKeepsTheChosenOne) {
    view.Add<ScrollView>().Content = content;
    auto& group = content.Add<DynamicVerticalLayoutGroup>();
    group.SetPadding({0, 10, 0, 0});
    group.SetSpacing({5, 5});
    group.SetChildForceExpandHeight(false);
    boxes = {{40, 40}, {60, 60}};
    Show(group);
    // 40 + 60 for the boxes, 5 between them and 10 of padding. The second box fills 0 to 60, the
    // first 65 to 105, and the 10 that remain lie above.
    EXPECT_EQ(content.Size().Y, 115);
    EXPECT_THAT(boxes[0].Place(), testing::ElementsAre(0, 65, 200, 40));
    EXPECT_THAT(boxes[1].Place(), testing::ElementsAre(0, 0, 200, 60));

    // Measured in the world, since a position within the content would not show that the content
    // itself has moved.
    auto centreOfSecond = [&] { return content.ToWorld(content.Rect().Min + Vec2(0, boxes[1].Pos[1] + boxes[1].Size[1] / 2)).Y; };
    // Index 1 is the second box, whose centre must stay although the one above it grows. Index 7
    // fits no child, so nothing is held and the centre sinks by the 40 that were added.
    for (auto [pivot, keeps] : {std::pair(1, true), std::pair(7, false)}) {
        float before = centreOfSecond(), height = content.Size().Y;
        group.PivotingChild = pivot;
        // Grows from 40 to 80 in the first round and to 120 in the second, so the content goes
        // from 115 to 155 to 195.
        boxes[0].Min = boxes[0].Preferred += 40;
        group.SetChildren(std::vector<IDynamicLayoutElement*>{&boxes[0], &boxes[1]});
        EXPECT_EQ(content.Size().Y, height + 40);
        EXPECT_NEAR(centreOfSecond(), keeps ? before : before - 40, 0.01);
    }
}

TEST_F(DynamicLayoutTest, GridsFillFromTheirCorner) {
    content.SetSize({200, 300});
    auto& group = content.Add<DynamicGridLayoutGroup>();
    group.SetConstraint(GridConstraint::FixedColumnCount);
    // Five boxes in 200 by 300 make two columns and three rows of 100 by 100, which leaves one
    // cell empty. By columns, the fifth box has index 4, hence column 4 / 3 = 1 and row 4 % 3 = 1,
    // at {100, 100}.
    boxes.assign(5, {0, 0});
    struct Case { GridCorner Corner; GridAxis Axis; std::array<float, 2> First, Second, Last; };
    const Case cases[] = {
        {GridCorner::UpperLeft, GridAxis::Horizontal, {0, 200}, {100, 200}, {0, 0}},
        {GridCorner::LowerRight, GridAxis::Horizontal, {100, 0}, {0, 0}, {100, 200}},
        {GridCorner::UpperLeft, GridAxis::Vertical, {0, 200}, {0, 100}, {100, 100}},
    };
    for (auto& [corner, axis, first, second, last] : cases) {
        group.SetStartCorner(corner);
        group.SetStartAxis(axis);
        Show(group);
        EXPECT_EQ(boxes[0].Pos, first);
        EXPECT_EQ(boxes[1].Pos, second);
        EXPECT_EQ(boxes[4].Pos, last);
    }
    // A count of 0 is raised to 1, so there is at least one column to divide by.
    group.SetConstraintCount(0);
    EXPECT_EQ(group.ConstraintCount(), 1);
    group.SetConstraint(GridConstraint::Flexible);
    group.SetCellSize({0, 0});
    Show(group);                                                            // cells without a size divide nothing by zero
    EXPECT_EQ(stage.Log.size(), 0u);
}

}

/*
 * Checks how a field lines up figures of different sizes around its centre. Add builds a figure
 * whose child carries the size and hands the figure to the field; Reposition then sets the widths,
 * scales and places that the tests read back. The table covers rows with room to spare and one
 * that has to close up, while the last test deals with figures that are hidden or destroyed.
 */
#include "client/ui/lists/element_field.h"
#include "tests/support/stage.h"

#include <gmock/gmock.h>

namespace Qor::Client {
namespace {

using namespace Platform;
using ::testing::ElementsAreArray;
using ::testing::FloatNear;

// Each expected width is size * MaxWidth / 100 * Factor: 30 * 6 * 1 = 180, and for the fort 30 * 8
// * 0.85 = 204. In TooWide, four figures of 240 would need 960 where 600 are given, so they stand
// about 143.6 apart and overlap.
struct FieldCase {
    const char* Name;
    std::vector<int> Sizes;
    float MaxWidth, Factor, Width;
    std::vector<float> Places;
};

struct FigureRow : testing::Test {
    ::Stage Stage;
    ElementField& Field = Stage.Canvas.AddChild("Field").Add<ElementField>();
    std::vector<Object*> Row;
    void Add(int size) {
        Row.push_back(&Stage.Canvas.AddChild("Figure"));
        // The size sits on the child, but the field is given the parent; the parent gets the width
        // and the child the scale, width / 200.
        Row.back()->AddChild("Body").Add<FieldElement>().SetSize(size);
        Field.AddElement(*Row.back());
    }
};

struct ElementFieldTest : FigureRow, testing::WithParamInterface<FieldCase> {};

TEST_P(ElementFieldTest, FiguresStandSideBySideOrCloseUp) {
    // The names are bound by position, so they must follow the order of the fields in FieldCase.
    auto& [name, sizes, maxWidth, factor, width, places] = GetParam();
    Field.Init(maxWidth);
    for (int size : sizes) Add(size);
    Field.Reposition(factor);
    std::vector<float> found;
    for (auto* figure : Row) {
        found.push_back(figure->AnchoredPosition().X);
        EXPECT_FLOAT_EQ(figure->Size().X, width);
        EXPECT_FLOAT_EQ(figure->Child(0).LocalScale().X, width / 200);
    }
    std::vector<::testing::Matcher<float>> near;
    for (float place : places) near.push_back(FloatNear(place, 0.01f));
    EXPECT_THAT(found, ElementsAreArray(near));
}

INSTANTIATE_TEST_SUITE_P(Rows, ElementFieldTest,
                         testing::Values(FieldCase{"One", {30}, 600, 1, 180, {0}}, FieldCase{"Two", {30, 30}, 600, 1, 180, {-130, 130}},
                                         FieldCase{"ThreeSmall", {10, 10, 10}, 600, 1, 60, {-195, 0, 195}},
                                         FieldCase{"TooWide", {40, 40, 40, 40}, 600, 1, 240, {-215.36f, -71.79f, 71.79f, 215.36f}},
                                         FieldCase{"OfAFort", {30, 30}, 800, 0.85f, 204, {-167.33f, 167.33f}}),
                         [](auto& info) { return info.param.Name; });

TEST_F(FigureRow, WhoIsHiddenTakesNoPlace) {
    for (int size : {30, 0, 30}) Add(size);
    Row[1]->SetActive(false);
    Field.Reposition(1);
    // The same place as in the row of two, so the hidden figure in the middle leaves no gap,
    // though it still gets a width.
    EXPECT_FLOAT_EQ(Row[0]->AnchoredPosition().X, -130);
    EXPECT_FLOAT_EQ(Row[1]->Size().X, 6) << "the least size is 1";
    Row[2]->Destroy();
    Field.Reposition(1);
    EXPECT_FLOAT_EQ(Row[0]->AnchoredPosition().X, 0);
    // Init clears the field: the figure that was left is destroyed with it.
    Field.Init(600);
    EXPECT_TRUE(Row[0]->IsDestroyed());
}

}
}

/*
 * Paints boxes and shadows and checks the opacity and colour of single pixels in the finished
 * picture.
 */
#include "platform/draw/painter.h"

#include <gmock/gmock.h>

namespace Qor::Platform {
namespace {

TEST(Painter, CoversPixelsByTheirShare) {
    Painter painter(4, 2, 2);                                               // 2 pixels for each unit
    // In pixels the box goes from 1 to 2.5, so pixel 0 stays empty, 1 is full and 2 is half
    // covered.
    painter.Fill(Path::Box({{0.5f, 0}, {0.75f, 1}}), Color{1, 0, 0, 1});
    auto picture = painter.Finish();
    EXPECT_EQ(picture.At(0, 0).A, 0);
    EXPECT_EQ(picture.At(1, 0), (Color{1, 0, 0, 1}));
    EXPECT_NEAR(picture.At(2, 1).A, 0.5, 0.01);
    EXPECT_THROW(picture.At(4, 0), std::out_of_range);
}

TEST(Painter, CutsAndShadows) {
    Painter painter(40, 40);
    painter.Shadow(Path::Box({{10, 10}, {20, 20}}), 6, Color{0, 0, 0, 1});
    auto soft = painter.Finish();
    EXPECT_GT(soft.At(20, 20).A, 0.95f);
    EXPECT_GT(soft.At(8, 20).A, 0.05f);
    EXPECT_LT(soft.At(8, 20).A, soft.At(11, 20).A);
    EXPECT_EQ(soft.At(1, 20).A, 0);
    // The cut also works on what was painted before it, and leaves what lies left of 20 as it was.
    painter.Cut(Path::Box({{0, 0}, {20, 40}}));
    EXPECT_EQ(painter.Finish().At(25, 20).A, 0);
    EXPECT_EQ(painter.Finish().At(15, 20), soft.At(15, 20));
}

}
}

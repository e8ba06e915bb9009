/*
 * Pins down the conventions of rotations, rectangles and parents with values that can be worked
 * out by hand.
 */
#include "platform/scene/world.h"

#include <gtest/gtest.h>

using namespace Qor::Platform;

namespace {

void ExpectNear(Vec3 a, Vec3 b) { EXPECT_NEAR((a - b).Length(), 0, 1e-3) << a.X << " " << a.Y << " " << a.Z; }

TEST(Space, RotationsLookWhereTheirAnglesSay) {
    // Z is forward: a turn about Y swings it to the right, one about X tips it down, and one about
    // Z lifts the right side.
    ExpectNear(Quat::Euler({0, 90, 0}) * Vec3(0, 0, 1), {1, 0, 0});
    ExpectNear(Quat::Euler({90, 0, 0}) * Vec3(0, 0, 1), {0, -1, 0});
    ExpectNear(Quat::Euler({0, 0, 90}) * Vec3(1, 0, 0), {0, 1, 0});
    // Angles come back between 0 and 360, so 350 does not turn into -10. At an X of 90 the other
    // two turn about the same axis, and the whole turn is given to Y.
    for (Vec3 angles : {Vec3(10, 20, 30), Vec3(350, 200, 5), Vec3(80, 359, 180), Vec3(90, 40, 0)})
        ExpectNear(Quat::Euler(angles).ToEuler(), angles);
    Vec3 forward = Normalized({1, -2, 3});
    auto looking = Quat::Looking(forward);
    ExpectNear(looking * Vec3(0, 0, 1), forward);
    // Looking adds no roll, so the right side stays level.
    EXPECT_NEAR((looking * Vec3(1, 0, 0)).Y, 0, 1e-5);
}

TEST(Space, AnchorsPivotAndSize) {
    World world;
    auto& parent = world.Root.AddChild("parent");
    parent.SetSize({200, 100});
    auto& child = parent.AddChild("child");
    child.SetRectangle({0, 0}, {1, 0}, {0, 0}, {10, 5}, {-20, 30});
    // The anchors span the parent's full width and none of its height: 200 - 20 = 180 and 0 + 30 =
    // 30.
    EXPECT_EQ(child.Size(), Vec2(180, 30));
    // Counted from the parent's middle, its lower left corner is (-100, -50), and the offset (10,
    // 5) is added to that.
    ExpectNear(child.LocalPosition(), {-90, -45, 0});
    parent.SetSize({300, 100});
    EXPECT_EQ(child.Size(), Vec2(280, 30));
    ExpectNear(child.LocalPosition(), {-140, -45, 0});
    child.SetLocalPosition({0, 0, 7});
    // The corner is now at (-150, -50), so the middle lies (150, 50) away from it.
    EXPECT_EQ(child.AnchoredPosition(), Vec2(150, 50));
    EXPECT_EQ(child.LocalPosition().Z, 7);
}

TEST(Space, MovingToAnotherParentKeepsWhatIsAsked) {
    World world;
    auto& from = world.Root.AddChild("from");
    from.SetLocalPosition({10, 20, 0});
    from.SetLocalScale({2, 2, 0});                                          // without depth
    from.SetLocalRotation(Quat::Euler({0, 0, 90}));
    auto& to = world.Root.AddChild("to");
    to.SetLocalScale({4, 4, 4});
    auto& child = from.AddChild("child");
    child.SetLocalPosition({5, 0, 3});
    // Scaling makes (5, 0, 3) into (10, 0, 0), the turn makes that (0, 10, 0), and the parent's
    // place is added.
    ExpectNear(child.Position(), {10, 30, 0});
    // A depth scaled by zero cannot be divided back, so it comes out as 0.
    ExpectNear(from.ToLocal({10, 30, 9}), {5, 0, 0});
    child.SetParent(to, Keep::World);
    ExpectNear(child.Position(), {10, 30, 0});
    ExpectNear(child.LocalScale(), {0.5, 0.5, 0});
    ExpectNear(child.Rotation() * Vec3(1, 0, 0), {0, 1, 0});
    Vec3 local = child.LocalPosition();
    child.SetParent(from);
    ExpectNear(child.LocalPosition(), local);
    // The child hangs below this object again, so the move would close a loop.
    EXPECT_THROW(from.SetParent(child), std::invalid_argument);
}

}

/*
 * Tests the camera's ride through a dungeon, from the bare curve up to scenes read from content.
 * Rails lays a path by hand and times the travel between rooms; the ContentStage tests describe a
 * scene in XML, let Dungeon or DungeonTester build it, and watch doors and gates open as the
 * camera comes near. Starting a move returns a value that reads as true while the move is under
 * way, and frames must run for it to advance.
 */
#include "client/dungeon/bezier_camera.h"
#include "client/dungeon/camera_shake.h"
#include "client/dungeon/dungeon_tester.h"
#include "tests/support/content_stage.h"

namespace Qor::Client {
namespace {

using namespace Platform;

// Nodes at height 3 whose tangents point along Z, so the path is straight and Z alone tells the
// place.
std::vector<BezierNode> Line(std::vector<float> places) {
    std::vector<BezierNode> nodes;
    for (float z : places) nodes.push_back({{0, 3, z}, {0, 0, 0.6f}, {0, 0, -0.6f}});
    return nodes;
}

TEST(Bezier, AWalkAlongItIsSteady) {
    // The gaps of 30 and 10 are uneven on purpose: PartAt has to turn a distance into the right
    // part of the curve, or equal steps would cover unequal ground. A distance past the end, such
    // as 99, stays at 40.
    Bezier path(Line({0, 30, 40}));
    EXPECT_NEAR(path.Length(), 40, 0.01f);
    for (float way : {0.0f, 10.0f, 30.0f, 36.0f, 40.0f, 99.0f})
        EXPECT_NEAR(path.GetPoint(path.PartAt(way)).Z, std::min(way, 40.0f), 0.1f) << way;
    EXPECT_EQ(path.GetNodeIndexAtPoint(path.PartAt(29)), 0u);
    EXPECT_EQ(path.GetNodeIndexAtPoint(path.PartAt(31)), 1u);
    // The index names the node where a stretch begins, so the very end still belongs to node 1,
    // not to the last node, 2.
    EXPECT_EQ(path.GetNodeIndexAtPoint(1), 1u);
    // A single node makes no curve, and the answer is the zero point, not the node's place.
    EXPECT_EQ(Bezier(Line({5})).GetPoint(0.5f), Vec3());
}

struct Rails : testing::Test {
    ::Stage Stage{{1080, 1920}};
    BezierCamera& Camera = Stage.World.Root.AddChild("DungeonCamera").Add<BezierCamera>();
    int Passed = 0;

    Rails() { Lay(); }
    // Rooms lie at 20 and 60, and the node at 39 counts how often it is passed. Calling this again
    // puts the camera back at the start and clears the count.
    void Lay() {
        Passed = 0;
        std::vector<RailNode> path;
        for (auto& node : Line({1, 20, 39, 41, 60})) path.push_back({node, false, 20, {}});
        path[1].IsRoom = path[4].IsRoom = true;
        path[2].Passed = [this] { Passed++; };
        Camera.SetPath(path);
    }
    float Travel(double frame) {                                            // in seconds
        auto running = Camera.MoveToNextRoom();
        double begin = Stage.World.Time.Now;
        float before = 0;
        // The cap of 1000 frames ends a move that never arrives, so a stuck camera fails the test
        // and doesn't hang it.
        for (int frames = 0; running && frames < 1000; frames++) {
            Stage.Frame(frame);
            EXPECT_TRUE(Camera.Progress() >= before || !Camera.StopAtRooms);
            before = Camera.Progress();
        }
        return float(Stage.World.Time.Now - begin);
    }
};

TEST_F(Rails, TheCameraGoesFromRoomToRoomInAnyFrames) {
    // The camera isn't reset between rounds: the first goes from 1 to 20 in short frames, the
    // second from 20 to 60 in long ones. Both have to end exactly on the room.
    for (double frame : {1.0 / 60, 0.1}) {
        auto& eye = Camera.Owner();
        float z = eye.Position().Z;
        float seconds = Travel(frame);
        EXPECT_GT(seconds, 1) << frame;
        EXPECT_LT(seconds, 4) << frame;
        EXPECT_EQ(eye.Position(), Vec3(0, 3, z < 10 ? 20 : 60)) << frame;
        EXPECT_NEAR(Quat::Looking({0, -0.12f, 1}).ToEuler().X, eye.Rotation().ToEuler().X, 0.01f);
    }
    EXPECT_EQ(Passed, 1);
    EXPECT_FALSE(Camera.MoveToNextRoom()) << "there is no further room";
}

TEST_F(Rails, NothingIsPassedOverInLongFrames) {
    for (double frame : {0.1, 0.2, 0.3, 0.4}) {
        Lay();
        // Brings the camera to the room at 20, so that the long frames fall on the stretch with
        // the counting node. Its neighbour is only 2 further on, and a frame of 0.4 seconds can
        // leap over both.
        Travel(1.0 / 60);
        Travel(frame);
        EXPECT_EQ(Passed, 1) << frame;
    }
}

TEST_F(Rails, ItPassesRoomsWhenItMay) {
    Camera.StopAtRooms = false;
    Travel(1.0 / 60);
    EXPECT_EQ(Camera.Owner().Position().Z, 60);
}

TEST_F(Rails, ASceneHasItsOwnWayOfSpeedingUp) {
    float usual = Travel(1.0 / 60);
    Lay();
    // The first stretch, from 1 to 20, is 19 long, so the stop distance spans it entirely.
    Camera.StopDistance = 19;
    Camera.SetDecelerationCurve("0.2 0.2");
    EXPECT_GT(Travel(1.0 / 60), usual * 2);
}

TEST_F(ContentStage, AScenesOwnNodeBendsTheRailsAndOpensItsDoor) {
    // The node lies 2 to the side, which bends the path, and its door destroys itself once opened,
    // so the handle to it turns false. At a speed of 5, some 10 units take about two seconds,
    // hence the lower bound of 1.5 below.
    Stage.World.The<Content>().AddFile("scene.xml", R"(<content>
        <box id="Test/Door"><AnimatorNodeEvent triggerName="Open"/><clip on="Open" len="0.1"><call to="DestroySelf"/></clip></box>
        <box id="Dungeon/test" layer="World"><box name="DungeonCamera"><BezierCamera GlobalCameraSpeed="5"/></box>
        <use from="Dungeon/StoneTile"><box><Node Position="2 3 10" ForwardTangent="0 0 1"/><use from="Test/Door" name="Door"/></box></use></box>
        </content>)");
    Dungeon dungeon(Stage.World.Root.AddChild("Dungeon"));
    dungeon.Build("test", 1);
    auto door = Stage.World.Root.Search("Door");
    double begin = Stage.World.Time.Now;
    auto moving = dungeon.Camera().MoveToNextRoom();
    ASSERT_TRUE(Stage.RunUntil([&] { return !door; }, 10));
    auto at = dungeon.Camera().Owner().Position();
    EXPECT_NEAR(at.Z, 10, 1.5f);
    EXPECT_NEAR(at.X, 2, 0.3f);
    EXPECT_GT(Stage.World.Time.Now - begin, 1.5) << "this scene is a slow one";
}

TEST_F(ContentStage, ADoorAtTheEndOfAStretchIsSeenToOpen) {
    Stage.World.The<Content>().AddFile("scene.xml", R"(<content>
        <box id="Dungeon/test" layer="World"><use from="Dungeon/StoneTile"><box name="Door"><AnimatorNodeEvent Node="2" triggerName="Open"/>
        <clip on="Open" len="1" y="0 9"/></box></use></box></content>)");
    Dungeon dungeon(Stage.World.Root.AddChild("Dungeon"));
    dungeon.Build("test", 2);
    auto door = Stage.World.Root.Search("Door")->Get<Animator>();
    // Walks to the first room; the door must open on the next stretch, close to 39, and not
    // before.
    for (auto moving = dungeon.GoOn(); moving;) Stage.Frame();
    auto moving = dungeon.GoOn();
    ASSERT_TRUE(Stage.RunUntil([&] { return door->Playing("Open"); }, 10));
    EXPECT_NEAR(dungeon.Camera().Owner().Position().Z, 39, 1.5f);
}

TEST_F(ContentStage, AWalkThroughAFortOpensItsGate) {
    Stage.World.The<Content>().AddFile("scene.xml", R"(<content>
        <box id="Dungeon/test" layer="World"><use from="Dungeon/StoneTile"/><use from="Dungeon/Gate" name="Gate"/></box></content>)");
    auto walking = Stage.Canvas.AddChild("Tester").Add<DungeonTester>().Walk("test", 1);
    auto gate = Stage.World.Root.Search("Gate");
    // Without this, the last check would also pass for a gate that was never built.
    ASSERT_TRUE(gate);
    Stage.Run(2);
    EXPECT_FALSE(gate);
}

TEST_F(Rails, APitchOfItsOwnComesLaterAndStays) {
    auto down = [&] { return Camera.Owner().Rotation().ToEuler().X; };
    Camera.SetPitch(-28);
    // Euler angles read from 0 to 360, so a pitch of -28 comes back as 332. Clearing it returns to
    // the usual slight downward look of about 7 degrees, which is under the 10 checked at the end.
    EXPECT_NEAR(Camera.RotationAt({0, 3, 20}).ToEuler().X, 360 - 28, 0.01f);
    Travel(1.0 / 60);
    Stage.Run(3);
    EXPECT_NEAR(down(), 360 - 28, 0.01f);
    Camera.SetPitch({});
    Stage.Run(0.1);
    EXPECT_LT(down(), 10);
}

TEST_F(Rails, AShakeComesToRestWhereItBegan) {
    auto& eye = Camera.Owner().AddChild("Eye");
    auto& shake = eye.Add<CameraShake>();
    shake.Shake(0.2f, 0.1f);
    Stage.Frame();
    EXPECT_NE(eye.LocalPosition(), Vec3());
    // The second shake starts while the eye is still displaced. It has to swing around the
    // original place; taking the displaced one as its rest would leave the eye off zero
    // afterwards.
    shake.Shake(0.2f, 0.1f);
    Stage.Frame();
    EXPECT_LE(eye.LocalPosition().Length(), 0.1f);
    Stage.Run(0.3);
    EXPECT_EQ(eye.LocalPosition(), Vec3());
}

}
}

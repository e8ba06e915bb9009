/*
 * Checks what a camera in space shows, by painting a small world and reading single pixels back or
 * by asking Screen where a point lands. The expected numbers follow from the view SpaceStage sets
 * up: 200 by 150 pixels, with 75 pixels to a unit at distance 1 and fewer farther away. Picture
 * rows count from the top and PixelsOf counts from the bottom, so the middle of the view is row 75
 * in one and 225 in the other. The test of a resting view goes through Renderer instead of Shot,
 * as it is about frames that follow each other.
 */
#include "platform/draw/picture_store.h"
#include "platform/draw/renderer.h"
#include "platform/ui/graphic.h"
#include "tests/platform/space_stage.h"
#include "tests/support/print.h"

#include <SDL.h>
#include <gmock/gmock.h>

namespace Qor::Platform {
namespace {

TEST_F(SpaceStage, NearerFacesCoverFartherOnesWhateverTheirOrder) {
    AddFace({-1, -1, 2}, {1, -1, 2}, {1, 1, 2}, {-1, 1, 2}, red);
    AddFace({-9, -9, 4}, {9, -9, 4}, {9, 9, 4}, {-9, 9, 4}, blue);
    auto picture = Shot(World);
    EXPECT_EQ(picture.At(100, 75), red);                                    // half as high as the view, which has 75 pixels of a unit at 1
    // The red face reaches 1 / 2 * 75 = 37.5 pixels from the middle, so 36 is still inside it and
    // 39 is past it.
    EXPECT_EQ(picture.At(100, 75 - 36), red);
    EXPECT_EQ(picture.At(100, 75 - 39), blue);
    EXPECT_NE(picture.At(100, 160), blue);                                  // below the view
}

// A floor that goes on behind the camera still fills the lower half of the view.
TEST_F(SpaceStage, WhatReachesBehindTheCameraIsCut) {
    // Row 79 meets the floor about 75 / 4.5 = 17 units away. The floor ends at 900, before the fog
    // starts at 1000, so its red stays unmixed, and above the horizon only the fog's green is
    // left.
    AddFace({-50, -1, -30}, {50, -1, -30}, {50, -1, 900}, {-50, -1, 900}, red);
    auto picture = Shot(World);
    for (int x : {1, 100, 198}) {
        EXPECT_EQ(picture.At(x, 149), red);
        EXPECT_EQ(picture.At(x, 79), red);
        EXPECT_EQ(picture.At(x, 70), green);
    }
}

TEST_F(SpaceStage, CanvasObjectsStandInItInTheirOwnSize) {
    auto& board = World.Root.AddChild("Board");
    board.SetLayer(Layer::Heroes);
    board.SetLocalScale(Vec3(1, 1, 1) * CanvasUnit);
    board.SetSize({100, 60});
    Camera.SetLocalPosition({3, 4, 5});
    Camera.SetLocalRotation(Quat::Euler({20, 30, 0}));
    board.SetRotation(Camera.Rotation());
    // Turned like the camera and set at its canvas distance, the board must measure as on a flat
    // canvas: 100 by 60 units times the screen's scale.
    board.SetPosition(Camera.Position() + Camera.Forward() * Eye.CanvasDistance());
    auto pixel = [&](Vec2 corner) { return World.The<Screen>().PixelsOf(board.Layer(), board.ToWorld(corner)); };
    float scale = World.The<Screen>().Scale();
    EXPECT_NEAR((pixel({0, 0}) - Vec2{100, 225}).Length(), 0, 0.01);
    EXPECT_NEAR((pixel({50, 30}) - pixel({-50, -30}) - Vec2{100, 60} * scale).Length(), 0, 0.01);
}

// A white light that the camera all but touches is white, wherever it is seen at all.
TEST_F(SpaceStage, NothingForeignIsSeenInWhatTheCameraPasses) {
    auto& light = World.Root.AddChild("Light");
    light.SetLayer(Layer::World);
    light.SetLocalScale(Vec3(1, 1, 1) * CanvasUnit);
    light.SetSize({380, 380});
    light.Add<Image>().Sprite = "Glow";
    World.The<PictureStore>().PaintUnknown = [](std::string_view, int width, int height, float scale) {
        Painter painter(width, height, scale);
        Vec2 middle = painter.Size() * 0.5f;
        painter.Fill(Path::Ellipse(middle, middle), Ink::Glow(Faded(white, 0.8f), Faded(white, 0)));
        return painter.Finish();
    };
    Camera.SetLocalRotation(Quat::Euler({3, 1, 0}));
    // With black behind it, white light can only give grays, whatever its strength.
    Eye.Fog = {0, 0, 0, 1};
    int colored = 0;
    for (float z : {0.11f, 0.3f, 0.37f, 0.45f}) {
        light.SetLocalPosition({-2.2f, 0.5f, z});
        auto picture = Shot(World);
        for (int y = 0; y < 150; y += 5)
            for (int x = 0; x < 200; x += 5) {
                auto [r, g, b, a] = picture.At(x, y);
                // The comparison binds tighter than +=, so this counts pixels whose channels
                // differ and does not sum the differences.
                colored += std::abs(r - b) + std::abs(r - g) > 0.05f;
            }
    }
    EXPECT_EQ(colored, 0);
}

TEST_F(SpaceStage, TheLatestCameraThatIsOnCounts) {
    auto& screen = World.The<Screen>();
    Vec2 before = screen.PixelsOf(Layer::World, {1, 0, 2});
    auto& second = World.Root.AddChild("Second");
    second.Add<SpaceCamera>();
    EXPECT_NE(screen.PixelsOf(Layer::World, {1, 0, 2}), before);
    second.SetActive(false);
    EXPECT_EQ(screen.PixelsOf(Layer::World, {1, 0, 2}), before);
    Camera.Destroy();
    // The second camera is still off, so none is left and the point's X and Y come back
    // unprojected.
    EXPECT_EQ(screen.PixelsOf(Layer::World, {1, 0, 2}), Vec2(1, 0));
}

// Nothing is painted anew for a moment, but no change is missed for long.
TEST_F(SpaceStage, ARestingViewIsKeptForAMoment) {
    Vec2 size = World.The<Screen>().Pixels();
    auto* surface = SDL_CreateRGBSurfaceWithFormat(0, int(size.X), int(size.Y), 32, SDL_PIXELFORMAT_RGBA32);
    auto* display = SDL_CreateSoftwareRenderer(surface);
    {
        // The block ends the Renderer before the SDL renderer it draws with is destroyed, and the
        // surface below that goes last.
        Renderer renderer(World, display);
        auto redAfter = [&](double seconds) {
            World.Frame(seconds);
            renderer.Draw();
            // SDL may queue drawing commands, so they are carried out before the surface's bytes
            // are read.
            SDL_RenderFlush(display);
            // RGBA32 puts red in the first of four bytes, and a row is pitch bytes long. This is
            // the middle of the view.
            return static_cast<const uint8_t*>(surface->pixels)[75 * surface->pitch + 100 * 4] == 255;
        };
        AddFace({-9, -9, 4}, {9, -9, 4}, {9, 9, 4}, {-9, 9, 4}, blue);
        for (int i = 0; i < 3; i++) EXPECT_FALSE(redAfter(0.01));
        AddFace({-1, -1, 2}, {1, -1, 2}, {1, 1, 2}, {-1, 1, 2}, red);
        EXPECT_FALSE(redAfter(0.01));
        EXPECT_TRUE(redAfter(0.1));
        Camera.SetLocalPosition({0, 0, 3});                                 // past the red one
        // A moved camera shows at once, though a face added just as long before a frame did not.
        EXPECT_FALSE(redAfter(0.01));
    }
    SDL_DestroyRenderer(display);
    SDL_FreeSurface(surface);
}

TEST_F(SpaceStage, WhatIsBrightShinesAroundItself) {
    Eye.Fog = {0.2f, 0.2f, 0.2f, 1};
    AddFace({-0.5f, -0.5f, 2}, {0.5f, -0.5f, 2}, {0.5f, 0.5f, 2}, {-0.5f, 0.5f, 2}, {1, 1, 1, 1});
    // The edge lies at 100 + 0.5 / 2 * 75 = 118.75. Each call paints again, so the second one sees
    // the changed Glow.
    auto besideIt = [&] { return Shot(World).At(125, 75).R; };              // six pixels from its edge
    float before = besideIt();
    Eye.Glow = 1;
    EXPECT_GT(besideIt(), before + 0.05f);
    EXPECT_NEAR(Shot(World).At(10, 10).R, before, 0.02f);
}

}
}

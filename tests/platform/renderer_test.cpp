/*
 * Draws a world into a bitmap and checks single pixels for place, scale, order, masks, opacity,
 * blur and text. Box() builds coloured panels and Shot(World) gives the picture, so a test sets up
 * a tree, takes a shot, and may change something and take another. Touches and world positions
 * count y upwards from the lower edge, pixels downwards from the upper one. Further tests read
 * pictures from files and open a Window, which gets its input from the SDL event queue.
 */
#include "platform/draw/focus.h"
#include "platform/draw/picture_store.h"
#include "platform/draw/renderer.h"
#include "platform/draw/window.h"
#include "platform/ui/button.h"
#include "platform/ui/text.h"
#include "platform/ui/ui.h"
#include "tests/platform/colors.h"

#include <SDL.h>
#include <gmock/gmock.h>

namespace Qor::Platform {
namespace {

struct Drawing : testing::Test {
    Drawing() { AddInterface(World); }
    Object& Box(Object& parent, Rect rect, Color color) {                   // in canvas units from the upper left corner
        auto& box = parent.AddChild("Box");
        // The anchor is the parent's upper left corner and y goes up, so the middle of the
        // rectangle gets a negative y: {{100, 50}, {40, 20}} gives (120, -60).
        box.SetRectangle({0, 1}, {0, 1}, {0.5f, 0.5f}, Vec2{rect.Center().X, -rect.Center().Y}, rect.Size);
        auto& panel = box.Add<Panel>();
        panel.Top = panel.Bottom = color;
        return box;
    }
    // Must stand before Canvas, whose initializer uses it. Both members hide the types of the same
    // name, so those are written with Platform:: in the tests.
    Platform::World World;
    Object& Canvas = World.Root.AddChild("Canvas");
};

// Twice the pixels show the same, at twice the size and in the middle of a wide display.
TEST_F(Drawing, FollowsTheCanvasOnEveryDisplay) {
    Canvas.Add<Platform::Canvas>();
    auto& box = Box(Canvas, {{100, 50}, {40, 20}}, red);
    Box(box, {{0, 0}, {10, 20}}, blue);
    struct Case {
        Vec2 Display, Corner;
        float Scale;
    };
    // The smaller ratio decides the scale: 1180 / 590 = 2 is less than 2000 / 885. On the wide
    // display the canvas starts at (1600 - 590) / 2 = 505, so 100 becomes 605.
    for (auto [display, corner, scale] :
         {Case{{590, 885}, {100, 50}, 1}, Case{{1180, 2000}, {200, 100}, 2}, Case{{1600, 885}, {605, 50}, 1}}) {
        World.The<Screen>().Resize(display);
        auto shot = Shot(World);
        int x = int(corner.X), y = int(corner.Y), width = int(40 * scale), height = int(20 * scale);
        EXPECT_EQ(shot.Width, int(display.X));
        EXPECT_EQ(shot.At(x, y), blue) << display.X;
        EXPECT_EQ(shot.At(x + width - 1, y + height - 1), red) << display.X;
        for (auto [dx, dy] : {std::pair(-1, 0), {0, -1}, {width, 0}, {0, height}})
            EXPECT_LT(shot.At(x + dx, y + dy).R + shot.At(x + dx, y + dy).B, 0.5f) << display.X;
    }
}

TEST_F(Drawing, OrderMasksAndOpacity) {
    // No Canvas component fits it to the display here, so size and position are set by hand. With
    // its middle at half its size the lower left corner lies at the origin, and a unit is a pixel.
    Canvas.SetSize({590, 885});
    Canvas.SetPosition({295, 442.5f});
    auto& window = Box(Canvas, {{0, 0}, {50, 50}}, {0, 0, 0, 1});
    window.Add<Mask>();
    auto& half = Box(window, {{40, 0}, {30, 10}}, red);                     // sticks out
    half.Add<VisibilityGroup>().Alpha = 0.5f;
    auto& above = Box(Canvas, {{0, 20}, {50, 10}}, red);
    above.Add<DrawingLayer>().SortingLayer = "Foreground";
    Box(Canvas, {{0, 20}, {50, 10}}, blue);                                 // later in the order, but of the default layer
    auto& hidden = Box(Canvas, {{0, 40}, {50, 10}}, blue);
    hidden.SetLayer(Layer::Offscreen);
    auto shot = Shot(World);
    EXPECT_NEAR(shot.At(45, 5).R, 0.5f, 0.01f);
    EXPECT_LT(shot.At(55, 5).R, 0.1f);
    EXPECT_EQ(shot.At(5, 25), red);
    EXPECT_EQ(shot.At(5, 45), (Color{0, 0, 0, 1}));
}

TEST_F(Drawing, PosesMoveWhatIsSeenAndNothingElse) {
    Canvas.SetSize({590, 885});
    Canvas.SetPosition({295, 442.5f});
    auto& box = Box(Canvas, {{100, 100}, {20, 20}}, red);
    Vec3 before = box.Position();
    // The middle goes from 110 to 160 and the box doubles to 140 - 180, so 141 is covered and 110
    // is free. Half the opacity gives 0.5 of red, and the ground adds a little.
    box.Pose = std::make_unique<Pose>(Pose{{50, 0}, 2, 0.5f, 90});
    auto shot = Shot(World);
    EXPECT_NEAR(shot.At(160, 110).R, 0.52f, 0.02f);
    EXPECT_NEAR(shot.At(141, 110).R, 0.52f, 0.02f);
    EXPECT_LT(shot.At(110, 110).R, 0.1f);
    EXPECT_EQ(box.Position(), before);
}

// A hero's card that can't serve: its ground, picture and name.
TEST_F(Drawing, GrayTakesTheColoursFromAllBelow) {
    Canvas.SetSize({590, 885});
    Canvas.SetPosition({295, 442.5f});
    // Shows through in the card's round corners, where another ground might be counted as
    // coloured.
    Box(Canvas, {{0, 0}, {590, 885}}, {0, 0, 0, 1});
    auto& card = Box(Canvas, {{100, 100}, {100, 120}}, red);
    card.Add<VisibilityGroup>();
    card.TryGet<Panel>()->Radius = 10;
    Box(card, {{10, 10}, {80, 80}}, blue).Add<Image>().Sprite = "Brakka";
    World.The<PictureStore>().Add("Brakka", Bitmap{1, 1, {255, 200, 0, 255}});
    auto& name = Box(card, {{0, 90}, {100, 30}}, {0, 0, 0, 0}).Add<Text>();
    name.SetText("<color=#f00>Brakka</color>");
    name.Outline = true;
    auto colourful = [&] {
        auto shot = Shot(World);
        int count = 0;
        for (int y = 100; y < 220; y++)
            for (int x = 100; x < 200; x++) count += std::abs(shot.At(x, y).R - shot.At(x, y).B) > 0.01f;
        return count;
    };
    // The picture has 80 x 80 = 6400 pixels, so more than 8000 means that the card's red ground
    // counts too.
    EXPECT_GT(colourful(), 8000);
    card.TryGet<VisibilityGroup>()->Gray = true;
    EXPECT_EQ(colourful(), 0);
}

// A short bar is a part of the round end, not a cut.
TEST_F(Drawing, BarsEndAsRoundAsTheyBegin) {
    Canvas.SetSize({590, 885});
    Canvas.SetPosition({295, 442.5f});
    auto& bar = Box(Canvas, {{100, 100}, {200, 20}}, red);
    bar.TryGet<Panel>()->Radius = 10;
    auto& image = bar.Add<Image>();
    auto rows = [&](float fill) {                                           // how far each row reaches
        image.SetFill(fill);
        auto shot = Shot(World);
        std::vector<int> ends;
        for (int y : {100, 110, 119}) {
            int end = 320;
            while (end > 100 && shot.At(end - 1, y).R < 0.5f) end--;
            ends.push_back(end - 100);
        }
        return ends;
    };
    using ::testing::AllOf, ::testing::ElementsAre, ::testing::Ge, ::testing::Le;
    // At half, the bar ends at 100 and the middle of its round end is at 90. The outer rows lie
    // 9.5 above or below that middle and reach sqrt(100 - 90.25) = 3.1 further, to about 93.
    EXPECT_THAT(rows(0.5f), ElementsAre(AllOf(Ge(90), Le(96)), 100, AllOf(Ge(90), Le(96))));
    // With a width of 10 the round end has its middle at 0, so the outer rows would end at 3.1,
    // before the bar's own round start at 6.9. A straight cut would leave them coloured up to 10.
    EXPECT_THAT(rows(0.05f), ElementsAre(0, 10, 0));
    EXPECT_THAT(rows(0), ElementsAre(0, 0, 0));
}

TEST_F(Drawing, AVeilIsOpenAroundWhatItPointsAt) {
    Canvas.SetSize({590, 885});
    Canvas.SetPosition({295, 442.5f});
    auto& chest = Box(Canvas, {{100, 100}, {100, 60}}, red);
    chest.TryGet<Panel>()->Radius = 20;
    int clicks = 0;
    chest.Add<Button>().OnClick.Add([&] { clicks++; });
    auto& key = Box(Canvas, {{150, 140}, {200, 40}}, blue);                 // it reaches over the chest
    auto& veil = Box(Canvas, {{0, 0}, {590, 885}}, {0, 0, 0, 1});
    // Both get an opening in their own shape: (300, 130) lies within a rectangle around the two
    // and is still covered.
    veil.Add<Hole>().Around = {key, chest};
    auto tap = [&] {
        auto& input = World.The<Input>();
        for (double seen = 0; seen < 0.5; seen += 0.02) World.Frame(0.02);
        input.Press({150, 885 - 130});
        input.Release({150, 885 - 130});
        World.Frame(0.02);
        return clicks;
    };
    auto shot = Shot(World);
    EXPECT_EQ(shot.At(150, 130), red);
    EXPECT_EQ(shot.At(101, 101), (Color{0, 0, 0, 1}));                      // its round corner
    EXPECT_EQ(shot.At(150, 95), (Color{0, 0, 0, 1}));
    EXPECT_EQ(shot.At(300, 160), blue);
    EXPECT_EQ(shot.At(300, 130), (Color{0, 0, 0, 1}));                      // beside both
    EXPECT_EQ(tap(), 1);
    chest.SetActive(false);
    EXPECT_EQ(Shot(World).At(150, 130), (Color{0, 0, 0, 1}));
    chest.SetActive(true);
    veil.TryGet<Hole>()->Around = {};
    // The chest is active again and clicks is a running sum, so a 1 here means that the veil
    // without openings has caught the touch.
    EXPECT_EQ(tap(), 1);
}

TEST_F(Drawing, PicturesOfLessDetailFillTheSamePlace) {
    Canvas.SetSize({590, 885});
    Canvas.SetPosition({295, 442.5f});
    Box(Canvas, {{100, 100}, {100, 60}}, {0, 0, 0, 0}).Add<Image>().Sprite = "Illustration";
    World.The<PictureStore>().Add("Illustration", Bitmap{1, 1, {255, 0, 0, 255}});
    auto edges = [&](float detail) {
        World.The<PictureStore>().Detail = detail;
        auto shot = Shot(World);
        // The pixel at (0, 0) stands for the bare ground. 99 is just outside the picture, the
        // other two are just inside opposite corners.
        return std::array{shot.At(99, 130) == shot.At(0, 0), shot.At(101, 102) == shot.At(0, 0), shot.At(198, 157) == shot.At(0, 0)};
    };
    EXPECT_EQ(edges(0.5f), (std::array{true, false, false}));
    EXPECT_EQ(edges(0.5f), edges(1));
}

// What a list hides above or below fades out there, and the ground comes through.
TEST_F(Drawing, ListsFadeWhereTheyGoOn) {
    Canvas.SetSize({590, 885});
    Canvas.SetPosition({295, 442.5f});
    Box(Canvas, {{0, 0}, {590, 885}}, blue);
    auto& list = Box(Canvas, {{100, 100}, {100, 200}}, {0, 0, 0, 0});
    list.Add<Mask>().Fade = 20;
    auto& content = Box(list, {{0, 0}, {100, 400}}, red);
    auto edges = [&] {
        auto shot = Shot(World);
        EXPECT_EQ(shot.At(150, 200), red);
        EXPECT_EQ(shot.At(150, 99), blue);
        return std::pair(shot.At(150, 101).R, shot.At(150, 298).R);
    };
    auto start = edges();
    EXPECT_EQ(start.first, 1);
    EXPECT_LT(start.second, 0.2f);
    // The content is 400 high in a list of 200, so moving it up by 200 shows its end. Now the
    // upper edge hides something and fades, and the lower one is clear.
    content.Slide(content.AnchoredPosition() + Vec2{0, 200});
    auto end = edges();
    EXPECT_LT(end.first, 0.2f);
    EXPECT_EQ(end.second, 1);
}

TEST_F(Drawing, WhatLiesBelowDialogsCanBeBlurred) {
    Canvas.SetSize({590, 885});
    Canvas.SetPosition({295, 442.5f});
    Box(Canvas, {{0, 0}, {100, 200}}, red);
    Box(Canvas, {{100, 0}, {100, 200}}, blue);
    auto& dialog = Box(Canvas, {{50, 150}, {100, 50}}, {0, 1, 0, 1});
    dialog.SetLayer(Layer::UIDialog);
    for (float blur : {0.0f, 1.0f}) {
        World.The<Focus>().Blur = blur;
        auto shot = Shot(World);
        // 97 is on the red side, 3 pixels from the blue box, so blue gets there only by blurring.
        EXPECT_EQ(shot.At(97, 80).B > 0.2f, blur > 0);
        EXPECT_GT(shot.At(20, 80).R, 0.95f) << "far from the edge";
        EXPECT_EQ(shot.At(51, 160), (Color{0, 1, 0, 1}));
        EXPECT_LT(shot.At(48, 160).G, 0.01f) << "the dialog itself is sharp";
    }
}

TEST_F(Drawing, WordsStandInTheMiddleOfTheirLine) {
    Canvas.SetSize({590, 885});
    Canvas.SetPosition({295, 442.5f});
    auto& line = Box(Canvas, {{0, 0}, {200, 60}}, {0, 0, 0, 1});
    auto& text = line.Add<Text>();
    text.SetText("H<color=#f00>I</color>");
    text.SetStyle({{40, true}, Dock::Center | Dock::Middle, 1});
    auto shot = Shot(World);
    // Starts inside out, so that the first pixel found sets all four. With none found, top +
    // bottom would be 60 and pass, but the height would be -59 and fail.
    int top = 60, bottom = 0, left = 200, right = 0;
    bool colored = false;
    for (int y = 0; y < 60; y++)
        for (int x = 0; x < 200; x++)
            if (auto color = shot.At(x, y); color.R > 0.9f) {
                top = std::min(top, y), bottom = std::max(bottom, y), left = std::min(left, x), right = std::max(right, x);
                colored |= color.G < 0.05f;
            }
    EXPECT_NEAR(top + bottom, 59, 2);
    EXPECT_NEAR(left + right, 199, 4);
    EXPECT_NEAR(bottom - top + 1, 40 * CapitalHeight, 1.5f);
    EXPECT_TRUE(colored);
}

// What is shown smaller is as sharp as what is small; what a clip has enlarged is painted anew when it has come to rest.
TEST_F(Drawing, ScaledThingsArePaintedInTheSizeInWhichTheyAreSeen) {
    Canvas.SetSize({590, 885});
    Canvas.SetPosition({295, 442.5f});
    auto name = [&](float x, float scale) -> Object& {
        auto& box = Box(Canvas, {{x, 100}, {0, 0}}, {0, 0, 0, 0});
        box.SetLocalScale({scale, scale, 1});
        auto& text = Box(box, {{0, 0}, {100 / scale, 40 / scale}}, {0, 0, 0, 0}).Add<Text>();
        // Font and box are divided by the scale, so both names are seen at the same size: at 0.5 a
        // font of 40 is seen as 20.
        text.SetStyle({{20 / scale}, Dock::Left | Dock::Top, 1});
        text.SetText("Brakka");
        return box;
    };
    auto isAlike = [](const Bitmap& shot) {
        for (int y = 90; y < 150; y++)
            for (int x = 0; x < 100; x++)
                if (!(shot.At(100 + x, y) == shot.At(300 + x, y))) return false;
        return true;
    };
    name(100, 1);
    auto& other = name(300, 0.5f);
    EXPECT_TRUE(isAlike(Shot(World)));

    // 0.4 * 1.25 is 0.5 again, but part of it now comes from the pose. The first draw still
    // differs; after some draws without a change the text is painted anew, which is why one
    // Renderer is kept over all of them.
    other.SetLocalScale({0.4f, 0.4f, 1});
    other.Pose = std::make_unique<Pose>(Pose{.Scale = 1.25f});
    std::unique_ptr<SDL_Surface, decltype(&SDL_FreeSurface)> surface(
        SDL_CreateRGBSurfaceWithFormat(0, 590, 885, 32, SDL_PIXELFORMAT_RGBA32), &SDL_FreeSurface);
    // Declared after the surface, so it is destroyed before the pixels it draws into.
    std::unique_ptr<SDL_Renderer, decltype(&SDL_DestroyRenderer)> display(SDL_CreateSoftwareRenderer(surface.get()), &SDL_DestroyRenderer);
    Renderer renderer(World, display.get());
    auto draw = [&] {
        renderer.Draw();
        // SDL may gather drawing commands; the flush carries them out before the surface is read.
        SDL_RenderFlush(display.get());
        auto* pixels = static_cast<uint8_t*>(surface->pixels);
        return Bitmap{590, 885, {pixels, pixels + 590 * 885 * 4}};
    };
    EXPECT_FALSE(isAlike(draw()));
    for (int frame = 0; frame < 10; frame++) draw();
    EXPECT_TRUE(isAlike(draw()));
}

TEST(PicturesFromOutside, AreReadOnlyWhenTheirHeadSaysThatTheyFit) {
    std::string huge = Bitmap{1, 1, {1, 2, 3, 255}}.ToPng();
    // In a PNG width and height stand at byte 16, after the signature and the length and name of
    // the first chunk. The count of 8 is given because the literal holds zero bytes, which would
    // otherwise end it.
    huge.replace(16, 8, "\x00\x00\x7f\xff\x00\x00\x7f\xff", 8);
    std::string jpeg = "\xff\xd8\xff\xe0", frame = "\xff\xc2";
    jpeg += std::string("\x00\x04  ", 4) + frame + std::string("\x00\x11\x08\xff\xff\xff\xff\x03 ", 9);
    struct Case { std::string File, Why; };
    // The last file ends after the length of its frame segment and before the size, which then
    // reads as 0 x 0.
    const Case cases[] = {
        {"no picture", "neither"},
        {std::string("\x0a\x05\x01\x08\x00\x00\x00\x00\xff\x7f\xff\x7f", 12), "neither"},       // of a kind that nobody sends
        {huge, "32767 x 32767"},
        {jpeg, "65535 x 65535"},
        {jpeg.substr(0, 12), "0 x 0"},
    };
    for (auto& [file, why] : cases) {
        try {
            DecodePicture(file);
            ADD_FAILURE() << why;
        } catch (const std::invalid_argument& error) {
            EXPECT_NE(std::string_view(error.what()).find(why), std::string_view::npos) << error.what();
        }
    }
}

TEST_F(Drawing, PicturesFromFilesLieWholeOrFillTheirPlace) {
    Bitmap file{2, 1, {255, 0, 0, 255, 0, 0, 255, 255}};
    auto& store = World.The<PictureStore>();
    EXPECT_EQ(DecodePicture(file.ToPng()), file);
    store.Add("Gem", file);
    // The picture of 2 x 1 becomes 40 x 20 and lies in rows 10 to 29, so row 5 stays empty. The
    // same file under the other name covers row 5 too.
    auto picture = store.Paint("Gem", 40, 40, 1);                           // whole, in the middle
    EXPECT_EQ(picture.At(2, 20), red);
    EXPECT_EQ(picture.At(37, 20), blue);
    EXPECT_EQ(picture.At(20, 5).A, 0);
    store.Add("GemIllustration", file);                                     // filled
    EXPECT_EQ(store.Paint("GemIllustration", 40, 40, 1).At(20, 5).A, 1);
}

TEST_F(Drawing, AWindowHandsOnTouchesAndItsSize) {
    // SDL reads the variable when video starts, so it is set before the Window is made. It holds
    // for the whole process, so the next test sets its own.
    setenv("SDL_VIDEODRIVER", "dummy", 1);
    Window window(World, "Test", {590, 885});
    Canvas.Add<Platform::Canvas>();
    auto& button = Box(Canvas, {{100, 100}, {100, 50}}, red).Add<Button>();
    int clicks = 0;
    button.OnClick.Add([&] { clicks++; });
    for (double seen = 0; seen < 0.4; seen += 0.02) World.Frame(0.02);
    float scale = World.The<Screen>().Scale();                              // the display is lower than the window wanted to be
    for (auto type : {SDL_MOUSEBUTTONDOWN, SDL_MOUSEBUTTONUP}) {
        SDL_Event event{};
        // The type is the first field of each member of the SDL_Event union, so filling button
        // sets the type of the event too. The point is the middle of the button in display pixels.
        event.button = {.type = uint32_t(type), .button = SDL_BUTTON_LEFT, .x = int(150 * scale), .y = int(125 * scale)};
        SDL_PushEvent(&event);
    }
    SDL_Event close{}, quit{SDL_QUIT};
    close.window = {.type = SDL_WINDOWEVENT, .event = SDL_WINDOWEVENT_CLOSE};
    int closes = 0;
    window.OnClose.Add([&] { closes++; });
    SDL_PushEvent(&close);
    World.Frame(0.02);
    EXPECT_EQ(clicks, 1);
    EXPECT_EQ(closes, 1);
    EXPECT_FALSE(window.Closed());                                          // the game may ask first
    SDL_PushEvent(&quit);
    World.Frame(0.02);
    EXPECT_TRUE(window.Closed());
}

TEST_F(Drawing, AWindowThatNobodyCanSeeDoesNotOpen) {
    setenv("SDL_VIDEODRIVER", "offscreen", 1);
    EXPECT_THROW(Window(World, "Test", {590, 885}), std::runtime_error);
}

}
}

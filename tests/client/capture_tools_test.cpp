/*
 * Runs the two capture tools in a small world and counts the PNG files they leave on the disk.
 * HOME points to a fresh folder during each test, so the pictures land there and the count starts
 * at nothing.
 */
#include "client/visuals/capture_tools.h"
#include "core/setting.h"
#include "platform/ui/input.h"
#include "platform/ui/screen.h"
#include "tests/support/fresh_folder.h"

#include <gtest/gtest.h>

using namespace Qor;
using namespace Qor::Client;
using namespace Qor::Platform;

namespace {

struct CaptureToolsTest : testing::Test {
    CaptureToolsTest() {
        setenv("HOME", home.c_str(), 1);
        world.The<Screen>().Resize({1024, 1536});
    }
    ~CaptureToolsTest() override { setenv("HOME", usualHome.c_str(), 1); }
    size_t Pictures(const char* folder) const {
        size_t count = 0;
        for (auto& file : std::filesystem::recursive_directory_iterator(home))
            count += file.path().extension() == ".png" && file.path().parent_path().filename() == folder;
        return count;
    }
    // Read before the constructor's body overwrites HOME, so the destructor can put the old value
    // back.
    std::string usualHome = Setting("HOME");
    FreshFolder home;
    World world;
};

TEST_F(CaptureToolsTest, AnimatedPicturesAreTakenFrameByFrame) {
    auto& tool = world.Root.AddChild("a").Add<CAptureGif>();
    tool.noOfFrames = 2;
    // Twice as many frames as noOfFrames asks for, to show that the tool stops at two.
    for (int i = 0; i < 4; i++) world.Frame(1);
    EXPECT_EQ(Pictures("PNGsForGIF"), 2u);
    EXPECT_FLOAT_EQ(world.Time.Delta, 1 / 60.f);
}

TEST_F(CaptureToolsTest, TheSpaceKeyBeginsAndEndsAFilm) {
    world.The<Input>();
    world.Root.AddChild("a").Add<videoCaptureC>();
    auto press = [&] {
        world.The<Input>().PressKey(Key::Space);
        world.The<Input>().ReleaseKey(Key::Space);
        world.Frame(1);
    };
    press();
    world.Frame(1);
    press();
    // Four frames have run by now, two of them with a key press; the film holds two pictures.
    world.Frame(1);
    EXPECT_EQ(Pictures("PNGsForVideo"), 2u);
}

}

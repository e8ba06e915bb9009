/*
 * Checks how a chip's name and native width give a limit on the pixels drawn, and how memory sets
 * the detail of pictures.
 */
#include "client/shell/display_limit.h"
#include "tests/support/log_lines.h"

#include <gtest/gtest.h>

namespace Qor::Client {

TEST(DisplayLimit, SlowChipsFillFewerPixels) {
    LogLines log;
    // A limit of 0 leaves the native size alone. The full model decides: Mali-T760 gets 1080, its
    // MP8 variant 1600, and a bare "Mali" none.
    struct {
        const char* Graphics;
        int32_t Native, Limit;
    } cases[] = {
        {"Adreno (TM) 330", 1080, 0}, {"Adreno (TM) 306", 1440, 720},  {"Adreno (TM) 640", 1440, 0},   {"Mali-T760", 2560, 1080},
        {"Mali-T760 MP8", 2560, 1600}, {"Mali-G72", 1440, 720},        {"PowerVR Rogue Han", 1440, 1080}, {"PowerVR SGX 6250", 1440, 0},
        {"Vivante GC", 1440, 720},     {"Intel(R) HD Graphics BayTrail", 1440, 900}, {"llvmpipe", 4000, 0}, {"Mali", 4000, 0}, {"", 1080, 0}};
    for (auto& test : cases) EXPECT_EQ(HorizontalLimit(test.Graphics, test.Native), test.Limit) << test.Graphics;
}

TEST(DisplayLimit, LittleMemoryHalvesPictures) {
    // The border itself, 512, still counts as little memory.
    EXPECT_EQ(PictureDetail(512), 0.5f);
    EXPECT_EQ(PictureDetail(513), 1);
}

}

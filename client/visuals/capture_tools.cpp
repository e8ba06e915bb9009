/*
 * Saves numbered PNG pictures of the running game in the Documents folder: a fixed number of them
 * from waking on, or one per frame while a key press has switched it on. Both ways wait for the
 * end of the frame before they take a picture, and both set the world's capture rate.
 */
#include "client/visuals/capture_tools.h"

#include "core/log.h"
#include "core/setting.h"
#include "platform/draw/renderer.h"
#include "platform/scene/world.h"
#include "platform/storage/files.h"
#include "platform/ui/input.h"

namespace Qor::Client {

using namespace Platform;

static void WriteShot(const Bitmap& shot, const std::string& start, int32_t number) {
    auto documents = DataFolder("qor") / "Documents";                       // where people find it
    ReplaceFile(documents / Format("{0}{1}.png", start, number), shot.ToPng());
}

void CAptureGif::Awake() {
    ClientLog.Debug("Starting Screenshot Capture! FrameCount: {0}", World().Time.Frame);
    World().Time.CaptureRate = 60;
    if (stuffToRender) stuffToRender->SetActive(false);
    Coroutines().Start("Capture", Capture());
}

Routine CAptureGif::Capture() {
    for (int32_t i = 0; i < noOfFrames; i++) {
        co_yield EndOfFrame();
        if (stuffToRender) stuffToRender->SetActive(true);
        // File numbers begin at 1, though the log counts from 0: the defaults give
        // PNGsForGIF/Capture_1.png first.
        WriteShot(Shot(World(), ScreenshotWidth), ScreenshotDir + "/" + ScreenshotPrefix, i + 1);
        ClientLog.Debug("Screenshot Captured! Frame: {0}, FrameCount: {1}", i, World().Time.Frame);
    }
}

void videoCaptureC::Update() {
    if (World().The<Input>().WasReleased(Key::Space)) capture = !capture;
    // Each frame starts a routine of its own that ends after one picture.
    if (capture) Run(CaptureFrame());
}

Routine videoCaptureC::CaptureFrame() {
    co_yield EndOfFrame();
    WriteShot(Shot(World()), OutputPrefix, frameCount++);
}

}

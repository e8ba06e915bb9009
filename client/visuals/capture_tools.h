#pragma once

#include "platform/scene/object.h"
#include "platform/scene/world.h"

#include <string>

namespace Qor::Client {

// For developers: writes what the next frames look like, as pictures.
class CAptureGif : public Platform::Component {
public:
    int32_t ScreenshotWidth = 512;
    std::string ScreenshotDir = "PNGsForGIF", ScreenshotPrefix = "Capture_";
    int32_t noOfFrames = 60;
    Platform::Ref<Platform::Object> stuffToRender;                          // appears with the first picture
    void Awake() override;
private:
    Routine Capture();
};

// The same in full size, for as long as it is told to: the space key begins and ends it.
class videoCaptureC : public Platform::Component {
public:
    std::string OutputPrefix = "PNGsForVideo/Frame_";
    bool capture = false;
    void Start() override { World().Time.CaptureRate = 30; }
    void Update() override;
private:
    Routine CaptureFrame();
    int32_t frameCount = 1;
};

}

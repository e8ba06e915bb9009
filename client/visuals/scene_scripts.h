#pragma once

#include "platform/scene/object.h"
#include "platform/scene/routines.h"
#include "platform/ui/graphic.h"

#include <string>
#include <vector>

namespace Qor::Client {

// How full the picture of its object is, for clips and code.
class SetImageFillPercentage : public Platform::Component {
public:
    float fillPercentage = 1;
    bool animate = false;                                                   // it glides there
    void OnEnable() override { progress = fillPercentage; }
    void LateUpdate() override;
private:
    float progress = 1;
};

// Colours that code asks for by number.
class ColorContainer : public Platform::Component {
public:
    std::vector<Platform::Color> Colors;
    Platform::Color GetColor(int32_t index) const;                          // beyond them the nearest
};

// Sends copies of its first child to a place, one after the other.
class coinAttract : public Platform::Component {
public:
    Platform::Vec3 target;                                                  // seen from its object
    float lifeTime = 0.6f;                                                  // seconds of each flight
    float spread = 60;                                                      // how far from the middle they start
    Platform::Running Initiate(int32_t maxParticles);                       // until the last has landed; then the object goes
private:
    Routine FlyAll(int32_t count);
};

// A streak behind something that moves: it points where that came from, and is as long as the way was.
class Trail : public Platform::Component {
public:
    std::vector<Platform::Color> colors;
    float lifeTime = 0.15f;                                                 // seconds that it remembers
    void OnEnable() override { hasMoved = false; }
    void LateUpdate() override;
private:
    Platform::Vec3 tail;
    bool hasMoved = false;
};

// Turns its object in degrees a second.
class Vx_ModelRotator : public Platform::Component {
public:
    float speedZ = 0;
    bool ResetOnEnable = false;
    float ResetRotation = 0;
    void OnEnable() override;
    void LateUpdate() override;
};

// Goes round in an ellipse.
class circularMotion : public Platform::Component {
public:
    float speed = 1, width = 0, height = 0;
    void OnEnable() override { timeCounter = 0; }
    void Update() override;
private:
    float timeCounter = 0;
};

// Rides on the edge of a bar that fills.
class FollowFillAmount : public Platform::Component {
public:
    Platform::Ref<Platform::Image> Target;
    void LateUpdate() override;
};

// For developers: writes what the next frames look like, as pictures.
class CAptureGif : public Platform::Component {
public:
    std::string ScreenshotDir = "PNGsForGIF", ScreenshotPrefix = "Capture_";
    int32_t noOfFrames = 60;
    void Start() override;
private:
    Routine Capture();
};

}

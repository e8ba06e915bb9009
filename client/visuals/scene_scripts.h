#pragma once

#include "platform/content/animator.h"
#include "platform/scene/object.h"
#include "platform/scene/routines.h"
#include "platform/ui/graphic.h"

#include <deque>
#include <optional>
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

ENUM(Easing, uint8_t, Linear, In, InHard, Out, InOut)

// Sends copies of its first child to a place, one after the other.
class coinAttract : public Platform::Component {
public:
    Platform::Vec3 target;                                                  // seen from its object
    float lifeTime = 0.6f;                                                  // seconds of each flight
    float spread = 60;                                                      // how far from the middle they start
    Easing easing = Easing::InOut;
    Platform::Ref<Platform::Object> impactFx;                               // a copy of it shows where each one lands
    void SetSideBend(const std::string& curve) { sideBend.emplace(curve, 1.0f); }          // beside the straight way, over the flight
    void SetVerticleBend(const std::string& curve) { verticleBend.emplace(curve, 1.0f); }
    Platform::Running Initiate(int32_t maxParticles);                       // until the last has landed; then the object goes
private:
    Routine FlyAll(int32_t count);
    Platform::Vec2 PlaceAt(Platform::Vec2 start, float way) const;
    void ShowImpact();
    std::optional<Platform::ClipCurve> sideBend, verticleBend;
};

// A ribbon behind a picture that moves: small copies of it lie where it has just been.
class Trail : public Platform::Component {
public:
    std::vector<Platform::Color> colors;                                    // over a copy's life; one fades away, and so does white without any
    std::vector<float> widths;                                              // the same for its size, in parts of the picture's; 1 without any
    float lifeTime = 1;                                                     // seconds
    float vertexDistance = 12;                                              // between two copies, in units
    bool emit = true;                                                       // off: what is there fades, and then the trail goes
    void LateUpdate() override;
    void OnDisable() override;
private:
    struct Point {
        double TimeCreated;
        Platform::Vec3 Position;
        Platform::Ref<Platform::Object> Copy;
    };
    void AddPoints();
    void Show(const Point& point, const Platform::Image& picture) const;
    std::deque<Point> points;                                               // the newest first
};

// Turns its object about its own axes, in degrees a second.
class Vx_ModelRotator : public Platform::Component {
public:
    float speedX = 0, speedY = 0, speedZ = 0;
    bool ResetOnEnable = false;
    Platform::Vec3 ResetRotation;
    void SetResetRotation(const std::vector<float>& degrees);               // about x, y and z
    void OnEnable() override;
    void LateUpdate() override;
};

// Always looks at the camera.
class Billboard : public Platform::Component {
public:
    void Update() override;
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

// Lets the picture of its object run on as if it had no end.
class TextureScroll : public Platform::Component {
public:
    float scrollSpeedU = 0.5f, scrollSpeedV = 0.5f;                         // to the left and downwards, in pictures a second
    void Start() override;
    void LateUpdate() override;
private:
    std::vector<Platform::Ref<Platform::Object>> tiles;                     // two beside and two above each other
};

// Leaves out what is paler than that in the picture of its object, for clips that let it appear or dissolve.
class CutoutShaderProxy : public Platform::Component {
public:
    float Cutoff = 1;                                                       // 0: the whole picture is seen; 1: only what covers fully
    void LateUpdate() override;
private:
    std::string picture;
    float shown = 0;
};

}

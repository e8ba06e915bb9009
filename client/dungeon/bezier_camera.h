#pragma once

#include "client/dungeon/bezier.h"
#include "platform/content/animator.h"
#include "platform/scene/component.h"
#include "platform/scene/routines.h"
#include "platform/scene/signal.h"

#include <functional>
#include <optional>
#include <vector>

namespace Qor::Client {

// Where the rails pass.
struct RailNode : BezierNode {
    bool IsRoom = false;                                                    // the camera stops here
    float Speed = 0;                                                        // on the way here, in units a second; 0: the camera's own
    std::function<void()> Passed;                                           // a room is passed when the camera leaves it
};

// Goes on rails from room to room, looking at the next one. A scene may have one with a travel of its own.
class BezierCamera : public Platform::Component {
public:
    float GlobalCameraSpeed = 20;                                           // where the rails name none
    float StartDistance = 2, StopDistance = 6;                              // over which it speeds up and slows down
    void SetAccelerationCurve(const std::string& curve) { acceleration.emplace(curve, 1.0f); }        // parts of its speed, over that way
    void SetDecelerationCurve(const std::string& curve) { deceleration.emplace(curve, 1.0f); }
    bool StopAtRooms = true;                                                // else it goes on to the last one

    void SetPath(std::vector<RailNode> path);                               // and stands at its beginning
    Platform::Running MoveToNextRoom();                                     // ends on arrival; at once when there is no further room
    void PlayCamera() { stopped = false; }
    void StopCamera() { stopped = true; }                                   // wherever it is, until it plays again
    void JumpToNextRoom();
    void JumpToPrevRoom();                                                  // on its way: back to where it set out
    float Progress() const { return part; }                                 // 0 to 1 on the way
    void SetPitch(std::optional<float> degrees);                            // replaces the rails' own: a little later, and eased
    Platform::Quat RotationAt(Platform::Vec3 room) const;                   // in which it will stand there in the end
    Platform::Signal<> PitchChanged;

    void LateUpdate() override;
private:
    struct Curve {                                                          // from one stop to the next
        std::vector<RailNode> Nodes;
        Bezier Rails;
    };
    Routine Travelling();
    void Go();
    void Stand(size_t curve, float place);                                  // at once, at its beginning or its end
    void Follow(float farthest);
    void Look(float farthest);
    Platform::Quat Turned(Platform::Vec3 direction, float replaced) const;  // by the pitch of its own, from 0 to 1
    float CruisingSpeed(size_t node) const;
    float Ease() const;

    std::vector<Curve> curves;
    size_t current = 0, passed = 0;                                         // curve; how many of its nodes lie behind
    float distance = 0, part = 0, speed = 0, cruising = 0;
    bool moving = false, stopped = false;
    std::optional<Platform::ClipCurve> acceleration, deceleration;
    Platform::Vec3 lookingAt;
    std::optional<float> pitch;
    double pitchSince = 0;
};

}

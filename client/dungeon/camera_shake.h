#pragma once

#include "platform/scene/component.h"
#include "platform/scene/geometry.h"
#include "platform/scene/routines.h"

#include <optional>
#include <random>

namespace Qor::Client {

// Jitters its object around the place where it rests. A clip can call it, too: "CameraShake.Shake 0.2 0.1".
class CameraShake : public Platform::Component {
public:
    void Shake(float seconds, float amount);                                // takes the place of the one before
    void OnDisable() override { Rest(); }
private:
    Routine Shaking(float seconds, float amount);
    void Rest();
    Platform::Running shaking;
    std::optional<Platform::Vec3> rest;
    std::minstd_rand random;
};

}

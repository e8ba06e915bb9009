#pragma once

#include "platform/scene/component.h"
#include "platform/scene/routines.h"
#include "platform/ui/graphic.h"

namespace Qor::Client {

// Small components of scenes and effects.
class SetImageFillPercentage : public Platform::Component {
public:
    float fillPercentage = 0;                                               // how full an icon is
};

class ColorContainer : public Platform::Component {
public:
    Platform::Color GetColor(int32_t index) const;
};

class coinAttract : public Platform::Component {
public:
    Platform::Vec3 target;
    Platform::Running Initiate(int32_t maxParticles);                       // particles fly there; ends by its clock
};

class Trail : public Platform::Component {
public:
    std::vector<Platform::Color> colors;
};

}

#pragma once

#include "platform/scene/world.h"

namespace Qor::Platform {

// Looks along its object's forward direction.
class Camera : public Component {
public:
    float OrthographicSize = 5;                                             // half the height that it sees without perspective
    static Ref<Camera> Main(const Platform::World& world) {
        auto object = world.Tagged("MainCamera");
        return object ? object->Get<Camera>() : nullptr;
    }
};

}

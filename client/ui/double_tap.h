#pragma once

#include "platform/scene/world.h"

namespace Qor::Client {

// A button may appear where the player has just touched another one. A double tap means only the first: where the second costs
// something, it has to wait until such a tap is over.
class DoubleTap {
public:
    explicit DoubleTap(const Platform::World& world) : world(world) {}
    void Begin() { begin = world.Time.Unscaled; }                           // the button appears
    bool IsOver() const { return world.Time.Unscaled - begin > 0.35; }
private:
    const Platform::World& world;
    double begin = -1;
};

}

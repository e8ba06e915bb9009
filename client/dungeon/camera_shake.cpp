/*
 * Moves its object to a random offset from its resting place each frame, and puts it back when the
 * time is over.
 */
#include "client/dungeon/camera_shake.h"

#include "platform/scene/world.h"

namespace Qor::Client {

void CameraShake::Rest() {
    shaking.Stop();
    if (rest) Owner().SetLocalPosition(*std::exchange(rest, std::nullopt));
}

void CameraShake::Shake(float seconds, float amount) {
    // The resting place must be restored before it is read again, or the last offset would become
    // part of it.
    Rest();
    if (!Owner().Active()) return;
    rest = Owner().LocalPosition();
    shaking = Run(Shaking(seconds, amount));
}

Routine CameraShake::Shaking(float seconds, float amount) {
    std::uniform_real_distribution<float> side(-1, 1);
    for (double end = Time().Now + seconds; Time().Now < end;) {
        Platform::Vec3 way(side(random), side(random), side(random));
        Owner().SetLocalPosition(*rest + way * (amount / std::max(way.Length(), 1.0f)));
        co_yield Nothing;
    }
    Rest();
}

}

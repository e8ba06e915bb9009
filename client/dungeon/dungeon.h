#pragma once

#include "client/fwd.h"
#include "platform/scene/object.h"
#include "platform/scene/routines.h"

#include <string>

namespace Qor::Client {

class BezierCamera;
class CameraShake;

// The way through a dungeon, in space: stretches of corridor one behind the other, a room in the middle of each, and the rails on
// which the camera goes from room to room.
class Dungeon : public Platform::Living {
public:
    explicit Dungeon(Platform::Object& place);
    ~Dungeon() override;

    void Build(const std::string& scene, int32_t rooms);                    // corridor and rails with enough rooms
    Platform::Object& Room(int32_t index) const;                            // from 0; its "MonsterField" and "ItemField"
    BezierCamera& Camera() const;
    Platform::Running EnterFort();                                          // the clips of camera and gate
    void Shake(float seconds, float amount);
private:
    Platform::Ref<Platform::Object> place;
};

}

#pragma once

#include "client/dungeon/bezier_camera.h"
#include "client/fwd.h"
#include "platform/scene/object.h"

#include <string>
#include <vector>

namespace Qor::Client {

// On an object of a stretch, a door for example: a clip that plays when the camera passes a node of that stretch.
class AnimatorNodeEvent : public Platform::Component {
public:
    int32_t Node = 0;                                                       // 0: as it enters, 1: as it leaves the room, 2: at the end
    std::string triggerName;
};

// The way through a dungeon, in space: stretches of corridor one behind the other, a room in the middle of each, and the rails on
// which the camera goes from room to room.
class Dungeon : public Platform::Living {
public:
    explicit Dungeon(Platform::Object& place);

    void Build(const std::string& scene, int32_t rooms);                    // corridor and rails with enough rooms
    Platform::Object& Room(int32_t index) const;                            // from 0; its "MonsterField" and "ItemField"
    BezierCamera& Camera() const { return *camera; }
    Platform::Running EnterFort();                                          // the gate opens, and the camera goes in
    void Shake(float seconds, float amount);
private:
    void MakeScene(const std::string& scene, size_t stretchCount);
    void PlaceGate();
    void MakeCamera();
    std::vector<RailNode> LayRails();
    void Pass(size_t stretch, int32_t node);
    void Enter(size_t stretch);
    void PlaceRooms();

    Platform::Object& place;
    std::vector<Platform::Ref<Platform::Object>> stretches, rooms;
    Platform::Ref<BezierCamera> camera;
};

}

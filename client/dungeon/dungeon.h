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
    void Execute();
};

// On a part of a stretch: a place through which the rails lead there, beside its two ends and the room in its middle. The events of
// that part and below it happen there.
class Node : public Platform::Component {
public:
    void SetPosition(const std::vector<float>& steps);                      // to the right, up, and from the stretch's beginning
    void SetForwardTangent(const std::vector<float>& steps);                // where they lead on to; they come from the other side
    Platform::Vec3 Position, ForwardTangent{0, 0, 4};
    float Speed = 0;                                                        // on the way here; 0: as everywhere
};

// Brings the scenes of a content bundle. Without them a dungeon is built of plain stone.
Routine OpenScenes(ClientHandler& hub, std::string bundle);

// The way through a dungeon, in space: stretches of corridor one behind the other, a room in the middle of each, and the rails on
// which the camera goes from room to room.
class Dungeon : public Platform::Living {
public:
    explicit Dungeon(Platform::Object& place);

    void Build(const std::string& sceneId, int32_t rooms);                  // corridor and rails with enough rooms
    Platform::Object& Room(int32_t index) const;                            // from 0; its "MonsterField" and "ItemField"
    BezierCamera& Camera() const { return *camera; }
    void Jump(bool ahead);                                                  // a room on or back, at once
    Platform::Running GoOn();                                               // to the next room; where a gate is in the way, it opens
    void Shake(float seconds, float amount);
private:
    void MakeScene(const std::string& id, size_t stretchCount);
    void PlaceGate();
    void MakeCamera();
    std::vector<RailNode> LayRails();
    std::vector<RailNode> RailsOf(size_t stretch);
    void Pass(size_t stretch, int32_t node);
    static void Pass(const Node& node);
    void Enter(size_t stretch);
    void PlaceRooms();

    Platform::Object& place;
    Platform::Ref<Platform::Object> scene;
    std::vector<Platform::Ref<Platform::Object>> stretches, rooms;
    Platform::Ref<BezierCamera> camera;
};

}

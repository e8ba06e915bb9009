#pragma once

#include "client/dungeon/dungeon.h"

#include <memory>
#include <random>

namespace Qor::Client {

// For whoever writes scenes: walks through one without a battle, and rests in each room as long as a fight might take. Its template's
// buttons call it.
class DungeonTester : public Platform::Component {
public:
    Platform::Running Walk(const std::string& scene, int32_t rooms);        // until it is closed, or the way has ended
    void Jump(bool ahead) { dungeon->Jump(ahead); }
    void Stop();                                                            // and on again
    void PassRooms() { dungeon->Camera().StopAtRooms = !dungeon->Camera().StopAtRooms; }
    void Close() { StopRoutines(); }
    void OnDestroy() override;
private:
    Routine Walking();
    Platform::Ref<Platform::Object> place;
    std::unique_ptr<Dungeon> dungeon;
    std::minstd_rand random;
    bool isStopped = false;
};

}

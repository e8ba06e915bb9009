/*
 * Builds a dungeon below the world's root and sends the camera from room to room, with a random
 * pause in each in place of a fight.
 */
#include "client/dungeon/dungeon_tester.h"

#include "core/log.h"
#include "platform/scene/world.h"

namespace Qor::Client {

using namespace Platform;

Running DungeonTester::Walk(const std::string& scene, int32_t rooms) {
    place = World().Root.AddChild("Dungeon");
    dungeon = std::make_unique<Dungeon>(*place);
    dungeon->Build(scene, rooms);
    return Run(Walking());
}

Routine DungeonTester::Walking() {
    ClientLog.Debug("[DungeonTester] Start dungeon transition");
    // GoOn returns an empty Running when there is no further room, which ends the walk.
    while (auto moving = dungeon->GoOn()) {
        co_yield moving.Wait();
        ClientLog.Debug("[DungeonTester] OnEnteredRoom");
        ClientLog.Debug("[DungeonTester] Spawning Monsters!");
        float fight = std::uniform_real_distribution<float>(3, 6)(random);
        co_yield WaitSeconds(fight);
        ClientLog.Debug("[DungeonTester] Monsters Killed!");
        co_yield WaitSeconds(1);
        ClientLog.Debug("[DungeonTester] Moving to next room!");
    }
    ClientLog.Debug("[DungeonTester] End of dungeon!");
}

void DungeonTester::Stop() {
    isStopped = !isStopped;
    if (isStopped) dungeon->Camera().StopCamera();
    else dungeon->Camera().PlayCamera();
}

void DungeonTester::OnDestroy() {
    // The dungeon holds a reference to place, so it goes first; place is empty if Walk was never
    // called.
    dungeon.reset();
    if (place) place->Destroy();
}

}

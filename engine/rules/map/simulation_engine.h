#pragma once

#include "core/routine.h"
#include "engine/game/rule_engine.h"

#include <functional>

namespace Qor::Engine {

// Dungeons won before can be run in an instant for a loot ticket.
class SimulationEngine : public RuleEngine {
public:
    using RuleEngine::RuleEngine;

    bool TryUnlockSimulation(const std::vector<DungeonId>& dungeons);       // by the first ticket, once one of them is won
    // Says why not, when not. The callback runs and the result is shown when the server has answered.
    bool TrySimulateDungeon(const DungeonId& dungeon, std::function<void()> callback, ScreenType exitScreen);
    Routine SimulateDungeonResponse(const Engine::SimulateDungeonResponse& action);
private:
    bool CanBeSimulated(const DungeonId& id) const;
    std::shared_ptr<InfoEvent> LootTicketsRequired(const DungeonId& dungeon, int32_t energyCost) const;
    std::shared_ptr<NormalDungeonFinishedEvent> Simulate(const DungeonData& dungeon);
};

}

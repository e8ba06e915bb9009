#pragma once

#include "core/routine.h"
#include "engine/game/rule_engine.h"

#include <functional>

namespace Qor::Engine {

// Dungeons won before can be run in an instant for a loot ticket.
class SimulationEngine : public RuleEngine {
public:
    using RuleEngine::RuleEngine;

    bool TryUnlockSimulation(const std::vector<DungeonId>& dungeons);
    bool TrySimulateDungeon(const DungeonId& dungeon, std::function<void()> callback, ScreenType exitScreen);
    Routine SimulateDungeonResponse(const Engine::SimulateDungeonResponse& action);
    int32_t DungeonLootTicketCost() const;
};

}

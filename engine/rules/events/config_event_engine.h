#pragma once

#include "core/routine.h"
#include "engine/game/rule_engine.h"

namespace Qor::Engine {

// Events that the server switches on for everybody: double experience, half energy, better chests.
class ConfigEventEngine : public RuleEngine {
public:
    using RuleEngine::RuleEngine;

    bool ConfigEventsReceived() const { return loaded; }
    Routine UpdateConfigEvents(const ConfigEventsAction& action);
    // Each is null while none is running.
    const ConfigEventData* GetActiveDoubleXpEvent() const;
    const ConfigEventData* GetActiveHalfEnergyEvent() const;
    const ConfigEventData* GetActiveFusionFrenzyEvent() const;
    const ConfigEventData* GetActiveTitanNeverHidesEvent() const;
    const ConfigEventData* GetActiveChestRarityEvent() const;
    const ConfigEventData* GetActiveKeyPortalBonusDropEvent() const;
    int32_t GetDungeonEnergyCost(int32_t energyCost) const;
private:
    const ConfigEventData* FirstActive(bool (*isWanted)(const ConfigEventData& event)) const;
    std::vector<std::shared_ptr<const ConfigEventData>> events;
    bool loaded = false;
};

}

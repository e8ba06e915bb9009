#pragma once

#include "engine/game/rule_engine.h"

namespace Qor::Engine {

// Balances that fill with time: energy, free chests, guild boss energy and PvP energy. Each keeps the moment up to which time has
// been turned into units, which moves on by whole units only, so that a begun one goes on.
class EnergyEngine : public RuleEngine {
public:
    using RuleEngine::RuleEngine;

    int32_t CalculateTicks(int32_t secondsPerTick, int64_t lastUpdate, int64_t now) const;
    void EnergyTick();
    void FreeChestTick();
    void GuildBossEnergyTick();
    void UpdatePvPEnergyTicker();
    void SkipTime(int64_t seconds);                                         // for developers

    // seconds
    int32_t SecondsToNextEnergyGain() const;
    int32_t SecondsToEnergyFull() const;
    int32_t SecondsToNextFreeChest() const;
    int32_t SecondsToNextGuildBossEnergyGain() const;
    int32_t SecondsToGuildBossEnergyFull() const;
    int32_t SecondsToNextPvPEnergyGain() const;
    int32_t SecondsToPvPEnergyFull() const;
private:
    template<class Request, class Give>
    bool Tick(int32_t secondsPerTick, int64_t lastUpdate, void (Player::*setLastUpdate)(int64_t), Give give);
    template<class Event>
    void PostChange(int32_t before, int32_t now);
};

}

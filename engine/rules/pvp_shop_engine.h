#pragma once

#include "engine/game/rule_engine.h"

namespace Qor::Engine {

// The fort that strengthens the defence party, and goods for PvP points with limits for each season.
class PvPShopEngine : public RuleEngine {
public:
    using RuleEngine::RuleEngine;

    const PvPFortData& PvPGetFortData(int32_t level) const;
    float PvPGetFortHealthMultiplier(int32_t level) const;
    int32_t PvPFortMaxLevel() const;
    bool TryUpgradePvPFort();

    bool TryBuyPvPShopHero(int32_t index);
    bool TryBuyPvPShopElementSummon(int32_t index);
    bool TryBuyPvPShopItem(int32_t index);
    bool TryBuyPvPShopRuneStone(int32_t index);
    bool TryBuyPvPShopPortalKey(int32_t index);
    bool TryBuyPvPShopHeroPieces(int32_t index);
};

}

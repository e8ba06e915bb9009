#pragma once

#include "engine/game/metrics.h"
#include "engine/game/rule_engine.h"

namespace Qor::Engine {

// The fort that strengthens the defence party, and goods for PvP points with limits for each season.
class PvPShopEngine : public RuleEngine {
public:
    using RuleEngine::RuleEngine;

    const PvPFortData& PvPGetFortData(int32_t level) const;
    float PvPGetFortHealthMultiplier(int32_t level) const;
    int32_t PvPFortMaxLevel() const;
    int32_t PvPFortRankRequirement() const;                                 // of the next level
    int32_t PvPFortUpgradeCost() const;
    bool TryUpgradePvPFort();

    int32_t PvPShopSeasonBoughtCount(const std::string& product) const;     // named as in Player
    bool TryBuyPvPShopHero(int32_t index);
    bool TryBuyPvPShopElementSummon(int32_t index);
    bool TryBuyPvPShopItem(int32_t index);
    bool TryBuyPvPShopRuneStone(int32_t index);
    bool TryBuyPvPShopPortalKey(int32_t index);
    bool TryBuyPvPShopHeroPieces(int32_t index);
private:
    struct Purchase {
        std::string_view Kind;                                              // in the name of the dialog for a full limit
        std::string Product;                                                // as the season counts it
        int32_t Price, SeasonLimit;                                         // below 1: none
        TrackingInstance Instance;
        Engine::Econ Econ;
    };
    bool IsWithinLimit(const Purchase& purchase) const;
    bool TryPay(const Purchase& purchase);
    void Count(const Purchase& purchase);
    template<class Give>
    bool TryBuy(const Purchase& purchase, Give give);
};

}

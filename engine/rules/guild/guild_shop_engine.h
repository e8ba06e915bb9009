#pragma once

#include "engine/game/metrics.h"
#include "engine/game/rule_engine.h"

namespace Qor::Engine {

// Goods for guild points; each takes its place in the list of the configuration.
class GuildShopEngine : public RuleEngine {
public:
    using RuleEngine::RuleEngine;

    bool TryBuyGuildShopHero(int32_t index);
    bool TryBuyGuildShopElementSummon(int32_t index);
    bool TryBuyGuildShopRune(int32_t index);
    bool TryBuyGuildShopItem(int32_t index);
    bool TryBuyGuildShopHeroPieces(int32_t index);
private:
    bool TryPay(int32_t price, const Econ& econ);
    template<class Give>
    bool TryBuy(TrackingInstance kind, int32_t price, const Econ& econ, Give give);
};

}

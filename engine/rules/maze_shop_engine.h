#pragma once

#include "core/routine.h"
#include "engine/game/rule_engine.h"

#include <functional>

namespace Qor::Engine {

// The maze shop: a few goods drawn for the player, new ones after a day or for gems.
class MazeShopEngine : public RuleEngine {
public:
    using RuleEngine::RuleEngine;

    void InitState();
    std::vector<const MazeShopData*> GetMazeShopItems() const;
    bool IsMazeShopItemPurchased(int32_t index) const;
    int32_t GetMazeShopSecondsUntilFreeRefresh() const;
    int32_t GetRefreshPrice() const;
    void Refresh(std::function<void()> callback);
    bool TryBuyItem(int32_t index, std::function<void(bool)> callback);
    void SkipTime(int64_t seconds);
    Routine HandleMazeShopEvent(const MazeShopAction& action);
};

}

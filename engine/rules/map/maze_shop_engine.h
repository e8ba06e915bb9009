#pragma once

#include "core/routine.h"
#include "engine/game/rule_engine.h"
#include "protocol/game.h"

#include <functional>

namespace Qor::Engine {

// The maze shop: a few goods drawn for the player, new ones after a while or for gems.
class MazeShopEngine : public RuleEngine {
public:
    using RuleEngine::RuleEngine;

    void InitState();                                                       // the first goods
    std::vector<const MazeShopData*> GetMazeShopItems() const;              // an empty one where the stock has lost it
    bool IsMazeShopItemPurchased(int32_t index) const;
    int32_t GetMazeShopSecondsUntilFreeRefresh() const;
    int64_t GetMazeSecondsUntilFreeRefresh() const;                         // until the maze ends, and a new one opens
    int32_t GetRefreshPrice() const;                                        // gems
    void Refresh(std::function<void()> callback);
    bool TryBuyItem(int32_t index, std::function<void(bool)> callback);     // a purchase calls back once the server has answered
    void SkipTime(int64_t seconds);                                         // for developers
    Routine HandleMazeShopEvent(const MazeShopAction& action);
private:
    std::vector<std::shared_ptr<Pb::Game::MazeShopItemState>> GetRandomItems(int32_t seed) const;
    void SetState(int32_t seed, int32_t refreshCount, int64_t nextFreeRefresh);
    std::string_view WhyNotToBuy(const MazeShopData& item) const;           // empty when it can be bought
    void Purchase(Pb::Game::MazeShopItemState& slot, const MazeShopData& item, int32_t index);
    void TellWhatWasBought(const MazeShopData& item) const;
};

}

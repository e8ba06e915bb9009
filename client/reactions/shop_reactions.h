/*
 * Declares one HandleEvent overload per shop event and the steps that several of them share. The
 * class has no state but the hub reference, so anything a purchase must remember travels in the
 * event itself.
 */
#pragma once

#include "client/fwd.h"
#include "engine/foundation/ids.h"
#include "engine/messages/message_types.h"

namespace Qor::Client {

// What came of a purchase.
class ShopReactions {
public:
    explicit ShopReactions(ClientHandler& hub) : hub(hub) {}
    void HandleEvent(const Engine::ShopResetRefillPriceEvent& event);
    void HandleEvent(const Engine::ShopClaimSubscriptionEvent& event);
    void HandleEvent(const Engine::InAppNotEnoughGemsEvent& event);
    void HandleEvent(const Engine::ShopBuyFullEnergyEvent& event);
    void HandleEvent(const Engine::ShopBuyGuildBossEnergyEvent& event);
    void HandleEvent(const Engine::ShopBuyPvPEnergyEvent& event);
    void HandleEvent(const Engine::ShopBuyIncreaseHeroLimitEvent& event);
    void HandleEvent(const Engine::ShopBuyChestEvent& event);
    void HandleEvent(const Engine::ShopBuyDailyRewardEvent& event);
    void HandleEvent(const Engine::ShopBuyExtraEntryEvent& event);
    void HandleEvent(const Engine::InAppPurchaseFinishedEvent& event);
private:
    // Called without arguments it plays only the sound. The product isn't kept after the call.
    void Celebrate(const Engine::ProductData* product = nullptr, int32_t gems = 0);      // whose gems and energies fly in
    void Simulate(const Engine::DungeonId& dungeon);
    // Shared by guild boss and PvP energy. An empty dungeon id means that nothing is to be entered
    // afterwards.
    void TakeEnergy(const Engine::DungeonId& dungeon, const Engine::ProductId& product);
    void RefreshBoosted();
    ClientHandler& hub;
};

}

#include "client/reactions/shop_reactions.h"

#include "client/missing.h"

namespace Qor::Client {

using namespace Engine;

void ShopReactions::HandleEvent(const ShopResetRefillPriceEvent& event) { Missing(); }
void ShopReactions::HandleEvent(const ShopClaimSubscriptionEvent& event) { Missing(); }
void ShopReactions::HandleEvent(const InAppNotEnoughGemsEvent& event) { Missing(); }
void ShopReactions::HandleEvent(const ShopBuyFullEnergyEvent& event) { Missing(); }
void ShopReactions::HandleEvent(const ShopBuyGuildBossEnergyEvent& event) { Missing(); }
void ShopReactions::HandleEvent(const ShopBuyPvPEnergyEvent& event) { Missing(); }
void ShopReactions::HandleEvent(const ShopBuyIncreaseHeroLimitEvent& event) { Missing(); }
void ShopReactions::HandleEvent(const ShopBuyChestEvent& event) { Missing(); }
void ShopReactions::HandleEvent(const ShopBuyDailyRewardEvent& event) { Missing(); }
void ShopReactions::HandleEvent(const ShopBuyExtraEntryEvent& event) { Missing(); }
void ShopReactions::HandleEvent(const InAppPurchaseFinishedEvent& event) { Missing(); }

}

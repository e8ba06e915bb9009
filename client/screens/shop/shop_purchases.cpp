#include "client/screens/shop/shop_purchases.h"

#include "client/screens/chests/chest_info.h"
#include "client/screens/meta_client.h"
#include "client/shell/client_handler.h"
#include "client/shell/notification_handler.h"
#include "client/shell/screen_handler.h"
#include "engine/config/product_data.h"
#include "engine/game/game_exts.h"
#include "engine/player/player.h"
#include "engine/rules/shop/offer_engine.h"

namespace Qor::Client {

using namespace Engine;

void ShopPurchases::RegisterTypes(Platform::Types&) {}
ShopPurchases::ShopPurchases(MetaClient& meta) : ClientBase(meta) {}

void ShopPurchases::EnableOverlay() { screens.EnableOverlay(OverlayTypes::PurchaseInProgress); }
void ShopPurchases::DisableOverlay() { screens.DisableOverlay(OverlayTypes::PurchaseInProgress); }

void ShopPurchases::Buy(const Product& product, const std::string& price) {
    if (product->IsOffer()) {
        if (metagame.OfferEngine->IsOfferActive(*product)) Order(product);
    } else if (!product->NotificationId.IsEmpty()) {
        Ask(product, price);
    } else {
        Order(product);
    }
}

void ShopPurchases::Ask(const Product& product, const std::string& price) {
    bool isFirst = product->HasOneTimeOffer && player.GetPurchaseCount(product->Id.StringValue()) == 0;
    int32_t gems = product->RewardGems * (isFirst ? 2 : 1), total = product->DailyGemReward * product->Days + gems;
    hub.NotificationHandler->Send(product->NotificationId,
                                  {.Variables = {gems, product->DailyGemReward, product->Days, total, product->RewardCredits, product->RewardEnergy,
                                                 product->RewardBossEnergy, product->RewardPvPEnergy, product->RewardRareSummons, product->RewardPartySize,
                                                 product->RewardRuneShards, product->RewardSoulShards},
                                   .Calls = {[this, product] { Order(product); }},
                                   .Texts = {{"Title", product->Name()}, {"YesButton", price}}});
}

void ShopPurchases::Order(const Product& product) {
    if (product->Type == ProductType::Money || product->Type == ProductType::Test) {
        EnableOverlay();
        return GameExts::InAppPurchaseProduct(game, product->Id);
    }
    if (product->Type != ProductType::Gems) return;
    switch (product->Group) {
        case ProductGroup::Chests:
            return meta.ChestInfo->OpenChestInfoScreen(product->RewardChest, product->PriceGems, [this, product] { GameExts::ShopBuyChest(game, product->Id); });
        case ProductGroup::PvPEnergy: return GameExts::ShopBuyPvPEnergy(game, product->Id, {}, true);
        case ProductGroup::BossEnergy: return GameExts::ShopBuyGuildBossEnergy(game, product->Id, {}, true);
        default: return;
    }
}

}

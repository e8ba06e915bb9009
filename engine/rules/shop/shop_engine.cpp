/*
 * Takes payments in gems, gold and honor, and offers a purchase for money when gems are lacking. A
 * price lookup fills the UseCurrencyData, then the common routine multiplies, charges, calls back
 * and posts the result. When gems fall short, a pack is chosen from the store and put into a
 * prompt whose button begins the purchase. What was interrupted travels along as a closure, so
 * that it can start again later. While activePurchase is set, no gem prompt is built and no second
 * purchase begins.
 */
#include "engine/rules/shop/shop_engine.h"

#include "core/dispatch.h"
#include "core/log.h"
#include "core/type_name.h"
#include "engine/config/config.h"
#include "engine/config/product_data.h"
#include "engine/game/game.h"
#include "engine/messages/actions.h"
#include "engine/messages/battle_events.h"
#include "engine/messages/game_events.h"
#include "engine/player/player.h"

#include <algorithm>

namespace Qor::Engine {

// The trailing return type lets the lambda accept just those action types that have a HandleAction
// overload. Handlers take the action by value, so a coroutine keeps its own copy while it is
// suspended.
Routine ShopEngine::ProcessAction(const ShopAction& action) {
    ShopLog.Debug("ProcessAction {0}", TypeName(typeid(action)));
    Routine routine;
    Dispatch(AllActions(), action, [&](const auto& own) -> decltype(HandleAction(own), void()) { routine = HandleAction(own); });
    return routine;
}

// --- spending ---

std::string UseCurrencyData::ToString() const {
    return Format("[UseCurrencyData] GemCost: {0} GoldCost: {1}, HonorCost: {2}, Amount: {3}, ItemId: {4}", GemCost, GoldCost, HonorCost,
                  Amount, ItemId);
}

// The first shortage wins: a player short of both gems and gold hears of gems alone. The text
// serves as notification id and as the reason in the result event; empty means that no currency is
// lacking.
static std::string_view WhatIsMissing(const Player& player, const UseCurrencyData& total) {
    if (player.Gems() < total.GemCost) return "NotEnoughGems";
    if (player.Gold() < total.GoldCost) return "NotEnoughGold";
    if (player.Honor() < total.HonorCost) return "NotEnoughHonor";
    return "";
}

// Expects a reason that isn't empty, since whatever is neither gems nor gold is told as honor. The
// retry is used for gems alone.
std::shared_ptr<InfoEvent> ShopEngine::TellWhatIsMissing(std::string_view missing, const UseCurrencyData& total,
                                                         std::function<Routine()> retry) {
    if (missing == "NotEnoughGems")
        return UseGemsNotification(
            {.GemCost = total.GemCost, .AvailableGems = player.Gems(), .OnSuccessAction = {}, .OnSuccessRoutine = std::move(retry)});
    if (missing == "NotEnoughGold") return Info(missing, {total.GoldCost, player.Gold()});
    return Info(missing, {total.HonorCost, player.Honor()});
}

// Prices in data stay per unit and the totals are local, so a retry with the same data multiplies
// afresh: 50 gems and an Amount of 3 give 150 each time. OnSuccessAction must be set; the other
// callbacks may be empty. A failed attempt and its later retry each post a result of their own.
Routine ShopEngine::UseCurrencyRoutine(std::shared_ptr<UseCurrencyData> data, Econ econ) {
    ShopLog.Debug("UseCurrencyRoutine {0}", *data);
    UseCurrencyData total;
    total.GemCost = data->GemCost * data->Amount;
    total.GoldCost = data->GoldCost * data->Amount;
    total.HonorCost = data->HonorCost * data->Amount;
    bool success = false;
    std::string_view missing;
    // Taken before anything is spent, so the success action receives the state that preceded the
    // payment.
    auto before = player.StateBefore();
    {
        auto scope = callbacks.UseTrackingInstance(TrackingInstance::use_currency);
        // Asked ahead of the payment, so a refusal costs nothing. It also leaves the reason empty,
        // and no prompt opens.
        bool canBeBought = !data->CanBeBought || data->CanBeBought();
        success = canBeBought && player.TryConsumeGemsGoldHonor(total.GemCost, total.GoldCost, total.HonorCost, econ);
        if (success) {
            data->OnSuccessAction(std::move(before));
        } else {
            if (canBeBought) missing = WhatIsMissing(player, total);
            auto retry = [this, data, econ] { return UseCurrencyRoutine(data, econ); };
            if (!missing.empty()) co_yield TellWhatIsMissing(missing, total, retry);
            if (data->OnFailureAction) data->OnFailureAction();
        }
    }
    if (data->ResultEvent) PostResult(data->ResultEvent(), success, missing);
}

// A row that is found leaves the caller's own CanBeBought in force; a missing one replaces it, and
// the attempt fails without a prompt. A retry enters the common routine directly, so it pays the
// prices written here without looking up the row again.
Routine ShopEngine::UseCurrencyRoutine(const ShopDataId& item, std::shared_ptr<UseCurrencyData> data, Econ econ) {
    if (auto* row = conf.shop.Find(item)) {
        data->GemCost = row->GemCost;
        data->GoldCost = row->GoldCost;
        data->HonorCost = row->HonorCost;
    } else data->CanBeBought = [] { return false; };                        // the server doesn't sell it
    data->ItemId = item.StringValue();
    return UseCurrencyRoutine(std::move(data), std::move(econ));
}

// The id has to be a known one, as the result is dereferenced at once. Credits are charged as
// gold.
Routine ShopEngine::UseCurrencyRoutine(const ProductId& id, std::shared_ptr<UseCurrencyData> data, Econ econ) {
    auto& product = *conf.GetProduct(id);
    data->GemCost = product.PriceGems;
    data->GoldCost = product.PriceCredits;
    data->HonorCost = 0;
    data->ItemId = id.StringValue();
    return UseCurrencyRoutine(std::move(data), std::move(econ));
}

void ShopEngine::PostResult(std::shared_ptr<ShopResultEvent> event, bool success, std::string_view reasonId) const {
    event->Success = success;
    event->ReasonId = reasonId;
    ShopLog.Debug("Posting result event {0} {1} {2}", event->ReasonId, event->Reason, event->Success);
    Post(std::move(event));
}

// --- too few gems ---

static std::string Describe(const IInAppProduct& product) {
    auto& config = product.Config();
    return Format("<Product>Id: {0} Type: {1} AppleAppStoreProductId: {2} GooglePlayStoreProductId: {3} Price: {4} FormattedPrice: {5} "
                  "CurrencyCode: {6}",
                  config.Id, config.Type, config.AppleAppStoreProductId, config.GooglePlayStoreProductId, product.Price(),
                  product.FormattedPrice(), product.CurrencyCode());
}

// Null stands for a store that isn't ready as well as for one without a gem pack. After an empty
// answer the prompts may therefore dereference the product.
std::string_view ShopEngine::WhyNoPurchase(const IInAppProduct* product) const {
    if (!product) return "In-app purchases not enabled.";
    if (activePurchase) return "Another in-app purchase already active.";
    return "";
}

// The purchase is known before the store is asked, since it may answer at once. A second touch on a price changes nothing.
void ShopEngine::BeginPurchase(ShopPurchase purchase, const ProductData& product) {
    // WhyNoPurchase was asked when the prompt was built; another purchase may have begun before
    // its button is pressed.
    if (activePurchase) return;
    activePurchase = std::move(purchase);
    game.Store.PurchaseConsumable(product);
}

void ShopEngine::AskForGems(int32_t cost, std::function<void()> retry) {
    Post(UseGemsNotification({.GemCost = cost, .AvailableGems = player.Gems(), .OnSuccessAction = std::move(retry), .OnSuccessRoutine = {}}));
}

// A cost of 500 with 320 gems at hand looks for a pack of at least 180. When no purchase can
// begin, the caller gets a notice with the reason in place of the prompt. allowShop changes
// AllowCancel alone; both calls are attached either way.
std::shared_ptr<InfoEvent> ShopEngine::UseGemsNotification(const UseGemsNotificationData& data, bool allowShop) {
    auto product = FindBestInAppProductForMissingGems(data.RequiredGems());
    if (auto reason = WhyNoPurchase(product.get()); !reason.empty()) return Info("Shop.PurchaseFailed", {reason});
    ShopLog.Debug("UseGemsNotification [UseGemsData] GemCost: {0} AvailableGems: {1}, Product: {2}", data.GemCost, data.AvailableGems,
                  Describe(*product));
    auto prompt = Info("NotEnoughGems", {data.GemCost, data.AvailableGems});
    prompt->InAppProduct = product;
    prompt->AllowCancel = allowShop;
    auto buy = [this, product, data] {
        Post(std::make_shared<InAppNotEnoughGemsEvent>());
        BeginPurchase({.Product = product->Config().Id, .GemPurchase = data, .BattleGemPurchase = {}}, product->Config());
    };
    auto goToShop = [this] {
        auto visit = std::make_shared<GoToShopEvent>();
        visit->TargetGroup = "Gems";
        Post(visit);
    };
    prompt->Calls = {buy, goToShop};
    return prompt;
}

std::shared_ptr<BattleInfoEvent> ShopEngine::PurchaseFailed(std::string_view reason) {
    auto notice = std::make_shared<BattleInfoEvent>();
    notice->NotificationId = NotificationDataId("Shop.PurchaseFailed");
    notice->DescriptionVariables = {reason};
    notice->AllowCancel = false;
    return notice;
}

// Keeps its data in BattleGemPurchase, which the other prompt leaves empty, and attaches a single
// call, as there is no way to the shop from here.
std::shared_ptr<BattleInfoEvent> ShopEngine::UseGemsBattleNotification(const UseGemsBattleNotificationData& data) {
    auto product = FindBestInAppProductForMissingGems(data.RequiredGems());
    if (auto reason = WhyNoPurchase(product.get()); !reason.empty()) return PurchaseFailed(reason);
    ShopLog.Debug("UseGemsBattleNotification [UseGemsBattleNotificationData] GemCost: {0} AvailableGems: {1}, Product: {2}", data.GemCost,
                  data.AvailableGems, Describe(*product));
    auto prompt = std::make_shared<BattleInfoEvent>();
    prompt->NotificationId = NotificationDataId("NotEnoughGemsBattle");
    prompt->DescriptionVariables = {data.GemCost, data.AvailableGems};
    prompt->InAppProduct = product;
    prompt->Calls = {[this, product, data] {
        callbacks.ShopClientEnableOverlay();
        BeginPurchase({.Product = product->Config().Id, .GemPurchase = {}, .BattleGemPurchase = data}, product->Config());
    }};
    return prompt;
}

// The client has seen the purchase end; what was interrupted goes on.
Routine ShopEngine::HandleAction(InAppPurchaseCompleteAction action) {
    ShopLog.Debug("InAppPurchaseCompleteAction");
    if (action.OnSuccessRoutine)
        co_await action.OnSuccessRoutine();
    else
        co_yield Nothing;
    if (action.OnSuccessAction) action.OnSuccessAction();
}

// --- the pack to offer ---

// The smallest that is enough. When none is, gems come in the largest pack, energy in the smallest one.
template<class Products, class Amount>
static auto SmallestSufficient(const Products& products, int32_t needed, Amount amount) {
    // Stays null when nothing qualifies. A need below 1 is raised to 1, which keeps out products
    // that count as 0. With packs of 100, 500 and 1200, a need of 180 picks 500; of two equal
    // packs the first one stays.
    typename Products::value_type best;
    for (auto& product : products)
        if (amount(*product) >= std::max(needed, 1) && (!best || amount(*product) < amount(*best))) best = product;
    return best;
}

std::shared_ptr<const IInAppProduct> ShopEngine::FindBestInAppProductForMissingGems(int32_t requiredGems) const {
    auto products = game.Store.AvailableProducts();
    if (!game.Store.ProductsReceived() || products.empty()) {
        ShopLog.Debug("Products not received or no products available");
        return nullptr;
    }
    // Gem products with a daily reward count as 0, like other groups, so neither search below
    // picks them.
    auto gems = [](const IInAppProduct& product) {
        auto& config = product.Config();
        return config.Group == ProductGroup::Gems && config.DailyGemReward == 0 ? config.RewardGems : 0;
    };
    if (auto enough = SmallestSufficient(products, requiredGems, gems)) return enough;
    // For 5000 missing gems and packs of 500 and 1200 this finds 1200. If the player is still
    // short after that purchase, the retry prompts again.
    std::shared_ptr<const IInAppProduct> largest;
    for (auto& product : products)
        if (gems(*product) > (largest ? gems(*largest) : 0)) largest = product;
    if (!largest) ShopLog.Error("No in-app product found for {0} missing gems", requiredGems);
    return largest;
}

// The member pointer selects the energy field that counts. With packs of 1, 3 and 5, a need of 4
// gives 5, while a need of 8 falls back to 1. Null means that the group has no pack with energy.
static std::shared_ptr<const ProductData> FindEnergyPack(const QorConfig& conf, ProductGroup group, int32_t ProductData::*energy,
                                                         int32_t needed) {
    auto amount = [&](const ProductData& product) { return product.Group == group ? product.*energy : 0; };
    auto enough = SmallestSufficient(conf.Products, needed, amount);
    return enough ? enough : SmallestSufficient(conf.Products, 1, amount);
}

std::shared_ptr<const ProductData> ShopEngine::FindBestProductForBossEnergy(int32_t energyNeeded) const {
    return FindEnergyPack(conf, ProductGroup::BossEnergy, &ProductData::RewardBossEnergy, energyNeeded);
}

std::shared_ptr<const ProductData> ShopEngine::FindBestProductForPvPEnergy(int32_t energyNeeded) const {
    return FindEnergyPack(conf, ProductGroup::PvPEnergy, &ProductData::RewardPvPEnergy, energyNeeded);
}

std::shared_ptr<const IInAppProduct> ShopEngine::GetInAppProduct(const ProductId& product) const {
    for (auto& available : game.Store.AvailableProducts())
        if (available->Config().Id == product) return available;
    return nullptr;
}

}

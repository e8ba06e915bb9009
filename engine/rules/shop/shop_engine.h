#pragma once

#include "core/routine.h"
#include "engine/game/rule_engine.h"
#include "engine/game/store.h"
#include "engine/player/party.h"

#include <functional>

namespace Qor::Engine {

// A price, what happens once it is paid, and how the player hears of it.
struct UseCurrencyData {
    int32_t GemCost = 0, GoldCost = 0, HonorCost = 0;
    int32_t Amount = 1;                                                          // the price is for one
    std::string ItemId;                                                          // for logs
    std::function<void(std::optional<std::string> stateBefore)> OnSuccessAction; // applies what was bought and sends its request
    std::function<void()> OnFailureAction;
    std::function<bool()> CanBeBought;                             // asked before each attempt to pay
    std::function<std::shared_ptr<ShopResultEvent>()> ResultEvent; // made for each attempt; its outcome is filled in

    template<class Event>
    void SetResultEvent(Event event) {
        ResultEvent = [event = std::move(event)] { return std::make_shared<Event>(event); };
    }
    std::string ToString() const;
};

// A price in gems that the player can't pay. Once he has bought enough, one of the two goes on with what he wanted.
struct UseGemsNotificationData {
    int32_t GemCost = -1, AvailableGems = -1;
    std::function<void()> OnSuccessAction;
    std::function<Routine()> OnSuccessRoutine;
    int32_t RequiredGems() const { return GemCost - AvailableGems; }
};

// The same during a battle, where only a purchase can help.
struct UseGemsBattleNotificationData {
    int32_t GemCost = -1, AvailableGems = -1;
    std::function<void()> OnSuccessAction;                                 // once the gems are there
    std::function<void(std::shared_ptr<BattleInfoEvent>)> OnFailureAction; // with the notice that says why
    int32_t RequiredGems() const { return GemCost - AvailableGems; }
};

// Spending: prices in gems, gold and honor, the prompt that offers gems when there are too few, refills whose price grows with
// each one, purchases for money and subscriptions.
class ShopEngine : public RuleEngine {
public:
    explicit ShopEngine(Engine::Metagame& metagame);
    ~ShopEngine();
    Routine ProcessAction(const ShopAction& action);

    // Who can't pay is told so. Too few gems: after a purchase the whole operation starts again.
    Routine UseCurrencyRoutine(std::shared_ptr<UseCurrencyData> data, Econ econ);
    Routine UseCurrencyRoutine(const ShopDataId& item, std::shared_ptr<UseCurrencyData> data, Econ econ);
    Routine UseCurrencyRoutine(const ProductId& product, std::shared_ptr<UseCurrencyData> data, Econ econ);
    void AskForGems(int32_t cost, std::function<void()> retry);             // tries again once the missing ones are bought
    // The prompts are the caller's to post.
    std::shared_ptr<InfoEvent> UseGemsNotification(const UseGemsNotificationData& data, bool allowShop = true);
    std::shared_ptr<BattleInfoEvent> UseGemsBattleNotification(const UseGemsBattleNotificationData& data);
    std::shared_ptr<const IInAppProduct> FindBestInAppProductForMissingGems(int32_t requiredGems) const; // null when there is none
    std::shared_ptr<const ProductData> FindBestProductForBossEnergy(int32_t energyNeeded) const;
    std::shared_ptr<const ProductData> FindBestProductForPvPEnergy(int32_t energyNeeded) const;
    std::shared_ptr<const IInAppProduct> GetInAppProduct(const ProductId& product) const;

    // --- priced actions and refills (shop_engine_actions.cpp) ---
    int32_t GemCost(const ShopDataId& item) const; // 0 of what the server doesn't sell
    int32_t EnergyRefillPrice() const;
    int32_t LootTicketRefillPrice() const;
    int64_t SecondsUntilRefillPriceReset() const; // 0 only when the moment is over
    int64_t NextRefillPriceResetTime() const { return refillPriceRefreshTime; }
    void UpdateRefreshTimes();
    void TryResetRefillPrice();
private:
    // The one purchase for money that is under way, with what waits for it when a prompt has started it.
    struct ShopPurchase {
        ProductId Product;
        UseGemsNotificationData GemPurchase;
        std::optional<UseGemsBattleNotificationData> BattleGemPurchase;
    };
    static std::shared_ptr<BattleInfoEvent> PurchaseFailed(std::string_view reason);        // for a battle
    std::string_view WhyNoPurchase(const IInAppProduct* product) const; // empty when one can begin
    void BeginPurchase(ShopPurchase purchase, const ProductData& product);
    std::shared_ptr<InfoEvent> TellWhatIsMissing(std::string_view missing, const UseCurrencyData& total, std::function<Routine()> retry);
    void PostResult(std::shared_ptr<ShopResultEvent> event, bool success, std::string_view reasonId = "") const;

    Routine HandleAction(InAppPurchaseCompleteAction action);
    Routine HandleAction(ShopBuyFullEnergyAction action);
    Routine HandleAction(ShopBuyLootTicketsAction action);
    Routine HandleAction(ShopBuyEventEntryAction action);
    Routine HandleAction(ShopBuyIncreaseHeroLimitAction action);
    Routine HandleAction(ShopBuyGuildBossEnergyAction action);
    Routine HandleAction(ShopBuyPvPEnergyAction action);
    Routine HandleAction(ShopBuyChestAction action);
    Routine HandleAction(ShopBuyPvPOpponentsRefreshAction action);
    Routine HandleAction(ShopBuyDailyRewardAction action);
    Routine HandleAction(InAppPurchaseProductAction action);
    Routine HandleAction(ShopCheckSubscriptionsAction action);

    struct GemPurchase;
    Routine SpendGems(GemPurchase purchase);
    Routine Fail(std::shared_ptr<ShopResultEvent> result);

    // --- purchases for money (shop_engine_purchases.cpp) ---
    class PurchaseListener;
    bool OnProductPurchased(const ProductId& product, const std::string& skuId, const std::string& transactionId);
    void OnProductPurchaseFailed(const ProductId& product, PurchaseError reason);
    void Resume(const ShopPurchase& purchase, InAppPurchaseFinishedEvent& finished);
    void TellOfUnclaimedPurchase(const ProductData& product, int32_t gems) const;

    // --- subscriptions (shop_engine_subscriptions.cpp) ---
    void TellOfSubscription(const ProductData& product);
    std::string NextGemsIn(const ProductData& product, int64_t milliseconds) const;
    void RestoreParties();
    void ShrinkParties();
    void ForgetParties();
    bool CheckSubscription(const Pb::Game::SubscriptionStatus& status);
    bool OfferDailyGems(std::shared_ptr<const ProductData> product, const Pb::Game::SubscriptionStatus& status, int64_t now);
    void ClaimDailyGems(const ProductData& product, int64_t time);
    void ClaimSubscription(const ProductData& product, TrackingInstance instance, int64_t time, int32_t daysLeft, int32_t gems);
    Routine OfferRenewal(std::shared_ptr<const ProductData> product, std::string notification);
    std::shared_ptr<InfoEvent> RenewalOffer(const ProductData& product, std::string_view notification);

    std::shared_ptr<PurchaseListener> purchases;
    std::optional<ShopPurchase> activePurchase;
    int64_t refillPriceRefreshTime = 0;
    std::vector<Party> partiesAtSubscriptionEnd; // as they were before they had to shrink
    std::optional<Party> pvpPartyAtSubscriptionEnd;
};

}

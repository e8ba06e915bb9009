#pragma once

#include "core/routine.h"
#include "engine/game/rule_engine.h"

#include <functional>

namespace Qor::Engine {

// A price, and what happens when it has been paid or can't be.
struct UseCurrencyData {
    std::string ItemId;
    int32_t GemCost = 0, GoldCost = 0, HonorCost = 0;
    std::function<void()> OnSuccess, OnFail;
    std::function<Routine()> OnSuccessRoutine, OnFailRoutine;
    NotificationDataId ConfirmationId;                                      // asked before gems are spent; empty for no question
    std::vector<Value> ConfirmationVariables;
    bool Success = false;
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
    int32_t GemCost = 0, AvailableGems = 0;
    std::function<void()> OnSuccessAction;                                  // once the gems are there
    std::function<void(std::shared_ptr<BattleInfoEvent>)> OnFailureAction;  // with the notice that says why
};

// Spending: prices in gems, gold and honor, the prompt that offers gems when there are too few, refills whose price grows with
// each one, purchases for money and subscriptions.
class ShopEngine : public RuleEngine {
public:
    explicit ShopEngine(Engine::Metagame& metagame);
    ~ShopEngine();
    Routine ProcessAction(const ShopAction& action);

    Routine UseCurrencyRoutine(std::shared_ptr<UseCurrencyData> data, Econ econ);
    Routine UseCurrencyRoutine(const ShopDataId& item, std::shared_ptr<UseCurrencyData> data, Econ econ);
    Routine UseCurrencyRoutine(const ProductId& product, std::shared_ptr<UseCurrencyData> data, Econ econ);
    std::shared_ptr<InfoEvent> UseGemsNotification(const UseGemsNotificationData& data, bool allowShop = true);
    std::shared_ptr<BattleInfoEvent> UseGemsBattleNotification(const UseGemsBattleNotificationData& data);
    std::shared_ptr<const IInAppProduct> FindBestInAppProductForMissingGems(int32_t requiredGems) const;       // null when there is none
    std::shared_ptr<const ProductData> FindBestProductForBossEnergy(int32_t energyNeeded) const;
    std::shared_ptr<const ProductData> FindBestProductForPvPEnergy(int32_t energyNeeded) const;
    std::shared_ptr<const IInAppProduct> GetInAppProduct(const ProductId& product) const;

    int64_t SecondsUntilRefillPriceReset() const;
    void UpdateRefreshTimes();
    void TryResetRefillPrice();
private:
    class PurchaseListener;
    std::shared_ptr<PurchaseListener> purchases;
    int64_t refillPriceRefreshTime = 0;
};

}

#pragma once

#include "client/store/billing.h"
#include "engine/game/store.h"
#include "platform/scene/world.h"

#include <deque>
#include <optional>
#include <set>
#include <string>

namespace Qor::Client {

ENUM(TransactionState, int32_t, Purchase, Purchasing, Validate, Validating, Claim, Claiming, Consume, Consuming, Consumed)
ENUM(CompleteAction, int32_t, Dispatch, None) // whether the end of a transaction tells its failure

// Sells products for money, from the start of the program to its end, whoever logs in. A purchase is one transaction: the billing
// service takes the money, the server validates its receipt, the rules give the player what he has bought and the server
// confirms that; only then is the purchase consumed. One that breaks off in between is found again in the inventory.
class Store final : public Engine::IStore, public Platform::Living, private IBillingListener {
public:
    using Products = std::vector<std::shared_ptr<const Engine::ProductData>>;
    using InAppProducts = std::vector<std::shared_ptr<const Engine::IInAppProduct>>;

    // Without a public key for the billing service (QOR_BILLING_KEY) nothing can be bought.
    Store(Platform::World& world, IBilling& billing, const std::string& billingKey);

    bool ProductsReceived() const override { return availableProducts && !isListOld; }
    bool CanMakePurchases() const override { return billingSupported; }
    bool PurchaseInProgress() const override { return transaction.has_value(); }
    bool PurchaseDialogOpen() const override { return purchaseDialogOpen; }
    std::string InProgressPurchaseProductId() const override { return transaction ? transaction->ProductId : ""; }
    void RequestProducts(const Products& products) override;
    void PurchaseConsumable(const Engine::ProductData& product) override;
    void OnPurchaseValidated(const std::string& transactionId) override;
    void OnPurchaseValidationRetry(const std::string& transactionId) override;
    void OnPurchaseValidationFailed(const std::string& transactionId) override;
    void OnPurchaseClaimed(const std::string& transactionId, bool success) override;
    InAppProducts AvailableProducts() const override { return availableProducts.value_or(InAppProducts()); }
    void SetListener(std::weak_ptr<Engine::IPurchaseListener> listener) override;
private:
    struct Transaction {
        std::string ProductId, StoreProductId; // the game's id, the billing service's
        TransactionState State = TransactionState::Purchase;
        CompleteAction Action = CompleteAction::Dispatch;
        std::optional<Engine::PurchaseError> Error; // the first one
        std::optional<BillingPurchase> Purchase;
        std::string Id() const { return Purchase ? Purchase->OrderId : ""; }
        std::string ToString() const;
    };

    // --- products ---
    void QueryInventory();
    void OnBillingSupported() override;
    void OnBillingNotSupported(const std::string& error) override;
    void OnQueryInventorySucceeded(const std::vector<BillingPurchase>& purchases, const std::vector<BillingProduct>& products) override;
    void OnQueryInventoryFailed(const std::string& error) override;
    void OnProductListRequestFailed(Engine::ProductListRequestError error);
    void Enqueue(const BillingPurchase& purchase);
    std::shared_ptr<const Engine::ProductData> FindConfig(const std::string& storeProductId) const;
    std::shared_ptr<const Engine::IInAppProduct> FindReceived(const std::string& productId) const;

    // --- the transaction (store_transactions.cpp) ---
    void Update();
    void ActivateOldPurchase();
    void ActivateOldPurchase(std::deque<BillingPurchase>& queue, TransactionState state, CompleteAction action, std::string_view kind);
    void Step();
    void RequestValidation();
    void Claim();
    void Finish();
    void Fail(Engine::PurchaseError error, TransactionState next);
    std::optional<Engine::PurchaseError> WhyNotSold(const Engine::ProductData& product) const;
    bool IsExpected(std::string_view operation, TransactionState state, const std::string& transactionId) const;
    void TellFailure(const std::string& productId, const std::string& skuId, Engine::PurchaseError error);
    void OnPurchaseSucceeded(const BillingPurchase& purchase) override;
    void OnPurchaseFailed(const std::string& error, int32_t response) override;
    void OnConsumePurchaseSucceeded(const BillingPurchase& purchase) override;
    void OnConsumePurchaseFailed(const std::string& error) override;

    Platform::World& world;
    IBilling& billing;
    std::weak_ptr<Engine::IPurchaseListener> listener;
    bool billingSupported = false, purchaseDialogOpen = false, productRequestInProgress = false;
    bool isListOld = false;                                           // from an earlier login
    Products productConfigs;                                          // of the last request
    std::optional<InAppProducts> availableProducts, receivedProducts; // the second: since the last request
    std::optional<Transaction> transaction;
    double askAgainAt = 0;                                                 // the server, when its answer stays out
    std::set<std::string> askedAgain;                                      // orders of which it may answer more than once
    std::set<std::string> consumedOrders;                                  // which the billing service may report once more
    bool mayOwnPurchase = false;                                           // a failed one may have been paid
    std::deque<BillingPurchase> unvalidatedPurchases, unconsumedPurchases; // found in the inventory
};

}

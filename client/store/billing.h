#pragma once

#include "engine/fwd.h"

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

// The billing service of the platform, as the store of the game needs it. Products and purchases carry the ids that they have there.
namespace Qor::Client {

enum class BillingState { Purchased, Canceled, Refunded };

struct BillingPurchase {
    std::string OrderId, ProductId;
    BillingState State = BillingState::Purchased;
    std::string Data, Signature; // what the service has signed; never logged
};
struct BillingProduct {
    std::string ProductId, Price; // the price as the player reads it
    int64_t PriceMicros = 0;      // millionths of the currency
    std::string CurrencyCode;
};

// Response codes of a purchase that fails.
namespace BillingResponse {
inline constexpr int32_t Canceled = 1, ServiceUnavailable = 2, BillingUnavailable = 3, ItemUnavailable = 4, Developer = 5, Fatal = 6,
                         ItemAlreadyOwned = 7, ItemNotOwned = 8, Undecided = -1002, UserCanceled = -1005;
}

// Answers come later, in the frames after the call that asked for them.
struct IBillingListener {
    virtual ~IBillingListener() = default;
    virtual void OnBillingSupported() = 0;
    virtual void OnBillingNotSupported(const std::string& error) = 0;
    virtual void OnQueryInventorySucceeded(const std::vector<BillingPurchase>& purchases, const std::vector<BillingProduct>& products) = 0;
    virtual void OnQueryInventoryFailed(const std::string& error) = 0;
    virtual void OnPurchaseSucceeded(const BillingPurchase& purchase) = 0;
    virtual void OnPurchaseFailed(const std::string& error, int32_t response) = 0;
    virtual void OnConsumePurchaseSucceeded(const BillingPurchase& purchase) = 0;
    virtual void OnConsumePurchaseFailed(const std::string& error) = 0;
};

struct IBilling {
    virtual ~IBilling() = default;
    virtual void Initialize(IBillingListener& listener, const std::string& publicKey) = 0;
    // What the service says of these products, and all purchases that have not been consumed.
    virtual void QueryInventory(const std::vector<std::shared_ptr<const Engine::ProductData>>& products) = 0;
    virtual void Purchase(const std::string& productId, const std::string& developerPayload) = 0;
    virtual void Consume(const std::string& productId) = 0;
    virtual void Update() {} // once a frame
};

}

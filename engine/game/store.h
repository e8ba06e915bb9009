#pragma once

#include "core/enumeration.h"
#include "engine/fwd.h"

#include <memory>
#include <string>
#include <vector>

namespace Qor::Engine {

ENUM(PurchaseError, int32_t, Uninitialized, StoreDisabled, PurchaseInProgress, ProductsNotReceived, InvalidProduct, Canceled,
     ServiceUnavailable, BillingUnavailable, ItemUnavailable, Developer, Fatal, ItemAlreadyOwned, ItemNotOwned, ValidationFailed, Consume,
     Unknown, UserCanceled, ReceiptNotAvailable)
ENUM(ProductListRequestError, int32_t, Uninitialized, StoreDisabled, ActiveTransaction, Unknown)

// The rules of this login, for the store; a purchase waits while there are none.
struct IPurchaseListener {
    virtual ~IPurchaseListener() = default;
    virtual void OnProductsReceived() = 0;
    virtual void ValidatePurchase(std::shared_ptr<Pb::Game::Purchase> purchase) = 0;        // asks the server
    // False for a product that the game doesn't know: the store keeps the purchase for another time.
    virtual bool OnProductPurchased(const std::string& productId, const std::string& skuId, const std::string& transactionId) = 0;
    virtual void OnProductPurchaseFailed(const std::string& productId, const std::string& skuId, PurchaseError error) = 0;
};

#pragma GCC diagnostic push
#pragma GCC diagnostic ignored "-Wunused-parameter"                         // operations do nothing by default, their arguments have names

// The platform's store. By default a device without one.
struct IStore {
    virtual ~IStore() = default;
    virtual bool ProductsReceived() const { return false; }
    virtual bool CanMakePurchases() const { return false; }
    virtual bool PurchaseInProgress() const { return false; }
    virtual bool PurchaseDialogOpen() const { return false; }               // the platform's own lies over the game
    virtual std::string InProgressPurchaseProductId() const { return ""; }
    virtual void RequestProducts(const std::vector<std::shared_ptr<const ProductData>>& products) {}
    virtual void PurchaseConsumable(const ProductData& product) {}
    virtual void OnPurchaseValidated(const std::string& transactionId) {}
    virtual void OnPurchaseValidationRetry(const std::string& transactionId) {}
    virtual void OnPurchaseValidationFailed(const std::string& transactionId) {}
    virtual void OnPurchaseClaimed(const std::string& transactionId, bool success) {}
    virtual std::vector<std::shared_ptr<const IInAppProduct>> AvailableProducts() const { return {}; }
    virtual void SetListener(std::weak_ptr<IPurchaseListener> listener) {}
};

#pragma GCC diagnostic pop

}

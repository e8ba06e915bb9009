/*
 * Keeps the list of products for sale and sorts the purchases found in the inventory into those to
 * be validated and those only to be consumed. A request goes from RequestProducts through
 * QueryInventory to the billing service, which answers in OnQueryInventorySucceeded or
 * OnQueryInventoryFailed. While that answer is awaited receivedProducts is empty, which holds up
 * buying; availableProducts still has the last good list. The queues filled here are worked off by
 * Update.
 */
#include "client/store/store.h"

#include "core/log.h"
#include "engine/config/product_data.h"

#include <algorithm>

namespace Qor::Client {

using namespace Engine;

namespace {

class InAppProduct final : public IInAppProduct {
public:
    InAppProduct(std::shared_ptr<const ProductData> config, BillingProduct details)
        : config(std::move(config)), details(std::move(details)) {}
    // The price comes in millionths of the currency unit: 1990000 gives 1.99.
    double Price() const override { return double(details.PriceMicros) / 1'000'000; }
    std::string CurrencyCode() const override { return details.CurrencyCode; }
    std::string FormattedPrice() const override { return details.Price; }
    const ProductData& Config() const override { return *config; }
private:
    std::shared_ptr<const ProductData> config;
    BillingProduct details;
};

}

Store::Store(Platform::World& world, IBilling& billing, const std::string& billingKey) : world(world), billing(billing) {
    world.Poll.Add<&Store::Update>(*this);
    // Without a key the billing service never gets this listener, so billingSupported stays false
    // and requests end with StoreDisabled.
    if (!billingKey.empty()) billing.Initialize(*this, billingKey);
}

void Store::OnBillingSupported() {
    ShopLog.Debug("OnBillingSupported");
    billingSupported = true;
}

void Store::OnBillingNotSupported(const std::string& error) {
    ShopLog.Warning("OnBillingNotSupported {0}", error);
    billingSupported = false;
}

// A new login may bring other products, and a new connection, which knows nothing of what was asked before.
void Store::SetListener(std::weak_ptr<IPurchaseListener> newListener) {
    listener = std::move(newListener);
    isListOld = true;
    productRequestInProgress = false;                                       // an answer may still come, or never
    if (!transaction || (transaction->State != TransactionState::Validating && transaction->State != TransactionState::Claiming)) return;
    // The next Step sends the validation again, to the new listener. A transaction that was
    // already being claimed also goes back to this point.
    transaction->State = TransactionState::Validate;
    askedAgain.insert(transaction->Id());                                   // unless it was the old one
}

// --- what is sold ---

void Store::RequestProducts(const Products& products) {
    if (productRequestInProgress) return;
    ShopLog.Debug("Requesting available products from store implementation");
    productRequestInProgress = true;
    if (!billingSupported) {
        ShopLog.Debug("Billing not supported, can't request products");
        return OnProductListRequestFailed(ProductListRequestError::StoreDisabled);
    }
    // A running transaction needs productConfigs and receivedProducts as they are, so the request
    // is refused before either is replaced. If the server's answer is still awaited, the request
    // serves as an occasion to ask it again.
    if (transaction) {
        if (transaction->State == TransactionState::Validating) RequestValidation();
        return OnProductListRequestFailed(ProductListRequestError::ActiveTransaction);
    }
    productConfigs = products;
    QueryInventory();
}

void Store::QueryInventory() {
    receivedProducts.reset();
    Products sold;
    std::string ids;
    for (auto& product : productConfigs) {
        // Only products for money that have an id in the billing service are asked for. The others
        // stay in productConfigs, where WhyNotSold looks up test products.
        if (product->Type != ProductType::Money || product->GooglePlayStoreProductId.empty()) continue;
        ids += (sold.empty() ? "" : ", ") + product->GooglePlayStoreProductId;
        sold.push_back(product);
    }
    ShopLog.Debug("Requesting product information for products: {0}", ids);
    billing.QueryInventory(sold);
}

void Store::OnQueryInventorySucceeded(const std::vector<BillingPurchase>& purchases, const std::vector<BillingProduct>& products) {
    ShopLog.Debug("OnQueryInventorySucceeded, purchases: {0} skus: {1}", purchases.size(), products.size());
    for (auto& purchase : purchases) Enqueue(purchase);
    receivedProducts.emplace();
    for (auto& details : products) {
        if (auto config = FindConfig(details.ProductId)) {
            ShopLog.Debug("Received product info for {0}", config->Id);
            receivedProducts->push_back(std::make_shared<InAppProduct>(config, details));
        } else {
            ShopLog.Error("Received product information which was not in requested configs {0}", details.ProductId);
        }
    }
    // Only a complete answer replaces the list that the game sees.
    availableProducts = receivedProducts;
    if (std::exchange(productRequestInProgress, false)) isListOld = false;  // else this login hasn't asked
    if (auto rules = listener.lock()) rules->OnProductsReceived();
}

// The inventory may be asked again before all that it said the last time has been worked off.
void Store::Enqueue(const BillingPurchase& purchase) {
    auto isPurchase = [&](const BillingPurchase& other) { return other.OrderId == purchase.OrderId; };
    if (std::ranges::any_of(unvalidatedPurchases, isPurchase) || std::ranges::any_of(unconsumedPurchases, isPurchase)) return;
    if (transaction && transaction->Id() == purchase.OrderId) return;
    // A paid purchase has yet to be validated and claimed. One in another state goes to the second
    // queue, from which it is consumed without being given to the player.
    bool isPaid = purchase.State == BillingState::Purchased;
    ShopLog.Debug("Enqueuing {0} purchase {1}", isPaid ? "unvalidated" : "unconsumed", purchase.OrderId);
    (isPaid ? unvalidatedPurchases : unconsumedPurchases).push_back(purchase);
}

void Store::OnQueryInventoryFailed(const std::string& error) {
    ShopLog.Debug("OnQueryInventoryFailedEvent {0}", error);
    // Finish asks on its own account after a doubtful failure. The list from before is still good
    // then, and putting it back lets buying go on.
    if (!productRequestInProgress) {                                        // it was only asked for what the player owns
        receivedProducts = availableProducts;
        return;
    }
    OnProductListRequestFailed(ProductListRequestError::Unknown);
}

void Store::OnProductListRequestFailed(ProductListRequestError) {
    // receivedProducts is left alone: after a failed query it is empty already, and after a
    // refusal the running transaction still reads prices from it.
    availableProducts.reset();
    productRequestInProgress = false;
}

std::shared_ptr<const ProductData> Store::FindConfig(const std::string& storeProductId) const {
    auto found = std::ranges::find(productConfigs, storeProductId, [](auto& product) { return product->GooglePlayStoreProductId; });
    return found == productConfigs.end() ? nullptr : *found;
}

std::shared_ptr<const IInAppProduct> Store::FindReceived(const std::string& productId) const {
    // Before an answer has come there is an empty list to search, and the result is null.
    for (auto& product : receivedProducts.value_or(InAppProducts()))
        if (product->Config().Id.StringValue() == productId) return product;
    return nullptr;
}

}

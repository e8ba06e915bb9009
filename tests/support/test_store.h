/*
 * Lets a test play both sides of a purchase: Sell puts a product on offer, PurchaseConsumable only
 * notes the wanted id, and Complete or Fail then tells the listener how it ended. SetListener must
 * come before either of them, and the listener must still be alive, since the store holds it
 * weakly. Nothing here takes an entry out of Products or Wanted again, so both show everything
 * since the store was made.
 */
#pragma once

#include "engine/config/product_data.h"
#include "engine/foundation/services.h"

#include <memory>
#include <string>
#include <vector>

// A store that sells nothing until a test lets it. What is bought there waits until the test says how that ends.
struct TestStore : Qor::Engine::IStore {
    struct Product : Qor::Engine::IInAppProduct {
        explicit Product(std::shared_ptr<const Qor::Engine::ProductData> config) : config(std::move(config)) {}
        double Price() const override { return config->ReferencePriceUsd; }
        std::string CurrencyCode() const override { return "USD"; }
        std::string FormattedPrice() const override { return Qor::Format("${0:0.00}", config->ReferencePriceUsd); }
        const Qor::Engine::ProductData& Config() const override { return *config; }
        std::shared_ptr<const Qor::Engine::ProductData> config;
    };
    std::vector<std::shared_ptr<const Qor::Engine::IInAppProduct>> Products;
    std::vector<std::string> Wanted;
    std::weak_ptr<Qor::Engine::IPurchaseListener> Rules;

    void Sell(std::shared_ptr<const Qor::Engine::ProductData> product) { Products.push_back(std::make_shared<Product>(std::move(product))); }
    // The sku is made from the product's own id, so gems becomes sku.gems, and the answer is
    // whatever the listener returns. Each completed purchase carries the same order number.
    bool Complete(const std::string& product) { return Rules.lock()->OnProductPurchased(product, "sku." + product, "order 1"); }
    void Fail(const std::string& product, Qor::Engine::PurchaseError error) { Rules.lock()->OnProductPurchaseFailed(product, "sku." + product, error); }

    bool ProductsReceived() const override { return !Products.empty(); }
    std::vector<std::shared_ptr<const Qor::Engine::IInAppProduct>> AvailableProducts() const override { return Products; }
    void PurchaseConsumable(const Qor::Engine::ProductData& product) override { Wanted.push_back(product.Id.StringValue()); }
    void SetListener(std::weak_ptr<Qor::Engine::IPurchaseListener> rules) override { Rules = std::move(rules); }
};

#pragma once

#include "client/store/billing.h"
#include "platform/scene/ref.h"

#include <filesystem>
#include <functional>
#include <map>

namespace Qor::Client {

// Stands in for the billing service on a device without one: sells everything at its reference price and takes no money. Purchases
// stay in a file of their own until they are consumed, however the program ends.
class LocalBilling final : public IBilling, public Platform::Living {
public:
    explicit LocalBilling(std::filesystem::path file) : file(std::move(file)) {}

    // Puts the question whether to buy to the player. Where nobody asks, everything is bought.
    std::function<void(const std::string& question, std::function<void(bool)> answer)> Ask;

    void Initialize(IBillingListener& listener, const std::string& publicKey) override;
    void QueryInventory(const std::vector<std::shared_ptr<const Engine::ProductData>>& products) override;
    void Purchase(const std::string& productId, const std::string& developerPayload) override;
    void Consume(const std::string& productId) override;
    void Update() override;
private:
    std::vector<BillingPurchase> Owned() const;
    void Decide(bool isBought, const std::string& productId, const std::string& developerPayload);
    void Sell(const std::string& productId, const std::string& developerPayload);
    bool TrySetOwned(const std::vector<BillingPurchase>& purchases) const;

    std::filesystem::path file;
    IBillingListener* listener = nullptr;
    std::map<std::string, std::string> questions; // by product
    std::vector<std::function<void()>> answers;   // given in the next frame
};

}

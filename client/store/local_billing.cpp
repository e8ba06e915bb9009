/*
 * Plays the billing service with a file of receipts on this device. The public calls only queue
 * their answers, and Update runs them, so the listener never hears back from within its own call.
 * Initialize must come first, since it sets the listener that the answers use. The file is read
 * anew for each sale, consumption and inventory, and written before success is reported.
 */
#include "client/store/local_billing.h"

#include "core/log.h"
#include "engine/config/product_data.h"
#include "engine/foundation/localization.h"
#include "engine/foundation/str.h"
#include "engine/foundation/uuid.h"
#include "platform/storage/files.h"

#include <nlohmann/json.hpp>

#include <algorithm>
#include <cmath>

namespace Qor::Client {

using Json = nlohmann::json;

// Each purchase is kept as the receipt that its buyer gets.
std::vector<BillingPurchase> LocalBilling::Owned() const {
    std::vector<BillingPurchase> purchases;
    // A missing file counts as an empty list. Parsing is told not to throw, so broken text gives a
    // value that is no array, which is logged and yields no purchases.
    auto receipts = Json::parse(Platform::ReadFile(file).value_or("[]"), nullptr, false);
    if (!receipts.is_array()) ShopLog.Error("The purchases in {0} can't be read", file.string());
    for (auto& receipt : receipts)
        if (receipt.is_object())
            purchases.push_back(
                {receipt.value("orderId", ""), receipt.value("productId", ""), BillingState::Purchased, receipt.dump(), ""});
    return purchases;
}

bool LocalBilling::TrySetOwned(const std::vector<BillingPurchase>& purchases) const {
    auto receipts = Json::array();
    // Data must be valid JSON here; both Owned and Sell fill it with the dump of a receipt.
    for (auto& purchase : purchases) receipts.push_back(Json::parse(purchase.Data));
    try {
        Platform::ReplaceFile(file, receipts.dump());
        return true;
    } catch (const std::system_error& error) {
        ShopLog.Exception(error);
        return false;
    }
}

void LocalBilling::Initialize(IBillingListener& newListener, const std::string&) {
    listener = &newListener;
    answers.push_back([this] { listener->OnBillingSupported(); });
}

// $4.99 or 4,99 $, as the player writes it.
static std::string DollarText(int64_t cents) {
    // 499 cents become "$4.99", or "4,99 $" where the decimal sign is a comma. The no-break space
    // keeps number and sign on one line.
    auto price = Engine::Str::FormatDecimal(float(cents) / 100, "{0:0.00}");
    return DecimalSign == "." ? "$" + price : price + "\u00a0$";
}

void LocalBilling::QueryInventory(const std::vector<std::shared_ptr<const Engine::ProductData>>& products) {
    std::vector<BillingProduct> sold;
    for (auto& product : products) {
        // Rounded, as the product may fall just short of a whole cent and would lose one if cut
        // off. A price of 4.99 gives 499 cents, and 499 * 10,000 = 4,990,000 millionths.
        auto cents = std::llround(product->ReferencePriceUsd * 100);
        auto price = DollarText(cents);
        sold.push_back({product->GooglePlayStoreProductId, price, cents * 10'000, "USD"});
        // Kept for Purchase, which shows it to the player. A product that was not queried before
        // has an empty question.
        questions[product->GooglePlayStoreProductId] = Format(Engine::GetLocalization("device.purchase.desc"), product->Name(), price);
    }
    // The purchases are read when the answer runs, so sales queued ahead of it are included.
    answers.push_back([this, sold] { listener->OnQueryInventorySucceeded(Owned(), sold); });
}

void LocalBilling::Purchase(const std::string& productId, const std::string& developerPayload) {
    answers.push_back([this, productId, developerPayload] {
        // With nobody to ask, the sale goes through directly.
        if (!Ask) return Sell(productId, developerPayload);
        Ask(questions[productId], [own = Platform::Ref(*this), productId, developerPayload](bool isBought) {
            if (own) own->Decide(isBought, productId, developerPayload); // else the program has ended
        });
    });
}

void LocalBilling::Decide(bool isBought, const std::string& productId, const std::string& developerPayload) {
    // The player may decide at any time, even within the call of Ask. Queuing the result keeps the
    // listener's calls inside Update.
    answers.push_back([this, isBought, productId, developerPayload] {
        if (isBought)
            Sell(productId, developerPayload);
        else
            listener->OnPurchaseFailed("Not wanted", BillingResponse::UserCanceled);
    });
}

void LocalBilling::Sell(const std::string& productId, const std::string& developerPayload) {
    auto owned = Owned();
    // A product can be owned once; it has to be consumed before it can be bought again.
    if (std::ranges::find(owned, productId, &BillingPurchase::ProductId) != owned.end())
        return listener->OnPurchaseFailed("Item already owned", BillingResponse::ItemAlreadyOwned);
    Json receipt = {{"orderId", Engine::RandomUuid()}, {"productId", productId}, {"developerPayload", developerPayload}};
    BillingPurchase purchase{receipt["orderId"], productId, BillingState::Purchased, receipt.dump(), ""};
    owned.push_back(purchase);
    // The receipt is in the file before the listener hears of the purchase. If the game ends
    // before consuming it, the next inventory still lists it.
    if (!TrySetOwned(owned)) return listener->OnPurchaseFailed("Not written", BillingResponse::Fatal);
    listener->OnPurchaseSucceeded(purchase);
}

void LocalBilling::Consume(const std::string& productId) {
    answers.push_back([this, productId] {
        auto owned = Owned();
        auto purchase = std::ranges::find(owned, productId, &BillingPurchase::ProductId);
        if (purchase == owned.end()) return listener->OnConsumePurchaseFailed("Item not owned");
        // Copied because erasing invalidates the iterator, and the listener still needs the
        // purchase.
        auto consumed = *purchase;
        owned.erase(purchase);
        if (!TrySetOwned(owned)) return listener->OnConsumePurchaseFailed("Not written");
        listener->OnConsumePurchaseSucceeded(consumed);
    });
}

void LocalBilling::Update() {
    // The list is taken out before it runs. Answers may queue further ones, which would upset a
    // loop over the same vector; they land in the fresh list and wait for the next Update.
    for (auto& answer : std::exchange(answers, {})) answer();
}

}

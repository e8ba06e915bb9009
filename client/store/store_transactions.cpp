/*
 * Drives one transaction at a time through its states. Update polls the billing service, takes up
 * an old purchase if nothing is running and lets Step do what the state asks for. Purchasing and
 * Consuming wait for the billing service, Validating and Claiming for the server, until a callback
 * moves the state on. A bought product passes through Purchase, Validate, Claim, Consume and
 * Consumed; a failed purchase goes straight to Consumed, and one from the unconsumed queue starts
 * at Consume. Finish clears the transaction and tells the listener of a failure.
 */
#include "client/store/store.h"
#include "core/log.h"
#include "engine/config/product_data.h"
#include "protocol/game.h"

#include <openssl/evp.h>

#include <algorithm>

// One purchase from the money to its end.
namespace Qor::Client {

using namespace Engine;

static constexpr double SecondsUntilAskedAgain = 10; // within the player's patience

std::string Store::Transaction::ToString() const {
    return Format("[Transaction]  Id: {0} ProductId: {1} GoogleProductId: {2} Action: {3} Error: {4}", Id(), ProductId, StoreProductId,
                  Action, Error ? Value(*Error) : Value());
}

static std::string ToBase64(const std::string& text) {
    // Base64 writes 4 characters for 3 bytes or a rest of them, and EVP_EncodeBlock adds a zero
    // that its result doesn't count. Five bytes need (5 + 2) / 3 * 4 + 1 = 9 places, which the
    // resize cuts to the 8 characters of text.
    std::string encoded((text.size() + 2) / 3 * 4 + 1, '\0'); // with a final zero
    encoded.resize(size_t(EVP_EncodeBlock(reinterpret_cast<unsigned char*>(encoded.data()),
                                          reinterpret_cast<const unsigned char*>(text.data()), int(text.size()))));
    return encoded;
}

// --- beginning one ---

std::optional<PurchaseError> Store::WhyNotSold(const ProductData& product) const {
    auto isProduct = [&](auto& other) { return other->Id == product.Id; };
    auto no = [&](PurchaseError error, std::string_view why) {
        ShopLog.Debug(why, product.Id);
        return error;
    };
    if (!billingSupported) return no(PurchaseError::StoreDisabled, "Purchases not enabled");
    if (transaction) return no(PurchaseError::PurchaseInProgress, "Purchase in progress");
    // Empty from the moment the inventory is asked until it has answered, so nothing is sold in
    // between.
    if (!receivedProducts) return no(PurchaseError::ProductsNotReceived, "Produts not received");
    if (product.GooglePlayStoreProductId.empty()) return no(PurchaseError::InvalidProduct, "No google play store product id");
    // A test product isn't part of the inventory query, so being among the requested configs has
    // to do. A product for money must have come back from the billing service as well.
    if (product.Type == ProductType::Test && std::ranges::none_of(productConfigs, isProduct))
        return no(PurchaseError::InvalidProduct, "Test product has no config {0}");
    if (product.Type == ProductType::Money && !FindReceived(product.Id.StringValue()))
        return no(PurchaseError::InvalidProduct, "Product not available {0}");
    return std::nullopt;
}

void Store::PurchaseConsumable(const ProductData& product) {
    if (auto error = WhyNotSold(product)) return TellFailure(product.Id.StringValue(), product.GooglePlayStoreProductId, *error);
    // Stays set until the validation is requested, the claim begins or a failure is told.
    purchaseDialogOpen = true;
    // A new transaction starts in the state Purchase; the billing service is called only by the
    // next Step.
    transaction = Transaction();
    transaction->ProductId = product.Id.StringValue();
    transaction->StoreProductId = product.GooglePlayStoreProductId;
    ShopLog.Debug("Purchasing consumable {0}", *transaction);
}

void Store::ActivateOldPurchase() {
    // Old purchases wait for an inventory answer, because their product is looked up among the
    // configs of the last request.
    if (!billingSupported || !receivedProducts) return;
    if (!transaction) ActivateOldPurchase(unvalidatedPurchases, TransactionState::Validate, CompleteAction::Dispatch, "unvalidated");
    // Unvalidated purchases come first, since the player still has to get something for them. The
    // second queue has its turn only when the first has started nothing.
    if (!transaction) ActivateOldPurchase(unconsumedPurchases, TransactionState::Consume, CompleteAction::None, "unconsumed");
}

void Store::ActivateOldPurchase(std::deque<BillingPurchase>& queue, TransactionState state, CompleteAction action, std::string_view kind) {
    if (queue.empty()) return;
    auto purchase = std::move(queue.front());
    queue.pop_front();
    ShopLog.Debug("Activating {0} purchase {1}", kind, purchase.OrderId);
    // Without a config the purchase leaves the queue and no transaction starts. As it has not been
    // consumed, a later inventory may report it again, perhaps with other configs.
    if (auto config = FindConfig(purchase.ProductId))
        transaction = {config->Id.StringValue(), config->GooglePlayStoreProductId, state, action, std::nullopt, std::move(purchase)};
    else
        ShopLog.Error("No product config found for {0} purchase {1}", kind, purchase.OrderId);
}

// --- its steps; the states in between wait for the billing service or the server ---

void Store::Update() {
    // The billing service goes first, so that an answer given during its update is acted on by
    // Step in the same pass.
    billing.Update();
    ActivateOldPurchase();
    if (transaction) Step();
}

void Store::Step() {
    switch (transaction->State) {
    case TransactionState::Purchase:
        ShopLog.Debug("Iniating purchase {0}", *transaction);
        // The state changes before the call, so that an answer given within the call finds
        // Purchasing. Set afterwards, it would overwrite what the answer had set.
        transaction->State = TransactionState::Purchasing;
        return billing.Purchase(transaction->StoreProductId, ToBase64(transaction->ProductId));
    case TransactionState::Validate:
        return RequestValidation();
    case TransactionState::Validating:
    case TransactionState::Claiming: // then the check says that it has been claimed
        // A request sent at second 100 is repeated from second 110 on. If nobody is logged in by
        // then, the time stays past and each further Step tries again.
        if (world.Time.Real >= askAgainAt) RequestValidation();
        return;
    case TransactionState::Claim:
        return Claim();
    case TransactionState::Consume:
        ShopLog.Debug("Consuming purchase {0}", *transaction);
        transaction->State = TransactionState::Consuming;
        return billing.Consume(transaction->StoreProductId);
    case TransactionState::Consumed:
        ShopLog.Debug("Consumed purchase {0}", *transaction);
        return Finish();
    default:
        return;
    }
}

// Waits while nobody is logged in.
void Store::RequestValidation() {
    auto rules = listener.lock();
    if (!rules) return;
    ShopLog.Debug("Requesting validation {0}", *transaction);
    // Needs a transaction with a purchase. That holds for the states which lead here, because
    // Validate is entered only with a purchase set, and a purchase that failed skips them.
    auto& paid = *transaction->Purchase;
    auto purchase = std::make_shared<Pb::Game::Purchase>();
    purchase->TransactionId = transaction->Id();
    purchase->ProductId = transaction->ProductId;
    purchase->Store = Pb::Game::Purchase::StoreType::GooglePlayStore;
    purchase->GooglePlayStore = std::make_shared<Pb::Game::Purchase::GooglePlayStoreData>();
    purchase->GooglePlayStore->Receipt = paid.Data;
    purchase->GooglePlayStore->Signature = paid.Signature;
    purchase->Tarvo = std::make_shared<Pb::Game::Purchase::TarvoTrackingData>();
    // Null if the billing service sent no details for this product. Only the tracking data
    // suffers: its price and offer stay empty or 0, and the receipt goes out all the same.
    auto product = FindReceived(transaction->ProductId);
    purchase->Tarvo->DisplayedPrice = product ? product->FormattedPrice() : "";
    purchase->Tarvo->PriceLocale = product ? product->CurrencyCode() : "";
    purchase->Tarvo->IapSku = transaction->StoreProductId;
    purchase->Tarvo->ReceiptId = paid.OrderId;
    purchase->Tarvo->DisplayedPriceFloat = product ? float(product->Price()) : 0;
    purchase->Tarvo->OfferType = product ? product->Config().OfferType : "";
    purchase->Tarvo->OfferName = product ? product->Config().OfferName : "";
    purchaseDialogOpen = false;
    // Any request but the one from Validate may be a repeat, so two answers can arrive for this
    // order. IsExpected then takes the surplus one calmly.
    if (transaction->State != TransactionState::Validate) askedAgain.insert(transaction->Id());
    // Claiming has to stay as it is: OnPurchaseValidationFailed tells by it that a refusal means
    // an order already claimed.
    if (transaction->State != TransactionState::Claiming) transaction->State = TransactionState::Validating;
    askAgainAt = world.Time.Real + SecondsUntilAskedAgain;
    rules->ValidatePurchase(std::move(purchase));
}

// The rules give the player what he has bought. A product that they don't know is kept for a later start.
void Store::Claim() {
    auto rules = listener.lock();
    if (!rules) return;
    purchaseDialogOpen = false;
    // Set before the rules are called, because an answer to the claim is accepted only in this
    // state.
    transaction->State = TransactionState::Claiming;
    askAgainAt = world.Time.Real + SecondsUntilAskedAgain;
    auto claimed = *transaction;
    // When the rules decline, the transaction ends without being consumed. Enqueue no longer finds
    // the order here and accepts it when an inventory reports it again.
    if (!rules->OnProductPurchased(claimed.ProductId, claimed.StoreProductId, claimed.Id())) transaction.reset();
}

void Store::Finish() {
    // Takes the transaction out first, so that during the calls below PurchaseInProgress is
    // already false and Enqueue doesn't mistake an order for the running one.
    auto finished = *std::exchange(transaction, std::nullopt);
    ShopLog.Debug("Resetting transaction {0}", finished);
    // If the player has paid after all, the inventory brings the purchase back and it is validated
    // like any other old one.
    if (std::exchange(mayOwnPurchase, false)) QueryInventory();
    // What came from the unconsumed queue has the action None and ends silently, even if consuming
    // failed.
    if (finished.Action == CompleteAction::Dispatch && finished.Error)
        TellFailure(finished.ProductId, finished.StoreProductId, *finished.Error);
}

void Store::TellFailure(const std::string& productId, const std::string& skuId, PurchaseError error) {
    purchaseDialogOpen = false;
    if (auto rules = listener.lock())
        rules->OnProductPurchaseFailed(productId, skuId, error);
    else
        ShopLog.Debug("No ProductPurchaseFailedEvent listener"); // whoever began it has logged out
}

void Store::Fail(PurchaseError error, TransactionState next) {
    // The first error is the cause and the one told. If validation fails and then consuming fails
    // too, the listener hears ValidationFailed.
    if (!transaction->Error) transaction->Error = error;
    transaction->State = next;
}

// --- what the billing service answers ---

// It may also report an earlier order, which is not what is being bought.
void Store::OnPurchaseSucceeded(const BillingPurchase& purchase) {
    ShopLog.Debug("OnPurchaseSucceeded {0}", purchase.OrderId);
    if (!transaction || transaction->State != TransactionState::Purchasing) return;
    // Taking such an order would tie the new purchase to an old receipt. The transaction goes on
    // waiting for its own.
    if (purchase.ProductId != transaction->StoreProductId || consumedOrders.contains(purchase.OrderId)) return;
    transaction->Purchase = purchase;
    transaction->State = TransactionState::Validate;
}

static PurchaseError ErrorOf(int32_t response) {
    switch (response) {
    case BillingResponse::Canceled:
        return PurchaseError::Canceled;
    case BillingResponse::ServiceUnavailable:
        return PurchaseError::ServiceUnavailable;
    case BillingResponse::BillingUnavailable:
        return PurchaseError::BillingUnavailable;
    case BillingResponse::ItemUnavailable:
        return PurchaseError::ItemUnavailable;
    case BillingResponse::Developer:
        return PurchaseError::Developer;
    case BillingResponse::Fatal:
        return PurchaseError::Fatal;
    case BillingResponse::ItemAlreadyOwned:
        return PurchaseError::ItemAlreadyOwned;
    case BillingResponse::ItemNotOwned:
        return PurchaseError::ItemNotOwned;
    case BillingResponse::UserCanceled:
        return PurchaseError::UserCanceled;
    // An unfamiliar code counts as Unknown, which makes OnPurchaseFailed have the inventory asked.
    default:
        return PurchaseError::Unknown;
    }
}

// There is nothing to consume: what the player owns under this id was paid earlier. After some errors the inventory has to say
// whether he has paid.
void Store::OnPurchaseFailed(const std::string& error, int32_t response) {
    ShopLog.Debug("OnPurchaseFailed {0} {1}", error, response);
    // Undecided is no end: the transaction stays in Purchasing until a later answer settles it.
    if (!transaction || transaction->State != TransactionState::Purchasing || response == BillingResponse::Undecided) return;
    auto reason = ErrorOf(response);
    // After ItemAlreadyOwned, for example, Finish asks the inventory, and a paid order found there
    // is validated. After UserCanceled it isn't asked.
    mayOwnPurchase = reason == PurchaseError::ServiceUnavailable || reason == PurchaseError::Fatal ||
                     reason == PurchaseError::ItemAlreadyOwned || reason == PurchaseError::Unknown;
    Fail(reason, TransactionState::Consumed);
}

void Store::OnConsumePurchaseSucceeded(const BillingPurchase& purchase) {
    ShopLog.Debug("OnConsumePurchaseSucceeded {0}", purchase.OrderId);
    if (!transaction || transaction->State != TransactionState::Consuming) return;
    // Remembered for the rest of the program, so that a late report of this order can't pass for
    // the next purchase of the same product.
    consumedOrders.insert(transaction->Id());
    transaction->State = TransactionState::Consumed;
}

void Store::OnConsumePurchaseFailed(const std::string& error) {
    ShopLog.Warning("OnConsumePurchaseFailed {0}", error);
    // The order isn't entered in consumedOrders, since the player may still own it.
    if (transaction && transaction->State == TransactionState::Consuming) Fail(PurchaseError::Consume, TransactionState::Consumed);
}

// --- what the server answers ---

bool Store::IsExpected(std::string_view operation, TransactionState state, const std::string& transactionId) const {
    // Must come before the checks that log errors. If an order was asked about twice, the first
    // answer moves Validating to Claim; the second finds Claim and is dropped with a debug line
    // only.
    if (askedAgain.contains(transactionId) && (!transaction || transaction->State != state)) {
        ShopLog.Debug("{0} : answered before", operation);
        return false;
    }
    if (!transaction) {
        ShopLog.Error("{0} : activeTransaction is null", operation);
        return false;
    }
    if (transaction->State != state) {
        ShopLog.Error("{0} : activeTransaction state is {1} ", operation, transaction->State);
        return false;
    }
    // A transaction without a purchase has an empty id, which an empty answer would otherwise
    // match.
    if (transactionId.empty() || transactionId != transaction->Id()) {
        ShopLog.Error("{0} : transaction ids don't match {1} != {2}", operation, transactionId, transaction->Id());
        return false;
    }
    return true;
}

void Store::OnPurchaseValidated(const std::string& transactionId) {
    if (IsExpected("OnPurchaseValidated", TransactionState::Validating, transactionId)) transaction->State = TransactionState::Claim;
}

void Store::OnPurchaseValidationRetry(const std::string& transactionId) {
    ShopLog.Debug("OnPurchaseValidationRetry {0}", transactionId);
    // Moves the next request back without changing the state: an answer at second 104 puts it at
    // 114 instead of 110.
    askAgainAt = world.Time.Real + SecondsUntilAskedAgain;
}

void Store::OnPurchaseValidationFailed(const std::string& transactionId) {
    bool isClaimed = transaction && transaction->State == TransactionState::Claiming && transactionId == transaction->Id();
    // Only a repeated request can be refused because of the claim, hence the look into askedAgain.
    if (isClaimed && askedAgain.contains(transactionId)) {
        transaction->State = TransactionState::Consume; // the claim has arrived, only its answer has not
        return;
    }
    // A purchase that fails validation is still consumed, without a claim. The error is kept in
    // the transaction until Finish tells it.
    if (IsExpected("OnPurchaseValidationFailed", TransactionState::Validating, transactionId))
        Fail(PurchaseError::ValidationFailed, TransactionState::Consume);
}

void Store::OnPurchaseClaimed(const std::string& transactionId, bool success) {
    if (!IsExpected("OnPurchaseClaimed", TransactionState::Claiming, transactionId)) return;
    ShopLog.Debug("OnPurchaseClaimed {0} {1}", transactionId, success);
    if (!success) ShopLog.Error("The server refused the claim of purchase {0}", transactionId);
    // Refused or not, the purchase is consumed now, as the rules gave out the product when the
    // claim began.
    transaction->State = TransactionState::Consume;
}

}

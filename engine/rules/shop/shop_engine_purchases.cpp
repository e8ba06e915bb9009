/*
 * Carries a purchase from the store's callbacks to the player's state, the server and the
 * interface. A nested listener turns the callbacks into calls on the engine, its game and its
 * dispatcher, and activePurchase holds the one purchase under way. A success grants the product,
 * sends the claim together with the state from before it and posts a finished event; a failure of
 * the active purchase posts the same kind of event. Both empty activePurchase before they call
 * whatever waited, so a continuation finds the place free. A success with no active purchase is
 * granted all the same.
 */
#include "core/log.h"
#include "engine/config/config.h"
#include "engine/config/product_data.h"
#include "engine/game/game_exts.h"
#include "engine/game/metagame.h"
#include "engine/messages/actions.h"
#include "engine/messages/battle_events.h"
#include "engine/messages/game_events.h"
#include "engine/player/player.h"
#include "engine/rules/shop/shop_engine.h"
#include "protocol/messages.h"

// Purchases for money. The platform's store takes the money and has it validated; here the player gets what he has bought, and
// whatever waited for it goes on.
namespace Qor::Engine {

class ShopEngine::PurchaseListener : public IPurchaseListener {
public:
    explicit PurchaseListener(ShopEngine& shop) : shop(shop) {}
    // A renewal can be offered only once the store's products are known, so their arrival is a
    // moment to look at the subscriptions again.
    void OnProductsReceived() override { GameExts::ShopCheckSubscriptions(shop.game); }
    // Only passes the purchase on to the server. Nothing is granted until OnProductPurchased is
    // called.
    void ValidatePurchase(std::shared_ptr<Pb::Game::Purchase> purchase) override {
        Pb::Messages::C2S_InAppValidatePurchase request;
        request.Purchase = std::move(purchase);
        shop.dispatcher.Send(request);
    }
    bool OnProductPurchased(const std::string& productId, const std::string& skuId, const std::string& transactionId) override {
        return shop.OnProductPurchased(ProductId(productId), skuId, transactionId);
    }
    void OnProductPurchaseFailed(const std::string& productId, const std::string&, PurchaseError error) override {
        shop.OnProductPurchaseFailed(ProductId(productId), error);
    }
private:
    // A plain reference: the store shares ownership of the listener, not of the engine, so the
    // engine must still exist whenever the listener is called.
    ShopEngine& shop;
};

// The listener gets the engine while it is still being built, so its constructor may store the
// reference but not use it.
ShopEngine::ShopEngine(Engine::Metagame& metagame) : RuleEngine(metagame), purchases(std::make_shared<PurchaseListener>(*this)) {
    game.Store.SetListener(purchases);
    UpdateRefreshTimes();
}

ShopEngine::~ShopEngine() = default;

Routine ShopEngine::HandleAction(InAppPurchaseProductAction action) {
    // Turned away before anything is stored, so the purchase under way keeps its continuation.
    if (activePurchase) {
        std::vector<Value> reason(1, "Another in-app purchases already in progress.");
        co_yield Info("Shop.PurchaseFailed", reason);
        co_return;
    }
    // Only the product is filled in. A purchase started here has nothing waiting for it, unlike
    // one made for missing gems.
    ShopPurchase purchase;
    purchase.Product = action.ProductId;
    BeginPurchase(std::move(purchase), *conf.GetProduct(action.ProductId));
}

bool ShopEngine::OnProductPurchased(const ProductId& id, const std::string& skuId, const std::string& transactionId) {
    ShopLog.Debug("Product purchased: {0} transactionId: {1}", id, transactionId);
    auto product = conf.TryGetProduct(id);
    if (!product) {
        ShopLog.Error("A product was purchased that nobody knows: {0}", id);
        // This also frees activePurchase if it was waiting for this product; otherwise the next
        // purchase would be refused as already in progress.
        OnProductPurchaseFailed(id, PurchaseError::InvalidProduct);         // the player doesn't wait for it
        return false;
    }
    // Must be taken before ClaimPurchase changes the player, as SendChange hands it over as the
    // state before the claim.
    auto before = player.StateBefore();
    int32_t gems = 0;
    {
        // The block ends the tracking scope right after the grant and the revenue. A scope that is
        // already active stays in force.
        auto scope = callbacks.UseTrackingInstanceIfNotActive(TrackingInstance::shop_purchase);
        gems = player.ClaimPurchase(skuId, *product);                       // the first purchase may bring more
        // Without a matching store product there is no price to report, so the revenue is skipped
        // while the grant stands.
        if (auto sold = GetInAppProduct(id)) callbacks.TrackRevenue(*product, *sold, skuId, transactionId);
    }
    player.TrackPurchase(float(product->ReferencePriceUsd));
    Pb::Messages::C2S_InAppPurchaseClaim claim;
    claim.TransactionId = transactionId;
    claim.Time = Now();
    SendChange(std::move(before), std::move(claim));

    if (product->Days > 0) TellOfSubscription(*product);
    auto finished = std::make_shared<InAppPurchaseFinishedEvent>();
    finished->Success = true;
    finished->ProductData = product;
    finished->Gems = gems;
    if (auto purchase = std::exchange(activePurchase, std::nullopt))
        Resume(*purchase, *finished);
    else
        TellOfUnclaimedPurchase(*product, gems);
    // Posted last because Resume still writes the continuation into this event.
    Post(std::move(finished));
    return true;
}

// In a battle at once, else when the client has shown the purchase.
void ShopEngine::Resume(const ShopPurchase& purchase, InAppPurchaseFinishedEvent& finished) {
    if (purchase.Product != finished.ProductData->Id) return;
    // Outside a battle the continuation travels with the event and isn't called here.
    finished.OnSuccessRoutine = purchase.GemPurchase.OnSuccessRoutine;
    finished.OnSuccessAction = purchase.GemPurchase.OnSuccessAction;
    if (!purchase.BattleGemPurchase) return;
    callbacks.ShopClientDisableOverlay();
    if (purchase.BattleGemPurchase->OnSuccessAction) purchase.BattleGemPurchase->OnSuccessAction();
}

// One that an earlier run of the game had not finished.
void ShopEngine::TellOfUnclaimedPurchase(const ProductData& product, int32_t gems) const {
    if (product.Group == ProductGroup::Gems)
        Tell("Shop.UnclaimedPurchases", {product.Name(), gems});
    else
        Tell("Shop.UnclaimedPurchases2", {product.Name()});
}

void ShopEngine::OnProductPurchaseFailed(const ProductId& product, PurchaseError reason) {
    ShopLog.Debug("Product purchase failed: {0} reason: {1}", product, reason);
    // A late or foreign failure must not end a purchase of another product that is still under
    // way.
    if (!activePurchase || activePurchase->Product != product) {
        ShopLog.Debug("Received failure for non-active in-app purchase");
        return;
    }
    auto text = GetLocalization(Format("shop.purchase.error.{0}", reason));
    // The check above guarantees a value here. The purchase is moved out first, since
    // OnFailureAction below may start another one.
    auto purchase = *std::exchange(activePurchase, std::nullopt);
    auto finished = std::make_shared<InAppPurchaseFinishedEvent>();
    if (purchase.BattleGemPurchase) {
        ShopLog.Debug("Battle gem purchase failed");
        callbacks.ShopClientDisableOverlay();
        if (purchase.BattleGemPurchase->OnFailureAction) purchase.BattleGemPurchase->OnFailureAction(PurchaseFailed(text));
    } else {                                                                // else the battle's notice says why, and leads on
        finished->Reason = text;
        finished->ReasonId = "Shop.PurchaseFailed";
    }
    Post(std::move(finished));
}

}

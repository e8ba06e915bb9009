/*
 * Carries a tap on a card through to the request. Buy, ShowInfo and FollowShortcut are the ways
 * in; the first two may put a question through Ask, whose confirming button leads to Order. Order
 * sends money purchases to the device's store under an overlay and hands the others to the rule
 * for their group. Watch runs beside this and holds the action blocker while a paid purchase waits
 * for its answer.
 */
#include "client/screens/shop/shop_purchases.h"

#include "client/screens/chests/chest_info.h"
#include "client/screens/meta_client.h"
#include "client/screens/shop/shop_client.h"
#include "client/screens/shop/shop_offers.h"
#include "client/shell/action_blocker.h"
#include "client/shell/client_handler.h"
#include "client/shell/notification.h"
#include "client/shell/notification_handler.h"
#include "client/shell/screen_handler.h"
#include "core/log.h"
#include "engine/config/product_data.h"
#include "engine/game/game_exts.h"
#include "engine/game/metagame.h"
#include "engine/messages/game_events.h"
#include "engine/player/player.h"
#include "engine/rules/shop/offer_engine.h"
#include "platform/scene/view.h"
#include "platform/ui/button.h"
#include "platform/ui/graphic.h"
#include "platform/ui/input.h"
#include "platform/ui/text.h"

namespace Qor::Client {

using namespace Engine;
using namespace Platform;

// The question before a purchase.
struct ShopPurchases::Question : ViewOf<ShopPurchases::Question> {
    // These links aren't optional, so Ask looks for Details before it binds a dialog.
    static inline const Strings Of{"Notifications/Shop.Buy"};
    Link<Image> Icon{*this, "Icon"}, Currency{*this, "CurrencyIcon"};
    Link<Object> Details{*this, "Details"}, OneTime{*this, "DetailsOneTime"};
    Link<Text> Amount{*this, "Details/Amount"}, NormalAmount{*this, "NormalAmount"}, OneTimeAmount{*this, "OneTimeAmount"};
    Link<Button> BuyButton{*this, "YesButton"};
};
ShopPurchases::ShopPurchases(MetaClient& client) : ClientBase(client) { world.Poll.Add<&ShopPurchases::Watch>(*this); }

void ShopPurchases::EnableOverlay() {
    // The index is the number of dialogs on the canvas, which changes, so it is set anew each time
    // the overlay is enabled.
    screens.GetOverlay(OverlayTypes::PurchaseInProgress).SetSiblingIndex(hub.DialogCanvas.ChildCount());
    screens.EnableOverlay(OverlayTypes::PurchaseInProgress);
}
void ShopPurchases::DisableOverlay() { screens.DisableOverlay(OverlayTypes::PurchaseInProgress); }

// As long as the device's store asks, the player decides. Then the server has to answer.
void ShopPurchases::Watch() {
    bool isPaid = game.Store.PurchaseInProgress() && !game.Store.PurchaseDialogOpen();
    bool waits = isPaid && screens.IsOverlayShown(OverlayTypes::PurchaseInProgress);
    // Acts only on a change: BePatient is called once when the wait begins, and assigning an empty
    // Hold lets go of it when the wait ends.
    if (waits != bool(answer)) answer = waits ? hub.ActionBlocker->BePatient() : Hold();
}

// --- what the buttons of a card do ---

void ShopPurchases::Buy(const Product& product) {
    if (product->IsOffer()) {
        if (metagame.OfferEngine->IsOfferActive(*product)) Order(product);
    } else if (product->NotificationId.IsEmpty()) Order(product);
    else if (!Ask(product)) {
        ShopLog.Warning("Notification {0} was not a StoreNotification! Unable to init, will just buy automatically...", product->NotificationId);
        Order(product);
    }
}

void ShopPurchases::ShowInfo(const Product& product) {
    if (product->Group == ProductGroup::Chests) OpenChestInfo(product);
    else if (product->IsOffer()) meta.ShopOffers->InstantiateNotificationOffer({product});
    else if (!product->NotificationId.IsEmpty()) Ask(product);
}

void ShopPurchases::FollowShortcut(const Product& product) {
    // Groups without a name in the shop's list lead nowhere, but the offer is dismissed all the
    // same.
    if (auto group = ShopClient::NameOfGroup(product->Group); !group.empty()) {
        GoToShopEvent event;
        event.TargetGroup = group;
        hub.Handle(event);
    }
    meta.ShopOffers->DismissOffer(product->Id);
}

// --- the question ---

static bool IsFirstOffer(const Player& player, const ProductData& product) {
    return product.HasOneTimeOffer && player.GetPurchaseCount(product.Id.StringValue()) == 0;
}
// The sum over the whole run: 10 gems a day for 30 days make 300.
static int32_t DailyGems(const ProductData& product) { return product.DailyGemReward * product.Days; }

bool ShopPurchases::Ask(const Product& product) {
    // Doubles only the gems paid at once, not the daily ones. A first purchase of 100 with 300
    // daily gems puts 200 and, for the total, 500 into the text.
    int32_t gems = product->RewardGems * (IsFirstOffer(player, *product) ? 2 : 1);
    // The price in credits is used only when there is none in gems.
    int32_t price = product->PriceGems > 0 ? product->PriceGems : product->PriceCredits;
    auto label = product->Type == ProductType::Money ? PriceOf(metagame, *product) : Format("{0}", price);
    // The Variables go by position, so their order has to match the notification's text. The
    // callback holds its own share of the product, which thus outlives the card that asked.
    auto dialog = hub.NotificationHandler->Send(product->NotificationId,
                                                {.Variables = {gems, product->DailyGemReward, product->Days, DailyGems(*product) + gems,
                                                               product->RewardCredits, product->RewardEnergy, product->RewardBossEnergy,
                                                               product->RewardPvPEnergy, product->RewardRareSummons, product->RewardPartySize,
                                                               product->RewardRuneShards, product->RewardSoulShards},
                                                 .Calls = {[this, product] { Order(product); }},
                                                 .Texts = {{"Title", product->Name()}, {"YesButton", label}}});
    // Details marks a dialog made for purchases. Any other is hidden again, and false tells Buy to
    // order without asking.
    if (dialog && dialog->Owner().Search("Details")) {
        Question question;
        question.Bind(dialog->Owner());
        Dress(question, *product);
        return true;
    }
    if (dialog) dialog->Hide(false);
    return false;
}

void ShopPurchases::Dress(Question& question, const ProductData& product) const {
    // What a repeated purchase brings: 100 at once and 300 over the days make 400. The first one
    // adds another 100, so OneTimeAmount shows 500.
    int32_t usual = product.RewardGems + DailyGems(product);
    // Products that bring no gems have nothing to double and keep the usual details.
    bool isFirst = IsFirstOffer(player, product) && usual > 0;
    question.Icon->Sprite = product.VisualId;
    // The player may open the question for a subscription that is still running, but can't confirm
    // it.
    question.BuyButton->Interactable = !product.IsSubscription() || !player.HasActiveSubscription(product.Id.StringValue());
    question.Currency->Owner().SetActive(product.Type == ProductType::Gems);
    question.Details->SetActive(!isFirst);
    question.OneTime->SetActive(isFirst);
    question.NormalAmount->SetText(usual);
    question.OneTimeAmount->SetText(usual + product.RewardGems);
    question.Amount->SetText(usual > 0 ? Format("{0} {1}", usual, Localized("word.gems")) : "");
}

// --- the request ---

void ShopPurchases::OpenChestInfo(const Product& product) {
    // Buys nothing yet; the purchase is handed over as a callback for the chest's own screen.
    meta.ChestInfo->OpenChestInfoScreen(product->RewardChest, product->PriceGems, [this, product] { GameExts::ShopBuyChest(game, product->Id); });
}

void ShopPurchases::Order(const Product& product) {
    if (product->Type == ProductType::Money || product->Type == ProductType::Test) {
        // Comes before the request, since Watch counts a purchase as waiting only while this
        // overlay is shown.
        EnableOverlay();
        return GameExts::InAppPurchaseProduct(game, product->Id);
    }
    if (product->Type == ProductType::Offerwall) return;
    auto& input = world.The<Input>();
    input.IgnoreSecondTap();                                                // gems are spent at once
    input.DelaySecondTap();
    // Each group sold for the game's own currency needs a case here. Without one the order is only
    // logged and nothing is spent.
    switch (product->Group) {
    case ProductGroup::Chests: return OpenChestInfo(product);
    case ProductGroup::PvPEnergy: return GameExts::ShopBuyPvPEnergy(game, product->Id, {}, true);
    case ProductGroup::BossEnergy: return GameExts::ShopBuyGuildBossEnergy(game, product->Id, {}, true);
    default: ShopLog.Error("No rule sells {0}", product->Id);
    }
}

}

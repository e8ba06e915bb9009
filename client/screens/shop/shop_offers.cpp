#include "client/screens/shop/shop_offers.h"

#include "client/screens/meta_client.h"
#include "client/screens/shop/shop_client.h"
#include "client/shell/client_handler.h"
#include "client/shell/notification.h"
#include "client/shell/notification_handler.h"
#include "client/shell/scene_tools.h"
#include "core/log.h"
#include "engine/config/product_data.h"
#include "engine/foundation/metrics.h"
#include "engine/game/game.h"
#include "platform/scene/view.h"

namespace Qor::Client {

using namespace Engine;
using namespace Platform;

struct ShopOffers::Parts : View {
    static inline const Strings Of{"Notifications/Shop.Offer.Info"};
    Link<Object> Packs{*this, "Packs"};
};

struct ShopOffers::OfferDialog {
    Ref<Notification> Dialog;
    OrderedMap<ProductId, Ref<Object>> Cards;
    Action Dismissed;
};

void ShopOffers::RegisterTypes(Types& types) { types.AddView<Parts>(); }
ShopOffers::ShopOffers(MetaClient& meta) : ClientBase(meta) {}
ShopOffers::~ShopOffers() = default;

void ShopOffers::InstantiateNotificationOffer(const std::vector<Product>& offers, Action dismissed) {
    if (offers.empty()) return;
    ShopLog.Debug("Instanting notification for '{0}'", offers.front()->Id);
    auto close = [this, offers] {
        for (auto& offer : offers)
            if (DismissOffer(offer->Id, true)) return;
    };
    auto notification = hub.NotificationHandler->Send(NotificationDataId("Shop.Offer.Info"), {.Calls = {close}, .ForceNew = true});
    auto packs = notification ? notification->Owner().Search("Packs") : nullptr;
    if (!packs) return ShopLog.Error("There is no dialog for offers.");
    auto dialog = std::make_shared<OfferDialog>(OfferDialog{notification, {}, std::move(dismissed)});
    DespawnChildren(*packs);
    for (auto& offer : offers) {
        if (dialog->Cards.Contains(offer->Id)) continue;
        auto& card = meta.ShopClient->InstantiateShopProduct(*offer, true, ShopBuyActionType::Buy, OfferLayout::Normal);
        card.SetParent(*packs);
        dialog->Cards.Set(offer->Id, card);
        shown.Set(offer->Id, dialog);
        game.Callbacks.Metrics().TrackActivityUIOffer(NameOf(offer->Group), "", offer->OfferType, offer->OfferName);
    }
}

bool ShopOffers::DismissOffer(const ProductId& offer, bool forceAll) {
    auto* found = shown.Find(offer);
    if (!found) return false;
    auto dialog = *found;
    shown.Erase(offer);
    if (!dialog->Dialog) return false;
    if (auto* card = dialog->Cards.Find(offer)) {
        if (*card) (*card)->Destroy();
        dialog->Cards.Erase(offer);
    }
    if (!forceAll && !dialog->Cards.Empty()) return false;
    dialog->Dialog->Hide(true);
    if (auto dismissed = std::exchange(dialog->Dismissed, {})) dismissed();
    return true;
}

}

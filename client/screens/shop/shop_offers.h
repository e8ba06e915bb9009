#pragma once

#include "client/screens/client_base.h"
#include "client/screens/shop/shop_item.h"
#include "core/ordered_map.h"

namespace Qor::Client {

// Dialogs with offers: each holds the cards of some, and closes with the last of them.
class ShopOffers : public ClientBase {
public:
    explicit ShopOffers(MetaClient& meta);
    ~ShopOffers() override;
    static void RegisterTypes(Platform::Types& types);

    void InstantiateNotificationOffer(const std::vector<Product>& offers, Action dismissed = {});          // one dialog with all
    bool DismissOffer(const Engine::ProductId& offer, bool forceAll = false);                              // its card goes; true: so does its dialog
private:
    struct Parts;
    struct OfferDialog;
    OrderedMap<Engine::ProductId, std::shared_ptr<OfferDialog>> shown;                                     // by each offer that is in one
};

}

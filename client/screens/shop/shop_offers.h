#pragma once

#include "client/screens/client_base.h"
#include "client/screens/shop/shop_item.h"
#include "core/ordered_map.h"

namespace Qor::Client {

// Dialogs with offers: each holds the cards of some, and closes with the last of them.
class ShopOffers : public ClientBase {
public:
    explicit ShopOffers(MetaClient& client);
    ~ShopOffers() override;

    void InstantiateNotificationOffer(const std::vector<Product>& offers, Action dismissed = {});          // one dialog with all
    bool DismissOffer(const Engine::ProductId& offer, bool forceAll = false);                              // its card goes; true: so does its dialog

    bool ShowingOffers() const { return !shown.Empty(); }

    struct OfferGroup {
        int32_t SecondsLeft;                                                // until the first of them ends; -1: all have
        std::string Id;
        Engine::ProductGroup Kind;
    };
    std::vector<std::string> DistinctOfferPackGroupIds() const;             // of the offers that don't stand in the shop
    std::vector<OfferGroup> GetSortedGroups() const;                        // offers that belong together; the soonest ending first
    void ShowGroup(Platform::Object& place, const OfferGroup& group);       // as a button there, as long as it lasts
private:
    struct Parts;
    struct OfferDialog;
    OrderedMap<Engine::ProductId, std::shared_ptr<OfferDialog>> shown;                                     // by each offer that is in one
};

}

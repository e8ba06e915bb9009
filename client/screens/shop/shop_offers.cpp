/*
 * Shows offers in dialogs and sums up groups of offers for buttons elsewhere.
 * InstantiateNotificationOffer sends one dialog, fills it with cards from ShopClient and enters it
 * in the shared map under each offer's id. DismissOffer finds the dialog through that map, removes
 * the card and closes the dialog when no card is left or when forced to. The group methods work
 * from the configuration and don't touch the map: GetSortedGroups finds the time left, and
 * ShowGroup turns one group into a button or removes it.
 */
#include "client/screens/shop/shop_offers.h"

#include "client/screens/meta_client.h"
#include "client/screens/shop/shop_client.h"
#include "client/shell/client_handler.h"
#include "client/shell/notification.h"
#include "client/shell/notification_handler.h"
#include "client/shell/scene_tools.h"
#include "client/ui/tap.h"
#include "core/log.h"
#include "engine/config/config.h"
#include "engine/config/product_data.h"
#include "engine/foundation/str.h"
#include "engine/game/game.h"
#include "engine/game/metagame.h"
#include "engine/game/metrics.h"
#include "engine/rules/shop/offer_engine.h"
#include "platform/content/content.h"
#include "platform/scene/view.h"
#include "platform/ui/button.h"
#include "platform/ui/text.h"

namespace Qor::Client {

using namespace Engine;
using namespace Platform;

struct ShopOffers::Parts : ViewOf<ShopOffers::Parts> {
    static inline const Strings Of{"Notifications/Shop.Offer.Info"};
    Link<Object> Packs{*this, "Packs"};
};

// One instance is shared by the map entries of its offers. Dialog is a Ref, so it turns empty when
// the notification is destroyed by other means.
struct ShopOffers::OfferDialog {
    Ref<Notification> Dialog;
    OrderedMap<ProductId, Ref<Object>> Cards;
    Action Dismissed;
};
ShopOffers::ShopOffers(MetaClient& client) : ClientBase(client) {}
ShopOffers::~ShopOffers() = default;

void ShopOffers::InstantiateNotificationOffer(const std::vector<Product>& offers, Action dismissed) {
    if (offers.empty()) return;
    ShopLog.Debug("Instanting notification for '{0}'", offers.front()->Id);
    // Offers dismissed earlier return false, so this goes on to the first one still entered, whose
    // forced dismissal closes the whole dialog.
    auto close = [this, offers] {
        for (auto& offer : offers)
            if (DismissOffer(offer->Id, true)) return;
    };
    auto notification = hub.NotificationHandler->Send(NotificationDataId("Shop.Offer.Info"),
                                                      {.Calls = {close}, .AllowCancel = false, .ForceNew = true});
    auto packs = notification ? notification->Owner().Search("Packs") : nullptr;
    if (!packs) return ShopLog.Error("There is no dialog for offers.");
    auto dialog = std::make_shared<OfferDialog>(OfferDialog{notification, {}, std::move(dismissed)});
    DespawnChildren(*packs);
    for (auto& offer : offers) {
        // An offer listed twice gets one card, since the cards are kept by id.
        if (dialog->Cards.Contains(offer->Id)) continue;
        auto& card = meta.ShopClient->InstantiateShopProduct(*offer, ShopBuyActionType::Buy, OfferLayout::Normal);
        card.SetParent(*packs);
        dialog->Cards.Set(offer->Id, card);
        shown.Set(offer->Id, dialog);
        game.Callbacks.Metrics().TrackActivityUIOffer(NameOf(offer->Group), "", offer->OfferType, offer->OfferName);
    }
}

// True only if this call closed the dialog. With cards A and B, dismissing A gives false and then
// B gives true; an offer in no dialog gives false.
bool ShopOffers::DismissOffer(const ProductId& offer, bool forceAll) {
    auto* found = shown.Find(offer);
    if (!found) return false;
    // Copied before the erase, which invalidates the pointer into the map and may drop the last
    // other owner.
    auto dialog = *found;
    shown.Erase(offer);
    if (!dialog->Dialog) return false;
    if (auto* card = dialog->Cards.Find(offer)) {
        if (*card) (*card)->Destroy();
        dialog->Cards.Erase(offer);
    }
    if (!forceAll && !dialog->Cards.Empty()) return false;
    dialog->Dialog->Hide(true);
    // Emptied before it runs, so a callback that comes back here can't run twice.
    if (auto dismissed = std::exchange(dialog->Dismissed, {})) dismissed();
    return true;
}

// --- groups ---

std::vector<std::string> ShopOffers::DistinctOfferPackGroupIds() const {
    std::vector<std::string> ids;
    // Keeps the order of the configuration and ignores whether an offer is active at the moment.
    for (auto& product : conf.Products)
        if (product->Visible && product->Group == ProductGroup::Offer && !product->PackGroupId.empty() && !std::ranges::count(ids, product->PackGroupId))
            ids.push_back(product->PackGroupId);
    return ids;
}

// Groups without an active offer stay in the list with -1 and sort to the front. ShowGroup needs
// them to remove their buttons.
std::vector<ShopOffers::OfferGroup> ShopOffers::GetSortedGroups() const {
    std::vector<OfferGroup> groups;
    for (auto& product : conf.Products) {
        bool isTold = product->Group == ProductGroup::Offer || (product->Group == ProductGroup::ShopOffer && !product->NotificationId.IsEmpty());
        if (!product->Visible || product->PackGroupId.empty() || !isTold) continue;
        auto group = std::ranges::find(groups, product->PackGroupId, &OfferGroup::Id);
        if (group == groups.end()) group = groups.insert(group, {-1, product->PackGroupId, product->Group});
        if (!metagame.OfferEngine->IsOfferActive(*product)) continue;
        int32_t left = metagame.OfferEngine->SecondsUntilOfferEnd(*product);
        // The first active offer replaces the -1, later ones can only lower it: 300 and 120
        // seconds give 120.
        group->SecondsLeft = group->SecondsLeft < 0 ? left : std::min(group->SecondsLeft, left);
    }
    // Stable, so groups that end together keep the order of the configuration.
    std::ranges::stable_sort(groups, {}, &OfferGroup::SecondsLeft);
    return groups;
}

void ShopOffers::ShowGroup(Object& place, const OfferGroup& group) {
    constexpr size_t mostButtons = 8;
    auto button = place.Find(group.Id);
    if (group.SecondsLeft < 1) {
        if (button) button->Destroy();
        return;
    }
    if (!button) {
        // A full place takes no new button, but those already there still get their time updated.
        if (place.ChildCount() >= mostButtons) return;
        button = &world.The<Content>().Make("ShowOfferLayout", place);
        // The name is how the next call finds this button again.
        button->Name = group.Id;
        OnTap(button->GetOrAdd<Button>(), [] {});                           // nothing but its sound
    }
    std::string time;
    Str::AppendFormatToTime(time, metagame, group.SecondsLeft, true, false, Str::TimeFormat::TwoSignificant);
    button->Search("OfferTimer")->GetOrAdd<Text>().SetText(time);
}

}

#pragma once

#include "client/screens/client_base.h"
#include "client/screens/shop/shop_item.h"
#include "core/enumeration.h"
#include "core/ordered_map.h"
#include "engine/foundation/enums.h"
#include "platform/scene/routines.h"

#include <string>
#include <string_view>

namespace Qor::Client {

ENUM(ShopBuyActionType, int32_t, Buy, Info, Shortcut)                       // what a card's button does
ENUM(OfferLayout, int32_t, Normal, Small, DynamicEvent)                     // its template

// The shop page and the cards of products.
class ShopClient : public ClientBase {
public:
    explicit ShopClient(MetaClient& client);
    ~ShopClient() override;
    static void RegisterTypes(Platform::Types& types);

    Platform::Signal<Engine::ShopTab> TabOpened;
    void ShowPage();                                                        // its tab opens
    void OpenTab(Engine::ShopTab tab, const std::string& targetGroup = "");              // and scrolls the product list to a group
    void ExitShop();                                                        // to the main menu, where the shop's own page waits
    void SetScrollable(bool value);                                         // the product list
    void RefreshProducts();                                                 // redraws cards, offers and summon tab
    void RemoveProduct(const Engine::ProductId& product);                   // its card has gone
    static std::string_view NameOfGroup(Engine::ProductGroup group);        // in the product list; empty for those that no link leads to
    void RefreshPlayer() override;

    // not yet placed
    Platform::Object& InstantiateShopProduct(const Engine::ProductData& product, ShopBuyActionType buyActionType,
                                             OfferLayout layout);
    Platform::Object& InstantiateDialogProduct(const Engine::IInAppProduct& product, Action buy);        // without info
    Platform::Object& InstantiateShopBanner(const std::string& title);      // the header of a section, not yet placed
private:
    struct Parts;
    void HandleTabChange(const std::string& tab);
    Platform::Object& Pattern(std::string_view id);
    std::string MakeGroup(Engine::ProductGroup group);                      // its name, when it stands
    void InitializeHeaders();
    void InitializeProducts();
    void InitializeInAppProducts();
    void InitializeShopOffers();
    bool AddProduct(const Product& product);                                // true: it has a card now
    void RefreshProductsEnabled();
    void TrackIAPs() const;
    Routine WaitForStore();
    Routine BringIntoView(std::string group);
    std::string TemplateOf(const Engine::ProductData& product, OfferLayout layout) const;

    const std::unique_ptr<Parts> parts;
    OrderedMap<Engine::ProductId, Platform::Ref<ShopItem>> cards;           // of the list
    OrderedMap<std::string, Platform::Ref<Platform::Object>> patterns;
    Platform::Running store;                                                // until it has told what it sells
    bool hasProducts = false;
};

}

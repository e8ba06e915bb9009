#pragma once

#include "client/screens/client_base.h"
#include "core/enumeration.h"
#include "engine/foundation/enums.h"
#include "engine/foundation/ids.h"

#include <string>
#include <vector>

namespace Qor::Client {

ENUM(ShopBuyActionType, int32_t, Buy, Info, Shortcut)                       // what a card's button does
ENUM(OfferLayout, int32_t, Normal, Small, DynamicEvent)                     // its template

// The shop page and the cards of products.
class ShopClient : public ClientBase {
public:
    explicit ShopClient(MetaClient& meta);
    ~ShopClient() override;
    static void RegisterTypes(Platform::Types& types);

    Platform::Signal<Engine::ShopTab> TabOpened;
    void ShowPage();                                                        // its tab opens
    void OpenTab(Engine::ShopTab tab, const std::string& targetGroup = "");              // and scrolls the product list to a group
    void ReopenAt(Engine::ShopTab tab);                                     // this tab is open when the shop is next shown
    void SetScrollable(bool value);                                         // the product list
    void RefreshProducts();                                                 // redraws cards, offers and summon tab
    void RefreshTimers() override;
    // not yet placed
    Platform::Object& InstantiateShopProduct(const Engine::ProductData& product, bool canShowHeroInfo, ShopBuyActionType buyActionType,
                                             OfferLayout layout);
    Platform::Object& InstantiateDialogProduct(const Engine::IInAppProduct& product, Action buy);        // without info
    Platform::Object& InstantiateShopBanner(const std::string& title);      // the header of a section, not yet placed
private:
    struct Parts;
    struct Card;
    using Product = std::shared_ptr<const Engine::ProductData>;
    std::vector<Product> GoodsOf(Engine::ProductGroup group) const;         // that can be bought now
    std::string PriceOf(const Engine::ProductData& product) const;          // empty while the store has not told
    Platform::Object& MakeCard(const Engine::ProductData& product, const std::string& price, Action buy);

    const std::unique_ptr<Parts> parts;
    size_t goods = 0;                                                       // how many the store had when the list was built
};

}

#pragma once

#include "client/fwd.h"
#include "engine/foundation/ids.h"
#include "platform/scene/component.h"
#include "platform/scene/signal.h"

#include <functional>
#include <memory>
#include <string>
#include <vector>

namespace Qor::Client {

using Product = std::shared_ptr<const Engine::ProductData>;

// As the store writes it, or in gems; "n/a" while the store doesn't know the product.
std::string PriceOf(const Engine::Metagame& metagame, const Engine::ProductData& product);

// The card of a product. It shows what its layout has parts for, and goes when its offer is over.
class ShopItem : public Platform::Component {
public:
    struct Manner {
        std::function<void(const Product&)> Buy, Info;
        std::string BuyLabel;                                               // the key of a text in the place of a price in money
    };
    ShopItem();
    ~ShopItem() override;
    static void RegisterTypes(Platform::Types& types);

    void Initialize(Product product, Manner manner);
    void RefreshStatus();                                                   // of a first purchase, and of a subscription
    void Update() override;
private:
    struct Parts;
    struct Reward;
    std::vector<Reward> Rewards() const;
    void ShowPrice();
    void ShowPicture();
    void ShowValue();
    void ShowRewards();
    void ShowHeroes();
    void ShowSubscription();
    void RefreshOffer();
    bool CanBeBought() const;
    ClientHandler& Hub() const;

    const std::unique_ptr<Parts> parts;
    Product product;
    Manner manner;
    int32_t shownPurchases = -1;
};

}

#pragma once

#include "client/screens/client_base.h"
#include "client/screens/shop/shop_item.h"
#include "client/shell/holds.h"

namespace Qor::Client {

// From a touch on a product to the request for it.
class ShopPurchases : public ClientBase {
public:
    explicit ShopPurchases(MetaClient& client);

    void Buy(const Product& product);                                       // after a question, if the product has one
    void ShowInfo(const Product& product);                                  // what is in it
    void FollowShortcut(const Product& product);                            // to its like in the shop
    void EnableOverlay();                                                   // over the dialog that asked, but below what must be said meanwhile
    void DisableOverlay();
private:
    struct Question;
    bool Ask(const Product& product);                                       // false: the server may not know the question
    void Dress(Question& question, const Engine::ProductData& product) const;
    void OpenChestInfo(const Product& product);
    void Order(const Product& product);
    void Watch();
    Hold answer;                                                            // awaited from the server
};

}

#pragma once

#include "client/screens/client_base.h"

#include <memory>
#include <string>

namespace Qor::Client {

// From a touch on a product to the request for it.
class ShopPurchases : public ClientBase {
public:
    explicit ShopPurchases(MetaClient& meta);
    static void RegisterTypes(Platform::Types& types);

    using Product = std::shared_ptr<const Engine::ProductData>;
    void Buy(const Product& product, const std::string& price);             // after a question, if the product has one
    void EnableOverlay();                                                   // "purchase in progress" over everything
    void DisableOverlay();
private:
    void Ask(const Product& product, const std::string& price);
    void Order(const Product& product);
};

}

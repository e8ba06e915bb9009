#pragma once

#include "client/screens/client_base.h"

namespace Qor::Client {

class ShopPurchases : public ClientBase {
public:
    explicit ShopPurchases(MetaClient& meta);
    ~ShopPurchases() override;
    static void RegisterTypes(Platform::Types& types);

    void EnableOverlay();                                                   // "purchase in progress" over everything
    void DisableOverlay();
private:
    struct Parts;
    const std::unique_ptr<Parts> parts;
};

}

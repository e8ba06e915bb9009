#pragma once

#include "client/screens/client_base.h"

namespace Qor::Client {

class ShopOffers : public ClientBase {
public:
    explicit ShopOffers(MetaClient& meta);
    ~ShopOffers() override;
    static void RegisterTypes(Platform::Types& types);

    // one dialog with all
    void InstantiateNotificationOffer(const std::vector<std::shared_ptr<const Engine::ProductData>>& offers, Action dismissed = {});
private:
    struct Parts;
    const std::unique_ptr<Parts> parts;
};

}

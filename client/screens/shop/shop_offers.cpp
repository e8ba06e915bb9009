#include "client/screens/shop/shop_offers.h"

#include "client/missing.h"
#include "platform/scene/view.h"

namespace Qor::Client {

struct ShopOffers::Parts : Platform::View {};
void ShopOffers::RegisterTypes(Platform::Types&) {}
ShopOffers::ShopOffers(MetaClient& meta) : ClientBase(meta) {}
ShopOffers::~ShopOffers() = default;
void ShopOffers::InstantiateNotificationOffer(const std::vector<std::shared_ptr<const Engine::ProductData>>& offers,
                                              Action dismissed) { Missing(); }

}

#include "client/screens/shop/shop_purchases.h"

#include "client/missing.h"
#include "platform/scene/view.h"

namespace Qor::Client {

struct ShopPurchases::Parts : Platform::View {};
void ShopPurchases::RegisterTypes(Platform::Types&) {}
ShopPurchases::ShopPurchases(MetaClient& meta) : ClientBase(meta) {}
ShopPurchases::~ShopPurchases() = default;
void ShopPurchases::EnableOverlay() { Missing(); }
void ShopPurchases::DisableOverlay() { Missing(); }

}

#include "client/screens/shop/shop_client.h"

#include "client/missing.h"
#include "platform/scene/view.h"

namespace Qor::Client {

struct ShopClient::Parts : Platform::View {};
void ShopClient::RegisterTypes(Platform::Types&) {}
ShopClient::ShopClient(MetaClient& meta) : ClientBase(meta, Engine::ScreenType::Shop) {}
ShopClient::~ShopClient() = default;
void ShopClient::ShowPage() { Missing(); }
void ShopClient::OpenTab(Engine::ShopTab tab, const std::string& targetGroup) { Missing(); }
void ShopClient::ReopenAt(Engine::ShopTab tab) { Missing(); }
void ShopClient::RefreshProducts() { Missing(); }
Platform::Object& ShopClient::InstantiateShopProduct(const Engine::ProductData& product, bool canShowHeroInfo,
                                                     ShopBuyActionType buyActionType, OfferLayout layout) { return Missing().In(world); }
Platform::Object& ShopClient::InstantiateDialogProduct(const Engine::IInAppProduct& product, Action buy) { return Missing().In(world); }
Platform::Object& ShopClient::InstantiateShopBanner(const std::string& title) { return Missing().In(world); }

}

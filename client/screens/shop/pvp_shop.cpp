/*
 * Ties the client to the shop's screen; the destructor stands where Parts is complete.
 */
#include "client/screens/shop/pvp_shop.h"

#include "platform/scene/view.h"

namespace Qor::Client {

struct PvPShop::Parts : Platform::View {};
void PvPShop::RegisterTypes(Platform::Types&) {}
PvPShop::PvPShop(MetaClient& meta) : ClientBase(meta, Engine::ScreenType::Shop) {}
PvPShop::~PvPShop() = default;

}

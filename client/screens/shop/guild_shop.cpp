/*
 * Sets the guild's tab up on the shop's screen; its view is empty and needs no clean-up by hand.
 */
#include "client/screens/shop/guild_shop.h"

#include "platform/scene/view.h"

namespace Qor::Client {

struct GuildShop::Parts : Platform::View {};
void GuildShop::RegisterTypes(Platform::Types&) {}
GuildShop::GuildShop(MetaClient& meta) : ClientBase(meta, Engine::ScreenType::Shop) {}
GuildShop::~GuildShop() = default;

}

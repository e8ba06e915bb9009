#include "client/screens/guild/guild_donations.h"

#include "client/missing.h"
#include "platform/scene/view.h"

namespace Qor::Client {

struct GuildDonations::Parts : Platform::View {};
void GuildDonations::RegisterTypes(Platform::Types&) {}
GuildDonations::GuildDonations(MetaClient& meta) : ClientBase(meta,
                               Engine::ScreenType::SendGuildRequest) {}
GuildDonations::~GuildDonations() = default;
void GuildDonations::OpenFuseRequestSelection() { Missing(); }
void GuildDonations::OpenHeroDonateSelection(const Engine::PlayerId& requester) { Missing(); }
void GuildDonations::OpenReviveDonateSelection(const Engine::PlayerId& requester) { Missing(); }
void GuildDonations::Close() { Missing(); }

}

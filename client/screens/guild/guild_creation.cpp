#include "client/screens/guild/guild_creation.h"

#include "client/missing.h"
#include "platform/scene/view.h"

namespace Qor::Client {

struct GuildCreation::Parts : Platform::View {};
void GuildCreation::RegisterTypes(Platform::Types&) {}
GuildCreation::GuildCreation(MetaClient& meta) : ClientBase(meta,
                             Engine::ScreenType::Friends) {}
GuildCreation::~GuildCreation() = default;
void GuildCreation::OpenCreateGuildPanel() { Missing(); }

}

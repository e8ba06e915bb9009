#include "client/screens/guild/guild_info.h"

#include "client/missing.h"
#include "platform/scene/view.h"

namespace Qor::Client {

struct GuildInfo::Parts : Platform::View {};
void GuildInfo::RegisterTypes(Platform::Types&) {}
GuildInfo::GuildInfo(MetaClient& meta) : ClientBase(meta, Engine::ScreenType::GuildInfo) {}
GuildInfo::~GuildInfo() = default;
void GuildInfo::OpenGuildInfoPanel(std::shared_ptr<const Pb::Game::PublicGuildState> guild) { Missing(); }
void GuildInfo::OpenGuildInfoPanel() { Missing(); }
void GuildInfo::RefreshCurrentGuildInfo() { Missing(); }
void GuildInfo::JoinGuild(const std::string& guild) { Missing(); }
void GuildInfo::OpenGuildSendJoinRequestScreen(const std::string& guild) { Missing(); }
void GuildInfo::RefreshGuildSendJoinRequestScreenIfOpen(const std::string& guild) { Missing(); }
void GuildInfo::HandleGuildJoinResponse(int32_t result) { Missing(); }
void GuildInfo::HandleGuildJoinRequestResponse(int32_t result) { Missing(); }

}

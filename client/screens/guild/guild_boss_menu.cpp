#include "client/screens/guild/guild_boss_menu.h"

#include "client/missing.h"
#include "platform/scene/view.h"

namespace Qor::Client {

struct GuildBossMenu::Parts : Platform::View {};
void GuildBossMenu::RegisterTypes(Platform::Types&) {}
GuildBossMenu::GuildBossMenu(MetaClient& meta) : ClientBase(meta,
                             Engine::ScreenType::GuildBossMenu) {}
GuildBossMenu::~GuildBossMenu() = default;
void GuildBossMenu::OpenGuildBossMenu() { Missing(); }
void GuildBossMenu::RefreshCurrentGuildBossTab() { Missing(); }
void GuildBossMenu::RefreshGuildBossEnergy() { Missing(); }

}

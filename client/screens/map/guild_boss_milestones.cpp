/*
 * Sets the milestones up as a client of the DungeonReward screen type, and gives Parts its full
 * definition here, out of sight of the header's users.
 */
#include "client/screens/map/guild_boss_milestones.h"

#include "client/missing.h"
#include "platform/scene/view.h"

namespace Qor::Client {

struct GuildBossMilestones::Parts : Platform::View {};
void GuildBossMilestones::RegisterTypes(Platform::Types&) {}
GuildBossMilestones::GuildBossMilestones(MetaClient& meta) : ClientBase(meta,
                                         Engine::ScreenType::DungeonReward) {}
// Has to follow the definition of Parts, which the unique_ptr member destroys.
GuildBossMilestones::~GuildBossMilestones() = default;
void GuildBossMilestones::Init(const Engine::GuildBossEventDataId& event) { Missing(); }
void GuildBossMilestones::Show() { Missing(); }
Routine GuildBossMilestones::FillBar(Engine::GuildBossEventDataId event) { return Missing(); }

}

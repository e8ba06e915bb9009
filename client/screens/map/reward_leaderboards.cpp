#include "client/screens/map/reward_leaderboards.h"

#include "client/missing.h"
#include "platform/scene/view.h"

namespace Qor::Client {

struct RewardLeaderboards::Parts : Platform::View {};
void RewardLeaderboards::RegisterTypes(Platform::Types&) {}
RewardLeaderboards::RewardLeaderboards(MetaClient& meta) : ClientBase(meta,
                                       Engine::ScreenType::DungeonReward) {}
RewardLeaderboards::~RewardLeaderboards() = default;
void RewardLeaderboards::Init() { Missing(); }
void RewardLeaderboards::ShowGuildBoss() { Missing(); }
Platform::Running RewardLeaderboards::ShowPvP() { return Missing(); }

}

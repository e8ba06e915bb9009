#include "client/screens/chests/daily_rewards.h"

#include "client/missing.h"
#include "platform/scene/view.h"

namespace Qor::Client {

struct DailyRewards::Parts : Platform::View {};
void DailyRewards::RegisterTypes(Platform::Types&) {}
DailyRewards::DailyRewards(MetaClient& meta) : ClientBase(meta,
                           Engine::ScreenType::DailyRewards) {}
DailyRewards::~DailyRewards() = default;
void DailyRewards::OpenDailyRewards(bool force, bool closeOnClaim) { Missing(); }
void DailyRewards::ShowClaimed(int32_t day) { Missing(); }

}

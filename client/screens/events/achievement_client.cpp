#include "client/screens/events/achievement_client.h"

#include "client/missing.h"
#include "platform/scene/view.h"

namespace Qor::Client {

struct AchievementClient::Parts : Platform::View {};
void AchievementClient::RegisterTypes(Platform::Types&) {}
AchievementClient::AchievementClient(MetaClient& meta) : ClientBase(meta,
                                     Engine::ScreenType::Achievements) {}
AchievementClient::~AchievementClient() = default;
void AchievementClient::RefreshDailyRewardsProgress() { Missing(); }

}

#include "client/screens/map/dungeon_reward.h"

#include "client/missing.h"
#include "platform/scene/view.h"

namespace Qor::Client {

struct DungeonReward::Parts : Platform::View {};
void DungeonReward::RegisterTypes(Platform::Types&) {}
DungeonReward::DungeonReward(MetaClient& meta) : ClientBase(meta,
                             Engine::ScreenType::DungeonReward) {}
DungeonReward::~DungeonReward() = default;
void DungeonReward::ShowDungeonRewards(std::shared_ptr<const Engine::BaseDungeonFinishedEvent> event) { Missing(); }
Routine DungeonReward::ExperienceBarFill(std::shared_ptr<const Engine::DungeonRewards> rewards, Platform::Ref<RollingNumber> needed,
                                         Platform::Ref<ProgressBar> bar, Platform::Ref<Platform::Text> rank) { return Missing(); }
void DungeonReward::HomeButtonAction() { Missing(); }

}

#include "client/screens/chests/rewards.h"

#include "client/missing.h"
#include "platform/scene/view.h"

namespace Qor::Client {

struct Rewards::Parts : Platform::View {};
void Rewards::RegisterTypes(Platform::Types&) {}
Rewards::Rewards(MetaClient& meta) : ClientBase(meta) {}
Rewards::~Rewards() = default;
void Rewards::RefreshRewardItems(Platform::Object& items, const Engine::RewardData& reward, RewardItemOptions options) { Missing(); }
void Rewards::InstantiateRewardFx(const Engine::RewardData& reward) { Missing(); }
Platform::Color EssenceToColor(Engine::RuneEssence essence) { return Missing(); }

}

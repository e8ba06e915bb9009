#include "client/screens/chests/reward_icon_select.h"

#include "client/missing.h"
#include "platform/scene/view.h"

namespace Qor::Client {

struct RewardIconSelect::Parts : Platform::View {};
void RewardIconSelect::RegisterTypes(Platform::Types&) {}
RewardIconSelect::RewardIconSelect(MetaClient& meta) : ClientBase(meta) {}
RewardIconSelect::~RewardIconSelect() = default;
void RewardIconSelect::Instantiate(const Engine::RewardData& reward, bool isPurchase) { Missing(); }

}

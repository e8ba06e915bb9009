#include "client/screens/menu/dialogs.h"

#include "client/missing.h"
#include "platform/scene/view.h"

namespace Qor::Client {

struct Dialogs::Parts : Platform::View {};
void Dialogs::RegisterTypes(Platform::Types&) {}
Dialogs::Dialogs(MetaClient& meta) : ClientBase(meta) {}
Dialogs::~Dialogs() = default;
Platform::Ref<Notification> Dialogs::ShowInfo(const Engine::InfoEvent& event) { return Missing(); }
Platform::Ref<Notification> Dialogs::ShowInfo(const Engine::BattleInfoEvent& event) { return Missing(); }
void Dialogs::SendRewardNotification(const Engine::RewardData& reward, const std::string& titleKey, float delay) { Missing(); }
void Dialogs::TriggerLevelUp(const Engine::Player& player, int32_t levels) { Missing(); }

}

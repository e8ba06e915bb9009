#include "client/screens/events/daily_quests_client.h"

#include "client/missing.h"
#include "platform/scene/view.h"

namespace Qor::Client {

struct DailyQuestsClient::Parts : Platform::View {};
void DailyQuestsClient::RegisterTypes(Platform::Types&) {}
DailyQuestsClient::DailyQuestsClient(MetaClient& meta) : ClientBase(meta,
                                     Engine::ScreenType::DailyQuests) {}
DailyQuestsClient::~DailyQuestsClient() = default;
void DailyQuestsClient::TryOpenQuestMenu() { Missing(); }

}

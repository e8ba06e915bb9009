#include "client/screens/events/dynamic_event_client.h"

#include "client/missing.h"
#include "platform/scene/view.h"

namespace Qor::Client {

struct DynamicEventClient::Parts : Platform::View {};
void DynamicEventClient::RegisterTypes(Platform::Types&) {}
DynamicEventClient::DynamicEventClient(MetaClient& meta) : ClientBase(meta,
                                       Engine::ScreenType::DynamicEvents) {}
DynamicEventClient::~DynamicEventClient() = default;
void DynamicEventClient::OpenDynamicEventsScreen() { Missing(); }
void DynamicEventClient::OpenQuestPanel(const std::string& eventId) { Missing(); }
void DynamicEventClient::OpenOffersPanel() { Missing(); }

}

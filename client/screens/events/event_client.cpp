#include "client/screens/events/event_client.h"

#include "client/missing.h"
#include "platform/scene/view.h"

namespace Qor::Client {

struct EventClient::Parts : Platform::View {};
void EventClient::RegisterTypes(Platform::Types&) {}
EventClient::EventClient(MetaClient& meta) : ClientBase(meta, Engine::ScreenType::Events) {}
EventClient::~EventClient() = default;
void EventClient::RefreshDungeonPanel() { Missing(); }

}

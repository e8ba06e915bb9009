#include "client/screens/menu/liveops.h"

#include "client/missing.h"
#include "platform/scene/view.h"

namespace Qor::Client {

struct Liveops::Parts : Platform::View {};
void Liveops::RegisterTypes(Platform::Types&) {}
Liveops::Liveops(MetaClient& meta) : ClientBase(meta, Engine::ScreenType::Liveops) {}
Liveops::~Liveops() = default;
bool Liveops::OpenLiveopsScreen(const std::string& eventId) { return Missing(); }
void Liveops::TryShowUnseenLiveopsEvents() { Missing(); }
void Liveops::RefreshLiveopsScreens() { Missing(); }

}

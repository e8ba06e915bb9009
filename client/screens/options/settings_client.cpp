#include "client/screens/options/settings_client.h"

#include "client/missing.h"
#include "platform/scene/view.h"

namespace Qor::Client {

struct SettingsClient::Parts : Platform::View {};
void SettingsClient::RegisterTypes(Platform::Types&) {}
SettingsClient::SettingsClient(MetaClient& meta) : ClientBase(meta,
                               Engine::ScreenType::Settings) {}
SettingsClient::~SettingsClient() = default;
void SettingsClient::Open() { Missing(); }
void SettingsClient::OpenPauseMenu(const Engine::DungeonData& dungeon, const std::string& room) { Missing(); }
void SettingsClient::LaunchFeedback(const std::string& text) { Missing(); }

}

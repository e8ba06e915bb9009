#include "client/screens/menu/player_info.h"

#include "client/missing.h"
#include "platform/scene/view.h"

namespace Qor::Client {

struct PlayerInfo::Parts : Platform::View {};
void PlayerInfo::RegisterTypes(Platform::Types&) {}
PlayerInfo::PlayerInfo(MetaClient& meta) : ClientBase(meta, Engine::ScreenType::PlayerInfo) {}
PlayerInfo::~PlayerInfo() = default;
void PlayerInfo::OpenPlayerInfo(const Engine::PlayerId& player) { Missing(); }
void PlayerInfo::OpenPlayerInfo() { Missing(); }
void PlayerInfo::RefreshPendingPlayerInfo() { Missing(); }

}

#include "client/screens/menu/player_bar.h"

#include "client/missing.h"
#include "platform/scene/view.h"

namespace Qor::Client {

struct PlayerBar::Parts : Platform::View {};
void PlayerBar::RegisterTypes(Platform::Types&) {}
PlayerBar::PlayerBar(MetaClient& meta) : ClientBase(meta) {}
PlayerBar::~PlayerBar() = default;
void PlayerBar::LootTicketsSetActive(bool shown) { Missing(); }

}

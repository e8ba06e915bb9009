#include "client/screens/map/dungeon_info.h"

#include "client/missing.h"
#include "platform/scene/view.h"

namespace Qor::Client {

struct DungeonInfo::Parts : Platform::View {};
void DungeonInfo::RegisterTypes(Platform::Types&) {}
DungeonInfo::DungeonInfo(MetaClient& meta) : ClientBase(meta, Engine::ScreenType::Map) {}
DungeonInfo::~DungeonInfo() = default;
void DungeonInfo::OpenWithAreaSelected(const Engine::Dungeon& dungeon, Action back) { Missing(); }

}

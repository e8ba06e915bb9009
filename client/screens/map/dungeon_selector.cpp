#include "client/screens/map/dungeon_selector.h"

#include "client/missing.h"
#include "platform/scene/view.h"

namespace Qor::Client {

struct DungeonSelector::Parts : Platform::View {};
void DungeonSelector::RegisterTypes(Platform::Types&) {}
DungeonSelector::DungeonSelector(MetaClient& meta) : ClientBase(meta,
                                 Engine::ScreenType::Map) {}
DungeonSelector::~DungeonSelector() = default;
void DungeonSelector::SelectDungeon(const Engine::DungeonId& dungeon, Platform::Object& row) { Missing(); }
Platform::Object& DungeonSelector::InstantiateDungeonLayout(const Engine::Dungeon& dungeon,
                                                            bool allowSimulations) { return Missing().In(world); }

}

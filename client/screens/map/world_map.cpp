#include "client/screens/map/world_map.h"

#include "client/missing.h"
#include "platform/scene/view.h"

namespace Qor::Client {

struct WorldMap::Parts : Platform::View {};
void WorldMap::RegisterTypes(Platform::Types&) {}
WorldMap::WorldMap(MetaClient& meta) : ClientBase(meta, Engine::ScreenType::Map) {}
WorldMap::~WorldMap() = default;
void WorldMap::OpenMapDefaults() { Missing(); }
void WorldMap::SetMapScrolling(bool enabled) { Missing(); }
Routine WorldMap::PlayWorld(std::string trigger) { return Missing(); }

}

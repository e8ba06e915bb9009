#include "client/screens/map/dungeon_client.h"

#include "client/missing.h"
#include "platform/scene/view.h"

namespace Qor::Client {

struct DungeonClient::Parts : Platform::View {};
void DungeonClient::RegisterTypes(Platform::Types&) {}
DungeonClient::DungeonClient(MetaClient& meta) : ClientBase(meta, Engine::ScreenType::Map) {}
DungeonClient::~DungeonClient() = default;
void DungeonClient::ResetSelectedDungeon() { Missing(); }
void DungeonClient::SelectNextDungeon() { Missing(); }
void DungeonClient::SelectNextDungeon(const Engine::DungeonId& finished) { Missing(); }
Routine DungeonClient::GoToScreenAfterMapTutorial(Engine::ScreenType screen) { return Missing(); }
void DungeonClient::MapBackButton() { Missing(); }

}

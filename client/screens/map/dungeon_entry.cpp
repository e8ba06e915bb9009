#include "client/screens/map/dungeon_entry.h"

#include "client/missing.h"
#include "platform/scene/view.h"

namespace Qor::Client {

struct DungeonEntry::Parts : Platform::View {};
void DungeonEntry::RegisterTypes(Platform::Types&) {}
DungeonEntry::DungeonEntry(MetaClient& meta) : ClientBase(meta) {}
DungeonEntry::~DungeonEntry() = default;
bool DungeonEntry::CheckTimerChestFreeSlots(const Engine::NotificationDataId& dialog, Action goOn, Action stay) { return Missing(); }

}

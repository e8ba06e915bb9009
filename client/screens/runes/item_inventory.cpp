#include "client/screens/runes/item_inventory.h"

#include "client/missing.h"
#include "platform/scene/view.h"

namespace Qor::Client {

struct ItemInventory::Parts : Platform::View {};
void ItemInventory::RegisterTypes(Platform::Types&) {}
ItemInventory::ItemInventory(MetaClient& meta) : ClientBase(meta,
                             Engine::ScreenType::HeroCollection) {}
ItemInventory::~ItemInventory() = default;
void ItemInventory::CloseInventory(bool markViewed) { Missing(); }
Platform::Object& ItemInventory::InstantiateBattleItem(const Engine::ItemDataId& item) { return Missing().In(world); }

}

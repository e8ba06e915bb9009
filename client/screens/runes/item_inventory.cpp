#include "client/screens/runes/item_inventory.h"

#include "client/battle/battle_items.h"
#include "client/missing.h"
#include "platform/content/content.h"
#include "platform/scene/view.h"
#include "platform/ui/graphic.h"

namespace Qor::Client {

struct ItemInventory::Parts : Platform::View {};
void ItemInventory::RegisterTypes(Platform::Types&) {}
ItemInventory::ItemInventory(MetaClient& meta) : ClientBase(meta,
                             Engine::ScreenType::HeroCollection) {}
ItemInventory::~ItemInventory() = default;
void ItemInventory::CloseInventory(bool markViewed) { Missing(); }

Platform::Object& ItemInventory::InstantiateBattleItem(const Engine::ItemDataId& item) {
    auto& made = world.The<Platform::Content>().Make("Battle/Item", world.Workshop);
    made.Search("Icon")->GetOrAdd<Platform::Image>().Sprite = item.StringValue();
    made.GetOrAdd<BattleItem>().Id = item;
    return made;
}

}

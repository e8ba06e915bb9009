#include "client/screens/runes/inventory_list.h"

#include "client/missing.h"

namespace Qor::Client {

void InventoryList::Init(std::function<void(const Engine::ItemDataId&)> onPick,
                         std::function<bool(const Engine::ItemDataId&)> isMarked) { Missing(); }
bool InventoryList::Populate() { return Missing(); }

}

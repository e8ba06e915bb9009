/*
 * Lets the player put battle items into the party's slots and take them out again. Two values
 * steer it: whether the panel is open, and equipSlot, the slot that the next item goes to, or -1
 * for none. A touched slot is chosen or emptied, and an item tapped in the list goes to EquipItem;
 * the inventory engine carries out the change, and Refresh then redraws total, list and slots.
 * Closing plays a clip in a routine, which reopening has to stop.
 */
#include "client/screens/runes/item_inventory.h"

#include "client/screens/meta_client.h"
#include "client/screens/options/tutorial_client.h"
#include "client/screens/runes/inventory_list.h"
#include "client/shell/client_handler.h"
#include "client/shell/ui_screen.h"
#include "client/ui/tap.h"
#include "client/visuals/marker_manager.h"
#include "engine/config/config.h"
#include "engine/config/rune_data.h"
#include "engine/game/metagame.h"
#include "engine/player/player.h"
#include "engine/rules/chests/inventory_engine.h"
#include "platform/content/animator.h"
#include "platform/content/content.h"
#include "platform/scene/view.h"
#include "platform/ui/button.h"
#include "platform/ui/graphic.h"
#include "platform/ui/input.h"
#include "platform/ui/text.h"

namespace Qor::Client {

using namespace Engine;
using namespace Platform;

// One view of a slot. Index is the place in the player's EquippedItems, and two views can share
// it, one beside the party and one in the panel.
struct ItemInventory::Slot : ViewOf<ItemInventory::Slot> {
    static inline const Strings Of{"Menu/EquipSlot", "Menu/SmallEquipSlot"};
    Link<Object> AddItem{*this, "AddItemButton"}, Item{*this, "Item"}, Tab{*this, "Tab"}, ItemsAvailable{*this, "ItemsAvailableOverlay"};
    Link<Image> Icon{*this, "Item/Icon"};
    Link<Text> Count{*this, "Item/ItemCount"};
    Link<Button> Touch{*this, ""};
    int32_t Index = 0;
};

struct ItemInventory::Parts : ViewOf<ItemInventory::Parts> {
    static inline const Strings Of{"Screens/Reinforcements"};
    Link<Object> Panel{*this, "ItemInventory"};
    Link<Animator> Clips{*this, "ItemInventory"};
    Link<Button> CloseButton{*this, "ItemInventory/CloseButton"};
    Link<InventoryList> Items{*this, "ItemInventory/Items"};
    Link<Text> Total{*this, "ItemInventory/TotalItemAmount"};
    Links<Object> SlotObjects{*this, "EquipSlot*"};                         // those beside the party, and those of the panel
    std::vector<std::unique_ptr<Slot>> Slots;
};

void ItemInventory::RegisterTypes(Types& types) {
    InventoryList::RegisterTypes(types);
    types.Add<BattleItem>("BattleItem");
}

ItemInventory::ItemInventory(MetaClient& client) : ClientBase(client, ScreenType::Reinforcements), parts(Bound<Parts>()) {
    for (auto& object : parts->SlotObjects) {
        // Held by pointer, so that a slot keeps its address while the vector grows; its links were
        // built with a reference to it.
        auto& slot = *parts->Slots.emplace_back(std::make_unique<Slot>());
        slot.Bind(*object);
        // The last character of the name gives the index: EquipSlot1 becomes 0 and EquipSlot3
        // becomes 2. The names must therefore end in a digit from 1 up to the number of slots.
        slot.Index = object->Name.back() - '1';
        OnTap(*slot.Touch, [this, index = slot.Index] { TouchSlot(index); });
    }
    OnBack(*parts->CloseButton, 200, [this] {
        CloseInventory(true);
        world.The<Input>().DelaySecondTap();                                // what spends energy lies behind this button
    });
    hub.MarkerManager->Add("Items.New", [this] { return metagame.InventoryEngine->GetUnviewedItemCount(); });
    screen->Enabled.Add(*this, [this] { Refresh(); });
}
ItemInventory::~ItemInventory() = default;

// --- the panel ---

void ItemInventory::OpenInventory() {
    meta.TutorialClient->NextSlideOnAction("SelectItems");
    if (!inventoryOpen) {
        // A HidePanel that still waits for its clip would switch the panel off after it has been
        // shown again.
        hiding.Stop();
        parts->Panel->SetActive(true);
        parts->Clips->SetTrigger("ShowInventory");
        parts->Items->Init([this](const ItemDataId& item) { EquipItem(item); });
    }
    inventoryOpen = true;
    Refresh();
}

void ItemInventory::CloseInventory(bool markViewed) {
    meta.TutorialClient->NextSlideOnAction("CloseInventory");
    // The clip plays just when the panel was open; the steps below run in either case. The flag
    // falls at once, while the panel is still visible, and from then on EquipItem ignores taps.
    if (inventoryOpen) hiding = hub.Start("HideInventory", HidePanel());
    inventoryOpen = false;
    SetEquipSlot(-1);
    // Comes before the markers are refreshed, since they count the unviewed items.
    if (markViewed) metagame.InventoryEngine->MarkInventoryViewed();
    hub.MarkerManager->RefreshAllMarkers("Items.New");
}

void ItemInventory::ToggleInventory() {
    if (inventoryOpen) return CloseInventory(true);
    // With every slot filled this gives -1, and the panel opens with no slot chosen.
    SetEquipSlot(FreeSlot(-1));
    OpenInventory();
}

Routine ItemInventory::HidePanel() {
    co_yield parts->Clips->Play("HideInventory");
    parts->Panel->SetActive(false);
}

// --- slots ---

void ItemInventory::SetEquipSlot(int32_t slot) {
    equipSlot = slot;
    // Redraws all views, because a new choice moves the Tab from one slot to another and also
    // decides whether ItemsAvailable may show.
    for (auto& view : parts->Slots) ShowSlot(*view);
}

// An empty id marks a free slot. With the first slot filled and the second empty the result is 1;
// with none empty it is the caller's fallback.
int32_t ItemInventory::FreeSlot(int32_t otherwise) const {
    auto& items = player.EquippedItems();
    auto free = std::ranges::find(items, ItemDataId());
    return free == items.end() ? otherwise : int32_t(free - items.begin());
}

void ItemInventory::TouchSlot(int32_t slot) {
    // A copy, because UnequipItem changes the slots that a reference would point into. With the
    // panel open, a filled slot is emptied and the chosen empty one does nothing. With it closed,
    // a touch chooses the slot and opens the panel, even if the slot is filled.
    auto item = player.EquippedItems()[size_t(slot)];
    if (inventoryOpen && !item.IsEmpty()) return UnequipItem(item);
    if (inventoryOpen && slot == equipSlot) return;
    SetEquipSlot(slot);
    OpenInventory();
}

void ItemInventory::EquipItem(const ItemDataId& item) {
    if (!inventoryOpen) return;                                             // the panel is on its way out
    meta.TutorialClient->NextSlideOnAction("");
    if (!metagame.InventoryEngine->EquipItem(item, -1, equipSlot)) return;
    // Moves on to the first free slot, so that several taps in a row fill one after another. If
    // slot 0 is now taken and 1 is free, it becomes 1; if none is free, the choice stays.
    equipSlot = FreeSlot(equipSlot);
    Refresh();
}

void ItemInventory::UnequipItem(const ItemDataId& item) {
    // The engine returns the slot to choose next, and Refresh draws it as chosen.
    equipSlot = metagame.InventoryEngine->UnequipItem(item, -1);
    meta.TutorialClient->NextSlideOnAction("");
    Refresh();
}

void ItemInventory::Refresh() {
    int32_t total = 0;
    // Adds up copies, not kinds: 3 of one item and 2 of another give 5.
    for (auto& item : player.UniqueItems()) total += player.GetItemCount(item);
    parts->Total->SetText(total);
    parts->Items->Refresh();
    SetEquipSlot(equipSlot);
}

void ItemInventory::ShowSlot(Slot& view) {
    auto& items = player.EquippedItems();
    auto& item = items[size_t(view.Index)];
    auto filled = items.size() - size_t(std::ranges::count(items, ItemDataId()));
    view.AddItem->SetActive(item.IsEmpty());
    view.Item->SetActive(!item.IsEmpty());
    view.Tab->SetActive(view.Index == equipSlot);
    // A hint for empty slots while none is chosen. With 3 slots and 1 empty, filled is 2, so the
    // player needs at least 3 different items for it to show.
    view.ItemsAvailable->SetActive(equipSlot < 0 && item.IsEmpty() && player.UniqueItems().size() > filled);
    // What follows needs a real id. The old icon and count may stay, as Item is hidden.
    if (item.IsEmpty()) return;
    view.Icon->Sprite = item.StringValue();
    view.Count->SetText(Format("{0}/{1}", player.GetEquippedItemCount(item), conf.items.At(item).MaxEquipStack));
}

void ItemInventory::InstantiateEmptyImage(Object& object) {
    // Get is asked first: GetOrAdd would also return an existing picture, and the clear colour
    // would then blank it.
    if (!object.Get<Image>()) object.GetOrAdd<Image>().Color = {0, 0, 0, 0};
}

Object& ItemInventory::InstantiateBattleItem(const ItemDataId& item) {
    auto& picture = world.The<Content>().Make("Battle/Item", world.Workshop);
    // The prefab must have an Icon child, as the result of Search is used directly.
    picture.Search("Icon")->GetOrAdd<Image>().Sprite = item.StringValue();
    picture.GetOrAdd<BattleItem>().Id = item;
    return picture;
}

}

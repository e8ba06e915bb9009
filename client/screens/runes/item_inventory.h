#pragma once

#include "client/screens/client_base.h"
#include "engine/foundation/ids.h"
#include "platform/scene/component.h"
#include "platform/scene/routines.h"

namespace Qor::Client {

// What the party takes into battle: three slots, and the panel with all items that the player owns.
class ItemInventory : public ClientBase {
public:
    explicit ItemInventory(MetaClient& client);
    ~ItemInventory() override;
    static void RegisterTypes(Platform::Types& types);
    static void InstantiateEmptyImage(Platform::Object& object);            // a picture that isn't seen, unless it has one

    void OpenInventory();
    void CloseInventory(bool markViewed);
    void ToggleInventory();                                                 // opens it for the first free slot
    Platform::Object& InstantiateBattleItem(const Engine::ItemDataId& item);             // an item's icon with a BattleItem
private:
    struct Slot;
    struct Parts;
    void SetEquipSlot(int32_t slot);
    int32_t FreeSlot(int32_t otherwise) const;                              // the first one without an item
    void TouchSlot(int32_t slot);
    void EquipItem(const Engine::ItemDataId& item);
    void UnequipItem(const Engine::ItemDataId& item);
    void Refresh();
    void ShowSlot(Slot& view);
    Routine HidePanel();
    const std::unique_ptr<Parts> parts;
    Platform::Running hiding;
    bool inventoryOpen = false;
    int32_t equipSlot = -1;                                                 // the chosen one
};

// An item's button in battle.
class BattleItem : public Platform::Component {
public:
    Engine::ItemDataId Id;
};

}

#pragma once

#include "client/screens/client_base.h"
#include "engine/foundation/ids.h"

namespace Qor::Client {

// The chests of the hub page.
class ChestSlots : public ClientBase {
public:
    explicit ChestSlots(MetaClient& client);
    ~ChestSlots() override;

    // keys earned on the quest screens still wait for their animation
    bool CollectingKeys = false;
    void ForceRefreshTimerChests();                                         // drawn anew with the next tick
    void ShowCollectedKeys();                                               // they fly to the grand chest, if there are any
    Platform::Object& Slot(int32_t index) const;                            // a timer chest's, from 0, to fly to or point at
    void RefreshTimers() override;
private:
    struct Parts;
    struct SlotView;
    void ShowSlot(SlotView& view, const Engine::ChestId& id);
    bool IsNormalUnlock(const Engine::ChestId& id) const;
    void TouchSlot(size_t index);
    void RefreshFreeChests();
    void RefreshGrandChest();
    void ShowGrandChest(bool isReady);
    Routine AddKeys();
    const std::unique_ptr<Parts> parts;
};

}

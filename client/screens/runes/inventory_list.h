#pragma once

#include "client/ui/lists/dynamic_scroll_list.h"
#include "engine/foundation/ids.h"

namespace Qor::Client {

// The battle items that the player owns. It stands on an <itemlist>.
class InventoryList : public DynamicScrollList {
public:
    static void RegisterTypes(Platform::Types& types);
    bool ShowEquipped = false;                                              // those in the party's slots are marked
    bool LargeLayout = true;                                                // with texts
    // No taps without onPick. Again: fills anew, with the first calls.
    void Init(std::function<void(const Engine::ItemDataId&)> onPick, std::function<bool(const Engine::ItemDataId&)> isMarked = {});
    void Awake() override;
    bool Populate() override;
private:
    struct LargeRow;
    struct SmallRow;
    void Fill(Object& row, const Engine::ItemDataId& id);
    ItemClass<Engine::ItemDataId, Object> rows;
    std::function<void(const Engine::ItemDataId&)> onPick;
    std::function<bool(const Engine::ItemDataId&)> isMarked;
    bool isReady = false;
};

}

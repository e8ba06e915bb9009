#pragma once

#include "client/screens/client_base.h"
#include "engine/foundation/ids.h"

namespace Qor::Client {

// Battle items on the heroes page.
class ItemInventory : public ClientBase {
public:
    explicit ItemInventory(MetaClient& meta);
    ~ItemInventory() override;
    static void RegisterTypes(Platform::Types& types);

    void CloseInventory(bool markViewed);
    Platform::Object& InstantiateBattleItem(const Engine::ItemDataId& item);             // an item's icon with a BattleItem
private:
    struct Parts;
    const std::unique_ptr<Parts> parts;
};

}

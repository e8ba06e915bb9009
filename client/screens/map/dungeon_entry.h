#pragma once

#include "client/screens/client_base.h"
#include "engine/foundation/ids.h"

namespace Qor::Client {

// Questions before a run.
class DungeonEntry : public ClientBase {
public:
    explicit DungeonEntry(MetaClient& meta);
    ~DungeonEntry() override;
    static void RegisterTypes(Platform::Types& types);

    // true: go on; false: a dialog asks
    bool CheckTimerChestFreeSlots(const Engine::NotificationDataId& dialog, Action goOn, Action stay = {});
private:
    struct Parts;
    const std::unique_ptr<Parts> parts;
};

}

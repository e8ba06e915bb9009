#pragma once

#include "client/screens/client_base.h"
#include "engine/foundation/ids.h"

namespace Qor::Client {

// Questions before a run. True: go on; false: a dialog asks, and goes on when the player wants it.
class DungeonEntry : public ClientBase {
public:
    explicit DungeonEntry(MetaClient& client);

    bool CheckHeroCollectionFreeSlots(Action goOn);                         // room for new heroes
    bool CheckTimerChestFreeSlots(const Engine::NotificationDataId& dialog, Action goOn, Action stay = {});      // room for a chest
private:
    bool takesNoChest = false;                                              // the player agreed, since the slots are full
};

}

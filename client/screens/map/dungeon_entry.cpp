/*
 * Asks before a run whether there is room for new heroes and for a timer chest. Each check returns
 * true when the run can go on at once; otherwise it sends a dialog and hands goOn to the answer
 * that continues.
 */
#include "client/screens/map/dungeon_entry.h"

#include "client/screens/heroes/hero_collection.h"
#include "client/screens/meta_client.h"
#include "client/shell/client_handler.h"
#include "client/shell/notification.h"
#include "client/shell/notification_handler.h"
#include "engine/game/game_exts.h"
#include "engine/player/hero_collection.h"
#include "engine/player/player.h"

namespace Qor::Client {

using namespace Engine;

DungeonEntry::DungeonEntry(MetaClient& client) : ClientBase(client) {}

bool DungeonEntry::CheckHeroCollectionFreeSlots(Action goOn) {
    if (player.HeroCollection().CollectedHeroCount() < player.HeroCollection().CollectionLimit()) return true;
    auto room = meta.HeroCollection->RoomToBuy();
    auto buy = [this, room, goOn = std::move(goOn)] { GameExts::ShopBuyIncreaseHeroLimit(game, room.Purchases, goOn); };
    auto manage = [this] { meta.HeroCollection->GoToHeroCollection(); };
    auto dialog = hub.NotificationHandler->Send(NotificationDataId("Dungeon.HeroesFull"), {.Variables = {room.Gems, room.Places}, .Calls = {buy, manage}});
    if (dialog) dialog->HideOnBackgroundClick = true;
    return false;
}

bool DungeonEntry::CheckTimerChestFreeSlots(const NotificationDataId& dialog, Action goOn, Action stay) {
    // A free slot ends an earlier consent, so the question comes again when the slots are next
    // full.
    if (player.HasFreeTimerChestSlot()) takesNoChest = false;
    if (player.HasFreeTimerChestSlot() || takesNoChest) return true;
    std::vector<Action> calls{[this, goOn = std::move(goOn)] {
        takesNoChest = true;
        goOn();
    }};
    if (stay) calls.push_back(std::move(stay));
    // Without a dialog nobody could agree, so consent is taken as given: this call still returns
    // false, the next one passes.
    takesNoChest = !hub.NotificationHandler->Send(dialog, {.Calls = std::move(calls)});      // the server may not know it
    return false;
}

}

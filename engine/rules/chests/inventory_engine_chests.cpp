/*
 * Keeps the chests by id, creates them from config data and answers what screens ask about cost,
 * time, slot and icon. Both forms of CreateChest end in AddChest, and the other questions about a
 * chest find it again through GetChest.
 */
#include "core/log.h"
#include "engine/config/chest_data.h"
#include "engine/config/config.h"
#include "engine/config/globals.h"
#include "engine/config/product_data.h"
#include "engine/player/chest.h"
#include "engine/player/player.h"
#include "engine/rules/chests/inventory_engine.h"

#include <algorithm>
#include <cmath>

namespace Qor::Engine {

// The map owns each chest through a unique_ptr, so callers get a reference and must not keep it
// beyond the map's entry.
Chest& InventoryEngine::GetChest(const ChestId& chest) const {
    auto* found = chests.Find(chest);
    if (!found) throw std::out_of_range(Format("Chest with Id {0} not found!", chest));
    return **found;
}

ChestId InventoryEngine::AddChest(std::unique_ptr<Chest> chest) {
    // The id is read before the move, after which the pointer is null.
    auto id = chest->Id();
    chests.Add(id, std::move(chest));
    return id;
}

ChestId InventoryEngine::CreateChest(int32_t number, const ChestDataId& kind) {
    // The empty chances are filled in later: AddPoolItemToChest then uses those of the pool.
    return CreateChest(number, kind, conf.globals->AvailableRuneSets, {});
}

ChestId InventoryEngine::CreateChest(int32_t number, const ChestDataId& kind, std::vector<RuneSetStat> sets,
                                     std::vector<int32_t> runeQualityChances) {
    // A negative number or an unknown kind is logged and falls through to the empty id, which
    // callers can test with IsEmpty.
    auto* data = conf.chests.Find(kind);
    if (number < 0) EngineLog.Error("Tried to create chest with negative chest id!");
    else if (!data) EngineLog.Error("Tried to give chest with invalid Chest Data Id '{0}'!", kind);
    else return AddChest(std::make_unique<Chest>(number, *data, std::move(runeQualityChances), std::move(sets), clock));
    return ChestId();
}

// --- what screens ask ---

int32_t InventoryEngine::GetChestOpenCostPerHour() const {
    auto* openNow = conf.shop.Find(ShopDataId("ChestOpenNow"));
    return openNow ? openNow->GemCost : 3;
}

int32_t InventoryEngine::GetChestOpenCost(const ChestId& id) const {
    auto& chest = GetChest(id);
    if (chest.ChestStatus() == ChestStatus::Unlocked) return 0;
    int64_t seconds = chest.ChestStatus() == ChestStatus::Locked ? chest.ChestData.UnlockTime : GetTimeUntilChestUnlock(id);
    float hours = float(seconds) / 3600;
    // Part of a gem is rounded up: at 3 gems an hour, 5400 seconds are 1.5 hours, so 4.5 becomes
    // 5. Once the time has passed the seconds are negative, and the lower limit of 0 keeps the
    // cost from being so too.
    return std::max(0, int32_t(std::ceil(float(GetChestOpenCostPerHour()) * hours)));
}

int32_t InventoryEngine::GetMaxFreeChestCount() const { return conf.globals->FreeChestMax; }
int32_t InventoryEngine::GetMaxTimerChestCount() const { return conf.globals->TimerChestMax; }

int32_t InventoryEngine::GetTimerChestIndex(const ChestId& chest) const {
    auto& slots = player.TimerChests();
    auto found = std::ranges::find(slots, chest);
    return found == slots.end() ? -1 : int32_t(found - slots.begin());
}

int64_t InventoryEngine::GetTimeUntilChestUnlock(const ChestId& chest) const {
    auto& timer = GetChest(chest).Timer;
    return timer ? timer->TimeUntilTarget() : 0;
}

std::string InventoryEngine::GetChestIconId(const ChestId& id) const {
    auto& chest = GetChest(id);
    return chest.Icon.empty() ? chest.ChestData.IconId : chest.Icon;
}

}

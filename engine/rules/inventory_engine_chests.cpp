/*
 * Stores the inventory's chests and answers questions about them. CreateChest checks number and
 * kind, builds the chest from its configuration, and AddChest takes ownership and returns the id
 * under which GetChest finds it again.
 */
#include "core/log.h"
#include "engine/config/chest_data.h"
#include "engine/config/config.h"
#include "engine/config/globals.h"
#include "engine/player/chest.h"
#include "engine/rules/inventory_engine.h"

namespace Qor::Engine {

Chest& InventoryEngine::GetChest(const ChestId& chest) const { return *chests.At(chest); }

ChestId InventoryEngine::AddChest(std::unique_ptr<Chest> chest) {
    // The id is read before the move, because the pointer is empty afterwards.
    auto id = chest->Id();
    chests.Add(id, std::move(chest));
    return id;
}

ChestId InventoryEngine::CreateChest(int32_t number, const ChestDataId& kind) {
    return CreateChest(number, kind, conf.globals->AvailableRuneSets, {});
}

ChestId InventoryEngine::CreateChest(int32_t number, const ChestDataId& kind, std::vector<RuneSetStat> sets,
                                     std::vector<int32_t> runeQualityChances) {
    // Both errors are logged and end in a default ChestId, so callers have to check the result;
    // nothing is added then.
    auto* data = conf.chests.Find(kind);
    if (number < 0) EngineLog.Error("Tried to create chest with negative chest id!");
    else if (!data) EngineLog.Error("Tried to give chest with invalid Chest Data Id '{0}'!", kind);
    else return AddChest(std::make_unique<Chest>(number, *data, std::move(runeQualityChances), std::move(sets), clock));
    return ChestId();
}

int32_t InventoryEngine::GetMaxFreeChestCount() const { return conf.globals->FreeChestMax; }
int32_t InventoryEngine::GetMaxTimerChestCount() const { return conf.globals->TimerChestMax; }

int64_t InventoryEngine::GetTimeUntilChestUnlock(const ChestId& chest) const {
    auto& timer = GetChest(chest).Timer;
    // A chest without a timer has nothing to wait for and gives 0.
    return timer ? timer->TimeUntilTarget() : 0;
}

}

#include "client/battle/loot_counters.h"

#include "client/missing.h"

namespace Qor::Client {

LootCounters::LootCounters(BattleClient& battle) : BattlePart(battle) {}
LootCounters::~LootCounters() = default;
void LootCounters::ResetTopMenuStatsPvE() { Missing(); }
void LootCounters::SetTopMenuStatsVisibilityPvE(bool visible) { Missing(); }
void LootCounters::SetTopMenuStatsVisibilityPvP(bool visible) { Missing(); }
void LootCounters::PrepareTopMenuStatsPvE(const Engine::DungeonRewards& rewards) { Missing(); }
void LootCounters::RefreshTopMenuStatsPvE(const Engine::DungeonRewards& rewards) { Missing(); }
void LootCounters::RefreshTopMenuStatsPvPProgress(int32_t progress, bool reset) { Missing(); }
void LootCounters::RefreshTopMenuStatsPvPPoints(int32_t points, bool reset) { Missing(); }
Platform::Vec3 LootCounters::PlaceOf(Engine::RewardType type) const { return Missing(); }

}

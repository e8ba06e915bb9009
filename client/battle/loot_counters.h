#pragma once

#include "client/battle/battle_client.h"
#include "engine/foundation/enums.h"
#include "platform/scene/geometry.h"

namespace Qor::Client {

// The counters at the top to which loot flies.
class LootCounters : public BattlePart {
public:
    explicit LootCounters(BattleClient& battle);
    ~LootCounters() override;

    void ResetTopMenuStatsPvE();
    void SetTopMenuStatsVisibilityPvE(bool visible);
    void SetTopMenuStatsVisibilityPvP(bool visible);
    void PrepareTopMenuStatsPvE(const Engine::DungeonRewards& rewards);     // shows those that loot flies to
    void RefreshTopMenuStatsPvE(const Engine::DungeonRewards& rewards);     // they roll to these amounts
    // only upwards unless reset
    void RefreshTopMenuStatsPvPProgress(int32_t progress, bool reset = false);
    void RefreshTopMenuStatsPvPPoints(int32_t points, bool reset = false);
    Platform::Vec3 PlaceOf(Engine::RewardType type) const;                  // where this loot flies to
};

}

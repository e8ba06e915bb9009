#pragma once

#include "core/enumeration.h"
#include "engine/foundation/ids.h"
#include "engine/fwd.h"

#include <vector>

namespace Qor::Engine {

ENUM(DungeonMonsterType, int32_t, Normal, RareDrop)

struct DungeonMonster {
    MonsterDataId Id;
    DungeonMonsterType Type = DungeonMonsterType::Normal;
};

// Whom the player may meet in a dungeon, room by room and as often as they are configured; then its rare monsters.
std::vector<DungeonMonster> GetMonstersInDungeon(const QorConfig& conf, const DungeonData& dungeon);

}

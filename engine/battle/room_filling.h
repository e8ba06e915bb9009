#pragma once

#include "engine/foundation/ids.h"
#include "engine/foundation/noise.h"
#include "engine/fwd.h"

#include <memory>
#include <string_view>
#include <vector>

namespace Qor::Engine {

struct MazeMonsterMultiplierData;
struct OverrideMonsterData;

// The monsters of a room while it is being filled. Those that are drawn keep to the room's number and levels, and to the size of the field.
class RoomFilling {
public:
    RoomFilling(const QorConfig& conf, const RoomData& room) : conf(conf), room(room) {}
    std::vector<MonsterDataId> Monsters;

    void AddDefinedMonsters(const std::vector<MonsterDataId>& monsters);    // whatever the limits
    void AddRareMonsters(const DungeonData& dungeon, const QorNoise& noise);       // only into an empty room without a boss
    void AddDrawnMonsters(const std::vector<MonsterDataId>& pool, const QorNoise& noise);
private:
    void Add(const MonsterDataId& monster);
    bool Fits(const MonsterDataId& monster) const;

    const QorConfig& conf;
    const RoomData& room;
    int32_t level = 0, size = 0;
};

// What a monster has in a dungeon of the maze.
std::shared_ptr<const OverrideMonsterData> MultiplyStats(const MonsterData& monster, const MazeMonsterMultiplierData& multiplier, bool isBoss,
                                                         size_t dungeon);

}

/*
 * Builds the records of worlds, dungeons and mazes from their rows, mostly through ReadRow alone.
 * Fields that stand outside the ROW_FIELDS list are filled by the constructors themselves.
 */
#include "engine/config/dungeon_data.h"

#include "protocol/config.h"

namespace Qor::Engine {

WorldData::WorldData(const Pb::Config::WorldData& row) { ReadRow(row); }
AreaData::AreaData(const Pb::Config::AreaData& row) { ReadRow(row); }

DungeonData::DungeonData(const Pb::Config::DungeonData& row) {
    ReadRow(row);
    // The row calls this field RuneSetIds, so it is read by hand under its new name.
    Read(RuneSetStats, row.RuneSetIds);
}

RoomData::RoomData(const Pb::Config::RoomData& row) { ReadRow(row); }

SectionData::SectionData(const Pb::Config::SectionData& row) {
    ReadRow(row);
    Read(Traits, row.SuggestedTraits);
}

// An empty seed gives way to the id: a row "maze_7" without a seed gets "maze_7". ReadRow comes
// later but doesn't touch RandomSeed, which is not in its list.
MazeData::MazeData(const Pb::Config::MazeData& row) : RandomSeed(row.RandomSeed.Get().empty() ? row.Id : row.RandomSeed) { ReadRow(row); }
MazeRewardData::MazeRewardData(const Pb::Config::MazeRewardData& row) { ReadRow(row); }

}

/*
 * Lists a dungeon's monsters by expanding the pools of its rooms and then its rare list, keeping
 * duplicates.
 */
#include "engine/rules/map/dungeon_monsters.h"

#include "engine/config/config.h"
#include "engine/config/dungeon_data.h"
#include "engine/config/monster_data.h"

namespace Qor::Engine {

std::vector<DungeonMonster> GetMonstersInDungeon(const QorConfig& conf, const DungeonData& dungeon) {
    std::vector<DungeonMonster> monsters;
    auto add = [&](const std::vector<MonsterDataId>& ofDungeon, const std::vector<MonsterDataId>& ofRoom) {
        for (auto& monster : conf.GetMonsterPoolMonsterIds(ofDungeon.empty() ? ofRoom : ofDungeon)) monsters.push_back({monster});
    };
    for (auto& id : dungeon.Rooms) {
        auto& room = conf.rooms.At(id);
        // An override replaces the list of each room, not of the dungeon once: two single monsters
        // in an override and three rooms give six entries.
        add(dungeon.OverrideDefinedMonsters, room.DefinedMonsters);
        add(dungeon.OverrideMonsterPool, room.MonsterPool);
    }
    for (auto& monster : conf.GetMonsterPoolMonsterIds(dungeon.RareMonsters)) monsters.push_back({monster, DungeonMonsterType::RareDrop});
    return monsters;
}

}

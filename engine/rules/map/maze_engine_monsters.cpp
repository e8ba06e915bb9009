/*
 * Works out which monsters stand in a room of the maze and how strong they are, and in what state
 * the bosses of a dungeon are shown. CreateMazeMonsters draws from noise derived from the maze's
 * seed, the dungeon and the room, so battle and preview agree as long as both pass the noise of
 * CreateMazeNoise. The player's record holds the wounds of bosses that survived a lost battle;
 * GetBossStates and TryGetMazeBossHealth read it. Nothing here changes the player.
 */
#include "engine/battle/room_filling.h"
#include "engine/config/config.h"
#include "engine/config/dungeon_data.h"
#include "engine/config/monster_data.h"
#include "engine/player/player.h"
#include "engine/rules/map/maze_engine.h"

#include <algorithm>

namespace Qor::Engine {

// Without any of these elements all may come.
std::vector<MonsterDataId> MazeEngine::OfElements(std::vector<MonsterDataId> monsters, const std::vector<Elements>& elements) const {
    std::vector<MonsterDataId> fitting;
    for (auto& id : monsters) {
        auto& own = conf.monsters.At(id)->Elements;
        // Just the first element of a monster counts. One without elements is taken as None and
        // fits if None is in the list.
        if (std::ranges::find(elements, own.empty() ? Elements::None : own.front()) != elements.end()) fitting.push_back(id);
    }
    return fitting.empty() ? monsters : fitting;
}

// A dungeon may bring its own monsters in place of its rooms', and its own bosses for the last room.
RoomMonsters MazeEngine::CreateMazeMonsters(const QorNoise& dungeonNoise, const DungeonData& dungeon, int32_t roomIndex) const {
    auto maze = GetCurrentMazeId();
    auto sectionId = GetDungeonSectionId(maze, dungeon.Id);
    int32_t section = GetSectionIndex(maze, sectionId);
    auto& ids = conf.sections.At(sectionId).DungeonIds;
    int32_t index = int32_t(std::ranges::find(ids, dungeon.Id) - ids.begin());
    auto elements = GetMazeElements(maze, section);
    // The table counts sections from 1, so the first section, index 0, reads entry 1.
    auto& multiplier = conf.mazeMonsterMultipliers.At(section + 1);
    auto& room = conf.rooms.At(dungeon.Rooms.at(size_t(roomIndex)));
    auto noise = dungeonNoise[roomIndex]["CreateMonstersNormal"];
    bool isLast = size_t(roomIndex) + 1 == dungeon.Rooms.size();

    // Three cases: without monsters of its own the dungeon takes the room's, with them it takes
    // its own where ownHere holds, and elsewhere the list stays empty. In a dungeon of three rooms
    // with defined monsters of its own, rooms 0 and 1 thus get no defined ones, not even those of
    // the room, and room 2 gets the dungeon's.
    auto find = [&](const std::vector<MonsterDataId>& own, const std::vector<MonsterDataId>& ofRoom, bool ownHere) {
        auto chosen = own.empty() ? ofRoom : ownHere ? own : std::vector<MonsterDataId>();
        return OfElements(conf.GetMonsterPoolMonsterIds(chosen), elements);
    };
    auto pool = find(dungeon.OverrideMonsterPool, room.MonsterPool, !isLast || dungeon.OverrideAllowMinions);
    auto defined = find(dungeon.OverrideDefinedMonsters, room.DefinedMonsters, isLast);

    RoomFilling filling(conf, room);
    if (isLast && dungeon.OverrideAllowMinions) {                           // one boss, who takes no place from his minions
        noise[index][roomIndex].Shuffle(defined);
        // The minimum keeps an empty list empty; a plain resize to 1 would add a boss with an
        // empty id.
        defined.resize(std::min(defined.size(), size_t(1)));
        filling.Monsters = defined;
    } else filling.AddDrawnMonsters(defined, noise["BossMonster"]);
    // Marks the border in filling.Monsters: entries below this index get the stats of bosses,
    // those added afterwards do not.
    size_t bosses = filling.Monsters.size();
    filling.AddRareMonsters(dungeon, noise);
    // If not all defined monsters were placed, say 2 of 3, the pool is left out. Without defined
    // ones 0 equals 0 and the pool is drawn.
    if (bosses == defined.size()) filling.AddDrawnMonsters(pool, noise["PoolMonster"]);

    RoomMonsters result{.Multiplier = &multiplier};
    for (size_t i = 0; i < filling.Monsters.size(); i++) {
        auto& id = filling.Monsters[i];
        result.Monsters.push_back({0, id});
        // With an empty pool, rare monsters get no override. Overrides is then shorter than
        // Monsters, but as bosses come first, equal indices still belong together.
        if (i < bosses || !pool.empty())
            result.Overrides.push_back(MultiplyStats(*conf.monsters.At(id), multiplier, i < bosses, size_t(index)));
    }
    return result;
}

// The bosses of the next dungeon as the last lost battle has left them; of another one those that wait there, unhurt, with the
// strongest in the middle.
std::vector<std::shared_ptr<Pb::Game::MazeMonsterState>> MazeEngine::GetBossStates(const DungeonId& dungeon) const {
    auto saved = player.GetMazeBossStates(CurrentMazeSectionId());
    auto isKnown = [this](auto& boss) { return conf.monsters.Contains(MonsterDataId(boss->DataId.Get())); };      // the rules may be newer
    // The saved bosses are used all together or not at all: a single unknown id leads to the
    // unhurt ones below.
    if (!saved.empty() && std::ranges::all_of(saved, isKnown) && dungeon == CurrentMazeDungeonId()) return saved;

    auto maze = GetCurrentMazeId();
    if (GetDungeonSectionId(maze, dungeon).IsEmpty()) return {};            // that maze has ended
    auto& data = conf.dungeons.At(dungeon);
    auto noise = CreateMazeNoise(GetMazeData(maze), data);
    std::vector<std::shared_ptr<Pb::Game::MazeMonsterState>> bosses;
    for (auto& entry : CreateMazeMonsters(noise, data, int32_t(data.Rooms.size()) - 1).Monsters) {
        auto& boss = *bosses.emplace_back(std::make_shared<Pb::Game::MazeMonsterState>());
        boss.DataId = entry.Monster.StringValue();
        // Not the real health, just 1 of 1, which stands for unhurt.
        boss.Health = boss.MaxHealth = 1;
    }
    noise["Shuffle"].Shuffle(bosses);
    if (bosses.size() < 3) return bosses;
    auto level = [&](auto& boss) { return conf.monsters.At(MonsterDataId(boss->DataId.Get()))->Level; };
    // Refers to the place and not to the boss in it, so each comparison is with the strongest so
    // far. Levels 9, 5, 7 become 5, 9, 7 at the first step, and 7 then changes nothing.
    auto& middle = bosses[bosses.size() / 2];
    for (auto& boss : bosses)
        if (level(boss) > level(middle)) std::swap(boss, middle);
    return bosses;
}

std::optional<MazeEngine::BossHealth> MazeEngine::TryGetMazeBossHealth(const SectionDataId& section, int32_t monster,
                                                                       const MonsterDataId& kind) const {
    // Index and kind must both match, so the wounds of one monster do not pass to another kind
    // that stands at the same index.
    for (auto& boss : player.GetMazeBossStates(section))
        if (boss->Index == monster && boss->DataId == kind.StringValue()) return BossHealth{boss->Health, boss->MaxHealth};
    return std::nullopt;
}

}

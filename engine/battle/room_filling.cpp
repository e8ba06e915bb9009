/*
 * Fills a room's list of monster ids while keeping running totals of level and size. Defined
 * monsters, rare ones and those drawn from a pool all add to the same totals, so the order of the
 * calls matters: rare ones need a list that is still empty, and the pool gets what is left. A
 * separate function scales a monster's stats for one dungeon of the maze.
 */
#include "engine/battle/room_filling.h"

#include "engine/config/config.h"
#include "engine/config/dungeon_data.h"
#include "engine/config/monster_data.h"

#include <algorithm>
#include <numeric>

namespace Qor::Engine {

static constexpr int32_t MaxRoomSize = 8;

void RoomFilling::AddDefinedMonsters(const std::vector<MonsterDataId>& monsters) {
    for (auto& id : monsters) {
        auto& monster = *conf.monsters.At(id);
        Monsters.push_back(id);
        level += monster.Level;
        size += monster.Size;
    }
}

// A monster that is drawn counts as level 1 when it has none.
void RoomFilling::Add(const MonsterDataId& id) {
    auto& monster = *conf.monsters.At(id);
    Monsters.push_back(id);
    level += std::max(1, monster.Level);
    size += monster.Size;
}

// Both limits may be reached exactly: at size 6 a monster of size 2 makes 8 and passes, one of
// size 3 makes 9 and does not.
bool RoomFilling::Fits(const MonsterDataId& id) const {
    auto& monster = *conf.monsters.At(id);
    return level + monster.Level <= room.MaxLevel && size + monster.Size <= MaxRoomSize;
}

static bool IsBossRoom(RoomType type) {
    static constexpr RoomType bossRooms[] = {RoomType::EarlyBoss, RoomType::MidBoss, RoomType::FinalBoss, RoomType::TutorialBoss, RoomType::EventBoss};
    return std::ranges::find(bossRooms, type) != std::end(bossRooms);
}

// All that come are the same monster. A place in the list may name a pool, one of whose monsters comes then.
void RoomFilling::AddRareMonsters(const DungeonData& dungeon, const QorNoise& noise) {
    auto& rare = dungeon.RareMonsters;
    auto& chances = dungeon.RareChances;
    if (!Monsters.empty() || rare.empty() || IsBossRoom(room.Type)) return;
    auto draw = noise["RareMonster"];
    int32_t count = int32_t(rare.size()), sum = std::reduce(chances.begin(), chances.end());
    // Chances that add up to 0 turn everybody away: with two rare places and the chances 0 and 0,
    // place becomes 2, which is no longer below count.
    int32_t place = chances.empty() ? draw.Below(count) : sum > 0 ? draw.GetBucket(sum, chances) : count;
    if (place >= count) return;                                             // nobody comes at present
    auto monsters = conf.GetMonsterPoolMonsterIds(rare[size_t(place)]);
    if (monsters.empty()) return;
    auto& monster = draw["PoolMonster"].PickOne(monsters);                  // what has led to a pool can't choose in it, too
    // One draw per entry, so three entries bring between none and three. Fits isn't asked, but
    // their level and size still count against later draws.
    for (int32_t i = 0; i < int32_t(dungeon.ChanceToAppear.size()); i++)
        if (noise["RareMonsterChance"][i].WithPercentage(dungeon.ChanceToAppear[size_t(i)])) Add(monster);
}

// Until somebody fits, five times fifty at most.
void RoomFilling::AddDrawnMonsters(const std::vector<MonsterDataId>& pool, const QorNoise& noise) {
    constexpr int32_t Passes = 5, TriesPerPass = 50;
    if (pool.empty()) return;
    size_t before = Monsters.size();
    // A pass goes on after its first success and fills up to MaxEnemies; another follows only if
    // nobody was added, whoever stood there before.
    for (int32_t pass = 0; pass < Passes && Monsters.size() == before && size <= MaxRoomSize; pass++)
        for (int32_t attempt = 0; attempt < TriesPerPass && int32_t(Monsters.size()) < room.MaxEnemies; attempt++) {
            auto& drawn = noise[pass][attempt].PickOne(pool);
            if (Fits(drawn)) Add(drawn);
        }
}

// In single precision, as the server computes it.
std::shared_ptr<const OverrideMonsterData> MultiplyStats(const MonsterData& monster, const MazeMonsterMultiplierData& multiplier, bool isBoss,
                                                         size_t dungeon) {
    auto grown = std::make_shared<OverrideMonsterData>();
    // The cast drops the fraction: 101 health times 1.5 becomes 151.
    grown->Health = int32_t(float(monster.Health) * (isBoss ? multiplier.BossHealthMultipliers : multiplier.HealthMultipliers).at(dungeon));
    grown->AreaStrength =
        int32_t(float(monster.AreaStrength) * (isBoss ? multiplier.BossAreaStrengthMultipliers : multiplier.AreaStrengthMultipliers).at(dungeon));
    grown->Defence = int32_t(float(monster.Defence) * (isBoss ? multiplier.BossDefenceMultipliers : multiplier.DefenceMultipliers).at(dungeon));
    return grown;
}

}

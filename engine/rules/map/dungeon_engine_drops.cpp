/*
 * Adds up the stars of the map, works out what its chests require, and decides which heroes and
 * chests a dungeon can give. Star requirements are running totals over all chests claimed so far,
 * comparable with GetMapStarCount. Hero drops are gathered as monsters from rooms and rare lists,
 * then turned into heroes by CapturableHeroes. Random choices draw from the noise passed in, under
 * a separate name for each decision, so list order and the order of filtering affect the result.
 */
#include "core/log.h"
#include "engine/config/config.h"
#include "engine/config/dungeon_data.h"
#include "engine/config/event_data.h"
#include "engine/config/globals.h"
#include "engine/config/monster_data.h"
#include "engine/foundation/arithmetic.h"
#include "engine/foundation/str.h"
#include "engine/game/metagame.h"
#include "engine/player/player.h"
#include "engine/rules/events/config_event_engine.h"
#include "engine/rules/map/dungeon_engine.h"

#include <algorithm>
#include <limits>

// Stars of the map and the chests that they open; heroes and chests that a dungeon can give.
namespace Qor::Engine {

// --- stars ---

int32_t DungeonEngine::GetMapStarCount() const {
    int32_t stars = 0;
    for (auto& [id, area] : areas) stars += area.GetStarCount();
    return stars;
}

// The last requirement holds for all further chests.
static int32_t StarsForChests(const std::vector<int32_t>& requirements, int32_t chests) {
    // With requirements 10 and 20, four chests take 10 + 20 + 20 + 20 = 70 stars. The list must
    // not be empty; both callers check that first.
    int32_t stars = 0;
    for (int32_t i = 0; i < chests; i++) stars += AtOrLast(requirements, i);
    return stars;
}

int32_t DungeonEngine::GetRequiredMapStarCount() const {
    auto& requirements = conf.globals->StarChestRequirements;
    if (requirements.empty()) return std::numeric_limits<int32_t>::max(); // never
    // The total including the next chest: with requirements 10 and 20 and one chest claimed this
    // is 30, while GetClaimedMapStarCount gives 10.
    return StarsForChests(requirements, player.StarChestsClaimedCount() + 1);
}

int32_t DungeonEngine::GetClaimedMapStarCount() const {
    auto& requirements = conf.globals->StarChestRequirements;
    return requirements.empty() ? 0 : StarsForChests(requirements, player.StarChestsClaimedCount());
}

// --- heroes ---

static void Append(std::vector<MonsterDataId>& all, const std::vector<MonsterDataId>& more) {
    all.insert(all.end(), more.begin(), more.end());
}

static std::vector<MonsterDataId> RareMonsters(const DungeonData& dungeon) {
    std::vector<MonsterDataId> rare;
    // Monsters and chances are paired by position, and whatever has no partner is ignored. Three
    // monsters with the chances 50 and 0 leave just the first.
    for (size_t i = 0; i < std::min(dungeon.RareMonsters.size(), dungeon.RareChances.size()); i++)
        if (dungeon.RareChances[i] > 0) rare.push_back(dungeon.RareMonsters[i]);
    return rare;
}

// The heroes as which these monsters, or those of these pools, can be captured: each once, in their order.
static std::vector<HeroDataId> CapturableHeroes(const QorConfig& conf, const std::vector<MonsterDataId>& monsters) {
    std::vector<HeroDataId> heroes;
    for (auto& id : conf.GetMonsterPoolMonsterIds(monsters)) {
        auto& monster = *conf.monsters.At(id);
        // A monster needs both a positive capture chance and a hero to be captured as.
        if (monster.ChanceToCaptureNew <= 0 || monster.CaptureId.IsEmpty()) continue;
        // Several monsters may lead to the same hero. Keeping it once, at its first place, fixes
        // the list from which TryGetRandomHeroDropInDungeon draws.
        if (std::ranges::find(heroes, monster.CaptureId) == heroes.end()) heroes.push_back(monster.CaptureId);
    }
    return heroes;
}

std::vector<HeroDataId> DungeonEngine::GetAllHeroDropsInDungeon(const DungeonId& dungeon) const {
    auto* found = GetDungeon(dungeon);
    if (!found) return {};
    std::vector<MonsterDataId> monsters;
    for (auto& id : found->Data->Rooms) {
        auto& room = conf.rooms.At(id);
        Append(monsters, room.MonsterPool);
        Append(monsters, room.DefinedMonsters);
    }
    // Rare monsters come last and only with a chance above zero, so they add heroes that no room
    // has supplied already.
    Append(monsters, RareMonsters(*found->Data));
    auto heroes = CapturableHeroes(conf, monsters);
    std::erase_if(heroes, [this](auto& hero) { return !conf.HeroExists(hero); });           // nobody is caught as them
    return heroes;
}

std::optional<HeroDataId> DungeonEngine::TryGetRandomHeroDropInDungeon(const DungeonId& dungeon, const QorNoise& noise) const {
    // The values are the bucket numbers compared below, so their order must match that of the
    // configured chances. Any other number falls to the pool.
    enum Group { Pool, Defined, Rare };
    auto& chances = conf.globals->VideoAdDungeonHeroChances;
    auto* found = GetDungeon(dungeon);
    if (chances.empty() || !found) return std::nullopt;
    std::vector<MonsterDataId> pool, defined;
    for (auto& id : found->Data->Rooms) {
        Append(pool, conf.rooms.At(id).MonsterPool);
        Append(defined, conf.rooms.At(id).DefinedMonsters);
    }
    int32_t group = noise["Pool"].GetBucket(1000, chances);
    auto heroes = CapturableHeroes(conf, group == Rare ? RareMonsters(*found->Data) : group == Defined ? defined : pool);
    // A group without capturable heroes gives way to the pool; if that has none either, there is
    // no drop.
    if (heroes.empty()) heroes = CapturableHeroes(conf, pool);
    if (heroes.empty()) return std::nullopt;
    EngineLog.Debug("{0} HEROES {1}", group, Str::Join(heroes));
    auto& hero = noise["Hero"].PickOne(heroes);                             // of all, as the server draws
    // A drawn hero that does not exist ends in no drop instead of a second draw. Filtering the
    // list beforehand would change which hero the same noise picks.
    return conf.HeroExists(hero) ? std::optional(hero) : std::nullopt;
}

// --- chests ---

ChestDataId DungeonEngine::GetDungeonChestDropId(const DungeonData& dungeon, const QorNoise& noise) const {
    // Buckets 1 to 4 stand for the four chest kinds; everything else, 0 included, means no chest.
    switch (noise["Chest"].GetBucket(1000, GetChestRarityOdds())) {
    case 1:
        return dungeon.CommonChestId;
    case 2:
        return dungeon.RareChestId;
    case 3:
        return dungeon.EpicChestId;
    case 4:
        return dungeon.LegendaryChestId;
    default:
        return ChestDataId();
    }
}

std::vector<int32_t> DungeonEngine::GetChestRarityOdds() const {
    // An active event replaces the configured odds as a whole; the two are not mixed.
    auto* event = metagame.ConfigEventEngine->GetActiveChestRarityEvent();
    return event ? event->ChestRarities : conf.globals->ChestRarityChances;
}

// The dungeon's own, else those of its area at the dungeon's difficulty.
std::vector<int32_t> DungeonEngine::GetRuneQualityChances(const DungeonData& dungeon) const {
    // A list of nothing but zeros counts as not set: 0, 0, 0 moves on to the area, while 0, 5, 0
    // is used as it is.
    if (std::ranges::any_of(dungeon.RuneQualityChances, [](int32_t chance) { return chance > 0; })) return dungeon.RuneQualityChances;
    auto* found = GetDungeon(dungeon.Id);
    auto* area = found && !found->AreaId.IsEmpty() ? GetArea(found->AreaId) : nullptr;
    if (!area) return {};
    // The area's lists are searched in order of difficulty, and the first that names the dungeon
    // decides. A dungeon without an area, or in none of the lists, gets an empty result.
    auto lists = [&](const std::vector<DungeonId>& ids) { return std::ranges::find(ids, dungeon.Id) != ids.end(); };
    if (lists(area->Data->DungeonIds)) return area->Data->NormalRuneQualityChances;
    if (lists(area->Data->NightmareDungeonIds)) return area->Data->NightmareRuneQualityChances;
    if (lists(area->Data->HellDungeonIds)) return area->Data->HellRuneQualityChances;
    return {};
}

}

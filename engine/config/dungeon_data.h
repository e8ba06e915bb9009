/*
 * Holds the records of the map, from worlds through areas and dungeons to rooms, and those of the
 * maze with its sections and rewards. One level names the next by id, so a walk goes through the
 * tables of QorConfig: AreaIds into areas, DungeonIds into dungeons, Rooms into rooms. The maze
 * joins in through its sections, which name dungeons as well. Names and descriptions are not
 * stored but looked up by a key made from the id, so changing an id also changes the text keys.
 */
#pragma once

#include "engine/config/read.h"
#include "engine/foundation/localization.h"

#include <string>
#include <string_view>
#include <vector>

namespace Qor::Engine {

// A world and its areas in the order of the map.
struct WorldData {
    WorldData() = default;
    explicit WorldData(const Pb::Config::WorldData& row);
    // The areas are ids and not records; find them in QorConfig::areas.
    ROW_FIELDS((WorldDataId) Id, (std::vector<AreaDataId>) AreaIds)
};

// An area of the map with its dungeons at three difficulties.
struct AreaData {
    AreaData() = default;
    explicit AreaData(const Pb::Config::AreaData& row);
    // DungeonIds is the list for the normal difficulty, and the Nightmare and Hell lists stand
    // beside it. The rune quality chances are split in the same three ways.
    ROW_FIELDS((AreaDataId) Id, (std::vector<DungeonId>) DungeonIds, (std::vector<DungeonId>) NightmareDungeonIds,
        (std::vector<DungeonId>) HellDungeonIds, (float) DissolveDelay, (std::string) TriggerDissolve, (std::string) MapTrigger,
        (std::string) CompletionTrigger, (float) SlideDelay, (TutorialSlideDataId) SlideDataId, (TutorialSlideDataId) CompletionSlideDataId,
        (float) CompletionSlideDelay, (std::vector<int32_t>) NormalRuneQualityChances, (std::vector<int32_t>) NightmareRuneQualityChances,
        (std::vector<int32_t>) HellRuneQualityChances)
    std::string Name() const { return GetLocalization(Format("area.{0}.name", Id)); }
    // The key ends in "desc", so the area "forest" would use "area.forest.desc".
    std::string Description() const { return GetLocalization(Format("area.{0}.desc", Id)); }
    // Gives the key without looking it up, for callers that need the key itself; ChestName gives
    // the text.
    std::string ChestNameKey() const { return Format("area.{0}.chestname", Id); }
    std::string ChestName() const { return GetLocalization(ChestNameKey()); }
};

// A dungeon; the beginning of its id tells some of its kinds.
struct DungeonData {
    DungeonData() = default;
    explicit DungeonData(const Pb::Config::DungeonData& row);
    // The chests, rooms and next dungeon are ids for the tables of QorConfig. The two flags at the
    // end of the chest fields take part in PartyKind, while arenas and portals are told by the id.
    ROW_FIELDS((DungeonId) Id, (std::vector<Elements>) Element, (std::string) IllustrationId, (std::string) DungeonSceneBundle,
        (std::string) DungeonSceneId, (std::vector<RoomDataId>) Rooms, (DungeonId) NextDungeonId, (int32_t) ExpGain, (int32_t) EnergyCost,
        (int32_t) RecommendedPower, (std::vector<MonsterDataId>) RareMonsters, (std::vector<int32_t>) RareChances,
        (std::vector<int32_t>) ChanceToAppear, (std::vector<ItemDataId>) ItemDrops, (std::vector<RuneDataId>) RuneDrops,
        (std::vector<int32_t>) RuneQualityChances, (int32_t) CompletionGoldReward, (int32_t) BattleChestGoldReward,
        (ChestDataId) CommonChestId, (ChestDataId) RareChestId, (ChestDataId) EpicChestId, (ChestDataId) LegendaryChestId,
        (ChestDataId) OneTimeChestId, (std::vector<Elements>) MissingDeckElements, (bool) IsGuildBossDungeon, (bool) IsMazeDungeon,
        (std::vector<MonsterDataId>) OverrideMonsterPool, (std::vector<MonsterDataId>) OverrideDefinedMonsters, (bool) OverrideAllowMinions)
    std::vector<RuneSetStat> RuneSetStats;
    std::string Name() const { return GetLocalization(Format("dungeon.{0}.name", Id)); }
    std::string Description() const { return GetLocalization(Format("dungeon.{0}.desc", Id)); }
    std::string ChestTitleKey() const { return Format("dungeon.{0}.chesttitle", Id); }
    std::string ChestTitle() const { return GetLocalization(ChestTitleKey()); }
    // Looks at the beginning of the id in exact letter case: "arena_1" is a PvP dungeon, "Arena_1"
    // is not. Renaming a dungeon can therefore change its kind.
    bool IsPvPDungeon() const { return Id.StringValue().starts_with("arena"); }
    PartyType PartyKind() const {                                           // that may enter it
        // The order decides when more than one kind fits. An id that begins with "arena" wins over
        // both flags, and the guild boss flag wins over the maze flag; a dungeon with none of them
        // takes a normal party.
        if (IsPvPDungeon()) return PartyType::PvP;
        if (IsGuildBossDungeon) return PartyType::GuildBoss;
        return IsMazeDungeon ? PartyType::Maze : PartyType::Normal;
    }
    bool IsGoldPortal() const { return Id.StringValue().starts_with("gold_portal"); }
    bool IsXpPortal() const { return Id.StringValue().starts_with("xp_portal"); }
    // Covers the gold and xp portals. A new kind of portal that takes keys must be added here,
    // since no flag in the row tells it.
    bool IsKeyPortal() const { return IsGoldPortal() || IsXpPortal(); }
};

// A room of a dungeon.
struct RoomData {
    RoomData() = default;
    explicit RoomData(const Pb::Config::RoomData& row);
    // MonsterPool and DefinedMonsters hold MonsterDataId values, the type that
    // GetMonsterPoolMonsterIds takes; there an entry may be a monster or the name of a pool.
    ROW_FIELDS((RoomDataId) Id, (int32_t) MinLevel, (int32_t) MaxLevel, (int32_t) MaxEnemies, (std::vector<MonsterDataId>) MonsterPool,
        (std::vector<MonsterDataId>) DefinedMonsters, (RoomType) Type, (std::vector<ItemDataId>) ItemDrops,
        (std::vector<RuneDataId>) RuneDrops, (TutorialSlideDataId) PreMoveSlideId, (TutorialSlideDataId) TutorialSlideId,
        (TutorialSlideDataId) WinSlideId, (TutorialSlideDataId) DeathSlideId, (TutorialSlideDataId) PostDrawSlideId,
        (std::vector<int32_t>) OverrideDeck, (std::vector<MonsterDataId>) FirstTimeMonsters)
    std::string Name() const { return GetLocalization(Format("room.{0}.name", Id)); }
};

// A section of the maze.
struct SectionData {
    SectionData() = default;
    explicit SectionData(const Pb::Config::SectionData& row);
    // MonsterPools has the type MonsterDataId and not MonsterPoolDataId, so it can go straight to
    // GetMonsterPoolMonsterIds.
    ROW_FIELDS((SectionDataId) Id, (std::vector<DungeonId>) DungeonIds, (std::vector<MonsterDataId>) MonsterPools,
        (std::vector<MonsterDataId>) BossIds)
    Engine::Traits Traits = Engine::Traits::None;                           // suggested for it
    std::string Name() const { return GetLocalization(Format("section.{0}.name", Id)); }
    std::string Description() const { return GetLocalization(Format("section.{0}.desc", Id)); }
};

// A season of the maze.
struct MazeData {
    MazeData() = default;
    explicit MazeData(const Pb::Config::MazeData& row);
    // Elements is a list of strings here, and within this struct its name hides the Elements type
    // that dungeons use.
    ROW_FIELDS((MazeDataId) Id, (std::vector<SectionDataId>) SectionIds, (std::vector<bool>) ShuffleSections,
        (std::vector<std::string>) Elements, (std::vector<int32_t>) RewardTiers, (std::string) EndDate, (int64_t) StartDateMs,
        (int64_t) EndDateMs)
    std::string RandomSeed;                                                 // its id unless another is configured
    std::string Name() const { return GetLocalization(Format("maze.{0}.name", Id)); }
    std::string Description() const { return GetLocalization(Format("maze.{0}.desc", Id)); }
};

// What a maze of this tier gives for a section and at its end.
struct MazeRewardData {
    MazeRewardData() = default;
    explicit MazeRewardData(const Pb::Config::MazeRewardData& row);
    // Tier is the key in QorConfig::mazeRewards, so two rows can't share a tier. The fields that
    // begin with Section are for a section, the others for the end of the maze.
    ROW_FIELDS((int32_t) Tier, (std::vector<int32_t>) MazePoints, (int32_t) RandomPieceStars, (std::vector<int32_t>) RandomPieceAmount,
        (int32_t) UniversalPieceChance, (std::vector<int32_t>) SectionMazePoints, (int32_t) SectionRandomPieceStars,
        (std::vector<int32_t>) SectionRandomPieceAmount, (int32_t) SectionUniversalPieceChance, (int32_t) SectionGuildMazePoints,
        (int32_t) SectionGuildGems)
};

}

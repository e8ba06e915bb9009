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
    ROW_FIELDS((Engine::WorldDataId) Id, (std::vector<Engine::AreaDataId>) AreaIds)
};

// An area of the map with its dungeons at three difficulties.
struct AreaData {
    AreaData() = default;
    explicit AreaData(const Pb::Config::AreaData& row);
    ROW_FIELDS((Engine::AreaDataId) Id, (std::vector<Engine::DungeonId>) DungeonIds,
        (std::vector<Engine::DungeonId>) NightmareDungeonIds, (std::vector<Engine::DungeonId>) HellDungeonIds,
        (float) DissolveDelay, (std::string) TriggerDissolve, (std::string) MapTrigger, (std::string) CompletionTrigger,
        (float) SlideDelay, (Engine::TutorialSlideDataId) SlideDataId, (Engine::TutorialSlideDataId) CompletionSlideDataId,
        (float) CompletionSlideDelay, (std::vector<int32_t>) NormalRuneQualityChances,
        (std::vector<int32_t>) NightmareRuneQualityChances, (std::vector<int32_t>) HellRuneQualityChances)
    std::string Name() const { return GetLocalization(Format("area.{0}.name", Id)); }
    std::string Description() const { return GetLocalization(Format("area.{0}.desc", Id)); }
    std::string ChestNameKey() const { return Format("area.{0}.chestname", Id); }
    std::string ChestName() const { return GetLocalization(ChestNameKey()); }
};

// A dungeon; the beginning of its id tells some of its kinds.
struct DungeonData {
    DungeonData() = default;
    explicit DungeonData(const Pb::Config::DungeonData& row);
    ROW_FIELDS((Engine::DungeonId) Id, (std::vector<Engine::Elements>) Element, (std::string) IllustrationId,
        (std::string) DungeonSceneBundle, (std::string) DungeonSceneId, (std::vector<Engine::RoomDataId>) Rooms,
        (Engine::DungeonId) NextDungeonId, (int32_t) ExpGain, (int32_t) EnergyCost, (int32_t) RecommendedPower,
        (std::vector<Engine::MonsterDataId>) RareMonsters, (std::vector<int32_t>) RareChances,
        (std::vector<int32_t>) ChanceToAppear, (std::vector<Engine::ItemDataId>) ItemDrops,
        (std::vector<Engine::RuneDataId>) RuneDrops, (std::vector<int32_t>) RuneQualityChances, (int32_t) CompletionGoldReward,
        (int32_t) BattleChestGoldReward, (Engine::ChestDataId) CommonChestId, (Engine::ChestDataId) RareChestId,
        (Engine::ChestDataId) EpicChestId, (Engine::ChestDataId) LegendaryChestId, (Engine::ChestDataId) OneTimeChestId,
        (std::vector<Engine::Elements>) MissingDeckElements, (bool) IsGuildBossDungeon, (bool) IsMazeDungeon,
        (std::vector<Engine::MonsterDataId>) OverrideMonsterPool, (std::vector<Engine::MonsterDataId>) OverrideDefinedMonsters,
        (bool) OverrideAllowMinions)
    std::vector<RuneSetStat> RuneSetStats;
    std::string Name() const { return GetLocalization(Format("dungeon.{0}.name", Id)); }
    std::string Description() const { return GetLocalization(Format("dungeon.{0}.desc", Id)); }
    std::string ChestTitleKey() const { return Format("dungeon.{0}.chesttitle", Id); }
    std::string ChestTitle() const { return GetLocalization(ChestTitleKey()); }
    bool IsPvPDungeon() const { return Id.StringValue().starts_with("arena"); }
    bool IsGoldPortal() const { return Id.StringValue().starts_with("gold_portal"); }
    bool IsXpPortal() const { return Id.StringValue().starts_with("xp_portal"); }
    bool IsKeyPortal() const { return IsGoldPortal() || IsXpPortal(); }
};

// A room of a dungeon.
struct RoomData {
    RoomData() = default;
    explicit RoomData(const Pb::Config::RoomData& row);
    ROW_FIELDS((Engine::RoomDataId) Id, (int32_t) MinLevel, (int32_t) MaxLevel, (int32_t) MaxEnemies,
        (std::vector<Engine::MonsterDataId>) MonsterPool, (std::vector<Engine::MonsterDataId>) DefinedMonsters,
        (Engine::RoomType) Type, (std::vector<Engine::ItemDataId>) ItemDrops, (std::vector<Engine::RuneDataId>) RuneDrops,
        (Engine::TutorialSlideDataId) PreMoveSlideId, (Engine::TutorialSlideDataId) TutorialSlideId,
        (Engine::TutorialSlideDataId) WinSlideId, (Engine::TutorialSlideDataId) DeathSlideId,
        (Engine::TutorialSlideDataId) PostDrawSlideId, (std::vector<int32_t>) OverrideDeck,
        (std::vector<Engine::MonsterDataId>) FirstTimeMonsters)
    std::string Name() const { return GetLocalization(Format("room.{0}.name", Id)); }
};

// A section of the maze.
struct SectionData {
    SectionData() = default;
    explicit SectionData(const Pb::Config::SectionData& row);
    ROW_FIELDS((Engine::SectionDataId) Id, (std::vector<Engine::DungeonId>) DungeonIds,
        (std::vector<Engine::MonsterDataId>) MonsterPools, (std::vector<Engine::MonsterDataId>) BossIds)
    Engine::Traits Traits = Engine::Traits::None;                           // suggested for it
    std::string Name() const { return GetLocalization(Format("section.{0}.name", Id)); }
    std::string Description() const { return GetLocalization(Format("section.{0}.desc", Id)); }
};

// A season of the maze.
struct MazeData {
    MazeData() = default;
    explicit MazeData(const Pb::Config::MazeData& row);
    ROW_FIELDS((Engine::MazeDataId) Id, (std::vector<Engine::SectionDataId>) SectionIds, (std::vector<bool>) ShuffleSections,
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
    ROW_FIELDS((int32_t) Tier, (std::vector<int32_t>) MazePoints, (int32_t) RandomPieceStars, (std::vector<int32_t>) RandomPieceAmount,
        (int32_t) UniversalPieceChance, (std::vector<int32_t>) SectionMazePoints, (int32_t) SectionRandomPieceStars,
        (std::vector<int32_t>) SectionRandomPieceAmount, (int32_t) SectionUniversalPieceChance,
        (int32_t) SectionGuildMazePoints, (int32_t) SectionGuildGems)
};

}

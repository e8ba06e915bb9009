#pragma once

#include "core/ordered_map.h"
#include "engine/foundation/noise.h"
#include "engine/game/rule_engine.h"

#include <array>

namespace Qor::Engine {

// Campaign dungeons that bring something new: the guild boss as soon as its one can be entered, the rest once theirs is finished.
namespace Milestones {
inline const DungeonId ItemsEquipThemselves("dung3"), PlaysWithoutReinforcement("dung6"), GuildBoss("dung15"), PortalEvents("dung27"),
    Tinkerer("dung62"), RuneModification("dung92");
}

// A dungeon of the map as this player sees it.
struct Dungeon {
    DungeonId Id;
    const DungeonData* Data = nullptr;
    Engine::AreaDataId AreaId;
    DungeonDifficulty Difficulty = DungeonDifficulty::Normal;
    DungeonState State = DungeonState::Locked;
    bool InAccessible = false;
    bool IsFinished() const { return State == DungeonState::Completed || State == DungeonState::CompletedWGems; }
};

// An area of the map; its states and stars follow from its dungeons.
struct Area {
    AreaDataId Id;
    const AreaData* Data = nullptr;
    std::array<std::vector<const Dungeon*>, 3> Dungeons;                    // by difficulty
    DungeonState GetAreaState(DungeonDifficulty difficulty = DungeonDifficulty::Normal) const;         // Locked, Open or Completed
    int32_t GetStarCount() const;                                           // one for each difficulty that is completed
};

// What entering a dungeon takes of the energy that its kind asks for.
struct EntryPrice {
    int32_t Entry = 0, BorrowedHero = 0;
    int32_t Total() const { return Entry + BorrowedHero; }
};

// The campaign map: areas, dungeons, how far the player has come, what a dungeon costs and drops.
class DungeonEngine : public RuleEngine {
public:
    using RuleEngine::RuleEngine;
    ~DungeonEngine();
    void Init();                                                            // areas and dungeons, once
    void InitProgression();                                                 // after the player's objects exist

    DungeonId CurrentDungeonId;                                             // the one being entered or played; empty outside
    const DungeonData* CurrentDungeon() const;                              // null when there is none
    const Dungeon* GetDungeon(const DungeonId& dungeon) const;              // null, with an error line, for an id it does not know
    const Dungeon* TryGetDungeon(const DungeonId& dungeon) const;
    bool HasFinished(const DungeonId& dungeon) const;                       // the player; false for an id it does not know
    EntryPrice PriceOf(const DungeonData& dungeon) const;                   // now, with the hero who is borrowed
    const Area* GetArea(const AreaDataId& area) const;
    std::vector<DungeonId> Dungeons() const;                                // without the tutorial's
    void SetDungeonState(const DungeonId& dungeon, DungeonState state);
    void SetInAccessible(const DungeonId& dungeon, bool inAccessible);
    void WriteDungeonProgression();                                         // of all dungeons, into the player's state
    void ProgressCompletedArea(const Area& area);                           // the achievements for its completed difficulties
    int32_t CountDungeonsCompleted(DungeonDifficulty difficulty) const;
    int32_t CountAreasCompleted(DungeonDifficulty difficulty) const;
    int32_t GetCompletedDungeonsCount() const;
    AreaDataId GetCurrentAreaId() const;
    AreaDataId GetCurrentAreaId(const WorldDataId& world) const;
    DungeonId GetCurrentDungeonId() const;                                  // the furthest open one
    DungeonId GetCurrentDungeonId(const AreaDataId& area) const;

    // --- stars and drops (dungeon_engine_drops.cpp) ---
    int32_t GetMapStarCount() const;
    int32_t GetRequiredMapStarCount() const;
    int32_t GetClaimedMapStarCount() const;
    std::vector<HeroDataId> GetAllHeroDropsInDungeon(const DungeonId& dungeon) const;
    std::optional<HeroDataId> TryGetRandomHeroDropInDungeon(const DungeonId& dungeon, const QorNoise& noise) const;
    ChestDataId GetDungeonChestDropId(const DungeonData& dungeon, const QorNoise& noise) const;        // empty for no chest
    std::vector<int32_t> GetChestRarityOdds() const;
    std::vector<int32_t> GetRuneQualityChances(const DungeonData& dungeon) const;
private:
    DungeonState DefaultState(const DungeonId& dungeon) const;
    void ReadDungeonProgression(Dungeon& dungeon) const;
    void RememberState(const Dungeon& dungeon) const;                       // on the device
    void FinishTutorialDungeon(const DungeonId& id);
    void OpenFirst(const Area& area, DungeonDifficulty difficulty);

    OrderedMap<AreaDataId, Area> areas;
    OrderedMap<DungeonId, Dungeon> dungeons;
};

}

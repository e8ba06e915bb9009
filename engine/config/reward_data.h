#pragma once

#include "core/ordered_map.h"
#include "engine/config/read.h"

#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace Qor::Engine {

// Pieces from which heroes are crafted: of one hero, of any hero of a star count or element, or pieces that fit any hero.
struct HeroPieceRewardData {
    Engine::HeroDataId HeroDataId;
    HeroPieceType Type = HeroPieceType::Hero;
    int32_t Stars = 1;
    Elements Element = Elements::All;
    int32_t Count = 1;
    int32_t MaxCount = 0;                                                   // above 0: a random amount from Count to this
    std::string RawPieceString;                                             // as configured, without the count

    static HeroPieceRewardData ParseFromSheetValue(std::string_view piece, int32_t count, int32_t maxCount = 0);
    std::string PieceString() const;
};
using HeroPieceRewards = std::vector<std::shared_ptr<const HeroPieceRewardData>>;

// Texts such as fire4_10, random3_5 or a hero's id with a count; with allowMaxCount a third number bounds a random amount.
// What does not read is skipped with a warning.
HeroPieceRewards ParseHeroPieceRewards(const std::vector<std::string>& texts, bool allowMaxCount = false);
HeroPieceRewards ReadHeroPieces(std::string_view record, const std::vector<std::string>& texts);     // warnings name the record
inline void Read(HeroPieceRewards& field, const std::vector<std::string>& texts) { field = ParseHeroPieceRewards(texts); }

struct ScrollRewardData {
    ScrollRewardData(std::string_view text, int32_t count);                 // fire_2: element and number of the type
    ScrollType Type = ScrollType::Skill;
    Elements Element = Elements::Fire;
    int32_t Count = 1;
};

struct RewardItemData {
    ItemDataId Id;
    int32_t Count = 0;
};

struct RewardChestData {
    int32_t MimicChance = 0;
    std::vector<float> ItemCountChances;
    std::vector<int32_t> GIRChances;
    std::string ToString() const;
};

// Everything that can be given to a player at once. Lists that belong together are joined by position.
struct RewardData {
    RewardData() = default;
    explicit RewardData(const Pb::Config::RewardData& row);

    RewardDataId RewardId;
    bool Valid = true;                                                      // false: nothing was given, so nothing is shown
    int32_t Gold = 0, Gems = 0, Honor = 0, Experience = 0;
    int32_t Energy = 0, GuildBossEnergy = 0, PvPEnergy = 0;
    int32_t PvPPoints = 0, GuildPoints = 0, MazePoints = 0;
    int32_t EvolveCurrency = 0, PremiumEvolveCurrency = 0;
    int32_t GrandChestKeys = 0, LootTickets = 0, HonorSummons = 0, RareSummons = 0;
    std::vector<ItemDataId> Items;
    std::vector<int32_t> ScrollCounts;
    std::vector<ScrollType> ScrollTypes;
    std::vector<Engine::Elements> ScrollElements;
    std::vector<int32_t> RuneCounts;
    std::vector<RuneRarity> RuneRarities;
    std::vector<RuneQuality> RuneQualities;
    std::vector<RuneSetStat> RuneSets;
    std::vector<RuneStat> RuneStats;
    int32_t RuneShards = 0, SoulShards = 0;
    OrderedMap<RuneStone, int32_t> RuneStones;
    OrderedMap<RuneEssence, int32_t> RuneEssences;
    OrderedMap<RuneSetStat, int32_t> RuneSymbols;
    OrderedMap<PortalKeyDataId, int32_t> PortalKeys;
    std::vector<HeroDataId> HeroIds;
    int32_t Star3ExpMaterials = 0, Star4ExpMaterials = 0, Star5ExpMaterials = 0;
    int32_t Star4EvolveMaterials = 0, Star5EvolveMaterials = 0;
    ChestDataId ChestId;                                                    // opened when the reward is claimed
    Engine::HeroPieceRewards HeroPieceRewards;
    std::vector<std::shared_ptr<Pb::Game::DynamicEventPointsReward>> DynamicEventPoints;
    std::vector<Engine::Elements> Elements;                                 // in which scrolls are given, taken in turn

    int32_t GetFirstRewardStar(const QorConfig& conf) const;                // for the picture of the reward
    int32_t GetFirstRewardCount() const;
    static int32_t LimitStar(int32_t amount, const std::vector<int32_t>& limits);
};

}

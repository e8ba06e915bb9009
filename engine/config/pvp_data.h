/*
 * Holds the PvP tables as plain records: fort levels, leagues, rewards and seasons. The explicit
 * constructors each take one configuration row, and the default ones leave a record with its
 * default values. Names and descriptions are not stored: each call builds a key from the record's
 * id and looks up its text, so these methods need a filled Id.
 */
#pragma once

#include "engine/config/read.h"
#include "engine/config/reward_data.h"
#include "engine/foundation/localization.h"

#include <string>
#include <vector>

namespace Qor::Engine {

// A level of the player's fort, and what the next one costs.
struct PvPFortData {
    PvPFortData() = default;
    explicit PvPFortData(const Pb::Config::PvPFortData& row);
    ROW_FIELDS((int32_t) Level, (int32_t) RankRequired, (int32_t) Cost, (float) HealthMultiplier)
};

// A league: who is in it, and what it gives for a fight, for reaching it and at the end of a season.
struct PvPLeagueData {
    PvPLeagueData() = default;
    explicit PvPLeagueData(const Pb::Config::PvPLeagueData& row);
    ROW_FIELDS((PvPLeagueDataId) Id, (std::string) LeagueIcon, (int32_t) Tier, (int32_t) Index, (int32_t) Trophies,
        (int32_t) UnlockTrophies, (int32_t) DemoteTrophies, (std::string) ChestIcon, (ChestDataId) CommonChestId, (ChestDataId) RareChestId,
        (ChestDataId) EpicChestId, (ChestDataId) LegendaryChestId, (int32_t) KFactor, (int32_t) BonusPvpPoints, (int32_t) DefeatPercentage,
        (int32_t) UnlockGold, (int32_t) UnlockGems, (int32_t) UnlockPvpPoints, (int32_t) SeasonEndGold, (int32_t) SeasonEndGems,
        (int32_t) SeasonEndPvpPoints, (RuneRarity) SeasonEndRuneRarity, (RuneQuality) SeasonEndRuneQuality)
    int32_t ExperienceReward = 0;
    std::string Name() const { return GetLocalization(Format("pvpLeague.{0}.name", Id)); }
    std::string MainLeagueName() const { return GetLocalization(Format("pvpLeague.{0}.mainleaguename", Id)); }
    // The key without its text, for callers that do the lookup themselves; ChestName goes through
    // it, so both keep to one key.
    std::string ChestNameKey() const { return Format("pvpLeague.{0}.chestname", Id); }
    std::string ChestName() const { return GetLocalization(ChestNameKey()); }
    // Only the id counts: two records of one league are equal even when their trophies or rewards
    // differ.
    bool operator==(const PvPLeagueData& other) const { return Id == other.Id; }
};

// What it gives stands in the inherited fields. Its own key is Id; the constructor leaves the
// inherited RewardId empty.
struct PvPRewardData : RewardData {
    PvPRewardData() = default;
    explicit PvPRewardData(const Pb::Config::PvPRewardData& row);
    PvPRewardDataId Id;
};

struct PvPSeasonData {
    PvPSeasonData() = default;
    explicit PvPSeasonData(const Pb::Config::PvPSeasonData& row);
    // EndDate stays text here and is not turned into a time.
    ROW_FIELDS((PvPSeasonDataId) Id, (std::string) EndDate, (RuneSetStat) SeasonEndRuneSet, (std::vector<std::string>) AchievementIds,
        (int32_t) BoostPercentage, (Traits) BoostedTraits)
    std::string Name() const { return GetLocalization(Format("pvpSeason.{0}.name", Id)); }
    std::string Description() const { return GetLocalization(Format("pvpSeason.{0}.description", Id)); }
};

}

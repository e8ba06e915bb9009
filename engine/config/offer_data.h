#pragma once

#include "engine/config/read.h"
#include "engine/foundation/clock.h"

#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace Qor::Engine {

// A kind of summon: from which pools its heroes come. Chances are per thousand.
struct SummonData {
    SummonData() = default;
    explicit SummonData(const Pb::Config::SummonData& row);
    ROW_FIELDS((SummonDataId) Id, (std::vector<SummonPoolDataId>) Pools, (std::vector<int32_t>) PoolChances, (SummonPoolDataId) FirstPool,
        (std::vector<SummonPoolDataId>) BundlePools, (std::vector<int32_t>) BundlePoolChances, (int32_t) HighlightHeroChance,
        (std::vector<HeroDataId>) HighlightHeroIds, (std::vector<int32_t>) HighlightFormChances, (std::vector<int32_t>) KarmaLimits)
};

struct SummonPoolData {
    SummonPoolData() = default;
    explicit SummonPoolData(const Pb::Config::SummonPoolData& row);
    ROW_FIELDS((SummonPoolDataId) Id, (std::vector<HeroDataId>) HeroIds)
};

// Offers that are shown with the cards of certain heroes.
struct HeroCardOfferData {
    HeroCardOfferData() = default;
    explicit HeroCardOfferData(const Pb::Game::HeroCardOffer& offer);
    ROW_FIELDS((std::string) Id, (bool) Enabled, (bool) ForcePopup, (std::string) StartTime, (std::string) EndTime,
        (std::vector<std::shared_ptr<Pb::Game::OfferEntry>>) Offers)
    std::vector<HeroDataId> HeroIds;
    std::optional<DateRange> Range;                                         // always, unless both times are given
    int64_t EndTimeMillis() const { return Range ? Range->End : 0; }
    bool IsActive(int64_t now) const { return Enabled && (!Range || Range->IsWithinRange(now)); }
};

// Heroes that rare summons give more often for a while.
struct HighlightedSummonData {
    HighlightedSummonData() = default;
    HighlightedSummonData(const Pb::Game::HighlightedRareSummon& summon, std::string_view locale);
    ROW_FIELDS((std::string) Id, (bool) Active, (std::string) Image, (std::string) StartTime, (std::string) EndTime,
        (std::vector<HeroDataId>) HeroIds, (int32_t) Chance, (std::vector<int32_t>) FormChances, (std::vector<int32_t>) PoolChances,
        (std::string) TargetGroupId)
    std::string Title, Description;
    std::optional<DateRange> Range;
    bool IsActiveNow(int64_t now) const { return Active && Range && Range->IsWithinRange(now); }
    HeroDataId GetFirstHero() const { return HeroIds.empty() ? HeroDataId() : HeroIds.front(); }
};

// How much a player has spent, in cents; a negative bound is none.
struct LTVTier {
    std::string_view Id;
    int32_t Min, Max;
    bool IsMatch(int32_t cents) const { return (Min < 0 || cents >= Min) && (Max < 0 || float(cents) <= float(Max)); }
    static const LTVTier& CreateFromString(std::string_view id);            // an unknown one matches everybody
};

// A group of players that offers and events may be limited to; OfferEngine says whether the player is one of them. Bounds below 1 and
// empty lists let everybody pass.
struct TargetGroupData {
    TargetGroupData() = default;
    explicit TargetGroupData(const Pb::Game::TargetGroup& group);
    ROW_FIELDS((std::string) Id, (bool) Enabled, (int32_t) RankMin, (int32_t) RankMax, (DungeonId) DungeonMin, (DungeonId) DungeonMax,
        (int32_t) CohortAgeMin, (int32_t) CohortAgeMax, (int32_t) DaysSinceLoginMin, (int32_t) DaysSinceLoginMax,
        (std::vector<HeroDataId>) HeroesAcquired, (std::vector<HeroDataId>) HeroesMaxLevel, (std::vector<PlayerId>) PlayerIds)
    std::vector<const LTVTier*> LTVTiers;

    bool IsRankMatch(int32_t level) const;
    bool IsSpendingMatch(int32_t cents) const;
    bool IsCohortMatch(int64_t createdAt, int64_t now) const;
    bool IsDaysSinceLoginMatch(int64_t lastMessageReceived, int64_t now) const;
    bool IsPlayerIdMatch(const PlayerId& player) const;
};

}

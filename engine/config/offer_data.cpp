/*
 * Turns summon rows and pushed offers, highlights and target groups into records, and tests a
 * player's figures against a target group. Start and end times become a Range when the record is
 * built, and the activity checks compare that with the time they are given. The group tests are
 * independent of one another and do not look at Enabled, so the caller has to combine them.
 */
#include "engine/config/offer_data.h"

#include "engine/config/pushed.h"
#include "protocol/config.h"

namespace Qor::Engine {

SummonData::SummonData(const Pb::Config::SummonData& row) { ReadRow(row); }
SummonPoolData::SummonPoolData(const Pb::Config::SummonPoolData& row) { ReadRow(row); }

HeroCardOfferData::HeroCardOfferData(const Pb::Game::HeroCardOffer& offer) {
    ReadRow(offer);
    Read(HeroIds, offer.LinkedHeroCards);
    // Needs the times that ReadRow has just filled.
    Range = TryGetRange(StartTime, EndTime);
}

HighlightedSummonData::HighlightedSummonData(const Pb::Game::HighlightedRareSummon& summon, std::string_view locale) {
    ReadRow(summon);
    if (auto own = FindLocalization(summon.Localizations, locale)) Title = own->Title; // never in English
    Description = FindText(summon.Localizations, &Pb::Game::HighlightedRareSummonLocalization::Description, locale);
    Range = TryGetRange(StartTime, EndTime);
    // Without a range a highlight is switched off, whereas a HeroCardOfferData without one has no
    // time limit.
    Active = Active && Range;
}

// --- who gets an offer ---

const LTVTier& LTVTier::CreateFromString(std::string_view id) {
    static constexpr LTVTier none = {"None", -1, -1};
    // T1 takes exactly 0 cents, and T8 has no upper bound. The table is static because LTVTiers
    // keeps pointers into it.
    static constexpr LTVTier tiers[] = {
        {"T1", 0, 0},       {"T2", 1, 499},     {"T3", 500, 999},     {"T4", 1000, 1999},
        {"T5", 2000, 4999}, {"T6", 5000, 9999}, {"T7", 10000, 49999}, {"T8", 50000, -1},
    };
    auto tier = std::find_if(std::begin(tiers), std::end(tiers), [&](const LTVTier& tier) { return tier.Id == id; });
    return tier == std::end(tiers) ? none : *tier;
}

TargetGroupData::TargetGroupData(const Pb::Game::TargetGroup& group) {
    ReadRow(group);
    for (auto& tier : group.SpendingTiers) LTVTiers.push_back(&LTVTier::CreateFromString(tier));
}

// Bounds below 1 are none.
static bool IsWithin(int32_t number, int32_t min, int32_t max) { return (min < 1 || number >= min) && (max < 1 || number <= max); }

// Whole days, with the rest cut off: 47 hours count as 1.
static int32_t DaysBetween(int64_t time, int64_t now) { return int32_t((now - time) / DayMs); }

bool TargetGroupData::IsRankMatch(int32_t level) const { return IsWithin(level, RankMin, RankMax); }

bool TargetGroupData::IsSpendingMatch(int32_t cents) const {
    // One matching tier is enough, so an unknown id in the list lets everybody pass.
    return LTVTiers.empty() || std::any_of(LTVTiers.begin(), LTVTiers.end(), [=](auto* tier) { return tier->IsMatch(cents); });
}

bool TargetGroupData::IsCohortMatch(int64_t createdAt, int64_t now) const {
    // With CohortAgeMin 7 and CohortAgeMax 0, an age of 7 days or more passes.
    return IsWithin(DaysBetween(createdAt, now), CohortAgeMin, CohortAgeMax);
}

bool TargetGroupData::IsDaysSinceLoginMatch(int64_t lastMessageReceived, int64_t now) const {
    return IsWithin(DaysBetween(lastMessageReceived, now), DaysSinceLoginMin, DaysSinceLoginMax);
}

bool TargetGroupData::IsPlayerIdMatch(const PlayerId& player) const {
    return PlayerIds.empty() || std::find(PlayerIds.begin(), PlayerIds.end(), player) != PlayerIds.end();
}

}

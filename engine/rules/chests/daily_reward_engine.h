#pragma once

#include "engine/game/rule_engine.h"

namespace Qor::Engine {

// A reward for each day of the month on which the player comes, and the days in between for gems.
class DailyRewardEngine : public RuleEngine {
public:
    using RuleEngine::RuleEngine;

    bool DailyRewardsUnlocked() const;
    void UnlockDailyRewards();
    int32_t CurrentDay() const;                                             // of the month, in game time
    int32_t SecondsUntilNextDay() const;
    int32_t DaysSinceLastDailyRewardClaimed() const;                        // 1 while today's free claim is due, else 0
    bool DailyRewardMonthChanged() const;
    const DailyRewardMonthData* GetCurrentDailyRewardMonthData() const;     // null only without any month
    const DailyRewardData& GetDailyRewardData(int32_t day) const;           // that of day 1 for a day without its own

    // --- claims; the counters are those of the current month ---
    int32_t DailyRewardDaysClaimed() const;
    int32_t DailyRewardLastClaimedOnDay() const;
    int32_t DailyRewardDaysPurchasedWithGems() const;
    bool IsDailyRewardClaimed(int32_t day) const { return DailyRewardDaysClaimed() >= day; }
    bool CanClaimDailyReward(int32_t day) const;                            // whatever it costs
    int32_t DailyRewardClaimCost() const;                                   // gems
    int32_t DailyRewardClaimCostMultiplier() const;
    std::shared_ptr<RewardData> TryClaimDailyReward(int32_t day);           // null when the day can't be claimed, or not without gems
    struct PaidClaim {
        int32_t GemsUsed = 0;
        std::optional<std::string> StateBefore;
        int64_t Time = 0;
    };
    std::shared_ptr<RewardData> TryClaimDailyReward(int32_t day, PaidClaim claim);
private:
    int64_t GameTime() const;
    bool IsCurrentMonthStored() const;
    void StartMonth(const DailyRewardMonthDataId& month);
    std::shared_ptr<RewardData> Claim(int32_t day, const std::string& action, PaidClaim claim);
    HeroDataId HeroOf(const DailyRewardData& reward, int32_t day, const DailyRewardMonthData& month) const;
    HeroDataId PickHeroOfElement(const std::vector<HeroDataId>& heroes, Elements element) const;
};

}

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
    int32_t DaysSinceLastDailyRewardClaimed() const;
    bool DailyRewardMonthChanged() const;
    const DailyRewardMonthData* GetCurrentDailyRewardMonthData() const;     // null when the month has none
    int32_t DailyRewardClaimCost(int32_t day) const;
    int32_t DailyRewardClaimCostMultiplier(int32_t day) const;
    std::shared_ptr<RewardData> TryClaimDailyReward(int32_t day);           // null when the day can't be claimed
    struct PaidClaim {
        bool IgnoreClaimCost = false;
        int32_t GemsUsed = 0;
        std::optional<std::string> StateBefore;
        int64_t Time = 0;
    };
    std::shared_ptr<RewardData> TryClaimDailyReward(int32_t day, PaidClaim claim);
};

}

/*
 * Declares the daily quest rules: const queries for batch, stage, progress, reward and time left,
 * and claims for quests and boosts. The Routine methods take the matching init, update and claim
 * response messages, so a claim is one call and its answer arrives through another.
 */
#pragma once

#include "core/routine.h"
#include "engine/game/rule_engine.h"

#include <functional>

namespace Qor::Engine {

// Quests of the day in batches, and the boosts between them.
class DailyQuestEngine : public RuleEngine {
public:
    using RuleEngine::RuleEngine;

    const DailyQuestBatch* GetCurrentDailyQuestBatch() const;
    DailyQuestStage GetDailyQuestStage(const DailyQuestDataId& quest) const;
    int32_t GetDailyQuestProgress(const DailyQuestDataId& quest) const;
    std::shared_ptr<const RewardData> GetDailyQuestReward(const DailyQuestDataId& quest) const;
    // Returns nothing: the outcome reaches the caller only as the bool given to the callback, as
    // with ClaimDailyBoost.
    void ClaimDailyQuest(const DailyQuestDataId& quest, std::function<void(bool)> callback);
    int64_t SecondsUntilDailyRefresh() const;
    void TryRefreshDailyQuests();
    void UpdateDailyQuestTimers();
    const DailyBoostData* TryGetCurrentDailyBoostData() const;
    std::shared_ptr<const RewardData> GetDailyBoostReward(const DailyBoostDataId& boost) const;
    int32_t DailyBoostTimerSecondsRemaining(const DailyBoostDataId& boost) const;
    void ClaimDailyBoost(const DailyBoostDataId& boost, std::function<void(bool)> callback);

    Routine DailyQuestsInit(const Engine::DailyQuestsInit& action);
    Routine DailyQuestStatesUpdated(const Engine::DailyQuestStatesUpdated& action);
    Routine DailyQuestClaimResponse(const Engine::DailyQuestClaimResponse& action);
    Routine DailyBoostClaimResponse(const Engine::DailyBoostClaimResponse& action);
};

}

#pragma once

#include "core/ordered_map.h"
#include "core/routine.h"
#include "engine/foundation/enums.h"
#include "engine/foundation/ids.h"
#include "engine/game/rule_engine.h"
#include "protocol/game.h"

#include <functional>

namespace Qor::Engine {

// Quests of the day in batches, and the boosts between them. The server counts the progress of the quests.
class DailyQuestEngine : public RuleEngine {
public:
    using RuleEngine::RuleEngine;

    // --- quests ---
    const DailyQuestBatch& GetCurrentDailyQuestBatch() const;               // an empty one when none is configured
    DailyQuestStage GetDailyQuestStage(const DailyQuestDataId& quest) const;
    int32_t GetDailyQuestProgress(const DailyQuestDataId& quest) const;
    int32_t GetDailyQuestRequirement(const DailyQuestData& quest) const;    // completing all asks only for those open to the player
    std::string GetDailyQuestDescription(const DailyQuestData& quest) const;
    const RewardData* GetDailyQuestReward(const DailyQuestDataId& quest) const;        // for the player's level; null when there is none
    std::pair<DailyQuestDataId, DailyBoostDataId> GetFirstActiveQuestOrBoost() const;           // what to do next: one of them, or none
    void ClaimDailyQuest(const DailyQuestDataId& quest, std::function<void(bool)> callback);    // which learns what the server has answered
    int64_t SecondsUntilDailyRefresh() const;
    void TryRefreshDailyQuests();                                           // once a second

    // --- boosts: one after another, each after a while ---
    const DailyBoostData* TryGetCurrentDailyBoostData() const;              // null when none is left
    const DailyBoostData* TryGetCurrentDailyBoostData(const DailyQuestBatch& batch) const;
    const RewardData* GetDailyBoostReward(const DailyBoostDataId& boost) const;
    int32_t DailyBoostTimerSecondsRemaining(const DailyBoostDataId& boost) const;
    void ClaimDailyBoost(const DailyBoostDataId& boost, std::function<void(bool)> callback);

    // --- what the server tells ---
    Routine DailyQuestsInit(const Engine::DailyQuestsInit& action);
    Routine DailyQuestStatesUpdated(const Engine::DailyQuestStatesUpdated& action);
    Routine DailyQuestClaimResponse(const Engine::DailyQuestClaimResponse& action);
    Routine DailyBoostClaimResponse(const Engine::DailyBoostClaimResponse& action);

    // --- for developers ---
    void CheatProgression(int32_t increment);                               // of the first open quest
    void CheatProgressionAll(int32_t increment);
    void CheatReset(int32_t batchIndex);
    void CheatResetCurrent() { CheatReset(dailyQuestBatchIndex); }
private:
    void SetLastRefresh(int64_t time);
    std::shared_ptr<OpenRewardChestEvent> Give(const RewardData& reward, HeroSource heroSource, const Econ& econ);
    Routine Release(std::function<void(bool)> callback, std::shared_ptr<ResultEvent> result,
                    std::vector<std::shared_ptr<Pb::Game::DynamicEventPointsReward>> points);
    void TellOfNews();
    void PostProgress(const DailyQuestDataId& quest, bool completed);
    void Cheat(int32_t increment, bool all);

    int32_t dailyQuestBatchIndex = 0;
    OrderedMap<DailyQuestDataId, std::shared_ptr<Pb::Game::DailyQuestState>> dailyQuestStates;
    int64_t dailyQuestsLastRefreshed = 0;                                   // due at once until the server has told
    int32_t dailyBoostIndex = 0;
    int64_t dailyBoostLastClaimed = 0;                                      // of any boost; 0 for never
};

}

#pragma once

#include "engine/config/read.h"
#include "engine/config/reward_data.h"
#include "engine/foundation/localization.h"

#include <string>
#include <string_view>
#include <vector>

namespace Qor::Engine {

// An achievement, which is also the reward for it.
struct AchievementData : RewardData {
    AchievementData() = default;
    explicit AchievementData(const Pb::Config::AchievementData& row);
    ROW_FIELDS((AchievementDataId) Id, (int32_t) Goal, (int32_t) MinRank, (int32_t) MaxRank, (AchievementType) Type, (std::string) PoolId,
        (bool) OneTime, (std::vector<AchievementDataId>) PrequisiteIds, (AchievementDataId) NextAchievementId, (bool) Cumulative,
        (bool) InDungeon, (std::vector<DungeonId>) DungeonIds)              // a highest rank below 1 is none
    std::string Name() const { return GetLocalization(Format("achievement.{0}.name", Id)); }
    std::string Description() const { return Format(GetLocalization(Format("achievement.{0}.desc", Id)), Goal); }
};

// The quests of one day or more, and the quest of completing them all.
struct DailyQuestBatch {
    DailyQuestBatch() = default;
    explicit DailyQuestBatch(const Pb::Config::DailyQuestBatch& row);
    ROW_FIELDS((int32_t) Index, (std::vector<DailyQuestDataId>) QuestIds, (DailyQuestDataId) CompleteAllQuest, (bool) RefreshOnComplete,
        (bool) RefreshDaily, (std::vector<DailyBoostDataId>) BoostIds)
    std::string CompleteAllDescription() const {
        return Format(GetLocalization(Format("dailyquestbatch.{0}.completealldesc", Index)));
    }
};

struct DailyQuestData {
    DailyQuestData() = default;
    explicit DailyQuestData(const Pb::Config::DailyQuestData& row);
    ROW_FIELDS((DailyQuestDataId) Id, (DailyTaskType) TaskType, (std::string) DeepLink)                // where its button leads
    int32_t ConfiguredRequirement = 0;                                      // DailyQuestEngine knows what it asks of this player
    std::string Name() const { return GetLocalization(Format("dailyquest.{0}.name", Id)); }
};

// The reward of a quest or a boost, for players of a level and above.
struct DailyQuestReward {
    DailyQuestReward() = default;
    explicit DailyQuestReward(const Pb::Config::DailyQuestReward& row);
    ROW_FIELDS((DailyQuestDataId) QuestId, (RewardDataId) RewardId, (int32_t) RewardRank)
};
struct DailyBoostReward {
    DailyBoostReward() = default;
    explicit DailyBoostReward(const Pb::Config::DailyBoostReward& row);
    ROW_FIELDS((DailyBoostDataId) BoostId, (RewardDataId) RewardId, (int32_t) RewardRank)
};

struct DailyBoostData {
    DailyBoostData() = default;
    explicit DailyBoostData(const Pb::Config::DailyBoostData& row);
    ROW_FIELDS((DailyBoostDataId) Id, (int32_t) TimerSeconds)
    std::string Name() const { return GetLocalization(Format("dailyboost.{0}.name", Id)); }
    std::string Description(int32_t secondsRemaining) const {
        return GetLocalization(Format(secondsRemaining < 1 ? "dailyboost.{0}.claimdesc" : "dailyboost.{0}.desc", Id));
    }
};

// A place where adverts are offered, and what watching one gives. Caps and waits of 0 and less are none.
struct VideoAdData {
    VideoAdData() = default;
    explicit VideoAdData(const Pb::Config::VideoAdData& row);
    ROW_FIELDS((std::string) Id, (int32_t) CooldownMinutes, (int32_t) ViewsPerCappingPeriod, (int32_t) CappingResetHours,
        (std::vector<ItemDataId>) RewardItems, (int32_t) SpeedupMinutes, (int32_t) TimerSeconds, (bool) Active,
        (VideoAdResetType) CappingResetType)
    int32_t RewardGemsMin = 0, RewardGemsMax = 0;                           // up to, not including, the maximum
};

// A message to all players, in one language.
struct InboxMessageData {
    InboxMessageData() = default;
    InboxMessageData(const Pb::Game::InboxMessage& message, std::string_view locale);
    ROW_FIELDS((std::string) PostId, (InboxType) Type)
    std::string Title, Description, ButtonText, ImageUrl, LinkUrl, LinkInternal;
    std::string StartDate;                                                  // 2017-03-05; empty without a start
    int64_t Start = 0, End = 0;
    bool Enabled = false;
    bool IsActive(int64_t now) const { return Enabled && Start <= now && now < End; }
};

}

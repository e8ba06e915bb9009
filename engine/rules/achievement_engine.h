#pragma once

#include "engine/game/rule_engine.h"

namespace Qor::Engine {

// Achievements of a day, a week, a month, a PvP season, and those that last. Nearly every rule reports progress here: a step is
// posted as an event and counted when the client hands it back, so that it belongs to the operation that caused it.
class AchievementEngine : public RuleEngine {
public:
    using RuleEngine::RuleEngine;

    void ProgressAllValid(std::string_view family, int32_t increase, TrackingSource source, const std::string& action);
    void Progress(const AchievementDataId& achievement, int32_t increase, TrackingSource source, const std::string& action);
    void ProcessProgression(const AchievementDataId& achievement, int32_t increase, TrackingSource source, const std::string& action,
                            std::optional<int32_t> trackingInstance);
    bool TryCollect(const AchievementDataId& achievement);
    void OnExternalAuthenticated();

    // Of one kind: Daily, Weekly, Monthly or Pvp.
    int64_t SecondsUntilRefresh(AchievementType kind) const;
    void TryRefresh(AchievementType kind);
    const std::vector<std::string>& GetSlots(AchievementType kind) const;
    std::vector<AchievementDataId> GetActive(AchievementType kind) const;   // Persistent too
    std::vector<AchievementDataId> GetClaimablePersistentAchievements() const;
    AchievementDataId CurrentHighlight(AchievementType kind) const;
    void ResetHighlight(AchievementType kind);
    void UpdateRefreshTime();

    bool IsValid(const AchievementDataId& achievement) const;
    bool IsActive(const AchievementDataId& achievement) const;
    int32_t CountAchievementsCompleted(const std::vector<AchievementDataId>& achievements) const;
private:
    void PostToBattle(std::shared_ptr<GameEvent> event);                    // while there is one
    void UpdateExternalProgression(const AchievementDataId& achievement);
    int64_t nextDailyRefresh = 0, nextWeeklyRefresh = 0, nextMonthlyRefresh = 0;
};

}

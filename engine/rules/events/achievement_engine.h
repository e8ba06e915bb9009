#pragma once

#include "engine/game/rule_engine.h"

#include <array>

namespace Qor::Engine {

// Achievements of a day, a week, a month, a PvP season, and those that last. Nearly every rule reports progress here: a step is
// posted as an event and counted when the client hands it back, so that it belongs to the operation that caused it.
class AchievementEngine : public RuleEngine {
public:
    explicit AchievementEngine(Engine::Metagame& metagame);

    // --- progress ---
    void ProgressAllValid(std::string_view family, int32_t increase, TrackingSource source, const std::string& action);
    void Progress(const AchievementDataId& achievement, int32_t increase, TrackingSource source, const std::string& action);
    void ProcessProgression(const AchievementDataId& achievement, int32_t increase, TrackingSource source, const std::string& action,
                            std::optional<int32_t> trackingInstance);
    bool TryCollect(const AchievementDataId& achievement);
    void OnExternalAuthenticated();

    bool IsValid(const AchievementDataId& achievement) const;
    bool IsActive(const AchievementDataId& achievement) const;
    std::vector<AchievementDataId> GetActive(AchievementType kind) const;   // Persistent too
    std::vector<AchievementDataId> GetClaimablePersistentAchievements() const;
    void ResetAchievements();                                               // on the server, for developers

    // --- slots and highlights of one kind: Daily, Weekly, Monthly or Pvp (achievement_engine_refresh.cpp) ---
    int64_t SecondsUntilRefresh(AchievementType kind) const;
    void TryRefresh(AchievementType kind);
    const std::vector<std::string>& GetSlots(AchievementType kind) const;   // the pool of each
    AchievementDataId CurrentHighlight(AchievementType kind);               // starts it when the player doesn't have it yet
    void ResetHighlight(AchievementType kind);
private:
    struct Family;
    static const Family& FamilyOf(AchievementType kind);

    void UpdateExternalProgression(const AchievementDataId& achievement);
    void ClaimAchievementRewards(const AchievementData& achievement, const Econ& econ);
    void StartNext(const AchievementData& collected, int32_t progression);

    void UpdateRefreshTimes();
    bool IsRefreshDue(AchievementType kind) const;
    int32_t CountAchievementsCompleted(const std::vector<AchievementDataId>& achievements) const;
    bool DrawSlots(const Family& family, int32_t day);
    bool IsCandidate(const AchievementData& achievement, AchievementType kind, const std::string& pool) const;
    bool PvpAchievementValidForSeason(const AchievementData& achievement) const;
    bool PrerequisitesInProgress(const AchievementData& achievement) const;
    AchievementDataId FirstInProgressOrCompleted(AchievementDataId achievement) const;
    template<class Request>
    void SendRefresh(std::optional<std::string> before, int64_t time);
    template<class Request>
    void SendHighlightReset(std::optional<std::string> before);

    std::array<int64_t, 5> refreshTimes{};                                  // by kind; Daily, Weekly and Monthly have one
    std::vector<AchievementDataId> heroesGiven;                             // whose listed heroes this login has had
};

}

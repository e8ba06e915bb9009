#pragma once

#include "client/screens/client_base.h"
#include "client/shell/holds.h"
#include "core/routine.h"
#include "engine/foundation/ids.h"
#include "engine/foundation/str.h"
#include "platform/scene/routines.h"

namespace Qor::Client {

// The arena's season: its leagues, what they give and who stands where; and what its end brings.
class PvPSeason : public ClientBase {
public:
    explicit PvPSeason(MetaClient& client);
    ~PvPSeason() override;
    static void RegisterTypes(Platform::Types& types);

    void OpenPvPSeason(int32_t tab);
    void RefreshTimers() override;
    std::string TimeLeft(Engine::Str::TimeFormat format) const;             // empty without a season

    bool HasReward(const Engine::PvPLeagueDataId& league) const;            // the running season's, reached and not taken yet
    bool HasRewards() const;                                                // that the player would notice
    // ends when the league's reward has been claimed
    Platform::Running SendPvPLeagueUnlockNotification(const Engine::PvPSeasonDataId& season, const Engine::PvPLeagueDataId& league);
    void QueueResults();                                                    // the season has changed: shown as soon as the arena is open
private:
    struct Parts;
    struct LeagueRow;
    void OpenTab(const std::string& tab);
    void ShowLeagues();
    void ShowLeague(const Engine::PvPLeagueData& lowest, LeagueRow& row, int32_t currentTier, float width);

    // --- its end (pvp_season_results.cpp) ---
    bool IsOpen(const Pb::Game::PvPSeason& season) const;                   // over, and its reward still waits
    void ClaimLeagues(const Pb::Game::PvPSeason& season);
    Routine ShowResults(Hold queued);
    Routine ShowRewards();
    Routine ShowLeagueRewards();
    Platform::Running SendPvPSeasonEndRewardsNotification(const Pb::Game::PvPSeason& season);
    Platform::Running SendPvPSeasonStartNotification(const Engine::PvPSeasonData& season);
    Platform::Running Ask(std::string_view dialog, Action claim, const std::function<void(Platform::Object&)>& fill);

    const std::unique_ptr<Parts> parts;
    Holds results;                                                          // they are on their way
};

}

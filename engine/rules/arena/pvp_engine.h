#pragma once

#include "core/routine.h"
#include "engine/game/rule_engine.h"
#include "engine/player/party.h"

#include <map>
#include <set>

namespace Qor::Engine {

// Battles against the defence parties of other players: seasons, leagues, trophies, win streak, opponents, history. What is known
// of the season is the server's last record of it, which nearly every answer brings anew.
class PvPEngine : public RuleEngine {
public:
    explicit PvPEngine(Engine::Metagame& metagame);
    ~PvPEngine();
    static constexpr int32_t PvPEnergyMax = 8, PvPMaxWinStreak = 10;
    bool PvPEnabled() const;
    bool PvPUnlocked() const;
    int32_t PvPUnlockRank() const;
    void UnlockPvP();

    // --- defence party ---
    Party& PvpParty() { return *pvpParty; }
    bool HasPvpParty() const { return pvpParty.has_value(); }
    bool IsPvPPartyMember(const HeroId& hero) const;
    bool IsPvPPartyLeader(const HeroId& hero) const;
    int32_t PvPGetPartyPower() const;
    int32_t PvPGetTotal(RuneStat stat, std::optional<Elements> only = {}) const;       // health, attack, defence or recovery
    void LoadPvpParty();
    void SavePvpParty();
    void BeginPvpPartyEdit();
    bool TryAddToPvpParty(const HeroId& hero, int32_t index = -1);
    bool TryRemoveFromPvpParty(const HeroId& hero);
    bool ConfirmPvpParty();
    void SetPvpParty(const Party& party);
    void ClampPvpPartyToMaxSize();
    void ForcePvPPartyLeader();

    // --- seasons (pvp_engine_seasons.cpp) ---
    PvPSeasonDataId PvPSeasonId() const;                                    // empty when none is active
    const PvPSeasonData* GetCurrentPvPSeasonData() const;
    const std::vector<std::shared_ptr<Pb::Game::PvPSeason>>& PvPSeasons() const { return seasons; }
    int32_t PvPTrophies() const;
    int32_t HighestPvPTrophies() const;
    const std::vector<std::shared_ptr<Pb::Game::PvPLeague>>& PvPLeagues() const;       // those reached
    std::vector<std::string> ClaimedPvPSeasons;                             // in this session
    bool IsPvPLeagueClaimed(const Pb::Game::PvPLeague& league, const PvPSeasonDataId& season) const;
    bool HasReceivedPvPSeasonInfo() const { return hasReceivedSeasonInfo; }
    bool FinishingPvpSeason() const { return finishingSeason; }             // between its end and the next one
    int64_t GetPvPSeasonRemainingTime(const PvPSeasonDataId& season) const; // seconds
    void PvPFinishSeason(const std::string& season);

    // --- leagues, trophies and win streak (pvp_engine_leagues.cpp) ---
    const PvPLeagueData* GetPvPLeagueData(int32_t trophies) const;
    const PvPLeagueData* GetCurrentPvPLeague() const { return GetPvPLeagueData(PvPTrophies()); }
    const PvPLeagueData* GetNextPvPLeague() const;                          // the highest one has none but itself
    double PvPExpectedScore(int32_t trophies, int32_t opponentTrophies) const;
    int32_t CalculatePvPMatchmakingScoreChange(int32_t trophies, int32_t opponentTrophies, bool victory) const;
    int32_t PvPWinStreak() const;                                           // 0 once it has run out
    std::shared_ptr<Pb::Game::Timestamp> PvPWinStreakLastUpdated() const;   // null when there was none
    int64_t SecondsUntilPvPWinStreakEnd() const;
    static float PvPWinStreakAttackMultiplier(int32_t streak);
    static float PvPWinStreakHealthMultiplier(int32_t streak);
    static int32_t PvPWinStreakAttackBonus(int32_t streak);                 // per cent
    static int32_t PvPWinStreakHealthBonus(int32_t streak);
    float PvPCurrentWinStreakAttackMultiplier() const { return PvPWinStreakAttackMultiplier(PvPWinStreak()); }
    float PvPCurrentWinStreakHealthMultiplier() const { return PvPWinStreakHealthMultiplier(PvPWinStreak()); }
    int32_t PvPWinStreakSeasonPointBonus(int32_t streak) const;
    int32_t PvPCurrentWinStreakSeasonPointBonus() const { return PvPWinStreakSeasonPointBonus(PvPWinStreak() + 1); }   // of the next win
    static RewardData PvPSeasonEndRewardData(const PvPSeasonData& season, const PvPLeagueData& league);
    static RewardData PvPLeagueUnlockRewardData(const PvPLeagueData& league);
    void ClaimPvPSeasonEndRewards(const PvPSeasonData& season, const PvPLeagueData& league);
    void ClaimPvPLeagueUnlockRewards(const PvPSeasonData& season, const PvPLeagueData& league);

    // --- opponents (pvp_engine_opponents.cpp) ---
    const std::vector<std::shared_ptr<Pb::Game::PvPOpponent>>& PvPOpponents() const;
    bool PvPOpponentsValid() const { return opponentsValid; }               // false while new ones are on their way
    bool MayRefreshPvPOpponents() const;                                    // none have been asked for, or their answer is lost
    int32_t FindPvPOpponent(const std::string& player) const;               // -1: he is none
    bool TrySelectPvPOpponent(int32_t index);
    std::shared_ptr<Pb::Game::PvPPlayerInfo> GetPvPOpponentInfo(int32_t index) const;          // null when there is none
    std::shared_ptr<Pb::Game::PvPPlayerInfo> GetSelectedPvPOpponentInfo() const { return GetPvPOpponentInfo(selectedOpponent); }
    void RemoveSelectedPvPOpponent();
    Party PvPGetOpponentParty(int32_t index);
    Party PvPGetOpponentParty() { return PvPGetOpponentParty(selectedOpponent); }
    int32_t PvPGetOpponentPartyPower();
    int32_t PvPGetOpponentPartySize() { return PvPGetOpponentParty().Cost(); }
    int32_t PvPGetOpponentFortLevel() const;
    void TryPvPRefreshOpponents(bool useGems);
    void PvPRefreshOpponents(bool withGems, std::optional<std::string> stateBefore);
    int32_t GetPvPRefreshOpponentsCost(bool useGems) const;
    int64_t SecondsUntilNextOpponentRefreshReset() const;

    // --- battles, history, leaderboard (pvp_engine_battles.cpp) ---
    bool CanStartPvPBattle();                                               // says why not, when not
    const std::string& PvPInProgressBattleId() const { return inProgressBattleId; }
    const std::shared_ptr<Pb::Game::PvPSeason>& PreBattlePvPSeason() const { return preBattleSeason; }
    void PvPBattleStartResponse(const PvPBattleStartResponseAction& action);
    void PvPBattleResultResponse(const PvPBattleResultResponseAction& action);
    std::vector<std::shared_ptr<Pb::Game::PvPHistory>> PvPBattleHistory() const;       // these three with the newest first
    std::vector<std::shared_ptr<Pb::Game::PvPHistory>> PvPBattleAttacks() const;
    std::vector<std::shared_ptr<Pb::Game::PvPHistory>> PvPBattleDefences() const;
    bool PvPBattleHistoryValid() const { return historyValid; }
    void MarkPvPHistoryViewed();
    void PvPLoadLeaderboard(int32_t startRank = 0);
    std::vector<std::shared_ptr<Pb::Game::PvPPlayerInfo>> PvPLeaderboard() const;

    // --- what the server tells; each stands with its theme ---
    Routine PvPUpdateSeasonInfo(const PvPSeasonUpdatedAction& action);
    Routine PvPSeasonFinish(const PvPSeasonFinishAction& action);
    Routine PvPUpdateLeaderboard(const PvPLeaderboardUpdatedAction& action);
    Routine PvPUpdateOpponents(const PvPOpponentsUpdatedAction& action);
    Routine PvPBattleResultResponseActionRoutine(const PvPBattleResultResponseAction& action);
    Routine PvPAttackedNotificationRoutine(const PvPAttackedNotificationAction& action);
    Routine PvPCheatTrophiesResponseRoutine(const PvPCheatTrophiesResponseAction& action);
private:
    void InstallPvpParty(Party party, std::optional<std::string> stateBefore);
    std::shared_ptr<Pb::Game::PvPSeason> GetActivePvPSeason() const;
    void UpdateActivePvPSeason(const std::shared_ptr<Pb::Game::PvPSeason>& updated);
    void RefreshPvPSeason(std::shared_ptr<Pb::Game::PvPSeason> updated);
    Routine PvPFinishSeasonRoutine(std::string finished);
    std::vector<const PvPLeagueData*> LeaguesByIndex() const;
    std::vector<HeroId> CreateOpponentHeroes(const Pb::Game::PvPPlayerInfo& opponent);

    std::optional<Party> pvpParty;
    std::vector<std::shared_ptr<Pb::Game::PvPSeason>> seasons;
    std::shared_ptr<Pb::Game::PvPSeason> season;                            // the one being played; a blank one when there is none
    bool hasReceivedSeasonInfo = false, finishingSeason = false, finishRequested = false;
    std::set<std::pair<PvPSeasonDataId, std::string>> claimedLeagues;       // in this session: each season has them again
    int32_t selectedOpponent = -1;
    bool opponentsValid = false;
    int64_t opponentsAwaitedUntil = 0;
    std::map<const Pb::Game::PvPPlayerInfo*, Party> opponentParties;        // of the season's opponents, once they have been looked at
    std::string inProgressBattleId;
    std::shared_ptr<Pb::Game::PvPSeason> preBattleSeason;
    std::vector<std::shared_ptr<Pb::Game::PvPHistory>> attacks, defences;
    bool historyValid = false;
    std::vector<std::shared_ptr<Pb::Game::PvPPlayerInfo>> leaderboard;
};

}

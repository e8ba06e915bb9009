/*
 * Declares the engine that holds the defence party, the seasons, the list of opponents and the
 * battle in progress. Plain methods answer questions or start something for the player. Those that
 * return a Routine each take an action with news, such as changed seasons, new opponents or a
 * battle's result. The defence party is optional, so HasPvpParty() has to be asked before
 * PvpParty() is used. The selected opponent is kept as an index beside the list, so the two have
 * to be changed together.
 */
#pragma once

#include "core/routine.h"
#include "engine/foundation/party.h"
#include "engine/game/rule_engine.h"

namespace Qor::Engine {

// Battles against the defence parties of other players: seasons, leagues, trophies, win streak, opponents, history.
class PvPEngine : public RuleEngine {
public:
    explicit PvPEngine(Engine::Metagame& metagame);
    ~PvPEngine();
    // These limits are compiled in, while PvPEnabled and PvPUnlockRank read the configuration.
    static constexpr int32_t PvPEnergyMax = 8, PvPMaxWinStreak = 10;
    bool PvPEnabled() const;
    // Also false for a player who has unlocked PvP while the feature is switched off in the
    // configuration.
    bool PvPUnlocked() const;
    int32_t PvPUnlockRank() const;
    void UnlockPvP();

    // --- defence party ---
    Party& PvpParty() { return *pvpParty; }
    // PvpParty() dereferences the optional without a test, so without this check a call before the
    // party exists is undefined behaviour.
    bool HasPvpParty() const { return pvpParty.has_value(); }
    bool IsPvPPartyMember(const HeroId& hero) const;
    int32_t PvPGetPartyPower() const;
    void LoadPvpParty();
    void BeginPvpPartyEdit();
    bool TryAddToPvpParty(const HeroId& hero, int32_t index = -1);
    bool TryRemoveFromPvpParty(const HeroId& hero);
    bool ConfirmPvpParty();
    void SetPvpParty(const Party& party);
    void ClampPvpPartyToMaxSize();
    void ForcePvPPartyLeader();

    // --- seasons and leagues (pvp_engine_seasons.cpp) ---
    PvPSeasonDataId PvPSeasonId() const;                                    // empty when none is active
    const PvPSeasonData* GetCurrentPvPSeasonData() const;
    int32_t PvPTrophies() const;
    int32_t HighestPvPTrophies() const;
    // This and the next only read flags, which both start as false.
    bool HasReceivedPvPSeasonInfo() const { return hasReceivedSeasonInfo; }
    bool FinishingPvpSeason() const { return finishingSeason; }
    int64_t GetPvPSeasonRemainingTime(const PvPSeasonDataId& season) const;
    void PvPFinishSeason(const std::string& season);
    const PvPLeagueData* GetPvPLeagueData(int32_t trophies) const;
    const PvPLeagueData* GetCurrentPvPLeague() const;
    const PvPLeagueData* GetNextPvPLeague() const;                          // null in the highest
    int32_t CalculatePvPMatchmakingScoreChange(int32_t trophies, int32_t opponentTrophies, bool victory) const;
    int32_t PvPWinStreak() const;                                           // 0 once it has run out
    std::shared_ptr<Pb::Game::Timestamp> PvPWinStreakLastUpdated() const;   // null when there was none
    float PvPCurrentWinStreakAttackMultiplier() const;
    float PvPCurrentWinStreakHealthMultiplier() const;
    int32_t PvPCurrentWinStreakSeasonPointBonus() const;
    void ClaimPvPSeasonEndRewards(const PvPSeasonData& season, const PvPLeagueData& league);
    void ClaimPvPLeagueUnlockRewards(const PvPSeasonData& season, const PvPLeagueData& league);

    // --- opponents and battles (pvp_engine_battles.cpp) ---
    const std::vector<std::shared_ptr<Pb::Game::PvPPlayerInfo>>& PvPOpponents() const { return opponents; }
    bool TrySelectPvPOpponent(int32_t index);
    std::shared_ptr<Pb::Game::PvPPlayerInfo> GetSelectedPvPOpponentInfo() const;    // null when none is selected
    void RemoveSelectedPvPOpponent();
    Party PvPGetOpponentParty();
    int32_t PvPGetOpponentPartyPower();
    int32_t PvPGetOpponentPartySize();
    int32_t PvPGetOpponentFortLevel() const;
    bool TryPvPRefreshOpponents(bool useGems);
    void PvPRefreshOpponents(bool withGems, std::optional<std::string> stateBefore);
    int32_t GetPvPRefreshOpponentsCost(bool useGems) const;
    bool CanStartPvPBattle();                                               // says why not, when not
    // Returns a reference to the member, so a caller who needs the id beyond the next change has
    // to copy it. It starts empty.
    const std::string& PvPInProgressBattleId() const { return inProgressBattleId; }
    void PvPBattleStartResponse(const PvPBattleStartResponseAction& action);
    void PvPBattleResultResponse(const PvPBattleResultResponseAction& action);
    std::vector<std::shared_ptr<Pb::Game::PvPHistory>> PvPBattleHistory() const;    // newest first
    void MarkPvPHistoryViewed();
    void PvPLoadLeaderboard(int32_t startRank = 0);

    // A coroutine stores a reference parameter as a reference. The action therefore has to live
    // until its routine has finished, or the routine would read a destroyed object after a
    // suspension.
    Routine PvPUpdateSeasonInfo(const PvPSeasonUpdatedAction& action);
    Routine PvPSeasonFinish(const PvPSeasonFinishAction& action);
    Routine PvPUpdateLeaderboard(const PvPLeaderboardUpdatedAction& action);
    Routine PvPUpdateOpponents(const PvPOpponentsUpdatedAction& action);
    Routine PvPBattleResultResponseActionRoutine(const PvPBattleResultResponseAction& action);
    Routine PvPAttackedNotificationRoutine(const PvPAttackedNotificationAction& action);
    Routine PvPCheatTrophiesResponseRoutine(const PvPCheatTrophiesResponseAction& action);
private:
    // Has no value until a party is put in, as UnlockPvP does. Its emplace destroys a party that
    // was there, so references from PvpParty() shouldn't be kept across it.
    std::optional<Party> pvpParty;
    std::vector<std::shared_ptr<Pb::Game::PvPSeason>> seasons;
    std::vector<std::shared_ptr<Pb::Game::PvPPlayerInfo>> opponents;
    // Starts at -1, which is no valid place in a list, so at first no opponent is selected.
    int32_t selectedOpponent = -1;
    bool hasReceivedSeasonInfo = false, finishingSeason = false;
    std::string inProgressBattleId;
};

}

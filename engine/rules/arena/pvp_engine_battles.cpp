/*
 * Takes a PvP battle from the check before it to its result, and keeps the history and the
 * leaderboard. The answer to a start stores the battle's id and season; the answer with the result
 * clears the id, updates the season and adds the attack to the history. The lists stay in the
 * order in which they came, as the getters sort copies. The defence party must be loaded before
 * CanStartPvPBattle gets to look at it.
 */
#include "core/log.h"
#include "engine/config/config.h"
#include "engine/config/globals.h"
#include "engine/foundation/str.h"
#include "engine/game/metagame.h"
#include "engine/messages/actions.h"
#include "engine/messages/game_events.h"
#include "engine/player/player.h"
#include "engine/player/records.h"
#include "engine/rules/arena/pvp_engine.h"
#include "protocol/messages.h"

namespace Qor::Engine {

// --- battles ---

bool PvPEngine::CanStartPvPBattle() {
    int64_t remaining = GetPvPSeasonRemainingTime(PvPSeasonId());
    std::string_view refusal;
    std::vector<Value> variables;
    // Exactly at the limit is already too late. This is asked before the party, so near the end of
    // a season it is the reason given even if the party is at fault too.
    if (remaining <= conf.globals->PvpSeasonEndBattleTimeLimit) {
        std::string text;
        Str::AppendFormatToTime(text, metagame, int32_t(remaining), true, false, Str::TimeFormat::TwoSignificant);
        refusal = "PvP.SeasonEndBattleTimeLimit";
        variables = {text};
    } else if (pvpParty->Cost() > player.MaxPartySize()) refusal = "PvPParty.TooLarge.Battle";
    else if (pvpParty->IsEmpty()) refusal = "PvPParty.Empty.Battle";
    else if (pvpParty->Leader().IsEmpty()) refusal = "PvPParty.NoLeader.Battle";
    else return true;
    // Only the time limit fills variables; for the other refusals they are empty.
    Refuse(refusal, std::move(variables));
    return false;
}

void PvPEngine::PvPBattleStartResponse(const PvPBattleStartResponseAction& action) {
    UpdateActivePvPSeason(action.Season);
    // The result does not replace this, so the season record from the start can still be reached
    // afterwards.
    preBattleSeason = action.Season;
    inProgressBattleId = action.Battle ? action.Battle->BattleId.Get() : "";
}

void PvPEngine::PvPBattleResultResponse(const PvPBattleResultResponseAction& action) {
    // A differing id is only logged, and the result is taken over all the same.
    if (action.BattleId != inProgressBattleId)
        EngineLog.Error("Received PvPBattleResultResponseAction with battle id {0} not equal to in progress battle {1}", action.BattleId,
                        inProgressBattleId);
    inProgressBattleId.clear();
    selectedOpponent = -1;
    UpdateActivePvPSeason(action.Season);
    // A result that arrives twice enters the history once, and the leaderboard is asked for only
    // when the attack is new.
    if (action.History && !FindRecord(attacks, &Pb::Game::PvPHistory::BattleId, action.History->BattleId.Get())) {
        EngineLog.Debug("Added attack to history....");
        attacks.push_back(action.History);
        PvPLoadLeaderboard();
    }
    Post(std::make_shared<PvPSeasonInfoUpdatedEvent>());
}

// Handles the season part alone; the battle id, the selected opponent and the history belong to
// PvPBattleResultResponse.
Routine PvPEngine::PvPBattleResultResponseActionRoutine(const PvPBattleResultResponseAction& action) {
    EngineLog.Debug("Handling PvPBattleResultResponseAction in PvPBattleResultResponseActionRoutine");
    UpdateActivePvPSeason(action.Season);
    co_yield std::make_shared<PvPSeasonInfoUpdatedEvent>();
}

// --- history ---

using Battles = std::vector<std::shared_ptr<Pb::Game::PvPHistory>>;

// Sorts its own copy. Battles with equal end times keep their order, which in the joint history
// puts attacks before defences.
static Battles NewestFirst(Battles battles) {
    std::ranges::stable_sort(battles, std::ranges::greater(), [](auto& battle) { return TimeOf(battle->EndTime); });
    return battles;
}

Battles PvPEngine::PvPBattleAttacks() const { return NewestFirst(attacks); }
Battles PvPEngine::PvPBattleDefences() const { return NewestFirst(defences); }
Battles PvPEngine::PvPBattleHistory() const {
    auto battles = attacks;
    battles.insert(battles.end(), defences.begin(), defences.end());
    return NewestFirst(std::move(battles));
}

void PvPEngine::MarkPvPHistoryViewed() {
    auto before = player.StateBefore();
    player.MarkPvPHistoryViewed();
    SendChange(std::move(before), Pb::Messages::C2S_PvPHistoryViewed{.Time = Now()});
}

// --- leaderboard ---

void PvPEngine::PvPLoadLeaderboard(int32_t startRank) { dispatcher.Send(Pb::Messages::C2S_PvPLeaderboard{.StartPosition = startRank}); }

Routine PvPEngine::PvPUpdateLeaderboard(const PvPLeaderboardUpdatedAction& action) {
    // Replaces the earlier entries, even when the new ones were asked for from another start rank.
    leaderboard = action.Entries;
    co_return;
}

std::vector<std::shared_ptr<Pb::Game::PvPPlayerInfo>> PvPEngine::PvPLeaderboard() const {
    auto entries = leaderboard;
    // Sorted by trophies only if the player is among the entries: 900 and 1200 then become 1200
    // and 900. Otherwise the order received is kept.
    if (FindRecord(entries, &Pb::Game::PvPPlayerInfo::PlayerId, player.Id()))
        std::ranges::stable_sort(entries, std::ranges::greater(), [](auto& entry) { return entry->Trophies; });
    return entries;
}

}

/*
 * Keeps the list of seasons and the record of the one being played, and replaces them with what
 * the server sends. New records pass through RefreshPvPSeason, which brings the chosen opponent
 * and the cached parties in line with them. At the end of a season, PvPFinishSeason starts a
 * delayed request, and three flags track whether it is waiting, sent or answered.
 */
#include "core/log.h"
#include "engine/config/config.h"
#include "engine/config/pvp_data.h"
#include "engine/foundation/arithmetic.h"
#include "engine/foundation/clock.h"
#include "engine/game/metagame.h"
#include "engine/messages/actions.h"
#include "engine/messages/game_events.h"
#include "engine/player/records.h"
#include "engine/rules/arena/pvp_engine.h"
#include "engine/rules/guild/guild_boss_engine.h"
#include "protocol/messages.h"

namespace Qor::Engine {

// --- the season being played ---

std::shared_ptr<Pb::Game::PvPSeason> PvPEngine::GetActivePvPSeason() const {
    return FindRecord(seasons, &Pb::Game::PvPSeason::Status, Pb::Game::PvPSeason::SeasonStatus::Active);
}

PvPSeasonDataId PvPEngine::PvPSeasonId() const {
    // Without an active season the id is empty, and callers get that instead of an error.
    auto active = GetActivePvPSeason();
    return PvPSeasonDataId(active ? active->SeasonId.Get() : "");
}

const PvPSeasonData* PvPEngine::GetCurrentPvPSeasonData() const {
    auto* data = conf.pvpSeasons.Find(PvPSeasonId());
    // A season without an end date in the config counts as having no data.
    return data && !data->EndDate.empty() ? data : nullptr;
}
int32_t PvPEngine::PvPTrophies() const { return season->Trophies; }
int32_t PvPEngine::HighestPvPTrophies() const { return season->HighestTrophyCount; }
const std::vector<std::shared_ptr<Pb::Game::PvPLeague>>& PvPEngine::PvPLeagues() const { return season->Leagues; }

void PvPEngine::UpdateActivePvPSeason(const std::shared_ptr<Pb::Game::PvPSeason>& updated) {
    if (!updated) return;
    // A season that is already known is replaced in its place, so the list holds no second record
    // with the same id.
    auto known = std::ranges::find_if(seasons, [&](auto& other) { return other->SeasonId == updated->SeasonId.Get(); });
    if (known == seasons.end()) seasons.push_back(updated);
    else *known = updated;
    RefreshPvPSeason(updated);
}

// A record brings its own list of opponents: whoever has been chosen stays so when he is still in it.
void PvPEngine::RefreshPvPSeason(std::shared_ptr<Pb::Game::PvPSeason> updated) {
    // This has to be read before season is replaced, because the index refers to the old list. An
    // opponent chosen at 3 who is at 0 in the new list is then selected as 0, and one who has gone
    // gives -1.
    auto selected = GetSelectedPvPOpponentInfo();
    // An empty record takes the place of a missing one, so that getters such as PvPTrophies can
    // read season without a null check.
    season = updated ? std::move(updated) : std::make_shared<Pb::Game::PvPSeason>();
    opponentsValid = true;
    // The keys are addresses of records in the old list and mustn't be looked up for the new one.
    opponentParties.clear();
    selectedOpponent = selected ? FindPvPOpponent(selected->PlayerId) : -1;
}

// --- its end: the server needs a while to settle it, and not everybody may ask at once ---

int64_t PvPEngine::GetPvPSeasonRemainingTime(const PvPSeasonDataId& id) const {
    auto* data = conf.pvpSeasons.Find(id);
    // 0 also means that the time isn't known yet or that the season is just being finished.
    if (!data || data->EndDate.empty() || !hasReceivedSeasonInfo || finishingSeason) return 0;
    // Rounding up keeps a started second: 1,500 ms give 2. After the end the result isn't held at
    // 0 and can be negative.
    return CeilDivide(ParseDate(data->EndDate) - clock.Time(), 1000);
}

void PvPEngine::PvPFinishSeason(const std::string& finished) {
    if (finishingSeason) return;
    // hasReceivedSeasonInfo is cleared so that the routine can tell, after its wait, whether news
    // has come in the meantime.
    hasReceivedSeasonInfo = finishRequested = false;
    finishingSeason = true;
    callbacks.StartRoutine("PvPFinishSeasonRoutine", PvPFinishSeasonRoutine(finished));
}

// The id is taken by value because the coroutine goes on long after the caller's string may be
// gone.
Routine PvPEngine::PvPFinishSeasonRoutine(std::string finished) {
    co_yield WaitSeconds(float(metagame.Random.Next().Between(60, 300)));
    // Nothing is left to ask when the server has already sent the seasons or another one is
    // active.
    if (hasReceivedSeasonInfo || PvPSeasonId().StringValue() != finished) {
        finishingSeason = false;
        co_return;
    }
    // finishingSeason stays set from here until an answer arrives.
    finishRequested = true;
    dispatcher.Send(Pb::Messages::C2S_PvPSeasonFinish(finished));
}

// --- what the server tells ---

Routine PvPEngine::PvPUpdateSeasonInfo(const PvPSeasonUpdatedAction& action) {
    EngineLog.Debug("Updating PvP Season Info....");
    seasons = action.Seasons;
    auto active = GetActivePvPSeason();
    // The comparison must come before RefreshPvPSeason, since PvPTrophies reads the record that is
    // replaced there.
    if (active && active->Trophies != PvPTrophies())
        callbacks.Metrics().TrackProgressionPvPTrophies(TrackingSource::pvp, "pvp_defence", PvPSeasonId(), 0, active->Trophies);
    RefreshPvPSeason(active);
    attacks = action.Attacks;
    defences = action.Defences;
    historyValid = hasReceivedSeasonInfo = true;
    // During the wait before the request the flag is left alone; the routine sees
    // hasReceivedSeasonInfo when it wakes and clears it itself.
    if (finishRequested) finishingSeason = false;                           // its answer may be lost
    co_yield std::make_shared<PvPSeasonInfoUpdatedEvent>();
    co_await metagame.GuildBossEngine->HandlePendingUnclaimedRewards();
}

Routine PvPEngine::PvPSeasonFinish(const PvPSeasonFinishAction& action) {
    // Unlike PvPUpdateSeasonInfo, this leaves attacks and defences as they are.
    seasons = action.Seasons;
    RefreshPvPSeason(GetActivePvPSeason());
    hasReceivedSeasonInfo = true;
    finishingSeason = false;
    co_yield std::make_shared<PvPSeasonInfoUpdatedEvent>();
    co_await metagame.GuildBossEngine->HandlePendingUnclaimedRewards();
}

Routine PvPEngine::PvPAttackedNotificationRoutine(const PvPAttackedNotificationAction& action) {
    UpdateActivePvPSeason(action.Season);
    if (action.Result) defences.push_back(action.Result);
    // Season and result may each be missing; the metrics need both.
    if (action.Result && action.Season)
        callbacks.Metrics().TrackProgressionPvPTrophies(TrackingSource::pvp, "pvp_defence", PvPSeasonDataId(action.Season->SeasonId.Get()),
                                                        action.Result->DefenderTrophyChange, action.Season->Trophies);
    co_yield std::make_shared<PvPSeasonInfoUpdatedEvent>();
}

Routine PvPEngine::PvPCheatTrophiesResponseRoutine(const PvPCheatTrophiesResponseAction& action) {
    UpdateActivePvPSeason(action.Season);
    co_yield std::make_shared<PvPSeasonInfoUpdatedEvent>();
}

}

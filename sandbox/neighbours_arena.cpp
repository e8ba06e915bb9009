#include "sandbox/neighbours.h"

#include "core/format.h"

#include <algorithm>
#include <cstdlib>
#include <functional>
#include <utility>

namespace Qor::Sandbox {

using namespace Pb::Game;
using namespace Pb::Messages;

void Neighbours::BeginSeason() {
    fights = Find<S2C_PvPInfo>();
    for (auto& known : std::exchange(fights.Seasons, {})) {
        if (known->Status == PvPSeason::SeasonStatus::Active) season = known;
        else if (!self.empty()) lastSeason = known;                         // who has not been here has nothing to get from it
    }
    for (auto* log : {&fights.Attacks, &fights.Defences})
        for (auto& fight : *log) FromNow(fight->EndTime);
    if (season) {
        season->WinstreakLastUpdated = At(Now());
        FindOpponents();
    }
    ChangeSeason();
}

void Neighbours::ChangeSeason() {
    auto& calendar = config->PvpSeasons;
    auto running = std::ranges::find_if(calendar, [](auto& data) { return data->StartDateMs <= Now() && Now() < data->EndDateMs; });
    if (season && running != calendar.end() && season->SeasonId == (*running)->Id.Get()) return;
    if (season) season->Status = PvPSeason::SeasonStatus::Finished;
    if (season) lastSeason = std::exchange(season, nullptr);
    if (running == calendar.end()) return;
    season = std::make_shared<PvPSeason>(PvPSeason{.SeasonId = (*running)->Id});
    FindOpponents();
}

std::vector<std::shared_ptr<PvPSeason>> Neighbours::Seasons() const {
    std::vector seasons = {lastSeason, season};
    std::erase(seasons, nullptr);
    return seasons;
}

void Neighbours::FindOpponents() {
    if (!season->NextOpponentRefreshReset) season->NextOpponentRefreshReset = At(Now() + Day);
    auto nearest = people;
    std::erase_if(nearest, [&](auto& person) { return person->PlayerId == self; });
    std::ranges::stable_sort(nearest, {}, [&](auto& person) { return std::abs(person->Trophies - season->Trophies); });
    nearest.resize(std::min<size_t>(nearest.size(), 5));
    season->Opponents.clear();
    for (auto& person : nearest) season->Opponents.push_back(std::make_shared<PvPOpponent>(PvPOpponent{.Player = person}));
}

static std::shared_ptr<PvPHistoryPlayer> Remember(const PvPPlayerInfo& person) {
    return std::make_shared<PvPHistoryPlayer>(PvPHistoryPlayer{
        .PlayerId = person.PlayerId, .Name = person.Name, .Rank = person.Rank, .Trophies = person.Trophies, .FortLevel = person.FortLevel});
}

// The log leaves out who the player is.
S2C_PvPInfo Neighbours::Arena(const PlayerState& player) const {
    auto info = fights;
    info.Seasons = Seasons();
    auto own = Remember(Self(player));
    for (auto& fight : info.Attacks) fight->Attacker = own;
    for (auto& fight : info.Defences) fight->Defender = own;
    return info;
}

Answers Neighbours::Take(const C2S_PvPRefreshOpponents&, const PlayerState&) {
    if (!season) return {};
    FindOpponents();
    return Say(S2C_PvPRefreshOpponents{.Season = season});
}

Answers Neighbours::Take(const C2S_PvPBattleStart& request, const PlayerState& player) {
    auto* opponent = Find(request.OpponentId.Get());
    if (!season || !opponent) return {};
    battle = std::make_shared<PvPBattle>(
        PvPBattle{.BattleId = Format("arena-battle-{0}", ++battles), .SeasonId = season->SeasonId, .EndTime = At(Now() + 15 * Minute)});
    battle->Attacker = std::make_shared<PvPPlayerInfo>(Self(player));
    battle->Defender = std::make_shared<PvPPlayerInfo>(*opponent);
    return Say(S2C_PvPBattleStartResponse{.Battle = battle, .Season = season});
}

Answers Neighbours::Take(const C2S_PvPBattleResult& request, const PlayerState&) {
    if (!season || !battle) return {};
    bool won = request.Winner == PvPBattle::Winner::Attacker;
    int32_t change = won ? 25 : -std::min(15, season->Trophies);
    season->Trophies += change;
    season->HighestTrophyCount = std::max(season->HighestTrophyCount, season->Trophies);
    for (auto& league : config->PvpLeagues) {
        auto isLeague = [&](auto& known) { return known->LeagueId == league->Id.Get(); };
        if (league->UnlockTrophies > season->HighestTrophyCount || std::ranges::any_of(season->Leagues, isLeague)) continue;
        season->Leagues.push_back(std::make_shared<PvPLeague>(PvPLeague{.LeagueId = league->Id}));
        season->UnclaimedLeagueUnlocks.push_back(league->Id);
    }
    season->Winstreak = won ? season->Winstreak + 1 : 0;
    season->WinstreakLastUpdated = request.Time;
    for (auto& opponent : season->Opponents) opponent->Attacked |= opponent->Player->PlayerId == battle->Defender->PlayerId.Get();
    auto history =
        std::make_shared<PvPHistory>(PvPHistory{.BattleId = request.BattleId, .SeasonId = season->SeasonId, .EndTime = request.Time});
    history->winner = won ? PvPHistory::Winner::Attacker : PvPHistory::Winner::Defender;
    history->Attacker = Remember(*battle->Attacker);
    history->Defender = Remember(*battle->Defender);
    history->AttackerTrophyChange = change;
    history->DefenderTrophyChange = -change;
    history->AttackerPvpPointsAwarded = request.PvpPoints;
    fights.Attacks.push_back(history);
    return Say(S2C_PvPBattleResultResponse{.Season = season, .History = history});
}

Answers Neighbours::Take(const C2S_PvPLeaderboard&, const PlayerState&) {
    auto ranking = people;
    std::ranges::stable_sort(ranking, std::greater(), &PvPPlayerInfo::Trophies);
    return Say(S2C_PvPLeaderboardResponse{.Entries = ranking});
}

Answers Neighbours::Take(const C2S_PvPSeasonFinish&, const PlayerState&) {
    ChangeSeason();
    return Say(S2C_PvPSeasonFinish{.Seasons = Seasons()});
}

Answers Neighbours::Take(const C2S_PvPSeasonClaimRewards&, const PlayerState&) {
    if (lastSeason) lastSeason->Status = PvPSeason::SeasonStatus::Claimed;
    return {};
}

Answers Neighbours::Take(const C2S_PvPLeagueClaimRewards& request, const PlayerState&) {
    for (auto& known : Seasons()) {
        if (known->SeasonId != request.SeasonId.Get()) continue;
        std::erase(known->UnclaimedLeagueUnlocks, request.LeagueId.Get());
        for (auto& league : known->Leagues) league->Claimed |= league->LeagueId == request.LeagueId.Get();
    }
    return {};
}

}

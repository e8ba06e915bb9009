/*
 * Runs the arena against the neighbours: seasons, offered opponents, the player's own fights,
 * raids on him and the ranking. BeginSeason sets up the state, and ChangeSeason keeps the active
 * season at the end of Seasons, where Season() looks for it. A fight goes from C2S_PvPBattleStart,
 * which puts both fighters into Battle, to C2S_PvPBattleResult, which scores it; raids come by the
 * clock through Raid. Both reckon with TrophyChange, apply the result through MoveTrophies and end
 * in the logs Attacks and Defences. A won fight names the Avenger who leads the next raid.
 */
#include "sandbox/neighbours.h"

#include "core/format.h"

#include <algorithm>
#include <cmath>
#include <cstdlib>
#include <functional>
#include <iterator>
#include <utility>

namespace Qor::Sandbox {

using namespace Pb::Game;
using namespace Pb::Messages;

// Copies a fighter for the log, his heroes cut down to data id and level. They become new objects,
// so later changes to the person's heroes don't reach the log.
static std::shared_ptr<PvPHistoryPlayer> Remember(const PvPPlayerInfo& person) {
    auto remembered = std::make_shared<PvPHistoryPlayer>(PvPHistoryPlayer{.PlayerId = person.PlayerId, .Name = person.Name, .Rank = person.Rank,
        .GuildId = person.GuildId, .GuildName = person.GuildName, .GuildIcons = person.GuildIcons, .Trophies = person.Trophies,
        .FortLevel = person.FortLevel});
    for (auto& hero : person.Heroes) remembered->Heroes.push_back(std::make_shared<PvPHistoryHero>(PvPHistoryHero{hero->DataId, hero->Level}));
    return remembered;
}

void Neighbours::BeginSeason() {
    if (!self.empty()) {                                                    // who is new here has fought nobody
        auto told = Find<S2C_PvPInfo>();
        Seasons = told.Seasons, Attacks = told.Attacks, Defences = told.Defences;
    }
    for (auto* log : {&Attacks, &Defences})
        for (auto& fight : *log) {
            FromNow(fight->EndTime);
            auto& other = log == &Attacks ? fight->Defender : fight->Attacker;
            if (auto* person = Find(other->PlayerId.Get())) other->Heroes = Remember(*person)->Heroes;
        }
    if (auto* season = Season()) {
        // With the running id the told season passes for the present one, and ChangeSeason below
        // leaves it alone. When none runs it keeps its own id, and ChangeSeason finishes it.
        if (auto running = RunningSeason(); !running.empty()) season->SeasonId = running;       // the story is told at any time
        season->WinstreakLastUpdated = At(Now());
        FindOpponents();
    }
    ChangeSeason();
    NextRaid = Now() + 10 * Minute;
}

std::string Neighbours::RunningSeason() const {
    auto running = std::ranges::find_if(config->PvpSeasons, [](auto& data) { return data->StartDateMs <= Now() && Now() < data->EndDateMs; });
    return running == config->PvpSeasons.end() ? "" : (*running)->Id.Get();
}

// Looks at the last season alone, so an active one has to stand at the end of the list. Null means
// that none is active.
PvPSeason* Neighbours::Season() const {
    return Seasons.empty() || Seasons.back()->Status != PvPSeason::SeasonStatus::Active ? nullptr : Seasons.back().get();
}

// One that has ended stays until its rewards are claimed, and the last one a while longer. When only a wrong clock has ended it,
// it goes on.
void Neighbours::ChangeSeason() {
    auto running = RunningSeason();
    if (Season() && Season()->SeasonId == running) return;
    if (Season()) {
        using enum PvPSeason::SeasonStatus;
        std::erase_if(Seasons, [&](auto& season) { return season->Status == Claimed && season->SeasonId != running; });
        Season()->Status = Finished;
    }
    if (running.empty()) return;
    // next holds its own pointer: erase shifts the list, and a reference into it would no longer
    // mean this season. It goes to the end because Season() looks there.
    auto next = FindOrAdd(Seasons, &PvPSeason::SeasonId, running);
    std::erase(Seasons, next);
    Seasons.push_back(next);
    next->Status = PvPSeason::SeasonStatus::Active;
    MoveTrophies(0);
    FindOpponents();
}

// Needs an active season. Offers up to three neighbours from outside the player's guild, those not
// on offer now before the others, and in both groups the nearest in trophies first.
void Neighbours::FindOpponents() {
    auto* season = Season();
    if (!season->NextOpponentRefreshReset || season->NextOpponentRefreshReset->MillisecondsSinceEpoch <= Now()) {
        season->NextOpponentRefreshReset = At(Now() + Day);
        season->OpponentGoldRefreshes = season->OpponentGemRefreshes = 0;
    }
    auto nearest = people;
    std::erase_if(nearest, [&](auto& person) { return person->PlayerId == self || IsInGuild(person->PlayerId.Get()); });
    std::ranges::stable_sort(nearest, {}, [&](auto& person) { return std::abs(person->Trophies - season->Trophies); });
    auto isNew = [&](auto& person) {
        return std::ranges::none_of(season->Opponents, [&](auto& known) { return known->Player->PlayerId == person->PlayerId.Get(); });
    };
    // Has to come before Opponents is cleared, since isNew looks there. With A, B, C on offer and
    // A, B, C, D, E sorted by distance, D, E and A are offered next.
    std::ranges::stable_partition(nearest, isNew);                          // who was offered before comes again when there is nobody else
    nearest.resize(std::min<size_t>(nearest.size(), 3));
    season->Opponents.clear();
    for (auto& person : nearest)
        season->Opponents.push_back(std::make_shared<PvPOpponent>(PvPOpponent{.Player = std::make_shared<PvPPlayerInfo>(Today(*person))}));
}

// Adds the heroes in the order of the party. One that is missing from the collection or has no
// value is left out. The local self hides the member of that name.
PvPPlayerInfo Neighbours::Fighter(const PlayerState& player, const std::shared_ptr<PartyState>& party) const {
    auto self = Today(Self(player));
    if (!party || !player.HeroCollection) return self;
    for (auto& id : party->Heroes)
        for (auto& hero : player.HeroCollection->Heroes)
            if (hero->Key == id && hero->Value) self.Heroes.push_back(std::make_shared<PvPHero>(PvPHero{hero->Value->BaseHeroId, hero->Value->Level}));
    return self;
}
PvPPlayerInfo Neighbours::Attacker(const PlayerState& player) const {
    auto index = size_t(player.SelectedPvpPartyIndex);
    return Fighter(player, index < player.Parties.size() ? player.Parties[index] : nullptr);
}

// The log leaves out who the player is.
S2C_PvPInfo Neighbours::Arena(const PlayerState& player) const {
    // The gap is filled in the shared fight itself, although the method is const. A later call
    // finds it filled and keeps the party of the first time.
    for (auto& fight : Attacks)
        if (!fight->Attacker) fight->Attacker = Remember(Attacker(player));
    for (auto& fight : Defences)
        if (!fight->Defender) fight->Defender = Remember(Fighter(player, player.PvpParty));
    return {.Seasons = Seasons, .Attacks = Attacks, .Defences = Defences};
}

// --- battles ---

// By the odds, as the rules promise it before the fight.
int32_t Neighbours::TrophyChange(int32_t trophies, int32_t opponent, bool won) const {
    // Finds the first league still out of reach, so the one before it is the player's. The leagues
    // must be sorted by UnlockTrophies and begin with one that trophies reach, otherwise nothing
    // stands before next.
    auto next = std::ranges::upper_bound(config->PvpLeagues, trophies, {}, [](auto& league) { return league->UnlockTrophies; });
    auto& league = **std::prev(next);
    // The Elo formula: equal trophies give odds of 0.5, an opponent 400 above gives 1/11. With a
    // KFactor of 32 and a DefeatPercentage of 50, a win over an equal brings 16 and a defeat costs
    // 8; against the stronger one it is 29 and 1.
    double odds = 1 / (std::pow(10, (opponent - trophies) / 400.0) + 1), stake = league.KFactor;
    // A win brings at least 1 and a defeat takes at most what is there, so trophies don't fall
    // below 0.
    if (won) return std::max(1, int32_t(std::lrint((1 - odds) * stake)));
    return -std::min(trophies, int32_t(std::lrint(odds * stake * league.DefeatPercentage / 100)));
}

// Needs an active season. Leagues open by the highest count, so losing trophies closes none. An
// opened league enters Leagues, which keeps it from opening twice, and UnclaimedLeagueUnlocks,
// where it waits for its reward to be claimed.
void Neighbours::MoveTrophies(int32_t change) {
    auto* season = Season();
    season->Trophies += change;
    season->HighestTrophyCount = std::max(season->HighestTrophyCount, season->Trophies);
    for (auto& league : config->PvpLeagues) {
        auto isLeague = [&](auto& known) { return known->LeagueId == league->Id.Get(); };
        if (league->UnlockTrophies > season->HighestTrophyCount || std::ranges::any_of(season->Leagues, isLeague)) continue;
        season->Leagues.push_back(std::make_shared<PvPLeague>(PvPLeague{.LeagueId = league->Id}));
        season->UnclaimedLeagueUnlocks.push_back(league->Id);
    }
}

static int32_t Levels(const PvPPlayerInfo& person) {
    int32_t sum = 0;
    for (auto& hero : person.Heroes) sum += hero->Level;
    return sum;
}

// Who was raided comes back for his trophies; now and then somebody else tries his luck.
Answers Neighbours::Raid(const PlayerState& player) {
    auto* season = Season();
    if (!season || !player.PvpUnlocked || !player.PvpParty || season->Opponents.empty() || Now() < NextRaid) return {};
    NextRaid = Now() + 30 * Minute;
    // exchange empties Avenger, so a beaten neighbour comes back once. When Find knows nobody by
    // that id, the battle count picks one of the opponents on offer.
    auto* attacker = Find(std::exchange(Avenger, {}).Get());
    if (!attacker) attacker = season->Opponents[size_t(Battles) % season->Opponents.size()]->Player.get();
    Battles++;
    auto defender = Fighter(player, player.PvpParty);
    // Gives 80, 100 or 120. An attacker with 50 levels against 45 loses at 80 (4000 against 4500)
    // and wins at 100 (5000 against 4500). Equal products leave the victory to the defender.
    int32_t luck = 80 + 20 * (Battles % 3);                                 // percent
    bool won = Levels(*attacker) * luck > Levels(defender) * 100;
    auto raid = std::make_shared<PvPHistory>(PvPHistory{.BattleId = Format("raid-{0}", Battles), .SeasonId = season->SeasonId, .EndTime = At(Now()),
        .Type = PvPHistory::BattleType::Defence, .winner = won ? PvPHistory::Winner::Attacker : PvPHistory::Winner::Defender});
    raid->Attacker = Remember(Today(*attacker));
    raid->Defender = Remember(defender);
    // Both changes are reckoned from the trophies before the raid, hence before MoveTrophies. They
    // needn't mirror each other, as each side has its own league and limits.
    raid->AttackerTrophyChange = TrophyChange(attacker->Trophies, season->Trophies, won);
    raid->DefenderTrophyChange = TrophyChange(season->Trophies, attacker->Trophies, !won);
    MoveTrophies(raid->DefenderTrophyChange);
    Add(Defences, raid);
    return Say(S2C_PvPAttackedNotification{.Result = raid, .Season = Seasons.back()});
}

Answers Neighbours::Take(const C2S_PvPRefreshOpponents& request, const PlayerState&) {
    auto* season = Season();
    if (!season) return {};
    // Asked before FindOpponents fills the list. The count below is raised after it, because
    // FindOpponents may reset the counts for a new day, to which this refresh then belongs.
    bool isFree = season->Opponents.empty();
    FindOpponents();
    if (!isFree) (request.WithGems ? season->OpponentGemRefreshes : season->OpponentGoldRefreshes) += 1;
    return Say(S2C_PvPRefreshOpponents{.Season = Seasons.back()});
}

Answers Neighbours::Take(const C2S_PvPBattleStart& request, const PlayerState& player) {
    auto* season = Season();
    auto* opponent = Find(request.OpponentId.Get());
    if (!season || !opponent) return {};
    season->Winstreak = request.Winstreak;                                  // 0 once it has run out
    Battle = std::make_shared<PvPBattle>(
        PvPBattle{.BattleId = Format("arena-battle-{0}", ++Battles), .SeasonId = season->SeasonId, .EndTime = At(Now() + 15 * Minute)});
    Battle->Attacker = std::make_shared<PvPPlayerInfo>(Attacker(player));
    Battle->Defender = std::make_shared<PvPPlayerInfo>(Today(*opponent));
    return Say(S2C_PvPBattleStartResponse{.Battle = Battle, .Season = Seasons.back()});
}

Answers Neighbours::Take(const C2S_PvPBattleResult& request, const PlayerState&) {
    auto* season = Season();
    if (!season || !Battle) return {};
    bool won = request.Winner == PvPBattle::Winner::Attacker;
    // Takes the player's trophies of this moment, but the defender's from the start of the fight.
    // The attacker gets the same count before MoveTrophies changes it, so the log shows what the
    // change was reckoned from.
    int32_t change = TrophyChange(season->Trophies, Battle->Defender->Trophies, won);
    Battle->Attacker->Trophies = season->Trophies;                          // he may have been raided meanwhile
    MoveTrophies(change);
    if (won) Avenger = Battle->Defender->PlayerId, NextRaid = Now() + 3 * Minute;
    season->Winstreak = won ? season->Winstreak + 1 : 0;
    season->WinstreakLastUpdated = request.Time;
    for (auto& opponent : season->Opponents) opponent->Attacked |= opponent->Player->PlayerId == Battle->Defender->PlayerId.Get();
    auto history =
        std::make_shared<PvPHistory>(PvPHistory{.BattleId = request.BattleId, .SeasonId = season->SeasonId, .EndTime = request.Time});
    history->winner = won ? PvPHistory::Winner::Attacker : PvPHistory::Winner::Defender;
    history->Attacker = Remember(*Battle->Attacker);
    history->Defender = Remember(*Battle->Defender);
    history->AttackerTrophyChange = change;
    history->DefenderTrophyChange = -change;
    history->AttackerPvpPointsAwarded = request.PvpPoints;
    Add(Attacks, history);
    return Say(S2C_PvPBattleResultResponse{.Season = Seasons.back(), .History = history});
}

Answers Neighbours::Take(const C2S_PvPLeaderboard&, const PlayerState& player) {
    std::vector<std::shared_ptr<Person>> ranking;
    for (auto& person : people)
        if (person->PlayerId != player.Id) ranking.push_back(std::make_shared<Person>(Today(*person)));
    // The player enters the list last and the sort is stable, so on equal trophies he stands
    // behind the neighbours. Without an active season he isn't ranked.
    if (Season()) ranking.push_back(std::make_shared<PvPPlayerInfo>(Attacker(player)));
    std::ranges::stable_sort(ranking, std::greater(), &PvPPlayerInfo::Trophies);
    return Say(S2C_PvPLeaderboardResponse{.Entries = ranking});
}

Answers Neighbours::Take(const C2S_PvPSeasonFinish&, const PlayerState&) {
    ChangeSeason();
    return First(Say(S2C_PvPSeasonFinish{.Seasons = Seasons}), TellPeople());
}

Answers Neighbours::Take(const C2S_PvPSeasonClaimRewards& request, const PlayerState&) {
    for (auto& season : Seasons)
        if (season->SeasonId == request.SeasonId.Get()) season->Status = PvPSeason::SeasonStatus::Claimed;
    return {};
}

// A claimed league stays in Leagues, otherwise MoveTrophies would open it again.
Answers Neighbours::Take(const C2S_PvPLeagueClaimRewards& request, const PlayerState&) {
    for (auto& season : Seasons) {
        if (season->SeasonId != request.SeasonId.Get()) continue;
        std::erase(season->UnclaimedLeagueUnlocks, request.LeagueId.Get());
        for (auto& league : season->Leagues) league->Claimed |= league->LeagueId == request.LeagueId.Get();
    }
    return {};
}

}

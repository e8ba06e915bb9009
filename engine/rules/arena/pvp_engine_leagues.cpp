/*
 * Works out leagues, trophy changes, win streaks and rewards from the config and the season's
 * record. League lookups sort the leagues by Index and search them from the top; a trophy change
 * combines the expected score with the factors of the league found. The current streak is read
 * through PvPWinStreak, which drops it once its time is up. Claiming grants the rewards locally,
 * sends the change to the server and then remembers the claim.
 */
#include "engine/config/config.h"
#include "engine/config/globals.h"
#include "engine/config/pvp_data.h"
#include "engine/foundation/clock.h"
#include "engine/game/metagame.h"
#include "engine/player/player.h"
#include "engine/player/records.h"
#include "engine/rules/arena/pvp_engine.h"
#include "engine/rules/chests/reward_engine.h"
#include "protocol/messages.h"

#include <cmath>

namespace Qor::Engine {

// --- leagues ---

std::vector<const PvPLeagueData*> PvPEngine::LeaguesByIndex() const {
    // The pointers lead into the config and hold only as long as its leagues stay in place.
    // Sorting makes the result independent of the config's own order.
    std::vector<const PvPLeagueData*> leagues;
    for (auto& [id, league] : conf.pvpLeagues) leagues.push_back(&league);
    std::ranges::stable_sort(leagues, {}, &PvPLeagueData::Index);
    return leagues;
}

// The place of the highest league that these trophies unlock; the lowest is open to all.
static size_t PlaceOf(const std::vector<const PvPLeagueData*>& leagues, int32_t trophies) {
    // The index runs one ahead, because an unsigned number cannot drop below zero. With unlocks at
    // 0, 500 and 1000, 700 trophies give place 1. An empty list also gives 0, so callers rule that
    // out first.
    for (size_t i = leagues.size(); i > 0; i--)
        if (leagues[i - 1]->UnlockTrophies <= trophies) return i - 1;
    return 0;
}

const PvPLeagueData* PvPEngine::GetPvPLeagueData(int32_t trophies) const {
    auto leagues = LeaguesByIndex();
    return leagues.empty() ? nullptr : leagues[PlaceOf(leagues, trophies)];
}

const PvPLeagueData* PvPEngine::GetNextPvPLeague() const {
    auto leagues = LeaguesByIndex();
    // Below the unlock of the lowest league that league itself is the next one; PlaceOf would give
    // 0 here and the step below would skip it.
    if (leagues.empty() || leagues[0]->UnlockTrophies > PvPTrophies()) return leagues.empty() ? nullptr : leagues[0];
    // The cap keeps the highest league as its own successor: of three leagues, place 2 gives
    // min(3, 2) = 2.
    return leagues[std::min(PlaceOf(leagues, PvPTrophies()) + 1, leagues.size() - 1)];
}

// --- trophies ---

static int32_t Round(double number) { return int32_t(std::lrint(number)); } // halves go to the even neighbour

double PvPEngine::PvPExpectedScore(int32_t trophies, int32_t opponentTrophies) const {
    // Equal trophies give 0.5, and an opponent 400 ahead leaves 1/11, about 0.09. The 400.0 avoids
    // a whole-number division.
    return 1 / (std::pow(10, (opponentTrophies - trophies) / 400.0) + 1);
}

int32_t PvPEngine::CalculatePvPMatchmakingScoreChange(int32_t trophies, int32_t opponentTrophies, bool victory) const {
    // Needs at least one league in the config. The factors are those of the league for the first
    // trophies argument, not the opponent's.
    auto& league = *GetPvPLeagueData(trophies);
    double expected = PvPExpectedScore(trophies, opponentTrophies);
    // A win brings at least 1, even where rounding gives 0, and a defeat never adds trophies. With
    // equal trophies, a KFactor of 32 and a DefeatPercentage of 50, a win gives 16 and a defeat
    // -8.
    if (victory) return std::max(1, Round((1 - expected) * league.KFactor));
    return std::min(0, Round((0 - expected) * league.KFactor * (float(league.DefeatPercentage) / 100)));
}

// --- wins in a row, which last an hour ---

namespace {
// Attack and health reach the same multiplier at thresholds of their own.
struct StreakTier {
    int32_t AttackFrom, HealthFrom;
    float Multiplier;
};
}
// The highest tier must come first, since the first match is taken. A streak of 6 gives 1.05 for
// attack but 1.1 for health.
static constexpr StreakTier streakTiers[] = {{10, 10, 1.3f}, {8, 6, 1.1f}, {4, 2, 1.05f}};

// The member pointer picks the column of thresholds, so one search serves both.
static float Multiplier(int32_t streak, int32_t StreakTier::*from) {
    for (auto& tier : streakTiers)
        if (streak >= tier.*from) return tier.Multiplier;
    return 1;
}

float PvPEngine::PvPWinStreakAttackMultiplier(int32_t streak) { return Multiplier(streak, &StreakTier::AttackFrom); }
float PvPEngine::PvPWinStreakHealthMultiplier(int32_t streak) { return Multiplier(streak, &StreakTier::HealthFrom); }
// Rounding is needed because 1.3f - 1 lies slightly below 0.3; cutting off would show 29 percent
// and not 30.
int32_t PvPEngine::PvPWinStreakAttackBonus(int32_t streak) { return Round((PvPWinStreakAttackMultiplier(streak) - 1) * 100); }
int32_t PvPEngine::PvPWinStreakHealthBonus(int32_t streak) { return Round((PvPWinStreakHealthMultiplier(streak) - 1) * 100); }

std::shared_ptr<Pb::Game::Timestamp> PvPEngine::PvPWinStreakLastUpdated() const { return season->WinstreakLastUpdated; }

int64_t PvPEngine::SecondsUntilPvPWinStreakEnd() const {
    // Milliseconds become whole seconds, rounded down, and a time already past gives 0.
    return std::max<int64_t>(0, (TimeOf(season->WinstreakLastUpdated) + HourMs - clock.Time()) / 1000);
}

// With less than a full second left the streak already counts as over.
int32_t PvPEngine::PvPWinStreak() const { return SecondsUntilPvPWinStreakEnd() < 1 ? 0 : season->Winstreak; }

int32_t PvPEngine::PvPWinStreakSeasonPointBonus(int32_t streak) const {
    auto& bonuses = conf.globals->PvpWinStreakSeasonPointBonuses;
    // A streak of 1 reads the first entry and 12 reads the tenth, so the table needs an entry for
    // each step up to PvPMaxWinStreak.
    return streak < 1 ? 0 : bonuses.at(size_t(std::min(streak, PvPMaxWinStreak)) - 1);
}

// --- rewards ---

RewardData PvPEngine::PvPSeasonEndRewardData(const PvPSeasonData& season, const PvPLeagueData& league) {
    RewardData reward;
    reward.Gems = league.SeasonEndGems;
    reward.Gold = league.SeasonEndGold;
    reward.PvPPoints = league.SeasonEndPvpPoints;
    // Each of the rune lists has one entry, and together they describe a single rune.
    reward.RuneCounts = {1};
    reward.RuneRarities = {league.SeasonEndRuneRarity};
    reward.RuneQualities = {league.SeasonEndRuneQuality};
    reward.RuneSets = {season.SeasonEndRuneSet};
    return reward;
}

RewardData PvPEngine::PvPLeagueUnlockRewardData(const PvPLeagueData& league) {
    RewardData reward;
    reward.Gems = league.UnlockGems;
    reward.Gold = league.UnlockGold;
    reward.PvPPoints = league.UnlockPvpPoints;
    return reward;
}

bool PvPEngine::IsPvPLeagueClaimed(const Pb::Game::PvPLeague& league, const PvPSeasonDataId& season) const {
    // Either source is enough: the league's record, or a claim made in this session that the
    // record may not show yet.
    return league.Claimed || claimedLeagues.contains({season, league.LeagueId.Get()});
}

void PvPEngine::ClaimPvPSeasonEndRewards(const PvPSeasonData& season, const PvPLeagueData& league) {
    auto scope = callbacks.UseTrackingInstance(TrackingInstance::pvp_season_rewards);
    auto& id = season.Id.StringValue();
    Econ econ{TrackingSource::pvp, "season_reward", id, TargetCategory::pvp_season};
    // Must precede ClaimRewards, or the rewards would already be part of the state from before.
    auto before = player.StateBefore();
    metagame.RewardEngine->ClaimRewards(PvPSeasonEndRewardData(season, league), {{Elements::Fire}, HeroSource::PvPSeason, econ});
    SendChange(std::move(before), Pb::Messages::C2S_PvPSeasonClaimRewards{.SeasonId = id});
    ClaimedPvPSeasons.push_back(id);
}

// Does not ask IsPvPLeagueClaimed itself, so the caller has to do that before.
void PvPEngine::ClaimPvPLeagueUnlockRewards(const PvPSeasonData& season, const PvPLeagueData& league) {
    auto scope = callbacks.UseTrackingInstance(TrackingInstance::pvp_league_unlock_rewards);
    auto& id = league.Id.StringValue();
    Econ econ{TrackingSource::pvp, "league_unlock_reward", id, TargetCategory::pvp_league};
    auto before = player.StateBefore();
    metagame.RewardEngine->ClaimRewards(PvPLeagueUnlockRewardData(league), {{Elements::Fire}, HeroSource::PvPPersonal, econ});
    SendChange(std::move(before), Pb::Messages::C2S_PvPLeagueClaimRewards{.SeasonId = season.Id.StringValue(), .LeagueId = id});
    claimedLeagues.emplace(season.Id, id);
}

}

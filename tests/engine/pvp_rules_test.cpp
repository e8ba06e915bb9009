/*
 * Checks the rules of PvP seasons: trophies, leagues, win streaks, opponents, the defence party
 * and rewards. Most tests build a season record with Season, deliver it as a message through
 * Receive or Game.Do, and then ask the engine what follows from it. Time moves only when a test
 * changes Game.Clock, and delayed work waits in Game.Callbacks.Started until the test runs it by
 * hand. Requests to the server are collected in Game.Requests, where their absence is checked as
 * often as their content.
 */
#include "engine/config/config.h"
#include "engine/config/globals.h"
#include "engine/config/hero_data.h"
#include "engine/config/pvp_data.h"
#include "engine/messages/actions.h"
#include "engine/player/hero.h"
#include "engine/player/records.h"
#include "engine/rules/arena/pvp_engine.h"
#include "engine/rules/heroes/hero_engine.h"
#include "tests/support/replay.h"

#include <gmock/gmock.h>

using namespace Qor;
using namespace Qor::Engine;
using namespace Qor::Pb::Messages;
using testing::ElementsAre;
using testing::IsEmpty;
using Pb::Game::PvPSeason;

namespace {

// Opponents keep the order of the ids given, so a position in that list is the index by which
// TrySelectPvPOpponent chooses. Each has a fort of level 3 and one hero, and an empty list gives a
// season without opponents.
std::shared_ptr<PvPSeason> Season(const std::vector<std::string>& opponents, const char* id = "season1",
                                  PvPSeason::SeasonStatus status = PvPSeason::SeasonStatus::Active) {
    auto season = std::make_shared<PvPSeason>();
    season->SeasonId = id;
    season->Status = status;
    for (auto& opponent : opponents) {
        auto& record = *season->Opponents.emplace_back(std::make_shared<Pb::Game::PvPOpponent>());
        auto& player = *(record.Player = std::make_shared<Pb::Game::PvPPlayerInfo>());
        player.PlayerId = opponent;
        player.FortLevel = 3;
        auto& hero = AddRecord(player.Heroes, &Pb::Game::PvPHero::DataId, std::string("DarkNyx2"));
        hero.Level = hero.AbilityLevel = hero.ComboAbilityLevel = 1;
        hero.AlignmentId = "ha1";
    }
    return season;
}

struct PvPRulesTest : testing::Test {
    // Has to stand before PvP, which is a reference taken from this game; members are initialised
    // in the order of their declaration.
    TestGame Game;
    PvPEngine& PvP = *Game.Metagame().PvPEngine;
    // A null season sends a message without any seasons, after which the engine knows of none.
    void Receive(std::shared_ptr<PvPSeason> season) {
        PvPSeasonUpdatedAction info;
        if (season) info.Seasons = {season};
        Game.Do(info);
    }
};

// The player's own score is 1000 throughout. An equal opponent puts half of K at stake, so 30
// brings 15. Against 0 a win is nearly certain and worth almost nothing, against 2000 it brings
// nearly all of K. DefeatPercentage scales what a defeat takes, so 0 makes it free.
TEST_F(PvPRulesTest, TrophiesFollowTheOdds) {
    struct Case {
        int32_t K, DefeatPercentage, Opponent;
        bool Victory;
        int32_t Change;
    };
    const Case cases[] = {
        {25, 0, 1000, true, 12},                                            // 12.5: halves go to the even neighbour
        {30, 0, 1000, true, 15},
        {30, 0, 0, true, 1},                                                // 0.1: a victory always brings one
        {30, 0, 2000, true, 30},
        {50, 70, 1000, false, -17},
        {20, 5, 1000, false, -1},
        {30, 50, 1000, false, -8},
        {30, 0, 1000, false, 0},
    };
    for (auto& test : cases) {
        // Every league gets the same values, so the result does not depend on the league the
        // player is in.
        for (auto& [id, league] : Game.Config().pvpLeagues) {
            league.KFactor = test.K;
            league.DefeatPercentage = test.DefeatPercentage;
        }
        EXPECT_EQ(PvP.CalculatePvPMatchmakingScoreChange(1000, test.Opponent, test.Victory), test.Change) << &test - cases;
    }
}

TEST_F(PvPRulesTest, TrophiesUnlockLeagues) {
    // The threshold belongs to the higher league: 399 trophies are still index 2, 400 are index 3.
    // In the last league the next one is that league itself and not null. The first tuple gives
    // the type for the braces that follow.
    for (auto [trophies, index, next] : {std::tuple(0, 0, 1), {399, 2, 3}, {400, 3, 4}, {99'999, 17, 17}}) {
        auto season = Season({});
        season->Trophies = trophies;
        Receive(season);
        EXPECT_EQ(PvP.GetCurrentPvPLeague()->Index, index);
        EXPECT_EQ(PvP.GetNextPvPLeague()->Index, next);
    }
}

TEST_F(PvPRulesTest, WinsInARowHelpForAnHour) {
    const std::tuple<int32_t, int32_t, int32_t, int32_t> cases[] = {        // wins, attack, health and points of the next win
        {0, 0, 0, 0}, {1, 0, 0, 5}, {2, 0, 5, 10}, {4, 5, 5, 20}, {6, 5, 10, 30}, {8, 10, 10, 40}, {10, 30, 30, 50}, {15, 30, 30, 50},
    };
    // Points grow by 5 with each win up to 50 at ten wins, and 15 wins bring no more than ten. The
    // health bonus starts at two wins, the attack bonus at four.
    for (auto [wins, attack, health, points] : cases) {
        auto season = Season({});
        season->Winstreak = wins;
        // The last win lies 3,599,000 milliseconds back, a second short of an hour, and the streak
        // still counts in full.
        season->WinstreakLastUpdated = CreateTimestamp(Game.Clock.Now - 3'599'000);
        Receive(season);
        EXPECT_EQ(PvPEngine::PvPWinStreakAttackBonus(PvP.PvPWinStreak()), attack) << wins;
        EXPECT_EQ(PvPEngine::PvPWinStreakHealthBonus(PvP.PvPWinStreak()), health) << wins;
        EXPECT_EQ(PvP.PvPCurrentWinStreakSeasonPointBonus(), points) << wins;
    }
    // The season received last had 15 wins. One more tick of the clock drops them all, and the
    // multiplier returns to a neutral 1.
    Game.Clock.Now++;
    EXPECT_EQ(PvP.PvPWinStreak(), 0);
    EXPECT_EQ(PvP.PvPCurrentWinStreakAttackMultiplier(), 1);
}

// Everybody's season ends at once, so each client waits a while before it asks how his has gone.
TEST_F(PvPRulesTest, ASeasonEndsWithTheServersAnswer) {
    Receive(Season({}));
    PvP.PvPFinishSeason("season1");
    // The repeated call must not start a second wait, which is why just one callback is found
    // below.
    PvP.PvPFinishSeason("season1");
    // The season counts as over as soon as the client begins to finish it, before the server has
    // been asked.
    EXPECT_EQ(PvP.GetPvPSeasonRemainingTime(PvP.PvPSeasonId()), 0);
    ASSERT_EQ(Game.Callbacks.Started.size(), 1u);
    EXPECT_THAT(Game.Requests.All, IsEmpty());
    // Stands for the end of the wait; only now does the request go out.
    Game.Run(std::move(Game.Callbacks.Started[0]));
    EXPECT_EQ(Game.Requests.Last<C2S_PvPSeasonFinish>().SeasonId, "season1");
    EXPECT_TRUE(PvP.FinishingPvpSeason());
    PvPSeasonFinishAction answer;
    // The answer carries the finished season together with its successor, and the engine moves on
    // to the active one.
    answer.Seasons = {Season({}, "season1", PvPSeason::SeasonStatus::Finished), Season({}, "season2")};
    Game.Do(answer);
    EXPECT_FALSE(PvP.FinishingPvpSeason());
    EXPECT_EQ(PvP.PvPSeasonId(), PvPSeasonDataId("season2"));
    EXPECT_EQ(PvP.GetPvPSeasonRemainingTime(PvP.PvPSeasonId()), 0);         // a season that the configuration lacks
    Game.Config().pvpSeasons.Add(PvP.PvPSeasonId(), PvPSeasonData());       // or that has no date
    EXPECT_EQ(PvP.GetPvPSeasonRemainingTime(PvP.PvPSeasonId()), 0);
    EXPECT_EQ(PvP.GetCurrentPvPSeasonData(), nullptr);                      // so nobody asks for its end
}

TEST_F(PvPRulesTest, ALostAnswerDoesNotCloseTheArena) {
    Receive(Season({}));
    PvP.PvPFinishSeason("season1");
    Receive(Season({}));                                                    // while the client waits: it will notice
    EXPECT_TRUE(PvP.FinishingPvpSeason());
    // A season record came in during the wait, so the callback gives up: it ends the finishing
    // state and sends nothing.
    Game.Run(std::move(Game.Callbacks.Started[0]));
    EXPECT_FALSE(PvP.FinishingPvpSeason());
    EXPECT_THAT(Game.Requests.All, IsEmpty());

    PvP.PvPFinishSeason("season1");
    // The callback that was run stays in the list as a moved-from entry, so the second wait is
    // found at index 1.
    Game.Run(std::move(Game.Callbacks.Started[1]));
    Receive(Season({}));                                                    // after the request: its answer may be lost
    EXPECT_FALSE(PvP.FinishingPvpSeason());
    Receive(nullptr);
    EXPECT_TRUE(PvP.PvPSeasonId().IsEmpty());
    EXPECT_EQ(PvP.PvPTrophies(), 0);
}

// Every record of the season brings its own list of opponents.
TEST_F(PvPRulesTest, TheChosenOpponentStaysChosen) {
    // Without a season there is nobody to choose, and the getters fall back to fort level 1 and an
    // empty party.
    EXPECT_FALSE(PvP.TrySelectPvPOpponent(0));
    EXPECT_EQ(PvP.PvPGetOpponentFortLevel(), 1);
    EXPECT_TRUE(PvP.PvPGetOpponentParty().IsEmpty());
    auto season = Season({"ida", "bo", "cy"});
    // Gives the second opponent a hero the configuration does not know. It is left out of the
    // party, which is why that has one hero and not two.
    AddRecord(season->Opponents[1]->Player->Heroes, &Pb::Game::PvPHero::DataId, std::string("hero of a newer game"));
    season->Opponents[1]->Player->Heroes[0]->AlignmentId = "alignment of a newer game";
    Receive(season);
    ASSERT_TRUE(PvP.TrySelectPvPOpponent(1));
    EXPECT_FALSE(PvP.TrySelectPvPOpponent(3));
    auto party = PvP.PvPGetOpponentParty().Heroes();
    EXPECT_EQ(party.size(), 1u);
    EXPECT_GT(PvP.PvPGetOpponentPartyPower(), 0);                           // whatever alignment a newer game has given them
    EXPECT_EQ(PvP.PvPGetOpponentParty().Heroes(), party);                   // its heroes are made once

    PvPAttackedNotificationAction attacked;
    // The two opponents arrive in reverse order. The choice follows the player's id and not the
    // index, so it is still bo, who now stands first.
    attacked.Season = Season({"bo", "ida"});
    attacked.Result = std::make_shared<Pb::Game::PvPHistory>();
    Game.Do(attacked);
    EXPECT_EQ(PvP.GetSelectedPvPOpponentInfo()->PlayerId, "bo");
    EXPECT_EQ(PvP.PvPGetOpponentFortLevel(), 3);
    EXPECT_EQ(PvP.PvPBattleDefences().size(), 1u);
    // Once the chosen player is missing from the new list, the choice is dropped and does not pass
    // to another opponent.
    attacked.Season = Season({"ida"});
    Game.Do(attacked);
    EXPECT_EQ(PvP.GetSelectedPvPOpponentInfo(), nullptr);
    // The mark is set on the record the message still points to, after its delivery. An opponent
    // already attacked cannot be chosen.
    attacked.Season->Opponents[0]->Attacked = true;
    EXPECT_FALSE(PvP.TrySelectPvPOpponent(0));
}

TEST_F(PvPRulesTest, OtherOpponentsCostMoreEachTime) {
    auto refresh = [](TestGame& game) { game.Metagame().PvPEngine->TryPvPRefreshOpponents(false); };
    refresh(Game);                                                          // the first ones are free
    // The list is invalid from the request until an answer brings a new one.
    EXPECT_FALSE(PvP.PvPOpponentsValid());
    EXPECT_TRUE(Game.Requests.Last<C2S_PvPRefreshOpponents>().WithGems);

    // The number of refreshes already bought is the index into these prices, and past the end the
    // last one stays: after 7 the price is still 10.
    Game.Config().globals->PvpRefreshOpponentsGemCost = {0, 5, 10};
    for (auto [bought, price] : {std::pair(0, 0), {1, 5}, {2, 10}, {7, 10}}) {
        PvPOpponentsUpdatedAction answer;
        answer.Season = Season({"ida"});
        answer.Season->OpponentGemRefreshes = bought;
        answer.Season->NextOpponentRefreshReset = CreateTimestamp(Game.Clock.Now + 1000);
        Game.Do(answer);
        EXPECT_TRUE(PvP.PvPOpponentsValid());
        EXPECT_EQ(PvP.GetPvPRefreshOpponentsCost(true), price);
    }
    // The reset was set 1000 milliseconds ahead, so after this second the count starts over and
    // the price falls from 10 to the first entry, 0.
    Game.Clock.Pass(1);
    EXPECT_EQ(PvP.GetPvPRefreshOpponentsCost(true), 0);
}

TEST_F(PvPRulesTest, BattlesNeedTimeAndADefence) {
    PvP.LoadPvpParty();
    Game.Told();
    EXPECT_FALSE(PvP.CanStartPvPBattle());                                  // nothing is known of the season
    EXPECT_THAT(Game.Told(), ElementsAre("PvP.SeasonEndBattleTimeLimit"));
    Receive(Season({"ida"}));
    EXPECT_TRUE(PvP.CanStartPvPBattle());
    // Slot 0 is the leader's, so the party keeps its other heroes but may not fight.
    PvP.PvpParty().Remove(0);
    Game.Told();
    EXPECT_FALSE(PvP.CanStartPvPBattle());
    EXPECT_THAT(Game.Told(), ElementsAre("PvPParty.NoLeader.Battle"));
    // Fills the empty leader slot with h2, who is already in the party. He is moved, hence one
    // event for leaving and one for joining.
    PvP.ForcePvPPartyLeader();
    EXPECT_TRUE(PvP.IsPvPPartyLeader(HeroId("h2")));
    EXPECT_THAT(Game.Told(), ElementsAre("RemoveFromPvPPartyEvent", "AddToPvPPartyEvent"));
}

TEST_F(PvPRulesTest, ABattleEntersTheHistoryOnce) {
    PvPBattleResultResponseAction result;
    result.BattleId = "b1";
    result.Season = Season({"ida"});
    result.History = std::make_shared<Pb::Game::PvPHistory>();
    result.History->BattleId = "b1";
    // The same result arrives twice. The second must neither add an entry for b1 nor ask for the
    // leaderboard again.
    for (int32_t i = 0; i < 2; i++) PvP.PvPBattleResultResponse(result);
    EXPECT_EQ(PvP.PvPBattleHistory().size(), 1u);
    EXPECT_EQ(Game.Requests.Of<C2S_PvPLeaderboard>().size(), 1u);
}

TEST_F(PvPRulesTest, TheDefencePartyCountsOnceItIsConfirmed) {
    // Loads the party, opens the edit, swaps h5 for h9 and confirms, in the order the engine
    // needs. h9 takes the place that h5 left, so the other heroes keep theirs.
    auto edit = [](TestGame& game) {
        auto& pvp = *game.Metagame().PvPEngine;
        pvp.LoadPvpParty();
        pvp.BeginPvpPartyEdit();
        pvp.TryRemoveFromPvpParty(HeroId("h5"));
        pvp.TryAddToPvpParty(HeroId("h9"));
        return pvp.ConfirmPvpParty();
    };
    EXPECT_TRUE(edit(Game));
    EXPECT_THAT(Game.Requests.Last<C2S_PvPSetDefenceParty>().Party->Heroes, ElementsAre("h1", "h2", "h3", "h4", "h9"));
    ExpectRepeatable(Game, edit);
    // The successful confirmation has closed the edit, so a second one has nothing to confirm and
    // fails.
    EXPECT_FALSE(PvP.ConfirmPvpParty());                                    // nothing is being edited
    PvP.BeginPvpPartyEdit();
    // h1 leads the party. Without him the confirmation is refused and no request may reach the
    // server.
    PvP.TryRemoveFromPvpParty(HeroId("h1"));
    Game.Told();
    Game.Requests.All.clear();
    EXPECT_FALSE(PvP.ConfirmPvpParty());
    EXPECT_THAT(Game.Told(), ElementsAre("Party.NoLeader"));
    EXPECT_THAT(Game.Requests.All, IsEmpty());
}

TEST_F(PvPRulesTest, TheSeasonFavoursSomeHeroes) {
    auto& hero = Game.Metagame().HeroEngine->GetHero(HeroId("h1"));
    auto health = [&] { return Game.Metagame().HeroEngine->GetTotal(RuneStat::Health, {hero.Id}, SkillDataId(), true); };
    auto& season = Game.Config().pvpSeasons.At(PvPSeasonDataId("season1"));
    season.BoostedTraits = hero.HeroData().Traits;
    season.BoostPercentage = 7;
    // Read before any season is received, so the boost just configured does not count yet.
    int32_t usual = health();
    Receive(Season({}));
    // The boost is 7 percent of the base health alone, rounded up by adding 99 before the
    // division: a base of 150 gives (1050 + 99) / 100 = 11, where the exact value is 10.5.
    EXPECT_EQ(health(), usual + (hero.BaseHealth() * 7 + 99) / 100);
}

TEST_F(PvPRulesTest, SeasonsAndLeaguesPay) {
    auto& season = *Game.Config().pvpSeasons.begin();
    // Looks everything up in the game it is given, so the same claim can also be run on the game
    // that ExpectRepeatable passes in.
    auto claim = [](TestGame& game, bool league) {
        auto& pvp = *game.Metagame().PvPEngine;
        auto& data = game.Config().pvpSeasons.begin()->second;
        if (league) pvp.ClaimPvPLeagueUnlockRewards(data, *pvp.GetPvPLeagueData(400));
        else pvp.ClaimPvPSeasonEndRewards(data, *pvp.GetPvPLeagueData(400));
    };
    size_t runes = Game.Player().Runes().size();
    for (bool league : {false, true}) {
        claim(Game, league);
        ExpectRepeatable(Game, [&](TestGame& server) { claim(server, league); });
    }
    // The two claims together bring exactly one rune.
    EXPECT_EQ(Game.Player().Runes().size(), runes + 1);
    EXPECT_THAT(PvP.ClaimedPvPSeasons, ElementsAre(season.first.StringValue()));
    // The record names only the league; the season is passed beside it. The same league therefore
    // counts as claimed in one season and as open in another.
    Pb::Game::PvPLeague league{.LeagueId = PvP.GetPvPLeagueData(400)->Id.StringValue()};
    EXPECT_TRUE(PvP.IsPvPLeagueClaimed(league, season.first));
    EXPECT_FALSE(PvP.IsPvPLeagueClaimed(league, PvPSeasonDataId("another")));
}

}

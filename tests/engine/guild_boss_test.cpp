/*
 * Checks the guild boss rules: how strong the boss is at a level, which event runs, and how
 * rewards are claimed. Tests write to the config of their own TestGame through Titan(), call the
 * engine or hand the game an action as if the server had answered, then look at the player, the
 * events told and the requests collected. Told() hands over what was announced since its last
 * call, so a test empties it before the step it watches. Steps for ExpectRepeatable are written as
 * callables on a game, so that they can run on another one.
 */
#include "engine/rules/guild/guild_boss_engine.h"

#include "engine/config/config.h"
#include "engine/config/event_data.h"
#include "engine/config/hero_data.h"
#include "engine/config/monster_data.h"
#include "engine/messages/actions.h"
#include "engine/player/records.h"
#include "tests/support/replay.h"

#include <gmock/gmock.h>

using namespace Qor;
using namespace Qor::Engine;
using namespace Qor::Pb::Messages;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

const GuildBossEventDataId titan("titan1");

GuildBossEventData& Titan(TestGame& game) { return game.Config().guildBossEvents.At(titan); }

TEST(GuildBoss, GrowsTowardsItsNextForm) {
    TestGame game;
    auto& boss = *game.Metagame().GuildBossEngine;
    Titan(game).StatMultiplier = 0.1f;
    int32_t health = 1000;
    for (auto& form : Titan(game).MonsterIds) {
        game.Config().monsters.At(form)->Health = health;
        health *= 2;
    }
    // Between two forms the last digit of the level is the share in tenths: level 17 is 2000 + 0.7
    // * (4000 - 2000) = 3400. Level 1 has the plain 1000. Past the last form the multiplier takes
    // over: level 25 is 4000 * (1 + 5 * 0.1) = 6000.
    const std::pair<int32_t, int32_t> cases[] = {{1, 1000},  {7, 1700},  {9, 1900},  {10, 2000},
                                                 {17, 3400}, {19, 3800}, {20, 4000}, {25, 6000}};
    for (auto [level, expected] : cases) EXPECT_EQ(boss.GetCurrentGuildBossOverrideData(titan, level)->Health, expected) << level;
    // Kills run one behind levels: 8 kills mean level 9 and still the first form, 9 kills reach
    // level 10 and the second. At 40 the last form is still in use.
    for (auto [kills, form] : {std::pair(8, 0), {9, 1}, {19, 2}, {40, 2}}) {
        game.Player().SetGuildBossKillCount(kills);
        EXPECT_EQ(boss.GetCurrentGuildBossDataId(titan), Titan(game).MonsterIds[size_t(form)]) << kills;
    }
}

TEST(GuildBoss, ItsHeroGrowsAsFarAsHisFormsAreKnown) {
    TestGame game;
    HeroDataId hero("hero5");
    Titan(game).RewardHeroId = hero;
    Titan(game).RewardHeroTiers = {2, 4, 6};
    // The next form is named, but the config has no entry for it. At 3 the first tier, 2, is
    // passed and that form would be due, so no hero is returned.
    game.Config().heroes.At(hero).NextForm = HeroDataId("of tomorrow");
    EXPECT_EQ(game.Metagame().GuildBossEngine->TryGetGuildBossRewardHeroId(titan, 1), hero);
    EXPECT_FALSE(game.Metagame().GuildBossEngine->TryGetGuildBossRewardHeroId(titan, 3));
}

TEST(GuildBoss, ThePlayersOwnEventComesFirst) {
    TestGame game;
    auto& boss = *game.Metagame().GuildBossEngine;
    auto add = [&](const char* id, const char* end) {
        auto& event = game.Config().guildBossEvents.Add(GuildBossEventDataId(id), Titan(game));
        event.Id = GuildBossEventDataId(id);
        event.EndDate = end;
    };
    // Ends within a second of the game's present, so Pass(1) is enough to end it and the choice
    // falls back to titan.
    add("titan2", "2026-01-01 12:00:01");
    EXPECT_EQ(boss.GetActiveGuildBossEvent(), titan);
    game.Player().SetActiveGuildBossEventId(GuildBossEventDataId("titan2"));
    EXPECT_EQ(boss.GetActiveGuildBossEvent(), GuildBossEventDataId("titan2"));
    game.Clock.Pass(1);
    EXPECT_EQ(boss.GetActiveGuildBossEvent(), titan);
    add("undated", "");
    for (auto id : {"gone", "undated"}) {
        game.Player().SetActiveGuildBossEventId(GuildBossEventDataId(id));
        EXPECT_EQ(boss.GetActiveGuildBossEvent(), titan) << id;
    }
}

TEST(GuildBoss, ANewEventBeginsAtTheFirstBoss) {
    auto start = [](TestGame& game) { game.Metagame().GuildBossEngine->StartNewGuildBossEvent(titan); };
    // The state is changed before the game is built from it, so the engine finds an event in full
    // swing.
    TestGame game("veteran", [](auto& state) {
        state.GuildBossKillCount = 12;
        state.GuildBossIsHiding = true;
        state.GuildBossUsedReinforcementIds = {"p2"};
    });
    start(game);
    EXPECT_EQ(game.Metagame().GuildBossEngine->GetGuildBossLevel(), 1);
    EXPECT_FALSE(game.Player().GuildBossIsHiding());
    EXPECT_EQ(game.Player().GetGuildBossReinforcementsUsed(), 0);
    EXPECT_TRUE(game.Requests.Last<C2S_GuildBossHiding>().ResetKillCount);
    ExpectRepeatable(game, start);
}

TEST(GuildBoss, MilestonesPayOnce) {
    auto claim = [](TestGame& game) { return game.Metagame().GuildBossEngine->TryClaimGuildBossMilestoneRewards(titan, 4); };
    TestGame game;
    int32_t heroes = game.Player().GetRunningHeroId();
    auto raid = game.Callbacks.UseTrackingInstance(TrackingInstance::dungeon_finished);     // its result is awaited as the event ends
    EXPECT_EQ(claim(game), ClaimRewardResult::Success);
    EXPECT_EQ(game.Player().GetRunningHeroId(), heroes + 1);                // the fifth one also gives the event's hero
    ExpectRepeatable(game, claim);
    game.Requests.All.clear();
    EXPECT_EQ(claim(game), ClaimRewardResult::Fail);
    EXPECT_THAT(game.Requests.All, IsEmpty());
}

// One record for each rank, all under titan, and a last one for an event that the config does not
// know. The engine has to pass over that one, which the number of claims shows.
GuildBossUnclaimedRewardsUpdatedAction Unclaimed(const std::vector<int32_t>& ranks) {
    GuildBossUnclaimedRewardsUpdatedAction action;
    for (int32_t rank : ranks) {
        auto& progress = AddRecord(action.Unclaimed, &Pb::Game::GuildBossEventProgress::EventId, titan);
        progress.GuildRank = rank;
    }
    AddRecord(action.Unclaimed, &Pb::Game::GuildBossEventProgress::EventId, std::string("unknown"));
    return action;
}

// While a PvP season is being finished, nothing that the player does has to wait for the rewards.
TEST(GuildBoss, GuildRewardsWaitForThePvPSeason) {
    TestGame game;
    auto& boss = *game.Metagame().GuildBossEngine;
    // Ranks count from 0 and a tier covers those below its level: 0 falls under 1, 2 under 3 and 9
    // under 10, while 10 is past the last tier and earns nothing.
    Titan(game).GuildRewardTierLevels = {1, 3, 10};
    Titan(game).GuildRewardTiers = {GuildBossRewardDataId("Personal1"), GuildBossRewardDataId("Personal3"), GuildBossRewardDataId("Personal6")};
    game.Told();
    game.Do(Unclaimed({0, 2, 9, 10}));
    // An unrelated action after the rewards shows that they are set aside without holding up what
    // follows.
    game.Do(GuildPresenceAction());
    EXPECT_THAT(game.Told(), ElementsAre("GuildPresenceEvent"));
    EXPECT_FALSE(boss.HasReceivedGuildBossUnclaimedRewards());
    EXPECT_THAT(game.Requests.All, IsEmpty());

    int32_t gold = game.Player().Gold();
    game.Do(PvPSeasonUpdatedAction());
    EXPECT_THAT(game.Told(), ElementsAre("PvPSeasonInfoUpdatedEvent", "GuildBossUnclaimedRewardsUpdatedEvent"));
    EXPECT_EQ(game.Requests.Of<C2S_GuildBossClaimReward>().size(), 3u);
    EXPECT_EQ(game.Player().Gold(), gold + 200 * (1 + 3 + 6));              // ranks 0, 2 and 9; nothing is left for the next one
    EXPECT_TRUE(boss.HasReceivedGuildBossUnclaimedRewards());
    game.Do(PvPSeasonUpdatedAction());
    game.Do(Unclaimed({0}));                                                // the answer comes once more after a break
    EXPECT_EQ(game.Requests.Of<C2S_GuildBossClaimReward>().size(), 3u);
}

TEST(GuildBoss, ABusyServerIsAskedAgainLater) {
    TestGame game;
    auto busy = Unclaimed({0});
    busy.Result = int32_t(S2C_GuildBossUnclaimedRewards::ResultCode::CapacityExceededTryLater);
    game.Do(busy);
    EXPECT_THAT(game.Requests.All, IsEmpty());
    // The test steps the waiting routine by hand, so no time has to pass. The first step yields
    // the wait, from 300 up to but not including 900 seconds; the second sends the new request and
    // ends the routine.
    auto& waiting = game.Callbacks.Started.at(0);
    ASSERT_TRUE(waiting.Step());
    Yielded wait = waiting.Take();
    EXPECT_GE(std::get<WaitSeconds>(wait).Seconds, 300);
    EXPECT_LT(std::get<WaitSeconds>(wait).Seconds, 900);
    EXPECT_FALSE(waiting.Step());
    EXPECT_EQ(game.Requests.Of<C2S_GuildBossGetUnclaimedRewards>().size(), 1u);
}

}

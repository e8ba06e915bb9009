/*
 * Drives the DailyQuestEngine of a test game and checks what the player would see of it. The state
 * goes in as messages through Game.Do, mostly with Init; a test then moves the clock or calls the
 * engine, and reads the outcome from requests, events, callbacks or the player's gold and energy.
 * Events and requests pile up in the game, so the tests empty them with Told or Clear before a
 * step whose own effect they want to see.
 */
#include "engine/rules/events/daily_quest_engine.h"

#include "engine/config/config.h"
#include "engine/config/globals.h"
#include "engine/config/quest_data.h"
#include "engine/config/reward_data.h"
#include "engine/messages/actions.h"
#include "engine/messages/game_events.h"
#include "engine/player/records.h"
#include "tests/support/replay.h"

#include <gmock/gmock.h>

using namespace Qor;
using namespace Qor::Engine;
using namespace Qor::Pb::Messages;
using Stage = Pb::Game::DailyQuestState::QuestStage;

namespace {

std::shared_ptr<Pb::Game::DailyQuestState> State(const char* quest, int32_t progress, Stage stage) {
    auto state = std::make_shared<Pb::Game::DailyQuestState>();
    state->Id = quest;
    state->Progression = progress;
    state->Stage = stage;
    return state;
}

// Both are in milliseconds. As today is a midnight, today + 8 * hour reads as 08:00 UTC.
constexpr int64_t hour = 3'600'000, today = 1'767'225'600'000;              // 2026-01-01 00:00 UTC

// The sandbox's batch: three runs, two hero levels, a free chest, a summon, and all of them; then a snack every four hours.
struct DailyQuestTest : testing::Test {
    TestGame Game;
    // Must stay below Game: members are initialized in the order of their declaration, and this
    // reference points into it.
    DailyQuestEngine& Quests = *Game.Metagame().DailyQuestEngine;

    // Static and given its game, so that ExpectRepeatable can set up the game it passes in the
    // same way. It looks up a reward, so a test may clear the rewards only after calling it.
    static void Init(TestGame& game, int64_t lastRefresh = today + hour) {
        DailyQuestsInit init;
        // EnterDungeon comes twice, and the first state is the one that counts: the tests below
        // find it completed with progress 3. Quests without a state here, such as HonorSummon,
        // have not been started.
        init.DailyQuestStates = {State("EnterDungeon", 3, Stage::Completed), State("EnterDungeon", 0, Stage::InProgress),
                                 State("LevelUpHero", 1, Stage::InProgress)};
        init.DailyQuestsLastRefreshed = CreateTimestamp(lastRefresh);
        game.Do(init);
        game.Config().rewards.At(RewardDataId("QuestEnterDungeon10")).ChestId = ChestDataId("ShopSmall");
    }
};

TEST_F(DailyQuestTest, TheMainMenuShowsWhatIsNext) {
    // Returns quest and boost with a slash between them, and one side is empty in each case below.
    // With boostClaimed left at 0 the last claim is long past, so a boost is ready; the current
    // time means it was claimed just now.
    auto next = [&](std::vector<std::shared_ptr<Pb::Game::DailyQuestState>> states, int64_t boostClaimed = 0) {
        DailyQuestsInit init;
        init.DailyQuestStates = std::move(states);
        init.DailyQuestsLastRefreshed = CreateTimestamp(today + hour);
        init.DailyBoostLastClaimed = CreateTimestamp(boostClaimed);
        Game.Do(init);
        auto [quest, boost] = Quests.GetFirstActiveQuestOrBoost();
        return quest.StringValue() + "/" + boost.StringValue();
    };
    auto& batch = Quests.GetCurrentDailyQuestBatch();
    auto first = batch.QuestIds.at(0).StringValue(), second = batch.QuestIds.at(1).StringValue();
    auto snack = "/" + batch.BoostIds.at(0).StringValue();
    // A completed quest that waits to be claimed comes first, even before a boost that is ready.
    // Next comes the ready boost, and then the first open quest.
    EXPECT_EQ(next({State(second.c_str(), 2, Stage::Completed)}), second + "/");
    EXPECT_EQ(next({}), snack);
    EXPECT_EQ(next({}, Game.Clock.Now), first + "/");
    // The quest for completing all others is not part of QuestIds, so it needs its own claimed
    // state before nothing is left but the boost.
    std::vector done = {State(batch.CompleteAllQuest.StringValue().c_str(), 1, Stage::Claimed)};
    for (auto& id : batch.QuestIds) done.push_back(State(id.StringValue().c_str(), 1, Stage::Claimed));
    EXPECT_EQ(next(done, Game.Clock.Now), snack);                           // though it takes a while
}

TEST_F(DailyQuestTest, NewOnesComeWhenTheGamesDayEnds) {
    // With an offset of 8 the game's day ends at 08:00 UTC. The last refresh at 06:00 therefore
    // still belongs to the day before.
    Game.Config().globals->UtcOffset = 8;
    Init(Game, today + 6 * hour);
    auto tick = [&](int64_t time) {
        // Emptied on each call, so the count covers this tick alone.
        Game.Requests.All.clear();
        Game.Clock.Now = time;
        Quests.TryRefreshDailyQuests();
        return Game.Requests.Of<C2S_DailyQuestsRefresh>().size();
    };
    EXPECT_EQ(tick(today + 8 * hour), 0u);
    // The moment of the day's end still belongs to the old day: nothing is requested, and the
    // countdown shows 1, not 0. One millisecond later the request goes out.
    EXPECT_EQ(Quests.SecondsUntilDailyRefresh(), 1);
    EXPECT_EQ(tick(today + 8 * hour + 1), 1u);
    EXPECT_EQ(tick(today + 8 * hour + 2), 0u);                              // asked for once
    // The countdown already runs to the next day's end: 86,400 seconds less two milliseconds, of
    // which 86,399 are whole.
    EXPECT_EQ(Quests.SecondsUntilDailyRefresh(), 86'399);
    Game.Config().dailyQuestBatches[0].RefreshDaily = false;
    // Several days have ended by now, but a batch that does not refresh daily asks for nothing.
    // Having no batches at all is quiet too.
    EXPECT_EQ(tick(today + 100 * hour), 0u);
    Game.Config().dailyQuestBatches.clear();
    EXPECT_EQ(tick(today + 200 * hour), 0u);
}

TEST_F(DailyQuestTest, ABatchFollowsTheOther) {
    auto& batches = Game.Config().dailyQuestBatches;
    batches.resize(3, batches[0]);
    // The three copies get the indexes 2, 5 and 8. The current batch is the last one whose index
    // has been reached, so 4 still gives 2 and 99 gives 8; below the first index, 0 also gives 2.
    for (int32_t i = 0; i < 3; i++) batches[size_t(i)].Index = 2 + 3 * i;
    for (auto [reached, current] : {std::pair(0, 2), {2, 2}, {4, 2}, {5, 5}, {7, 5}, {8, 8}, {99, 8}}) {
        DailyQuestsInit init;
        init.DailyQuestBatchIndex = reached;
        Game.Do(init);
        EXPECT_EQ(Quests.GetCurrentDailyQuestBatch().Index, current) << reached;
    }
}

TEST_F(DailyQuestTest, ProgressIsTold) {
    Init(Game);
    // Drops the events that Init caused, so the first update is judged by its own.
    Game.Told();
    auto update = [&](const char* quest, int32_t progress, Stage stage) {
        DailyQuestStatesUpdated updated;
        updated.DailyQuestStates = {State(quest, progress, stage)};
        Game.Do(updated);
        auto event = Game.Last<DailyQuestProgressedEvent>();
        Game.Told();
        return !event ? "" : event->Completed ? "completed" : "progressed";
    };
    // An event needs progress beyond the state held so far. Init left LevelUpHero at 1, so another
    // 1 is silent, 2 completes it, and the same 2 again is silent. HonorSummon had no state, so 1
    // counts as progress.
    EXPECT_STREQ(update("LevelUpHero", 1, Stage::InProgress), "");
    EXPECT_STREQ(update("LevelUpHero", 2, Stage::Completed), "completed");
    EXPECT_STREQ(update("LevelUpHero", 2, Stage::Completed), "");
    EXPECT_STREQ(update("LevelUpHero", 0, Stage::InProgress), "");          // a new day
    EXPECT_STREQ(update("HonorSummon", 1, Stage::InProgress), "progressed");
    EXPECT_STREQ(update("HonorSummon", 2, Stage::RequirementsNotMet), "");
}

TEST_F(DailyQuestTest, ACompletedQuestIsRewardedOnce) {
    Init(Game);
    std::string answers;
    // The callback adds a letter when it is called. A refused claim answers n at once, while an
    // accepted one adds nothing until the response arrives.
    auto claim = [&](const char* quest) {
        Quests.ClaimDailyQuest(DailyQuestDataId(quest), [&](bool success) { answers += success ? 'y' : 'n'; });
    };
    int32_t gold = Game.Player().Gold();
    claim("LevelUpHero");
    EXPECT_EQ(answers, "n");
    // The gold is there before any response. The repeated claim is refused meanwhile, so the
    // reward cannot be taken twice.
    claim("EnterDungeon");
    EXPECT_GE(Game.Player().Gold(), gold + 1500);                           // for a player of level 10 and above
    claim("EnterDungeon");
    EXPECT_EQ(answers, "nn");
    // Repeats the same setup and claim on the game it is handed, so it must not use the fixture's
    // own Quests.
    ExpectRepeatable(Game, [](TestGame& server) {
        Init(server);
        server.Metagame().DailyQuestEngine->ClaimDailyQuest(DailyQuestDataId("EnterDungeon"), [](bool) {});
    });

    Game.Told();
    DailyQuestClaimResponse response;
    response.DynamicEventPointsReward = {std::make_shared<Pb::Game::DynamicEventPointsReward>()};
    // The response brings the y of the accepted claim and opens the chest that Init put into the
    // reward, together with the event points from the response.
    Game.Do(response);
    EXPECT_EQ(answers, "nny");
    auto opened = Game.Last<OpenRewardChestEvent>();
    ASSERT_TRUE(opened);
    EXPECT_EQ(opened->BackScreen, ScreenType::DailyQuests);
    EXPECT_EQ(opened->DynamicEventPointsReward.size(), 1u);

    // Makes EnterDungeon claimable again. A claim goes from the quest to its reward id and on to
    // the reward; with either table empty it is refused and the quest stays completed.
    Init(Game);
    Game.Config().rewards.Clear();                                          // without a reward it stays as it is
    claim("EnterDungeon");
    Game.Config().dailyQuestRewards.Clear();
    claim("EnterDungeon");
    EXPECT_EQ(answers, "nnynn");
    EXPECT_EQ(Quests.GetDailyQuestStage(DailyQuestDataId("EnterDungeon")), DailyQuestStage::Completed);
}

TEST_F(DailyQuestTest, BoostsWaitForEachOther) {
    auto claim = [](TestGame& game) { game.Metagame().DailyQuestEngine->ClaimDailyBoost(DailyBoostDataId("Snack"), [](bool) {}); };
    // Two boosts in the batch, so that a second one is left to wait after the first is claimed.
    Game.Config().dailyQuestBatches[0].BoostIds.resize(2, DailyBoostDataId("Snack"));
    Init(Game);
    int32_t energy = Game.Player().Energy();
    claim(Game);
    EXPECT_EQ(Game.Player().Energy(), energy + 10);
    ExpectRepeatable(Game, claim);
    EXPECT_NE(Quests.TryGetCurrentDailyBoostData(), nullptr);
    // One second short of the four hours, so this claim changes nothing. One more millisecond
    // leaves 999, and the claim then goes through.
    Game.Clock.Pass(14'399);
    claim(Game);
    EXPECT_EQ(Game.Player().Energy(), energy + 10);
    Game.Clock.Now++;                                                       // less than a whole second is left
    claim(Game);
    EXPECT_EQ(Game.Player().Energy(), energy + 20);
    // Both boosts are used up, so there is no current one.
    EXPECT_EQ(Quests.TryGetCurrentDailyBoostData(), nullptr);
}

TEST_F(DailyQuestTest, DevelopersAdvanceQuests) {
    auto sent = [&] {
        std::string text;
        for (auto& state : Game.Requests.Last<C2S_DailyQuestCheatStates>().DailyQuestStates)
            text += Format("{0} {1} {2}, ", state->Id, state->Progression, state->Stage);
        return text;
    };
    Init(Game);
    // Advances only the first unfinished quest and stops at its goal: LevelUpHero goes from 1 to
    // 2, not to 6. The completed quest is sent along unchanged.
    Quests.CheatProgression(5);
    EXPECT_EQ(sent(), "EnterDungeon 3 Completed, LevelUpHero 2 Completed, ");
    // Advances the quests not yet completed by one each. The two without a state start from 0 and
    // are now part of the list, while the completed ones do not go beyond their goals.
    Quests.CheatProgressionAll(1);
    EXPECT_EQ(sent(), "EnterDungeon 3 Completed, LevelUpHero 2 Completed, OpenFreeChest 1 Completed, HonorSummon 1 Completed, ");
}

}

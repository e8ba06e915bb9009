/*
 * Plays the whole game from the login on, against a World that holds the login's data, the clock
 * and the requests sent to the server. What a test changes in World.Login has to be in place
 * before it waits for GameStartedEvent; later changes go to Game.Configs(). From then on a test
 * asks for something, polls for the event that tells the outcome, lets the game Rest and answers a
 * question by running one of its Calls. Sent() gives the requests of the listed types as letters,
 * a for the first type, in the order they went out.
 */
#include "core/type_name.h"
#include "engine/config/config.h"
#include "engine/config/dungeon_data.h"
#include "engine/config/globals.h"
#include "engine/config/monster_data.h"
#include "engine/messages/actions.h"
#include "engine/messages/battle_actions.h"
#include "engine/messages/game_events.h"
#include "engine/player/records.h"
#include "engine/rules/arena/pvp_engine.h"
#include "engine/rules/chests/inventory_engine.h"
#include "engine/rules/events/achievement_engine.h"
#include "engine/rules/heroes/hero_engine.h"
#include "engine/rules/heroes/party_engine.h"
#include "engine/rules/map/dungeon_engine.h"
#include "engine/rules/map/maze_engine.h"
#include "tests/support/game_run.h"
#include "tests/support/log_lines.h"

#include <gmock/gmock.h>

using namespace Qor;
using namespace Qor::Engine;

TEST_F(GameRun, GoesFromTheLoginThroughADungeon) {
    using namespace Pb::Messages;
    auto started = PollUntil<GameStartedEvent>();
    ASSERT_TRUE(started);
    EXPECT_EQ(started->PlayerName, "Veteran");
    EXPECT_EQ((Sent<C2S_InitProgression, C2S_GameStarted>()), "ab");
    Rest();
    int32_t number = Game.Player().GetRunningDungeonId(), energy = Game.Player().Energy(), experience = Game.Player().TotalExperience();

    auto& dungeon = Game.Configs().dungeons.At(DungeonId("dung3"));
    ASSERT_TRUE(Game.TryEnterDungeon(dungeon.Id));
    EXPECT_FALSE(Game.TryEnterDungeon(dungeon.Id));
    for (auto* text : {"Dungeon.NoReinforcement", "Dungeon.NoItems"}) {
        auto reminder = PollUntil<InfoEvent>();
        ASSERT_TRUE(reminder);
        EXPECT_EQ(reminder->NotificationId.StringValue(), text);
        Rest();
        reminder->Calls.at(0)();                                            // goes on all the same
    }
    auto finished = PollUntil<NormalDungeonFinishedEvent>();
    ASSERT_TRUE(finished);
    EXPECT_TRUE(finished->Won);
    EXPECT_EQ((Sent<C2S_DungeonEnterPayment, C2S_DungeonFinished>()), "ab");
    auto paid = World.Requests.Last<C2S_DungeonEnterPayment>();
    auto result = World.Requests.Last<C2S_DungeonFinished>();
    // Both requests carry the player's state as it stands after their step: the payment's shows
    // the energy spent, the finish's the experience gained and the next dungeon number.
    EXPECT_EQ(Pb::Read<Pb::Game::PlayerState>(paid.StateAfter.Get()).Energy, energy - dungeon.EnergyCost);
    auto after = Pb::Read<Pb::Game::PlayerState>(result.StateAfter.Get());
    EXPECT_EQ(after.TotalExperience, experience + dungeon.ExpGain);
    EXPECT_EQ(after.RunningDungeonId, number + 1);
    Rest();
    EXPECT_EQ(Game.BattleEngine(), nullptr);
    EXPECT_TRUE(Game.TryEnterDungeon(dungeon.Id));
}

TEST_F(GameRun, AVictoryStandsAlsoWhereItsChestIsUnknown) {
    ASSERT_TRUE(PollUntil<GameStartedEvent>());
    // No such chest is in the tables. The dungeon must still be won, with an empty chest as the
    // reward.
    Game.Configs().dungeons.At(DungeonId("dung3")).CommonChestId = ChestDataId("of tomorrow");
    Game.Configs().globals->ChestRarityChances = {0, 1000};                 // always a common one
    auto& own = Game.Player();
    auto win = [&] {
        Enter("dung3");
        auto finished = PollUntil<NormalDungeonFinishedEvent>();
        ASSERT_TRUE(finished && finished->Won);
        EXPECT_TRUE(finished->RewardChest.IsEmpty());
    };
    win();
    auto& chests = *Game.Metagame().InventoryEngine;
    // Fills up the places for timer chests, so that the second victory has none left for its own.
    while (own.HasFreeTimerChestSlot())
        own.GiveTimerChest(chests.CreateChest(own.IncrementAndGetRunningChestId(), ChestDataId("BattleCommon")), ChestSource::Dungeon, {});
    // Reading the number also uses one up. If the victory takes none, the next read gives number +
    // 1; a chest counted in between would make it number + 2.
    int32_t number = own.IncrementAndGetRunningChestId();
    win();
    EXPECT_EQ(own.IncrementAndGetRunningChestId(), number + 1) << "without a place nobody counts a chest";
}

TEST_F(GameRun, GoesOnWithoutWhatTheConfigurationLacks) {
    auto& config = *World.Login->Config;
    // Empties each table handed to it, one after the other. This happens before the start, so the
    // game begins without them.
    auto clear = [](auto&... tables) { (tables.clear(), ...); };
    clear(config.Mazes, config.Sections, config.MazeShopItems, config.DailyQuestBatches, config.DailyQuests, config.DailyRewardMonths,
          config.DailyRewards, config.Events, config.PortalEvents, config.GuildBossEvents, config.PvpSeasons, config.PvpLeagues,
          config.Achievements, config.VideoAds);
    for (auto& summon : config.Summon) summon->HighlightHeroIds.clear();
    LogLines log;
    ASSERT_TRUE(PollUntil<GameStartedEvent>());
    auto info = std::make_shared<PvPSeasonUpdatedAction>();
    // A season that the cleared tables cannot know, though the server calls it active.
    AddRecord(info->Seasons, &Pb::Game::PvPSeason::SeasonId, std::string("season of tomorrow")).Status = Pb::Game::PvPSeason::SeasonStatus::Active;
    Game.SendAction(info);
    // Three rounds a second apart give the rules time to stumble over the season, be it with a
    // request, a quit or a line in the log.
    for (int second = 0; second < 3; second++) {
        Rest();
        World.Clock.Pass(1);
    }
    EXPECT_EQ(World.Callbacks.Started.size(), 0u);                          // nobody asks for the end of that season
    EXPECT_EQ(World.Callbacks.Quits, 0);
    EXPECT_THAT(log, testing::IsEmpty());
}

TEST_F(GameRun, PassesThroughADay) {
    ASSERT_TRUE(PollUntil<GameStartedEvent>());
    Rest();
    std::map<std::string, int> told;
    for (int time = 0; time < 24 * 60 * 60; time += 15) {
        World.Clock.Pass(15);
        // Polls until the events have dried up. An event sets quiet back to 0 and the loop raises
        // it to 1 at once, so two empty polls in a row end the step after an event, and three
        // where none came.
        for (int quiet = 0; quiet < 3; quiet++)
            if (auto event = Poll()) told[TypeName(typeid(*event))]++, quiet = 0;
    }
    // The list is complete: an event of some other type, or one more of these, fails the test.
    EXPECT_THAT(told, testing::UnorderedElementsAre(                        // what comes once a day, each hour, each half hour, each five minutes
                          testing::Pair("AchievementRefreshDailyEvent", 1), testing::Pair("DailyRewardAvailableEvent", 1),
                          testing::Pair("ShopResetRefillPriceEvent", 1), testing::Pair("PlayerGuildBossEnergyChangedEvent", 24),
                          testing::Pair("PlayerPvPEnergyChangedEvent", 48), testing::Pair("PlayerEnergyChangedEvent", 288)));
}

// Who was killed in the moment of his first victory finds the way on open all the same.
TEST(Beginners, FindTheirNextDungeonOpen) {
    // TEST_F makes its fixture without arguments, but here each stage needs a game of its own, so
    // the fixture is derived and made by hand. TestBody must be there because testing::Test leaves
    // it abstract.
    struct Beginner : GameRun {
        explicit Beginner(TutorialStage stage) : GameRun("new", [stage](auto& player) { player.TutorialStage = NameOf(stage); }) {}
        void TestBody() override {}
    };
    for (auto stage : {TutorialStage::PlayerCreation, TutorialStage::SecondDungeon}) {
        Beginner player(stage);
        ASSERT_TRUE(player.PollUntil<GameStartedEvent>());
        player.Rest();
        EXPECT_EQ(player.Game.Metagame().DungeonEngine->GetDungeon(DungeonId("dung1"))->State, DungeonState::Open) << NameOf(stage);
    }
}

// The party carries its wounds from one dungeon of the maze to the next.
TEST_F(GameRun, GoesThroughTheMaze) {
    using namespace Pb::Messages;
    ASSERT_TRUE(PollUntil<GameStartedEvent>());
    Rest();
    auto& maze = *Game.Metagame().MazeEngine;
    auto& parties = *Game.Metagame().PartyEngine;
    ASSERT_TRUE(maze.ValidateOrStartMaze());
    parties.BeginPartyEdit(PartyType::Maze);
    for (auto* hero : {"h1", "h2", "h3", "h4", "h5"}) parties.TryAddToParty(PartyType::Maze, HeroId(hero));
    ASSERT_TRUE(parties.ConfirmParty(PartyType::Maze));
    Rest();

    int32_t points = Game.Player().MazePoints(), health = 0;
    for (auto* dungeon : {"maze1x1", "maze1x2"}) {
        ASSERT_TRUE(Game.TryEnterDungeon(maze.CurrentMazeDungeonId()));
        EXPECT_EQ(maze.CurrentMazeDungeonId(), DungeonId(dungeon));
        // From the second dungeon on health is above 0 and the party is locked already, so the
        // reminder about the lock is not waited for; the one about items comes both times.
        for (bool locked = health > 0; auto* text : {"Dungeon.NoItems", "Dungeon.MazePartyLock"}) {
            if (locked && text == std::string_view("Dungeon.MazePartyLock")) continue;
            auto reminder = PollUntil<InfoEvent>();
            ASSERT_TRUE(reminder);
            EXPECT_EQ(reminder->NotificationId.StringValue(), text);
            Rest();
            reminder->Calls.at(0)();
        }
        auto finished = PollUntil<MazeDungeonFinishedEvent>();
        ASSERT_TRUE(finished);
        ASSERT_TRUE(finished->Won);
        Rest();
        auto& party = maze.Parties().at(0);
        EXPECT_TRUE(party.Locked);
        EXPECT_EQ(party.Health, finished->PartyHealth);
        EXPECT_LE(party.Health, party.MaxHealth);
        // A health of 0 marks the first dungeon, with nothing to compare. After that the party
        // must not have healed on the way.
        EXPECT_TRUE(health == 0 || party.Health <= health);
        health = party.Health;
        // exchange stores the new points for the next round and returns the old ones, so each
        // victory must add some.
        EXPECT_GT(Game.Player().MazePoints(), std::exchange(points, Game.Player().MazePoints()));
    }
    EXPECT_EQ((Sent<C2S_MazeStartNew, C2S_ConfirmMazeParty, C2S_MazeDungeonEnter, C2S_MazeDungeonWin>()), "abcdcd");
}

// Bosses keep their wounds, and only those that somebody has reached have any.
TEST_F(GameRun, WhoFallsOnTheWayLeavesTheMazesBossesAsTheyWere) {
    using namespace Pb::Messages;
    // A copy of the first room goes to the end, so a room remains that the party, beaten before
    // it, does not reach.
    for (auto& dungeon : World.Login->Config->Dungeons)
        if (dungeon->Id == "maze1x1") dungeon->Rooms.push_back(dungeon->Rooms.at(0));
    ASSERT_TRUE(PollUntil<GameStartedEvent>());
    Rest();
    // A thousandfold strength and health see to it that the lone hero falls.
    for (auto& [id, monster] : Game.Configs().monsters) monster->AreaStrength *= 1000, monster->Health *= 1000;
    auto& maze = *Game.Metagame().MazeEngine;
    auto& parties = *Game.Metagame().PartyEngine;
    ASSERT_TRUE(maze.ValidateOrStartMaze());
    for (auto* hero : {"h1", "h2"}) {
        parties.BeginPartyEdit(PartyType::Maze);
        parties.TryAddToParty(PartyType::Maze, HeroId(hero));
        ASSERT_TRUE(parties.ConfirmParty(PartyType::Maze));
        auto before = Game.Player().GetMazeBossStates(maze.CurrentMazeSectionId());
        // An ASSERT that fails inside a called function leaves only that function; this wrapper
        // ends the test as well.
        ASSERT_NO_FATAL_FAILURE(Enter("maze1x1"));
        auto finished = PollUntil<MazeDungeonFinishedEvent>();
        ASSERT_TRUE(finished);
        ASSERT_FALSE(finished->BossStates.empty()) << "the result shows who waits there";
        MonsterDataId boss(finished->BossStates.front()->DataId.Get());
        EXPECT_TRUE(Game.Configs().monsters.Contains(boss)) << "also when newer rules lack the one that was saved";
        // The loss reports as many bosses as were saved before: one that the result shows but
        // nobody reached is not added.
        EXPECT_EQ(World.Requests.Last<C2S_MazeDungeonLoss>().BossStates.size(), before.size());
        EXPECT_EQ(Game.Player().GetMazeBossStates(maze.CurrentMazeSectionId()).size(), before.size());
        Rest();
        // Puts a saved boss without a DataId in place for the second hero's round, which has to
        // show a known monster all the same.
        Game.Player().SetMazeBossStates(maze.CurrentMazeSectionId(), {std::make_shared<Pb::Game::MazeMonsterState>()});
    }
}

// What the end of a run earns is told like all that happens in it, so that the client can hand it back.
TEST_F(GameRun, AWonDungeonCountsForAchievements) {
    AchievementDataId pathfinder("Dungeon01");
    auto& achievement = AddRecord(World.Login->AuthReply->State->Achievements, &Pb::Game::AchievementState::AchievementId, pathfinder);
    achievement.Stage = int32_t(AchievementStage::InProgress);
    ASSERT_TRUE(PollUntil<GameStartedEvent>());
    ASSERT_NO_FATAL_FAILURE(Enter("dung3"));
    auto step = PollUntil<AchievementProgressionEvent>();
    ASSERT_TRUE(step);
    // The event announces the step. The count moves when the client hands the event's fields back
    // here; it then stands at 1, and AchievementProgressedEvent confirms it.
    Game.Metagame().AchievementEngine->ProcessProgression(step->AchievementDataId, step->Increase, step->Source, step->Action, {});
    ASSERT_TRUE(PollUntil<AchievementProgressedEvent>());
    EXPECT_EQ(Game.Player().GetAchievementProgression(pathfinder), 1);
    Rest();
    EXPECT_EQ(Game.BattleEngine(), nullptr);
}

// A player whose experience is so near the mark that one more dungeon won opens the arena.
struct NewAtTheArena : GameRun {                                            // after the next victory
    NewAtTheArena() : GameRun("apprentice", [](auto& player) { player.Rank = 7, player.Experience = 10'000; }) {}
};

TEST_F(NewAtTheArena, HisFirstPartyDefendsHimAtOnce) {
    Enter("dung3");
    ASSERT_TRUE(PollUntil<NormalDungeonFinishedEvent>());
    Rest();
    ASSERT_TRUE(Game.Metagame().PvPEngine->PvPUnlocked());
    EXPECT_TRUE(Game.TryEnterDungeon(DungeonId("dung3")));
}

// No other maze stands in for the one that has ended.
TEST_F(GameRun, AMazeMayEndWhileItIsPlayed) {
    using namespace Pb::Messages;
    auto& record = *World.Login->Config->Mazes.at(0);
    record.Id = "maze7";
    // 86,400,000 milliseconds make one day. Pass() below counts in seconds, so its 86'401 go at
    // least one second beyond the end.
    record.EndDateMs = World.Clock.Now + 86'400'000;
    ASSERT_TRUE(PollUntil<GameStartedEvent>());
    Rest();
    auto& maze = *Game.Metagame().MazeEngine;
    ASSERT_TRUE(maze.ValidateOrStartMaze());
    Game.Metagame().PartyEngine->BeginPartyEdit(PartyType::Maze);
    Game.Metagame().PartyEngine->TryAddToParty(PartyType::Maze, HeroId("h1"));
    ASSERT_TRUE(Game.Metagame().PartyEngine->ConfirmParty(PartyType::Maze));
    Rest();

    ASSERT_TRUE(Game.TryEnterDungeon(DungeonId("maze1x1")));                // a reminder stays open
    auto reminder = PollUntil<InfoEvent>();
    ASSERT_TRUE(reminder);
    ASSERT_NO_FATAL_FAILURE(Enter("maze1x1"));
    World.Clock.Pass(86'401);
    auto flee = std::make_shared<GiveUpDungeonAction>();
    flee->RoomIndex = 1;
    Game.BattleEngine()->SendAction(flee);
    auto finished = PollUntil<MazeDungeonFinishedEvent>();
    ASSERT_TRUE(finished);
    EXPECT_TRUE(finished->GiveUp);
    EXPECT_EQ(World.Requests.Last<C2S_MazeDungeonEnd>().MazeId, "maze7");
    EXPECT_EQ(Game.Metagame().HeroEngine->GetHeroRecommendedStatus(HeroId("h1"), DungeonId("maze1x1")), HeroRecommended::Neutral);
    Rest();

    // The old reminder is answered with yes after the end. Further questions, known by their two
    // Calls, get a yes too, until the game says that the maze is ending or over. The count below
    // shows that no second entry was sent.
    reminder->Calls.at(0)();
    for (std::shared_ptr<InfoEvent> info; !info || info->NotificationId != NotificationDataId("Maze.EndingOrEnded");) {
        ASSERT_TRUE(info = PollUntil<InfoEvent>());
        if (info->Calls.size() == 2) info->Calls[0]();
    }
    EXPECT_EQ(World.Requests.Of<C2S_MazeDungeonEnter>().size(), 1u);
}

TEST_F(GameRun, WithoutAPackOfEnergyTheShopHelps) {
    std::erase_if(World.Login->Config->Products, [](auto& product) { return product->Group == "BossEnergy"; });
    ASSERT_TRUE(PollUntil<GameStartedEvent>());
    Rest();
    // With no energy left for the titan and no pack of it on sale, the way out of the refusal is
    // the shop.
    Game.Player().TryConsumeGuildBossEnergy(Game.Player().GuildBossEnergy(), TrackingSource::battle, "");
    ASSERT_TRUE(Game.TryEnterDungeon(DungeonId("titan")));
    auto refusal = PollUntil<InfoEvent>();
    // Says yes to the reminders that come before the refusal; a poll without an event ends the
    // loop, and the ASSERT below reports it.
    while (refusal && refusal->NotificationId != NotificationDataId("GuildBossEnergyRequired")) {
        Rest();
        refusal->Calls.at(0)();
        refusal = PollUntil<InfoEvent>();
    }
    ASSERT_TRUE(refusal);
    refusal->Calls.at(0)();
    EXPECT_TRUE(PollUntil<GoToShopEvent>());
}

TEST_F(GameRun, ATitanWhoHasGoneIsNotPaidFor) {
    auto& titans = World.Login->Config->GuildBossEvents;
    // One titan is left, so no other can take its place when it goes at 12:01:00.
    std::erase_if(titans, [&](auto& titan) { return titan != titans.front(); });
    titans.front()->StartDate = "2000-01-01 00:00:00";
    titans.front()->EndDate = "2026-01-01 12:01:00";
    ASSERT_TRUE(PollUntil<GameStartedEvent>());
    Rest();
    ASSERT_TRUE(Game.TryEnterDungeon(DungeonId("titan")));
    auto reminder = PollUntil<InfoEvent>();
    ASSERT_TRUE(reminder);
    // The titan goes while the reminder is open, so the yes has to be checked against the time
    // anew.
    World.Clock.Pass(61);
    Rest();
    reminder->Calls.at(0)();
    auto refusal = PollUntil<InfoEvent>();
    ASSERT_TRUE(refusal);
    EXPECT_EQ(refusal->NotificationId, NotificationDataId("GuildBoss.Hiding"));
    EXPECT_EQ(Sent<Pb::Messages::C2S_GuildBossDungeonEnterPayment>(), "");
}

TEST_F(GameRun, ADungeonWithoutRoomsIsNotPaidFor) {
    for (auto& dungeon : World.Login->Config->Dungeons)
        if (dungeon->Id == "dung3") dungeon->Rooms.clear();
    ASSERT_TRUE(PollUntil<GameStartedEvent>());
    Rest();
    ASSERT_TRUE(Game.TryEnterDungeon(DungeonId("dung3")));
    // TryEnterDungeon still accepts the dungeon. The missing rooms come to light as the run is
    // polled, and that must be before the payment, or the player would lose energy for nothing.
    EXPECT_THROW(PollUntil<NormalDungeonFinishedEvent>(), std::invalid_argument);
    EXPECT_EQ(Sent<Pb::Messages::C2S_DungeonEnterPayment>(), "");
}

#include "engine/config/config.h"
#include "engine/config/dungeon_data.h"
#include "engine/foundation/game_events.h"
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
    EXPECT_EQ(Pb::Read<Pb::Game::PlayerState>(paid.StateAfter.Get()).Energy, energy - dungeon.EnergyCost);
    auto after = Pb::Read<Pb::Game::PlayerState>(result.StateAfter.Get());
    EXPECT_EQ(after.TotalExperience, experience + dungeon.ExpGain);
    EXPECT_EQ(after.RunningDungeonId, number + 1);
    Rest();
    EXPECT_EQ(Game.BattleEngine(), nullptr);
    EXPECT_TRUE(Game.TryEnterDungeon(dungeon.Id));
}

TEST_F(GameRun, GoesOnWithoutWhatTheConfigurationLacks) {
    auto& config = *World.Login->Config;
    auto clear = [](auto&... tables) { (tables.clear(), ...); };
    clear(config.Mazes, config.Sections, config.MazeShopItems, config.DailyQuestBatches, config.DailyQuests, config.DailyRewardMonths,
          config.DailyRewards, config.Events, config.PortalEvents, config.GuildBossEvents, config.PvpSeasons, config.PvpLeagues,
          config.Achievements, config.VideoAds);
    for (auto& summon : config.Summon) summon->HighlightHeroIds.clear();
    LogLines log;
    ASSERT_TRUE(PollUntil<GameStartedEvent>());
    for (int second = 0; second < 3; second++) {
        Rest();
        World.Clock.Pass(1);
    }
    EXPECT_EQ(World.Callbacks.Quits, 0);
    EXPECT_THAT(log, testing::IsEmpty());
}

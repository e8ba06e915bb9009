/*
 * Checks what watching video ads brings: gems from the main menu, faster or fuller chests and
 * another hero from a dungeon. The tests claim through the engine and then compare the player, the
 * events and the requests that were sent. Claims that must be repeatable are written as functions
 * of a game, so that ExpectRepeatable can run them on a game of its choice. The tests move the
 * clock themselves: Pass takes seconds, Now holds milliseconds.
 */
#include "engine/config/config.h"
#include "engine/config/globals.h"
#include "engine/config/quest_data.h"
#include "engine/config/reward_data.h"
#include "engine/foundation/clock.h"
#include "engine/messages/game_events.h"
#include "engine/player/chest.h"
#include "engine/rules/chests/inventory_engine.h"
#include "engine/rules/options/video_ad_engine.h"
#include "tests/support/log_lines.h"
#include "tests/support/replay.h"

#include <gmock/gmock.h>

using namespace Qor;
using namespace Qor::Engine;
using namespace Qor::Pb::Messages;

namespace {

struct VideoAdTest : testing::Test {
    TestGame Game;
    VideoAdEngine& Ads = *Game.Metagame().VideoAdEngine;
    const std::string MainMenu = "Main_Menu"; // an hour between views, three a day
    VideoAdTest() { Game.Told(); }
};

TEST_F(VideoAdTest, GiveGemsThatWereSettledBefore) {
    auto claim = [&](TestGame& game) {
        auto& ads = *game.Metagame().VideoAdEngine;
        ads.VideoAdMainMenuRewardClaim(MainMenu, *ads.VideoAdReward(MainMenu));
    };
    // Both numbers are read before the claim, because the gems that are given must be those that
    // were shown, even 100 seconds later.
    int32_t gems = Game.Player().Gems(), promised = Ads.VideoAdReward(MainMenu)->Gems;
    EXPECT_TRUE(promised >= 1 && promised < 6);
    Game.Clock.Pass(100);
    claim(Game);
    EXPECT_EQ(Game.Player().Gems(), gems + promised);
    Game.Settle();
    EXPECT_EQ(Game.Last<VideoAdRewardedEvent>()->GemsRewarded, promised);
    ExpectRepeatable(Game, claim);
}

TEST_F(VideoAdTest, RestBetweenViewsAndDays) {
    Ads.VideoAdResetCappedViewCounts();
    EXPECT_EQ(Game.Requests.Of<C2S_VideoAdResetViews>().size(), 3u); // never reset before
    ExpectRepeatable(
        Game, [](TestGame& server) { server.Metagame().VideoAdEngine->VideoAdResetCappedViewCounts(); }, 2);
    // After the first and the second claim an hour's wait begins. One millisecond later it shows
    // as 3599, because parts of a second are dropped. The third claim uses up the day: it comes
    // two hours after midnight, so the wait is 24 - 2 = 22 hours.
    for (int32_t left : {2, 1, 0}) {
        EXPECT_EQ(Ads.VideoAdSecondsUntilNextView(MainMenu), 0);
        Ads.VideoAdMainMenuRewardClaim(MainMenu, {});
        EXPECT_EQ(Ads.VideoAdAvailableViews(MainMenu), left);
        Game.Clock.Now += 1;
        EXPECT_EQ(Ads.VideoAdSecondsUntilNextView(MainMenu), left > 0 ? 3599 : 22 * 3600 - 1);
        // Together with the 1 above this makes 3,600,000 milliseconds, exactly the hour, so the
        // next round starts without a wait.
        Game.Clock.Now += 3'599'999;
    }
    Game.Requests.All.clear();
    // Midnight itself still belongs to the old day; the reset comes one millisecond later.
    Game.Clock.Now = ParseDate("2026-01-02");
    Ads.VideoAdResetCappedViewCounts();
    EXPECT_TRUE(Game.Requests.All.empty());
    Game.Clock.Now++;
    Ads.VideoAdResetCappedViewCounts();
    EXPECT_EQ(Game.Requests.Of<C2S_VideoAdResetViews>().size(), 3u);
    EXPECT_EQ(Ads.VideoAdSecondsUntilNextView(MainMenu), 0);

    auto& ad = Game.Config().videoAds.At(MainMenu);
    // A timer runs from the last reset and includes its end: 2 hours are 7200 seconds, so 7199 are
    // too few and one more is enough. Only one request follows, as the other two ads still go by
    // the day.
    ad.CappingResetType = VideoAdResetType::Timer;
    ad.CappingResetHours = 2;
    Game.Requests.All.clear();
    Game.Clock.Pass(7199);
    Ads.VideoAdResetCappedViewCounts();
    EXPECT_TRUE(Game.Requests.All.empty());
    Game.Clock.Pass(1);
    Ads.VideoAdResetCappedViewCounts();
    EXPECT_EQ(Game.Requests.All.size(), 1u);
    EXPECT_FALSE(Ads.VideoAdActive("nowhere"));
    Game.Config().globals->VideoAdEnabled = false;
    // With ads switched off there is no next view, which is told as the largest int32_t.
    EXPECT_EQ(Ads.VideoAdSecondsUntilNextView(MainMenu), INT32_MAX);
    EXPECT_FALSE(Ads.VideoAdActive(MainMenu));
}

TEST_F(VideoAdTest, HelpWithChests) {
    auto& inventory = *Game.Metagame().InventoryEngine;
    auto id = inventory.CreateChest(77, ChestDataId("BattleCommon"));
    Game.Player().GiveTimerChest(id, ChestSource::Dungeon, {});
    // id is what the game calls the chest, while the requests carry 77, the number it was created
    // with.
    auto speedUp = [&](TestGame& game) { game.Metagame().VideoAdEngine->VideoAdChestSpeedupClaim("Chest_Speedup", id); };
    LogLines log;
    // The chest is still locked, so the claim ends with a log line and before anything is sent.
    speedUp(Game);
    EXPECT_TRUE(Game.Requests.All.empty());
    EXPECT_THAT(log, testing::ElementsAre("Tried to speedup chest with ads but chest status was not unlocking Locked"));
    auto& chest = inventory.GetChest(id);
    chest.BeginUnlock();
    int64_t wait = inventory.GetTimeUntilChestUnlock(id);
    speedUp(Game);
    // One view takes 1800 seconds, half an hour, off the wait.
    EXPECT_EQ(inventory.GetTimeUntilChestUnlock(id), wait - 1800);
    EXPECT_EQ(Game.Requests.Last<C2S_VideoAdChestSpeedupClaim>().ChestId, 77);
    ExpectRepeatable(Game, speedUp);

    // The boost is worked out from the content of the chest, half of its Gold, so the content has
    // to exist first.
    inventory.GenerateChestContent(chest);
    Ads.VideoAdChestBoostClaim("Chest_Extra_Reward", id);
    Game.Settle();
    EXPECT_EQ(Game.Last<VideoAdRewardedEvent>()->BoostedChestRewards->Gold, chest.Gold / 2);
    EXPECT_EQ(Game.Requests.Last<C2S_VideoAdChestBoostClaim>().ChestId, 77);
}

TEST_F(VideoAdTest, BringAnotherHeroFromADungeon) {
    auto claim = [](TestGame& game) {
        game.Metagame().VideoAdEngine->VideoAdDungeonBoostClaim("Dungeon_Extra_Card", DungeonId("goldrush1"));
    };
    int32_t run = Game.Player().GetRunningDungeonId();
    claim(Game);
    Game.Settle();
    EXPECT_EQ(Game.Player().GetRunningDungeonId(), run + 1);
    EXPECT_FALSE(Game.Last<VideoAdRewardedEvent>()->BoostedDungeonReward.IsEmpty());
    ExpectRepeatable(Game, claim);
    for (auto dungeon : {"nowhere", "titan"}) {
        Game.Config().globals->VideoAdDungeonHeroChances = {1000};
        Ads.VideoAdDungeonBoostClaim("Dungeon_Extra_Card", DungeonId(dungeon));
        // Neither dungeon leads to a claim, so the count stays at the one request from above.
        EXPECT_EQ(Game.Requests.All.size(), 1u) << dungeon;
    }
}

}

/*
 * Plays the offers that are paid for by watching a video, gems and one more hero, without any
 * video. The fixture puts its own function in place of the advert service's Show, which merely
 * keeps the callback in Answer. A test calls Answer itself when it wants the video to end, with
 * the result it wants, and then looks at the player's gems and heroes and at what can be tapped.
 */
#include "client/screens/map/dungeon_reward.h"
#include "client/shell/advert_service.h"
#include "engine/battle/dungeon_rewards.h"
#include "engine/config/config.h"
#include "engine/config/dungeon_data.h"
#include "engine/messages/game_events.h"
#include "engine/player/hero_collection.h"
#include "engine/player/player.h"
#include "engine/rules/map/dungeon_engine.h"
#include "tests/support/played_battle.h"

#include <gmock/gmock.h>

using namespace Qor::Client;
using namespace Qor::Engine;
using namespace testing;

struct Videos : PlayedBattle {
    std::function<void(AdvertResult)> Answer;                               // of the video that is on
    Videos() : PlayedBattle("champion") {
        Stage.World.The<AdvertService>().Show = [this](auto&, auto&, auto answer) { Answer = answer; };
    }
    // Leads from the offer through its question to the video and stops there. The test has to call
    // Answer afterwards to let the video end.
    void Watch() {
        Stage.Tap("VideoAd");
        Stage.Run(1);
        Stage.Tap("YesButton");
        Stage.Run(0.5);
        ASSERT_TRUE(Answer);
    }
    // Makes the event of a finished run by hand instead of playing one. The run is won and may be
    // boosted, but its rewards are empty, so a hero who turns up later can only come from the
    // video.
    void ShowResult(const std::string& dungeon) {
        auto run = std::make_shared<NormalDungeonFinishedEvent>();
        run->DungeonId = DungeonId(dungeon);
        run->Won = run->AdBoostAvailable = true;
        run->DungeonRewards = std::make_shared<DungeonRewards>();
        Meta().DungeonReward->ShowDungeonRewards(run);
    }
};

TEST_F(Videos, GemsComeOnlyForOneSeenToItsEnd) {
    Begin();
    Stage.Run(1.5);
    int32_t gems = Game.Player().Gems();
    Watch();
    Answer(AdvertResult::Skipped);
    Stage.Run(1);
    EXPECT_EQ(Game.Player().Gems(), gems);
    Watch();
    Answer(AdvertResult::Finished);
    Stage.Run(1);
    EXPECT_EQ(Game.Player().Gems(), gems);                                  // with the confirmation
    Stage.Tap("OkButton");
    Stage.Run(1);
    EXPECT_GT(Game.Player().Gems(), gems);
}

TEST_F(Videos, AFilmBringsOneMoreHero) {
    Begin();
    ShowResult("dung3");
    Stage.Run(5);
    auto possible = Stage.World.Root.Search("MultiRewardCard/HeroCard")->Children();
    EXPECT_TRUE(std::ranges::any_of(possible, [](auto& hero) { return hero->Active(); })) << "who it may be";
    Hub->NotificationHandler->Send(NotificationDataId("NotEnoughGems"));
    Stage.Run(35);                                                          // the offer waits behind it
    // Closes the dialog sent above, so that the next tap reaches the card beneath it.
    Stage.PressBack();
    Stage.Run(0.5);
    // Counted just before the offer is taken, so the one hero more belongs to the video.
    size_t heroes = Game.Player().HeroCollection().CollectedHeroes().size();
    Stage.Tap("ExtraCard/Button");
    ASSERT_TRUE(Answer);
    Answer(AdvertResult::Finished);
    Stage.Run(1);
    EXPECT_EQ(Game.Player().HeroCollection().CollectedHeroes().size(), heroes + 1);
    EXPECT_TRUE(Stage.World.Root.Search("RewardCard/PortraitImage")->Active());
    EXPECT_TRUE(CanTap("DungeonReward/SellButton")) << "though the run has caught nobody";
}

TEST_F(Videos, NoFilmIsOfferedWhereNobodyWouldCome) {
    Begin();
    auto& rules = Game.Metagame();
    // True for a dungeon that exists and lists heroes to drop, but whose random pick yields none
    // with the noise of this player. An empty list alone would not do, as the pick is what is
    // tested.
    auto bringsNobody = [&](auto& entry) {
        auto& id = entry.first;
        auto noise = rules.NewPlayerNoise()[id][Game.Player().GetRunningDungeonId()];
        return rules.DungeonEngine->TryGetDungeon(id) && !rules.DungeonEngine->GetAllHeroDropsInDungeon(id).empty() &&
               !rules.DungeonEngine->TryGetRandomHeroDropInDungeon(id, noise);
    };
    auto dungeon = std::ranges::find_if(Game.Configs().dungeons, bringsNobody);
    // The dungeon is searched for in the configuration and not named, so the test stops here if
    // there is no such dungeon.
    ASSERT_NE(dungeon, Game.Configs().dungeons.end());
    ShowResult(dungeon->first.StringValue());
    Stage.Run(5);
    EXPECT_FALSE(CanTap("ExtraCard/Button"));
}

TEST_F(Videos, WhereNobodyShowsFilmsAQuestionStandsForThem) {
    AskInsteadOfAdverts(Stage.World);
    Begin();
    Stage.Run(1.5);
    int32_t gems = Game.Player().Gems();
    // The first YesButton accepts the offer as in Watch, the second answers the question that
    // stands in for the film, and OkButton confirms the gems.
    for (auto* answer : {"VideoAd", "YesButton", "YesButton", "OkButton"}) {
        Stage.Tap(answer);
        Stage.Run(1);
    }
    EXPECT_GT(Game.Player().Gems(), gems);
    Stage.Tap("VideoAd");                                                   // nothing lies in front of it any more
    EXPECT_THAT(Stage.Log.Take(), IsEmpty());
}

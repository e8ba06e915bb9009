#include "client/screens/map/dungeon_reward.h"
#include "client/shell/advert_service.h"
#include "engine/foundation/dungeon_rewards.h"
#include "engine/foundation/game_events.h"
#include "engine/player/hero_collection.h"
#include "engine/player/player.h"
#include "tests/support/played_battle.h"

#include <gmock/gmock.h>

using namespace Qor::Client;
using namespace testing;

struct Videos : PlayedBattle {
    std::function<void(AdvertResult)> Answer;                               // of the video that is on
    Videos() : PlayedBattle("champion") {
        Stage.World.The<AdvertService>().Show = [this](auto&, auto&, auto answer) { Answer = answer; };
    }
    void Watch() {
        Stage.Tap("VideoAd");
        Stage.Run(1);
        Stage.Tap("YesButton");
        Stage.Run(0.5);
        ASSERT_TRUE(Answer);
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
    auto run = std::make_shared<Qor::Engine::NormalDungeonFinishedEvent>();
    run->DungeonId = Qor::Engine::DungeonId("dung3");
    run->Won = run->AdBoostAvailable = true;
    run->DungeonRewards = std::make_shared<Qor::Engine::DungeonRewards>();
    Meta().DungeonReward->ShowDungeonRewards(run);
    Stage.Run(5);
    EXPECT_TRUE(std::ranges::any_of(Stage.World.Root.Search("MultiRewardCard/HeroCard")->Children(), [](auto& hero) { return hero->Active(); })) << "who it may be";
    size_t heroes = Game.Player().HeroCollection().CollectedHeroes().size();
    Stage.Tap("ExtraCard/Button");
    ASSERT_TRUE(Answer);
    Answer(AdvertResult::Finished);
    Stage.Run(1);
    EXPECT_EQ(Game.Player().HeroCollection().CollectedHeroes().size(), heroes + 1);
    EXPECT_TRUE(Stage.World.Root.Search("RewardCard/PortraitImage")->Active());
}

TEST_F(Videos, WhereNobodyShowsFilmsAQuestionStandsForThem) {
    AskInsteadOfAdverts(Stage.World);
    Begin();
    Stage.Run(1.5);
    int32_t gems = Game.Player().Gems();
    for (auto* answer : {"VideoAd", "YesButton", "YesButton", "OkButton"}) {
        Stage.Tap(answer);
        Stage.Run(1);
    }
    EXPECT_GT(Game.Player().Gems(), gems);
    Stage.Tap("VideoAd");                                                   // nothing lies in front of it any more
    EXPECT_THAT(Stage.Log.Take(), IsEmpty());
}

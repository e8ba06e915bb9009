#include "client/shell/advert_service.h"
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

/*
 * Plays one whole evening through the interface: from the hub over the map into a battle, and home
 * again by way of the reward. Each tap is followed by a wait, because screens and windows need
 * time to open. Fight makes moves until the battle is over, checking on the way that the heroes
 * can be touched.
 */
#include "client/battle/battle_hero.h"
#include "tests/support/played_battle.h"

#include <gmock/gmock.h>

using namespace Qor::Engine;
using namespace testing;

namespace {

struct Evening : PlayedBattle {
    void Reach(ScreenType screen) {
        auto isThere = [&] { return Hub->ScreenHandler->CurrentScreen() == screen && !Hub->ScreenHandler->ScreenChangeInProgress(); };
        // An ASSERT leaves only this helper, so the test itself goes on after a failure; the
        // message tells which screen it was stuck on.
        ASSERT_TRUE(Stage.RunUntil(isThere, 20)) << Qor::NameOf(Hub->ScreenHandler->CurrentScreen()) << "; " << State();
        Stage.Run(0.3);
    }
    void TouchHeroes() {                                                    // whatever shines around the others
        for (auto& hero : Game.BattleEngine()->Heroes()) EXPECT_TRUE(Stage.IsWithinReach(Hub->BattleClient->Hero(hero).Owner())) << hero.StringValue();
    }
    void Fight() {                                                          // to the end, whatever comes
        // The limit keeps a battle without an end from hanging the test. Reaching it is no failure
        // here, but the reward screen then fails to appear.
        for (int moves = 0; moves < 300; moves++) {
            ASSERT_TRUE(Stage.RunUntil([&] { return CanMove() || IsOver(); }, 30)) << State();
            if (IsOver()) return;
            if (CanTap("HitButton")) {
                Stage.Run(1);                                               // until the cards' lights have reached them
                TouchHeroes();
            }
            TapMove();
            Stage.Frame();
        }
    }
};

}

TEST_F(Evening, LeadsFromTheHubThroughABattleAndBack) {
    Begin();
    Stage.Tap("StoryButton");
    Reach(ScreenType::Map);
    Stage.Tap("area1");
    Stage.Run(0.5);
    Stage.Tap("Map/DungeonSelector/DungeonListItem");
    Stage.Run(0.5);
    Stage.Tap("Map/DungeonSelector/GoButton");
    Reach(ScreenType::Reinforcements);
    Stage.Tap("Reinforcements/QuestButton");
    // The result is ignored on purpose: the wait ends with a first move or a question, and the
    // loop below answers as many questions as come.
    Stage.RunUntil([&] { return CanMove() || CanTap("YesButton"); }, 20);
    while (CanTap("YesButton")) {
        Stage.Tap("YesButton");
        Stage.Run(0.5);
    }
    EXPECT_EQ(Game.BattleEngine()->Heroes().size(), 6u);                    // with the borrowed one
    TouchHeroes();
    Fight();
    Stage.Run(1);
    Reach(ScreenType::DungeonReward);
    Stage.Run(5);
    Stage.Tap("DungeonReward/HomeButton");
    Stage.Run(3);
    EXPECT_THAT(Stage.Log.Take(), IsEmpty());
}

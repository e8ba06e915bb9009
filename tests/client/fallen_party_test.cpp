#include "engine/config/config.h"
#include "engine/config/monster_data.h"
#include "engine/player/player.h"
#include "tests/support/played_battle.h"

#include <gmock/gmock.h>

using namespace Qor;
using namespace Qor::Engine;

namespace {

// Monsters fell the party of somebody without gems.
struct FallenParty : PlayedBattle {
    void Fall() {
        Begin();
        OpenStore();
        Game.Player().TryConsumeGems(Game.Player().Gems(), {});
        for (auto& [id, monster] : Game.Configs().monsters) monster->AreaStrength *= 1000, monster->Health *= 1000;
        Enter("dung3");
        while (!IsAsked() && !HasFailure()) {
            TapMove();
            Stage.RunUntil([&] { return CanMove() || IsAsked(); }, 30);
        }
    }
    bool IsAsked() const { return CanTap("Dungeon.Death/UseCurrencyButton"); }
    void Answer(const char* button) {
        ASSERT_TRUE(Stage.RunUntil([&] { return CanTap(button); }, 5)) << button;
        Stage.Run(0.5);
        Stage.Tap(button);
        Stage.Run(0.5);
    }
};

}

TEST_F(FallenParty, IsAskedAgainUntilThePlayerHasDecided) {
    Fall();
    Answer("Dungeon.Death/UseCurrencyButton");
    Answer("NotEnoughGemsBattle/NoButton");
    Answer("Dungeon.Death/UseCurrencyButton");
    Answer("NotEnoughGemsBattle/ProductItem/WantedCard");
    World.Store.Fail(World.Store.Wanted.at(0), PurchaseError::UserCanceled);
    Answer("Notifications/OkButton");
    Answer("Dungeon.Death/UseCurrencyButton");
    Answer("NotEnoughGemsBattle/ProductItem/WantedCard");
    World.Store.Complete(World.Store.Wanted.at(1));
    EXPECT_TRUE(Stage.RunUntil([&] { return CanMove(); }, 10)) << State();
}

TEST_F(FallenParty, CanBeGivenUpInTheMenu) {
    Fall();
    Answer("Dungeon.Death/UseCurrencyButton");
    Stage.World.Root.Search("NotEnoughGemsBattle")->Destroy();             // whatever has become of the question
    Answer("MenuButton/Button");
    Answer("Settings/HomeButton");
    Answer("Notifications/YesButton");
    EXPECT_TRUE(Stage.RunUntil([&] { return IsOver(); }, 10)) << State();
    EXPECT_EQ(Hub->ScreenHandler->CurrentScreen(), ScreenType::MainMenuNavigation);
}

#include "engine/player/player.h"
#include "engine/player/rune.h"
#include "tests/support/played_battle.h"

#include <gmock/gmock.h>

using namespace Qor::Engine;
using namespace testing;

struct WorkshopTest : PlayedBattle {
    WorkshopTest() : PlayedBattle("champion") {}
    void Open(const std::string& tab) {
        Begin();
        Touch("TinkererButton");
        Touch("Tinkerer/TabManager/" + tab);
    }
    void Touch(std::string_view name, double seconds = 0.6) {
        Stage.Tap(name);
        Stage.Run(seconds);
    }
};

TEST_F(WorkshopTest, AScrollIsMadeOfOthers) {
    Open("Scrolls");
    int32_t royal = Game.Player().GetScrollCount(ScrollType::Royal, Elements::Fire), skill = Game.Player().GetScrollCount(ScrollType::Skill, Elements::Fire);
    Touch("ScrollsList/CraftButton");
    EXPECT_EQ(Game.Player().GetScrollCount(ScrollType::Royal, Elements::Fire), royal + 1);
    EXPECT_EQ(Game.Player().GetScrollCount(ScrollType::Skill, Elements::Fire), skill - 4);
    EXPECT_EQ(Stage.TextOf("CraftResult/Rarity"), "Epic");
    Touch("CraftResult/Dismiss");
    EXPECT_TRUE(CanTap("ScrollsList/CraftButton"));
}

// Whatever the tries bring: the rune stays in the works until the player keeps it, also when he leaves the workshop meanwhile.
TEST_F(WorkshopTest, ARuneIsMadeTunedAndKept) {
    Open("Runes");
    Touch("RunesTab/RuneSetList/SetName");
    size_t owned = Game.Player().Runes().size();
    Touch("CraftRuneButton", 1);
    ASSERT_EQ(Game.Player().Runes().size(), owned + 1);
    auto rune = Game.Player().Runes().back();

    int32_t gems = Game.Player().Gems();
    Touch("TuneButton", 0.5);
    EXPECT_EQ(Game.Player().GetRuneCraftingState(rune->Id())->TimesTuned, 1);
    Touch("TuneButton", 0.5);                                               // too early: the first result is still to come
    EXPECT_EQ(Game.Player().Gems(), gems - 10);
    Stage.Run(5);

    Stage.PressBack();
    Stage.Run(0.5);
    EXPECT_FALSE(Hub->ScreenHandler->IsWindowOpen(ScreenType::Tinkerer));
    Touch("TinkererButton");
    Touch("Tinkerer/TabManager/Runes");
    Touch("RunesTab/InventoryButton");
    EXPECT_FALSE(CanTap("AcceptButton"));
    while (!CanTap("AcceptButton")) FAIL() << "not yet";
}

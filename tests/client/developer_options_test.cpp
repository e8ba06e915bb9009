/*
 * Drives the developer options window by taps, on top of a played battle. The fixture switches the
 * options on through a configuration override that lasts as long as the test. A test calls Begin,
 * opens the window from a battle's menu or from the settings button, and presses an option by its
 * visible text. The outcome is then read from the battle's effects, the world's objects, the
 * player's gold or the log.
 */
#include "client/battle/battle_screen_view.h"
#include "engine/foundation/overrides.h"
#include "engine/player/player.h"
#include "tests/support/played_battle.h"

#include <gmock/gmock.h>

using namespace Qor::Engine;
using namespace testing;

struct DeveloperOptionsScreen : PlayedBattle {
    DeveloperOptionsScreen() { ConfigurationOverride::Load(R"({"FeatureFlags": "DeveloperOptions"})"); }
    ~DeveloperOptionsScreen() override { ConfigurationOverride::Load("{}"); }
    // The button that leads to the menu differs between a battle and the main menu, so the caller
    // names it. The second after each tap lets the window appear before the next tap looks for
    // something in it.
    void Open(const char* settings) {
        Stage.Tap(settings);
        Stage.Run(1);
        Stage.Tap("OptionsButton");
        Stage.Run(1);
    }
    // The input is typed before the click, so that it is there when the option runs. A text that
    // matches no row presses nothing and reports nothing; a misspelt option shows only in the
    // expectations that follow.
    void Press(std::string_view option, const std::string& input = "") {
        for (auto& row : Stage.At("Options/Buttons/Content").Children()) {
            if (row->Search("Text")->Get<Qor::Platform::Text>()->GetText() != option) continue;
            row->Search("Typed")->Get<Qor::Platform::Text>()->SetText(input);
            row->Search("Button")->Get<Qor::Platform::Button>()->Click();
        }
    }
};

TEST_F(DeveloperOptionsScreen, ShowAnEffectInABattle) {
    Begin();
    Enter("dung1");
    Open("MenuButton/Button");
    auto& effects = *Hub->BattleClient->Screen().SpecialAbilityEffects;
    Press("Show an effect", "StrikeCast,FireHit");
    EXPECT_TRUE(Stage.RunUntil([&] { return bool(effects.Search("SkillName")); }, 2));
}

TEST_F(DeveloperOptionsScreen, WalkThroughADungeonWithoutABattle) {
    Begin();
    Open("SettingsButton");
    Press("Walk through a dungeon", "dung3");
    auto isThere = [&](const char* name) { return bool(Stage.World.Root.Search(name)); };
    ASSERT_TRUE(Stage.RunUntil([&] { return isThere("DungeonCamera"); }, 10));
    auto place = [&] { return Stage.At("DungeonCamera").Position().Z; };
    Stage.Run(1);
    Stage.Tap("Tester/Stop");
    float stopped = place();
    Stage.Run(1);
    EXPECT_EQ(place(), stopped);
    // The stops lie 40 apart, at 20, 60 and 100. While the walk is halted, Ahead and Back jump
    // between them at once, which is why no frame runs before each check.
    Stage.Tap("Tester/Ahead");
    EXPECT_EQ(place(), 20);
    Stage.Tap("Tester/Ahead");
    EXPECT_EQ(place(), 60);
    Stage.Tap("Tester/Back");
    EXPECT_EQ(place(), 20);
    // Stop is a switch: this second tap lets the walk go on from 20.
    Stage.Tap("Tester/Stop");
    ASSERT_TRUE(Stage.RunUntil([&] { return place() == 100; }, 30)) << "it goes on by itself";
    Stage.Tap("Tester/CloseButton");
    ASSERT_TRUE(Stage.RunUntil([&] { return IsOver() && !isThere("DungeonCamera"); }, 10));
    EXPECT_EQ(Hub->ScreenHandler->CurrentScreen(), ScreenType::MainMenuNavigation);
    EXPECT_THAT(Stage.Log.Take(), IsEmpty());
}

TEST_F(DeveloperOptionsScreen, RefuseWhatTheServerWouldNotRepeat) {
    Begin();
    Open("SettingsButton");
    // Drops what opening the window logged, so that the refusal must be the only line found below.
    Stage.Log.Take();
    int32_t gold = Game.Player().Gold();
    Press("GiveGold");
    EXPECT_EQ(Game.Player().Gold(), gold);
    EXPECT_THAT(Stage.Log.Take(), ElementsAre(HasSubstr("The rules take no cheats: GiveGold")));
    Stage.PressBack();
    EXPECT_TRUE(Stage.RunUntil([&] { return !Hub->ScreenHandler->IsWindowOpen(ScreenType::Options); }));
}

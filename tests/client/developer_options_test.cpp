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
};

TEST_F(DeveloperOptionsScreen, ShowAnEffectInABattle) {
    Begin();
    Enter("dung1");
    Stage.Tap("MenuButton/Button");
    Stage.Run(1);
    Stage.Tap("OptionsButton");
    Stage.Run(1);
    auto& effects = *Hub->BattleClient->Screen().SpecialAbilityEffects;
    for (auto& row : Stage.At("Options/Buttons/Content").Children()) {
        if (row->Search("Text")->Get<Qor::Platform::Text>()->GetText() != "Show an effect") continue;
        row->Search("Typed")->Get<Qor::Platform::Text>()->SetText("StrikeCast,FireHit");
        row->Search("Button")->Get<Qor::Platform::Button>()->Click();
    }
    EXPECT_TRUE(Stage.RunUntil([&] { return bool(effects.Search("SkillName")); }, 2));
}

TEST_F(DeveloperOptionsScreen, RefuseWhatTheServerWouldNotRepeat) {
    Begin();
    Stage.Tap("SettingsButton");
    Stage.Run(1);
    Stage.Tap("OptionsButton");
    Stage.Run(1);
    Stage.Log.Take();
    int32_t gold = Game.Player().Gold();
    for (auto& row : Stage.At("Options/Buttons/Content").Children()) {
        if (row->Search("Text")->Get<Qor::Platform::Text>()->GetText() != "GiveGold") continue;
        row->Search("Button")->Get<Qor::Platform::Button>()->Click();
    }
    EXPECT_EQ(Game.Player().Gold(), gold);
    EXPECT_THAT(Stage.Log.Take(), ElementsAre(HasSubstr("The rules take no cheats: GiveGold")));
    Stage.PressBack();
    EXPECT_TRUE(Stage.RunUntil([&] { return !Hub->ScreenHandler->IsWindowOpen(ScreenType::Options); }));
}

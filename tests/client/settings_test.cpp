/*
 * Plays a battle session through the user interface and checks what the settings, the pause menu
 * and the closing of the game do. Each test calls Begin first, then acts through Stage or
 * SettingsClient and lets the stage run before it looks, since windows and questions need time to
 * come and go. What came of it is read from the mixer, the preferences, the notification handler
 * and the count of quits in World.Callbacks. That callback only counts, so a test can go on after
 * the game has "closed".
 */
#include "client/screens/options/settings_client.h"
#include "client/shell/action_blocker.h"
#include "engine/config/dungeon_data.h"
#include "platform/audio/audio.h"
#include "platform/ui/dropdown.h"
#include "platform/ui/text.h"
#include "tests/support/played_battle.h"

#include <gmock/gmock.h>
#include <unicode/locid.h>

using namespace Qor::Engine;
using namespace Qor::Platform;
using namespace testing;

TEST_F(PlayedBattle, SettingsAreHeardAndKept) {
    Begin();
    auto& audio = Stage.World.The<Audio>();
    Stage.Tap("SettingsButton");
    Stage.Run(0.5);
    Stage.TapTwice("Settings/SFXButton", 0.3);                              // a double click is one
    // If both taps counted, the second would undo the first and the mixer would not stay at -80.
    EXPECT_EQ(audio.MixerValue("SfxVolume"), -80);
    EXPECT_EQ(audio.MixerValue("MasterVolume"), 0);
    Stage.Tap("Settings/MusicButton");
    EXPECT_EQ(audio.MixerValue("MasterVolume"), -80);
    EXPECT_EQ(Preferences.GetInt("Settings.MuteMusic"), 1);

    Stage.Tap("LogInButton");                                               // this device has no games service
    Stage.Run(0.5);
    EXPECT_EQ(Stage.At("Middle_Ok/Title").Get<Text>()->GetText(), "Game account");
    Stage.PressBack();
    Stage.Run(0.5);
    Stage.Tap("CreditsButton");
    Stage.Run(0.5);
    Stage.PressBack();                                                      // closes only them
    Stage.Run(0.5);
    // The choice at index 2 is stored as 15: the preference holds a language's own number, not its
    // place in the dropdown.
    Stage.At("LanguageDropdown").Get<Dropdown>()->SetValue(2);
    Stage.Run(0.5);
    EXPECT_EQ(Preferences.GetInt("Language"), 15);
    EXPECT_EQ(Hub->NotificationHandler->ActiveCount(), 1u);
    for (int presses = 0; presses < 2; presses++) {                         // the question, and the window
        Stage.PressBack();
        Stage.Run(0.5);
    }
    EXPECT_FALSE(Hub->ScreenHandler->IsWindowOpen(ScreenType::Settings));
    EXPECT_THAT(Stage.Log.Take(), IsEmpty());
}

TEST_F(PlayedBattle, ThePauseOffersTheWaysThatThereAre) {
    Begin();
    for (auto& [id, dungeon] : Game.Configs().dungeons) {
        // Looks only at dung1 and the PvP dungeons, so that both answers of IsPvPDungeon are
        // covered without opening a menu for each dungeon.
        if (id != DungeonId("dung1") && !dungeon.IsPvPDungeon()) continue;
        Meta().SettingsClient->OpenPauseMenu(dungeon, "");
        Stage.Run(0.5);
        EXPECT_EQ(Stage.At("Settings/WaysOut").Active(), !dungeon.IsPvPDungeon());
        EXPECT_EQ(CanTap("Settings/HomeButton"), !dungeon.IsPvPDungeon());
        Stage.PressBack();
        Stage.Run(0.5);
    }
}

struct Quitter : PlayedBattle {
    void Quit() {
        for (auto* button : {"TopMenu/MenuButton", "DungeonExitButton"}) {
            Stage.Tap(button);
            Stage.Run(0.5);
        }
    }
    void Win() {
        auto isWon = [this] { return Game.BattleEngine()->Room()->FinalRoom && Game.BattleEngine()->Room()->Won; };
        // Each round waits up to 30 seconds for a victory or a possible move. The loop ends when
        // the wait runs out or the room is won, so a battle that hangs fails at the assertion
        // below with its state instead of running on.
        while (Stage.RunUntil([&] { return isWon() || CanMove(); }, 30) && !isWon()) {
            TapMove();
            Stage.Run(0.1);
        }
        ASSERT_TRUE(isWon()) << State();
    }
};

TEST_F(Quitter, IsAskedAsLongAsSomethingCanBeLost) {
    Begin();
    Enter("dung1");
    Quit();
    EXPECT_EQ(Stage.TextOf("UrgentNotifications/Title"), "Close the game?");
    EXPECT_THAT(Stage.TextOf("UrgentNotifications/Description"), HasSubstr("will be lost"));
    for (int presses = 0; presses < 2; presses++) {                         // the question, and the menu
        Stage.PressBack();
        Stage.Run(0.5);
    }
    // While the block is held, CloseGame may neither quit nor lose its question: NoButton has to
    // be within reach even though the block is still on.
    auto silence = Hub->ActionBlocker->Block();
    for (int clicks = 0; clicks < 2; clicks++) Meta().SettingsClient->CloseGame();         // a double click on the window's frame
    EXPECT_EQ(World.Callbacks.Quits, 0);
    Stage.Run(0.5);
    EXPECT_TRUE(Stage.IsWithinReach(Stage.At("UrgentNotifications/NoButton")));
    silence = {};
    // One press has to be enough for both calls of CloseGame. A second question left behind would
    // stand in the way of the moves in Win.
    Stage.PressBack();
    Stage.Run(0.5);
    Win();
    Quit();
    EXPECT_EQ(World.Callbacks.Quits, 1);
}

TEST_F(Quitter, IsAskedBeforeTheLastSlideToo) {                             // the server hears of the victory after it
    Begin();
    // The configuration is changed before Enter, so that the dungeon starts with dung1 as the last
    // one and a slide after each victory.
    Game.Configs().dungeons.At(DungeonId("dung1")).NextDungeonId = {};
    for (auto& [id, room] : Game.Configs().rooms) room.WinSlideId = TutorialSlideDataId("storyslide6");
    Enter("dung1");
    Win();
    Quit();
    EXPECT_TRUE(Hub->NotificationHandler->IsAsking());
    EXPECT_EQ(World.Callbacks.Quits, 0);
    Stage.Run(1);
    Meta().SettingsClient->CloseGame();                                     // whoever closes the window now has read it
    EXPECT_EQ(World.Callbacks.Quits, 1);
}

TEST_F(Quitter, GoesWhenThereIsNothingToAsk) {
    Begin();
    Enter("dung1");
    // Without texts no question can be put together, so CloseGame has to quit at once. The texts
    // are kept, because the second half must show that it quits without asking even when they are
    // there.
    auto texts = std::exchange(Game.Configs().notifications, {});
    Meta().SettingsClient->CloseGame();
    EXPECT_EQ(World.Callbacks.Quits, 1) << "The server has no words for it.";
    Game.Configs().notifications = texts;
    Hub->BattleClient->BattleControls->Send(std::make_shared<GiveUpDungeonAction>());
    // Giving up takes effect only step by step. Waiting for the request makes sure that the result
    // is on its way to the server before the game is closed again.
    ASSERT_TRUE(Stage.RunUntil([&] { return !World.Requests.Of<Qor::Pb::Messages::C2S_DungeonFinished>().empty(); }, 30));
    Meta().SettingsClient->CloseGame();
    EXPECT_EQ(World.Callbacks.Quits, 2) << "It is lost already.";
}

TEST_F(PlayedBattle, TheHelpDeskReadsDatesAsThePlayerWritesThem) {
    Begin();
    auto device = icu::Locale::getDefault();
    auto error = U_ZERO_ERROR;
    // The default locale holds for the whole process, so the device's own is kept above and put
    // back below.
    icu::Locale::setDefault(icu::Locale::getGermany(), error);
    std::string date;
    Meta().SettingsClient->GetSupportMeta([&](auto data) {
        for (auto& [name, value] : data)
            if (name == "Install Date") date = std::get<std::string>(value);
    });
    // The data may come later than the call. The German locale has to stay until then, and date,
    // which the callback writes to, has to live that long.
    Stage.Run(0.5);
    icu::Locale::setDefault(device, error);
    EXPECT_THAT(date, MatchesRegex("[0-9]+\\.[0-9]+\\.[0-9]+, [0-9:]+"));
}

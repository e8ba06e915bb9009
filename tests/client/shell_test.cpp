/*
 * Checks how dialogs, notices, windows and screen changes get along with each other and with the
 * player's taps and Back key. Tests send notifications through Ask, whose answers write words into
 * Heard, so the order and number of answers can be compared as a list. Screens are changed through
 * Hub->ScreenHandler, and the stage runs between the steps because fades, delays and preparations
 * take time. When a test ends, the log has to be empty, so whoever provokes an error must take it
 * out of the log first.
 */
#include "client/shell/action_blocker.h"
#include "client/shell/notification.h"
#include "client/shell/notification_handler.h"
#include "client/shell/ui_screen.h"
#include "client/visuals/marker_manager.h"
#include "platform/content/animator.h"
#include "platform/ui/button.h"
#include "tests/support/screen_run.h"

#include <gmock/gmock.h>

namespace Qor::Client {
namespace {

using namespace Engine;
using ::testing::ElementsAre;
using ::testing::IsEmpty;

struct ShellTest : ScreenRun {
    std::vector<std::string> Heard;
    ShellTest() { Begin(); }
    // Take empties the log, so entries a test has already taken and checked don't count here. The
    // check needs only Stage and therefore also works after a test has destroyed Hub.
    ~ShellTest() override { EXPECT_THAT(Stage.Log.Take(), IsEmpty()); }
    std::function<void()> Hear(std::string what) { return [this, what] { Heard.push_back(what); }; }
    // Id, NotificationHide and FormatedDescription are overwritten whatever the caller has set.
    // The other fields go through as they are, so a test sets its screen, duration or callbacks
    // before the call.
    Platform::Ref<Notification> Ask(NotificationData data) {
        data.Id = NotificationDataId("Question");
        data.NotificationHide = NotificationHideSetting::Both;
        data.FormatedDescription = data.Description();
        return Hub->NotificationHandler->Send(std::move(data), true);
    }
    Platform::Ref<Notification> Ask(const std::string& name) {
        // The order of the callbacks matters: the first belongs to yes, the second to no. Each
        // writes the dialog's name with its answer, so stacked dialogs can be told apart.
        return Ask({name, name, NotificationPosition::Middle, NotificationType::YesNo, {Hear(name + " yes"), Hear(name + " no")}});
    }
};

TEST_F(ShellTest, TheBackKeyAnswersWhatIsInFront) {
    Hub->ScreenHandler->GoToScreen(ScreenType::PortalKeyMenu);
    Stage.Run(0.2);
    Ask("first");
    Ask("second");
    Stage.Run(0.3);
    // While the block is held, Back is ignored and a tap throws, because Stage.Tap refuses what
    // the player can't reach.
    auto hold = Hub->ActionBlocker->Block();
    Stage.PressBack();
    EXPECT_THROW(Stage.Tap("YesButton"), std::logic_error);
    EXPECT_THAT(Heard, IsEmpty());
    hold = {};
    // An object on the urgent canvas lies in front of both dialogs. It takes the Back key without
    // answering any of them until it is destroyed.
    auto& lostLine = Stage.World.The<Platform::Content>().Make("Notifications/Reconnect", Hub->UrgentCanvas);
    Stage.PressBack();
    EXPECT_THAT(Heard, IsEmpty());
    lostLine.Destroy();
    // Each press answers just one dialog with no, the latest first. Only the third press gets
    // through to the window behind them.
    Stage.PressBack();
    Stage.PressBack();
    EXPECT_THAT(Heard, ElementsAre("second no", "first no"));
    Stage.PressBack();
    Stage.Run(0.3);
    EXPECT_EQ(Hub->ScreenHandler->CurrentWindowScreen(), ScreenType::None);
    EXPECT_EQ(Hub->ScreenHandler->CurrentScreen(), ScreenType::MainMenuNavigation);
}

TEST_F(ShellTest, AnAnswerCountsOnce) {
    Ask("shop");
    Stage.Run(0.3);
    Stage.Tap("YesButton");
    Stage.Tap("YesButton");                                                 // it is on its way out
    Stage.Run(1);
    EXPECT_THAT(Heard, ElementsAre("shop yes"));
    EXPECT_EQ(Hub->NotificationHandler->ActiveCount(), 0u);
}

TEST_F(ShellTest, ADialogWaitsForItsScreen) {
    NotificationData data{"Map", "Map", NotificationPosition::Middle, NotificationType::Ok, {}};
    data.ScreenType = ScreenType::PortalKeyMenu;
    // The dialog is sent while its window is closed, so it waits. Opening the window afterwards
    // doesn't start it, but the same data sent with the window open runs at once.
    auto dialog = Ask(data);
    EXPECT_FALSE(dialog->IsRunning());
    Hub->ScreenHandler->GoToScreen(ScreenType::PortalKeyMenu);
    Stage.Run(0.3);
    EXPECT_FALSE(dialog->IsRunning());                                      // no window releases it
    EXPECT_TRUE(Ask(data)->IsRunning());
}

TEST_F(ShellTest, ADialogWaitsForItsPage) {
    NotificationData data{"Heroes", "Heroes", NotificationPosition::Middle, NotificationType::Ok, {}};
    data.ScreenType = ScreenType::HeroCollection;
    auto dialog = Ask(data);
    EXPECT_FALSE(dialog->IsRunning());
    // Another page of the menu must not release the dialog; only the one named in its ScreenType
    // does. Unlike a window, a page releases a dialog that is already waiting.
    Stage.Tap("Navigation/Guild");
    Stage.Run(1);
    EXPECT_FALSE(dialog->IsRunning());
    Stage.Tap("Navigation/Heroes");
    Stage.Run(1);
    EXPECT_TRUE(dialog->IsRunning());
}

TEST_F(ShellTest, ANoticeGoesByATouchOrByItself) {
    NotificationData data{"Done", "Done", NotificationPosition::Top, NotificationType::Timed, {Hear("told")}};
    data.Duration = 2;
    auto notice = Ask(data);
    Stage.Run(0.5);
    // The touch comes after 0.5 of 2 seconds. By 1 second the notice is gone and its reference is
    // empty, so it can't have ended by its own time.
    Stage.Tap("Notifications/Top/Title");
    Stage.Run(0.5);
    EXPECT_FALSE(notice);
    // The exchange also clears Heard, so the check at the end sees only what the second notice
    // says.
    EXPECT_THAT(std::exchange(Heard, {}), ElementsAre("told"));
    notice = Ask(data);
    // At 1.9 seconds the notice has to be there still, at 2.4 it has to be over: the two looks lie
    // on either side of the duration of 2.
    Stage.Run(1.9);
    EXPECT_TRUE(notice->IsRunning());
    Stage.Run(0.5);
    EXPECT_THAT(Heard, ElementsAre("told"));
}

TEST_F(ShellTest, ANoticeCoversNothingThatIsNeeded) {
    Ask({"Done", "Done", NotificationPosition::Top, NotificationType::Timed, {}});
    Stage.Tap("StoryButton");                                               // it goes along, and there is less room
    Stage.RunUntil([&] { return Hub->ScreenHandler->CurrentScreen() == ScreenType::Map; });
    Stage.Run(0.5);
    EXPECT_TRUE(Stage.At("Notifications/Top").Active());
    // This tap is the real check: it throws if the notice covers the tickets.
    Stage.Tap("PlayerInfo/LootTickets");
}

TEST_F(ShellTest, ADialogAsksWithACheckMark) {
    Ask({"Again", "Again?", NotificationPosition::Middle, NotificationType::Toggle, {Hear("on"), Hear("off")}});
    Stage.Run(0.3);
    // The check mark alone answers nothing. OkButton sends the answer, and the mark decides which
    // of the two callbacks is called.
    Stage.Tap("Toggle");
    Stage.Tap("OkButton");
    EXPECT_THAT(Heard, ElementsAre("on"));
}

TEST_F(ShellTest, AnAnswerLeadsToAPageOfTheMenu) {
    NotificationData data{"Guild", "Shall we?", NotificationPosition::Middle, NotificationType::YesNo, {}};
    data.YesScreen = ScreenType::Friends;
    Ask(data);
    Stage.Run(0.3);
    Stage.Tap("YesButton");
    Stage.Run(1);
    EXPECT_TRUE(Hub->ScreenHandler->Screen(ScreenType::Friends).Owner().Active());
    EXPECT_EQ(Hub->ScreenHandler->MenuTab, 4);
}

TEST_F(ShellTest, AnAnswerThatLeadsNowhereLeavesThePlayerWhereHeIs) {
    NotificationData data{"Summon", "Shall we?", NotificationPosition::Middle, NotificationType::YesNo, {}};
    data.YesScreen = ScreenType::Summon;                                    // a server's word, for which nobody has drawn anything
    Ask(data);
    Stage.Run(0.3);
    Stage.Tap("YesButton");
    Stage.Run(1);
    // Takes the expected complaint out of the log, which would otherwise fail the test at its end.
    EXPECT_THAT(Stage.Log.Take(), ElementsAre(testing::HasSubstr("Nobody has drawn")));
    EXPECT_EQ(Hub->ScreenHandler->CurrentWindowScreen(), ScreenType::None);
    // Opening the settings proves that the failed change has left no block and no unfinished
    // screen change behind.
    Stage.Tap("SettingsButton");
    Stage.Run(0.3);
    EXPECT_TRUE(Hub->ScreenHandler->IsWindowOpen(ScreenType::Settings));
}

TEST_F(ShellTest, WhatCannotBeCountedStopsNothingElse) {
    Hub->MarkerManager->Add("Codex", []() -> int32_t { throw std::runtime_error("Too many."); });
    Hub->RefreshPlayerStats();
    Stage.Run(0.1);
    EXPECT_THAT(Stage.Log.Take(), testing::Contains(testing::HasSubstr("Too many.")));
    Stage.PressBack();                                                      // opens the settings
    Stage.Run(0.3);
    EXPECT_EQ(Hub->ScreenHandler->CurrentWindowScreen(), ScreenType::Settings);
    // The test goes on to its end with a count that doesn't throw, since the log is looked at once
    // more there.
    Hub->MarkerManager->Add("Codex", [] { return 0; });
}

TEST_F(ShellTest, OneScreenChangeAtATime) {
    auto& screens = *Hub->ScreenHandler;
    std::vector<ScreenType> came;
    screens.OnScreenChanged.Add([&](ScreenType type) { came.push_back(type); });
    screens.GoToScreen(ScreenType::PortalKeyMenu);
    Stage.Run(0.2);
    screens.GoToScreen(ScreenType::Map);
    EXPECT_TRUE(screens.ScreenChangeInProgress());
    // A change without Force is refused while another one is running, and the returned false tells
    // the caller so.
    EXPECT_FALSE(screens.GoToScreen(ScreenType::DungeonReward));
    Stage.Run(0.2);
    EXPECT_EQ(screens.CurrentWindowScreen(), ScreenType::None);             // the new screen has closed it
    screens.GoToScreen(ScreenType::MainMenuNavigation, {.Delay = 1});
    // Forced and instant, this change overtakes the one that waits for its second. The waiting one
    // isn't dropped: it comes after 1 of the 1.2 seconds below, so the main menu is the last in
    // the list. The window opened at the start isn't in the list at all.
    screens.GoToScreen(ScreenType::DungeonReward, {.Force = true, .Instant = true});
    EXPECT_EQ(screens.CurrentScreen(), ScreenType::DungeonReward);          // within the call
    Stage.Run(1.2);
    EXPECT_FALSE(screens.ScreenChangeInProgress());
    EXPECT_THAT(came, ElementsAre(ScreenType::Map, ScreenType::DungeonReward, ScreenType::MainMenuNavigation));
}

TEST_F(ShellTest, AScreenThatCannotBePreparedComesAllTheSame) {
    auto& map = Hub->ScreenHandler->Screen(ScreenType::Map);
    // The first preparation throws after its first step, the second takes 0.1 seconds. At 0.05 the
    // map must still wait for the second, at 0.25 it must be there despite the first.
    map.AddInitialization([]() -> Routine {
        co_yield Nothing;
        throw std::runtime_error("The world is flat.");
    });
    map.AddInitialization([]() -> Routine { co_yield WaitSeconds(0.1f); });
    map.EnabledOnce.Add(Hear("map"));
    Hub->ScreenHandler->GoToScreen(ScreenType::Map);
    Stage.Run(0.05);
    EXPECT_THAT(Heard, IsEmpty());
    Stage.Run(0.2);
    EXPECT_THAT(Heard, ElementsAre("map"));
    EXPECT_FALSE(Hub->ScreenHandler->ScreenChangeInProgress());
    EXPECT_THAT(Stage.Log.Take(), ElementsAre(testing::HasSubstr("The world is flat.")));
}

TEST_F(ShellTest, AWindowThatIsOpenedAgainWhileItFadesStays) {
    auto& window = Hub->ScreenHandler->Screen(ScreenType::PortalKeyMenu);
    // The window gets a clip of half a second for "Hide", so that there is a time in which it is
    // closing but still active. Without it the reopening below would have no fade to interrupt.
    auto fade = std::make_shared<Platform::Clip>();
    fade->On = {"Hide"};
    fade->Length = 0.5f;
    window.Owner().GetOrAdd<Platform::Animator>().Add(fade, window.Owner());
    window.Disabled.Add(Hear("gone"));
    auto open = [&] { Hub->ScreenHandler->GoToScreen(ScreenType::PortalKeyMenu), Stage.Run(0.2); };
    open();
    auto& close = *window.Owner().Search("ScreenBackground");
    EXPECT_TRUE(close.Get<Platform::Button>()->IsInteractable());
    Hub->ScreenHandler->DisableWindow();
    Stage.Run(0.2);
    EXPECT_FALSE(close.Get<Platform::Button>()->IsInteractable());
    open();
    EXPECT_TRUE(close.Get<Platform::Button>()->IsInteractable());
    // Runs well past the 0.5 seconds of the interrupted fade. If its end still took effect, the
    // window would go now and "gone" would be heard.
    Stage.Run(1);
    EXPECT_TRUE(window.Owner().Active());
    EXPECT_THAT(Heard, IsEmpty());
    Hub->ScreenHandler->DisableWindow();
    Stage.Run(1);
    EXPECT_FALSE(window.Owner().Active());
    EXPECT_THAT(Heard, ElementsAre("gone"));
}

TEST_F(ShellTest, BothEndsOfATallDisplayStayFree) {
    auto& menu = Hub->ScreenHandler->Screen(ScreenType::MainMenuNavigation).Owner();
    // The width stays 590, so the limit lies at twice the width. 1179 is just below it and the
    // menu keeps the full height; at 1180 it gets 92 percent, which is 1085.6.
    auto heightOn = [&](float pixels) {
        Stage.World.The<Platform::Screen>().Resize({590, pixels});
        return menu.Size().Y;
    };
    EXPECT_EQ(heightOn(1179), 1179);
    EXPECT_NEAR(heightOn(1180), 1180 * 0.92, 0.1);
}

TEST_F(ShellTest, ThePlayerIsFreeAgainWhenTheServerAnswersOrTheLineBreaks) {
    Hub->VerifyServerConnectionAndDoAction(Hear("verified"));
    EXPECT_TRUE(Hub->ActionBlocker->IsOn());
    Stage.Run(0.1);
    EXPECT_FALSE(Hub->ActionBlocker->IsOn());
    EXPECT_THAT(Heard, ElementsAre("verified"));
    // The line breaks before the answer to this check arrives. The reconnection has to lift the
    // block and drop the action: "too late" must not be heard even afterwards.
    Hub->VerifyServerConnectionAndDoAction(Hear("too late"));
    auto back = std::make_shared<Pb::Messages::S2C_Reconnected>();
    back->LastMessageReceived = std::make_shared<Pb::Game::Timestamp>();
    Game.ServerReconnected(back);
    Stage.Run(0.1);
    EXPECT_FALSE(Hub->ActionBlocker->IsOn());
    EXPECT_THAT(Heard, ElementsAre("verified"));
}

TEST_F(ShellTest, NothingOfALoginOutlivesIt) {
    bool ended = false;
    struct Guard {
        bool& Ended;
        ~Guard() { Ended = true; }
    };
    // The flag is a parameter and not a capture, because a coroutine keeps its parameters in its
    // own frame, while captures stay in the lambda object.
    auto routine = [](bool& flag) -> Routine {
        // The guard exists only once the body has begun, and the loop never ends. So the flag
        // turns true only if the routine was started and its frame was then destroyed along with
        // Hub.
        Guard guard{flag};
        while (true) co_yield Nothing;
    };
    Hub->Start("endless", routine(ended));
    Hub.reset();
    EXPECT_TRUE(ended);
    EXPECT_EQ(ClientHandler::Of(Stage.World), nullptr);
    // A frame without the client must pass too, with nothing in the log.
    Stage.Frame();
}

}
}

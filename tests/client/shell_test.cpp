#include "client/shell/action_blocker.h"
#include "client/shell/notification.h"
#include "client/shell/notification_handler.h"
#include "client/shell/ui_screen.h"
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
    ~ShellTest() override { EXPECT_THAT(Stage.Log.Take(), IsEmpty()); }
    std::function<void()> Hear(std::string what) { return [this, what] { Heard.push_back(what); }; }
    Platform::Ref<Notification> Ask(NotificationData data) {
        data.Id = NotificationDataId("Question");
        data.NotificationHide = NotificationHideSetting::Both;
        data.FormatedDescription = data.Description();
        return Hub->NotificationHandler->Send(std::move(data), true);
    }
    Platform::Ref<Notification> Ask(const std::string& name) {
        return Ask({name, name, NotificationPosition::Middle, NotificationType::YesNo, {Hear(name + " yes"), Hear(name + " no")}});
    }
};

TEST_F(ShellTest, TheBackKeyAnswersWhatIsInFront) {
    Hub->ScreenHandler->GoToScreen(ScreenType::PortalKeyMenu);
    Stage.Run(0.2);
    Ask("first");
    Ask("second");
    Stage.Run(0.3);
    auto hold = Hub->ActionBlocker->Block();
    Stage.PressBack();
    EXPECT_THROW(Stage.Tap("YesButton"), std::logic_error);
    EXPECT_THAT(Heard, IsEmpty());
    hold.reset();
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
    auto dialog = Ask(data);
    EXPECT_FALSE(dialog->IsRunning());
    Hub->ScreenHandler->GoToScreen(ScreenType::PortalKeyMenu);
    Stage.Run(0.3);
    EXPECT_FALSE(dialog->IsRunning());                                      // no window releases it
    EXPECT_TRUE(Ask(data)->IsRunning());
}

TEST_F(ShellTest, NothingOfALoginOutlivesIt) {
    bool ended = false;
    struct Guard {
        bool& Ended;
        ~Guard() { Ended = true; }
    };
    auto routine = [](bool& flag) -> Routine {
        Guard guard{flag};
        while (true) co_yield Nothing;
    };
    Hub->Start("endless", routine(ended));
    Hub.reset();
    EXPECT_TRUE(ended);
    EXPECT_EQ(ClientHandler::Of(Stage.World), nullptr);
    Stage.Frame();
}

}
}

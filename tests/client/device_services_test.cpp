/*
 * Tests the services between the game and the device: word filter, power state and pace, sign-in
 * and achievements, stored numbers, push registration, pictures and reminders. The simpler tests
 * fetch a service from a bare Stage's World; those on DeviceOfAPlayer begin a whole game and look
 * at the requests it sent. VxPlugin holds the device's side, so tests set its account and push
 * token and read back achievements and reminders. Many answers come only with a later frame, so
 * frames must run between a call and its check.
 */
#include "client/shell/local_notifications.h"
#include "client/shell/notification_handler.h"
#include "client/shell/power_manager.h"
#include "client/shell/remote_notifications.h"
#include "client/shell/share.h"
#include "client/shell/social_wrapper.h"
#include "client/shell/vx_plugin.h"
#include "client/shell/word_filter.h"
#include "platform/storage/preferences_ext.h"
#include "tests/support/screen_run.h"

#include <gmock/gmock.h>

#include <cstdlib>

using namespace Qor;
using namespace Qor::Client;

namespace {

TEST(WordFilter, TakesOutWholeWordsOfAnyLanguage) {
    struct Case { const char *Blacklist, *Text, *Clean; };
    // Listed words match whole and in any case, Cyrillic included, and the space before a removed
    // word goes too: "You TOAD, you newt!" becomes "You, you!". Entries are patterns, so toad\w*
    // also takes "toads", while blank entries match nothing.
    const Case cases[] = {
        {"toad,newt", "You TOAD, you newt!", "You, you!"},
        {"toad,newt", "toads and newton", "toads and newton"},
        {"toad, ,", "Nothing to see", "Nothing to see"},
        {"", "Nothing to see", "Nothing to see"},
        {"жаба", "Ты ЖАБА и жабаня", "Ты и жабаня"},
        {"toad\\w*", "toads!", "!"},
        {"toad(", "toad(", "toad("},
    };
    LogLines log;
    for (auto& [blacklist, text, clean] : cases) {
        WordFilter filter(blacklist);
        EXPECT_EQ(filter.Filter(text), clean) << blacklist;
        EXPECT_EQ(filter.IsMatch(text), std::string_view(text) != clean) << blacklist;
    }
    // The open bracket in "toad(" makes an invalid pattern, which costs one log line and leaves
    // the text alone. The log spans all cases, so a count of one also shows that the others were
    // read quietly.
    EXPECT_EQ(log.size(), 1u) << "only the last does not read";
}

TEST(PowerManager, LetsTheDisplaySleepWhenNothingHappens) {
    Stage stage;
    auto& power = stage.World.The<PowerManager>();
    auto& signals = stage.World.The<ClientSignals>();
    // Passes the whole time as one single frame, then reads the state.
    auto after = [&](double seconds) {
        stage.World.Frame(seconds);
        return power.CurrentPowerState;
    };
    signals.Ping("loading", WakeState::Loading);
    EXPECT_EQ(after(0.4), WakeState::Active);
    EXPECT_EQ(after(0.2), WakeState::Passive);
    power.PingBgAnim();
    EXPECT_EQ(after(0.4), WakeState::Active) << "a moving background counts for two seconds";
    {
        // While the hold lives, even 60 seconds don't lead to Paused. Once the block ends, the
        // idle time counts from there: 19 seconds are still Passive, 21 are not.
        auto hold = power.SustainState(WakeState::Passive);
        EXPECT_EQ(after(60), WakeState::Passive);
    }
    EXPECT_EQ(after(19), WakeState::Passive);
    EXPECT_EQ(after(2), WakeState::Paused);
    stage.World.The<Platform::Input>().Press({1, 1});
    // The state after this first frame is left unchecked; the press must have woken the display by
    // the second.
    after(0.01);
    EXPECT_EQ(after(0.01), WakeState::Active);
}

TEST(PowerManager, KeepsThePaceOfTheGame) {
    Stage stage;
    auto& power = stage.World.The<PowerManager>();
    // A frame follows each act because the checks want the pace that lasts. The factor is read
    // without one: 3 * 0.5 gives 1.5 at once, and the next frame is back at 3. Toggle drops to 1
    // and later finds the 3 again.
    auto paceAfter = [&](auto act) {
        act();
        stage.Frame();
        return stage.World.Time.Scale;
    };
    EXPECT_EQ(paceAfter([&] { power.SetTimeScale(3); }), 3);
    power.SetTimeScaleMult(0.5f);
    EXPECT_EQ(stage.World.Time.Scale, 1.5f);
    EXPECT_EQ(paceAfter([] {}), 3) << "a factor holds for one frame";
    EXPECT_EQ(paceAfter([&] { power.Toggle(); }), 1);
    EXPECT_EQ(paceAfter([&] { power.Toggle(); }), 3);
}

TEST(SocialWrapper, AsksTheGamesServiceInItsOwnWords) {
    // The service's own id for an achievement is looked up in the environment under the game's id.
    // It has to be set before the steps are reported, and case matters: trainer01 finds nothing.
    setenv("QOR_ACHIEVEMENT_Trainer01", "CgkI", 1);
    Stage stage;
    auto& social = stage.World.The<SocialWrapper>();
    auto& device = stage.World.The<VxPlugin>();
    std::vector<std::string> told;
    social.SignedIn.Add([&](bool success, std::string, std::string name) { told.push_back(Format("{0} {1}", success, name)); });
    // Both the caller's callback and the SignedIn event write into told, the callback first, so
    // each attempt yields an id and then a result with a name. The exchange empties the list for
    // the next attempt.
    auto signIn = [&] {
        social.Authenticate(true, [&](bool, const std::string& id, const std::string&) { told.push_back(id); });
        EXPECT_THAT(told, testing::IsEmpty()) << "the answer comes later";
        stage.Frame();
        return std::exchange(told, {});
    };
    EXPECT_THAT(signIn(), testing::ElementsAre("", "False "));
    device.Account = {"g1", "Mira"};
    EXPECT_THAT(signIn(), testing::ElementsAre("g1", "True Mira"));

    struct Case { const char* Id; int32_t Progress, Goal; bool Answer; int32_t Steps; };
    // Refused are a progress of zero, one beyond its goal (2 of 1) and ids without a translation.
    // An accepted one reports the progress itself as steps, so 3 of 10 sends 3. After a refusal
    // the lookup below finds no entry and yields 0.
    const Case cases[] = {{"Trainer01", 0, 10, false, 0}, {"Trainer01", 2, 1, false, 0}, {"trainer01", 1, 1, false, 0},
                          {"Chaos01", 1, 1, false, 0}, {"Trainer01", 3, 10, true, 3}, {"Trainer01", 1, 1, true, 1}};
    for (auto& [id, progress, goal, answer, steps] : cases) {
        SCOPED_TRACE(Format("{0} {1}/{2}", id, progress, goal));
        std::optional<bool> answered;
        device.Achievements.clear();
        social.SetAchievementSteps(id, progress, goal, [&](bool isDone) { answered = isDone; });
        stage.Frame();
        EXPECT_EQ(answered, answer);
        EXPECT_EQ(device.Achievements["CgkI"], steps);
    }
}

TEST(PreferencesTest, KeepLongNumbersInTwoHalves) {
    FreshFolder folder;
    Platform::Preferences preferences(folder / "preferences");
    preferences.SetInt("a", 1);
    EXPECT_EQ(Platform::GetLong(preferences, "a", "b", 7), 7) << "one half is missing";
    // The values strain the seam between the halves: 1 << 32 has an empty low half, and 0x80000000
    // sets the top bit of the low half, which would spoil the high half if it were widened with
    // its sign.
    for (int64_t value : {int64_t(-1), int64_t(1) << 32, int64_t(0x80000000), INT64_MIN, INT64_MAX}) {
        Platform::SetLong(preferences, "a", "b", value);
        EXPECT_EQ(Platform::GetLong(preferences, "a", "b", 0), value);
    }
}

struct DeviceOfAPlayer : ScreenRun {
    VxPlugin& Device = Stage.World.The<VxPlugin>();
    template<class Request>
    size_t Sent() { return World.Requests.Of<Request>().size(); }
};

TEST_F(DeviceOfAPlayer, IsMadeKnownToTheServer) {
    using namespace Pb::Messages;
    Device.PushToken = "";                                                  // not known yet
    Begin();
    EXPECT_EQ(Sent<C2S_ExternalAuthenticated>(), 0u);
    Device.Account = {"g1", "Mira"};
    auto tell = [&](bool success, const auto& id, const auto& name) { Hub->OnAuthenticateComplete(success, id, name); };
    // With an account but an empty push token, the server hears of the name and of no
    // registration.
    Stage.World.The<SocialWrapper>().Authenticate(false, tell);
    Stage.Run(0.1);
    EXPECT_EQ(World.Requests.Last<C2S_ExternalAuthenticated>().ExternalName.Get(), "Mira");
    EXPECT_EQ(Sent<C2S_PushNotificationsRegisterForGoogle>(), 0u);
    Device.PushToken = "t1";
    Stage.World.The<RemoteNotifications>().Initialize();                    // the first one still waits
    Stage.Run(0.1);
    // Although two initialisations have been waiting for the token, it is sent once.
    EXPECT_EQ(Sent<C2S_PushNotificationsRegisterForGoogle>(), 1u);
}

TEST_F(DeviceOfAPlayer, TakesPicturesOfHisHeroes) {
    auto picture = Folder / "Ironfen-screenshot.png";
    // Points the picture into the test's own folder, where its size can be read afterwards.
    Stage.World.The<Share>().Folder = picture.parent_path();
    Begin();
    for (auto* touched : {"Navigation/Heroes", "PartyPanel/MenuHeroUILayoutPrefab", "ShareButton"}) {
        Stage.Tap(touched);
        Stage.Run(1);
    }
    EXPECT_GT(std::filesystem::file_size(picture), 10'000u);
    EXPECT_TRUE(Hub->NotificationHandler->TryGetNotification(Engine::NotificationDataId("CopyToClipboard"))) << "he learns where it is";
}

TEST_F(DeviceOfAPlayer, RemindsHimOfWhatWaits) {
    Hub->LocalNotifications->UpdateAll();
    EXPECT_THAT(Device.Reminders, testing::IsEmpty()) << "the game has not started";
    Begin();
    auto plan = Device.Reminders.size();
    EXPECT_GT(plan, 1u);
    EXPECT_LE(plan, 4u) << "one for each window, and one beyond";
    // Planning again replaces the earlier reminders; if it added to them, the count would grow
    // with each update.
    Hub->LocalNotifications->UpdateAll();
    EXPECT_EQ(Device.Reminders.size(), plan);
}

}

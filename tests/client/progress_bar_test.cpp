/*
 * Checks the progress bar and its companions on a bare stage, without a game. The fixture builds a
 * bar with a text and two sub bars, and ToldBar notes which fills report their end. Tests start
 * fills, let time run and compare the fill, the words and the reports. Much of it concerns order:
 * fills wait in line, an override breaks in, and a fill that is stopped must free the bar.
 */
#include "client/shell/client_signals.h"
#include "client/ui/widgets/progress_bar.h"
#include "platform/scene/view.h"
#include "tests/support/stage.h"

#include <gmock/gmock.h>

using namespace Qor;
using namespace Qor::Client;
using namespace Qor::Platform;

namespace {

struct ToldBar : Client::ProgressBar {
    std::vector<std::string> Told;
    int Steps = 0;
    void OnProgressFillCycle(float, float) override { Steps++; }
    void OnProgressFillFinish(bool overfill) override { Told.push_back(overfill ? "overfilled" : "filled"); }
};

struct ProgressBarTest : testing::Test {
    Stage stage;
    // Declared after stage, because members are built in that order and this one needs the canvas.
    Object& object = stage.Canvas.AddChild("Health");
    ToldBar* bar = nullptr;

    ProgressBarTest() {
        object.SetPlace({.W = 200, .H = 20});
        // The text is child 0, which makes Damage child 1 and Heal child 2; the tests reach them
        // by these numbers.
        object.AddChild("Text").Add<Text>();
        for (auto name : {"Damage", "Heal"}) {
            auto& picture = object.AddChild(name);
            picture.Add<Image>();
            picture.Add<SubBar>();
        }
        bar = &object.Add<ToldBar>();
        bar->SubBars = {object.Child(1).Get<SubBar>(), object.Child(2).Get<SubBar>()};
        for (auto& part : bar->SubBars) part->ResetFill();
        bar->UseText = true;
        bar->SetInstant(0, 100, 0);
    }
    float Fill() { return bar->FillBar()->Fill(); }
    std::string Words() { return stage.TextOf("Text"); }
};

// A fill takes one second: on the way from 0 to 30 it stands at 0.15 after half of it, and the
// words count along with 15/100.
TEST_F(ProgressBarTest, FillsOverTimeAndCountsAlong) {
    bar->AnimateText = true;
    bar->SetFillAmount(30, 100);
    stage.Run(0.5);
    EXPECT_NEAR(Fill(), 0.15, 0.01);
    EXPECT_EQ(Words(), "15/100");
    stage.Run(0.6);
    EXPECT_NEAR(Fill(), 0.3, 1e-6);
    EXPECT_EQ(Words(), "30/100");
    EXPECT_THAT(bar->Told, testing::ElementsAre("filled"));
    EXPECT_FALSE(bar->Filling());
    // A maximum of 0 is treated as 1, so 2.5 gives a full bar and the words 2.5/1.
    bar->SetInstant(2.5f, 0, 0);
    EXPECT_EQ(Words(), "2.5/1");
    EXPECT_EQ(Fill(), 1);
    // The digits must be written out; a default stream would turn the first number into
    // 1.1502e+07.
    bar->SetInstant(11502000, 12345678, 0);                                 // a titan's health
    EXPECT_EQ(Words(), "11502000/12345678");
}

TEST_F(ProgressBarTest, WhereAFillEnds) {
    // Least and Most bound the fill: 90 of 100 stops at 0.8, and 2 of 100 is raised to 0.1. With
    // AllowEmpty a value of zero or less goes to 0 past Least; without it the bar stays at 0.1.
    // "overfilled" depends on the value exceeding 100, not on Most, and a fill from 50 to 50 still
    // reports its end.
    struct Case { float From, To, Least, Most; bool AllowEmpty; float End; std::string Told; };
    const Case cases[] = {
        {0, 150, 0, 1, true, 1, "overfilled"},
        {0, 90, 0, 0.8f, true, 0.8f, "filled"},
        {50, 2, 0.1f, 1, true, 0.1f, "filled"},
        {50, -20, 0.1f, 1, true, 0, "filled"},
        {50, 0, 0.1f, 1, false, 0.1f, "filled"},
        {50, 50, 0, 1, true, 0.5f, "filled"},
    };
    for (auto& [from, to, least, most, allowEmpty, end, told] : cases) {
        bar->MinFill = least;
        bar->MaxFill = most;
        bar->AllowEmpty = allowEmpty;
        bar->SetInstant(from, 100, 0);
        // Cleared after SetInstant, so that just the fill below is judged.
        bar->Told.clear();
        bar->SetFillAmount(to, 100);
        stage.Run(1.1);
        EXPECT_NEAR(Fill(), end, 1e-6) << from << " to " << to;
        EXPECT_THAT(bar->Told, testing::ElementsAre(told));
    }
}

TEST_F(ProgressBarTest, FillsWaitForEachOtherUnlessOneOverrides) {
    bar->SetFillAmount(100, 100);
    bar->SetFillAmount(20, 100);
    stage.Run(0.5);
    // An override towards the present goal neither restarts the fill nor drops the one in line: at
    // 1.2 s the first has reported and the bar is already falling towards 0.2.
    bar->SetFillAmount(100, 100, true);                                     // already on its way there
    stage.Run(0.7);
    EXPECT_EQ(bar->Told.size(), 1u);
    EXPECT_LT(Fill(), 1);
    bar->SetFillAmount(60, 100, true);
    stage.Run(1.2);
    EXPECT_NEAR(Fill(), 0.6, 1e-6);
    EXPECT_EQ(bar->Told.size(), 2u) << "the one that was stopped tells nothing";

    // The routine runs in somebody else's coroutine and is stopped halfway. If it kept the bar
    // occupied, the fill to 10 would wait for ever.
    auto running = stage.World.Coroutines.Start("a screen", bar->FillProgressBarRoutine(80, 100, false, 0));
    stage.Run(0.2);
    running.Stop();                                                         // the screen has gone; the bar is free again
    bar->SetFillAmount(10, 100);
    stage.Run(1.1);
    EXPECT_NEAR(Fill(), 0.1, 1e-6);

    bar->SetFillAmount(90, 100);
    stage.Run(0.1);
    // The bar goes in the middle of a fill. Its routine has to end quietly; bar must not be used
    // after this.
    object.Destroy();
    stage.Run(0.1);
    EXPECT_EQ(stage.Log.size(), 0u);
}

// Looks once a frame and takes the bar when Filling is false. It holds a reference, so the bar has
// to outlive the routine.
static Routine FillWhenItIsFree(Client::ProgressBar& bar, float value) {
    while (bar.Filling()) co_yield Nothing;
    bar.SetFillAmount(value, 100, true);
}

TEST_F(ProgressBarTest, NobodyOvertakesThoseWhoWait) {
    bar->SetFillAmount(90, 100);
    stage.World.Coroutines.Start("a blow", FillWhenItIsFree(*bar, 60));
    // Breaks in on 90 while the blow is waiting. The blow must not slip in between: it comes after
    // 80, so the bar ends at 0.6.
    bar->SetFillAmount(80, 100, true);
    stage.Run(5);
    EXPECT_NEAR(Fill(), 0.6, 1e-6);
}

TEST_F(ProgressBarTest, NeverCountsBeyondItsValue) {
    bar->AnimateText = true;
    bar->SetFillAmount(12500, 12500);
    // A hundred frames of 0.03 s cover the whole fill and two seconds beyond. stoi stops at the
    // slash and reads the first number alone.
    for (int frame = 0; frame < 100; frame++) {
        stage.Frame(0.03);
        EXPECT_LE(std::stoi(Words()), 12500);
    }
}

TEST_F(ProgressBarTest, SubBarsNeverReachFurther) {
    bar->SetInstant(80, 100, 0);
    // 200 of 100 would be twice the bar; the sub bar is cut to the main fill of 0.8 and then sinks
    // along with it.
    bar->SetSubBarFill(0, 200, 100);
    EXPECT_FLOAT_EQ(bar->SubBars[0]->CurrentFill(), 0.8f);
    EXPECT_FALSE(bar->SubBars[1]->IsVisible());
    bar->SetFillAmount(30, 100);
    stage.Run(0.5);
    EXPECT_FLOAT_EQ(bar->SubBars[0]->Bar().Fill(), Fill());
    bar->HideSubBar(0);
    EXPECT_FALSE(object.Child(1).ActiveSelf());
}

// A clip whose call comes later than the bar's next change.
struct LateClips : Component, ITriggers {
    std::vector<std::string> Set;
    void SetTrigger(std::string_view name) override { Set.emplace_back(name); }
    // Says that the calls for "Refresh" and "Hide" come from the clip, so the sub bar waits for
    // them. The test makes these calls by hand, as late as it likes.
    bool Makes(std::string_view trigger, std::string_view) const override { return trigger != "Show"; }
};

TEST_F(ProgressBarTest, AnAnimatedSubBarOutlivesALateHide) {
    auto& sub = *bar->SubBars[1];
    auto& clips = object.Child(2).Add<LateClips>();
    sub.Animate = true;
    sub.SetFill(0.5f);
    // The picture stays at 0.5 until the clip calls Refresh. By then 0.3 has replaced 0.4, and one
    // "Refresh" trigger has served both changes.
    sub.SetFill(0.4f);
    EXPECT_FLOAT_EQ(sub.CurrentFill(), 0.5f);
    sub.SetFill(0.3f);
    sub.Refresh();
    EXPECT_FLOAT_EQ(sub.CurrentFill(), 0.3f);
    sub.Hide(false);
    sub.SetFill(0.2f);
    // This call belongs to a hide that the new fill has overtaken, so it must not hide the bar;
    // the second one, with no fill in between, does.
    sub.FinishHide();
    EXPECT_TRUE(sub.IsVisible());
    EXPECT_THAT(clips.Set, testing::ElementsAre("Show", "Refresh", "Hide", "Show"));
    sub.Hide(false);
    sub.FinishHide();
    EXPECT_EQ(sub.State, SubBarStates::Hidden);
}

TEST_F(ProgressBarTest, CompanionsFollowTimersAndProgress) {
    auto& refresher = object.Add<ProgressBarRefresher>();
    refresher.ProgressBar = bar;
    float progress = 0.25f;
    // Set reads the function at once, later signals read it again. Capturing by reference lets
    // them see the new progress.
    refresher.Set([&] { return progress; });
    EXPECT_FLOAT_EQ(Fill(), 0.25f);
    progress = 0.5f;
    stage.World.The<ClientSignals>().RefreshTimers();
    EXPECT_FLOAT_EQ(Fill(), 0.5f);
    // A disabled refresher must ignore the signal, so the fill stays at 0.5 although progress has
    // moved on.
    refresher.SetEnabled(false);
    progress = 0.75f;
    stage.World.The<ClientSignals>().RefreshTimers();
    EXPECT_FLOAT_EQ(Fill(), 0.5f);

    auto& markers = object.Add<ColorProgressionMarkers>();
    markers.SetMarkerObjects({object.Child(1), object.Child(2)});
    // With a progress of 1 the first of the two markers is lit and the second is not.
    markers.SetProgress(1);
    EXPECT_EQ(object.Child(1).Get<Image>()->Color, markers.EnableColor);
    EXPECT_EQ(object.Child(2).Get<Image>()->Color, markers.DisableColor);
}

}

/*
 * Builds small text, colour and panel components from snippets of markup, moves the stage's clock
 * by hand and compares texts, colours and active flags with what is due at that moment. The tests
 * on WidgetsOfTexts call Make first, because it keeps the built object in Made, which Panels and
 * the colour checks read later. The last test leaves the snippets and runs a loading screen
 * instead.
 */
#include "client/shell/client_signals.h"
#include "client/ui/widgets/fader.h"
#include "client/ui/widgets/text_helpers.h"
#include "tests/support/content_stage.h"
#include "tests/support/screen_run.h"

using namespace Qor;
using namespace Qor::Client;
using namespace Qor::Platform;

namespace {

constexpr Color Red{1, 0, 0, 1}, Green{0, 1, 0, 1}, Blue{0, 0, 1, 1};

struct WidgetsOfTexts : ContentStage {
    Object* Made = nullptr;

    // Hides the Make of the base and adds a frame of zero seconds, so the world has run once while
    // no wait or fade has moved on.
    Object& Make(const std::string& test) {
        Made = &ContentStage::Make(test);
        Stage.Frame(0);
        return *Made;
    }
    // Goes by each child's own flag and keeps the order of the children: "CA" means that both are
    // on and A comes after C.
    std::string Panels() {                                                  // those that are seen, front last
        std::string names;
        for (auto& child : Made->Children())
            if (child->ActiveSelf()) names += child->Name;
        return names;
    }
};

TEST_F(WidgetsOfTexts, AProxyWritesToAllItsTexts) {
    auto& proxy = *Make(R"(<box id="Test"><TextProxy/><text name="A" text="5"/><box><text name="B" text="5"/></box></box>)").Get<TextProxy>();
    EXPECT_EQ(proxy.Text(), "5");
    proxy.SetText("6");
    proxy.SetColor(Red);
    EXPECT_EQ(Stage.TextOf("A") + Stage.TextOf("B"), "66");
    EXPECT_EQ(Made->Search("B")->Get<Text>()->Color, Red);
}

TEST_F(WidgetsOfTexts, ColoursChangeAtOnceOrLaterAndTheLatestCounts) {
    auto& colors = *Make(R"(<text id="Test"><TextColor colors="#f00 #0f0 #00f"/></text>)").Get<TextColor>();
    auto color = [&] { return Made->Get<Text>()->Color; };
    EXPECT_EQ(color(), Red);
    // An index outside the three colours ends at the nearest one: 7 gives the last, Blue, and -1
    // the first, Red.
    for (auto [index, expected] : {std::pair(1, Green), std::pair(7, Blue), std::pair(-1, Red)}) {
        colors.SetColor(index);
        EXPECT_EQ(color(), expected) << index;
    }
    // Waits 0.5 s, then fades for 0.5 s. Three frames of 0.25 s end in the middle of the fade, so
    // Red and Green are mixed half and half.
    colors.SetColor(1, 0.5f, 0.5f);
    for (double seconds : {0.25, 0.25, 0.25}) Stage.Frame(seconds);
    EXPECT_EQ(color(), (Color{0.5f, 0.5f, 0, 1}));
    colors.SetColor(2);
    Stage.Frame(0.25);
    EXPECT_EQ(color(), Green) << "a fade goes to its end";

    colors.SetColor(0, 0.5f);
    Stage.Frame(0.25);
    // A call without a wait replaces one that is still waiting: Red was due 0.25 s later and must
    // not come.
    colors.SetColor(2);
    Stage.Run(1);
    EXPECT_EQ(color(), Blue) << "instead of what waited";
    Made->SetActive(false);
    colors.SetColor(0, 0.5f);
    Stage.Run(1);
    Made->SetActive(true);
    EXPECT_EQ(color(), Blue) << "the wait begins when it is seen";
    Stage.Run(0.6);
    EXPECT_EQ(color(), Red);
}

TEST_F(WidgetsOfTexts, RefreshersWorkWithTheTimers) {
    auto& object = Make(R"(<text id="Test"><TextRefresher/><CallbackRefresher/></text>)");
    int32_t seconds = 3, calls = 0;
    object.Get<TextRefresher>()->Set("{0} left", [&] { return Format("{0}", seconds); });
    object.Get<CallbackRefresher>()->Set([&] { return seconds <= 1; }, [&] { calls++; });
    auto tick = [&] {
        seconds--;
        // The timers are refreshed by hand, so the countdown needs no stage time. The lambdas hold
        // seconds and calls by reference and see each change.
        Stage.World.The<ClientSignals>().RefreshTimers();
        return object.Get<Text>()->GetText();
    };
    EXPECT_EQ(object.Get<Text>()->GetText(), "3 left");
    EXPECT_EQ(tick(), "2 left");
    EXPECT_EQ(calls, 0);
    EXPECT_EQ(tick(), "1 left");
    EXPECT_EQ(calls, 1);
    object.SetActive(false);
    // The count has gone on to 0, but an inactive object neither rewrites its text nor makes its
    // callback.
    EXPECT_EQ(tick(), "1 left");
    EXPECT_EQ(calls, 1);
}

TEST_F(WidgetsOfTexts, AFaderShowsOneOfItsPanels) {
    auto& fader = *Make(R"(<box id="Test"><Fader/><box name="A"/><box name="B"/><box name="C"/></box>)").Get<Fader>();
    EXPECT_EQ(Panels(), "C");
    fader.FadeTo("A");
    Stage.Run(0.5);
    EXPECT_EQ(Panels(), "CA") << "above the old one, which stays until the end";
    EXPECT_NEAR(Made->Find("A")->Get<VisibilityGroup>()->Alpha, 0.5, 0.05);
    // The fade to A is still running, so both requests wait and C takes the place of B. After 1.1
    // s in all A is complete and C is already fading in above it.
    fader.FadeTo("B");
    fader.FadeTo("C");
    Stage.Run(0.6);
    EXPECT_EQ(Panels(), "AC");
    Stage.Run(1);
    EXPECT_EQ(Panels(), "C") << "only the last one asked for";
    // A duration of zero switches at once, without a frame in between.
    fader.FadeTo("B", 0);
    EXPECT_EQ(Panels(), "B");
    EXPECT_EQ(Stage.Log.size(), 0u);
    fader.FadeTo("D");
    EXPECT_EQ(Panels(), "B");
    EXPECT_THAT(Stage.Log, testing::ElementsAre("Couldn't find element! Name: D"));
}

TEST_F(WidgetsOfTexts, AnImageRunsThroughItsColours) {
    auto& object = Make(R"(<image id="Test" sprite="Star"><CycleImageColors/></image>)");
    object.Get<CycleImageColors>()->SetColors({Red, Green, Blue});
    // Starting half a second in puts each look in the middle of a stay or a change: 0.5 s is Red,
    // 1.5 s half Red and half Green, 2.5 s Green, and 6.5 s Red again.
    Stage.Frame(0.5);                                                       // each stays for a second, and runs for another
    for (auto expected : {Red, Color{0.5f, 0.5f, 0, 1}, Green, Color{0, 0.5f, 0.5f, 1}, Blue, Color{0.5f, 0, 0.5f, 1}, Red}) {
        EXPECT_EQ(object.Get<Image>()->Color, expected);
        Stage.Frame(1);
    }
}

struct LoadingScreen : ScreenRun {};

TEST_F(LoadingScreen, ShortensTheWaitWithTips) {
    Stage.Frame();
    auto first = Stage.TextOf("Tip");
    EXPECT_THAT(first, testing::Not(testing::IsEmpty()));
    Stage.At("NextTipButton").Get<Platform::Button>()->OnClick();           // the small game is there before a finger could be
    EXPECT_NE(Stage.TextOf("Tip"), first);
}

}

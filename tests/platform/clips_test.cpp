/*
 * Runs animation clips read from XML against a small world and checks what they move and what they
 * call. The fixture makes a monster below Hall, and calls from the clips write lines into a Diary
 * on Hall, which the tests take and compare. Tests start clips through triggers, values or
 * controllers on the Animator, move time with World.Frame, and then read poses, calls and waiting
 * routines. Because that Diary sits outside the monster, it still gets lines when the monster is
 * hidden or destroyed.
 */
#include "platform/content/animator.h"
#include "platform/content/content.h"
#include "platform/ui/ui.h"
#include "tests/support/log_lines.h"

#include <gmock/gmock.h>

namespace Qor::Platform {
namespace {

using ::testing::ElementsAre;
using ::testing::IsEmpty;

struct Diary : Component {                                                  // what clips have called
    Strings Lines;
    void Note(std::string line) { Lines.push_back(line); }
    // Hands over the lines and leaves the list empty, so each check sees just what was called
    // since the last one.
    Strings Take() { return std::exchange(Lines, {}); }
};
struct OwnDiary : Component {
    Strings Lines;
    void Note(std::string line) { Lines.push_back(line); }
};
struct Rolling : Component {
    float Part = -1;
};

struct Clips : testing::Test {
    Clips() {
        AddInterface(World);
        World.Types.Add<Diary>("Diary").Call("Note", &Diary::Note);
        World.Types.Add<OwnDiary>("OwnDiary").Call("Note", &OwnDiary::Note);
        World.Types.Add<Rolling>("Rolling").Curve("Part", &Rolling::Part);
        World.The<Content>().AddFile("clips.xml", R"(<content><box id="Monster"><OwnDiary/>
            <clip on="Attack" len="1" part="Body" y="0 20@0.5 0" scale="1 2">
                <call at="0.25" to="Diary.Note raise"/><call at="0.5" to="Diary.Note strike"/><call to="Diary.Note rest"/></clip>
            <clip on="Hurt Pushed" len="0.2" part="Body" y="0 -5"/>
            <clip on="Die" len="0.6" alpha="1 0"><call at="0.3" to="OwnDiary.Note fall"/><call to="Diary.Note dead"/></clip>
            <clip on="Idle" len="0.5" loop="1" part="Body" Rolling.Part="0 1"><call to="Diary.Note round"/></clip>
            <clip on="start"><call to="Diary.Note start"/></clip>
            <box name="Body"><Rolling/></box></box></content>)");
        Monster = World.The<Content>().Make("Monster", Hall);
        // This frame brings the call of the start clip; taking it on the next line lets the tests
        // begin with an empty diary.
        World.Frame(0.1);
        Calls.Take();
    }
    void Trigger(std::string_view name) { Monster->Get<Animator>()->SetTrigger(name); }
    LogLines Log;
    Platform::World World;
    Object& Hall = World.Root.AddChild("Hall");
    Diary& Calls = Hall.Add<Diary>();
    Ref<Object> Monster;
};

TEST_F(Clips, MovePartsAndMakeTheirCallsInTime) {
    auto& body = *Monster->Find("Body");
    World.Post([&] { Trigger("Attack"); });
    World.Frame(0.25);                                                      // starts in the frame of its trigger
    // The trigger is posted and so runs inside the frame: the clip is still at its beginning, and
    // the 0.25 s of this frame don't count for it.
    EXPECT_EQ(*body.Pose, Pose());
    EXPECT_TRUE(Monster->Get<Animator>()->Playing("Attack"));
    World.Frame(0.25);
    EXPECT_FLOAT_EQ(body.Pose->Offset.Y, 10);
    EXPECT_THAT(Calls.Take(), ElementsAre("raise"));
    World.Frame(0.25);
    EXPECT_FLOAT_EQ(body.Pose->Offset.Y, 20);
    EXPECT_FLOAT_EQ(body.Pose->Scale, 1.5f);

    Trigger("Pushed");                                                      // takes the height over, and keeps it
    World.Frame(0.1);
    World.Frame(0.3);
    EXPECT_FLOAT_EQ(body.Pose->Offset.Y, -5);
    // Attack still drives the scale: at 0.5 + 0.1 + 0.3 = 0.9 s that is about 1.9. The height now
    // belongs to the Pushed clip, which is why it is -5 after Attack's end and not 0.
    EXPECT_GT(body.Pose->Scale, 1.5f);
    World.Frame(1);
    EXPECT_FLOAT_EQ(body.Pose->Offset.Y, -5);
    EXPECT_FLOAT_EQ(body.Pose->Scale, 2);
    EXPECT_FALSE(Monster->Get<Animator>()->Playing("Attack"));
    EXPECT_THAT(Calls.Take(), ElementsAre("strike", "rest"));
    EXPECT_EQ(body.Position(), Monster->Position());                        // its place has never changed

    Monster->SetActive(false);
    EXPECT_FALSE(body.Pose);
}

// Flows wait for calls: whatever happens to the monster, each comes once, in order and within a frame.
TEST_F(Clips, OwedCallsAreAlwaysMade) {
    struct Case {
        std::string_view What;
        std::function<void()> Do;
        Strings Calls;
    };
    // The cases build on each other and must keep this order: "hidden" leaves the monster hidden
    // for the next one, "shown again" undoes that, and "destroyed" comes last because nothing
    // brings the monster back. The start clip calls when the monster becomes active again, also
    // through its parent.
    const Case cases[] = {
        {"one long frame", [] {}, {"raise", "strike", "rest"}},
        {"hidden", [&] { Trigger("Attack"), Monster->SetActive(false); }, {"raise", "strike", "rest"}},
        {"triggered while hidden", [&] { Trigger("Attack"); }, {"raise", "strike", "rest"}},
        {"shown again", [&] { Monster->SetActive(true); }, {"start"}},
        {"started over",
         [&] { Trigger("Attack"), World.Frame(0.01), World.Frame(0.3), Trigger("Attack"); },
         {"raise", "strike", "rest", "raise", "strike", "rest"}},
        {"its parent hidden",
         [&] { Trigger("Attack"), Hall.SetActive(false), Hall.SetActive(true); },
         {"raise", "strike", "rest", "start"}},
        {"destroyed", [&] { Trigger("Attack"), Monster->Destroy(); }, {"raise", "strike", "rest"}},
    };
    Trigger("Attack");
    World.Frame(0.1);
    for (auto& [what, act, calls] : cases) {
        act();
        World.Frame(5);
        World.Frame(5);
        EXPECT_EQ(Calls.Take(), calls) << what;
    }
    EXPECT_THAT(Log, IsEmpty());
}

TEST_F(Clips, CallsToItselfEndWithAnObjectOrItsNextUse) {
    auto& own = *Monster->Get<OwnDiary>();
    Trigger("Die");
    Monster->SetActive(false);
    Monster->Get<Animator>()->OnSpawned();                                  // out of its pool again, in the same frame
    Monster->SetActive(true);
    World.Frame(0.1);
    // The "fall" owed to the monster's own diary is dropped, while "dead", owed to the Diary
    // outside, is still made. The "start" after it comes from the new SetActive(true).
    EXPECT_THAT(own.Lines, IsEmpty());
    EXPECT_THAT(Calls.Take(), ElementsAre("dead", "start"));

    Trigger("Die");
    Monster->Destroy();
    World.Frame(0.1);
    EXPECT_THAT(Calls.Take(), ElementsAre("dead"));
}

TEST_F(Clips, RoutinesWaitForTheirEnd) {
    struct MonsterView : View {
        Cue Attack{*this, "Attack"};
        Cue Idle{*this, "Idle"};
    } view;
    view.Bind(*Monster);
    auto fight = [](const Cue& cue) -> Routine { co_yield cue.Play(); };
    auto wait = [&](const Cue& cue) { return World.Coroutines.Start("Fight", fight(cue)); };
    auto steps = [&](const Running& running) {
        int frames = 0;
        // The limit of 100 frames ends the count for a routine that never finishes, and the checks
        // below then fail.
        for (; running && frames < 100; frames++) World.Frame(0.1);
        return frames;
    };
    EXPECT_NEAR(steps(wait(view.Attack)), 10, 1);
    EXPECT_LT(steps(wait(view.Idle)), 2) << "what loops has no end";
    // Here too the order matters: the monster stays hidden from the second case into the third,
    // and destroyed from the fourth into the fifth. So a routine is also started on a monster
    // already hidden or gone, and must end just as soon.
    const std::pair<const char*, std::function<void()>> ends[] = {
        {"started anew", [&] { view.Attack.Go(); }},
        {"hidden", [&] { Monster->SetActive(false); }},
        {"hidden before", [] {}},
        {"destroyed", [&] { Monster->SetActive(true), view.Attack.Go(), Monster->Destroy(); }},
        {"destroyed before", [] {}},
    };
    for (auto& [what, end] : ends) {
        auto waiting = wait(view.Attack);
        end();
        EXPECT_LT(steps(waiting), 2) << what;
    }
}

TEST_F(Clips, LoopsCallOnceInEachRound) {
    Trigger("Idle");
    World.Frame(1.75);                                                      // three rounds and a half
    EXPECT_THAT(Calls.Take(), ElementsAre("round", "round", "round"));
    // 1.75 s in rounds of 0.5 s leaves 0.25 s, the middle of the fourth round, where the curve
    // from 0 to 1 is at 0.5.
    EXPECT_FLOAT_EQ(Monster->Find("Body")->Get<Rolling>()->Part, 0.5f);
    World.Time.Scale = 0;                                                   // clips run in game time
    World.Frame(10);
    EXPECT_THAT(Calls.Take(), IsEmpty());
}

// A clip on a value: once for each change, its call once, and its last state is back whenever the object appears.
TEST_F(Clips, FollowValues) {
    World.The<Content>().AddFile("tab.xml", R"(<content><box id="Tab">
        <clip on="Open" len="0.2" part="Body" y="0 7"><call to="Diary.Note open"/></clip>
        <clip on="!Open" len="0.2" part="Body" y="7 2"><call to="Diary.Note closed"/></clip>
        <clip on="Boost>1" len="1" loop="1" part="Body" scale="1 3"><call to="Diary.Note high"/></clip>
        <clip on="start"><call to="Diary.Note start"/></clip><box name="Body"/></box></content>)");
    auto& tab = World.The<Content>().Make("Tab", Hall);
    auto& body = *tab.Find("Body");
    auto& animator = *tab.Get<Animator>();
    World.Frame(0.1);
    // After 0.1 of its 0.2 s, a clip that was playing would be at 4.5. The height is 2 because the
    // clip on !Open shows its end state at once, and its call is not made.
    EXPECT_FLOAT_EQ(body.Pose->Offset.Y, 2) << "what holds from the beginning";
    EXPECT_THAT(Calls.Take(), ElementsAre("start"));

    animator.SetBool("Open", true);
    for (int i = 0; i < 4; i++) World.Frame(0.2), animator.SetBool("Open", true);
    EXPECT_FLOAT_EQ(body.Pose->Offset.Y, 7);
    animator.SetInt("Boost", 2);
    World.Frame(0.5);
    animator.SetInt("Boost", 3);                                            // it holds on
    EXPECT_FLOAT_EQ(body.Pose->Scale, 2);
    EXPECT_THAT(Calls.Take(), ElementsAre("open"));

    tab.SetActive(false);
    World.Frame(0.1);
    EXPECT_THAT(Calls.Take(), ElementsAre("high"));                         // of the round that was cut off
    tab.SetActive(true);
    EXPECT_FLOAT_EQ(body.Pose->Offset.Y, 7);
    World.Frame(0.5);
    // The loop has begun a new round: going on from the old 0.5 s, it would have reached its end
    // and called "high".
    EXPECT_FLOAT_EQ(body.Pose->Scale, 2) << "loops go on";
    EXPECT_THAT(Calls.Take(), ElementsAre("start"));

    tab.SetActive(false);
    World.Frame(0.1);
    Calls.Take();
    animator.OnSpawned();                                                   // out of a pool again: nothing starts
    tab.SetActive(true);
    World.Frame(0.1);
    // OnSpawned has reset Open, so !Open holds again, with its end state and without its call.
    EXPECT_FLOAT_EQ(body.Pose->Offset.Y, 2);
    EXPECT_THAT(Calls.Take(), ElementsAre("start"));
}

TEST_F(Clips, ControllersAreValuesOfWhichOneIsOn) {
    auto& animator = *Monster->Get<Animator>();
    animator.SetController("Locked");
    animator.SetController("Die");
    EXPECT_FALSE(animator.GetBool("Locked"));
    EXPECT_TRUE(animator.Playing("Die"));
    World.Frame(0.1), World.Frame(1);
    EXPECT_THAT(Calls.Take(), ElementsAre("dead"));                         // the clip ran once
}

}
}

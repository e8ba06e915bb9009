/*
 * Drives a world by calling Frame and checks in which order callbacks, signal listeners and
 * routines run. Witness, Closing and the routines append lines to the shared list seen; Taken()
 * hands them over and empties it, so an expectation covers what has happened since the last call.
 * Exceptions thrown inside callbacks, listeners and routines don't reach the test but are read
 * from log.
 */
#include "platform/scene/world.h"
#include "tests/support/log_lines.h"

#include <gtest/gtest.h>

using namespace Qor;
using namespace Qor::Platform;

namespace {

std::vector<std::string> seen;

// A line is the owner's name and the callback, so an object must still have its name when
// OnDestroy runs. The same methods also serve as plain listeners of signals.
struct Witness : Component {
    void Awake() override { Note("awake"); }
    void OnEnable() override { Note("on"); }
    void Start() override { Note("start"); }
    void Update() override { Note("update"); }
    void LateUpdate() override { Note("late"); }
    void OnDisable() override { Note("off"); }
    void OnDestroy() override { Note("destroyed"); }
    void OnRectChanged() override { Note("rect"); }
    void Note(const char* what) { seen.push_back(Owner().Name + " " + what); }
};

struct Callback : Component {
    std::function<void()> OnUpdate;
    void Update() override { OnUpdate(); }
};

std::vector<std::string> Taken() { return std::exchange(seen, {}); }
using Lines = std::vector<std::string>;

struct LifeTest : testing::Test {
    // seen outlives a single test. This runs after log and world are made, so it drops whatever
    // they or an earlier test left there.
    LifeTest() { seen.clear(); }
    LogLines log;
    World world;
};

TEST_F(LifeTest, CallbacksComeInTheirOrder) {
    auto& parent = world.Workshop.AddChild("a");
    parent.Add<Witness>();
    auto& child = parent.AddChild("b");
    child.Add<Witness>();
    parent.AddChild("c").Add<Witness>();
    parent.Find("c")->SetActive(false);
    EXPECT_EQ(Taken(), Lines());
    // Nothing wakes below Workshop. Under Root the active objects do, and both are awake before
    // the first is on; c is switched off and has to wait.
    parent.SetParent(world.Root);
    EXPECT_EQ(Taken(), (Lines{"a awake", "b awake", "a on", "b on"}));
    world.Frame(0.1);
    EXPECT_EQ(Taken(), (Lines{"a start", "b start", "a update", "b update", "a late", "b late"}));
    parent.SetActive(false);
    // c is now on by itself but still below an inactive parent, so it wakes only when a is
    // switched on.
    parent.Find("c")->SetActive(true);
    EXPECT_EQ(Taken(), (Lines{"a off", "b off"}));
    parent.SetActive(true);
    EXPECT_EQ(Taken(), (Lines{"c awake", "a on", "b on", "c on"}));
    child.SetSize({10, 10});
    parent.Destroy();
    EXPECT_EQ(Taken(), (Lines{"b rect", "a off", "b off", "c off", "a destroyed", "b destroyed", "c destroyed"}));
    world.Frame(0.1);
    EXPECT_EQ(Taken(), Lines());
    EXPECT_EQ(world.Root.ChildCount(), 0u);
}

TEST_F(LifeTest, DestroyedByItsOwnCallback) {
    auto& object = world.Root.AddChild("a");
    auto& callback = object.Add<Callback>();
    Ref<Callback> reference = callback;
    Ref<Object> next = world.Root.AddChild("b");
    int calls = 0;
    // The object is still used after its Destroy, so it must live until the callback has returned.
    // b has started but is gone before its own update, and the child that comes too late never
    // wakes.
    callback.OnUpdate = [&] {
        calls++;
        object.Destroy();
        next->Destroy();
        callback.Owner().AddChild("too late").Add<Witness>();
    };
    next->Add<Witness>();
    seen.clear();
    world.Frame(0.1);
    world.Frame(0.1);
    EXPECT_EQ(calls, 1);
    EXPECT_EQ(Taken(), (Lines{"b start", "b off", "b destroyed"}));
    EXPECT_FALSE(reference);
    EXPECT_EQ(next, nullptr);
    EXPECT_THROW(reference->SetEnabled(false), std::logic_error);
}

TEST_F(LifeTest, AnExceptionIsLoggedAndTheFrameGoesOn) {
    auto& callback = world.Root.AddChild("a").Add<Callback>();
    callback.OnUpdate = [] { throw std::runtime_error("broken"); };
    world.Root.AddChild("b").Add<Witness>();
    Signal<int> signal;
    int sum = 0;
    signal.Add([](int) { throw std::runtime_error("deaf"); });
    signal.Add([&](int value) { sum += value; });
    Taken();
    world.Frame(0.1);
    signal(5);
    EXPECT_EQ(Taken(), (Lines{"b start", "b update", "b late"}));
    EXPECT_EQ(sum, 5);
    EXPECT_EQ(log.Take(), (Lines{"/a Callback: broken", "A listener: deaf"}));
}

TEST_F(LifeTest, ListenersGoWithTheirOwnersAlsoWhileItRuns) {
    auto& first = world.Root.AddChild("a").Add<Witness>();
    auto& second = world.Root.AddChild("b").Add<Witness>();
    Taken();
    auto signal = std::make_unique<Signal<>>();
    signal->Add<&Witness::Start>(first);
    // Adding the same method of the same object again has no effect: "a start" comes once.
    signal->Add<&Witness::Start>(first);
    // Listeners that go while the signal runs are passed over, so neither the update of b nor the
    // late of a is written.
    signal->Add(first, [&] { second.Owner().Destroy(); signal->Remove<&Witness::LateUpdate>(first); });
    signal->Add<&Witness::Update>(second);
    signal->Add<&Witness::LateUpdate>(first);
    // The signal itself goes here, yet the listener after this one is still called.
    signal->Add([&] { signal.reset(); });
    signal->Add<&Witness::Awake>(first);
    (*signal)();
    EXPECT_EQ(Taken(), (Lines{"a start", "b off", "b destroyed", "a awake"}));
}

// --- routines ---------------------------------------------------------------------------------------------------------

struct Closing {
    const char* Name;
    ~Closing() { seen.push_back(std::string(Name) + " closed"); }
};

// The name is taken by value: a routine keeps its parameters in its frame, and a reference to a
// temporary would dangle after the first wait. With a count of 0 it ends without waiting.
Routine Steps(std::string name, int count) {
    for (int i = 1; i <= count; i++) {
        seen.push_back(name + std::to_string(i));
        co_yield Nothing;
    }
}

Routine Timed() {
    co_yield WaitSeconds(1);
    seen.push_back("second");
    co_yield EndOfFrame();
    seen.push_back("end of frame");
    co_yield Steps("nested", 1);
    seen.push_back("after nested");
}

Routine WaitForOther(Running other) {
    co_yield other.Wait();
    seen.push_back("waited");
}

Routine StartAndWait(World& world) {
    co_yield world.Coroutines.Start("child", Steps("child", 2)).Wait();
    seen.push_back("after child");
    co_yield world.Coroutines.Start("child", Steps("none", 0)).Wait();
    seen.push_back("a frame later");
}

Routine Broken() {
    co_yield Nothing;
    throw std::runtime_error("broken");
}

struct Runner : Component {
    Routine Forever(const char* name) {
        Closing closing(name);
        for (;;) co_yield Nothing;
    }
    Routine DestroyingItself() {
        Closing closing("own");
        co_yield Nothing;
        // The routine isn't cut off here: it runs on to its next co_yield and is closed there.
        Owner().Destroy();
        seen.push_back(Owner().Name + " goes on to its next wait");
        co_yield Nothing;
        seen.push_back("never");
    }
};

TEST_F(LifeTest, RoutinesGoOnWhenTheirWaitIsOver) {
    world.Draw.Add([] { seen.push_back("draw"); });
    world.Time.Scale = 2;
    world.Coroutines.Start("timed", Timed());
    // Scaled by 2 this is 0.8 seconds. The next frame makes it 1.2, which ends the wait for 1.
    world.Frame(0.4);
    EXPECT_EQ(Taken(), (Lines{"draw"}));
    world.Frame(0.2);
    EXPECT_EQ(Taken(), (Lines{"second", "draw", "end of frame", "nested1"}));
    world.Frame(0);
    EXPECT_EQ(Taken(), (Lines{"after nested", "draw"}));
}

TEST_F(LifeTest, WhoeverWaitsGoesOnInTheFrameInWhichTheOtherEnds) {
    auto& first = world.Root.AddChild("a").Add<Runner>();
    Running other;
    auto waitLater = [&] { world.Coroutines.Start("waiting", WaitForOther(other)); };
    other = world.Coroutines.Start("broken", Broken());
    waitLater();
    world.Frame(0.1);
    EXPECT_EQ(Taken(), Lines{"waited"});
    EXPECT_EQ(log.Take(), Lines{"broken: broken"});

    other = first.Run(first.Forever("first"));
    waitLater();
    first.Owner().Destroy();
    EXPECT_FALSE(other);
    world.Frame(0.1);
    EXPECT_EQ(Taken(), (Lines{"first closed", "waited"}));

    // Start runs a routine at once up to its first wait, so child1 is written before the frame and
    // child2 in it. Waiting for "none", which has already ended, still takes a frame.
    world.Coroutines.Start("parent", StartAndWait(world));
    world.Frame(0.1);
    EXPECT_EQ(Taken(), (Lines{"child1", "child2"}));
    world.Frame(0.1);
    EXPECT_EQ(Taken(), (Lines{"after child"}));
    world.Frame(0.1);
    EXPECT_EQ(Taken(), (Lines{"a frame later"}));
}

TEST_F(LifeTest, RoutinesEndWithTheirObject) {
    auto& runner = world.Root.AddChild("a").Add<Runner>();
    auto bound = runner.Run(runner.Forever("bound"));
    auto free = runner.Coroutines().Start("free", runner.Forever("free"));
    // Run ties a routine to the object being active, not to the component being enabled. The one
    // from Coroutines().Start goes on until the object is destroyed.
    runner.SetEnabled(false);
    EXPECT_TRUE(bound);
    runner.Owner().SetActive(false);
    EXPECT_EQ(Taken(), Lines{"bound closed"});
    EXPECT_TRUE(free);
    // The body is never entered, so no "refused closed" turns up in the lines below.
    EXPECT_FALSE(runner.Run(runner.Forever("refused")));
    runner.Owner().Destroy();
    world.Frame(0.1);
    EXPECT_EQ(Taken(), Lines{"free closed"});

    auto& other = world.Root.AddChild("b").Add<Runner>();
    other.Run(other.DestroyingItself());
    world.Frame(0.1);
    EXPECT_EQ(Taken(), (Lines{"b goes on to its next wait", "own closed"}));
}

}

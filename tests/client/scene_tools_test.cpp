/*
 * Checks the helpers that search, empty, show, animate and move objects of a scene, in a bare
 * world without screens or content files. Most searches run on small trees that Tree builds from a
 * line of text, with one letter for each object's name. The expected results fix which of several
 * matches wins, and whether a helper throws, gives null or does nothing when there is none.
 */
#include "client/shell/scene_tools.h"
#include "tests/support/log_lines.h"

#include <gtest/gtest.h>

using namespace Qor;
using namespace Qor::Client;
using namespace Qor::Platform;

namespace {

struct Mark : Component {};

struct SceneToolsTest : testing::Test {
    // "a(b(c) d)": a with the children b and d
    Object& Tree(std::string_view text) {
        // A letter becomes a child of parent, and "(" makes the last letter the new parent. In
        // "a(b(c) d)", the ")" after c leads back from b to a, so d becomes a child of a. The text
        // has to begin with a letter, which is the object returned.
        Object* parent = &world.Root;
        Object* last = nullptr;
        Object* first = nullptr;
        for (char letter : text) {
            if (letter == '(') parent = last;
            else if (letter == ')') parent = parent->Parent();
            else if (letter != ' ') last = &parent->AddChild(std::string(1, letter));
            if (!first) first = last;
        }
        return *first;
    }
    LogLines log;
    World world;
};

TEST_F(SceneToolsTest, ObjectsAreFoundByName) {
    auto& root = Tree("r(a(x b(y)) x b(z(y x)))");
    EXPECT_EQ(&FindRecursive(root, "x"), &root.Child(1)) << "a child comes before what lies below an earlier one";
    // Two objects are called y, both three levels down. The one below the earlier child wins.
    EXPECT_EQ(&FindRecursive(root, "y"), &root.Child(0).Child(1).Child(0));
    // With a path, x has to lie below z, so the two nearer ones called x don't count.
    EXPECT_EQ(FindRecursiveBreadthFirst(root, "z/x"), &root.Child(2).Child(0).Child(1));
    EXPECT_EQ(FindRecursiveBreadthFirst(root, "r"), &root);
    EXPECT_EQ(FindRecursiveBreadthFirst(root, "q"), nullptr);
    EXPECT_EQ(FindParent(root.Child(0).Child(0), "r"), &root);
    // Where the breadth-first search gives null, this one throws. The next line throws as well: x
    // exists but has no Mark.
    EXPECT_THROW(FindRecursive(root, "q"), std::invalid_argument);
    EXPECT_THROW(FindComponentInChildren<Mark>(root, "x"), std::invalid_argument);
    EXPECT_THROW(FindParent({}, "r"), std::invalid_argument);
}

TEST_F(SceneToolsTest, EveryLookupKnowsTheShortName) {
    auto& root = Tree("r(a b)");
    // The part after the dot is the short name, and the lists of names to leave out go by it too.
    root.Child(0).Name = "Card.Icon";
    root.Child(0).Add<Mark>();
    std::string_view icon[] = {"Icon"};
    EXPECT_EQ(FindChildRecursively(root, "Icon"), &root.Child(0));
    EXPECT_TRUE(GetComponentsInChildren<Mark>(root, icon).empty());
    DespawnChildren(root, true, icon);
    // Only b is gone; the card was spared by its short name.
    EXPECT_EQ(root.ChildCount(), 1u);
}

TEST_F(SceneToolsTest, ComponentsAreFoundBelow) {
    auto& root = Tree("r(a(b) c(d(e)) f)");
    for (auto name : {"a", "e", "f"}) FindRecursive(root, name).Add<Mark>();
    std::string_view ignored[] = {"f"};
    // Marks sit on a, e and f. This search looks at direct children only, so e doesn't count, and
    // f is left out by name.
    EXPECT_EQ(GetComponentsInChildren<Mark>(root, ignored).size(), 1u);
    root.Child(0).SetActive(false);
    // The single search goes deeper: it passes over the inactive a and finds e.
    EXPECT_EQ(&GetComponentInChildren<Mark>(root, false)->Owner(), &FindRecursive(root, "e"));
    EXPECT_EQ(&GetComponentInChildren<Mark>(root, true)->Owner(), &root.Child(0));
    root.SetActive(false);
    // Below an inactive root nothing is active, and the search then takes a, which is itself
    // switched off.
    EXPECT_EQ(&GetComponentInChildren<Mark>(root, false)->Owner(), &root.Child(0));
}

TEST_F(SceneToolsTest, ChildrenGoBackToTheirPools) {
    auto& root = Tree("r(a(b) c d)");
    // Stands in for the templates of real content, so that the pool has something to spawn.
    world.The<Templates>().Make = [](std::string_view, Object& parent) -> Object& { return parent.AddChild("pooled"); };
    auto spawn = [&](Object& parent) -> Ref<Object> {
        auto& object = world.The<Pools>()["Cards"].Spawn("Card", parent);
        object.GetOrAdd<PooledInstance>().Init("Cards");
        return object;
    };
    auto direct = spawn(root), nested = spawn(root.Child(0));
    std::string_view kept[] = {"d"};
    DespawnChildren(root, false, kept);
    // a, c and d stay, because without the second argument only pooled objects leave. The nested
    // card goes back as well, though it is not a direct child.
    EXPECT_EQ(root.ChildCount(), 3u);
    EXPECT_FALSE(direct->Active() || nested->Active());
    nested = spawn(root.Child(0));
    DespawnChildren(root, true, kept);
    // A Ref turns empty when its object is destroyed. This one still holds, so the card left for
    // its pool before a was destroyed with everything below it.
    EXPECT_TRUE(nested) << "saved before its parent was destroyed";
    EXPECT_EQ(root.ChildCount(), 1u);
}

TEST_F(SceneToolsTest, GroupsAreShownAndHidden) {
    auto& group = world.Root.AddChild("a").Add<VisibilityGroup>();
    auto state = [&] { return std::tuple(group.Owner().ActiveSelf(), group.Alpha, group.Interactable, group.BlocksTouches); };
    EXPECT_FALSE(Client::Toggle(group));
    EXPECT_EQ(state(), std::tuple(false, 0, false, false));
    Enable(group, true, false, false);
    // Enable sets the look and the touches but leaves the object switched off; Toggle below
    // switches on all of it.
    EXPECT_EQ(state(), std::tuple(false, 1, false, false));
    EXPECT_TRUE(Client::Toggle(group));
    EXPECT_EQ(state(), std::tuple(true, 1, true, true));
    Enable(nullptr, true);
}

struct Hero : Component, IInteractableElement {};
struct Chest : Component, IInteractableElement {};

TEST_F(SceneToolsTest, TheFrontElementUnderThePointer) {
    // The result isn't used; the call makes sure that the world has an Input before positions are
    // looked up.
    world.The<Input>();
    auto add = [](Object& parent, const char* name) -> Object& {
        auto& object = parent.AddChild(name);
        object.SetSize({100, 100});
        object.Add<Panel>();
        return object;
    };
    auto& chest = add(world.Root, "chest").Add<Chest>();
    auto& back = add(world.Root, "back").Add<Hero>();
    auto& front = add(world.Root, "front").Add<Hero>();
    auto& portrait = add(front.Owner(), "portrait");
    portrait.Add<Mark>();
    PointerEvent event{{10, 10}};
    // All panels lie on the same spot, and a later child is in front of an earlier one.
    EXPECT_EQ(TryGetElementAtPosition<Hero>(world, event), &front);
    // Both heroes cover the chest, but what has no Chest is passed over.
    EXPECT_EQ(TryGetElementAtPosition<Chest>(world, event), &chest);
    EXPECT_EQ(&TryGetObjectAtPosition<Mark>(world, event)->Owner(), &portrait);
    front.Owner().SetActive(false);
    EXPECT_EQ(TryGetElementAtPosition<Hero>(world, event), &back);
    // The panels are 100 wide around the middle and reach to 50, so 60 is outside.
    event.Position = {60, 10};
    EXPECT_FALSE(TryGetElementAtPosition<Hero>(world, event));
}

TEST_F(SceneToolsTest, AnimatorsAreSetWhenTheyCanShowIt) {
    auto& object = world.Root.AddChild("a");
    auto& animator = object.Add<Animator>();
    auto clip = std::make_shared<Clip>();
    clip->On = {"Open"};
    clip->Length = 1;
    animator.Add(clip, object);
    object.SetActive(false);
    // The object is inactive, so trigger and value have to wait. They take effect in the first
    // frame after it is switched on.
    SetTriggerWhenActive(animator, "Open");
    SetBoolWhenActive(animator, "Selected", true);
    world.Frame(0.1);
    EXPECT_FALSE(animator.Playing("Open"));
    object.SetActive(true);
    world.Frame(0.1);
    EXPECT_TRUE(animator.Playing("Open"));
    EXPECT_TRUE(animator.GetBool("Selected"));
    object.SetActive(false);
    SetTriggerWhenActive(animator, "Open");
    // What is still waiting must be dropped without a line in the log when its object goes away.
    object.Destroy();
    world.Frame(0.1);
    EXPECT_EQ(log.size(), 0u);
}

TEST_F(SceneToolsTest, Colours) {
    // 0.5 of 255 is 127.5, cut to 127, which is 7F. The alpha is left out.
    EXPECT_EQ(ConvertToHexString({1, 0.5f, 0, 0.2f}), "#FF7F00");
    // Each number is cut to a whole one and wraps at 256: 300 becomes 44, which is 2C, and -1
    // becomes 255.
    EXPECT_EQ(ConvertToHexString(ToColor(std::array{300.9f, 255.0f, -1.0f})), "#2CFFFF");
    // Fewer than three numbers make no colour, and the result is white.
    EXPECT_EQ(ToColor(std::array{1.0f, 2.0f}), Color(1, 1, 1, 1));
}

TEST_F(SceneToolsTest, MovementSlowsDownAndNeverOvershoots) {
    auto& object = world.Root.AddChild("card");
    object.SetLocalScale({2, 2, 2});
    world.Frame(0.05);
    MoveTowards(object, {100, 0, 50}, {0, 0, 90}, 1.5f, 1, false);
    // Half of the way to 100 is done. The target's depth of 50 is not taken over.
    EXPECT_EQ(object.Position(), Vec3(50, 0, 0));
    EXPECT_FLOAT_EQ(object.LocalScale().Y, 2 - 0.15f - 0.2f);
    MoveTowards(object, {100, 0, 50}, {}, 2, 1, true);
    EXPECT_EQ(object.Position(), Vec3(50.5f, 0, 0));
    EXPECT_FLOAT_EQ(object.LocalScale().Y, 1.65f) << "it only shrinks";
    // A frame this long would carry the object far past its target; it has to stop exactly there,
    // at scale 1.
    world.Frame(5);
    MoveTowardsAnchored(object, {-10, 20}, {}, 1, 1);
    EXPECT_EQ(object.AnchoredPosition(), Vec2(-10, 20));
    EXPECT_EQ(object.LocalScale(), Vec3(1, 1, 1));
    // An empty reference is let through and nothing happens.
    MoveTowardsLocal({}, {}, {}, 1, 1);
}

}

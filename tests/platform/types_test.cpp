/*
 * Checks how components are driven by text: fields set from strings, calls such as "Door.Push 2
 * 0", and views that bind their links and cues by name. RegisterDoors tells a world's Types about
 * the small components here, and every test starts with a fresh world filled that way. Malformed
 * text throws when it is read, while something absent from the scene is logged and passed over,
 * which is why tests count the log's lines.
 */
#include "platform/scene/view.h"
#include "tests/support/log_lines.h"

#include <gtest/gtest.h>

using namespace Qor;
using namespace Qor::Platform;

namespace {

FLAGS(Season, int32_t, None, Spring = 1, Summer = 2)

struct Door : Component {
    Ref<Object> Knob;
    bool Open = false;
    // Sets the state both ways: (2, false) and (1, true) open the door, and (1, false) closes it.
    void Push(int times, bool hard) { Open = times > 1 || hard; }
};
struct Gate : Door {
    std::vector<Ref<Door>> Wings;
    // Hides the Door's own Open, which tests therefore reach as gate.Door::Open.
    Season Open = Season::None;
    float Turn = 0;
    // Doubles the value so that a test can tell this call from a plain write to Turn.
    void SetTurn(float value) { Turn = value * 2; }
};

void RegisterDoors(Types& t) {
    t.Add<Door>("Door").Field("Knob", &Door::Knob).Call("Push", &Door::Push);
    // Naming Door as the base lets a Gate take Door's fields and calls. "Turn" is listed twice: as
    // a field it goes through SetTurn, as a curve straight to the member.
    t.Add<Gate, Door>("Gate").Field("Wings", &Gate::Wings).Field("Open", &Gate::Open).Field("Turn", &Gate::SetTurn).Curve("Turn", &Gate::Turn);
    struct Guard : Component {};
    t.Add<Guard>("Guard").Needs("Gate");
}

struct Triggers : Component, ITriggers {
    std::vector<std::string> Set;
    void SetTrigger(std::string_view name) override { Set.emplace_back(name); }
    // Claims to carry out "Close" alone, so a cue with another name has to make its call itself.
    bool Makes(std::string_view trigger, std::string_view) const override { return trigger == "Close"; }
};

struct HouseView : View {
    static inline const Strings Of{"House"};
    Link<Gate> Entrance{*this, "Garden/Entrance"};
    Link<Door> Cellar{*this, "Cellar"};
    // Optional keeps a missing object out of the log.
    Link<Object> Attic{*this, "Attic", Optional};
    Links<Door> Doors{*this, "Door*"};
    Cue Close{*this, "Close", "Door.Push 1 0"};
    Cue Slam{*this, "Slam", "Door.Push 1 1"};
};

struct TypesTest : testing::Test {
    TypesTest() { RegisterDoors(world.Types); }
    // Declared before the world, so it still listens while the world is taken down.
    LogLines log;
    World world;
};

TEST_F(TypesTest, FieldsAreReadByTheirType) {
    auto& house = world.Root.AddChild("House");
    auto& gate = house.Add<Gate>();
    auto* type = world.Types.Find(typeid(Gate));
    auto set = [&](const char* field, const char* text) { type->FindField(field)->Read(text)(gate); };
    set("Open", "Spring Summer");
    set("Turn", "1.5");
    // Names in one text are combined: 1 | 2 = 3.
    EXPECT_EQ(gate.Open, Season(3));
    EXPECT_EQ(gate.Turn, 3);
    type->FindCurve("Turn")->Set(gate, 0.5f);
    EXPECT_EQ(gate.Turn, 0.5f);
    EXPECT_THROW(set("Open", "Winter"), std::invalid_argument);

    auto& knob = house.AddChild("Map.House.Knob");
    auto& wing = house.AddChild("Wing");
    wing.Add<Door>();
    std::vector<Object*> targets{&*house.Nearest("Knob")};
    type->FindField("Knob")->Point(gate, targets);
    EXPECT_EQ(gate.Knob, &knob);
    // The target is the knob, which has no Door for a wing to refer to.
    EXPECT_THROW(type->FindField("Wings")->Point(gate, targets), std::invalid_argument);
    // The house counts as well, since its Gate is a Door.
    targets = {&wing, &house};
    type->FindField("Wings")->Point(gate, targets);
    EXPECT_EQ(gate.Wings.size(), 2u);
}

TEST_F(TypesTest, NeededComponentsComeFirst) {
    auto& object = world.Root.AddChild("a");
    object.Attach(world.Types.Find("Door")->Make());
    // Attaching a Door brings no Gate along, while adding a Guard by name does, because of Needs.
    EXPECT_EQ(object.Get<Gate>(), nullptr);
    auto& other = world.Root.AddChild("b");
    other.AddByName("Guard");
    EXPECT_TRUE(other.Get<Gate>());
    EXPECT_THROW(other.AddByName("Ghost"), std::invalid_argument);
}

TEST_F(TypesTest, ACallGoesToTheNearestAbove) {
    auto& gate = world.Root.AddChild("House").Add<Gate>();
    auto& inner = gate.Owner().AddChild("Room").AddChild("Bell");
    // The search climbs from Bell past Room to House, where the Gate answers as a Door.
    world.Types.ReadCall("Door.Push 2 0")(inner);
    EXPECT_TRUE(gate.Door::Open);
    gate.Door::Open = false;
    world.Types.ReadCall("Gate.Push 2 0")(world.Root.AddChild("Elsewhere"));                // the scene's only gate
    EXPECT_TRUE(gate.Door::Open);
    for (auto wrong : {"Door.Push", "Door.Push x 1", "Door.Pull", "Window.Push", "Push", ""})
        EXPECT_THROW(world.Types.ReadCall(wrong), std::exception) << wrong;
    gate.Owner().Destroy();
    // With no gate left the call is logged and not thrown. The count also shows that the earlier
    // calls logged nothing.
    world.Types.ReadCall("Gate.Push 2 0")(world.Root);
    EXPECT_EQ(log.size(), 1u);
}

TEST_F(TypesTest, SomeCallsNeedNoComponent) {
    auto& house = world.Root.AddChild("House");
    auto& lamp = house.AddChild("Room").AddChild("Lamp");
    auto call = [&](const char* text, Object& from) { world.Types.ReadCall(text)(from); };
    call("ChildSetActive Lamp 0", house);
    EXPECT_FALSE(lamp.ActiveSelf());
    // The number is how many parents to climb: 1 from the lamp is Room, 2 is House, and 3 is the
    // root, which is refused with a line in the log.
    call("DisableSelf 1", lamp);
    EXPECT_FALSE(lamp.Parent()->ActiveSelf());
    call("DestroySelf 3", lamp);
    EXPECT_EQ(log.size(), 1u);
    call("DestroySelf 2", lamp);
    EXPECT_TRUE(house.IsDestroyed());
}

TEST_F(TypesTest, AViewCanBeUsedWhateverIsMissing) {
    auto& house = world.Root.AddChild("House");
    house.AddChild("Entrance").Add<Door>();
    auto& entrance = house.AddChild("Garden").AddChild("Path").AddChild("Entrance").Add<Gate>();
    for (auto name : {"Door1", "Door2"}) house.AddChild(name).Add<Door>();
    auto& clips = house.Add<Triggers>();
    auto& front = house.Add<Door>();

    HouseView view;
    view.Bind(house);
    // The path may skip levels, here Path, but must pass Garden, so the other Entrance is not
    // taken.
    EXPECT_EQ(&*view.Entrance, &entrance);
    EXPECT_FALSE(view.Attic);
    // The Door on the house itself is not counted, only the children whose names match.
    EXPECT_EQ(view.Doors.size(), 2u);
    EXPECT_EQ(log.size(), 2u) << "the cellar, and the clip that slams the door";

    // A link that found nothing still gives a working Door, so callers need no check.
    view.Cellar->Push(2, false);
    EXPECT_TRUE(view.Cellar->Open);
    entrance.Owner().Destroy();
    // The same goes for a link whose object was destroyed. What is hung on the substitute is gone
    // after the next frame.
    view.Entrance->Owner().AddChild("lost");
    auto lost = view.Entrance->Owner().Find("lost");
    world.Frame(0.1);
    EXPECT_FALSE(lost);

    // Both cues set their trigger. For "Close" that is all, while "Slam" also makes its own call,
    // and Push(1, true) opens the door.
    view.Close.Go();
    EXPECT_FALSE(front.Open);
    view.Slam.Go();
    EXPECT_TRUE(front.Open);
    EXPECT_EQ(clips.Set, (std::vector<std::string>{"Close", "Slam"}));
    house.Destroy();
    // Passes if it returns at all: a cue may still be used after its house is destroyed.
    view.Slam.Go();
}

}

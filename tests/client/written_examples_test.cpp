// The examples of docs/screens.md and docs/platform.md, as they stand there.
#include "client/shell/react.h"
#include "client/types.h"
#include "engine/game/game_exts.h"
#include "platform/content/animator.h"
#include "platform/content/content.h"
#include "platform/storage/files.h"
#include "platform/ui/button.h"
#include "platform/ui/text.h"
#include "tests/support/game_run.h"
#include "tests/support/stage.h"

#include <gmock/gmock.h>

using namespace Qor;
using namespace Qor::Client;
using namespace Qor::Platform;

namespace {

struct EnergyShopView : View {
    static inline const Strings Of{"Screens/EnergyShop"};                   // the templates that it fits
    Link<Text> Energy{*this, "Energy"};
    Link<Animator> Meter{*this, "Meter"};
    Link<Button> RefillButton{*this, "RefillButton"};
};

class EnergyShop : public Living {
public:
    EnergyShop(Object& screens, Engine::QorGame& game) : game(game) {
        view.Bind(screens.World().The<Content>().Make("Screens/EnergyShop", screens));
        view.RefillButton->OnClick.Add<&EnergyShop::Refill>(*this);
        ShowEnergy();
    }
    void HandleEvent(const Engine::ShopBuyFullEnergyEvent& event) {         // what became of it
        if (!event.Success) return;
        ShowEnergy();
        view.Meter->SetTrigger("Filled");
    }
private:
    void Refill() { Engine::GameExts::ShopBuyFullEnergy(game, {}, false); }                  // an action to the rules
    void ShowEnergy() { view.Energy->SetText(Format("{0}", game.Player().Energy())); }

    Engine::QorGame& game;
    EnergyShopView view;
};

void RegisterShopTypes(Types& t) { t.AddView<EnergyShopView>(); }             // tests find out when a part is missing

void Frame(World& world, Engine::QorGame& game, EnergyShop& shop) {
    world.Frame(1.0 / 60);
    while (auto event = game.PollEvent()) React(shop, *event);
}

class DoorBell : public Component {                          // platform/scene/component.h
public:
    std::string DoorId;                                      // filled by content
    Ref<Text> Label;                                         // another object's component, checked at every use
    void Awake() override { Get<Button>()->OnClick.Add<&DoorBell::Ring>(*this); }
    void Ring() { Run(Ringing()); }
private:
    Routine Ringing() {
        Label->SetText("Ring!");
        co_yield WaitSeconds(1);                             // of game time; co_yield Nothing waits for the next frame
        Label->SetText("");
    }
};
void RegisterDoorTypes(Types& t) { t.Add<DoorBell>("DoorBell").Field("DoorId", &DoorBell::DoorId).Field("Label", &DoorBell::Label); }

std::string BlockOf(const std::string& page, const std::string& language) {          // the first one
    auto text = ReadFile(page).value();
    auto start = text.find("```" + language + "\n") + 4 + language.size();
    return text.substr(start, text.find("```", start) - start);
}

struct WrittenExamples : GameRun {
    WrittenExamples() {
        RegisterClientTypes(Scene.World.Types);
        RegisterDoorTypes(Scene.World.Types);
        Content.AddFolder("content");
    }
    Stage Scene;
    Platform::Content& Content = Scene.World.The<Platform::Content>();
};

TEST_F(WrittenExamples, AreWhatIsTestedHere) {
    auto source = ReadFile("tests/client/written_examples_test.cpp").value();
    for (auto* page : {"docs/screens.md", "docs/platform.md"}) EXPECT_THAT(source, testing::HasSubstr(BlockOf(page, "cpp"))) << page;
}

TEST_F(WrittenExamples, AScreenAsksTheRulesAndShowsWhatTheyTell) {
    ASSERT_TRUE(PollUntil<Engine::GameStartedEvent>());
    Rest();
    Content.AddFile("screens.md", BlockOf("docs/screens.md", "xml"));
    RegisterShopTypes(Scene.World.Types);
    for (auto& type : Scene.World.Types.Views()) type.Make()->Bind(Content.Make(type.Of.at(0), Scene.World.Workshop));
    EnergyShop shop(Scene.Canvas, Game);
    Frame(Scene.World, Game, shop);
    EXPECT_EQ(Scene.TextOf("Energy"), "54");
    Scene.Tap("RefillButton");
    for (int frames = 0; frames < 5; frames++) Frame(Scene.World, Game, shop);
    EXPECT_GT(Game.Player().Energy(), 54);
    EXPECT_EQ(Scene.TextOf("Energy"), Format("{0}", Game.Player().Energy()));
    EXPECT_TRUE(Scene.At("Meter").Get<Animator>()->Playing("Filled"));
    EXPECT_THAT(Content.Errors(), testing::IsEmpty());
    EXPECT_THAT(Scene.Log, testing::IsEmpty());
}

TEST_F(WrittenExamples, AComponentRingsForASecond) {
    Content.AddFile("bell.xml", R"(<content><button id="Bell"><DoorBell Label="Sign"/><text name="Sign"/></button></content>)");
    Content.Make("Bell", Scene.Canvas);
    Scene.Tap("Bell");
    EXPECT_EQ(Scene.TextOf("Sign"), "Ring!");
    Scene.Run(1.1);
    EXPECT_EQ(Scene.TextOf("Sign"), "");
}

}

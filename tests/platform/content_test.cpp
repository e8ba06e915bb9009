/*
 * Writes small XML documents, has Content make objects from them, and compares their parts, fields
 * and error reports with what the text asked for. The fixture registers component types by name,
 * since that is how the XML refers to them. Its Make adds a text as test.xml, unless the text is
 * empty, and then makes the template with the given id below the world's root. The tests of faults
 * look at the reports instead: these name file and line, and whatever can still be made is made.
 */
#include "platform/content/animator.h"
#include "platform/content/content.h"
#include "platform/ui/button.h"
#include "platform/ui/text.h"
#include "platform/ui/ui.h"
#include "tests/support/log_lines.h"

#include <gmock/gmock.h>

namespace Qor::Platform {
namespace {

using ::testing::ElementsAre;
using ::testing::IsEmpty;

// Sour is 4 and not 2, so reading it shows that a name gives its value, not its place in the list.
ENUM(Taste, int32_t, None, Sweet, Sour = 4)
struct Tasted : Component {
    Platform::Taste Taste = Taste::None;
    int32_t Amount = 0;
    Ref<Button> Taker;
    std::vector<Ref<Text>> Labels;
    void Take(int32_t amount) { Amount += amount; }
};
struct WellTasted : Tasted {
    bool Twice = false;
};
struct RollingPart : Component {
    float Part = 0;
};
// This type is private to the file, so Content can reach the component and its field just through
// the names registered below.
struct LocalizationField : Component {
    std::string localizationKey;
};

struct ContentFiles : testing::Test {
    ContentFiles() {
        AddInterface(World);
        World.Types.Add<Tasted>("Tasted")
            .Field("Taste", &Tasted::Taste)
            .Field("Amount", &Tasted::Amount)
            .Field("Taker", &Tasted::Taker)
            .Field("Labels", &Tasted::Labels)
            .Call("Take", &Tasted::Take);
        // Needs names Rolling before the next line registers it, so the name can't be looked up at
        // this point.
        World.Types.Add<WellTasted, Tasted>("WellTasted").Field("Twice", &WellTasted::Twice).Needs("Rolling");
        World.Types.Add<RollingPart>("Rolling").Curve("Part", &RollingPart::Part);
        World.Types.Add<LocalizationField>("LocalizationField").Field("localizationKey", &LocalizationField::localizationKey);
    }
    Object& Make(std::string_view id, std::string_view xml = "") {
        if (!xml.empty()) Content.AddFile("test.xml", "<content>" + std::string(xml) + "</content>");
        return Content.Make(id, World.Root);
    }
    LogLines Log;
    Platform::World World;
    Platform::Content& Content = World.The<Platform::Content>();
};

static Strings NamesBelow(const Object& object) {
    Strings names;
    for (auto& child : object.Children()) names.push_back(child->Name);
    return names;
}

TEST_F(ContentFiles, TemplatesBuildOnEachOther) {
    // Templates may use others that come later in the text. Yes and No are written inside the
    // dialog and land in its row marked as slot; Icon is written inside the use and stands beside
    // that row. Between joins the buttons through set.
    auto& made = Make("Menu/Ask", R"(
        <use id="Menu/Ask" from="Menu/Tell">
            <set name="Head" font="30"/><set name="Buttons" gap="7"><text name="Between"/></set><image name="Icon" dock="top"/></use>
        <dialog id="Menu/Tell"><button name="Yes" text="Yes"/><button name="No" style="loud" h="auto"/></dialog>
        <box id="dialog" w="300" h="200"><text name="Head" font="bold 20"/><row name="Buttons" slot="1"/></box>
        <row id="button" h="56" font="bold 21" color="#fff"><Button/></row>
        <style name="loud" w="99" back="#f00"/>)");
    EXPECT_EQ(made.Name, "Ask");
    EXPECT_THAT(NamesBelow(made), ElementsAre("Head", "Buttons", "Icon"));
    EXPECT_THAT(NamesBelow(*made.Find("Buttons")), ElementsAre("Yes", "No", "Between"));
    // The new font replaces the old one whole: "30" also takes away the bold of "bold 20".
    EXPECT_EQ(made.Find("Head")->Get<Text>()->Style().Font, Font{30});
    EXPECT_EQ(made.Find("Buttons/Yes/Text")->Get<Text>()->GetText(), "Yes");
    EXPECT_EQ(made.Find("Buttons/Yes/Text")->Get<Text>()->Style().Font, (Font{21, true})); // handed down by the button
    EXPECT_EQ(made.Find("Buttons/Yes")->Place().H, Length(56));
    EXPECT_EQ(made.Find("Buttons/No")->Place().H, Length());
    EXPECT_EQ(made.Find("Buttons/No")->Place().W, Length(99));
    EXPECT_EQ(made.Find("Buttons/No")->Get<Panel>()->Top, Color::Parse("#f00"));
    EXPECT_THAT(Content.Errors(), IsEmpty());
}

TEST_F(ContentFiles, CopiesForEachWordAndPatternsForAnyName) {
    // Each word makes one copy, with {} standing for it. The inner each has words of its own, and
    // the text after it gets the outer one, so Rows/Water holds A, B and Water.
    Content.AddFile("a.xml", R"(<content>
        <box each="Fire Water" id="Rows/{}"><text each="A B" name="{}" text="{}!"/><text name="{}"/></box>
        <image id="Heroes/*_Portrait" sprite="{*}_Portrait"/><image id="Heroes/Old*_Portrait" sprite="Aged{*}"/></content>)");
    auto& row = Make("Rows/Water");
    EXPECT_THAT(NamesBelow(row), ElementsAre("A", "B", "Water"));
    EXPECT_EQ(row.Find("B")->Get<Text>()->GetText(), "B!");
    EXPECT_EQ(Make("Heroes/Sif_Portrait").Get<Image>()->Sprite, "Sif_Portrait");
    // Both patterns fit this name; the one that starts with Old is taken, so the star stands for
    // Sif and not for OldSif.
    EXPECT_EQ(Make("Heroes/OldSif_Portrait").Get<Image>()->Sprite, "AgedSif");
    EXPECT_THROW(Make("Heroes/_Portrait"), std::invalid_argument);
    EXPECT_THROW(Make("Rows/Earth"), std::invalid_argument);
}

TEST_F(ContentFiles, ComponentsGetFieldsAndReferences) {
    // Taker and Labels name objects written after the component, so references can be tied only
    // once those objects are made. Slot has a Button too, so a path that stopped there would give
    // the wrong one.
    auto& made = Make("Shop", R"(
        <box id="Shop"><Tasted Taste="Sour" Amount="3" Taker="Slot/Buy" Labels="Price Name"/>
            <box name="Slot"><Button/><button name="Buy" click="Tasted.Take 4"/><text name="Price"/></box><text name="Name"/></box>
        <box id="button"><Button/></box>
        <use id="Better" from="Shop"><WellTasted Twice="1"/></use>)");
    auto& tasted = *made.Get<Tasted>();
    EXPECT_EQ(tasted.Taste, Taste::Sour);
    EXPECT_EQ(&tasted.Taker->Owner(), made.Search("Buy").Get());
    EXPECT_EQ(tasted.Labels.size(), 2u);
    tasted.Taker->OnClick.Add([] {});
    tasted.Taker->OnClick.Clear();                                          // code lets go of its own listeners
    // Take adds the 4 from the template's click to the Amount of 3, which makes 7: clearing the
    // listeners removed the one added by code but left the template's call in place.
    tasted.Taker->Click();
    EXPECT_EQ(tasted.Amount, 7);

    auto& better = Make("Better");
    EXPECT_EQ(better.GetAll<Tasted>().size(), 1u);                          // the new one took its place, and its fields
    EXPECT_TRUE(better.Get<WellTasted>()->Twice);
    EXPECT_EQ(better.Get<WellTasted>()->Amount, 3);
    EXPECT_TRUE(better.Get<RollingPart>());
}

TEST_F(ContentFiles, TextsOfThePlayersLanguage) {
    auto& made = Make("Ask", R"(<row id="Ask" text="@word.yes"/>)");
    // The whole key goes to the field, and the part after its last dot to the text. That is why a
    // key that ends in a dot is a fault, as a test below shows.
    EXPECT_EQ(made.Find("Text")->Get<LocalizationField>()->localizationKey, "word.yes");
    EXPECT_EQ(made.Find("Text")->Get<Text>()->GetText(), "yes");
}

TEST_F(ContentFiles, PartsAreShownByValuesOfTheAnimatorAbove) {
    auto& made = Make(
        "Row",
        R"(<box id="Row"><Animator/><box name="Buttons" show="Selected"/><box show="!Selected" name="Hint"/><box name="High" show="Boost>1"/></box>)");
    auto shown = [&] { return std::tuple(made.Find("Buttons")->Shown(), made.Find("Hint")->Shown(), made.Find("High")->Shown()); };
    EXPECT_EQ(shown(), std::tuple(false, true, false));
    auto& animator = *made.Get<Animator>();
    animator.SetBool("Selected", true);
    animator.SetInt("Boost", 2);
    // No frame runs in between: what is shown follows the animator's values at once. Boost>1 holds
    // because Boost is 2.
    EXPECT_EQ(shown(), std::tuple(true, false, true));
    animator.OnSpawned();                                                   // its next use starts anew
    EXPECT_EQ(shown(), std::tuple(false, true, false));
}

TEST_F(ContentFiles, PartsOfCopiesGetOtherNames) {
    // The fill goes to the part named Bar, however deep it lies. The second set uses the name that
    // the first one gives with as, so the changes have to be applied in the order written.
    auto& made = Make("Shop", R"(
        <box id="card"><text name="Price"/><box><image name="Bar" w="90"/></box></box>
        <box id="Shop"><card name="A" fill="0.25">
            <set name="Price" as="BuyButton" text="5"/><set name="BuyButton" font="30"/></card><card name="B"/></box>)");
    EXPECT_EQ(made.Search("A/BuyButton")->Get<Text>()->GetText(), "5");
    EXPECT_EQ(made.Search("A/BuyButton")->Get<Text>()->Style().Font, Font{30});
    EXPECT_FALSE(made.Search("A/Price"));
    EXPECT_TRUE(made.Search("B/Price"));
    EXPECT_FLOAT_EQ(made.Search("A/Bar")->Get<Image>()->Fill(), 0.25f);
    EXPECT_FLOAT_EQ(made.Search("B/Bar")->Get<Image>()->Fill(), 1);
    EXPECT_THAT(Content.Errors(), IsEmpty());
}

TEST_F(ContentFiles, AnyPartCanBeCopiedAnew) {
    auto& made = Make("List", R"(<box id="List"><Animator/><text name="Total"/>
        <row name="Slot" show="Open"><Tasted Amount="2" Labels="Total Count"/><text name="Count" text="0"/></row></box>)");
    auto& slot = *made.Find("Slot");
    slot.Find("Count")->Get<Text>()->SetText("12");
    slot.AddChild("Extra");
    // The copy comes from the template, not from the slot's present state: neither the text "12"
    // nor Extra is carried over.
    auto& copy = Content.Copy(slot, made);
    EXPECT_EQ(copy.Name, "Slot");
    EXPECT_THAT(NamesBelow(copy), ElementsAre("Count"));
    EXPECT_EQ(copy.Find("Count")->Get<Text>()->GetText(), "0");
    ASSERT_EQ(copy.Get<Tasted>()->Labels.size(), 2u);
    // Total lies outside the slot, so both slots refer to the same one; Count lies inside, so the
    // copy refers to its own.
    EXPECT_EQ(&copy.Get<Tasted>()->Labels[0]->Owner(), made.Find("Total").Get());
    EXPECT_EQ(&copy.Get<Tasted>()->Labels[1]->Owner(), copy.Find("Count").Get());
    made.Get<Animator>()->SetBool("Open", true);
    EXPECT_TRUE(copy.Shown());
    EXPECT_THROW(Content.Copy(World.Root, made), std::invalid_argument);
}

// Each fault is reported with its line, and the rest is made.
TEST_F(ContentFiles, FaultsAreReportedWithTheirLine) {
    // Each pair holds a fragment and the report expected for it, word for word. Some suggestions,
    // such as "quiet" for "quite" and "Menu/List" for "Menu/Lsit", depend on the names in kit.xml
    // below, so the two must be changed together.
    static constexpr std::pair<std::string_view, std::string_view> faults[] = {
        {R"(<text colour="#fff"/>)", R"(<text> has no "colour" ("color"?))"},
        {R"(<text font="huge"/>)", R"(<text> font="huge": 'huge' is no font: "20" or "bold 22".)"},
        {R"(<row back="#12"/>)", R"(<row> back="#12": '#12' is no colour.)"},
        {R"(<box pad="3"/>)", R"(<box> has no "pad")"},

        {R"(<box scale="0"/>)", R"(<box> scale="0": it must be above 0)"},
        {R"(<image fill="2"/>)", R"(<image> fill="2": it must lie between 0 and 1)"},
        {R"(<text text="@ask.Who is it."/>)", R"(<text> text="@ask.Who is it.": nothing follows the last dot)"},
        {R"(<box fill="0.5"/>)", R"(<box> has no part "Bar" to fill)"},
        {R"(<box wrap="1"/>)", R"(<box> has no "wrap" ("gray"?))"},
        {R"(<clip on="Boost>high" len="1"/>)", R"(<clip> on="Boost>high": Input string was not in a correct format.)"},
        {R"(<box layer="Moon"/>)", R"(<box> layer="Moon": Requested value 'Moon' was not found.)"},
        {R"(<box dock="upper"/>)", R"(<box> dock="upper": Requested value 'Upper' was not found.)"},
        {R"(<buton/>)", R"(there is no element <buton> ("button"?))"},
        {R"(<use from="Menu/Lsit"/>)", R"(there is no template "Menu/Lsit" ("Menu/List"?))"},
        {R"(<box style="loud quite"/>)", R"(there is no style "quite" ("quiet"?))"},
        {R"(hello)", R"(stray text "hello")"},
        {R"(<Tsted/>)", R"(there is no component <Tsted> ("Tasted"?))"},
        {R"(<Tasted Amuont="3"/>)", R"(<Tasted> has no "Amuont" ("Amount"?))"},
        {R"(<Tasted Amount="three"/>)", R"(<Tasted> Amount="three": Input string was not in a correct format.)"},
        {R"(<Tasted Taste="Bitter"/>)", R"(<Tasted> Taste="Bitter": Requested value 'Bitter' was not found.)"},
        {R"(<Tasted Taker="Nobody"/>)", R"(there is no object "Nobody")"},
        {R"(<text name="Other"/><Tasted Taker="Other"/>)", R"(<Tasted> Taker: 'Other' has no Button.)"},
        {R"(<button><set name="Lable" h="3"/></button>)", R"(there is no part "Lable" to change)"},
        {R"(<box click="DestroySelf"/>)", R"(<box> click="DestroySelf": this is no button)"},
        {R"(<button click="Tasted.Drop"/>)", R"(<button> click="Tasted.Drop": Tasted has no call 'Drop'.)"},
        {R"(<box show="Selected"/>)", R"(<box> show="Selected": there is no animator above)"},
        {R"(<box name="A.B"/><box name="A.B"/>)", R"(the name "A.B" is taken in this template)"},
        {R"(<clip on="X" len="1" z="0 1"/>)", R"(<clip> z="0 1": there is no such curve)"},
        {R"(<clip on="X" len="1" part="Nobody" x="0 1"/>)", R"(there is no object "Nobody")"},
        {R"(<clip on="X" len="1" Rolling.Part="0 1"/>)", R"(<clip> Rolling.Part: 'Faulty' has no Rolling.)"},
        {R"(<clip on="X" len="1"><call at="2" to="DestroySelf"/></clip>)", R"(<call> at="2": the clip ends before)"},
        {R"(<clip on="X"><call to="Destroy"/></clip>)", R"(<call> to="Destroy": There is no call 'Destroy'.)"},
        {R"(<use from="Faulty"/>)", R"(the template "Faulty" is inside itself)"},
    };
    for (auto [fault, report] : faults) {
        // Every fault gets a world of its own: in a shared one the errors would pile up, and the
        // id Faulty would be taken from the second round on.
        Platform::World world;
        AddInterface(world);
        world.Types.Add<Tasted>("Tasted").Field("Taste", &Tasted::Taste).Field("Amount", &Tasted::Amount).Field("Taker", &Tasted::Taker);
        world.Types.Add<RollingPart>("Rolling").Curve("Part", &RollingPart::Part);
        auto& content = world.The<Platform::Content>();
        // The style "torn" has a misspelt attribute too, but no element uses the style, and so it
        // brings no report.
        content.AddFile("kit.xml",
                        R"(<content><row id="button"><Button/></row><box id="Menu/List"/><style name="loud" pad="3"/><style name="quiet"/>
<style name="torn" bakc="#fff"/></content>)");
        content.AddFile("map.xml", "<content>\n<box id=\"Faulty\">\n" + std::string(fault) + "\n<text name=\"Last\"/></box></content>");
        EXPECT_THAT(content.Check(), ElementsAre("map.xml:3: " + std::string(report))) << fault;
        EXPECT_TRUE(content.Make("Faulty", world.Root).Find("Last")) << fault;
        EXPECT_EQ(content.Errors().size(), 1u) << fault;
    }
}

// Styles may say more than an element can use, but nothing that no element knows.
TEST_F(ContentFiles, StylesFitManyElements) {
    auto& made = Make("Any", "\n<style name=\"x\" bakc=\"#fff\" pad=\"3\"/><box id=\"Any\" style=\"x\"/>");
    EXPECT_THAT(Content.Errors(), ElementsAre("test.xml:2: <style> has no \"bakc\" (\"back\"?)"));
    EXPECT_EQ(made.Name, "Any");
}

TEST_F(ContentFiles, BrokenFilesAreReadAsFarAsTheyGo) {
    Content.AddFile("broken.xml", "<content>\n<box id=\"Whole\"/>\n<box id=\"Whole\"/>\n<box/>\n<style name=\"x\"/>\n<style "
                                  "name=\"x\"/>\n<box id=\"Cut\"><text </box>");
    // The parser's fault comes first although it lies on the last line, so ids and styles are
    // judged after the reading is over. Of two boxes with the same id one is kept, and Whole is
    // still there.
    EXPECT_THAT(Content.Errors(), ElementsAre("broken.xml:7: Error parsing start element tag", "broken.xml:3: the id \"Whole\" is taken",
                                              "broken.xml:4: <box> has no id", "broken.xml:6: the style \"x\" is there already"));
    EXPECT_TRUE(Content.Has("Whole"));
}

}
}

// The examples of docs/screens.md, docs/battle.md and docs/platform.md, as they stand there.
#include "client/game/types.h"
#include "platform/content/content.h"
#include "platform/storage/files.h"
#include "platform/ui/button.h"
#include "platform/ui/text.h"
#include "tests/support/stage.h"

#include <gmock/gmock.h>

using namespace Qor;
using namespace Qor::Client;
using namespace Qor::Platform;

namespace {

// The example of a component: content fills its fields, Awake ties the button's click to Ring, and
// Ring starts a routine that writes the label, waits and clears it. The first block of C++ in
// docs/platform.md must be found in this file character for character, so a change here, even to a
// comment or a space, has to be made there too.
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

std::vector<std::string> CodeIn(const std::string& page) {                  // its blocks of C++
    auto text = ReadFile(page).value();
    std::vector<std::string> blocks;
    constexpr std::string_view opening = "```cpp\n";
    // Moving past the opening keeps the search from finding the same one again. A block runs up to
    // the next fence and keeps its last line break. Without a closing fence it would reach to the
    // end of the page.
    for (size_t at = text.find(opening); at != std::string::npos; at = text.find(opening, at)) {
        at += opening.size();
        blocks.push_back(text.substr(at, text.find("```", at) - at));
    }
    return blocks;
}

TEST(WrittenExamples, AreRealCode) {
    std::string code;
    // The sources are joined to one text, so a block may come from any of them but has to match
    // exactly. The paths are relative and need the folder above docs, client and tests as the
    // working directory.
    for (auto* file : {"client/screens/events/portal_key_menu.cpp", "tests/client/portal_keys_test.cpp", "client/battle/party_events.cpp"})
        code += ReadFile(file).value();
    for (auto* page : {"docs/screens.md", "docs/battle.md"})
        for (auto& block : CodeIn(page)) EXPECT_THAT(code, testing::HasSubstr(block));
    EXPECT_THAT(ReadFile("tests/client/written_examples_test.cpp").value(), testing::HasSubstr(CodeIn("docs/platform.md").at(0)));
}

TEST(WrittenExamples, AComponentRingsForASecond) {
    Stage scene;
    RegisterClientTypes(scene.World);
    // The types have to be known before Make builds the bell, because the markup names DoorBell as
    // a tag.
    RegisterDoorTypes(scene.World.Types);
    auto& content = scene.World.The<Platform::Content>();
    content.AddFolder("content");
    // Label names the object Sign, and the reference in the component leads to the Text there.
    content.AddFile("bell.xml", R"(<content><button id="Bell"><DoorBell Label="Sign"/><text name="Sign"/></button></content>)");
    content.Make("Bell", scene.Canvas);
    scene.Tap("Bell");
    EXPECT_EQ(scene.TextOf("Sign"), "Ring!");
    // Just over the one second that the routine waits, so the label has been cleared by then.
    scene.Run(1.1);
    EXPECT_EQ(scene.TextOf("Sign"), "");
}

}

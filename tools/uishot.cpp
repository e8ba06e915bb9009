// Draws a screen or any other template of the content files, for those who write them.
#include "client/game/types.h"
#include "platform/content/content.h"
#include "platform/draw/picture_store.h"
#include "platform/draw/renderer.h"
#include "platform/storage/files.h"
#include "platform/ui/text.h"
#include "platform/ui/ui.h"

#include <iostream>

using namespace Qor;
using namespace Qor::Platform;

static constexpr std::string_view usage = R"(uishot WHAT OUT.png [UNITS] [SCALE] [SECONDS]

  WHAT     the id of a template: Menu/DungeonListItem; those of tools/samples/ show widgets that no screen uses: Samples/Doors;
           or a file with a template "Sample", which can fill others with values:
           <content><use id="Sample" from="Screens/Map"><set name="AreaName" text="Emberfall Valley"/></use></content>
           What several such files share stands in a cast.xml beside them or in the folder above, pictures of their own in pictures/
  UNITS    the canvas: 590x885 unless given
  SCALE    pixels in a unit: 1 unless given
  SECONDS  how long it has been shown: 1 unless given
)";

// Rows, words and pictures lie in the middle, in their own size; anything else fills the display.
static void PlaceAlone(Object& object) {
    auto place = object.Place();
    auto* container = object.TryGet<Container>();
    bool small = object.TryGet<Text>() || object.TryGet<Image>() || (container && container->Kind == ContainerKind::Row);
    // A dock that the template sets for itself is kept; only an undocked object moves to the
    // middle.
    if (small && place.Dock == Dock::None) place.Dock = Dock::Middle | Dock::Center;
    // A row without a width of its own takes 94 percent, which leaves 3 percent free at each side
    // when it is centred.
    if (small && container && place.W == Length()) place.W = Length::Percent(94);
    object.SetPlace(place);
}

static void AddSampleFile(World& world, const std::filesystem::path& file) {
    auto& content = world.The<Content>();
    // Made absolute first, because a bare name such as a.xml has an empty parent path, which would
    // leave no folder above it to look in.
    auto folder = std::filesystem::absolute(file).parent_path();
    world.The<PictureStore>().AddFolder(folder / "pictures");
    // Either cast may be absent; those that can be read are added ahead of the file that builds on
    // them.
    for (auto& cast : {folder / "cast.xml", folder.parent_path() / "cast.xml"})
        if (auto shared = ReadFile(cast)) content.AddFile(cast, *shared);
    content.AddFile(file, ReadFile(file).value_or(""));
}

static int Run(const Strings& arguments) {
    // The exit code is 2 for a wrong number of arguments, 1 for an exception or content errors,
    // and 0 otherwise.
    if (arguments.size() < 2 || arguments.size() > 5) {
        std::cerr << usage;
        return 2;
    }
    World world;
    AddInterface(world);
    Client::RegisterClientTypes(world);
    auto& content = world.The<Content>();
    for (auto* folder : {"content", "tools/samples"}) content.AddFolder(folder);
    auto& canvas = world.Root.AddChild("Canvas");
    canvas.Add<Canvas>();
    std::string id = arguments[0];
    if (id.ends_with(".xml")) {
        AddSampleFile(world, id);
        id = "Sample";
    }
    Vec2 units = Screen::Least;
    if (arguments.size() > 2) {
        size_t cross = arguments[2].find('x');
        // For 590x885 cross is 3, which gives 590 and 885. Without an x, find returns npos and
        // npos + 1 wraps to 0, so both halves are the whole text: 600 means 600 by 600.
        units = {ParseNumber<float>(arguments[2].substr(0, cross)), ParseNumber<float>(arguments[2].substr(cross + 1))};
    }
    float scale = arguments.size() > 3 ? ParseNumber<float>(arguments[3]) : 1;
    world.The<Screen>().Resize(units * scale);
    auto& made = content.Make(id, canvas);
    made.SetActive(true);
    PlaceAlone(made);
    double seconds = arguments.size() > 4 ? ParseNumber<double>(arguments[4]) : 1;
    // Steps of fixed length make the animation time independent of the machine's speed: 0.5
    // seconds are 30 frames, and 0 takes the picture before any frame has run.
    for (int frame = 0; frame < seconds * 60; frame++) world.Frame(1.0 / 60);
    ReplaceFile(arguments[1], Shot(world).ToPng());
    // The picture is written even when the content has errors; the exit code then tells of them.
    return content.Errors().empty() ? 0 : 1;
}

int main(int count, char** arguments) {
    try {
        return Run({arguments + 1, arguments + count});
    } catch (const std::exception& error) {
        std::cerr << error.what() << "\n";
        return 1;
    }
}

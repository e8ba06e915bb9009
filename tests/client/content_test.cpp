/*
 * Goes through the game's content as a whole: templates, the views bound to them, the bundles of
 * the small game and the pictures they name. Each test sets up a stage of its own, registers the
 * client's types and reads the content folder before it makes anything. Problems are gathered in
 * lists that must be empty, so one run names them together.
 */
#include "art/pictures.h"
#include "client/game/types.h"
#include "engine/foundation/enums.h"
#include "network/content/content_bundles.h"
#include "platform/content/content.h"
#include "platform/scene/view.h"
#include "platform/storage/files.h"
#include "platform/ui/graphic.h"
#include "sandbox/game_data.h"
#include "tests/support/fresh_folder.h"
#include "tests/support/stage.h"

#include <gmock/gmock.h>

namespace Qor::Client {
namespace {

using ::testing::IsEmpty;

// Every template of the game is made, and every view finds its parts in all that it is for.
TEST(Content, IsWholeAndFitsItsViews) {
    Stage stage;
    RegisterClientTypes(stage.World);
    auto& content = stage.World.The<Platform::Content>();
    content.AddFolder("content");
    EXPECT_THAT(content.Check(), IsEmpty());
    for (auto known : Platform::KnownViews())
        for (auto type = known(); auto& id : type.Of) {
            // A new view is bound to a new copy of the template, so no pair can profit from what
            // an earlier one has found. Whatever goes wrong must show up in the log, which is
            // checked at the end.
            auto view = type.Make();
            view->Bind(content.Make(id, stage.World.Workshop));
        }
    // What was made also lives through one frame before the log is read.
    stage.Frame();
    EXPECT_THAT(stage.Log.Take(), IsEmpty());
}

TEST(Content, FitsTheSmallGamesBundles) {
    Stage stage;
    RegisterClientTypes(stage.World);
    auto& content = stage.World.The<Platform::Content>();
    content.AddFolder("content");
    // Noted before the bundles come, to prove that they really add templates.
    auto before = content.Ids().size();
    FreshFolder folder;
    for (auto& [name, bytes] : Sandbox::Bundles()) {
        // Load takes the path of a file, so the bytes are written out first, into a folder of this
        // test's own.
        Platform::ReplaceFile(folder / name, bytes);
        // The load goes on as long as Step returns true; here it is driven to its end without
        // frames in between.
        for (auto load = stage.World.The<Network::ContentBundles>().Load(name, folder / name); load.Step();) {}
    }
    EXPECT_GT(content.Ids().size(), before);
    EXPECT_TRUE(content.Has("Dungeon/corridor"));
    EXPECT_THAT(content.Check(), IsEmpty());
}

TEST(Content, HasADrawingForEveryPicture) {
    Stage stage;
    RegisterClientTypes(stage.World);
    auto& content = stage.World.The<Platform::Content>();
    content.AddFolder("content");
    // As a set it names a picture once, however many templates use it.
    std::set<std::string> unknown;
    for (auto& id : content.Ids())
        for (auto& image : content.Make(id, stage.World.Workshop).AllInChildren<Platform::Image>(true))
            if (!image->Sprite.empty() && !Art::IsDrawn(image->Sprite)) unknown.insert(image->Sprite);
    // The names of these icons are put together from the name of the status, so looking through
    // the templates alone would not be enough. Hidden statuses are left out.
    for (auto status : Enumerate(Engine::ActorStatus::All & ~Engine::ActorStatus::HiddenStatuses))
        if (auto icon = NameOf(status) + "StatusIcon"; !Art::IsDrawn(icon)) unknown.insert(icon);
    EXPECT_THAT(unknown, IsEmpty());
}

}
}

/*
 * Checks how a downloaded bundle becomes templates and pictures that the game can ask for by name.
 * Store puts a bundle on the device as if it had been downloaded, Preload reads it, and GetAsset
 * looks things up afterwards; asking earlier finds nothing and is logged. The tests read the log
 * after each step, because a missing or broken asset is reported there and does not throw. They
 * also cover assets that a scene names itself, which go before those of the content files.
 */
#include "network/content/asset_server.h"
#include "network/content/content_bundles.h"
#include "platform/content/content.h"
#include "platform/draw/picture_store.h"
#include "platform/storage/files.h"
#include "tests/support/content_device.h"
#include "tests/support/fresh_folder.h"
#include "tests/support/stage.h"

#include <gmock/gmock.h>

using namespace Qor;
using namespace Qor::Network;
using namespace Qor::Platform;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

namespace {

// A red picture of 1 x 1, and two templates: "QORB", the table's length, then for each file the length of its name, the name and
// the length of what follows below.
const std::string Templates = "<content><box id='Deck/Card'><text text='from the bundle'/></box><box id='Card'/></content>";
const std::string Picture = Bitmap{1, 1, {255, 0, 0, 255}}.ToPng();
const std::string Whole = std::string("QORB\0\0\0\x25\0\x09" "cards.xml\0\0\0", 22) + char(Templates.size()) +
                          std::string("\0\x10" "red/CardBack.png\0\0\0", 21) + char(Picture.size()) + Templates + Picture;

struct ContentAssetsTest : testing::Test, Stage {
    FreshFolder Folder;
    ContentDevice Device{Folder};
    Preferences Kept{Folder / "preferences"};
    AssetBundleStorage Storage{Kept, Device, Device};
    AssetServer Assets{World, Storage};

    // The file alone would not be found: Storage has to be told of it, with any hash, before it
    // gives out a path.
    void Store(const std::string& bytes) {
        ReplaceFile(Folder / "heroes", bytes);
        Storage.UpdateDownloadedFilePrefs({.BundleName = "heroes"}, Folder / "heroes", "abc");
    }
    std::vector<float> Preload() {
        std::vector<float> steps;
        // Runs the preload to its end and collects the progress it reports, which is empty when
        // there is nothing left to load.
        for (auto preload = Assets.PreloadResourceAssetBundles(); preload.Step();) steps.push_back(std::get<Progress>(preload.Take()).Part);
        return steps;
    }
};

TEST_F(ContentAssetsTest, ABundleAddsItsTemplatesAndPictures) {
    Store(Whole);
    EXPECT_FALSE(Assets.GetAsset<TemplateObject>("Card", "Deck"));
    EXPECT_THAT(Log.Take(), ElementsAre("Tried to get asset Card Deck before assets have been preloaded"));
    EXPECT_THAT(Preload(), ElementsAre(1, 1));
    EXPECT_THAT(Preload(), IsEmpty());

    auto card = Assets.GetHeroPortraitAsset<TemplateObject>("Card", "Deck/");
    ASSERT_TRUE(card);
    // The one child proves that this is Deck/Card, with its text, since the plain Card has none.
    // The slash at the end of the folder makes no difference.
    EXPECT_EQ(card->Make(Canvas).ChildCount(), 1u);
    ReplaceFile(Folder / "heroes", "a newer one");                          // the open one is still read
    EXPECT_EQ(World.The<PictureStore>().Paint("CardBack", 1, 1, 1).At(0, 0), Color(1, 0, 0));
    EXPECT_THAT(Log, IsEmpty());
    EXPECT_THAT(World.The<Content>().Errors(), IsEmpty());

    AssetServer next(World, Storage);                                       // of the next login
    for (auto preload = next.PreloadResourceAssetBundles(); preload.Step();) {}
    // The file no longer holds a bundle by now, so Card can only come from what was loaded before.
    EXPECT_TRUE(next.GetAsset<TemplateObject>("Card"));
    EXPECT_THAT(World.The<Content>().Errors(), IsEmpty());
}

TEST_F(ContentAssetsTest, TheGameStartsWithoutABundleThatDoesNotRead) {
    // In turn: nothing, only the mark, a wrong mark, a cut inside the table, which ends at byte 8
    // + 37 = 45, a last byte missing, one too many, a table far longer than the file, and a name
    // longer than its table.
    const std::string cases[] = {"", "QORB", "none at all", Whole.substr(0, 30), Whole.substr(0, Whole.size() - 1), Whole + "x",
                                 std::string("QORB\xff\xff\xff\xff", 8), std::string("QORB\0\0\0\x02\xff\xff", 10)};
    for (auto& bytes : cases) {
        SCOPED_TRACE(bytes.substr(0, 8));
        Store(bytes);
        // Each case gets a server of its own, as one that has preloaded would not read the next
        // bundle. Assets stays unused for the check after the loop.
        AssetServer assets(World, Storage);
        for (auto preload = assets.PreloadResourceAssetBundles(); preload.Step();) {}
        EXPECT_THAT(Log.Take(), ElementsAre(HasSubstr("Failed to load asset bundle heroes from file ")));
        EXPECT_EQ(Storage.GetDownloadedPath("heroes"), "");                 // so it is fetched anew
        EXPECT_FALSE(assets.GetAsset<TemplateObject>("Card"));
        EXPECT_THAT(Log.Take(), ElementsAre("No asset of type TemplateObject found at path Card", "Missing asset Card "));
    }
    // The last failure left no bundle in the storage, and having none is no error: the steps are
    // the same and nothing is logged.
    EXPECT_THAT(Preload(), ElementsAre(1, 1));
    EXPECT_THAT(Log, IsEmpty());
}

TEST_F(ContentAssetsTest, WhatASceneNamesComesFirst) {
    RegisterAssetTypes(World.Types);
    World.The<Content>().AddFile("test.xml", R"(<content>
        <box id="Resources">
          <box><AssetReferenceContainer Templates="Ring Card" Sprites="Gem"/><box name="Card"><box/><box/></box><box name="Ring"/></box>
          <box><AssetReferenceContainer Templates="Card" ManualUpdate="1"/><box name="Card"><box/></box></box>
        </box>
        <box id="Card"/><box id="A/Seal"/><box id="B/Seal"><box/></box></content>)");
    auto& resources = World.The<Content>().Make("Resources", World.Root);
    auto containers = resources.AllInChildren<AssetReferenceContainer>(true);
    Assets.PopulateAssetReferenceContainers(containers);
    Preload();

    // The number of children tells where Card came from: 0 would be the content file, 2 the first
    // container, and 1 is the second container, which replaces the first.
    EXPECT_EQ(Assets.GetAsset<TemplateObject>("Card")->Make(Canvas).ChildCount(), 1u);
    EXPECT_EQ(Assets.GetAsset<Sprite>("Gem", "Icons")->Name, "Gem");
    EXPECT_EQ(containers[0]->TryGetAsset<TemplateObject>("Ring")->Original->Name, "Ring");
    // Asking a container is only a try: what it lacks gives nullptr and leaves no log line, unlike
    // GetAsset.
    EXPECT_EQ(containers[0]->TryGetAsset<TemplateObject>("Bow"), nullptr);
    EXPECT_THAT(Log, IsEmpty());

    EXPECT_EQ(Assets.GetAsset<TemplateObject>("Seal", "A")->Id, "A/Seal");
    EXPECT_EQ(Assets.GetAsset<TemplateObject>("Seal", "B")->Id, "A/Seal");  // kept by name alone
    // The name finds the template kept above, and a wrong type ends the search there with an empty
    // result.
    EXPECT_FALSE(Assets.GetAsset<Sprite>("Seal"));
    EXPECT_THAT(Log.Take(), ElementsAre("Asset cache contained entry for asset Seal, but it's type wasn't expected one Sprite"));

    // The list now names the same container twice.
    containers.push_back(containers[0]);
    EXPECT_THROW(Assets.PopulateAssetReferenceContainers(containers), std::invalid_argument);
}

}

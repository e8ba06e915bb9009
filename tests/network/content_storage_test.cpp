#include "tests/support/content_device.h"
#include "tests/support/fresh_folder.h"
#include "tests/support/log_lines.h"

#include <gmock/gmock.h>

#include <fstream>

using namespace Qor;
using namespace Qor::Network;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::SizeIs;

namespace {

constexpr int64_t MiB = 1 << 20;

struct ContentStorageTest : testing::Test {
    FreshFolder Folder;
    ContentDevice Device{Folder / "inside"};
    Platform::Preferences Preferences{Folder / "preferences"};
    AssetBundleStorage Storage{Preferences, Device, Device};

    // Takes a single step, so a search that has to wait counts as asking and is then dropped
    // without an answer. Otherwise the name of the folder around the file tells which place was
    // chosen.
    std::string Place(const std::string& bundle, int64_t size) {            // "inside", "outside", "asks" or nothing
        std::string file;
        AssetBundleDownloadRequest request{.BundleName = bundle};
        // The search refers to request and file, which therefore stand before it and outlive it.
        auto search = Storage.GetPersistentDataPathForDownload(request, size, file);
        if (search.Step()) return "asks";
        return file.empty() ? "" : std::filesystem::path(file).parent_path().filename().string();
    }
    // Leaves a file and its entry as a finished download would, always with the hash abc.
    std::string Keep(const std::string& folder, const std::string& bundle) {
        auto file = Folder / folder / bundle;
        std::filesystem::create_directories(file.parent_path());
        std::ofstream(file) << "content";
        Storage.UpdateDownloadedFilePrefs({.BundleName = bundle}, file, "abc");
        return file;
    }
};

TEST_F(ContentStorageTest, BundlesGoWhereTheyHaveRoom) {
    struct Case { int64_t Inside, Outside; bool IsAllowed, IsEmulated; const char* Bundle; const char* Place; };
    // The bundle takes 100 MiB. heroes stays inside as long as 256 MiB remain there, so 356 is
    // enough and one byte less is not. The scenes prefer the outside, which needs more than 100
    // MiB, while inside exactly 100 will do. Without permission the player is asked, unless the
    // outside is emulated and there is room inside.
    const Case cases[] = {
        {100 * MiB, 0, false, false, "heroes", "inside"},                   // to the last byte
        {100 * MiB - 1, 0, false, false, "heroes", ""},
        {500 * MiB, 500 * MiB, true, false, "scenes", "outside"},
        {500 * MiB, 500 * MiB, true, false, "heroes", "inside"},
        {356 * MiB, 500 * MiB, true, false, "heroes", "inside"},            // 256 to spare
        {356 * MiB - 1, 500 * MiB, true, false, "heroes", "outside"},
        {500 * MiB, 100 * MiB, true, false, "scenes", "inside"},            // outside it must be more than enough
        {50 * MiB, 100 * MiB, true, false, "scenes", ""},
        {500 * MiB, 500 * MiB, false, true, "scenes", "inside"},
        {500 * MiB, 500 * MiB, false, false, "scenes", "asks"},
        {50 * MiB, 500 * MiB, false, true, "scenes", "asks"},
    };
    LogLines log;
    Device.External = Folder / "outside";
    for (auto& [inside, outside, isAllowed, isEmulated, bundle, place] : cases) {
        SCOPED_TRACE(Format("{0} {1} {2} {3} {4}", inside, outside, isAllowed, isEmulated, bundle));
        Device.InternalBytes = inside;
        Device.ExternalBytes = outside;
        Device.IsAllowed = isAllowed;
        Device.IsEmulated = isEmulated;
        Device.Stops.clear();
        EXPECT_EQ(Place(bundle, 100 * MiB), place);
        // An empty place means that no storage will do, and only then does the device record a
        // stop.
        EXPECT_THAT(Device.Stops, SizeIs(*place ? 0 : 1));
    }
}

TEST_F(ContentStorageTest, ThePlayerIsAskedUntilThereIsAnAnswerThatHelps) {
    Device.External = Folder / "outside";
    Device.ExternalBytes = 500 * MiB;
    // Too little for the 100 MiB of the first search, though enough for the 10 MiB of the second,
    // which still waits for the same answer.
    Device.InternalBytes = 50 * MiB;
    std::string file, other;
    AssetBundleDownloadRequest request{.BundleName = "scenes"};
    auto search = Storage.GetPersistentDataPathForDownload(request, 100 * MiB, file);
    auto waits = Storage.GetPersistentDataPathForDownload(request, 10 * MiB, other);
    EXPECT_TRUE(search.Step());
    EXPECT_TRUE(waits.Step());
    // Both searches wait, but they share one question.
    ASSERT_THAT(Device.Questions, SizeIs(1));
    // There is no room inside to fall back on, so declining would stop the download. With room
    // inside the same button says Cancel.
    EXPECT_EQ(Device.Questions[0].No, "Stop");
    Device.Questions[0].OnNo();
    // Declining settles nothing here: the question stays open and can still be answered with yes.
    EXPECT_EQ(Device.Resets, 1);
    Device.Questions[0].OnYes();                                            // and then the player refuses the device itself
    EXPECT_TRUE(search.Step());
    ASSERT_THAT(Device.Questions, SizeIs(2));
    Device.IsAllowed = true;
    // Now the permission is really there, so one answer ends both searches.
    Device.Questions[1].OnYes();
    EXPECT_FALSE(search.Step());
    EXPECT_EQ(file, (Folder / "outside" / "scenes").string());
    EXPECT_FALSE(waits.Step());
    // The path depends on the place and the bundle and not on the size, so both searches give the
    // same one.
    EXPECT_EQ(other, file);
}

TEST_F(ContentStorageTest, WhoDeclinesIsAskedAgainOnlyWhenNothingElseHelps) {
    Device.External = Folder / "outside";
    Device.ExternalBytes = 500 * MiB;
    std::string file;
    AssetBundleDownloadRequest request{.BundleName = "scenes"};
    {
        // The search goes out of scope while its question is still open, so the answer below must
        // not reach into it.
        auto abandoned = Storage.GetPersistentDataPathForDownload(request, MiB, file);
        EXPECT_TRUE(abandoned.Step());
    }
    Device.Questions[0].OnNo();                                             // nobody waits for it any more
    auto search = Storage.GetPersistentDataPathForDownload(request, MiB, file);
    EXPECT_TRUE(search.Step());
    // The answer to the abandoned question was not remembered, or there would be no second one.
    ASSERT_THAT(Device.Questions, SizeIs(2));
    EXPECT_EQ(Device.Questions[1].No, "Cancel");
    Device.Questions[1].OnNo();
    EXPECT_FALSE(search.Step());
    EXPECT_EQ(file, (Folder / "inside" / "scenes").string());
    // This refusal is remembered: the search goes inside without a question, until there is no
    // room left there.
    EXPECT_EQ(Place("scenes", MiB), "inside");
    Device.InternalBytes = 0;
    EXPECT_EQ(Place("scenes", MiB), "asks");
}

TEST_F(ContentStorageTest, OnlyACopyThatIsWithinReachAndOfTheCatalogueCounts) {
    struct Case {
        const char* What;
        const char* Folder;
        const char* Hash;
        bool IsAllowed;
        std::function<void()> Change;
        bool IsReadable, IsCurrent;
    };
    // The stored hash is abc. IsReadable tells whether the file can be found at all, IsCurrent
    // whether it also has the hash of the catalogue; a catalogue without a hash matches no copy.
    // inside2 begins with the same letters as inside and must not pass for it, so whole folder
    // names have to be compared.
    const Case cases[] = {
        {"as it was", "inside", "abc", false, [] {}, true, true},
        {"of another catalogue", "inside", "abd", false, [] {}, true, false},
        {"of a catalogue without hashes", "inside", "", false, [] {}, true, false},
        {"gone", "inside", "abc", false, [&] { std::filesystem::remove(Folder / "inside" / "heroes"); }, false, false},
        {"outside", "outside", "abc", true, [] {}, true, true},
        {"outside, and no longer allowed", "outside", "abc", false, [] {}, false, false},
        {"on a card that was taken out", "outside", "abc", true, [&] { Device.External = ""; }, false, false},
        {"in a folder that begins like ours", "inside2", "abc", false, [] {}, false, false},
    };
    for (auto& [what, folder, hash, isAllowed, change, isReadable, isCurrent] : cases) {
        SCOPED_TRACE(what);
        // Set anew in each round, because one of the cases empties it.
        Device.External = Folder / "outside";
        Device.IsAllowed = isAllowed;
        auto file = Keep(folder, "heroes");
        change();
        EXPECT_EQ(Storage.GetDownloadedPath("heroes"), isReadable ? file : "");
        // Stored and changed a second time, since the first look may already have dropped a copy
        // that it could not reach.
        Keep(folder, "heroes");
        change();
        EXPECT_EQ(Storage.IsAssetBundleDownloadedAndCurrent({.BundleName = "heroes", .ExpectedHash = hash}), isCurrent);
        // Both entries survive only for a current copy; otherwise the storage forgets it.
        EXPECT_EQ(Preferences.Has("android.heroes") && Preferences.Has("P.android.heroes"), isCurrent);
        // Worked out after the change, which may have taken the card away. The std::string makes
        // this compare the text and not two pointers.
        bool isDeletable = folder == std::string("inside") || (isAllowed && !Device.External.empty());
        // A copy that does not count is deleted where the storage may do so. Outside without
        // permission, on a missing card or in a foreign folder the file stays.
        EXPECT_EQ(std::filesystem::exists(file), isCurrent || !isDeletable);
    }
}

TEST_F(ContentStorageTest, WhatCannotBeDeletedStopsNothing) {
    Device.External = Folder / "outside";
    Device.IsAllowed = true;
    // A folder that is not empty cannot be removed like a file. The failure must end in the log
    // and not in an exception.
    std::filesystem::create_directories(Folder / "outside" / "heroes" / "of another program");
    LogLines log;
    Storage.DeleteDownloadedAsset("heroes");
    EXPECT_THAT(log, ElementsAre(HasSubstr("cannot be deleted")));
}

TEST(AssetBundleMappings, EachDungeonSceneHasItsBundle) {
    using Bundles = AssetBundleMappings;
    EXPECT_THAT(Bundles::GetAssetBundleInfos(), SizeIs(20));
    EXPECT_EQ(Bundles::NumberOfPreloadBundles(), 2);
    EXPECT_EQ(Bundles::NumberOfResourceBundles(), 1);
    // WinterForestDungeon contains ForestDungeon and still must not end up with forest-scenes,
    // while Dark_ForestDungeon must.
    const std::pair<const char*, const char*> cases[] = {
        {"WinterForestDungeonTutorial1", "winterforest-scenes"}, {"WinterForestDungeonA2003END_Night", "winterforest-scenes"},
        {"Dark_ForestDungeon002_Night", "forest-scenes"},        {"DungeonDungeonMazeHell", "dungeon-scenes"},
        {"TreasureDungeonDungeon002", "treasure-scenes"},
    };
    for (auto& [scene, bundle] : cases) EXPECT_EQ(Bundles::GetBundleInfoBySceneId(scene).Name, bundle);
    // Letter case counts, and a scene without a bundle is an error for the caller, not an empty
    // result.
    for (auto scene : {"forestdungeon000", "CastleDungeon002", "VoidDungeon000_Night", ""})
        EXPECT_THROW(Bundles::GetBundleInfoBySceneId(scene), std::invalid_argument) << scene;
}

}

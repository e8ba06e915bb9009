/*
 * Checks the downloader of asset bundles against a sandbox server that can be told to fail. A test
 * queues a catalogue, runs frames until something has happened, and compares the files, the
 * progress and the alerts. heroes and winterforest-scenes are needed before the game starts and
 * are fetched at once, while the OnDemand ones wait for Download. A fault is used up by the
 * request it spoils, so the next try succeeds unless another fault was added. After a failure
 * nothing goes on until the test calls Dismiss, as the player would.
 */
#include "engine/foundation/get_text.h"
#include "network/content/asset_bundle_downloader.h"
#include "platform/storage/files.h"
#include "platform/ui/native_alert_dialog.h"
#include "tests/support/content_device.h"
#include "tests/support/log_lines.h"
#include "tests/support/session_client.h"

#include <gmock/gmock.h>
#include <nlohmann/json.hpp>

using namespace Qor;
using namespace Qor::Network;
using Sandbox::Fault;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::SizeIs;

namespace {

const std::vector<std::string> OnDemand = {"acid-scenes", "cave-scenes", "forest-scenes", "rune-scenes", "void-scenes"};

Sandbox::GameData WithBundles() {
    auto data = SessionClient::LeastData();
    data.Bundles.clear();
    // Each bundle is filled with its own first letter, so that a file with the content of another
    // one would be noticed.
    for (auto& name : OnDemand) data.Bundles[name] = std::string(50'000, name[0]);
    data.Bundles["heroes"] = std::string(200'000, 'h');
    // Sizes matter below: the two bundles needed at the start make 300,000 bytes together. In the
    // catalogue heroes has index 3 and winterforest-scenes index 6, which tests use to pick them.
    data.Bundles["winterforest-scenes"] = std::string(100'000, 'w');
    return data;
}

struct ContentDownloadTest : testing::Test, SessionClient {
    ContentDevice Device{Folder};
    AssetBundleStorage Storage{Preferences, Device, Device};
    Platform::World World;
    // Optional, so that a test can replace it with a new one, as after a restart, while Storage
    // keeps what it has.
    std::optional<AssetBundleDownloader> Bundles;
    std::vector<std::string> Alerts;
    std::function<void()> Dismiss;
    LogLines Log;

    ContentDownloadTest() : SessionClient(WithBundles()) {
        Bundles.emplace(World, Network, Storage);
        World.The<Platform::NativeAlertDialog>().ShowWith([this](auto& alert, auto dismissed) {
            Alerts.push_back(alert.message);
            Dismiss = dismissed;
        });
        Connection->Connect(*this);
        // Tests start with the catalogue at hand, but the downloader has not seen it until Queue
        // is called.
        Until([&] { return !Downloader.Catalogue.empty(); });
    }
    void Queue() { Bundles->EnqueAssetBundleDownloads(Downloader.Address, Downloader.Catalogue); }
    void Frame() {
        Frames(1);
        World.Frame(1.0 / 60);
    }
    // Like Until, but the World gets a frame before each look at the condition, as the downloads
    // and alerts need it to move on.
    template<class Condition>
    void Play(Condition isSo) {
        Until([&] {
            World.Frame(1.0 / 60);
            return isSo();
        });
    }
    std::string Stored(const std::string& bundle) { return Platform::ReadFile(Folder / bundle).value_or(""); }
};

TEST_F(ContentDownloadTest, WhatFailsIsToldAndTriedAgainUntilItIsWhole) {
    auto file = (Folder / "heroes").string();
    // Returns the action instead of adding the fault now, because all cases are built before the
    // first one runs. The fault is copied, since the parameter is gone by then.
    auto wrong = [&](Fault fault) { return [this, fault] { Script.Faults.emplace("heroes", fault); }; };
    auto waits = [&](auto change) {                                         // once the file has been made
        return [this, change] {
            Script.Faults.emplace("heroes", Fault::Stall);
            // winterforest-scenes has to be complete before the clock jumps, or it could run out
            // of time as well and raise an alert of its own.
            Play([&] { return Bundles->DownloadProgress("heroes") > 0 && Bundles->IsDownloaded("winterforest-scenes"); });
            change();
            // Long enough for the stalled request to be given up.
            Seconds += 31;
        };
    };
    struct Case { std::function<void()> GoWrong; std::string Message; };
    const Case cases[] = {
        {wrong(Fault::Drop), "Downloading heroes failed."},
        {wrong(Fault::Cut), "Downloading heroes failed."},
        {wrong(Fault::Swell), "Downloading heroes failed."},
        {waits([] {}), "Downloading heroes failed."},
        {wrong(Fault::Shorten), Format("Verifying downloaded asset bundle heroes target file {0} checksum failed.", file)},
        {wrong(Fault::Garble), Format("Verifying downloaded asset bundle heroes target file {0} checksum failed.", file)},
        {waits([&] { std::filesystem::remove(file); }), Format("Saving downloaded asset bundle heroes to file {0} failed.", file)},
        {[&] { std::filesystem::create_directories(file + "/of another program"); },
         Format("Error while trying to create file {0} to store downloaded asset bundle heroes", file)},
        {[&] { Device.InternalBytes = 150'000; },                            // enough for the other one
         "Downloading asset bundle heroes failed because no location where to save downloaded file could be found."},
    };
    for (auto& [goWrong, message] : cases) {
        SCOPED_TRACE(message);
        // Both copies go first, or the rounds after the first would find them on the device and
        // download nothing.
        Storage.DeleteDownloadedAsset("heroes");
        Storage.DeleteDownloadedAsset("winterforest-scenes");
        Alerts.clear();
        Queue();
        // Follows Queue but comes before the next frame, so the trouble is there when the requests
        // go out.
        goWrong();
        Play([&] { return !Alerts.empty(); });
        EXPECT_EQ(Alerts[0], message + "\n\nPlease check that there is at least 250MB of free storage space available and that your "
                                       "internet connection works.");
        // Without an answer to the alert there must be no further try and no second alert.
        for (int i = 0; i < 50; i++) Frame();
        EXPECT_FALSE(Bundles->PreloadBundlesDownloaded());
        EXPECT_THAT(Alerts, SizeIs(1));

        // Takes away what would make the next try fail as well: the lack of space and the folder
        // in the place of the file.
        Device.InternalBytes = 1 << 30;
        if (std::filesystem::is_directory(file)) std::filesystem::remove_all(file);
        // Dismiss is emptied before the call and not after it, because the call may bring up the
        // next alert, which sets Dismiss again.
        std::exchange(Dismiss, {})();
        Play([&] { return Bundles->PreloadBundlesDownloaded(); });
        EXPECT_EQ(Stored("heroes"), std::string(200'000, 'h'));
        EXPECT_FLOAT_EQ(Bundles->PreloadProgress(), 1);
    }
}

TEST_F(ContentDownloadTest, FourAtATime) {
    std::vector<std::string> all = {"heroes", "winterforest-scenes"};
    all.insert(all.end(), OnDemand.begin(), OnDemand.end());
    auto startedOnes = [&] { return std::ranges::count_if(all, [&](auto& name) { return Bundles->DownloadProgress(name) > 0; }); };
    // With each of the seven stalling, a download that has begun stays under way and can be
    // counted.
    for (auto& name : all) Script.Faults.emplace(name, Fault::Stall);
    Queue();
    for (auto& name : OnDemand) Bundles->Download(name);
    Play([&] { return startedOnes() == 4; });
    for (int i = 0; i < 50; i++) Frame();
    EXPECT_EQ(startedOnes(), 4);
    // Seven faults less the four that were used: three bundles have not even been asked for.
    EXPECT_THAT(Script.Faults, SizeIs(3));

    Seconds += 31;                                                          // failures count until the player wants them again
    Play([&] { return !Alerts.empty(); });
    for (int i = 0; i < 50; i++) Frame();
    // Failed downloads keep their places while the alert is open, so the three that wait still do
    // not start.
    EXPECT_THAT(Script.Faults, SizeIs(3));
    Script.Faults.clear();
    Play([&] {
        if (auto again = std::exchange(Dismiss, {})) again();
        return std::ranges::all_of(all, [&](auto& name) { return Bundles->IsDownloaded(name); });
    });
    // One for each of the four that stalled; the other three came through at the first try.
    EXPECT_THAT(Alerts, SizeIs(4));
    for (auto& name : OnDemand) EXPECT_EQ(Stored(name), std::string(50'000, name[0]));

    Log.clear();
    // A bundle that is already there is refused with the same words as one that does not exist.
    Bundles->Download("void-scenes");
    Bundles->Download("unknown");
    EXPECT_THAT(Log, ElementsAre("Asset bundle void-scenes not available for download!",
                                 "Asset bundle unknown not available for download!"));
}

TEST_F(ContentDownloadTest, ANewCatalogueEndsWhatIsUnderWayForTheOldOne) {
    Script.Faults.emplace("heroes", Fault::Drop);
    Script.Faults.emplace("winterforest-scenes", Fault::Stall);
    Queue();
    // Leaves one bundle failed with its alert open and the other under way, the two states that a
    // new catalogue has to end.
    Play([&] { return !Alerts.empty() && Bundles->DownloadProgress("winterforest-scenes") > 0; });

    Script.Faults.emplace("heroes", Fault::Stall);
    Queue();
    // winterforest-scenes completes because its stalled request was dropped and a new one was
    // made, for which no fault is left.
    Play([&] { return Bundles->DownloadProgress("heroes") > 0 && Bundles->IsDownloaded("winterforest-scenes"); });
    EXPECT_FALSE(Bundles->PreloadBundlesDownloaded());
    // 100,000 bytes of winterforest-scenes and half of the 200,000 of heroes make 200,000 of
    // 300,000.
    EXPECT_NEAR(Bundles->PreloadProgress(), 2.0 / 3, 0.01);
    std::exchange(Dismiss, {})();                                           // the alert of the first catalogue
    for (int i = 0; i < 20; i++) Frame();
    // Still half: the answer to the old alert must not start heroes a second time next to the new
    // download.
    EXPECT_NEAR(Bundles->DownloadProgress("heroes"), 0.5, 0.01);

    Queue();
    // Progress starts again from nothing, although winterforest-scenes is already complete.
    EXPECT_FLOAT_EQ(Bundles->PreloadProgress(), 0);
    Play([&] { return Bundles->PreloadBundlesDownloaded(); });
    EXPECT_EQ(Stored("heroes"), std::string(200'000, 'h'));
    EXPECT_THAT(Alerts, SizeIs(1));
}

TEST_F(ContentDownloadTest, NobodyLogsInBeforeTheGameHasWhatItStartsWith) {
    Script.Faults.emplace("heroes", Fault::Stall);
    // Drops what the connection made by the fixture may have left, so that only logins from here
    // on count.
    Script.Logins.clear();
    // From here on the session knows the downloader and has to wait for it before it logs in.
    Content = &*Bundles;
    NewGame();
    Connection->Connect(*this);
    Play([&] { return Bundles->DownloadProgress("heroes") > 0 && Bundles->IsDownloaded("winterforest-scenes"); });
    for (int i = 0; i < 50; i++) Frame();
    EXPECT_THAT(Script.Logins, IsEmpty());
    Seconds += 31;
    Play([&] { return !Alerts.empty(); });
    Dismiss();
    Play([&] { return Player != nullptr; });
    EXPECT_EQ(Stored("heroes").size(), 200'000u);

    Script.Faults.emplace("S2C_HeartBeat", Fault::Drop);                    // who comes back has everything already
    Server.Beat();
    // The second login has to come without any download in between, as nothing would dismiss an
    // alert here.
    Play([&] { return Script.Logins.size() == 2 && !Connection->WasPausedAndConnectionNotVerified(); });
    EXPECT_TRUE(Bundles->PreloadBundlesDownloaded());
}

TEST_F(ContentDownloadTest, WithoutABundleToStartWithNobodyWaitsForIt) {
    for (bool isNamedTwice : {false, true}) {
        auto catalogue = nlohmann::json(Downloader.Catalogue);
        // Index 6 is winterforest-scenes, one of the two needed at the start. Named twice or not
        // at all, it makes the catalogue useless, and the session has to end with a message
        // instead of waiting for ever.
        if (isNamedTwice) catalogue.push_back(catalogue.at(6));
        else catalogue.erase(6);
        Script.AuthReply = nlohmann::json{{"msgid", 1}, {"host", "ws://127.0.0.1"}, {"ports", {1}}, {"assets", catalogue},
                                          {"asset_url", Downloader.Address}}.dump();
        ConnectsAgain = false;
        Restarts.clear();
        Content = &*Bundles;
        NewGame();
        Connection->Connect(*this);
        Play([&] { return !Restarts.empty(); });
        EXPECT_EQ(Restarts[0].Message, isNamedTwice ? Engine::GetText::NetworkErrorOnError : Engine::GetText::ApiErrorInvalidContent);
    }
}

TEST_F(ContentDownloadTest, WhatTheDeviceHasIsNotFetchedAgain) {
    // The session received a catalogue, but this downloader was never given it.
    EXPECT_FALSE(Bundles->AssetUrlsReceived());
    Queue();
    Play([&] { return Bundles->PreloadBundlesDownloaded(); });

    Bundles.emplace(World, Network, Storage);
    // Files on the device do not count before there is a catalogue to compare them with.
    EXPECT_FALSE(Bundles->PreloadBundlesDownloaded());
    Queue();
    // No frame has run since Queue, so the copies must have been recognised within the call.
    EXPECT_TRUE(Bundles->PreloadBundlesDownloaded());
    EXPECT_EQ(Storage.GetDownloadedPath("heroes"), (Folder / "heroes").string());

    // An entry ends in name, hash and size. This one has another hash for winterforest-scenes, so
    // the stored copy is out of date and is deleted at once; the entry for heroes is unchanged.
    Downloader.Catalogue = {"2.6.2/android/winterforest-scenes_00_5", Downloader.Catalogue[3]};
    Queue();
    EXPECT_FALSE(Bundles->PreloadBundlesDownloaded());
    EXPECT_EQ(Stored("winterforest-scenes"), "");
}

TEST_F(ContentDownloadTest, WhatDoesNotReadInTheCatalogueIsLeftOut) {
    // Nine entries and eight messages, in the same order. 4294967296 is 2 to the power of 32, one
    // more than 32 bits can hold. The last entry has a folder more than the others and is still
    // accepted, because only the end of the path matters; one folder, as in b/heroes_1_5, is too
    // few.
    Bundles->EnqueAssetBundleDownloads("u", {"a/b/c", "a/b/heroes_1_12x", "a/b/heroes_1_4294967296", "a/b/heroes__5", "a/b/_1_5",
                                             "a/b/heroes_1_", "a/b/../x_1_5", "b/heroes_1_5", "x/a/b/forest-scenes_0a_7"});
    EXPECT_THAT(Log, ElementsAre("Not a valid asset bundle path: a/b/c ", HasSubstr("request to download asset bundle u a/b/heroes_1_12x "),
                                 HasSubstr("a/b/heroes_1_4294967296 "), "Not valid hash for asset bundle ", "Not valid bundle name ",
                                 "Not valid size for asset bundle ", HasSubstr("No asset bundle found with name x"),
                                 "Not a valid asset bundle path: b/heroes_1_5 "));
    Log.clear();
    // Silence shows that forest-scenes was taken from the last entry, as an unknown bundle would
    // be logged.
    Bundles->Download("forest-scenes");
    EXPECT_THAT(Log, IsEmpty());
}

}

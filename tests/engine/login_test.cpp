/*
 * Drives a game through the first part of the login, from the start action through the download to
 * the preloading of assets. The tests set by hand what the fake downloader reports, while the fake
 * assets yield a fixed row of progress values. Actions go in through SendAction and their effects
 * come out of PollEvent, one event at a time, with null marking the end of a frame.
 */
#include "engine/messages/actions.h"
#include "engine/messages/game_events.h"
#include "tests/support/log_lines.h"
#include "tests/support/test_game.h"

#include <gmock/gmock.h>

using namespace Qor;
using namespace Qor::Engine;
using testing::ElementsAre;

namespace {

struct SlowDownloader : IAssetBundleDownloader {
    bool UrlsReceived = false, Downloaded = false;
    float Part = 0;
    bool AssetUrlsReceived() const override { return UrlsReceived; }
    bool PreloadBundlesDownloaded() const override { return Downloaded; }
    float PreloadProgress() const override { return Part; }
};

struct SlowAssets : IAssets {
    // Counts how often the coroutine's body has run, so preloading anew shows up as 2.
    int Started = 0;
    Routine PreloadResourceAssetBundles() override {
        Started++;
        for (float part : {0.5f, 0.9f, 0.91f}) {
            Progress progress{part};
            co_yield progress;
        }
    }
};

struct Pages : IEngineCallbacks {
    std::vector<std::string> Seen;
    void GoogleAnalyticsTrack(const std::string& page) override { Seen.push_back(page); }
};

struct LoginTest : testing::Test {
    Pages Callbacks;
    TestClock Clock;
    IStore Store;
    SlowDownloader Downloader;
    SlowAssets Assets;
    SentRequests Requests;
    // Declared last because it is built from the members above, which are constructed before it
    // and destroyed after it.
    QorGame Game{{Callbacks, Clock, Store, Downloader, Assets, Requests}};

    template<class Event>
    float Poll() { // the progress that the next poll brings; -1 for another event or none
        // An event of another type is taken from the game all the same and is lost to the test.
        auto event = std::dynamic_pointer_cast<Event>(Game.PollEvent());
        return event ? event->Progress : -1;
    }
    void Start() {
        Downloader.UrlsReceived = Downloader.Downloaded = true;
        Game.SendAction(std::make_shared<StartAction>());
    }
};

}

TEST_F(LoginTest, WaitsForTheStartAndForContent) {
    EngineLog.Enabled = true;
    LogLines lines;
    Downloader.Part = 0.05f;
    EXPECT_EQ(Game.PollEvent(), nullptr);
    Game.SendAction(std::make_shared<StartAction>());
    EXPECT_TRUE(Game.ActionQueue.empty());
    EXPECT_EQ(Game.PollEvent(), nullptr);                                   // nobody has said what to download
    Downloader.UrlsReceived = true;
    std::vector<float> shown;
    for (float part : {0.05f, 0.12f, 0.16f, 0.3f, 0.96f}) {
        Downloader.Part = part;
        shown.push_back(Poll<AssetDownloadProgressEvent>());
        EXPECT_EQ(Game.PollEvent(), nullptr);                               // ends the frame
    }
    EngineLog.Enabled = false;
    // 0.96 is shown as a full 1 while the log keeps 0.96, and the small step from 0.12 to 0.16
    // adds no line to the log.
    EXPECT_THAT(shown, ElementsAre(0.05f, 0.12f, 0.16f, 0.3f, 1));
    EXPECT_THAT(lines, ElementsAre("Waiting for preload assets to be downloaded", "Waiting for preload assets to be downloaded 0.12",
                                   "Waiting for preload assets to be downloaded 0.3", "Waiting for preload assets to be downloaded 0.96"));
    EXPECT_THAT(Callbacks.Seen, ElementsAre("gameroutine"));
}

TEST_F(LoginTest, AnythingBeforeTheAuthenticationStartsTheConnectionAnew) {
    Start();
    EXPECT_EQ(Poll<AssetPreloadProgressEvent>(), 0.5f);
    EXPECT_EQ(Game.PollEvent(), nullptr);
    EXPECT_EQ(Poll<AssetPreloadProgressEvent>(), 0.9f);
    Game.ServerReconnected(std::make_shared<Pb::Messages::S2C_Reconnected>());
    EXPECT_EQ(Game.PollEvent(), nullptr);
    // The null poll before this closes the frame that brought 0.9. Preloading then begins again at
    // 0.5 without a second StartAction.
    EXPECT_TRUE(std::dynamic_pointer_cast<RetryConnectionEvent>(Game.PollEvent()));
    EXPECT_TRUE(Game.ActionQueue.empty());
    EXPECT_EQ(Poll<AssetPreloadProgressEvent>(), 0.5f);
    EXPECT_EQ(Assets.Started, 2);
}

TEST_F(LoginTest, TakesOnlyActionsThatMayComeAtAnyTime) {
    LogLines lines;
    Game.SendAction(std::make_shared<ReconnectAction>());
    Game.SendAction(nullptr);
    // Both are dropped and logged, not queued for later.
    EXPECT_TRUE(Game.ActionQueue.empty());
    EXPECT_THAT(lines, ElementsAre("not expecting action ReconnectAction", "not expecting action null"));
}

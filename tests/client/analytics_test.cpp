/*
 * Drives TrackingCallbacks with recording services and a collected network, then compares what was
 * told to whom. RecordingServices plays the crash reporter, the social network and the attribution
 * service at once, so their lines land in one list in the order of the calls. Take and Screens
 * empty what they return, so an expectation sees only what came since the last emptying. Run
 * builds the callbacks anew over the same Preferences, which is how a test plays a further login.
 */
#include "client/analytics/tracking_callbacks.h"
#include "engine/config/product_data.h"
#include "engine/messages/actions.h"
#include "protocol/messages.h"
#include "tests/client/collector.h"

#include <gmock/gmock.h>

using namespace Qor;
using namespace Qor::Client;
using namespace Qor::Engine;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

// Services that write down what they hear.
struct RecordingServices : ICrashReporter, ISocialNetwork, IAttribution {
    std::vector<std::string> Lines;
    std::vector<std::string> Take() { return std::exchange(Lines, {}); }
    std::function<void()> OnInitialized;

    void SetUserIdentifier(const std::string& id) override { Lines.push_back("user " + id); }
    void SetKey(const std::string& key, const std::string& value) override { Lines.push_back(key + " " + value); }
    // True as long as OnInitialized is empty, as it is in all these tests, so the app can be
    // activated while the callbacks are being built.
    bool IsInitialized() const override { return !OnInitialized; }
    void ActivateApp() override { Lines.push_back("activated"); }
    void LogAppEvent(const std::string& name, std::optional<float> value, const std::map<std::string, Value>& parameters) override {
        auto line = "social " + name;
        if (value) line += Format(" {0}", *value);
        for (auto& [key, parameter] : parameters) line += Format(" {0}={1}", key, parameter);
        Lines.push_back(line);
    }
    void LogPurchase(float price, const std::string& currencyCode) override {
        Lines.push_back(Format("social {0} {1}", price, currencyCode));
    }
    void Start(const std::string& key, const std::string& application, const std::string& player) override {
        Lines.push_back(Format("start {0} {1} {2}", key, application, player));
    }
    void TrackEvent(const std::string& name, const std::map<std::string, std::string>& values) override {
        auto line = name;
        // A std::map is walked in the order of its keys, so the expected lines name the values
        // alphabetically, whatever order they were set in.
        for (auto& [key, value] : values) line += Format(" {0}={1}", key, value);
        Lines.push_back(line);
    }
};

struct Gems : IInAppProduct {
    ProductData Product;
    double Price() const override { return 4.99; }
    std::string CurrencyCode() const override { return "EUR"; }
    std::string FormattedPrice() const override { return "4,99 €"; }
    const ProductData& Config() const override { return Product; }
};

struct AnalyticsTest : testing::Test, Collector {
    RecordingServices Services;
    // Lives outside Callbacks, so what one login has stored is still there when Run builds the
    // next.
    Platform::Preferences Preferences{Folder / "preferences"};
    TrackingSettings Settings{
        .ApplicationId = "app", .AttributionKey = "key", .ScreenViewUrl = Url("http", "/collect"), .ScreenViewProperty = "UA-1"};
    std::optional<TrackingCallbacks> Callbacks;

    AnalyticsTest() { Run(); }
    void Run() {
        // The old callbacks are destroyed before the new ones are built. Settings are handed over
        // here, so a test that changes them has to call Run again.
        Callbacks.emplace(
            World, MetricsNeeds{.Network = Network, .Preferences = Preferences, .Milliseconds = [this] { return int64_t(Seconds * 1000); }},
            TrackingServices{Services, Services, Services}, Settings);
    }
    std::vector<std::string> Screens() {
        std::vector<std::string> screens;
        for (auto& request : std::exchange(Requests, {})) {
            std::string target(request.target());
            // Cuts out what stands between the two marks; 4 is the length of "&cd=". From
            // "&cd=first.start&z=1" it takes "first.start". Both marks have to be in the target.
            auto screen = target.find("&cd=");
            screens.push_back(target.substr(screen + 4, target.find("&z=") - screen - 4));
        }
        return screens;
    }
};

TEST_F(AnalyticsTest, TellsEachServiceItsShare) {
    auto& analytics = Callbacks->Analytics;
    EXPECT_THAT(Services.Take(), ElementsAre("activated"));
    analytics.Initialize("p1", "");
    EXPECT_THAT(Services.Take(), ElementsAre("user p1", "playerId p1", "start key app p1"));

    // Three steps, each told twice, leave four lines: a repeated step is silent, while a single
    // step may lead to more than one line.
    for (auto step : {Funnels::FTUE::ftue_assets_downloaded, Funnels::FTUE::ftue_player_created, Funnels::FTUE::tv_ftue_end}) {
        Callbacks->TrackFunnelFTUE(step);
        Callbacks->TrackFunnelFTUE(step);
    }
    EXPECT_THAT(Services.Take(), ElementsAre("af_complete_registration", "af_level_achieved af_level=1", "social CompletedTutorial",
                                             "af_tutorial_completion"));
    // The four ends vary the dungeon, the victory and the final room, and together may leave only
    // one line.
    for (auto [dungeon, won, finalRoom] :
         {std::tuple("dung14", true, false), {"dung14", false, true}, {"dung14", true, true}, {"dung15", true, true}})
        analytics.TrackBattleEnd(DungeonId(dungeon), won, finalRoom);
    EXPECT_THAT(Services.Take(), ElementsAre("af_level_achieved af_level=3"));

    // One purchase is told to two services, and both take price and currency from the product, not
    // its formatted price.
    Callbacks->TrackRevenue(ProductData(), Gems(), "gems1", "t1");
    Callbacks->TrackGemSpend(30);
    analytics.TrackLevelUp(7);
    EXPECT_THAT(Services.Take(), ElementsAre("af_purchase af_currency=EUR af_quantity=1 af_revenue=4.99", "social 4.99 EUR",
                                             "social SpentCredits 30", "social AchievedLevel Level=7"));
    analytics.Attribution.TrackOnce("af_x");
    analytics.Attribution.TrackOnce("af_x");
    EXPECT_THAT(Services.Take(), ElementsAre("af_x"));
}

TEST_F(AnalyticsTest, ViewsOfTheFirstRunAreMarkedUntilItsFirstPause) {
    Callbacks->GoogleAnalyticsTrack("start");
    Pass(0);
    // An assertion rather than an expectation, since the next lines read Requests[0].
    ASSERT_EQ(Requests.size(), 1u);
    EXPECT_EQ(Requests[0].method(), boost::beast::http::verb::post);
    // The application and the property come from Settings. The client id has 36 hexadecimal digits
    // and dashes, and z has 18 digits: a 1 and 17 more.
    EXPECT_THAT(std::string(Requests[0].target()),
                testing::MatchesRegex(
                    "/collect\\?v=1&t=screenview&ds=app&an=Ironfen&aid=app&tid=UA-1&cid=[-0-9a-f]{36}&cd=first.start&z=1[0-9]{17}"));
    Run(); // another login
    Callbacks->GoogleAnalyticsTrack("start");
    Pass(0);
    // The pause ends the first run: "mainloop" goes out unmarked from the same callbacks, and so
    // does "start" after one more login. The end of the first run therefore has to outlast the
    // callbacks that noticed it.
    World.Paused(true);
    Callbacks->GoogleAnalyticsTrack("mainloop");
    Pass(0);
    Run();
    Callbacks->GoogleAnalyticsTrack("start");
    Pass(0);
    EXPECT_THAT(Screens(), ElementsAre("first.start", "first.start", "mainloop", "start"));
}

TEST_F(AnalyticsTest, WithoutSettingsNothingLeavesTheDevice) {
    Settings = {};
    Run();
    // Drops what building the callbacks has reported, so the last expectation is about the two
    // calls below alone.
    Services.Take();
    Callbacks->GoogleAnalyticsTrack("start");
    Callbacks->TrackFriendInvited();
    Pass(0);
    EXPECT_THAT(Requests, IsEmpty());
    EXPECT_THAT(Services.Take(), IsEmpty());
}

TEST_F(AnalyticsTest, TheFirstLoginIsReportedFromItsStart) {
    auto login = TestGame("new").Login;
    login->AuthReply->NewPlayer = login->AuthReply->MetricsSdkEnabled = true;
    login->AuthReply->MetricsApiEndpoint = Url("http", "/metrics");
    Engine::IStore store;
    Engine::IAssetBundleDownloader downloader;
    Engine::IAssets assets;
    SentRequests requests;
    Engine::QorGame game{{*Callbacks, Clock, store, downloader, assets, requests}};
    // Told before BuildRules has seen the login reply with its metrics endpoint, so the step has
    // to be kept until then. It still comes first in the post.
    Callbacks->TrackFunnelFTUE(Funnels::FTUE::tv_ftue_start);
    game.BuildRules(*login);
    Pass(5);
    auto post = TakePosts().at(0);
    std::vector<std::string> events;
    for (auto& event : post["events"]) events.push_back(event["event_type"]);
    EXPECT_THAT(events, ElementsAre("funnel", "econ_source", "launch", "launch", "activity", "activity"));
}

}

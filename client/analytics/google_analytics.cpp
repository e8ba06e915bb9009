/*
 * Sends one HTTP request for each screen shown, with a random id from the preferences in place of
 * a player's name. Screens of the first run get the prefix "first.", until a pause clears the
 * flag. Requests run on their own: each sits in the list until its callback or a failed start
 * removes it.
 */
#include "client/analytics/google_analytics.h"

#include "core/log.h"
#include "engine/foundation/clock.h"
#include "engine/foundation/uuid.h"

namespace Qor::Client {

static constexpr const char* PrefsKey = "google_analytics_id";

namespace {
struct FirstRun {
    explicit FirstRun(Platform::World&) {}
    bool IsNow = false;
};
}

GoogleAnalytics::GoogleAnalytics(Platform::World& world, Platform::NetworkAccess& network, Platform::Preferences& preferences,
                                 const TrackingSettings& settings)
    : network(network), preferences(preferences), settings(settings), isFirstRun(world.The<FirstRun>().IsNow) {
    world.Paused.Add(*this, [this](bool paused) {
        if (paused) isFirstRun = false;
    });
}

std::string GoogleAnalytics::ClientId() {
    if (!preferences.Has(PrefsKey)) {
        preferences.SetString(PrefsKey, Engine::RandomUuid());
        isFirstRun = true;
    }
    return preferences.GetString(PrefsKey);
}

// In units of 100 ns since 1601: each request has an address of its own, so that nobody answers it from memory.
static int64_t CacheBuster() { return (Engine::DeviceTime() + 11'644'473'600'000) * 10'000; }

void GoogleAnalytics::Track(const std::string& screen) {
    if (settings.ScreenViewUrl.empty() || settings.ScreenViewProperty.empty()) return;
    // Fetched before the address is put together, because a missing id also sets isFirstRun, which
    // decides the prefix below.
    auto clientId = ClientId();
    // The place in the list is made first, so that the callback can hold it; iterators of a
    // std::list stay valid while other requests come and go.
    auto request = requests.emplace(requests.end());
    Platform::HttpCall call;
    call.Url = settings.ScreenViewUrl + Format("?v=1&t=screenview&ds=app&an=Ironfen&aid={4}&tid={0}&cid={1}&cd={2}&z={3}",
                                               settings.ScreenViewProperty, clientId, isFirstRun ? "first." + screen : screen,
                                               CacheBuster(), settings.ApplicationId);
    call.IsPost = true;
    call.OnDone = [this, request](auto&) { requests.erase(request); };
    try {
        *request = std::make_unique<Platform::HttpRequest>(network, std::move(call));
    } catch (const std::exception& error) {
        AnalyticsLog.Debug("Screen view: {0}", error.what());
        requests.erase(request);
    }
}

}

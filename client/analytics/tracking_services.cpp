/*
 * Supplies the defaults for tracking: services that do nothing, and settings read by name.
 */
#include "client/analytics/tracking_services.h"

#include "core/setting.h"

namespace Qor::Client {

TrackingServices TrackingServices::None() {
    // Static because the result holds references to these, which must stay valid after the return.
    static ICrashReporter crashReporter;
    static ISocialNetwork socialNetwork;
    static IAttribution attribution;
    return {crashReporter, socialNetwork, attribution};
}

TrackingSettings TrackingSettings::FromEnvironment() {
    // Without a host the address stays empty instead of becoming one with no host in it.
    auto host = Setting("QOR_SCREEN_VIEW_HOST");
    return {.ApplicationId = Setting("QOR_APPLICATION_ID"),
            .AttributionKey = Setting("QOR_ATTRIBUTION_KEY"),
            .ScreenViewUrl = host.empty() ? "" : Format("https://{0}/collect", host),
            .ScreenViewProperty = Setting("QOR_SCREEN_VIEW_PROPERTY")};
}

}

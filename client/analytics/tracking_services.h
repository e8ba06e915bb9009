#pragma once

#include "core/format.h"

#include <functional>
#include <map>
#include <optional>
#include <string>

// The services outside of the game that a platform may offer. Without one nothing happens.
namespace Qor::Client {

#pragma GCC diagnostic push
#pragma GCC diagnostic ignored "-Wunused-parameter" // operations do nothing by default, their arguments have names

struct ICrashReporter {
    virtual ~ICrashReporter() = default;
    virtual void SetUserIdentifier(const std::string& id) {}
    virtual void SetDebugMode(bool on) {}
    virtual void SetKey(const std::string& key, const std::string& value) {}
};

struct ISocialNetwork {
    virtual ~ISocialNetwork() = default;
    virtual bool IsInitialized() const { return false; }
    virtual void Initialize(std::function<void()> done) {}
    virtual void ActivateApp() {}
    virtual void LogAppEvent(const std::string& name, std::optional<float> value = {},
                             const std::map<std::string, Value>& parameters = {}) {}
    virtual void LogPurchase(float price, const std::string& currencyCode) {}
};

// Tells those who advertise the game which players they have won, and what these do.
struct IAttribution {
    virtual ~IAttribution() = default;
    virtual void Start(const std::string& developerKey, const std::string& applicationId, const std::string& customerUserId) {}
    virtual void TrackEvent(const std::string& name, const std::map<std::string, std::string>& values) {}
};

#pragma GCC diagnostic pop

struct TrackingServices {
    ICrashReporter& CrashReporter;
    ISocialNetwork& SocialNetwork;
    IAttribution& Attribution;
    static TrackingServices None();
};

// Who we are to them. An empty key, property or address switches its service off.
struct TrackingSettings {
    std::string ApplicationId;
    std::string AttributionKey;
    std::string ScreenViewUrl, ScreenViewProperty;
    static TrackingSettings FromEnvironment(); // QOR_APPLICATION_ID, QOR_ATTRIBUTION_KEY, QOR_SCREEN_VIEW_HOST, QOR_SCREEN_VIEW_PROPERTY
};

}

#pragma once

#include "client/analytics/tracking_services.h"
#include "platform/net/http.h"
#include "platform/scene/world.h"
#include "platform/storage/preferences.h"

#include <list>
#include <memory>

namespace Qor::Client {

// Counts how far each start of the game comes, as views of screens by somebody without a name.
class GoogleAnalytics final : public Platform::Living {
public:
    GoogleAnalytics(Platform::World& world, Platform::NetworkAccess& network, Platform::Preferences& preferences,
                    const TrackingSettings& settings);
    void Track(const std::string& screen); // never waits, never fails
private:
    std::string ClientId();

    Platform::NetworkAccess& network;
    Platform::Preferences& preferences;
    TrackingSettings settings;
    bool& isFirstRun; // up to its first pause, whoever logs in
    std::list<std::unique_ptr<Platform::HttpRequest>> requests;
};

}

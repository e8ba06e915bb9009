/*
 * Hands events to the attribution service as long as the settings hold an attribution key; without
 * one, nothing is started or sent.
 */
#include "client/analytics/apps_flyer_custom.h"

namespace Qor::Client {

void AppsFlyerCustom::Init(const std::string& playerId) {
    if (!settings.AttributionKey.empty()) service.Start(settings.AttributionKey, settings.ApplicationId, playerId);
}

void AppsFlyerCustom::Track(const std::string& eventName, const Values& eventValues) {
    if (!settings.AttributionKey.empty()) service.TrackEvent(eventName, eventValues);
}

void AppsFlyerCustom::TrackOnce(const std::string& eventName, const Values& eventValues) {
    // The mark belongs to the name alone, so other values do not bring a second event.
    auto key = "af_evt_" + eventName;
    if (preferences.GetInt(key) != 0) return;
    preferences.SetInt(key, 1);
    Track(eventName, eventValues);
}

}

/*
 * Gives the moments that count for advertising one method each, which maps them to an event name
 * and its values and passes them to Track. TrackOnce does the same for a name that may go out a
 * single time, with a mark in the preferences. Init is meant to come before them, since it starts
 * the service that Track then uses.
 */
#pragma once

#include "client/analytics/tracking_services.h"
#include "platform/storage/preferences.h"

namespace Qor::Client {

// What those who advertise the game hear of a player, in the names that they gave it.
class AppsFlyerCustom {
public:
    using Values = std::map<std::string, std::string>;
    AppsFlyerCustom(IAttribution& service, Platform::Preferences& preferences, const TrackingSettings& settings)
        : service(service), preferences(preferences), settings(settings) {}

    void Init(const std::string& playerId);
    void Track(const std::string& eventName, const Values& eventValues = {});
    void TrackOnce(const std::string& eventName, const Values& eventValues = {}); // on this device

    void TrackTutorialComplete() { Track("af_tutorial_completion"); }
    void TrackAssetsDownloaded() { Track("af_complete_registration"); }
    void TrackContentEngagement(int32_t level) { Track("af_level_achieved", {{"af_level", std::to_string(level)}}); }
    void TrackRevenue(double price, const std::string& currencyCode) {
        Track("af_purchase", {{"af_currency", currencyCode}, {"af_revenue", Format("{0}", price)}, {"af_quantity", "1"}});
    }
    void TrackRareSummonWithGems() { Track("af_spent_credits"); }
    void TrackFriendInvited() { Track("af_invite"); }
    void TrackJoinGuild() { Track("af_search"); }
    void TrackRewardedVideo() { Track("af_content_view"); }
private:
    // The service and the preferences are only referred to and must outlive this object; the
    // settings are a copy.
    IAttribution& service;
    Platform::Preferences& preferences;
    TrackingSettings settings;
};

}

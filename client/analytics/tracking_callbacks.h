/*
 * Routes the engine's tracking callbacks to three members: tracking instances to MetricsObject,
 * funnels, levels, revenue and social events to Analytics, and pages to ScreenViews. The class
 * keeps no other state. Analytics is built on the tracker inside MetricsObject, the same one that
 * Metrics hands to the engine.
 */
#pragma once

#include "client/analytics/analytics.h"
#include "client/analytics/google_analytics.h"
#include "client/analytics/metrics_object.h"

namespace Qor::Client {

// What the rules report. The client's callbacks derive from it.
class TrackingCallbacks : public Engine::IEngineCallbacks {
public:
    // By default the services do nothing, while the settings still come from the environment.
    // ScreenViews takes only the settings, so leaving out the services does not switch it off.
    TrackingCallbacks(Platform::World& world, const MetricsNeeds& needs, TrackingServices services = TrackingServices::None(),
                      const TrackingSettings& settings = TrackingSettings::FromEnvironment())
        : MetricsObject(world, needs), Analytics(MetricsObject.Metrics, needs.Preferences, services, settings),
          ScreenViews(world, needs.Network, needs.Preferences, settings) {}

    // Must stay declared before Analytics: members are built in this order, and Analytics is given
    // MetricsObject.Metrics. The type is qualified because the member has the same name.
    Client::MetricsObject MetricsObject;
    Client::Analytics Analytics;
    GoogleAnalytics ScreenViews;

    Engine::IMetricsTracker& Metrics() override { return MetricsObject.Metrics; }
    Engine::TrackingScope UseTrackingInstance(Engine::TrackingInstance kind, std::optional<int32_t> number = {}) override {
        return MetricsObject.UseTrackingInstance(kind, number);
    }
    Engine::TrackingScope UseTrackingInstanceIfNotActive(Engine::TrackingInstance kind, std::optional<int32_t> number = {}) override {
        return MetricsObject.UseTrackingInstanceIfNotActive(kind, number);
    }
    std::optional<int32_t> CurrentTrackingInstanceId() const override { return MetricsObject.CurrentTrackingInstanceId(); }

    void TrackFunnelFTUE(Engine::Funnels::FTUE step) override { Analytics.TrackFunnelFTUE(step); }
    void TrackFunnelChestEnchantAd(Engine::Funnels::ChestEnchant step) override { Analytics.TrackFunnelChestEnchantAd(step); }
    void TrackFunnelDungeonExtraCardAd(Engine::Funnels::DungeonExtraCardAd step) override { Analytics.TrackFunnelDungeonExtraCardAd(step); }
    void TrackLevelUp(int32_t level, const Engine::Player&) override { Analytics.TrackLevelUp(level); }
    void TrackRevenue(const Engine::ProductData& product, const Engine::IInAppProduct& inAppProduct, const std::string& skuId,
                      const std::string& transactionId) override {
        Analytics.TrackRevenue(product, inAppProduct, skuId, transactionId);
    }
    void TrackGemSpend(int32_t amount) override { Analytics.TrackGemSpend(amount); }
    // Goes straight to Attribution, as the next two do, with no method of Analytics in between.
    void TrackFriendInvited() override { Analytics.Attribution.TrackFriendInvited(); }
    void TrackJoinGuild() override { Analytics.Attribution.TrackJoinGuild(); }
    void TrackRewardedVideo() override { Analytics.Attribution.TrackRewardedVideo(); }
    void GoogleAnalyticsTrack(const std::string& page) override { ScreenViews.Track(page); }
};

}

#pragma once

#include "client/analytics/apps_flyer_custom.h"
#include "engine/foundation/ids.h"
#include "engine/game/callbacks.h"

namespace Qor::Client {

// What the game tells the services outside of it: who plays, how far new players come, what is bought.
class Analytics {
public:
    Analytics(Engine::IMetricsTracker& metrics, Platform::Preferences& preferences, TrackingServices services,
              const TrackingSettings& settings);

    void Initialize(const std::string& playerId, const std::string& playerName); // after the login
    void TrackFunnelFTUE(Engine::Funnels::FTUE step);                            // each step once on a device
    void TrackFunnelChestEnchantAd(Engine::Funnels::ChestEnchant step) { metrics.TrackFunnel(NameOf(step)); }
    void TrackFunnelDungeonExtraCardAd(Engine::Funnels::DungeonExtraCardAd step) { metrics.TrackFunnel(NameOf(step)); }
    void TrackBattleEnd(const Engine::DungeonId& dungeon, bool won, bool finalRoom);
    void TrackRevenue(const Engine::ProductData& product, const Engine::IInAppProduct& inAppProduct, const std::string& skuId,
                      const std::string& transactionId);
    void TrackLevelUp(int32_t level);
    void TrackGemSpend(int32_t amount) { social.LogAppEvent("SpentCredits", float(amount)); }

    AppsFlyerCustom Attribution;
private:
    Engine::IMetricsTracker& metrics;
    Platform::Preferences& preferences;
    ICrashReporter& crashReporter;
    ISocialNetwork& social;
};

}

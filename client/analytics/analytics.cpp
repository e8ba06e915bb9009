/*
 * Spreads each happening in the game over several services: the crash reporter, the social
 * network, the attribution service and the metrics. The constructor prepares the crash reporter
 * and wakes the social network; Initialize adds the player once the id is known and starts
 * attribution with it. After that each Track method picks the services that hear of its event. The
 * preferences remember which tutorial steps were told.
 */
#include "client/analytics/analytics.h"

#include "engine/config/product_data.h"

namespace Qor::Client {

using Engine::Funnels::FTUE;

// Activation has to follow a finished initialization, so it either happens at once or waits for
// the callback, which asks again and stays silent if the network is still not ready.
static void Launch(ISocialNetwork& social) {
    if (social.IsInitialized()) return social.ActivateApp();
    social.Initialize([&social] {
        if (social.IsInitialized()) social.ActivateApp();
    });
}

Analytics::Analytics(Engine::IMetricsTracker& metrics, Platform::Preferences& preferences, TrackingServices services,
                     const TrackingSettings& settings)
    : Attribution(services.Attribution, preferences, settings), metrics(metrics), preferences(preferences),
      crashReporter(services.CrashReporter), social(services.SocialNetwork) {
    crashReporter.SetDebugMode(false);
    Launch(social);
}

void Analytics::Initialize(const std::string& playerId, const std::string& playerName) {
    crashReporter.SetUserIdentifier(playerId); // the device's id would open the player's game to its readers
    if (!playerId.empty()) crashReporter.SetKey("playerId", playerId);
    if (!playerName.empty()) crashReporter.SetKey("playerName", playerName);
    Attribution.Init(playerId);
}

void Analytics::TrackFunnelFTUE(FTUE step) {
    auto key = Format("FTUE_{0}", step);
    if (preferences.GetInt(key) != 0) return;
    // Marked under a key of its own before anything is sent, so a step that comes again ends at
    // the line above for all services.
    preferences.SetInt(key, 1);
    metrics.TrackFunnel(NameOf(step));
    if (step == FTUE::tv_ftue_end) {
        social.LogAppEvent("CompletedTutorial");
        Attribution.TrackTutorialComplete();
    }
    if (step == FTUE::ftue_assets_downloaded) Attribution.TrackAssetsDownloaded();
    if (step == FTUE::ftue_player_created) Attribution.TrackContentEngagement(1);
}

void Analytics::TrackBattleEnd(const Engine::DungeonId& dungeon, bool won, bool finalRoom) {
    // Level 1 is told when the player is created, so the dungeons go on from 2; winning the last
    // room of dung14, for instance, reports level 3.
    static const std::pair<Engine::DungeonId, int32_t> milestones[] = {{Engine::DungeonId("dung6"), 2},
                                                                       {Engine::DungeonId("dung14"), 3},
                                                                       {Engine::DungeonId("dung62"), 4},
                                                                       {Engine::DungeonId("dung92"), 5}};
    if (!won || !finalRoom) return;
    for (auto& [milestone, level] : milestones)
        if (dungeon == milestone) Attribution.TrackContentEngagement(level);
}

void Analytics::TrackRevenue(const Engine::ProductData& product, const Engine::IInAppProduct& inAppProduct, const std::string& skuId,
                             const std::string& transactionId) {
    metrics.TrackPurchase(product, inAppProduct, skuId, transactionId);
    Attribution.TrackRevenue(inAppProduct.Price(), inAppProduct.CurrencyCode());
    social.LogPurchase(float(inAppProduct.Price()), inAppProduct.CurrencyCode());
}

void Analytics::TrackLevelUp(int32_t level) {
    social.LogAppEvent("AchievedLevel", {}, {{"Level", level}});
    metrics.SetPlayerRankForTracking(level);
}

}

#pragma once

#include "core/routine.h"
#include "engine/foundation/enums.h"
#include "engine/fwd.h"
#include "engine/game/metrics.h"

#include <functional>
#include <optional>
#include <string>

namespace Qor::Engine {

// Switches of the developer options that reach into the rules.
struct DebugSettings {
    bool SummonDebugRarityEnabled = false;
    Rarity SummonDebugRarity = Rarity::None;
    bool Immortality = false;
    std::string MonsterAbilityId;
    bool MonsterDebug1 = false, MonsterDebug2 = false;
    bool MonsterDebugDisableAbilities = false;
    bool SkipAbilityCooldownForMonsters = false, SkipAbilityCooldown = false;
};

#pragma GCC diagnostic push
#pragma GCC diagnostic ignored "-Wunused-parameter"                         // operations do nothing by default, their arguments have names

// What the rules need of the client. It implements these; a test or a headless run overrides only what it looks at.
struct IEngineCallbacks {
    virtual ~IEngineCallbacks() = default;

    // the client's screens and frame
    virtual bool IsRunning() const { return true; }                         // the main loop handles events
    virtual int32_t FrameCount() const { return 0; }
    virtual float FrameSeconds() const { return 0; }
    virtual ScreenType CurrentScreen() const { return ScreenType::None; }
    virtual void StartFadeOut() {}
    virtual void StartRoutine(const std::string& name, Routine routine) {}  // runs beside the rules, in the client's queue
    virtual void ShopClientEnableOverlay() {}
    virtual void ShopClientDisableOverlay() {}
    virtual void TriggerLevelUp(const Player& player, int32_t levels) {}
    virtual void OpenLink(const std::string& link) {}
    virtual void QuitApplication() {}
    virtual const Engine::DebugSettings& DebugSettings() const {
        static const Engine::DebugSettings none;
        return none;
    }

    // the device
    virtual std::string PreferencesGetString(const std::string& key) const { return ""; }
    virtual void PreferencesSetString(const std::string& key, const std::string& value) {}
    virtual int32_t Language() const { return -1; }                         // the player's choice in the settings, -1 when there is none
    virtual std::string CleanName(const std::string& name) const { return name; }
    virtual bool IsBlockedWord(const std::string& text) const { return false; }
    virtual void SocialLocalUserAuthenticated(std::function<void(bool)> callback) {}
    virtual void SocialReportProgress(const std::string& achievementId, int32_t progression, int32_t goal, std::function<void(bool)> callback) {}

    // offers seen on this device
    virtual bool MarkOfferStarted(const std::string& id, int64_t startTime) { return false; }         // false when it had started already
    virtual std::optional<int64_t> TryGetOfferStartTime(const std::string& id) const { return std::nullopt; }
    virtual void MarkStickyTarget(const std::string& placementId, const std::string& targetId) {}
    virtual bool IsStickyTarget(const std::string& placementId, const std::string& targetId) const { return false; }
    virtual bool IsOfferViewed(const std::string& id) const { return false; }
    virtual void MarkOfferViewed(const std::string& id) {}

    // metrics and tracking
    virtual IMetricsTracker& Metrics() {
        static IMetricsTracker silent;
        return silent;
    }
    virtual TrackingScope UseTrackingInstance(TrackingInstance kind, std::optional<int32_t> number = {}) { return {}; }
    virtual TrackingScope UseTrackingInstanceIfNotActive(TrackingInstance kind, std::optional<int32_t> number = {}) { return {}; }
    virtual std::optional<int32_t> CurrentTrackingInstanceId() const { return std::nullopt; }
    virtual void TrackFunnelFTUE(Funnels::FTUE step) {}
    virtual void TrackFunnelChestEnchantAd(Funnels::ChestEnchant step) {}
    virtual void TrackFunnelDungeonExtraCardAd(Funnels::DungeonExtraCardAd step) {}
    virtual void TrackLevelUp(int32_t level, const Player& player) {}
    virtual void TrackRevenue(const ProductData& product, const IInAppProduct& inAppProduct, const std::string& skuId,
                              const std::string& transactionId) {}
    virtual void TrackChestOpened() {}
    virtual void TrackGemSpend(int32_t amount) {}
    virtual void TrackFriendInvited() {}
    virtual void TrackJoinGuild() {}
    virtual void TrackPvPStart() {}
    virtual void TrackRewardedVideo() {}
    virtual void TrackContentEngagement(int32_t step) {}                    // 1 to 5
    virtual void GoogleAnalyticsTrack(const std::string& page) {}
};

#pragma GCC diagnostic pop

}

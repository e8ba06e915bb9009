#pragma once

#include "core/routine.h"
#include "engine/foundation/metrics.h"
#include "engine/fwd.h"
#include "protocol/codec.h"

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

// What the rules need from the world around them. The client implements these; a test or a headless run overrides only
// what it looks at.
namespace Qor::Engine {

// The game clock: corrected by the server, never running backwards between corrections.
struct IClock {
    virtual ~IClock() = default;
    virtual int64_t MillisecondsSinceEpoch() const = 0;
    virtual void SetReferenceOffset(int64_t serverTimestamp) = 0;
    int64_t Time() const { return MillisecondsSinceEpoch(); }
    int64_t SecondsSinceEpoch() const;
};

// Takes requests to the game server: dispatcher.Send(request) stamps, packs and queues any C2S record.
struct IMessageDispatcher {
    virtual ~IMessageDispatcher() = default;
    template<class Request>
    void Send(const Request& request) {
        SendRecord(Request::MessageId, &request,
                   [](const void* record, std::string& bytes) { Pb::Write(*static_cast<const Request*>(record), bytes); });
    }
protected:
    using Writer = void (*)(const void* record, std::string& bytes);
    virtual void SendRecord(uint32_t messageId, const void* record, Writer write) = 0;
};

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

// Something that the platform's store sells, with the price as the store writes it for this player.
struct IInAppProduct {
    virtual ~IInAppProduct() = default;
    virtual double Price() const = 0;
    virtual std::string CurrencyCode() const = 0;
    virtual std::string FormattedPrice() const = 0;
    virtual const ProductData& Config() const = 0;
};

ENUM(PurchaseError, int32_t, Uninitialized, StoreDisabled, PurchaseInProgress, ProductsNotReceived, InvalidProduct, Canceled,
     ServiceUnavailable, BillingUnavailable, ItemUnavailable, Developer, Fatal, ItemAlreadyOwned, ItemNotOwned, ValidationFailed, Consume,
     Unknown, UserCanceled, ReceiptNotAvailable)
ENUM(ProductListRequestError, int32_t, Uninitialized, StoreDisabled, ActiveTransaction, Unknown)

// The rules of this login, for the store; a purchase waits while there are none.
struct IPurchaseListener {
    virtual ~IPurchaseListener() = default;
    virtual void OnProductsReceived() = 0;
    virtual void ValidatePurchase(std::shared_ptr<Pb::Game::Purchase> purchase) = 0;        // asks the server
    // False for a product that the game doesn't know: the store keeps the purchase for another time.
    virtual bool OnProductPurchased(const std::string& productId, const std::string& skuId, const std::string& transactionId) = 0;
    virtual void OnProductPurchaseFailed(const std::string& productId, const std::string& skuId, PurchaseError error) = 0;
};

// The platform's store. By default a device without one.
struct IStore {
    virtual ~IStore() = default;
    virtual bool ProductsReceived() const { return false; }
    virtual bool CanMakePurchases() const { return false; }
    virtual bool PurchaseInProgress() const { return false; }
    virtual bool PurchaseDialogOpen() const { return false; }               // the platform's own lies over the game
    virtual std::string InProgressPurchaseProductId() const { return ""; }
    virtual void RequestProducts(const std::vector<std::shared_ptr<const ProductData>>& products) {}
    virtual void PurchaseConsumable(const ProductData& product) {}
    virtual void OnPurchaseValidated(const std::string& transactionId) {}
    virtual void OnPurchaseValidationRetry(const std::string& transactionId) {}
    virtual void OnPurchaseValidationFailed(const std::string& transactionId) {}
    virtual void OnPurchaseClaimed(const std::string& transactionId, bool success) {}
    virtual std::vector<std::shared_ptr<const IInAppProduct>> AvailableProducts() const { return {}; }
    virtual void SetListener(std::weak_ptr<IPurchaseListener> listener) {}
};

// Content that must be loaded before the game is built. By default there is none.
struct IAssets {
    virtual ~IAssets() = default;
    virtual Routine PreloadResourceAssetBundles() { co_return; }            // yields Progress
};

// Content bundles on their way to this device. By default all are there.
struct IAssetBundleDownloader {
    virtual ~IAssetBundleDownloader() = default;
    virtual void EnqueAssetBundleDownloads(const std::string& baseUrl, const std::vector<std::string>& paths) {}      // a new catalogue
    virtual float PreloadProgress() const { return 1; }
    virtual bool PreloadBundlesDownloaded() const { return true; }
    virtual bool AssetUrlsReceived() const { return true; }
    virtual float DownloadProgress(const std::string& bundleName) const { return 1; }
    virtual bool IsDownloaded(const std::string& bundleName) const { return true; }
    virtual void Download(const std::string& bundleName) {}
};

#pragma GCC diagnostic pop

}

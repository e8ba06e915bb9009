#pragma once

#include "core/enumeration.h"
#include "core/fields.h"

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

namespace Qor::Engine {

ENUM(ServerEnv, int32_t, Local, Dev, Beta, Load, Prod)
ENUM(Locale, int32_t, Default, DEBUG, QMARKS, English, French, Finnish, German, Spanish, Portuguese, Dutch, Russian, Turkish, Chinese)
ENUM(GameStartTest, int32_t, None, HeroFindTest, HeroInfo, HeroFindFromCodex)

// Settings for developers. They come from the resource of this name that may be packaged with the program, never from a folder
// that others can write to. Without it, and for whatever it leaves out, each has its neutral value: an empty text, 0, false.
struct ConfigurationOverride {
    static const ConfigurationOverride& Instance();
    static void Load(std::string_view json);                                // at the start; an object of the names below

    ConfigurationOverride();
    FIELDS(
        // the server, and who we are to it, instead of what is configured
        (std::string) ApiUrl, (std::string) ServerUrl, (std::string) SecurityToken, (std::string) DeviceId, (std::string) ClientVersion,
        (std::string) ClientPlatform, (bool) LogHeartbeatMessages, (bool) DisableHeartbeatTimeout, (bool) AssetsDownloadAlways,
        // debug lines and warnings of each area
        (bool) EnableNetworkDebugLog, (bool) EnableAssetDebugLog, (bool) EnableShopDebugLog, (bool) EnableAnalyticsDebugLog,
        (bool) EnableBattleDebugLog, (bool) EnableClientHandlerDebugLog, (bool) EnableEngineDebugLog, (bool) EnableLoadingMessageLogging,
        // the game
        (std::string) FeatureFlags, (int32_t) CurrentDay, (bool) IncrementCurrentDay, (GameStartTest) RunTestOnGameStart,
        (std::string) PvPDefendingParty, (std::string) ShopHighlightHeroId, (bool) EditorShowAllOffers, (bool) ForceAllTutorialSlides,
        (bool) SimulateVideosNotAvailable, (Locale) Localization,
        // read by nothing at present
        (ServerEnv) ServerEnvironment, (std::string) ExternalId, (std::string) ExternalName, (int32_t) ShutdownDebugMinutes,
        (bool) EditorCanMakePurchases, (bool) EditorPurchaseInProgress, (bool) EditorRequestProductsCompletes,
        (bool) EditorCallOnProductPurchased, (bool) EditorCallOnProductPurchaseFailed, (bool) EditorAlwaysShowModalInbox,
        (std::string) CheatDeck, (int32_t) GiveGemsAmount)

    // FeatureFlags lists features to add to the server's and, after a "!", features to switch off whoever switched them on.
    bool IsFeatureEnabled(std::string_view feature, const std::vector<std::string>& serverFlags) const;
};

}

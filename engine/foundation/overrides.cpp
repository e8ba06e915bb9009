/*
 * Keeps the one set of developer settings that the whole program reads through Instance. Load
 * fills a fresh set from JSON, switches the logs by it and then replaces the shared one, so
 * nothing from an earlier Load remains.
 */
#include "engine/foundation/overrides.h"

#include "core/log.h"

#include <nlohmann/json.hpp>

#include <algorithm>

namespace Qor::Engine {

using Json = nlohmann::json;

static ConfigurationOverride loaded;

template<class T>
static void ReadSetting(const Json& value, T& setting) {
    // Enumerations are written by their member's name in the JSON, not by their number.
    if constexpr (NamedEnum<T>) setting = ParseMember<T>(value.get<std::string>());
    else value.get_to(setting);
}

static void SwitchLogs(const ConfigurationOverride& settings) {
    EngineLog.Enabled = settings.EnableEngineDebugLog;
    BattleLog.Enabled = settings.EnableBattleDebugLog;
    ShopLog.Enabled = settings.EnableShopDebugLog && settings.EnableEngineDebugLog;         // its lines go through the engine's log
    AnalyticsLog.Enabled = settings.EnableAnalyticsDebugLog;
    AssetLog.Enabled = settings.EnableAssetDebugLog;
    NetworkLog.Enabled = settings.EnableNetworkDebugLog;
    ClientLog.Enabled = settings.EnableClientHandlerDebugLog;
}

// These four are true unless the JSON says otherwise.
ConfigurationOverride::ConfigurationOverride()
    : EditorCanMakePurchases(true), EditorRequestProductsCompletes(true), EditorCallOnProductPurchased(true),
      EditorCallOnProductPurchaseFailed(true) {}

const ConfigurationOverride& ConfigurationOverride::Instance() { return loaded; }

void ConfigurationOverride::Load(std::string_view json) {
    ConfigurationOverride settings;
    // Comments are allowed, and broken text does not throw: it gives a discarded value in which
    // find meets nothing, so the defaults stay.
    auto object = Json::parse(json, nullptr, false, true);
    // A value of the wrong type throws here, before the logs or the shared settings have been
    // touched.
    settings.Visit([&](std::string_view name, const auto& value) {
        using Setting = std::remove_cvref_t<decltype(value)>;              // not const in truth: it belongs to our own settings
        if (auto found = object.find(name); found != object.end()) ReadSetting(*found, const_cast<Setting&>(value));
    });
    SwitchLogs(settings);
    loaded = std::move(settings);
}

bool ConfigurationOverride::IsFeatureEnabled(std::string_view feature, const std::vector<std::string>& serverFlags) const {
    auto entries = Split(FeatureFlags, ',');
    auto listed = [&](const auto& list, std::string_view entry) { return std::find(list.begin(), list.end(), entry) != list.end(); };
    // The "!" entry wins over both lists: with FeatureFlags "a,!b" and the server sending b, a is
    // on and b is off.
    return (listed(serverFlags, feature) || listed(entries, feature)) && !listed(entries, "!" + std::string(feature));
}

}

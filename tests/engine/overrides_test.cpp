/*
 * Checks that the overrides stay neutral when their JSON is empty, broken, not an object or
 * without entries, and that feature flags change a default set. Load writes to one shared instance
 * and to the global log switches, so a test that loads values has to clear them again.
 */
#include "core/log.h"
#include "engine/foundation/overrides.h"

#include <gtest/gtest.h>

using namespace Qor;
using namespace Qor::Engine;

namespace {

TEST(Overrides, AreNeutralWithoutTheResource) {
    auto& settings = ConfigurationOverride::Instance();
    for (auto json : {"", "{", "[1]", "{}"}) {
        ConfigurationOverride::Load(json);
        EXPECT_EQ(settings.ApiUrl, "") << json;
        EXPECT_TRUE(settings.EditorCanMakePurchases) << json;
        EXPECT_EQ(settings.Localization, Locale::Default) << json;
        EXPECT_FALSE(EngineLog.Enabled) << json;
    }
    ConfigurationOverride::Load(R"({"ServerUrl": "ws://localhost:1", "Localization": "QMARKS", "CurrentDay": 7,
                                    "EnableShopDebugLog": true, "EnableNetworkDebugLog": true})");
    EXPECT_EQ(settings.ServerUrl, "ws://localhost:1");
    EXPECT_EQ(settings.Localization, Locale::QMARKS);
    EXPECT_EQ(settings.CurrentDay, 7);
    EXPECT_TRUE(NetworkLog.Enabled);
    EXPECT_FALSE(ShopLog.Enabled);                                          // needs the engine's too
    // Loading nothing resets the shared settings and log switches for the tests that follow.
    ConfigurationOverride::Load("");
}

TEST(Overrides, SwitchFeatures) {
    struct Case { const char *Flags, *Enabled; };
    // B and C are on by default. "A,!B" adds A and takes B away. In "!A,A," the refusal wins
    // although A is named after it, and the comma at the end does no harm. "! B" does not switch B
    // off, because of the space.
    for (auto [flags, enabled] : {Case{"", "BC"}, Case{"A,!B", "AC"}, Case{"!A,A,", "BC"}, Case{"! B", "BC"}}) {
        ConfigurationOverride settings;
        settings.FeatureFlags = flags;
        std::string found;
        for (std::string feature : {"A", "B", "C", "D"})
            if (settings.IsFeatureEnabled(feature, {"B", "C"})) found += feature;
        EXPECT_EQ(found, enabled) << flags;
    }
}

}

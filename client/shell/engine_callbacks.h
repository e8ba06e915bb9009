/*
 * Answers what the rules ask about frames, routines, links and preferences out of the device, and
 * reports finished rooms to the analytics. What is remembered about offers lies in the device's
 * preferences, so it outlasts this object and the login. The device is held by reference and must
 * live longer than this.
 */
#pragma once

#include "client/analytics/tracking_callbacks.h"
#include "client/shell/client_session.h"
#include "client/shell/client_signals.h"
#include "platform/ui/open_url.h"

namespace Qor::Client {

// What the rules ask of a device and its frames. A client with screens derives from it. Make a new one for each login: what the
// rules have started beside themselves ends with it.
class EngineCallbacks : public TrackingCallbacks, public Platform::Living {
public:
    explicit EngineCallbacks(ClientDevice& device)
        : TrackingCallbacks(device.World, {.Network = device.Network, .Preferences = device.Preferences}), device(device) {
        device.World.The<ClientSignals>().RoomFinished.Add(*this, [this](auto& dungeon, bool won, bool last) {
            Analytics.TrackBattleEnd(Engine::DungeonId(dungeon), won, last);
        });
    }

    int32_t FrameCount() const override { return int32_t(device.World.Time.Frame); }
    float FrameSeconds() const override { return device.World.Time.Delta; }
    void StartRoutine(const std::string& name, Routine routine) override {
        device.World.Coroutines.Start(name, std::move(routine), *this);
    }
    void OpenLink(const std::string& link) override { Platform::OpenUrl(link); }
    // Gives -1 while no language is stored.
    int32_t Language() const override { return device.Preferences.GetInt("Language", -1); }

    std::string PreferencesGetString(const std::string& key) const override { return device.Preferences.GetString(key); }
    void PreferencesSetString(const std::string& key, const std::string& value) override { device.Preferences.SetString(key, value); }

    // Offers belong to the device, whoever plays on it.
    bool MarkOfferStarted(const std::string& id, int64_t startTime) override {
        // The first start time stays: a second call for the same id returns false and writes
        // nothing, so an offer can't be prolonged by starting it again.
        if (TryGetOfferStartTime(id)) return false;
        device.Preferences.SetString("offers.started." + id, std::to_string(startTime));
        return true;
    }
    std::optional<int64_t> TryGetOfferStartTime(const std::string& id) const override {
        // A text that is no number gives no time; the offer then counts as not started, and
        // MarkOfferStarted may write it.
        return TryParseNumber<int64_t>(device.Preferences.GetString("offers.started." + id));
    }
    void MarkStickyTarget(const std::string& placement, const std::string& target) override {
        device.Preferences.SetString(StickyKey(placement, target), "OK");
    }
    bool IsStickyTarget(const std::string& placement, const std::string& target) const override {
        // The key alone is the mark; the stored "OK" is not read. Viewed offers work in the same
        // way.
        return device.Preferences.Has(StickyKey(placement, target));
    }
    bool IsOfferViewed(const std::string& id) const override { return device.Preferences.Has("offers.viewed." + id); }
    void MarkOfferViewed(const std::string& id) override { device.Preferences.SetString("offers.viewed." + id, "true"); }
private:
    static std::string StickyKey(const std::string& placement, const std::string& target) {
        // Placement "shop" and target "gold" give "offers.sticky.shop.gold". Writing and asking
        // both build the key here, so they can't drift apart.
        return Format("offers.sticky.{0}.{1}", placement, target);
    }
    ClientDevice& device;
};

}

/*
 * Stamps events with session, player and time, stores them in a queue and hands them out in
 * batches. Init restores rank, guild and player id from the preferences and creates the queue;
 * events that come before the tracker is ready wait in memory. BatchEvent passes them to Deliver,
 * which fills the queue, and on Tick the transport pulls from it through Ask. Ask needs Init to
 * have run, as the queue does not exist before it.
 */
#include "client/analytics/metrics_tracker.h"

#include "core/log.h"
#include "engine/foundation/language.h"
#include "engine/foundation/str.h"

namespace Qor::Client {

using Engine::MetricsInitState;

static constexpr size_t MaxPreInitQueueSize = 100;
static constexpr const char *PlayerIdKey = "wexl_player_id", *PlayerLevelKey = "wexl_player_level", *SocialGroupKey = "wexl_social_group";

WexlMetricsTrackerImpl::WexlMetricsTrackerImpl(MetricsNeeds needs, std::function<std::optional<int32_t>()> instanceId)
    : needs(std::move(needs)), instanceId(std::move(instanceId)) {}

void WexlMetricsTrackerImpl::Init(bool enable, const std::string& apiEndpoint) {
    isEnabled = enable;
    if (initState == MetricsInitState::Initialized) return AnalyticsLog.Warning("WexlMetrics already initialized.");
    auto& preferences = needs.Preferences;
    auto deviceId = Network::DeviceInformation(preferences).DeviceId();
    device.env = Engine::Str::ToLowerInvariant(NameOf(Network::ServerEnv));
    device.app_version = Network::ClientVersion;
    device.os_platform = Network::ClientPlatform;
    device.locale = Engine::GetActiveLocale(preferences.GetInt("Language", -1));
    device.device_id = deviceId;
    device.device_model = Network::DeviceInformation::DeviceModel();
    device.os_version = Network::DeviceInformation::OsVersion();

    // Both must exist before initState becomes Initialized, because Deliver uses them unchecked
    // from then on.
    prevTimestamp.emplace(preferences, Format("metrics_ts.{0}", deviceId));
    queue.emplace(preferences, deviceId);
    trackingPlayerRank = preferences.GetInt(PlayerLevelKey, 1);
    trackingGuildId = preferences.GetString(SocialGroupKey);
    trackingPlayerId = preferences.GetString(PlayerIdKey);
    initState = MetricsInitState::Initialized;
    if (!enable) return preInitQueue.clear();

    transport.emplace(*this, needs.Network, apiEndpoint, needs.Milliseconds);
    if (needs.RequestAdvertisingId)
        needs.RequestAdvertisingId([self = Platform::Ref(this)](const std::string& id) {
            // The answer may arrive after the tracker is gone, so the Ref is checked first.
            // Batches handed out before the answer go without the id.
            if (!self || id.empty()) return;
            self->device.platform_device_id_type = "aaid";
            self->device.platform_device_id = id;
        });
}

void WexlMetricsTrackerImpl::Tick() {
    if (isEnabled && IsReady() && transport) transport->Tick();
}

void WexlMetricsTrackerImpl::SetDeveloperPlayerId(const std::string& playerId) {
    trackingPlayerId = playerId;
    needs.Preferences.SetString(PlayerIdKey, playerId);
}

void WexlMetricsTrackerImpl::SetPlayerRankForTracking(int32_t rank) {
    trackingPlayerRank = rank;
    needs.Preferences.SetInt(PlayerLevelKey, rank);
}

void WexlMetricsTrackerImpl::SetPlayerGuildForTracking(const std::string& guildId) {
    trackingGuildId = guildId;
    needs.Preferences.SetString(SocialGroupKey, guildId);
}

void WexlMetricsTrackerImpl::BatchEvent(MetricsEvent event) {
    // Before Init the switch is false but not yet decided, so only a false after Init discards the
    // event.
    if (!isEnabled && initState == MetricsInitState::Initialized) return;
    if (!IsReady()) {
        // With 100 events waiting, later ones are dropped and the earliest are kept.
        if (preInitQueue.size() < MaxPreInitQueueSize) preInitQueue.push_back(std::move(event));
        return;
    }
    // The waiting events go ahead of the new one, so the order of reports is kept. They get the
    // time, rank and guild of now, not of the moment they were reported.
    for (auto& waiting : std::exchange(preInitQueue, {})) Deliver(waiting);
    Deliver(event);
}

void WexlMetricsTrackerImpl::Deliver(const MetricsEvent& event) {
    Json stamped{{"event_type", event.Type},
                 {"session", sessionId},
                 {"client_ts", NextTimestamp()},
                 {"player_level", trackingPlayerRank},
                 {"social_group", trackingGuildId}};
    if (auto id = instanceId()) stamped["instance_id"] = *id;
    stamped[event.Type + "_event"] = event.Fields;
    // An event that fails validation is dropped, though its timestamp is already used up.
    if (Validate(stamped).empty()) queue->Store(stamped);
}

// Later than that of the event before, whatever the clock does.
int64_t WexlMetricsTrackerImpl::NextTimestamp() {
    // With 1000 stored, a clock at 990 gives 1001 and a clock at 1500 gives 1500.
    auto time = std::max(clock->MillisecondsSinceEpoch(), prevTimestamp->Get() + 1);
    prevTimestamp->Set(time);
    return time;
}

std::optional<MetricsMessage> WexlMetricsTrackerImpl::Ask(int64_t minSize, int64_t maxSize) {
    auto events = queue->Take(minSize, maxSize);
    if (events.empty()) return std::nullopt;
    auto message = device;
    message.player_id = trackingPlayerId;
    // A first event stamped 1001 for player "p7" gives "p7/1001".
    message.batch_id = Format("{0}/{1}", trackingPlayerId, events.front()["client_ts"].get<int64_t>());
    message.events = std::move(events);
    return message;
}

}

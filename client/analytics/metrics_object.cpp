/*
 * Keeps the number that ties together the events of one operation. Starting one stores the number,
 * the returned scope clears it again when it ends, and the tracker asks for it through the lambda
 * given at construction. A start during another operation is logged and changes nothing.
 */
#include "client/analytics/metrics_object.h"

#include "core/log.h"
#include "engine/foundation/clock.h"

namespace Qor::Client {

using Engine::TrackingInstance, Engine::TrackingScope;

static constexpr int64_t MillisecondsBeforeEpoch = 62'135'596'800'000; // since the first day of the year 1

MetricsObject::MetricsObject(Platform::World& world, MetricsNeeds needs) : Metrics(needs, [this] { return trackingInstanceId; }) {
    world.Poll.Add(*this, [this] { Metrics.Tick(); });
}

int32_t MetricsObject::TrackingInstanceIdAt(int64_t millisecondsSinceEpoch) {
    // Keeps the low 32 bits, so the number can be negative and repeats after about 50 days; 0
    // milliseconds gives 304928768.
    return int32_t(uint32_t(MillisecondsBeforeEpoch + millisecondsSinceEpoch));
}

TrackingScope MetricsObject::UseTrackingInstance(TrackingInstance type, std::optional<int32_t> instanceId) {
    StartTrackingInstance(type, instanceId.value_or(TrackingInstanceIdAt(Engine::DeviceTime())));
    // The scope may outlive this object, hence the check.
    return TrackingScope([self = Platform::Ref(this)] {
        if (self) self->EndTrackingInstance();
    });
}

TrackingScope MetricsObject::UseTrackingInstanceIfNotActive(TrackingInstance type, std::optional<int32_t> instanceId) {
    // The empty scope leaves the end to the outer operation.
    return trackingInstanceId ? TrackingScope() : UseTrackingInstance(type, instanceId);
}

void MetricsObject::StartTrackingInstance(TrackingInstance type, int32_t instanceId) {
    if (trackingInstanceId)
        return AnalyticsLog.Error("Instance already active \"{0}\". Trying to create \"{1}\".", trackingInstanceType, type);
    trackingInstanceType = type;
    trackingInstanceId = instanceId;
}

void MetricsObject::EndTrackingInstance() {
    if (!trackingInstanceId) return AnalyticsLog.Error("No active instance");
    trackingInstanceId.reset();
}

}

#pragma once

#include "client/analytics/metrics_tracker.h"
#include "platform/scene/world.h"

namespace Qor::Client {

// The home of the metrics: runs their tracker with the world's frames, and gives the events of one operation a number in common.
class MetricsObject final : public Platform::Living {
public:
    MetricsObject(Platform::World& world, MetricsNeeds needs);

    WexlMetricsTrackerImpl Metrics;

    // An operation that may be part of another one joins it with the second. The kinds appear only in the log; without a number it
    // is made of the time. What ends a scope ends the operation that is under way, even when it was not its own.
    Engine::TrackingScope UseTrackingInstance(Engine::TrackingInstance type, std::optional<int32_t> instanceId = {});
    Engine::TrackingScope UseTrackingInstanceIfNotActive(Engine::TrackingInstance type, std::optional<int32_t> instanceId = {});
    std::optional<int32_t> CurrentTrackingInstanceId() const { return trackingInstanceId; }
    static int32_t TrackingInstanceIdAt(int64_t millisecondsSinceEpoch);
private:
    void StartTrackingInstance(Engine::TrackingInstance type, int32_t instanceId);
    void EndTrackingInstance();

    std::optional<int32_t> trackingInstanceId; // of the operation under way
    Engine::TrackingInstance trackingInstanceType{};
};

}

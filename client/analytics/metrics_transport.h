#pragma once

#include "client/analytics/metrics_events.h"
#include "platform/net/http.h"

#include <cstdint>
#include <functional>
#include <memory>
#include <optional>
#include <string>

namespace Qor::Client {

struct IWexlMetricsEventProducer {
    virtual ~IWexlMetricsEventProducer() = default;
    virtual std::optional<MetricsMessage> Ask(int64_t minSize, int64_t maxSize) = 0;
    virtual void MarkCompleted() = 0; // of the last message
};

// Posts events to the collection endpoint, one batch at a time: a full one at once, a partial one once a minute.
class WexlMetricsTransport {
public:
    static constexpr int64_t BatchMaxSize = 100;
    static constexpr int64_t InitialDelayMs = 5'000, MaxIntervalMs = 60'000, RetryDelayMs = 60'000;
    static constexpr int32_t MaxAttempts = 5; // then the batch is given up

    WexlMetricsTransport(IWexlMetricsEventProducer& producer, Platform::NetworkAccess& network, std::string url,
                         std::function<int64_t()> milliseconds);
    void Tick(); // once a frame
private:
    void Send();
    void OnRequestComplete(const Platform::HttpResponse& response);
    void Complete();
    void Fail();

    IWexlMetricsEventProducer& producer;
    Platform::NetworkAccess& network;
    std::string url;
    std::function<int64_t()> milliseconds;
    int64_t nextBatchTime, nextRetryTime = 0;
    int32_t currentAttempt = 0; // how often the current batch has failed
    std::string currentMessage; // empty: no batch is being delivered
    std::unique_ptr<Platform::HttpRequest> currentRequest;
};

}

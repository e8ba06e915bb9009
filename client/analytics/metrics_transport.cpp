/*
 * Asks a producer for batches on Tick and posts them, with one batch and one request at a time.
 * currentMessage keeps the batch across retries until Complete clears it, and currentRequest holds
 * Tick back while an answer is pending.
 */
#include "client/analytics/metrics_transport.h"

namespace Qor::Client {

// The class must declare milliseconds before nextBatchTime, which is computed from it. The this->
// picks the member, as the parameter has been moved from.
WexlMetricsTransport::WexlMetricsTransport(IWexlMetricsEventProducer& producer, Platform::NetworkAccess& network, std::string url,
                                           std::function<int64_t()> milliseconds)
    : producer(producer), network(network), url(std::move(url)), milliseconds(std::move(milliseconds)),
      nextBatchTime(this->milliseconds() + InitialDelayMs) {}

void WexlMetricsTransport::Tick() {
    if (currentRequest) return;
    auto now = milliseconds();
    if (!currentMessage.empty()) {
        if (now >= nextRetryTime) Send();
        return;
    }
    bool isDue = now >= nextBatchTime;
    // Moved on even when no events are waiting, so a partial batch is next asked for a minute
    // later.
    if (isDue) nextBatchTime = now + MaxIntervalMs;
    auto message = producer.Ask(isDue ? 1 : BatchMaxSize, BatchMaxSize);
    if (!message) return;
    nextBatchTime = now + MaxIntervalMs;
    // An invalid batch is marked as completed without being sent, so it does not hold up the
    // events behind it.
    if (!message->Validate().empty()) return producer.MarkCompleted();
    currentAttempt = 0;
    currentMessage = message->ToJson();
    Send();
}

void WexlMetricsTransport::Send() {
    Platform::HttpCall call;
    call.Url = url;
    call.Body = currentMessage;
    call.ConnectLimit = 20;
    call.Limit = call.StallLimit = 60;
    call.OnDone = [this](auto& response) { OnRequestComplete(response); };
    try {
        currentRequest = std::make_unique<Platform::HttpRequest>(network, std::move(call));
    } catch (const std::exception&) { // no address
        Fail();
    }
}

// Everything that reads counts as received, unless it says that there was an error.
static bool IsReceived(const Platform::HttpResponse& response) {
    if (!response.IsSuccess()) return false;
    auto answer = Json::parse(response.Body, nullptr, false);
    if (answer.is_discarded()) return false;
    return !answer.is_object() || !answer.contains("status") || answer["status"] != "error";
}

void WexlMetricsTransport::OnRequestComplete(const Platform::HttpResponse& response) {
    // Read first, because the response may belong to the request that the next line destroys.
    bool isReceived = IsReceived(response);
    currentRequest.reset();
    if (isReceived)
        Complete();
    else
        Fail();
}

void WexlMetricsTransport::Complete() {
    producer.MarkCompleted();
    currentMessage.clear();
}

void WexlMetricsTransport::Fail() {
    // The fifth failure completes the batch as if it had been received; each of the four before it
    // leads to a wait of 60 s.
    if (++currentAttempt == MaxAttempts) return Complete();
    nextRetryTime = milliseconds() + RetryDelayMs;
}

}

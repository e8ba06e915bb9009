/*
 * Keeps events as numbered preferences, with head <= pointer <= tail: from head to pointer they
 * are taken, from there to tail they wait. Store appends, Take moves the pointer, and
 * MarkCompleted deletes up to it. Only head and tail are stored.
 */
#include "client/analytics/metrics_queue.h"

#include "core/format.h"

#include <algorithm>

namespace Qor::Client {

int64_t StoredLong::Get() const {
    if (!preferences.Has(upper) || !preferences.Has(lower)) return 0;
    // Without the uint32_t, a negative lower half would spill its sign into the upper one; halves
    // of 1 and -1 give 8589934591.
    return int64_t(uint64_t(uint32_t(preferences.GetInt(upper))) << 32 | uint32_t(preferences.GetInt(lower)));
}

void StoredLong::Set(int64_t value) {
    preferences.SetInt(upper, int32_t(value >> 32));
    preferences.SetInt(lower, int32_t(value));
}

MetricsQueue::MetricsQueue(Platform::Preferences& preferences, const std::string& deviceId)
    : preferences(preferences), keyPrefix(Format("metrics.{0}.", deviceId)), storedHead(preferences, Format("metrics_head.{0}", deviceId)),
      storedTail(preferences, Format("metrics_tail.{0}", deviceId)), head(storedHead.Get()), pointer(head),
      tail(std::max(head, storedTail.Get())) {}

void MetricsQueue::Store(const Json& event) {
    // Written before the tail moves, so that the stored tail does not cover a missing event.
    preferences.SetString(KeyOf(tail), WriteJson(event));
    storedTail.Set(++tail);
    if (tail - head > MaxSize) MoveHead(tail - MaxSize);
}

std::vector<Json> MetricsQueue::Take(int64_t minSize, int64_t maxSize) {
    std::vector<Json> events;
    if (tail < pointer + minSize) return events;
    for (; pointer < tail && int64_t(events.size()) < maxSize; pointer++) {
        auto event = Json::parse(preferences.GetString(KeyOf(pointer)), nullptr, false);
        if (event.is_object() && Validate(event).empty()) events.push_back(std::move(event)); // a damaged one is passed over
    }
    // Nothing usable was found, so no delivery will follow to clear the damaged ones away.
    if (events.empty()) MarkCompleted();
    return events;
}

void MetricsQueue::MarkCompleted() { MoveHead(pointer); }

void MetricsQueue::MoveHead(int64_t end) {
    for (; head < end; head++) preferences.Delete(KeyOf(head));
    storedHead.Set(head);
    // Store can push the head past the pointer, which must then follow.
    pointer = std::max(pointer, head);
}

}

#pragma once

#include "client/analytics/metrics_events.h"
#include "platform/storage/preferences.h"

#include <cstdint>
#include <string>
#include <vector>

namespace Qor::Client {

// A number that takes up two of the preferences: its upper half and its lower half.
class StoredLong {
public:
    StoredLong(Platform::Preferences& preferences, const std::string& key)
        : preferences(preferences), upper(key + ".a"), lower(key + ".b") {}
    int64_t Get() const; // 0 unless both halves are there
    void Set(int64_t value);
private:
    Platform::Preferences& preferences;
    std::string upper, lower;
};

// Events that wait for their delivery, in the preferences, so that they outlast the program. Those up to the pointer are on their
// way, and are taken again after a restart.
class MetricsQueue {
public:
    static constexpr int64_t MaxSize = 1000; // then the oldest makes room

    MetricsQueue(Platform::Preferences& preferences, const std::string& deviceId);
    void Store(const Json& event);
    std::vector<Json> Take(int64_t minSize, int64_t maxSize); // none when fewer wait than the first
    void MarkCompleted();                                     // what was taken has arrived, or is given up
private:
    std::string KeyOf(int64_t index) const { return keyPrefix + std::to_string(index); }
    void MoveHead(int64_t end);

    Platform::Preferences& preferences;
    std::string keyPrefix;
    StoredLong storedHead, storedTail;
    int64_t head, pointer, tail;
};

}

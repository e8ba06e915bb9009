#pragma once

#include "platform/storage/preferences.h"

namespace Qor::Platform {

// A number of 64 bits, kept as two of 32: its upper and its lower half.
inline void SetLong(Preferences& preferences, const std::string& key1, const std::string& key2, int64_t value) {
    preferences.SetInt(key1, int32_t(value >> 32));
    preferences.SetInt(key2, int32_t(value));
}
inline int64_t GetLong(const Preferences& preferences, const std::string& key1, const std::string& key2, int64_t otherwise) {
    if (!preferences.Has(key1) || !preferences.Has(key2)) return otherwise;
    return int64_t(preferences.GetInt(key1)) * (int64_t(1) << 32) + uint32_t(preferences.GetInt(key2));
}

}

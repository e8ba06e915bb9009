#include "network/session/device_information.h"

#include "core/log.h"
#include "engine/foundation/overrides.h"

#include <openssl/rand.h>

#include <array>

#include <sys/utsname.h>
#include <unistd.h>

namespace Qor::Network {

static constexpr const char *DeviceIdKey = "android_device_id", *DebugDeviceIdKey = "debug_device_id";

static utsname SystemNames() {
    utsname names{};
    uname(&names);
    return names;
}

std::string NewGuid() {
    std::array<uint8_t, 16> bytes;
    if (RAND_bytes(bytes.data(), int(bytes.size())) != 1) throw std::runtime_error("The system has no random numbers.");
    bytes[6] = (bytes[6] & 0x0f) | 0x40;                                    // marks it as random
    bytes[8] = (bytes[8] & 0x3f) | 0x80;
    std::string guid;
    for (size_t i = 0; i < bytes.size(); i++) {
        if (i == 4 || i == 6 || i == 8 || i == 10) guid += '-';
        for (int digit : {bytes[i] >> 4, bytes[i] & 15}) guid += "0123456789abcdef"[digit];
    }
    return guid;
}

std::string DeviceInformation::DeviceId() {
    auto& developers = Engine::ConfigurationOverride::Instance().DeviceId;
    if (!developers.empty()) return developers;
    if (preferences.Has(DebugDeviceIdKey)) return preferences.GetString(DebugDeviceIdKey);
    if (!preferences.Has(DeviceIdKey)) {
        NetworkLog.Debug("No android ID in prefs, generating new id");
        preferences.SetString(DeviceIdKey, NewGuid());
        preferences.Save();                                                 // a player who starts now must be found again after a crash
    }
    return preferences.GetString(DeviceIdKey);
}

void DeviceInformation::SetDebugOverrideDeviceId(std::string id) { preferences.SetString(DebugDeviceIdKey, std::move(id)); }
void DeviceInformation::ResetDebugOverrideDeviceId() { preferences.Delete(DebugDeviceIdKey); }

std::string DeviceInformation::DeviceName() { return SystemNames().nodename; }
std::string DeviceInformation::DeviceModel() { return SystemNames().machine; }

std::string DeviceInformation::OsVersion() {
    auto names = SystemNames();
    return Format("{0} {1}", names.sysname, names.release);
}

int32_t DeviceInformation::SystemMemorySize() { return int32_t(int64_t(sysconf(_SC_PHYS_PAGES)) * sysconf(_SC_PAGESIZE) >> 20); }

}

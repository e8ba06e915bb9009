/*
 * Supplies the device's id and a short description of the machine. The id is looked up in a fixed
 * order: the configuration override, the debug preference, then the stored id, which is generated
 * if absent; the rest is asked of the system at each call.
 */
#include "network/session/device_information.h"

#include "core/log.h"
#include "engine/foundation/overrides.h"
#include "engine/foundation/uuid.h"

#include <sys/utsname.h>
#include <unistd.h>

namespace Qor::Network {

static constexpr const char *DeviceIdKey = "android_device_id", *DebugDeviceIdKey = "debug_device_id";

static utsname SystemNames() {
    utsname names{};
    uname(&names);
    return names;
}

std::string DeviceInformation::DeviceId() {
    auto& developers = Engine::ConfigurationOverride::Instance().DeviceId;
    if (!developers.empty()) return developers;
    if (preferences.Has(DebugDeviceIdKey)) return preferences.GetString(DebugDeviceIdKey);
    if (!preferences.Has(DeviceIdKey)) {
        NetworkLog.Debug("No android ID in prefs, generating new id");
        preferences.SetString(DeviceIdKey, Engine::RandomUuid());
        preferences.Save();                                                 // a player who starts now must be found again after a crash
    }
    return preferences.GetString(DeviceIdKey);
}

// The stored id stays beside it untouched, so a reset brings the former player back.
void DeviceInformation::SetDebugOverrideDeviceId(std::string id) { preferences.SetString(DebugDeviceIdKey, std::move(id)); }
void DeviceInformation::ResetDebugOverrideDeviceId() { preferences.Delete(DebugDeviceIdKey); }

std::string DeviceInformation::DeviceName() { return SystemNames().nodename; }
std::string DeviceInformation::DeviceModel() { return SystemNames().machine; }

std::string DeviceInformation::OsVersion() {
    auto names = SystemNames();
    return Format("{0} {1}", names.sysname, names.release);
}

// Widened before multiplying, as a 32-bit long would overflow: 2097152 pages of 4096 bytes are
// 8589934592, and shifted by 20 give 8192.
int32_t DeviceInformation::SystemMemorySize() { return int32_t(int64_t(sysconf(_SC_PHYS_PAGES)) * sysconf(_SC_PAGESIZE) >> 20); }

}

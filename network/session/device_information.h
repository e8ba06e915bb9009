#pragma once

#include "platform/storage/preferences.h"

#include <string>

namespace Qor::Network {

// Who this device is to the servers.
class DeviceInformation {
public:
    explicit DeviceInformation(Platform::Preferences& preferences) : preferences(preferences) {}

    // Made when it is first asked for, and the same ever after. Together with the security token it is all that a player has to
    // show, so it is never logged.
    std::string DeviceId();
    void SetDebugOverrideDeviceId(std::string id);                          // for developers: another player on this device
    void ResetDebugOverrideDeviceId();

    static std::string DeviceName();
    static std::string DeviceModel();
    static std::string OsVersion();
    static int32_t SystemMemorySize();                                      // in megabytes
    static constexpr int32_t PlatformTypeCode = 2;
private:
    Platform::Preferences& preferences;
};

}

#pragma once

#include <cstdint>
#include <filesystem>
#include <functional>
#include <string>
#include <utility>
#include <vector>

namespace Qor::Platform {

// Where a device keeps large files: in the program's own folder, or on external storage, such as a memory card, that the player
// must allow first. By itself a device without external storage.
class DeviceStorage {
public:
    using Answers = std::vector<std::pair<std::string, bool>>;              // which permissions were granted
    static constexpr const char* ReadExternal = "android.permission.READ_EXTERNAL_STORAGE";
    static constexpr const char* WriteExternal = "android.permission.WRITE_EXTERNAL_STORAGE";

    explicit DeviceStorage(std::filesystem::path folder);                   // made when missing
    virtual ~DeviceStorage() = default;

    virtual std::string GetInternalDataPath() const { return folder; }
    virtual std::string GetExternalDataPath() const { return ""; }          // empty: there is none
    virtual int64_t GetAvailableInternalStorageSize() const;                // free bytes
    virtual int64_t GetAvailableExternalStorageSize() const { return 0; }
    virtual bool IsExternalStorageEmulated() const { return false; }        // it is a part of the internal one
    virtual bool CheckPermission(const std::string&) const { return true; }
    virtual void RequestPermissions(const std::vector<std::string>& permissions, std::function<void(const Answers&)> onAnswer);
private:
    std::filesystem::path folder;
};

}

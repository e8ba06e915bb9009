/*
 * Reports on one folder as the only storage: its free bytes, and permissions that are answered at
 * once.
 */
#include "platform/storage/device_storage.h"

namespace Qor::Platform {

DeviceStorage::DeviceStorage(std::filesystem::path folder) : folder(std::move(folder)) {
    // The parameter of the same name has been moved from.
    std::filesystem::create_directories(this->folder);
}

int64_t DeviceStorage::GetAvailableInternalStorageSize() const {
    std::error_code error;
    auto space = std::filesystem::space(folder, error);
    return error ? 0 : int64_t(space.available);
}

void DeviceStorage::RequestPermissions(const std::vector<std::string>& permissions, std::function<void(const Answers&)> onAnswer) {
    Answers answers;
    // CheckPermission is virtual, so a derived class can change these answers.
    for (auto& permission : permissions) answers.emplace_back(permission, CheckPermission(permission));
    onAnswer(answers);
}

}

#pragma once

#include "core/routine.h"
#include "network/content/asset_bundle_download_request.h"
#include "platform/storage/device_storage.h"
#include "platform/storage/preferences.h"

#include <filesystem>
#include <functional>
#include <string>

namespace Qor::Network {

// How the storage speaks with the player.
struct IStorageHub {
    virtual ~IStorageHub() = default;
    virtual void SendPermissionNotification(const std::string& title, const std::string& description, const std::string& yes,
                                            const std::string& no, std::function<void()> onYes, std::function<void()> onNo) = 0;
    virtual void StopGame(const std::string& title, const std::string& message, const std::string& button) = 0;       // then a new start
    virtual void ResetClient() = 0;                                         // a new start, from the next frame on
};

// Where the device keeps content bundles, and what it knows about them: for each, the preferences hold the file and its SHA-1.
class AssetBundleStorage {
public:
    using Request = AssetBundleDownloadRequest;
    static constexpr const char* HEROES_BUNDLE = "heroes";                  // stays inside as long as there is plenty of room

    AssetBundleStorage(Platform::Preferences& preferences, Platform::DeviceStorage& device, IStorageHub& hub)
        : preferences(preferences), device(device), hub(hub) {}

    bool IsAssetBundleDownloadedAndCurrent(const Request& request);         // else nothing of it is left
    std::string GetDownloadedPath(const std::string& bundleName);           // empty when the bundle cannot be read
    void UpdateDownloadedFilePrefs(const Request& request, const std::string& targetFile, const std::string& hash);
    void DeleteDownloadedAsset(const std::string& bundleName, bool externalOnly = false);

    static bool VerifyFileSize(const Request& request, const std::string& targetFile);
    static bool VerifyFileHash(const Request& request, const std::string& hash);

    // The routines take their time: they wait for the player, or do a part of their work in each frame.
    static Routine CalculateFileHash(std::string file, std::string& hash);
    // Finds the file to write to; none when nothing has room for it.
    Routine GetPersistentDataPathForDownload(const Request& request, int64_t fileSize, std::string& targetFile);
private:
    struct Question;
    Routine RequestPermissions(int64_t fileSize, int64_t internalBytes);
    void AskPlayer(std::shared_ptr<Question> question, bool force);
    void AskDevice(std::shared_ptr<Question> question);
    bool MayRead() const { return device.CheckPermission(Platform::DeviceStorage::ReadExternal); }
    bool MayWrite() const { return device.CheckPermission(Platform::DeviceStorage::WriteExternal); }
    bool IsInternal(const std::string& file) const { return file.starts_with(device.GetInternalDataPath() + "/"); }
    void Forget(const std::string& bundleName);

    Platform::Preferences& preferences;
    Platform::DeviceStorage& device;
    IStorageHub& hub;
    bool permissionRequestActive = false;                                   // one question at a time; other bundles wait for its answer
};

}

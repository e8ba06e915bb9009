/*
 * Decides where a bundle's file goes on the device, inside or on external storage, and remembers
 * its path and hash in the preferences. A download first asks for a path, which may lead to a
 * permission dialog, and records path and hash once the file is complete; later checks rely on
 * that record together with the file itself. Downloads run side by side, so a shared flag lets one
 * of them ask while the others wait. Hashing and waiting are routines that yield, so that frames
 * go on.
 */
#include "network/content/asset_bundle_storage.h"

#include "core/bytes.h"
#include "core/log.h"
#include "network/session/server_connection.h"

#include <openssl/evp.h>

#include <fstream>

namespace Qor::Network {

namespace fs = std::filesystem;
using Platform::DeviceStorage;

static constexpr int64_t HeroesSpareBytes = 256 << 20;                      // left free inside beside the bundle "heroes"
static constexpr size_t HashedEachFrame = 4 << 20;
static constexpr const char* DeclinedKey = "ExtWriteRequested";

static std::string PrefsHashKey(const std::string& bundleName) { return Format("{0}.{1}", ClientPlatform, bundleName); }
static std::string PrefsPathKey(const std::string& bundleName) { return Format("P.{0}.{1}", ClientPlatform, bundleName); }

// Gives false for an empty path, a folder or an error instead of throwing, so callers can pass a
// missing entry straight in.
static bool IsFile(const std::string& path) {
    std::error_code ignored;
    return fs::is_regular_file(path, ignored);
}

// What stays in the way is told when its place is needed.
static void Remove(const fs::path& file) {
    std::error_code error;
    fs::remove(file, error);
    if (error) AssetLog.Error("{0} cannot be deleted: {1}", file.string(), error.message());
}

bool AssetBundleStorage::IsAssetBundleDownloadedAndCurrent(const Request& request) {
    auto& name = request.BundleName;
    auto hash = preferences.GetString(PrefsHashKey(name)), file = preferences.GetString(PrefsPathKey(name));
    if (!file.empty()) AssetLog.Debug("File exists {0}", file);
    // A file outside counts only while it could also be replaced, hence the test for writing;
    // GetDownloadedPath is content with reading.
    bool isOutOfReach = !file.empty() && !IsInternal(file) && (!MayWrite() || device.GetExternalDataPath().empty());
    if (isOutOfReach) AssetLog.Debug("Existing file in external, deleting internal just in case it exists");
    // Both a missing file and a different hash lead to deletion, so a false answer leaves no entry
    // behind. An empty expected hash can't confirm anything and counts as outdated.
    if (isOutOfReach || !IsFile(file) || request.ExpectedHash.empty() || request.ExpectedHash != hash) {
        DeleteDownloadedAsset(name);
        return false;
    }
    AssetLog.Debug("Asset already downloaded and current {0} {1} {2}", hash, file, request);
    return true;
}

std::string AssetBundleStorage::GetDownloadedPath(const std::string& bundleName) {
    auto file = preferences.GetString(PrefsPathKey(bundleName));
    bool isWithinReach = file.empty() || IsInternal(file) || (MayRead() && !device.GetExternalDataPath().empty());
    // Only the entry goes; the file outside is left alone, as it can't be reached. A file that is
    // merely missing gives an empty path and keeps its entry.
    if (!isWithinReach) Forget(bundleName);
    return isWithinReach && IsFile(file) ? file : "";
}

void AssetBundleStorage::UpdateDownloadedFilePrefs(const Request& request, const std::string& targetFile, const std::string& hash) {
    preferences.SetString(PrefsHashKey(request.BundleName), hash);
    preferences.SetString(PrefsPathKey(request.BundleName), targetFile);
    preferences.Save();
}

void AssetBundleStorage::Forget(const std::string& bundleName) {
    preferences.Delete(PrefsHashKey(bundleName));
    preferences.Delete(PrefsPathKey(bundleName));
    preferences.Save();
}

void AssetBundleStorage::DeleteDownloadedAsset(const std::string& bundleName, bool externalOnly) {
    Forget(bundleName);
    // Built from the bundle's name and not from the recorded path, so that a partial download is
    // found too, which has no entry yet.
    auto internalFile = fs::path(device.GetInternalDataPath()) / bundleName;
    if (!externalOnly && IsFile(internalFile)) {
        AssetLog.Debug("Deleting internal file {0} {1}", bundleName, internalFile.string());
        Remove(internalFile);
    }
    auto externalPath = device.GetExternalDataPath();
    if (externalPath.empty() || !MayWrite()) return;
    auto externalFile = fs::path(externalPath) / bundleName;
    AssetLog.Debug("Deleting external file {0} {1}", bundleName, externalFile.string());
    Remove(externalFile);
}

bool AssetBundleStorage::VerifyFileSize(const Request& request, const std::string& targetFile) {
    auto length = int64_t(fs::file_size(targetFile));
    if (length == request.ExpectedLength) return true;
    AssetLog.Error("Size of downloaded asset bundle {0} didn't match actual size {1}", request, length);
    return false;
}

bool AssetBundleStorage::VerifyFileHash(const Request& request, const std::string& hash) {
    // Without an expected hash there is nothing to compare, and the file is accepted.
    if (request.ExpectedHash.empty() || request.ExpectedHash == hash) return true;
    AssetLog.Error("Hash of downloaded asset bundle {0} didn't match expected one {1}", hash, request.ExpectedHash);
    return false;
}

// Takes the path by value, since the routine goes on over many frames; hash is a reference and
// must outlive it. It is written at the very end, so a stopped or failed run leaves it unchanged.
Routine AssetBundleStorage::CalculateFileHash(std::string file, std::string& hash) {
    std::unique_ptr<EVP_MD_CTX, decltype(&EVP_MD_CTX_free)> digest(EVP_MD_CTX_new(), &EVP_MD_CTX_free);
    EVP_DigestInit_ex(digest.get(), EVP_sha1(), nullptr);
    std::ifstream stream(file, std::ios::binary);
    if (!stream) throw std::runtime_error(Format("{0} cannot be read", file));
    std::string piece(HashedEachFrame, 0);
    // The last read usually comes up short and fails, yet its bytes count, hence gcount. A file of
    // 10 MiB is hashed in pieces of 4, 4 and 2 MiB, and the next read brings nothing and ends the
    // loop.
    while (stream.read(piece.data(), std::streamsize(piece.size())) || stream.gcount() > 0) {
        EVP_DigestUpdate(digest.get(), piece.data(), size_t(stream.gcount()));
        co_yield Nothing;
    }
    if (stream.bad()) throw std::runtime_error(Format("{0} cannot be read to its end", file));
    std::string bytes(EVP_MAX_MD_SIZE, 0);
    unsigned length = 0;
    EVP_DigestFinal_ex(digest.get(), reinterpret_cast<unsigned char*>(bytes.data()), &length);
    hash = ToHexadecimal(std::string_view(bytes).substr(0, length));
}

Routine AssetBundleStorage::GetPersistentDataPathForDownload(const Request& request, int64_t fileSize, std::string& targetFile) {
    while (permissionRequestActive) co_yield Nothing;
    int64_t internalBytes = device.GetAvailableInternalStorageSize(), externalBytes = device.GetAvailableExternalStorageSize();
    auto externalPath = device.GetExternalDataPath();
    auto location = internalBytes >= fileSize ? device.GetInternalDataPath() : "";

    if (!externalPath.empty() && externalBytes >= fileSize) {
        // Asks only when external storage has room and either the inside has too little or the
        // outside is not emulated. Otherwise the file goes inside without troubling the player.
        if (!MayWrite() && (internalBytes < fileSize || !device.IsExternalStorageEmulated())) {
            co_await RequestPermissions(fileSize, internalBytes);
            // The player may have taken a while to answer, so the sizes from before the dialog are
            // no longer relied on.
            internalBytes = device.GetAvailableInternalStorageSize();
            externalBytes = device.GetAvailableExternalStorageSize();
        }
        // A "heroes" bundle of 100 MiB stays inside if at least 356 MiB are free there. Other
        // bundles go outside whenever that is allowed and has more room than they need.
        bool staysInside = request.BundleName == HEROES_BUNDLE && internalBytes >= fileSize + HeroesSpareBytes;
        if (MayWrite() && externalBytes > fileSize && !staysInside) location = externalPath;
    }
    AssetLog.Debug("FileSize: {0}, InternalBytes: {1}, ExternalBytes: {2}", fileSize, internalBytes, externalBytes);
    if (location.empty()) {
        AssetLog.Debug("Not enough storage available: {0} bytes required", fileSize);
        hub.StopGame("Error", "Storage full", "Quit");
    }
    AssetLog.Debug("getPersistentDataPathForDownload: {0}", location);
    targetFile = location.empty() ? "" : Format("{0}/{1}", location, request.BundleName);
}

// What has come back: from the game's dialog, and from the device's own after it.
struct AssetBundleStorage::Question {
    bool Responded = false, RequestHandled = true, Canceled = false;
};

Routine AssetBundleStorage::RequestPermissions(int64_t fileSize, int64_t internalBytes) {
    struct Turn {                                                           // ends however the routine ends
        // Other downloads wait for this flag, so the destructor clears it even when the routine is
        // stopped in the middle of a question.
        bool& Active;
        explicit Turn(bool& active) : Active(active) { Active = true; }
        ~Turn() { Active = false; }
    } turn(permissionRequestActive);

    bool force = fileSize > internalBytes;
    // An earlier refusal is respected as long as the file fits inside; without room there the
    // player is asked again.
    if (!force && preferences.GetInt(DeclinedKey) == 1) co_return;
    auto question = std::make_shared<Question>();
    // A refusal in the device's dialog leads to the same question once more, until permission is
    // there or the player cancels.
    while (!question->Canceled && !(MayRead() && MayWrite())) {
        *question = Question();
        AskPlayer(question, force);
        while (!question->Responded || !question->RequestHandled) co_yield Nothing;
    }
    AssetLog.Debug("Permission request complete");
}

// The buttons have no effect any more when nobody waits for the answer.
void AssetBundleStorage::AskPlayer(std::shared_ptr<Question> question, bool force) {
    std::weak_ptr<Question> asked = question;
    auto allow = [this, asked] {
        if (auto question = asked.lock()) AskDevice(question);
    };
    auto decline = [this, asked] {
        auto question = asked.lock();
        if (!question) return;
        preferences.SetInt(DeclinedKey, 1);
        preferences.Save();
        question->Canceled = question->Responded = question->RequestHandled = true;
    };
    auto stop = [this, asked] {
        if (!asked.expired()) hub.ResetClient();
    };
    std::string text = "Allow storing downloadable content to SDCard?";
    if (force) hub.SendPermissionNotification("Permission required!", "No internal memory!\n" + text, "Ok", "Stop", allow, stop);
    else hub.SendPermissionNotification("Permission request", text, "Ok", "Cancel", allow, decline);
}

void AssetBundleStorage::AskDevice(std::shared_ptr<Question> question) {
    // The player has answered but the device has not, so this keeps the routine waiting until the
    // callback sets it back.
    question->RequestHandled = false;
    question->Responded = true;
    auto take = [asked = std::weak_ptr(question)](const DeviceStorage::Answers& answers) {
        for (auto& [permission, isGranted] : answers) AssetLog.Debug("Permission {0}: {1}", permission, isGranted);
        // The answers are just logged; the routine asks for the permissions itself when it goes
        // on.
        if (auto question = asked.lock()) question->RequestHandled = true;
    };
    device.RequestPermissions({DeviceStorage::ReadExternal, DeviceStorage::WriteExternal}, take);
}

}

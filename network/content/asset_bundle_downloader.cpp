/*
 * Moves each download request from list to list: available until someone asks for it, then
 * pending, active and completed. A poll starts one pending request at a time; its routine gets a
 * target path from the storage, fills the file from the network or a packaged copy, hashes it and
 * has it recorded. A failure ends in an alert, and the request stays active until the player sends
 * it back to pending. List nodes keep their address while they move, so attempts and routines can
 * hold references to them.
 */
#include "network/content/asset_bundle_downloader.h"

#include "core/log.h"
#include "engine/foundation/overrides.h"
#include "platform/storage/files.h"
#include "platform/ui/native_alert_dialog.h"

#include <algorithm>
#include <filesystem>
#include <fstream>
#include <future>

namespace Qor::Network {

namespace fs = std::filesystem;

static constexpr size_t MAX_CONCURRENT_DOWNLOADS = 4;
static constexpr double ConnectLimit = 10;                                  // seconds
static constexpr int64_t PackagedBundleRoom = 64 << 20;                     // their size is not known before

// What the player is told; the first stands below each of the others.
static constexpr const char* ERROR_CHECK_STORAGE_AND_INTERNET =
    "Please check that there is at least 250MB of free storage space available and that your internet connection works.";
static constexpr const char* ERROR_RESOLVING_TARGET_FILE =
    "Downloading asset bundle {0} failed because no location where to save downloaded file could be found.";
static constexpr const char* ERROR_READING_ASSET_BUNDLE_FROM_STREAMING_ASSETS = "Loading asset bundle {0} from streaming assets failed.";
static constexpr const char* ERROR_WRITING_ASSET_BUNDLE = "Error writing downloaded asset bundle {0} to {1}.";
static constexpr const char* ERROR_CREATING_FILE = "Error while trying to create file {0} to store downloaded asset bundle {1}";
static constexpr const char* ERROR_DOWNLOAD_FAILED = "Downloading {0} failed.";
static constexpr const char* ERROR_FILE_NOT_CREATED = "Saving downloaded asset bundle {0} to file {1} failed.";
static constexpr const char* ERROR_FILE_SIZE = "Verifying downloaded asset bundle {0} target file {1} size failed.";
static constexpr const char* ERROR_FILE_HASH = "Verifying downloaded asset bundle {0} target file {1} checksum failed.";

// One try to get a bundle. When it ends, its routine and its HTTP request end, and its alert has no effect any more.
struct AssetBundleDownloader::Attempt : Platform::Living {
    explicit Attempt(AssetBundleDownloadRequest& request) : Request(request) {}
    // The routine works with TargetFile, Hash and Http, and members are destroyed in reverse
    // order, so these would go before Routine does. Stopping it here ends it while they still
    // exist.
    ~Attempt() override { Routine.Stop(); }

    AssetBundleDownloadRequest& Request;
    Platform::Running Routine;
    std::unique_ptr<Platform::HttpRequest> Http;
    std::string TargetFile, Hash;
    // StreamingFinished ends the wait in DownloadAssetBundleFromS3, however the transfer went.
    // Succeeded then tells the outcome, and a failed write leaves it false.
    bool StreamingFinished = false, Succeeded = false;

    // Gives the file its full length before the first byte arrives, so that Write finds an
    // existing file and can put each fragment at its offset. Throws when the file cannot be opened
    // or resized.
    void CreateFile() const {
        fs::remove(TargetFile);                                             // who reads the old one goes on with it
        std::ofstream file(TargetFile, std::ios::binary | std::ios::trunc);
        if (!file) throw std::runtime_error(Format("{0} cannot be written", TargetFile));
        file.close();
        fs::resize_file(TargetFile, uintmax_t(Request.ExpectedLength));
    }
    void Write(std::string_view fragment) {
        try {
            // With 100 bytes expected and 90 received, a fragment of 10 still fits, but one of 11
            // is refused before any of it is written.
            if (Request.ReceivedLength + int64_t(fragment.size()) > Request.ExpectedLength)
                throw std::runtime_error(Format("More arrives than the {0} bytes of the catalogue", Request.ExpectedLength));
            std::fstream file(TargetFile, std::ios::binary | std::ios::in | std::ios::out);         // only when it is still there
            // ReceivedLength is both the offset of this fragment and the progress that is shown,
            // so it rises only after the write has succeeded.
            file.seekp(Request.ReceivedLength);
            file.write(fragment.data(), std::streamsize(fragment.size()));
            file.close();
            // Tested after closing, because buffered bytes may reach the file only then. A file
            // that could not be opened is noticed here as well.
            if (!file) throw std::runtime_error(Format("{0} cannot be written", TargetFile));
            Request.ReceivedLength += int64_t(fragment.size());
            AssetLog.Debug("Received {0} fragments with {1} bytes", 1, fragment.size());
        } catch (const std::exception& error) {
            AssetLog.Error("Exception while writing streamed asset bundle to file {0}", error.what());
            // Lets the waiting routine go on, which sees that Succeeded is still false and tells
            // the player.
            StreamingFinished = true;
            Http.reset();                                                   // the rest is not wanted
        }
    }
    void Finish(const Platform::HttpResponse& response) {
        if (response.End != Platform::HttpEnd::Finished) AssetLog.Error("Failed to download asset {0}, state: {1}", Request, response.End);
        Succeeded = response.IsSuccess();
        StreamingFinished = true;
    }
};

AssetBundleDownloader::AssetBundleDownloader(Platform::World& world, Platform::NetworkAccess& network, AssetBundleStorage& storage)
    : world(world), network(network), storage(storage) {
    world.Poll.Add(*this, [this] { Update(); });
}

// --- what there is to download ---

struct CatalogueEntry {
    std::string Bundle, Hash, Size;
};

// A path is "version/platform/bundle_hash_size"; the version may have slashes, and the bundle underscores.
static std::optional<CatalogueEntry> MatchUrl(const std::string& path) {
    // Looks for the nearest separator left of end. A missing part gives npos, which every later
    // search passes on; without the test, end - 1 would wrap round at 0 and search the whole path.
    // "v1/android/my_bundle_ab12_2048" gives the bundle "my_bundle", the hash "ab12" and the size
    // "2048", since the parts are cut off from the right.
    auto before = [&](char separator, size_t end) { return end == 0 || end == path.npos ? path.npos : path.rfind(separator, end - 1); };
    auto size = before('_', path.size()), hash = before('_', size), bundle = before('/', hash), platform = before('/', bundle);
    // The last search depends on all the others, so this one test also covers a missing underscore
    // or slash before it.
    if (platform == path.npos) return std::nullopt;
    return CatalogueEntry{path.substr(bundle + 1, hash - bundle - 1), path.substr(hash + 1, size - hash - 1), path.substr(size + 1)};
}

// Whatever is wrong with a path is logged and gives an empty result, so the caller skips that
// bundle and goes on with the others.
static std::optional<AssetBundleDownloadRequest> CreateDownloadRequestFromUrl(const std::string& baseUrl, const std::string& path) {
    auto refuse = [](std::string_view why, const std::string& text) {
        AssetLog.Error(why, text);
        return std::nullopt;
    };
    auto entry = MatchUrl(path);
    if (!entry) return refuse("Not a valid asset bundle path: {0} ", path);
    if (entry->Hash.empty()) return refuse("Not valid hash for asset bundle {0}", entry->Hash);
    if (entry->Bundle.empty()) return refuse("Not valid bundle name {0}", entry->Bundle);
    if (entry->Size.empty()) return refuse("Not valid size for asset bundle {0}", entry->Size);
    try {
        // Throws for a bundle that the client's own list doesn't have; the handler below turns
        // that into a skipped path.
        auto& info = AssetBundleMappings::GetBundleInfoByBundleName(entry->Bundle);
        return AssetBundleDownloadRequest{.Info = info,
                                          .Source = AssetBundleDownloadSource::S3,
                                          .BundleName = info.Name,
                                          .ExpectedHash = entry->Hash,
                                          .ExpectedLength = ParseNumber<int32_t>(entry->Size),
                                          .Url = Format("{0}/{1}", baseUrl, path)};
    } catch (const std::exception& error) {
        AssetLog.Error("Error while creating request to download asset bundle {0} {1} {2}", baseUrl, path, error.what());
        return std::nullopt;
    }
}

template<class IsThere>
static bool AllPreloadBundles(IsThere isThere) {
    return std::ranges::all_of(AssetBundleMappings::GetAssetBundleInfos(), [&](auto& info) { return !info.Preload || isThere(info.Name); });
}

void AssetBundleDownloader::Clear() {
    preloadBytesTotal = preloadBytesCompleted = 0;
    // A request keeps its attempt alive, so dropping the requests also stops the routines and HTTP
    // requests that refer to them.
    for (auto* requests : {&availableRequests, &pendingRequests, &activeRequests, &completedRequests}) requests->clear();
}

void AssetBundleDownloader::EnqueAssetBundleDownloads(const std::string& baseUrl, const std::vector<std::string>& paths) {
    Clear();
    // Has to come before the requests are added: AddNewDownloadRequest would otherwise find the
    // stored copies current and complete them at once.
    if (Engine::ConfigurationOverride::Instance().AssetsDownloadAlways)
        for (auto& info : AssetBundleMappings::GetAssetBundleInfos()) storage.DeleteDownloadedAsset(info.Name);
    for (auto& path : paths)
        if (auto request = CreateDownloadRequestFromUrl(baseUrl, path)) AddNewDownloadRequest(std::move(*request));
    AssetLog.Debug("Downloading {0}/{1} preload bundles with {2}/{3} bytes", completedRequests.size(),
                   pendingRequests.size() + completedRequests.size(), preloadBytesCompleted, preloadBytesTotal);
    // Stays false when the catalogue lacks a preload bundle. Looking in two lists is enough, since
    // nothing has been started yet and current bundles have already passed through the active
    // list.
    assetUrlsReceived = AllPreloadBundles([&](auto& name) {
        return std::ranges::count(pendingRequests, name, &Request::BundleName) + std::ranges::count(completedRequests, name, &Request::BundleName) > 0;
    });
}

// No length or hash is given for a packaged copy. Without an expected hash the storage doesn't
// take a stored file as current, so each bundle is copied again.
void AssetBundleDownloader::EnqueuAssetsFromStreamingAssets(const std::string& folder) {
    for (auto& info : AssetBundleMappings::GetAssetBundleInfos())
        AddNewDownloadRequest({.Info = info,
                               .Source = AssetBundleDownloadSource::StreamingAssets,
                               .BundleName = info.Name,
                               .Url = Format("{0}/AssetBundles/{1}", folder, info.Name)});
}

void AssetBundleDownloader::AddNewDownloadRequest(Request request) {
    AssetLog.Debug("Enqueuing asset: {0}", request);
    if (!request.Info.Preload) {
        availableRequests.push_back(std::move(request));
        return;
    }
    preloadBytesTotal += request.ExpectedLength;
    // More than a question: when the answer is no, the storage deletes the outdated copy and
    // forgets its entry. It must also be asked before the request is moved from.
    bool isCurrent = storage.IsAssetBundleDownloadedAndCurrent(request);
    // A current bundle goes into the active list just for a moment, because
    // DownloadRequestCompleted takes it out of there.
    auto& requests = isCurrent ? activeRequests : pendingRequests;
    requests.push_back(std::move(request));
    if (isCurrent) DownloadRequestCompleted(requests.back());
}

void AssetBundleDownloader::Download(const std::string& bundleName) {
    auto request = std::ranges::find(availableRequests, bundleName, &Request::BundleName);
    // A second call for the same bundle ends here too, as the first one has moved the request on.
    if (request == availableRequests.end()) return AssetLog.Error("Asset bundle {0} not available for download!", bundleName);
    AssetLog.Debug("Enqueuing {0} for download", bundleName);
    pendingRequests.splice(pendingRequests.end(), availableRequests, request);
}

// --- how far it is ---

float AssetBundleDownloader::PreloadProgress() const {
    if (!assetUrlsReceived || preloadBytesTotal == 0) return 0;
    // The full 1 comes from the completed list and not from the byte counts, so it means that
    // every preload bundle can be used.
    if (PreloadBundlesDownloaded()) return 1;
    int64_t received = preloadBytesCompleted;
    // With 1000 bytes in total, 600 completed and 100 received by active requests, the result is
    // 0.7. It can fall again, since Retry sets the received bytes back to 0.
    for (auto& request : activeRequests)
        if (request.Info.Preload) received += request.ReceivedLength;
    return float(received) / float(preloadBytesTotal);
}

bool AssetBundleDownloader::PreloadBundlesDownloaded() const {
    return AllPreloadBundles([&](auto& name) { return IsDownloaded(name); });
}

float AssetBundleDownloader::DownloadProgress(const std::string& bundleName) const {
    auto request = std::ranges::find(activeRequests, bundleName, &Request::BundleName);
    // Not active means either 1 for a completed bundle or 0 for one that waits or is unknown.
    if (request == activeRequests.end()) return IsDownloaded(bundleName);
    return request->ExpectedLength <= 0 ? 0 : float(request->ReceivedLength) / float(request->ExpectedLength);
}

bool AssetBundleDownloader::IsDownloaded(const std::string& bundleName) const {
    return std::ranges::count(completedRequests, bundleName, &Request::BundleName) > 0;
}

bool AssetBundleDownloader::IsUnderWay(const std::string& bundleName) const {
    return std::ranges::count(pendingRequests, bundleName, &Request::BundleName) + std::ranges::count(activeRequests, bundleName, &Request::BundleName) > 0;
}

// --- downloading ---

void AssetBundleDownloader::Update() {
    // At most one request starts with each poll. A failed one is still active and keeps its place
    // among the four until it is retried.
    if (activeRequests.size() >= MAX_CONCURRENT_DOWNLOADS || pendingRequests.empty()) return;
    activeRequests.splice(activeRequests.end(), pendingRequests, pendingRequests.begin());
    DownloadAssetBundle(activeRequests.back());
}

void AssetBundleDownloader::DownloadAssetBundle(Request& request) {
    AssetLog.Debug("Starting download of {0}", request);
    // Bundles that were asked for through Download have not been checked before, so a current copy
    // is first noticed here. An outdated one is deleted by the same call.
    if (storage.IsAssetBundleDownloadedAndCurrent(request)) return DownloadRequestCompleted(request);
    auto attempt = std::make_shared<Attempt>(request);
    // Stored before the routine starts, since the routine just has a reference and the local
    // pointer ends with this method.
    request.Attempt = attempt;
    attempt->Routine = world.Coroutines.Start(Format("Download of {0}", request.BundleName), Run(*attempt), *attempt);
}

// Catches what either source throws, such as an unreadable file while hashing or a failed flush,
// and turns it into an alert. Failures that the sources report themselves return normally, so they
// don't bring a second alert.
Routine AssetBundleDownloader::Run(Attempt& attempt) {
    bool failed = false;
    try {
        if (attempt.Request.Source == AssetBundleDownloadSource::S3) co_await DownloadAssetBundleFromS3(attempt);
        else co_await DownloadAssetBundleFromStreamingAssets(attempt);
    } catch (const std::exception& error) {
        AssetLog.Exception(error);
        failed = true;
    }
    if (failed) DownloadRequestFailed(attempt, Format(ERROR_DOWNLOAD_FAILED, attempt.Request.BundleName));
}

Routine AssetBundleDownloader::DownloadAssetBundleFromS3(Attempt& attempt) {
    auto& request = attempt.Request;
    auto& name = request.BundleName;
    auto& file = attempt.TargetFile;
    co_await storage.GetPersistentDataPathForDownload(request, request.ExpectedLength, file);
    if (file.empty()) {
        AssetLog.Error("Error resolving target filename where to write asset bundle {0}", request);
        DownloadRequestFailed(attempt, Format(ERROR_RESOLVING_TARGET_FILE, name));
        co_return;
    }
    try {
        attempt.CreateFile();
    } catch (const std::exception& error) {
        AssetLog.Error("Caught exception while trying to create asset bundle target file {0}", error.what());
        DownloadRequestFailed(attempt, Format(ERROR_CREATING_FILE, file, name));
        co_return;
    }

    Platform::HttpCall call;
    call.Url = request.Url;
    call.ConnectLimit = ConnectLimit;
    call.OnFragment = [&attempt](auto fragment) { attempt.Write(fragment); };
    call.OnDone = [&attempt](auto& response) { attempt.Finish(response); };
    // Belongs to the attempt, which its callbacks refer to, so that both end together.
    attempt.Http = std::make_unique<Platform::HttpRequest>(network, std::move(call));
    while (!attempt.StreamingFinished) co_yield Nothing;

    // The order matters: a file that has vanished also makes Write fail, and asking first gives
    // the more exact message. VerifyFileSize needs the file too, as it throws when there is none.
    if (!fs::exists(file)) {
        AssetLog.Debug("Target file doesn't exist {0}", request);
        DownloadRequestFailed(attempt, Format(ERROR_FILE_NOT_CREATED, name, file));
    } else if (!attempt.Succeeded) {
        AssetLog.Error("Download request result was failure {0}", request);
        DownloadRequestFailed(attempt, Format(ERROR_DOWNLOAD_FAILED, name));
    } else if (!AssetBundleStorage::VerifyFileSize(request, file)) {
        DownloadRequestFailed(attempt, Format(ERROR_FILE_SIZE, name, file));
    } else {
        co_await AssetBundleStorage::CalculateFileHash(file, attempt.Hash);
        if (!AssetBundleStorage::VerifyFileHash(request, attempt.Hash)) {
            DownloadRequestFailed(attempt, Format(ERROR_FILE_HASH, name, file));
            co_return;
        }
        // Runs on a thread of its own so that frames go on meanwhile. If the routine is stopped
        // here, the future's destructor still waits for the flush to end.
        auto flushed = std::async(std::launch::async, Platform::FlushFile, fs::path(file));        // seconds, on a slow disk
        while (flushed.wait_for(std::chrono::seconds(0)) != std::future_status::ready) co_yield Nothing;
        // Rethrows a failure of the flush, which Run then reports, so the bundle is not recorded
        // as downloaded.
        flushed.get();                                                      // from now on nobody looks whether it is whole
        DownloadRequestCompleted(request, file, attempt.Hash);
        AssetLog.Debug("Finished downloading asset bundle {0}", request);
    }
}

Routine AssetBundleDownloader::DownloadAssetBundleFromStreamingAssets(Attempt& attempt) {
    auto& request = attempt.Request;
    AssetLog.Debug("Downloading from streaming assets {0} ", request);
    auto bytes = Platform::ReadFile(request.Url);
    co_await storage.GetPersistentDataPathForDownload(request, PackagedBundleRoom, attempt.TargetFile);
    if (attempt.TargetFile.empty()) {
        AssetLog.Error("Error resolving target filename where to write asset bundle {0}", request);
        DownloadRequestFailed(attempt, Format(ERROR_RESOLVING_TARGET_FILE, request.BundleName));
        co_return;
    }
    if (!bytes) {
        AssetLog.Error("Error in loading asset bundle {0} from streaming assets {1}", request, request.Url);
        DownloadRequestFailed(attempt, Format(ERROR_READING_ASSET_BUNDLE_FROM_STREAMING_ASSETS, request.BundleName));
        co_return;
    }
    try {
        Platform::ReplaceFile(attempt.TargetFile, *bytes);
    } catch (const std::exception& error) {
        AssetLog.Error("Failed to write download request {0} to file #{1}: {2}", request, attempt.TargetFile, error.what());
        DownloadRequestFailed(attempt, Format(ERROR_WRITING_ASSET_BUNDLE, request.BundleName, attempt.TargetFile));
        co_return;
    }
    // There is nothing to compare this hash with. It is recorded so that a later catalogue that
    // expects the same hash finds the bundle current.
    co_await AssetBundleStorage::CalculateFileHash(attempt.TargetFile, attempt.Hash);
    DownloadRequestCompleted(request, attempt.TargetFile, attempt.Hash);
    AssetLog.Debug("Finished downloading {0}", request);
}

// Compares addresses, not names. The request must be in the list, because splicing from the end
// iterator is undefined.
static auto PlaceOf(const AssetBundleDownloadRequest& request, std::list<AssetBundleDownloadRequest>& requests) {
    return std::ranges::find_if(requests, [&](auto& other) { return &other == &request; });
}

void AssetBundleDownloader::DownloadRequestCompleted(Request& request, const std::string& newFile, const std::string& hash) {
    // An empty path means that the stored copy was current already, so its entry stays as it is.
    if (!newFile.empty()) storage.UpdateDownloadedFilePrefs(request, newFile, hash);
    if (request.Info.Preload) preloadBytesCompleted += request.ReceivedLength;
    completedRequests.splice(completedRequests.end(), activeRequests, PlaceOf(request, activeRequests));
    AssetLog.Debug("Download complete for {0} bytes left {1}/{2}", request, preloadBytesCompleted, preloadBytesTotal);
}

void AssetBundleDownloader::DownloadRequestFailed(Attempt& attempt, const std::string& message) {
    // Doesn't keep the attempt alive: once a new catalogue or an earlier retry has ended it, the
    // button does nothing.
    auto retry = [this, failed = Platform::Ref(attempt)] {
        if (failed) Retry(failed->Request);
    };
    world.The<Platform::NativeAlertDialog>().ShowAlert("Download failed", Format("{0}\n\n{1}", message, ERROR_CHECK_STORAGE_AND_INTERNET),
                                                       "Retry download", retry);
}

void AssetBundleDownloader::Retry(Request& request) {
    AssetLog.Debug("Resetting download status and deleting partially failed request {0}", request);
    // Comes first, so that the old routine and HTTP request have ended before the count is reset
    // and the file deleted. The request itself lives in the list and outlasts its attempt.
    request.Attempt.reset();
    request.ReceivedLength = 0;
    pendingRequests.splice(pendingRequests.end(), activeRequests, PlaceOf(request, activeRequests));
    storage.DeleteDownloadedAsset(request.BundleName);
}

}

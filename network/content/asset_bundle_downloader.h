#pragma once

#include "core/routine.h"
#include "engine/foundation/services.h"
#include "network/content/asset_bundle_storage.h"
#include "platform/net/http.h"
#include "platform/scene/world.h"

#include <list>

namespace Qor::Network {

// Brings the content bundles of the server's catalogue to this device: some at once, since nothing starts without them, the others
// when they are asked for. What fails is tried again as soon as the player wants it. Lives as long as the login; a new catalogue
// ends everything that is under way for the old one.
class AssetBundleDownloader final : public Engine::IAssetBundleDownloader, public Platform::Living {
public:
    AssetBundleDownloader(Platform::World& world, Platform::NetworkAccess& network, AssetBundleStorage& storage);

    void EnqueAssetBundleDownloads(const std::string& baseUrl, const std::vector<std::string>& paths) override;
    void EnqueuAssetsFromStreamingAssets(const std::string& folder);        // all bundles, from copies packaged with the client
    float PreloadProgress() const override;
    bool PreloadBundlesDownloaded() const override;
    bool AssetUrlsReceived() const override { return assetUrlsReceived; }   // for all bundles without which nothing starts
    float DownloadProgress(const std::string& bundleName) const override;
    bool IsDownloaded(const std::string& bundleName) const override;
    bool IsUnderWay(const std::string& bundleName) const;                   // or has failed and waits for the player
    void Download(const std::string& bundleName) override;
private:
    using Request = AssetBundleDownloadRequest;
    using Requests = std::list<Request>;                                    // a request moves between them and keeps its address
    struct Attempt;

    void Clear();
    void AddNewDownloadRequest(Request request);
    void Update();
    void DownloadAssetBundle(Request& request);
    Routine Run(Attempt& attempt);
    Routine DownloadAssetBundleFromS3(Attempt& attempt);
    Routine DownloadAssetBundleFromStreamingAssets(Attempt& attempt);
    void DownloadRequestCompleted(Request& request, const std::string& newFile = "", const std::string& hash = "");
    void DownloadRequestFailed(Attempt& attempt, const std::string& message);
    void Retry(Request& request);

    Platform::World& world;
    Platform::NetworkAccess& network;
    AssetBundleStorage& storage;
    bool assetUrlsReceived = false;
    int64_t preloadBytesTotal = 0, preloadBytesCompleted = 0;
    // Each request of the catalogue is in one of them; one that has failed stays active until the player wants it again.
    Requests availableRequests, pendingRequests, activeRequests, completedRequests;
};

}

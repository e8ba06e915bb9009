#pragma once

#include "core/routine.h"
#include "protocol/codec.h"

#include <cstdint>
#include <string>
#include <vector>

// What the rules need of the clock, the connection and the content around them.
namespace Qor::Engine {

// The game clock: corrected by the server, never running backwards between corrections.
struct IClock {
    virtual ~IClock() = default;
    virtual int64_t MillisecondsSinceEpoch() const = 0;
    virtual void SetReferenceOffset(int64_t serverTimestamp) = 0;
    int64_t Time() const { return MillisecondsSinceEpoch(); }
    int64_t SecondsSinceEpoch() const;
};

// Takes requests to the game server: dispatcher.Send(request) stamps, packs and queues any C2S record.
struct IMessageDispatcher {
    virtual ~IMessageDispatcher() = default;
    template<class Request>
    void Send(const Request& request) {
        SendRecord(Request::MessageId, &request,
                   [](const void* record, std::string& bytes) { Pb::Write(*static_cast<const Request*>(record), bytes); });
    }
protected:
    using Writer = void (*)(const void* record, std::string& bytes);
    virtual void SendRecord(uint32_t messageId, const void* record, Writer write) = 0;
};

#pragma GCC diagnostic push
#pragma GCC diagnostic ignored "-Wunused-parameter"                         // operations do nothing by default, their arguments have names

// Content that must be loaded before the game is built. By default there is none.
struct IAssets {
    virtual ~IAssets() = default;
    virtual Routine PreloadResourceAssetBundles() { co_return; }            // yields Progress
};

// Content bundles on their way to this device. By default all are there.
struct IAssetBundleDownloader {
    virtual ~IAssetBundleDownloader() = default;
    virtual void EnqueAssetBundleDownloads(const std::string& baseUrl, const std::vector<std::string>& paths) {}      // a new catalogue
    virtual float PreloadProgress() const { return 1; }
    virtual bool PreloadBundlesDownloaded() const { return true; }
    virtual bool AssetUrlsReceived() const { return true; }
    virtual float DownloadProgress(const std::string& bundleName) const { return 1; }
    virtual bool IsDownloaded(const std::string& bundleName) const { return true; }
    virtual void Download(const std::string& bundleName) {}
};

#pragma GCC diagnostic pop

}

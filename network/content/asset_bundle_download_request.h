#pragma once

#include "core/enumeration.h"
#include "network/content/asset_bundle_mappings.h"
#include "platform/scene/ref.h"

#include <cstdint>
#include <memory>
#include <string>

namespace Qor::Network {

ENUM(AssetBundleDownloadSource, int32_t, Default, StreamingAssets, S3)      // the second: a copy packaged with the client

// A bundle of the server's present catalogue.
struct AssetBundleDownloadRequest {
    AssetBundleInfo Info;
    AssetBundleDownloadSource Source = AssetBundleDownloadSource::Default;
    std::string BundleName;
    std::string ExpectedHash;                                               // SHA-1, 40 lower-case digits; empty when it is not known
    int64_t ExpectedLength = 0, ReceivedLength = 0;
    std::string Url;
    std::shared_ptr<Platform::Living> Attempt;                              // the download under way, which ends with it

    std::string ToString() const {
        return Format("[AssetBundleDownloadRequest] name: {0} source: {1} hash: {2} size: {3} url: {4} bytes received: {5}", BundleName,
                      Source, ExpectedHash, ExpectedLength, Url, ReceivedLength);
    }
};

}

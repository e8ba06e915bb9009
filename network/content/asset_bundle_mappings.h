#pragma once

#include "protocol/config.h"

#include <string>
#include <string_view>
#include <vector>

namespace Qor::Network {

// A content bundle that the client knows. Its name is also that of the file in which the device keeps it.
struct AssetBundleInfo {
    using BundleType = Pb::Config::AssetBundleData::BundleType;

    std::string Name;
    BundleType Type;
    bool Preload = false;                                                   // must be there before the game server is called
};

// All content bundles, and which of them holds a dungeon's scene. What is not listed here is never stored.
struct AssetBundleMappings {
    static const std::vector<AssetBundleInfo>& GetAssetBundleInfos();
    static const AssetBundleInfo& GetBundleInfoByBundleName(std::string_view name);          // std::invalid_argument, as below
    static const AssetBundleInfo& GetBundleInfoBySceneId(std::string_view sceneId);
    static int64_t NumberOfPreloadBundles();
    static int64_t NumberOfResourceBundles();
};

}

#pragma once

#include "engine/foundation/services.h"
#include "network/content/asset_bundle_storage.h"
#include "network/content/asset_reference_container.h"
#include "platform/scene/world.h"

#include <array>
#include <map>
#include <optional>
#include <variant>

namespace Qor::Network {

// Finds templates (TemplateObject) and pictures (Sprite) by name, wherever they come from: the scene, the program's own content, or
// the content bundles that it opens while the game starts.
class AssetServer final : public Engine::IAssets {
public:
    AssetServer(Platform::World& world, AssetBundleStorage& storage) : world(world), storage(storage) {}

    // std::invalid_argument when a name is taken twice, by containers that are looked through at the same time.
    void PopulateAssetReferenceContainers(const std::vector<Platform::Ref<AssetReferenceContainer>>& containers);
    Routine PreloadResourceAssetBundles() override;

    // Nothing when there is none, and before the bundles are open; both are logged. What was found once is kept under its name alone.
    template<class T>
    std::optional<T> GetAsset(const std::string& name, const std::string& subPath = "") { return Find<T>(name, subPath, true); }
    template<class T>
    std::optional<T> GetHeroPortraitAsset(const std::string& name, const std::string& subPath) { return Find<T>(name, subPath, false); }
private:
    using Containers = std::vector<Platform::Ref<AssetReferenceContainer>>;

    template<class T>
    std::optional<T> Find(const std::string& name, const std::string& subPath, bool isKept);
    template<class T>
    std::optional<T> TryGetAssetFromContainers(const std::string& name) const;
    template<class T>
    std::optional<T> LoadAsset(const std::string& path) const;

    Platform::World& world;
    AssetBundleStorage& storage;
    std::array<Containers, 2> containers;                                   // in the order in which they are looked through
    std::map<std::string, std::variant<TemplateObject, Sprite>> assetCache;
    bool allDownloadedAssetBundlesLoaded = false;
};

}

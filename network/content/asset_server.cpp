/*
 * Answers requests for an asset by name from three places in turn: the cache, the containers of
 * the scene, and the content of the program with its opened bundles. PreloadResourceAssetBundles
 * must have run to its end first, since Find gives nothing until then.
 * PopulateAssetReferenceContainers replaces the containers but leaves the cache alone, so a name
 * already kept goes on winning over a container filled later.
 */
#include "network/content/asset_server.h"

#include "core/log.h"
#include "network/content/content_bundles.h"
#include "platform/content/content.h"

#include <set>

namespace Qor::Network {

// Looks at one type within one group, so a template and a picture may share a name, and so may
// containers of different groups.
template<class T>
static void CheckKeys(const std::vector<Platform::Ref<AssetReferenceContainer>>& containers) {
    std::set<std::string_view> keys;
    for (auto& container : containers)
        for (auto& pair : container->Pairs<T>())
            if (!keys.insert(pair.Key).second) throw std::invalid_argument(Format("Two assets are called '{0}'.", pair.Key));
}

void AssetServer::PopulateAssetReferenceContainers(const Containers& all) {
    containers = {};
    for (auto& container : all) containers[container->ManualUpdate ? 0 : 1].push_back(container);
    for (auto& group : containers) {
        CheckKeys<TemplateObject>(group);
        CheckKeys<Sprite>(group);
    }
}

Routine AssetServer::PreloadResourceAssetBundles() {
    if (allDownloadedAssetBundlesLoaded) co_return;
    auto& bundles = world.The<ContentBundles>();
    auto total = float(AssetBundleMappings::NumberOfResourceBundles());
    Progress progress(0);
    for (auto& info : AssetBundleMappings::GetAssetBundleInfos()) {
        if (info.Type != AssetBundleInfo::BundleType::Resource) continue;
        // Bundles have equal shares: with four of them, the second at half gives 0.25 + 0.5 / 4 =
        // 0.375.
        float before = progress.Part;
        auto file = storage.GetDownloadedPath(info.Name);
        if (bundles.IsLoaded(info.Name)) {
            AssetLog.Debug("Asset bundle {0} already loaded", info.Name);
        } else if (file.empty()) {
            AssetLog.Debug("Asset bundle doesn't exist at {0}", file);
        } else {
            // A bundle that fails costs only itself, and the loop goes on with the next. C++
            // forbids co_yield in a catch block, so progress is reported after it.
            try {
                for (auto load = bundles.Load(info.Name, file); load.Step();) {
                    float part = std::get<Progress>(load.Take()).Part;
                    AssetLog.Debug("Loading {0}, progress {1}", info.Name, part);
                    progress.Part = before + part / total;
                    co_yield progress;
                }
                AssetLog.Debug("Loaded asset bundle {0} succesfully from {1}", info.Name, file);
            } catch (const std::exception& error) {
                AssetLog.Error("Failed to load asset bundle {0} from file {1}: {2}", info.Name, file, error.what());
                storage.DeleteDownloadedAsset(info.Name);                   // the next login fetches it anew
            }
        }
        // Counted from before, so a bundle that was skipped or failed halfway also fills just its
        // own share.
        progress.Part = before + 1 / total;
        co_yield progress;
    }
    progress.Part = 1;
    co_yield progress;
    // Reached only when the caller steps once more after the last progress; stopping at 1 would
    // leave Find closed.
    allDownloadedAssetBundlesLoaded = true;
}

static std::string CombineAssetNameAndSubPath(const std::string& name, const std::string& subPath) {
    // "Card" in "Heroes" or in "Heroes/" gives "Heroes/Card"; without a subPath it stays "Card".
    return Format(subPath.empty() || subPath.ends_with('/') ? "{0}{1}" : "{0}/{1}", subPath, name);
}

template<class T>
std::optional<T> AssetServer::TryGetAssetFromContainers(const std::string& name) const {
    for (auto& group : containers)
        for (auto& container : group)
            if (auto* asset = container ? container->TryGetAsset<T>(name) : nullptr) return *asset;
    return std::nullopt;
}

template<class T>
std::optional<T> AssetServer::LoadAsset(const std::string& path) const {
    // "UI/Sword" becomes "Sword". Without a slash, npos + 1 is 0 and the whole path stays.
    if constexpr (std::same_as<T, Sprite>) return Sprite{path.substr(path.rfind('/') + 1)};          // what has no file is painted
    else if (world.The<Platform::Content>().Has(path)) return TemplateObject{path};
    AssetLog.Error("No asset of type {0} found at path {1}", TypeName(typeid(T)), path);
    return std::nullopt;
}

template<class T>
std::optional<T> AssetServer::Find(const std::string& name, const std::string& subPath, bool isKept) {
    if (!allDownloadedAssetBundlesLoaded) {
        AssetLog.Error("Tried to get asset {0} {1} before assets have been preloaded", name, subPath);
        return std::nullopt;
    }
    // The key leaves out subPath, and requests that keep nothing themselves are answered from here
    // too.
    if (auto cached = assetCache.find(name); cached != assetCache.end()) {
        if (auto* asset = std::get_if<T>(&cached->second)) return *asset;
        AssetLog.Error("Asset cache contained entry for asset {0}, but it's type wasn't expected one {1}", name,
                       TypeName(typeid(T)));
        return std::nullopt;
    }
    // Not put into the cache, so it follows a later change of the containers.
    if (auto asset = TryGetAssetFromContainers<T>(name)) return asset;
    auto asset = LoadAsset<T>(CombineAssetNameAndSubPath(name, subPath));
    if (!asset) AssetLog.Error("Missing asset {0} {1}", name, subPath);
    else if (isKept) assetCache.emplace(name, *asset);
    return asset;
}
// The templates in the header call Find, whose body is only here; a further asset type needs its
// own line or it will not link.
template std::optional<TemplateObject> AssetServer::Find(const std::string&, const std::string&, bool);
template std::optional<Sprite> AssetServer::Find(const std::string&, const std::string&, bool);

}

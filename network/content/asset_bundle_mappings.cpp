/*
 * Holds the fixed table of content bundles and finds the entry for a bundle's name or for a scene.
 * Scenes are written down as compact groups, which are expanded into a map from scene to bundle
 * name on the first lookup; that name then leads to the entry in the table. Both tables are built
 * once and not changed afterwards, so the references handed out stay valid while the program runs.
 */
#include "network/content/asset_bundle_mappings.h"

#include "core/format.h"

#include <algorithm>
#include <map>
#include <stdexcept>

namespace Qor::Network {

using enum AssetBundleInfo::BundleType;

const std::vector<AssetBundleInfo>& AssetBundleMappings::GetAssetBundleInfos() {
    // Where the third value is left out, Preload is false, so just "heroes" and
    // "winterforest-scenes" are needed at the start. A catalogue path for a bundle that is missing
    // here is refused by the downloader.
    static const std::vector<AssetBundleInfo> infos = {
        {"heroes", Resource, true},
        {"scenes", Scene},
        {"acid-scenes", Scene},
        {"aldas-scenes", Scene},
        {"beach-scenes", Scene},
        {"beachruins-scenes", Scene},
        {"castle-scenes", Scene},
        {"cave-scenes", Scene},
        {"darkdesert-scenes", Scene},
        {"desert-scenes", Scene},
        {"desertforest-scenes", Scene},
        {"dungeon-scenes", Scene},
        {"forest-scenes", Scene},
        {"graveyard-scenes", Scene},
        {"light-scenes", Scene},
        {"lightdark-scenes", Scene},
        {"rune-scenes", Scene},
        {"treasure-scenes", Scene},
        {"void-scenes", Scene},
        {"winterforest-scenes", Scene, true},
    };
    return infos;
}

// Scenes that are numbered from 000 on, or a single one when there is no count; many are there for the night too.
struct SceneGroup {
    const char* Bundle;
    const char* Name;
    // With 0 the name is used as it stands, which also suits names that carry their own number,
    // such as "GuildBossDungeon000".
    int Count = 0;
    bool AlsoAtNight = false;
};
static constexpr SceneGroup sceneGroups[] = {
    {"winterforest-scenes", "WinterForestDungeonTutorial1"},
    {"winterforest-scenes", "WinterForestDungeonTutorial2"},
    {"winterforest-scenes", "WinterForestDungeon", 4, true},
    {"winterforest-scenes", "WinterForestDungeonA2", 4, true},
    {"winterforest-scenes", "WinterForestDungeonA2003END", 0, true},
    {"forest-scenes", "ForestDungeon", 4, true},
    {"forest-scenes", "Light_ForestDungeon", 3, true},
    {"forest-scenes", "Light_ForestDungeon003END", 0, true},
    {"forest-scenes", "Dark_ForestDungeon", 3, true},
    {"forest-scenes", "Dark_ForestDungeon003END", 0, true},
    {"forest-scenes", "MagicalForestDungeon", 3},
    {"forest-scenes", "MagicalForestDungeonHalloween003"},
    {"forest-scenes", "GuildBossDungeon000"},
    {"desert-scenes", "CanyonDungeon", 4, true},
    {"desert-scenes", "DesertDungeon", 5, true},
    {"dungeon-scenes", "DungeonDungeon", 3, true},
    {"dungeon-scenes", "DungeonDungeon_event001"},
    {"dungeon-scenes", "FortDungeon000"},
    {"dungeon-scenes", "DungeonDungeonMaze000"},
    {"dungeon-scenes", "DungeonDungeonMazeHell"},
    {"castle-scenes", "CastleDungeon", 2, true},
    {"beach-scenes", "JungleDungeon", 5, true},
    {"beach-scenes", "BeachDungeon", 5, true},
    {"graveyard-scenes", "GraveyardDungeon", 5, true},
    {"light-scenes", "LightTempleRuinsDungeon", 5, true},
    {"aldas-scenes", "AldasDungeon", 5, true},
    {"darkdesert-scenes", "DarkDesertDungeon", 5, true},
    {"desertforest-scenes", "CanyonForestDungeon", 5, true},
    {"beachruins-scenes", "BeachRuinsDungeon", 5, true},
    {"lightdark-scenes", "LightDarkDungeon", 5, true},
    {"void-scenes", "VoidDungeon", 4},
    {"cave-scenes", "GoldmineDungeon", 3},
    {"acid-scenes", "AcidForestDungeon", 3},
    {"rune-scenes", "RuneRuinsDungeon", 3},
    {"treasure-scenes", "TreasureDungeonDungeon", 3},
};

// The transparent comparison lets a string_view be looked up without making a string of it.
static std::map<std::string, const char*, std::less<>> MapScenes() {
    std::map<std::string, const char*, std::less<>> bundles;
    auto add = [&](const SceneGroup& group, const std::string& scene) {
        // A scene that comes up twice would belong to the group that is listed last.
        bundles[scene] = group.Bundle;
        if (group.AlsoAtNight) bundles[scene + "_Night"] = group.Bundle;
    };
    for (auto& group : sceneGroups) {
        if (group.Count == 0) add(group, group.Name);
        // "ForestDungeon" with a count of 4 gives "ForestDungeon000" to "ForestDungeon003", and
        // with the night scenes eight entries. The two zeros are fixed, so numbers have three
        // digits only up to 9 and a count above 10 would break the pattern.
        for (int number = 0; number < group.Count; number++) add(group, Format("{0}00{1}", group.Name, number));
    }
    return bundles;
}

const AssetBundleInfo& AssetBundleMappings::GetBundleInfoByBundleName(std::string_view name) {
    auto& infos = GetAssetBundleInfos();
    auto found = std::ranges::find(infos, name, &AssetBundleInfo::Name);
    if (found == infos.end()) throw std::invalid_argument(Format("No asset bundle found with name {0}", name));
    return *found;
}

const AssetBundleInfo& AssetBundleMappings::GetBundleInfoBySceneId(std::string_view sceneId) {
    // Expanded on the first call and kept for the later ones.
    static const auto sceneMappings = MapScenes();
    auto found = sceneMappings.find(sceneId);
    if (found == sceneMappings.end()) throw std::invalid_argument(Format("No asset bundle found for sceneId {0}", sceneId));
    // A group's bundle must be in the table above as well, or this second lookup throws although
    // the scene is known.
    return GetBundleInfoByBundleName(found->second);
}

int64_t AssetBundleMappings::NumberOfPreloadBundles() {
    return std::ranges::count(GetAssetBundleInfos(), true, &AssetBundleInfo::Preload);
}

int64_t AssetBundleMappings::NumberOfResourceBundles() {
    return std::ranges::count(GetAssetBundleInfos(), Resource, &AssetBundleInfo::Type);
}

}

/*
 * Fills a container's two tables from the fields of its scene element and keeps both sorted by
 * key, since TryGetAsset looks names up by binary search.
 */
#include "network/content/asset_reference_container.h"

#include "platform/content/content.h"
#include "platform/scene/world.h"

namespace Qor::Network {

Platform::Object& TemplateObject::Make(Platform::Object& parent) const {
    // An object of the scene wins: Id is used as the name of a template only when Original is
    // empty.
    auto& content = parent.World().The<Platform::Content>();
    return Original ? content.Copy(*Original, parent) : content.Make(Id, parent);
}

void AssetReferenceContainer::SetTemplates(const std::vector<Platform::Ref<Platform::Object>>& objects) {
    templates.clear();
    for (auto& object : objects) templates.push_back({object->Name, {object->Name, object}});
    // Names given twice keep their order, so lower_bound meets the one listed first.
    std::ranges::stable_sort(templates, {}, &Pair<TemplateObject>::Key);
}

void AssetReferenceContainer::SetSprites(const std::vector<std::string>& names) {
    sprites.clear();
    for (auto& name : names) sprites.push_back({name, {name}});
    std::ranges::stable_sort(sprites, {}, &Pair<Sprite>::Key);
}

void RegisterAssetTypes(Platform::Types& types) {
    types.Add<AssetReferenceContainer>("AssetReferenceContainer")
        .Field("Templates", &AssetReferenceContainer::SetTemplates)
        .Field("Sprites", &AssetReferenceContainer::SetSprites)
        .Field("ManualUpdate", &AssetReferenceContainer::ManualUpdate);
}

}

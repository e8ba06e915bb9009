#pragma once

#include "platform/scene/component.h"
#include "platform/scene/types.h"

#include <algorithm>
#include <concepts>
#include <string>
#include <string_view>
#include <vector>

namespace Qor::Network {

// Something that can be copied into a scene: a template of the content files, or an object that stands somewhere for that.
struct TemplateObject {
    std::string Id;
    Platform::Ref<Platform::Object> Original = {};                          // before the template
    Platform::Object& Make(Platform::Object& parent) const;
};

// A picture, by the name that Image::Sprite takes.
struct Sprite {
    std::string Name;
};

// Keeps parts of a scene to be copied, and pictures, under names by which the asset server finds them:
// <AssetReferenceContainer Templates="Card Ring" Sprites="CardBack"/>
class AssetReferenceContainer final : public Platform::Component {
public:
    template<class T>
    struct Pair {
        std::string Key;
        T Asset;
    };
    bool ManualUpdate = false;                                              // counts before those without

    void SetTemplates(const std::vector<Platform::Ref<Platform::Object>>& objects);          // each under its name
    void SetSprites(const std::vector<std::string>& names);
    template<class T>
    const std::vector<Pair<T>>& Pairs() const {                             // by key
        if constexpr (std::same_as<T, Sprite>) return sprites;
        else return templates;
    }
    template<class T>
    const T* TryGetAsset(std::string_view key) const {
        auto& pairs = Pairs<T>();
        auto found = std::ranges::lower_bound(pairs, key, {}, &Pair<T>::Key);
        return found == pairs.end() || found->Key != key ? nullptr : &found->Asset;
    }
private:
    std::vector<Pair<TemplateObject>> templates;
    std::vector<Pair<Sprite>> sprites;
};

void RegisterAssetTypes(Platform::Types& types);

}

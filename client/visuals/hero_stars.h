#pragma once

#include "client/fwd.h"
#include "core/ordered_map.h"
#include "engine/foundation/ids.h"
#include "platform/scene/geometry.h"

namespace Qor::Client {

// A row of up to six stars, "Star1" to "Star6": bright up to the hero's own, dim up to what it can reach.
void RefreshStars(Platform::Object& starsParent, int32_t stars, int32_t maxStars);

// In which colour heroes of six stars glow, world.The<LocalHeroData>(): "DarkVesper3 #c27bff" in content/hero_colors.txt.
class LocalHeroData {
public:
    explicit LocalHeroData(Platform::World&);
    Platform::Color PlasmaColor(const Engine::HeroDataId& hero) const;      // white when it has none of its own
private:
    OrderedMap<std::string, Platform::Color> colors;
};

}

#pragma once

#include "client/fwd.h"
#include "engine/config/hero_data.h"
#include "engine/foundation/ids.h"

namespace Qor::Client {

// Draws a material; true: complete.
bool RefreshHeroMaterialSlot(int32_t index, Platform::Object& slot, const Engine::HeroSacrificeData& material,
                             const std::vector<std::vector<Engine::HeroId>>& chosen,
                             const std::function<bool(const Engine::HeroId&)>& isValid, std::function<void(int32_t)> onClick);

}

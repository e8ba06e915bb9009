#include "client/screens/heroes/hero_material.h"

#include "client/missing.h"

namespace Qor::Client {

bool RefreshHeroMaterialSlot(int32_t index, Platform::Object& slot, const Engine::HeroSacrificeData& material,
                             const std::vector<std::vector<Engine::HeroId>>& chosen,
                             const std::function<bool(const Engine::HeroId&)>& isValid,
                             std::function<void(int32_t)> onClick) { return Missing(); }

}

#pragma once

#include "client/fwd.h"
#include "engine/config/hero_data.h"
#include "engine/foundation/ids.h"

#include <optional>

namespace Qor::Client {

using HeroTest = std::function<bool(const Engine::HeroId&)>;

// The player's heroes that a material asks for, and that pass the test.
std::vector<Engine::HeroId> GetHeroAvailableSacrifices(Engine::Metagame& metagame, const Engine::HeroSacrificeData& material, const HeroTest& isValid);

// The card of a hero whom nobody knows yet: any of so many stars, perhaps of an element.
Platform::Object& ShowAnyHero(Platform::Object& place, int32_t stars, std::optional<Engine::Elements> element);

// Draws a material; true: complete. SacrificePanel draws whole recipes and lets the player choose.
bool RefreshHeroMaterialSlot(int32_t index, Platform::Object& slot, const Engine::HeroSacrificeData& material,
                             const std::vector<std::vector<Engine::HeroId>>& chosen, const HeroTest& isValid, std::function<void(int32_t)> onClick);

}

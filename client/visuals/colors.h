#pragma once

#include "engine/foundation/enums.h"
#include "platform/scene/geometry.h"


namespace Qor::Client {

// Colours for texts, those of rarities as content's styles have them; effects use the tinters.
Platform::Color GetElementColor(Engine::Elements element);
Platform::Color GetHeroRarityColor(Engine::Rarity rarity);
Platform::Color GetRuneRarityColor(Engine::RuneRarity rarity);
Platform::Color GetAwakenRankTextColor(Engine::AwakenRank rank);
Platform::Color GetAwakenRankBgColor(Engine::AwakenRank rank);
Platform::Color AmountColor(bool isEnough);                                 // of what the player has beside what something takes
Platform::Color EssenceToColor(Engine::RuneEssence essence);                // of an essence's picture

}

/*
 * Looks up runes and puts them on heroes or takes them off. Equipping touches the player's record,
 * the rune's link to its hero and the hero's slot, and all of them have to change together.
 * Neither method asks the server or checks anything first, so the caller has to pass a rune that
 * the player owns.
 */
#include "engine/rules/runes/rune_engine.h"

#include "engine/config/config.h"
#include "engine/config/rune_data.h"
#include "engine/game/metagame.h"
#include "engine/player/player.h"
#include "engine/player/rune.h"
#include "engine/rules/heroes/hero_engine.h"

#include <algorithm>
#include <stdexcept>

namespace Qor::Engine {

std::shared_ptr<Rune> RuneEngine::GetRune(const RuneId& id) const {
    if (auto rune = player.GetCollectedRune(id)) return rune;
    throw std::invalid_argument(Format("The player has no rune '{0}'.", id));
}

bool RuneEngine::IsInCrafting(const RuneId& rune) const { return player.GetRuneCraftingState(rune) != nullptr; }

// Gives the sets in the order of the configuration, or an empty list when no set yields this
// essence.
std::vector<RuneSetStat> RuneEngine::GetEssenceSourceSets(RuneEssence essence) const {
    std::vector<RuneSetStat> sets;
    for (auto& [stat, set] : conf.runeSets)
        if (std::ranges::find(set.DismantleEssences, essence) != set.DismantleEssences.end()) sets.push_back(stat);
    return sets;
}

void RuneEngine::EquipRune(const RuneId& id, const HeroId& heroId) {
    auto rune = player.GetCollectedRune(id);
    auto& hero = metagame.HeroEngine->GetHero(heroId);
    player.EquipRune(id, heroId);
    rune->SetEquippedHero(&hero);
    hero.EquipRune(rune, rune->Slot);
    callbacks.Metrics().TrackEquipRune(*rune, heroId);
}

void RuneEngine::UnequipRune(const RuneId& id) {
    auto rune = player.GetCollectedRune(id);
    // Has to be read before SetEquippedHero(nullptr), because GetHero and the tracking below need
    // it.
    auto heroId = rune->EquippedHeroId();
    player.UnequipRune(id);
    rune->SetEquippedHero(nullptr);
    metagame.HeroEngine->GetHero(heroId).UnequipRune(rune->Slot);
    callbacks.Metrics().TrackEquipRuneRemove(*rune, heroId);
}

}

/*
 * Puts runes on heroes and takes them off, keeping the player's record, the rune's link to its
 * hero and the hero's slot in step.
 */
#include "engine/rules/rune_engine.h"

#include "engine/game/metagame.h"
#include "engine/player/player.h"
#include "engine/player/rune.h"
#include "engine/rules/hero_engine.h"

namespace Qor::Engine {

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
    // Read before the link is cleared, since the hero lookup and the tracking below still need the
    // id.
    auto heroId = rune->EquippedHeroId();
    player.UnequipRune(id);
    rune->SetEquippedHero(nullptr);
    metagame.HeroEngine->GetHero(heroId).UnequipRune(rune->Slot);
    callbacks.Metrics().TrackEquipRuneRemove(*rune, heroId);
}

}

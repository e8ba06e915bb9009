/*
 * Keeps heroes in one map by id and gives out references into it, so a change made through one
 * shows in later lookups.
 */
#include "engine/rules/hero_engine.h"

#include "engine/player/hero.h"

namespace Qor::Engine {

HeroEngine::HeroEngine(Engine::Metagame& metagame) : RuleEngine(metagame) {}

HeroEngine::~HeroEngine() = default;

Hero& HeroEngine::GetHero(const HeroId& hero) { return heroes.At(hero); }
const Hero& HeroEngine::GetHero(const HeroId& hero) const { return heroes.At(hero); }
Hero* HeroEngine::TryGetHero(const HeroId& hero) { return heroes.Find(hero); }
bool HeroEngine::HasHero(const HeroId& hero) const { return heroes.Contains(hero); }

Hero& HeroEngine::Add(Hero hero) {
    // Copied first, because the next call moves the hero away.
    HeroId id = hero.Id;
    return heroes.Set(id, std::move(hero));
}

}

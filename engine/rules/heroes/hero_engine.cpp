/*
 * Stores heroes by id and hands out references to them; the throwing lookups share one body, while
 * TryGetHero returns null instead.
 */
#include "engine/rules/heroes/hero_engine.h"

#include "core/log.h"
#include "engine/player/hero.h"

namespace Qor::Engine {

HeroEngine::HeroEngine(Engine::Metagame& metagame) : RuleEngine(metagame) {}

HeroEngine::~HeroEngine() = default;

const Hero& HeroEngine::GetHero(const HeroId& hero) const {
    if (auto* found = heroes.Find(hero)) return *found;
    auto missing = Format("Hero with id '{0}' not found", hero);
    EngineLog.Warning("{0}, listing keys...", missing);
    int32_t index = 0;
    for (auto& [id, known] : heroes) EngineLog.Warning("HeroId: {0} at index {1}", id, index++);
    throw std::out_of_range(Format("{0}, logged all found IDs above", missing));
}
// Casting const away is allowed here, as this overload runs only on an engine that isn't const.
Hero& HeroEngine::GetHero(const HeroId& hero) { return const_cast<Hero&>(std::as_const(*this).GetHero(hero)); }
Hero* HeroEngine::TryGetHero(const HeroId& hero) { return heroes.Find(hero); }
bool HeroEngine::HasHero(const HeroId& hero) const { return heroes.Contains(hero); }

Hero& HeroEngine::Add(Hero hero) {
    // Copied first, because the hero is moved from in the same call that needs its id.
    HeroId id = hero.Id;
    return heroes.Set(id, std::move(hero));
}

}

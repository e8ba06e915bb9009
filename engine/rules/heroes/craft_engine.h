/*
 * Declares lookups that change nothing, Try methods that start a craft and report through a
 * callback, and Response routines that take the matching action object. The two public random
 * crafts differ only in whether the element is given, and the private overload takes a recipe
 * already picked together with an optional element.
 */
#pragma once

#include "core/routine.h"
#include "engine/game/rule_engine.h"

#include <functional>

namespace Qor::Engine {

// Heroes made from pieces, and superior heroes made at the altar from other heroes.
class CraftEngine : public RuleEngine {
public:
    using RuleEngine::RuleEngine;

    std::vector<HeroDataId> GetCraftableHeroIds() const;
    bool HasHeroPiecesForCrafting(const CraftDataId& recipe) const;
    const HeroCraftData* TryGetRandomHeroCraft(int32_t stars) const;        // null when there is no such recipe
    const HeroCraftData* TryGetRandomHeroCraft(int32_t stars, Elements element) const;
    // Returns a reference, so unlike the random lookups it has no null by which a caller could
    // tell that a hero has no recipe.
    const HeroCraftData& GetHeroCraftDataByHeroId(const HeroDataId& hero) const;
    bool TryCraftHero(const HeroDataId& hero, std::function<void()> callback);
    bool TryCraftRandomHero(int32_t stars, std::function<void(HeroDataId)> callback);
    bool TryCraftRandomHero(int32_t stars, Elements element, std::function<void(HeroDataId)> callback);

    int32_t SuperiorHeroesUnlockRank() const;
    std::vector<HeroDataId> GetAvailableSuperiorHeroes() const;
    std::vector<HeroDataId> GetMysterySuperiorHeroes() const;              // known to come, but not to be made yet
    bool TryCraftSuperiorHero(const HeroDataId& hero, const std::vector<std::vector<HeroId>>& sacrifices, std::function<void()> callback);

    Routine CraftHeroResponse(const Engine::CraftHeroResponse& action);
    Routine CraftRandomHeroResponse(const Engine::CraftRandomHeroResponse& action);
    Routine CraftSuperiorHeroResponse(const Engine::CraftSuperiorHeroResponse& action);
private:
    // Takes the recipe by reference: a null from TryGetRandomHeroCraft has to be dealt with before
    // this call.
    bool TryCraftRandomHero(const HeroCraftData& recipe, int32_t stars, std::optional<Elements> element,
                            std::function<void(HeroDataId)> callback);
    bool HasRoomForHero() const;
};

}

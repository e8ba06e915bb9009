#pragma once

#include "engine/foundation/enums.h"
#include "engine/fwd.h"

namespace Qor::Engine {

// What the traits of a monster make of a hero's blow.
struct TraitBlock {
    int32_t Damage, Heal;
    Elements AffectingElements;                                             // the hero's, when a trait changed it
};
TraitBlock ApplyTraitsToDamage(const QorConfig& conf, const HeroData& hero, int32_t damage, Traits monsterTraits, Elements monsterElements);
Traits TestTraitImmunity(const QorConfig& conf, Traits hero, Traits monster);       // those of the hero's that a monster's keep off
AttackEffectiveness GetHeroAttackEffectiveness(const QorConfig& conf, Elements hero, Elements monster);

}

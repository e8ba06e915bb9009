/*
 * Rates a hero's blow against a monster's elements and traits from the config tables. The rating
 * of the elements picks which column of a trait's row is read, and that column says whether the
 * damage is doubled, stopped or turned into healing. Nothing here changes the battle: the results
 * depend on the arguments and the config alone.
 */
#include "engine/battle/trait_effects.h"

#include "engine/config/ability_data.h"
#include "engine/config/config.h"
#include "engine/config/hero_data.h"

namespace Qor::Engine {

AttackEffectiveness GetHeroAttackEffectiveness(const QorConfig& conf, Elements hero, Elements monster) {
    return conf.effectivenessDatas.At({"HeroAttack", hero, monster});
}

// The first monster trait that shares a flag with the hero's decides, and only the shared flags
// come back; later traits aren't added to them.
Traits TestTraitImmunity(const QorConfig& conf, Traits hero, Traits monster) {
    for (Traits trait : Enumerate(monster))
        if (auto immune = conf.traits.At(trait).ImmuneToTraits & hero; immune != Traits::None) return immune;
    return Traits::None;
}

TraitBlock ApplyTraitsToDamage(const QorConfig& conf, const HeroData& hero, int32_t damage, Traits monsterTraits, Elements monsterElements) {
    auto effectiveness = GetHeroAttackEffectiveness(conf, hero.Elements, monsterElements);
    for (Traits trait : Enumerate(monsterTraits)) {
        auto& row = conf.traits.At(trait);
        // A shared element comes before the rating: even a Good or Bad match reads
        // SameElementBlock then.
        auto block = HasAny(hero.Elements, monsterElements)       ? row.SameElementBlock
                     : effectiveness == AttackEffectiveness::Good ? row.CounterElementBlock
                     : effectiveness == AttackEffectiveness::Bad  ? row.WeakElementBlock
                                                                  : row.NeutralElementBlock;
        // The first trait with an effect ends the search, so two doubling traits turn 50 into 100,
        // not 200.
        switch (block) {
        case TraitDamageBlock::Heal: return {0, damage, hero.Elements};
        case TraitDamageBlock::Immune: return {0, 0, hero.Elements};
        case TraitDamageBlock::Double: return {2 * damage, 0, hero.Elements};
        default: break;
        }
    }
    // Elements::None tells the caller that no trait stepped in.
    return {damage, 0, Elements::None};
}

}

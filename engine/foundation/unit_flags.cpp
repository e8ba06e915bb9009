/*
 * Answers questions about skills, statuses, spells, runes and scrolls by pure lookup, and builds
 * the currency ids under which runes and scrolls are reported. No function keeps state, so they
 * can be called in any order. A skill is judged by first turning it into the status it inflicts,
 * and values without a case of their own fall to a default.
 */
#include "engine/foundation/unit_flags.h"

#include "engine/foundation/str.h"

namespace Qor::Engine {

ActorStatus CorrespondingActorStatus(SpecialSkills skill) {
    switch (skill) {
    case SpecialSkills::Stun: return ActorStatus::Stunned;
    case SpecialSkills::Enrage: return ActorStatus::Enraged;
    case SpecialSkills::Freeze: return ActorStatus::Frozen;
    case SpecialSkills::Curse: return ActorStatus::Cursed;
    case SpecialSkills::Poison: return ActorStatus::Poisoned;
    case SpecialSkills::Corrupt: return ActorStatus::Corrupted;
    case SpecialSkills::Burn: return ActorStatus::Burning;
    default: return ActorStatus::None;
    }
}

bool AffectsAllHeroesAtOnce(ActorStatus status) {
    return status == ActorStatus::Poisoned || status == ActorStatus::Corrupted || status == ActorStatus::Burning;
}

// A skill that inflicts no status becomes None here, for which the other overload answers false.
bool AffectsAllHeroesAtOnce(SpecialSkills skill) { return AffectsAllHeroesAtOnce(CorrespondingActorStatus(skill)); }

// The answer describes the enemy: 3 against 5 gives EnemyLarger, 5 against 3 gives EnemySmaller.
RelativePartySize PartySizesToRelative(int32_t partySize, int32_t enemyPartySize) {
    if (partySize < enemyPartySize) return RelativePartySize::EnemyLarger;
    if (partySize > enemyPartySize) return RelativePartySize::EnemySmaller;
    return RelativePartySize::EnemyEqual;
}

bool IsOffensive(SpellType spell) {
    return spell == SpellType::OffensiveSingle || spell == SpellType::OffensiveArea || spell == SpellType::TransferringSingle ||
           spell == SpellType::OffDefArea;
}

bool IsArea(SpellType spell) {
    return spell == SpellType::OffensiveArea || spell == SpellType::DefensiveArea || spell == SpellType::OffDefArea;
}

RuneRarity RuneStoneRarity(RuneStone stone) { return stone == RuneStone::Spiritual ? RuneRarity::Deity : RuneRarity::Legendary; }

Rarity ScrollRarity(ScrollType scroll) {
    switch (scroll) {
    case ScrollType::Royal: return Rarity::Epic;
    case ScrollType::Divine:
    case ScrollType::Combo: return Rarity::Legendary;
    default: return Rarity::Rare;
    }
}

// The rarity is cast so that its number goes into the id; lower-casing comes last and so covers
// all parts alike.
std::string CreateRuneCurrencyId(RuneSetStat set, RuneStat mainBonus, int32_t slot, RuneRarity rarity) {
    return Str::ToLowerInvariant(Format("runes_{0}_{1}_{2}_{3}", set, mainBonus, slot, int32_t(rarity)));
}

std::string CreateScrollCurrencyId(ScrollType scroll, Elements element) {
    return Str::ToLowerInvariant(Format("scrolls_{0}_{1}", scroll, element));
}

}

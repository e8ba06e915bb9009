#pragma once

#include "engine/foundation/enums.h"

#include <array>
#include <cstdint>
#include <string>

// What the flags and kinds of heroes, monsters, abilities, runes and scrolls mean to one another.
namespace Qor::Engine {

inline constexpr std::array MainElements = {Elements::Fire, Elements::Water, Elements::Nature, Elements::Light, Elements::Dark};

ActorStatus CorrespondingActorStatus(SpecialSkills skill);                  // what one skill inflicts, or None
bool AffectsAllHeroesAtOnce(SpecialSkills skill);                           // of a single skill or status: it strikes the party as a whole
bool AffectsAllHeroesAtOnce(ActorStatus status);

RelativePartySize PartySizesToRelative(int32_t partySize, int32_t enemyPartySize);

bool IsOffensive(SpellType spell);
bool IsArea(SpellType spell);

// Records number rarities alike. One that the program doesn't know counts as uncommon.
template<class ServerRarity>
constexpr RuneRarity ConvertFromServer(ServerRarity rarity) {
    return rarity >= ServerRarity() && rarity <= ServerRarity(RuneRarity::Deity) ? RuneRarity(rarity) : RuneRarity::Uncommon;
}
template<class ServerRarity>
constexpr ServerRarity ConvertToServer(RuneRarity rarity) { return ServerRarity(ConvertFromServer(rarity)); }

RuneRarity RuneStoneRarity(RuneStone stone);
Rarity ScrollRarity(ScrollType scroll);

// The names of runes and scrolls in the economy reports.
std::string CreateRuneCurrencyId(RuneSetStat set, RuneStat mainBonus, int32_t slot, RuneRarity rarity);
std::string CreateScrollCurrencyId(ScrollType scroll, Elements element);

}

#pragma once

#include "core/ordered_map.h"
#include "engine/foundation/enums.h"

#include <algorithm>
#include <concepts>
#include <cstdint>
#include <type_traits>
#include <vector>

// The arithmetic that battles and hero stats share. The server computes the same, so every rounding is part of the rules.
namespace Qor::Engine {

// Quotients rounded up and rounded down: b goes without rest into the sum, or the difference, in brackets.
template<std::integral A, std::integral B>
constexpr std::common_type_t<A, B> CeilDivide(A a, B b) {
    int64_t x = a, y = b;
    return std::common_type_t<A, B>((x + (y + -x % y) % y) / y);
}
template<std::integral A, std::integral B>
constexpr std::common_type_t<A, B> FloorDivide(A a, B b) {
    int64_t x = a, y = b;
    return std::common_type_t<A, B>((x - (y + x % y) % y) / y);
}

// Unlike std::clamp it takes bounds that have crossed: the lower one then counts first.
constexpr int32_t Clamp(int32_t value, int32_t low, int32_t high) { return value < low ? low : value > high ? high : value; }

// The nearest place in a list of so many; 0 in an empty one.
constexpr int32_t ClampIndex(int32_t index, size_t count) { return std::max(0, std::min(index, int32_t(count) - 1)); }

// What a list says at an index, and beyond its end the last entry: prices rise so, until they stay. An empty one says the default.
template<class T>
T AtOrLast(const std::vector<T>& list, int32_t index, T byDefault = {}) {
    return list.empty() ? byDefault : list[std::min(size_t(index), list.size() - 1)];
}

// Likewise, with the default beyond its end: lists that belong together may be of unequal length.
template<class T>
T AtOr(const std::vector<T>& list, size_t index, T byDefault) { return index < list.size() ? list[index] : byDefault; }

// A percentage of an amount, rounded up. The product may exceed 32 bits: bosses have much health.
constexpr int32_t CeilPercentage(int64_t amount, int64_t percentage) { return int32_t(CeilDivide(amount * percentage, 100)); }

// A value that grows evenly from minValue at level 1 to maxValue at maxLevel, rounded up.
int32_t CalculateLeveledValue(int32_t maxValue, int32_t minValue, int32_t level, int32_t maxLevel);

// --- damage ---

float GetEffectivenessMultiplier(AttackEffectiveness effectiveness);
int32_t GetDamage(int32_t strength, AttackEffectiveness effectiveness);     // halves go to the even neighbour

int32_t ApplyMonsterDefence(int32_t strength, int32_t defence, int32_t armorPenetration);  // 1 at least
struct ShieldedDamage {
    int32_t Damage;                                                         // what passes the shield
    int32_t NewShield;
};
ShieldedDamage ApplyMonsterShield(int32_t damage, int32_t shield, bool overflow);      // without overflow a shield takes the whole blow

// --- tables of the configuration, which give a percentage for a stat and lie on a line between two rows ---

// An amount healed by somebody with this recovery. Beyond the last row the last line goes on.
template<class RecData>
int32_t ApplyRec(int32_t rec, int32_t amount, const std::vector<RecData>& table, int32_t RecData::*percentages = &RecData::HealPct) {
    if (table.empty()) return amount;
    int64_t percentage = table[0].*percentages;
    if (table.size() > 1 && rec >= table[0].Rec) {
        size_t row = 0;
        while (row + 2 < table.size() && table[row + 1].Rec < rec) row++;
        auto& from = table[row];
        auto& to = table[row + 1];
        int64_t rise = to.*percentages - from.*percentages, width = std::max(1, to.Rec - from.Rec);
        percentage = from.*percentages + rise * (rec - from.Rec) / width;
    }
    return CeilPercentage(amount, percentage);
}
template<class RecData>
int32_t ApplyRecBetweenBattles(int32_t rec, int32_t amount, const std::vector<RecData>& table) {
    return ApplyRec(rec, amount, table, &RecData::HealPctBetweenRooms);
}

// The part of a blow that a hero with this defence takes.
template<class PlayerDefenceData>
float CalculateDefencePercentage(int32_t defence, const OrderedMap<int32_t, PlayerDefenceData>& table) {
    const PlayerDefenceData *below = nullptr, *above = nullptr;             // the nearest rows: at most this defence, and more
    for (auto& [key, row] : table) {
        if (key > defence) above = above && above->Defence < key ? above : &row;
        else below = below && below->Defence > key ? below : &row;
    }
    if (!below || !above) return below ? below->DamageTaken : above ? above->DamageTaken : 100;
    float rise = above->DamageTaken - below->DamageTaken, width = float(above->Defence - below->Defence);
    return below->DamageTaken + rise * float(defence - below->Defence) / width;
}
template<class PlayerDefenceData>
int32_t ApplyPlayerDefence(int32_t strength, int32_t defence, const OrderedMap<int32_t, PlayerDefenceData>& table,
                           int32_t armorPenetration) {
    if (defence >= 1) defence = CeilPercentage(defence, 100 - armorPenetration);
    return std::max(0, int32_t(float(strength) * (CalculateDefencePercentage(defence, table) / 100)));
}

}

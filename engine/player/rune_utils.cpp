/*
 * Sums up what runes add to a stat and does the arithmetic of shards. CalculateTrueStat joins the
 * base with the main, secondary and set bonuses; for each of these an overload taking the base
 * turns the raw sum of another overload into points. The rune functions keep no state, and empty
 * places in the list are skipped. Shard amounts are checked in their constructor, which the
 * operators go through as well.
 */
#include "engine/config/rune_data.h"
#include "engine/player/rune.h"

#include <algorithm>

namespace Qor::Engine {

namespace RuneUtils {

// The fraction is cut off: 15 percent of 50 is 7. Main and secondary bonuses are cut separately,
// so 15 percent in each gives 14 and not 15.
static int32_t PercentageOf(int32_t base, int32_t percentage) { return int32_t(float(base) * (float(percentage) / 100)); }

// A stat without a base takes percentages as plain points, and nothing from absolute bonuses.
static int32_t Points(int32_t base, RuneStat stat, auto sumOfType) {
    int32_t percentage = sumOfType(RuneType::Percentage);
    // With a base of 1000, an absolute sum of 50 and 10 percent, this gives 50 + 100 = 150; a stat
    // without a base gets just 10.
    return RuneStatHasBase(stat) ? sumOfType(RuneType::Absolute) + PercentageOf(base, percentage) : percentage;
}

int32_t CalculateTrueStat(RuneList runes, RuneStat stat, int32_t base) {
    auto set = RuneStatToSetStat(stat);
    // Unknown must not be looked up, as it would match a rune that carries it. All three bonuses
    // start from the plain base, so they do not multiply each other.
    int32_t setBonus = set == RuneSetStat::Unknown ? 0 : GetRuneSetBonus(base, runes, set);
    return base + GetRuneMainBonus(base, runes, stat) + GetRuneSecondaryBonus(base, runes, stat) + setBonus;
}

int32_t GetRuneMainBonus(int32_t base, RuneList runes, RuneStat stat) {
    return Points(base, stat, [&](RuneType type) { return GetRuneMainBonus(runes, stat, type); });
}

int32_t GetRuneSecondaryBonus(int32_t base, RuneList runes, RuneStat stat) {
    return Points(base, stat, [&](RuneType type) { return GetRuneSecondaryBonus(runes, stat, type); });
}

int32_t GetRuneMainBonus(RuneList runes, RuneStat stat, RuneType type) {
    int32_t sum = 0;
    for (auto& rune : runes)
        if (rune && rune->MainBonusStat == stat && rune->MainBonusType() == type) sum += rune->MainBonusValue();
    return sum;
}

int32_t GetRuneSecondaryBonus(RuneList runes, RuneStat stat, RuneType type) {
    int32_t sum = 0;
    for (auto& rune : runes)
        for (int32_t i = 0; rune && i < int32_t(rune->SecondaryBonuses.size()); i++)
            if (rune->SecondaryBonuses[size_t(i)].Stat == stat && rune->SecondaryBonusType(i) == type) sum += rune->SecondaryBonusValue(i);
    return sum;
}

// The first rune found with this set stat speaks for the set: it supplies both the number of runes
// required and the bonus. The bonus counts once, however many runes exceed that number.
int32_t GetRuneSetBonus(RuneList runes, RuneSetStat set) {
    auto rune = std::ranges::find_if(runes, [&](auto& rune) { return rune && rune->RuneSetStat == set; });
    return rune != runes.end() && IsRuneSetActive(runes, **rune) ? int32_t((*rune)->RuneSet().Bonus) : 0;
}

int32_t GetRuneSetBonus(int32_t base, RuneList runes, RuneSetStat set) {
    int32_t bonus = GetRuneSetBonus(runes, set);
    return RuneSetStatHasBase(set) ? PercentageOf(base, bonus) : bonus;
}

// Needs a bonus of at least one whole point, while the overload with a rune looks at the count
// alone.
bool IsRuneSetActive(RuneList runes, RuneSetStat set) { return GetRuneSetBonus(runes, set) > 0; }

int32_t RuneSetValidRuneCount(RuneList runes, const Rune& rune) {
    return int32_t(std::ranges::count_if(runes, [&](auto& other) { return other && other->RuneSetStat == rune.RuneSetStat; }));
}

bool IsRuneSetActive(RuneList runes, const Rune& rune) { return RuneSetValidRuneCount(runes, rune) >= rune.RuneSet().RunesRequired; }

// The cast carries the number over, so both enums must keep the same numbers from Health to Leech.
RuneSetStat RuneStatToSetStat(RuneStat stat) {
    return stat >= RuneStat::Health && stat <= RuneStat::Leech ? RuneSetStat(stat) : RuneSetStat::Unknown;
}

}

// --- shards ---

RuneShards::RuneShards(int32_t runeShards, int32_t soulShards) : RuneShardCount(runeShards), SoulShardCount(soulShards) {
    if (runeShards < 0 || soulShards < 0)
        throw std::logic_error(Format("negative amount of runeshards: {0} runes / {1} souls", runeShards, soulShards));
}

// None gives an empty amount whatever the count. A negative count of runes or souls is refused by
// the constructor this one delegates to.
RuneShards::RuneShards(RuneShardType type, int32_t count)
    : RuneShards(type == RuneShardType::Rune ? count : 0, type == RuneShardType::Soul ? count : 0) {
    if (type != RuneShardType::None && count > 0 && TotalCount() == 0)
        throw std::logic_error(Format("trying to create shards of unsupported rune type {0}", type));
}

// Both kinds must suffice by themselves: 5 runes and no souls do not contain 1 rune and 1 soul.
bool RuneShards::Contains(const RuneShards& other) const {
    return RuneShardCount >= other.RuneShardCount && SoulShardCount >= other.SoulShardCount;
}

RuneShards operator+(const RuneShards& a, const RuneShards& b) {
    return {a.RuneShardCount + b.RuneShardCount, a.SoulShardCount + b.SoulShardCount};
}
// Throws when either kind would fall below zero, so ask Contains first.
RuneShards operator-(const RuneShards& a, const RuneShards& b) {
    return {a.RuneShardCount - b.RuneShardCount, a.SoulShardCount - b.SoulShardCount};
}

}

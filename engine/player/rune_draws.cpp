/*
 * Makes new runes and draws everything about them that is left to chance. Each draw takes noise
 * under the rune's id and a name of its own; those for secondary bonuses and their selection also
 * go under the change counter, so they differ from one change to the next. Generate moves the
 * counter on after its draws, while the public draw, boost and upgrade methods leave it to the
 * caller.
 */
#include "engine/player/rune.h"

#include "engine/config/chest_data.h"
#include "engine/config/config.h"
#include "engine/config/rune_data.h"
#include "engine/game/metagame.h"
#include "engine/player/hero.h"
#include "engine/player/player.h"

namespace Qor::Engine {

// The id comes first because all later draws hang on the noise that SetId derives from it.
Rune::Rune(Engine::Metagame& metagame) : metagame(metagame), conf(metagame.Conf) { SetId(metagame.Player.CreateNewRuneId()); }

Rune::Rune(Engine::Metagame& metagame, RuneCraftType craft, Engine::RuneSetStat set) : Rune(metagame) {
    Generate(RandomRarity(craft), RuneQuality::Normal, set, {});
}

Rune::Rune(Engine::Metagame& metagame, RuneRarity rarity, RuneQuality quality, Engine::RuneSetStat set,
           std::optional<RuneStat> mainBonusStat)
    : Rune(metagame) {
    Generate(rarity, quality, set, mainBonusStat);
}

// The order matters: the slot selects the list of main stats, and the quality decides both the
// number of secondary bonuses and their ranges.
void Rune::Generate(RuneRarity rarity, RuneQuality quality, Engine::RuneSetStat set, std::optional<RuneStat> mainBonusStat) {
    Rarity = rarity;
    Quality = quality;
    RuneSetStat = set;
    Slot = noise["slot"].Between(0, Hero::RuneSlots);
    MainBonusStat = mainBonusStat ? *mainBonusStat : RandomMainBonusStat();
    RuneData();                                                             // fails here for a stat without runes
    // The rune is still at level 1 without bonuses, so it gets the initial number of them and no
    // stat is excluded.
    SecondaryBonuses = RandomSecondaryBonuses();
    // The first bonuses were drawn under counter 0, and the next change draws under 1.
    SetRunningId(runningId + 1);
}

RuneRarity Rune::GetRandomRarity(const LootChanceData& loot, const QorNoise& noise) {
    const int32_t chances[] = {int32_t(loot.CommonRuneChance), int32_t(loot.UncommonRuneChance),  int32_t(loot.RareRuneChance),
                               int32_t(loot.EpicRuneChance),   int32_t(loot.LegendaryRuneChance), int32_t(loot.UniqueRuneChance)};
    int32_t bucket = noise.GetBucket(100, chances);
    // Buckets count from 0 and rarities from 1, so bucket 2 is Rare. A draw that lands in none of
    // the six buckets gives Uncommon.
    return bucket < int32_t(std::size(chances)) ? RuneRarity(bucket + 1) : RuneRarity::Uncommon;
}

RuneRarity Rune::RandomRarity(RuneCraftType craft) const {
    return RuneRarity(noise["rarity"].GetBucket(100, RuneCraftChances(conf, craft)) + 1);
}

// The counter plays no part in this draw, so it depends on the rune's id and slot but not on
// earlier changes.
RuneStat Rune::RandomMainBonusStat() const {
    static constexpr std::array bySlot = {&RuneGlobalData::MainBonusesSlot1, &RuneGlobalData::MainBonusesSlot2,
                                          &RuneGlobalData::MainBonusesSlot3, &RuneGlobalData::MainBonusesSlot4,
                                          &RuneGlobalData::MainBonusesSlot5};
    if (Slot < 0 || Slot >= int32_t(bySlot.size())) throw std::invalid_argument(Format("Rune {0} has invalid slot {1}, wtf!?", id, Slot));
    return noise["mainbonusstat"].PickOne((*conf.runeGlobals).*bySlot[size_t(Slot)]);
}

// --- secondary bonuses ---

std::vector<SecondaryRuneBonus> Rune::RandomSecondaryBonuses() const {
    std::vector<SecondaryRuneBonus> bonuses;
    for (int32_t i = 0; i < SecondaryBonusCount(Level); i++) {
        std::vector<RuneStat> excluded;
        if (size_t(i) < SecondaryBonuses.size()) excluded.push_back(SecondaryBonuses[size_t(i)].Stat);
        // The bonuses drawn so far are passed along, so that later positions avoid their stats.
        bonuses.push_back(RandomSecondaryBonus(i, bonuses, excluded));
    }
    return bonuses;
}

// A stat comes once only among the bonuses of one type.
SecondaryRuneBonus Rune::RandomSecondaryBonus(int32_t index, const std::vector<SecondaryRuneBonus>& previous,
                                              const std::vector<RuneStat>& excluded) const {
    static constexpr std::array byIndex = {&RuneGlobalData::SecondaryBonuses1, &RuneGlobalData::SecondaryBonuses2,
                                           &RuneGlobalData::SecondaryBonuses3, &RuneGlobalData::SecondaryBonuses4};
    auto type = SecondaryBonusType(index);
    // A copy, since stats are struck from it and the configuration must stay whole.
    auto candidates = (*conf.runeGlobals).*byIndex.at(size_t(index));
    // Positions in previous must match those on the rune, as the type is looked up by position. An
    // equal stat of another type stays a candidate.
    for (int32_t i = 0; i < int32_t(previous.size()); i++)
        if (SecondaryBonusType(i) == type) std::erase(candidates, previous[size_t(i)].Stat);
    for (auto stat : excluded) std::erase(candidates, stat);

    auto draw = noise[runningId][index];
    SecondaryRuneBonus bonus;
    bonus.Stat = draw["secbonusstat"].PickOne(candidates);
    // Bucket 0 is rank 1. The limit also catches a draw past the last bucket, which would
    // otherwise give a rank too high.
    bonus.HiddenRank = std::min(draw["secbonushiddenrank"].GetBucket(100, conf.runeGlobals->HiddenRankChances) + 1, MaxHiddenRank);
    // Stat and rank have to be settled by now, since together with the type they select the range.
    bonus.BaseValue = RandomSecondaryBonusValue(index, bonus.Stat, type, bonus.HiddenRank);
    return bonus;
}

int32_t Rune::RandomSecondaryBonusValue(int32_t index, RuneStat stat, RuneType type, int32_t hiddenRank) const {
    auto [min, max] = GetRuneSecondaryBonusRange(conf, stat, type, Quality, hiddenRank);
    // The upper bound of Between is left out, hence the 1: a range of 4 to 6 asks for Between(4,
    // 7).
    return noise[runningId][index]["secbonusvalue"].Between(min, max + 1);
}

RuneBonusRange Rune::RuneSecondaryBonusValueRange(int32_t index) const {
    // The lookup below would quietly take the Poor range for an unknown quality, so it is refused
    // here.
    if (Quality < RuneQuality::Poor || Quality > RuneQuality::Masterwork)
        throw std::out_of_range(Format("Rune {0} has invalid quality {1}, wtf!?", id, Quality));
    auto& bonus = SecondaryBonuses.at(size_t(index));
    return GetRuneSecondaryBonusRange(conf, bonus.Stat, SecondaryBonusType(index), Quality, bonus.HiddenRank);
}

// One of the four bonuses that qualifies. They are tried in a drawn order, each draw from the same noise.
static int32_t SelectSecondaryBonus(const QorNoise& noise, auto qualifies) {
    // All four positions are candidates, so the rune needs all four bonuses: trying a missing one
    // throws in the callers' checks.
    std::vector<int32_t> left = {0, 1, 2, 3};
    while (!left.empty()) {
        auto tried = left.begin() + noise.Below(int32_t(left.size()));
        if (qualifies(*tried)) return *tried;
        // A position that fails is not tried again, so the loop ends after four tries at most. If
        // 2 fails first, the next draw is among 0, 1 and 3.
        left.erase(tried);
    }
    return -1;
}

int32_t Rune::SelectSecondaryBonusToBoost() const {
    return SelectSecondaryBonus(noise[runningId]["select_secondary"], [&](int32_t index) {
        return SecondaryBonuses.at(size_t(index)).BaseValue < RuneSecondaryBonusValueRange(index).Max;
    });
}

void Rune::BoostSecondaryBonus(int32_t index) {
    auto& value = SecondaryBonuses.at(size_t(index)).BaseValue;
    // Adds a tenth, rounded down, but at least 1: 30 becomes 33, and 5 becomes 6, as 55 / 10 is
    // still 5.
    int32_t boosted = std::max(value * 11 / 10, value + 1);
    // The limit is that of the bonus's present rank, so 30 with a highest value of 32 stops at 32.
    value = std::min(boosted, RuneSecondaryBonusValueRange(index).Max);
}

int32_t Rune::SelectSecondaryBonusToUpgrade() const {
    // Uses the same noise name as the boost, so under one counter both try the positions in the
    // same order and differ only in what qualifies.
    return SelectSecondaryBonus(noise[runningId]["select_secondary"], [&](int32_t index) {
        return SecondaryBonuses.at(size_t(index)).HiddenRank < MaxHiddenRank;
    });
}

// Expects an index from SelectSecondaryBonusToUpgrade, whose rank is still below the highest. Rank
// 1 becomes max(5, 2) = 5. BaseValue is not drawn again, but later boosts are limited by the range
// of the new rank.
void Rune::UpgradeSecondaryBonus(int32_t index) {
    auto& rank = SecondaryBonuses.at(size_t(index)).HiddenRank;
    rank = std::max(MaxHiddenRank, rank + 1);                               // the highest at once
}

}

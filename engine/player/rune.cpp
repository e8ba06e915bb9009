/*
 * Turns a stored rune state into a live rune and answers what the configuration says of it. Two
 * steps lead to most answers: the rune's own fields (main stat, rarity, quality, slot, set) pick a
 * configuration row, then the level picks an entry in it. Nothing is cached, so a changed field
 * shows in the next answer. The free functions at the end do the same for callers who have only
 * the configuration.
 */
#include "engine/player/rune.h"

#include "engine/config/config.h"
#include "engine/config/rune_data.h"
#include "engine/foundation/arithmetic.h"
#include "engine/foundation/unit_flags.h"
#include "engine/game/metagame.h"
#include "engine/player/hero.h"
#include "protocol/game.h"

namespace Qor::Engine {

// The stored form has room for more than a rune may have. What lies beyond is cut off, since the rune could not be stored again.
Rune::Rune(Engine::Metagame& metagame, const Pb::Game::RuneState& state, const Hero* equippedHero, bool isNew)
    : IsNew(isNew), Rarity(ConvertFromServer(state.Rarity)), Quality(RuneQuality(state.Quality)),
      Slot(std::min(state.Slot, Hero::RuneSlots - 1)), Level(std::min(state.Level, MaxLevel)), MainBonusStat(RuneStat(state.MainBonusStat)),
      RuneSetStat(Engine::RuneSetStat(state.SetId)), Modifications(std::min(state.Modifications, MaxModifications)), metagame(metagame),
      conf(metagame.Conf) {
    SetId(RuneId(state.Id.Get()));
    // SetRunningId turns 255 into 0, so a stored counter of 255 comes back as 0.
    SetRunningId(state.RunningId);
    SetEquippedHero(equippedHero);
    for (auto& bonus : state.SecondaryBonuses)
        SecondaryBonuses.push_back({RuneStat(bonus->BonusStat), bonus->Value, std::min(bonus->HiddenRank, MaxHiddenRank)});
    RuneData();                                                             // fails here without its rows, not in the midst of a battle
    RuneRarityGlobals();
    RuneSet();
}

// The noise is derived from the player's noise by id, so both have to change together. The change
// counter is left as it is.
void Rune::SetId(const RuneId& id) {
    this->id = id;
    noise = metagame.NewPlayerNoise()[id];
}

// Only the hero's id is kept, so the rune holds no pointer to the hero.
void Rune::SetEquippedHero(const Hero* hero) { equippedHeroId = hero ? hero->Id : HeroId(); }

const RuneData& Rune::RuneData() const { return conf.runes.At(MainBonusStat); }
std::string Rune::Name() const { return RuneData().Name(); }
const RuneSetData& Rune::RuneSet() const { return conf.runeSets.At(RuneSetStat); }
const RuneGlobalRarityData& Rune::RuneRarityGlobals() const { return conf.runeRarityGlobals.At(Rarity); }
const RuneGlobalQualityData& Rune::RuneQualityGlobals() const { return conf.runeQualityGlobals.At(Quality); }

int32_t Rune::MainBonusLevelValue(int32_t level) const { return GetRuneMainBonus(conf, MainBonusStat, MainBonusType(), Rarity, level); }
// The slot alone decides the type of the main bonus. A slot beyond the configured list throws.
RuneType Rune::MainBonusType() const { return conf.runeGlobals->MainBonusTypes.at(size_t(Slot)); }
RuneType Rune::SecondaryBonusType(int32_t index) const { return conf.runeGlobals->SecondaryBonusTypes.at(size_t(index)); }

int32_t Rune::SecondaryBonusValue(int32_t index) const {
    // The rarity's percentage is applied at reading and BaseValue stays as drawn. A bonus adds at
    // least 1, however small the percentage makes it.
    return std::max(1, CeilPercentage(SecondaryBonuses.at(size_t(index)).BaseValue, RuneRarityGlobals().SecondaryBonusValueModifier));
}

int32_t Rune::SecondaryBonusCount(int32_t level) const {
    if (level < 1) throw std::out_of_range("A rune's level is at least 1.");
    auto& quality = RuneQualityGlobals();
    // Level 1 has its own count, since its index would be -1. After that two levels share an
    // entry: 2 and 3 read entry 0, 4 and 5 entry 1, 6 and 7 entry 2, and from 8 on entry 3.
    return level == 1 ? quality.InitialSecondaryBonuses : quality.SecondaryBonusCounts.at(size_t(std::min(level / 2 - 1, 3)));
}

// Levels count from 1 and lists from 0. Level 0 wraps to a huge index, so at() throws for it as it
// does for a level past the end.
template<class T>
static T AtLevel(const std::vector<T>& values, int32_t level) { return values.at(size_t(level - 1)); }

int32_t Rune::UpgradeSuccessRate() const { return AtLevel(RuneRarityGlobals().UpgradeSuccessRates, Level); }
RuneShardType Rune::UpgradeShardType() const { return AtLevel(RuneRarityGlobals().UpgradeShardTypes, Level); }
int32_t Rune::UpgradeShardRequirement() const {
    // A level that takes no shards costs 0, and its requirement entry is not read.
    return UpgradeShardType() == RuneShardType::None ? 0 : AtLevel(RuneRarityGlobals().UpgradeShardRequirements, Level);
}
int32_t Rune::UpgradeGoldRequirement() const { return AtLevel(RuneRarityGlobals().UpgradeGoldRequirements, Level); }
float Rune::SecondaryBonusChance() const { return float(AtLevel(RuneRarityGlobals().SecondaryBonusChances, Level)); }
// Here the position in the list is the quality, not the level: Poor reads the first entry.
int32_t Rune::ModificationGoldCost() const { return AtLevel(RuneRarityGlobals().ModificationCosts, int32_t(Quality)); }

std::string Rune::ToString() const {
    return Format("[Rune: Id={0}, Name={1}, Stat={2}, Bonus={3}]", id, Name(), MainBonusStat, MainBonusValue());
}

int32_t GetRuneMainBonus(const QorConfig& conf, RuneStat stat, RuneType type, RuneRarity rarity, int32_t level) {
    static constexpr std::array byRarity = {&RuneMainBonusData::Star1, &RuneMainBonusData::Star2, &RuneMainBonusData::Star3,
                                            &RuneMainBonusData::Star4, &RuneMainBonusData::Star5, &RuneMainBonusData::Star6};
    // The row is looked up before the rarity is checked, so a missing row fails even where the
    // answer would be -1.
    auto& row = conf.runeMainBonuses.At(RuneMainBonusDataId(Format("{0}{1}", stat, type)));
    if (rarity < RuneRarity::Common || rarity > RuneRarity::Deity) return -1;
    return AtLevel(row.*byRarity[size_t(rarity) - 1], level);
}

RuneBonusRange GetRuneSecondaryBonusRange(const QorConfig& conf, RuneStat stat, RuneType type, RuneQuality quality, int32_t hiddenRank) {
    static constexpr std::array byQuality = {&RuneSecondaryBonusData::Poor, &RuneSecondaryBonusData::Normal, &RuneSecondaryBonusData::Good,
                                             &RuneSecondaryBonusData::Superior, &RuneSecondaryBonusData::Excellent,
                                             &RuneSecondaryBonusData::Masterwork};
    auto& row = conf.runeSecondaryBonuses.At(RuneSecondaryBonusDataId(Format("{0}{1}{2}", stat, type, hiddenRank)));
    bool known = quality >= RuneQuality::Poor && quality <= RuneQuality::Masterwork;
    // An unknown quality falls back to the Poor column, where the main bonus answers -1. Callers
    // who need an error must check the quality first, as RuneSecondaryBonusValueRange does.
    auto& range = row.*byQuality[known ? size_t(quality) - 1 : 0];
    return {range.at(0), range.at(1)};
}

// Any craft other than Mid and High gets the low chances. The result refers into the configuration
// and is not a copy.
const std::vector<int32_t>& RuneCraftChances(const QorConfig& conf, RuneCraftType craft) {
    if (craft == RuneCraftType::Mid) return conf.runeGlobals->MidCraftChances;
    if (craft == RuneCraftType::High) return conf.runeGlobals->HighCraftChances;
    return conf.runeGlobals->LowCraftChances;
}

}

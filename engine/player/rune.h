#pragma once

#include "engine/foundation/enums.h"
#include "engine/foundation/ids.h"
#include "engine/foundation/noise.h"
#include "engine/fwd.h"

#include <map>
#include <memory>
#include <optional>
#include <span>
#include <string>
#include <vector>

namespace Qor::Engine {

class Rune;

// A secondary bonus of a rune. What it adds grows with the rune's rarity.
struct SecondaryRuneBonus {
    RuneStat Stat = RuneStat::Unknown;
    int32_t BaseValue = 0;                                                  // as drawn
    int32_t HiddenRank = 1;                                                 // selects the range it was drawn from
};

// A rune. Every change draws its noise under the rune's id and change counter, so that the server can repeat it.
class Rune {
public:
    static constexpr int32_t MaxLevel = 10;

    Rune(Metagame& metagame, const Pb::Game::RuneState& state, Hero* equippedHero, bool isNew);
    Rune(Metagame& metagame, RuneCraftType craft, Engine::RuneSetStat set);                                     // crafted
    Rune(Metagame& metagame, RuneRarity rarity, RuneQuality quality, Engine::RuneSetStat set);                  // a reward
    Rune(Metagame& metagame, RuneRarity rarity, RuneQuality quality, Engine::RuneSetStat set, RuneStat stat);   // from a shop or a voucher

    bool IsNew = false;
    RuneRarity Rarity = RuneRarity::None;
    RuneQuality Quality = RuneQuality::InvalidQuality;
    int32_t Slot = 0;                                                       // the hero's rune slot that it fits, 0 to 4
    int32_t Level = 1;                                                      // to 10
    RuneStat MainBonusStat = RuneStat::Unknown;
    Engine::RuneSetStat RuneSetStat = Engine::RuneSetStat::Unknown;
    int32_t Modifications = 0;

    const RuneId& Id() const { return id; }
    void SetId(const RuneId& id);                                           // also starts its noise anew
    int32_t RunningId() const { return runningId; }                         // its change counter
    void SetRunningId(int32_t value) { runningId = value >= 255 ? 0 : value; }
    const HeroId& EquippedHeroId() const { return equippedHeroId; }         // empty when it is not equipped
    bool IsEquipped() const { return !equippedHeroId.IsEmpty(); }
    void SetEquippedHero(const Hero* hero);                                 // null to take it off

    const Engine::RuneData& RuneData() const;
    std::string Name() const;
    const RuneSetData& RuneSet() const;
    const RuneGlobalRarityData& RuneRarityGlobals() const;
    const RuneGlobalQualityData& RuneQualityGlobals() const;

    int32_t MainBonusValue() const { return MainBonusLevelValue(Level); }
    int32_t MainBonusLevelValue(int32_t level) const;
    RuneType MainBonusType() const;
    const std::vector<SecondaryRuneBonus>& SecondaryBonuses() const { return secondaryBonuses; }
    RuneType SecondaryBonusType(int32_t index) const;
    int32_t SecondaryBonusValue(int32_t index) const;                       // what the bonus adds

    int32_t UpgradeSuccessRate() const;                                     // per cent
    RuneShardType UpgradeShardType() const;
    int32_t UpgradeShardRequirement() const;
    int32_t UpgradeGoldRequirement() const;
    int32_t RemoveCost() const;
    float SecondaryBonusChance() const;
    RuneShardType DisenchantShardType() const;
    int32_t MinDisenchantShardGain() const;
    int32_t MaxDisenchantShardGain() const;
    int32_t DisenchantGoldGain() const;
    int32_t SymbolDrops() const;
    const std::vector<int32_t>& EssenceChances() const;
    const std::vector<int32_t>& EssenceDrops() const;
    bool CanUpgrade() const { return Level < MaxLevel; }
    int32_t ModificationGoldCost() const;

    // --- draws (rune_draws.cpp) ---
    static RuneRarity GetRandomRarity(std::span<const int32_t> chances, const QorNoise& noise);
    RuneRarity RandomRarity(RuneCraftType craft) const;
    RuneStat RandomMainBonusStat() const;
    void RandomSecondaryBonuses();
    void RandomSecondaryBonuses(const std::vector<RuneStat>& currentStats);
    std::optional<SecondaryRuneBonus> RandomSecondaryBonus(int32_t index, const std::vector<SecondaryRuneBonus>& previous,
                                                           const std::vector<RuneStat>& excluded = {}) const;
    int32_t RandomSecondaryBonusValue(int32_t index, RuneStat stat, RuneType type, int32_t hiddenRank) const;
    int32_t SecondaryBonusCount(int32_t level) const;
    std::pair<int32_t, int32_t> RuneSecondaryBonusValueRange(int32_t index) const;
    int32_t SelectSecondaryBonusToBoost() const;
    void BoostSecondaryBonus(int32_t index);
    int32_t SelectSecondaryBonusToUpgrade() const;
    void UpgradeSecondaryBonus(int32_t index);

    std::string ToString() const;
private:
    Metagame& metagame;
    const QorConfig& conf;
    RuneId id;
    int32_t runningId = 0;
    QorNoise noise;
    std::vector<SecondaryRuneBonus> secondaryBonuses;
    HeroId equippedHeroId;
};

// What the runes of a hero add to its stats. A hero keeps the set bonuses that were worked out until its runes change.
namespace RuneUtils {
using RuneList = std::span<const std::shared_ptr<Rune>>;                    // empty slots are skipped
using SetBonusCache = std::map<RuneSetStat, float>;

int32_t CalculateTrueStat(RuneList runes, RuneStat stat, int32_t base, SetBonusCache& cache);
int32_t GetRuneMainBonus(int32_t base, RuneList runes, RuneStat stat);
int32_t GetRuneSecondaryBonus(int32_t base, RuneList runes, RuneStat stat);
int32_t GetRuneMainBonus(RuneList runes, RuneStat stat, RuneType type);
int32_t GetRuneSecondaryBonus(RuneList runes, RuneStat stat, RuneType type);
int32_t GetRuneSetBonus(RuneList runes, RuneSetStat set, SetBonusCache& cache);
int32_t GetRuneSetBonus(int32_t base, RuneList runes, RuneSetStat set, SetBonusCache& cache);
bool IsRuneSetActive(RuneList runes, RuneSetStat set, SetBonusCache& cache);
int32_t RuneSetValidRuneCount(RuneList runes, const Rune& rune);
bool IsRuneSetActive(RuneList runes, const Rune& rune);
RuneSetStat RuneStatToSetStat(RuneStat stat);
bool RuneStatHasBase(RuneStat stat);
bool RuneSetStatHasBase(RuneSetStat set);
}

// Shards of both kinds as one price or gain.
class RuneShards {
public:
    RuneShards() = default;
    RuneShards(int32_t runeShards, int32_t soulShards);
    RuneShards(RuneShardType type, int32_t count);
    int32_t RuneShardCount = 0, SoulShardCount = 0;
    int32_t TotalCount() const { return RuneShardCount + SoulShardCount; }
    bool Contains(const RuneShards& other) const;
    friend RuneShards operator+(const RuneShards& a, const RuneShards& b);
    friend RuneShards operator-(const RuneShards& a, const RuneShards& b);
    bool operator==(const RuneShards&) const = default;
};

}

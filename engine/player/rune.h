#pragma once

#include "engine/foundation/enums.h"
#include "engine/foundation/ids.h"
#include "engine/foundation/noise.h"
#include "engine/fwd.h"

#include <memory>
#include <optional>
#include <span>
#include <string>
#include <vector>

namespace Qor::Engine {

// A secondary bonus of a rune. Its position on the rune decides its type, the rune's rarity what it adds.
struct SecondaryRuneBonus {
    RuneStat Stat = RuneStat::Unknown;
    int32_t BaseValue = 0;                                                  // as drawn, and boosted since
    int32_t HiddenRank = 1;                                                 // selects the range it was drawn from
    bool operator==(const SecondaryRuneBonus&) const = default;
};

struct RuneBonusRange {
    int32_t Min, Max;
};

// A rune. Every change draws its noise under the rune's id and change counter, so that the server can repeat it.
class Rune {
public:
    static constexpr int32_t MaxLevel = 10;
    static constexpr int32_t MaxHiddenRank = 5;
    static constexpr int32_t MaxModifications = 10;

    Rune(Engine::Metagame& metagame, const Pb::Game::RuneState& state, const Hero* equippedHero, bool isNew);
    Rune(Engine::Metagame& metagame, RuneCraftType craft, Engine::RuneSetStat set);            // crafted
    Rune(Engine::Metagame& metagame, RuneRarity rarity, RuneQuality quality, Engine::RuneSetStat set,
         std::optional<RuneStat> mainBonusStat = {});                       // won or bought; the stat is drawn unless it is given

    bool IsNew = true;                                                      // the player has not looked at it yet
    RuneRarity Rarity = RuneRarity::None;
    RuneQuality Quality = RuneQuality::InvalidQuality;
    int32_t Slot = 0;                                                       // the hero's rune slot that it fits, 0 to 4
    int32_t Level = 1;                                                      // to 10
    RuneStat MainBonusStat = RuneStat::Unknown;
    Engine::RuneSetStat RuneSetStat = Engine::RuneSetStat::Unknown;
    std::vector<SecondaryRuneBonus> SecondaryBonuses;                       // four at most
    int32_t Modifications = 0;                                              // bonus resets and upgrades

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
    RuneType SecondaryBonusType(int32_t index) const;
    int32_t SecondaryBonusValue(int32_t index) const;                       // what the bonus adds
    int32_t SecondaryBonusCount(int32_t level) const;                       // how many it has by then

    int32_t UpgradeSuccessRate() const;                                     // per cent
    RuneShardType UpgradeShardType() const;
    int32_t UpgradeShardRequirement() const;
    int32_t UpgradeGoldRequirement() const;
    float SecondaryBonusChance() const;
    bool CanUpgrade() const { return Level < MaxLevel; }
    int32_t ModificationGoldCost() const;
    std::string ToString() const;

    // --- draws (rune_draws.cpp) ---
    static RuneRarity GetRandomRarity(const LootChanceData& loot, const QorNoise& noise);
    RuneRarity RandomRarity(RuneCraftType craft) const;
    RuneStat RandomMainBonusStat() const;
    std::vector<SecondaryRuneBonus> RandomSecondaryBonuses() const;         // all anew, none with the stat that its position has now
    SecondaryRuneBonus RandomSecondaryBonus(int32_t index, const std::vector<SecondaryRuneBonus>& previous,
                                            const std::vector<RuneStat>& excluded = {}) const;
    int32_t RandomSecondaryBonusValue(int32_t index, RuneStat stat, RuneType type, int32_t hiddenRank) const;
    RuneBonusRange RuneSecondaryBonusValueRange(int32_t index) const;
    int32_t SelectSecondaryBonusToBoost() const;                            // -1 when all four are at their highest
    void BoostSecondaryBonus(int32_t index);
    int32_t SelectSecondaryBonusToUpgrade() const;                          // -1 when all four have the highest rank
    void UpgradeSecondaryBonus(int32_t index);
private:
    explicit Rune(Engine::Metagame& metagame);                              // the player's next one
    void Generate(RuneRarity rarity, RuneQuality quality, Engine::RuneSetStat set, std::optional<RuneStat> mainBonusStat);

    Engine::Metagame& metagame;
    const QorConfig& conf;
    RuneId id;
    int32_t runningId = 0;
    QorNoise noise{""};
    HeroId equippedHeroId;
};

// --- what the configuration says of runes ---

int32_t GetRuneMainBonus(const QorConfig& conf, RuneStat stat, RuneType type, RuneRarity rarity, int32_t level);       // -1 for no rarity
RuneBonusRange GetRuneSecondaryBonusRange(const QorConfig& conf, RuneStat stat, RuneType type, RuneQuality quality, int32_t hiddenRank);
const std::vector<int32_t>& RuneCraftChances(const QorConfig& conf, RuneCraftType craft);                              // by rarity

// What the runes of a hero add to its stats.
namespace RuneUtils {
using RuneList = std::span<const std::shared_ptr<Rune>>;                    // empty slots are skipped

int32_t CalculateTrueStat(RuneList runes, RuneStat stat, int32_t base);
int32_t GetRuneMainBonus(int32_t base, RuneList runes, RuneStat stat);
int32_t GetRuneSecondaryBonus(int32_t base, RuneList runes, RuneStat stat);
int32_t GetRuneMainBonus(RuneList runes, RuneStat stat, RuneType type);
int32_t GetRuneSecondaryBonus(RuneList runes, RuneStat stat, RuneType type);
int32_t GetRuneSetBonus(RuneList runes, RuneSetStat set);                   // once, however many complete sets there are
int32_t GetRuneSetBonus(int32_t base, RuneList runes, RuneSetStat set);
bool IsRuneSetActive(RuneList runes, RuneSetStat set);
int32_t RuneSetValidRuneCount(RuneList runes, const Rune& rune);
bool IsRuneSetActive(RuneList runes, const Rune& rune);

RuneSetStat RuneStatToSetStat(RuneStat stat);
constexpr bool RuneStatHasBase(RuneStat stat) { return stat < RuneStat::Piercing || stat > RuneStat::Leech; }
constexpr bool RuneSetStatHasBase(RuneSetStat set) { return RuneStatHasBase(RuneStat(set)); }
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

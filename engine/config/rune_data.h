/*
 * Holds the configuration of runes, items and scrolls as plain structs, each filled once from a
 * protocol row by its explicit constructor. Where a struct has ROW_FIELDS, that list declares its
 * members; values that need parsing, such as the stat of a set, stand outside it as ordinary
 * members. Display names are not stored but looked up by a key made from the row's id or stat. The
 * essence and symbol structs differ: they are built from a text and a count, not from a row.
 */
#pragma once

#include "engine/config/read.h"
#include "engine/foundation/localization.h"

#include <string>
#include <string_view>
#include <vector>

namespace Qor::Engine {

// How runes are rolled, crafted, tuned and upgraded.
struct RuneGlobalData {
    RuneGlobalData() = default;
    explicit RuneGlobalData(const Pb::Config::RuneGlobalData& row);
    // Slots and tiers are part of the field names, not an index: main bonuses run from slot 1 to
    // 5, secondary ones from 1 to 4, upgrade chances from 1 to 11. One more slot or tier therefore
    // needs a new field here and a new case wherever a field is picked by number.
    ROW_FIELDS((std::vector<RuneType>) MainBonusTypes, (std::vector<RuneType>) SecondaryBonusTypes,
        (std::vector<RuneStat>) MainBonusesSlot1, (std::vector<RuneStat>) MainBonusesSlot2, (std::vector<RuneStat>) MainBonusesSlot3,
        (std::vector<RuneStat>) MainBonusesSlot4, (std::vector<RuneStat>) MainBonusesSlot5, (std::vector<RuneStat>) SecondaryBonuses1,
        (std::vector<RuneStat>) SecondaryBonuses2, (std::vector<RuneStat>) SecondaryBonuses3, (std::vector<RuneStat>) SecondaryBonuses4,
        (std::vector<int32_t>) HiddenRankChances, (std::vector<int32_t>) LowCraftChances, (std::vector<int32_t>) MidCraftChances,
        (std::vector<int32_t>) HighCraftChances, (std::vector<int32_t>) LowCraftResources, (std::vector<int32_t>) MidCraftResources,
        (std::vector<int32_t>) HighCraftResources, (std::vector<int32_t>) TuneChargeChances, (std::vector<int32_t>) TuneChargeAmounts,
        (std::vector<int32_t>) BonusUpgradeChances1, (std::vector<int32_t>) BonusUpgradeChances2,
        (std::vector<int32_t>) BonusUpgradeChances3, (std::vector<int32_t>) BonusUpgradeChances4,
        (std::vector<int32_t>) BonusUpgradeChances5, (std::vector<int32_t>) BonusUpgradeChances6,
        (std::vector<int32_t>) BonusUpgradeChances7, (std::vector<int32_t>) BonusUpgradeChances8,
        (std::vector<int32_t>) BonusUpgradeChances9, (std::vector<int32_t>) BonusUpgradeChances10,
        (std::vector<int32_t>) BonusUpgradeChances11)
};

// What a rune of this rarity costs and gives; lists go by level.
struct RuneGlobalRarityData {
    RuneGlobalRarityData() = default;
    explicit RuneGlobalRarityData(const Pb::Config::RuneGlobalRarityData& row);
    // The lists are independent vectors, so check an index against the one being read and not
    // against a neighbour. The plain numbers, such as RemoveCost, hold for the rarity at any
    // level.
    ROW_FIELDS((RuneRarity) Id, (std::vector<int32_t>) UpgradeSuccessRates, (std::vector<RuneShardType>) UpgradeShardTypes,
        (std::vector<int32_t>) UpgradeShardRequirements, (std::vector<int32_t>) UpgradeGoldRequirements, (int32_t) RemoveCost,
        (std::vector<int32_t>) SecondaryBonusChances, (std::vector<int32_t>) MaxSecondaryBonusCounts, (RuneShardType) DisenchantShardType,
        (int32_t) MinDisenchantShardGain, (int32_t) MaxDisenchantShardGain, (int32_t) DisenchantGoldGain, (std::vector<int32_t>) TuneCosts,
        (std::vector<int32_t>) ModificationCosts, (int32_t) SecondaryBonusValueModifier)
};

// What a rune of this quality has and gives.
struct RuneGlobalQualityData {
    RuneGlobalQualityData() = default;
    explicit RuneGlobalQualityData(const Pb::Config::RuneGlobalQualityData& row);
    // Unlike the rarity row this one has no Id, so the quality it belongs to must be known from
    // where the row is kept.
    ROW_FIELDS((int32_t) InitialSecondaryBonuses, (std::vector<int32_t>) SecondaryBonusCounts, (int32_t) TuneMaxCharge,
        (int32_t) TuneChance, (std::vector<int32_t>) SymbolDrops, (std::vector<int32_t>) EssenceChances,
        (std::vector<int32_t>) EssenceDrops)
};

// The main bonus of a stat and type: a list of values by level for each rarity.
struct RuneMainBonusData {
    RuneMainBonusData() = default;
    explicit RuneMainBonusData(const Pb::Config::RuneMainBonusData& row);
    // Reading a value takes two steps: the rarity picks the field Star1 to Star6, then the level
    // picks the entry in it.
    ROW_FIELDS((RuneMainBonusDataId) Id, (std::vector<int32_t>) Star1, (std::vector<int32_t>) Star2, (std::vector<int32_t>) Star3,
        (std::vector<int32_t>) Star4, (std::vector<int32_t>) Star5, (std::vector<int32_t>) Star6)
};

// The range of a secondary bonus of a stat, type and hidden rank, for each quality.
struct RuneSecondaryBonusData {
    RuneSecondaryBonusData() = default;
    explicit RuneSecondaryBonusData(const Pb::Config::RuneSecondaryBonusData& row);
    // Each quality has a field of its own. A range is held as a vector, so its type does not
    // promise that both ends are there.
    ROW_FIELDS((RuneSecondaryBonusDataId) Id, (std::vector<int32_t>) Poor, (std::vector<int32_t>) Normal, (std::vector<int32_t>) Good,
        (std::vector<int32_t>) Superior, (std::vector<int32_t>) Excellent, (std::vector<int32_t>) Masterwork)
};

// A set of runes that gives a bonus when enough of them are worn.
struct RuneSetData {
    RuneSetData() = default;
    explicit RuneSetData(const Pb::Config::RuneSetData& row);
    // Essence types and counts are two lists, tied together only by position: the count at index 1
    // belongs to the type at index 1.
    ROW_FIELDS((std::vector<RuneEssence>) CraftingEssenceTypes, (std::vector<int32_t>) CraftingEssenceCounts, (int32_t) RunesRequired,
        (float) Bonus, (std::vector<float>) ColorValues, (std::vector<RuneEssence>) DismantleEssences)
    RuneSetStat Stat = RuneSetStat::Unknown;
    // The text is looked up on each call, not kept. A default-constructed set asks with Unknown as
    // its stat.
    std::string Name() const { return GetLocalization(Format("runeSet.{0}.name", Stat)); }
};

// Essences and symbols as parts of a product, named by texts such as essence_red and symbol_attack.
struct RuneEssenceData {
    // This constructor sets both members and there is no default one, so an essence part cannot
    // exist without a name and a count.
    RuneEssenceData(std::string_view text, int32_t count);
    RuneEssence Type = RuneEssence::Red;
    int32_t Count = 0;
};
struct RuneSymbolData {
    // Symbols share the enum of RuneSetData::Stat, so a symbol can be compared with a set
    // directly. The count is stored as given, zero and negative numbers included.
    RuneSymbolData(std::string_view text, int32_t count);
    RuneSetStat Type = RuneSetStat::Health;
    int32_t Count = 0;
};

// The rune of a main stat.
struct RuneData {
    RuneData() = default;
    explicit RuneData(const Pb::Config::RuneData& row);
    // This is a RuneStat, while a set has a RuneSetStat; the two are separate enums and their
    // values must not be mixed.
    RuneStat BonusStat = RuneStat::Unknown;
    std::string Name() const { return GetLocalization(Format("rune.{0}.name", BonusStat)); }
};

// An item used in battle.
struct ItemData {
    ItemData() = default;
    explicit ItemData(const Pb::Config::ItemData& row);
    // Elements is written with its namespace because the member has the same name as its type.
    // Materials are themselves items, given by id, and matched with MaterialCounts by position.
    ROW_FIELDS((ItemDataId) Id, (int32_t) AudioId, (Engine::Elements) Elements, (int32_t) Stars, (int32_t) MaxEquipStack, (ItemType) Type,
        (ActorStatus) ResetStatus, (ActorStatus) SetStatus, (int32_t) AtkBoost, (int32_t) DefBoost, (int32_t) RecBoost, (int32_t) Duration,
        (int32_t) HealAmount, (int32_t) TokenAmount, (std::vector<ItemDataId>) MaterialRequirements, (std::vector<int32_t>) MaterialCounts,
        (int32_t) CraftingCost, (int32_t) MazeReviveHeal, (int32_t) MazeReviveGuildPoints)
    std::string Name() const { return GetLocalization(Format("item.{0}.name", Id)); }
    // Name and description differ only in the end of the key, so a new item id needs both texts.
    std::string Description() const { return GetLocalization(Format("item.{0}.desc", Id)); }
};

// What a scroll is crafted from.
struct ScrollData {
    ScrollData() = default;
    explicit ScrollData(const Pb::Config::ScrollData& row);
    // The row is identified by its scroll type instead of an Id, and its materials are scroll
    // types too.
    ROW_FIELDS((ScrollType) Type, (std::vector<ScrollType>) MaterialRequirements, (std::vector<int32_t>) MaterialCounts,
        (int32_t) CraftingCost)
};

}

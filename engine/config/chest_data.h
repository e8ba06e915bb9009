/*
 * Holds the records for chests, for the pools behind their cards and for the loot of monsters. A
 * chest names its pools by id, so a reader goes from ChestData through the chestPools table of
 * QorConfig to a ChestPoolData. The records are filled from a protocol row by their explicit
 * constructors, and texts are looked up by a key made from the id.
 */
#pragma once

#include "engine/config/read.h"
#include "engine/foundation/localization.h"

#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace Qor::Engine {

// A kind of chest: how it opens and what may be in it. Chances are per cent.
struct ChestData {
    ChestData() = default;
    explicit ChestData(const Pb::Config::ChestData& row);
    // An entry gives the type in brackets and then the name of the field. The card minimums below
    // are worked out from the chance lists and GoldChance, so a change to those fields changes the
    // minimums too.
    ROW_FIELDS((ChestDataId) Id, (std::string) GraphicId, (std::string) IconId, (TutorialSlideDataId) PostOpenTutorialId,
        (ChestUnlockType) UnlockType, (int32_t) KeyCount, (int32_t) UnlockTime, (std::vector<int32_t>) CommonChances,
        (std::vector<int32_t>) CommonPoolChances, (std::vector<ChestPoolDataId>) CommonPools, (std::vector<int32_t>) RareChances,
        (std::vector<int32_t>) RarePoolChances, (std::vector<ChestPoolDataId>) RarePools, (std::vector<int32_t>) EpicChances,
        (std::vector<int32_t>) EpicPoolChances, (std::vector<ChestPoolDataId>) EpicPools, (std::vector<int32_t>) LegendaryChances,
        (std::vector<int32_t>) LegendaryPoolChances, (std::vector<ChestPoolDataId>) LegendaryPools, (int32_t) AdGoldPercentage,
        (ChestPoolDataId) AdPool, (int32_t) GoldChance, (int32_t) GoldMin, (int32_t) GoldMax, (int32_t) HonorChance, (int32_t) HonorMin,
        (int32_t) HonorMax, (int32_t) GemChance, (int32_t) GemMin, (int32_t) GemMax, (int32_t) PvpPointsChance, (int32_t) PvpPointsMin,
        (int32_t) PvpPointsMax, (std::vector<int32_t>) HonorSummonChances, (std::vector<int32_t>) RareSummonChances,
        (std::vector<ScrollType>) ScrollTypes, (std::vector<Elements>) ScrollElements)
    std::string Title() const { return GetLocalization(Format("chest.{0}.title", Id)); }
    // The key is made anew on each call: the id "wooden" would give "chest.wooden.description".
    // Chests spell the last part out, where areas and dungeons use "desc".
    std::string Description() const { return GetLocalization(Format("chest.{0}.description", Id)); }
    // cards that are certain
    int32_t CardMin() const;
    // Counts certain entries of RareSummonChances as well as those of RareChances, so a certain
    // rare summon is a rare card here.
    int32_t RareCardMin() const;
    int32_t EpicCardMin() const;
    int32_t LegendaryCardMin() const;
};

// What one card of a chest may turn out to be.
struct ChestPoolData {
    ChestPoolData() = default;
    explicit ChestPoolData(const Pb::Config::ChestPoolData& row);
    // HeroPieces stays outside this list because it needs its own parser; the constructor fills
    // it.
    ROW_FIELDS((ChestPoolDataId) Id, (int32_t) ItemChance, (std::vector<ItemDataId>) Items, (int32_t) RuneChance,
        (std::vector<int32_t>) RuneRarityRange, (std::vector<int32_t>) RuneRange, (std::vector<int32_t>) RuneQualityChances,
        (std::vector<RuneSetStat>) RuneSets, (int32_t) RuneEssenceChance, (std::vector<int32_t>) RuneEssenceRange,
        (int32_t) RuneShardChance, (std::vector<int32_t>) RuneShardRange, (int32_t) SoulShardChance, (std::vector<int32_t>) SoulShardRange,
        (int32_t) ScrollChance, (std::vector<int32_t>) ScrollTypeRange, (std::vector<int32_t>) ScrollRange, (int32_t) HonorSummonChance,
        (int32_t) RareSummonChance, (int32_t) HeroChance, (std::vector<HeroDataId>) Heroes, (int32_t) HeroPieceChance,
        (int32_t) LootTicketChance, (std::vector<int32_t>) LootTicketRange)
    std::vector<std::shared_ptr<const HeroPieceRewardData>> HeroPieces;
};

// What a defeated monster leaves.
struct LootChanceData {
    LootChanceData() = default;
    explicit LootChanceData(const Pb::Config::LootChanceData& row);
    // The first five chances tell what kind of loot falls, and the rest tell the rarity of a rune.
    // They are floats, unlike the whole numbers of the chests.
    ROW_FIELDS((LootChanceDataId) Id, (float) Nothing, (float) Rune, (float) Item, (float) Money, (float) Chest, (float) CommonRuneChance,
        (float) RareRuneChance, (float) EpicRuneChance, (float) LegendaryRuneChance, (float) UniqueRuneChance, (float) UncommonRuneChance)
    std::string ToString() const;
};

}

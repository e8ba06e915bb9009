/*
 * Turns configuration rows into chest and loot records and counts the cards that a chest is
 * certain to give. The constructors hand their row to ReadRow, and the pool parses its hero pieces
 * besides. The minimums share one helper, which counts the chances that stand at 100.
 */
#include "engine/config/chest_data.h"

#include "engine/config/reward_data.h"
#include "protocol/config.h"

namespace Qor::Engine {

ChestData::ChestData(const Pb::Config::ChestData& row) { ReadRow(row); }

// An entry counts when it is exactly 100, so {100, 50, 100} gives 2 and an empty list gives 0.
static int32_t Certain(const std::vector<int32_t>& chances) { return int32_t(std::count(chances.begin(), chances.end(), 100)); }

int32_t ChestData::LegendaryCardMin() const { return Certain(LegendaryChances); }
int32_t ChestData::EpicCardMin() const { return Certain(EpicChances); }
int32_t ChestData::RareCardMin() const { return Certain(RareChances) + Certain(RareSummonChances); }
// With CommonChances {100, 100, 40}, GoldChance 100, RareChances {100} and nothing else at 100,
// this is 2 + 1 + 1 = 4.
int32_t ChestData::CardMin() const {
    return Certain(CommonChances) + Certain({GoldChance}) + RareCardMin() + EpicCardMin() + LegendaryCardMin();
}

// HeroPieces is not in the pool's ROW_FIELDS list, so it is parsed here and not left to ReadRow.
ChestPoolData::ChestPoolData(const Pb::Config::ChestPoolData& row) : HeroPieces(ParseHeroPieceRewards(row.HeroPieces, true)) {
    ReadRow(row);
}

LootChanceData::LootChanceData(const Pb::Config::LootChanceData& row) { ReadRow(row); }

std::string LootChanceData::ToString() const {
    // These run from common to unique. The field list has another order, with uncommon last, so
    // don't copy the order from there.
    auto runes = Format("{0},{1},{2},{3},{4},{5}", CommonRuneChance, UncommonRuneChance, RareRuneChance, EpicRuneChance,
                        LegendaryRuneChance, UniqueRuneChance);
    return Format("[LootChanceData: Nothing = {0}, Rune = {1}, Item = {2}, Money = {3}, Chest = {4}, RuneChances = {5}]", Nothing, Rune,
                  Item, Money, Chest, runes);
}

}

/*
 * Turns protocol rows for runes, items and scrolls into engine structs, and the text names of
 * product parts into enum values. Most constructors only pass their row to ReadRow, while
 * RuneSetData and RuneData parse a stat from the text in the row's Id. RuneEssenceData and
 * RuneSymbolData are built from a name and a count instead; the name is looked up in a fixed
 * table, and one that the table lacks is logged and replaced by a default.
 */
#include "engine/config/rune_data.h"

#include "core/log.h"
#include "protocol/config.h"

namespace Qor::Engine {

RuneGlobalData::RuneGlobalData(const Pb::Config::RuneGlobalData& row) { ReadRow(row); }
RuneGlobalRarityData::RuneGlobalRarityData(const Pb::Config::RuneGlobalRarityData& row) { ReadRow(row); }
RuneGlobalQualityData::RuneGlobalQualityData(const Pb::Config::RuneGlobalQualityData& row) { ReadRow(row); }
RuneMainBonusData::RuneMainBonusData(const Pb::Config::RuneMainBonusData& row) { ReadRow(row); }
RuneSecondaryBonusData::RuneSecondaryBonusData(const Pb::Config::RuneSecondaryBonusData& row) { ReadRow(row); }
// Stat is set apart from ReadRow because the row holds it as text under the name Id.
RuneSetData::RuneSetData(const Pb::Config::RuneSetData& row) : Stat(ParseEnum<RuneSetStat>(row.Id.Get())) { ReadRow(row); }
RuneData::RuneData(const Pb::Config::RuneData& row) : BonusStat(ParseEnum<RuneStat>(row.Id.Get())) {}
ItemData::ItemData(const Pb::Config::ItemData& row) { ReadRow(row); }
ScrollData::ScrollData(const Pb::Config::ScrollData& row) { ReadRow(row); }

// --- parts of products ---

static RuneEssence EssenceOf(std::string_view text) {
    // The comparison is exact, so case and blanks count.
    static constexpr std::pair<std::string_view, RuneEssence> essences[] = {
        {"essence_red", RuneEssence::Red},     {"essence_blue", RuneEssence::Blue},   {"essence_white", RuneEssence::White},
        {"essence_green", RuneEssence::Green}, {"essence_black", RuneEssence::Black},
    };
    for (auto& [name, essence] : essences)
        if (text == name) return essence;
    // An unknown name does not stop the caller: the part keeps its count but passes as red.
    ShopLog.Warning("Invalid rune essence type {0}", text);
    return RuneEssence::Red;
}

static RuneSetStat SymbolOf(std::string_view text) {
    static constexpr std::pair<std::string_view, RuneSetStat> symbols[] = {
        {"symbol_health", RuneSetStat::Health},
        {"symbol_attack", RuneSetStat::Attack},
        {"symbol_defence", RuneSetStat::Defence},
        {"symbol_recovery", RuneSetStat::Recovery},
        {"symbol_piercing", RuneSetStat::Piercing},
        {"symbol_critchance", RuneSetStat::CriticalChance},
        {"symbol_critdamage", RuneSetStat::CriticalDamage},
        {"symbol_dodge", RuneSetStat::Dodge},
        {"symbol_accuracy", RuneSetStat::Accuracy},
        {"symbol_reflect", RuneSetStat::Reflect},
        {"symbol_destroy", RuneSetStat::Destroy},
        {"symbol_leech", RuneSetStat::Leech},
    };
    for (auto& [name, stat] : symbols)
        if (text == name) return stat;
    // As with essences, an unknown name gives a valid value, here Health, and only the log tells
    // the two apart.
    ShopLog.Warning("Invalid rune stat type {0}", text);
    return RuneSetStat::Health;
}

RuneEssenceData::RuneEssenceData(std::string_view text, int32_t count) : Type(EssenceOf(text)), Count(count) {}
RuneSymbolData::RuneSymbolData(std::string_view text, int32_t count) : Type(SymbolOf(text)), Count(count) {}

}

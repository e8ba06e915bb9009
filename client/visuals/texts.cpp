/*
 * Builds texts for display: durations, names, prices and ability descriptions. Colours are written
 * into the text as tags, and no function keeps state between calls.
 */
#include "client/visuals/texts.h"

#include "core/format.h"
#include "core/plain_text.h"
#include "engine/config/ability_data.h"
#include "engine/foundation/arithmetic.h"

namespace Qor::Client {

using namespace Engine;

std::string FormatToTime(const ILocalization& texts, int32_t seconds, bool showSeconds, bool longDescription, Str::TimeFormat format) {
    std::string text;
    Str::AppendFormatToTime(text, texts, seconds, showSeconds, longDescription, format);
    // starts_with yields 0 or 1, so exactly one leading blank is dropped, and an empty text stays
    // empty.
    return text.substr(text.starts_with(' '));                              // less than a minute begins with a blank
}

std::string ShownName(std::string_view written, bool isBetaPlayer) {
    // The name goes through AsPlainText before the colour tag is put round it, so the tag itself
    // stays out of that step.
    auto name = AsPlainText(written);
    return isBetaPlayer ? Format("<color=yellow>{0}</color>", name) : name;
}

std::string InAmountColor(bool isEnough, std::string_view text) {
    return Format("<color={0}>{1}</color>", isEnough ? "#b8efac" : "#ff9f93", text);
}

std::string PriceText(int64_t price, int64_t owned) {
    auto text = Format("{0}", price);
    // A price equal to what is owned counts as affordable and stays uncoloured.
    return owned < price ? InAmountColor(false, text) : text;
}

std::string FormatAbilityDescription(const Metagame&, const AbilityData& ability, int32_t level, const std::string& cooldown) {
    auto at = [&](int32_t max, int32_t min) { return CalculateLeveledValue(max, min, level, ability.MaxLevel); };
    int32_t damage = at(ability.DamageMax, ability.DamageMin), heal = at(ability.HealMax, ability.HealMin),
            shield = at(ability.ShieldMax, ability.ShieldMin);
    bool isWhole = ability.DamageType == AbilityDamageType::PctHealth || ability.DamageType == AbilityDamageType::Absolute;
    // FormatValues gets these by position alone, so their order must not change. A damage of 1250
    // is passed as 12.5, or as 1250 for the two whole types, and once more unscaled at the end.
    const Value numbers[] = {cooldown.empty() ? Format("{0}", ability.TokensAt(level)) : cooldown,
                             isWhole ? float(damage) : float(damage) / 100, heal, float(shield) / 100, damage};
    return FormatValues(ability.Description(), numbers, DecimalSign);
}

}

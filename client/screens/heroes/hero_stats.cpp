/*
 * Turns one stat into the text shown for it, either for an owned hero or for a kind of hero. For
 * an owned hero the value splits into a base read from the hero and a bonus, the sum of what
 * awakened skills and runes add, and FormatStatAndBonus joins the two. A kind has neither runes
 * nor awakenings here, so its text holds plain base stats and config values. No state is kept
 * between calls. Defence takes one more step on both paths, as its text also carries a percentage.
 */
#include "client/screens/heroes/hero_stats.h"

#include "engine/config/ability_data.h"
#include "engine/config/config.h"
#include "engine/config/hero_data.h"
#include "engine/config/monster_data.h"
#include "engine/config/rune_data.h"
#include "engine/foundation/arithmetic.h"
#include "engine/game/metagame.h"
#include "engine/player/hero.h"
#include "engine/player/rune.h"
#include "engine/rules/heroes/hero_engine.h"

namespace Qor::Client {

using namespace Engine;

static constexpr const char* Better = "#4DFF4D";

// Points are added to flat stats as a part of their base, to the others as they are.
static bool IsPercentage(RuneStat stat) { return stat >= RuneStat::Piercing; }

// The value that percentages are taken of and that stands before the bonus. A stat without a case
// counts as 0, so percentages of it add nothing either.
static int32_t OwnValue(const Hero& hero, RuneStat stat) {
    switch (stat) {
        case RuneStat::Health: return hero.BaseHealth();
        case RuneStat::Attack: return hero.BaseAttack();
        case RuneStat::Defence: return hero.BaseDefence();
        case RuneStat::Recovery: return hero.BaseRecovery();
        case RuneStat::CriticalChance: return hero.BaseCriticalChance();
        case RuneStat::CriticalDamage: return hero.BaseCriticalDamage();
        case RuneStat::Dodge: return hero.BaseDodge();
        case RuneStat::Accuracy: return hero.BaseAccuracy();
        case RuneStat::Reflect: return hero.BaseReflect();
        case RuneStat::Destroy: return hero.BaseDestroy();
        case RuneStat::Leech: return hero.BaseLeech();
        default: return 0;
    }
}

static int32_t BoostOf(const AwakenSkillData& skill, RuneStat stat) {
    switch (stat) {
        case RuneStat::Health: return skill.HealthBoost;
        case RuneStat::Attack: return skill.AtkBoost;
        case RuneStat::Defence: return skill.DefBoost;
        case RuneStat::Recovery: return skill.RecBoost;
        case RuneStat::CriticalChance: return skill.CriticalChanceBoost;
        case RuneStat::CriticalDamage: return skill.CriticalMultBoost;
        case RuneStat::Dodge: return skill.DodgeBoost;
        case RuneStat::Accuracy: return skill.AccuracyBoost;
        case RuneStat::Reflect: return skill.ReflectChanceBoost;
        case RuneStat::Destroy: return skill.DestroyChanceBoost;
        case RuneStat::Leech: return skill.LeechChanceBoost;
        default: return 0;
    }
}

// Only of skills that always work.
static int32_t AwakeningBonus(const Hero& hero, RuneStat stat) {
    int32_t sum = 0;
    for (auto& skill : hero.GetAllAwakenSkillDatas()) {
        int32_t boost = BoostOf(*skill, stat);
        // A chance of 0 or less and one of 100 or more both count as always working; only 1 to 99
        // leaves a skill out. A boost below 1 is skipped as well, so no skill can lower the sum.
        if (boost < 1 || skill->HandCond != AwakenSkillHandCondition::None || (skill->Chance >= 1 && skill->Chance <= 99)) continue;
        // Shares are taken of the hero's own value, not of the running sum, so skills do not
        // compound: two shares of 10 on a value of 200 add 20 each.
        sum += skill->BoostType == AwakenBoostType::Absolute ? boost : CeilPercentage(boost, OwnValue(hero, stat));
    }
    return sum;
}

static float SetBonus(RuneUtils::RuneList runes, RuneSetStat set) {
    // The first rune of the set settles the answer, active or not, so the bonus counts once
    // however many runes of that set are worn. Empty places are skipped.
    for (auto& rune : runes)
        if (rune && rune->RuneSetStat == set) return RuneUtils::IsRuneSetActive(runes, *rune) ? rune->RuneSet().Bonus : 0;
    return 0;
}

static int32_t RuneBonus(const Hero& hero, RuneStat stat) {
    auto runes = hero.Runes();
    auto main = [&](RuneType type) { return RuneUtils::GetRuneMainBonus(runes, stat, type); };
    auto secondary = [&](RuneType type) { return RuneUtils::GetRuneSecondaryBonus(runes, stat, type); };
    // The cast needs both enums to give a stat the same number; a value inserted into only one of
    // them would fetch another set's bonus.
    float set = SetBonus(runes, RuneSetStat(stat));
    if (IsPercentage(stat)) return main(RuneType::Percentage) + secondary(RuneType::Percentage) + int32_t(set);
    // Each share is cut to a whole number before the sum. On a base of 155, a main 5 and a
    // secondary 5 give 7 + 7 = 14, while 10 in one piece would give 15.
    auto part = [base = float(OwnValue(hero, stat))](float percentage) { return int32_t(base * (percentage / 100)); };
    return main(RuneType::Absolute) + part(float(main(RuneType::Percentage))) + part(float(secondary(RuneType::Percentage))) + part(set) +
           secondary(RuneType::Absolute);
}

std::string FormatStatAndBonus(bool isPercentage, int32_t base, int32_t bonus) {
    const char* sign = isPercentage ? "%" : "";
    // Without a bonus the base is printed even when it is 0; with one, a base below 1 is dropped
    // and the green part stands alone.
    if (bonus < 1) return Format("{0}{1}", base, sign);
    auto more = Format("<color={0}>+ {1}{2}</color>", Better, bonus, sign);
    return base < 1 ? more : Format("{0}{1} {2}", base, sign, more);
}

// Behind a defence stands how much of each blow it takes away.
static std::string WithProtection(const Metagame& metagame, std::string text, int32_t defence) {
    // The calculated percentage is turned round: a result of 70 is printed as 30%.
    return Format("{0} ({1:0}%)", text, 100 - CalculateDefencePercentage(defence, metagame.Conf.playerDefenceDatas));
}

std::string HeroStatText(const Metagame& metagame, const Hero& hero, RuneStat stat) {
    int32_t base = OwnValue(hero, stat), awakening = AwakeningBonus(hero, stat), bonus = awakening + RuneBonus(hero, stat);
    if (IsPercentage(stat) && base + bonus <= 0) return "";
    auto text = FormatStatAndBonus(IsPercentage(stat), base, bonus);
    if (stat != RuneStat::Defence) return text;
    if (base < 1 && bonus > 0) text = "0 " + text;                          // a defence always tells its own value
    // The percentage rests on hero.Defence() plus the awakening bonus, not on the base and bonus
    // printed before it.
    return WithProtection(metagame, text, hero.Defence() + awakening);
}

std::string HeroStatText(const Metagame& metagame, const HeroDataId& kind, RuneStat stat) {
    auto own = metagame.HeroEngine->GetHeroBaseStats(kind);
    auto& data = metagame.Conf.heroes.At(kind);
    auto part = [](int32_t value) { return value > 0 ? Format("{0}%", value) : std::string(); };
    switch (stat) {
        case RuneStat::Health: return Format("{0}", own.Health);
        case RuneStat::Attack: return Format("{0}", own.Attack);
        case RuneStat::Defence: return WithProtection(metagame, Format("{0}", own.Defence), own.Defence);
        case RuneStat::Recovery: return Format("{0}", own.Recovery);
        case RuneStat::CriticalChance: return part(data.CriticalChance);
        case RuneStat::CriticalDamage: return part(data.CriticalMult);
        case RuneStat::Dodge: return part(data.DodgeChance);
        case RuneStat::Accuracy: return part(data.Accuracy);
        case RuneStat::Reflect: return part(data.ReflectChance);
        case RuneStat::Destroy: return part(data.DestroyChance);
        case RuneStat::Leech: return part(data.LeechChance);
        default: return "";
    }
}

}

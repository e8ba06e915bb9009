/*
 * Turns configuration rows into the engine's data, writes their descriptions and decides when a
 * party skill applies and how much it gives. The constructors read the row first and then build
 * localization keys from what was read. A description starts from the localized text, and Numbers
 * replaces one place after another in it. For party skills, both forms of AppliesTo share
 * IsMeantFor, and the boosts for health and stacks all go through CalcBoost.
 */
#include "engine/config/ability_data.h"

#include "engine/foundation/arithmetic.h"
#include "engine/foundation/str.h"
#include "protocol/config.h"

namespace Qor::Engine {

namespace {

// A description whose places, such as {AtkBoost}, are filled with numbers.
class Numbers {
public:
    explicit Numbers(std::string_view key) : text(GetLocalization(key)) {}
    template<class Number>
    Numbers& Show(std::string_view place, Number number) {
        // The braces are part of what is searched, so "Duration" leaves {Duration+1} alone. That
        // name is a place of its own and is not calculated from the text.
        text = Str::ReplaceKey(text, '{' + std::string(place) + '}', number);
        return *this;
    }
    Numbers& ShowFactor(std::string_view place, int32_t percent) { return Show(place, float(percent + 100) * 0.01f); } // 25 is 1.25
    const std::string& Text() const { return text; }
private:
    std::string text;
};

using NamedNumber = std::pair<std::string_view, int32_t>;

// Rows count durations in half turns. An odd half is dropped: 5 is shown as 2.
int32_t Turns(int32_t halfTurns) { return halfTurns / 2; }

}

// --- abilities ---

AbilityData::AbilityData(const Pb::Config::AbilityData& row) {
    // Has to come first, because the keys below contain the Id that it reads.
    ReadRow(row);
    NameKey = Format("ability.{0}.name", Id);
    DescriptionKey = Format("ability.{0}.desc", Id);
    InfoKey = Format("ability.{0}.info", Id);
    // An empty field leaves the optional without a value, which keeps "not overridden" apart from
    // every real scroll type.
    if (!row.OverrideScrollType.Get().empty()) OverrideScrollType = ParseEnum<ScrollType>(row.OverrideScrollType.Get());
}

std::string AbilityData::Description() const {
    Numbers numbers(DescriptionKey);
    numbers.Show("StateProb", StateProb)
        .Show("Duration", Turns(StateDuration))
        .Show("Duration+1", Turns(StateDuration) + 1)
        .Show("Delay", Delay);
    const NamedNumber changes[] = {
        {"Atk", AtkMod},
        {"Def", DefMod},
        {"Rec", RecMod},
        {"Dodge", DodgeMod},
        {"Accuracy", AccuracyMod},
        {"Crit", CritMod},
        {"CritChance", CritChanceMod},
        {"Reflect", ReflectMod},
        {"Leech", LeechMod},
        {"Destroy", DestroyMod},
    };
    // Each change is offered in three forms, so that a text can word it either way. An AtkMod of
    // -20 fills {AtkMult} with 0.8, {AtkBoost} with -20 and {AtkDecrease} with 20.
    for (auto [stat, change] : changes)
        numbers.ShowFactor(Format("{0}Mult", stat), change)
            .Show(Format("{0}Boost", stat), change)
            .Show(Format("{0}Decrease", stat), -change);
    return numbers.Show("SkillEnergy", TokenAmountForAllies)
        .Show("Recharge", RechargeOnKill)
        .Show("StateHeal", StateHeal)
        .Show("StateDamage", StateDamage)
        .Show("Barrier", Barrier)
        .Text();
}

// Levels count from 1. With requirements of 10, 8 and 6, level 2 needs 8 and level 9 still needs
// 6. An empty list is caught first, as it has no index to clamp to.
int32_t AbilityData::TokensAt(int32_t level) const {
    return TokenRequirements.empty() ? 0 : TokenRequirements[size_t(ClampIndex(level - 1, TokenRequirements.size()))];
}

// A swap is recognized by the element it takes away; ElementSwapTo alone does not count.
bool AbilityData::IsCardSwapSkill() const { return ElementSwapFrom != Elements::None || NewHand || Blackjack || Ace != Elements::None; }

// --- leader and friend skills ---

SkillData::SkillData(const Pb::Config::SkillData& row)
    : BaseAtkBoost(row.AtkBoost), BaseDefBoost(row.DefBoost), BaseRecBoost(row.RecBoost), BaseDodgeBoost(row.DodgeBoost),
      BaseAccuracyBoost(row.AccuracyBoost), BaseCritChanceBoost(row.CritChanceBoost), BaseCritBoost(row.CritBoost),
      BaseReflectBoost(row.ReflectBoost), BaseDestroyBoost(row.DestroyBoost), BaseLeechBoost(row.LeechBoost),
      BaseHealAmount(row.HealAmount), HPAbove(row.HpAbove), HPBelow(row.HpBelow) {
    ReadRow(row);
    // Read separately because the row calls this field Special.
    Read(SpecialFlags, row.Special);
    NameKey = Format("skill.{0}.name", Id);
    DescriptionKey = Format("skill.{0}.desc", Id);
}

// Shows the base boosts as configured, before CalcBoost fits them to health or stacks.
std::string SkillData::Description() const {
    Numbers numbers(DescriptionKey);
    numbers.Show("Duration", Turns(Duration));
    const NamedNumber boosts[] = {
        {"Atk", BaseAtkBoost},     {"Def", BaseDefBoost},           {"Rec", BaseRecBoost},
        {"Dodge", BaseDodgeBoost}, {"Accuracy", BaseAccuracyBoost}, {"CritChance", BaseCritChanceBoost},
        {"Crit", BaseCritBoost},   {"Reflect", BaseReflectBoost},   {"Destroy", BaseDestroyBoost},
    };
    for (auto [stat, boost] : boosts) numbers.Show(Format("{0}Boost", stat), boost).ShowFactor(Format("{0}Mult", stat), boost);
    // CounterMult is the amount itself as a factor, so 150 gives 1.5, whereas ShowFactor adds to
    // the whole and would give 2.5.
    return numbers.Show("SkillEnergy", TokenAmount)
        .Show("HealthBoost", HealthBoost)
        .Show("CounterProb", CounterChance)
        .Show("CounterAmount", CounterAmount)
        .Show("CounterMult", float(CounterAmount) * 0.01f)
        .Show("ExtraValue", ExtraValue)
        .ShowFactor("ExtraMult", ExtraValue)
        .Show("HealAmount", BaseHealAmount)
        .Text();
}

// The first stack takes the first entry, and further stacks than entries keep the last: with 5, 10
// and 20, two stacks give 10 and seven give 20.
static int32_t BoostOfStacks(const std::vector<int32_t>& boosts, int32_t stacks) {
    return stacks <= 0 ? 0 : AtOrLast(boosts, stacks - 1);
}

// The linear kinds cut off fractions. At a health of 0.25, a base of 40 gives 10 with HpLinear and
// 30 with HpReverseLinear. The stack kinds ignore the base and take their boost from the lists.
int32_t SkillData::CalcBoost(int32_t base, BoostModifier modifier, float health, int32_t stacks) const {
    switch (modifier) {
    case BoostModifier::HpLinear:
        return int32_t(float(base) * health);
    case BoostModifier::HpReverseLinear:
        return int32_t(float(base) * (1 - health));
    case BoostModifier::Stack:
        return BoostOfStacks(StackBoosts, stacks);
    case BoostModifier::Stack2:
        return BoostOfStacks(StackBoosts2, stacks);
    default:
        return base;
    }
}

// None in the skill means no restriction; otherwise one shared element and one shared trait are
// enough.
static bool IsMeantFor(const SkillData& skill, Elements elements, Traits traits) {
    return (skill.Elements == Elements::None || HasAny(skill.Elements, elements)) &&
           (skill.Traits == Traits::None || HasAny(skill.Traits, traits));
}

// Looks at neither health bounds nor party size, so a skill with an HPBelow of 50 can apply here
// at any health. Skills with a trigger never do.
bool SkillData::AppliesTo(Engine::Elements elements, Engine::Traits traits) const {
    return TriggerCondition == Engine::TriggerCondition::None && IsMeantFor(*this, elements, traits);
}

bool SkillData::AppliesTo(Engine::Elements elements, Engine::Traits traits, const Moment& moment) const {
    using Size = Engine::RelativePartySize;
    if (!TriggerConditionPass(moment.Activating, moment.Cards)) return false;
    // Sizes are compared only when both the moment and the skill name one.
    if (moment.PartySize != Size::None && RelativePartySize != Size::None && moment.PartySize != RelativePartySize) return false;
    // The bounds are in per cent and include their own value: a health of 0.5 satisfies both an
    // HPAbove and an HPBelow of 50.
    float percent = moment.Health * 100;
    return IsMeantFor(*this, elements, traits) && (HPAbove == 0 || percent >= float(HPAbove)) &&
           (HPBelow == 0 || percent <= float(HPBelow));
}

bool SkillData::TriggerConditionPass(Engine::TriggerCondition activating, const Hand* cards) const {
    using Condition = Engine::TriggerCondition;
    // An exact match is needed both ways: a triggered skill fails when nothing is activating, and
    // an untriggered one fails during a trigger.
    if (TriggerCondition != activating) return false;
    if (activating == Condition::None) return true;
    // Every real trigger needs a hand, even one that sets no elements. The null check must stay in
    // front, since the rest reads the cards.
    if (!cards || (activating == Condition::Draw21 && cards->BestValue() != Hand::Limit)) return false;
    return TriggerElements == Engine::Elements::None || cards->GetElementCount(TriggerElements) > 0;
}

SpecialSkillData::SpecialSkillData(const Pb::Config::SpecialSkillData& row) { ReadRow(row); }

// --- awaken skills ---

AwakenSkillData::AwakenSkillData(const Pb::Config::AwakenSkillData& row) {
    ReadRow(row);
    // The rank is part of the key, so each rank of a skill has its own texts. The whole key is put
    // in lower case, the Id included, unlike the keys of abilities and party skills.
    NameKey = Str::ToLowerInvariant(Format("awakenskill.{0}.{1}.name", Id, Rank));
    DescriptionKey = Str::ToLowerInvariant(Format("awakenskill.{0}.{1}.desc", Id, Rank));
    RankKey = Str::ToLowerInvariant(Format("awakenrank.{0}", Rank));
}

std::string AwakenSkillData::Description() const {
    Numbers numbers(DescriptionKey);
    numbers.Show("PartySize", PartySize).Show("Chance", Chance).Show("Duration", Turns(Duration));
    const NamedNumber boosts[] = {
        {"Atk", AtkBoost},
        {"Def", DefBoost},
        {"Rec", RecBoost},
        {"Dodge", DodgeBoost},
        {"Accuracy", AccuracyBoost},
        {"CriticalChance", CriticalChanceBoost},
        {"CriticalMult", CriticalMultBoost},
        {"ReflectChance", ReflectChanceBoost},
        {"DestroyChance", DestroyChanceBoost},
        {"LeechChance", LeechChanceBoost},
    };
    // Fills both forms without regard to BoostType, so the text has to choose the one that suits:
    // 25 gives {AtkBoost} 25 and {AtkMult} 1.25.
    for (auto [stat, boost] : boosts) numbers.Show(Format("{0}Boost", stat), boost).ShowFactor(Format("{0}Mult", stat), boost);
    // For DeckBoostCards the text gets the number of entries, not the entries: a list of 3, 5 and
    // 7 is shown as 3, and so would be any other three.
    return numbers.Show("SkillEnergy", SkillEnergy)
        .Show("HealthBoost", HealthBoost)
        .Show("StrengthBoost", StrengthBoost)
        .ShowFactor("StrengthMult", StrengthBoost)
        .Show("DamageReduction", DamageReduction)
        .Show("HpAbove", HpAbove)
        .Show("HpBelow", HpBelow)
        .Show("DeckBoostCards", int32_t(DeckBoostCards.size()))
        .Show("HandCondN", HandCondN)
        .Show("ResistDeathAmount", ResistDeathAmount)
        .Text();
}

TraitData::TraitData(const Pb::Config::TraitData& row) { ReadRow(row); }

}

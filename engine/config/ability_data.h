/*
 * Holds configuration rows in memory: abilities, party skills, special skills of monsters,
 * awakened skills, element match-ups and traits. Apart from EffectivenessData, each type has a
 * constructor that fills it from its Pb::Config message. Names and descriptions are not stored as
 * text; they are looked up on each call through a key kept in the object or made from its Id. For
 * party skills, AppliesTo answers whether and the boost methods answer how much. Neither asks the
 * other, so a caller who needs both must call both.
 */
#pragma once

#include "engine/config/read.h"
#include "engine/foundation/hand.h"
#include "engine/foundation/localization.h"

#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace Qor::Engine {

// What a hero or monster can do once it has gathered enough tokens.
struct AbilityData {
    AbilityData() = default;
    explicit AbilityData(const Pb::Config::AbilityData& row);
    // StateDuration is in half turns, and TokenRequirements has one entry per level, starting with
    // level 1. The Mod fields are signed per cents, negative for a decrease. StateDamage is a per
    // cent of a strength or a plain amount, as StateDamageType says. ElementSwapPosition needs
    // Engine:: in front of its type because the field of the same name hides it inside the struct.
    ROW_FIELDS((AbilityDataId) Id, (std::string) IconId, (int32_t) IconNumber, (std::string) EffectId, (std::string) HitEffectId,
        (std::string) PvpHitEffectId, (std::string) SecondaryHitEffectId, (std::string) MonsterCastHitEffectId, (SpellType) Type,
        (SpellType) SecondaryType, (SpellCondition) SecondaryCondition, (int32_t) MaxLevel, (int32_t) DamageMin, (int32_t) DamageMax,
        (AbilityDamageType) DamageType, (int32_t) HealMin, (int32_t) HealMax, (AbilityHealType) HealType,
        (std::vector<int32_t>) TokenRequirements, (std::vector<HeroDataId>) ComboHeroes, (std::vector<HeroDataId>) ComboHeroes2,
        (std::vector<HeroDataId>) ComboHeroes3, (std::vector<HeroDataId>) ComboHeroes4, (ActorStatus) StateAdd, (ActorStatus) StateRemove,
        (int32_t) StateProb, (int32_t) StateDuration, (Elements) ElementSwapFrom, (Elements) ElementSwapTo,
        (Engine::ElementSwapPosition) ElementSwapPosition, (bool) Blackjack, (Elements) Ace, (int32_t) Delay, (int32_t) AtkMod,
        (int32_t) DefMod, (int32_t) RecMod, (int32_t) DodgeMod, (int32_t) AccuracyMod, (int32_t) CritChanceMod, (int32_t) CritMod,
        (int32_t) ReflectMod, (int32_t) DestroyMod, (int32_t) LeechMod, (Elements) TargetElements, (int32_t) StateDamage,
        (AbilityDamageType) StateDamageType, (int32_t) StateHeal, (int32_t) ShieldMin, (int32_t) ShieldMax, (AbilityShieldType) ShieldType,
        (int32_t) Barrier, (bool) NewHand, (int32_t) Repeat, (int32_t) TokenAmountForAllies, (MonsterAbilityFlags) MonsterFlags,
        (SpellFlags) ExtraFlags, (int32_t) RechargeOnKill, (bool) Autoplay, (bool) BlockSkillCharge)
    std::optional<ScrollType> OverrideScrollType;                           // levels it in place of the usual kind
    // Built from the Id by the constructor that takes a row; an object made by default has them
    // empty.
    std::string NameKey, DescriptionKey, InfoKey;
    std::string Name() const { return GetLocalization(NameKey); }
    std::string Description() const;                                        // with its numbers filled in
    std::string Info() const { return GetLocalization(InfoKey); }
    int32_t TokensAt(int32_t level) const;                                  // that it needs; beyond the last level as there
    bool IsCardSwapSkill() const;                                           // it changes the hand
};

// What a party's leader, or a friend's hero, gives to the others.
struct SkillData {
    SkillData() = default;
    explicit SkillData(const Pb::Config::SkillData& row);
    // Each BoostMod says how the Base field of the same stat, further down, is fitted to health or
    // stacks. StackBoosts and StackBoosts2 replace that base for the modifiers Stack and Stack2.
    // Elements, Traits and some other fields share the name of their type, so inside this struct
    // the type must be written with Engine::.
    ROW_FIELDS((SkillDataId) Id, (std::string) IconId, (int32_t) IconNumber, (Engine::Elements) Elements, (BoostModifier) AtkBoostMod,
        (BoostModifier) DefBoostMod, (BoostModifier) RecBoostMod, (BoostModifier) DodgeBoostMod, (BoostModifier) AccuracyBoostMod,
        (BoostModifier) CritChanceBoostMod, (BoostModifier) CritBoostMod, (BoostModifier) ReflectBoostMod, (BoostModifier) DestroyBoostMod,
        (BoostModifier) LeechBoostMod, (int32_t) GemBoost, (BoostModifier) HealMod, (int32_t) HealthBoost, (int32_t) ExtraValue,
        (int32_t) TokenAmount, (int32_t) Duration, (bool) On21, (ActorStatus) StateAdd, (Engine::Traits) Traits, (ActorStatus) BlockStates,
        (ActorStatus) BlockEnemyStates, (int32_t) BlockChance, (int32_t) CounterChance, (int32_t) CounterAmount,
        (Engine::Elements) CounterHitElement, (Engine::Elements) CounterTargetElements, (Engine::RelativePartySize) RelativePartySize,
        (Engine::TriggerCondition) TriggerCondition, (Engine::Elements) TriggerElements, (std::vector<int32_t>) StackBoosts,
        (std::vector<int32_t>) StackBoosts2)
    // skills that battles know by name
    static constexpr std::string_view Permafrost1 = "Permafrost1", Permafrost2 = "Permafrost2";
    // IsPermafrost and FeedsFire compare these with the Id, so a row that is renamed without its
    // constant here loses its special treatment in battle.
    static constexpr std::string_view FireToFire1 = "FireToFire1", FireToFire2 = "FireToFire2";

    // The plain names belong to the methods below, so the row's values are kept under a prefix.
    // The constructor copies them one by one; a new boost has to be added there too.
    int32_t BaseAtkBoost = 0, BaseDefBoost = 0, BaseRecBoost = 0, BaseDodgeBoost = 0, BaseAccuracyBoost = 0, BaseCritChanceBoost = 0;
    int32_t BaseCritBoost = 0, BaseReflectBoost = 0, BaseDestroyBoost = 0, BaseLeechBoost = 0, BaseHealAmount = 0;
    // Only the AppliesTo that takes a Moment looks at these. Set together they form a band: 30 and
    // 70 hold from 30 to 70 per cent, both ends included.
    int32_t HPAbove = 0, HPBelow = 0;                                       // per cent; 0 for no bound
    Engine::SpecialFlags SpecialFlags = Engine::SpecialFlags::None;
    std::string NameKey, DescriptionKey;
    std::string Name() const { return GetLocalization(NameKey); }
    std::string Description() const;                                        // with its numbers filled in

    // A boost for a party with this share of its health (0 to 1) and this many stacks.
    int32_t CalcBoost(int32_t base, BoostModifier modifier, float health, int32_t stacks) const;
    // This method and those down to LeechBoost must keep one signature, because AllStats in
    // units.cpp stores pointers to them. StatusValue calls them through that table, so a search
    // for the name alone does not find every use.
    int32_t AtkBoost(float health, int32_t stacks) const { return CalcBoost(BaseAtkBoost, AtkBoostMod, health, stacks); }
    int32_t DefBoost(float health, int32_t stacks) const { return CalcBoost(BaseDefBoost, DefBoostMod, health, stacks); }
    int32_t RecBoost(float health, int32_t stacks) const { return CalcBoost(BaseRecBoost, RecBoostMod, health, stacks); }
    int32_t DodgeBoost(float health, int32_t stacks) const { return CalcBoost(BaseDodgeBoost, DodgeBoostMod, health, stacks); }
    int32_t AccuracyBoost(float health, int32_t stacks) const { return CalcBoost(BaseAccuracyBoost, AccuracyBoostMod, health, stacks); }
    int32_t CritChanceBoost(float health, int32_t stacks) const { return CalcBoost(BaseCritChanceBoost, CritChanceBoostMod, health, stacks); }
    int32_t CritBoost(float health, int32_t stacks) const { return CalcBoost(BaseCritBoost, CritBoostMod, health, stacks); }
    int32_t ReflectBoost(float health, int32_t stacks) const { return CalcBoost(BaseReflectBoost, ReflectBoostMod, health, stacks); }
    int32_t DestroyBoost(float health, int32_t stacks) const { return CalcBoost(BaseDestroyBoost, DestroyBoostMod, health, stacks); }
    int32_t LeechBoost(float health, int32_t stacks) const { return CalcBoost(BaseLeechBoost, LeechBoostMod, health, stacks); }
    // Scaled like the others but not in AllStats, since no stat stands behind it.
    int32_t HealAmount(float health, int32_t stacks) const { return CalcBoost(BaseHealAmount, HealMod, health, stacks); }

    // Whether it applies to somebody with these elements and traits: always, or in a moment of a battle.
    bool AppliesTo(Engine::Elements elements, Engine::Traits traits) const;
    // The defaults describe a party at full health with no trigger and no known size. With them, a
    // skill whose HPBelow is 50 does not apply, because 100 per cent is above the bound.
    struct Moment {
        Engine::TriggerCondition Activating = Engine::TriggerCondition::None;
        // Borrowed, so the hand must outlive the check. It may stay null while Activating is None;
        // with any other trigger, null makes the skill fail.
        const Hand* Cards = nullptr;
        // A share and not a per cent: AppliesTo multiplies it by 100 before comparing it with the
        // bounds.
        float Health = 1;                                                   // 0 to 1
        // None skips the comparison of sizes, so a skill meant for one size then passes that test.
        Engine::RelativePartySize PartySize = Engine::RelativePartySize::None;
    };
    bool AppliesTo(Engine::Elements elements, Engine::Traits traits, const Moment& moment) const;
    // AppliesTo asks this first. It can also be called alone, and then tests just the trigger and
    // the cards, not health, size, elements or traits.
    bool TriggerConditionPass(Engine::TriggerCondition activating, const Hand* cards) const;
};

// A special skill of monsters.
struct SpecialSkillData {
    SpecialSkillData() = default;
    explicit SpecialSkillData(const Pb::Config::SpecialSkillData& row);
    // The field ActorStatus hides its type here, hence the Engine:: in front. DamagePct is a
    // float, unlike the whole per cents of abilities and party skills.
    ROW_FIELDS((SpecialSkills) Id, (Engine::ActorStatus) ActorStatus, (int32_t) Duration, (float) DamagePct, (std::string) HitEffectId,
        (std::string) SelfHitEffectId)
};

// A skill that a hero gains by awakening, at one of three ranks.
struct AwakenSkillData {
    AwakenSkillData() = default;
    explicit AwakenSkillData(const Pb::Config::AwakenSkillData& row);
    // BoostType decides whether the stat, health, strength and damage reduction amounts are per
    // cents or plain numbers; ResistDeathAmount follows ResistDeathType instead. Where Chance is
    // rolled, a value below 1 or above 99 counts as certain, so 0 does not switch a skill off.
    // HpAbove and HpBelow are per cents, with 0 for no bound. Duration is in half turns.
    // SkillEnergy joins the initial awakening only if SkillEnergyType is Initial.
    ROW_FIELDS((AwakenSkillDataId) Id, (AwakenRank) Rank, (std::string) PoolId, (std::string) IconId, (int32_t) Duration,
        (int32_t) PartySize, (AwakenSkillRange) Range, (Engine::Elements) Elements, (Traits) TargetTraits, (int32_t) Chance,
        (AwakenBoostType) BoostType, (int32_t) AtkBoost, (int32_t) DefBoost, (int32_t) RecBoost, (int32_t) DodgeBoost,
        (int32_t) AccuracyBoost, (int32_t) CriticalChanceBoost, (int32_t) CriticalMultBoost, (int32_t) ReflectChanceBoost,
        (int32_t) DestroyChanceBoost, (int32_t) LeechChanceBoost, (int32_t) HealthBoost, (int32_t) StrengthBoost, (int32_t) DamageReduction,
        (ActorStatus) SpecialStates, (int32_t) SkillEnergy, (AwakenSkillEnergyType) SkillEnergyType, (int32_t) HpAbove, (int32_t) HpBelow,
        (std::vector<int32_t>) DeckBoostCards, (AwakenSkillHandCondition) HandCond, (int32_t) HandCondN, (int32_t) ResistDeathAmount,
        (AwakenBoostType) ResistDeathType)
    std::string NameKey, DescriptionKey, RankKey;
    std::string Name() const { return GetLocalization(NameKey); }
    std::string Description() const;                                        // with its numbers filled in
    // The key holds the rank alone, so all skills of one rank share this text.
    std::string RankName() const { return GetLocalization(RankKey); }
};

// How an element does against another in one kind of attack.
struct EffectivenessData {
    std::string Type;
    Elements SourceElement = Elements::None, TargetElement = Elements::None;
    // An entry that nobody has filled in counts as neutral.
    AttackEffectiveness Effectiveness = AttackEffectiveness::Neutral;
};

// A trait of heroes and monsters.
struct TraitData {
    TraitData() = default;
    explicit TraitData(const Pb::Config::TraitData& row);
    // The Id also makes the localization key, which Name puts together on each call instead of
    // keeping it as the other types do.
    ROW_FIELDS((Traits) Id, (std::string) IconId, (float) Recovery, (ActorStatus) BlockStates, (int32_t) DefenceBonus, (float) ArmorBonus,
        (float) HealthBonus, (std::vector<std::string>) DefenceCounteredWith, (int32_t) TraitDefenceBonus,
        (std::vector<std::string>) TargetTrait, (int32_t) TargetDamageBonus, (std::vector<int32_t>) StarDefenseBonus,
        (Traits) ImmuneToTraits, (TraitDamageBlock) SameElementBlock, (TraitDamageBlock) CounterElementBlock,
        (TraitDamageBlock) WeakElementBlock, (TraitDamageBlock) NeutralElementBlock)
    std::string Name() const { return GetLocalization(Format("trait.{0}.name", Id)); }
};

}

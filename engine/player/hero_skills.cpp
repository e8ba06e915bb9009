/*
 * Answers what a hero's skills do and cost, and turns a hero into its next form. The kind names
 * the abilities, the config holds their records, and the hero itself keeps only the two ability
 * levels and the awakening state. Queries follow that path at each call, so a change of kind in
 * Evolve shows at once in abilities and costs. Ids that the config doesn't know lead to an empty
 * record, a null or no value, which lets callers ask without checking first.
 */
#include "engine/config/ability_data.h"
#include "engine/config/config.h"
#include "engine/config/hero_data.h"
#include "engine/foundation/arithmetic.h"
#include "engine/player/hero.h"
#include "protocol/game.h"

namespace Qor::Engine {

// --- abilities ---

static AbilityDataId FirstOf(const std::vector<AbilityDataId>& abilities) {
    // Only the first ability of the list is used, even when the kind names more.
    return abilities.empty() ? AbilityDataId() : abilities.front();
}

AbilityDataId Hero::AbilityId() const { return FirstOf(HeroData().Abilities); }
AbilityDataId Hero::GetComboAbilityId() const { return FirstOf(HeroData().ComboAbilities); }

static const AbilityData& RecordOf(const QorConfig& conf, const AbilityDataId& id) {
    // Static because a reference to it is returned and must outlive the call.
    static const AbilityData none;
    auto* known = conf.abilities.Find(id);
    return known ? *known : none;
}
const AbilityData& Hero::Ability() const { return RecordOf(*conf, AbilityId()); }
const AbilityData& Hero::ComboAbility() const { return RecordOf(*conf, GetComboAbilityId()); }

// Bounds a level by the ability's record. With a MaxLevel of 5, a level of 7 becomes 5 and 0
// becomes 1; if the record is missing, 7 stays 7. A hero without an ability is at 1.
static int32_t LevelWithin(const QorConfig& conf, const AbilityDataId& id, int32_t level) {
    if (id.IsEmpty()) return 1;
    auto* known = conf.abilities.Find(id);
    return known ? Clamp(level, 1, known->MaxLevel) : std::max(level, 1);   // what was paid for outlasts a missing record
}
void Hero::SetAbilityLevel(int32_t level) { abilityLevel = LevelWithin(*conf, AbilityId(), level); }
void Hero::SetComboAbilityLevel(int32_t level) { comboAbilityLevel = LevelWithin(*conf, GetComboAbilityId(), level); }

// Looks at the level alone: tokens and scrolls must be checked and taken by the caller.
bool Hero::TryUpgradeAbility() {
    if (abilityLevel >= Ability().MaxLevel) return false;
    SetAbilityLevel(abilityLevel + 1);
    return true;
}

bool Hero::TryUpgradeComboAbility() {
    if (comboAbilityLevel >= ComboAbility().MaxLevel) return false;
    SetComboAbilityLevel(comboAbilityLevel + 1);
    return true;
}

// The comparison is the number: one scroll for 1 to 6 stars, none otherwise.
int32_t Hero::GetAbilityUpgradeScrollRequirement() const { return HeroData().Stars >= 1 && HeroData().Stars <= 6; }
int32_t Hero::GetComboAbilityUpgradeScrollRequirement() const { return GetAbilityUpgradeScrollRequirement(); }
std::optional<ScrollType> Hero::GetAbilityOverrideScrollType() const { return Ability().OverrideScrollType; }

static int32_t TokensAfter(const AbilityData& ability, int32_t level) {
    // Gives 0 when there is no entry beyond this level. With 4 requirements, level 3 asks for
    // those of level 4, and level 4 gives 0.
    return size_t(level) < ability.TokenRequirements.size() ? ability.TokensAt(level + 1) : 0;
}
int32_t Hero::GetAbilityTokenRequirement() const { return Ability().TokensAt(abilityLevel); }
int32_t Hero::GetAbilityNextLevelTokenRequirement() const { return TokensAfter(Ability(), abilityLevel); }
int32_t Hero::GetComboAbilityTokenRequirement() const { return ComboAbility().TokensAt(comboAbilityLevel); }
int32_t Hero::GetComboAbilityNextLevelTokenRequirement() const { return TokensAfter(ComboAbility(), comboAbilityLevel); }

static int32_t DamagePct(const AbilityData& ability, int32_t level) {
    // The maximum goes before the minimum, and the asked level before the highest one. All four
    // are plain numbers, so a swap would still compile.
    return CalculateLeveledValue(ability.DamageMax, ability.DamageMin, level, ability.MaxLevel);
}
static int32_t Heal(const AbilityData& ability, int32_t level) {
    return CalculateLeveledValue(ability.HealMax, ability.HealMin, level, ability.MaxLevel);
}
static int32_t ShieldPct(const AbilityData& ability, int32_t level) {
    return CalculateLeveledValue(ability.ShieldMax, ability.ShieldMin, level, ability.MaxLevel);
}
// These take any level, not just the hero's own; the overloads without an argument pass the
// current one.
int32_t Hero::GetAbilityDamagePct(int32_t level) const { return DamagePct(Ability(), level); }
int32_t Hero::GetAbilityHeal(int32_t level) const { return Heal(Ability(), level); }
int32_t Hero::GetAbilityShieldPct(int32_t level) const { return ShieldPct(Ability(), level); }
int32_t Hero::GetComboAbilityDamagePct(int32_t level) const { return DamagePct(ComboAbility(), level); }
int32_t Hero::GetComboAbilityHeal(int32_t level) const { return Heal(ComboAbility(), level); }
int32_t Hero::GetComboAbilityShieldPct(int32_t level) const { return ShieldPct(ComboAbility(), level); }

// --- awakening ---

const Pb::Game::AwakenSkillState* Hero::GetAwakenSkillState(int32_t slot) const {
    if (!AwakenState) return nullptr;
    switch (slot) {
    case 0: return AwakenState->Slot1.get();
    case 1: return AwakenState->Slot2.get();
    case 2: return AwakenState->Slot3.get();
    default: return nullptr;
    }
}

AwakenSkillDataId Hero::GetAwakenSkillId(int32_t slot) const {
    auto* state = GetAwakenSkillState(slot);
    return state ? AwakenSkillDataId(state->Id.Get()) : AwakenSkillDataId();
}

AwakenRank Hero::GetAwakenSkillRank(int32_t slot) const {
    auto* state = GetAwakenSkillState(slot);
    // An empty slot also reads as Bronze, so the rank alone doesn't tell whether a skill is there.
    return state ? AwakenRank(state->Rank) : AwakenRank::Bronze;
}

std::shared_ptr<const AwakenSkillData> Hero::GetAwakenSkillData(int32_t slot) const {
    // The id finds the skill's list and the rank is the index into it, so a rank of 2 needs at
    // least three entries.
    auto* ranks = conf->awakenSkillDatas.Find(GetAwakenSkillId(slot));
    auto rank = size_t(GetAwakenSkillRank(slot));
    return ranks && rank < ranks->size() ? (*ranks)[rank] : nullptr;        // a later game may know more
}

std::vector<std::shared_ptr<const AwakenSkillData>> Hero::GetAllAwakenSkillDatas() const {
    std::vector<std::shared_ptr<const AwakenSkillData>> skills;
    // Empty and unknown skills are left out, so a place in the result is not a slot number.
    for (int32_t slot = 0; slot < AwakenSlots; slot++)
        if (auto skill = GetAwakenSkillData(slot)) skills.push_back(std::move(skill));
    return skills;
}

int32_t Hero::Cost() const {
    int32_t cost = HeroData().Cost;
    // Each awakened skill adds its PartySize: a kind that costs 20, with skills of 3 and 2, takes
    // 25.
    for (auto& skill : GetAllAwakenSkillDatas()) cost += skill->PartySize;
    return cost;
}

// --- evolution ---

static std::optional<HeroDataId> Existing(const QorConfig& conf, const HeroDataId& form) {
    // A form that is named but not in the config counts as none, so callers never get a kind they
    // can't look up.
    return !form.IsEmpty() && conf.HeroExists(form) ? std::optional(form) : std::nullopt;
}
std::optional<HeroDataId> Hero::TryGetNextFormData() const { return Existing(*conf, HeroData().NextForm); }
std::optional<HeroDataId> Hero::TryGetPreviousFormData() const { return Existing(*conf, HeroData().PreviousForm); }

static int32_t CostOfStars(const std::vector<int32_t>& costs, int32_t stars) {
    // The first cost is for one star. With three costs, 3 stars read the last and 4 stars give 0.
    // Stars must be at least 1, or at throws.
    return int32_t(costs.size()) < stars ? 0 : costs.at(size_t(stars - 1));
}
int32_t Hero::EvolveCost() const { return CostOfStars(conf->evolveTracks.At(HeroData().EvolveCostTrack).EvolveCosts, HeroData().Stars); }
int32_t Hero::EvolveCurrencyCost() const {
    return CostOfStars(conf->evolveTracks.At(HeroData().EvolveCostTrack).EvolveCurrencyCosts, HeroData().Stars);
}
int32_t Hero::PremiumEvolveCurrencyCost() const {
    return CostOfStars(conf->evolveTracks.At(HeroData().EvolveCostTrack).PremiumEvolveCurrencyCosts, HeroData().Stars);
}

void Hero::Evolve(const Engine::HeroDataId& newKind) {
    // Must be read before the kind changes, since AbilityId goes by the current kind.
    auto oldAbility = AbilityId();
    HeroDataId = newKind;
    // The new form starts over at level 1 without experience, while runes, alignment and awakening
    // stay.
    Level = 1;
    Experience = 0;
    // A form with the same ability keeps its level. Otherwise half is carried over, rounded down
    // but at least 1: 7 becomes 3, and 1 stays 1. The setter then bounds it by the new ability's
    // maximum.
    if (AbilityId() != oldAbility) SetAbilityLevel(std::max(1, abilityLevel / 2));
}

}

/*
 * Answers questions about a battle: which units exist, who can act, how attacks and abilities will
 * turn out, and whether a hand meets an awakened skill's condition. Values that change during the
 * fight come from Events.LiveState, fixed ones from Conf, and units from heroes, room and
 * previousRooms. The buff getters share one path: resolve the unit, look up its ability, let
 * StatOf choose the stat that scales it, then read that stat's active boost. The monster lists
 * need a current room, while the queries on targets and used abilities give empty results without
 * one.
 */
#include "engine/battle/battle_engine.h"
#include "engine/battle/battle_hero.h"
#include "engine/battle/battle_monster.h"
#include "engine/battle/player_turn.h"
#include "engine/battle/room.h"
#include "engine/battle/trait_effects.h"
#include "engine/config/ability_data.h"
#include "engine/config/config.h"
#include "engine/config/dungeon_data.h"
#include "engine/config/monster_data.h"

#include <algorithm>
#include <ranges>

namespace Qor::Engine {

// --- rooms and units ---

int32_t BattleEngine::NumRoomsInDungeon() const { return int32_t(DungeonData.Rooms.size()); }

// The pointers are borrowed: heroes keeps ownership, so they are valid only while their entries
// stay in it.
std::vector<BattleHero*> BattleEngine::HeroObjects() const {
    std::vector<BattleHero*> objects;
    for (auto& [id, hero] : heroes) objects.push_back(hero.get());
    return objects;
}

// Throws when the id is unknown, so callers use the reference without a check. GetMonster reports
// the same case with a null pointer instead.
BattleHero& BattleEngine::GetHero(const BattleHeroId& hero) const {
    auto* found = heroes.Find(hero);
    if (!found) throw std::invalid_argument(Format("hero {0} not found", hero));
    return **found;
}

// The current room is asked first, then previousRooms from its last entry to its first, so
// monsters of those rooms can still be looked up by id.
BattleMonster* BattleEngine::GetMonster(const BattleMonsterId& monster) const {
    if (auto* found = room ? room->TryGetMonster(monster) : nullptr) return found;
    for (auto& previous : std::views::reverse(previousRooms))
        if (auto* found = previous->TryGetMonster(monster)) return found;
    return nullptr;
}

const MonsterData& BattleEngine::GetMonsterData(const BattleMonsterId& monster) const {
    auto* found = GetMonster(monster);
    if (!found) throw std::invalid_argument(Format("monster {0} not found", monster));
    return *found->MonsterData;
}

std::vector<BattleMonsterId> BattleEngine::AllMonsters() const { return room->MonsterIds(); }
std::vector<BattleMonsterId> BattleEngine::LiveMonsters() const { return room->LiveMonsters(); }
std::vector<BattleMonsterId> BattleEngine::LiveAndUnspawnedMonsters() const { return room->LiveAndUnspawnedMonsters(); }

BattleMonsterId BattleEngine::AutoTargetMonsterId() const {
    return room && room->PlayerTurn() ? room->PlayerTurn()->GetAutoTargetMonsterId() : BattleMonsterId();
}

int32_t BattleEngine::ActiveHeroesCount() const {
    return int32_t(std::ranges::count_if(heroIds, [&](auto& hero) { return Events.LiveState.GetHeroCanAct(hero); }));
}

std::vector<std::string> BattleEngine::HeroAbilitiesUsed() const {
    return room && room->PlayerTurn() ? room->PlayerTurn()->HeroAbilitiesUsed : std::vector<std::string>();
}

bool BattleEngine::HasHeroAbilityBeenUsed(const BattleHeroId& hero) const {
    // HeroAbilitiesUsed returns a copy, so it has to be held in a local: the iterator from find
    // and the end it is compared with must belong to the same vector.
    auto used = HeroAbilitiesUsed();
    return std::ranges::find(used, GetHero(hero).GetAbilityStringIdentifier()) != used.end();
}

bool BattleEngine::HasHeroComboAbilityBeenUsed(const BattleHeroId& hero) const {
    auto used = HeroAbilitiesUsed();
    return std::ranges::find(used, GetHero(hero).GetComboAbilityStringIdentifier()) != used.end();
}

// --- the configuration ---

const AbilityData* BattleEngine::GetAbility(const AbilityDataId& ability) const { return Conf.abilities.Find(ability); }

// An id without a skill yields a shared default-constructed SkillData, so callers such as
// StatLines can apply an absent leader skill without a null check. The static keeps the returned
// reference valid after the call.
const SkillData& BattleEngine::GetSkill(const SkillDataId& skill) const {
    static const SkillData none;
    auto* found = Conf.skills.Find(skill);
    return found ? *found : none;
}

AttackEffectiveness BattleEngine::GetHeroAttackEffectiveness(const BattleHeroId& hero, const BattleMonsterId& monster) const {
    // The monster's elements are read from the live state, the hero's from the hero object.
    return Engine::GetHeroAttackEffectiveness(Conf, GetHero(hero).Elements(), Events.LiveState.GetMonsterElements(monster));
}

AttackEffectiveness BattleEngine::GetMonsterAttackEffectiveness(Elements monster, Elements hero) const {
    return Conf.effectivenessDatas.At({"MonsterAttack", monster, hero});
}

AttackEffectiveness BattleEngine::GetMonsterAttackEffectiveness(const BattleMonsterId& monster, const BattleHeroId& hero) const {
    return GetMonsterAttackEffectiveness(Events.LiveState.GetMonsterElements(monster), GetHero(hero).Elements());
}

AttackType BattleEngine::GetMonsterAttackType(const BattleMonsterId& monster) const {
    // SpellCaster is tested first, so a monster with both traits attacks with spells. Melee is
    // what remains when neither trait is set.
    Traits traits = GetMonsterData(monster).Traits;
    if (HasAny(traits, Traits::SpellCaster)) return AttackType::Spell;
    return HasAny(traits, Traits::Ranged) ? AttackType::Ranged : AttackType::Melee;
}

// --- forecasts and buffs ---

bool BattleEngine::WillMonsterDoAbilityOnNextTurn(const BattleMonsterId& monster) const {
    // An id that no room knows counts as a monster that will not use its ability.
    auto* found = GetMonster(monster);
    return found && found->WillDoAbilityOnNextTurn();
}

int32_t BattleEngine::GetMonsterComboTokenRequirement(const BattleMonsterId& monster) const {
    // The id must be one that GetMonster can resolve. A requirement of 0 means that the monsters
    // needed for the combo are not all there.
    auto& found = *GetMonster(monster);
    return found.HasAllMonstersForPvpComboAbility() ? found.GetPvPComboAbilityTokenRequirement() : 0;
}

namespace {
// None stands for an ability that scales with none of the three stats; both buff functions turn it
// into 0.
enum class AbilityStat { None, Strength, Defence, Recovery };
}

static AbilityStat StatOf(AbilityDamageType type) {
    switch (type) {
    case AbilityDamageType::PctAtk: return AbilityStat::Strength;
    case AbilityDamageType::PctDef: return AbilityStat::Defence;
    case AbilityDamageType::PctRec: return AbilityStat::Recovery;
    default: return AbilityStat::None;
    }
}

// The stat that decides how strong an ability is: of its damage, of what its status does, of its shield.
static AbilityStat StatOf(const AbilityData& ability) {
    // The first effect with a value of at least 1 decides alone. An ability with DamageMin 50 on
    // PctAtk and StateDamage 10 on PctDef gives Strength, and a damage type outside the three
    // percentages gives None without a look at the status.
    if (ability.DamageMin >= 1) return StatOf(ability.DamageType);
    if (ability.StateDamage >= 1) return StatOf(ability.StateDamageType);
    return ability.ShieldMin >= 1 && ability.ShieldType == AbilityShieldType::PctDef ? AbilityStat::Defence : AbilityStat::None;
}

// Returns only the ActiveBoost part of the stat. A null ability is treated like one without a
// scaling stat, so callers may pass a failed lookup directly.
static int32_t HeroBuff(const BattleHero& hero, const AbilityData* ability, const BattleState& state, const Hand& hand) {
    switch (ability ? StatOf(*ability) : AbilityStat::None) {
    case AbilityStat::Strength: return hero.GetSpecialAbilityStrengthAndBoost(state, hand).ActiveBoost;
    case AbilityStat::Defence: return hero.GetDefenceAndBoost(state, hand).ActiveBoost;
    case AbilityStat::Recovery: return hero.GetRecoveryAndBoost(state, hand).ActiveBoost;
    default: return 0;
    }
}

// Mirrors HeroBuff without a hand, and takes Strength from the area strength of the monster.
static int32_t MonsterBuff(const BattleMonster& monster, const AbilityData* ability, const BattleState& state) {
    switch (ability ? StatOf(*ability) : AbilityStat::None) {
    case AbilityStat::Strength: return monster.GetAreaStrength(state).ActiveBoost;
    case AbilityStat::Defence: return monster.GetDefence(state).ActiveBoost;
    case AbilityStat::Recovery: return monster.GetRecovery(state).ActiveBoost;
    default: return 0;
    }
}

int32_t BattleEngine::GetHeroAbilityBuff(const BattleHeroId& hero, const Hand& hand) const {
    auto& found = GetHero(hero);
    return HeroBuff(found, found.Ability.Data, Events.LiveState, hand);
}

int32_t BattleEngine::GetHeroComboAbilityBuff(const BattleHeroId& hero, const Hand& hand) const {
    auto& found = GetHero(hero);
    return HeroBuff(found, found.ComboAbility.Data, Events.LiveState, hand);
}

int32_t BattleEngine::GetMonsterAbilityBuff(const BattleMonsterId& monster) const {
    return MonsterBuff(*GetMonster(monster), Conf.abilities.Find(GetMonsterData(monster).PvpAbility), Events.LiveState);
}

int32_t BattleEngine::GetMonsterComboAbilityBuff(const BattleMonsterId& monster) const {
    auto& found = *GetMonster(monster);
    // While the combo is incomplete the buff is 0, the same condition that makes
    // GetMonsterComboTokenRequirement return 0.
    return found.HasAllMonstersForPvpComboAbility() ? MonsterBuff(found, Conf.abilities.Find(found.MonsterData->PvpComboAbility), Events.LiveState) : 0;
}

// --- what awakened skills ask of the hand ---

bool BattleEngine::TestAwakenSkillHandCond(const AwakenSkillData& skill, const Hand& hand) {
    // Chaos is masked out, so a hand passes AllElements without it but must hold each of the other
    // elements.
    constexpr Elements five = Elements::All & ~Elements::Chaos;
    switch (skill.HandCond) {
    case AwakenSkillHandCondition::AllElements: return HasAll(hand.Elements(), five);
    case AwakenSkillHandCondition::NOfSame: return hand.GetMaxElementCount() >= skill.HandCondN;
    case AwakenSkillHandCondition::NOrMoreCards: return hand.CardCount() >= skill.HandCondN;
    default: return false;
    }
}

// True only at the moment the condition becomes met. With NOrMoreCards and HandCondN 5, going from
// 4 cards to 5 gives true, while going from 5 to 6 gives false because the previous hand already
// passed.
bool BattleEngine::TestAwakenSkillHandCond(const AwakenSkillData& skill, const Hand& hand, const Hand& previousHand) {
    return TestAwakenSkillHandCond(skill, hand) && !TestAwakenSkillHandCond(skill, previousHand);
}

}

/*
 * Tells what a monster can do next and builds the events for summons and children. The lookup of
 * PvP abilities feeds the token requirements, where 0 means that there is none, and these feed the
 * search for a ready combo and the forecast of the next turn. The forecasts just read the state.
 * Summoning and aborting do change it: a newcomer is marked as spawned, and a child that stays
 * away is set to dead, before the event is returned.
 */
#include "engine/battle/battle_engine.h"
#include "engine/battle/battle_monster.h"
#include "engine/battle/room.h"
#include "engine/battle/units.h"
#include "engine/config/config.h"
#include "engine/config/monster_data.h"
#include "engine/foundation/unit_flags.h"

#include <algorithm>

namespace Qor::Engine {

static const AbilityData* FindAbility(const QorConfig& conf, const AbilityDataId& id) {
    return IsNoAbility(id) ? nullptr : conf.abilities.Find(id);
}

const AbilityData* BattleMonster::GetPvPAbilityData() const { return FindAbility(battle.Conf, MonsterData->PvpAbility); }
const AbilityData* BattleMonster::GetPvPComboAbilityData() const { return FindAbility(battle.Conf, MonsterData->PvpComboAbility); }

int32_t BattleMonster::GetPvPAbilityTokenRequirement() const {
    auto* ability = GetPvPAbilityData();
    return ability ? ability->TokensAt(MonsterData->PvpAbilityLevel) : 0;
}

int32_t BattleMonster::GetPvPComboAbilityTokenRequirement() const {
    auto* ability = GetPvPComboAbilityData();
    return ability ? ability->TokensAt(MonsterData->PvpComboAbilityLevel) : 0;
}

// An ability that only gives statuses which the party's skills ward off is not used at all.
bool BattleMonster::IsBlockedByParty(const AbilityData& ability) const {
    // Every status that the ability gives must be covered by the two skills together. If it gives
    // Burning and Frozen and only Burning is warded off, it is still used.
    auto blocked = battle.GetSkill(battle.Setup.LeaderSkill).BlockEnemyStates | battle.GetSkill(battle.Setup.ReinforcementSkill).BlockEnemyStates;
    return ability.StateAdd != ActorStatus::None && HasAll(blocked, ability.StateAdd);
}

// --- combos: each group is a place that one of several kinds of heroes can fill ---

bool BattleMonster::HasAllMonstersForPvpComboAbility() const {
    // Asks just for presence, not for tokens, and one monster may fill several groups here, unlike
    // in ReadyComboMonsters. The monster itself counts without being looked up among the living,
    // and an empty group asks for nothing.
    auto* combo = GetPvPComboAbilityData();
    if (!combo) return false;
    auto live = battle.Room()->LiveMonsterObjects();
    for (auto* group : {&combo->ComboHeroes, &combo->ComboHeroes2, &combo->ComboHeroes3, &combo->ComboHeroes4}) {
        auto isIn = [&](const BattleMonster& monster) { return std::ranges::count(*group, monster.MonsterData->PortraitId) > 0; };
        if (!group->empty() && !isIn(*this) && std::ranges::none_of(live, [&](auto* monster) { return isIn(*monster); })) return false;
    }
    return true;
}

// Those who would take part, when the combo can be cast now. All are measured by the caster's requirements at their own level.
std::optional<std::vector<BattleMonsterId>> BattleMonster::ReadyComboMonsters() const {
    auto* combo = GetPvPComboAbilityData();
    if (!combo || combo->TokenRequirements.empty()) return std::nullopt;
    auto hasTokens = [&](const BattleMonster& monster) {
        return State().GetMonsterComboTokenCount(monster.Id) >= combo->TokensAt(monster.MonsterData->PvpComboAbilityLevel);
    };
    std::vector<BattleMonsterId> partners;
    // The caster needs its tokens even if none of the groups lists it.
    bool ready = hasTokens(*this);
    for (auto* group : {&combo->ComboHeroes, &combo->ComboHeroes2, &combo->ComboHeroes3, &combo->ComboHeroes4}) {
        if (group->empty()) continue;
        // Whoever has a place already is passed over, so no monster fills two groups.
        auto fits = [&](const BattleMonster& monster) {
            return !std::ranges::count(partners, monster.Id) && std::ranges::count(*group, monster.MonsterData->PortraitId) && hasTokens(monster);
        };
        const BattleMonster* partner = nullptr;
        // The caster takes the first group that lists it, and nobody else is tried there: if it
        // lacks tokens, the group stays open and the combo is not ready. In other groups the first
        // living monster that fits and is neither frozen, stunned nor cursed gets the place.
        if (!std::ranges::count(partners, Id) && std::ranges::count(*group, MonsterData->PortraitId)) partner = fits(*this) ? this : nullptr;
        else
            for (auto* monster : battle.Room()->LiveMonsterObjects())
                if (!partner && fits(*monster) && !monster->Has(ActorStatus::Frozen | ActorStatus::Stunned | ActorStatus::Cursed)) partner = monster;
        if (partner) partners.push_back(partner->Id);
        else ready = false;
    }
    return ready ? std::optional(partners) : std::nullopt;
}

// --- what the player is told of the next turn ---

bool BattleMonster::WillDoAbilityOnNextTurn() const {
    // A status matters only if it outlasts the coming turn. On turn 5 an expiration of 7 rules the
    // ability out, while 6 does not.
    for (ActorStatus status : {ActorStatus::Frozen, ActorStatus::Stunned, ActorStatus::Cursed})
        if (Has(status) && State().GetActorStatusExpiration(Id, status) >= State().GetTurnIndex() + 2) return false;
    // In PvP tokens alone decide; the countdown to the attack is not consulted.
    if (battle.IsPvPDungeon()) {
        int32_t requirement = GetPvPAbilityTokenRequirement();
        if (requirement > 0 && State().GetMonsterTokenCount(Id) >= requirement) return true;
        return GetPvPComboAbilityTokenRequirement() > 0 && ReadyComboMonsters();
    }
    if (State().GetMonsterTurnsUntilAttack(Id) > 1 || !State().GetMonsterAttemptAbilityOnNextAttack(Id)) return false;
    // A special skill without a status of its own is enough to announce an ability.
    for (SpecialSkills skill : Enumerate(MonsterData->SpecialSkills))
        if (CorrespondingActorStatus(skill) == ActorStatus::None) return true;
    using enum MonsterAbilityFlags;
    return std::ranges::any_of(MonsterData->Ability, [&](auto& id) {
        auto* ability = battle.Conf.abilities.Find(id);
        if (!ability) return false;
        auto flags = ability->MonsterFlags;
        // Abilities bound to spawn or death do not count for a normal turn unless they are
        // multiattacks. One that summons an ally counts only while the room can take another
        // monster.
        return HasAny(flags, Multiattack) || !HasAny(flags, ActivateAtSpawn | ActivateAtDeath | SpawnAlly) ||
               (HasAny(flags, SpawnAlly) && battle.Room()->CanSummonMonster());
    });
}

// A curse is left out on purpose of the forecast, since it rules out abilities but not the plain
// attack.
bool BattleMonster::WillAttack() const {
    return State().GetMonsterTurnsUntilAttack(Id) <= 1 && !Has(ActorStatus::Frozen | ActorStatus::Stunned);
}

// --- summons and children ---

std::shared_ptr<MonsterSummonedEvent> BattleMonster::TrySummonMonster() {
    // Null tells the caster that the ability cannot be used. Otherwise the newcomer is marked in
    // the live state right here, while the summon event itself is left to the caller.
    auto id = battle.Room()->FindSummonableMonster();
    if (id.IsEmpty()) return nullptr;
    battle.Room()->TryGetMonster(id)->SetSpawned();
    auto summoned = About<MonsterSummonedEvent>(id);
    summoned->SummoningMonsterId = Id;
    return summoned;
}

void BattleMonster::SetSpawned() {
    auto spawned = About<MonsterSetHasSpawnedEvent>(Id);
    spawned->HasSpawned = true;
    battle.Events.SilentPost(std::move(spawned));
}

std::shared_ptr<MonsterChildSpawnedEvent> BattleMonster::SpawnChildMonster(const BattleMonsterId& child) const {
    auto spawned = About<MonsterChildSpawnedEvent>(child);
    spawned->ParentMonsterId = Id;
    constexpr auto spawnsAtDeath = MonsterAbilityFlags::ActivateAtDeath | MonsterAbilityFlags::SpawnChild;
    // The first ability with both flags lends its hit effect; without one the event is returned
    // with no effect set here.
    for (auto& id : MonsterData->Ability)
        if (auto* ability = battle.Conf.abilities.Find(id); ability && HasAll(ability->MonsterFlags, spawnsAtDeath)) {
            spawned->MonsterCastHitEffectId = ability->MonsterCastHitEffectId;
            break;
        }
    return spawned;
}

// A child that never comes counts as dead.
std::shared_ptr<MonsterDiedEvent> BattleMonster::AbortChildMonster(const BattleMonsterId& child) {
    // The child must exist, since the result is used without a test. The event carries the PvP
    // points as they stand and adds none for this death.
    auto& monster = *battle.GetMonster(child);
    monster.HasDied = true;
    monster.SetHealth(0);
    auto died = About<MonsterDiedEvent>(child);
    died->IsUnspawned = true;
    died->TotalPvPPoints = battle.DungeonRewards->PvPPoints;
    return died;
}

}

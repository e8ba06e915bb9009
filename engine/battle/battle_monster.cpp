/*
 * Sets up an opponent, either a monster of a dungeon or a hero of the other party in PvP, and
 * enters it into the battle state. The constructor makes Base from the data and the place,
 * ApplyInitialAwakenSkills raises it with the skills found in the room, and PostInit derives
 * health, shield and tokens from the result and posts them in one event. That order matters, since
 * PostInit reads both Base and the awakened energy. Current health and statuses are then read from
 * LiveState by Id, while Base holds the stats it started with.
 */
#include "engine/battle/battle_monster.h"

#include "core/log.h"
#include "engine/battle/battle_engine.h"
#include "engine/battle/room.h"
#include "engine/battle/units.h"
#include "engine/config/config.h"
#include "engine/config/dungeon_data.h"
#include "engine/config/monster_data.h"
#include "engine/config/pvp_data.h"
#include "engine/foundation/arithmetic.h"
#include "engine/game/metagame.h"
#include "engine/player/hero.h"
#include "engine/player/player.h"
#include "engine/rules/heroes/hero_engine.h"
#include "engine/rules/map/maze_engine.h"

#include <algorithm>
#include <cmath>
#include <limits>

namespace Qor::Engine {

// An override replaces health, area strength and defence; the other stats still come from data.
// Outside PvP recovery is a flat 100 and armour penetration 0.
static BaseStats StatsOf(const MonsterData& data, const OverrideMonsterData* override, bool isPvP) {
    return {.Health = override ? override->Health : data.Health,
            .Attack = override ? override->AreaStrength : data.AreaStrength,
            .Defence = override ? override->Defence : data.Defence,
            .Recovery = isPvP ? data.PvpRecovery : 100,
            .Dodge = data.DodgeChance, .Accuracy = data.Accuracy, .CriticalChance = data.CriticalChance, .CriticalDamage = data.CriticalMult,
            .Reflect = data.ReflectChance, .Destroy = data.DestroyChance, .Leech = data.LeechChance,
            .ArmorPenetration = isPvP ? data.PvpArmorPenetration : 0};
}

// Base reads the member MonsterData, which is declared before it and so already holds the pointer
// moved out of data; keep that order in the class.
BattleMonster::BattleMonster(BattleEngine& battle, const Engine::MonsterDataId& kind, std::shared_ptr<const Engine::MonsterData> data, const QorNoise& noise,
                             Place place)
    : Id(place.Id), Index(place.Index), MonsterDataId(kind), MonsterData(std::move(data)),
      Base(StatsOf(*MonsterData, place.Override.get(), battle.IsPvPDungeon())), AwakenSkills(MonsterData->PvpAwakenSkills),
      DeathSorting(std::numeric_limits<int32_t>::max()), battle(battle), noise(noise), random(noise), spawnImmediately(place.SpawnImmediately) {
    auto* season = battle.IsPvPDungeon() ? battle.Setup.PvpSeasonData : nullptr;
    if (season && !MonsterData->PvpHero.IsEmpty() && HasAny(MonsterData->Traits, season->BoostedTraits)) {
        auto level = LevelValues();
        // Taken of the hero's level values, not of Base: 150 in Base, 100 at the level and a boost
        // of 20 per cent give 170.
        for (auto stat : {&BaseStats::Health, &BaseStats::Attack, &BaseStats::Defence, &BaseStats::Recovery})
            Base.*stat += CeilPercentage(level.*stat, season->BoostPercentage);
    }
    BattleLog.Debug("BattleMonster {0} - Hp: {1}, Str: {2} Def: {3} ", MonsterData->Id, Base.Health, Base.Attack, Base.Defence);
}

// What percentages of awakened skills are taken of: the hero's own level where there is one.
BaseStats BattleMonster::LevelValues() const {
    auto& hero = MonsterData->PvpHero;
    // A plain monster gives a copy of Base as it is at the call, with what was added to it before.
    return hero.IsEmpty() ? Base : LevelValuesOf(battle.Metagame.HeroEngine->GetHero(hero));
}

std::vector<BattleMonster*> BattleMonster::Side() const {
    std::vector<BattleMonster*> side;
    for (auto& id : battle.Room()->MonsterIds()) side.push_back(battle.Room()->TryGetMonster(id));
    return side;
}

AwakenSkills BattleMonster::AffectingPassiveAwakenSkills() const { return AffectingAwakenSkills(Side(), *this, false); }
AwakenSkills BattleMonster::AffectingActiveAwakenSkills() const { return AffectingAwakenSkills(Side(), *this, true); }

void BattleMonster::ApplyInitialAwakenSkills() {
    // Call it once, when the room holds its monsters: Side() finds the skills there, and each call
    // adds to Base and the energy again.
    auto awakening = InitialAwakening(AffectingPassiveAwakenSkills(), LevelValues(), random);
    Add(Base, awakening.Stats);
    AwakenInitialSkillEnergy += awakening.SkillEnergy;
}

// --- what the state knows ---

const BattleState& BattleMonster::State() const { return battle.Events.LiveState; }
bool BattleMonster::Has(ActorStatus status) const { return HasAny(State().GetActorStatus(Id), status); }
int32_t BattleMonster::Health() const { return State().GetMonsterHealth(Id); }
int32_t BattleMonster::HealthAfter(int32_t heal) const {
    // At 95 of 100 a heal of 10 gives 100; at 120 of 100 it stays 120. A negative heal changes
    // nothing.
    return std::max(Health(), std::min(Health() + heal, State().GetMonsterMaxHealth(Id)));
}
bool BattleMonster::IsAlive() const { return Health() > 0; }
bool BattleMonster::HasSpawned() const { return State().HasMonsterSpawned(Id); }
bool BattleMonster::WasKilledWithStateDamage() const { return State().WasMonsterKilledWithStateDamage(Id); }

void BattleMonster::SetHealth(int32_t health) {
    auto changed = About<MonsterHealthChangeEvent>(Id);
    changed->NewHealth = health;
    battle.Events.SilentPost(std::move(changed));
}

// --- entering the room ---

void BattleMonster::PostInit() {
    auto& globals = *battle.Conf.globals;
    float factor = 1;
    for (Traits trait : Enumerate(MonsterData->Traits)) factor *= battle.Conf.traits.At(trait).HealthBonus;
    int32_t maxHealth = Base.Health;
    if (battle.IsPvPDungeon()) {
        auto& skill = battle.GetSkill(battle.EnemyLeaderSkill);
        auto element = MonsterData->Elements.empty() ? Elements::None : MonsterData->Elements[0];
        if (skill.AppliesTo(element, MonsterData->Traits)) maxHealth += CeilPercentage(maxHealth, skill.HealthBoost);
    }
    // With a maximum of 1000 and a trait factor of 1.2 it enters with 1200 of 1000, which
    // HealthAfter leaves standing.
    int32_t health = int32_t(std::lrintf(factor * float(maxHealth)));       // the traits' part lies above the maximum
    // A guild boss goes on with the health it has left; at 0 or less the computed health is kept.
    // The maximum isn't touched.
    if (!battle.GuildBossEventId.IsEmpty() && battle.Metagame.Player.GuildBossHpLeft() > 0) health = battle.Metagame.Player.GuildBossHpLeft();
    auto& maze = *battle.Metagame.MazeEngine;
    if (battle.IsMazeDungeon())
        if (auto saved = maze.TryGetMazeBossHealth(maze.GetDungeonSectionId(battle.MazeId, battle.DungeonData.Id), Index, MonsterDataId)) {
            // At least 1, so that a boss saved at 0 still enters alive.
            health = std::max(1, saved->Health);
            if (saved->MaxHealth > 0) maxHealth = saved->MaxHealth;
        }

    auto entered = About<MonsterEnteredEvent>(Id);
    entered->Health = health;
    entered->MaxHealth = maxHealth;
    // Depends on health and maximum, so it has to come after the saved values have replaced them.
    entered->Elements = int32_t(MonsterData->GetElementsForHealth(health, maxHealth));
    entered->TurnsUntilAttack = random.Next().Between(1, MonsterData->TurnDelay + 1);
    entered->AttemptAbilityOnNextAttack = random.Next().WithPercentage(MonsterData->SpecialProb);
    entered->HasSpawned = spawnImmediately;
    // A share of the maximum, so extra health from traits doesn't enlarge the shield: 1000 at a
    // multiplier of 0.5 gives 500.
    if (battle.IsPvPDungeon())
        entered->PvpShield = entered->MaxPvpShield = int32_t(std::lrintf(float(maxHealth) * globals.PvpDefendingPartyInitialShieldMultiplier));
    auto tokensOf = [&](const AbilityData* ability, int32_t requirement) {
        int32_t tokens = MayBeCharged(ability) ? AwakenInitialSkillEnergy : 0;
        if (battle.IsPvPDungeon()) {
            if (globals.PvpDefendingPartyInitialSkillTokensPct > 0)
                tokens = CeilPercentage(requirement, std::min(100, globals.PvpDefendingPartyInitialSkillTokensPct));
            tokens += std::max(0, globals.PvpDefendingPartyInitialSkillTokens);
        }
        return std::min(tokens, requirement);
    };
    entered->TokenCount = tokensOf(GetPvPAbilityData(), GetPvPAbilityTokenRequirement());
    entered->ComboTokenCount = tokensOf(GetPvPComboAbilityData(), GetPvPComboAbilityTokenRequirement());
    // Health() and HasSpawned() read the state, so they tell of this monster only once this event
    // is in.
    battle.Events.SilentPost(std::move(entered));
}

}

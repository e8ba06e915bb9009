/*
 * Works out how strong heroes and parties are, and which heroes suit a dungeon. Power is one
 * weighted sum of stats and ability levels, used for a held hero, for a bare kind and, added up,
 * for a party. The party totals all go through GetTotal, which picks its accessors from a table by
 * stat and adds runes, awakened skills, season and leader in that order. Recommendations test a
 * hero's traits against the monsters of a maze dungeon, whose list is kept for the last one asked
 * about, or else against the current PvP season.
 */
#include "engine/battle/trait_effects.h"
#include "engine/config/ability_data.h"
#include "engine/config/config.h"
#include "engine/config/dungeon_data.h"
#include "engine/config/globals.h"
#include "engine/config/hero_data.h"
#include "engine/config/monster_data.h"
#include "engine/config/pvp_data.h"
#include "engine/foundation/arithmetic.h"
#include "engine/game/metagame.h"
#include "engine/player/hero.h"
#include "engine/player/rune.h"
#include "engine/rules/arena/pvp_engine.h"
#include "engine/rules/heroes/hero_engine.h"
#include "engine/rules/heroes/party_engine.h"
#include "engine/rules/map/maze_engine.h"

#include <algorithm>

namespace Qor::Engine {

// --- power ---

static float Power(int32_t health, int32_t attack, int32_t defence, int32_t recovery, int32_t abilityLevels, float attackMultiplier) {
    // With health 1000, attack 500, defence 200, recovery 100, two ability levels and a multiplier
    // of 1, this is 100 + 100 + 50 + 40 + 10 = 300. The multiplier touches attack alone: at 1.5
    // the same hero has 350.
    return float(health) / 10 + float(attack) * attackMultiplier / 5 + float(defence) * 0.25f + float(recovery) / 2.5f + 5 * float(abilityLevels);
}

int32_t HeroEngine::GetHeroPower(const HeroId& id, float attackMultiplier) const {
    auto& hero = GetHero(id);
    int32_t abilityLevels = hero.AbilityLevel() + hero.ComboAbilityLevel();
    return int32_t(Power(hero.Health(), hero.Attack(), hero.Defence(), hero.Recovery(), abilityLevels, attackMultiplier));
}

HeroEngine::BaseStats HeroEngine::GetHeroBaseStats(const HeroDataId& kind) const {
    auto& data = conf.heroes.At(kind);
    auto& balanced = conf.heroAlignmentDatas.At(Hero::NeutralAlignment);
    // The fraction is cut off, not rounded: 105 percent of 333 is 349.65 and becomes 349.
    auto aligned = [](int32_t value, float percentage) { return int32_t(float(value) * (percentage / 100)); };
    return {aligned(data.HealthMax, balanced.Health), aligned(data.AttackMax, balanced.Attack), aligned(data.DefenceMax, balanced.Defence),
            aligned(data.RecoveryMax, balanced.Recovery)};
}

int32_t HeroEngine::GetHeroPower(const HeroDataId& kind) const {
    auto stats = GetHeroBaseStats(kind);
    // A bare kind has no ability levels of its own, so a fixed 2 stands in for the sum of both
    // abilities.
    return int32_t(Power(stats.Health, stats.Attack, stats.Defence, stats.Recovery, 2, 1));
}

// Without the first test an empty slot would count as lent whenever no friend's hero is set,
// because both ids would be empty.
bool HeroEngine::IsLent(const HeroId& hero) const { return !hero.IsEmpty() && hero == metagame.PartyEngine->PartyFriendHero; }

// Against a guild's boss a lent hero makes the others strike harder.
int32_t HeroEngine::GetPartyPower(const std::vector<HeroId>& heroes, bool guildBossEvent) const {
    bool boosted = guildBossEvent && !metagame.PartyEngine->PartyFriendHero.IsEmpty();
    // The boost is a percentage on top of 100, so 50 gives a multiplier of 1.5. The division must
    // be done in float, or the fraction would be lost.
    float attackMultiplier = boosted ? float(conf.globals->GuildBossReinforcementAtkBoost + 100) / 100 : 1;
    int32_t power = 0;
    // The lent hero raises the multiplier of the others but adds no power itself.
    for (auto& hero : heroes)
        if (!hero.IsEmpty() && HasHero(hero) && !IsLent(hero)) power += GetHeroPower(hero, attackMultiplier);
    return power;
}

// --- totals of a party ---

struct TotalledStat {
    // Key of the row. GetTotal uses the row it finds without testing for a miss, so a stat must
    // have a row in the table below before it's passed there.
    RuneStat Stat;
    int32_t (Hero::*Base)() const;
    int32_t AwakenSkillData::*AwakenBoost;
    // A function rather than a member pointer, because health is a plain field of SkillData while
    // the other three boosts are calls with arguments.
    int32_t (*LeaderBoost)(const SkillData& skill);
};
static const TotalledStat totalledStats[] = {
    {RuneStat::Health, &Hero::BaseHealth, &AwakenSkillData::HealthBoost, [](const SkillData& skill) { return skill.HealthBoost; }},
    {RuneStat::Attack, &Hero::BaseAttack, &AwakenSkillData::AtkBoost, [](const SkillData& skill) { return skill.AtkBoost(1, 0); }},
    {RuneStat::Defence, &Hero::BaseDefence, &AwakenSkillData::DefBoost, [](const SkillData& skill) { return skill.DefBoost(1, 0); }},
    {RuneStat::Recovery, &Hero::BaseRecovery, &AwakenSkillData::RecBoost, [](const SkillData& skill) { return skill.RecBoost(1, 0); }},
};

// What awakened skills of the party always add to one of its heroes. Those that depend on a hand or on luck don't count.
static int32_t AwakenBoosts(const std::vector<const Hero*>& party, const Hero& hero, int32_t base, int32_t AwakenSkillData::*boost) {
    int32_t total = 0;
    for (auto* other : party)
        for (auto& skill : other->GetAllAwakenSkillDatas()) {
            // A hero's own skills reach it whatever their range; those of the others must be meant
            // for the party.
            bool reaches = other == &hero || skill->Range == AwakenSkillRange::Party;
            // A chance below 1 counts as certain, just like one above 99; anything from 1 to 99 is
            // left out as luck.
            bool isCertain = skill->HandCond == AwakenSkillHandCondition::None && (skill->Chance < 1 || skill->Chance > 99);
            if (!reaches || !isCertain) continue;
            // Percentages are taken of the base and not of the running total, so the order of
            // heroes and skills doesn't change the result.
            if (skill->BoostType == AwakenBoostType::Absolute) total += (*skill).*boost;
            else if (skill->BoostType == AwakenBoostType::Pct) total += CeilPercentage(base, (*skill).*boost);
        }
    return total;
}

int32_t HeroEngine::GetTotal(RuneStat stat, const std::vector<HeroId>& ids, const SkillDataId& leaderSkill, bool isPvP,
                             std::optional<Elements> only) const {
    auto& parts = *std::ranges::find(totalledStats, stat, &TotalledStat::Stat);
    auto* leader = conf.skills.Find(leaderSkill);
    auto* season = isPvP ? metagame.PvPEngine->GetCurrentPvPSeasonData() : nullptr;
    // The party is gathered in full before anything is added up, since each hero's awaken boosts
    // depend on all the others.
    std::vector<const Hero*> party;
    for (auto& id : ids)
        if (!id.IsEmpty() && HasHero(id) && !IsLent(id)) party.push_back(&GetHero(id));
    int32_t total = 0;
    for (auto* hero : party) {
        auto& kind = hero->HeroData();
        // Heroes of other elements are skipped here and not while gathering, so their skills still
        // boost those that count.
        if (only && hero->Elements() != *only) continue;
        int32_t base = (hero->*parts.Base)();
        // Order matters from here on. Runes, awakened skills and the season work from the base,
        // while the leader's percentage is taken of the sum so far and must come last. With a base
        // of 1000 brought to 1300 by runes and skills, a season of 10 percent adds 100, and a
        // leader of 20 percent then adds 280, making 1680.
        int32_t value = RuneUtils::CalculateTrueStat(hero->Runes(), stat, base) + AwakenBoosts(party, *hero, base, parts.AwakenBoost);
        if (season && HasAny(kind.Traits, season->BoostedTraits)) value += CeilPercentage(base, season->BoostPercentage);
        if (leader && leader->AppliesTo(kind.Elements, kind.Traits)) value += CeilPercentage(value, parts.LeaderBoost(*leader));
        total += value;
    }
    return total;
}

static int32_t TotalOf(const Metagame& metagame, RuneStat stat, PartyType type, bool isPvP, std::optional<Elements> only = {}) {
    auto& parties = *metagame.PartyEngine;
    return metagame.HeroEngine->GetTotal(stat, parties.GetFullParty(type), parties.GetCurrentParty(type).LeaderSkill, isPvP, only);
}
int32_t HeroEngine::GetTotalHealth(PartyType party, bool isPvP) const { return TotalOf(metagame, RuneStat::Health, party, isPvP); }
int32_t HeroEngine::GetTotalDefense(PartyType party, bool isPvP) const { return TotalOf(metagame, RuneStat::Defence, party, isPvP); }
int32_t HeroEngine::GetTotalRecovery(PartyType party, bool isPvP) const { return TotalOf(metagame, RuneStat::Recovery, party, isPvP); }
// Unlike the other totals, attack is counted for heroes of one element at a time.
int32_t HeroEngine::GetTotalAttack(PartyType party, Elements element, bool isPvP) const {
    return TotalOf(metagame, RuneStat::Attack, party, isPvP, element);
}

// --- who is recommended ---

const std::vector<std::shared_ptr<const MonsterData>>& HeroEngine::MonstersInMaze(const DungeonData& dungeon) {
    auto& mazes = *metagame.MazeEngine;
    auto maze = mazes.GetCurrentMazeId();
    // Both maze and dungeon must match, as the same dungeon can hold other monsters in another
    // maze. The returned reference is to the kept list, so a call for another dungeon replaces
    // what it refers to.
    if (lastMazeDungeon.Maze == maze && lastMazeDungeon.Dungeon == dungeon.Id) return lastMazeDungeon.Monsters;
    lastMazeDungeon = {maze, dungeon.Id, {}};
    auto noise = MazeEngine::CreateMazeNoise(mazes.GetMazeData(maze), dungeon);
    for (int32_t room = 0; room < int32_t(dungeon.Rooms.size()); room++)
        for (auto& entry : mazes.CreateMazeMonsters(noise, dungeon, room).Monsters)
            lastMazeDungeon.Monsters.push_back(conf.monsters.At(entry.Monster));
    return lastMazeDungeon.Monsters;
}

HeroRecommended HeroEngine::GetHeroRecommendedStatus(const HeroId& id, const DungeonId& dungeonId) {
    auto* dungeon = conf.dungeons.Find(dungeonId);
    // An unknown dungeon is treated as one without PvP, which gives Neutral.
    if (!dungeon || !dungeon->IsMazeDungeon) return GetHeroRecommendedStatus(id, dungeon && dungeon->IsPvPDungeon());
    auto* section = conf.sections.Find(metagame.MazeEngine->GetDungeonSectionId(metagame.MazeEngine->GetCurrentMazeId(), dungeonId));
    if (!section) return HeroRecommended::Neutral;                          // the maze has ended
    auto& kind = GetHero(id).HeroData();
    bool isSuggested = HasAny(kind.Traits, section->Traits), strong = false;
    for (auto& monster : MonstersInMaze(*dungeon)) {
        auto element = monster->Elements.empty() ? Elements::None : monster->Elements[0];
        // The probe hits for 100, so the result reads as a percentage: above 100 the hero is
        // strong against this monster, below it weak.
        int32_t damage = ApplyTraitsToDamage(conf, kind, 100, monster->Traits, element).Damage;
        // One bad match decides, whatever the hero does to the rest: results of 150 and 80 give
        // Negative, 150 and 100 count as strong.
        if (damage < 100 || TestTraitImmunity(conf, kind.Traits, monster->Traits) != Traits::None) return HeroRecommended::Negative;
        strong |= damage > 100;
    }
    if (strong && isSuggested) return HeroRecommended::HighlyPositive;
    return strong || isSuggested ? HeroRecommended::Positive : HeroRecommended::Neutral;
}

HeroRecommended HeroEngine::GetHeroRecommendedStatus(const HeroId& hero, bool isPvP) const {
    auto* season = isPvP ? metagame.PvPEngine->GetCurrentPvPSeasonData() : nullptr;
    return season && HasAny(GetHero(hero).HeroData().Traits, season->BoostedTraits) ? HeroRecommended::Positive : HeroRecommended::Neutral;
}

}

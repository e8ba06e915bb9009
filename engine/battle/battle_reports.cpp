/*
 * Writes developer reports on a battle to the debug log. The two Log methods gather what differs
 * between heroes and monsters into a Unit, and StatLines then computes the stats of both in one
 * way. StatusLines adds the active statuses, and header, stats and statuses go out as a single log
 * entry. The figures are read from the live state and the configuration, and nothing in the battle
 * is changed.
 */
#include "core/log.h"
#include "engine/battle/battle_engine.h"
#include "engine/battle/battle_hero.h"
#include "engine/battle/units.h"
#include "engine/config/ability_data.h"
#include "engine/config/config.h"
#include "engine/config/globals.h"
#include "engine/config/hero_data.h"
#include "engine/config/monster_data.h"
#include "engine/foundation/unit_flags.h"
#include "engine/game/metagame.h"
#include "engine/rules/arena/pvp_engine.h"

#include <algorithm>

// Where the numbers of a unit come from, for developers.
namespace Qor::Engine {

// Each value is preceded by a line break, so the dump starts with an empty line and an empty state
// gives an empty string.
std::string BattleEngine::DumpState() const {
    std::string dump;
    for (auto& value : Events.LiveState.Values().Values()) dump += "\n" + value;
    return dump;
}

namespace {
// Read with the same index as AllStats, so both must keep the same order and length. StatLines
// also relies on attack being entry 0.
constexpr std::string_view StatLabels[] = {"ATK", "DEF", "REC", "DODGE", "ACCURACY", "CRIT CHANCE", "CRIT", "REFLECT", "DESTROY", "LEECH"};

struct Unit {
    BattleActorId Id;
    Engine::Elements Elements;
    Engine::Traits Traits;
    // Health and PartySize are filled in after construction and must be set before StatLines,
    // which uses them to decide whether and how strongly skills apply.
    SkillData::Moment Moment;
    SkillDataId LeaderSkill, FriendSkill;
    std::string AttackNotes[2];                                             // for the attack line of heroes
    bool IsHero = false;
};
}

static std::string StatLines(const BattleEngine& battle, const Unit& unit) {
    // Both formats receive the same eleven arguments; the monster one just skips the positions for
    // notes, friend skill and stacks. The leading closing tag ends the red that the label opens.
    constexpr std::string_view hero = "{0}</color><color=magenta>{1}</color><color=maroon>{2}</color> <color=yellow>[leader: {3}%, "
        "friend/reinf: {4}%, active_leader: {5}%, active_friend: {6}%, active_buff: {7}%, active_debuff: {8}%, active_leader_stack: {9}, "
        "active_friend_stack: {10}]</color>";
    constexpr std::string_view monster = "{0}</color> <color=yellow>[leader: {3}%, active_leader: {5}%, active_buff: {7}%, active_debuff: {8}%]</color>";
    auto& state = battle.Events.LiveState;
    auto activeLeader = state.GetActiveLeaderSkill(unit.Id), activeFriend = state.GetActiveFriendSkill(unit.Id);
    int32_t leaderStacks = state.GetSkillStackCount(activeLeader), friendStacks = state.GetSkillStackCount(activeFriend);
    std::string lines;
    for (size_t i = 0; i < AllStats.size(); i++) {
        auto& stat = AllStats[i];
        auto boost = [&](const SkillDataId& id, int32_t stacks) { return (battle.GetSkill(id).*stat.SkillBoost)(unit.Moment.Health, stacks); };
        // Passive skills count only if they apply to the unit's elements, traits and moment, and
        // they have no stacks. The active skills below go through boost directly, with their stack
        // counts.
        auto passive = [&](const SkillDataId& id) {
            return battle.GetSkill(id).AppliesTo(unit.Elements, unit.Traits, unit.Moment) ? boost(id, 0) : 0;
        };
        int32_t leader = passive(unit.LeaderSkill), reinforcement = passive(unit.FriendSkill);
        int32_t byLeader = boost(activeLeader, leaderStacks), byFriend = boost(activeFriend, friendStacks);
        int32_t buff = state.GetActorStatusValue(unit.Id, stat.Boosted), debuff = state.GetActorStatusValue(unit.Id, stat.Decreased);
        // Passive boosts add up, but of the active friend skill, leader skill and buff only the
        // largest counts. Leader 20, reinforcement 10, actives 30, 15 and 25, debuff 20: (20 + 10
        // + 30 + 100) * 80 / 100 = 128, printed as 28% (=1.28x).
        int32_t total = (leader + reinforcement + std::max({byFriend, byLeader, buff}) + 100) * (100 - debuff) / 100;
        bool isAttack = i == 0;
        auto label = !unit.IsHero && StatLabels[i] == "CRIT" ? "CRITICAL" : StatLabels[i];
        lines += Format("\n<color=red>{0}: ", label)
            + Format(unit.IsHero ? hero : monster, Format("{0}% (={1:0.###}x)", total - 100, float(total) * 0.01f), isAttack ? unit.AttackNotes[0] : "",
                     isAttack ? unit.AttackNotes[1] : "", leader, reinforcement, byLeader, byFriend, buff, debuff, leaderStacks, friendStacks);
    }
    return lines;
}

static std::string StatusLines(const BattleState& state, const BattleActorId& actor) {
    std::string lines;
    // A status that expires at turn 7 shows 2 turns left when the turn index is 5.
    for (ActorStatus status : Enumerate(state.GetActorStatus(actor)))
        lines += Format("\n<color=cyan>- {0} ({1}) {2} turns left</color>", status, state.GetActorStatusValue(actor, status),
                        state.GetActorStatusExpiration(actor, status) - state.GetTurnIndex());
    return lines.empty() ? "\n<color=cyan>No active statuses.</color>" : lines;
}

void BattleEngine::LogHeroStatus(const BattleHeroId& heroId) const {
    auto& hero = GetHero(heroId);
    Unit unit = {heroId, hero.Elements(), hero.HeroData.Traits, {}, Setup.LeaderSkill, Setup.ReinforcementSkill, {}, true};
    // Heroes are measured by the combined health of the party, whereas a monster's report uses its
    // own percentage.
    unit.Moment.Health = Events.LiveState.GetCombinedHealthPct();
    // The unit's own side comes first, so LogMonsterStatus passes the two counts the other way
    // round.
    unit.Moment.PartySize = PartySizesToRelative(int32_t(heroIds.size()), int32_t(LiveMonsters().size()));
    bool isReinforced = IsGuildBossDungeon() && !Setup.ReinforcementHero.IsEmpty();
    // A configured boost of 50 shows as 1.5x. Both notes are only printed beside ATK; the total
    // that StatLines computes does not contain them.
    unit.AttackNotes[0] = Format(" (guildboss: {0:0.###}x)", isReinforced ? 1 + float(Conf.globals->GuildBossReinforcementAtkBoost) / 100 : 1.0f);
    unit.AttackNotes[1] = Format(" (fort: {0:0.###}x)", IsPvPDungeon() ? Metagame.PvPEngine->PvPCurrentWinStreakAttackMultiplier() : 1.0f);
    auto header = Format("<color=lime>Outputting status of hero {0}</color> <color=lime>({1})</color> <color=yellow>{2}</color>", heroId,
                         hero.HeroData.Id, hero.HeroData.Name());
    BattleLog.Debug("{0}{1}{2}", header, StatLines(*this, unit), StatusLines(Events.LiveState, heroId));
}

void BattleEngine::LogMonsterStatus(const BattleMonsterId& monsterId) const {
    auto& state = Events.LiveState;
    auto& data = GetMonsterData(monsterId);
    // The monster's list of elements is merged into one flag value. Its friend skill stays empty,
    // so the reinforcement part of the sum comes from the default skill.
    Unit unit = {monsterId, CombineFlags(data.Elements), data.Traits, {}, EnemyLeaderSkill, {}, {}, false};
    unit.Moment.Health = state.GetMonsterHealthPct(monsterId);
    unit.Moment.PartySize = PartySizesToRelative(int32_t(LiveMonsters().size()), int32_t(heroIds.size()));
    auto report = Format("<color=orange>Outputting status of monster {0}</color> <color=orange>({1})</color> <color=yellow>{2}</color>", monsterId,
                         data.Id, data.Name());
    report += Format("\n<color=lime>Health={0}/{1}</color>", state.GetMonsterHealth(monsterId), state.GetMonsterMaxHealth(monsterId));
    // The PvP shield is listed only in PvP dungeons, and has no turns left to show, unlike the
    // ordinary shield below.
    if (int32_t shield = state.GetMonsterPvpShield(monsterId); IsPvPDungeon() && shield > 0)
        report += Format("\n<color=lime>PvP Shield={0}/{1}</color>", shield, state.GetMonsterMaxPvpShield(monsterId));
    if (int32_t shield = state.GetMonsterShield(monsterId); shield > 0)
        report += Format("\n<color=lime>Shield={0}/{1} ({2} turns left)</color>", shield, state.GetMonsterMaxShield(monsterId),
                         state.GetMonsterShieldExpiration(monsterId) - state.GetTurnIndex());
    BattleLog.Debug("{0}{1}{2}", report, StatLines(*this, unit), StatusLines(state, monsterId));
}

}

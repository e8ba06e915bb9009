/*
 * Decides which monsters a room holds and later builds them. The first half yields ids, and for a
 * guild boss also its overrides. The second turns such a setup into battle monsters, slot by slot,
 * together with the reserves that may be summoned and the children that come at a death. These are
 * all created up front but marked as not spawned; summonLists and spawnMapping record whom they
 * may follow.
 */
#include "engine/battle/battle_engine.h"
#include "engine/battle/battle_monster.h"
#include "engine/battle/room.h"
#include "engine/battle/room_filling.h"
#include "engine/config/ability_data.h"
#include "engine/config/config.h"
#include "engine/config/dungeon_data.h"
#include "engine/config/globals.h"
#include "engine/config/monster_data.h"
#include "engine/game/metagame.h"
#include "engine/rules/guild/guild_boss_engine.h"

#include <algorithm>

namespace Qor::Engine {

// --- which monsters a room has, decided before the run ---

std::vector<MonsterDataId> Room::CreateMonstersNormal(Metagame& metagame, const QorNoise& noise, const DungeonData& dungeon,
                                                      const RoomData& room, bool firstTimeMonsters) {
    if (firstTimeMonsters) return room.FirstTimeMonsters;
    // The order counts: a defined monster keeps the rare ones out, and the pool fills only what
    // the others leave.
    RoomFilling filling(metagame.Conf, room);
    filling.AddDefinedMonsters(metagame.Conf.GetMonsterPoolMonsterIds(room.DefinedMonsters));
    filling.AddRareMonsters(dungeon, noise);
    filling.AddDrawnMonsters(metagame.Conf.GetMonsterPoolMonsterIds(room.MonsterPool), noise["PoolMonster"]);
    // A member isn't moved by a plain return, so without std::move the list would be copied.
    return std::move(filling.Monsters);
}

RoomMonsters Room::CreateMonstersGuildBoss(Metagame& metagame, const GuildBossEventDataId& event) {
    auto& bosses = *metagame.GuildBossEngine;
    RoomMonsters boss;
    boss.Monsters.push_back({0, bosses.GetCurrentGuildBossDataId(event)});
    boss.Overrides.push_back(bosses.GetCurrentGuildBossOverrideData(event, bosses.GetGuildBossLevel()));
    return boss;
}

// --- the monsters themselves, made when the room is entered ---

// A drawn order, but with the strongest in the middle.
static void OrderSlots(RoomMonsters& setup, const QorConfig& conf, const QorNoise& noise) {
    auto& monsters = setup.Monsters;
    // An override belongs to the monster in the same slot, so whatever moves one list has to move
    // the other alike.
    auto& overrides = setup.Overrides;
    noise.Shuffle(monsters);
    noise.Shuffle(overrides);
    if (monsters.size() < 3) return;
    size_t middle = monsters.size() / 2;
    auto level = [&](size_t slot) { return conf.monsters.At(monsters[slot].Monster)->Level; };
    // The middle holds the highest level seen so far, so one pass is enough. Levels 5, 2, 9 become
    // 2, 5, 9 and then 2, 9, 5. Equal levels stay where they are.
    for (size_t i = 0; i < monsters.size(); i++) {
        if (level(i) <= level(middle)) continue;
        std::swap(monsters[i], monsters[middle]);
        if (i < overrides.size()) std::swap(overrides[i], overrides.at(middle));
    }
}

// Whether one of a monster's abilities has all of these flags.
static bool HasAbility(const QorConfig& conf, const MonsterData& monster, MonsterAbilityFlags flags) {
    // One ability must carry all the flags by itself; two that have one each don't count.
    return std::ranges::any_of(monster.Ability, [&](auto& id) {
        auto* ability = conf.abilities.Find(id);                            // without it he fights on with the others
        return ability && HasAll(ability->MonsterFlags, flags);
    });
}

BattleMonster& Room::AddMonster(const std::string& id, int32_t index, bool spawned, const MonsterDataId& kind,
                                std::shared_ptr<const OverrideMonsterData> override) {
    BattleMonsterId monsterId(id);
    // The noise is chosen by id and not by the order of creation, so adding another monster
    // doesn't change which branch this one gets.
    auto monster = std::make_unique<BattleMonster>(battle, kind, battle.Conf.monsters.At(kind), noises.Monsters[id],
                                                   BattleMonster::Place{monsterId, index, spawned, std::move(override)});
    monsterIds.push_back(monsterId);
    return *monsters.Add(monsterId, std::move(monster));
}

void Room::CreateMonsters(RoomMonsters setup) {
    constexpr auto Summons = MonsterAbilityFlags::SpawnAlly;
    auto& conf = battle.Conf;
    // In PvP the given order stays, because slot 0 supplies the leader skill below.
    if (!battle.IsPvPDungeon()) OrderSlots(setup, conf, noises.Room["Shuffle"]);
    battle.EnemyLeaderSkill = SkillDataId("None");
    bool roomSummons = std::ranges::any_of(setup.Monsters, [&](auto& entry) { return HasAbility(conf, *conf.monsters.At(entry.Monster), Summons); });

    for (size_t slot = 0; slot < setup.Monsters.size(); slot++) {
        auto& entry = setup.Monsters[slot];
        auto& data = *conf.monsters.At(entry.Monster);
        auto override = slot < setup.Overrides.size() ? setup.Overrides[slot] : nullptr;
        // The id comes from the entry's number, not from the slot, so it stays with the monster
        // through the shuffle.
        auto& monster = AddMonster(Format("bm{0}", entry.Number), entry.Number, true, entry.Monster, override);
        if (slot == 0 && battle.IsPvPDungeon()) battle.EnemyLeaderSkill = data.PvpLeaderSkill;

        // Each slot gets a list, even if it stays empty. The reference holds until the next
        // emplace_back, and nothing called in this pass adds a list.
        auto& summonList = summonLists.emplace_back();
        if (roomSummons && !HasAbility(conf, data, Summons)) {
            summonList.push_back(monster.Id);
            // The monster in the slot counts as the first of its list. With a SummonMaxDepth of 3,
            // number 2 has bm2, bm2s1 and bm2s2. The copies share its override, and summoners get
            // none.
            for (int32_t copy = 1; copy < conf.globals->SummonMaxDepth; copy++)
                summonList.push_back(AddMonster(Format("bm{0}s{1}", entry.Number, copy), -1, false, entry.Monster, override).Id);
        }
        AddChildren(entry, setup.Multiplier);
    }
}

// The chain of monsters that the death of a slot's monster sets free, one after the other. They grow with the maze as the others do.
void Room::AddChildren(const RoomMonsters::Entry& entry, const MazeMonsterMultiplierData* multiplier) {
    constexpr auto SpawnsAtDeath = MonsterAbilityFlags::SpawnChild | MonsterAbilityFlags::ActivateAtDeath;
    auto& conf = battle.Conf;
    BattleMonsterId parentId(Format("bm{0}", entry.Number));
    const MonsterData* parent = conf.monsters.At(entry.Monster).get();
    // Taken from the slot's own monster and kept for the whole chain, so a boss's children grow by
    // the boss multipliers whatever their own type.
    bool isBoss = parent->Type == MonsterType::Boss;
    // The limit also ends a chain in which a monster leads back to itself.
    for (int32_t depth = 0; depth < conf.globals->DeathrattleSpawnMaxDepth; depth++) {
        if (parent->ChildId.IsEmpty() || !HasAbility(conf, *parent, SpawnsAtDeath)) return;
        auto& child = *conf.monsters.At(parent->ChildId);
        auto override = multiplier ? MultiplyStats(child, *multiplier, isBoss, size_t(battle.MazeDungeonIndex)) : nullptr;
        auto& spawned = AddMonster(Format("bm{0}c{1}", entry.Number, depth), -1, false, parent->ChildId, std::move(override));
        // Each link hangs on the one before: bm2 leads to bm2c0, and that to bm2c1.
        spawnMapping.Add(parentId, spawned.Id);
        parentId = spawned.Id;
        parent = &child;
    }
}

}

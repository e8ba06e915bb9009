#pragma once

#include "core/ordered_map.h"
#include "core/routine.h"
#include "engine/foundation/enums.h"
#include "engine/foundation/hand.h"
#include "engine/foundation/ids.h"
#include "engine/foundation/noise.h"
#include "engine/fwd.h"

#include <memory>
#include <vector>

namespace Qor::Engine {

struct OverrideMonsterData;
struct MazeMonsterMultiplierData;

// The monsters that a room starts with, numbered through the whole dungeon.
struct RoomMonsters {
    struct Entry {
        int32_t Number;
        MonsterDataId Monster;
    };
    std::vector<Entry> Monsters;
    std::vector<std::shared_ptr<const OverrideMonsterData>> Overrides;
    std::shared_ptr<const MazeMonsterMultiplierData> Multiplier;            // in the maze
    bool FirstTimeMonsters = false;
};

// One room of a run: turns of the player and of the monsters until one side has fallen.
class Room {
public:
    struct Noises { QorNoise Room, Monsters, Player; };
    Room(BattleEngine& battle, const RoomDataId& id, int32_t index, bool finalRoom, Noises noises);
    ~Room();

    Routine RoomRoutine(RoomMonsters monsters);

    const Engine::RoomDataId RoomDataId;
    const int32_t Index;                                                    // from 1
    const bool FinalRoom;
    bool Won = false, GiveUp = false, Restart = false;                      // the outcome, once the routine has ended
    ScreenType ExitScreen = ScreenType::MainMenuNavigation;

    const RoomData& Data() const;
    Engine::PlayerTurn* PlayerTurn() { return playerTurn.get(); }           // null between turns
    const Engine::PlayerTurn* PlayerTurn() const { return playerTurn.get(); }
    const std::vector<BattleMonsterId>& MonsterIds() const { return monsterIds; }
    BattleMonster* TryGetMonster(const BattleMonsterId& monster) const;
    BattleMonsterId GetMonsterChild(const BattleMonsterId& monster) const;  // what its death spawns, or the empty id
    std::vector<BattleMonster*> LiveMonsterObjects() const;                 // spawned and alive, in the room's order
    std::vector<BattleMonster*> LiveAndUnspawnedMonsterObjects() const;
    std::vector<BattleMonsterId> LiveMonsters() const;
    std::vector<BattleMonsterId> LiveAndUnspawnedMonsters() const;

    // --- monsters of a room (room_monsters.cpp) ---
    static std::vector<MonsterDataId> CreateMonstersNormal(Metagame& metagame, const QorNoise& noise, const DungeonData& dungeon,
                                                           const RoomData& room, bool firstTimeMonsters);
    static RoomMonsters CreateMonstersGuildBoss(Metagame& metagame, const DungeonData& dungeon, const GuildBossEventDataId& event);
    void CreateMonsters(const RoomMonsters& monsters);

    // --- summons (room_summons.cpp) ---
    BattleMonsterId FindSummonableMonster();
    bool CanSummonMonster() const;
    std::vector<std::shared_ptr<MonsterDiedEvent>> AbortUnsummonedMonsters();
    std::vector<BattleMonsterId> GetSummonableMonstersBehind(const BattleMonsterId& monster) const;
private:
    Routine DungeonWin();
    Routine DungeonEnd();
    void ApplyLeaderSkillToDeck(std::vector<Card>& cards);
    void ApplyAwakenSkillsToDeck(std::vector<Card>& cards);

    BattleEngine& battle;
    Noises noises;
    RandomState random;
    std::vector<BattleMonsterId> monsterIds;
    OrderedMap<BattleMonsterId, std::unique_ptr<BattleMonster>> monsters;
    OrderedMap<BattleMonsterId, BattleMonsterId> spawnMapping;
    std::vector<std::vector<BattleMonsterId>> summonLists;
    std::unique_ptr<Engine::PlayerTurn> playerTurn;
};

}

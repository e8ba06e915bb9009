#pragma once

#include "core/ordered_map.h"
#include "core/routine.h"
#include "engine/foundation/enums.h"
#include "engine/foundation/hand.h"
#include "engine/foundation/ids.h"
#include "engine/foundation/noise.h"
#include "engine/fwd.h"
#include "engine/messages/event.h"

#include <memory>
#include <string>
#include <typeindex>
#include <utility>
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
    std::vector<std::shared_ptr<const OverrideMonsterData>> Overrides;      // one for each monster, or none at all
    const MazeMonsterMultiplierData* Multiplier = nullptr;                  // in the maze
    bool FirstTimeMonsters = false;
};

// One room of a run: turns of the player and of the monsters until one side has fallen.
class Room {
public:
    struct Noises { QorNoise Room, Monsters, Player; };
    Room(BattleEngine& battle, const RoomDataId& id, int32_t index, bool finalRoom, Noises noises);
    ~Room();

    Routine RoomRoutine(RoomMonsters setup);

    const Engine::RoomDataId RoomDataId;
    const RoomData& Data;
    const int32_t Index;                                                    // from 1
    const bool FinalRoom;
    bool Won = false, GiveUp = false, Restart = false;                      // the outcome, once the routine has ended
    ScreenType ExitScreen = ScreenType::MainMenuNavigation;
    int32_t DeathCount = 0;                                                 // gives the dying monsters their order

    Engine::PlayerTurn* PlayerTurn() const { return playerTurn.get(); }     // null between turns
    const std::vector<BattleMonsterId>& MonsterIds() const { return monsterIds; }
    BattleMonster* TryGetMonster(const BattleMonsterId& monster) const;     // null when it isn't of this room
    BattleMonsterId GetMonsterChild(const BattleMonsterId& monster) const;  // what its death spawns, or the empty id
    std::vector<BattleMonster*> LiveMonsterObjects() const;                 // spawned and alive, in the room's order
    std::vector<BattleMonster*> LiveAndUnspawnedMonsterObjects() const;
    std::vector<BattleMonsterId> LiveMonsters() const;
    std::vector<BattleMonsterId> LiveAndUnspawnedMonsters() const;

    // --- monsters of a room (room_monsters.cpp) ---
    static std::vector<MonsterDataId> CreateMonstersNormal(Metagame& metagame, const QorNoise& noise, const DungeonData& dungeon,
                                                           const RoomData& room, bool firstTimeMonsters);
    static RoomMonsters CreateMonstersGuildBoss(Metagame& metagame, const GuildBossEventDataId& event);
    void CreateMonsters(RoomMonsters setup);

    // --- summons (room_summons.cpp) ---
    BattleMonsterId FindSummonableMonster();                                // the empty id when none can come
    bool CanSummonMonster() const;
    SharedList<MonsterDiedEvent> AbortUnsummonedMonsters();                 // those that never came count as dead
    std::vector<BattleMonsterId> ExpectedChildren() const;
    std::vector<BattleMonsterId> GetSummonableMonstersBehind(const BattleMonsterId& monster) const;
private:
    void Enter(RoomMonsters setup);
    void PostPreRoomEntered();
    void BuildDecks();
    void BeginPlayerTurn();
    void EndPlayerTurn();
    Routine OpponentTurn();
    void ActivateHealSkills();
    void Revive();
    void PostRoomFinished(bool final, std::vector<std::type_index> prerequisites);
    Routine DungeonWin();                                                   // room_end.cpp
    Routine DungeonEnd();
    void OfferToContinue();
    void Decide(const BattleAction& action);
    void TryContinue(int32_t price);
    void AskForGems(int32_t price);
    BattleMonster& AddMonster(const std::string& id, int32_t index, bool spawned, const MonsterDataId& kind,
                              std::shared_ptr<const OverrideMonsterData> override);
    void AddChildren(const RoomMonsters::Entry& entry, const MazeMonsterMultiplierData* multiplier);
    BattleMonsterId NextSummonable(const std::vector<BattleMonsterId>& summonList) const;
    void ApplyLeaderSkillToDeck(std::vector<Card>& cards);
    void ApplyAwakenSkillsToDeck(std::vector<Card>& cards) const;

    BattleEngine& battle;
    const Noises noises;
    RandomState random;                                                     // over the player's noise
    std::vector<BattleMonsterId> monsterIds;
    OrderedMap<BattleMonsterId, std::unique_ptr<BattleMonster>> monsters;
    OrderedMap<BattleMonsterId, BattleMonsterId> spawnMapping;              // parent to child
    std::vector<std::vector<BattleMonsterId>> summonLists;                  // one for each slot; empty where nobody waits
    Deck deck, tutorialDeck, overrideDeck;
    std::unique_ptr<Engine::PlayerTurn> playerTurn;
    enum class Decision { Open, Forfeit, Continue, Win } decision = Decision::Open;        // after the party has fallen
};

}

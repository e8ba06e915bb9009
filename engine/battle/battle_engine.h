#pragma once

#include "core/ordered_map.h"
#include "core/routine.h"
#include "engine/battle/battle_state.h"
#include "engine/battle/dungeon_rewards.h"
#include "engine/foundation/enums.h"
#include "engine/foundation/hand.h"
#include "engine/foundation/ids.h"
#include "engine/foundation/noise.h"
#include "engine/fwd.h"
#include "engine/game/rule_engine.h"
#include "engine/messages/event.h"

#include <deque>
#include <memory>
#include <optional>
#include <string>
#include <typeindex>
#include <utility>
#include <vector>

namespace Qor::Engine {

struct RoomMonsters;
struct TraitDamage;

// A skill that waits for a later moment of the turn.
struct DelayedSkillActivation {
    Engine::TriggerCondition TriggerCondition;
    Engine::Hand Hand;
};

// What a run starts with.
struct BattleSetup {
    QorNoise Noise, PlayerNoise;                                            // the run's own; the player's draws of this run
    std::vector<HeroId> BaseHeroIds;
    HeroId ReinforcementHero;                                               // empty when none is lent
    SkillDataId LeaderSkill, ReinforcementSkill;
    const Engine::DungeonData* DungeonData = nullptr;
    Engine::DungeonState DungeonState = Engine::DungeonState::Open;
    std::string ChallengeType;                                              // names the kind of run in the metrics
    int32_t PartyIndex = 0;
    int32_t OverrideCombinedHealth = 0;                                     // the health of a party that enters hurt
    std::string PvpBattleId;
    const PvPSeasonData* PvpSeasonData = nullptr;
    const PvPLeagueData* PvpLeagueData = nullptr;
    std::shared_ptr<Pb::Game::PvPPlayerInfo> PvpOpponentPlayerInfo;
    int32_t PvpOpponentPartyPower = 0;
};

// One run through a dungeon: its rooms, heroes, rewards and events. The host steps DungeonRoutine; the player's moves come
// through SendAction; the battle screen reads the queries, which change nothing, and asks heroes and monsters themselves.
class BattleEngine : public std::enable_shared_from_this<BattleEngine>, RuleEngine {
public:
    BattleEngine(QorGame& game, BattleSetup setup);
    ~BattleEngine();

    Routine DungeonRoutine();                                               // yields the events of the run, then ends
    void SendAction(std::shared_ptr<BattleAction> action) { ActionQueue.push_back(std::move(action)); }
    std::shared_ptr<BattleAction> TakeAction() {                            // only while there is one
        auto action = std::move(ActionQueue.front());
        ActionQueue.pop_front();
        return action;
    }
    void EventsPost(std::shared_ptr<GameEvent> event) { Events.Post(std::move(event)); }
    BattleState State() const { return Events.State(); }
    using RuleEngine::SendChange;

    // --- the run ---
    QorGame& Game;
    Engine::Metagame& Metagame;
    QorConfig& Conf;
    const BattleSetup Setup;
    const Engine::DungeonData& DungeonData;
    BattleEventQueue Events;
    std::deque<std::shared_ptr<BattleAction>> ActionQueue;                  // moves that nobody has taken yet
    std::shared_ptr<Engine::DungeonRewards> DungeonRewards;                 // everything won so far
    SkillDataId EnemyLeaderSkill;
    GuildBossEventDataId GuildBossEventId;
    int32_t GuildBossLevel = 0;
    MazeDataId MazeId;
    int32_t MazeDungeonIndex = 0, GlobalMazeDungeonIndex = 0;               // in its section, in the whole maze
    const int32_t BattleId;                                                 // names the run in the metrics
    int32_t ContinuesUsed = 0;
    int32_t CurrentRoomIndex = 0;                                           // from 1
    int32_t TurnsTaken = 0, Turns21 = 0, TurnsBelow21 = 0, TurnsAbove21 = 0, TotalValueBelow21 = 0, TotalValueAbove21 = 0;
    int32_t ReflectStatDamagePercentagePlayer, DestroyStatDamagePercentagePlayer, LeechStatHealPercentagePlayer;
    int32_t ReflectStatDamagePercentageEnemy, DestroyStatDamagePercentageEnemy, LeechStatHealPercentageEnemy;
    int32_t TotalMonsterHealth = 0, TotalMonsterHealthDepleted = 0;
    std::vector<DelayedSkillActivation> DelayedSkills;

    bool IsGuildBossDungeon() const;
    bool IsPvPDungeon() const;
    bool IsMazeDungeon() const;
    bool MonsterHealthDepleted(int32_t amount);                             // true once a run, when PvP points are added for the damage
    int32_t TotalMonsterHealthDepletedPercentage() const;
    void UpdateMazeProgress();
    Challenge DescribeChallenge() const;                                    // for reports
    std::optional<Challenge> DescribeDefence() const;                       // the same battle as a PvP opponent has it

    // --- rooms and units (battle_queries.cpp) ---
    Engine::Room* Room() { return room.get(); }                             // null before the first room
    const Engine::Room* Room() const { return room.get(); }
    int32_t NumRoomsInDungeon() const;
    const std::vector<BattleHeroId>& Heroes() const { return heroIds; }     // in party order
    std::vector<BattleHero*> HeroObjects() const;
    BattleHero& GetHero(const BattleHeroId& hero) const;                    // throws for somebody who is not in the party
    BattleMonster* GetMonster(const BattleMonsterId& monster) const;        // also of earlier rooms; null when no room has it
    const MonsterData& GetMonsterData(const BattleMonsterId& monster) const;
    std::vector<BattleMonsterId> AllMonsters() const;
    std::vector<BattleMonsterId> LiveMonsters() const;                      // on the field
    std::vector<BattleMonsterId> LiveAndUnspawnedMonsters() const;
    BattleMonsterId AutoTargetMonsterId() const;                            // the empty id between turns
    int32_t ActiveHeroesCount() const;
    std::vector<std::string> HeroAbilitiesUsed() const;                     // in this turn
    const AbilityData* GetAbility(const AbilityDataId& ability) const;      // null for one that isn't known
    const SkillData& GetSkill(const SkillDataId& skill) const;              // one without effect where there is none

    // --- effectiveness, buffs, conditions (battle_queries.cpp) ---
    AttackEffectiveness GetHeroAttackEffectiveness(const BattleHeroId& hero, const BattleMonsterId& monster) const;
    AttackEffectiveness GetMonsterAttackEffectiveness(const BattleMonsterId& monster, const BattleHeroId& hero) const;
    AttackEffectiveness GetMonsterAttackEffectiveness(Elements monster, Elements hero) const;
    AttackType GetMonsterAttackType(const BattleMonsterId& monster) const;
    bool WillMonsterDoAbilityOnNextTurn(const BattleMonsterId& monster) const;
    int32_t GetMonsterComboTokenRequirement(const BattleMonsterId& monster) const;
    // How much statuses and skills raise or lower the stat that an ability works with, in per cent.
    int32_t GetHeroAbilityBuff(const BattleHeroId& hero, const Hand& hand) const;
    int32_t GetHeroComboAbilityBuff(const BattleHeroId& hero, const Hand& hand) const;
    int32_t GetMonsterAbilityBuff(const BattleMonsterId& monster) const;
    int32_t GetMonsterComboAbilityBuff(const BattleMonsterId& monster) const;
    bool HasHeroAbilityBeenUsed(const BattleHeroId& hero) const;            // in this turn
    bool HasHeroComboAbilityBeenUsed(const BattleHeroId& hero) const;
    static bool TestAwakenSkillHandCond(const AwakenSkillData& skill, const Hand& hand);
    static bool TestAwakenSkillHandCond(const AwakenSkillData& skill, const Hand& hand, const Hand& previousHand);     // just become true

    // --- damage, healing, shields, traits (battle_statuses.cpp) ---
    // The party's health changes at once; the event is for the caller to post.
    std::shared_ptr<HeroHealedEvent> HealHero(const BattleHeroId& hero, int32_t amount, bool refreshCombinedHealth, bool isLeech);
    void ReduceHealth(int32_t amount);
    struct AbsorbedDamage {
        int32_t Damage;                                                     // what the shield let through
        std::shared_ptr<PlayerShieldChangedEvent> ShieldChanged;            // to be posted; null when the shield took nothing
    };
    AbsorbedDamage ApplyPlayerShield(int32_t damage) const;
    int32_t ApplyRec(int32_t recovery, int32_t amount) const;
    int32_t ApplyMonsterDefence(int32_t strength, int32_t defence, int32_t armorPenetration) const;
    struct TraitEffects {
        std::vector<TraitDamage> Damages;
        int32_t Inflicted = 0, Blocked = 0;
    };
    TraitEffects ApplyTraits(int32_t damage, Traits target, Traits source, int32_t attackerStars) const;

    // --- statuses (battle_statuses.cpp) ---
    // What has changed since the state before: for the caller to post.
    SharedList<MonsterStatusChangeEvent> UpdateMonsterStatuses(const BattleState& before, std::type_index prerequisite) const;
    SharedList<HeroStatusChangeEvent> UpdateHeroStatuses(const BattleState& before, const Hand& hand, std::type_index prerequisite) const;
    SharedList<BattleActorEvent> UpdateActorStatuses(const BattleState& before, const Hand& hand, std::type_index prerequisite) const;
    SharedList<BattleEvent> UpdateShields(std::type_index prerequisite);    // those that end now; the state knows already
    void CheckMonsterImmunities();
    ActorStatus GetCombinedHeroStatuses() const;
    struct StatusTime { int32_t TurnsLeft = 0, TotalTurns = 0, Value = 0; };        // in turns of the player
    StatusTime GetMaxStatusLeft(ActorStatus status) const;                  // of the hero whom it stays with the longest
    StatusTime GetStatusLeft(const BattleActorId& actor, ActorStatus status) const;

    // --- battle items and tokens (battle_statuses.cpp) ---
    struct ItemUse {
        bool Allowed = false;
        ItemUseProhibitedReason Reason = ItemUseProhibitedReason::None;
        ActorStatus MissingStatus = ActorStatus::None;                      // that the item would take away
    };
    ItemUse CanUseSingleItem(const ItemDataId& item, const BattleHeroId& hero) const;
    ItemUse CanUseAreaItem(const ItemDataId& item) const;
    void FillSkillEnergy();
    void AddHeroToken(const BattleHeroId& hero, int32_t amount);

    // --- rewards (battle_rewards.cpp, battle_simulation.cpp) ---
    float ChanceToCapture(const MonsterData& monster) const;                // per cent
    const Hero* TryCaptureHero(const MonsterData& monster, int32_t captureIndex, const QorNoise& noise);       // null when nobody is captured
    struct MonsterReward {
        RewardType Type = RewardType::Nothing;
        std::shared_ptr<Engine::DungeonRewards> Rewards;                    // of this monster alone
    };
    MonsterReward AddReward(const MonsterData& monster, const QorNoise& noise);
    std::shared_ptr<Engine::DungeonRewards> SimulateDungeon();              // a run that nobody plays; null where that can't be

    // --- reports for developers (battle_reports.cpp) ---
    std::string DumpState() const;
    void LogHeroStatus(const BattleHeroId& hero) const;
    void LogMonsterStatus(const BattleMonsterId& monster) const;
private:
    Routine DungeonRoutine2();                                              // plays the rooms and posts what happens
    std::vector<MonsterDataId> MakePvPDefenders();
    std::vector<RoomMonsters> PrepareRooms();
    void PostDungeonEntered();
    void FinishTutorialStage();
    void TrackResult();
    void ReEquipItems();
    std::vector<std::shared_ptr<Pb::Game::MazeMonsterState>> GetBossStates() const;
    std::shared_ptr<BaseDungeonFinishedEvent> MakeGuildBossFinished() const;
    std::shared_ptr<BaseDungeonFinishedEvent> MakeMazeFinished() const;
    std::shared_ptr<BaseDungeonFinishedEvent> MakePvPFinished() const;
    void PostDungeonFinished();

    static bool DrawCapture(float percentage, const QorNoise& noise);
    RewardType AddCaptureReward(const MonsterData& monster, const QorNoise& noise, Engine::DungeonRewards& rewards);
    RewardType RandomizeReward(const LootChanceData& lootChances, const MonsterData& monster, const QorNoise& noise,
                               Engine::DungeonRewards& rewards);
    int32_t AddPvPRewards(const MonsterData& monster);
    std::shared_ptr<Rune> GetRuneReward(const LootChanceData& lootChances, const QorNoise& noise) const;

    std::vector<BattleHeroId> heroIds;
    OrderedMap<BattleHeroId, std::unique_ptr<BattleHero>> heroes;
    std::unique_ptr<Engine::Room> room;
    std::vector<std::unique_ptr<Engine::Room>> previousRooms;               // oldest first
    std::vector<std::pair<ItemDataId, int32_t>> equippedItems;              // and how many, as the run began
    int32_t initialCombinedHealth = 0, initialStartingHealth = 0;
};

}

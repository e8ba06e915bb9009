#pragma once

#include "engine/battle/state_tree.h"
#include "engine/foundation/enums.h"
#include "engine/foundation/ids.h"
#include "engine/messages/event.h"

#include <memory>
#include <string>
#include <string_view>

namespace Qor::Engine {

// How strong a status is, and from and to which turn it lasts.
struct StatusEntry { int32_t Value = 0, BeginTurn = 0, ExpireTurn = 0; };

// Everything that changes in a battle and that its screen may show: a tree of texts, into which every posted event is folded.
// A copy is a snapshot that never changes, so the presentation can look at the state that an event was made in.
//
//   TurnIndex, RoomIndex, CombinedHealth …                 of the battle
//   Actors=<id>=Health, TokenCount …                       of a hero or a monster
//   Actors=<id>=Status=<name>=<slot>=Begin, End, Value     statuses, which end by themselves as the turn index moves on
//   Actors=<id>=LeaderSkill=<skill>                        the turn in which an active skill stops; FriendSkill likewise
//   Skills=<id>=Stack                                      how often a skill has been stacked
//
// Reading a value that no event has set throws; statuses and skills that nobody has read as none.
class BattleState {
public:
    const StrTree& Values() const { return tree; }
    std::string GetValue(std::string_view key) const;                       // the first text below a key
    int32_t GetIntValue(std::string_view key) const;
    void UpdateState(const GameEvent& event);

    int32_t GetRoomIndex() const;
    int32_t GetTurnIndex() const;                                           // one more with each turn of either side
    int32_t GetCombinedHealth() const;
    int32_t GetCombinedMaxHealth() const;
    float GetCombinedHealthPct() const;                                     // 0 to 1
    int32_t GetShield() const;                                              // the party's
    int32_t GetMaxShield() const;
    int32_t GetShieldExpiration() const;

    bool GetHeroCanAct(const BattleHeroId& hero) const;
    int32_t GetHeroTokenCount(const BattleHeroId& hero) const;
    int32_t GetHeroComboTokenCount(const BattleHeroId& hero) const;

    int32_t GetMonsterHealth(const BattleMonsterId& monster) const;
    int32_t GetMonsterMaxHealth(const BattleMonsterId& monster) const;
    float GetMonsterHealthPct(const BattleMonsterId& monster) const;        // 0 to 1
    int32_t GetMonsterTurnsUntilAttack(const BattleMonsterId& monster) const;
    int32_t GetMonsterShield(const BattleMonsterId& monster) const;
    int32_t GetMonsterMaxShield(const BattleMonsterId& monster) const;
    int32_t GetMonsterShieldExpiration(const BattleMonsterId& monster) const;
    int32_t GetMonsterPvpShield(const BattleMonsterId& monster) const;
    int32_t GetMonsterMaxPvpShield(const BattleMonsterId& monster) const;
    int32_t GetMonsterTokenCount(const BattleMonsterId& monster) const;
    int32_t GetMonsterComboTokenCount(const BattleMonsterId& monster) const;
    Elements GetMonsterElements(const BattleMonsterId& monster) const;
    bool GetMonsterAttemptAbilityOnNextAttack(const BattleMonsterId& monster) const;
    bool GetMonsterDamageFlag(const BattleMonsterId& monster) const;
    bool HasMonsterSpawned(const BattleMonsterId& monster) const;
    bool WasMonsterKilledWithStateDamage(const BattleMonsterId& monster) const;

    // At the current turn. A status that begins later is active already, with the value 0.
    ActorStatus GetActorStatus(const BattleActorId& actor) const;
    int32_t GetActorStatusValue(const BattleActorId& actor, ActorStatus status) const;                 // the largest; 0 without the status
    int32_t GetActorStatusExpiration(const BattleActorId& actor, ActorStatus status) const;
    int32_t GetActorStatusBeginning(const BattleActorId& actor, ActorStatus status) const;
    SkillDataId GetActiveLeaderSkill(const BattleActorId& hero) const;      // the empty id when none is active
    SkillDataId GetActiveFriendSkill(const BattleActorId& hero) const;
    int32_t GetSkillStackCount(const SkillDataId& skill) const;
private:
    int32_t GetActorValue(const BattleActorId& actor, std::string_view property) const;
    int32_t GetActorStatusProperty(const BattleActorId& actor, ActorStatus status, int32_t StatusEntry::*property, bool hasBegun) const;
    SkillDataId GetActiveSkill(const BattleActorId& hero, std::string_view kind) const;

    StrTree tree;
};

// Events that only change the state. They are posted silently: nobody is shown them.
struct BattleStateChangeEvent : GameEvent {
    virtual StrTree Change(const StrTree& state) const = 0;
};
struct BattleStateSetValueEvent : BattleStateChangeEvent {
    BattleStateSetValueEvent(std::string key, int32_t value) : Key(std::move(key)), Value(std::to_string(value)) {}
    std::string Key, Value;                                                 // the whole path: Skills=rage=Stack
    StrTree Change(const StrTree& state) const override;
};
struct BattleStateRemoveKeyEvent : BattleStateChangeEvent {
    explicit BattleStateRemoveKeyEvent(std::string key) : Key(std::move(key)) {}
    std::string Key;
    StrTree Change(const StrTree& state) const override;
};

// An actor may have a status several times: where neither entry covers the other, both stand side by side.
struct BattleStateAddActorStatusEvent : BattleStateChangeEvent {
    BattleStateAddActorStatusEvent(BattleActorId actor, ActorStatus status, StatusEntry entry, int32_t currentTurn)
        : ActorId(std::move(actor)), Status(status), Entry(entry), CurrentTurn(currentTurn) {}
    BattleActorId ActorId;
    ActorStatus Status;                                                     // a single flag
    StatusEntry Entry;
    int32_t CurrentTurn;
    StrTree Change(const StrTree& state) const override;
};
struct BattleStateRemoveActorStatusEvent : BattleStateChangeEvent {
    BattleStateRemoveActorStatusEvent(BattleActorId actor, ActorStatus status) : ActorId(std::move(actor)), Status(status) {}
    BattleActorId ActorId;
    ActorStatus Status;                                                     // a single flag
    StrTree Change(const StrTree& state) const override;
};

// The events of a battle: each changes the live state when it is posted, also silently.
class BattleEventQueue : public EventQueue {
public:
    BattleState LiveState;
    BattleState State() const { return LiveState; }                         // a snapshot
protected:
    void DoPost(std::shared_ptr<GameEvent> event, bool silent) override;
};

}

/*
 * Plain data records that tell what happened in a battle, from entering a dungeon through the
 * turns of both sides to changes meant for the battle's state alone. Apart from TraitDamage, the
 * structs derive from BattleEvent, and those about one actor go through BattleHeroEvent or
 * BattleMonsterEvent, so that GetActorId answers for either side. Whoever posts an event fills its
 * fields; the few constructors here set just some starting values. Members named in FIELDS can be
 * walked with Visit, which is how GameEvent::ToString prints them, so a member declared outside
 * FIELDS stays out of the logs.
 */
#pragma once

#include "engine/foundation/enums.h"
#include "engine/foundation/hand.h"
#include "engine/messages/event.h"

#include <functional>

// What happens in a battle. An event carries those that it set off: they are posted silently, so that the battle's state knows
// them at once, and shown as parts of the outer one. Which fields enter the state: engine/battle/state_marks.cpp.
namespace Qor::Engine {

// Whom an event is about.
struct BattleEvent : GameEvent {};
// Lets code treat heroes and monsters alike when it needs nothing but the id. The reference points
// into the event, so it must not be kept longer than the event itself.
struct BattleActorEvent : BattleEvent { virtual const BattleActorId& GetActorId() const = 0; };
struct BattleHeroEvent : BattleActorEvent {
    // GetActorId hands this field out as a BattleActorId reference. That holds as long as
    // BattleHeroId derives from BattleActorId; if it were merely convertible, the reference would
    // point to a temporary that is already gone.
    FIELDS((BattleHeroId) HeroId)
    const BattleActorId& GetActorId() const override { return HeroId; }
};
struct BattleMonsterEvent : BattleActorEvent {
    // Derived events may name further monsters, but GetActorId keeps answering with this one: for
    // MonsterSummonedEvent it gives MonsterId and not SummoningMonsterId.
    FIELDS((BattleMonsterId) MonsterId)
    const BattleActorId& GetActorId() const override { return MonsterId; }
};
// Names a skill but no actor, so it does not fit into a list of BattleActorEvent.
struct BattleSkillEvent : BattleEvent { FIELDS((SkillDataId) SkillId) };

// Dialogs and tutorial slides.
struct BattleInfoEvent : BattleEvent {
    // FIELDS lists types and names without initial values, so a default such as this one is
    // assigned in the constructor. A poster whose dialog must be answered has to clear
    // AllowCancel.
    BattleInfoEvent() { AllowCancel = true; }
    // The event can wait for its prerequisites before anybody runs Calls, so whatever these
    // functions capture must still be alive then. Capture shared pointers or values rather than
    // references to locals.
    FIELDS((NotificationDataId) NotificationId, (std::vector<Value>) DescriptionVariables, (NamedTexts) AdditionalDescriptions,
           (std::string) Title, (std::string) Text, (std::vector<std::function<void()>>) Calls, (std::vector<HeroId>) Heroes,
           (std::shared_ptr<const IInAppProduct>) InAppProduct, (bool) AllowCancel, (bool) DeclineLoses)
};
struct BattleSlideEvent : BattleEvent {
    // The two lists of functions are separate and may differ in length. As with the dialogs, what
    // they capture has to outlive the wait in the queue.
    FIELDS((TutorialSlideDataId) SlideId, (std::vector<std::function<void()>>) EnableCalls,
           (std::vector<std::function<void()>>) DisableCalls, (bool) ForceCalls, (bool) HideHeroes)
};

// The run and its rooms.
struct DungeonEnteredEvent : BattleEvent {
    // The type is written Engine::DungeonId because the field of the same name hides it inside the
    // class; the same goes for other fields named after their type. The numbers are copies made
    // when the event was filled, while Battle is the shared engine itself, which may have moved on
    // by the time the event is shown.
    FIELDS((Engine::DungeonId) DungeonId, (std::shared_ptr<BattleEngine>) Battle, (int32_t) Shield, (int32_t) MaxShield,
           (int32_t) ShieldExpiration, (int32_t) ContinuesUsed, (int32_t) TurnIndex, (int32_t) CombinedHealth, (int32_t) CombinedMaxHealth)
};
// A cast to DungeonEnteredEvent accepts this class too, but its std::type_index is a different
// one. Code that compares type indexes must name the derived class.
struct GuildBossDungeonEnteredEvent : DungeonEnteredEvent { FIELDS((GuildBossEventDataId) GuildBossEventId) };
struct MazeDungeonEnteredEvent : DungeonEnteredEvent { FIELDS((MazeDataId) MazeId) };
struct PreRoomEnteredEvent : BattleEvent {
    // The lists refer to events defined further down. That works because a shared pointer needs
    // its target only declared, so the structs can stay grouped by subject instead of by
    // dependency.
    FIELDS((int32_t) RoomIndex, (int32_t) TurnIndex, (int32_t) MaxRooms, (int32_t) CombinedHealth,
           (SharedList<HeroHealedBetweenRoomsEvent>) HeroHealedBetweenRoomsEvents, (SharedList<HeroTokensAddedEvent>) HeroTokensAddedEvents,
           (SharedList<HeroComboTokensAddedEvent>) HeroComboTokensAddedEvents)
};
struct RoomEnteredEvent : BattleEvent {
    // The spawn abilities nest twice: each entry stands for one monster and holds its own list of
    // MonsterUseSpecialAbilityEvent.
    FIELDS((int32_t) RoomIndex, (Engine::DungeonId) DungeonId, (int32_t) MaxRooms, (TutorialSlideDataId) TutorialSlideId,
           (SharedList<MonsterUseAbilitiesAtSpawnEvent>) MonsterUseAbilitiesAtSpawnEvents)
};
struct RoomTransitionEvent : BattleEvent {};
struct RoomFinishedEvent : BattleEvent {
    // The four flags are independent fields and nothing here rules out odd combinations, so the
    // poster must set them consistently. DungeonRewards is shared and not const: a change made
    // through this pointer is seen by everyone who holds the same object.
    FIELDS((bool) Won, (bool) Final, (bool) GiveUp, (bool) Restart, (std::shared_ptr<Engine::DungeonRewards>) DungeonRewards,
           (int32_t) NextRoomIndex, (Engine::DungeonId) DungeonId, (int32_t) RoomIndex)
};
// There are two hero ids, the inherited one and that of the inner HeroHealedEvent. Setting one
// does not set the other, so the poster fills both.
struct HeroHealedBetweenRoomsEvent : BattleHeroEvent { FIELDS((std::shared_ptr<Engine::HeroHealedEvent>) HeroHealedEvent) };
struct ContinueDungeonEvent : BattleEvent { FIELDS((int32_t) ContinuesUsed) };
struct GuildBossContinueDungeonEvent : ContinueDungeonEvent { FIELDS((GuildBossEventDataId) GuildBossEventId) };
struct HeroesRevivedEvent : BattleEvent {
    // The lists are grouped by kind of change, not by hero. They may differ in length, so entries
    // that belong together are found by HeroId and not by position.
    FIELDS((SharedList<HeroStatusChangeEvent>) HeroStatusChangeEvents, (SharedList<HeroHealedEvent>) HeroHealedEvents,
           (SharedList<HeroTokensAddedEvent>) HeroTokensAddedEvents, (SharedList<HeroComboTokensAddedEvent>) HeroComboTokensAddedEvents)
};
struct DungeonRewardsChangeEvent : BattleEvent { FIELDS((std::shared_ptr<Engine::DungeonRewards>) DungeonRewards, (int32_t) PvPProgress) };

// The player's turn and the cards.
struct PlayerTurnEvent : BattleEvent { FIELDS((int32_t) TurnIndex) };
struct PlayerStatusEffectsEvent : BattleEvent {
    // Damage comes as one event for the whole party, healing as one event for each hero healed. A
    // shared pointer starts out null, so test PeriodicDamageEvent before using it.
    FIELDS((std::shared_ptr<Engine::PeriodicDamageEvent>) PeriodicDamageEvent, (SharedList<HeroHealedEvent>) HeroHealedEvents,
           (SharedList<HeroStatusChangeEvent>) HeroStatusChangeEvents, (int32_t) CombinedHealth)
};
struct PeriodicDamageEvent : BattleEvent {
    // Damages belongs to HeroIds by position: with damages 30 and 20, the second hero took 20.
    // Whoever adds a hero must add a damage in the same step.
    FIELDS((int32_t) NewCombinedHealth, (std::vector<BattleHeroId>) HeroIds, (std::vector<int32_t>) Damages, (int32_t) TotalDamage,
           (std::shared_ptr<Engine::HeroResistedDeathEvent>) HeroResistedDeathEvent)
};
struct BattleActionEvent : BattleEvent {
    // Holds the classes of BattleAction, to be compared with typeid(HitAction) and the like. A
    // std::type_index matches the exact class and knows nothing of bases. The member stands
    // outside FIELDS, so logs do not show it.
    std::vector<std::type_index> Actions;                                   // the moves that are allowed now
};
using IBattleActionEvent = BattleActionEvent;
// CanDeal and CanHit are stored beside the inherited Actions and not derived from it. Change them
// together, or two listeners will disagree about what the player may do.
struct PlayerActionEvent : BattleActionEvent { FIELDS((bool) CanDeal, (bool) CanHit, (ActorStatus) CombinedHeroStatuses) };
struct CardsDealtEvent : BattleEvent {
    FIELDS((Hand) InitialHand, (std::shared_ptr<Engine::HeroStrengthsUpdatedEventNew>) HeroStrengthsUpdatedEventNew)
};
struct PostCardsDealtEvent : BattleEvent {};
struct HitCardEvent : BattleEvent {
    // The overcharge hangs beside the drawn card, not inside it. Either pointer is null unless it
    // was set.
    FIELDS((std::shared_ptr<Engine::CardDrawnEvent>) CardDrawnEvent, (std::shared_ptr<Engine::OverchargeEvent>) OverchargeEvent)
};
struct CardDrawnEvent : BattleEvent {
    // Card is the one drawn and Hand the hand that goes with it. Hand is a member by value, not a
    // pointer into the battle, so each draw carries its own.
    FIELDS((Engine::Card) Card, (Engine::Hand) Hand, (std::shared_ptr<Engine::HeroStrengthsUpdatedEventNew>) HeroStrengthsUpdatedEventNew,
           (SharedList<DeactivateEvent>) DeactivateEvents, (SharedList<HeroTokensAddedEvent>) HeroTokensAddedEvents,
           (SharedList<HeroComboTokensAddedEvent>) HeroComboTokensAddedEvents,
           (SharedList<AwakenHandCondSkillActivatedEvent>) AwakenHandCondSkillActivatedEvents,
           (SharedList<HeroStatusChangeEvent>) HeroStatusChangeEvents)
};
struct OverchargeEvent : BattleEvent {
    // Both kinds of tokens are reported as one event for each hero concerned, so this event has no
    // HeroId of its own.
    FIELDS((SharedList<HeroTokensAddedEvent>) HeroTokensAddedEvents, (SharedList<HeroComboTokensAddedEvent>) HeroComboTokensAddedEvents)
};
struct HandChangedEvent : BattleEvent {
    FIELDS((Engine::Hand) Hand, (std::shared_ptr<Engine::HeroStrengthsUpdatedEventNew>) HeroStrengthsUpdatedEventNew)
};
struct AwakenHandCondSkillActivatedEvent : BattleHeroEvent {
    // The inherited HeroId is what GetActorId returns; the heroes in TargetIds have to be read
    // separately. SkillData points to const data, since several events may share one record.
    FIELDS((std::shared_ptr<const AwakenSkillData>) SkillData, (std::vector<BattleHeroId>) TargetIds, (Engine::Hand) Hand)
};
struct HeroStrengthsUpdatedEventNew : BattleEvent {
    // The lists belong together by position, so each hero needs an entry in all of them. Old and
    // new values travel side by side to let a listener show the step: PrevStrength 100 and
    // Strength 150 make a gain of 50. BattleState can be read but not written through this
    // pointer.
    FIELDS((std::shared_ptr<const Engine::BattleState>) BattleState, (std::vector<BattleHeroId>) HeroIds, (std::vector<bool>) AreaActivated,
           (std::vector<int32_t>) PrevMultiplier, (std::vector<int32_t>) Multiplier, (std::vector<int32_t>) PrevStrength,
           (std::vector<int32_t>) Strength)
};
struct StandEvent : BattleEvent {
    // Counter attacks reuse MonsterAttackEvent, so their actor is the monster. The types allow a
    // death to hang both in MonsterDiedEvents and in the DeathEvent of a MonsterDamagedEvent
    // further inside; code that walks the whole tree must take care not to count it twice.
    FIELDS((SharedList<DeactivateEvent>) DeactivateEvents, (SharedList<UseMeleeEvent>) UseMeleeEvents,
           (SharedList<MonsterDiedEvent>) MonsterDiedEvents, (SharedList<MonsterAttackEvent>) CounterAttackEvents,
           (SharedList<HeroTokensAddedEvent>) HeroTokensAddedEvents, (SharedList<HeroComboTokensAddedEvent>) HeroComboTokensAddedEvents)
};

// What heroes do.
struct UseMeleeEvent : BattleHeroEvent {
    // MeleeAttackEvents tell whether a blow was dodged or critical, MonsterDamagedEvents carry the
    // resulting numbers. Match them by MonsterId, as nothing here ties their lengths together.
    FIELDS((SharedList<MeleeAttackEvent>) MeleeAttackEvents, (SharedList<MonsterDamagedEvent>) MonsterDamagedEvents,
           (std::shared_ptr<HeroHealedEvent>) LeechHealEvent)
};
// Although it names both sides, the actor is the hero: GetActorId returns HeroId, and MonsterId is
// the target.
struct MeleeAttackEvent : BattleHeroEvent { FIELDS((BattleMonsterId) MonsterId, (bool) WasDodged, (bool) WasCritical) };
struct SpellCastEvent : BattleEvent {
    // A super has one caster and a combo several, hence two different inner events, each null
    // unless set. MonsterAffectedEvents holds the common base, so damage, healing and status
    // changes fit into one list; a reader has to cast each entry to learn what it is.
    FIELDS((bool) DidFinishRoom, (std::shared_ptr<Engine::SuperCastEvent>) SuperCastEvent,
           (std::shared_ptr<Engine::ComboCastEvent>) ComboCastEvent, (std::vector<BattleHeroId>) CasterIds,
           (std::vector<BattleHeroId>) HeroIds, (std::vector<BattleMonsterId>) MonsterIds, (std::vector<BattleHeroId>) SecondaryHeroIds,
           (std::vector<BattleMonsterId>) SecondaryMonsterIds, (AbilityDataId) AbilityId,
           (SharedList<HeroStatusChangeEvent>) HeroStatusChangeEvents, (SharedList<MonsterDiedEvent>) MonsterDiedEvents,
           (std::shared_ptr<Engine::PlayerShieldChangedEvent>) PlayerShieldChangedEvent,
           (SharedList<BattleMonsterEvent>) MonsterAffectedEvents, (SharedList<HeroHealedEvent>) HeroHealedEvents,
           (std::shared_ptr<Engine::HandChangedEvent>) HandChangedEvent, (std::shared_ptr<Engine::CardDrawnEvent>) CardDrawnEvent,
           (std::shared_ptr<HeroHealedEvent>) DrainLifeHealEvent, (bool) RefreshStats)
};
struct SuperCastEvent : BattleHeroEvent { FIELDS((int32_t) NewTokenCount, (AbilityDataId) AbilityId) };
// Derives from BattleEvent because a combo has several casters and GetActorId could name just one.
struct ComboCastEvent : BattleEvent { FIELDS((std::vector<BattleHeroId>) CasterIds, (AbilityDataId) AbilityId) };
struct TestAbilityEffectEvent : BattleHeroEvent {
    // Leaves both effect names empty. HeroId is not a parameter of either constructor and must be
    // assigned afterwards.
    explicit TestAbilityEffectEvent(AbilityDataId ability) : AbilityId(std::move(ability)) {}
    // The counterpart to the constructor above: here AbilityId keeps its default value, so a
    // reader can tell the cases apart by which members are filled.
    TestAbilityEffectEvent(std::string effect, std::string hitEffect) : EffectId(std::move(effect)), HitEffectId(std::move(hitEffect)) {}
    // These members are not in FIELDS, so the log text shows the inherited fields but neither the
    // ability nor the effects.
    AbilityDataId AbilityId;
    std::string EffectId, HitEffectId;
};
struct ItemUsedEvent : BattleEvent { FIELDS((ItemDataId) ItemId, (SharedList<ItemAppliedToHeroEvent>) ItemAppliedToHeroEvents) };
struct ItemAppliedToHeroEvent : BattleHeroEvent {
    // Statuses that are added come as a list, removal as a single event. Both use
    // HeroStatusChangeEvent, so the field that holds it tells the purpose.
    FIELDS((SharedList<HeroStatusChangeEvent>) HeroAddStatusEvents, (std::shared_ptr<HeroStatusChangeEvent>) HeroRemoveStatusEvent,
           (std::shared_ptr<Engine::HeroHealedEvent>) HeroHealedEvent, (std::shared_ptr<Engine::HeroTokensAddedEvent>) HeroTokensAddedEvent)
};

// What happens to heroes and to their party.
struct HeroHealedEvent : BattleHeroEvent {
    // Heroes share one pool of health: the event names the hero who was healed, but the resulting
    // figure is CombinedHealth. No event here carries the health of a single hero.
    FIELDS((int32_t) Amount, (int32_t) ActualAmount, (int32_t) CombinedHealth, (bool) RefreshCombinedHealth, (bool) IsLeech)
};
struct HeroResistedDeathEvent : BattleHeroEvent { FIELDS((int32_t) CombinedHealth) };
struct HeroStatusChangeEvent : BattleHeroEvent {
    // Status is given beside Added and Removed, so a listener can take over the first or show the
    // others without remembering what was there before.
    FIELDS((ActorStatus) Status, (ActorStatus) Added, (ActorStatus) Removed, (ActorStatus) CombinedHeroStatuses, (Engine::Hand) Hand)
};
// Carries both the step and the result: 2 tokens and 3 more give AddedTokens 3 and NewTokenCount
// 5. Taking over NewTokenCount twice still gives 5, whereas adding twice would give 8.
struct HeroTokensAddedEvent : BattleHeroEvent { FIELDS((int32_t) AddedTokens, (int32_t) NewTokenCount) };
struct HeroComboTokensAddedEvent : BattleHeroEvent { FIELDS((int32_t) AddedComboTokens, (int32_t) NewComboTokenCount) };
struct HeroAreaAttackActivatedEvent : BattleHeroEvent {};
// Has no fields of its own: the class says what happened and HeroId to whom. HeroDeactivatedEvent
// is a different class, with a flag.
struct DeactivateEvent : BattleHeroEvent {};
struct PlayerShieldChangedEvent : BattleEvent {
    // The old shield comes along so that the change can be shown without a lookup: PrevShield 40
    // and Shield 25 mean a loss of 15.
    FIELDS((int32_t) Shield, (int32_t) PrevShield, (int32_t) MaxShield, (int32_t) ShieldExpiration, (bool) IsReplenishment)
};

// The monsters' turn.
struct OpponentTurnEvent : BattleEvent {
    // MonstersAttacking is a number of its own and not computed from MonsterIds, so do not take it
    // for the length of the list.
    FIELDS((int32_t) TurnIndex, (int32_t) MonstersAttacking, (std::vector<BattleMonsterId>) MonsterIds)
};
// The entries may concern heroes or monsters; GetActorId works for both, while the details need a
// cast.
struct OpponentTurnUpdateActorStatusesEvent : BattleEvent { FIELDS((SharedList<BattleActorEvent>) ActorStatusChangeEvents) };
// The list holds plain BattleEvent because PlayerShieldChangedEvent has no actor, while
// MonsterShieldChangedEvent is a BattleMonsterEvent. BattleEvent is their nearest common base.
struct OpponentTurnUpdateShieldsEvent : BattleEvent { FIELDS((SharedList<BattleEvent>) ShieldChangedEvents) };
struct MonsterPlayTurnEvent : BattleMonsterEvent {
    // Which pointers are set shows what the monster did in its turn. MonsterMultiattackEvents
    // needs the Engine:: prefix too, since the field MonsterAttackEvent hides that type in this
    // class.
    FIELDS((std::shared_ptr<Engine::MonsterPreTurnEvent>) MonsterPreTurnEvent,
           (std::shared_ptr<Engine::MonsterElementsChangedEvent>) MonsterElementsChangedEvent, (bool) MonsterDidAct,
           (std::shared_ptr<Engine::MonsterUseSpecialAbilityEvent>) MonsterUseSpecialAbilityEvent,
           (std::shared_ptr<Engine::MonsterAttackEvent>) MonsterAttackEvent,
           (std::shared_ptr<Engine::MonsterUseSpecialSkillEvent>) MonsterUseSpecialSkillEvent,
           (SharedList<Engine::MonsterAttackEvent>) MonsterMultiattackEvents, (SharedList<HeroStatusChangeEvent>) HeroStatusChangeEvents,
           (SharedList<MonsterStatusChangeEvent>) MonsterStatusChangeEvents,
           (std::shared_ptr<Engine::MonsterTokensAddedEvent>) MonsterTokensAddedEvent,
           (std::shared_ptr<Engine::MonsterComboTokensAddedEvent>) MonsterComboTokensAddedEvent, (int32_t) TurnsUntilAttack,
           (int32_t) PrevTurnsUntilAttack)
};
struct MonsterPreTurnEvent : BattleMonsterEvent {
    FIELDS((BattleMonsterId) PreviousMonsterId, (int32_t) TurnsUntilAttack, (int32_t) PrevTurnsUntilAttack)
};
struct PostOpponentTurnEvent : BattleEvent {
    // Gathers the finished turns of the monsters, each with its own tree of events, and adds the
    // party's health once for all of them.
    FIELDS((SharedList<MonsterPlayTurnEvent>) MonsterPlayTurnEvents, (int32_t) MonstersAttacked, (std::vector<BattleMonsterId>) MonsterIds,
           (int32_t) CombinedHealth)
};

// What monsters do.
struct MonsterAttackEvent : BattleMonsterEvent {
    // The lists that describe single hits go with HeroIds by position, while AttackElements and
    // the health before and after belong to the whole attack. CounterDamageEvents run the other
    // way: they are damage done to monsters.
    FIELDS((std::vector<BattleHeroId>) HeroIds, (std::vector<int32_t>) Damages, (std::vector<AttackEffectiveness>) Effectivenesses,
           (std::vector<bool>) WasCritical, (std::vector<bool>) WasDodged, (std::vector<int32_t>) DestroyDamages, (Elements) AttackElements,
           (std::shared_ptr<Engine::PlayerShieldChangedEvent>) PlayerShieldChangedEvent,
           (SharedList<MonsterDamagedEvent>) CounterDamageEvents, (int32_t) PrevCombinedHealth, (int32_t) NewCombinedHealth,
           (std::shared_ptr<MonsterHealedEvent>) LeechHealEvent, (std::shared_ptr<Engine::HeroResistedDeathEvent>) HeroResistedDeathEvent,
           (bool) IsReflect)
};
struct MonsterUseAbilityDamage : BattleEvent {
    // Has no monster id, since it is no BattleMonsterEvent: the attacker is known from the
    // MonsterUseSpecialAbilityEvent that holds it as HeroesDamagedEvent. Unlike MonsterAttackEvent
    // it gives only the new combined health, not the previous one.
    FIELDS((int32_t) NewCombinedHealth, (std::vector<BattleHeroId>) HeroIds, (std::vector<int32_t>) Damages,
           (std::vector<bool>) WasCritical, (std::vector<bool>) WasDodged, (std::vector<int32_t>) DestroyDamages,
           (std::shared_ptr<MonsterHealedEvent>) LeechHealEvent, (std::shared_ptr<Engine::HeroResistedDeathEvent>) HeroResistedDeathEvent,
           (SharedList<MonsterDamagedEvent>) CounterDamageEvents, (int32_t) TotalDamage,
           (std::shared_ptr<Engine::PlayerShieldChangedEvent>) PlayerShieldChangedEvent)
};
struct MonsterUseSpecialSkillEvent : BattleMonsterEvent {
    FIELDS((SpecialSkills) SpecialSkill, (std::vector<BattleHeroId>) TargetHeroIds,
           (std::shared_ptr<Engine::MonsterAttackEvent>) MonsterAttackEvent, (SharedList<MonsterHealedEvent>) MonsterHealedEvents)
};
struct MonsterUseSpecialAbilityEvent : BattleMonsterEvent {
    // Targets can be on both sides, hence separate id lists for monsters and heroes. The inherited
    // MonsterId is the actor, and ComboMonsters is kept apart from it.
    FIELDS((AbilityDataId) AbilityId, (std::vector<BattleMonsterId>) ComboMonsters, (std::vector<BattleMonsterId>) TargetMonsterIds,
           (std::vector<BattleHeroId>) TargetHeroIds, (SharedList<MonsterHealedEvent>) MonsterHealedEvents,
           (SharedList<MonsterDamagedEvent>) MonsterDamagedEvents, (SharedList<HeroStatusChangeEvent>) HeroStatusChangeEvents,
           (SharedList<MonsterStatusChangeEvent>) MonsterStatusChangeEvents,
           (SharedList<MonsterShieldChangedEvent>) MonsterShieldChangedEvents,
           (std::shared_ptr<MonsterUseAbilityDamage>) HeroesDamagedEvent,
           (std::shared_ptr<PlayerShieldChangedEvent>) PlayerShieldRemovedEvent, (std::shared_ptr<MonsterHealedEvent>) DrainLifeHealEvent,
           (SharedList<MonsterTokensAddedEvent>) MonsterTokensAddedEvents,
           (SharedList<MonsterComboTokensAddedEvent>) MonsterComboTokensAddedEvents,
           (std::shared_ptr<Engine::MonsterSummonedEvent>) MonsterSummonedEvent)
};
struct MonsterUseAbilitiesAtSpawnEvent : BattleMonsterEvent { FIELDS((SharedList<MonsterUseSpecialAbilityEvent>) UseAbilityAtSpawnEvents) };
struct MonsterSummonedEvent : BattleMonsterEvent { FIELDS((BattleMonsterId) SummoningMonsterId) };
struct MonsterChildSpawnedEvent : BattleMonsterEvent { FIELDS((BattleMonsterId) ParentMonsterId, (std::string) MonsterCastHitEffectId) };

// What happens to monsters.
struct TraitDamage {
    // The initialisers keep a default-made entry from holding arbitrary values. This is a plain
    // entry of MonsterDamagedEvent::TraitDamages and cannot be posted.
    Traits Trait{};
    int32_t Damage = 0;
};
struct MonsterDamagedEvent : BattleMonsterEvent {
    // The parts of the damage and TotalDamage are separate fields; nothing here adds them up, so
    // the poster fills them to match. DeathEvent and MonsterResistedDeathEvent are null unless
    // set, and a reader tests them to learn how the blow ended.
    FIELDS((bool) DidAttemptDamage, (bool) WasCritical, (bool) WasDodged, (MonsterDamageSource) Source, (int32_t) AttackStrength,
           (int32_t) BaseDamage, (int32_t) TraitInflictedDamage, (int32_t) DestroyInflictedDamage, (int32_t) TotalDamage,
           (int32_t) ShieldedDamage, (bool) DidBlocking, (int32_t) BlowIndex, (int32_t) NewHealth, (int32_t) PrevHealth,
           (AttackEffectiveness) Effectiveness, (Engine::Elements) Elements, (std::vector<TraitDamage>) TraitDamages,
           (std::shared_ptr<MonsterDiedEvent>) DeathEvent, (SharedList<MonsterStatusChangeEvent>) MonsterStatusChangeEvents,
           (std::shared_ptr<Engine::MonsterShieldChangedEvent>) MonsterShieldChangedEvent,
           (std::shared_ptr<Engine::MonsterTurnsChangedEvent>) MonsterTurnsChangedEvent, (int32_t) TotalPvPProgress,
           (int32_t) TotalPvPPoints, (bool) TotalPvPProgressDidPassThreshold,
           (std::shared_ptr<Engine::MonsterHealedEvent>) MonsterHealedEvent,
           (std::shared_ptr<Engine::MonsterResistedDeathEvent>) MonsterResistedDeathEvent, (Traits) BlockedTraits,
           (Engine::Elements) AffectingElements)
};
struct MonsterHealthChangeEvent : BattleMonsterEvent { FIELDS((int32_t) NewHealth) };
struct MonsterHealedEvent : BattleMonsterEvent { FIELDS((int32_t) NewHealth, (int32_t) Amount, (bool) IsLeech) };
struct MonsterDiedEvent : BattleMonsterEvent {
    // A death can set off an ability, whose damage can bring further deaths, so the tree has no
    // fixed depth and has to be walked recursively. An event must not reach itself this way:
    // ToString would never return, and the shared pointers would keep each other alive.
    FIELDS((bool) Captured, (std::shared_ptr<Engine::DungeonRewards>) DungeonRewards, (Engine::RewardType) RewardType,
           (std::shared_ptr<Engine::MonsterStatusChangeEvent>) MonsterStatusChangeEvent,
           (std::shared_ptr<Engine::MonsterUseSpecialAbilityEvent>) MonsterUseSpecialAbilityEvent,
           (std::shared_ptr<Engine::MonsterChildSpawnedEvent>) MonsterChildSpawnedEvent,
           (SharedList<MonsterDiedEvent>) MonsterChildAbortedEvents, (bool) IsUnspawned, (bool) WasLastMonsterInDungeon,
           (int32_t) TotalPvPPoints)
};
struct MonsterResistedDeathEvent : BattleMonsterEvent { FIELDS((int32_t) NewHealth) };
struct MonsterStatusChangeEvent : BattleMonsterEvent { FIELDS((ActorStatus) Status, (ActorStatus) Added, (ActorStatus) Removed) };
struct MonsterResistedEvent : BattleMonsterEvent { FIELDS((ActorStatus) ResistedStatus) };
struct MonsterElementsChangedEvent : BattleMonsterEvent {
    // PrevElements and Elements have the enumeration type, IntElements is a plain number. The
    // three are filled separately.
    FIELDS((int32_t) IntElements, (Engine::Elements) PrevElements, (Engine::Elements) Elements)
};
struct MonsterShieldChangedEvent : BattleMonsterEvent {
    // Two shields are reported side by side, each with its previous and highest value.
    // ShieldExpiration exists just once, without a Pvp counterpart.
    FIELDS((int32_t) Shield, (int32_t) PrevShield, (int32_t) MaxShield, (int32_t) ShieldExpiration, (int32_t) PvpShield,
           (int32_t) PrevPvpShield, (int32_t) MaxPvpShield)
};
struct MonsterTurnsChangedEvent : BattleMonsterEvent { FIELDS((int32_t) TurnsUntilAttack, (int32_t) PrevTurnsUntilAttack) };
struct MonsterTokensAddedEvent : BattleMonsterEvent { FIELDS((int32_t) AddedTokens, (int32_t) NewTokenCount) };
// The step is called AddedTokens here but AddedComboTokens in the event for heroes, which matters
// to code that goes by field names.
struct MonsterComboTokensAddedEvent : BattleMonsterEvent { FIELDS((int32_t) AddedTokens, (int32_t) NewComboTokenCount) };

// Changes of the battle's state that nobody is shown.
struct SetCombinedHealthEvent : BattleEvent { FIELDS((int32_t) CombinedHealth) };
struct BattleHeroEnteredEvent : BattleHeroEvent { FIELDS((int32_t) TokenCount, (int32_t) ComboTokenCount, (bool) CanAct) };
struct HeroActivatedEvent : BattleHeroEvent { FIELDS((bool) Active) };
// Carries Active just as HeroActivatedEvent does. No constructor sets it, so the class name does
// not decide the value; the poster does.
struct HeroDeactivatedEvent : BattleHeroEvent { FIELDS((bool) Active) };
struct MonsterEnteredEvent : BattleMonsterEvent {
    // The full set of starting values for a monster. Elements is an int32_t here, not the
    // Engine::Elements of MonsterDamagedEvent.
    FIELDS((int32_t) MaxHealth, (int32_t) Health, (int32_t) TurnsUntilAttack, (int32_t) Shield, (int32_t) MaxShield,
           (int32_t) ShieldExpiration, (int32_t) PvpShield, (int32_t) MaxPvpShield, (int32_t) Elements, (bool) AttemptAbilityOnNextAttack,
           (int32_t) TokenCount, (int32_t) ComboTokenCount, (bool) DamageFlag, (bool) HasSpawned, (bool) WasKilledWithStateDamage)
};
// Changes one flag that MonsterEnteredEvent sets at the start under the same name. The three
// events below do likewise for theirs, so a renamed flag has to be renamed in both places.
struct MonsterAttemptAbilityOnNextAttackEvent : BattleMonsterEvent { FIELDS((bool) AttemptAbilityOnNextAttack) };
struct MonsterSetDamageFlagEvent : BattleMonsterEvent { FIELDS((bool) DamageFlag) };
struct MonsterSetHasSpawnedEvent : BattleMonsterEvent { FIELDS((bool) HasSpawned) };
struct MonsterSetWasKilledWithStateDamageEvent : BattleMonsterEvent { FIELDS((bool) WasKilledWithStateDamage) };

}

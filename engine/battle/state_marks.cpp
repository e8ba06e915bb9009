/*
 * Carries the fields of a battle event over into the state tree. MarkEvent copies the tree and
 * lets Dispatch find the event's own type, whose Mark overload then writes through a StateWriter.
 * Values of the battle lie directly under their key, those of a hero or monster under Actors and
 * the actor's id. The overloads copy what the event reports and work out nothing from the old
 * state, so marking the same event twice gives the same values as marking it once.
 */
#include "engine/battle/state_marks.h"

#include "core/dispatch.h"
#include "engine/messages/battle_events.h"

namespace Qor::Engine {

namespace {
// Keeps a reference to the caller's tree and puts a new tree in its place at each write, so the
// caller's tree must outlive the writer.
class StateWriter {
public:
    explicit StateWriter(StrTree& state) : state(state) {}
    void Battle(std::string_view key, int32_t value) { Write(StrTree::PathOf({key}), value); }
    // Health 120 of the actor bm2 becomes the text Actors=bm2=Health=120. Heroes and monsters
    // share this branch, so only their ids keep them apart.
    void Actor(const BattleActorId& actor, std::string_view key, int32_t value) {
        Write(StrTree::PathOf({"Actors", actor.StringValue(), key}), value);
    }
private:
    // Whatever stood below the path goes, so a key has one value after the write. Numbers are
    // stored as decimal text, and a bool arrives here as 1 or 0.
    void Write(const std::string& path, int32_t value) { state = state.ReplaceRaw(path, StrTree::CreateRaw(std::to_string(value))); }
    StrTree& state;
};

// --- the battle ---

void Mark(StateWriter& state, const DungeonEnteredEvent& event) {
    // The keys are part of the stored texts and go into the tree's hash, so a renamed key makes a
    // different state even if the values are the same.
    state.Battle("TurnIndex", event.TurnIndex);
    state.Battle("CombinedHealth", event.CombinedHealth);
    state.Battle("CombinedMaxHealth", event.CombinedMaxHealth);
    state.Battle("CombinedShield", event.Shield);
    state.Battle("CombinedMaxShield", event.MaxShield);
    state.Battle("CombinedShieldExp", event.ShieldExpiration);
    state.Battle("ContinuesUsed", event.ContinuesUsed);
}
void Mark(StateWriter& state, const PreRoomEnteredEvent& event) {
    state.Battle("RoomIndex", event.RoomIndex);
    state.Battle("TurnIndex", event.TurnIndex);
}
void Mark(StateWriter& state, const RoomEnteredEvent& event) { state.Battle("RoomIndex", event.RoomIndex); }
// A finished room already points to the next one, so the index moves on before that room is
// entered.
void Mark(StateWriter& state, const RoomFinishedEvent& event) { state.Battle("RoomIndex", event.NextRoomIndex); }
void Mark(StateWriter& state, const PlayerTurnEvent& event) { state.Battle("TurnIndex", event.TurnIndex); }
void Mark(StateWriter& state, const OpponentTurnEvent& event) { state.Battle("TurnIndex", event.TurnIndex); }
void Mark(StateWriter& state, const SetCombinedHealthEvent& event) { state.Battle("CombinedHealth", event.CombinedHealth); }
// The same three keys as at the dungeon's entry; both places have to change together.
void Mark(StateWriter& state, const PlayerShieldChangedEvent& event) {
    state.Battle("CombinedShield", event.Shield);
    state.Battle("CombinedMaxShield", event.MaxShield);
    state.Battle("CombinedShieldExp", event.ShieldExpiration);
}

// --- heroes ---

void Mark(StateWriter& state, const BattleHeroEnteredEvent& event) {
    state.Actor(event.HeroId, "CanAct", event.CanAct);
    state.Actor(event.HeroId, "TokenCount", event.TokenCount);
    state.Actor(event.HeroId, "ComboTokenCount", event.ComboTokenCount);
}
// Activation and deactivation both take the flag from the event instead of assuming 1 or 0.
void Mark(StateWriter& state, const HeroActivatedEvent& event) { state.Actor(event.HeroId, "CanAct", event.Active); }
void Mark(StateWriter& state, const HeroDeactivatedEvent& event) { state.Actor(event.HeroId, "CanAct", event.Active); }
void Mark(StateWriter& state, const HeroTokensAddedEvent& event) { state.Actor(event.HeroId, "TokenCount", event.NewTokenCount); }
void Mark(StateWriter& state, const HeroComboTokensAddedEvent& event) { state.Actor(event.HeroId, "ComboTokenCount", event.NewComboTokenCount); }
// The event brings the count that is left, so the cost needn't be known here.
void Mark(StateWriter& state, const SuperCastEvent& event) { state.Actor(event.HeroId, "TokenCount", event.NewTokenCount); }
void Mark(StateWriter& state, const ComboCastEvent& event) {
    // This event's count isn't read: the combo tokens of each caster go to 0, and other heroes
    // keep theirs.
    for (auto& caster : event.CasterIds) state.Actor(caster, "ComboTokenCount", 0);
}

// --- monsters ---

template<class Event>
void MarkShields(StateWriter& state, const Event& event) {
    // A template, because the events that use it need only have these five fields by the same
    // names, not a common base.
    state.Actor(event.MonsterId, "Shield", event.Shield);
    state.Actor(event.MonsterId, "MaxShield", event.MaxShield);
    state.Actor(event.MonsterId, "ShieldExp", event.ShieldExpiration);
    state.Actor(event.MonsterId, "PvpShield", event.PvpShield);
    state.Actor(event.MonsterId, "MaxPvpShield", event.MaxPvpShield);
}
// Writes the monster's full set of keys; the events below renew single ones or, for shields, a
// group.
void Mark(StateWriter& state, const MonsterEnteredEvent& event) {
    state.Actor(event.MonsterId, "Health", event.Health);
    state.Actor(event.MonsterId, "MaxHealth", event.MaxHealth);
    MarkShields(state, event);
    state.Actor(event.MonsterId, "Elements", event.Elements);
    state.Actor(event.MonsterId, "TurnsUntilAttack", event.TurnsUntilAttack);
    state.Actor(event.MonsterId, "TryAbility", event.AttemptAbilityOnNextAttack);
    state.Actor(event.MonsterId, "TokenCount", event.TokenCount);
    state.Actor(event.MonsterId, "ComboTokenCount", event.ComboTokenCount);
    state.Actor(event.MonsterId, "DamageFlag", event.DamageFlag);
    state.Actor(event.MonsterId, "HasSpawned", event.HasSpawned);
    state.Actor(event.MonsterId, "WasKilledWithStateDamage", event.WasKilledWithStateDamage);
}
// NewHealth is the health after the event, not a difference, so damage, healing and other changes
// are all written alike.
void Mark(StateWriter& state, const MonsterDamagedEvent& event) { state.Actor(event.MonsterId, "Health", event.NewHealth); }
void Mark(StateWriter& state, const MonsterHealthChangeEvent& event) { state.Actor(event.MonsterId, "Health", event.NewHealth); }
void Mark(StateWriter& state, const MonsterHealedEvent& event) { state.Actor(event.MonsterId, "Health", event.NewHealth); }
void Mark(StateWriter& state, const MonsterShieldChangedEvent& event) { MarkShields(state, event); }
// The same key as at the monster's entry, though the field has another name there.
void Mark(StateWriter& state, const MonsterElementsChangedEvent& event) { state.Actor(event.MonsterId, "Elements", event.IntElements); }
void Mark(StateWriter& state, const MonsterTurnsChangedEvent& event) { state.Actor(event.MonsterId, "TurnsUntilAttack", event.TurnsUntilAttack); }
void Mark(StateWriter& state, const MonsterAttemptAbilityOnNextAttackEvent& event) {
    state.Actor(event.MonsterId, "TryAbility", event.AttemptAbilityOnNextAttack);
}
void Mark(StateWriter& state, const MonsterTokensAddedEvent& event) { state.Actor(event.MonsterId, "TokenCount", event.NewTokenCount); }
void Mark(StateWriter& state, const MonsterComboTokensAddedEvent& event) { state.Actor(event.MonsterId, "ComboTokenCount", event.NewComboTokenCount); }
void Mark(StateWriter& state, const MonsterSetDamageFlagEvent& event) { state.Actor(event.MonsterId, "DamageFlag", event.DamageFlag); }
void Mark(StateWriter& state, const MonsterSetHasSpawnedEvent& event) { state.Actor(event.MonsterId, "HasSpawned", event.HasSpawned); }
void Mark(StateWriter& state, const MonsterSetWasKilledWithStateDamageEvent& event) {
    state.Actor(event.MonsterId, "WasKilledWithStateDamage", event.WasKilledWithStateDamage);
}
}

StrTree MarkEvent(const StrTree& state, const GameEvent& event) {
    // The caller's tree stays as it was. The copy is cheap, since trees share their nodes and a
    // write builds new ones only along its path.
    StrTree marked = state;
    StateWriter writer(marked);
    // The spelled-out return type makes the lambda uncallable for an event type without a Mark,
    // which a template can test. With a plain auto the body itself would fail to compile.
    Dispatch(AllBattleEvents(), event, [&](const auto& own) -> decltype(Mark(writer, own)) { Mark(writer, own); });
    return marked;
}

}

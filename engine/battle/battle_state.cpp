/*
 * Folds posted battle events into a tree of texts and answers questions about the battle from it.
 * BattleEventQueue gives an event to LiveState before passing it on; UpdateState lets a state
 * change build the next tree itself and leaves other events to MarkEvent. Statuses and active
 * skills keep the turn in which they stop, and their readers compare it with TurnIndex, so
 * advancing the index ends them without a further event. Adding a status and reading it back both
 * rely on StatusPath and ReadSlots, so the slot layout has to stay the same for both.
 */
#include "engine/battle/battle_state.h"

#include "core/log.h"
#include "engine/battle/state_marks.h"
#include "engine/foundation/str.h"

#include <algorithm>

namespace Qor::Engine {

// The state comes first, so that whoever receives the event finds its effect in LiveState already.
// The order is also needed because std::move gives the pointer away. The event must not be null,
// as it is dereferenced at once.
void BattleEventQueue::DoPost(std::shared_ptr<GameEvent> event, bool silent) {
    LiveState.UpdateState(*event);
    EventQueue::DoPost(std::move(event), silent);
}

// A change event receives the current tree and returns the one that takes its place; it doesn't
// touch BattleState itself.
void BattleState::UpdateState(const GameEvent& event) {
    auto* change = dynamic_cast<const BattleStateChangeEvent*>(&event);
    tree = change ? change->Change(tree) : MarkEvent(tree, event);
}

std::string BattleState::GetValue(std::string_view key) const {
    // The closing "=" ends the key, so that a longer key starting with the same text doesn't
    // match.
    auto values = tree.RawSubtree(Format("{0}=", key)).Values();
    if (values.empty()) throw std::invalid_argument(Format("value not found for key {0}", key));
    return values[0];
}

int32_t BattleState::GetIntValue(std::string_view key) const { return Str::ToInt(GetValue(key)); }

// --- the battle and its actors ---

static float Share(int32_t health, int32_t maxHealth) { return maxHealth < 1 ? 0 : float(health) / float(maxHealth); }

int32_t BattleState::GetRoomIndex() const { return tree.GetIntValue("RoomIndex"); }
int32_t BattleState::GetTurnIndex() const { return tree.GetIntValue("TurnIndex"); }
int32_t BattleState::GetCombinedHealth() const { return tree.GetIntValue("CombinedHealth"); }
int32_t BattleState::GetCombinedMaxHealth() const { return tree.GetIntValue("CombinedMaxHealth"); }
float BattleState::GetCombinedHealthPct() const { return Share(GetCombinedHealth(), GetCombinedMaxHealth()); }
int32_t BattleState::GetShield() const { return tree.GetIntValue("CombinedShield"); }
int32_t BattleState::GetMaxShield() const { return tree.GetIntValue("CombinedMaxShield"); }
int32_t BattleState::GetShieldExpiration() const { return tree.GetIntValue("CombinedShieldExp"); }

// A missing value is an error here, unlike in GetSkillStackCount, which answers 0. The getters
// that return bool rely on the conversion from int: 0 is false, other numbers are true.
int32_t BattleState::GetActorValue(const BattleActorId& actor, std::string_view property) const {
    auto value = tree.SingleValue(StrTree::PathOf({"Actors", actor.StringValue(), property}));
    if (!value) throw std::logic_error(Format("strtree value not found for key {0}", property));
    return StrTree::ToInt(*value);
}

bool BattleState::GetHeroCanAct(const BattleHeroId& hero) const { return GetActorValue(hero, "CanAct"); }
int32_t BattleState::GetHeroTokenCount(const BattleHeroId& hero) const { return GetActorValue(hero, "TokenCount"); }
int32_t BattleState::GetHeroComboTokenCount(const BattleHeroId& hero) const { return GetActorValue(hero, "ComboTokenCount"); }

int32_t BattleState::GetMonsterHealth(const BattleMonsterId& monster) const { return GetActorValue(monster, "Health"); }
int32_t BattleState::GetMonsterMaxHealth(const BattleMonsterId& monster) const { return GetActorValue(monster, "MaxHealth"); }
float BattleState::GetMonsterHealthPct(const BattleMonsterId& monster) const { return Share(GetMonsterHealth(monster), GetMonsterMaxHealth(monster)); }
int32_t BattleState::GetMonsterTurnsUntilAttack(const BattleMonsterId& monster) const { return GetActorValue(monster, "TurnsUntilAttack"); }
int32_t BattleState::GetMonsterShield(const BattleMonsterId& monster) const { return GetActorValue(monster, "Shield"); }
int32_t BattleState::GetMonsterMaxShield(const BattleMonsterId& monster) const { return GetActorValue(monster, "MaxShield"); }
int32_t BattleState::GetMonsterShieldExpiration(const BattleMonsterId& monster) const { return GetActorValue(monster, "ShieldExp"); }
int32_t BattleState::GetMonsterPvpShield(const BattleMonsterId& monster) const { return GetActorValue(monster, "PvpShield"); }
int32_t BattleState::GetMonsterMaxPvpShield(const BattleMonsterId& monster) const { return GetActorValue(monster, "MaxPvpShield"); }
int32_t BattleState::GetMonsterTokenCount(const BattleMonsterId& monster) const { return GetActorValue(monster, "TokenCount"); }
int32_t BattleState::GetMonsterComboTokenCount(const BattleMonsterId& monster) const { return GetActorValue(monster, "ComboTokenCount"); }
// The number is cast straight to the enum, so an event has to store the numeric value of the
// flags, not their names.
Elements BattleState::GetMonsterElements(const BattleMonsterId& monster) const { return Elements(GetActorValue(monster, "Elements")); }
bool BattleState::GetMonsterAttemptAbilityOnNextAttack(const BattleMonsterId& monster) const { return GetActorValue(monster, "TryAbility"); }
bool BattleState::GetMonsterDamageFlag(const BattleMonsterId& monster) const { return GetActorValue(monster, "DamageFlag"); }
bool BattleState::HasMonsterSpawned(const BattleMonsterId& monster) const { return GetActorValue(monster, "HasSpawned"); }
bool BattleState::WasMonsterKilledWithStateDamage(const BattleMonsterId& monster) const { return GetActorValue(monster, "WasKilledWithStateDamage"); }

// --- statuses: numbered slots without gaps ---

static std::string StatusPath(const BattleActorId& actor, ActorStatus status) {
    // Ends in "=", which the slot number follows directly when a status is added. The name of the
    // flag is one step of the path, hence the demand for a single flag.
    return StrTree::PathOf({"Actors", actor.StringValue(), "Status", NameOf(status)});
}

// Gathers the three texts of a slot into one entry: those of slot 0 in the example below become
// {Value 30, BeginTurn 4, ExpireTurn 8}. The slot number is the index in the result, whatever
// order the tree lists the texts in.
static std::vector<StatusEntry> ReadSlots(const StrTree& tree, const std::string& path) {
    std::vector<StatusEntry> slots;
    for (auto& value : tree.RawSubtree(path).Values()) {                    // 0=Begin=4, 0=End=8, 0=Value=30, 1=Begin=…
        auto parts = Split(value, '=');
        auto slot = size_t(StrTree::ToInt(parts.at(0)));
        if (slots.size() <= slot) slots.resize(slot + 1);
        // A pointer to the member picks the field to fill; a name other than Begin or End counts
        // as Value.
        int32_t StatusEntry::*field = parts.at(1) == "Begin" ? &StatusEntry::BeginTurn : parts[1] == "End" ? &StatusEntry::ExpireTurn : &StatusEntry::Value;
        slots[slot].*field = StrTree::ToInt(parts.at(2));
    }
    return slots;
}

ActorStatus BattleState::GetActorStatus(const BattleActorId& actor) const {
    ActorStatus active = ActorStatus::None;
    // Reads the texts of all statuses at once instead of going through ReadSlots for each possible
    // flag. One entry that lasts is enough to set the flag.
    for (auto& value : tree.RawSubtree(StrTree::PathOf({"Actors", actor.StringValue(), "Status"})).Values()) {
        auto parts = Split(value, '=');                                     // Frozen=0=End=8
        // The end is exclusive: with End=8 the status is active in turn 7 and gone in turn 8.
        if (parts.at(2) == "End" && StrTree::ToInt(parts.at(3)) > GetTurnIndex()) active |= ParseMember<ActorStatus>(parts[0]);
    }
    return active;
}

// The largest among the entries that last on.
int32_t BattleState::GetActorStatusProperty(const BattleActorId& actor, ActorStatus status, int32_t StatusEntry::*property, bool hasBegun) const {
    // Each property is maximised by itself, so value, beginning and end may come from different
    // entries. In turn 5, {Value 30, BeginTurn 4, ExpireTurn 8} and {Value 50, BeginTurn 6,
    // ExpireTurn 10} give the value 30, since the second hasn't begun, but the expiration 10 and
    // the beginning 6.
    int32_t turn = GetTurnIndex();
    // Starting from 0 instead would turn a lone value of -20 into 0.
    std::optional<int32_t> largest;                                         // may be negative: some monsters feed on poison
    for (auto& entry : ReadSlots(tree, StatusPath(actor, status)))
        if (turn < entry.ExpireTurn && (!hasBegun || entry.BeginTurn <= turn)) largest = std::max(largest.value_or(entry.*property), entry.*property);
    return largest.value_or(0);
}

int32_t BattleState::GetActorStatusValue(const BattleActorId& actor, ActorStatus status) const {
    return GetActorStatusProperty(actor, status, &StatusEntry::Value, true);
}
int32_t BattleState::GetActorStatusExpiration(const BattleActorId& actor, ActorStatus status) const {
    return GetActorStatusProperty(actor, status, &StatusEntry::ExpireTurn, false);
}
int32_t BattleState::GetActorStatusBeginning(const BattleActorId& actor, ActorStatus status) const {
    return GetActorStatusProperty(actor, status, &StatusEntry::BeginTurn, false);
}

// --- skills ---

SkillDataId BattleState::GetActiveSkill(const BattleActorId& hero, std::string_view kind) const {
    // The texts have the form skill=turn. The first skill whose turn is still ahead is the answer;
    // later ones aren't looked at.
    for (auto& skill : tree.RawSubtree(StrTree::PathOf({"Actors", hero.StringValue(), kind})).Values()) {
        size_t separator = skill.find('=');
        if (Str::ToInt(skill.substr(separator + 1)) > GetTurnIndex()) return SkillDataId(skill.substr(0, separator));
    }
    return SkillDataId();
}

SkillDataId BattleState::GetActiveLeaderSkill(const BattleActorId& hero) const { return GetActiveSkill(hero, "LeaderSkill"); }
SkillDataId BattleState::GetActiveFriendSkill(const BattleActorId& hero) const { return GetActiveSkill(hero, "FriendSkill"); }

int32_t BattleState::GetSkillStackCount(const SkillDataId& skill) const {
    // A skill that was never stacked has no entry, which is normal and counts as 0.
    auto stack = tree.SingleValue(StrTree::PathOf({"Skills", skill.StringValue(), "Stack"}));
    return stack ? Str::ToInt(*stack) : 0;
}

// --- changes ---

StrTree BattleStateSetValueEvent::Change(const StrTree& state) const { return state.ReplaceRaw(Key + "=", StrTree::CreateRaw(Value)); }
// Takes away what lies below the key as well, so a key higher up in the tree removes a whole
// branch.
StrTree BattleStateRemoveKeyEvent::Change(const StrTree& state) const { return state.RemoveRaw(Key + "="); }

static void ExpectSingleFlag(ActorStatus status) {
    // Only reports; the change that called it still goes on.
    if (!HasOne(status)) BattleLog.Error("Status must be single flag");
}

// Takes the slot of an entry that has ended or that the new one covers; nothing where an active entry covers the new one.
StrTree BattleStateAddActorStatusEvent::Change(const StrTree& state) const {
    ExpectSingleFlag(Status);
    // An entry covers another if it starts no later, ends no earlier and is at least as strong.
    // Equal entries cover each other.
    auto covers = [](const StatusEntry& a, const StatusEntry& b) {
        return a.ExpireTurn >= b.ExpireTurn && a.BeginTurn <= b.BeginTurn && a.Value >= b.Value;
    };
    auto path = StatusPath(ActorId, Status);
    // If no slot can be taken over, the loop leaves this at the number of slots, so the entry is
    // appended without a gap. In turn 6, with {Value 30, BeginTurn 4, ExpireTurn 8} in slot 0, a
    // new {50, 5, 10} is stronger but starts later, so it goes to slot 1; {50, 4, 10} would
    // replace slot 0.
    size_t slot = 0;
    for (auto& entry : ReadSlots(state, path)) {
        // An ended entry must not count here, however strong it was, or it would keep the status
        // from being given again. Coming before the next test, this also leaves the tree as it is
        // when an equal entry is active.
        if (entry.ExpireTurn > CurrentTurn && covers(entry, Entry)) return state;
        if (entry.ExpireTurn <= CurrentTurn || covers(Entry, entry)) break;
        slot++;
    }
    auto value = [](std::string_view key, int32_t number) { return StrTree::Create(key, std::to_string(number)); };
    auto entry = value("End", Entry.ExpireTurn).Union(value("Begin", Entry.BeginTurn)).Union(value("Value", Entry.Value));
    // Replaces the slot as a whole, so no field of the former entry remains.
    return state.ReplaceRaw(Format("{0}{1}=", path, slot), entry);
}

StrTree BattleStateRemoveActorStatusEvent::Change(const StrTree& state) const {
    ExpectSingleFlag(Status);
    // Removes all slots of the status together, including entries that have yet to begin.
    return state.RemoveRaw(StatusPath(ActorId, Status));
}

}
